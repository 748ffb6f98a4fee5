/*
 * Plays season cups against a test server and moves the server's clock instead of waiting. A test
 * gets a player from RaceFlowTests.Racer, usually enters his machine with Enter, lets time pass
 * with Wait and then asks what the season brought: points, prizes, trophies, places. Where whole
 * seasons pass, some tests call CatchUpAsync before they ask, so that the ended ones are settled
 * without the player. Others write documents straight into the store to bring about a state. Each
 * test starts its own server, so standings don't carry over between tests.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

/// <summary>A season cup that runs while nobody looks.</summary>
public class SeasonTests
{
    /// <summary>
    /// Follows one race from entry to payment, then the next one. The order of the calls matters:
    /// nothing may be open before the race, and nothing may be unseen after it was confirmed.
    /// </summary>
    [Fact]
    public async Task An_entered_machine_races_by_itself()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        ApiTavrinResponseSeasonInfo info = await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        Assert.Equal((0, "Class_101", 1), (info.racerPoint, info.classLevel!.image, info.classRanking.Count));
        Assert.True(info.raceIndex > 1);

        await Enter(player);
        Assert.Empty((await player.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed")).raceUnconfirmedList);
        Assert.Null(await Unseen(player, server));
        // The clock hasn't moved, yet the badge that opens within three minutes is already in the
        // answer. So the client can show it in time without asking again.
        Assert.Equal(1, await Unseen(player, server, minutes: 3));
        // The first entry of a day is followed by a race of its own, then the timetable goes on.
        server.Wait(TimeSpan.FromMinutes(3));
        ApiTavrinResponseRaceUnconfirmed open = await player.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed");
        RaceEntry entry = Assert.Single(open.raceUnconfirmedList);
        // The list of open results and the detailed result must name the same place for the entry.
        Assert.Equal(
            Assert.Single(open.raceUnconfirmedResultList).position,
            (
                await player.DoAsync<ApiTavrinResponseRaceResultInfo>(
                    "race/resultInfo",
                    new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 1 }
                )
            ).myPosition
        );

        ApiTavrinResponseRaceConfirmed paid = await Confirm(player, entry);
        // The season began at 0 points, so what the first race pays is the whole standing.
        Assert.Equal(paid.addRacerPointInfo!.addPoint, (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).racerPoint);
        Assert.Equal("Class_101", paid.addRacerPointInfo.levelUpList[0].image);
        Assert.True(paid.addRacerPointJoin > 0);
        // The points paid must be exactly the sum of the parts told beside them: places, joining,
        // completion and the prizes in a row.
        Assert.Equal(
            paid.addRacerPointInfo.addPoint,
            paid.raceResultList.Sum(race => race.addRacerPointPosition)
                + paid.addRacerPointJoin
                + paid.addRacerPointCompletion
                + paid.addRacerPointMaxContinuousPrizeCount
        );
        // Confirming the same entry again must pay nothing: the standing still equals the total
        // told the first time.
        await Confirm(player, entry);
        Assert.Equal(paid.addRacerPointInfo!.totalPoint, (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).racerPoint);

        Assert.Null(await Unseen(player, server));

        // Four hours bring one further race, and with it one open result and a badge count of 1.
        server.Wait(TimeSpan.FromHours(4));
        Assert.Single((await player.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed")).raceUnconfirmedList);
        Assert.Equal(1, await Unseen(player, server));
        List<SeasonRaceSchedule> races = (await player.DoAsync<ApiTavrinResponseSeasonRaceList>("season/raceList"))
            .raceList[0]
            .raceScheduleList;
        Assert.Equal([5, 4, 4, 2], races.TakeLast(4).Select(race => race.status));
    }

    /// <summary>The number on the season cup's button, now or so much later without another question.</summary>
    private static async Task<long?> Unseen(TestClient player, TestServer server, int minutes = 0)
    {
        // Only the moment of comparison moves, not the server's clock. A badge that opens after it
        // counts as absent, and the answer is then null, not 0.
        long at = server.GetUtcNow().AddMinutes(minutes).ToUnixTimeSeconds();
        return (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList"))
            .badgeList.Find(badge => badge.ruleId == Tavrin.Protocol.Definitions.Badge.RULE_NATIONAL_CAP_RESULT && badge.openedTime <= at)
            ?.option[0];
    }

    [Fact]
    public async Task A_machine_keeps_the_skills_that_a_season_silences()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await server.Server.WithStoreAsync(store =>
        {
            // The machine holds only the id of the part in each position, and the skill belongs to
            // the part. So the part is looked up by that id, and it alone is saved.
            long motor = store.All<MachineDocument>(player.UserId).First().Positions[Tavrin.Protocol.Definitions.PositionId.MOTOR];
            PartDocument part = store.Find<PartDocument>(player.UserId, motor)!;
            part.Awakening = [new AwakeningSkillSlot { skillId = 101, skillLevel = 1 }];
            store.Save(part);
            return 0;
        });
        // Goes on week by week until a season with regulations is running, with a login after each
        // step. The entry must follow the loop, or its race would fall into a season without them.
        while ((await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).regulationCategoryList.Count == 0)
        {
            server.Wait(TimeSpan.FromDays(7));
            await player.LoginAsync();
        }
        await Enter(player);
        server.Wait(TimeSpan.FromMinutes(3));
        RaceEntry entry = Assert.Single((await player.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed")).raceUnconfirmedList);
        ApiTavrinResponseRacePreResult film = await player.DoAsync<ApiTavrinResponseRacePreResult>(
            "race/preResult",
            new ApiTavrinRequestRacePreResult { raceEntryId = entry.raceEntryId, raceCategory = 1 }
        );
        // No machine in the race may show a skill, while the entered machine still has the one
        // written above. The season silences skills in the race and leaves the part itself alone.
        Assert.Equal(0, film.raceResultData!.machineList.Sum(Skills));
        Assert.Equal(
            1,
            Skills(
                (await player.DoAsync<ApiTavrinResponseRaceOfficialAutoEntryMachineInfo>("race/official/autoEntry/machineInfo")).machine!
            )
        );

        static int Skills(Machine machine) =>
            machine.machinePartsSettingList.Sum(static setting => setting.parts!.awakeningSkillList.Count);
    }

    [Fact]
    public async Task A_finished_season_is_paid_once_and_moves_the_class()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await Enter(player);
        server.Wait(TimeSpan.FromDays(7));
        // The season is settled before the player logs in again, so the prizes he finds were given
        // while he was away.
        await server.Server.SeasonRuns.CatchUpAsync();
        await player.LoginAsync();

        // The season was counted without him: neither a look at the marks nor one at the cup brings anything more.
        List<int> prizes = await PrizesAsync();
        Assert.NotEmpty(prizes);
        // A repeated item would mean that the same prize was given twice.
        Assert.Distinct(prizes);
        Assert.Equal(1, await Unseen(player, server));
        ApiTavrinResponseSeasonInfo info = await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        int season = Assert.Single(info.requiredConfirmSeasonIdList);
        Assert.Equal(prizes, await PrizesAsync());
        var request = new ApiTavrinRequestSeasonResult { seasonId = season };
        ApiTavrinResponseSeasonResult result = await player.DoAsync<ApiTavrinResponseSeasonResult>("season/result", request);
        Assert.True(result.numberOfJoinedRace > 20);
        // The class in which the old season ended must be the one in which the new season is
        // played.
        Assert.Equal(info.classLevel!.image, result.endClassLevel!.image);
        // Whoever closes the game before the end of it is told again, and paid no second time.
        long paid = await PaidAsync();
        // A new login stands for a restarted game. The season must still be on the list, though
        // its result has been asked for once.
        server.Wait(TimeSpan.FromSeconds(1));
        await player.LoginAsync();
        Assert.Equal([season], (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).requiredConfirmSeasonIdList);
        result = await player.DoAsync<ApiTavrinResponseSeasonResult>("season/result", request);
        Assert.Equal((1, paid), (result.isReceiving, await PaidAsync()));
        // This time no login comes between, so asking for the season after its result takes it off
        // the list, and a third request has nothing left to receive.
        Assert.Empty((await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).requiredConfirmSeasonIdList);
        Assert.Equal(0, (await player.DoAsync<ApiTavrinResponseSeasonResult>("season/result", request)).isReceiving);
        // The races of the last season are paid now, but they count for its own missions.
        List<MissionList> missions = (
            await player.DoAsync<ApiTavrinResponseMissionMissionList>(
                "mission/missionList",
                new ApiTavrinRequestMissionMissionList { campaignId = info.missionCampaignId }
            )
        ).missionList;
        Assert.DoesNotContain(missions, mission => mission.status == Tavrin.Protocol.Definitions.Mission.MISSION_STATUS_ACHIEVEMENT);
        // Whoever was entered stays entered.
        Assert.True((await player.DoAsync<ApiTavrinResponseRaceOfficialRaceList>("race/official/raceList")).issetAutoEntry);

        // The season that is still running has no result to give, so the request must end in an
        // error code.
        await player.CallAsync<ApiTavrinResponseSeasonResult>(
            "season/result",
            new ApiTavrinRequestSeasonResult { seasonId = info.seasonId }
        );
        Assert.Equal(12001, player.Code);

        // Adds up what the player holds of the rewarded items. It reads the captured result and so
        // follows the answer assigned last. An empty list is refused, because two sums of 0 would
        // be equal and prove nothing.
        async Task<long> PaidAsync()
        {
            Assert.NotEmpty(result.receivingRacerRewardItemList);
            return await server.Server.WithStoreAsync(store =>
                result.receivingRacerRewardItemList.Sum(item => new Request(server.Server, store, player.UserId).Ledger.Held(item.itemId))
            );
        }
        // Season prizes arrive as presents and are told apart by their title; other presents would
        // upset the comparisons.
        async Task<List<int>> PrizesAsync() =>
            [
                .. (await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList"))
                    .presentList.Where(static present => present.titleTextId == "TEXT_ID_PRESENT_RACE")
                    .Select(static present => present.itemId),
            ];
    }

    [Fact]
    public async Task The_trophy_for_a_seasons_time_is_won_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await Enter(player);
        // Each call goes a week further, so the two look at different seasons: the first must
        // bring one trophy, the second mustn't bring the same one again.
        int trophy = Assert.Single(await TrophiesAsync());
        Assert.DoesNotContain(trophy, await TrophiesAsync());

        // Of the next season that ends. Who closes the game before he has seen all of it hears the same again.
        async Task<List<int>> TrophiesAsync()
        {
            server.Wait(TimeSpan.FromDays(7));
            await server.Server.SeasonRuns.CatchUpAsync();
            List<int> told = await ToldAsync();
            // The result is told three times, with a minute and a login between. Paying a trophy
            // mustn't make it vanish from the next telling of the same season.
            server.Wait(TimeSpan.FromMinutes(1));
            Assert.Equal(told, await ToldAsync());
            server.Wait(TimeSpan.FromMinutes(1));
            Assert.Equal(told, await ToldAsync());
            return told;
        }

        async Task<List<int>> ToldAsync()
        {
            await player.LoginAsync();
            // Takes the last of the waiting seasons. With an empty list the index would throw, so
            // at least one must be waiting.
            return await TrophiesOfAsync(player, (await ToTellAsync(player))[^1]);
        }
    }

    [Fact]
    public async Task Results_that_wait_together_bring_a_trophy_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await Enter(player);
        // Comes back each week but never asks for a result, so three seasons pile up. Their
        // rewards must then be settled against each other, not only against results already seen.
        for (int week = 0; week < 3; week++)
        {
            server.Wait(TimeSpan.FromDays(7));
            await player.LoginAsync();
            await player.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed"); // as each start of the game does
        }
        List<int> seasons = await ToTellAsync(player),
            trophies = [];
        foreach (int season in seasons)
            trophies.AddRange(await TrophiesOfAsync(player, season));
        // All three seasons are told, yet their rewards together hold a single trophy.
        Assert.Equal(3, seasons.Count);
        Assert.Single(trophies);
    }

    private static async Task<List<int>> ToTellAsync(TestClient player) =>
        (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).requiredConfirmSeasonIdList;

    private static async Task<List<int>> TrophiesOfAsync(TestClient player, int season) =>
        [
            .. (
                await player.DoAsync<ApiTavrinResponseSeasonResult>("season/result", new ApiTavrinRequestSeasonResult { seasonId = season })
            )
                .receivingRacerRewardItemList.Select(static prize => prize.itemId)
                .Where(static item => ItemID.GetSubCategory(item) == Tavrin.Protocol.Definitions.Item.SUB_CATEGORY_KEY_ITEM_TROPHY),
        ];

    [Fact]
    public async Task Who_is_away_misses_no_season_and_no_place()
    {
        await using TestServer server = await TestServer.StartAsync();
        // The weeks add up along the loop: the first player comes after one week, the next four at
        // the same time and the last after three. All six entered in the same season, which is
        // over when the first one looks.
        int[] away = [1, 0, 0, 0, 0, 2];
        List<TestClient> players = []; // of equals the first is ahead
        while (players.Count < away.Length)
        {
            players.Add(await RaceFlowTests.Racer(server));
            await Enter(players[^1]);
        }
        int season = (await players[0].DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).seasonId;
        List<(int, int)> places = [];
        foreach ((TestClient? player, int weeks) in players.Zip(away))
        {
            server.Wait(TimeSpan.FromDays(7 * weeks));
            await server.Server.SeasonRuns.CatchUpAsync();
            await player.LoginAsync();
            Assert.Equal(
                [season], // those that went by without him are paid as gifts
                (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).requiredConfirmSeasonIdList
            );
            ApiTavrinResponseSeasonResult result = await player.DoAsync<ApiTavrinResponseSeasonResult>(
                "season/result",
                new ApiTavrinRequestSeasonResult { seasonId = season }
            );
            // Points and place are noted when each player looks. The last pair is read two weeks
            // after the others and must still fit in with them.
            places.Add((result.racerPoint, result.racerPointRank));
        }
        // Whoever comes first to see it: more points, a better place, and no place twice.
        Assert.Equal(
            places.OrderByDescending(place => place.Item1).Select(place => place.Item2),
            places.Select(place => place.Item2).Order()
        );
        // Fewer distinct places than players would mean that two of them share one.
        Assert.Equal(players.Count, places.DistinctBy(place => place.Item2).Count());
        // The second season went by without a login of the last player, yet its result counts 42
        // races for him: an entered machine goes on racing while nobody looks.
        Assert.Equal(
            42,
            (
                await players[^1]
                    .DoAsync<ApiTavrinResponseSeasonResult>("season/result", new ApiTavrinRequestSeasonResult { seasonId = season + 1 })
            ).numberOfJoinedRace
        );
        // A missed season's races aren't kept; the timetable doesn't call them "not entered".
        Assert.DoesNotContain((await players[^1].DoAsync<ApiTavrinResponseSeasonRaceList>("season/raceList")).raceList, one =>
            one.raceScheduleList.Exists(race => race.status == Tavrin.Protocol.Definitions.Season.RACE_SCHEDULE_NOT_PARTICIPATED)
        );
        // Two seasons back everybody's place is settled, and the rankings are gone.
        await server.Server.Upkeep.TidyAsync();
        // The season's id follows the first colon of a board's name. Three weeks on, the running
        // season is season + 3, so only its board and that of the season before may be left.
        Assert.All(await server.Server.WithStoreAsync(store => store.Scores.Boards("season:")), board =>
            Assert.InRange(int.Parse(board.Split(':')[1]), season + 2, season + 3)
        );
        // The clients outlive the loop that made them, so no using closes them.
        foreach (TestClient player in players)
            player.Dispose();
    }

    [Fact]
    public async Task A_machine_left_alone_stays_in_a_class_that_it_can_hold()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        await Enter(player);
        // Five weeks are five seasons without a login. The test asks for a span of classes, not
        // for a certain one, since the races decide where the machine settles.
        server.Wait(TimeSpan.FromDays(35));
        await player.LoginAsync();
        ClassLevel level = (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).classLevel!;
        Assert.InRange(level.classId, 10, 20);
    }

    /// <summary>Neither a card that can't be read nor one whose race fails each time: all others go on to the next season.</summary>
    [Fact]
    public async Task Nobody_waits_for_a_player_whose_season_is_broken()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient unreadable = await RaceFlowTests.Racer(server);
        using TestClient classless = await RaceFlowTests.Racer(server);
        using TestClient other = await RaceFlowTests.Racer(server);
        foreach (TestClient player in new[] { unreadable, classless, other })
            await Enter(player);
        int season = (await other.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).seasonId;
        await server.Server.WithStoreAsync(store =>
        {
            // Puts a card with a text for its class in the place of the real one, so that the
            // server can't read it.
            store.Save(new Broken.SeasonCardDocument { Owner = unreadable.UserId, Id = season });
            SeasonCardDocument card = store.Find<SeasonCardDocument>(classless.UserId, season)!;
            // This card can be read, but 1000 lies far beyond the steps used in these tests, 0 to
            // 18, so its races fail.
            card.Class = 1000;
            store.Save(card);
            return true;
        });
        server.Wait(TimeSpan.FromDays(14));
        await server.Server.SeasonRuns.CatchUpAsync();
        await other.LoginAsync();
        ApiTavrinResponseSeasonInfo info = await other.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        // Two seasons have ended with both broken cards in the way. The third player must have
        // reached the one after them and find his first result waiting.
        Assert.Equal(season + 2, info.seasonId);
        Assert.Equal([season], info.requiredConfirmSeasonIdList);
        // The player with the unreadable card must still get his garage, open races, achievements
        // and badges. Only the question for the season itself ends in the error code.
        await unreadable.LoginAsync();
        await unreadable.MachineAsync(); // his garage tells of his class
        await unreadable.DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed"); // which each start asks
        await unreadable.DoAsync<ApiTavrinResponseUserAchievement>("user/achievement");
        await unreadable.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList");
        Assert.Equal(
            Protocol.Definitions.ErrorCode.GAME_SEASON_FAILED_CREATE_USER_SEASON_RESULT,
            (await unreadable.CallAsync<ApiTavrinResponseSeasonInfo>("season/info")).responseHeader.errorCode
        );
    }

    /// <summary>
    /// The nesting lets the document bear the same name as the server's own without a clash. Class
    /// is a string here and a number there, which is what breaks the reading.
    /// </summary>
    private static class Broken
    {
        /// <summary>Stands where the server's own one does.</summary>
        internal sealed class SeasonCardDocument : Document
        {
            public string Class { get; set; } = "none";
        }
    }

    /// <summary>There are more classes than the window shows.</summary>
    [Theory]
    [InlineData(0, "F1", 15, 0)]
    [InlineData(9, "C1", 15, 43)]
    [InlineData(18, "S", 0, 43)]
    public async Task Usual_times_and_ways_up_and_down_are_those_of_the_own_class(int step, string name, int promoted, int demoted)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        string race = (await player.DoAsync<ApiTavrinResponseRaceOfficialRaceList>("race/official/raceList")).raceList[0].raceUniqueId;
        await server.Server.WithStoreAsync(store =>
        {
            // The class is written into the player's last card, and the answers below must follow
            // it without a new login.
            SeasonCardDocument card = store.All<SeasonCardDocument>(player.UserId)[^1];
            card.Class = step;
            store.Save(card);
            return true;
        });
        ApiTavrinResponseRaceDetailInfo detail = await player.DoAsync<ApiTavrinResponseRaceDetailInfo>(
            "race/detailInfo",
            new ApiTavrinRequestRaceDetailInfo { raceUniqueId = race }
        );
        // Six classes are shown, and the own one must be among them whether it stands at step 0, 9
        // or 18.
        Assert.Equal(6, detail.averageCourseRecordList.Count);
        Assert.Contains(detail.averageCourseRecordList, row => row.recordName == name);
        Assert.NotEmpty(detail.playerCourseRecordList[1].playerClass);
        SeasonClassRankingTop standing = (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).classRanking[0];
        // A line of 0 means that there is no way in that direction: nobody goes down from step 0
        // or up from step 18.
        Assert.Equal((promoted, demoted), (standing.rankingPromotedLine, standing.rankingDemotedLine));
    }

    [Fact]
    public async Task Nobody_leads_before_the_first_race()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        server.Wait(new TimeSpan(days: 4, hours: 16, minutes: 30, seconds: 0)); // a new season is half an hour old
        // Place 0 stands for no place yet. Four hours later there are results, and as this player
        // never entered, others are ahead of him and his place must be above 1.
        Assert.Equal(0, await Place());
        ApiTavrinResponseSeasonClassRankingList ranking = await player.DoAsync<ApiTavrinResponseSeasonClassRankingList>(
            "season/classRankingList",
            new ApiTavrinRequestSeasonClassRankingList { searchList = [new RankingSearch { type = 1 }] }
        );
        // The ranking may list players before the first race, but it mustn't give any of them a
        // place.
        Assert.All(ranking.topRankingList, static line => Assert.Equal(0, line.rank));
        server.Wait(TimeSpan.FromHours(4));
        Assert.True(await Place() > 1);

        async Task<int> Place() => (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).classRanking[0].rank;
    }

    /// <summary>
    /// Saves the player's machine for automatic entry. That holds beyond the end of a season, so
    /// the tests call it once, however many weeks they let pass.
    /// </summary>
    private static async Task Enter(TestClient player)
    {
        Machine machine = await player.MachineAsync();
        await player.DoAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
            "race/official/autoEntry/save",
            new ApiTavrinRequestRaceOfficialAutoEntrySave { machineId = machine.machineId }
        );
    }

    /// <summary>
    /// Confirms one open race, which pays its points. The same entry may be sent again, as the
    /// first test does, and then brings nothing more.
    /// </summary>
    private static Task<ApiTavrinResponseRaceConfirmed> Confirm(TestClient player, RaceEntry entry) =>
        player.DoAsync<ApiTavrinResponseRaceConfirmed>(
            "race/confirmed",
            new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
        );
}
