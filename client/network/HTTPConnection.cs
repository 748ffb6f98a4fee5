using System.Runtime.CompilerServices;
using Tavrin.Protocol;

namespace Tavrin.Client.Network;

/// <summary>
/// One call to the game server. Attach listeners right after enqueuing: they are called in later frames. A call that is dropped
/// without an answer raises OnIgnored only, but is complete too, so whoever awaits it goes on.
/// </summary>
public sealed class HTTPConnection : IWait
{
    public enum State
    {
        WAIT = 0,
        CONNECT = 1,
        ERROR = 2,
        COMPLETE = 3,
        DEFERED = 4, // the player is being asked whether to try again
    }

    private int m_result = ErrorCode.ERROR_RESULT;
    private Action? m_continuations;

    public string Command { get; internal set; } = "";
    public ApiTavrinRequest? Request { get; internal set; }
    public ApiTavrinResponse? Response { get; internal set; }
    public State CurrentState { get; internal set; }
    public int RetryCount { get; internal set; }

    /// <summary>Made again after a new login: another one wouldn't help.</summary>
    internal bool IsReplayed { get; set; }

    /// <summary>The answer was known already and nothing was sent.</summary>
    public bool UseCachedResponse { get; internal set; }
    public bool IsNetworkError { get; internal set; }
    public bool IsIgnored { get; internal set; }

    /// <summary>The game looks for news by itself: the player goes on meanwhile, and his taps count.</summary>
    public bool IsUnawaited { get; set; }

    /// <summary>Brings up to date what the game has already: a refusal is tried again once, and then isn't told, for the old contents
    /// serve until the next refresh. Where nobody waits for it, a dead line isn't told either.</summary>
    public bool IsRefresh { get; set; }

    /// <summary>For what no player has asked for: told in place of the question whether to try again.</summary>
    internal Action? OnDeadLine { get; set; }

    /// <summary>The game looks for news every few seconds: the player neither waits for it nor hears of a dead line.</summary>
    public void AskInPassing()
    {
        IsUnawaited = true;
        OnDeadLine ??= static () => { };
    }

    /// <summary>Whoever called tells the player of the refusal in words of its own.</summary>
    public bool IsToldByCaller { get; set; }

    /// <summary>Any error of this call leads back to the title.</summary>
    public bool IsForceBackToTitleOnError { get; set; }

    /// <summary>What the result was before a listener declared the call a success; 0 if none did.</summary>
    public int ResultOnForcedSuccess { get; private set; }

    public ConnectionCustomEvent<Action<HTTPConnection>> OnComplete { get; } = new("OnComplete");
    public ConnectionCustomEvent<Action<HTTPConnection>> OnSuccess { get; } = new("OnSuccess");
    public ConnectionCustomEvent<Action<HTTPConnection>> OnError { get; } = new("OnError");
    public ConnectionCustomEvent<Action<HTTPConnection>> OnIgnored { get; } = new("OnIgnored");

    /// <summary>Before the outcome is judged: a listener may still call ForceSuccess.</summary>
    public ConnectionCustomEvent<Action<HTTPConnection>> OnInterruptError { get; } = new("OnInterruptError");

    /// <summary>A record of the sender's that takes the answer.</summary>
    internal ApiTavrinResponse? GivenResponse { get; init; }
    internal Type ResponseType { get; init; } = typeof(ApiTavrinResponse);
    internal int ServerVersion { get; set; }
    internal Func<bool>? Condition { get; private set; }
    internal string DownloadURL { get; private set; } = "";
    internal bool IsDownload => DownloadURL.Length > 0;

    public ResponseHeader? Header => Response?.responseHeader;

    /// <summary>0 or a code of ErrorCode; the HTTP status when the server answered with one.</summary>
    public int Result
    {
        get => Header?.errorCode ?? m_result;
        internal set
        {
            m_result = value;
            if (Header is { } header)
                header.errorCode = value;
        }
    }

