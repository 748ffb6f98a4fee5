/*
 * Checks the stations on the map end to end: how they are listed, raced at, founded, levelled,
 * left and closed. Each test starts its own TestServer and signs racers in, so tests share nothing
 * but the Coins constant. Clients act through named routes with typed requests; states that play
 * would reach too slowly are written straight into the store with WithStoreAsync. The clock is
 * moved with server.Wait, and a client that goes on after a wait of days logs in again before its
 * next call. The private helpers at the end read the map: ListAsync asks a route for symbol ids,
 * while SymbolAsync parses what TextAsync fetches over plain HTTP.
 */
using System.Net;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Server;

/// <summary>Stations on the map: those of the people and a player's own.</summary>
public class StationTests
{
    /// <summary>
    /// The item id of the coins, needed in two places: to fund the keeper before an event is set
    /// up, and to pick the coins out of a race's pay.
    /// </summary>
    private const int Coins = 60200100;

    [Fact]
    public async Task The_map_is_inhabited()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        for (int kind = 1; kind <= 5; kind++)
        {
            // The ids of the first page; ListAsync asks for at most 20, which is why 20 is the
            // upper bound below.
            List<int> symbols = await ListAsync(player, kind, 0);
            // Kind 4 may return 10 to 20 symbols and kind 5 may return 1 to 20. For the other
            // kinds both bounds are 20, so the page must be full.
            Assert.InRange(
                symbols.Count,
                kind == 4 ? 10
                    : kind == 5 ? 1
                    : 20,
                20
            );
            // A listed symbol must have a document on the map. If it had none, SymbolAsync would
            // give null and the next line would throw.
            UgcS3Symbol symbol = (await SymbolAsync(server, symbols[0]))!;
            Assert.Equal((symbols[0], true), (symbol.symbolId, symbol.stationId > 0 && symbol.userName != ""));
            // The same station is now opened by the id found in the map's document, so the list,
            // the map and the home screen are checked against one another.
            ApiTavrinResponseUgcStationHome home = await player.DoAsync<ApiTavrinResponseUgcStationHome>(
                "ugc/station/home",
                new ApiTavrinRequestUgcStationHome { stationId = symbol.stationId }
            );
            Assert.Equal((symbol.stationName, symbol.userName, symbol.playCount), (home.name, home.userName, home.totalPlayCount));
        }
        // The pages at offsets 0 and 20 must share no symbol, or a player scrolling through the
        // list would meet a station twice.
        Assert.Empty((await ListAsync(player, 1, 0)).Intersect(await ListAsync(player, 1, 20)));

