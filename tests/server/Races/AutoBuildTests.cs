/*
 * Checks the machine builder from two sides: most tests send "machine/buildMachineSetting" to a
 * running test server, and two drive PartsSearch directly inside the store. Each test starts its
 * own server and player, so no state passes from one test to another. The usual path is to lay
 * parts into the garage through WithStoreAsync, hand the machine id and its settings out of that
 * callback, ask for a build and judge the answer. The answer is only a proposal, so tests that
 * need it on the machine send "machine/updateMachineSetting" afterwards. Times are measured
 * independently of the answer in the first test, by driving the settings with CourseTrial.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class AutoBuildTests
{
    /// <summary>
    /// The kit and the builds are driven equally often, so that their summed seconds can be
    /// compared.
    /// </summary>
    private const int Runs = 20;

    /// <summary>Whatever is chosen, here by chance: the machine that comes out drives, faster than the kit, and never worse than the one
    /// that stood there.</summary>
    [Fact]
    public async Task Whatever_is_chosen_becomes_a_machine_that_drives()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting>? kit) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // One of each catalogue part that has a position goes into the garage before the first
            // request, so the random choices below meet a full stock. Parts without a position are
            // left out.
            foreach (CataloguePart part in RaceCatalogue.Default.Parts.Values.Where(part => part.Positions.Length > 0))
                request.Service<PartBox>().Make(part.ItemId, 1);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            return (own.Id, request.Service<Machines>().Settings(own));
        });
        // One trial for each course of the catalogue. The same list times the kit and later the
        // builds, otherwise the sums would not be comparable.
        CourseTrial[] courses =
        [
            .. RaceCatalogue.Default.Courses.Values.Select(course => new CourseTrial(RaceCatalogue.Default, course.Track, course.Laps)),
        ];
        // The kit's total over all courses is the upper limit for each build, however many rounds
        // have passed.
        double slowest = courses.Sum(course => course.Run(Physics(kit), Runs).Seconds);
        // The seeds are fixed, so a failing choice can be repeated. The rounds depend on each
        // other: each ends by mounting its build, and the next one has to hold its own against
        // that machine.
        for (int seed = 0; seed < 4; seed++)
        {
            ApiTavrinResponseMachineBuildMachineSetting answer = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
                "machine/buildMachineSetting",
                new ApiTavrinRequestMachineBuildMachineSetting
                {
                    machineId = machine,
                    machinePartsSettingList = MachineBuild.Settings(RandomMachines.Next(RaceCatalogue.Default, new Random(seed))),
                }
            );
            // The gain counts against the machine that is mounted. Seed 0 meets the bare kit and
            // must win at least 100 ms; seeds 1 to 3 meet the build of the round before, where a
            // gain of 0 is good enough.
            int leastGain = seed == 0 ? 100 : 0; // a kit can be better with the whole catalogue in the garage
            Assert.True(answer.gainMsec >= leastGain && answer.finishGainBp >= 0, $"{answer.gainMsec} ms, {answer.finishGainBp} bp");
            List<MachinePartsSetting> built = answer.machinePartsSettingList;
            List<TrialResult> results = [.. courses.Select(course => course.Run(Physics(built), Runs))];
            // Finishing is checked for each course on its own, but time only as a sum. A build may
            // therefore lose time on one course if it wins it back on others, but it may not fail
            // on a single one.
            Assert.All(results, result => Assert.InRange(result.Finished, 0.75, 1));
            // The lower limit of 1 keeps an empty or zero total from passing as a very fast
            // machine.
            Assert.InRange(results.Sum(result => result.Seconds), 1, slowest);
            // Without this step each seed would be compared with the kit again. The purge list
            // names the positions of the first kit in each round, not those of the build mounted
            // last.
            await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
                "machine/updateMachineSetting",
                new ApiTavrinRequestMachineUpdateMachineSetting
                {
                    machineId = machine,
                    machinePartsSettingList = built,
                    purgePositionIdList = [.. kit.Select(setting => setting.positionId)],
                }
            );
        }
    }

    /// <summary>With these parts beside the kit, races take a second less. Not every wish found them, least of all where another
    /// body was chosen first.</summary>
    [Theory]
    [InlineData(13400500, 14000400, 14100400, 15000300)]
    [InlineData(13100500, 15200500, 15300300, 10202700)]
    public async Task What_makes_the_machine_faster_is_found_by_each_wish(params int[] parts)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting> kit) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            List<MachinePartsSetting> settings = request.Service<Machines>().Settings(own);
            // The parts only lie in the garage and must be found there, except a body: that one
            // also replaces the body in the settings that are sent, as if the player had chosen
            // it. The machine in the store is not changed.
            foreach (int part in parts)
            {
                PartDocument spare = request.Service<PartBox>().Make(part, 1);
                if (RaceCatalogue.Default.Parts[part].Positions.Contains(Definitions.PositionId.BODY))
                    settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)!.parts = PartBox.OnMachine(spare);
            }
            return (own.Id, settings);
        });
        // The gains are collected under their wish and checked together at the end, so a failure
        // shows which of the four wishes missed the parts.
        Dictionary<int, int> gains = [];
        // No build is mounted between the requests, so all four wishes start from the same
        // machine. Each request names the same parameter for all positions of the kit.
        foreach (
            int basic in new[]
            {
                Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED,
                Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DASH,
                Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_CORNER_SPEED,
                Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DURABILITY,
            }
        )
            gains[basic] = (
                await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
                    "machine/buildMachineSetting",
                    new ApiTavrinRequestMachineBuildMachineSetting
                    {
                        machineId = machine,
                        machinePartsSettingList = kit,
                        partsWishList =
                        [
                            .. kit.Select(setting => new PartsWish { positionId = setting.positionId, raceBasicParamId = basic }),
                        ],
                    }
                )
            ).gainMsec;
        // Half a second is the least that counts as having found the parts. The upper limit
        // catches gains too large to be believed.
        Assert.All(gains, gain => Assert.InRange(gain.Value, 500, 5000));
    }

    /// <summary>The machine has a rare motor, and the garage others, too. The cup wants a beginner's.</summary>
    [Fact]
    public async Task What_is_built_for_a_cup_is_let_into_it()
    {
        const int starterMotors = 201;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        UserCup cup = await player.OpenCupAsync(motors: starterMotors);
        long machine = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            // Each motor of the catalogue is made once. Those with a rarity above 3 are mounted in
            // turn, each replacing the one before, so the last of them stays on the machine.
            foreach (
                CataloguePart motor in RaceCatalogue.Default.Parts.Values.Where(part =>
                    part.Positions.Contains(Definitions.PositionId.MOTOR)
                )
            )
            {
                PartDocument part = request.Service<PartBox>().Make(motor.ItemId, 1);
                if (motor.Rarity > 3)
                    own.Positions[Definitions.PositionId.MOTOR] = part.Id;
            }
            request.Service<Machines>().Save(own);
            return own.Id;
        });
        // The refusal proves the starting point: if the cup let this machine in already, the entry
        // at the end would say nothing about the build.
        await player.CallAsync<ApiTavrinResponseRaceUserCupEntryRace>(
            "race/userCup/entryRace",
            new ApiTavrinRequestRaceUserCupEntryRace { userCupId = cup.userCupId, machineId = (int)machine }
        );
        Assert.Equal(19014, player.Code); // the machine breaks the rules

        // Neither settings nor wishes are sent, only the race. Its id is the cup's with a prefix,
        // so cup 7 becomes "cup:7".
        ApiTavrinResponseMachineBuildMachineSetting built = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
            "machine/buildMachineSetting",
            new ApiTavrinRequestMachineBuildMachineSetting { machineId = machine, raceUniqueId = $"cup:{cup.userCupId}" }
        );
        // An entry names only the machine's id and brings no settings, so the build has to be
        // mounted before the cup is tried again.
        await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting { machineId = machine, machinePartsSettingList = built.machinePartsSettingList }
        );
        Assert.True((await player.EnterCupAsync(cup.userCupId)).isMine);
    }

    /// <summary>A twin of the machine's own body would take its paint away, and bring nothing.</summary>
    [Fact]
    public async Task The_own_body_stays_on_the_machine()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting> kit, PartDocument twin) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            List<MachinePartsSetting> settings = request.Service<Machines>().Settings(own);
            // The twin is made from the same partsId as the mounted body, so the two differ in
            // their instance.
            return (own.Id, settings, request.Service<PartBox>().Make(BodyOf(settings).partsId, 1));
        });
        // The id has to be read before the next line, which overwrites it in the same object.
        long body = BodyOf(kit).instanceId;
        // The request now asks for the twin, while the machine in the store still has its own
        // body.
        BodyOf(kit).instanceId = twin.Id;
        ApiTavrinResponseMachineBuildMachineSetting answer = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
            "machine/buildMachineSetting",
            new ApiTavrinRequestMachineBuildMachineSetting { machineId = machine, machinePartsSettingList = kit }
        );
        Assert.Equal(body, BodyOf(answer.machinePartsSettingList).instanceId);
    }

    /// <summary>They drive alike, but the rarer one can be customized more.</summary>
    [Fact]
    public async Task Of_twins_the_rarer_one_is_mounted()
    {
        // These are the parts of the first row of the wish test above, which are known to save
        // time, so the builder has a reason to mount them.
        int[] faster = [13400500, 14000400, 14100400, 15000300];
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting> kit) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // Each of the four parts is made twice, with rarity 1 and with rarity 4, which gives
            // eight spares in the garage.
            foreach (int part in faster)
            foreach (int rarity in new[] { 1, 4 })
                request.Service<PartBox>().Make(part, rarity);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            return (own.Id, request.Service<Machines>().Settings(own));
        });
        ApiTavrinResponseMachineBuildMachineSetting answer = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
            "machine/buildMachineSetting",
            new ApiTavrinRequestMachineBuildMachineSetting { machineId = machine, machinePartsSettingList = kit }
        );
        // OfType drops positions without a part, and the filter leaves out kit parts, whose rarity
        // doesn't matter here.
        List<MachineParts> mounted =
        [
            .. answer
                .machinePartsSettingList.Select(setting => setting.parts)
                .OfType<MachineParts>()
                .Where(part => faster.Contains(part.partsId)),
        ];
        // Assert.All accepts an empty list, so without this line a build that mounts none of the
        // parts would pass.
        Assert.NotEmpty(mounted);
        Assert.All(mounted, part => Assert.Equal(4, part.rarity));
    }

    /// <summary>More was done to the motor that is mounted, but it helps less.</summary>
    [Theory]
    [InlineData(4, 0)]
    [InlineData(0, 4)]
    public async Task A_motor_leaves_its_place_to_a_faster_twin(int awakened, int saving)
    {
        // The number of slots serves twice: as the rarity the twin is made with, and as the number
        // of its customizations.
        const int rpm = 31001,
            current = 31003,
            skill = 102,
            slots = 3;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting> kit, long faster) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            PartBox box = request.Service<PartBox>();
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            // Both motors have the same ItemId, so the twin can only be faster through what is
            // added to it below.
            PartDocument motor = box.Get(own.Positions[Definitions.PositionId.MOTOR]),
                twin = box.Make(motor.ItemId, slots);
            // Each row improves the mounted motor in one way only: the first gives it a skill of
            // level 4, the second a customization of level 4.
            if (awakened > 0)
                motor.Awakening.Add(new AwakeningSkillSlot { skillId = skill, skillLevel = awakened });
            if (saving > 0)
                motor.Customize.Add(
                    new CustomizeSlot
                    {
                        customizeId = current,
                        result = 1,
                        customizeLevel = saving,
                    }
                );
            // The twin gets the same customization in slots 0, 1 and 2, while the mounted motor
            // has one at most.
            for (int slot = 0; slot < slots; slot++)
                twin.Customize.Add(
                    new CustomizeSlot
                    {
                        slot = slot,
                        customizeId = rpm,
                        result = 3,
                    }
                );
            // Both motors were changed after they were fetched or made. They are saved here
            // because the build request later works from the store, not from these objects.
            store.Save(motor);
            store.Save(twin);
            return (own.Id, request.Service<Machines>().Settings(own), twin.Id);
        });
        ApiTavrinResponseMachineBuildMachineSetting answer = await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
            "machine/buildMachineSetting",
            new ApiTavrinRequestMachineBuildMachineSetting { machineId = machine, machinePartsSettingList = kit }
        );
        MachineParts mounted = answer.machinePartsSettingList.Find(setting => setting.positionId == Definitions.PositionId.MOTOR)!.parts!;
        // Instances are compared, as both motors share their partsId. The message adds the
        // promised gain, which tells a missed twin from one that was judged slower.
        Assert.True(mounted.instanceId == faster, $"the slower motor stays, and {answer.gainMsec} ms are promised");
    }

    /// <summary>With nothing but a twin of a motor that is too fast for the course, no build is better than another, and the search must end.</summary>
    [Fact]
    public async Task Where_no_machine_reaches_the_goal_the_search_ends()
    {
        const int crownCircuit = 1012;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            List<MachinePartsSetting> settings = request.Service<Machines>().Settings(store.All<MachineDocument>(player.UserId).First());
            // Parts without a motorRpm count as 0 here, so a motor wins the comparison over the
            // whole catalogue.
            int fastest = RaceCatalogue.Default.Parts.Values.MaxBy(part => part.Params.GetValueOrDefault("motorRpm"))!.ItemId;
            // Two copies of the same motor: the first is mounted in the settings, the second is
            // the only other part the search can turn to.
            List<PartDocument> motors = [.. Enumerable.Range(0, 2).Select(_ => request.Service<PartBox>().Make(fastest, 1))];
            settings.Find(setting => setting.positionId == Definitions.PositionId.MOTOR)!.parts = PartBox.OnMachine(motors[0]);
            CatalogueCourse course = RaceCatalogue.Default.Courses[crownCircuit];
            PartsSearch search = new(request, PartsAdvice.TrialOn(course.Record(), course.Laps), settings, overLimit: 0, motors);
            // The case only holds if the machine never finishes at the start. Otherwise the search
            // would have a result to improve on.
            Assert.Equal(0, search.Result.Finished);
            int changes = 0;
            // Improve returns null once it finds no further change. Swapping equal motors back and
            // forth would never get there, so the twentieth change fails the test instead of
            // letting it hang.
            while (search.Improve(0.03, rebuilds: true) is not null)
                Assert.True(++changes < 20, "still changing");
            return 0;
        });
    }

    /// <summary>Dozens of parts make it faster still. The one that keeps it on the track wasn't even tried, and whoever had such a machine lost
    /// one race after the other.</summary>
    [Fact]
    public async Task A_machine_that_often_flies_off_gets_the_part_that_keeps_it_on_the_track()
    {
        const int harbourSteps = 1008,
            stage = 100303;
        // Only parts for these positions are offered as spares, so the cure has to come from the
        // drive, the wheels or the tires.
        int[] places =
        [
            Definitions.PositionId.MOTOR,
            Definitions.PositionId.GEAR,
            Definitions.PositionId.FRONT_WHEEL,
            Definitions.PositionId.REAR_WHEEL,
            Definitions.PositionId.FRONT_TIRE,
            Definitions.PositionId.REAR_TIRE,
        ];
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (TrialResult before, TrialResult then) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // A part that fits several of these positions is still made only once.
            List<PartDocument> spare =
            [
                .. RaceCatalogue
                    .Default.Parts.Values.Where(part => part.Positions.Intersect(places).Any())
                    .Select(part => request.Service<PartBox>().Make(part.ItemId, 1)),
            ];
            CatalogueCourse course = RaceCatalogue.Default.Courses[harbourSteps];
            // The search starts from the machine of the stage's first rival, not from the player's
            // own, and runs on the course it is known to fly off from.
            PartsSearch search = new(
                request,
                PartsAdvice.TrialOn(course.Record(), course.Laps),
                MachineBuild.Settings(RaceCatalogue.Default.Stages[stage].Rivals[0].Machine),
                overLimit: 0,
                spare
            );
            // The result is taken before Improve runs, because the same property is read again
            // afterwards for the comparison.
            TrialResult now = search.Result;
            search.Improve(0.05);
            return (now, search.Result);
        });
        // This checks the starting point: the machine must finish sometimes, but not reliably. If
        // it fails, the rival or the course has changed, and the next line would no longer prove
        // anything.
        Assert.InRange(before.Finished, 0.2, 0.8);
        Assert.InRange(then.Finished, 0.95, 1);
    }

    /// <summary>
    /// Hands out the object inside the list, not a copy, so an assignment through it changes the
    /// settings that are sent. The list must contain a body position, or the call throws.
    /// </summary>
    private static MachineParts BodyOf(List<MachinePartsSetting> settings) =>
        settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)!.parts!;

    /// <summary>
    /// The kit and the builds go through the same calculation, so a difference in their times comes
    /// from the parts alone.
    /// </summary>
    private static MachinePhysics Physics(List<MachinePartsSetting> build) =>
        MachineBuild.OfPlayer(
            RaceCatalogue.Default,
            MachineValues.Of(RaceTables.Default, build, _ => null, [MachineBuild.StandardCells]),
            build
        );
}
