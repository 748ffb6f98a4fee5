/*
 * Lets a player drive runs on the courses of a team battle and turns a finished one into the
 * single time that the player holds in a round. Run starts the race and puts base and round into
 * its id; later steps read the base back and compare the whole id. Keep, called from Result or
 * Pay, whichever comes first, stores a TeamRunDocument for the entry, which marks it as handled
 * and remembers the time before. A first or better time on the same base is written at once, while
 * one on another base waits for Save.
 */
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>Attacks on the bases of a team battle, and trials there.</summary>
public sealed class TeamBattleRaces : CommandGroup, IRaceSource
{
    /// <summary>Times a day that earn points. A worse one on another course can be kept in between, and be beaten again.</summary>
    private const int PaidAttacks = 8;

    /// <summary>
    /// IdOf writes the same word at the head of its race ids, so the two have to change together.
    /// </summary>
    public string Word => "battle";

    /// <summary>
    /// Only the base is taken from the id; the round is the running one, whatever round the id
    /// names. Null when the player has no team or that base has no course.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId)
    {
        if (request.Service<Teams>().Own is not { } team)
            return null;
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        int baseOf = BaseOf(raceId);
        return battles.Round(battles.Of(team, now.Period), now.Round).Base(baseOf) is { } place
            ? new RaceInfo
            {
                id = baseOf,
                raceUniqueId = raceId,
                raceCategory = Definitions.RaceCategory.TEAM_BATTLE_HIJACK,
                name = place.Course.name,
                laps = TeamCourses.LapsOf(place.Course),
                course = place.Course,
            }
            : null;
    }

