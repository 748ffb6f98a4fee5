/*
 * Runs races through a real test server by the calls a player's client makes, and checks the
 * answers, the stamina and the coins. Racer sets up a player with a machine; then Order builds an
 * entry request, race/entryRace turns it into a RaceEntry, Film reads the computed race and
 * Confirm collects the reward. Race joins entry and confirmation where the steps between do not
 * matter. Some tests write stage, map or part documents straight into the store, or move the
 * server's clock, to reach a state that would take long to play to. Refusals are read from
 * player.Code after CallAsync.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

/// <summary>Races as a player's client runs them: entry, record, start, result, payment.</summary>
public class RaceFlowTests
{
    /// <summary>
    /// Later stages of the first map are reached by adding to this id, so FirstStage + 1 is the
    /// second one. In an entry request the stage is written as "world:100101".
    /// </summary>
    private const int FirstStage = 100101;

    /// <summary>
    /// Follows one race through all its calls and repeats those that charge or pay, since a client
    /// may send them twice. The order matters: the film is read before race/start adds the start
    /// delay, and the coins are counted just before the first confirmation.
    /// </summary>
    [Fact]
    public async Task A_world_race_costs_and_pays_once()
    {
        // Using declarations are disposed in reverse order, so the client goes before the server
        // it talks to. Each test has a server of its own, and nothing it stores reaches another
        // test.
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        RaceWorldMap map = Assert.Single((await player.DoAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList")).worldMapList);
        ApiTavrinResponseRaceWorldStageList stages = await player.DoAsync<ApiTavrinResponseRaceWorldStageList>(
            "race/world/stageList",
            new ApiTavrinRequestRaceWorldStageList { raceWorldMapId = map.raceWorldMapId }
        );
        // A new player finds the first stage open and the second locked.
        Assert.Equal([1, 0], stages.worldStageList.Take(2).Select(stage => stage.unlockStatus));

        int before = await player.StaminaAsync();
        // Order makes calls of its own, so the request is built before the nonce is read. That
        // leaves the entry as the only call between reading the nonce and putting it back.
        ApiTavrinRequestRaceEntryRace order = await Order(player, stages.worldStageList[0].raceUniqueId, 1);
        long nonce = player.Nonce;
        RaceEntry entry = (await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", order)).raceEntry!;
        // With the old nonce the second call is the same request sent again, not a new race. It
        // has to answer with the entry already made, and the stamina check below shows that the
        // two calls were charged once.
        player.Nonce = nonce;
        Assert.Equal(
            entry.raceEntryId,
            (await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", order)).raceEntry!.raceEntryId
        );
        Assert.Equal((1, 4), (entry.status, entry.raceCategory));
        // A new player's stamina counts double for some days: 5 become 2.
        Assert.Equal(before - 2, await player.StaminaAsync());

        // This copy is kept for the rest of the test. It holds the times without the start delay,
        // and the result is later compared with them.
        ApiTavrinResponseRacePreResult film = await Film(player, entry);
        Assert.Equal(3, film.raceResultData!.raceRecordList.Count);
        Assert.Equal(0, film.retryAfter);
        // The last section's passage time is the finishing time. Asking again must not compute a
        // different race, or the player would see one outcome and be paid for another.
        Assert.Equal(
            film.raceResultData.raceRecordList[0].sectionRecordList[^1].passageTime,
            (await Film(player, entry)).raceResultData!.raceRecordList[0].sectionRecordList[^1].passageTime
        );

        // The score of the start is a delay in the units of the passage times: the 250 sent here
        // is found again in the result time below.
        Assert.Equal(
            250,
            (
                await player.DoAsync<ApiTavrinResponseRaceStart>(
                    "race/start",
                    new ApiTavrinRequestRaceStart
                    {
                        raceEntryId = entry.raceEntryId,
                        raceCategory = 4,
                        score = 250,
                    }
                )
            ).score
        );
        // A second start cannot better the first one. The 0 sent here is answered with the 250
        // that was kept.
        Assert.Equal(
            250,
            (
                await player.DoAsync<ApiTavrinResponseRaceStart>(
                    "race/start",
                    new ApiTavrinRequestRaceStart
                    {
                        raceEntryId = entry.raceEntryId,
                        raceCategory = 4,
                        score = 0,
                    }
                )
            ).score
        );
        ApiTavrinResponseRaceResultInfo result = await player.DoAsync<ApiTavrinResponseRaceResultInfo>(
            "race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 4 }
        );
        RaceResultMachine own = result.raceResultInfoList.Single(row => row.position == result.myPosition);
        // The kept film has the time without the delay, so a run filmed at 18000 must be listed at
        // 18250. The film read anew on the next line has the delay in it already.
        Assert.Equal(film.raceResultData.raceRecordList[0].sectionRecordList[^1].passageTime + 250, own.time);
        Assert.Equal(own.time, (await Film(player, entry)).raceResultData!.raceRecordList[0].sectionRecordList[^1].passageTime);

        // race/resultInfo has announced the reward by now but not paid it. Counting the coins here
        // makes the difference after Confirm the payment alone.
        int coins = await player.CoinsAsync();
        ApiTavrinResponseRaceConfirmed paid = await Confirm(player, entry);
        Assert.Equal(
            result.addItemList.Sum(item => item.itemId == Definitions.Item.MONEY_COIN ? item.quantity : 0),
            await player.CoinsAsync() - coins
        );
        // Confirming again repeats the first answer, with the same point total, and leaves the
        // coins at the sum reached by the first payment.
        ApiTavrinResponseRaceConfirmed again = await Confirm(player, entry);
        Assert.Equal(paid.addExpPointInfo!.totalPoint, again.addExpPointInfo!.totalPoint);
        Assert.Equal(
            coins + result.addItemList.Where(item => item.itemId == Definitions.Item.MONEY_COIN).Sum(item => item.quantity),
            await player.CoinsAsync()
        );
        // The first race of a new player is enough for a level in all three: player, racer and
        // season. A change to the points or the level tables can break this.
        Assert.NotEmpty(paid.addExpPointInfo.levelUpList);
        Assert.NotEmpty(paid.addRacerPointInfo!.levelUpList);
        Assert.NotEmpty(paid.addSeasonPointInfo!.levelUpList);

        // The next race there brings this run along as it was seen.
        entry = (await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", order)).raceEntry!;
        // The same order was sent with a fresh nonce this time, so it made a new race. The three
        // starters come first and the earlier run is added behind them as a ghost, with its 250 of
        // delay still in the time.
        List<RaceRecord> runs = (await Film(player, entry)).raceResultData!.raceRecordList;
        Assert.Equal([0, 0, 0, 1], runs.Select(run => run.ghost));
        Assert.Equal(own.time, runs[3].sectionRecordList[^1].passageTime);
    }

    /// <summary>
    /// Checks both locks before the first win and what that win changes: the level and best time of
    /// the stage, the stage after it, the progress of the map and that of the player.
    /// </summary>
    [Fact]
    public async Task Winning_opens_the_next_level_and_stage()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        // Level 2 of an open stage and level 1 of a locked stage are refused with different codes,
        // 15003 and 15002. Both are tried before anything is won, as a win would open them.
        await player.CallAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, $"world:{FirstStage}", 2));
        Assert.Equal(15003, player.Code);
        await player.CallAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, $"world:{FirstStage + 1}", 1));
        Assert.Equal(15002, player.Code);

        // The kit wins nineteen in twenty races here; a lost one is run again.
        RaceResult result;
        // The win is needed by all that follows, while the outcome of one race is left to chance.
        // Each turn enters a new race and ends it by confirming.
        do result = await Race(player, FirstStage, 1);
        while (result.position != 1);
        Assert.Equal(1001, result.clearedWorldMapId);
        Assert.Equal(0, (await Race(player, FirstStage, 1)).clearedWorldMapId); // it can be cleared once
        List<RaceWorldStage> stages = (
            await player.DoAsync<ApiTavrinResponseRaceWorldStageList>(
                "race/world/stageList",
                new ApiTavrinRequestRaceWorldStageList { raceWorldMapId = 1010 }
            )
        ).worldStageList;
        // Winning level 1 moves the stage on to level 2 and puts 1 in the list of cleared levels.
        // The best time is that of the race won.
        Assert.Equal((2, 1, result.time), (stages[0].level, Assert.Single(stages[0].clearLevelList), stages[0].myBestRecord));
        // The second stage is now open, marked as new and waiting at its level 1. This is the
        // stage that was refused with 15002 above.
        Assert.Equal((1, 1, 1), (stages[1].unlockStatus, stages[1].newStatus, stages[1].level));
        RaceWorldMap map = (await player.DoAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList")).worldMapList[0];
        Assert.Equal((1, 1, FirstStage), (map.stageClearProgress!.current, map.stageChallengeProgress!.current, map.lastStageId));
        Assert.Equal(1, (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).normalWorldProgressNo);
    }

    /// <summary>One after the other, while the first map is still being raced.</summary>
    [Theory]
    [InlineData(3, 1)]
    [InlineData(4, 1, 2)]
    [InlineData(5, 1, 2, 3)]
    public async Task Fairs_and_errands_open_with_the_first_stages(int won, params int[] types)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        await server.Server.WithStoreAsync(store =>
        {
            // The wins are written as documents instead of being raced. For won = 3 these are the
            // stages 100101 to 100103, each with level 1 won.
            for (int stage = FirstStage; stage < FirstStage + won; stage++)
                store.Save(
                    new StageDocument
                    {
                        Owner = player.UserId,
                        Id = stage,
                        Won = [1],
                        Raced = true,
                    }
                );
            return true;
        });
        List<RaceWorldMap> maps = (await player.DoAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList")).worldMapList;
        // The types are sorted first, so the order in which the server lists its maps is left
        // free.
        Assert.Equal(types, maps.Select(map => map.worldType).Order());
        RaceWorldStageProgress? stars = (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).nextNormalStageChallenge;
        // A missing progress counts as (0, 0), which is what 3 and 4 wins must give. After 5 wins
        // the answer is 5 of 6.
        Assert.Equal(won == 5 ? (5, 6) : (0, 0), (stars?.current ?? 0, stars?.all ?? 0)); // only the sixth stage waits for them
    }

    /// <summary>
    /// Stores the five wins which, by the theory above, bring all three world types onto the map
    /// list. The documents are saved directly, so none of the effects of a won race, such as
    /// rewards, come with them. The caller supplies the open store.
    /// </summary>
    internal static void OpenFairs(Store store, long player)
    {
        for (int won = FirstStage; won < FirstStage + 5; won++)
            store.Save(
                new StageDocument
                {
                    Owner = player,
                    Id = won,
                    Won = [1],
                }
            );
    }

    /// <summary>
    /// Needs a stage with a rule and a machine that breaks it. The rule must be told twice, in the
    /// stage list and in the regulation info, and then be seen at work in the film.
    /// </summary>
    [Fact]
    public async Task A_stage_of_a_fair_tells_its_rule_and_keeps_it()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        int stage = await server.Server.WithStoreAsync(store =>
        {
            OpenFairs(store, player.UserId);
            Request request = new(server.Server, store, player.UserId);
            // Fairs come and go with the calendar, so the test takes the first one open at the
            // server's present time instead of naming one.
            WorldMap fair = server.Server.World.All.First(map => map.IsFair && map.OpenAt(request.Calendar, request.Now) is not null);
            WorldProgress progress = request.Service<WorldProgress>();
            // The third stage is the one with the rule. Winning level 1 of the two before it
            // brings the player there.
            foreach (Protocol.Master.RaceWorldStageMaster before in fair.Stages.Take(2))
                progress.Win(before, 1);
            // A machine holds the ids of its parts by position, so the motor is found in two
            // steps: the id from the machine, then the part document itself.
            PartDocument motor = store.Find<PartDocument>(
                player.UserId,
                store.All<MachineDocument>(player.UserId).First().Positions[Definitions.PositionId.MOTOR]
            )!;
            // Without a skill on the motor the empty lists checked at the end would prove nothing.
            // The part has to be saved, as the change is made to the document in memory.
            motor.Awakening = [new AwakeningSkillSlot { skillId = 101, skillLevel = 1 }];
            store.Save(motor);
            return fair.Stages[2].raceWorldStageId;
        });
        string race = $"world:{stage}";
        RaceWorldStage shown = (
            await player.DoAsync<ApiTavrinResponseRaceWorldStageList>(
                "race/world/stageList",
                new ApiTavrinRequestRaceWorldStageList { raceWorldMapId = server.Server.World.MapOf(stage)!.Id }
            )
        ).worldStageList[2];
        Assert.Equal([Definitions.RaceRegulation.CATEGORY_EFFECT], shown.regulationCategoryList);
        Assert.Equal(
            SkillRules.NoAwakening,
            Assert
                .Single(
                    (
                        await player.DoAsync<ApiTavrinResponseRaceRegulationInfo>(
                            "race/regulation/info",
                            new ApiTavrinRequestRaceRegulationInfo { raceUniqueId = race }
                        )
                    ).effectRegulationList
                )
                .raceRegulationGroupId
        );
        RaceEntry entry = (
            await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, race, level: 1))
        ).raceEntry!;
        // The skill is gone from the machine as it raced. The check takes in the rivals' machines
        // too, so the rule binds the whole field.
        Assert.All((await Film(player, entry)).raceResultData!.machineList, machine =>
            Assert.All(machine.machinePartsSettingList, setting => Assert.Empty(setting.parts!.awakeningSkillList))
        );
    }

    /// <summary>
    /// The three stages are entered in turn, each with the battery the one before left over, and
    /// are paid for together. Two such series are allowed in a day, and a third is refused.
    /// </summary>
    [Fact]
    public async Task The_long_run_is_one_race_on_one_battery()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        List<RaceWorldContinuousStage> stages = await LongRun(server, player);
        Assert.Equal([1, 2, 3], stages.Select(stage => stage.stageNo));
        // The second stage is refused with 15002 while the first has not been run. Level 0 is what
        // these tests send for stages of the long run.
        await player.CallAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, stages[1].raceUniqueId, 0));
        Assert.Equal(15002, player.Code);

        for (int series = 0; series < 2; series++)
        {
            int stamina = await player.StaminaAsync();
            List<RaceEntry> run = [];
            List<int> battery = [];
            foreach (RaceWorldContinuousStage stage in stages)
            {
                RaceEntry entry = (
                    await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, stage.raceUniqueId, 0))
                ).raceEntry!;
                ApiTavrinResponseRaceResultInfo result = await player.DoAsync<ApiTavrinResponseRaceResultInfo>(
                    "race/resultInfo",
                    new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 4 }
                );
                // The battery is read from the player's own row, found by position, because the
                // list holds the rivals as well.
                battery.Add(result.raceResultInfoList.Single(row => row.position == result.myPosition).startBatteryBp);
                run.Add(entry);
            }
            // The 10 stamina are the price of the whole series and not of each stage. They are
            // compared after the third entry, before the series is confirmed.
            Assert.Equal(stamina - 10, await player.StaminaAsync());
            // The charge is in basis points, so 10000 is a full battery. The second series must
            // start at 10000 again, though the first one drained it; within a series the value
            // falls from stage to stage.
            Assert.Equal(10000, battery[0]);
            Assert.True(battery[1] < 10000 && battery[2] < battery[1]);
            // The three entries go into one confirmation and bring back three results. Confirming
            // one alone closes the run early, as another test here shows.
            ApiTavrinResponseRaceConfirmed paid = await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = run }
            );
            Assert.Equal(3, paid.raceResultList.Count);
        }
        // Both series of the day are used up. The code is 15008 and not the 15002 of a locked
        // stage, so the client can tell the two apart.
        await player.CallAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, stages[0].raceUniqueId, 0));
        Assert.Equal(15008, player.Code);
    }

    /// <summary>The player would read the id of a missing one.</summary>
    [Fact]
    public async Task Every_rival_has_his_excuses_for_going_easy()
    {
        await using TestServer server = await TestServer.StartAsync();
        // The ids are put in a set because many lookups follow, one for each text a rival may
        // need.
        HashSet<string> texts = [.. server.Server.Masters.Rows<TextMaster>().Select(static text => text.id)];
        // Three texts are asked for each rival's image: for an image 12 these end in 12, 12_2 and
        // 12_3. Rivals appear in several stages, so doubles are dropped. Stages that are only
        // conversation are left out, having no race to go easy in.
        Assert.All(
            server
                .Server.Masters.Rows<RaceWorldStageMaster>()
                .Where(static stage => stage.stageType != Definitions.World.STAGE_TYPE_CONVERSATION)
                .SelectMany(static stage => new[] { "", "_2", "_3" }.Select(which => $"TEXT_ID_RACE_TIRED_{stage.npcImageId}{which}"))
                .Distinct(),
            id => Assert.Contains(id, texts)
        );
    }

    /// <summary>What ran is paid for, and the day's runs are still there.</summary>
    [Fact]
    public async Task A_long_run_ends_when_one_of_its_races_is_closed()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        List<RaceWorldContinuousStage> stages = await LongRun(server, player);
        int stamina = await player.StaminaAsync();
        List<RaceEntry> run = [];
        // Two of the three stages are entered and none is confirmed, which leaves the run open in
        // the middle.
        foreach (RaceWorldContinuousStage stage in stages.Take(2))
            run.Add(
                (
                    await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, stage.raceUniqueId, 0))
                ).raceEntry!
            );
        int coins = await player.CoinsAsync();
        await Confirm(player, run[0]);
        Assert.InRange(await player.CoinsAsync() - coins, 1, 102); // a third: with none of the day's runs used it could be repeated
        // Confirming the first race closed the whole run. The second stage is refused although it
        // was entered a moment ago, and the third although it would have been next.
        foreach (RaceWorldContinuousStage stage in stages.Skip(1))
        {
            await player.CallAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, stage.raceUniqueId, 0));
            Assert.Equal(15002, player.Code);
        }
        // A full series costs 10 stamina. A run broken off has to cost something, but less than
        // that, so between 1 and 9 may be missing.
        Assert.InRange(await player.StaminaAsync(), stamina - 9, stamina - 1);
        RaceWorldStageProgress runs = (await player.DoAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList"))
            .worldMapList.Single(static map => map.raceWorldMapId == 4010)
            .dailyPlayCountProgress!;
        // Current equal to all means that the broken run took none of the day's runs.
        Assert.Equal(runs.all, runs.current);
    }

    /// <summary>The stages of the weekend's long run, with the player at its start.</summary>
    private static async Task<List<RaceWorldContinuousStage>> LongRun(TestServer server, TestClient player)
    {
        // Map 1020 is stored as cleared before the clock moves and the player logs in, so the
        // login already meets a player who has come that far.
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new MapDocument
                {
                    Owner = player.UserId,
                    Id = 1020,
                    Cleared = true,
                }
            );
            return 0;
        });
        // The server's clock is moved, nobody waits. The login after it starts the client afresh
        // on the new day, and only then is the list of stages asked for.
        server.Wait(TimeSpan.FromDays(3));
        await player.LoginAsync();
        return (
            await player.DoAsync<ApiTavrinResponseRaceWorldContinuousStageList>(
                "race/world/continuousStageList",
                new ApiTavrinRequestRaceWorldContinuousStageList { raceWorldMapId = 4010 }
            )
        ).worldStageList;
    }

    /// <summary>
    /// The race is entered and never confirmed. A login alone must not pay for it; the payment
    /// comes when the player is told of the race, and comes once.
    /// </summary>
    [Fact]
    public async Task A_race_left_open_waits_until_the_player_is_told_of_it()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        RaceEntry entry = (
            await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, $"world:{FirstStage}", 1))
        ).raceEntry!;
        int coins = await player.CoinsAsync();
        server.Wait(TimeSpan.FromDays(8)); // what beginners learn faster ends in between
        await player.LoginAsync();
        Assert.Equal(coins, await player.CoinsAsync());
        // ComeBackAsync hands over the open race, and the coins counted on the next line show that
        // it was paid for with that.
        Assert.Equal(entry.raceEntryId, Assert.Single(await player.ComeBackAsync()).raceEntryId);
        int paid = await player.CoinsAsync();
        Assert.True(paid > coins);
        // The race was run while beginners still learned half as much again, and it keeps that
        // bonus although it is asked for eight days later: a base of 100 gives 150. The race is
        // already paid for here, so Confirm only repeats the answer, and the coins stay as they
        // were.
        Assert.Equal(server.Server.World.Exp(FirstStage, 1) * 3 / 2, (await Confirm(player, entry)).addExpPointInfo!.addPoint);
        Assert.Empty(await player.ComeBackAsync());
        Assert.Equal(paid, await player.CoinsAsync());
    }

    /// <summary>
    /// Three free runs share one count of the stamina, taken before the first and compared after
    /// the last. A course that cannot be raced is sent as well, and it costs nothing either.
    /// </summary>
    [Fact]
    public async Task Practice_and_test_runs_cost_nothing()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        Machine machine = await player.MachineAsync();
        int stamina = await player.StaminaAsync();

        RaceEntry practice = (
            await player.DoAsync<ApiTavrinResponseRacePracticeEntryRace>(
                "race/practice/entryRace",
                new ApiTavrinRequestRacePracticeEntryRace { machineId = machine.machineId, practiceRaceType = 2 }
            )
        ).raceEntry!;
        // This type of practice has three runners on course 1001. The player's machine is found
        // through the machine index of the first record, not by its place in the machine list.
        RaceResultRecord film = (await Film(player, practice)).raceResultData!;
        Assert.Equal((3, 1001), (film.raceRecordList.Count, film.courseData!.courseId));
        Assert.Equal(machine.profileId, film.machineList[film.raceRecordList[0].machineIndex].profileId);

        // The next run brings this one along, to compare with.
        RaceEntry again = (
            await player.DoAsync<ApiTavrinResponseRacePracticeEntryRace>(
                "race/practice/entryRace",
                new ApiTavrinRequestRacePracticeEntryRace { machineId = machine.machineId }
            )
        ).raceEntry!;
        List<RaceRecord> runs = (await Film(player, again)).raceResultData!.raceRecordList;
        // Without a type the player drives alone, so there are two records: the new run and the
        // ghost of the one before.
        Assert.Equal([0, 1], runs.Select(run => run.ghost));
        // The ghost keeps the lane it started from and shares the machine entry of the new run,
        // since both were driven with the same machine.
        Assert.Equal((film.raceRecordList[0].startLane, runs[0].machineIndex), (runs[1].startLane, runs[1].machineIndex));
        Assert.Equal(
            film.raceRecordList[0].sectionRecordList.Select(passing => passing.passageTime),
            runs[1].sectionRecordList.Select(passing => passing.passageTime)
        );

        // A closed ring of group pieces, as the course editor makes it.
        var course = new Course
        {
            name = "Ring",
            sectionList =
            [
                new() { itemId = 30110199 },
                .. Enumerable
                    .Range(0, 4)
                    .SelectMany(_ =>
                        new CourseSection[]
                        {
                            new() { itemId = 30160100 },
                            new() { itemId = 30110100 },
                        }
                    ),
            ],
        };
        // Four pairs after the start piece make nine pieces. The last 30110100 is taken out again,
        // because the start piece stands in its place when the ring closes: eight pieces are left,
        // and the last 30160100 leads back to the start.
        course.sectionList.RemoveAt(8);
        Machine preset = (await player.DoAsync<ApiTavrinResponseRaceTestRunPresetMachine>("race/testRun/presetMachine")).machineList[0];
        RaceEntry test = (
            await player.DoAsync<ApiTavrinResponseRaceTestRunEntryRace>(
                "race/testRun/entryRace",
                new ApiTavrinRequestRaceTestRunEntryRace { course = course, presetMachineId = preset.machineId }
            )
        ).raceEntry!;
        film = (await Film(player, test)).raceResultData!;
        // The eight pieces sent come back as twelve sections, since a group piece is laid as more
        // than one. The course names no number of laps, and three are run.
        Assert.Equal((3, 12), (film.laps, film.courseData!.sectionList.Count));
        Assert.Equal(machine.profileId, film.machineList[0].profileId);

        // A course of one piece with the id 5 is refused with 10200. The stamina is compared only
        // after this, so the refusal is covered too.
        await player.CallAsync<ApiTavrinResponseRaceTestRunEntryRace>(
            "race/testRun/entryRace",
            new ApiTavrinRequestRaceTestRunEntryRace
            {
                course = new Course { sectionList = [new() { itemId = 5 }] },
                presetMachineId = 1,
            }
        );
        Assert.Equal(10200, player.Code);
        Assert.Equal(stamina, await player.StaminaAsync());
    }

    [Fact]
    public async Task Practice_runs_on_the_test_course()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        long machine = (await player.MachineAsync()).machineId;
        Course course = await player.BuildCourseAsync(2);
        // Nothing has been chosen yet, and still the course reported as the test course must be
        // the one a practice run takes place on.
        Assert.Equal(await NameOfTestCourse(), (await Run()).courseData!.name); // before one is chosen too
        await player.DoAsync<ApiTavrinResponseMyCourseSetTestCourse>(
            "myCourse/setTestCourse",
            new ApiTavrinRequestMyCourseSetTestCourse { courseId = 2, startLane = 3 }
        );
        Assert.Equal(course.name, await NameOfTestCourse());
        // The first run on the chosen course has no ghost, although a run was made before the
        // choice: only runs on the same course are brought along. The second run then has one.
        for (int ghosts = 0; ghosts < 2; ghosts++)
        {
            RaceResultRecord film = await Run();
            Assert.Equal(
                (course.name, 3, ghosts),
                (film.courseData!.name, film.raceRecordList[0].startLane, film.raceRecordList.Count(lane => lane.ghost != 0))
            );
        }

        async Task<string> NameOfTestCourse() =>
            (await player.DoAsync<ApiTavrinResponseMyCourseGetTestCourse>("myCourse/getTestCourse")).course!.name;
        // Names neither a course nor a type of practice, so the server decides where the run takes
        // place. Each call is a new run and can leave a ghost for the next.
        async Task<RaceResultRecord> Run() =>
            (
                await Film(
                    player,
                    (
                        await player.DoAsync<ApiTavrinResponseRacePracticeEntryRace>(
                            "race/practice/entryRace",
                            new ApiTavrinRequestRacePracticeEntryRace { machineId = machine }
                        )
                    ).raceEntry!
                )
            ).raceResultData!;
    }

    /// <summary>
    /// The runs are confirmed like real races, so a count of zero cannot come from races left open.
    /// Finishes and wins are added up, and the sum must be zero over the player's whole time.
    /// </summary>
    [Fact]
    public async Task Practice_counts_for_no_mission()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await Racer(server);
        long machine = (await player.MachineAsync()).machineId;
        for (int i = 0; i < 4; i++)
        {
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRacePracticeEntryRace>(
                    "race/practice/entryRace",
                    new ApiTavrinRequestRacePracticeEntryRace { machineId = machine, raceUniqueId = "practice:1001" }
                )
            ).raceEntry!;
            await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
            );
        }
        Assert.Equal(
            0,
            await server.Server.WithStoreAsync(store =>
                store.Count(player.UserId, "did:race.finish", "ever") + store.Count(player.UserId, "did:race.win", "ever")
            )
        );
    }

    /// <summary>
    /// Gives a player who is ready to race: new, with the machine chosen in the tutorial and one
    /// item used after that. The caller owns the client and disposes it. Other test classes may use
    /// it too.
    /// </summary>
    internal static async Task<TestClient> Racer(TestServer server)
    {
        TestClient player = await server.NewPlayerAsync();
        await player.DoAsync<ApiTavrinResponseTutorialMachineSelect>(
            "tutorial/machineSelect",
            new ApiTavrinRequestTutorialMachineSelect { selectId = 1 }
        );
        await player.DoAsync<ApiTavrinResponseItemConsume>(
            "item/consume",
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new()
                    {
                        itemId = 20101200,
                        rarity = 1,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        return player;
    }

    /// <summary>
    /// Enters and confirms with nothing in between, which shows that the film, the start and the
    /// result screen are not needed for payment. One entry gives one result. The race may be lost,
    /// so a caller who needs a win has to look at the position.
    /// </summary>
    internal static async Task<RaceResult> Race(TestClient player, int stage, int level)
    {
        RaceEntry entry = (
            await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace", await Order(player, $"world:{stage}", level))
        ).raceEntry!;
        return Assert.Single((await Confirm(player, entry)).raceResultList);
    }

    /// <summary>
    /// Builds the request without sending it, so that a test can send it twice or expect a refusal.
    /// It asks the server for the machine and the map list first, and therefore fits no place where
    /// the next call must be the entry itself.
    /// </summary>
    internal static async Task<ApiTavrinRequestRaceEntryRace> Order(TestClient player, string race, int level)
    {
        Machine machine = await player.MachineAsync();
        // The buffs come grouped by event, but an entry takes them as one flat list. They are sent
        // back as the server offered them.
        IEnumerable<RaceWorldBuff> buffs = (
            await player.DoAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList")
        ).worldBuffEventList.SelectMany(found => found.worldBuffList);
        return new ApiTavrinRequestRaceEntryRace
        {
            raceUniqueId = race,
            raceCategory = 4,
            machineId = machine.machineId,
            level = level,
            worldBuffList = [.. buffs],
        };
    }

    /// <summary>
    /// Asks for the computed race without closing it, so it can be called again, before or after
    /// the start. The category comes from the entry, which lets it serve practice and test runs as
    /// well as world races.
    /// </summary>
    private static Task<ApiTavrinResponseRacePreResult> Film(TestClient player, RaceEntry entry) =>
        player.DoAsync<ApiTavrinResponseRacePreResult>(
            "race/preResult",
            new ApiTavrinRequestRacePreResult
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = (uint)entry.raceCategory,
                startType = 3,
                requestCount = 1,
            }
        );

    /// <summary>
    /// Closes one race and collects its reward. The request takes a list, and the long run uses
    /// that to close several at once.
    /// </summary>
    private static Task<ApiTavrinResponseRaceConfirmed> Confirm(TestClient player, RaceEntry entry) =>
        player.DoAsync<ApiTavrinResponseRaceConfirmed>(
            "race/confirmed",
            new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
        );
}
