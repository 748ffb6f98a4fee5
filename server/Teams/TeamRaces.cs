/*
 * Runs time attacks on a team's course and answers the commands that show, change or reset that
 * course. Enter stamps a race entry with an id made of the team and its course number. Result, or
 * Pay when the player left early, hands the finished entry to Keep, which updates the player's
 * record, earns points and stores a TeamRunDocument. That document marks the entry as handled, and
 * Result builds its answer from it. Choose, Drop and Reset go through TeamCourses.Begin, which
 * raises the course number, so entries and records with the former number stop counting.
 */
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>What a time attack changed, so that asking again gives the same answer. Its number is the entry's.</summary>
public sealed class TeamRunDocument : Document
{
    /// <summary>The time that counted before; 0 for none.</summary>
    public int Before { get; set; }

    /// <summary>In a battle: the time before is one on another course, and the player decides which of them counts.</summary>
    public bool IsChoice { get; set; }

    /// <summary>
    /// Empty when the player had no record in this ranking before the run.
    /// </summary>
    public string MachineBefore { get; set; } = "";
    public int Points { get; set; }
}

/// <summary>Time attacks on the team's course, and the commands around that course.</summary>
public sealed class TeamRaces : CommandGroup, IRaceSource
{
    /// <summary>Runs a day that earn points: as the best, and without being it. A leader can empty the ranking at will.</summary>
    private const int PaidBests = 5,
        PaidRuns = 3;

    /// <summary>
    /// The same word opens the ids that CurrentRace builds and the prefix that
    /// TeamCourses.MachineOf looks for, so the three change together.
    /// </summary>
    public string Word => "team";

    public RaceInfo? Describe(Request request, string raceId)
    {
        // For "team:12:3" this is the team, 12. The course below is the one the team has now; the
        // 3 isn't compared with its course number.
        int id = RaceId.Number<int>(raceId);
        if (request.Service<Teams>().Find(id) is not { } team)
            return null;
        (Course course, int laps, string maker) = request.Service<TeamCourses>().Of(team);
        return new RaceInfo
        {
            id = id,
            raceUniqueId = raceId,
            raceCategory = Definitions.RaceCategory.TEAM_COURSE,
            name = course.name,
            description = maker,
            laps = laps,
            course = course,
        };
    }

    [Command("race/teamCourse/getUseStamina", Reads = true)]
    public ApiTavrinResponseRaceTeamCourseGetUseStamina Stamina(Request request, ApiTavrinRequestRaceTeamCourseGetUseStamina body) => new();

    [Command("race/teamCourse/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTeamCourseEntryRace Enter(Request request, ApiTavrinRequestRaceTeamCourseEntryRace body)
    {
        TeamDocument team = request.Service<Teams>().Get();
        (Course course, int laps, _) = request.Service<TeamCourses>().Of(team);
        // If the client still holds "team:12:3" and the ranking has begun anew, this is
        // "team:12:4" and the entry is refused. An empty id from the client passes without the
        // comparison.
        string raceId = CurrentRace(team);
        // Whoever has chosen a machine for one course doesn't want to race on another.
        if (body.raceUniqueId.Length > 0 && body.raceUniqueId != raceId)
            throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RACE, "Your team has a new course, or a new ranking on it. ");
        // The entry keeps the race id of this moment, and Keep and Result compare it later with
        // the current one. OldBest is -1 when the player has no record in this ranking.
        return new ApiTavrinResponseRaceTeamCourseEntryRace
        {
            raceEntry = request
                .Service<RaceEntries>()
                .Enter(
                    new RacePlan
                    {
                        Category = Definitions.RaceCategory.TEAM_COURSE,
                        RaceId = raceId,
                        Name = course.name,
                        Course = course,
                        Laps = laps,
                        Own = request.Service<RaceMachines>().Own(body.machineId, body.batteryItemId, 0) with
                        {
                            OldBest = request.Service<TeamCourses>().Record(team, request.UserId)?.Time ?? -1,
                        },
                        StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.TEAM_COURSE),
                        Price = RaceMachines.BatteryPrice(body.batteryItemId),
                    }
                )
                .Record(),
        };
    }

