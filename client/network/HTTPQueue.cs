using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Network;

/// <summary>
/// The only way to the game server. Calls go out one after the other in the order in which they were enqueued; those that need no
/// session pass the others while there is none. Events are raised in later frames, never inside Enqueue.
/// </summary>
public sealed partial class HTTPQueue : Component
{
    private static HTTPQueue? s_instance;

    [SceneData]
    private ChangeIconPeriodData? m_change_icon_period_data;

    private readonly HTTPQueueSetting m_setting = DataAsset.Get<HTTPQueueSetting>();
    private readonly ApiResponseCacheDictionary m_response_cache = new();
    private readonly List<HTTPConnection> m_calls = [];
    private readonly HTTPURLGetter m_url_getter;
    private AccountRecord? m_account_record;

    public HTTPQueue() => m_url_getter = new HTTPURLGetter(m_setting);

    /// <summary>The game above gives it before the first scene.</summary>
    public static INetworkFlow Flow { get; set; } = null!;

    private static HTTPQueue Instance
    {
        get
        {
            if (s_instance == null)
            {
                var host = new GameObject(nameof(HTTPQueue));
                App.Current.Scenes.KeepForever(host);
                s_instance = host.AddComponent<HTTPQueue>();
            }
            return s_instance;
        }
    }

    private static HTTPQueueSetting Setting => Instance.m_setting;

    /// <summary>Every call that succeeded, with its path and its answer; also those answered from the cache.</summary>
    public static ConnectionCustomEvent<Action<string, ApiTavrinResponse>> OnConnectionSuccess { get; } = new("OnConnectionSuccess");

    public static string ApiUrl => Setting.m_url_description.api;
    public static string AssetBaseUrl => Setting.m_url_description.resource;
    public static string ViewUrl => Setting.m_url_description.web;
    public static string UgcUrl => Setting.m_url_description.ugcResource;
    public static string NoticeUrl => Setting.m_url_description.notice;
    public static long NoticeAt => Setting.m_url_description.noticeTime;
    public static long CloseChatAt => Setting.m_url_description.closeChatTime;
    public static string JsonUrl => Setting.json_url;

    public static string Session
    {
        get => Setting.m_session;
        private set => Setting.m_session = value;
    }

    public static int ServerVersion
    {
        get => Setting.m_server_version;
        set => Setting.m_server_version = value;
    }

    public static bool IsLogIn => Instance.m_account_record is not null && Session.Length > 0;

    /// <summary>A request is on its way that somebody waits for.</summary>
    public static bool IsServerConnecting => Instance is { m_request: not null, m_current: not { IsUnawaited: true } };

    /// <summary>Calls that somebody waits for are in the queue or worked on. Those that need an account first don't count: the player must
    /// be able to make one.</summary>
    public static bool IsServerResponse =>
        Instance.m_current is { IsUnawaited: false }
        || Instance.m_calls.Count > 0 && Instance.m_calls.Exists(static call => !call.IsUnawaited && Instance.CanGo(call));

