namespace Tavrin.Server.Playing;

/// <summary>A clock that only the played days move.</summary>
sealed class PlayedClock(DateTimeOffset start) : TimeProvider
{
    DateTimeOffset _now = start;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    public override DateTimeOffset GetUtcNow() => _now;
    public void Wait(double seconds) => _now += TimeSpan.FromSeconds(seconds);
    public void WaitUntil(DateTimeOffset time) => _now = time > _now ? time : _now;
}

/// <summary>An account in a world of its own, played through the same commands that clients send.</summary>
sealed class PlayedAccount : IAsyncDisposable
{
    readonly GameServer _server;
    readonly PlayedClock _clock;
    string _session = "", _password = "";
    long _userId;

    PlayedAccount(GameServer server, PlayedClock clock) => (_server, _clock) = (server, clock);

    public PlayedClock Clock => _clock;

    /// <summary>Why the last command was refused; 0 when it was answered.</summary>
    public int Refusal { get; private set; }

    public static async Task<PlayedAccount> OpenAsync(string content, ulong seed)
    {
        // A Wednesday, so that the first weekend is near.
        PlayedClock clock = new(new DateTimeOffset(2026, 3, 4, 17, 0, 0, TimeSpan.Zero));
        PlayedAccount account = new(await GameServer.StartAsync(new ServerOptions { Clock = clock, Content = content, Seed = seed }), clock);
        ApiTavrinResponseUserCreate made = await account.AskAsync<ApiTavrinResponseUserCreate>("user/create", new ApiTavrinRequestUserCreate { name = "Racer", platformUserId = "0" });
        (account._userId, account._password) = (made.userId, made.password);
        return account;
    }

    public async Task LoginAsync()
    {
        _session = "";
        await AskAsync<ApiTavrinResponseUserLogin>("user/login", new ApiTavrinRequestUserLogin { password = _password });
    }

    public async Task<T> AskAsync<T>(string command, ApiTavrinRequest? body = null) where T : ApiTavrinResponse, new()
    {
        body ??= new ApiTavrinRequest();
        body.requestHeader = new RequestHeader { userId = _userId, session = _session };
        T answer = Json.Read<T>(await _server.Frame.AnswerAsync(_server.Routes.Find(command)!, () => body, ""))!;
        Refusal = answer.responseHeader.errorCode;
        if (_session == "") _session = answer.responseHeader.session;
        return answer;
    }

    public ValueTask DisposeAsync() => _server.DisposeAsync();
}
