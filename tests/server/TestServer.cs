using Tavrin.Protocol.Commands;
using Tavrin.Server;

namespace Tavrin.Tests.Server;

/// <summary>A server with its data in memory and a clock that only the test moves.</summary>
internal sealed class TestServer : TimeProvider, IAsyncDisposable
{
    public static string Content { get; } = FindContent();

    // A Wednesday at noon.
    private DateTimeOffset _now = new(2026, 3, 4, 12, 0, 0, TimeSpan.Zero);

    private readonly MirroredTables m_tables = new();

    public GameServer Server { get; private set; } = null!;

    public static async Task<TestServer> StartAsync(string data = "")
    {
        TestServer test = new();
        test.Server = await GameServer.StartAsync(
            new ServerOptions
            {
                Clock = test,
                Seed = 7,
                Content = Content,
                Data = data,
            }
        );
        test.Server.Frame.Answered = test.m_tables.Look;
        return test;
    }

    /// <summary>A tune that a station may play.</summary>
    public int Music => Server.Masters.Rows<Protocol.Master.BgmMaster>().First(music => music.flag == 1).bgmId;

    /// <summary>Places on the map where nobody has a station.</summary>
    public async Task<int[]> FreePlacesAsync()
    {
        using HttpClient http = new();
        string free = await http.GetStringAsync($"{Server.Address}/symbols/empty_symbol");
        return [.. free[1..^1].Split(',').Select(place => int.Parse(place.Split(':')[1]))];
    }

    /// <summary>A station of the player's own, at the first free place if none is given; gives its id.</summary>
    public async Task<long> FoundStationAsync(TestClient keeper, int? place = null, string name = "Test station") =>
        (
            await keeper.DoAsync<ApiTavrinResponseUgcStationCreate>(
                "ugc/station/create",
                new ApiTavrinRequestUgcStationCreate
                {
                    symbolId = place ?? (await FreePlacesAsync())[0],
                    symbolIconId = 20000,
                    name = name,
                    bgmId = Music,
                }
            )
        ).stationId;

    public Task<TestClient> NewPlayerAsync() => TestClient.NewPlayerAsync(Server.Address);

    public override DateTimeOffset GetUtcNow() => _now;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    /// <summary>The server does nothing by itself that a test doesn't expect.</summary>
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period);

    /// <summary>Puts something into a player's hands.</summary>
    public Task GiveAsync(TestClient player, int itemId, long quantity) =>
        Server.WithStoreAsync(store =>
        {
            new Request(Server, store, player.UserId).Ledger.Give(itemId, quantity);
            return true;
        });

    /// <summary>Lets a player have raced for weeks.</summary>
    public Task TeachAsync(TestClient player, int experience) =>
        Server.WithStoreAsync(store => new Request(Server, store, player.UserId).Service<Experience>().Add(experience));

    public void Wait(TimeSpan time) => _now += time;

    public async ValueTask DisposeAsync()
    {
        await Server.DisposeAsync();
        Assert.Empty(m_tables.Missing); // each wants its line in client/gamedata/user/changes.tsv
    }

    private static string FindContent()
    {
        for (DirectoryInfo? folder = new(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            string content = Path.Combine(folder.FullName, "build", "content");
            if (File.Exists(Path.Combine(content, "server", "master", "versions.json")))
                return content;
        }
        throw new DirectoryNotFoundException("There is no content: run tools/content first");
    }
}
