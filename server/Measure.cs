using System.Diagnostics;
using System.Net;

namespace Tavrin.Server;

/// <summary>Measures this machine: how fast the server starts and how many signed commands it answers from several connections at once.</summary>
static class Measure
{
    const int Connections = 32;
    const int Seconds = 5;

    public static async Task<int> RunAsync(ServerOptions options)
    {
        string folder = Directory.CreateTempSubdirectory("tavrin-measure").FullName;
        try
        {
            Stopwatch watch = Stopwatch.StartNew();
            await using GameServer server = await GameServer.StartAsync(options with { Listen = "http://127.0.0.1:0", Data = folder });
            Console.WriteLine($"started in {watch.ElapsedMilliseconds} ms, {(DateTimeOffset)TimeProvider.System.GetLocalNow() - Process.GetCurrentProcess().StartTime:s\\.ff} s after the process");
            foreach ((string path, Func<int, ApiTavrinRequest> request) in new (string, Func<int, ApiTavrinRequest>)[]
            {
                ("user/info", _ => new ApiTavrinRequest()),
                ("user/updateUserName", i => new ApiTavrinRequestUserUpdateUserName { name = $"n{i % 1000}" }),
                ("shop/lineup", _ => new ApiTavrinRequest()),
                ("item/itemList", _ => new ApiTavrinRequestItemItemList { category = 6 }),
            })
            {
                int[] counts = await Task.WhenAll(Enumerable.Range(0, Connections).Select(_ => Task.Run(() => CallAsync(server.Address, path, request))));
                Console.WriteLine($"{path,-22} {counts.Sum() / Seconds,7:N0} a second from {Connections} connections");
            }
            return 0;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static async Task<int> CallAsync(string address, string path, Func<int, ApiTavrinRequest> make)
    {
        using HttpClient http = new(new SocketsHttpHandler { UseProxy = false }) { DefaultRequestVersion = HttpVersion.Version11 };
        ApiTavrinResponseUserCreate account = await SendAsync<ApiTavrinResponseUserCreate>(http, $"{address}/api/user/create", new ApiTavrinRequestUserCreate { name = "Racer" });
        Stopwatch watch = Stopwatch.StartNew();
        int count = 0;
        for (; watch.Elapsed.TotalSeconds < Seconds; count++)
        {
            ApiTavrinRequest request = make(count);
            request.requestHeader = new RequestHeader { userId = account.userId, session = account.responseHeader.session };
            ApiTavrinResponse answer = await SendAsync<ApiTavrinResponse>(http, $"{address}/api/{path}", request);
            if (answer.responseHeader.errorCode != 0)
            {
                throw new InvalidOperationException($"{path}: {answer.responseHeader.errorCode} {answer.responseHeader.message}");
            }
        }
        return count;
    }

    static async Task<T> SendAsync<T>(HttpClient http, string address, ApiTavrinRequest request) where T : ApiTavrinResponse, new()
    {
        using HttpResponseMessage answer = await http.PostAsync(address, new ByteArrayContent(HTTPSignature.InsertSignature(Json.WriteBytes(request))!));
        return Json.Read<T>(await answer.Content.ReadAsByteArrayAsync())!;
    }
}
