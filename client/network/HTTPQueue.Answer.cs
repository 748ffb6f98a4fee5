using Tavrin.Protocol;
using ExceptionType = Tavrin.Client.Core.ExceptionBoard.ExceptionType;

namespace Tavrin.Client.Network;

// What becomes of a call once there is an answer, or none.
public sealed partial class HTTPQueue
{
    // A server that answers every new session with "log in" must not be asked for ever.
    private const int RELOGIN_COUNT_MAX = 2;

    /// <summary>Lower codes are about the connection.</summary>
    private const int FIRST_GAME_RULE = 10_000;

    private HTTPConnection? m_retry_connection;
    private EngineObject? m_retry_dialog;
    private bool m_is_asking_retry;
    private int m_relogin_count;

    private void Judge(HTTPConnection call, WebRequest request)
    {
        var answer = request.Read as HTTPAnswer;
        if (answer?.Response is null && IsRetryable(call, request))
        {
            Repeat(call, request); // what can't be read is as good as no answer
            return;
        }
        if (answer?.Response is { } response)
        {
            if (call.GivenResponse is { } given && Json.Overwrite(answer.Body, given))
                response = given;
            call.Response = response;
            if (!call.IsDownload)
                ApplyHeader(call, response.responseHeader);
        }
        else
            call.Result = ErrorCode.ERROR_RESULT;

        bool is_relogin = call.IsNeedLogin;
        call.Raise(call.OnInterruptError);
        if ((is_relogin || call.Result == ErrorCode.SUCCESS_RESULT) && call.IsServerVersionError)
        {
            ExceptionBoardHolder.NotifyException(ExceptionType.ServerUpdatedError);
            Fail(call);
            ResetAll();
        }
        else if (call.Result == ErrorCode.SUCCESS_RESULT)
            Succeed(call);
        else if (is_relogin && m_relogin_count < RELOGIN_COUNT_MAX)
            ReLogIn(call);
        else if (call is { IsRefresh: true, RetryCount: 0, IsInMaintenance: false })
            AskAgain(call);
        else
            FailAndReact(call);
    }

    private void AskAgain(HTTPConnection call)
    {
        m_current = null;
        call.Restart();
        call.RetryCount = 1;
        m_calls.Insert(0, call);
    }

    private void FailAndReact(HTTPConnection call)
    {
        if (call.Result >= FIRST_GAME_RULE && TableChanges.IsChanging(call.Command))
        {
            // A rule forbids what the game has offered: it knows an old state, and the player has played on another device since.
            UserDataHolder.SetDirtyAll();
            UserDataHolder.UserInfo.Synchronize();
            UserDataHolder.ItemList.Synchronize();
            UserDataHolder.MachineList.Synchronize();
        }
        Fail(call);
        if (Flow.React(call))
            ResetAll();
    }

    private void ApplyHeader(HTTPConnection call, ResponseHeader header)
    {
        if (header.errorCode == ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION)
            return; // not signed
        if (header.date > 0)
            TimeUtility.SetBaseUnixTime(header.date);
        if (call.Command != "parameter/master" && header.nonce > 0)
            m_next_nonce = header.nonce;

        // Only a login or its like opens a session: a late answer to an older call must not bring the old one back.
        if (Session.Length > 0 || header.session.Length == 0 || !IsEnableCommandWithoutSession(call.Command))
            return;
        Session = header.session;
        if (ServerVersion == 0)
            ServerVersion = header.serverVersion;
        CacheDataVersion version = CacheDataHolder.Version;
        if (version.ServerVersion == ServerVersion && version.IsCached())
            return;
        version.ServerVersion = ServerVersion;
        version.Save();
    }

