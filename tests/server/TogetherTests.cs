/*
 * Plays out what several players do on one server: pvp and fair rankings, team battles, team
 * seasons, station tournaments and the prizes they bring. A test starts its own TestServer, makes
 * players with RacerAsync and sends their requests through DoAsync; where playing would take long,
 * it writes documents straight into the store with WithStoreAsync. Time stands still until Wait
 * moves it on from Wednesday, 4 March 2026, noon UTC, so the sum of the waits decides which
 * season, round or tournament is running. The private helpers at the end set pvp points, found
 * teams and read gifts and rankings.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Server;

/// <summary>Players of one server meet in rankings and team battles, and what they won there is settled once.</summary>
public class TogetherTests
{
    /// <summary>
    /// The lower score is written first, so ranks 1 and 2 can't come from the order of arrival.
    /// Later the old season is asked about when the player has already scored 9500 in the next one.
    /// </summary>
    [Fact]
    public async Task Two_players_stand_in_one_ranking_and_only_one_is_first()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await server.RacerAsync(),
            second = await server.RacerAsync();
        // Must be read before the clock moves: the result is asked for by this id when another
        // season is already running.
        int season = (await first.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        await RaceFastAsync(server, second, 8000);
        await RaceFastAsync(server, first, 9000);
        foreach (TestClient player in new[] { first, second })
        {
            List<PvpRank> top = (
                await player.DoAsync<ApiTavrinResponsePvpRankingList>(
                    "pvp/rankingList",
                    new ApiTavrinRequestPvpRankingList { pvpSeasonId = season, searchList = [new RankingSearch { type = 1 }] }
                )
            ).topRankingList;
            // Both players have to see the same two lines at the top, whichever of them asks.
            Assert.Equal([(1, 9000), (2, 8000)], top.Take(2).Select(line => (line.rank, line.gekisouPoint)));
            // Twenty lines with the ranks 1 to 20 in order, so no rank is shared or left out,
            // although only two players have raced here.
            Assert.Equal(Enumerable.Range(1, 20), top.Select(line => line.rank));
        }

        server.Wait(TimeSpan.FromDays(14));
        // The second place comes back first, so its place can't hang on the winner having logged
        // in before.
        foreach ((TestClient player, int place) in new[] { (second, 2), (first, 1) })
        {
            await player.LoginAsync();
            // Whoever races in the next season changes nothing.
            await RaceFastAsync(server, player, 9500);
            Assert.Equal(
                place,
                (
                    await player.DoAsync<ApiTavrinResponsePvpResult>("pvp/result", new ApiTavrinRequestPvpResult { pvpSeasonId = season })
                ).ranking
            );
            // The place is the second title option, as text. Distinct folds several gifts into one
            // value, so the number of gifts is free, but they must agree on the place, and having
            // none fails.
            List<Present> gifts = await GiftsAsync(player, "TEXT_ID_PRESENT_PVP_RANKING");
            Assert.Equal([place.ToString()], gifts.Select(gift => gift.titleTextOption[1]).Distinct());
        }
    }

    /// <summary>
    /// Lets a race change the station at the very moment the post is being answered. The post must
    /// neither block that race nor be handled a second time because of it.
    /// </summary>
    [Fact]
    public async Task Who_writes_at_a_station_is_not_held_up_by_those_who_race_there()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await server.TeachAsync(player, 40_000);
        long station = await server.FoundStationAsync(player);
        int tries = 0;
        // Takes the place of the table check that StartAsync put here, so answers from now on
        // aren't looked at for missing tables in this test.
        server.Server.Frame.Answered = request =>
        {
            // The || stops at its first true side, so tries counts only posts. The first post sees
            // 0 and goes on to the race; a second one would see 1, return here and leave tries at
            // 2.
            if (request.Path != "chat/station/post" || tries++ > 0)
                return;
            // A visit to the store of its own, begun while the post is unfinished. It touches both
            // the station and its log, so the two writers meet at the same station.
            Task race = server.Server.WithStoreAsync(static store =>
            {
                StationDocument raced = store.All<StationDocument>(0)[0];
                raced.Exp++;
                store.Save(raced);
                store.Save(new StationLogDocument { Id = raced.Id });
                return 0;
            });
            // Holds the answer back until the race is through. If the post kept the store locked
            // at this point, the race couldn't end and the test would hang here, since there is no
            // time limit.
            SpinWait.SpinUntil(() => race.IsCompleted);
        };
        await player.DoAsync<ApiTavrinResponseChatStationPost>(
            "chat/station/post",
            new ApiTavrinRequestChatStationPost
            {
                stationId = station,
                postType = 1,
                postBody = "Hello",
            }
        );
        // Exactly 1 shows two things: the hook did run for the post, and the post wasn't run again
        // after the station had changed.
        Assert.Equal(1, tries);
    }

    /// <summary>
    /// The first player has to finish a race before the second asks for rivals, because the second
    /// is expected to meet the machine from that race.
    /// </summary>
    [Fact]
    public async Task In_pvp_one_meets_the_machines_of_others()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await server.RacerAsync(),
            second = await server.RacerAsync();
        await RaceAsync(first, 0);
        // The second player takes the rival at index 1 of the list, and that is where the first
        // player must stand.
        PvpRivalInfo met = await RaceAsync(second, 1);
        string profile = (await first.DoAsync<ApiTavrinResponseUserInfo>("user/info")).profileId;
        // Exactly one BODY part is wanted, so a machine that arrives without its body or with a
        // doubled one fails as well as a wrong profile.
        Assert.Equal(
            (profile, 1),
            (
                met.profileId,
                met.machine!.machinePartsSettingList.Count(setting => setting.positionId == Tavrin.Protocol.Definitions.PositionId.BODY)
            )
        );

        // Goes through a pvp race in the order of a client. Each request needs an id from an
        // earlier answer: the season gives the courses, the course gives the rivals, the rival is
        // made ready, and the entry id from entryRace is what consentRace confirms.
        static async Task<PvpRivalInfo> RaceAsync(TestClient player, int which)
        {
            int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
            int course = (
                await player.DoAsync<ApiTavrinResponseRacePvpCourseList>(
                    "race/pvp/courseList",
                    new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season }
                )
            )
                .pvpCourseInfoList[0]
                .id;
            // The index must lie within the list, so which also says how many rivals the server
            // has to offer at least: two for index 1.
            PvpRivalInfo rival = (
                await player.DoAsync<ApiTavrinResponseRacePvpRivalList>(
                    "race/pvp/rivalList",
                    new ApiTavrinRequestRacePvpRivalList { pvpSeasonId = season, courseId = course }
                )
            ).pvpRivalInfoList[which];
            await player.DoAsync<ApiTavrinResponseRacePvpReadyRace>(
                "race/pvp/readyRace",
                new ApiTavrinRequestRacePvpReadyRace { pvpSeasonId = season, rivalId = rival.id }
            );
            int machine = (int)(await player.MachineAsync()).machineId;
            long entry = (
                await player.DoAsync<ApiTavrinResponseRacePvpEntryRace>(
                    "race/pvp/entryRace",
                    new ApiTavrinRequestRacePvpEntryRace { pvpSeasonId = season, machineId = machine }
                )
            )
                .raceEntry!
                .raceEntryId;
            await player.DoAsync<ApiTavrinResponseRacePvpConsentRace>(
                "race/pvp/consentRace",
                new ApiTavrinRequestRacePvpConsentRace
                {
                    raceEntryId = entry,
                    raceCategory = 9,
                    pvpSeasonId = season,
                }
            );
            // The rival as it stood in the list before the race, with its profile and machine.
            return rival;
        }
    }

    [Fact]
    public async Task Racers_of_the_world_have_won_trophies()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // Sorted by Share from low to high, so index 0 and index ^1 are the two ends of the field.
        Person[] people = [.. server.Server.People.All.OrderBy(static person => person.Share)];
        // The lowest Share must have a single trophy and the highest as many as there are classes.
        // The expected number follows the count of classes, so it needs no change here when that
        // count does.
        Assert.Equal((1, server.Server.Seasons.Classes.Count), (await TrophiesAsync(people[0]), await TrophiesAsync(people[^1])));

        async Task<int> TrophiesAsync(Person person) =>
            (
                await player.DoAsync<ApiTavrinResponseUserProfileInfo>(
                    "user/profile/info",
                    new ApiTavrinRequestUserProfileInfo { targetProfileId = person.ProfileId }
                )
            )
                .userDisplayData!
                .trophyCount;
    }

    /// <summary>Whoever looks at the best machine learns what it takes.</summary>
    [Fact]
    public async Task The_best_machine_of_a_fair_shows_how_far_its_parts_are_evolved()
    {
        // Writes a time for a fair straight into the store, with a part evolved beforehand, and
        // then reads the best machine through the request a client would send.
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        Machine machine = await player.MachineAsync();
        MachineParts motor = machine
            .machinePartsSettingList.Find(static setting => setting.positionId == Protocol.Definitions.PositionId.MOTOR)!
            .parts!;
        int stage = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            WorldProgress progress = request.Service<WorldProgress>();
            // Comes before progress.Open is read, so that a fair can be among the open maps; First
            // throws if there is none.
            MapDocument story = progress.Map(server.Server.World.Map(1010)!);
            story.Cleared = true;
            store.Save(story);
            // The instanceId finds the player's own piece, while partsId only names its kind. The
            // entry below carries partsId alone, so the rarity of 4 has to be found through this
            // stored part.
            PartDocument part = store.Find<PartDocument>(player.UserId, motor.instanceId)!;
            part.Rarity = 4;
            store.Save(part);
            WorldMap fair = progress.Open.First(static map => map.IsFair);
            MapDocument standing = progress.Map(fair);
            // The only row has startLane 1, the same as OwnLane, so its time of 5000 counts as the
            // player's own.
            FairRanking.Keep(
                request,
                fair,
                standing,
                new EntryDocument
                {
                    At = request.Now,
                    MachineId = machine.machineId,
                    Parts = machine.machinePartsSettingList.ToDictionary(
                        static setting => setting.positionId,
                        static setting => setting.parts!.partsId
                    ),
                    OwnLane = 1,
                    Rows = [new RaceResultMachine { startLane = 1, time = 5000 }],
                    Reaction = 0,
                }
            );
            // Keep has worked on standing in memory; saving it afterwards stores the map together
            // with what Keep changed.
            store.Save(standing);
            // The id leaves the store as the result of the lambda, since the request below asks by
            // stage and not by map.
            return fair.Stages[^1].raceWorldStageId;
        });
        List<SimpleParts> parts = (
            await player.DoAsync<ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank>(
                "race/world/timeAttackRanking/overallRank",
                new ApiTavrinRequestRaceWorldTimeAttackRankingOverallRank { raceWorldStageId = stage }
            )
        ).topRankParts;
        // Looks the motor up by kind, because the answer has no instance. A missing motor fails
        // too, as Find then gives null.
        Assert.Equal(4, parts.Find(part => part.partsId == motor.partsId)!.rarity);
    }

    /// <summary>
    /// The boards are tidied away before either player returns, so the place for the prize can't be
    /// read from them any more.
    /// </summary>
    [Fact]
    public async Task A_fairs_prize_waits_for_who_comes_later()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await server.RacerAsync(),
            second = await server.RacerAsync();
        // The slower time is kept first. When 5000 arrives after 5001, the player who was alone at
        // the top must drop to second place.
        foreach ((TestClient player, int time) in new[] { (second, 5001), (first, 5000) })
        {
            await server.Server.WithStoreAsync(store =>
            {
                Request request = new(server.Server, store, player.UserId);
                // Takes a fair that is open at the present moment by the calendar, whether or not
                // the player has reached it; First throws if none is open.
                WorldMap fair = server.Server.World.All.First(map => map.IsFair && map.OpenAt(request.Calendar, request.Now) is not null);
                MapDocument standing = request.Service<WorldProgress>().Map(fair);
                FairRanking.Keep(
                    request,
                    fair,
                    standing,
                    new EntryDocument
                    {
                        At = request.Now,
                        OwnLane = 1,
                        Rows = [new RaceResultMachine { startLane = 1, time = time }],
                        Reaction = 0,
                    }
                );
                store.Save(standing);
                return 0;
            });
        }
        server.Wait(TimeSpan.FromDays(20));
        await server.Server.Upkeep.TidyAsync();
        // Makes sure that the test proves something: with a board left over, the places below
        // could still come from it.
        Assert.Empty(await server.Server.WithStoreAsync(store => store.Scores.Boards("fair:")));
        foreach ((TestClient player, string place) in new[] { (second, "2"), (first, "1") })
        {
            // The clock doesn't move between the two passes, so this is a second login at the same
            // time. It must add nothing: there are 3 gifts after the first pass and still 3 after
            // the second.
            for (int day = 0; day < 2; day++)
            {
                await player.LoginAsync();
                Assert.All(await GiftsAsync(player, "TEXT_ID_PRESENT_FAIR_RANKING"), gift => Assert.Equal(place, gift.titleTextOption[0]));
                Assert.Equal(3, (await GiftsAsync(player, "TEXT_ID_PRESENT_FAIR_RANKING")).Count);
            }
        }
    }

    /// <summary>
    /// The ranking itself may go, but each player's place in it must last until they come back,
    /// both for the result and for the prize.
    /// </summary>
    [Fact]
    public async Task A_pvp_ranking_is_forgotten_and_the_place_of_who_was_away_is_not()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await server.RacerAsync(),
            second = await server.RacerAsync();
        int season = (await first.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        await RaceFastAsync(server, second, 19_998);
        await RaceFastAsync(server, first, 19_999);
        // Tidying after 14 days leaves one pvp board, and after 14 more, 28 in all, none. Nobody
        // logs in between, so the players come back only when the board is gone.
        foreach ((int days, int boards) in new[] { (14, 1), (14, 0) })
        {
            server.Wait(TimeSpan.FromDays(days));
            await server.Server.Upkeep.TidyAsync();
            Assert.Equal(boards, (await server.Server.WithStoreAsync(store => store.Scores.Boards("pvp:"))).Count);
        }
        foreach ((TestClient player, int place) in new[] { (second, 2), (first, 1) })
        {
            await player.LoginAsync();
            ApiTavrinResponsePvpResult result = await player.DoAsync<ApiTavrinResponsePvpResult>(
                "pvp/result",
                new ApiTavrinRequestPvpResult { pvpSeasonId = season }
            );
            List<Present> prizes = await GiftsAsync(player, "TEXT_ID_PRESENT_PVP_RANKING");
            // The answer to pvp/result and the text of the gift must name the same place, 2 for
            // 19998 points and 1 for 19999.
            Assert.Equal((place, place.ToString()), (result.ranking, prizes[0].titleTextOption[1]));
        }
    }

    /// <summary>
    /// Follows one round from entry to prize. With the waits added up, the race is run on Wednesday
    /// at 23:00, the result read on Friday at 8:00, the period settled on Sunday at 8:00 and the
    /// last gifts counted on the Tuesday nine days later.
    /// </summary>
    [Fact]
    public async Task Teams_of_players_meet_and_a_round_is_counted_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient one = await server.RacerAsync(),
            other = await server.RacerAsync(),
            stranger = await server.RacerAsync();
        int team = await FoundAsync(server, one, "One"),
            rival = await FoundAsync(server, other, "Other");
        int round = (await HomeAsync(one)).hijackTopList[0].roundId; // the second one, on Wednesday
        foreach (TestClient leader in new[] { one, other })
        {
            // The list has a first line because FoundAsync stored a course for the leader before
            // founding the team.
            string course = (
                await leader.DoAsync<ApiTavrinResponseTeamBattleHijackMemberCourseList>(
                    "teamBattle/hijack/memberCourseList",
                    new ApiTavrinRequestTeamBattleHijackMemberCourseList { roundId = round }
                )
            )
                .memberCourseList[0]
                .profileId;
            await leader.DoAsync<ApiTavrinResponseTeamBattleHijackEntry>(
                "teamBattle/hijack/entry",
                new ApiTavrinRequestTeamBattleHijackEntry { roundId = round, targetProfileId = course }
            );
        }
        Assert.Contains(await one.HearAsync($"team:{team}"), post => post.postBody.Contains("TEXT_ID_TEAM_NEWS_BATTLE"));
        // From noon to 23:00 on the same Wednesday. Both teams must have entered before this, as
        // they are expected in the ranking that follows.
        server.Wait(TimeSpan.FromHours(11));
        List<int> group = [.. (await RankingAsync(one, round)).Select(line => line.userTeamId)];
        // Four teams are in the group although players lead only two of them, and the rival is one
        // of the four.
        Assert.Equal((4, true), (group.Count, group.Contains(rival)));
        long machine = (await one.MachineAsync()).machineId;
        // The race is named after the team it is run against, so the id returned by FoundAsync
        // goes into the text.
        long entry = (
            await one.DoAsync<ApiTavrinResponseRaceTeamBattleHijackEntryRace>(
                "race/teamBattle/hijack/entryRace",
                new ApiTavrinRequestRaceTeamBattleHijackEntryRace
                {
                    roundId = round,
                    raceUniqueId = $"battle:{rival}",
                    machineId = machine,
                }
            )
        ).raceEntry!.raceEntryId;
        Assert.True(
            (
                await one.DoAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
                    "race/teamBattle/hijack/resultInfo",
                    new ApiTavrinRequestRaceTeamBattleHijackResultInfo
                    {
                        roundId = round,
                        raceEntryId = entry,
                        raceCategoryId = 8,
                    }
                )
            ).isMyBest
        );

        // On Friday morning the next round runs, but the result waits. Both teams read the same.
        server.Wait(TimeSpan.FromHours(33));
        // The three log in at the same time, so whatever a login settles has to stand up to the
        // others doing it too.
        await Task.WhenAll(one.LoginAsync(), other.LoginAsync(), stranger.LoginAsync());
        TeamBattleHijackTop top = (await HomeAsync(one)).hijackTopList[0];
        Assert.Equal((round, true), (top.roundId, top.isCanConfirmRoundResult));
        // Kept as the yardstick: the later reads must give the same teams, points and ranks in the
        // same order.
        List<(int, int, int)> result = await PointsAsync(one, round);
        Assert.Equal(result, await PointsAsync(other, round));
        // Find gives a tuple of zeros when the team isn't in the list, so a missing team fails
        // here as well.
        Assert.True(result.Find(line => line.Item1 == team).Item2 > 0);

        // The round stays as it was, whoever comes. Without an entry the next one brings nothing.
        await stranger.DoAsync<ApiTavrinResponseTeamJoinRequest>(
            "team/join/request",
            new ApiTavrinRequestTeamJoinRequest { teamId = team }
        );
        Assert.Equal(result, await PointsAsync(stranger, round));
        // Once the leader has seen the result, the old round gives up its place at the top of the
        // list; until then it stays there although the next one is running.
        await one.DoAsync<ApiTavrinResponseTeamBattleHijackRoundResult>(
            "teamBattle/hijack/roundResult",
            new ApiTavrinRequestTeamBattleHijackRoundResult { roundId = round }
        );
        Assert.Equal(round + 1, (await HomeAsync(one)).hijackTopList[0].roundId);
        server.Wait(TimeSpan.FromDays(2));
        await Task.WhenAll(one.LoginAsync(), other.LoginAsync(), stranger.LoginAsync());
        // Dropping the last digit of a round gives its period, by whole-number division: round 12
        // makes (12 + 1) / 10 = 1. It works with the later round, the last one that ran.
        ApiTavrinRequestTeamBattleHijackPeriodResult ask = new() { periodId = (round + 1) / 10 };
        TeamBattleHijackPeriodResult own = (
            await one.DoAsync<ApiTavrinResponseTeamBattleHijackPeriodResult>("teamBattle/hijack/periodResult", ask)
        ).periodResult[0];
        // The period's points equal those of the first round alone, as the team didn't enter the
        // next one. The items show that looking at the result pays the prize out at once.
        Assert.Equal((result.Find(line => line.Item1 == team).Item2, true), (own.point, own.addItemList.Count > 0));
        // The stranger is in the team by now but joined after the round had been raced, so the
        // result is shown without items.
        Assert.Empty(
            (await stranger.DoAsync<ApiTavrinResponseTeamBattleHijackPeriodResult>("teamBattle/hijack/periodResult", ask))
                .periodResult[0]
                .addItemList
        );

        // Who didn't look finds the prize among the gifts, even after leaving the team.
        string heir = (await HomeAsync(other)).team!.team!.memberList[^1].userProfile!.profileId;
        // The lead goes to the last member of the list first, and only then does the old leader
        // leave.
        await other.DoAsync<ApiTavrinResponseTeamTransfer>(
            "team/transfer",
            new ApiTavrinRequestTeamTransfer { teamId = rival, targetProfileId = heir }
        );
        await other.DoAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = rival });
        server.Wait(TimeSpan.FromDays(9));
        await Task.WhenAll(one.LoginAsync(), other.LoginAsync(), stranger.LoginAsync());
        Assert.NotEmpty(await GiftsAsync(other, "TEXT_ID_PRESENT_TEAM_BATTLE"));
        // This player already got the items with periodResult, so a gift here would pay the same
        // prize twice.
        Assert.Empty(await GiftsAsync(one, "TEXT_ID_PRESENT_TEAM_BATTLE"));
        Assert.Empty(await GiftsAsync(stranger, "TEXT_ID_PRESENT_TEAM_BATTLE"));
    }

    /// <summary>Only people are left in the team when its last round is over.</summary>
    [Fact]
    public async Task Who_raced_gets_the_prize_of_a_team_that_nobody_looks_after()
    {
        // The player enters and races, then leaves the team while the round is still open, so at
        // its end no player is there whose visit could settle it for the team.
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        int team = await FoundAsync(server, player, "Short"),
            round = (await HomeAsync(player)).hijackTopList[0].roundId;
        await player.DoAsync<ApiTavrinResponseTeamBattleHijackEntry>(
            "teamBattle/hijack/entry",
            new ApiTavrinRequestTeamBattleHijackEntry { roundId = round, targetProfileId = await player.ProfileAsync() }
        );
        // Moves to 23:00 on Wednesday, the same hour at which the battle above is raced.
        server.Wait(TimeSpan.FromHours(11));
        long machine = (await player.MachineAsync()).machineId;
        long entry = (
            await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackEntryRace>(
                "race/teamBattle/hijack/entryRace",
                new ApiTavrinRequestRaceTeamBattleHijackEntryRace
                {
                    roundId = round,
                    raceUniqueId = $"battle:{team}",
                    machineId = machine,
                }
            )
        ).raceEntry!.raceEntryId;
        await player.DoAsync<ApiTavrinResponseRaceTeamBattleHijackResultInfo>(
            "race/teamBattle/hijack/resultInfo",
            new ApiTavrinRequestRaceTeamBattleHijackResultInfo
            {
                roundId = round,
                raceEntryId = entry,
                raceCategoryId = 8,
            }
        );
        // Changes the team directly in the store. The newcomer joins before the player leaves, so
        // the team is never without a member.
        await server.Server.WithStoreAsync(store =>
        {
            Teams teams = new Request(server.Server, store, player.UserId).Service<Teams>();
            // TeamOf gives 0 for somebody without a team. Taking the first such person avoids
            // putting one into two teams.
            teams.Join(
                teams.Get(),
                new TeamMate { Person = server.Server.People.All.First(one => teams.TeamOf(new() { Person = one.Number }) == 0).Number }
            );
            teams.Leave(teams.Get(), new TeamMate { UserId = player.UserId });
            return 0;
        });
        // The player stays away for 16 days; the login after that is the first chance to hand over
        // the prize.
        server.Wait(TimeSpan.FromDays(16));
        await player.LoginAsync();
        Assert.NotEmpty(await GiftsAsync(player, "TEXT_ID_PRESENT_TEAM_BATTLE"));
    }

    /// <summary>
    /// Points belong to the team and not to the member who won them. Those who join later see them
    /// but have no reward to fetch for them, and those who leave can't take them along.
    /// </summary>
    [Fact]
    public async Task Points_stay_with_the_team_that_won_them()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient strong = await server.RacerAsync(),
            late = await server.RacerAsync();
        int team = await FoundAsync(server, strong, "Points");
        // Range does nothing until it is read, so it is Sum that makes the 30 calls to Earn
        // happen. Its total is only the value that the lambda has to return.
        await server.Server.WithStoreAsync(store =>
        {
            Teams teams = new Request(server.Server, store, strong.UserId).Service<Teams>();
            return Enumerable.Range(0, 30).Sum(_ => teams.Earn("pvpWin"));
        });
        await late.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = team });
        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(late);
        // Thirty wins must bring at least 300 points. The late member sees this total, yet has
        // nothing to fetch, unlike the one who was there when it was won.
        Assert.Equal((true, false), (home.seasonTeamPoint >= 300, home.isReceivableTeamPointReward));
        Assert.True((await HomeAsync(strong)).isReceivableTeamPointReward);
        string heir = home.team!.team!.memberList[^1].userProfile!.profileId;
        await strong.DoAsync<ApiTavrinResponseTeamTransfer>(
            "team/transfer",
            new ApiTavrinRequestTeamTransfer { teamId = team, targetProfileId = heir }
        );
        await strong.DoAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = team });
        // The new team must start at 0 while the old one keeps its total, which shows that leaving
        // and founding again moves no points.
        await FoundAsync(server, strong, "Next");
        Assert.Equal((home.seasonTeamPoint, 0), ((await HomeAsync(late)).seasonTeamPoint, (await HomeAsync(strong)).seasonTeamPoint));
    }

    /// <summary>
    /// Coming back after 28 days and after 70 must both bring the rewards, so they can't depend on
    /// returning right after the season.
    /// </summary>
    [Theory]
    [InlineData(28)]
    [InlineData(70)]
    public async Task Rewards_of_a_teams_season_wait_for_who_comes_after_it(int days)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await FoundAsync(server, player, "Season");
        await server.Server.WithStoreAsync(store =>
        {
            Teams teams = new Request(server.Server, store, player.UserId).Service<Teams>();
            return Enumerable.Range(0, 30).Sum(_ => teams.Earn("pvpWin"));
        });
        server.Wait(TimeSpan.FromDays(days));
        await player.LoginAsync();
        // Asks with pointCheck set, which HomeAsync leaves at its default, so the request is
        // written out here.
        ApiTavrinResponseTeamSimpleHome home = await player.DoAsync<ApiTavrinResponseTeamSimpleHome>(
            "team/simple/home",
            new ApiTavrinRequestTeamSimpleHome { pointCheck = 1 }
        );
        // The new season begins at 0, and the old points aren't reported as newly won either; what
        // they earned comes only as gifts.
        Assert.Equal((0, 0), (home.seasonTeamPoint, home.getTeamPoint));
        int gifts = (await GiftsAsync(player, "TEXT_ID_PRESENT_TEAM_POINTS")).Count;
        Assert.InRange(gifts, 1, 10);
        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        // A day later the count must be the same, so a further login doesn't hand out the old
        // season's rewards again.
        Assert.Equal(gifts, (await GiftsAsync(player, "TEXT_ID_PRESENT_TEAM_POINTS")).Count);
    }

    /// <summary>
    /// The points are won 28 days after joining, in a later season than the one the absent member
    /// last saw. That member comes back another 56 days on, so seasons in between have to be made
    /// up for.
    /// </summary>
    [Fact]
    public async Task A_member_who_was_away_gets_what_the_team_won_meanwhile()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient strong = await server.RacerAsync(),
            away = await server.RacerAsync();
        int team = await FoundAsync(server, strong, "Meanwhile");
        await away.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = team });
        server.Wait(TimeSpan.FromDays(28));
        await server.Server.WithStoreAsync(store =>
        {
            Teams teams = new Request(server.Server, store, strong.UserId).Service<Teams>();
            return Enumerable.Range(0, 30).Sum(_ => teams.Earn("pvpWin"));
        });
        server.Wait(TimeSpan.FromDays(56));
        await away.LoginAsync();
        Assert.NotEmpty(await GiftsAsync(away, "TEXT_ID_PRESENT_TEAM_POINTS"));
    }

    /// <summary>A leader may empty the ranking while somebody is on the track.</summary>
    [Fact]
    public async Task A_time_that_a_team_does_not_keep_is_no_record()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await FoundAsync(server, player, "Record");
        int machine = (int)(await player.MachineAsync()).machineId;
        // The pass with the emptied ranking comes first. If its time were kept after all, the
        // second pass would have a time to beat and might not be a record.
        foreach (bool isEmptied in (bool[])[true, false])
        {
            long entry = (
                await player.DoAsync<ApiTavrinResponseRaceTeamCourseEntryRace>(
                    "race/teamCourse/entryRace",
                    new ApiTavrinRequestRaceTeamCourseEntryRace { machineId = machine }
                )
            )
                .raceEntry!
                .raceEntryId;
            // Falls between entry and result, so the race was begun under a ranking that no longer
            // exists when its time arrives.
            if (isEmptied)
                await player.DoAsync<ApiTavrinResponseTeamCourseResetRanking>("team/course/resetRanking");
            ApiTavrinResponseRaceTeamCourseResultInfo result = await player.DoAsync<ApiTavrinResponseRaceTeamCourseResultInfo>(
                "race/teamCourse/resultInfo",
                new ApiTavrinRequestRaceTeamCourseResultInfo { raceEntryId = entry }
            );
            // The time itself is reported in both passes; only the marks for a best time and a
            // course record depend on whether the team keeps it.
            Assert.True(result.thisTimeRecord > 0);
            Assert.Equal((!isEmptied, !isEmptied), (result.isMyBest, result.isCourseRecord));
        }
    }

    /// <summary>The next tournament at the same station must not wipe out the times of the last one.</summary>
    [Fact]
    public async Task A_tournaments_prize_outlives_the_next_tournament()
    {
        // The first player races on Saturday, 7 March, the second a week later, and the prize is
        // looked for after one more week. By then the second tournament has had its chance to
        // overwrite the first.
        await using TestServer server = await TestServer.StartAsync();
        using TestClient early = await server.RacerAsync(),
            next = await server.RacerAsync();
        server.Wait(TimeSpan.FromDays(3));
        long race = 0;
        foreach (TestClient player in new[] { early, next })
        {
            await player.LoginAsync();
            await player.DoAsync<ApiTavrinResponseUgcTournamentEntry>(
                "ugc/tournament/entry",
                new ApiTavrinRequestUgcTournamentEntry { ugcAreaId = 2 }
            );
            // Picks the race by the same rules for both players: the first station whose first
            // race has an event now, lies in some area and counts for this player. First throws if
            // no station fits.
            race = await server.Server.WithStoreAsync(store =>
            {
                Request request = new(server.Server, store, player.UserId);
                WorldStations world = server.Server.Stations;
                return world
                    .All.First(station =>
                        world.EventOf(station, station.Races[0], request.Now) is { } timed
                        && world.AreasOf(timed) != 0
                        && TournamentCommands.Counts(request, station, timed)
                    )
                    .Races[0]
                    .Id;
            });
            // Given before the entry, so that the race can't fail for lack of stamina.
            await server.GiveAsync(player, StaminaRules.ItemId, 50);
            long machine = (await player.MachineAsync()).machineId;
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                    "race/ugcBattle/entryRace",
                    new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = machine, ugcId = race }
                )
            ).raceEntry!;
            // Hands the entry back as an unconfirmed race, which settles it without asking for a
            // result as the other tests do.
            await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
            );
            // Also runs after the second player, so that tournament is over too when the first
            // player returns.
            server.Wait(TimeSpan.FromDays(7));
        }
        await early.LoginAsync();
        Assert.NotEmpty(await GiftsAsync(early, "TEXT_ID_PRESENT_STATION_EVENT"));
    }

    /// <summary>
    /// There is no assertion at the end: the test passes if the logins and season/info go through
    /// without an exception for both players.
    /// </summary>
    [Fact]
    public async Task A_machine_that_cannot_race_stops_nobody_else()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient absent = await server.RacerAsync(),
            player = await server.RacerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            Seasons seasons = new Request(server.Server, store, absent.UserId).Service<Seasons>();
            // The card must be entered with a machine first, as the next step changes the machine
            // that it carries.
            seasons.Enter(store.All<MachineDocument>(absent.UserId)[0].Id);
            // A list with one empty setting stands for a machine that can't be raced.
            seasons.Card.Machine!.machinePartsSettingList = [null!];
            store.Save(seasons.Card);
            return 0;
        });
        server.Wait(TimeSpan.FromDays(7));
        // The player with the sound machine comes first, so the broken one is met before its owner
        // has been back.
        foreach (TestClient one in new[] { player, absent })
        {
            await one.LoginAsync();
            await one.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        }
    }

    /// <summary>
    /// Sets the score without running a race, in the season that the clock points to. It assigns
    /// and doesn't add, so a second call in the same season replaces the points of the first.
    /// </summary>
    private static Task RaceFastAsync(TestServer server, TestClient player, int points) =>
        server.Server.WithStoreAsync(store =>
        {
            PvpCard card = new Request(server.Server, store, player.UserId).Service<PvpCard>();
            card.Now.Battles = 1;
            card.Now.RunFast = points;
            card.Save();
            return 0;
        });

    /// <summary>
    /// Reads the list anew at each call and keeps the presents with this title, so counts can be
    /// compared before and after a login. The list is empty when there are none.
    /// </summary>
    private static async Task<List<Present>> GiftsAsync(TestClient player, string title) =>
        (
            await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList", new ApiTavrinRequestPresentPresentList())
        ).presentList.FindAll(present => present.titleTextId == title);

    /// <summary>Founds a team whose leader offers a course.</summary>
    private static async Task<int> FoundAsync(TestServer server, TestClient player, string name)
    {
        // The course is stored before the team is founded, in the slot for teams, so the leader
        // can be chosen for a battle and the team has a course to race on.
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new CourseDocument
                {
                    Owner = player.UserId,
                    Id = CourseDocument.TeamSlot,
                    Course = Tavrin.Racing.RaceCatalogue.Default.Courses[1002].Record(),
                }
            );
            return 0;
        });
        // The short name and emblem are the same for all teams made here; the returned id is what
        // tells them apart.
        return (
            await player.DoAsync<ApiTavrinResponseTeamCreate>(
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = name,
                    shortName = "TST",
                    emblem = "Emblem101",
                }
            )
        ).team!.userTeamId;
    }

    private static Task<ApiTavrinResponseTeamSimpleHome> HomeAsync(TestClient player) =>
        player.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome());

    /// <summary>
    /// Works for anyone who may ask, in the round's team or not yet; the ranking comes in the order
    /// in which the server gives it.
    /// </summary>
    private static async Task<List<TeamBattleHijackTotalRoundRanking>> RankingAsync(TestClient player, int round) =>
        (
            await player.DoAsync<ApiTavrinResponseTeamBattleHijackRoundRankingList>(
                "teamBattle/hijack/roundRankingList",
                new ApiTavrinRequestTeamBattleHijackRoundRankingList { roundId = round }
            )
        ).totalRoundRankingList;

    /// <summary>
    /// Turns the lines into tuples of team, points and rank. Tuples compare by value, so
    /// Assert.Equal can hold two answers against each other line by line, order included.
    /// </summary>
    private static async Task<List<(int, int, int)>> PointsAsync(TestClient player, int round) =>
        [.. (await RankingAsync(player, round)).Select(line => (line.userTeamId, line.point, line.rank))];
}
