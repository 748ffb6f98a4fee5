/*
 * Fills a test server with many players, teams, stations or requests and checks that the next one
 * to ask is still served cheaply and soon. PopulateAsync writes players straight into the store,
 * and CostAsync measures the memory that a piece of work allocates, so those limits are bytes and
 * not seconds. The tests about waiting block requests through the Frame.Refuses hook, watch who
 * still gets an answer, and then let go. Seasons and periods end through server.Wait; CatchUpAsync
 * then runs the races that are due. The order matters, as some checks need the state before it.
 */
using System.Collections.Concurrent;
using System.Net;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Server;
using Tavrin.Server.Account;
using Tavrin.Server.Cups;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Server;

/// <summary>What many players have left behind doesn't stop the server when the next one looks.</summary>
public class CrowdTests
{
    private const int Coins = 60200100;

    /// <summary>When a season has changed, everybody looks at once. By then all machines have raced.</summary>
    [Fact]
    public async Task Places_of_a_season_are_known_when_it_ends()
    {
        const int racers = 12;
        await using TestServer server = await TestServer.StartAsync();
        // Just the numbers are kept. The clients are closed at once, so these players are absent
        // for the rest of the test.
        long[] absent = await Task.WhenAll(
            Enumerable
                .Range(0, racers)
                .Select(async _ =>
                {
                    using TestClient player = await server.RacerAsync();
                    return player.UserId;
                })
        );
        await server.Server.WithStoreAsync(store =>
        {
            // Each player enters the first machine that the store gives for him. Without this
            // there would be no season card to read below.
            foreach (long player in absent)
                new Request(server.Server, store, player).Service<Seasons>().Enter(store.All<MachineDocument>(player)[0].Id);
            return 0;
        });
        SeasonWeek week = server.Server.Seasons.At(server.GetUtcNow().ToUnixTimeSeconds());
        // Rankings show them during the season.
        server.Wait(TimeSpan.FromDays(1));
        await server.Server.SeasonRuns.CatchUpAsync();
        // After a day the races are settled for 20 to 24 hours from the entry, never beyond the
        // 86400 seconds that have passed.
        Assert.All(await CardsAsync(), static card => Assert.InRange(card.SettledUntil - card.EnteredAt, 72000, 86400));
        server.Wait(DateTimeOffset.FromUnixTimeSeconds(week.CountingAt) - server.GetUtcNow());
        await server.Server.SeasonRuns.CatchUpAsync();
        List<SeasonCardDocument> counted = await CardsAsync();
        // A full season has 42 runs, as the check at the end shows. Who enters while it is under
        // way can have fewer, hence the range.
        Assert.All(counted, static card => Assert.InRange(card.Runs, 25, 42));
        server.Wait(TimeSpan.FromHours(1));
        using TestClient other = await server.RacerAsync();
        Assert.Equal(week.Id + 1, (await other.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).seasonId);

        // A server that was off has races left. Nobody waits for them; the next season does.
        server.Wait(TimeSpan.FromDays(14));
        await other.LoginAsync();
        // Must come before the next CatchUpAsync. The login of one player runs no races for the
        // others, so the absent ones' cards are as they were two weeks ago.
        Assert.Equal(counted.Select(Result), (await CardsAsync()).Select(Result));
        ApiTavrinResponseSeasonInfo over = await other.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        // Two weeks later it should be two seasons on, but with races still open the player is
        // shown the old season, as one that is over.
        Assert.Equal((week.Id + 1, -1), (over.seasonId, over.raceIndex));
        await server.Server.SeasonRuns.CatchUpAsync();
        Assert.Equal(week.Id + 3, (await other.DoAsync<ApiTavrinResponseSeasonInfo>("season/info")).seasonId);
        List<SeasonCardDocument> missed = await CardsAsync();
        // The absent players were taken along without entering again. Their last card is of the
        // season before the running one, with all 42 runs.
        Assert.All(missed, card => Assert.Equal((week.Id + 2, 42), (card.Id, card.Runs)));
        // Each knows of all others of his class.
        List<(int, int)> places = await server.Server.WithStoreAsync(store =>
            missed.Select(card => (card.Class, new Request(server.Server, store, card.Owner).Service<Seasons>().Place(card))).ToList()
        );
        // Class and place together must be unique: two first places are right in two classes, but
        // not within one.
        Assert.Distinct(places);

        // Takes the last card in the store's order. A player without any card would make this
        // throw.
        Task<List<SeasonCardDocument>> CardsAsync() =>
            server.Server.WithStoreAsync(store => absent.Select(player => store.All<SeasonCardDocument>(player)[^1]).ToList());
        // Leaves out the times of settling, so that only what a player has achieved is compared.
        static (long, int, int, int) Result(SeasonCardDocument card) => (card.Id, card.Runs, card.RacerPoint, card.BestTime);
    }

