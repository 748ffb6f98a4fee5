/*
 * Plays whole scenarios of team life, team course races, team battles and team chat through test
 * clients, and checks the replies. Each test starts its own server and moves that server's clock
 * with Wait, usually logging in again after a wait of days before it reads the outcome. DoAsync
 * carries the calls that have to succeed, while CallAsync goes where a refusal is expected and the
 * client's Code is read right after it, before another call. Some tests also go past the client
 * with WithStoreAsync and use the battle services directly, to read the phases or to set up an
 * entry. The private helpers at the end hold the requests that the tests share: founding a team,
 * its home page, a round's ranking and its talk.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Server;

/// <summary>Teams of players and people.</summary>
public class TeamTests
{
    /// <summary>
    /// Founds a team with status 0, lets ten days go by and checks who has joined and what was
    /// posted meanwhile. The checks on the talk hold for whatever number of people joined, so they
    /// do not hang on a fixed script.
    /// </summary>
    [Fact]
    public async Task An_own_team_fills_with_people_and_talks()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        Team team = await FoundAsync(player, status: 0);
        Assert.Equal((1, 1), (team.memberCount, team.memberList[0].position));
        // The founder's own profile must name the team too, so the membership is checked from both
        // sides.
        Assert.Equal(team.userTeamId, (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).myTeamId);

        server.Wait(TimeSpan.FromDays(10));
        await player.LoginAsync();
        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(player);
        // The founder is one of these, so at least three people must have joined.
        Assert.InRange(home.team!.team!.memberCount, 4, 12);
        // Equal numbers mean two things at once: the stated count matches the list, and no profile
        // stands in the list twice.
        Assert.Equal(
            home.team.team.memberCount,
            home.team.team.memberList.Select(member => member.userProfile!.profileId).Distinct().Count()
        );
        Assert.NotNull(home.teamCourse!.course);

        List<ChatPost> posts = await TalkAsync(player, team.userTeamId);
        Assert.Contains(posts, post => post.postType == 2 && post.postBody.Contains("TEXT_ID_TEAM_NEWS_JOINED", StringComparison.Ordinal));
        Assert.Contains(posts, post => post.postType == 1);
        // Sorting the times must change nothing, so the posts come oldest first. Posts of the same
        // second may follow each other.
        Assert.Equal(posts.Select(post => post.timestamp).Order(), posts.Select(post => post.timestamp));
        // Fetching again gives as many posts as before: reading neither uses posts up nor adds
        // any.
        Assert.Equal(posts.Count, (await TalkAsync(player, team.userTeamId)).Count);
        // Zip with Skip(1) pairs each post with the one right after it: posts A, B, C give (A, B)
        // and (B, C). The search leaves out the first letter because the comparison is ordinal and
        // would otherwise miss one of "Welcome" and "welcome".
        foreach (
            (ChatPost news, ChatPost welcome) in posts
                .Zip(posts.Skip(1))
                .Where(pair => pair.Second.postBody.Contains("elcome", StringComparison.Ordinal))
        )
        {
            Assert.Contains("TEXT_ID_TEAM_NEWS_JOINED", news.postBody, StringComparison.Ordinal);
            // The news names who joined by profile id, so this says that nobody welcomes himself.
            Assert.DoesNotContain(welcome.profileId, news.postBody, StringComparison.Ordinal);
        }
        // For each joining, looks through the posts before it: none may come from the person who
        // joins only there.
        foreach (ChatPost news in posts.Where(post => post.postBody.Contains("TEXT_ID_TEAM_NEWS_JOINED", StringComparison.Ordinal)))
        {
            // Posts without a profile id have to be left out first, since every string contains
            // the empty one and the check would fail on them.
            Assert.DoesNotContain(posts.TakeWhile(post => post != news), post =>
                post.profileId.Length > 0 && news.postBody.Contains(post.profileId, StringComparison.Ordinal)
            );
        }
    }

    /// <summary>
    /// Follows a team with status 1 from the request to join up to its end. The order matters: the
    /// guest has to be a member before the lead can pass to him, and only then can the founder
    /// leave and the guest disband the team.
    /// </summary>
    [Fact]
    public async Task A_player_joins_another_one_asks_and_the_leader_decides()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync();
        using TestClient guest = await server.RacerAsync();
        int team = (await FoundAsync(leader, status: 1)).userTeamId;
        ApiTavrinRequestTeamJoinRequest ask = new() { teamId = team };
        // The reply's status 1 means that the request waits. A team open to everybody answers 0
        // instead, as the test with the teams of the people shows.
        Assert.Equal(1, (await guest.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", ask)).status);
        await guest.CallAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", ask);
        // A second request to the same team is refused while the first one still waits.
        Assert.Equal(20010, guest.Code);

        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(leader);
        Assert.True(home.isNewRequestBadge);
        // Single also proves that the refused second request has left no second line in the
        // leader's list.
        string guestId = Assert.Single(home.teamRequestJoinList).profileId;
        // The approval's own reply already lists both members, the leader and the guest.
        Assert.Equal(
            2,
            (
                await leader.DoAsync<ApiTavrinResponseTeamJoinApproval>(
                    "team/join/approval",
                    new ApiTavrinRequestTeamJoinApproval { teamId = team, targetProfileId = guestId }
                )
            )
                .memberList
                .Count
        );
        home = await HomeAsync(guest);
        // The guest learns of it on his home page: the badge is set, the team is his and no
        // request of his is left waiting.
        Assert.Equal((true, team, 0), (home.isRequestAcceptedBadge, home.team!.team!.userTeamId, home.userRequestJoinList.Count));

        // A leader cannot walk out while another member is there. The same call succeeds below,
        // once the lead has gone to the guest.
        await leader.CallAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = team });
        Assert.Equal(20005, leader.Code);
        await leader.DoAsync<ApiTavrinResponseTeamTransfer>(
            "team/transfer",
            new ApiTavrinRequestTeamTransfer { teamId = team, targetProfileId = guestId }
        );
        await leader.DoAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = team });
        int warned = (await HomeAsync(guest)).teamCreateableDatetime; // who disbands a team hears before that he must wait for another
        await guest.DoAsync<ApiTavrinResponseTeamDelete>("team/delete", new ApiTavrinRequestTeamDelete { teamId = team });
        // The time before which no new team can be founded was read while the team still stood.
        // Disbanding may move it by 60 at the most, which leaves room for a clock that runs on
        // between the calls but not for a new waiting time.
        Assert.InRange((await HomeAsync(guest)).teamCreateableDatetime - warned, 0, 60);
        await leader.CallAsync<ApiTavrinResponseTeamSearch>("team/search", new ApiTavrinRequestTeamSearch { teamId = team });
        // The team is gone for others as well: its former leader searches for its number and gets
        // an error.
        Assert.Equal(20001, leader.Code);
    }

    /// <summary>
    /// The leader never approves anybody here. Changing the status from 1 to 0 has to settle the
    /// waiting request by itself.
    /// </summary>
    [Fact]
    public async Task Who_waits_is_taken_in_when_a_team_opens_to_everybody()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync();
        using TestClient guest = await server.RacerAsync();
        Team team = await FoundAsync(leader, status: 1);
        await guest.DoAsync<ApiTavrinResponseTeamJoinRequest>(
            "team/join/request",
            new ApiTavrinRequestTeamJoinRequest { teamId = team.userTeamId }
        );
        // The short name and the emblem go back as they were, and the new status is what lets the
        // guest in.
        ApiTavrinRequestTeamSet change = new()
        {
            teamId = team.userTeamId,
            shortName = team.shortName,
            emblem = team.emblem,
            status = 0,
        };
        // The count is taken from the reply to the change itself, so the guest must be in before
        // that call returns.
        Assert.Equal(2, (await leader.DoAsync<ApiTavrinResponseTeamSet>("team/set", change)).team!.memberCount);
        Assert.True((await HomeAsync(guest)).isRequestAcceptedBadge);
    }

    /// <summary>
    /// Takes a player without a team into one of the teams the server brings along, and races on
    /// the team course for it.
    /// </summary>
    [Fact]
    public async Task Teams_of_the_people_answer_and_race_together()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // With -1 in all three conditions the search leaves no team out. The period ranking in the
        // battle test counts the same 24.
        List<SimpleTeam> teams = (
            await player.DoAsync<ApiTavrinResponseTeamSimpleSearchConditions>(
                "team/simple/searchConditions",
                new ApiTavrinRequestTeamSimpleSearchConditions
                {
                    policy = -1,
                    status = -1,
                    region = -1,
                }
            )
        ).teamList;
        Assert.Equal(24, teams.Count);
        // Status 0 marks a team that takes in whoever asks, so the request below is answered with
        // 0 and the player is a member at once.
        int open = teams.First(team => team.status == 0).userTeamId;
        Assert.Equal(
            0,
            (
                await player.DoAsync<ApiTavrinResponseTeamJoinRequest>(
                    "team/join/request",
                    new ApiTavrinRequestTeamJoinRequest { teamId = open }
                )
            ).status
        );

        Machine machine = await player.MachineAsync();
        // Two runs are entered one after the other, but only the first one's result is asked for.
        // The second shows below that a run's machine can be looked up without that.
        long entry = await RunAsync(),
            another = await RunAsync();
        ApiTavrinRequestRaceTeamCourseResultInfo ask = new() { raceEntryId = entry, raceCategoryId = 7 };
        ApiTavrinResponseRaceTeamCourseResultInfo first = await player.DoAsync<ApiTavrinResponseRaceTeamCourseResultInfo>(
            "race/teamCourse/resultInfo",
            ask
        );
        // The same request is sent twice on purpose. Asking again must not count the run a second
        // time, or the first run would now be measured against itself and no longer be the best.
        ApiTavrinResponseRaceTeamCourseResultInfo again = await player.DoAsync<ApiTavrinResponseRaceTeamCourseResultInfo>(
            "race/teamCourse/resultInfo",
            ask
        );
        Assert.Equal(
            (first.isMyBest, first.thisTimeRecord, first.lastTimeRecord, first.beforeRanking.Count, first.afterRanking.Count),
            (again.isMyBest, again.thisTimeRecord, again.lastTimeRecord, again.beforeRanking.Count, again.afterRanking.Count)
        );
        // The ranking after the run has exactly one line of the player's own if the run was his
        // best, and none otherwise.
        Assert.Equal(first.isMyBest ? 1 : 0, first.afterRanking.Count(line => line.isMine));
        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(player);
        // Points for the team come with a best time only. The test holds for either outcome, so it
        // does not need the run to be a good one.
        Assert.Equal(first.isMyBest, home.getTeamPoint > 0);
        // A collection expression has no type of its own in a foreach, so the cast supplies it.
        // The runs are up to two from the top of the ranking and the player's own two, and each
        // must still have its machine.
        foreach (long run in (long[])[.. first.afterRanking.Take(2).Select(line => line.raceEntryId), entry, another])
        {
            Assert.NotNull(
                (
                    await player.DoAsync<ApiTavrinResponseTeamCourseGetRecordMachine>(
                        "team/course/getRecordMachine",
                        new ApiTavrinRequestTeamCourseGetRecordMachine { raceEntryId = run }
                    )
                ).machine
            );
        }
        Assert.NotEmpty(
            (
                await player.DoAsync<ApiTavrinResponseTeamRentalList>(
                    "team/rental/list",
                    new ApiTavrinRequestTeamRentalList { teamid = open }
                )
            ).userRegistedBodyList
        );

        // Enters a race with the machine fetched above and returns the entry's number. The machine
        // has to be fetched before the first call, as the function reads that variable.
        async Task<long> RunAsync() =>
            (
                await player.DoAsync<ApiTavrinResponseRaceTeamCourseEntryRace>(
                    "race/teamCourse/entryRace",
                    new ApiTavrinRequestRaceTeamCourseEntryRace { machineId = (int)machine.machineId }
                )
            )
                .raceEntry!
                .raceEntryId;
    }

    /// <summary>
    /// Goes through a battle's period from the entry in the second round to the prizes after the
    /// third. Each wait leads into a later phase, so changing one of them shifts all that follows.
    /// </summary>
    [Fact]
    public async Task A_battle_runs_through_its_phases_and_pays_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        // Wednesday noon: the second round takes entries since four in the morning.
        TeamBattleHijackTop top = (await HomeAsync(player)).hijackTopList[0];
        Assert.Equal((2, 1), (top.roundNo, top.status));

        // Eleven hours from noon lead to 23:00 on Wednesday, when the teams can race on each
        // other's courses.
        server.Wait(TimeSpan.FromHours(11));
        ApiTavrinResponseTeamBattleHijackRoundRankingList ranking = await RankingAsync(player, top.roundId);
        Assert.Equal((4, 4), (ranking.totalRoundRankingList.Count, ranking.roundRankingList.Count));
        // Picks an opponent out of the four teams of the round; 3 is the player's own team.
        int other = ranking.roundRankingList.Select(line => line.userTeamId).First(id => id != 3);
        TeamBattleHijackCourse place = (
            await player.DoAsync<ApiTavrinResponseTeamBattleHijackBase>(
                "teamBattle/hijack/base",
                new ApiTavrinRequestTeamBattleHijackBase { roundId = top.roundId, teamId = other }
            )
        ).hijackCourseList[0];
        Machine machine = await player.MachineAsync();
        long entry = (
            await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackEntryRace>(
                "race/teamBattle/hijack/entryRace",
                new ApiTavrinRequestRaceTeamBattleHijackEntryRace
                {
                    roundId = top.roundId,
                    raceUniqueId = place.raceUniqueId,
                    machineId = machine.machineId,
                }
            )
        ).raceEntry!.raceEntryId;
        ApiTavrinResponseRaceTeamBattleHijackResultInfo result = await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
            "race/teamBattle/hijack/resultInfo",
            new ApiTavrinRequestRaceTeamBattleHijackResultInfo
            {
                roundId = top.roundId,
                raceEntryId = entry,
                raceCategoryId = 8,
            }
        );
        // It is the player's first run in this round, so it is his best whenever it has a time at
        // all. A run without a time is no best.
        Assert.Equal(result.thisTimeRecord > 0, result.isMyBest);

        // From 23:00 on Wednesday, 77 hours lead to 04:00 on Sunday, past the third round.
        server.Wait(TimeSpan.FromHours(48 + 29));
        await player.LoginAsync();
        int earlier = top.roundId;
        top = (await HomeAsync(player)).hijackTopList[0];
        Assert.NotEqual(earlier, top.roundId);
        // A run on another round's course is no record here.
        await player.CallAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
            "race/teamBattle/hijack/resultInfo",
            new ApiTavrinRequestRaceTeamBattleHijackResultInfo
            {
                roundId = top.roundId,
                raceEntryId = entry,
                raceCategoryId = 8,
            }
        );
        // The entry number is valid but belongs to the second round, so it is refused together
        // with the third round's number.
        Assert.Equal(25001, player.Code);
        // The third round is the last one. Its result and that of the whole period can both be
        // confirmed now, which the two result calls below rely on.
        Assert.Equal((3, true, true, true), (top.roundNo, top.isFinalRound, top.isCanConfirmRoundResult, top.isCanConfirmPeriodResult));
        ranking = await RankingAsync(player, top.roundId);
        Assert.InRange(ranking.roundRankingList[0].rankingList.Count, 2, 4);
        // The client looks into both lists with one index.
        Assert.Equal(
            ranking.totalRoundRankingList.Select(team => team.userTeamId),
            ranking.roundRankingList.Select(team => team.userTeamId)
        );
        TeamBattleHijackRoundResult last = (
            await player.DoAsync<ApiTavrinResponseTeamBattleHijackRoundResult>(
                "teamBattle/hijack/roundResult",
                new ApiTavrinRequestTeamBattleHijackRoundResult { roundId = top.roundId }
            )
        ).roundResult[0];
        Assert.InRange(last.rank, 1, 4);
        Assert.Empty(last.periodRanking); // the period's result says it
        // Kept in a variable because the same request goes out twice: the first reply carries the
        // prize, the second must carry none.
        ApiTavrinRequestTeamBattleHijackPeriodResult ask = new() { periodId = top.periodId };
        TeamBattleHijackPeriodResult won = (
            await player.DoAsync<ApiTavrinResponseTeamBattleHijackPeriodResult>("teamBattle/hijack/periodResult", ask)
        ).periodResult[0];
        Assert.NotEmpty(won.addItemList);
        // All teams stand in one ranking, the own one where its result says.
        ApiTavrinResponseTeamBattleHijackPeriodRankingList all = await player.DoAsync<ApiTavrinResponseTeamBattleHijackPeriodRankingList>(
            "teamBattle/hijack/periodRankingList",
            new ApiTavrinRequestTeamBattleHijackPeriodRankingList
            {
                periodId = top.periodId,
                searchList = [new RankingSearch { type = 1 }, new RankingSearch { type = 1, page = 1 }, new RankingSearch { type = 2 }],
            }
        );
        // Two pages of the same search are asked for in one call, and together they hold all
        // teams, each one once if the count is to fit.
        Assert.Equal(24, all.topRankingList.Count);
        // Equals share a place.
        Assert.All(all.topRankingList, line => Assert.Equal(1 + all.topRankingList.Count(other => other.point > line.point), line.rank));
        // The list itself must run from most points to fewest. Points of 50, 40, 40 and 30 would
        // thus have the places 1, 2, 2 and 4 by the check above.
        Assert.Equal(
            all.topRankingList.OrderByDescending(line => line.point).Select(line => line.point),
            all.topRankingList.Select(line => line.point)
        );
        // Both lists must show team 3 with the place and the points that its period result gave,
        // so the three views cannot drift apart.
        Assert.All(new[] { all.topRankingList, all.peripheralRankingList }, list =>
            Assert.Contains((3, won.rank, won.point), list.Select(line => (line.userTeamId, line.rank, line.point)))
        );
        // The result can be read again, but its items are handed out only once.
        Assert.Empty(
            (await player.DoAsync<ApiTavrinResponseTeamBattleHijackPeriodResult>("teamBattle/hijack/periodResult", ask))
                .periodResult[0]
                .addItemList
        );
        Assert.Equal(
            2, // the first one was run before the player came
            (await player.DoAsync<ApiTavrinResponseTeamHistory>("team/history")).teamBattleHistory!.lastPeriodHistoryList[0].roundList.Count
        );
    }

    /// <summary>
    /// Plays seven weeks in one team and watches the totals in its history. They have to grow on
    /// even when older battles are no longer listed one by one.
    /// </summary>
    [Fact]
    public async Task What_a_team_has_won_counts_on_when_its_battles_are_forgotten()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        // The highest number there is, so that the first week accepts any place from 1 on.
        int best = int.MaxValue;
        for (int week = 1; week <= 7; week++)
        {
            await HomeAsync(player); // on Wednesday, when two rounds are left to enter
            // A whole week keeps the weekday and the hour, so each pass begins in the same phase
            // of the next period.
            server.Wait(TimeSpan.FromDays(7));
            await player.LoginAsync();
            TeamBattleTotalHistory total = (await player.DoAsync<ApiTavrinResponseTeamHistory>("team/history"))
                .teamBattleHistory!
                .totalHistory!;
            // Two rounds are entered each week: 2 after the first, 14 after the seventh.
            Assert.Equal(2 * week, total.entryCount);
            // A lower number is a better place, so the best one may only fall or stay. Were it
            // taken from the listed battles alone, it could rise again once a good week drops out.
            Assert.InRange(total.bestPeriodRank, 1, best);
            best = total.bestPeriodRank;
        }
    }

    /// <summary>
    /// The player founds a team, enters a round with another member's course and then hands that
    /// member the lead. The team must stand in the next round without the player entering it.
    /// </summary>
    [Fact]
    public async Task A_team_goes_on_fighting_when_one_of_the_people_leads_it()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await FoundAsync(player, status: 0);
        // Two weeks give people time to join, as the course and the new leader both come from
        // another member. They also lead back to the same weekday and hour.
        server.Wait(TimeSpan.FromDays(14));
        await player.LoginAsync();
        int round = (await HomeAsync(player)).hijackTopList[0].roundId;
        // The first course offered decides both whose course is entered and who leads the team
        // afterwards.
        MemberCourse offer = (
            await player.DoAsync<ApiTavrinResponseTeamBattleHijackMemberCourseList>(
                "teamBattle/hijack/memberCourseList",
                new ApiTavrinRequestTeamBattleHijackMemberCourseList { roundId = round }
            )
        ).memberCourseList[0];
        await player.DoAsync<ApiTavrinResponseTeamBattleHijackEntry>(
            "teamBattle/hijack/entry",
            new ApiTavrinRequestTeamBattleHijackEntry { roundId = round, targetProfileId = offer.profileId }
        );
        await player.DoAsync<ApiTavrinResponseTeamTransfer>(
            "team/transfer",
            new ApiTavrinRequestTeamTransfer { targetProfileId = offer.profileId }
        );

        // Two days lead from the second round to the third, where a team led by the player would
        // have had to wait for him.
        server.Wait(TimeSpan.FromDays(2));
        await player.LoginAsync();
        await player.DoAsync<ApiTavrinResponseTeamBattleHijackRoundResult>(
            "teamBattle/hijack/roundResult",
            new ApiTavrinRequestTeamBattleHijackRoundResult { roundId = round }
        );
        TeamBattleHijackTop next = (await HomeAsync(player)).hijackTopList[0];
        // Round 3 with status 1, the same status that the battle test sees while a round takes
        // entries.
        Assert.Equal((3, 1), (next.roundNo, next.status));
    }

    /// <summary>
    /// Both orders are played so that the better team is once the first one joined and once the
    /// second. The prize may depend on the places, not on which team came last.
    /// </summary>
    [Theory]
    [InlineData(3, 6)]
    [InlineData(6, 3)]
    public async Task Who_races_for_two_teams_gets_the_prize_of_the_better_one(int first, int second)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        int before = await PlaceAsync(first, isOver: false);
        int round = await JoinAsync(first);
        Assert.Equal(before, await PlaceAsync(first, isOver: false)); // a team keeps its points when somebody joins
        server.Wait(TimeSpan.FromHours(11));
        // The player races on the course of his own team, whose name is "battle:" and the team's
        // number, such as "battle:3".
        long entry = (
            await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackEntryRace>(
                "race/teamBattle/hijack/entryRace",
                new ApiTavrinRequestRaceTeamBattleHijackEntryRace
                {
                    roundId = round,
                    raceUniqueId = $"battle:{first}",
                    machineId = (await player.MachineAsync()).machineId,
                }
            )
        ).raceEntry!.raceEntryId;
        // Asking for the result is what settles the run, so it has to happen before the player
        // leaves the team.
        await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
            "race/teamBattle/hijack/resultInfo",
            new ApiTavrinRequestRaceTeamBattleHijackResultInfo { roundId = round, raceEntryId = entry }
        );
        await player.DoAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = first });
        await JoinAsync(second);
        // Five days more end the period, so the places are read as those of the previous one from
        // here on.
        server.Wait(TimeSpan.FromDays(5));
        await player.LoginAsync();
        Present prize = (await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList.First(present =>
            present.titleTextId == "TEXT_ID_PRESENT_TEAM_BATTLE"
        );
        // The smaller number is the better place: with places 5 and 2 the present must say "2".
        Assert.Equal($"{Math.Min(await PlaceAsync(first), await PlaceAsync(second))}", prize.titleTextOption[0]);

        // Joins a team and visits the home page, then returns the number of the current round. The
        // visit belongs to the joining here, also when the caller does not use the number.
        async Task<int> JoinAsync(int team)
        {
            await player.DoAsync<ApiTavrinResponseTeamJoinRequest>(
                "team/join/request",
                new ApiTavrinRequestTeamJoinRequest { teamId = team }
            );
            return (await HomeAsync(player)).hijackTopList[0].roundId;
        }

        // Reads a team's place from the search, in the running period or in the one before it. The
        // flag has to fit the clock: after the period has ended, the current place already belongs
        // to the next one.
        async Task<int> PlaceAsync(int team, bool isOver = true)
        {
            TeamBattle battle = (
                await player.DoAsync<ApiTavrinResponseTeamSearch>("team/search", new ApiTavrinRequestTeamSearch { teamId = team })
            )
                .team!
                .teamBattle!;
            return isOver ? battle.previousPeriodRank : battle.currentPeriodRank;
        }
    }

    /// <summary>
    /// Places that were counted must not be worked out anew when a player joins a team after the
    /// last round.
    /// </summary>
    [Fact]
    public async Task Who_comes_after_the_last_round_changes_no_place()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // The battle service works on an open store and for one user, so it is built inside the
        // callback. Only the phases of the period's last round are carried out of it.
        BattlePhases last = await server.Server.WithStoreAsync(store =>
        {
            TeamBattles battles = new Request(server.Server, store, player.UserId).Service<TeamBattles>();
            return battles.Phases(battles.Now.Period, BattlePhases.Rounds);
        });
        // The wait is worked out from the server's own clock, to one minute after the counting
        // ends, so it fits whatever the starting time is.
        server.Wait(DateTimeOffset.FromUnixTimeSeconds(last.CountingEnd + 60) - server.GetUtcNow());
        await player.LoginAsync();
        List<int> before = await PlacesAsync();
        // Without this the comparison below would also pass if no team had a place yet.
        Assert.All(before, static place => Assert.True(place > 0));
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        // The home page is visited as a member before the places are read again, so that a change
        // caused by the visit would show.
        await HomeAsync(player);
        Assert.Equal(before, await PlacesAsync());

        async Task<List<int>> PlacesAsync()
        {
            List<int> places = [];
            // The teams are read in a fixed order, as the two lists are compared place by place.
            foreach (int team in (int[])[3, 6, 9, 12])
                places.Add(
                    (await player.DoAsync<ApiTavrinResponseTeamSearch>("team/search", new ApiTavrinRequestTeamSearch { teamId = team }))
                        .team!
                        .teamBattle!
                        .currentPeriodRank
                );
            return places;
        }
    }

    /// <summary>
    /// A team that enters a round and gets no points still has a place, and it must be the same on
    /// the home page, in the history and in the total.
    /// </summary>
    [Fact]
    public async Task A_team_that_entered_in_vain_has_the_same_place_among_its_past_battles()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await FoundAsync(player, status: 1);
        // Enters the team straight through the services, with its own course, into the round that
        // is running now. No run is recorded for it.
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            TeamBattles battles = request.Service<TeamBattles>();
            TeamDocument team = request.Service<Teams>().Get();
            (Course course, _, string maker) = request.Service<TeamCourses>().Of(team);
            battles.Enter(team, battles.Round(battles.Now.Id), course, maker);
            return 0;
        });
        // Two days end the entered round but not its period, so the home page still shows the
        // place as the current one.
        server.Wait(TimeSpan.FromDays(2));
        await player.LoginAsync();
        TeamBattlePeriodHistory battle = (await player.DoAsync<ApiTavrinResponseTeamHistory>("team/history"))
            .teamBattleHistory!
            .lastPeriodHistoryList[0];
        // No points, and the same place in both views. The check after it rules out that they
        // agree only because both are 0.
        Assert.Equal((0, (await HomeAsync(player)).team!.teamBattle!.currentPeriodRank), (battle.point, battle.rank));
        Assert.True(battle.rank > 0);
        // With these five days a full week has gone by and the period is over.
        server.Wait(TimeSpan.FromDays(5));
        await player.LoginAsync();
        TeamBattleHistory past = (await player.DoAsync<ApiTavrinResponseTeamHistory>("team/history")).teamBattleHistory!;
        // The best place in the total is taken from this battle too, although it brought no
        // points.
        Assert.Equal(past.lastPeriodHistoryList[^1].rank, past.totalHistory!.bestPeriodRank);
    }

    /// <summary>
    /// A player who disbands his team in the middle of a period and joins another must still get a
    /// prize for the period.
    /// </summary>
    [Fact]
    public async Task A_disbanded_team_takes_nobody_the_prize_of_the_next_one()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        int own = (await FoundAsync(player, status: 1)).userTeamId;
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            TeamBattles battles = request.Service<TeamBattles>();
            TeamDocument team = request.Service<Teams>().Get();
            (Course course, _, string maker) = request.Service<TeamCourses>().Of(team);
            TeamRound round = battles.Round(battles.Now.Id);
            // Puts a time of the player on his own team's base into the round, so that he has
            // taken part for the team that will be gone later.
            round.Own.Records.Add(
                new BattleRecord
                {
                    UserId = player.UserId,
                    BaseOf = own,
                    Time = 60_000,
                }
            );
            battles.Enter(team, round, course, maker);
            return 0;
        });
        // After 37 hours the round no longer takes times; the test on saving records is refused at
        // the same hour. The team is thus disbanded with a finished round behind it.
        server.Wait(TimeSpan.FromHours(37));
        await player.DoAsync<ApiTavrinResponseTeamDelete>("team/delete", new ApiTavrinRequestTeamDelete { teamId = own });
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        await HomeAsync(player);
        // Leads past the end of the period, when the prizes are given.
        server.Wait(TimeSpan.FromDays(5));
        await player.LoginAsync();
        Assert.Contains((await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList, present =>
            present.titleTextId == "TEXT_ID_PRESENT_TEAM_BATTLE"
        );
    }

    /// <summary>
    /// A player keeps one time a round. Runs on the same base are settled without asking him, while
    /// a run on another base waits until he saves it.
    /// </summary>
    [Fact]
    public async Task Everybody_keeps_one_time_a_round_and_chooses_which()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        int round = (await HomeAsync(player)).hijackTopList[0].roundId;
        server.Wait(TimeSpan.FromHours(11));
        // The order of the bases is fixed once here, so that the first and the second mean the
        // same teams throughout.
        List<int> bases = [.. (await RankingAsync(player, round)).roundRankingList.Select(line => line.userTeamId)];
        long machine = (await player.MachineAsync()).machineId;
        string own = await player.ProfileAsync();

        await AttackAsync(bases[0], isChoice: false);
        await AttackAsync(bases[0], isChoice: false);
        Assert.Equal([bases[0]], await KeptAsync());
        // A run on a second base offers the choice and changes nothing yet; the first base keeps
        // the time until the save below.
        long entry = await AttackAsync(bases[1], isChoice: true);
        Assert.Equal([bases[0]], await KeptAsync());
        // SaveAsync sends this very object, so changing its entry number later changes what the
        // next save asks for.
        ApiTavrinRequestRaceTeamBattleHijackRecordSave save = new() { roundId = round, raceEntryId = entry };
        ApiTavrinResponseRaceTeamBattleHijackRecordSave saved = await SaveAsync();
        Assert.Equal([bases[1]], await KeptAsync());
        // Two checks in one: the save brings points, and saving the same run again reports the
        // same number of points.
        Assert.Equal((true, saved.getTeamPoint), (saved.getTeamPoint > 0, (await SaveAsync()).getTeamPoint));

        // Offers the first base once more but does not save it in time. The wait then ends the
        // round, so the save is refused and the second base keeps the time.
        save.raceEntryId = await AttackAsync(bases[0], isChoice: true);
        server.Wait(TimeSpan.FromHours(26));
        await player.LoginAsync();
        await player.CallAsync<ApiTavrinResponseRaceTeamBattleHijackRecordSave>("race/teamBattle/hijack/recordSave", save);
        Assert.Equal(25001, player.Code);
        Assert.Equal([bases[1]], await KeptAsync());

        // Races on one base and asks for the result, then returns the entry's number. The flag is
        // not sent; it says whether the reply has to offer the choice.
        async Task<long> AttackAsync(int baseOf, bool isChoice)
        {
            long id = (
                await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackEntryRace>(
                    "race/teamBattle/hijack/entryRace",
                    new ApiTavrinRequestRaceTeamBattleHijackEntryRace
                    {
                        roundId = round,
                        raceUniqueId = $"battle:{baseOf}",
                        machineId = machine,
                    }
                )
            ).raceEntry!.raceEntryId;
            ApiTavrinResponseRaceTeamBattleHijackResultInfo result = await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
                "race/teamBattle/hijack/resultInfo",
                new ApiTavrinRequestRaceTeamBattleHijackResultInfo
                {
                    roundId = round,
                    raceEntryId = id,
                    raceCategoryId = 8,
                }
            );
            // A run without a time would prove nothing about which one is kept, so each run here
            // must have one.
            Assert.Equal((true, isChoice), (result.thisTimeRecord > 0, result.isManualSave));
            return id;
        }

        Task<ApiTavrinResponseRaceTeamBattleHijackRecordSave> SaveAsync() =>
            player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackRecordSave>("race/teamBattle/hijack/recordSave", save);

        // Finds the bases whose lists hold a time of the player's. It asks the server each time,
        // so it shows what is stored and not what an earlier reply said.
        async Task<IEnumerable<int>> KeptAsync() =>
            (await RankingAsync(player, round))
                .roundRankingList.Where(line => line.rankingList.Exists(time => time.profileId == own))
                .Select(line => line.userTeamId);
    }

    /// <summary>
    /// Checks what the chat refuses: posts of type 2, which the server uses for its news, a stamp
    /// that is not accepted, and an overlong destination.
    /// </summary>
    [Fact]
    public async Task Nobody_speaks_as_the_game_or_fills_the_room()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        int team = (await FoundAsync(player, status: 0)).userTeamId;
        foreach (
            (int type, string text) in new[]
            {
                (2, """{"type":"teamAnnounce"}"""),
                (2, """{"type":"inviteUgcRace","parameters":null}"""),
                (3, "stamp_99999"),
            }
        )
        {
            await player.SayAsync($"team:{team}", text, type);
            Assert.Equal(21002, player.Code);
        }
        // The same type with another stamp goes through, so the refusal above is due to the stamp
        // and not to the type.
        await player.SayAsync($"team:{team}", "stamp_00001", type: 3);
        Assert.Equal(0, player.Code);
        // Sent without SayAsync because the destination has to be set. The text is harmless, so
        // the 3000 characters there are what gets refused, with a code of its own.
        await player.CallAsync<ApiTavrinResponseChatTeamPost>(
            "chat/team/post",
            new ApiTavrinRequestChatTeamPost
            {
                teamId = team,
                postType = 1,
                postBody = "Hello",
                destinationId = new string('1', 3000),
            }
        );
        Assert.Equal(21005, player.Code);
    }

    /// <summary>
    /// News and talk are limited apart from each other: a hundred posts of talk stay, and they push
    /// out none of the news.
    /// </summary>
    [Fact]
    public async Task Much_talk_leaves_a_teams_news_on_their_page()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        int team = (await FoundAsync(player, status: 0)).userTeamId;
        List<ChatPost> news = await TalkAsync(player, team);
        // With no news at all the comparisons below would pass without saying anything.
        Assert.NotEmpty(news);
        // One post more than the hundred that stay, so exactly the oldest, "Lap 1", has to go.
        for (int post = 1; post <= 101; post++)
        {
            await player.SayAsync($"team:{team}", $"Lap {post}");
            server.Wait(TimeSpan.FromSeconds(10));
        }
        List<ChatPost> talk = await TalkAsync(player, team);
        // The news from before the talk must still stand first, with the same ids in the same
        // order.
        Assert.Equal(news.ConvertAll(post => post.chatPostId), talk.Take(news.Count).Select(post => post.chatPostId));
        // After the news come 100 posts that begin with "Lap 2": 101 were sent and one was
        // dropped. It also shows that no further news came in between.
        Assert.Equal((100, "Lap 2"), (talk.Count - news.Count, talk[news.Count].postBody));
    }

    /// <summary>
    /// Founds a team led by the given player. Status 0 takes in whoever asks, status 1 lets them
    /// wait for the leader, and the tests choose it for that.
    /// </summary>
    private static async Task<Team> FoundAsync(TestClient player, int status) =>
        (
            await player.DoAsync<ApiTavrinResponseTeamCreate>(
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = "Test team",
                    shortName = "TST",
                    emblem = "Emblem101",
                    comment = "Two\nlines",
                    status = status,
                }
            )
        ).team!;

    private static Task<ApiTavrinResponseTeamSimpleHome> HomeAsync(TestClient player) =>
        player.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome { pointCheck = 1 });

    private static Task<ApiTavrinResponseTeamBattleHijackRoundRankingList> RankingAsync(TestClient player, int round) =>
        player.DoAsync<ApiTavrinResponseTeamBattleHijackRoundRankingList>(
            "teamBattle/hijack/roundRankingList",
            new ApiTavrinRequestTeamBattleHijackRoundRankingList { roundId = round }
        );

    /// <summary>
    /// The whole talk comes back on each call, not only what is new since the last one, so two
    /// results can be compared directly.
    /// </summary>
    private static async Task<List<ChatPost>> TalkAsync(TestClient player, int team) =>
        (
            await player.DoAsync<ApiTavrinResponseChatTeamFetch>("chat/team/fetch", new ApiTavrinRequestChatTeamFetch { teamId = team })
        ).newChatPostList;
}
