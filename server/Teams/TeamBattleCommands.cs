using Tavrin.Server.Missions;
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>Team battles: bases, attacks, rankings and results.</summary>
public sealed class TeamBattleCommands : CommandGroup, IRaceSource, IBadges
{
    /// <summary>Times a day that earn points. A worse one on another course can be kept in between, and be beaten again.</summary>
    private const int PaidAttacks = 8;

    public string Word => "battle";

    public RaceInfo? Describe(Request request, string raceId)
    {
        if (request.Service<Teams>().Own is not { } team || BaseOf(raceId) is not { } baseOf)
            return null;
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        return battles.Base(battles.Of(team, now.Period), now, baseOf) is { } place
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

    [Command("teamBattle/hijack/memberCourseList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackMemberCourseList Offers(Request request, ApiTavrinRequestTeamBattleHijackMemberCourseList body)
    {
        (TeamDocument team, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        return new ApiTavrinResponseTeamBattleHijackMemberCourseList
        {
            memberCourseList = request.Service<TeamCourses>().Offers(team),
            hijackCourseSettingList = battle.Rounds[now.Round - 1] is { Base: { } course } round
                ? [new TeamCourseSetting { course = course, createCourseUser = round.Maker }]
                : [],
        };
    }

    [Command("teamBattle/hijack/entry")]
    public ApiTavrinResponseTeamBattleHijackEntry Enter(Request request, ApiTavrinRequestTeamBattleHijackEntry body)
    {
        (TeamDocument team, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        request.Service<Teams>().Lead(subLeadersToo: true);
        request.Require(request.Now < now.EntryEnd, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        (Course course, string maker) = request.Service<TeamCourses>().Take(team, body.targetProfileId);
        request.Service<TeamBattles>().Enter(team, battle, now, course, maker);
        return new ApiTavrinResponseTeamBattleHijackEntry
        {
            hijackCourseSetting = new TeamCourseSetting { course = course, createCourseUser = maker },
        };
    }

    [Command("teamBattle/hijack/base", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackBase Base(Request request, ApiTavrinRequestTeamBattleHijackBase body)
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        request.Require(battle.Teams.Contains(body.teamId), ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_GROUP);
        TeamBattles battles = request.Service<TeamBattles>();
        List<BattleLine> standing = battles.Standing(battle, now, body.teamId);
        BattleRecord? own = OwnRecord(request, battle, now, body.teamId);
        return new ApiTavrinResponseTeamBattleHijackBase
        {
            team = new TeamExtension
            {
                team = request.Service<TeamRecords>().Full(request.Service<Teams>().Get(body.teamId)),
                teamBattle = Standing(request, body.teamId),
            },
            hijackCourseList = battles.Base(battle, now, body.teamId) is { } place
                ?
                [
                    new TeamBattleHijackCourse
                    {
                        course = place.Course,
                        createUserName = place.Maker,
                        raceUniqueId = $"battle:{body.teamId}",
                        myBestRecord = new TeamCourseMyRecord
                        {
                            rank = own is null ? 0 : 1 + standing.Count(line => line.Time < own.Time),
                            recordTime = own?.Time ?? -1,
                        },
                        topRecord = standing.Count > 0 ? standing[0].Time : -1,
                    },
                ]
                : [],
        };
    }

    [Command("teamBattle/hijack/machine", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackMachine Machine(Request request, ApiTavrinRequestTeamBattleHijackMachine body)
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        TeamBattles battles = request.Service<TeamBattles>();
        BattleLine? line = battle
            .Teams.SelectMany(id => battles.Standing(battle, now, id))
            .FirstOrDefault(line => request.Service<Teams>().ProfileOf(line.Who) == body.targetProfileId);
        request.Require(line is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_BEST_RECORD);
        return new ApiTavrinResponseTeamBattleHijackMachine { machine = battles.MachineOf(battle, now, line) };
    }

    [Command("teamBattle/hijack/roundRankingList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackRoundRankingList RoundRanking(
        Request request,
        ApiTavrinRequestTeamBattleHijackRoundRankingList body
    )
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        TeamBattles battles = request.Service<TeamBattles>();
        Teams teams = request.Service<Teams>();
        List<(int Team, int Points, int Rank)> totals = battles.Totals(battle, now);
        return new ApiTavrinResponseTeamBattleHijackRoundRankingList
        {
            totalRoundRankingList =
            [
                .. totals
                    .Select(total => (Total: total, Team: teams.Known(total.Team)))
                    .Select(entry => new TeamBattleHijackTotalRoundRanking
                    {
                        rank = entry.Total.Rank,
                        point = entry.Total.Points,
                        userTeamId = entry.Total.Team,
                        shortName = entry.Team.ShortName,
                        emblem = entry.Team.Emblem,
                    }),
            ],
            // The client looks into both lists with one index.
            roundRankingList =
            [
                .. totals
                    .Select(total => total.Team)
                    .Select(id => new TeamBattleHijackRoundRanking
                    {
                        userTeamId = id,
                        courseName = battles.Base(battle, now, id)?.Course.name ?? "",
                        rankingList =
                        [
                            .. Times(request, battle, now, id)
                                .Select(line => new TeamBattleHijackRoundRankingDetail
                                {
                                    rank = line.Rank,
                                    point = line.Points,
                                    userTeamId = line.Team,
                                    shortName = teams.Known(line.Team).ShortName,
                                    emblem = teams.Known(line.Team).Emblem,
                                    profileId = teams.ProfileOf(line.Who),
                                    userName = teams.NameOf(line.Who),
                                    bestTime = line.Time,
                                    userDisplayData = teams.DisplayOf(line.Who),
                                }),
                        ],
                    }),
            ],
        };
    }

    [Command("teamBattle/hijack/periodRankingList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackPeriodRankingList PeriodRanking(
        Request request,
        ApiTavrinRequestTeamBattleHijackPeriodRankingList body
    )
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        request.Require(body.periodId == now.Period, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_PERIOD);
        request.Require(
            request.Now < now.AttackEnd || request.Now >= now.CountingEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_PERIOD_RANKING_AGGREGATING
        );
        Teams teams = request.Service<Teams>();
        List<TeamBattleHijackPeriodRanking> lines =
        [
            .. battles
                .Table(now.Period)
                .Join(
                    teams.All,
                    static total => total.Team,
                    static team => team.Team.userTeamId,
                    static (total, team) =>
                        new TeamBattleHijackPeriodRanking
                        {
                            rank = total.Rank,
                            point = total.Points,
                            userTeamId = total.Team,
                            name = team.Team.name,
                            shortName = team.Team.shortName,
                            emblem = team.Team.emblem,
                        }
                ),
        ];
        (List<TeamBattleHijackPeriodRanking> top, List<TeamBattleHijackPeriodRanking> near) = RankingPages.Of(
            Part,
            Part,
            lines.FindIndex(line => line.userTeamId == teams.Own?.Id),
            body.searchList
        );
        return new ApiTavrinResponseTeamBattleHijackPeriodRankingList { topRankingList = top, peripheralRankingList = near };

        IEnumerable<TeamBattleHijackPeriodRanking> Part(int first, int count) => lines.Skip(first).Take(count);
    }

    [Command("race/teamBattle/hijack/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTeamBattleHijackEntryRace Attack(Request request, ApiTavrinRequestRaceTeamBattleHijackEntryRace body)
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        request.Require(
            battle.Rounds[now.Round - 1].Base is not null && request.Now >= now.MatchEnd && request.Now < now.AttackEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY
        );
        return new ApiTavrinResponseRaceTeamBattleHijackEntryRace
        {
            raceEntry = Run(request, battle, now, body.raceUniqueId, body.machineId, body.batteryItemId, isTest: false).Record(),
        };
    }

    [Command("race/teamBattle/hijack/testRun/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace Try(
        Request request,
        ApiTavrinRequestRaceTeamBattleHijackTestRunEntryRace body
    )
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        return new ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace
        {
            raceEntry = Run(request, battle, now, body.raceUniqueId, body.machineId, battery: 0, isTest: true).Record(),
        };
    }

    /// <summary>A better run on the same course counts at once. With a time on another one, the player is asked which to keep.</summary>
    [Command("race/teamBattle/hijack/resultInfo", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseRaceTeamBattleHijackResultInfo Result(Request request, ApiTavrinRequestRaceTeamBattleHijackResultInfo body)
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        (EntryDocument entry, int baseOf) = Entry(request, body.raceEntryId, now);
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        List<TeamBattleHijackRaceResultRanking> before = Ranking(request, battle, now, baseOf);
        TeamRunDocument run = request.Store.Find<TeamRunDocument>(request.UserId, entry.Id)
            ?? Keep(request, battle, now, entry, baseOf, time);
        bool isBest = time > 0 && (run.IsChoice || run.Before == 0 || time < run.Before);
        if (run.IsChoice)
            Put(request, battle, now, entry, baseOf); // tells how it will stand, and isn't saved
        return new ApiTavrinResponseRaceTeamBattleHijackResultInfo
        {
            isManualSave = run.IsChoice,
            isMyBest = isBest,
            isCourseRecord = isBest && before.TrueForAll(line => time <= line.bestTime),
            thisTimeRecord = time > 0 ? time : -1,
            lastTimeRecord = run.Before > 0 ? run.Before : -1,
            thisMachineName = entry.MachineName,
            lastMachineName = run.MachineBefore,
            raceResultAdviceTriggerId = entry.OwnRow.raceResultAdviceTriggerId,
            beforeRankingList = before,
            afterRankingList = Ranking(request, battle, now, baseOf),
            getTeamPoint = run.Points,
        };
    }

    /// <summary>The player keeps this time in place of the one on another course.</summary>
    [Command("race/teamBattle/hijack/recordSave")]
    public ApiTavrinResponseRaceTeamBattleHijackRecordSave Save(Request request, ApiTavrinRequestRaceTeamBattleHijackRecordSave body)
    {
        (_, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        (EntryDocument entry, int baseOf) = Entry(request, body.raceEntryId, now);
        TeamRunDocument? run = request.Store.Find<TeamRunDocument>(request.UserId, entry.Id);
        request.Require(run is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_UNCONFIRMED_RACE);
        if (run.IsChoice && request.Now < now.CountingEnd)
        {
            run.IsChoice = false;
            Write(request, battle, now, entry, baseOf, run);
            request.Store.Save(run);
        }
        return new ApiTavrinResponseRaceTeamBattleHijackRecordSave { getTeamPoint = run.Points };
    }

    [Command("teamBattle/hijack/roundResult")]
    public ApiTavrinResponseTeamBattleHijackRoundResult RoundResult(Request request, ApiTavrinRequestTeamBattleHijackRoundResult body)
    {
        (TeamDocument team, TeamBattleDocument battle, BattlePhases now) = Find(request, body.roundId);
        request.Require(request.Now >= now.CountingEnd, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        TeamBattles battles = request.Service<TeamBattles>();
        See(request, now.Id);
        (_, int points, int rank) = battles.Totals(battle, now).Find(total => total.Team == team.Id);
        return new ApiTavrinResponseTeamBattleHijackRoundResult
        {
            roundResult =
            [
                new TeamBattleHijackRoundResult
                {
                    periodNo = now.Period,
                    roundNo = now.Round,
                    rank = rank,
                    point = points,
                    periodRanking =
                    [
                        new TeamBattleHijackSimplePeriodRanking
                        {
                            rank = battles.PlaceOf((int)team.Id, now.Period),
                            point = TeamBattles.PointsOf(battle),
                        },
                    ],
                },
            ],
        };
    }

    [Command("teamBattle/hijack/periodResult")]
    public ApiTavrinResponseTeamBattleHijackPeriodResult PeriodResult(Request request, ApiTavrinRequestTeamBattleHijackPeriodResult body)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        request.Require(
            body.periodId == now.Period && now.IsLast && request.Now >= now.CountingEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_PERIOD
        );
        TeamDocument team = request.Service<Teams>().Get();
        TeamBattleDocument battle = battles.Of(team, now.Period);
        See(request, -now.Period);
        return new ApiTavrinResponseTeamBattleHijackPeriodResult
        {
            periodResult =
            [
                new TeamBattleHijackPeriodResult
                {
                    periodNo = now.Period,
                    rank = battles.PlaceOf((int)team.Id, now.Period),
                    point = TeamBattles.PointsOf(battle),
                    addItemList = request.Ledger.Give(
                        TakePrizes(request, prize => prize.Period == now.Period).SelectMany(prize => battles.Reward(prize.Rank))
                    ),
                },
            ],
        };
    }

    [Command("team/history", Reads = true)]
    public ApiTavrinResponseTeamHistory History(Request request)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        TeamDocument team = request.Service<Teams>().Get();
        BattlePhases now = battles.Now;
        List<TeamBattlePeriodHistory> periods = [];
        Dictionary<int, int> places = [];
        for (int period = now.Period; period > now.Period - TeamBattles.Remembered && period > 0; period--)
        {
            if (battles.Find(team.Id, period) is not { } battle)
                continue;
            int points = TeamBattles.PointsOf(battle);
            TeamBattlePeriodHistory history = new()
            {
                periodNo = period,
                rank = points > 0 ? battles.PlaceOf((int)team.Id, period) : 0,
                point = points,
            };
            for (int round = 1; round <= BattlePhases.Rounds; round++)
            {
                BattlePhases phases = battles.Phases(period, round);
                if (request.Now < phases.CountingEnd)
                    break;
                (_, int won, int place) = battles.Totals(battle, phases).Find(total => total.Team == team.Id);
                List<BattleLine> lines =
                [
                    .. battle.Teams.SelectMany(id => battles.Standing(battle, phases, id)).Where(line => line.Team == team.Id),
                ];
                lines.ForEach(line => places[line.Rank] = places.GetValueOrDefault(line.Rank) + 1);
                history.roundList.Add(
                    new TeamBattleRoundHistory
                    {
                        roundNo = round,
                        isEntry = battle.Rounds[round - 1].Base is not null,
                        rank = place,
                        point = won,
                        bestRecordSaveCount = lines.Count(line => line.Rank == 1),
                    }
                );
            }
            periods.Add(history);
        }
        return new ApiTavrinResponseTeamHistory
        {
            teamBattleHistory = new TeamBattleHistory
            {
                lastPeriodHistoryList = periods,
                totalHistory = new TeamBattleTotalHistory
                {
                    bestPeriodRank = periods.Where(period => period.rank > 0).Select(period => period.rank).DefaultIfEmpty().Min(),
                    entryCount = periods.Sum(period => period.roundList.Count(round => round.isEntry)),
                    courseRankingCountList =
                    [
                        .. places
                            .OrderBy(place => place.Key)
                            .Select(place => new TeamBattleCourseRankingCount { rank = place.Key, count = place.Value }),
                    ],
                },
            },
        };
    }

    /// <summary>The round for the team's home: the running one, or the one before it while its result waits for the player. Who has no team
    /// only learns its times.</summary>
    public static TeamBattleHijackTop Top(Request request, TeamDocument? team)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        TeamBattleDocument? battle = team is null ? null : battles.Of(team, now.Period);
        long end = now.End;
        // The old result can be seen until there is a new one.
        if (now.Round > 1 && request.Now < now.CountingEnd && battles.Phases(now.Period, now.Round - 1) is var before && IsWaiting(before))
            (now, end) = (before, now.CountingEnd);
        bool hasEntered = battle?.Rounds[now.Round - 1].Base is not null,
            isCounted = request.Now >= now.CountingEnd;
        return new TeamBattleHijackTop
        {
            periodId = now.Period,
            roundId = now.Id,
            periodNo = now.Period,
            roundNo = now.Round,
            periodOpenedAt = now.PeriodStart,
            periodClosedAt = now.PeriodEnd,
            roundOpenedAt = now.Start,
            entryClosedAt = now.EntryEnd,
            matchClosedAt = now.MatchEnd,
            raceEntryClosedAt = now.AttackEnd,
            rankingAggregateClosedAt = now.CountingEnd,
            resultConfirmationClosedAt = end,
            roundClosedAt = now.End,
            status =
                !hasEntered ? 0
                : request.Now < now.EntryEnd ? 1
                : 2,
            isCanConfirmRoundResult = IsWaiting(now),
            isCanConfirmPeriodResult =
                isCounted
                && now.IsLast
                && battle is not null
                && HasFought(battle)
                && !request.Service<Teams>().Membership.SeenResults.Contains(-now.Period),
            isFinalRound = now.IsLast,
        };

        // Who wasn't in the team then needn't see it.
        bool IsWaiting(BattlePhases round) =>
            request.Now >= round.CountingEnd
            && battle?.Rounds[round.Round - 1].Base is not null
            && request.Service<Teams>().Mate(team!)?.Since < round.AttackEnd
            && !request.Service<Teams>().Membership.SeenResults.Contains(round.Id);
    }

    /// <summary>A team among all others of the period, and of the one before if it took part there.</summary>
    public static TeamBattle Standing(Request request, int teamId)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        return new TeamBattle
        {
            currentPeriodRank = battles.PlaceOf(teamId, now.Period),
            previousPeriodRank =
                teamId < WorldTeams.FirstOwn || battles.Find(teamId, now.Period - 1) is not null
                    ? battles.PlaceOf(teamId, now.Period - 1)
                    : 0,
            isEntry = battles.HasEntered(now, teamId),
        };
    }

    /// <summary>Prizes of a finished week that nobody fetched come as presents.</summary>
    public override void Login(Request request, bool newDay)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        MembershipDocument membership = request.Service<Teams>().Membership;
        if (!newDay)
            return;
        int now = battles.Now.Period;
        // Nobody may have looked since, neither in this team nor in the one before.
        foreach (int team in new[] { membership.TeamId, membership.LastTeam }.Where(id => id != 0).Distinct())
        {
            battles.Tidy(team);
            for (int period = now - TeamBattles.Remembered; period < now; period++)
                battles.Find(team, period);
        }
        foreach (BattlePrize prize in TakePrizes(request, prize => prize.Period < now))
        {
            See(request, -prize.Period);
            request.Presents.Send("TEXT_ID_PRESENT_TEAM_BATTLE", battles.Reward(prize.Rank), 0, prize.Rank.ToString());
        }
    }

    public IEnumerable<Badge> Badges(Request request)
    {
        if (request.Service<Teams>().Own is not { } team)
            yield break;
        TeamBattleHijackTop top = Top(request, team);
        int position = request.Service<Teams>().Mate(team)?.Position ?? 0;
        if (request.Now < top.entryClosedAt && top.status == 0 && position != 0)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_ENTRY);
        if (request.Now >= top.matchClosedAt && request.Now < top.raceEntryClosedAt && top.status != 0)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_BATTLE);
        if (top.isCanConfirmRoundResult || top.isCanConfirmPeriodResult)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_RESULT_CONFIRMATION);
    }

    private static (TeamDocument Team, TeamBattleDocument Battle, BattlePhases Now) Find(Request request, int roundId)
    {
        TeamDocument team = request.Service<Teams>().Get();
        BattlePhases now = request.Service<TeamBattles>().Get(roundId);
        return (team, request.Service<TeamBattles>().Of(team, now.Period), now);
    }

    private static bool HasFought(TeamBattleDocument battle) => battle.Rounds.Exists(round => round.Base is not null);

    private static void See(Request request, int result)
    {
        MembershipDocument membership = request.Service<Teams>().Membership;
        if (membership.SeenResults.Contains(result))
            return;
        const int Kept = 20;
        membership.SeenResults = [.. membership.SeenResults.TakeLast(Kept), result];
        request.Store.Save(membership);
    }

    private static List<BattlePrize> TakePrizes(Request request, Predicate<BattlePrize> which)
    {
        MembershipDocument membership = request.Service<Teams>().Membership;
        List<BattlePrize> taken = membership.Prizes.FindAll(which);
        if (taken.Count == 0)
            return taken;
        membership.Prizes.RemoveAll(which);
        request.Store.Save(membership);
        return taken;
    }

    private static string IdOf(int baseOf, BattlePhases round) => $"battle:{baseOf}:{round.Id}";

    private static int? BaseOf(string raceId) => int.TryParse(raceId.Split(':').ElementAtOrDefault(1), out int id) ? id : null;

    private static EntryDocument Run(
        Request request,
        TeamBattleDocument battle,
        BattlePhases now,
        string raceId,
        long machineId,
        int battery,
        bool isTest
    )
    {
        int baseOf = BaseOf(raceId) ?? 0;
        (Course Course, string Maker)? place = battle.Teams.Contains(baseOf)
            ? request.Service<TeamBattles>().Base(battle, now, baseOf)
            : null;
        request.Require(place is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_COURSE);
        Course course = place.Value.Course;
        return request
            .Service<RaceEntries>()
            .Enter(
                new RacePlan
                {
                    Category = isTest ? Definitions.RaceCategory.TEST_RUN : Definitions.RaceCategory.TEAM_BATTLE_HIJACK,
                    RaceId = IdOf(baseOf, now),
                    Name = course.name,
                    Course = course,
                    Laps = TeamCourses.LapsOf(course),
                    Own = request.Service<RaceMachines>().Own(machineId, battery, 0) with
                    {
                        OldBest = OwnRecord(request, battle, now, baseOf)?.Time ?? -1,
                    },
                    StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.TEAM_BATTLE_HIJACK),
                    Price = RaceMachines.BatteryPrice(battery),
                }
            );
    }

    /// <summary>A run counts only in the round in which it was driven: the next one has other courses.</summary>
    private static (EntryDocument Entry, int BaseOf) Entry(Request request, long id, BattlePhases now)
    {
        EntryDocument? entry = request.Service<RaceEntries>().Find(id);
        request.Require(entry?.Category == Definitions.RaceCategory.TEAM_BATTLE_HIJACK, ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        request.Require(entry.RaceId == IdOf(BaseOf(entry.RaceId) ?? 0, now), ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        return (entry, BaseOf(entry.RaceId)!.Value);
    }

    /// <param name="baseOf">0 = wherever it was driven.</param>
    private static BattleRecord? OwnRecord(Request request, TeamBattleDocument battle, BattlePhases now, int baseOf = 0) =>
        battle.Rounds[now.Round - 1].Records.Find(record => record.UserId == request.UserId && (baseOf == 0 || record.BaseOf == baseOf));

    /// <summary>Each team's best time on a base, and the player's own where a team mate was faster: it is the one that he keeps.</summary>
    private static IEnumerable<BattleLine> Times(Request request, TeamBattleDocument battle, BattlePhases now, int baseOf)
    {
        List<BattleLine> best = request.Service<TeamBattles>().Standing(battle, now, baseOf);
        if (OwnRecord(request, battle, now, baseOf) is { } own && !best.Exists(line => line.Who.UserId == request.UserId))
            best.Add(
                new BattleLine(
                    baseOf,
                    battle.Teams[0],
                    new TeamMate { UserId = own.UserId },
                    own.Time,
                    1 + best.Count(line => line.Time < own.Time)
                )
            );
        return best.OrderBy(line => line.Time);
    }

    private static TeamRunDocument Keep(
        Request request,
        TeamBattleDocument battle,
        BattlePhases now,
        EntryDocument entry,
        int baseOf,
        int time
    )
    {
        BattleRecord? record = OwnRecord(request, battle, now);
        TeamRunDocument run = new()
        {
            Owner = request.UserId,
            Id = entry.Id,
            Before = record?.Time ?? 0,
            MachineBefore = record?.Machine.name ?? "",
        };
        if (time > 0 && request.Now < now.CountingEnd)
        {
            run.IsChoice = record is not null && record.BaseOf != baseOf;
            if (!run.IsChoice && (run.Before == 0 || time < run.Before))
                Write(request, battle, now, entry, baseOf, run);
        }
        request.Store.Save(run);
        request.Service<RaceEntries>().Close(entry);
        return run;
    }

    private static void Write(
        Request request,
        TeamBattleDocument battle,
        BattlePhases now,
        EntryDocument entry,
        int baseOf,
        TeamRunDocument run
    )
    {
        Put(request, battle, now, entry, baseOf);
        request.Store.Save(battle);
        run.Points = request.Service<Teams>().Earn("teamCourseRun", "team.attack", PaidAttacks);
    }

    private static void Put(Request request, TeamBattleDocument battle, BattlePhases now, EntryDocument entry, int baseOf)
    {
        List<BattleRecord> records = battle.Rounds[now.Round - 1].Records;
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

    private static List<TeamBattleHijackRaceResultRanking> Ranking(Request request, TeamBattleDocument battle, BattlePhases now, int baseOf)
    {
        Teams teams = request.Service<Teams>();
        TeamBattles battles = request.Service<TeamBattles>();
        return
        [
            .. battles
                .Standing(battle, now, baseOf)
                .Select(line => new TeamBattleHijackRaceResultRanking
                {
                    rank = line.Rank,
                    userName = teams.NameOf(line.Who),
                    profileId = teams.ProfileOf(line.Who),
                    machineName = battles.MachineOf(battle, now, line).name,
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