    public static HTTPConnection Enqueue<TRequest, T>(Command<TRequest, T> command, TRequest? request = null, T? response = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => EnqueueUntyped(command, request, response);

    /// <summary>The request must not change until the call is over. A given response record is overwritten by the answer.</summary>
    internal static HTTPConnection EnqueueUntyped(Command command, ApiTavrinRequest? request, ApiTavrinResponse? response = null)
    {
        var connection = new HTTPConnection
        {
            Command = command.Path,
            Request = request,
            ResponseType = command.Response,
            GivenResponse = response,
            OnDeadLine = Instance.m_on_dead_line,
        };
        Instance.m_calls.Add(connection);
        return connection;
    }

    /// <summary>What is asked for in this step isn't the player's wish, and a dead line isn't told to him.</summary>
    public static void AskUnbidden(Action ask, Action on_dead_line)
    {
        HTTPQueue queue = Instance;
        queue.m_on_dead_line = on_dead_line;
        try
        {
            ask();
        }
        finally
        {
            queue.m_on_dead_line = null;
        }
    }

    /// <summary>The player doesn't want to wait any longer; only for calls that change nothing. Whoever called hears of a failure.</summary>
    public static void Cancel(HTTPConnection call)
    {
        if (call.IsComplete)
            return;
        HTTPQueue queue = Instance;
        if (ReferenceEquals(queue.m_current, call))
        {
            queue.m_request?.Dispose();
            queue.m_request = null;
        }
        queue.m_calls.Remove(call);
        queue.Fail(call);
    }

    public static bool Contains(string command) =>
        Instance.m_current?.Command == command || Instance.m_calls.Exists(call => call.Command == command);

    /// <summary>Ends the session and opens a new one. The title screen also lets the application icon change.</summary>
    public static HTTPConnection LogIn(bool is_enable_change_icon)
    {
        HTTPQueue queue = Instance;
        queue.LoseSession();
        queue.m_account_record ??= AccountRecord.Load();
        HTTPConnection connection = Enqueue(
            Api.UserLogin,
            new()
            {
                password = queue.m_account_record.Password,
                platformUserId = RomData.UserIdentifierEachPlatform,
                platformVersion = RomData.OperationSystemVersion,
                adId = RomData.AdvertisementId,
            }
        );
        connection.SetConnectionCondition(static () => !IsLogIn);
        // Everything waits for it: a call would only ask for the next one, and a screen that is still to come would never learn of it.
        connection.IsForceBackToTitleOnError = true;
        connection.OnSuccess.AddListener(call =>
        {
            if (call.Response is not ApiTavrinResponseUserLogin login || login.responseHeader.errorCode != ErrorCode.SUCCESS_RESULT)
                return;
            if (queue.m_account_record is { } known)
                AccountRecord.KeepForServer(known);
            UserDataHolder.UserInfo.TermsCheckFlag = login.termsCheckFlag != 0;
            CacheDataVersion version = CacheDataHolder.Version;
            if (version.WebServerVersion != login.webVersion || !version.IsCached())
            {
                version.WebServerVersion = login.webVersion;
                version.Save();
            }
            if (is_enable_change_icon)
                ChooseApplicationIcon();
        });
        return connection;
    }

    /// <summary>Another account ends the session of the old one.</summary>
    public static void SetAccountRecord(AccountRecord? record)
    {
        HTTPQueue queue = Instance;
        if (record is not null && queue.m_account_record is { } old && old.ID != record.ID)
            queue.LoseSession();
        queue.m_account_record = record;
        if (record is not null)
            Flow.OnAccountChanged(record);
    }

    public static AccountRecord? GetAccountRecord() => Instance.m_account_record;

    /// <summary>Wait for it: old addresses stay readable while new ones are fetched. Its result says whether the road is open.</summary>
    public static Operation<bool> RequestURL(HTTPURLGetter.OnMaintenanceDialogType maintenance_dialog_type, bool ignore_notice = false) =>
        Instance.m_url_getter.Start(maintenance_dialog_type, ignore_notice);

    public static bool IsRequestingURL() => Instance.m_url_getter.IsInProgress;

    /// <summary>False once an announced end of the service is reached.</summary>
    public static bool CheckNetworkService(long notice_time) => notice_time < 1 || TimeUtility.GetNowUnixTime() < notice_time;

    public static void DiscardCache<T>()
        where T : ApiTavrinResponse => Instance.m_response_cache.Discard(typeof(T));

    /// <summary>Drops all calls and ends the session.</summary>
    public static void AbortForMasterRequest() => Instance.ResetAll();

    public static bool IsEnableCommandWithoutSession(string command) => Api.Find(command)?.Session == Protocol.Session.NotNeeded;

    protected override void OnCreated()
    {
        if (s_instance == null)
            s_instance = this;
        else if (!ReferenceEquals(s_instance, this))
            Destroy(this);
    }

    protected override void OnDestroyed()
    {
        if (!ReferenceEquals(s_instance, this))
            return;
        s_instance = null;
        m_request?.Dispose();
        OnConnectionSuccess.RemoveAllListeners();
        Flow.ForgetMaintenance();
    }

    private static void ChooseApplicationIcon()
    {
        if (Instance.m_change_icon_period_data?.Contains(TimeUtility.ConvertLocalFromUnixTime(TimeUtility.GetNowUnixTime())) == true)
            RomData.SetAlternateApplicationIcon();
        else
            RomData.SetDefaultApplicationIcon();
    }

    private void LoseSession()
    {
        Session = "";
        ServerVersion = 0;
        m_needs_url = !m_url_getter.IsFresh;
    }
}
