/*
 * Starts a server on a temporary folder, fills it with players and prints what it achieves.
 * RunAsync sets the order: start, PopulateAsync, warming up, WeighAsync for each command alone,
 * then the mix on many connections between two runs against BareServer. LoadAsync takes a function
 * that opens a connection and gives back another that asks once; PlayAsync and AskAsync both have
 * this form, so both servers go through the same loop. Servers and askers share one process, so
 * processor time and memory cover both sides.
 */
using System.Diagnostics;
using System.Net;
using Microsoft.Data.Sqlite;
using Tavrin.Server.Account;

namespace Tavrin.Server;

/// <summary>Measures this machine: how fast the server starts, and how many commands it answers with a world full of players.</summary>
internal static class Measure
{
    /// <summary>
    /// Holds for the game and the bare server alike, or their rates couldn't be compared.
    /// </summary>
    private const int Connections = 32;
    private const int Usual = 1000;
    private static readonly TimeSpan s_warm_up = TimeSpan.FromSeconds(15),
        s_while = TimeSpan.FromSeconds(10);

    /// <summary>What players do while they play; each stands as often as it is sent.</summary>
    private static readonly (string Path, Func<Account, int, ApiTavrinRequest> Body)[] s_mix =
    [
        ("user/info", (_, _) => new ApiTavrinRequest()),
        ("user/info", (_, _) => new ApiTavrinRequest()),
        ("badge/badgeList", (_, _) => new ApiTavrinRequest()),
        ("item/itemList", (_, _) => new ApiTavrinRequestItemItemList { category = 6 }),
        ("user/updateUserName", (_, i) => new ApiTavrinRequestUserUpdateUserName { name = $"n{i % 1000}" }),
        ("shop/lineup", (_, _) => new ApiTavrinRequest()),
        ("season/info", (_, _) => new ApiTavrinRequest()),
        ("mission/missionList", (_, _) => new ApiTavrinRequestMissionMissionList { campaignId = 100001 }),
        ("race/practice/entryRace", (account, i) => new ApiTavrinRequestRacePracticeEntryRace
            {
                machineId = account.Machine,
                raceUniqueId = $"practice:{1001 + i % 9}",
                practiceRaceType = 2,
            }),
        ("machine/machineList", (_, _) => new ApiTavrinRequest()),
        ("team/simple/searchConditions", (_, _) => new ApiTavrinRequestTeamSimpleSearchConditions
            {
                policy = -1,
                status = -1,
                region = -1,
            }),
        ("ugc/station/list/kind", (_, i) => new ApiTavrinRequestUgcStationListByKind { kind = 1 + i % 5, limit = 20 }),
    ];

    /// <summary>
    /// Who a connection plays as. Until user/create has answered, id and session are empty, and
    /// Machine is 0 until the kit has been opened.
    /// </summary>
    private sealed record Account(uint Id, string Session, long Machine);

