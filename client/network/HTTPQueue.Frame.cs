using System.Security.Cryptography;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using ExceptionType = Tavrin.Client.Core.ExceptionBoard.ExceptionType;

namespace Tavrin.Client.Network;

// The road of a call: chosen, sent, read, judged. One call at a time: the number that the next request must carry stands in the
// answer before it, and counts only when that answer's signature is right.
public sealed partial class HTTPQueue
{
    private const int RETRY_COUNT_MAX = 1;

    /// <summary>What the player asks for meanwhile waits for it.</summary>
    private const float UNBIDDEN_SECONDS = 5;
    private const int RETRY_COUNT_MAX_FOR_MASTER = 3;
    internal static float TimeOutSeconds { get; set; } = 30;

    private bool m_needs_url = true;
    private HTTPConnection? m_current;
    private Action? m_on_dead_line;
    private WebRequest? m_request;

    // A number of its own from the first request on: repeated without an answer, that one too is carried out only once.
    private long m_next_nonce = BitConverter.ToInt64(RandomNumberGenerator.GetBytes(8)) & long.MaxValue;

    protected override void OnUpdate()
    {
        if (m_url_getter.IsInProgress)
        {
            if (m_url_getter.Update() is not { } has_url)
                return;
            m_needs_url = !has_url;
            if (!has_url)
                FailAll();
        }
        else if (ExceptionBoardHolder.CurrentException == ExceptionType.AskRetryConnection)
            AskRetry();
        else if (m_request is { IsDone: true } request)
            Receive(m_current!, request);
        else if (m_current is { } call)
        {
            if (m_request is null)
                FailAndReact(call); // the request record could not be written
        }
        else if (ExceptionBoardHolder.HasError || Flow.IsLeavingToTitle)
            FailAll();
        else if (!ExceptionBoardHolder.HasException)
            while (m_calls.Count > 0 && Begin(only_sends: false)) { }
        else
            Flow.LookAfterMaintenance();
    }

    /// <summary>What was asked for in this frame, mostly because of an answer, goes out with it. Nothing is told here: that would be too
    /// early for who has only just asked.</summary>
    protected override void OnLateUpdate()
    {
        if (
            m_calls.Count > 0
            && m_current is null
            && !ExceptionBoardHolder.HasException
            && !Flow.IsLeavingToTitle
            && !m_url_getter.IsInProgress
        )
            Begin(only_sends: true);
    }

    private bool CanGo(HTTPConnection call) =>
        Session.Length > 0 || m_account_record is not null || IsEnableCommandWithoutSession(call.Command);

    /// <summary>Answers whether the call was dropped, so that the next one has its turn at once.</summary>
    private bool Begin(bool only_sends)
    {
        if (Session.Length == 0 && !m_calls.Exists(call => IsEnableCommandWithoutSession(call.Command)))
        {
            if (m_account_record is null)
                return false;
            LogIn(false);
        }
        int index = Session.Length > 0 ? 0 : m_calls.FindIndex(call => IsEnableCommandWithoutSession(call.Command));
        if (index >= m_calls.Count)
            return false;

        HTTPConnection next = m_calls[index];
        bool is_dropped = next.Condition is { } condition && !condition();
        bool needs_url = m_needs_url || ApiUrl.Length == 0;
        ApiTavrinResponse? response = null;
        if (!is_dropped && !needs_url)
            m_response_cache.TryGet(next.ResponseType, next.Request, out response);
        if (only_sends && (is_dropped || needs_url || response is not null))
            return false;

        if (!is_dropped && needs_url)
        {
            m_url_getter.Start(HTTPURLGetter.OnMaintenanceDialogType.MaintenanceDialog);
            return false;
        }
        m_calls.RemoveAt(index);
        if (is_dropped)
        {
            next.Ignore();
            return !ExceptionBoardHolder.HasException && !Flow.IsLeavingToTitle;
        }
        m_current = next;
        if (response is not null)
        {
            next.Response = response;
            next.UseCachedResponse = true;
            Succeed(next);
            return false;
        }
        Guard.Run(() => Send(next), next.Command);
        return false;
    }

    private void Send(HTTPConnection call)
    {
        call.CurrentState = HTTPConnection.State.CONNECT;
        call.ServerVersion = ServerVersion;
        if (call.Command == "parameter/master" || call.IsDownload)
        {
            string address = call.IsDownload ? call.DownloadURL : $"{ApiUrl}/{call.Command}";
            Send(call, CreateParameterMasterURL(address, (call.Request as ApiTavrinRequestParameterMaster)?.idList), body: null);
            return;
        }
        ApiTavrinRequest request = call.Request ??= new ApiTavrinRequest();
        request.requestHeader = new RequestHeader
        {
            userId = m_account_record?.ID ?? 0,
            session = Session,
            appVer = RomData.SendServerFormatRomVersion,
            nonce = HTTPSignature.RequestBaseNonce,
            timestamp = TimeUtility.GetNwoUnixTimeWithoutOffset(),
        };
        Send(call, $"{ApiUrl}/{call.Command}", HTTPSignature.Seal(Json.WriteBytes(request), m_next_nonce));
        Log.Debug($"Send: {call.Command} {m_next_nonce:x}");
    }

    private void Send(HTTPConnection call, string address, byte[]? body)
    {
        m_request = new WebRequest(address, body)
        {
            TimeOutSeconds = call.OnDeadLine is null ? TimeOutSeconds : Math.Min(TimeOutSeconds, UNBIDDEN_SECONDS),
            Reader = answer => HTTPAnswer.Read(answer, call.ResponseType, call.IsDownload),
        };
        m_request.SetHeader("accept", m_request.ContentType);
        m_request.Send();
    }

    private static string CreateParameterMasterURL(string address, List<int>? ids)
    {
        string list = ids is { Count: > 0 } ? $"versionIdList={string.Join(',', ids)}&" : "";
        return $"{address}?{list}serverVersion={ServerVersion}";
    }

    private void Receive(HTTPConnection call, WebRequest request)
    {
        m_request = null;
        m_response_cache.DiscardOutdatedCache(call.ResponseType);
        if (request.Outcome == WebOutcome.Success && request.Answer.Length > 0)
            Judge(call, request);
        else if (request.Outcome != WebOutcome.HttpError && IsRetryable(call, request))
            Repeat(call, request);
        else
        {
            call.IsNetworkError = true;
            call.Result = request.Outcome == WebOutcome.HttpError ? request.Status : 0;
            if (call is { IsRefresh: true, IsUnawaited: true } or { OnDeadLine: not null })
            {
                Fail(call); // nobody has asked for it, or misses it
                call.OnDeadLine?.Invoke();
                return;
            }
            m_current = null;
            m_retry_connection = call;
            call.CurrentState = HTTPConnection.State.DEFERED;
            ExceptionBoardHolder.NotifyException(ExceptionType.AskRetryConnection);
        }
    }

    /// <summary>The same bytes again: the server carries them out once, however often they arrive.</summary>
    private void Repeat(HTTPConnection call, WebRequest request)
    {
        call.RetryCount++;
        Send(call, request.Address, request.Body);
    }

    private static bool IsRetryable(HTTPConnection call, WebRequest request)
    {
        if (call.Command == "parameter/master")
            return call.RetryCount < RETRY_COUNT_MAX_FOR_MASTER;
        if (request.Outcome == WebOutcome.TimeOut)
            return false;
        Flow.OnRetry(request.ErrorText, call.RetryCount);
        return call.RetryCount < RETRY_COUNT_MAX;
    }
}
