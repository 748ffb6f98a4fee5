/*
 * Runs a game server within the process on a simulated clock and sends it commands as a single
 * user. OpenAsync starts the server and creates the user, LoginAsync opens a session for a
 * sitting, and AskAsync carries these commands as well as those of the garage, the cups and the
 * player. Callers move time themselves through the clock's Wait and WaitUntil, so days pass as
 * fast as the server answers. The account owns its server and stops it when disposed.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server.Playing;

/// <summary>A clock that only the played days move.</summary>
internal sealed class PlayedClock(DateTimeOffset start) : TimeProvider
{
    private DateTimeOffset m_now = start;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override DateTimeOffset GetUtcNow() => m_now;

    /// <summary>
    /// The base class runs timers on real time, so they are created without a due time and stay
    /// silent however long a played day takes.
    /// </summary>
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period);

    public void Wait(double seconds) => m_now += TimeSpan.FromSeconds(seconds);

    /// <summary>
    /// Never turns back: a time already past leaves the clock where it is.
    /// </summary>
    public void WaitUntil(DateTimeOffset time) => m_now = time > m_now ? time : m_now;
}

/// <summary>An account in a world of its own, played through the same commands that clients send.</summary>
internal sealed class PlayedAccount : IAsyncDisposable
{
    private readonly GameServer m_server;
    private readonly PlayedClock m_clock;
    /// <summary>
    /// While this is empty, AskAsync takes over the session from the next answer.
    /// </summary>
    private string m_session = "",
        m_password = "";
    private long m_user_id;

    private PlayedAccount(GameServer server, PlayedClock clock) => (m_server, m_clock) = (server, clock);

    public PlayedClock Clock => m_clock;

    public WorldMaps World => m_server.World;

    public SeasonPlan Seasons => m_server.Seasons;

    /// <summary>Why the last command was refused; 0 when it was answered.</summary>
    public int Refusal { get; private set; }

    /// <summary>Whether the story has come far enough for a button.</summary>
    public bool IsOpen(int button, int clearedMap) =>
        m_server.Masters.Rows<ButtonLockMaster>().All(closed => closed.buttonId != button || closed.openedWorldMapId <= clearedMap);

    public static async Task<PlayedAccount> OpenAsync(string content, ulong seed)
    {
        // A Wednesday, so that the first weekend is near.
        PlayedClock clock = new(new DateTimeOffset(2026, 3, 4, 17, 0, 0, TimeSpan.Zero));
        PlayedAccount account = new(
            await GameServer.StartAsync(
                new ServerOptions
                {
                    Clock = clock,
                    Content = content,
                    Seed = seed,
                }
            ),
            clock
        );
        ApiTavrinResponseUserCreate made = await account.AskAsync<ApiTavrinResponseUserCreate>(
            "user/create",
            new ApiTavrinRequestUserCreate { name = "Racer", platformUserId = "0" }
        );
        account.m_user_id = made.userId;
        account.m_password = made.password;
        return account;
    }

    public async Task LoginAsync()
    {
        // Emptied first, or AskAsync would keep the old session instead of taking the one that the
        // login answers with.
        m_session = "";
        await AskAsync<ApiTavrinResponseUserLogin>("user/login", new ApiTavrinRequestUserLogin { password = m_password });
    }

    public async Task<T> AskAsync<T>(string command, ApiTavrinRequest? body = null)
        where T : ApiTavrinResponse, new()
    {
        body ??= new ApiTavrinRequest();
        body.requestHeader = new RequestHeader { userId = m_user_id, session = m_session };
        T answer = Json.Read<T>(await m_server.Frame.AnswerAsync(m_server.Routes.Find(command)!, () => body, host: ""))!;
        // Overwritten by each command, so a caller must read it before asking again. A refusal
        // isn't thrown; the answer comes back all the same.
        Refusal = answer.responseHeader.errorCode;
        if (m_session == "")
            m_session = answer.responseHeader.session;
        return answer;
    }

    public ValueTask DisposeAsync() => m_server.DisposeAsync();
}