    /// <summary>
    /// Gives 0 when everything ran. A command that answers with an error throws and ends the
    /// measurement.
    /// </summary>
    public static async Task<int> RunAsync(ServerOptions options, int players)
    {
        string folder = Directory.CreateTempSubdirectory("tavrin-measure").FullName;
        try
        {
            var watch = Stopwatch.StartNew();
            // Port 0 lets the system choose a free one, which server.Address then tells. The data
            // folder is replaced, so the one in the options isn't touched.
            await using GameServer server = await GameServer.StartAsync(options with { Listen = "http://127.0.0.1:0", Data = folder });
            // The second figure counts from the start of the process and so includes what ran
            // before the watch, such as loading the runtime.
            Console.WriteLine(
                $"started in {watch.ElapsedMilliseconds} ms, {(DateTimeOffset)TimeProvider.System.GetLocalNow() - Process.GetCurrentProcess().StartTime:s\\.ff} s after the process"
            );
            // Zero or less means the usual number.
            players = players > 0 ? players : Usual;
            watch.Restart();
            int teams = await PopulateAsync(server, players);
            Console.WriteLine(
                $"{players:N0} players and {teams:N0} teams made in {watch.Elapsed.TotalSeconds:N0} s, {new DirectoryInfo(folder).GetFiles().Sum(file => file.Length) / 1_000_000} MB"
            );

            // Started after the size was printed, so bare.db isn't counted in it.
            await using BareServer bare = await BareServer.StartAsync(Path.Combine(folder, "bare.db"));
            // The results are dropped. These rounds let the runtime compile and optimise the code,
            // which would otherwise weigh on the measured times.
            await LoadAsync(s_warm_up, number => PlayAsync(server.Address, number));
            await LoadAsync(s_warm_up / 10, _ => bare.AskAsync());
            await WeighAsync(server.Address);
            Console.WriteLine($"On {Connections} connections, the asking side's processor time among it:");
            // Others use the machine as well, so what is compared is measured in turns.
            Load before = await LoadAsync(s_while / 4, _ => bare.AskAsync()),
                load = await LoadAsync(s_while, number => PlayAsync(server.Address, number)),
                after = await LoadAsync(s_while / 4, _ => bare.AskAsync());
            // The mean of the runs before and after evens out a machine that gets busier or
            // quieter meanwhile. With 20,000 and 16,000 for the bare server and 6,000 for the mix,
            // the share printed is 1 : 3.0.
            double rate = (before.Rate + after.Rate) / 2;
            Console.WriteLine($"  mixed commands      {load}");
            Console.WriteLine($"  bare server before  {before}");
            Console.WriteLine($"  bare server after   {after}");
            Console.WriteLine($"  share of the bare one: 1 : {rate / load.Rate:N1}");
            foreach (
                IGrouping<string, (string Path, double Taken)> command in load.Times.GroupBy(time => time.Path).OrderBy(one => one.Key)
            )
                Console.WriteLine($"  {command.Key, -30} {Load.Describe(command.Select(time => time.Taken))}");
            return 0;
        }
        finally
        {
            // Both servers are declared inside the try, so they are disposed before this runs and
            // no longer hold their files open.
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>What each command costs by itself. Unlike the times this holds on a busy machine, too.</summary>
    private static async Task WeighAsync(string address)
    {
        // Rounds that are counted; as many run before them uncounted.
        const int Times = 200;
        using HttpClient http = NewClient();
        Account account = await BeginAsync(http, address);
        foreach ((string path, Func<Account, int, ApiTavrinRequest> body) in s_mix.DistinctBy(command => command.Path))
        {
            TimeSpan before = default;
            long memory = 0;
            // Rounds -200 to -1 only warm up, and the readings start at 0. The body gets i +
            // Times, 0 to 399, because some bodies use a remainder: -1 % 9 is -1 and would ask for
            // practice:1000, below the first one used, 1001.
            for (int i = -Times; i < Times; i++)
            {
                if (i == 0)
                {
                    before = Process.GetCurrentProcess().TotalProcessorTime;
                    // The precise count also covers what threads have allocated but not yet
                    // reported. It is slower, but is taken outside the counted rounds.
                    memory = GC.GetTotalAllocatedBytes(precise: true);
                }
                await SendAsync<ApiTavrinResponse>(http, address, path, account, body(account, i + Times));
            }
            Console.WriteLine(
                $"  {path, -30} {(Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds / Times:N2} ms of processor time, {(GC.GetTotalAllocatedBytes(precise: true) - memory) / Times / 1000:N0} KB"
            );
        }
    }

    /// <summary>
    /// The result of one run: an entry in Times for each answer, and the time, processor time and
    /// allocated bytes of the whole process meanwhile. The figures are divided by the number of
    /// answers, so there has to be at least one.
    /// </summary>
    private sealed record Load(List<(string Path, double Taken)> Times, TimeSpan Time, TimeSpan Processor, long Memory)
    {
        /// <summary>
        /// Divides by the time that really passed, which is a little more than was asked for, as
        /// the last requests are waited for.
        /// </summary>
        public double Rate => Times.Count / Time.TotalSeconds;

        public override string ToString() =>
            $"{Rate, 7:N0} a second, {Processor.TotalMilliseconds / Times.Count:N2} ms of processor time and {Memory / Times.Count / 1000:N0} KB each; "
            + Describe(Times.Select(time => time.Taken));

        /// <summary>
        /// Needs at least one time. The middle is the entry at half the length, for an even count
        /// the upper of the two.
        /// </summary>
        public static string Describe(IEnumerable<double> milliseconds)
        {
            double[] sorted = [.. milliseconds.Order()];
            // Of 2,000 sorted times, index 1,998 is taken, the last but one. Up to 1,000 times the
            // index is that of the last entry, so this figure equals the longest.
            return $"middle {sorted[sorted.Length / 2], 5:N1} ms, slowest of 1,000 {sorted[sorted.Length * 999 / 1000], 6:N1}, longest {sorted[^1], 6:N1}";
        }
    }

    /// <summary>Asks on all connections at once, as fast as answers come.</summary>
    /// <param name="begin">Opens a connection; what it gives asks once, and tells what.</param>
    private static async Task<Load> LoadAsync(TimeSpan time, Func<int, Task<Func<int, Task<string>>>> begin)
    {
        // All connections are opened, accounts included, before the first reading, so that
        // preparing them isn't measured. Each gets its number from 0 on.
        Func<int, Task<string>>[] connections = await Task.WhenAll(Enumerable.Range(0, Connections).Select(begin));
        TimeSpan before = Process.GetCurrentProcess().TotalProcessorTime;
        long memory = GC.GetTotalAllocatedBytes();
        var watch = Stopwatch.StartNew();
        // Each loop fills a list of its own, so no lock disturbs the measuring; the lists are
        // joined when all have ended.
        List<(string, double)>[] times = await Task.WhenAll(connections.Select(ask => Task.Run(() => RepeatAsync(ask))));
        return new Load(
            [.. times.SelectMany(taken => taken)],
            watch.Elapsed,
            Process.GetCurrentProcess().TotalProcessorTime - before,
            GC.GetTotalAllocatedBytes() - memory
        );

        async Task<List<(string, double)>> RepeatAsync(Func<int, Task<string>> ask)
        {
            List<(string, double)> taken = [];
            // Looked at between requests only: one that is under way when the time ends is still
            // awaited and counted.
            while (watch.Elapsed < time)
            {
                long sent = Stopwatch.GetTimestamp();
                // The number of answers so far serves as the index of the request, so each
                // connection counts from 0.
                string path = await ask(taken.Count);
                taken.Add((path, Stopwatch.GetElapsedTime(sent).TotalMilliseconds));
            }
            return taken;
        }
    }

    /// <summary>Players who have chosen their kit; one in ten leads a team.</summary>
    private static async Task<int> PopulateAsync(GameServer server, int players)
    {
        // Players made in one go with the store. With 120 players the rounds cover 0 to 49, 50 to
        // 99 and 100 to 119.
        const int Together = 50;
        int teams = 0;
        for (int first = 0; first < players; first += Together)
        {
            teams += await server.WithStoreAsync(store =>
            {
                int founded = 0;
                for (int i = first; i < Math.Min(players, first + Together); i++)
                {
                    // Starts as user 0, since the number of the new player is only drawn from the
                    // store in the next line. Become has to follow before anything is made for
                    // him.
                    Request request = new(server, store, 0);
                    AccountDocument account = new() { Owner = AccountDocument.Next(store) };
                    store.Save(account);
                    request.Become(account.Owner);
                    NewPlayer.Make(request, "Stored");
                    // Runs the command on this request directly, without HTTP, so no session or
                    // signature is needed.
                    server.Routes.Find("tutorial/machineSelect")!.Run(request, new ApiTavrinRequestTutorialMachineSelect { selectId = 1 });
                    // Players 0, 10, 20 and so on go on to found a team: 1,000 players make 100
                    // teams.
                    if (i % 10 != 0)
                        continue;
                    request.Ledger.Give(Definitions.Item.MONEY_COIN, 100_000);
                    server
                        .Routes.Find("team/create")!
                        .Run(
                            request,
                            new ApiTavrinRequestTeamCreate
                            {
                                name = $"Team {i}",
                                shortName = "TST",
                                emblem = "Emblem101",
                            }
                        );
                    founded++;
                }
                return founded;
            });
        }
        return teams;
    }

    /// <summary>
    /// Opens a connection with a client and a new account of its own. Its number shifts where it
    /// starts in the mix, so that not all send the same command at once: with twelve entries,
    /// connection 3 starts at the fourth and comes round to the first at its tenth request.
    /// </summary>
    private static async Task<Func<int, Task<string>>> PlayAsync(string address, int number)
    {
        HttpClient http = NewClient();
        Account account = await BeginAsync(http, address);
        return async i =>
        {
            (string path, Func<Account, int, ApiTavrinRequest> body) = s_mix[(i + number) % s_mix.Length];
            await SendAsync<ApiTavrinResponse>(http, address, path, account, body(account, i));
            return path;
        };
    }

    /// <summary>The same web server and database with nothing of the game: it writes one row a request.</summary>
    private sealed class BareServer(WebApplication host, SqliteConnection database) : IAsyncDisposable
    {
        public static async Task<BareServer> StartAsync(string file)
        {
            // Without pooling, disposing the connection really closes the file. A pooled one would
            // stay open and could keep the folder from being deleted.
            SqliteConnection database = new($"Data Source={file};Pooling=False");
            database.Open();
            using SqliteCommand prepare = database.CreateCommand();
            // With these settings SQLite appends to a log and doesn't wait for the disk at every
            // commit, so the rate isn't mainly that of flushing.
            prepare.CommandText =
                "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; CREATE TABLE line (id INTEGER PRIMARY KEY, body BLOB)";
            prepare.ExecuteNonQuery();
            SqliteCommand write = database.CreateCommand();
            write.CommandText = "INSERT INTO line (body) VALUES ($body)";
            SqliteParameter parameter = write.Parameters.AddWithValue("$body", Array.Empty<byte>());
            // The empty builder brings no web server, configuration or logging, hence the explicit
            // Kestrel below.
            WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
            builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
            WebApplication host = builder.Build();
            host.Run(async context =>
            {
                // Needs a request that states its length, as the byte content sent by AskAsync
                // does.
                byte[] body = new byte[(int)context.Request.ContentLength!];
                await context.Request.Body.ReadExactlyAsync(body);
                // All requests share one connection and one parameter. Setting the value and
                // inserting must stay together, or a request could write the body of another.
                lock (write)
                {
                    parameter.Value = body;
                    write.ExecuteNonQuery();
                }
                // Sends back what came, so the answer is as long as the question.
                await context.Response.Body.WriteAsync(body);
            });
            await host.StartAsync();
            return new BareServer(host, database);
        }

        /// <summary>
        /// There is nothing to wait for here; the finished task only gives it the form LoadAsync
        /// expects. The address is read from host.Urls, which holds the chosen port once the host
        /// has started.
        /// </summary>
        public Task<Func<int, Task<string>>> AskAsync()
        {
            HttpClient http = NewClient();
            byte[] body = new byte[200];
            return Task.FromResult<Func<int, Task<string>>>(async _ =>
            {
                using HttpResponseMessage response = await http.PostAsync(host.Urls.First(), new ByteArrayContent(body));
                await response.Content.ReadAsByteArrayAsync();
                return "bare";
            });
        }

        public async ValueTask DisposeAsync()
        {
            // The host goes first, so that no request is still writing when the database closes.
            await host.DisposeAsync();
            database.Dispose();
        }
    }

    /// <summary>
    /// Each client has a handler of its own and thus its own connections; sharing one would mix
    /// them. HTTP/1.1 carries one request at a time on a connection, and no proxy comes between on
    /// the way to the local address.
    /// </summary>
    private static HttpClient NewClient() =>
        new(new SocketsHttpHandler { UseProxy = false }) { DefaultRequestVersion = HttpVersion.Version11 };

    /// <summary>
    /// Makes a player over HTTP as a client would: create, choose the kit, open it, then ask for
    /// the machine. Each step needs the one before.
    /// </summary>
    private static async Task<Account> BeginAsync(HttpClient http, string address)
    {
        ApiTavrinResponseUserCreate made = await SendAsync<ApiTavrinResponseUserCreate>(
            http,
            address,
            "user/create",
            new Account(0, Session: "", 0),
            new ApiTavrinRequestUserCreate { name = "Racer" }
        );
        Account account = new(made.userId, made.responseHeader.session, 0);
        await SendAsync<ApiTavrinResponse>(
            http,
            address,
            "tutorial/machineSelect",
            account,
            new ApiTavrinRequestTutorialMachineSelect { selectId = 1 }
        );
        // Opens the chosen kit. This makes the machine, so it must come before the list below,
        // whose first entry is taken as the one to race with.
        await SendAsync<ApiTavrinResponse>(
            http,
            address,
            "item/consume",
            account,
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = Definitions.Item.DEFAULT_MACHINE_1_ITEM_ID,
                        rarity = 1,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        return account with
        {
            Machine = (
                await SendAsync<ApiTavrinResponseMachineMachineList>(http, address, "machine/machineList", account, new ApiTavrinRequest())
            )
                .machineList[0]
                .machineId,
        };
    }

    private static async Task<T> SendAsync<T>(HttpClient http, string address, string path, Account account, ApiTavrinRequest request)
        where T : ApiTavrinResponse, new()
    {
        // Written anew for every request, each with its own nonce. It has to be complete before
        // the request is turned into bytes, as the signature is put into those.
        request.requestHeader = new RequestHeader
        {
            userId = account.Id,
            session = account.Session,
            appVer = RequestHeader.OldestVersion,
            nonce = Secrets.Nonce(),
        };
        using HttpResponseMessage response = await http.PostAsync(
            $"{address}/api/{path}",
            new ByteArrayContent(HTTPSignature.InsertSignature(Json.WriteBytes(request))!)
        );
        T answer = Json.Read<T>(await response.Content.ReadAsByteArrayAsync())!;
        // Errors are told in the body, so the code there decides. Throwing keeps refusals, which
        // may be quicker than real answers, from being counted among the times.
        return answer.responseHeader.errorCode == 0
            ? answer
            : throw new InvalidOperationException($"{path}: {answer.responseHeader.errorCode} {answer.responseHeader.message}");
    }
}
