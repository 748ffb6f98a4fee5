/*
 * Moves the server's clock forth and back with Wait, which also takes negative spans, and checks
 * what the player sees afterwards. Each test starts its own server and player, so no clock or
 * store is shared between them. Most steps go through client calls as in play; the store is used
 * directly only to set up or read what the tests need at once. LookAsync settles and collects what
 * is due and returns the outcome as text, so two looks can be compared as strings.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Tests.Server.Races;

namespace Tavrin.Tests.Server;

/// <summary>The clock of a player's machine may go wrong and right again. Then nothing is paid twice, forgotten or locked.</summary>
public class WrongDateTests
{
    /// <summary>
    /// With -4 the clock first goes back and then returns forwards; the other two spans run ahead
    /// first. All three end on the date where they began.
    /// </summary>
    [Theory]
    [InlineData(-4)]
    [InlineData(14)]
    [InlineData(400)]
    public async Task Nothing_is_paid_twice_or_locked(int days)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        await player.DoAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
            "race/official/autoEntry/save",
            new ApiTavrinRequestRaceOfficialAutoEntrySave { machineId = machine.machineId }
        );
        await LookAsync(player);
        // One race before the jump gives the player progress that the wrong date could pay again
        // or lose.
        await RaceFlowTests.Race(player, 100101, 1);

        server.Wait(TimeSpan.FromDays(days));
        await player.LoginAsync();
        // This look takes whatever is due on the wrong date, so that the way back meets rewards
        // already settled there.
        await LookAsync(player);
        server.Wait(TimeSpan.FromDays(-days));
        await player.LoginAsync();
        // The first look after the return may still collect something. Only from here on must
        // nothing change: a second payment would show as other experience or item counts.
        string once = await LookAsync(player);
        for (int i = 0; i < 3; i++)
            Assert.Equal(once, await LookAsync(player));

        // What needs the present moment goes on: courses of PvP stay chosen, stamina grows.
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        int course = (
            await player.DoAsync<ApiTavrinResponseRacePvpCourseList>(
                "race/pvp/courseList",
                new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season }
            )
        )
            .pvpCourseInfoList[0]
            .id;
        Assert.NotEmpty(
            (
                await player.DoAsync<ApiTavrinResponseRacePvpRivalList>(
                    "race/pvp/rivalList",
                    new ApiTavrinRequestRacePvpRivalList { pvpSeasonId = season, courseId = course }
                )
            ).pvpRivalInfoList
        );
        // Leaves exactly 10 stamina, so that there is room to grow and the expected range below
        // has a known start.
        int spent = await player.StaminaAsync() - 10;
        await server.Server.WithStoreAsync(store =>
        {
            new Request(server.Server, store, player.UserId).Ledger.Pay(StaminaRules.ItemId, spent);
            return 0;
        });
        server.Wait(TimeSpan.FromMinutes(11));
        // From 10, eleven minutes must bring two or three points. A clock mark left behind on the
        // wrong date would give none or far too many.
        Assert.InRange(await player.StaminaAsync(), 12, 13);
    }

    [Fact]
    public async Task A_day_that_comes_again_brings_no_second_race()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long machine = (await player.OpenKitAsync()).machineId;
        List<int> races = [];
        // Even turns happen on the first day and odd ones on the next, since the wait at the end
        // goes a day forward, then a day back.
        for (int i = 0; i < 6; i++)
        {
            // Ten minutes more in each turn keep the time of day moving on, so a day is never met
            // again at the same moment.
            server.Wait(TimeSpan.FromMinutes(10));
            await player.LoginAsync();
            await player.DoAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
                "race/official/autoEntry/save",
                new ApiTavrinRequestRaceOfficialAutoEntrySave { machineId = machine }
            );
            races.Add((await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).allScheduleNum);
            server.Wait(TimeSpan.FromDays(i % 2 == 0 ? 1 : -1));
        }
        // The last turn, i = 5, falls on the second day like turn 1. That day has come three times
        // by then, but may have added only one race.
        Assert.Equal([races[0], races[0] + 1, races[0] + 1], [races[0], races[1], races[^1]]);
    }

    [Fact]
    public async Task A_season_that_a_wrong_date_has_shown_begins_in_its_time_all_the_same()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long machine = (await player.OpenKitAsync()).machineId;
        server.Wait(TimeSpan.FromDays(7));
        // Asking for the season on the later date is what shows it too early; its id is kept to
        // compare with the season that really begins.
        int next = (await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).seasonId;
        server.Wait(TimeSpan.FromDays(-7));
        // The entry is saved only after the clock is back, so it belongs to the season before the
        // one already shown.
        await player.DoAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
            "race/official/autoEntry/save",
            new ApiTavrinRequestRaceOfficialAutoEntrySave { machineId = machine }
        );
        server.Wait(TimeSpan.FromDays(7));
        await player.LoginAsync();
        ApiTavrinResponseSeasonInfo info = await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        Assert.Equal(next, info.seasonId);
        // Exactly one season may wait for confirmation, the one that has just ended; Single also
        // hands back its id for the result below.
        int over = Assert.Single(info.requiredConfirmSeasonIdList);
        // All its races count, and who was entered stays entered.
        Assert.True(
            (
                await player.DoAsync<ApiTavrinResponseSeasonResult>("season/result", new ApiTavrinRequestSeasonResult { seasonId = over })
            ).numberOfJoinedRace > 20
        );
        Assert.True((await player.DoAsync<ApiTavrinResponseRaceOfficialRaceList>("race/official/raceList")).issetAutoEntry);
    }

    [Fact]
    public async Task Presents_outlast_a_wrong_date()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            // The present is sent through the store without a client call, so the list holds one
            // known present before the clock moves.
            new Request(server.Server, store, player.UserId).Presents.Send("Hello", [new SimpleItem { itemId = 60200100, quantity = 5 }]);
            return 0;
        });
        // Goes 400 days ahead and then back, with a login and a check for presents at both stops,
        // so that any clearing out has its chance on the wrong date.
        foreach (int days in new[] { 400, -400 })
        {
            server.Wait(TimeSpan.FromDays(days));
            await player.LoginAsync();
            await player.DoAsync<ApiTavrinResponsePresentCheckPresent>("present/checkPresent");
        }
        // Exactly one means that the present was neither dropped as too old nor sent twice.
        Assert.Single((await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList);
    }

    /// <summary>Four hundred visits are enough to remember, wherever the date of today lies.</summary>
    [Fact]
    public async Task Only_days_long_ago_are_forgotten()
    {
        const int first = 18_000,
            visits = 500;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            for (int day = first; day < first + visits; day++)
            {
                // Fills days 18000 to 18499 in both counters, 100 more than are to be remembered;
                // only the gift counter is read back.
                store.SetCount(player.UserId, "login", $"day:{day}", 1);
                store.SetCount(player.UserId, "gift", $"day:{day}", 1);
            }
            PlayerDocument racer = store.Find<PlayerDocument>(player.UserId)!;
            racer.LoginDays = 29;
            store.Save(racer);
            return true;
        });
        await player.LoginAsync();
        // Reads the days 18000, 18101 and 18499. From 18101 to 18499 there are 399 days, which
        // make 400 with the visit of the login just done, so 18101 must survive while 18000 must
        // be gone.
        long[] known = await server.Server.WithStoreAsync(store =>
            new[] { first, first + visits - 399, first + visits - 1 }
                .Select(day => store.Count(player.UserId, "gift", $"day:{day}"))
                .ToArray()
        );
        Assert.Equal([0, 1, 1], known);
    }

    /// <summary>Looks at everything that settles something, takes what is due, and tells what the player has then.</summary>
    private static async Task<string> LookAsync(TestClient player)
    {
        ApiTavrinResponseSeasonInfo season = await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        // Races must be listed on whatever date the look happens, the wrong one included.
        Assert.NotEmpty((await player.DoAsync<ApiTavrinResponseSeasonRaceList>("season/raceList")).raceList);
        await player.DoAsync<ApiTavrinResponseLoginBonusLogin>("loginBonus/login");
        await player.CallAsync<ApiTavrinResponseMissionAllClearMission>(
            "mission/allClearMission",
            new ApiTavrinRequestMissionAllClearMission()
        );
        // Presents are received after the login bonus and the missions, and level and items are
        // read last, so that the text includes what these steps brought.
        await player.DoAsync<ApiTavrinResponsePresentReceivedAll>("present/receivedAll", new ApiTavrinRequestPresentReceivedAll());
        ApiTavrinResponseUserInfo user = await player.DoAsync<ApiTavrinResponseUserInfo>("user/info");
        List<Item> items = (await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList")).itemList;
        // The text holds only what stays equal while nothing is paid. A time or a running number
        // in it would break the comparison of repeated looks.
        return $"{season.seasonId} {season.numberOfJoinedRace} races, level {user.level} {user.exp}, {string.Join(' ', items.Select(item => $"{item.itemId}:{item.quantity}"))}";
    }
}
