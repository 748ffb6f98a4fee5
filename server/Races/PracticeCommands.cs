/*
 * Lets a player drive outside the paid races, in two ways. Practice takes a catalogue course or
 * the course in the player's test slot, describes it as a race, and enters it with the player's
 * own machine, alone or against made-up rivals. A test run takes the course from the request
 * itself, checks it, and drives it with a preset kit. Both end in RaceEntries.Enter with a
 * RacePlan; only practice then keeps the best time, which the race descriptions show as the
 * player's record.
 */
using System.Collections.Concurrent;
using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Races;

/// <summary>Runs that cost nothing and bring nothing: practice on known courses and tests of a course being built.</summary>
public sealed class PracticeCommands : CommandGroup, IRaceSource
{
    /// <summary>
    /// The one practiceRaceType that brings rivals; with any other value the player drives alone.
    /// </summary>
    private const int WithRivals = 2;
    /// <summary>
    /// Must stay in the catalogue: Usual looks it up by index as its last resort, and a missing key
    /// would throw.
    /// </summary>
    private const int FirstCourse = 1001;
    private const string TestId = "test";

    /// <summary>They are the same for everybody, and no race changes them.</summary>
    private readonly ConcurrentDictionary<int, List<Starter>> m_rivals = new();

    /// <summary>
    /// The same word stands before the colon in the ids built here, such as practice:1001. Change
    /// it there too, and mind that saved favourites hold such ids.
    /// </summary>
    public string Word => "practice";

    /// <summary>
    /// The test slot is asked for first, because its course belongs to the player and not to the
    /// catalogue. The answer is null for an unknown number, and also for a test slot that is empty
    /// or whose course can't be laid as a track.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId) =>
        RaceId.Number<int>(raceId) is var id && id == CourseDocument.TestSlot ? OnTestCourse(request)
        : RaceCatalogue.Default.Courses.TryGetValue(id, out CatalogueCourse? course) ? Info(request, course)
        : null;

    /// <summary>
    /// An empty filter lets all courses through; otherwise a course stays if its laps are among
    /// those named.
    /// </summary>
    [Command("race/practice/raceList", Reads = true)]
    public ApiTavrinResponseRacePracticeRaceList List(Request request, ApiTavrinRequestRacePracticeRaceList body) =>
        new() { raceList = [.. Races(request).Where(race => body.lapsFilter.Count == 0 || body.lapsFilter.Contains(race.laps))] };

    /// <summary>Where a machine is tried out: on the test course, else on the favourite one, or on the first one there is.</summary>
    internal static RaceInfo Usual(Request request)
    {
        // Favourites are described one after the other only until one gives a race, so an id
        // without a source, or one that is no longer described, is passed over.
        RaceEntries entries = request.Service<RaceEntries>();
        return OnTestCourse(request)
            ?? ChoiceDocument
                .Of(request)
                .Favourites.Select(id => entries.Source(id)?.Describe(request, id))
                .FirstOrDefault(race => race is not null)
            ?? Info(request, RaceCatalogue.Default.Courses[FirstCourse]);
    }

