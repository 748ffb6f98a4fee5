/*
 * Answers the client's team battle calls: setting a base course, listing times and ranks,
 * confirming results, handing out prizes and reading the history. Handlers get their round or
 * period from TeamBattles and check request.Now against BattlePhases, where entry ends 17 hours
 * after Start, the match 18, the attack 42 and the counting 43. The player's MembershipDocument
 * carries the shared state: See adds to SeenResults, which Top reads to tell whether a result
 * still waits, and TakePrizes empties Prizes for PeriodResult and Login. Top chooses the round for
 * the team's home, and Badges builds on its answer.
 */
using Tavrin.Server.Missions;
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>Team battles: bases, rankings and results.</summary>
public sealed class TeamBattleCommands : CommandGroup, IBadges
{
    [Command("teamBattle/hijack/memberCourseList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackMemberCourseList Offers(Request request, ApiTavrinRequestTeamBattleHijackMemberCourseList body)
    {
        // Own is the team's own entry in the round. Its Base stays null until a course has been
        // entered, and the client then gets an empty setting list.
        BattleRound own = request.Service<TeamBattles>().Round(body.roundId).Own;
        return new ApiTavrinResponseTeamBattleHijackMemberCourseList
        {
            memberCourseList = request.Service<TeamCourses>().Offers(request.Service<Teams>().Get()),
            hijackCourseSettingList = own.Base is { } course
                ? [new TeamCourseSetting { course = course, createCourseUser = own.Maker }]
                : [],
        };
    }

    /// <summary>
    /// Sets the team's base for a round. The checks on rank and time come before Take and Enter, so
    /// a refused call neither takes a course nor changes the round.
    /// </summary>
    [Command("teamBattle/hijack/entry")]
    public ApiTavrinResponseTeamBattleHijackEntry Enter(Request request, ApiTavrinRequestTeamBattleHijackEntry body)
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        // The end is exclusive: a call at the very second of EntryEnd is refused.
        request.Require(request.Now < round.Phases.EntryEnd, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        (Course course, string maker) = request.Service<TeamCourses>().Take(team, body.targetProfileId);
        // The base is entered before the news goes out, so the team does not read of a course that
        // was not set.
        request.Service<TeamBattles>().Enter(team, round, course, maker);
        request.Service<Teams>().Announce(team, "TEXT_ID_TEAM_NEWS_BATTLE", course.name, type: "teamBattleAnnounce");
        return new ApiTavrinResponseTeamBattleHijackEntry
        {
            hijackCourseSetting = new TeamCourseSetting { course = course, createCourseUser = maker },
        };
    }

    [Command("teamBattle/hijack/base", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackBase Base(Request request, ApiTavrinRequestTeamBattleHijackBase body)
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        // A base can be viewed if its team is among those of this battle, the player's own team
        // included.
        request.Require(round.Battle.Teams.Contains(body.teamId), ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_GROUP);
        // The first line is used as the top record, which relies on Standing returning its lines
        // fastest first. With no lines the top record is -1.
        List<BattleLine> standing = round.Standing(body.teamId);
        // This is read apart from the standing because the player may have a time without having a
        // line there. In that case recordTime is filled while rank stays 0; without a record it is
        // -1.
        BattleRecord? own = round.OwnRecord(body.teamId);
        return new ApiTavrinResponseTeamBattleHijackBase
        {
            team = new TeamExtension
            {
                team = request.Service<TeamRecords>().Full(request.Service<Teams>().Get(body.teamId)),
                teamBattle = Standing(request, body.teamId),
            },
            hijackCourseList = round.Base(body.teamId) is { } place
                ?
                [
                    new TeamBattleHijackCourse
                    {
                        // A base is identified by the team that owns it, so the race id for team
                        // 1207 is "battle:1207". While the team has no base the whole list is
                        // empty.
                        course = place.Course,
                        createUserName = place.Maker,
                        raceUniqueId = $"battle:{body.teamId}",
                        myBestRecord = new TeamCourseMyRecord
                        {
                            rank = standing.Find(line => line.Who.UserId == request.UserId)?.Rank ?? 0, // none where a team mate was faster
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
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        // Takes the first line whose racer has this profile. Profiles are compared through Teams,
        // which also covers mates who are not players.
        BattleLine? line = round.Lines().Find(line => request.Service<Teams>().ProfileOf(line.Who) == body.targetProfileId);
        request.Require(line is not null, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_BEST_RECORD);
        return new ApiTavrinResponseTeamBattleHijackMachine { machine = round.MachineOf(line) };
    }

    /// <summary>
    /// Builds two lists from one round: the teams with their total points, and for each team the
    /// times driven on its base.
    /// </summary>
    [Command("teamBattle/hijack/roundRankingList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackRoundRankingList RoundRanking(
        Request request,
        ApiTavrinRequestTeamBattleHijackRoundRankingList body
    )
    {
        TeamRound round = request.Service<TeamBattles>().Round(body.roundId);
        Teams teams = request.Service<Teams>();
        // Both lists below are projected from this one in its order. Sorting or filtering just one
        // of them would make the client show the times of another team's base.
        List<(int Team, int Points, int Rank)> totals = round.Totals();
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
                        courseName = round.Base(id)?.Course.name ?? "",
                        rankingList =
                        [
                            .. Times(request, round, id)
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

    /// <summary>
    /// Ranks the teams over the running period and returns the top of the table together with the
    /// part around the player's team.
    /// </summary>
    [Command("teamBattle/hijack/periodRankingList", Reads = true)]
    public ApiTavrinResponseTeamBattleHijackPeriodRankingList PeriodRanking(
        Request request,
        ApiTavrinRequestTeamBattleHijackPeriodRankingList body
    )
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        // Past periods are refused; their places reach the player through History and Standing.
        request.Require(body.periodId == now.Period, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_PERIOD);
        // The table is closed during the counting hour, from 42 up to but not including 43 hours
        // after the round's Start. At 43 hours it opens again.
        request.Require(
            request.Now < now.AttackEnd || request.Now >= now.CountingEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_PERIOD_RANKING_AGGREGATING
        );
        Teams teams = request.Service<Teams>();
        // Join keeps the order of Table and drops totals whose team is not in teams.All. The
        // player's index below is therefore a position in this joined list and not a rank. It is
        // -1 for a player without a team, since no id equals null.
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

        // Serves both the top page and the one around the player. A range that runs past the end
        // comes back shorter or empty instead of failing.
        IEnumerable<TeamBattleHijackPeriodRanking> Part(int first, int count) => lines.Skip(first).Take(count);
    }

    /// <summary>
    /// Shows a counted round and marks it as seen. As it may save the membership, it is not
    /// declared with Reads like the lists above.
    /// </summary>
    [Command("teamBattle/hijack/roundResult")]
    public ApiTavrinResponseTeamBattleHijackRoundResult RoundResult(Request request, ApiTavrinRequestTeamBattleHijackRoundResult body)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        TeamRound round = battles.Round(body.roundId);
        // Before the counting has ended the totals are not given out, even though the attack is
        // already over.
        request.Require(request.Now >= round.Phases.CountingEnd, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        // From here on Top no longer counts this round as waiting, which also ends the fallback to
        // it and its badge.
        See(request, round.Phases.Id);
        // The first team of a battle is the player's own; Times relies on the same order. If
        // Totals has no entry for it, Find returns the default tuple and both points and rank are
        // 0.
        int team = round.Battle.Teams[0];
        (_, int points, int rank) = round.Totals().Find(total => total.Team == team);
        return new ApiTavrinResponseTeamBattleHijackRoundResult
        {
            roundResult =
            [
                new TeamBattleHijackRoundResult
                {
                    periodNo = round.Phases.Period,
                    roundNo = round.Phases.Round,
                    rank = rank,
                    point = points,
                    // After the last round the period's result comes next, with the same place and points.
                    periodRanking = round.Phases.IsLast
                        ? []
                        :
                        [
                            new TeamBattleHijackSimplePeriodRanking
                            {
                                // These are the standings of the whole period so far, unlike rank
                                // and point above, which belong to the one round.
                                rank = battles.PlaceOf(team, round.Phases.Period),
                                point = battles.PointsOf(round.Battle),
                            },
                        ],
                },
            ],
        };
    }

    /// <summary>
    /// Shows the result of the period and hands over its prizes. A second call still shows the
    /// place and points but adds no items, because the prizes have left the membership by then.
    /// </summary>
    [Command("teamBattle/hijack/periodResult")]
    public ApiTavrinResponseTeamBattleHijackPeriodResult PeriodResult(Request request, ApiTavrinRequestTeamBattleHijackPeriodResult body)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        // The result is open from the end of the last round's counting until the next period
        // becomes the current one. Prizes left after that are sent by Login.
        request.Require(
            body.periodId == now.Period && now.IsLast && request.Now >= now.CountingEnd,
            ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_PERIOD
        );
        TeamDocument team = request.Service<Teams>().Get();
        TeamBattleDocument battle = battles.Of(team, now.Period);
        // Periods and rounds share one list of seen results, so periods are stored negative.
        // Period 12 is -12, while its second round is 122.
        See(request, -now.Period);
        return new ApiTavrinResponseTeamBattleHijackPeriodResult
        {
            periodResult =
            [
                new TeamBattleHijackPeriodResult
                {
                    // TakePrizes removes the prizes and saves before Ledger.Give receives the
                    // rewards, so they cannot be taken again by a later call.
                    periodNo = now.Period,
                    rank = battles.PlaceOf((int)team.Id, now.Period),
                    point = battles.PointsOf(battle),
                    addItemList = request.Ledger.Give(
                        TakePrizes(request, prize => prize.Period == now.Period).SelectMany(prize => battles.Reward(prize.Rank))
                    ),
                },
            ],
        };
    }

    /// <summary>
    /// Lists the team's recent periods with their counted rounds, latest first, and sums up its
    /// battles over all time.
    /// </summary>
    [Command("team/history", Reads = true)]
    public ApiTavrinResponseTeamHistory History(Request request)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        TeamDocument team = request.Service<Teams>().Get();
        BattlePhases now = battles.Now;
        List<TeamBattlePeriodHistory> periods = [];
        // The sum starts from what the team document already holds of older battles, and the loop
        // adds the periods still stored one by one.
        BattleTotals totals = team.PastBattles;
        // Visits the current period and up to Remembered before it, stopping above 0. If
        // Remembered were 4, period 10 would lead through 10, 9, 8, 7 and 6, with 6 counted in the
        // totals but not listed.
        for (int period = now.Period; period >= now.Period - TeamBattles.Remembered && period > 0; period--)
        {
            // A period for which the team has no battle adds nothing to either result.
            if (battles.Find(team.Id, period) is not { } battle)
                continue;
            // This must come before the break below, or the oldest period would be missing from
            // the totals.
            totals = totals.With(battle);
            if (period == now.Period - TeamBattles.Remembered)
                break; // kept for its prizes
            int points = battles.PointsOf(battle);
            // Rank 0 means no place: the team has neither points nor a base in that period. One of
            // the two is enough to have its place looked up.
            TeamBattlePeriodHistory history = new()
            {
                periodNo = period,
                rank = points > 0 || HasFought(battle) ? battles.PlaceOf((int)team.Id, period) : 0,
                point = points,
            };
            for (int number = 1; number <= BattlePhases.Rounds; number++)
            {
                TeamRound round = battles.Round(battle, number);
                // Rounds are visited in order, so once one is not yet counted the later ones are
                // not either.
                if (request.Now < round.Phases.CountingEnd)
                    break;
                // Applies to teams numbered below FirstOwn. Other teams keep a round without a
                // base in the list, with isEntry false.
                if (team.Id < WorldTeams.FirstOwn && round.Own.Base is null)
                    continue; // it was run before a player came
                (_, int won, int place) = round.Totals().Find(total => total.Team == team.Id);
                // Takes the team's lines from the whole round; those with rank 1 become its count
                // of best times.
                List<BattleLine> lines = round.Lines().FindAll(line => line.Team == team.Id);
                history.roundList.Add(
                    new TeamBattleRoundHistory
                    {
                        roundNo = number,
                        isEntry = round.Own.Base is not null,
                        rank = place,
                        point = won,
                        bestRecordSaveCount = lines.Count(line => line.Rank == 1),
                    }
                );
            }
            if (history.roundList.Count == 0)
                continue; // it has only just begun
            history.roundList.Reverse(); // the latest first, as the periods
            periods.Add(history);
        }
        return new ApiTavrinResponseTeamHistory
        {
            teamBattleHistory = new TeamBattleHistory
            {
                lastPeriodHistoryList = periods,
                totalHistory = new TeamBattleTotalHistory
                {
                    bestPeriodRank = totals.BestPlace,
                    entryCount = totals.Entered,
                    courseRankingCountList =
                    [
                        .. totals
                            .CoursePlaces.OrderBy(place => place.Key)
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
        // Stays null for a player without a team. Then status is 0 and neither result can be
        // confirmed, and IsWaiting stops at its base check before it reaches team.
        TeamBattleDocument? battle = team is null ? null : battles.Of(team, now.Period);
        // Normally a result can be confirmed until its round ends. When the previous round is
        // shown instead, that moves to the end of the current round's counting. With round 2 of
        // period 12 running and round 1 unseen, the client gets id 121 and the CountingEnd of
        // round 2. Round 1 does not look back into the period before.
        long end = now.End;
        // The old result can be seen until there is a new one.
        if (now.Round > 1 && request.Now < now.CountingEnd && battles.Phases(now.Period, now.Round - 1) is var before && IsWaiting(before))
            (now, end) = (before, now.CountingEnd);
        // Computed after the possible switch above, so that they describe the same round as the
        // times below. Reading them earlier would mix two rounds in one answer.
        bool hasEntered = battle?.Rounds[now.Round - 1].Base is not null,
            isCounted = request.Now >= now.CountingEnd;
        // Status is 0 without a base, 1 with a base while entry is open, and 2 with a base once it
        // has closed. A period result needs the last round counted, a base in any of the rounds
        // and no mark under the negative period number.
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

    /// <summary>A team among all others of the period and of the one before, if it took part there.</summary>
    public static TeamBattle Standing(Request request, int teamId)
    {
        // Here 0 as a place means that the team did not take part, which the client can tell from
        // a real place starting at 1.
        TeamBattles battles = request.Service<TeamBattles>();
        BattlePhases now = battles.Now;
        return new TeamBattle
        {
            currentPeriodRank = Place(now.Period),
            previousPeriodRank = Place(now.Period - 1),
            isEntry = battles.HasEntered(now, teamId),
        };

        // Teams numbered below FirstOwn are placed without a look at their battle. Others need a
        // base in at least one round of that period.
        int Place(int period) =>
            teamId < WorldTeams.FirstOwn || (battles.Find(teamId, period) is { } battle && HasFought(battle))
                ? battles.PlaceOf(teamId, period)
                : 0;
    }

    /// <summary>Prizes of a finished week that nobody fetched come as presents.</summary>
    public override void Login(Request request, bool newDay)
    {
        TeamBattles battles = request.Service<TeamBattles>();
        MembershipDocument membership = request.Service<Teams>().Membership;
        // Prizes are looked for on the first login of a day, not on each one.
        if (!newDay)
            return;
        // Periods before this one are finished. Prizes of the current one are left for
        // PeriodResult.
        int now = battles.Now.Period;
        // Nobody may have looked since, neither in this team nor in the one before.
        foreach (int team in new[] { membership.TeamId, membership.LastTeam }.Where(id => id != 0).Distinct())
        {
            battles.Tidy(team);
            // The results are dropped on purpose: the walk is there so that each remembered period
            // has been looked at before the prizes are collected below. It has to stay ahead of
            // TakePrizes.
            for (int period = now - TeamBattles.Remembered; period < now; period++)
                battles.Find(team, period);
        }
        // TakePrizes has already saved the shortened list when the first present is sent, and its
        // result is a separate list, so saving in See does not disturb the loop.
        foreach (BattlePrize prize in TakePrizes(request, prize => prize.Period < now))
        {
            // Uses the same negative number as PeriodResult, so a period fetched either way is
            // marked alike.
            See(request, -prize.Period);
            request.Presents.Send("TEXT_ID_PRESENT_TEAM_BATTLE", battles.Reward(prize.Rank), 0, prize.Rank.ToString());
        }
    }

    /// <summary>
    /// Up to three marks for the home's team button, one for each phase that waits for the player.
    /// Without a team there are none.
    /// </summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        if (request.Service<Teams>().Own is not { } team)
            yield break;
        // Top may answer with the previous round while its result waits. The tests below use its
        // times and status, so they follow that round and not the running one.
        TeamBattleHijackTop top = Top(request, team);
        int position = request.Service<Teams>().Mate(team)?.Position ?? 0;
        // Asks for a base while entry is open and none is set. Members with position 0 are left
        // out, and so is a player whom Mate does not find.
        if (request.Now < top.entryClosedAt && top.status == 0 && position != 0)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_ENTRY);
        // Asks for a race between 18 and 42 hours after Start if the team has a base. HasTime
        // comes last, so the battle is fetched just when the cheaper tests have passed.
        if (request.Now >= top.matchClosedAt && request.Now < top.raceEntryClosedAt && top.status != 0 && !HasTime())
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_BATTLE);
        if (top.isCanConfirmRoundResult || top.isCanConfirmPeriodResult)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_BATTLE_PHASE_RESULT_CONFIRMATION);

        // Looks up the round that Top chose, by its numbers, since the running round may be
        // another one.
        bool HasTime()
        {
            TeamBattles battles = request.Service<TeamBattles>();
            return battles.Round(battles.Of(team, top.periodNo), top.roundNo).OwnRecord() is not null;
        }
    }

    /// <summary>
    /// Setting a base in one round is enough to have taken part; times driven do not matter here.
    /// </summary>
    private static bool HasFought(TeamBattleDocument battle) => battle.Rounds.Exists(round => round.Base is not null);

    /// <summary>
    /// Marks a result as seen, a round by its Id and a period by its negative number. Marking it
    /// twice changes nothing and saves nothing.
    /// </summary>
    private static void See(Request request, int result)
    {
        MembershipDocument membership = request.Service<Teams>().Membership;
        if (membership.SeenResults.Contains(result))
            return;
        const int Kept = 20;
        // The last 20 are kept and the new one is appended, so the list holds at most 21. With 21
        // entries stored, the one marked longest ago falls out.
        membership.SeenResults = [.. membership.SeenResults.TakeLast(Kept), result];
        request.Store.Save(membership);
    }

    /// <summary>
    /// Takes the matching prizes out of the membership and returns them. The caller has to hand
    /// them out, as they are stored nowhere in the membership afterwards.
    /// </summary>
    private static List<BattlePrize> TakePrizes(Request request, Predicate<BattlePrize> which)
    {
        MembershipDocument membership = request.Service<Teams>().Membership;
        // FindAll makes a new list, which is why the prizes survive the removal below. The
        // predicate runs once for each of the two steps and must give the same answer both times.
        List<BattlePrize> taken = membership.Prizes.FindAll(which);
        if (taken.Count == 0)
            return taken;
        membership.Prizes.RemoveAll(which);
        request.Store.Save(membership);
        return taken;
    }

    /// <summary>Each team's best time on a base, and the player's own where a team mate was faster: it is the one that he keeps.</summary>
    private static IEnumerable<BattleLine> Times(Request request, TeamRound round, int baseOf)
    {
        // Has the best line of each team, so the player is missing where a mate of his was faster.
        List<BattleLine> best = round.Standing(baseOf);
        // The rank is one more than the number of strictly faster lines. With 600 and 615 in the
        // list, an own time of 620 gets rank 3, and 615 shares rank 2. The ranks of the other
        // lines are left as they are.
        if (round.OwnRecord(baseOf) is { } own && !best.Exists(line => line.Who.UserId == request.UserId))
            best.Add(
                new BattleLine(
                    baseOf,
                    round.Battle.Teams[0],
                    new TeamMate { UserId = own.UserId },
                    own.Time,
                    1 + best.Count(line => line.Time < own.Time)
                )
            );
        // Puts the added line in its place by time. The sort is stable, so on equal times the
        // player's extra line comes after the team lines.
        return best.OrderBy(line => line.Time);
    }
}