        // Cuts off the first and last character, takes the entry before the first comma and reads
        // the number after its colon. From a text shaped like {a:12,b:34} this gives 12.
        string free = await TextAsync(server, "empty_symbol") ?? "";
        int first = int.Parse(free[1..^1].Split(',')[0].Split(':')[1]);
        // A place offered as free must have no symbol document; TextAsync turns the refusal to
        // deliver one into null.
        Assert.Null(await SymbolAsync(server, first));
        Assert.Equal(
            16,
            (await player.DoAsync<ApiTavrinResponseUgcPrefectureLevelInfo>("ugc/prefectureLevelInfo")).prefectureLevelList.Count
        );
    }

    [Fact]
    public async Task A_battle_pays_once_and_counts_for_the_challenge()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        long machine = (await player.MachineAsync()).machineId;
        // Fetched before the race, because the reward quantity in this answer is what the payment
        // is compared with later.
        ApiTavrinResponseUgcChallengeChallengeList challenge = await player.DoAsync<ApiTavrinResponseUgcChallengeChallengeList>(
            "ugc/challenge/list"
        );
        Assert.Equal((5, 3), (challenge.challengeSymbolList.Count, challenge.challenge!.maxCompleteRewardCount));
        // The way from the challenge to a race: its symbol leads to the map document, that to the
        // station id, and the station to its race slots.
        long station = (await SymbolAsync(server, challenge.challengeSymbolList[0].symbolId))!.stationId;
        List<UgcRaceSlot> slots = (
            await player.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                "ugc/raceSlotList",
                new ApiTavrinRequestUgcRaceSlotList { stationId = station }
            )
        ).raceSlotList;
        Assert.Equal(3, slots.Count);
        // The copy from before the battle. Its play and like counts are the baseline for the last
        // assertion.
        UgcRaceInfo race = slots[0].raceInfo[0];

        ApiTavrinRequestRaceUgcBattleEntryRace order = new() { machineId = machine, ugcId = race.ugcId };
        // The entry returned here ties the steps together: the result, the confirmation and the
        // like refer to it by id or carry it whole.
        RaceEntry entry = (await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>("race/ugcBattle/entryRace", order)).raceEntry!;
        // resultInfo announces the items and race/confirmed hands them over. They are separate
        // calls, so the two lists have to be compared.
        ApiTavrinResponseRaceUgcBattleResultInfo result = await player.DoAsync<ApiTavrinResponseRaceUgcBattleResultInfo>(
            "race/ugcBattle/resultInfo",
            new ApiTavrinRequestRaceUgcBattleResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 11 }
        );
        Assert.Equal(2, result.raceResultInfoList.Count);
        ApiTavrinRequestRaceConfirmed confirm = new() { raceUnconfirmedList = [entry] };
        ApiTavrinResponseRaceConfirmed paid = await player.DoAsync<ApiTavrinResponseRaceConfirmed>("race/confirmed", confirm);
        // Comparing the JSON texts compares the contents and order of the items, whatever equality
        // their class has.
        Assert.Equal(Json.Write(result.addItemList), Json.Write(paid.addItemList));
        Assert.Contains(paid.addItemList, item => item.itemId == 61200100);
        Assert.Contains(paid.addUgcChallengeItemList, item => item.quantity == challenge.challenge.rewardItemList[0].quantity);

        // The same like is sent twice for one entry. The count may rise by one all the same, so a
        // repeated request must not add a second like.
        ApiTavrinRequestRaceUgcBattleNice like = new() { raceEntryId = entry.raceEntryId, raceCategory = 11 };
        await player.DoAsync<ApiTavrinResponseRaceUgcBattleNice>("race/ugcBattle/nice", like);
        await player.DoAsync<ApiTavrinResponseRaceUgcBattleNice>("race/ugcBattle/nice", like);
        // The slots are fetched again because the earlier object still holds the old numbers. With
        // 7 plays and 3 likes before, 8 and 4 are expected now.
        UgcRaceInfo after = (
            await player.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                "ugc/raceSlotList",
                new ApiTavrinRequestUgcRaceSlotList { stationId = station }
            )
        )
            .raceSlotList[0]
            .raceInfo[0];
        Assert.Equal((race.playCount + 1, race.niceCount + 1), (after.playCount, after.niceCount));
    }

    /// <summary>Who goes to bed before the result finds it the next day.</summary>
    [Fact]
    public async Task A_battle_left_overnight_counts_for_the_challenge_of_its_own_day()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // Remembers the first symbol of today's challenge; the loop below looks for a later day on
        // which it comes up again.
        int symbol = (await ChallengeAsync()).challengeSymbolList[0].symbolId;
        long station = (await SymbolAsync(server, symbol))!.stationId;
        // Enters the race today but neither asks for the result nor confirms it, so the entry
        // stays open over the following days.
        RaceEntry entry = (
            await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                "race/ugcBattle/entryRace",
                new ApiTavrinRequestRaceUgcBattleEntryRace
                {
                    machineId = (await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList[0].machineId,
                    ugcId = (
                        await player.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                            "ugc/raceSlotList",
                            new ApiTavrinRequestUgcRaceSlotList { stationId = station }
                        )
                    )
                        .raceSlotList[0]
                        .raceInfo[0]
                        .ugcId,
                }
            )
        ).raceEntry!;
        // Until a day whose challenge leads to the same station.
        do
        {
            // The wait comes before the test of the condition, since today's challenge contains
            // the symbol already and the loop would otherwise end on the same day. Each round
            // moves one day on and logs in again.
            server.Wait(TimeSpan.FromDays(1));
            await player.LoginAsync();
        } while (!(await ChallengeAsync()).challengeSymbolList.Exists(other => other.symbolId == symbol));
        // The entry from the earlier day is confirmed while the current challenge names the same
        // symbol. This is the case in which the race could be counted for the wrong day.
        ApiTavrinResponseRaceConfirmed paid = await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
            "race/confirmed",
            new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
        );
        Assert.NotEmpty(paid.addUgcChallengeItemList);
        // The reward was paid just now, yet today's challenge still stands at 0. With a symbol
        // missing from today's challenge, this 0 would prove nothing.
        Assert.Equal(0, (await ChallengeAsync()).challenge!.completeRewardCount);

        Task<ApiTavrinResponseUgcChallengeChallengeList> ChallengeAsync() =>
            player.DoAsync<ApiTavrinResponseUgcChallengeChallengeList>("ugc/challenge/list");
    }

    [Fact]
    public async Task The_challenge_leads_to_keepers_of_the_racers_strength_who_stay_for_the_day()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // The grade has to be stored before the challenge is first asked for, since the keepers
        // are chosen by it and then stay for the day.
        await RaceUpToAsync(19);
        List<Person> first = await KeepersAsync();
        Assert.All(first, keeper => Assert.InRange(keeper.Share, 0.85, 1.25));

        // Lowers the grade within the same day. The next list must be the same people in the same
        // order, because Assert.Equal compares lists element by element.
        await RaceUpToAsync(1);
        Assert.Equal(first, await KeepersAsync());
        // Starts with the first keepers. HashSet.Add returns false for someone already in it, so
        // the assertion in the loop also fails if a reset brings back anyone met before.
        HashSet<Person> met = [.. first];
        for (int resets = 1; resets <= 3; resets++)
        {
            // A reset brings new keepers but not a new measure: their share must still be above
            // 0.8, though the stored grade has been 1 since before the first reset.
            await player.DoAsync<ApiTavrinResponseUgcChallengeReset>("ugc/challenge/reset");
            Assert.All(await KeepersAsync(), keeper => Assert.True(met.Add(keeper) && keeper.Share > 0.8));
        }

        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        // On the next day the low grade takes effect. The range of 0.3 to 0.7 doesn't touch the
        // 0.85 to 1.25 of the first day, so the two results can't be confused.
        Assert.All(await KeepersAsync(), keeper => Assert.InRange(keeper.Share, 0.3, 0.7));

        Task RaceUpToAsync(int grade) =>
            server.Server.WithStoreAsync(store =>
            {
                // The season is looked up by the server's clock, which the tests move, so the card
                // belongs to the season running at that moment.
                int season = server.Server.Pvp.At(server.GetUtcNow().ToUnixTimeSeconds()).Id;
                store.Save(
                    new PvpCardDocument
                    {
                        Owner = player.UserId,
                        Id = season,
                        Grade = grade,
                    }
                );
                // The value means nothing; the callback has to return something, and callers just
                // await the task.
                return true;
            });

        // Follows each symbol to the station standing on it. That station's Person is an index
        // into People.All, which gives the keeper and with him his Share.
        async Task<List<Person>> KeepersAsync() =>
            [
                .. (await player.DoAsync<ApiTavrinResponseUgcChallengeChallengeList>("ugc/challenge/list")).challengeSymbolList.Select(
                    symbol => server.Server.People.All[server.Server.Stations.On(symbol.symbolId)!.Person]
                ),
            ];
    }

    [Fact]
    public async Task An_own_station_gets_races_guests_and_levels()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        string free = (await TextAsync(server, "empty_symbol"))!;
        // Takes the eighth entry of the free places, cut out in the same way as the first one in
        // the map test.
        int symbol = int.Parse(free[1..^1].Split(',')[7].Split(':')[1]);
        ApiTavrinRequestUgcStationCreate plan = new()
        {
            symbolId = symbol,
            symbolIconId = 20000,
            name = "Test station",
            description = "Hello",
            tagIds = [1, 2],
            bgmId = server.Music,
        };
        // CallAsync is used where a refusal is expected, and the code is then read from
        // player.Code. This first attempt must fail with 29121; the same plan succeeds once
        // TeachAsync has run.
        await player.CallAsync<ApiTavrinResponseUgcStationCreate>("ugc/station/create", plan);
        Assert.Equal(29121, player.Code);
        await server.TeachAsync(player, 40_000);
        long station = (await player.DoAsync<ApiTavrinResponseUgcStationCreate>("ugc/station/create", plan)).stationId;
        UgcS3Symbol place = (await SymbolAsync(server, symbol))!;
        // A new station appears on the map at once, marked as having no race yet. The mark must go
        // when the first race opens below.
        Assert.Equal((station, true), (place.stationId, place.hasNoRace));

        long machine = (await player.MachineAsync()).machineId;
        // One request serves for the refused attempt and for the repeated ones, so whether it
        // passes depends on the test race and not on its contents.
        ApiTavrinRequestUgcCreate race = new()
        {
            stationId = station,
            slot = 1,
            raceCourseId = 1002,
            name = "First race",
            machineId = machine,
        };
        // Opening a race needs a test race first. Without one the answer is 29024, the same code
        // that a lost test gives.
        await player.CallAsync<ApiTavrinResponseUgcCreate>("ugc/create", race);
        Assert.Equal(29024, player.Code);
        // The kit leaves the track now and then; a lost test is run again.
        do
        {
            await player.DoAsync<ApiTavrinResponseRaceUgcTestEntryRace>(
                "race/ugcTest/entryRace",
                new ApiTavrinRequestRaceUgcTestEntryRace { machineId = machine, raceCourseId = 1002 }
            );
            // Just 29024 leads to another test race. Any other refusal ends the loop and is caught
            // by the check for 0 that follows.
            await player.CallAsync<ApiTavrinResponseUgcCreate>("ugc/create", race);
        } while (player.Code == 29024);
        Assert.Equal(0, player.Code);
        Assert.False((await SymbolAsync(server, symbol))!.hasNoRace);
        // The event below is booked with a fee plan, so the keeper is given coins first.
        await server.GiveAsync(player, Coins, 5000);
        long raceId = (
            await player.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                "ugc/raceSlotList",
                new ApiTavrinRequestUgcRaceSlotList { stationId = station }
            )
        )
            .raceSlotList[0]
            .raceInfo[0]
            .ugcId;
        // The start comes from the server's clock, not the computer's, as the two part once a test
        // has waited.
        long start = server.GetUtcNow().ToUnixTimeSeconds();
        await player.DoAsync<ApiTavrinResponseUgcSetTimeAttack>(
            "ugc/setTimeAttack",
            new ApiTavrinRequestUgcSetTimeAttack
            {
                ugcId = raceId,
                timeAttackPlanId = 1,
                timeAttackPlanFeeId = 1,
                timeAttackStartAt = start,
                name = "Event",
            }
        );

        // Twenty days without the keeper give the guests time to race and write; the plays,
        // experience, present and posts checked below come from this wait.
        server.Wait(TimeSpan.FromDays(20));
        await player.LoginAsync();
        Assert.NotNull(await NewPostAsync()); // home tells of it before the keeper comes
        ApiTavrinResponseUgcStationHome home = await player.DoAsync<ApiTavrinResponseUgcStationHome>(
            "ugc/station/home",
            new ApiTavrinRequestUgcStationHome { stationId = station }
        );
        // More experience than maxExp is what the level-up below builds on. The message shows the
        // numbers, as a bare failed condition wouldn't tell which half was missing.
        Assert.True(home.totalPlayCount > 20 && home.exp > home.maxExp, $"{home.totalPlayCount} plays, {home.exp} of {home.maxExp}");
        ApiTavrinResponseUgcStationLevelUp up = await player.DoAsync<ApiTavrinResponseUgcStationLevelUp>(
            "ugc/station/levelUp",
            new ApiTavrinRequestUgcStationLevelUp { stationId = station }
        );
        // One call raises the station by one level, from 1 to 2, and reports the state before and
        // after.
        Assert.Equal((1, 2), (up.before!.level, up.after!.level));
        Assert.Contains(
            (
                await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList", new ApiTavrinRequestPresentPresentList())
            ).presentList,
            present => present.titleTextId == "TEXT_ID_PRESENT_STATION_HOST"
        );

        // Guests have written on the board; the client knows which post it has shown last.
        Assert.Equal(
            (
                await player.DoAsync<ApiTavrinResponseChatStationFetch>(
                    "chat/station/fetch",
                    new ApiTavrinRequestChatStationFetch { stationId = station }
                )
            )
                .newChatPostList[^1]
                .chatPostId,
            await NewPostAsync()
        );
        // The assertion above fetches the board first and asks for the badge afterwards, as
        // arguments are evaluated from left to right. So the badge must still name the newest post
        // after a fetch, and that id is kept here for comparison.
        long? unread = await NewPostAsync();
        // Writes a notice into the station's room in the keeper's own name, bypassing the routes.
        // It is a newer post, yet the badge must go on naming the earlier one.
        await server.Server.WithStoreAsync(store =>
            new Request(server.Server, store, player.UserId)
                .Service<Rooms>()
                .Tell($"station:{station}", "ugcAnnounce", "TEXT_ID_STATION_NEWS_RACE", new() { ["insertText"] = "Another race" })
        );
        Assert.Equal(unread, await NewPostAsync()); // the keeper hasn't read it by opening a race

        // The badge carries the id of the post as its first option. Without a badge of this rule
        // the result is null, which is how the test tells "nothing new" from a post.
        async Task<long?> NewPostAsync() =>
            (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList"))
                .badgeList.Find(badge => badge.ruleId == Tavrin.Protocol.Definitions.Badge.UGC_MY_STATION_BBS_LAST_ID)
                ?.option[0];
    }

    /// <summary>
    /// Two ways for the result to disappear before the guest collects: with true the keeper deletes
    /// the race, with false the upkeep clears the ranking. The prize must be the same.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_guest_keeps_the_prize_when_the_race_or_its_ranking_goes(bool closes)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync(),
            guest = await server.RacerAsync();
        long now = server.GetUtcNow().ToUnixTimeSeconds();
        // The event ended 9000 seconds ago and its results are shown for another 9000. So the
        // ranking is final but still there when the test begins.
        StationEvent over = new()
        {
            PlanId = server.Server.Stations.Plans[0].Id,
            Name = "Event",
            Start = now - 90_000,
            Finish = now - 9000,
            ResultEnd = now + 9000,
        };
        StationRace race = new()
        {
            Id = 5_000_001,
            Slot = 1,
            Name = "Race",
            Course = RaceCatalogue.Default.Courses[1002].Record(),
            Laps = 3,
            Event = over,
        };
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new StationDocument
                {
                    Id = 5000,
                    Host = keeper.UserId,
                    Name = "Station",
                    Races = [race],
                }
            );
            // The log has the same id as the station. Its EventStart equals the start of the
            // event, and the guest's time is the sole one in it, which makes him first.
            store.Save(
                new StationLogDocument
                {
                    Id = 5000,
                    SettledUntil = now,
                    Races = new()
                    {
                        [race.Id] = new RaceLog
                        {
                            EventStart = over.Start,
                            EventTimes = new() { [guest.UserId] = 5000 },
                        },
                    },
                }
            );
            store.Save(new TravellerDocument { Owner = keeper.UserId, StationId = 5000 });
            // The guest's ticket names the same race and the same start as the log, so it still
            // says which event he drove in after the race itself is gone.
            store.Save(new TravellerDocument { Owner = guest.UserId, Events = [new StationTicket(race.Id, over.Start, over.CountingEnd)] });
            return 0;
        });
        if (closes)
            await keeper.DoAsync<ApiTavrinResponseUgcDelete>("ugc/delete", new ApiTavrinRequestUgcDelete { ugcId = race.Id });
        else
        {
            // Asks for the ranking while its results are still shown. Returning the count gives
            // the callback a value; the number isn't used.
            await server.Server.WithStoreAsync(store =>
            {
                Stations stations = new Request(server.Server, store, keeper.UserId).Service<Stations>();
                return stations.EventBoard(stations.Get(5000), race, over).Count;
            });
            // A day is far more than the 9000 seconds left until ResultEnd, so the upkeep run that
            // follows finds the ranking expired.
            server.Wait(TimeSpan.FromDays(1));
            await server.Server.Upkeep.TidyAsync();
            // Makes sure that the ranking has really gone. Otherwise the prize below could have
            // been worked out from it and the case would prove nothing.
            Assert.Empty(await server.Server.WithStoreAsync(store => store.Scores.Boards("event:")));
        }
        await guest.LoginAsync();
        // Assert.Single demands exactly one matching present, so it fails when the prize is lost
        // and also when it is given twice.
        Present prize = Assert.Single(
            (
                await guest.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList", new ApiTavrinRequestPresentPresentList())
            ).presentList,
            present => present.titleTextId == "TEXT_ID_PRESENT_STATION_EVENT"
        );
        // The second option of the title is the place reached. It is "1" because nobody else has a
        // time in this event.
        Assert.Equal("1", prize.titleTextOption[1]);
    }

    [Fact]
    public async Task A_guest_is_paid_for_a_race_that_its_keeper_removes_meanwhile()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync(),
            guest = await server.RacerAsync();
        // The races are written into the store directly, so the machine the guest will race
        // against has to be copied from the keeper's garage here.
        MachineCopy copy = await server.Server.WithStoreAsync(store =>
            new Request(server.Server, store, keeper.UserId).Service<Machines>().Copy(store.All<MachineDocument>(keeper.UserId)[0])
        );
        // Builds the ids from the station's: 5000 times 1000 plus the slot, so slots 1 and 2
        // become 5000001 and 5000002.
        List<StationRace> races =
        [
            .. Enumerable
                .Range(1, 2)
                .Select(slot => new StationRace
                {
                    Id = 5_000_000 + slot,
                    Slot = slot,
                    Course = RaceCatalogue.Default.Courses[1002].Record(),
                    Laps = 3,
                    Machine = copy,
                }),
        ];
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new StationDocument
                {
                    Id = 5000,
                    Host = keeper.UserId,
                    Races = races,
                }
            );
            return 0;
        });
        // The guest enters the first race while it still exists. What he is told next is what he
        // must be paid in the end.
        RaceEntry entry = (
            await guest.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                "race/ugcBattle/entryRace",
                new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = (await guest.MachineAsync()).machineId, ugcId = races[0].Id }
            )
        ).raceEntry!;
        List<SimpleItem> told = (
            await guest.DoAsync<ApiTavrinResponseRaceUgcBattleResultInfo>(
                "race/ugcBattle/resultInfo",
                new ApiTavrinRequestRaceUgcBattleResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 11 }
            )
        ).addItemList;
        // Removes both races, so at the time of confirming the station has neither the one he
        // drove nor another to fall back on.
        foreach (StationRace race in races)
            await keeper.DoAsync<ApiTavrinResponseUgcDelete>("ugc/delete", new ApiTavrinRequestUgcDelete { ugcId = race.Id });
        ApiTavrinResponseRaceConfirmed paid = await guest.DoAsync<ApiTavrinResponseRaceConfirmed>(
            "race/confirmed",
            new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
        );
        // Checked before the comparison, because two empty lists would be equal and would hide a
        // payment that was lost.
        Assert.NotEmpty(told);
        Assert.Equal(Json.Write(told), Json.Write(paid.addItemList));
    }

    /// <summary>The station's screens know the way back from that.</summary>
    [Theory]
    [InlineData("station:1999", ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)]
    [InlineData("station:5000001", ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID)]
    public async Task A_room_on_a_race_that_has_gone_is_refused_as_the_stations(string race, int refusal)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        // The part after "station:" is a race id whose thousands name the station. 1999 belongs to
        // station 1, which exists but lacks that race; 5000001 belongs to station 5000, which a
        // fresh server doesn't have.
        await player.CallAsync<ApiTavrinResponseRaceFriendCreate>(
            "race/friend/create",
            new ApiTavrinRequestRaceFriendCreate { roomCode = 1234, raceUniqueId = race }
        );
        Assert.Equal(refusal, player.Code);
    }

    [Fact]
    public async Task A_race_tells_of_its_rules_and_keeps_them()
    {
        const int StarterChassis = 301,
            WrappedCommonChassis = 22000200,
            Chassis = Protocol.Definitions.PositionId.CHASSIS;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient guest = await server.RacerAsync();
        // The race admits one chassis, the one the racer's first machine has. That is why the
        // first entry passes without any refitting.
        StationRace race = new()
        {
            Id = 5_000_001,
            Slot = 1,
            Course = RaceCatalogue.Default.Courses[1002].Record(),
            Laps = 3,
            ChassisRule = StarterChassis,
        };
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(new StationDocument { Id = 5000, Races = [race] });
            return 0;
        });
        Protocol.Records.Machine machine = await guest.MachineAsync();
        UgcRaceInfo told = (
            await guest.DoAsync<ApiTavrinResponseUgcRaceSlotList>(
                "ugc/raceSlotList",
                new ApiTavrinRequestUgcRaceSlotList { stationId = 5000 }
            )
        )
            .raceSlotList[0]
            .raceInfo[0];
        Assert.Equal([1], told.regulationCategoryList); // the screens look for the kind of rule, not for its number

        // The order is sent twice unchanged. Between the two calls only the chassis of the machine
        // differs, so the refusal can come from nothing but the rule.
        ApiTavrinRequestRaceUgcBattleEntryRace order = new() { machineId = (int)machine.machineId, ugcId = race.Id };
        await guest.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>("race/ugcBattle/entryRace", order);
        // The steps depend on one another: the item is given wrapped, unwrapping yields the
        // instance id, and the fitting needs that id.
        await server.GiveAsync(guest, WrappedCommonChassis, 1);
        await guest.FitAsync(machine, Chassis, (await guest.UnwrapAsync(WrappedCommonChassis)).instanceItemId);
        await guest.CallAsync<ApiTavrinResponseRaceUgcBattleEntryRace>("race/ugcBattle/entryRace", order);
        Assert.Equal(Protocol.Definitions.ErrorCode.GAME_UGC_MACHINE_NOT_FILLED_REGULATION, guest.Code);
    }

    /// <summary>The game leads the player back by these numbers: to the station, or to the map.</summary>
    [Fact]
    public async Task What_has_gone_is_told_apart()
    {
        // The thousands give the station: 1999 leads to station 1, which is there, and 999999001
        // to station 999999, which isn't. The missing race is thus reported in two different ways.
        const int AtStation = 1999,
            AtNone = 999_999_001;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await player.CallAsync<ApiTavrinResponseUgcDetailInfo>("ugc/detailInfo", new ApiTavrinRequestUgcDetailInfo { ugcId = AtStation });
        Assert.Equal(ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID, player.Code);
        await player.CallAsync<ApiTavrinResponseUgcDetailInfo>("ugc/detailInfo", new ApiTavrinRequestUgcDetailInfo { ugcId = AtNone });
        Assert.Equal(ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID, player.Code);
        // The friend room must answer with the same code as the detail call for the same race, so
        // both screens lead back to the same place.
        await player.CallAsync<ApiTavrinResponseRaceFriendCreate>(
            "race/friend/create",
            new ApiTavrinRequestRaceFriendCreate { roomCode = 12, raceUniqueId = $"station:{AtStation}" }
        );
        Assert.Equal(ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID, player.Code);
    }

    [Fact]
    public async Task A_race_silences_skills()
    {
        // The first two are rules and the last two are skills. The awakening rule hits the rare
        // skill and spares the common one, so both outcomes show up in one race.
        const int noBodySkills = 502,
            noRareAwakening = 601,
            common = 101,
            rare = 103;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient guest = await server.RacerAsync();
        long machine = (await guest.MachineAsync()).machineId;
        await server.Server.WithStoreAsync(store =>
        {
            MachineDocument document = store.Find<MachineDocument>(guest.UserId, machine)!;
            // The machine's document maps each position to the id of the part fitted there, and
            // this id finds the motor's own document.
            PartDocument motor = store.Find<PartDocument>(guest.UserId, document.Positions[PositionId.MOTOR])!;
            motor.Awakening =
            [
                new AwakeningSkillSlot
                {
                    slot = 0,
                    skillId = common,
                    skillLevel = 1,
                },
                new AwakeningSkillSlot
                {
                    slot = 1,
                    skillId = rare,
                    skillLevel = 1,
                },
            ];
            store.Save(motor);
            store.Save(
                new StationDocument
                {
                    Id = 5000,
                    Races =
                    [
                        new StationRace
                        {
                            // Both rules apply to this race, so one entry is enough to check body
                            // skills and awakening skills together.
                            Id = 5_000_001,
                            Slot = 1,
                            Course = RaceCatalogue.Default.Courses[1002].Record(),
                            Laps = 3,
                            BodySkillRule = noBodySkills,
                            AwakeningRule = noRareAwakening,
                        },
                    ],
                }
            );
            return 0;
        });
        ApiTavrinResponseUgcDetailInfo told = await guest.DoAsync<ApiTavrinResponseUgcDetailInfo>(
            "ugc/detailInfo",
            new ApiTavrinRequestUgcDetailInfo { ugcId = 5_000_001 }
        );
        // The body rule comes first and the awakening rule second; the comparison includes this
        // order.
        Assert.Equal([noBodySkills, noRareAwakening], told.effectRegulationList.Select(rule => rule.raceRegulationGroupId));

        RaceEntry entry = (
            await guest.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                "race/ugcBattle/entryRace",
                new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = (int)machine, ugcId = 5_000_001 }
            )
        ).raceEntry!;
        (List<int> raced, List<int> kept) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, guest.UserId);
            // The film shows the machine as it raced. It is compared with the garage's record of
            // the same machine, taken in the same callback.
            RaceResultRecord film = request.Service<RaceEntries>().Film(store.Find<EntryDocument>(guest.UserId, entry.raceEntryId)!);
            return (
                SkillsOf(film.machineList.First(one => one.machineId == machine)),
                SkillsOf(request.Service<Machines>().Record(store.Find<MachineDocument>(guest.UserId, machine)!))
            );
        });
        // The rare awakening and the body's skill are both missing from the film, and just the
        // common awakening is left.
        Assert.Equal([common], raced);
        // The stored machine must keep what the race silenced. The first two entries are the
        // awakenings, as SkillsOf lists these before the body's skills.
        Assert.Equal([common, rare], kept[..2]);
        Assert.Equal(3, kept.Count); // with the body's own

        // Gathers the awakening skills of the fitted parts, then the body's skills. Ids of 0 are
        // dropped so that they don't add to the count.
        static List<int> SkillsOf(Protocol.Records.Machine machine) =>
            [
                .. machine.machinePartsSettingList.SelectMany(setting => setting.parts!.awakeningSkillList).Select(skill => skill.skillId),
                .. MachineValues
                    .BodySkillSlots(
                        RaceTables.Default,
                        machine.machinePartsSettingList.First(setting => setting.positionId == PositionId.BODY).parts!
                    )
                    .Select(skill => skill.bodySkillId)
                    .Where(skill => skill != 0),
            ];
    }

    [Fact]
    public async Task Players_see_each_other_at_a_station()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient one = await server.RacerAsync(),
            other = await server.RacerAsync();
        string profile = await other.ProfileAsync();
        // Polling does two things: it reports the caller as present and returns who is there. Here
        // the answer is ignored and the report is what matters.
        await PollAsync(other, 5);
        Assert.Contains(profile, await PollAsync(one, 5));
        // Polling at station 6 moves the player: he must vanish from station 5 at once, without
        // waiting to time out.
        await PollAsync(other, 6);
        Assert.DoesNotContain(profile, await PollAsync(one, 5));
        Assert.Contains(profile, await PollAsync(one, 6));
        // In these two minutes the other player sends nothing, so he no longer counts as present
        // though he has not signed off.
        server.Wait(TimeSpan.FromMinutes(2));
        Assert.DoesNotContain(profile, await PollAsync(one, 6));

        static async Task<IEnumerable<string>> PollAsync(TestClient player, long station) =>
            (
                await player.DoAsync<ApiTavrinResponseUgcStationPolling>(
                    "ugc/station/polling",
                    new ApiTavrinRequestUgcStationPolling { stationId = station }
                )
            ).activeList.Select(guest => guest.profileId);
    }

    /// <summary>Who comes back after a month finds the place taken, and sets the station up again elsewhere.</summary>
    [Fact]
    public async Task A_keeper_who_stays_away_loses_the_place_not_the_station()
    {
        await using TestServer server = await TestServer.StartAsync();
        // Some of the map's inhabitants must have lost their place from the start, so that ghosts
        // aren't limited to players' stations.
        Assert.Contains(server.Server.People.All, person => server.Server.Stations.Of(person) is { IsGhost: true });
        using TestClient keeper = await server.RacerAsync(),
            other = await server.RacerAsync();
        int[] free = await server.FreePlacesAsync();
        long station = await FoundAsync(keeper, free[0]);
        await other.DoAsync<ApiTavrinResponseUgcStationFavoriteAdd>(
            "ugc/station/favorite/add",
            new ApiTavrinRequestUgcStationFavoriteAdd { stationId = station }
        );
        // Being a regular is recorded with the guest, and HomeAsync reads it. The test follows it
        // through the loss of the place and back.
        await other.DoAsync<ApiTavrinResponseUgcStationRegular>(
            "ugc/station/regular",
            new ApiTavrinRequestUgcStationRegular { stationId = station }
        );
        // After 29 days the upkeep must leave the station alone. It runs before the checks, so
        // they see its decision and not merely a missing run.
        server.Wait(TimeSpan.FromDays(29));
        await server.Server.Upkeep.TidyAsync();
        await other.LoginAsync();
        Assert.Equal(station, (await SymbolAsync(server, free[0]))!.stationId);
        Assert.Equal(station, await HomeAsync());

        // One more day makes 30, and the same steps now take the place away. The limit therefore
        // lies above 29 days and at 30 at the latest.
        server.Wait(TimeSpan.FromDays(1));
        await server.Server.Upkeep.TidyAsync();
        await other.LoginAsync();
        // The station has left the map but can still be opened by its id, now marked as a ghost.
        Assert.True(
            (
                await other.DoAsync<ApiTavrinResponseUgcStationHome>(
                    "ugc/station/home",
                    new ApiTavrinRequestUgcStationHome { stationId = station }
                )
            ).isGhost
        );
        Assert.Equal(0, await HomeAsync());
        // The place is really free again: another player founds there and gets an id of his own.
        Assert.NotEqual(station, await FoundAsync(other, free[0]));

        await keeper.LoginAsync();
        // The minus sign tells that the keeper still owns the station but has no place for it. For
        // station 12 he would see -12.
        Assert.Equal(-station, await OwnAsync());
        // The request names just the new place, so the station to be moved follows from who is
        // calling.
        await keeper.DoAsync<ApiTavrinResponseUgcStationTransfer>(
            "ugc/station/transfer",
            new ApiTavrinRequestUgcStationTransfer { symbolId = free[1] }
        );
        Assert.Equal((station, "Test station"), (await OwnAsync(), (await SymbolAsync(server, free[1]))!.stationName));
        // The regular guest did nothing, yet his station is back. The tie was hidden while there
        // was no place, not deleted.
        Assert.Equal(station, await HomeAsync());

        // Nobody else has played meanwhile.
        server.Wait(TimeSpan.FromDays(31));
        // Here the login comes before the upkeep, the other way round from above. Coming back
        // first must not save the place after 31 days.
        await keeper.LoginAsync();
        await server.Server.Upkeep.TidyAsync();
        Assert.Equal(-station, await OwnAsync());

        async Task<long> OwnAsync() => (await keeper.DoAsync<ApiTavrinResponseUserInfo>("user/info")).myStationId;

        async Task<long> HomeAsync() => (await other.DoAsync<ApiTavrinResponseUserInfo>("user/info")).regularStationId;

        async Task<long> FoundAsync(TestClient player, int place)
        {
            await server.TeachAsync(player, 40_000);
            return await server.FoundStationAsync(player, place);
        }
    }

    /// <summary>Neither beating himself nor founding and building everything anew makes a keeper rich, nor his guests.</summary>
    [Fact]
    public async Task What_can_be_made_again_pays_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync(),
            guest = await server.RacerAsync();
        await server.TeachAsync(keeper, 40_000);
        // Chosen once for both rounds, so the second founding also shows that closing the station
        // frees its place.
        int place = (await server.FreePlacesAsync())[7];
        for (int time = 1; time <= 2; time++)
        {
            long station = await server.FoundStationAsync(keeper, place);
            await server.Server.WithStoreAsync(store =>
            {
                // Stations are filed under owner 0 and not under their keeper, whose id stands in
                // Host.
                StationDocument made = store.Find<StationDocument>(0, station)!;
                Request request = new(server.Server, store, keeper.UserId);
                // Sets the experience directly, in place of waiting for guests, so that the
                // level-up below is possible in both rounds.
                made.Exp = 200;
                made.Races =
                [
                    new StationRace
                    {
                        Id = station * 1000 + 1,
                        Slot = 1,
                        Name = "Race",
                        Course = RaceCatalogue.Default.Courses[1002].Record(),
                        Laps = 3,
                        Machine = request.Service<Tavrin.Server.Garage.Machines>().Copy(store.All<MachineDocument>(keeper.UserId)[0]),
                    },
                ];
                store.Save(made);
                return 0;
            });
            // Racing his own station brings the keeper no coins in either round. The guest's pay,
            // checked next, may be just 0 for a loss or 250 for a win in round two, and must be
            // another sum in round one.
            Assert.Equal(0, await RaceAsync(keeper, station * 1000 + 1));
            // The first time pays for coming, too; a win pays each time.
            Assert.Equal(time > 1, await RaceAsync(guest, station * 1000 + 1) is 0 or 250);
            List<SimpleItem> raised = (
                await keeper.DoAsync<ApiTavrinResponseUgcStationLevelUp>(
                    "ugc/station/levelUp",
                    new ApiTavrinRequestUgcStationLevelUp { stationId = station }
                )
            ).rewardList;
            // The level-up itself works both times, but its reward list is filled in round one and
            // empty in round two.
            Assert.Equal(time == 1, raised.Count > 0);
            await keeper.DoAsync<ApiTavrinResponseUgcStationDelete>(
                "ugc/station/delete",
                new ApiTavrinRequestUgcStationDelete { stationId = station }
            );
            // A new day begins between the rounds, so a payment missing in round two isn't simply
            // held back by a limit per day.
            server.Wait(TimeSpan.FromDays(1));
            await Task.WhenAll(keeper.LoginAsync(), guest.LoginAsync());
        }
        // Both are closed; whom the keeper had there stays in his record.
        Assert.Equal(
            2,
            (await keeper.DoAsync<ApiTavrinResponseUgcPlayInfo>("ugc/playInfo", new ApiTavrinRequestUgcPlayInfo())).guestPlayCount
        );

        // Coins for a race against the keeper.
        async Task<int> RaceAsync(TestClient player, long race)
        {
            // Enters, inspects the film and confirms straight away. Each call makes a new entry,
            // so repeated races are paid as separate ones.
            long machine = (await player.MachineAsync()).machineId;
            RaceEntry entry = (
                await player.DoAsync<ApiTavrinResponseRaceUgcBattleEntryRace>(
                    "race/ugcBattle/entryRace",
                    new ApiTavrinRequestRaceUgcBattleEntryRace { machineId = machine, ugcId = race }
                )
            ).raceEntry!;
            // Reads the profiles out of the film before confirming. Even when the keeper meets his
            // own machine the two must differ.
            string[] racers = await server.Server.WithStoreAsync(store =>
            {
                Request request = new(server.Server, store, player.UserId);
                RaceResultRecord film = request.Service<RaceEntries>().Film(store.Find<EntryDocument>(player.UserId, entry.raceEntryId)!);
                return film.machineList.Select(one => one.profileId).ToArray();
            });
            Assert.Equal(2, racers.Distinct().Count()); // or the player is shown the other's place as his own
            // Adds up the coin items alone. If the pay contains none, the sum is 0, which is the
            // value the keeper's races are checked against.
            return (
                await player.DoAsync<ApiTavrinResponseRaceConfirmed>(
                    "race/confirmed",
                    new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
                )
            )
                .addItemList.Where(item => item.itemId == Coins)
                .Sum(item => item.quantity);
        }
    }

    private static async Task<List<int>> ListAsync(TestClient player, int kind, int offset) =>
        (
            await player.DoAsync<ApiTavrinResponseUgcStationListByKind>(
                "ugc/station/list/kind",
                new ApiTavrinRequestUgcStationListByKind
                {
                    kind = kind,
                    offset = offset,
                    limit = 20,
                }
            )
        ).symbolIdList;

    /// <summary>
    /// A free place gives null instead of an exception, so callers expecting a station use the "!"
    /// operator and fail there if it is missing.
    /// </summary>
    private static async Task<UgcS3Symbol?> SymbolAsync(TestServer server, int symbol) =>
        await TextAsync(server, $"{symbol}?t=1") is { } text ? Json.Read<UgcS3Symbol>(text) : null;

    /// <summary>A document as the map fetches it; nothing for a free place.</summary>
    private static async Task<string?> TextAsync(TestServer server, string name)
    {
        using HttpClient http = new();
        using HttpResponseMessage answer = await http.GetAsync($"{server.Server.Address}/symbols/{name}");
        // Just the status Forbidden counts as "nothing here". Any other answer is returned as
        // text, so an unexpected error page would show up when a caller tries to parse it.
        return answer.StatusCode == HttpStatusCode.Forbidden ? null : await answer.Content.ReadAsStringAsync();
    }
}