    /// <summary>
    /// The run is filed as practice under the course's id, whichever race the course was taken
    /// from. So practising the course of some other race counts towards the same best time as
    /// choosing that course from the list.
    /// </summary>
    [Command("race/practice/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRacePracticeEntryRace Enter(Request request, ApiTavrinRequestRacePracticeEntryRace body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        RaceInfo race = body.raceUniqueId != "" ? entries.Describe(body.raceUniqueId) : Usual(request);
        // Battery 0 needs no stock. For another one, at least one of each item in its price must
        // be held; this check takes nothing from the ledger.
        request.Require(
            body.batteryItemId is 0 || RaceMachines.BatteryPrice(body.batteryItemId).All(item => request.Ledger.Held(item.itemId) > 0),
            ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY
        );

        Course course = race.course!;
        // Lane 0 is replaced only on the test course, by the lane kept with that course. On other
        // courses it goes into the plan as it is.
        EntryDocument entry = entries.Enter(
            new RacePlan
            {
                Category = Definitions.RaceCategory.PRACTICE,
                RaceId = $"practice:{course.courseId}",
                Name = race.name,
                Course = course,
                Laps = race.laps,
                Own = request.Service<RaceMachines>().Own(body.machineId, body.batteryItemId, course.courseId),
                Rivals = body.practiceRaceType == WithRivals ? Rivals(course) : [],
                StartLane =
                    body.startLane != 0 || course.courseId != CourseDocument.TestSlot
                        ? body.startLane
                        : request.Service<Courses>().Find(CourseDocument.TestSlot)!.TestLane,
            }
        );
        // Needs the computed entry, so it comes after Enter. What it keeps is read back through
        // Best when races are described.
        request.Service<RaceMachines>().KeepBest(course.courseId, entry);
        return new ApiTavrinResponseRacePracticeEntryRace { raceEntry = entry.Record() };
    }

    /// <summary>The kits, as machines that anybody may try a course with.</summary>
    [Command("race/testRun/presetMachine", Reads = true)]
    public ApiTavrinResponseRaceTestRunPresetMachine Presets(Request request) =>
        new() { machineList = [.. RaceCatalogue.Default.Kits.Select(kit => Preset(request, kit).Machine)] };

    /// <summary>
    /// The course comes with the request and is checked in steps: it must be there, have an allowed
    /// size, and be laid as a track. Only then is the kit looked up and the race computed.
    /// </summary>
    [Command("race/testRun/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTestRunEntryRace Test(Request request, ApiTavrinRequestRaceTestRunEntryRace body)
    {
        Course? course = body.course;
        request.Require(course is not null, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // Stands before the laying of the track, so that TryLay is only given a course that has
        // passed the size check.
        new CourseEditing.CourseCheck(request, course).CheckSize();
        // The reason for a failure is dropped: a course that can't be laid is refused with the
        // same code as a missing one. The track is needed again below for the number of laps.
        var track = Track.TryLay(RaceCatalogue.Default, course, out _);
        request.Require(track is not null, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // Works on the course object itself, which then goes into the plan, so it has to run
        // before Enter.
        CourseEditing.Pillars.Renew(course);
        // SelectId is also the machineId that Preset writes, so an id from the presetMachine list
        // can be sent back here.
        CatalogueKit kit = RaceCatalogue.Default.Kits.FirstOrDefault(kit => kit.SelectId == body.presetMachineId)
            ?? throw new Refusal(ErrorCode.GAME_COURSE_PRESET_MACHINE_DOES_NOT_EXIST);
        // The plan names no rivals and no start lane, and no best time is kept afterwards, unlike
        // in Enter.
        return new ApiTavrinResponseRaceTestRunEntryRace
        {
            raceEntry = request
                .Service<RaceEntries>()
                .Enter(
                    new RacePlan
                    {
                        Category = Definitions.RaceCategory.TEST_RUN,
                        RaceId = TestId,
                        Name = course.name,
                        Course = course,
                        Laps = track.UsualLaps,
                        Own = Preset(request, kit),
                    }
                )
                .Record(),
        };
    }

    /// <summary>It drives for the player, so it carries the player's number: that is how the race finds its own lane.</summary>
    private static Starter Preset(Request request, CatalogueKit kit)
    {
        // A kit has no customized parts, hence the null for each. The standard cells are counted
        // in the values and named again in the machine's record; change both together, or the
        // shown parameters no longer match the listed items.
        List<MachinePartsSetting> settings = MachineBuild.Settings(kit.Machine);
        List<MachineValue> values = MachineValues.Of(RaceTables.Default, settings, _ => null, [MachineBuild.StandardCells]);
        Machine machine = new()
        {
            machineId = kit.SelectId,
            profileId = request.Player.ProfileId,
            name = kit.Name,
            calcBasicParams = MachineValues.CalcBasicParams(RaceTables.Default, values),
            machinePartsSettingList = settings,
            addParamItemIdList = [MachineBuild.StandardCells],
            classLevel = new ClassLevel(),
            userDisplayData = Shown.Display(request.Player),
        };
        return new Starter(machine, request.Player.Name, MachineBuild.OfPlayer(RaceCatalogue.Default, values));
    }

    /// <summary>
    /// Rivals are made once for each course and then shared by later races, so the lists must not
    /// be changed. Requests at the same moment may both make them, but only one list is kept. A
    /// course outside the catalogue, such as the one in the test slot, has none.
    /// </summary>
    private List<Starter> Rivals(Course course) =>
        RaceCatalogue.Default.Courses.TryGetValue(course.courseId, out CatalogueCourse? known)
            ? m_rivals.GetOrAdd(known.CourseId, _ => Rivals(known))
            : [];

    /// <summary>As many as the course has room for, from slower than a kit to clearly faster.</summary>
    private List<Starter> Rivals(CatalogueCourse known)
    {
        // One lane is left for the player: three lanes take the first two strengths, 0.1 and 0.3,
        // and five or more take all four. The order therefore decides which rivals a narrow course
        // gets. TimeOf turns each strength into the time for which the nearest rival is sought.
        bool jumps = known.Track.HasJump;
        double[] strengths = [0.1, 0.3, -0.1, 0.5];
        return
        [
            .. Server
                .Rivals.Nearest(known.CourseId, strengths.Take(known.Lanes - 1).Select(known.TimeOf))
                .Select(rival => Server.Rivals.Make(rival, jumps, (250, 700))),
        ];
    }

    /// <summary>
    /// Sorted by id, since a dictionary promises no order of its own.
    /// </summary>
    internal static IEnumerable<RaceInfo> Races(Request request) =>
        RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId).Select(course => Info(request, course));

    /// <summary>None when the player has chosen none.</summary>
    private static RaceInfo? OnTestCourse(Request request) =>
        request.Service<Courses>().Find(CourseDocument.TestSlot)?.Course is not { } course
        || Track.TryLay(RaceCatalogue.Default, course, out _) is not { } track
            ? null
            : new RaceInfo
            {
                id = course.courseId,
                raceUniqueId = $"practice:{course.courseId}",
                raceCategory = Definitions.RaceCategory.PRACTICE,
                name = course.name,
                laps = track.UsualLaps,
                myCourseRecord = RaceTimes.Text(request.Service<RaceMachines>().Best(course.courseId)?.Time ?? -1),
                course = course,
            };

    /// <summary>
    /// Best gives null for a course not yet driven; -1 then stands for no time.
    /// </summary>
    private static RaceInfo Info(Request request, CatalogueCourse course) =>
        new()
        {
            id = course.CourseId,
            raceUniqueId = $"practice:{course.CourseId}",
            raceCategory = Definitions.RaceCategory.PRACTICE,
            name = course.Name,
            description = course.Text,
            laps = course.Laps,
            myCourseRecord = RaceTimes.Text(request.Service<RaceMachines>().Best(course.CourseId)?.Time ?? -1),
            course = course.Record(),
        };
}
