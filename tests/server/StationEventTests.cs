/*
 * Plays the events of stations through the same commands a client sends, on a server whose clock
 * the tests move. Where playing up to a state would take long, they write stations, travellers or
 * stamps directly into the store and then go on with commands. DoAsync is used where an answer is
 * needed, CallAsync where a refusal may come, whose reason is then read from the client's Code.
 * Local functions at the end of a test hold the steps it repeats.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Server;

/// <summary>What happens at stations for some days: tournaments, the stamp rally, keepers' events.</summary>
public class StationEventTests
{
    private const int Coins = 60200100,
        Stamina = 60300600;

    [Fact]
    public async Task At_weekends_the_own_region_holds_a_tournament()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        Assert.Empty((await player.DoAsync<ApiTavrinResponseUgcTournamentInfo>("ugc/tournament/info")).tournament); // Wednesday
        // From Wednesday to Saturday, when the tournament is on.
        server.Wait(TimeSpan.FromDays(3));
        await player.LoginAsync();
        // Area 0 means that he hasn't chosen yet; after the entry below it is 2.
        Assert.Equal(
            0,
            Assert.Single((await player.DoAsync<ApiTavrinResponseUgcTournamentInfo>("ugc/tournament/info")).tournament).ugcAreaId
        );
        ApiTavrinRequestUgcTournamentEntry entry = new() { ugcAreaId = 2 };
        Assert.NotEmpty((await player.DoAsync<ApiTavrinResponseUgcTournamentEntry>("ugc/tournament/entry", entry)).addItemList);
        // A second entry for another area must be refused, and the next lines check that area 2 is
        // kept.
        await player.CallAsync<ApiTavrinResponseUgcTournamentEntry>(
            "ugc/tournament/entry",
            new ApiTavrinRequestUgcTournamentEntry { ugcAreaId = 9 }
        );
        Assert.Equal(ErrorCode.GAME_UGC_TOURNAMENT_ENTERED, player.Code); // the choice stays
        Assert.Equal(2, (await player.DoAsync<ApiTavrinResponseUgcTournamentInfo>("ugc/tournament/info")).tournament[0].ugcAreaId);

        // Looks up the hosts on the server itself: stations whose first race has an event at this
        // moment that belongs to some area and counts for this player. They are sorted by
        // prefecture to be compared below.
        List<StationDocument> hosts = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            WorldStations world = server.Server.Stations;
            return world
                .All.Where(station =>
                    world.EventOf(station, station.Races[0], request.Now) is { } timed
                    && world.AreasOf(timed) != 0
                    && TournamentCommands.Counts(request, station, timed)
                )
                .OrderBy(station => server.Server.Masters.Find<UgcSymbolMaster>(station.SymbolId)!.prefectureCode)
                .ToList();
        });
        // Equal lists also mean exactly one host in each prefecture; a second one anywhere would
        // make the list longer.
        Assert.Equal(
            [1, 2, 3, 4], // where the second prefecture lies
            hosts.Select(station => server.Server.Masters.Find<UgcSymbolMaster>(station.SymbolId)!.prefectureCode)
        );

        // It names its own price, and takes no more.
        UgcRaceInfo race = (
            await player.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                "ugc/raceSlotList",
                new ApiTavrinRequestUgcRaceSlotList { stationId = hosts[0].Id }
            )
        )
            .raceSlotList[0]
            .raceInfo[0];
        // The price must be the only one.
        SimpleItem price = Assert.Single(race.timeAttack[0].costItem);
        // The first 5 is the price the race names, the second is what the player really loses on
        // entering. Both are needed, as the display and the payment could differ.
        Assert.Equal((Stamina, 5, 5), (price.itemId, price.quantity, await PayAsync(player)));

        // Who stands in its ranking starts for one of these prefectures, and his card says so.
        List<TimeAttackRank> rivals = (
            await player.DoAsync<ApiTavrinResponseUgcTimeAttackRankingOverallRank>(
                "ugc/timeAttackRanking/overallRank",
                new ApiTavrinRequestUgcTimeAttackRankingOverallRank { ugcId = race.ugcId }
            )
        ).timeAttackRankList;
        Assert.NotEmpty(rivals);
        // The range is that of the four prefectures found above.
        foreach (TimeAttackRank rival in rivals)
            Assert.InRange(
                (
                    await player.DoAsync<ApiTavrinResponseUserProfileInfo>(
                        "user/profile/info",
                        new ApiTavrinRequestUserProfileInfo { targetProfileId = rival.profileId }
                    )
                ).lastUgcAreaId,
                1,
                4
            );
        using TestClient stranger = await server.RacerAsync();
        // The same race costs him 8 and not 5, because he has not entered the tournament.
        Assert.Equal(8, await PayAsync(stranger)); // sees no tournament there

        // Measures the price as the difference in stamina around a real entry. It reads race from
        // the test around it, so it can be called only after that is set.
        async Task<int> PayAsync(TestClient racer)
        {
            int before = await racer.StaminaAsync();
            await racer.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                "race/ugcBattle/entryRace",
                new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = (await racer.MachineAsync()).machineId, ugcId = race.ugcId }
            );
            return before - await racer.StaminaAsync();
        }
    }

    [Fact]
    public async Task Races_in_a_region_fill_its_stamp_card()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // Enough for the many entries below, so that the loop doesn't stop for lack of stamina.
        await server.GiveAsync(player, Stamina, 300);
        long machine = (await player.MachineAsync()).machineId;
        SimpleStampRallyEvent rally = (
            await player.DoAsync<ApiTavrinResponseUgcStampRallyGetStampRallyEvent>("ugc/stampRally/getStampRallyEvent")
        ).stampRally!;
        // The rally has a single condition, whose values are prefecture codes in one string,
        // parted by commas.
        string[] prefectures = rally.currentWhere.Single().values.Split(',');
        List<SimpleItem> earned = [];
        // The prefecture is the two digits above the millions: 13000123 / 1000000 % 100 = 13. It
        // is compared without a leading zero, so 2 and not 02.
        foreach (
            Tavrin.Server.Stations.StationDocument station in server.Server.Stations.All.Where(station =>
                prefectures.Contains((station.SymbolId / 1_000_000 % 100).ToString())
            )
        )
        {
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                    "race/ugcBattle/entryRace",
                    new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = machine, ugcId = station.Races[0].Id }
                )
            ).raceEntry!;
            // Confirmed before the card is looked at, as a client would do after a race.
            await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
            );
            ApiTavrinResponseUgcStampRallyHome home = await player.DoAsync<ApiTavrinResponseUgcStampRallyHome>(
                "ugc/stampRally/home",
                new ApiTavrinRequestUgcStampRallyHome { isEffectPlay = 1 }
            );
            // Gathered on every look, also while the card isn't full, so the check after the loop
            // shows that those looks paid nothing.
            earned.AddRange(home.addItemList);
            if (home.stampRally!.achievedStampCardCount > 0)
            {
                // The full card is shown once more, with its reward.
                Assert.Equal((1, 3), (home.stampRally.currentStampCardId, home.stampRally.achievedStampCount));
                // The next look must already show the second card. What it brings is not added to
                // earned.
                home = await player.DoAsync<ApiTavrinResponseUgcStampRallyHome>(
                    "ugc/stampRally/home",
                    new ApiTavrinRequestUgcStampRallyHome { isEffectPlay = 1 }
                );
                Assert.Equal(2, home.stampRally!.currentStampCardId);
                break;
            }
        }
        // This also fails if no card was ever filled, as earned is then empty.
        Assert.Equal(1000, Assert.Single(earned).quantity);
        // By now the rally is over, and the answer holds none.
        server.Wait(TimeSpan.FromDays(9));
        await player.LoginAsync();
        Assert.Null(
            (await player.DoAsync<ApiTavrinResponseUgcStampRallyGetStampRallyEvent>("ugc/stampRally/getStampRallyEvent")).stampRally
        );
    }

    [Fact]
    public async Task A_card_that_nobody_looked_at_before_the_rallys_end_is_paid_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // Stamps are put straight onto the card without a look at ugc/stampRally/home, since that
        // look would pay the reward itself.
        await server.Server.WithStoreAsync(store =>
        {
            RallyDocument rally = new Request(server.Server, store, player.UserId).Service<Tavrin.Server.Stations.StampRally>().Own;
            // Four different stations; in the test above, a card was full with three stamps.
            rally.Stamps = [.. Enumerable.Range(1, 4).Select(static station => new Stamp { StationId = station })];
            store.Save(rally);
            return true;
        });
        // The waits add up to looks after 11 and after 32 days. The first must find the present,
        // and the second must find no other beside it. The present is never taken, so it is still
        // listed then.
        foreach (int days in (int[])[11, 21])
        {
            server.Wait(TimeSpan.FromDays(days));
            await player.LoginAsync();
            Present gift = Assert.Single(
                (await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList,
                static gift => gift.titleTextId == "TEXT_ID_PRESENT_STAMP_RALLY"
            );
            Assert.Equal(1000, gift.quantity);
        }
    }

    [Fact]
    public async Task The_days_first_races_at_new_stations_bring_more()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        long machine = (await player.MachineAsync()).machineId;
        // Visits stations 4, 3, 2 and 1, a new one each time, while the bonuses left go from 3 to
        // 0. So the last race shows the pay without a bonus.
        for (int left = 3; left >= 0; left--)
        {
            long station = left + 1;
            // Asked before the race, so it tells how many are left for this one.
            Assert.Equal(
                left,
                (
                    await player.DoAsync<ApiTavrinResponseUgcStationHome>(
                        "ugc/station/home",
                        new ApiTavrinRequestUgcStationHome { stationId = station }
                    )
                ).bonusCount
            );
            // A station's first race has the station's number times 1000 plus 1: 4001 for station
            // 4.
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                    "race/ugcBattle/entryRace",
                    new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = machine, ugcId = station * 1000 + 1 }
                )
            ).raceEntry!;
            ApiTavrinResponseRaceUgcBattleResultInfo result = await player.DoAsync<ApiTavrinResponseRaceUgcBattleResultInfo>(
                "race/ugcBattle/resultInfo",
                new ApiTavrinRequestRaceUgcBattleResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 11 }
            );
            // Positions count from 1. A time of 0 means that he left the track.
            bool hasFinished = result.raceResultInfoList[result.myPosition - 1].time > 0;
            // The outcome of the race isn't fixed, so the sum is worked out from the result. With
            // a bonus, a win brings 300 × 2 + 250 = 850 and leaving the track 100 × 2 = 200;
            // without one, a win brings 550. The 250 for winning are not doubled.
            Assert.Equal(
                (hasFinished ? 300 : 100) * (left > 0 ? 2 : 1) + (hasFinished && result.myPosition == 1 ? 250 : 0),
                result.addItemList.Where(static item => item.itemId == Coins).Sum(static item => item.quantity)
            );
            await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
            );
        }
    }

    /// <summary>Some kinds can be had once a day, tournaments at the weekend; a keeper's own times don't count in his tournament.</summary>
    [Fact]
    public async Task Keepers_hold_events_of_several_kinds()
    {
        // The first two are numbers of plans. EVENTS is a kind of station list and goes into
        // another request, although it is 5 as well.
        const int ONCE_A_DAY = 5,
            TOURNAMENT = 3,
            EVENTS = 5;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync();
        // The id follows the station's number, 5000 × 1000 + 1. HoldAsync uses it to name the race
        // that gets the event.
        StationRace race = new()
        {
            Id = 5_000_001,
            Slot = 1,
            Course = Tavrin.Racing.RaceCatalogue.Default.Courses[1002].Record(),
            Laps = 3,
        };
        // Two documents make him a keeper: the station names him as its host, and his traveller
        // document names the station. The symbol is taken from a station that exists, so that
        // IsListedAsync can look for it in the list.
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new StationDocument
                {
                    Id = 5000,
                    Host = keeper.UserId,
                    SymbolId = server.Server.Stations.All[0].SymbolId,
                    Races = [race],
                }
            );
            store.Save(new TravellerDocument { Owner = keeper.UserId, StationId = 5000 });
            return 0;
        });
        await server.GiveAsync(keeper, Coins, 20_000);
        // Plan 3, the tournament, is missing, as it is still Wednesday.
        Assert.Equal("1 2 5", await OfferedAsync());
        await HoldAsync(TOURNAMENT);
        // The refused attempt must not use anything up: the next one, with another plan, succeeds.
        Assert.Equal(ErrorCode.GAME_UGC_TIME_ATTACK_EXCEEDING_START_AT, keeper.Code);
        await HoldAsync(ONCE_A_DAY);
        // The code is read before OfferedAsync makes a call of its own. Plan 5 is gone for today
        // because it has just been held.
        Assert.Equal((0, "1 2"), (keeper.Code, await OfferedAsync()));

        // The station is visited after the wait and before the presents are listed; the host's
        // present is expected in this order.
        server.Wait(TimeSpan.FromHours(7));
        await keeper.DoAsync<ApiTavrinResponseUgcStationHome>("ugc/station/home", new ApiTavrinRequestUgcStationHome { stationId = 5000 });
        Assert.Contains(
            (
                await keeper.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList", new ApiTavrinRequestPresentPresentList())
            ).presentList,
            static present => present.titleTextId == "TEXT_ID_PRESENT_STATION_HOST"
        );

        long now = server.GetUtcNow().ToUnixTimeSeconds();
        // Wait takes a span, so the present time is subtracted: with a start 1000 seconds ahead it
        // waits 4600, which leads one hour into the tournament.
        server.Wait(TimeSpan.FromSeconds(server.Server.Stations.Tournament(now).Start + 3600 - now));
        await keeper.LoginAsync();
        // Plan 5 is back on the new day, and plan 3 has joined it.
        Assert.Equal("1 2 3 5", await OfferedAsync());
        await HoldAsync(TOURNAMENT);
        Assert.Equal(0, keeper.Code);
        await server.Server.WithStoreAsync(store =>
        {
            // The station is read again from the store, since the event was added there and not to
            // the race object above.
            Request request = new(server.Server, store, keeper.UserId);
            StationDocument station = request.Service<Stations>().Get(5000);
            Assert.False(TournamentCommands.Counts(request, station, station.Races[0].Event!));
            return 0;
        });
        // Who hasn't entered finds no tournament there, so it isn't listed.
        using TestClient guest = await server.RacerAsync();
        // Both ask for the same list; only the keeper may find the symbol in it.
        Assert.Equal((true, false), (await IsListedAsync(keeper), await IsListedAsync(guest)));

        async Task<bool> IsListedAsync(TestClient racer) =>
            (
                await racer.DoAsync<ApiTavrinResponseUgcStationListByKind>(
                    "ugc/station/list/kind",
                    new ApiTavrinRequestUgcStationListByKind { kind = EVENTS, limit = 100 }
                )
            ).symbolIdList.Contains(server.Server.Stations.All[0].SymbolId);

        // Plans that are open right now, both ends included. They are joined in the order the
        // server sends them, so the expected texts fix that order too.
        async Task<string> OfferedAsync()
        {
            long at = server.GetUtcNow().ToUnixTimeSeconds();
            ApiTavrinResponseUgcTimeAttackPlanList plans = await keeper.DoAsync<ApiTavrinResponseUgcTimeAttackPlanList>(
                "ugc/timeAttackPlanList",
                new ApiTavrinRequestUgcTimeAttackPlanList { stationId = 5000 }
            );
            return string.Join(
                ' ',
                plans
                    .timeAttackPlanList.Where(plan => plan.openedAt <= at && at <= plan.closedAt)
                    .Select(static plan => plan.timeAttackPlanId)
            );
        }

        // Starts the event at once. It goes through CallAsync, because the test also tries a plan
        // that is refused.
        Task HoldAsync(int plan) =>
            keeper.CallAsync<ApiTavrinResponseUgcSetTimeAttack>(
                "ugc/setTimeAttack",
                new ApiTavrinRequestUgcSetTimeAttack
                {
                    ugcId = race.Id,
                    timeAttackPlanId = plan,
                    timeAttackPlanFeeId = 1,
                    timeAttackStartAt = server.GetUtcNow().ToUnixTimeSeconds(),
                    name = "Event",
                }
            );
    }

    /// <summary>The flag for the rally needs a course with certain sections, and comes down with its race and its place.</summary>
    [Fact]
    public async Task A_station_calls_for_the_rally_with_a_fitting_race()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync();
        // Two races that differ in their course: 1010 doesn't suit the rally, 1002 does. The first
        // is the one shown at the start.
        StationRace[] races =
        [
            .. new[] { 1010, 1002 }.Select(
                (course, i) =>
                    new StationRace
                    {
                        Id = 5_000_001 + i,
                        Slot = i + 1,
                        Course = Tavrin.Racing.RaceCatalogue.Default.Courses[course].Record(),
                        Laps = 3,
                    }
            ),
        ];
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new StationDocument
                {
                    Id = 5000,
                    Host = keeper.UserId,
                    Races = [.. races],
                    Shown = races[0].Id,
                }
            );
            store.Save(new TravellerDocument { Owner = keeper.UserId, StationId = 5000 });
            return 0;
        });
        // Refused, because the race shown is the one on course 1010.
        await keeper.CallAsync<ApiTavrinResponseUgcStampRallySetUpAdFlag>("ugc/stampRally/setUpAdFlag");
        Assert.Equal(ErrorCode.GAME_UGC_STAMP_RALLY_UN_MATCH_STAMP_RALLY_REGULATION, keeper.Code);
        await ShowAsync(races[1]);
        // The flag is raised anew before each of the three ways to lose it, so that each check for
        // its absence tests only the step right before it.
        await CallAsync();
        await ShowAsync(races[0]);
        Assert.False(await IsCallingAsync());
        // The fitting race has to be shown again first, or the next call would be refused as at
        // the start.
        await ShowAsync(races[1]);
        await CallAsync();
        // Moving to another place takes the flag down, though the race shown stays the same.
        await keeper.DoAsync<ApiTavrinResponseUgcStationTransfer>(
            "ugc/station/transfer",
            new ApiTavrinRequestUgcStationTransfer { symbolId = (await server.FreePlacesAsync())[0] }
        );
        Assert.False(await IsCallingAsync());
        await CallAsync();
        // Deletes the very race that the flag was raised for.
        await keeper.DoAsync<ApiTavrinResponseUgcDelete>("ugc/delete", new ApiTavrinRequestUgcDelete { ugcId = races[1].Id });
        Assert.False(await IsCallingAsync());

        // Makes the given race the one that the station shows, which decides whether the flag can
        // be raised.
        Task ShowAsync(StationRace race) =>
            keeper.DoAsync<ApiTavrinResponseUgcRecommendation>(
                "ugc/recommendation",
                new ApiTavrinRequestUgcRecommendation { ugcId = race.Id }
            );

        // Also checks that the flag is up; otherwise a later check that it is down would prove
        // nothing.
        async Task CallAsync()
        {
            await keeper.DoAsync<ApiTavrinResponseUgcStampRallySetUpAdFlag>("ugc/stampRally/setUpAdFlag");
            Assert.True(await IsCallingAsync());
        }

        // The flag counts as up while it has an end time above zero; that time isn't compared with
        // the clock.
        async Task<bool> IsCallingAsync() =>
            (await keeper.DoAsync<ApiTavrinResponseUgcStampRallyGetStampRallyEvent>("ugc/stampRally/getStampRallyEvent"))
                .stampRally!
                .adFlagFinishedTime > 0;
    }
}
