/*
 * Answers a player's questions about a race before he enters it, and keeps his choices. Details,
 * rules and the machine check all read a race's rules through RulesOf, so they agree with each
 * other. Course records are added only for catalogue courses: the player's best, the fastest known
 * drive and typical times by season class. Start lanes and favourite courses live in the player's
 * ChoiceDocument, which is changed and then saved.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Server.Races;

/// <summary>What a player looks up and chooses before a race: details, rules, start lanes, favourite courses.</summary>
public sealed class RaceInfoCommands : CommandGroup
{
    /// <summary>
    /// MostLanes is the highest start lane a player may set. ClassesShown is the size of the window
    /// of average times, and there must be at least that many season classes, or Math.Clamp in
    /// Detail throws.
    /// </summary>
    private const int MostLanes = 5,
        ClassesShown = 6;

    /// <summary>
    /// The answer is built in two steps: first what any race can tell, then the records, which need
    /// a course from the catalogue.
    /// </summary>
    [Command("race/detailInfo", Reads = true)]
    public ApiTavrinResponseRaceDetailInfo Detail(Request request, ApiTavrinRequestRaceDetailInfo body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        RaceInfo race = entries.Describe(body.raceUniqueId);
        IReadOnlyList<int> rules = RulesOf(request, body.raceUniqueId);
        // The course info has three boxes even when a text is empty, so each text keeps its place.
        // A race without a start time gets no schedule.
        ApiTavrinResponseRaceDetailInfo answer = new()
        {
            partsRegulationList = PartRules.Find(rules),
            effectRegulationList = SkillRules.Find(rules),
            scheduleList = race.startTime == "" ? [] : [new TextBox { title = race.name, value = race.startTime }],
            courseOtherInfo =
            [
                new TextBox { value = race.name },
                new TextBox { value = race.course?.name ?? "" },
                // The course's own words stand below.
                new TextBox { value = race.description == race.course?.comment ? "" : race.description },
            ],
        };
        // Other courses, such as one built by a player, have no CatalogueCourse to compute times
        // from, so the answer ends here with both record lists left alone.
        if (race.course is null || !RaceCatalogue.Default.Courses.TryGetValue(race.course.courseId, out CatalogueCourse? course))
            return answer;

        // Used twice: as the class beside the player's own record, and as the middle of the window
        // of classes.
        ClassLevel level = request.Service<Seasons>().ClassOf(request.UserId);
        BestDocument? best = request.Service<RaceMachines>().Best(course.CourseId);
        // The player's own record comes first, then the fastest. Without a best time the first row
        // still stands, with the text for -1 as its time.
        answer.playerCourseRecordList =
        [
            best is null
                ? new CourseTimeRecord { time = RaceTimes.Text(-1) }
                : Record(best.Time, best.MachineName, best.Parts, request.Player.Name, level),
            Fastest(request, course),
        ];
        // The window has room for a few: those around the player's own.
        IReadOnlyList<SeasonClass> classes = Server.Seasons.Classes;
        // With 20 classes, step 10 skips 7 and shows the next six. Step 1 would skip -2, which
        // becomes 0, and step 19 would skip 16, which becomes 14, so six rows are shown at both
        // ends too. TimeOf gives seconds and the text wants milliseconds, hence the 1000.
        answer.averageCourseRecordList =
        [
            .. classes
                .Skip(Math.Clamp(Server.Seasons.Class(level).Step - ClassesShown / 2, 0, classes.Count - ClassesShown))
                .Take(ClassesShown)
                .Select(one => new CourseTimeRecord
                {
                    recordName = one.Name,
                    time = RaceTimes.Text((int)(course.TimeOf(one.Strength) * 1000)),
                }),
        ];
        return answer;
    }

    [Command("race/regulation/info", Reads = true)]
    public ApiTavrinResponseRaceRegulationInfo Rules(Request request, ApiTavrinRequestRaceRegulationInfo body)
    {
        IReadOnlyList<int> rules = RulesOf(request, body.raceUniqueId);
        return new ApiTavrinResponseRaceRegulationInfo
        {
            partsRegulationList = PartRules.Find(rules),
            effectRegulationList = SkillRules.Find(rules),
        };
    }

    /// <summary>
    /// The one way to a race's rules in this class; a change here reaches the details, the rules
    /// window and the machine check together.
    /// </summary>
    private static IReadOnlyList<int> RulesOf(Request request, string raceId) => request.Service<RaceEntries>().Rules(raceId);

    /// <summary>There is no group of races to choose from: who races alone practises, or goes through the world.</summary>
    [Command("race/singleRaceList", Reads = true)]
    public ApiTavrinResponseRaceSingleRaceList Single(Request request, ApiTavrinRequestRaceSingleRaceList body) => new();

    /// <summary>
    /// The machine is looked for among the asking player's own, so the id of somebody else's is
    /// refused as not found. The rules are checked against its full record, not the stored
    /// document.
    /// </summary>
    [Command("race/regulation/checkMachine", Reads = true)]
    public ApiTavrinResponseRaceRegulationCheckMachine Check(Request request, ApiTavrinRequestRaceRegulationCheckMachine body)
    {
        MachineDocument machine = request.Store.Find<MachineDocument>(request.UserId, body.machineId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_MACHINE);
        return new ApiTavrinResponseRaceRegulationCheckMachine
        {
            checkResult = PartRules.Check(request.Service<Garage.Machines>().Record(machine), RulesOf(request, body.raceUniqueId)),
        };
    }

    /// <summary>
    /// Lists only the categories for which a lane has been set; the others are simply absent.
    /// </summary>
    [Command("race/startLane/list", Reads = true)]
    public ApiTavrinResponseRaceStartLaneList StartLanes(Request request) =>
        new()
        {
            startLane =
            [
                .. ChoiceDocument
                    .Of(request)
                    .StartLanes.Select(lane => new StartLaneSetting { raceCategoryId = lane.Key, startLane = lane.Value }),
            ],
        };

    [Command("race/startLane/set")]
    public ApiTavrinResponseRaceStartLaneSet SetStartLane(Request request, ApiTavrinRequestRaceStartLaneSet body)
    {
        // Lane 0 is accepted beside 1 to 5. The category check is a range of numbers, so it holds
        // only while the allowed categories lie between OFFICIAL and UGC_TEST.
        request.Require(
            body.raceCategoryId is >= RaceCategory.OFFICIAL and <= RaceCategory.UGC_TEST && body.startLane is >= 0 and <= MostLanes,
            ErrorCode.GAME_COURSE_START_LANE_INVALID
        );
        var choice = ChoiceDocument.Of(request);
        // One lane is kept for each category, and a new choice replaces the old one.
        choice.StartLanes[body.raceCategoryId] = body.startLane;
        request.Store.Save(choice);
        return new ApiTavrinResponseRaceStartLaneSet();
    }

    /// <summary>
    /// Favourites that can no longer be described are left out before the numbering, so dataIndex
    /// has no gaps but may differ from the place in the stored list. The first one left is the
    /// default, which is also the one PracticeCommands.Usual picks when there is no test course.
    /// </summary>
    [Command("race/course/favorite/list", Reads = true)]
    public ApiTavrinResponseRaceCourseFavoriteList Favourites(Request request)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        return new ApiTavrinResponseRaceCourseFavoriteList
        {
            raceList =
            [
                .. ChoiceDocument
                    .Of(request)
                    .Favourites.Select(id => entries.Source(id)?.Describe(request, id))
                    .OfType<RaceInfo>()
                    .Select(
                        (race, i) =>
                            new RaceInfoFavorite
                            {
                                dataIndex = i,
                                isRacePracticeDefault = i == 0,
                                raceInfo = race,
                            }
                    ),
            ],
        };
    }

    [Command("race/course/favorite/save")]
    public ApiTavrinResponseRaceCourseFavoriteSave SaveFavourite(Request request, ApiTavrinRequestRaceCourseFavoriteSave body)
    {
        // A race on a catalogue course is saved as practice on that course, under the id that
        // PracticeCommands can describe. Another race keeps its own id and drops out of the list
        // once nothing describes it.
        RaceInfo race = request.Service<RaceEntries>().Describe(body.raceUniqueId);
        // The race may be over tomorrow; its course stays.
        string id =
            race.course is { } course && RaceCatalogue.Default.Courses.ContainsKey(course.courseId)
                ? $"practice:{course.courseId}"
                : race.raceUniqueId;
        var choice = ChoiceDocument.Of(request);
        // Removing before inserting moves a known favourite to the front instead of doubling it:
        // saving C into A, B, C gives C, A, B. Take then drops those that were chosen longest ago.
        choice.Favourites.Remove(id);
        choice.Favourites.Insert(0, id);
        choice.Favourites = [.. choice.Favourites.Take(ChoiceDocument.MostFavourites)];
        request.Store.Save(choice);
        return new ApiTavrinResponseRaceCourseFavoriteSave();
    }

    /// <summary>The time to beat, with the machine that drove it.</summary>
    private CourseTimeRecord Fastest(Request request, CatalogueCourse course)
    {
        // The board names who holds the record. If that is a player with a stored best for this
        // course, his own document gives time, machine and parts. Otherwise a catalogue rival
        // lends the machine for the record's time, passed in seconds: 83450 becomes 83.45.
        BoardLine record = request.Service<CourseRecords>().Of(course, course.CourseId);
        if (
            request.Store.FindKey<PlayerDocument>(record.ProfileId) is { } player
            && request.Store.Find<BestDocument>(player.Owner, course.CourseId) is { } best
        )
            return Record(best.Time, best.MachineName, best.Parts, player.Name, request.Service<Seasons>().ClassOf(player.Owner));
        (CatalogueRival rival, _) = Server.Rivals.Shown(course.CourseId, record.Result / 1000.0);
        // Time and name still come from the board; only the machine is the rival's. The class
        // stays empty when the profile isn't among the people the server knows.
        return Record(
            (int)record.Result,
            rival.MachineName,
            rival.Machine.Parts.ToDictionary(),
            record.Name,
            Server.People.Find(record.ProfileId) is { } person ? Server.People.ClassOf(person) : null
        );
    }

    /// <summary>
    /// Parts map a position to a part id. A position that is missing gives 0, and NameOf then looks
    /// for part 0.
    /// </summary>
    private CourseTimeRecord Record(int time, string machine, Dictionary<int, int> parts, string player, ClassLevel? level) =>
        new()
        {
            time = RaceTimes.Text(time),
            machineName = machine,
            playerName = player,
            playerClass = level is null ? "" : Server.Seasons.Class(level).Name,
            gearName = NameOf(parts.GetValueOrDefault(PositionId.GEAR)),
            motorName = NameOf(parts.GetValueOrDefault(PositionId.MOTOR)),
        };

    /// <summary>
    /// An id that the catalogue doesn't know gives an empty name, so a record with an old or
    /// missing part can still be shown.
    /// </summary>
    private static string NameOf(int part) => RaceCatalogue.Default.Parts.GetValueOrDefault(part)?.Name ?? "";
}