    public bool IsReady => CurrentState == State.WAIT;
    public bool IsConnection => CurrentState == State.CONNECT;
    public bool IsSuccess => CurrentState == State.COMPLETE;
    public bool IsError => IsNetworkError || CurrentState == State.ERROR;
    public bool IsComplete => IsSuccess || IsIgnored || (CurrentState != State.DEFERED && IsError);
    public bool DidForcedSuccess => ResultOnForcedSuccess != 0;
    public bool IsInMaintenance =>
        Header?.errorCode is ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION or ErrorCode.MAINTENANCE_TYPE_SPECIFIED_FUNCTION;

    /// <summary>The server was updated while the game ran, and it does not accept the old state any more.</summary>
    public bool IsServerVersionError =>
        !IsDownload && ServerVersion != 0 && Header is { tillForcedRelog: 0 } header && header.serverVersion != ServerVersion;

    bool IWait.IsOver => IsComplete;

    /// <summary>Fetches from this address in place of calling the command; such an answer carries no signature.</summary>
    public void SetDownloadURL(string url) => DownloadURL = url;

    /// <summary>The call is sent only if this holds when its turn comes; otherwise it is ignored.</summary>
    public void SetConnectionCondition(Func<bool>? condition) => Condition = condition;

    public HTTPConnection WithIgnoreErrorCode(int code)
    {
        OnInterruptError.AddListener(connection =>
        {
            if (connection.Result == code)
                connection.ForceSuccess();
        });
        return this;
    }

    public HTTPConnection WithIgnoreAllErrorCode()
    {
        OnInterruptError.AddListener(static connection => connection.ForceSuccess());
        return this;
    }

    public void ForceSuccess()
    {
        ResultOnForcedSuccess = Result;
        CurrentState = State.COMPLETE;
        IsNetworkError = false;
        Result = ErrorCode.SUCCESS_RESULT;
    }

    /// <summary>The session is gone; the first time this is mended by logging in again.</summary>
    public bool IsNeedLogin =>
        !IsReplayed
        && Result
            is ErrorCode.APP_VERSION_FEATURE_VERSION_ERROR
                or ErrorCode.TOKEN_INVALID_ERROR
                or ErrorCode.TOKEN_NOT_EXIST_ERROR
                or ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR
                or ErrorCode.NONCE_CACHE_NOT_FOUND_ERROR
                or ErrorCode.NONCE_CACHE_MISMATCHED_ERROR;

    public Awaiter GetAwaiter() => new(this);

    /// <summary>Back to the start of its road, with its listeners and conditions.</summary>
    internal void Restart()
    {
        CurrentState = State.WAIT;
        Response = null;
        IsNetworkError = false;
        UseCachedResponse = false;
        m_result = ErrorCode.ERROR_RESULT;
        ServerVersion = 0;
    }

    internal void Raise(ConnectionCustomEvent<Action<HTTPConnection>> listeners) => listeners.Invoke(callback => callback(this));

    internal void Ignore()
    {
        IsIgnored = true;
        Raise(OnIgnored);
        Continue();
    }

    /// <summary>Lets those go on who await the call; after all its events. Scenes keep the call that they came with, and with its
    /// listeners they would keep screens that are long gone.</summary>
    internal void Continue()
    {
        OnComplete.RemoveAllListeners();
        OnSuccess.RemoveAllListeners();
        OnError.RemoveAllListeners();
        OnIgnored.RemoveAllListeners();
        OnInterruptError.RemoveAllListeners();
        Action? continuations = m_continuations;
        m_continuations = null;
        foreach (Action continuation in Delegate.EnumerateInvocationList(continuations))
            Guard.Run(continuation, Command);
    }

    public readonly struct Awaiter(HTTPConnection connection) : INotifyCompletion
    {
        public bool IsCompleted => connection.IsComplete;

        public void OnCompleted(Action continuation) => connection.m_continuations += continuation;

        public HTTPConnection GetResult() => connection;
    }
}
