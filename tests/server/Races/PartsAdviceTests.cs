/*
 * Checks the advice that a player gets about his machine, mostly after a lost race.
 * OwnerOfAllParts prepares a player with a full garage, EnterAsync and ResultAsync take him
 * through a race, PartOf picks the parts advice out of the result and FollowAsync mounts it.
 * Several tests repeat this until the advice runs out or the race is won, so each round starts
 * from the machine that the last one left. Others ask for advice before a race, or call the
 * server's advice code directly with the store.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Server.Races;

public class PartsAdviceTests
{
    /// <summary>
    /// The stage documents written below say that levels 1 to 6 are won and this one is lost, so
    /// the tests can enter at it or just under it.
    /// </summary>
    private const int LostLevel = 7;

    /// <summary>The kit has no chance on Crown Road, and all it needs lies in the garage.</summary>
    [Fact]
    public async Task Whoever_puts_in_what_the_advice_names_soon_wins()
    {
        const int crownCircuit = 100304;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);

        int defeats = 0;
        // Each round is a new race at level 1 with the machine as the last advice left it. The
        // loop ends with the first win.
        while (await RaceAsync(player, crownCircuit) is { myPosition: > 1 } result)
        {
            // The twentieth defeat fails the test, which keeps the loop from running on when the
            // advice does not help.
            Assert.True(++defeats < 20, "still losing");
            if (PartOf(result) is { } advice)
                await FollowAsync(player, advice);
        }
        // At least two defeats are required; otherwise the kit might have won without the advice,
        // and the test would show nothing.
        Assert.True(defeats > 1, "the rivals are no match for a kit");
    }

    /// <summary>"Change one part for a faster one" is no help to somebody who has none.</summary>
    [Fact]
    public async Task Whoever_has_no_better_part_is_not_told_to_change_one()
    {
        const int nightMarket = 100305;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // Takes away every loose part that is not in use, so the machine's own parts are all
            // that is left. ToList comes first because the loop deletes from what it reads.
            foreach (PartDocument part in request.Service<PartBox>().Loose.Where(part => !request.Service<PartBox>().IsUsed(part)).ToList())
                store.Delete(part);
            return 0;
        });
        // This is level 6, one below the lost level.
        ApiTavrinResponseRaceResultInfo result = await ResultAsync(player, await EnterAsync(player, nightMarket, LostLevel - 1));
        // The race has to be lost, or the missing advice would prove nothing.
        Assert.True(result.myPosition > 1);
        Assert.Null(PartOf(result));
        List<string> said = [.. result.raceResultAdviceHintsTipsUrlList.SelectMany(hint => hint.textIdList)];
        // The hints must say that the machine is already the best he can build, and must not send
        // him looking for a part he does not have.
        Assert.Contains("TEXT_ID_RACE_ADVICE_BEST_2", said);
        Assert.DoesNotContain("TEXT_ID_RACE_ADVICE_WIN_2", said);
    }

    /// <summary>They may all have lost at once, and each search takes seconds.</summary>
    [Fact]
    public async Task Nobody_waits_for_his_result_until_all_others_have_their_advice()
    {
        const int crownCircuit = 100304;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);
        // With no patience, a search that finds no free place gives up at once and does not queue.
        server.Server.Searches.Patience = TimeSpan.Zero;
        using ManualResetEventSlim end = new();
        // Twice as many searches as there are processors, each blocked on the same event, so that
        // every place is taken while the player races.
        Task[] others =
        [
            .. Enumerable
                .Range(0, 2 * Environment.ProcessorCount)
                // With numbers that no player has.
                .Select(other => Task.Run(() => server.Server.Searches.RunAsync(-other, Effort.Race, end.Wait, left: default))),
        ];
        try
        {
            // The blocked searches cannot finish before the event is set, so the first to finish
            // is one that was turned away. From then on the places are known to be full.
            await Task.WhenAny(others).WaitAsync(TimeSpan.FromMinutes(2)); // it has found no place
            ApiTavrinResponseRaceResultInfo result = await RaceAsync(player, crownCircuit).WaitAsync(TimeSpan.FromMinutes(2));
            // The result still comes with its other hints; just the parts advice is left out.
            Assert.NotEmpty(result.raceResultAdviceHintsTipsUrlList);
            Assert.Null(PartOf(result));
        }
        finally
        {
            // The event is set before the wait, since the blocked searches would otherwise hold
            // WhenAll for good. In the finally block this also happens when an assertion fails,
            // and the event is not disposed while a search still uses it.
            end.Set();
            await Task.WhenAll(others);
        }
    }

    /// <summary>The motor alone flies off, and the rollers alone are slower: "nothing in your garage would be faster" was said beside
    /// them.</summary>
    [Fact]
    public async Task What_helps_only_together_is_named_together()
    {
        const int clockmaker = 100202,
            fastMotor = 13100900,
            grippyRoller = 15300600;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        long machine = await server.Server.WithStoreAsync(store =>
        {
            // The garage gets one fast motor and three grippy rollers, all at level 1, on top of
            // what the player already has.
            PartBox parts = new Request(server.Server, store, player.UserId).Service<PartBox>();
            foreach (int part in new[] { fastMotor, grippyRoller, grippyRoller, grippyRoller })
                parts.Make(part, 1);
            return store.All<MachineDocument>(player.UserId).First().Id;
        });
        ApiTavrinResponseRaceWorldGetAdvice advice = await player.DoAsync<ApiTavrinResponseRaceWorldGetAdvice>(
            "race/world/getAdvice",
            new ApiTavrinRequestRaceWorldGetAdvice { raceWorldStageId = clockmaker, machineId = machine }
        );
        // The last hint is the one that carries the whole build. It must contain the motor, and
        // the gain of more than a second shows that the parts were judged together.
        RacePartsAdvice build = advice.partsHintList[^1].partsAdvice!;
        Assert.Contains(fastMotor, build.machinePartsSettingList.Select(setting => setting.parts!.partsId));
        Assert.True(build.gainMsec > 1000, $"{build.gainMsec} ms");
    }

    /// <summary>A machine may be as good as single parts make it, and still be the wrong one.</summary>
    [Fact]
    public async Task Whoever_is_stuck_with_one_machine_is_told_of_another()
    {
        const int tallBridges = 100307;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);
        RaceEntry entry = await EnterAsync(player, tallBridges, LostLevel);
        // The entry stays the same while the machine changes, and each result is asked for again,
        // so the advice is worked out for the machine as it is now.
        while (PartOf(await ResultAsync(player, entry)) is { } advice)
        {
            await FollowAsync(player, advice);
            // Advice with a single setting changes one part and is simply followed. The first that
            // holds more is taken as the other machine; it must gain more than 500 ms, and it ends
            // the test.
            if (advice.machinePartsSettingList.Count == 1)
                continue;
            Assert.True(advice.gainMsec > 500);
            return;
        }
        // Reached when the advice runs out with single parts alone.
        Assert.Fail("no other machine was named");
    }

    /// <summary>A machine made for the fastest of all courses would fly off nearly everywhere else.</summary>
    [Fact]
    public async Task What_is_made_for_one_race_stays_on_other_courses()
    {
        const int winterHall = 100302,
            clockmakersKnot = 1003;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);
        RaceEntry entry = await EnterAsync(player, winterHall, level: 1);
        // Follows the advice to its end, so the machine is tuned for this race as far as the
        // advice goes.
        while (PartOf(await ResultAsync(player, entry)) is { } advice)
            await FollowAsync(player, advice);
        // On a course it was not tuned for, the machine must still finish in at least 12 of 20
        // runs.
        Assert.InRange(await FinishedAsync(), 0.6, 1);

        ApiTavrinRequestRaceEntryRace order = await RaceFlowTests.Order(player, entry.raceUniqueId, 1);
        // The second way to a machine for this race: the server builds the whole setting itself.
        // It is mounted and held to the same share of finishes.
        ApiTavrinResponseMachineBuildMachineSetting built = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
            "machine/buildMachineSetting",
            new ApiTavrinRequestMachineBuildMachineSetting { machineId = order.machineId, raceUniqueId = entry.raceUniqueId }
        );
        await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = order.machineId,
                machinePartsSettingList = built.machinePartsSettingList,
            }
        );
        Assert.InRange(await FinishedAsync(), 0.6, 1);

        // Reads the machine from the store at each call, so the same check serves before and after
        // the rebuild. The value is the share of 20 runs that reach the finish.
        Task<double> FinishedAsync() =>
            server.Server.WithStoreAsync(store =>
            {
                CatalogueCourse course = RaceCatalogue.Default.Courses[clockmakersKnot];
                long machine = store.All<MachineDocument>(player.UserId).First().Id;
                MachinePhysics physics = new Request(server.Server, store, player.UserId)
                    .Service<RaceMachines>()
                    .Own(machine, 0, 0)
                    .Physics;
                return PartsAdvice.TrialOn(course.Record(), course.Laps).Run(physics, 20).Finished;
            });
    }

    /// <summary>A motor like the machine's own, but awakened: worth a change only where such skills count.</summary>
    [Theory]
    [InlineData(100104, true)]
    [InlineData(200103, false)]
    public async Task Skills_that_a_race_silences_make_no_part_better_there(int stage, bool isNamed)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, int motor) = await server.Server.WithStoreAsync(store =>
        {
            MachineDocument machine = store.All<MachineDocument>(player.UserId).First();
            // The new motor has the same item number as the mounted one, so the awakened skill is
            // what sets it apart. If the advice names that number, it can only be for the skill.
            int motor = store.Find<PartDocument>(player.UserId, machine.Positions[Definitions.PositionId.MOTOR])!.ItemId;
            PartDocument twin = new Request(server.Server, store, player.UserId).Service<PartBox>().Make(motor, 1);
            twin.Awakening = [new AwakeningSkillSlot { skillId = 501, skillLevel = 5 }];
            store.Save(twin);
            return (machine.Id, motor);
        });
        ApiTavrinResponseRaceWorldGetAdvice advice = await player.DoAsync<ApiTavrinResponseRaceWorldGetAdvice>(
            "race/world/getAdvice",
            new ApiTavrinRequestRaceWorldGetAdvice { raceWorldStageId = stage, machineId = machine }
        );
        // The same garage gives both answers: the motor is named for stage 100104 and not for
        // 200103.
        Assert.Equal(isNamed, advice.partsHintList.Exists(hint => hint.partsAdvice!.itemId == motor));
    }

    /// <summary>With every part in the garage, and a race that lets only a beginner's motor, chassis and rollers start.</summary>
    [Fact]
    public async Task Whoever_follows_the_advice_is_let_into_the_race_again()
    {
        const int race = 5_000_001;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await OwnerOfAllParts(server);
        await server.Server.WithStoreAsync(store =>
        {
            CatalogueCourse course = RaceCatalogue.Default.Courses[1002];
            // The race restricts motor, chassis and rollers and forbids awakening, while the
            // garage holds parts that break these rules.
            StationRace held = new()
            {
                Id = race,
                Slot = 1,
                Course = course.Record(),
                Laps = course.Laps,
                MotorRule = 201,
                ChassisRule = 301,
                RollerRule = 401,
                AwakeningRule = SkillRules.NoAwakening,
            };
            store.Save(new StationDocument { Id = 5000, Races = [held] });
            return 0;
        });
        int followed = 0;
        // Each round enters the race again with the changed machine, so advice that broke a rule
        // would show as a refused entry in the next round.
        while (await AdviceAsync() is { } advice)
        {
            followed++;
            await FollowAsync(player, advice);
        }
        // Without this the test would also pass if no advice came at all and the loop did not run.
        Assert.True(followed > 0, "nothing was named");

        async Task<RacePartsAdvice?> AdviceAsync()
        {
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRaceUgcEntryRace>(
                    "race/ugc/entryRace",
                    new ApiTavrinRequestRaceUgcEntryRace { machineId = (int)(await player.MachineAsync()).machineId, ugcId = race }
                )
            ).raceEntry!;
            // The store is used to prepare the search, and the search itself runs after the store
            // has been given back. It is called directly here, so no waiting for a free place can
            // leave the advice out.
            Func<(List<RacePartsAdvice> Parts, bool)>? search = await server.Server.WithStoreAsync(store =>
                PartsAdvice.After(
                    new Request(server.Server, store, player.UserId),
                    store.Find<EntryDocument>(player.UserId, entry.raceEntryId)!
                )
            );
            return search!().Parts.FirstOrDefault();
        }
    }

    /// <summary>A better machine is no answer to a race that a better start would have won.</summary>
    [Theory]
    [InlineData(20_000, 20_300, 500, 500)]
    [InlineData(20_000, 19_900, 500, 0)]
    [InlineData(-1, 20_300, 500, 0)]
    public async Task A_race_that_the_start_has_lost_is_told_so(int own, int rival, int reaction, int told)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // The times leave out the start. In the first case the player drove 20,000 against 20,300,
        // but with his reaction of 500 he needed 20,500 and lost, so he is told of the 500. In the
        // second the rival was faster on the track as well, and in the third the player has no
        // valid time, so both are told 0.
        EntryDocument entry = new()
        {
            Owner = player.UserId,
            OwnLane = 2,
            Reaction = reaction,
            Rows = [new() { startLane = 1, time = rival }, new() { startLane = 2, time = own }],
        };
        List<RaceResultAdviceHintsTipsUrl> advice = await server.Server.WithStoreAsync(store =>
            RaceAdvice.For(new Request(server.Server, store, player.UserId), entry)
        );
        Assert.Equal(told, advice[0].startMsec);
    }

    /// <summary>
    /// Gives the first parts advice among the hints, or null when none carries any; the loops above
    /// end on that null.
    /// </summary>
    private static RacePartsAdvice? PartOf(ApiTavrinResponseRaceResultInfo result) =>
        result.raceResultAdviceHintsTipsUrlList.Find(hint => hint.partsAdvice is not null)?.partsAdvice;

    /// <summary>
    /// Sends the advice back unchanged, together with the positions to be emptied. Without those,
    /// old parts could stay on that do not go with the new ones.
    /// </summary>
    private static Task FollowAsync(TestClient player, RacePartsAdvice advice) =>
        player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = advice.machineId,
                machinePartsSettingList = advice.machinePartsSettingList,
                purgePositionIdList = advice.purgePositionIdList,
            }
        );

    /// <summary>
    /// Gives a new racer the progress and the garage that the stages in these tests ask for. The
    /// caller owns the client and disposes it.
    /// </summary>
    private static async Task<TestClient> OwnerOfAllParts(TestServer server)
    {
        TestClient player = await RaceFlowTests.Racer(server);
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // Each stage of the map is marked as raced and won up to level 6, with 8 defeats at
            // the level above.
            foreach (RaceWorldStageMaster stage in server.Server.World.Map(1030)!.Stages)
                store.Save(
                    new StageDocument
                    {
                        Owner = player.UserId,
                        Id = stage.raceWorldStageId,
                        Won = [1, 2, 3, 4, 5, 6],
                        Raced = true,
                        LostLevel = LostLevel,
                        Lost = 8,
                    }
                );
            store.Save(
                new MapDocument
                {
                    Owner = player.UserId,
                    Id = 1020,
                    Cleared = true,
                }
            );
            // One of each part that has a position on a machine; what cannot be mounted is left
            // out.
            foreach (CataloguePart? part in RaceCatalogue.Default.Parts.Values.Where(part => part.Positions.Length > 0))
                request.Service<PartBox>().Make(part.ItemId, 1);
            return 0;
        });
        return player;
    }

    /// <summary>
    /// Enters at level 1 and asks for the result straight away, which is a whole race for the tests
    /// that do not need the entry itself.
    /// </summary>
    private static async Task<ApiTavrinResponseRaceResultInfo> RaceAsync(TestClient player, int stage) =>
        await ResultAsync(player, await EnterAsync(player, stage, 1));

    /// <summary>
    /// The order comes from RaceFlowTests, with the stage written as "world:" and its number.
    /// </summary>
    private static async Task<RaceEntry> EnterAsync(TestClient player, int stage, int level) =>
        (
            await player.DoAsync<ApiTavrinResponseRaceEntryRace>(
                "race/entryRace",
                await RaceFlowTests.Order(player, $"world:{stage}", level)
            )
        ).raceEntry!;

    /// <summary>
    /// Can be called again for the same entry, and the tests that follow advice step by step rely
    /// on that.
    /// </summary>
    private static Task<ApiTavrinResponseRaceResultInfo> ResultAsync(TestClient player, RaceEntry entry) =>
        player.DoAsync<ApiTavrinResponseRaceResultInfo>(
            "race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 4 }
        );
}