    /// <summary>
    /// Attacks are open from MatchEnd up to, but not including, AttackEnd, and only to a team that
    /// has a base of its own in the round.
    /// </summary>
    [Command("race/teamBattle/hijack/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTeamBattleHijackEntryRace Attack(Request request, ApiTavrinRequestRaceTeamBattleHijackEntryRace body)
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        request.Require(
            round.Own.Base is not null && request.Now >= round.Phases.MatchEnd && request.Now < round.Phases.AttackEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY
        );
        return new ApiTavrinResponseRaceTeamBattleHijackEntryRace
        {
            raceEntry = Run(request, round, body.raceUniqueId, body.machineId, body.batteryItemId, isTest: false).Record(),
        };
    }

    /// <summary>
    /// Trials have no time window and need no own base. They run under the category TEST_RUN, which
    /// Entry refuses, so a trial's time can't reach the records.
    /// </summary>
    [Command("race/teamBattle/hijack/testRun/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace Try(
        Request request,
        ApiTavrinRequestRaceTeamBattleHijackTestRunEntryRace body
    )
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        return new ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace
        {
            raceEntry = Run(request, round, body.raceUniqueId, body.machineId, battery: 0, isTest: true).Record(),
        };
    }

    /// <summary>A better run on the same course counts at once. With a time on another one, the player is asked which to keep.</summary>
    [Command("race/teamBattle/hijack/resultInfo", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseRaceTeamBattleHijackResultInfo Result(Request request, ApiTavrinRequestRaceTeamBattleHijackResultInfo body)
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        (EntryDocument entry, int baseOf) = Entry(request, round, body.raceEntryId);
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        // Taken before Keep, which may replace the player's record; afterwards the old standing
        // could no longer be told.
        List<TeamBattleHijackRaceResultRanking> before = Ranking(request, round, baseOf);
        // The first look stores the run and later ones find it, so points are earned once and the
        // time before stays the one from before this run.
        TeamRunDocument run = request.Store.Find<TeamRunDocument>(request.UserId, entry.Id) ?? Keep(request, round, entry, baseOf);
        request.Service<RaceEntries>().Close(entry);
        // While there is a choice, the time before belongs to another course and isn't compared:
        // 65000 here counts as best even against 60000 there. Otherwise it has to be lower, or the
        // first.
        bool isBest = time > 0 && (run.IsChoice || run.Before == 0 || time < run.Before),
            canChoose = run.IsChoice && request.Now < round.Phases.CountingEnd;
        if (canChoose)
            Put(request, round, entry, baseOf); // tells how it will stand, and isn't saved
        // In this answer -1 stands for no time, where the code above uses 0. A time equal to the
        // best is still a course record, so the player's own line, once written, doesn't undo it
        // on a second look.
        return new ApiTavrinResponseRaceTeamBattleHijackResultInfo
        {
            isManualSave = canChoose,
            isMyBest = isBest,
            isCourseRecord = isBest && before.TrueForAll(line => time <= line.bestTime),
            thisTimeRecord = time > 0 ? time : -1,
            lastTimeRecord = run.Before > 0 ? run.Before : -1,
            thisMachineName = entry.MachineName,
            lastMachineName = run.MachineBefore,
            raceResultAdviceTriggerId = entry.OwnRow.raceResultAdviceTriggerId,
            beforeRankingList = before,
            afterRankingList = Ranking(request, round, baseOf),
            getTeamPoint = run.Points,
        };
    }

    /// <summary>Whoever left before the result has a time all the same, as long as the round goes on.</summary>
    public RacePayment Pay(Request request, EntryDocument entry, Payout payout)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        // A stored run means that the result was already handled. The last condition drops entries
        // from an earlier round, since their id ends in another number.
        if (
            request.Service<Teams>().Own is { } team
            && request.Store.Find<TeamRunDocument>(request.UserId, entry.Id) is null
            && battles.Round(battles.Of(team, now.Period), now.Round) is { Own.Base: not null } round
            && entry.RaceId == IdOf(BaseOf(entry.RaceId), round)
        )
            Keep(request, round, entry, BaseOf(entry.RaceId));
        return new RacePayment();
    }

    /// <summary>The player keeps this time in place of the one on another course.</summary>
    [Command("race/teamBattle/hijack/recordSave")]
    public ApiTavrinResponseRaceTeamBattleHijackRecordSave Save(Request request, ApiTavrinRequestRaceTeamBattleHijackRecordSave body)
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        (EntryDocument entry, int baseOf) = Entry(request, round, body.raceEntryId);
        TeamRunDocument? run = request.Store.Find<TeamRunDocument>(request.UserId, entry.Id);
        request.Require(run is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_UNCONFIRMED_RACE);
        // Without an open choice nothing is written again, and a repeated call just returns the
        // points stored with the run.
        if (run.IsChoice)
        {
            request.Require(request.Now < round.Phases.CountingEnd, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
            run.IsChoice = false;
            Write(request, round, entry, baseOf, run);
            // Saved after Write, which sets the points on the run but leaves storing it to its
            // caller.
            request.Store.Save(run);
        }
        return new ApiTavrinResponseRaceTeamBattleHijackRecordSave { getTeamPoint = run.Points };
    }

    /// <summary>
    /// Base 7 in a round with id 42 gives "battle:7:42".
    /// </summary>
    private static string IdOf(int baseOf, TeamRound round) => $"battle:{baseOf}:{round.Phases.Id}";

    /// <summary>The team whose base a race is on; 0 when it names none.</summary>
    private static int BaseOf(string raceId) => RaceId.Number<int>(raceId);

    private static EntryDocument Run(Request request, TeamRound round, string raceId, long machineId, int battery, bool isTest)
    {
        int baseOf = BaseOf(raceId);
        // The base has to belong to one of the battle's teams, the own one included, and must have
        // a course; otherwise the next line refuses the race.
        Course? course = round.Battle.Teams.Contains(baseOf) ? round.Base(baseOf)?.Course : null;
        request.Require(course is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_COURSE);
        return request
            .Service<RaceEntries>()
            .Enter(
                new RacePlan
                {
                    Category = isTest ? Definitions.RaceCategory.TEST_RUN : Definitions.RaceCategory.TEAM_BATTLE_HIJACK,
                    RaceId = IdOf(baseOf, round),
                    Name = course.name,
                    Course = course,
                    Laps = TeamCourses.LapsOf(course),
                    Own = request.Service<RaceMachines>().Own(machineId, battery, 0) with { OldBest = round.OwnRecord(baseOf)?.Time ?? -1 },
                    StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.TEAM_BATTLE_HIJACK),
                    Price = RaceMachines.BatteryPrice(battery),
                }
            );
    }