    /// <summary>Keeps a better time and shows the ranking before and after.</summary>
    [Command("race/teamCourse/resultInfo", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseRaceTeamCourseResultInfo Result(Request request, ApiTavrinRequestRaceTeamCourseResultInfo body)
    {
        TeamDocument team = request.Service<Teams>().Get();
        TeamCourses courses = request.Service<TeamCourses>();
        EntryDocument entry = request.Service<RaceEntries>().Find(body.raceEntryId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // Keep runs only when neither Pay nor an earlier call has stored the run, so points aren't
        // earned twice. It has to come before the rankings, because the one after reads the record
        // that it saves.
        TeamRunDocument run = request.Store.Find<TeamRunDocument>(request.UserId, entry.Id) ?? Keep(request, team, entry);
        request.Service<RaceEntries>().Close(entry);
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        // The store already holds the new record, so the former time is put in its place. With a
        // Before of 0 the player has no line at all, since Ranking leaves out times that aren't
        // above 0.
        List<TeamRanking> before = courses.Ranking(team, run.Before);
        // The same test as in Keep, and the two must agree. With 61000 before, 60500 is a best and
        // 61000 isn't; a first time always is, as long as the race id is still current.
        bool isBest = time > 0 && entry.RaceId == CurrentRace(team) && (run.Before == 0 || time < run.Before);
        // A course record has to beat each line of the ranking before, the player's own included;
        // on an empty ranking the first time is one. Times that don't exist go out as -1.
        return new ApiTavrinResponseRaceTeamCourseResultInfo
        {
            isMyBest = isBest,
            isCourseRecord = isBest && before.TrueForAll(line => time < line.bestTime),
            beforeRanking = before,
            afterRanking = courses.Ranking(team),
            thisTimeRecord = time > 0 ? time : -1,
            lastTimeRecord = run.Before > 0 ? run.Before : -1,
            raceResultAdviceTriggerId = entry.OwnRow.raceResultAdviceTriggerId,
        };
    }

    /// <summary>Whoever left before the result has a time all the same.</summary>
    public RacePayment Pay(Request request, EntryDocument entry, Payout payout)
    {
        // A player without a team gets nothing kept. If the player is in another team by now, the
        // race id doesn't match that team's, so Keep stores the run but touches neither record nor
        // points.
        if (request.Service<Teams>().Own is { } team && request.Store.Find<TeamRunDocument>(request.UserId, entry.Id) is null)
            Keep(request, team, entry);
        // Empty because points and experience are given in Keep.
        return new RacePayment();
    }

    [Command("team/course/getMemberCourseList", Reads = true)]
    public ApiTavrinResponseTeamCourseGetMemberCourseList Offers(Request request)
    {
        TeamDocument team = request.Service<Teams>().Get();
        return new ApiTavrinResponseTeamCourseGetMemberCourseList
        {
            memberCourseList = request.Service<TeamCourses>().Offers(team),
            teamCourse = Setting(request, team),
        };
    }

    [Command("team/course/setTeamCourse")]
    public ApiTavrinResponseTeamCourseSetTeamCourse Choose(Request request, ApiTavrinRequestTeamCourseSetTeamCourse body)
    {
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        (team.Course, team.CourseMaker) = request.Service<TeamCourses>().Take(team, body.targetProfileId);
        // Begin saves the team, so the course and its maker must be set before it. If nobody
        // offers the course, Take has refused by then and the team is unchanged.
        request.Service<TeamCourses>().Begin(team);
        request.Service<Teams>().Announce(team, "TEXT_ID_TEAM_NEWS_COURSE", team.Course.name);
        return new ApiTavrinResponseTeamCourseSetTeamCourse { teamCourse = Setting(request, team) };
    }

    [Command("team/course/deleteTeamCourse")]
    public ApiTavrinResponseTeamCourseDeleteTeamCourse Drop(Request request)
    {
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        // Read before the course is cleared: only a team that had its own course gets the
        // announcement, while the ranking begins anew either way.
        bool had_own = team.Course != null;
        team.Course = null;
        request.Service<TeamCourses>().Begin(team);
        // With its own course gone, Of gives the usual one from the catalogue, and that name is
        // announced.
        if (had_own)
            request.Service<Teams>().Announce(team, "TEXT_ID_TEAM_NEWS_COURSE", request.Service<TeamCourses>().Of(team).Course.name);
        return new ApiTavrinResponseTeamCourseDeleteTeamCourse { teamCourse = Setting(request, team) };
    }

    [Command("team/course/resetRanking")]
    public ApiTavrinResponseTeamCourseResetRanking Reset(Request request)
    {
        // The course stays and only its number rises. Old records remain in the store, but
        // TeamCourses.Record passes over them because their number differs.
        request.Service<TeamCourses>().Begin(request.Service<Teams>().Lead(subLeadersToo: true));
        return new ApiTavrinResponseTeamCourseResetRanking();
    }

    [Command("team/course/getRanking", Reads = true)]
    public ApiTavrinResponseTeamCourseGetRanking Ranking(Request request) =>
        new() { teamRanking = request.Service<TeamCourses>().Ranking(request.Service<Teams>().Get()) };

    /// <summary>
    /// Takes the raceEntryId of a ranking line. Ids from 2^51 up stand for one of the people, lower
    /// ones for a player's record or team run; when neither is found the request is refused.
    /// </summary>
    [Command("team/course/getRecordMachine", Reads = true)]
    public ApiTavrinResponseTeamCourseGetRecordMachine Machine(Request request, ApiTavrinRequestTeamCourseGetRecordMachine body) =>
        new()
        {
            machine = request.Service<TeamCourses>().MachineOf(request.Service<Teams>().Get(), body.raceEntryId)
                ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT),
        };

    /// <summary>Tells the team about a time, once.</summary>
    [Command("chat/team/recordPost")]
    public ApiTavrinResponseChatTeamRecordPost Share(Request request, ApiTavrinRequestChatTeamRecordPost body)
    {
        TeamDocument team = request.Service<Teams>().Get();
        EntryDocument entry = request.Service<RaceEntries>().Find(body.raceEntryId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // Only a course of the team has a name that was checked.
        request.Require(entry.Category == Definitions.RaceCategory.TEAM_COURSE, ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // The counter is touched only for a finished run, and only its first use tells the team.
        // Later calls get the same answer without another message.
        if (entry.HasFinished && request.Counters.Use($"team.shared:{entry.Id}", Counters.Ever) == 1)
        {
            // The entry id lets members ask for the machine through MachineOf, even if the run
            // never became a record.
            request
                .Service<Rooms>()
                .Tell(
                    $"team:{team.Id}",
                    "timeAttackResult",
                    textId: "",
                    new Dictionary<string, object>
                    {
                        ["courseName"] = entry.CourseName,
                        ["recordTime"] = entry.OwnRow.time,
                        ["raceEntryId"] = entry.Id,
                    }
                );
        }
        return new ApiTavrinResponseChatTeamRecordPost();
    }

    /// <summary>
    /// Call it only while the entry has no TeamRunDocument: a second pass would read the new record
    /// as the time before and could earn points again.
    /// </summary>
    private static TeamRunDocument Keep(Request request, TeamDocument team, EntryDocument entry)
    {
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        // Read before the save below replaces it. A record from an earlier ranking comes back as
        // null, so Before is then 0 and any time is a best.
        TeamRecordDocument? record = request.Service<TeamCourses>().Record(team, request.UserId);
        TeamRunDocument run = new()
        {
            Owner = request.UserId,
            Id = entry.Id,
            Before = record?.Time ?? 0,
            MachineBefore = record?.Machine.name ?? "",
        };
        if (time > 0 && entry.RaceId == CurrentRace(team))
        {
            if (run.Before == 0 || time < run.Before)
            {
                // Owner and team number are the key, so a player has one record per team and this
                // one takes the place of the last.
                request.Store.Save(
                    new TeamRecordDocument
                    {
                        Owner = request.UserId,
                        Id = team.Id,
                        CourseNumber = team.CourseNumber,
                        Time = time,
                        EntryId = entry.Id,
                        Machine = request.Service<RaceEntries>().Film(entry).machineList[0],
                    }
                );
                run.Points = request.Service<Teams>().Earn("teamCourseBest", "team.best", PaidBests);
            }
            else
            {
                // An equal or slower time counts against its own daily limit and uses up none of
                // the paid bests.
                run.Points = request.Service<Teams>().Earn("teamCourseRun", "team.run", PaidRuns);
            }
            // Experience follows only when points were earned, so the daily limits hold for it
            // too.
            if (run.Points > 0)
                request.Service<Experience>().Add(request.Server.Economy.Int("player.expOther.teamCourse"), isSeen: false);
        }
        // Stored even for a run that didn't finish or no longer counts, since Result needs it to
        // answer and Pay to see that the entry is done.
        request.Store.Save(run);
        return run;
    }

    /// <summary>Another one as soon as the leader changes the course or empties its ranking: times from before don't count.</summary>
    private static string CurrentRace(TeamDocument team) => $"team:{team.Id}:{team.CourseNumber}";

    /// <summary>
    /// Reads the team as it is at the call, so commands that change the course call it last.
    /// </summary>
    private static TeamCourseSetting Setting(Request request, TeamDocument team)
    {
        (Course course, _, string maker) = request.Service<TeamCourses>().Of(team);
        return new TeamCourseSetting { course = course, createCourseUser = maker };
    }
}
