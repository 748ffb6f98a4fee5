using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using ExceptionType = Tavrin.Client.Core.ExceptionBoard.ExceptionType;

namespace Tavrin.Client.Network;

/// <summary>
/// Fetches the endpoint list: before the first call and whenever the session was lost. The old addresses hold until the new ones are
/// there. A fetch that fails posts its reason to the error board.
/// </summary>
public sealed class HTTPURLGetter(HTTPQueueSetting setting)
{
    public enum OnMaintenanceDialogType
    {
        MessageBoxOnly = 0,
        MaintenanceDialog = 1,
    }

    /// <summary>One fetch for all who ask meanwhile; its result says whether the addresses are there and the service is open.</summary>
    private sealed class Fetch : Operation<bool>
    {
        public void End(bool has_url) => Complete(has_url);
    }

    /// <summary>One list serves a whole start: the title asks for it, then the consent, then the login.</summary>
    private const double FRESH_SECONDS = 30;

    private WebRequest? m_request;
    private Fetch m_fetch = new();
    private double m_fresh_until;
    private OnMaintenanceDialogType m_maintenance_dialog_type;
    private bool m_ignore_notice,
        m_is_repeated;

    public bool IsInProgress => m_request is not null;
    public bool IsFresh => App.Current.Clock.RealTime < m_fresh_until;

    /// <summary>After an error: the service may have moved, or closed.</summary>
    public void Forget() => m_fresh_until = 0;

    /// <summary>A fetch that runs already only takes over the kind of dialog.</summary>
    public Operation<bool> Start(OnMaintenanceDialogType maintenance_dialog_type, bool ignore_notice = false)
    {
        m_maintenance_dialog_type = maintenance_dialog_type;
        if (IsInProgress)
            return m_fetch;
        m_ignore_notice = ignore_notice;
        m_fetch = new Fetch();
        if (IsFresh)
        {
            m_fetch.End(true);
            return m_fetch;
        }
        m_is_repeated = false;
        m_request = HTTPDirectCall.Send(
            setting.json_url.Replace("url.json", "api/url/urlJson"),
            new ApiTavrinRequest(),
            HTTPQueue.TimeOutSeconds
        );
        return m_fetch;
    }

    /// <summary>Answers none while the fetch runs, then whether there are addresses.</summary>
    public bool? Update()
    {
        if (m_request is not { IsDone: true } request)
            return null;
        ApiTavrinResponseUrlUrlJson? list = HTTPDirectCall.Read<ApiTavrinResponseUrlUrlJson>(request);
        if (list is null && !m_is_repeated && request.Outcome is WebOutcome.NoAnswer or WebOutcome.Success)
        {
            // Like any other call: a session may be lost in the middle of the game, and one lost answer must not end that.
            m_is_repeated = true;
            m_request = request.Again().Send();
            return null;
        }
        m_request = null;
        bool has_url = Take(list);
        m_fetch.End(has_url);
        return has_url;
    }

    private bool Take(ApiTavrinResponseUrlUrlJson? list)
    {
        if (list is { api.Length: > 0 })
        {
            Apply(list);
            bool is_open = HTTPQueue.CheckNetworkService(list.noticeTime);
            m_fresh_until = is_open ? App.Current.Clock.RealTime + FRESH_SECONDS : 0;
            if (is_open || m_ignore_notice)
                return true;
            ExceptionBoardHolder.NotifyException(ExceptionType.ServiceError);
            return false;
        }
        if (list?.responseHeader is { errorCode: ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION } header)
            HTTPQueue.Flow.ShowMaintenance(header.message, m_maintenance_dialog_type);
        else
            ExceptionBoardHolder.NotifyException(ExceptionType.HttpConnectionUnknownError);
        return false;
    }

    private void Apply(ApiTavrinResponseUrlUrlJson list)
    {
        TimeUtility.SetBaseUnixTime(list.responseHeader.date);
        setting.m_url_description = new()
        {
            api = list.api,
            resource = list.resource,
            ugcResource = list.ugcResource,
            web = list.web,
            notice = list.notice,
            noticeTime = list.noticeTime,
            closeChatTime = list.closeChatTime,
        };
    }
}