    /// <summary>A run counts only in the round in which it was driven: the next one has other courses.</summary>
    private static (EntryDocument Entry, int BaseOf) Entry(Request request, TeamRound round, long id)
    {
        EntryDocument? entry = request.Service<RaceEntries>().Find(id);
        // A missing entry fails here too, as null equals no category.
        request.Require(entry?.Category == Definitions.RaceCategory.TEAM_BATTLE_HIJACK, ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        int baseOf = BaseOf(entry.RaceId);
        request.Require(entry.RaceId == IdOf(baseOf, round), ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        return (entry, baseOf);
    }

    /// <summary>
    /// With 61000 on base 3, a run of 60000 there is written at once, 62000 there changes nothing,
    /// and any finished run on base 5 becomes a choice while the old time stays.
    /// </summary>
    private static TeamRunDocument Keep(Request request, TeamRound round, EntryDocument entry, int baseOf)
    {
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        BattleRecord? record = round.OwnRecord();
        TeamRunDocument run = new()
        {
            Owner = request.UserId,
            Id = entry.Id,
            Before = record?.Time ?? 0,
            MachineBefore = record?.Machine.name ?? "",
        };
        // Unfinished runs and those handled after CountingEnd are stored below, but change no
        // record and offer no choice.
        if (time > 0 && request.Now < round.Phases.CountingEnd)
        {
            run.IsChoice = record is not null && record.BaseOf != baseOf;
            if (!run.IsChoice && (run.Before == 0 || time < run.Before))
                Write(request, round, entry, baseOf, run);
        }
        request.Store.Save(run);
        return run;
    }

    /// <summary>
    /// Points are earned only here, so a run that doesn't replace the player's time brings none.
    /// </summary>
    private static void Write(Request request, TeamRound round, EntryDocument entry, int baseOf, TeamRunDocument run)
    {
        Put(request, round, entry, baseOf);
        request.Store.Save(round.Battle);
        run.Points = request.Service<Teams>().Earn("teamCourseRun", "team.attack", PaidAttacks);
    }

    /// <summary>
    /// Removes the player's time on whichever base before adding the new one, which keeps it at one
    /// per round. The change is in memory only; Write saves the battle.
    /// </summary>
    private static void Put(Request request, TeamRound round, EntryDocument entry, int baseOf)
    {
        List<BattleRecord> records = round.Own.Records;
        records.RemoveAll(record => record.UserId == request.UserId);
        records.Add(
            new BattleRecord
            {
                UserId = request.UserId,
                BaseOf = baseOf,
                Time = entry.OwnRow.time,
                EntryId = entry.Id,
                Machine = request.Service<RaceEntries>().Film(entry).machineList[0],
            }
        );
    }

    /// <summary>
    /// The list is filled at once, so one made before Put keeps the old standing.
    /// </summary>
    private static List<TeamBattleHijackRaceResultRanking> Ranking(Request request, TeamRound round, int baseOf)
    {
        Teams teams = request.Service<Teams>();
        return
        [
            .. round
                .Standing(baseOf)
                .Select(line => new TeamBattleHijackRaceResultRanking
                {
                    rank = line.Rank,
                    userName = teams.NameOf(line.Who),
                    profileId = teams.ProfileOf(line.Who),
                    machineName = round.MachineOf(line).name,
                    userTeamId = line.Team,
                    shortName = teams.Known(line.Team).ShortName,
                    emblem = teams.Known(line.Team).Emblem,
                    bestTime = line.Time,
                    isMine = line.Who.UserId == request.UserId,
                    userDisplayData = teams.DisplayOf(line.Who),
                }),
        ];
    }
}