    private void Succeed(HTTPConnection call)
    {
        m_current = null;
        if (!IsEnableCommandWithoutSession(call.Command))
            m_relogin_count = 0;
        if (!call.UseCachedResponse && call.Response is { } fresh)
            m_response_cache.Add(call.ResponseType, call.Request, fresh);
        call.Raise(call.OnComplete);
        call.CurrentState = HTTPConnection.State.COMPLETE;
        call.Raise(call.OnSuccess);
        if (call.Response is { } response)
            OnConnectionSuccess.Invoke(callback => callback(call.Command, response));
        Log.Debug($"S: {call.Command} {call.Result} {call.RetryCount} {call.UseCachedResponse}");
        call.Continue();
    }

    private void Fail(HTTPConnection call)
    {
        if (ReferenceEquals(m_current, call))
            m_current = null;
        string how =
            call.IsReady ? " not sent"
            : call.IsNetworkError ? " network error"
            : "";
        call.Raise(call.OnComplete);
        call.CurrentState = HTTPConnection.State.ERROR;
        call.Raise(call.OnError);
        using (new StackTraceTypeNoneLogScope())
            Log.Info($"F: {call.Command} {call.Result} {call.RetryCount}{how}");
        call.Continue();
    }

    /// <summary>The flow leads back to the title: whoever called hears of the failure.</summary>
    private void FailAll()
    {
        if (m_retry_connection is { } asked)
        {
            // The error has come over the question whether to send it again.
            m_retry_connection = null;
            m_is_asking_retry = false;
            EngineObject.Destroy(m_retry_dialog is Component box ? box.GameObject : m_retry_dialog);
            Fail(asked);
        }
        if (m_calls.Count == 0)
            return;
        HTTPConnection[] calls = [.. m_calls];
        m_calls.Clear();
        foreach (HTTPConnection call in calls)
        {
            call.IsNetworkError = true;
            Fail(call);
        }
        ResetAll();
    }

    /// <summary>Drops everything and ends the session.</summary>
    private void ResetAll()
    {
        m_url_getter.Forget();
        LoseSession();
        m_response_cache.DiscardAll();
        m_request?.Dispose();
        m_request = null;
        HTTPConnection[] calls = m_current is { } current ? [current, .. m_calls] : [.. m_calls];
        m_current = null;
        m_calls.Clear();
        foreach (HTTPConnection call in calls)
            call.Ignore();
    }

    /// <summary>Opens a new session, renews what hangs on it, then makes the call again, and after it all that wait.</summary>
    private void ReLogIn(HTTPConnection call)
    {
        m_relogin_count++;
        m_current = null;
        if (call.Result == ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR)
            UserDataHolder.UserInfo.IsDayChanged = true;
        call.Restart();
        call.RetryCount = 0;
        call.IsReplayed = true;
        HTTPConnection[] waiting = [call, .. m_calls];
        m_calls.Clear();

        LogIn(false);
        UserDataHolder.SetDirtyAll();
        UserDataHolder.UserInfo.Synchronize();
        Enqueue(Api.PresentCheckPresent).IsForceBackToTitleOnError = true;
        m_calls.AddRange(waiting);
    }

    /// <summary>Everything stands still until the player has chosen. The call that failed goes first then.</summary>
    private void AskRetry()
    {
        if (m_is_asking_retry && m_retry_dialog is not { IsDestroyed: true })
            return;
        if (m_retry_connection is not { } call)
        {
            ExceptionBoardHolder.NotifyExceptionRecovery();
            return;
        }
        m_is_asking_retry = true;
        m_retry_dialog = Flow.AskRetry(call.Result, Answer);

        void Answer(bool is_retry)
        {
            if (!m_is_asking_retry)
                return;
            m_is_asking_retry = false;
            m_retry_connection = null;
            if (!is_retry)
                Flow.BeginLeavingToTitle();
            ExceptionBoardHolder.NotifyExceptionRecovery();
            if (is_retry)
            {
                call.Restart();
                call.RetryCount = 0;
                call.IsReplayed = false;
                m_calls.Insert(0, call);
                return;
            }
            Fail(call);
            ResetAll();
            Flow.LeaveToTitle();
        }
    }
}