    /// <summary>The first look behind the end of a period counts the battles of all teams, and each one's prize goes by all of
    /// them.</summary>
    [Fact]
    public async Task A_period_of_many_teams_is_counted_once()
    {
        const int teams = 400;
        await using TestServer server = await TestServer.StartAsync();
        int period = 0;
        // All teams are made in one store call without moving the clock on purpose, so one period
        // serves for all of them.
        long[] leaders = await PopulateAsync(server, teams, request =>
        {
            // The money has to be there before team/create runs, and the team before Own is read.
            request.Ledger.Give(Coins, 100_000);
            server
                .Server.Routes.Find("team/create")!
                .Run(
                    request,
                    new ApiTavrinRequestTeamCreate
                    {
                        name = "Team",
                        shortName = "TST",
                        emblem = "Emblem101",
                    }
                );
            TeamBattles battles = request.Service<TeamBattles>();
            TeamDocument team = request.Service<Teams>().Own!;
            period = battles.Now.Period;
            battles.Enter(
                team,
                battles.Round(battles.Of(team, period), BattlePhases.Rounds),
                RaceCatalogue.Default.Courses[1001].Record(),
                "Racer"
            );
        });
        server.Wait(TimeSpan.FromDays(4.5));
        // One leader looks at the table, and this pays for counting all 400 teams. 1,300,000,000
        // bytes are 3,250,000 for each team. What other threads allocate isn't measured, so even 0
        // is possible.
        long cost = await CostAsync(server, leaders[0], request => request.Service<TeamBattles>().Table(period));
        // Other threads take over as many of the races as they find time for: between none and nearly all.
        Assert.InRange(cost, 0, 1_300_000_000);
        // The other 399 haven't looked, yet they have their prizes. Single fails if a leader has
        // none, or more than one because the period was counted twice.
        int[] places = await server.Server.WithStoreAsync(store =>
            leaders.Select(leader => store.Find<MembershipDocument>(leader)!.Prizes.Single().Rank).ToArray()
        );
        Assert.DoesNotContain(0, places); // equals share one
    }

    /// <summary>The map's list of free places is there for strangers, too: it must cost next to nothing.</summary>
    [Fact]
    public async Task Searching_among_many_stations_reads_no_courses()
    {
        const int stations = 60;
        await using TestServer server = await TestServer.StartAsync();
        // Each keeper takes the next place from this queue. It throws if there are fewer than 60,
        // and what is left in it is the expected list of free places afterwards.
        Queue<int> free = new(await server.FreePlacesAsync());
        long[] keepers = await PopulateAsync(server, stations, request =>
        {
            int place = free.Dequeue();
            request.Store.Save(
                new StationDocument
                {
                    Id = request.Store.NextId<StationDocument>(0, first: WorldStations.FirstOwn),
                    Key = StationDocument.KeyOf(place),
                    SymbolId = place,
                    Host = request.UserId,
                    Races = [new StationRace { Slot = 1, Course = RaceCatalogue.Default.Courses[1002].Record() }],
                }
            );
        });
        Assert.Equal(free.Order(), await server.FreePlacesAsync());
        // More than 60, as All has other stations besides those of the players made here.
        long cost = await CostAsync(server, keepers[0], request => Assert.True(request.Service<Stations>().All.Count() > stations));
        // 50,000 bytes are about 830 for each of the 60 stations, so loading their courses one by
        // one would show.
        Assert.InRange(cost, 0, 50_000);
    }

