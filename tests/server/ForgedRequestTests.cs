using System.Net;
using System.Net.Sockets;
using System.Text;
using Microsoft.AspNetCore.Connections;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

/// <summary>Numbers that no client would send bring nobody anything.</summary>
public class ForgedRequestTests
{
    private const int Coins = 60200100;

    /// <summary>Item 23100700 with this rarity would have the same key as the coins.</summary>
    private const int Package = 23100700,
        CoinsAsRarity = (Coins - Package) * 10 + 1;

    [Fact]
    public async Task A_rarity_cannot_name_another_item()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long before = await player.CoinsAsync();
        await player.CallAsync<ApiTavrinResponseItemSellItem>(
            "item/sellItem",
            new ApiTavrinRequestItemSellItem
            {
                sellItemList =
                [
                    new SimpleItem
                    {
                        itemId = Package,
                        quantity = 900,
                        rarity = CoinsAsRarity,
                    },
                ],
            }
        );
        Assert.NotEqual(0, player.Code);
        await player.CallAsync<ApiTavrinResponseItemConsume>(
            "item/consume",
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = Package,
                        consumeQuantity = 1,
                        rarity = CoinsAsRarity,
                    },
                ],
            }
        );
        Assert.NotEqual(0, player.Code);
        Assert.Equal(before, await player.CoinsAsync());
        Assert.Empty(
            (
                await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList { category = 1 })
            ).itemList
        );
    }

    /// <summary>Nothing of the body was sent yet: the announcement alone is refused.</summary>
    [Fact]
    public async Task An_announced_giant_is_refused_unread()
    {
        await using TestServer server = await TestServer.StartAsync();
        Uri address = new(server.Server.Address);
        using TcpClient stranger = new(address.Host, address.Port);
        NetworkStream stream = stranger.GetStream();
        await stream.WriteAsync(
            Encoding.ASCII.GetBytes($"POST /api/user/login HTTP/1.1\r\nHost: {address.Authority}\r\nContent-Length: 1900000000\r\n\r\n")
        );
        byte[] answer = new byte[64];
        Assert.StartsWith("HTTP/1.1 413", Encoding.ASCII.GetString(answer, 0, await stream.ReadAsync(answer)));
    }

    [Fact]
    public async Task A_list_with_a_hole_is_no_request()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.CallAsync<ApiTavrinResponseItemConsume>("item/consume", new ApiTavrinRequestItemConsume { consumeItemList = [null!] });
        Assert.Equal(ErrorCode.VALIDATION_ERROR, player.Code);
    }

    [Fact]
    public async Task A_request_without_a_head_is_answered()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient stranger = new(server.Server.Address);
        byte[] answer = await stranger.SendAsync("user/moneyInfo", """{"requestHeader":null}"""u8.ToArray());
        Assert.Equal(0, Json.Read<ApiTavrinResponseUserMoneyInfo>(answer)!.responseHeader.errorCode);
    }

    /// <summary>A stranger who begins a thousand large requests and ends none would take the memory of all others.</summary>
    [Theory]
    [InlineData("api/user/login", 30)]
    [InlineData("consent/consent_infos", 30)]
    [InlineData("api/user/login", 300, true)]
    public async Task Half_sent_requests_are_few(string path, int many, bool looksLikeMany = false)
    {
        const int size = 900_000;
        await using TestServer server = await TestServer.StartAsync();
        Uri address = new(server.Server.Address);
        string token = server.Server.Consent.NewToken();
        List<TcpClient> strangers = [.. Enumerable.Range(0, many).Select(_ => new TcpClient(address.Host, address.Port))];
        // All at once: the server doesn't wait long for the rest.
        Task<string> first = await Task.WhenAny(strangers.Select((stranger, i) => BeginAsync(stranger, looksLikeMany ? i : 0)));
        Assert.Equal("HTTP/1.1 429", await first);
        using TestClient player = await server.NewPlayerAsync();
        strangers.ForEach(stranger => stranger.Dispose());

        async Task<string> BeginAsync(TcpClient stranger, int machine)
        {
            NetworkStream stream = stranger.GetStream();
            await stream.WriteAsync(
                Encoding.ASCII.GetBytes(
                    $"POST /{path} HTTP/1.1\r\nHost: {address.Authority}\r\nX-Forwarded-For: 10.0.{machine / 200}.{machine % 200}\r\n"
                        + $"Authorization: Bearer {token}\r\nContent-Length: {size}\r\n\r\n{{"
                )
            );
            byte[] begin = new byte[12];
            return Encoding.ASCII.GetString(begin, 0, await stream.ReadAtLeastAsync(begin, begin.Length, throwOnEndOfStream: false));
        }
    }

    /// <summary>Each takes a file of the server's process, which ends when none is left.</summary>
    [Theory]
    [InlineData("203.0.113.9", "203.0.113.7")]
    [InlineData("2001:db8::9", "2001:db8::7")] // a neighbour in one network
    public async Task Nobody_takes_all_connections(string proxy, string stranger)
    {
        int open = 0;
        TaskCompletionSource end = new();
        ConnectionDelegate door = new Callers(IPAddress.Parse(proxy)).Limit(async _ =>
        {
            open++;
            await end.Task;
        });
        List<Task> calls = [.. Enumerable.Range(0, 1000).Select(_ => CallAsync(stranger))];
        Assert.InRange(open, 100, 500);
        int before = open;
        calls.Add(CallAsync("198.51.100.8"));
        Assert.Equal(before + 1, open);
        calls.AddRange(Enumerable.Range(0, 1000).Select(_ => CallAsync(proxy))); // which is many
        Assert.Equal(before + 1001, open);
        end.SetResult();
        await Task.WhenAll(calls);
        await CallAsync(stranger);
        Assert.Equal(before + 1002, open);

        Task CallAsync(string from) => door(new DefaultConnectionContext { RemoteEndPoint = new IPEndPoint(IPAddress.Parse(from), 50000) });
    }
}
