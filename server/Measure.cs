using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using Tavrin.Server.Account;

namespace Tavrin.Server;

/// <summary>Measures this machine: how fast the server starts, and how many commands it answers with a world full of players.</summary>
internal static class Measure
{
    private const int Connections = 32,
        Seconds = 8;
    private const int Usual = 1000;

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

    private sealed record Account(uint Id, string Session, long Machine);

    public static async Task<int> RunAsync(ServerOptions options, int players)
    {
        string folder = Directory.CreateTempSubdirectory("tavrin-measure").FullName;
        try
        {
            var watch = Stopwatch.StartNew();
            await using GameServer server = await GameServer.StartAsync(options with { Listen = "http://127.0.0.1:0", Data = folder });
            Console.WriteLine(
                $"started in {watch.ElapsedMilliseconds} ms, {(DateTimeOffset)TimeProvider.System.GetLocalNow() - Process.GetCurrentProcess().StartTime:s\\.ff} s after the process"
            );
            players = players > 0 ? players : Usual;
            watch.Restart();
            int teams = await PopulateAsync(server, players);
            Console.WriteLine(
                $"{players:N0} players and {teams:N0} teams made in {watch.Elapsed.TotalSeconds:N0} s, {new DirectoryInfo(folder).GetFiles().Sum(file => file.Length) / 1_000_000} MB"
            );

            await WeighAsync(server.Address);
            ConcurrentDictionary<string, ConcurrentBag<double>> times = new();
            TimeSpan before = Process.GetCurrentProcess().TotalProcessorTime;
            int[] counts = await Task.WhenAll(
                Enumerable.Range(0, Connections).Select(number => Task.Run(() => PlayAsync(server.Address, number, times)))
            );
            TimeSpan used = Process.GetCurrentProcess().TotalProcessorTime - before;
            Console.WriteLine(
                $"{counts.Sum() / Seconds:N0} mixed commands a second on {Connections} connections; {used.TotalMilliseconds / counts.Sum():N2} ms of processor time each, the asking side's among them"
            );
            Write("all", times.SelectMany(command => command.Value));
            foreach ((string path, ConcurrentBag<double> taken) in times.OrderBy(command => command.Key, StringComparer.Ordinal))
                Write(path, taken);
            return 0;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>What each command costs by itself. Unlike the times this holds on a busy machine, too.</summary>
    private static async Task WeighAsync(string address)
    {
        const int Times = 200;
        using HttpClient http = new(new SocketsHttpHandler { UseProxy = false }) { DefaultRequestVersion = HttpVersion.Version11 };
        Account account = await BeginAsync(http, address);
        foreach ((string path, Func<Account, int, ApiTavrinRequest> body) in s_mix.DistinctBy(command => command.Path))
        {
            TimeSpan before = default;
            for (int i = -Times; i < Times; i++)
            {
                if (i == 0)
                    before = Process.GetCurrentProcess().TotalProcessorTime;
                await SendAsync<ApiTavrinResponse>(http, address, path, account, body(account, i + Times));
            }
            Console.WriteLine(
                $"  {path, -30} {(Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds / Times:N2} ms of processor time"
            );
        }
    }

    private static void Write(string name, IEnumerable<double> milliseconds)
    {
        double[] sorted = [.. milliseconds.Order()];
        Console.WriteLine(
            $"  {name, -30} {sorted.Length, 7:N0}: middle {sorted[sorted.Length / 2], 6:N1} ms, 99 % below {sorted[sorted.Length * 99 / 100], 6:N1}, longest {sorted[^1], 6:N1}"
        );
    }

    /// <summary>Players who have chosen their kit; one in ten leads a team.</summary>
    private static async Task<int> PopulateAsync(GameServer server, int players)
    {
        const int Together = 50;
        int teams = 0;
        for (int first = 0; first < players; first += Together)
        {
            teams += await server.WithStoreAsync(store =>
            {
                int founded = 0;
                for (int i = first; i < Math.Min(players, first + Together); i++)
                {
                    Request request = new(server, store, 0, "");
                    AccountDocument account = new() { Owner = AccountDocument.Next(store) };
                    store.Save(account);
                    request.Become(account.Owner);
                    NewPlayer.Make(request, "Stored");
                    server.Routes.Find("tutorial/machineSelect")!.Run(request, new ApiTavrinRequestTutorialMachineSelect { selectId = 1 });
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

    private static async Task<int> PlayAsync(string address, int number, ConcurrentDictionary<string, ConcurrentBag<double>> times)
    {
        using HttpClient http = new(new SocketsHttpHandler { UseProxy = false }) { DefaultRequestVersion = HttpVersion.Version11 };
        Account account = await BeginAsync(http, address);
        var watch = Stopwatch.StartNew();
        int count = 0;
        for (; watch.Elapsed.TotalSeconds < Seconds; count++)
        {
            (string path, Func<Account, int, ApiTavrinRequest> body) = s_mix[(count + number) % s_mix.Length];
            long sent = Stopwatch.GetTimestamp();
            await SendAsync<ApiTavrinResponse>(http, address, path, account, body(account, count));
            times.GetOrAdd(path, _ => []).Add(Stopwatch.GetElapsedTime(sent).TotalMilliseconds);
        }
        return count;
    }

    private static async Task<Account> BeginAsync(HttpClient http, string address)
    {
        ApiTavrinResponseUserCreate made = await SendAsync<ApiTavrinResponseUserCreate>(
            http,
            address,
            "user/create",
            new Account(0, "", 0),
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
        request.requestHeader = new RequestHeader
        {
            userId = account.Id,
            session = account.Session,
            nonce = Secrets.Nonce(),
        };
        using HttpResponseMessage response = await http.PostAsync(
            $"{address}/api/{path}",
            new ByteArrayContent(HTTPSignature.InsertSignature(Json.WriteBytes(request))!)
        );
        T answer = Json.Read<T>(await response.Content.ReadAsByteArrayAsync())!;
        return answer.responseHeader.errorCode == 0
            ? answer
            : throw new InvalidOperationException($"{path}: {answer.responseHeader.errorCode} {answer.responseHeader.message}");
    }
}