    /// <summary>Everybody in a cup looks at its machines again and again, and its people choose theirs among hundreds.</summary>
    [Fact]
    public async Task The_machines_of_a_cup_are_listed_without_effort()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        ApiTavrinRequestUserCupEntryUserList cup = new() { userCupId = (await host.OpenCupAsync()).userCupId };
        server.Wait(TimeSpan.FromMinutes(5));
        long cost = 0;
        int racers = 0;
        for (int time = 0; time < 2; time++) // the first one tries out the course
        {
            // Each round overwrites the cost, so that of the second one counts.
            cost = await CostAsync(server, host.UserId, request =>
                racers = ((ApiTavrinResponseUserCupEntryUserList)server.Server.Routes.Find("userCup/entryUserList")!.Run(request, cup))
                    .entryList
                    .Count
            );
        }
        // Also keeps the division below from meeting zero, and a nearly empty list from passing as
        // cheap.
        Assert.True(racers > 3, $"{racers} racers");
        Assert.InRange(cost / racers, 0, 300_000);
    }

    /// <summary>Every screen asks for its marks, and a cup stays for a month.</summary>
    [Fact]
    public async Task Cups_of_the_past_are_not_read_for_marks()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        int id = (await host.OpenCupAsync()).userCupId;
        server.Wait(TimeSpan.FromHours(10));
        // The host looks at the cup after its end, before the test relies on its being over.
        await host.CupAsync(id);
        await server.Server.WithStoreAsync(store =>
        {
            CupDocument cup = store.Find<CupDocument>(0, id)!;
            Assert.True(cup.IsOver);
            // Saves the same finished cup under 30 numbers in a row, the first being its own. The
            // tickets are rewarded already, so none of them is a reason for a mark.
            for (int i = 0; i < 30; i++)
            {
                cup.Id = id + i;
                store.Save(cup);
                store.Save(
                    new CupTicketDocument
                    {
                        Owner = host.UserId,
                        Id = cup.Id,
                        IsRewarded = true,
                    }
                );
            }
            return 0;
        });
        long cost = 0;
        for (int time = 0; time < 2; time++)
        {
            cost = await CostAsync(server, host.UserId, request =>
                server.Server.Routes.Find("badge/badgeList")!.Run(request, new ApiTavrinRequestBadgeBadgeList())
            );
        }
        // The limit is for the whole answer and not for each cup, since the number of past cups
        // shouldn't matter.
        Assert.InRange(cost, 0, 200_000);
    }

    /// <summary>The game's tables are large, and finding out why a machine has lost takes as long as its race.</summary>
    [Theory]
    [InlineData("parameter/master")]
    [InlineData("race/pvp/resultInfo")]
    [InlineData("race/ugcBattle/resultInfo")]
    public async Task Who_asks_for_something_slow_keeps_nobody_else_waiting(string slow)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Far more clients than processors: 32 on a machine with 8. They are made before the hook
        // is set, so nothing holds them up while they join.
        TestClient[] others = await Task.WhenAll(Enumerable.Range(0, 4 * Environment.ProcessorCount).Select(_ => server.NewPlayerAsync()));
        using ManualResetEventSlim end = new();
        // The hook is used to block and not to refuse. A request for the slow path holds its
        // thread until the event is set, and then goes on as usual.
        server.Server.Frame.Refuses = path =>
        {
            if (path == slow)
                end.Wait();
            return false;
        };
        Task[] asked = [.. others.Select(other => other.CodeOfAsync(Api.Find(slow)!))];
        await Task.Delay(2000); // until they have taken every place that there is for them
        try
        {
            // If the slow requests had taken all places, this would end with a timeout instead of
            // hanging.
            await player.DoAsync<ApiTavrinResponseUserInfo>("user/info").WaitAsync(TimeSpan.FromMinutes(2));
        }
        finally
        {
            // Runs even if the check has failed. The blocked requests must be through before the
            // event and the server are disposed.
            end.Set();
            await Task.WhenAll(asked);
        }
        Array.ForEach(others, static other => other.Dispose());
    }

    /// <summary>His requests wait for each other, and all who come later behind them.</summary>
    [Fact]
    public async Task One_player_alone_doesnt_fill_the_line()
    {
        const int sent = 130,
            most = 100;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        using ManualResetEventSlim end = new();
        // Holds every request, so the line can't empty while the others arrive. After 20 seconds
        // it lets go by itself: if too few are refused, the test fails by its count and doesn't
        // hang.
        server.Server.Frame.Refuses = _ =>
        {
            if (!end.Wait(TimeSpan.FromSeconds(20)))
                end.Set();
            return false;
        };
        int refused = 0;
        // ToList sends all 130 at once, and WhenEach gives the answers as they come. Refusals come
        // first, because the accepted requests are still held.
        await foreach (Task<int> answer in Task.WhenEach(Enumerable.Range(0, sent).Select(_ => player.CodeOfAsync(Api.UserInfo)).ToList()))
        {
            if (answer.Exception?.InnerException is HttpRequestException { StatusCode: HttpStatusCode.TooManyRequests })
                refused++;
            else
                Assert.Equal(0, await answer);
            // The 30th refusal frees the 100 that were accepted. Only then can their answers
            // arrive and the loop end.
            if (refused == sent - most)
                end.Set();
        }
        Assert.Equal(sent - most, refused);
        // The player isn't shut out for good: once the line is empty, he is served again.
        Assert.Equal(0, await player.CodeOfAsync(Api.UserInfo));
    }

    /// <summary>Each takes seconds, and few run at once.</summary>
    [Fact]
    public async Task Many_searches_of_one_player_keep_no_other_waiting()
    {
        Searches searches = new();
        ConcurrentQueue<int> served = new();
        List<Task> waiting = [];
        // The outer search of player 1 is running while the four others line up. It only collects
        // their tasks and must not wait for them, as they may need the place that it holds.
        await searches.RunAsync(
            player: 1,
            Effort.Search,
            () =>
            {
                foreach (int player in new[] { 1, 1, 1, 2 })
                    waiting.Add(searches.RunAsync(player, Effort.Search, () => served.Enqueue(player), left: default));
            },
            left: default
        );
        await Task.WhenAll(waiting);
        // Player 2 asked last and is served first, because player 1 has had a turn already.
        Assert.Equal([2, 1, 1, 1], served);
    }

    /// <summary>Clients set their clocks by each answer.</summary>
    [Fact]
    public async Task Newcomers_share_the_games_tables_for_a_second()
    {
        await using TestServer server = await TestServer.StartAsync();
        using HttpClient http = new();
        // A plain HttpClient without a player, as somebody has who hasn't signed up yet.
        string first = await AskAsync("1,2,3");
        Assert.Equal(first, await AskAsync("1,2,3"));
        // Other tables give another answer, so an answer is shared only among those who ask for
        // the same ones.
        Assert.NotEqual(first, await AskAsync("4,5,6"));
        server.Wait(TimeSpan.FromSeconds(1));
        ApiTavrinResponseParameterMaster later = Json.Read<ApiTavrinResponseParameterMaster>(await AskAsync("1,2,3"))!;
        // After a second the shared answer must be made anew, or its date would set the clients'
        // clocks wrong.
        Assert.Equal(server.GetUtcNow().ToUnixTimeSeconds(), later.responseHeader.date);
        Assert.Equal([1, 2, 3], later.masterList.Select(table => table.id));

        Task<string> AskAsync(string tables) =>
            http.GetStringAsync($"{server.Server.Address}/api/parameter/master?versionIdList={tables}&serverVersion=0");
    }

    /// <summary>Players who came once; gives their numbers.</summary>
    private static Task<long[]> PopulateAsync(TestServer server, int players, Action<Request> play) =>
        server.Server.WithStoreAsync(store =>
            Enumerable
                .Range(0, players)
                .Select(_ =>
                {
                    // One request serves for the account, the new player and what he does. The
                    // array at the end makes all of this happen within the store call, as Select
                    // alone would put it off.
                    Request request = new(server.Server, store, AccountDocument.Next(store));
                    store.Save(new AccountDocument { Owner = request.UserId });
                    NewPlayer.Make(request, "Racer");
                    play(request);
                    return request.UserId;
                })
                .ToArray()
        );

    /// <summary>The memory that a piece of work takes, which doesn't depend on how busy the machine is.</summary>
    private static Task<long> CostAsync(TestServer server, long player, Action<Request> work) =>
        server.Server.WithStoreAsync(store =>
        {
            // Counts only what this thread allocates, including the Request itself. The work
            // therefore has to be done when it returns, and anything it hands to other threads is
            // missing from the result.
            long before = GC.GetAllocatedBytesForCurrentThread();
            work(new Request(server.Server, store, player));
            return GC.GetAllocatedBytesForCurrentThread() - before;
        });
}
