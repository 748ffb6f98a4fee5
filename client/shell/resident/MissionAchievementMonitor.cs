using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Shell;

/// <summary>Notices in any answer that a mission was achieved, fetches which, and shows them one after another.</summary>
public sealed class MissionAchievementMonitor : Component
{
    [SceneData]
    private MissionAchievementDisplay m_display = null!;

    private readonly Stack<MissionToast> m_needs_beginner_dialog_toast_stack = new();
    private bool m_needs_synchronize;
    private long m_contact_id;

    /// <summary>Grows with each achieved mission.</summary>
    public static int Achieved { get; private set; }

    /// <summary>A mission wants the dialog for beginners.</summary>
    public bool NeedsBeginnerDialog => m_needs_beginner_dialog_toast_stack.Count > 0;

    public MissionToast? PopBeginnerDialogToast() => m_needs_beginner_dialog_toast_stack.TryPop(out MissionToast? toast) ? toast : null;

    public void ClearBeginnerDialogToast() => m_needs_beginner_dialog_toast_stack.Clear();

    protected override void OnCreated() => HTTPQueue.OnConnectionSuccess.AddListener(OnServerConnection);

    protected override void OnDestroyed() => HTTPQueue.OnConnectionSuccess.RemoveListener(OnServerConnection);

    private void OnServerConnection(string command, ApiTavrinResponse response)
    {
        if (HTTPQueue.GetAccountRecord()?.ContactID is { } contact_id && contact_id != m_contact_id)
        {
            m_contact_id = contact_id; // what the former racer has achieved is none of this one's business
            m_display.Clear();
            ClearBeginnerDialogToast();
        }
        if (command == Api.MissionAchievementNoticeList.Path || !response.responseHeader.isMissionNotice && !m_needs_synchronize)
            return;
        m_needs_synchronize = true;
        bool has_failed = false;
        HTTPConnection connection = HTTPQueue.Enqueue(Api.MissionAchievementNoticeList);
        connection.SetConnectionCondition(() => m_needs_synchronize); // several notices lead to one fetch
        connection.OnInterruptError.AddListener(failed =>
        {
            if (failed.IsNeedLogin || failed.Result == ErrorCode.SUCCESS_RESULT)
                return; // also asked when all went well
            has_failed = true;
            failed.ForceSuccess(); // news that don't come must not end the game
        });
        connection.OnSuccess.AddListener(done =>
        {
            if (has_failed)
                return;
            m_needs_synchronize = false;
            if (done.Response is ApiTavrinResponseMissionAchievementNoticeList list)
                list.missionToastList.ForEach(Take);
        });
    }

    private void Take(MissionToast toast)
    {
        if (toast.missionNameTextId.Length == 0)
            return;
        m_display.Enqueue(toast);
        if (toast.toastType != MissionToast.News)
            Achieved++;
        if (toast.toastType == 1)
            m_needs_beginner_dialog_toast_stack.Push(toast);
    }
}

/// <summary>In place of a banner's medal.</summary>
public interface IBannerPicture
{
    /// <param name="item_id">0 for none.</param>
    /// <returns>False while it is still loaded.</returns>
    bool Prepare(int item_id);
}

/// <summary>The banner of an achieved mission. Waits while the player races, watches a draw, is honoured or goes from one screen to
/// another.</summary>
public sealed class MissionAchievementDisplay : Component
{
    private const SceneID DISPLAY_START_SCENE = SceneID.Pitbox;
    private const string STATE = "CM_MissionAchievementMonitor";
    private static readonly SceneID[] s_suspend_on_loaded_scenes =
    [
        SceneID.Race,
        SceneID.FaderScene,
        SceneID.Title,
        SceneID.LoginBonusTop, // the name of what one gets stands there
        SceneID.NotificationDemo,
        SceneID.MissionList, // there one reads of them, and they would lie over the first row or the tabs
        SceneID.MissionTop,
        SceneID.MissionBeginner,
        SceneID.ExpGet, // it would still lie over what the next screen shows first
        SceneID.RaceResultNewRecordDialog, // it would come over the record, and once more on the next screen
        SceneID.SeasonCupInfo, // it would tell who has won before they do
        SceneID.PvpSeason,
        SceneID.UserCupResultInfo,
        SceneID.RankingResult,
        SceneID.WorldRankingResultPlate,
        SceneID.EvolutionResult,
        SceneID.LaboAnalyse, // it says there not to touch the machine
        SceneID.WorkshopTraditionDialog, // from the question to the result, under which the film lies
        SceneID.WorkshopTraditionCutin,
        SceneID.WorkshopAwakeningDialog,
        SceneID.WorkshopAwakeningCutin,
        SceneID.WorkshopTransplantDialog,
        SceneID.WorkshopTransplantResult,
    ];
    private static readonly SceneID[] s_suspend_on_active_scenes =
    [
        SceneID.FaderScene,
        SceneID.RaceSelectMachine,
        SceneID.RaceManageScene,
        SceneID.RaceSeasonCupResultHUD, // its first row lies where the banner comes
        SceneID.WorldContinuousLimitedResult,
        SceneID.LotterySwitchHUD,
        SceneID.LotteryMovie,
        SceneID.LotteryMovieHUD,
        SceneID.GashaResultDemo,
        SceneID.TextCutin,
    ];

    private const float FADE_SECONDS = 0.15f;

    /// <summary>Between two screens there may be an instant without either: a banner would only sound.</summary>
    private const float REST_SECONDS = 0.3f,
        FREE_SECONDS = 2;

    /// <summary>Who saw less of it sees it again.</summary>
    private const float SHARE_TO_READ = 0.6f;

    private static MissionAchievementDisplay? s_instance;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_category = null!;

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private GameObject m_medal = null!,
        m_check = null!;

    private readonly LinkedList<MissionToast> m_display_queue = new();
    private MissionToast? m_shown;
    private readonly HashSet<SceneID> m_display_suspend_on_loaded_scenes = [];
    private readonly List<Component> m_honours = [];
    private float m_rested;
    private bool m_is_display_started,
        m_is_suspended_by_active,
        m_is_displaying;

    public bool isSuspend =>
        m_is_suspended_by_active
        || m_display_suspend_on_loaded_scenes.Count > 0
        || m_honours.Exists(static honour => honour.IsAlive())
        || IsMapAboutToBeTold
        || DialogRoot.HasDialog // it would lie over the window's title
        || DialogRoot.IsBelowMessage; // nobody could read it in the dark

    /// <summary>A map's trophy would tell that the map is cleared before its board does.</summary>
    private static bool IsMapAboutToBeTold =>
        LocalData.GetInstance()?.ClearedWorldMap >= World.MAIN_STORY_FIRST_MAP
        && (SceneStock.Contains(SceneID.ExpGet) || SceneStock.Contains(SceneID.WorldSelectStage));

    public void Enqueue(MissionToast toast) => m_display_queue.AddLast(toast);

    public void Clear()
    {
        m_display_queue.Clear();
        m_shown = null;
    }

    /// <summary>Whoever has already taken what a mission pays knows that it is done.</summary>
    /// <param name="mission_text_id">None: all of the campaign.</param>
    public static void Forget(string campaign_text_id, string? mission_text_id = null)
    {
        if (s_instance.OrNull()?.m_display_queue is not { } queue)
            return;
        foreach (
            MissionToast toast in queue
                .Where(toast =>
                    toast.campaignTextId == campaign_text_id && (mission_text_id ?? toast.missionNameTextId) == toast.missionNameTextId
                )
                .ToList()
        )
            queue.Remove(toast);
    }

    /// <summary>It lies over keys for some seconds: a touch sends it away, and the next one leaves time for what lies below.</summary>
    public void OnTouched()
    {
        m_shown = null;
        m_rested = -FREE_SECONDS;
        m_canvas_group.TakesTouches = false;
    }

    /// <summary>Nothing lies over what fills the screen to honour the player.</summary>
    public static void WaitFor(Component honour)
    {
        if (s_instance.OrNull()?.m_honours is not { } honours)
            return;
        honours.RemoveAll(static old => !old.IsAlive());
        honours.Add(honour);
    }

    /// <summary>For who stays when the honour is over.</summary>
    public static void GoOnAfter(Component honour) => s_instance.OrNull()?.m_honours.Remove(honour);

    /// <summary>It isn't on a picture that the player takes.</summary>
    public static void GiveWay()
    {
        if (s_instance.OrNull() is not { m_is_displaying: true } own)
            return;
        own.Interrupt();
        own.m_canvas_group.Alpha = 0;
    }

    /// <summary>Lets waiting banners show now: the result of a race is there.</summary>
    public static void Flush()
    {
        if (!s_instance.IsAlive())
            return;
        s_instance.m_is_display_started = true;
        s_instance.m_is_suspended_by_active = false;
        s_instance.m_display_suspend_on_loaded_scenes.Clear();
    }

    protected override void OnCreated()
    {
        s_instance = this;
        m_canvas_group.Alpha = 0;
        m_canvas_group.TakesTouches = false;
        m_animator.Enabled = false;
        SceneStock.OnLoad.AddListener(id =>
        {
            if (s_suspend_on_loaded_scenes.Contains(id))
                m_display_suspend_on_loaded_scenes.Add(id);
        });
        SceneStock.OnUnload.AddListener(id => m_display_suspend_on_loaded_scenes.Remove(id));
        SceneStock.OnActiveChanged.AddListener(id =>
        {
            m_is_display_started |= id == DISPLAY_START_SCENE;
            m_is_suspended_by_active = s_suspend_on_active_scenes.Contains(id);
        });
    }

    private void Interrupt()
    {
        if (m_shown is { } interrupted && m_animator.GetState().NormalizedTime < SHARE_TO_READ)
            m_display_queue.AddFirst(interrupted);
        m_shown = null;
    }

    protected override void OnUpdate()
    {
        if (m_is_displaying)
        {
            AnimatorStateInfo state = m_animator.GetState();
            if (isSuspend)
                Interrupt();
            if (m_shown is null)
                m_canvas_group.Alpha -= App.Current.Clock.UnscaledDelta / FADE_SECONDS;
            if (state.IsName(STATE) && state.NormalizedTime < 1 && m_canvas_group.Alpha > 0 && !SceneStock.Contains(SceneID.Title))
                return;
            m_is_displaying = m_animator.Enabled = m_canvas_group.TakesTouches = false;
            m_canvas_group.Alpha = 0;
            return;
        }
        bool is_resting = m_is_display_started && !isSuspend && !SceneStock.IsLoadingScene && !StandingPicture.IsOverScreenNow;
        m_rested = is_resting ? m_rested + App.Current.Clock.UnscaledDelta : 0;
        if (m_rested < REST_SECONDS || m_display_queue.First?.Value is not { } toast)
            return;
        if (GetComponentInChildren<IBannerPicture>(includeInactive: true)?.Prepare(toast.itemId) == false)
            return;
        m_display_queue.RemoveFirst();
        m_shown = toast;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Toast);
        m_category.Text = TextTable.GetText(toast.campaignTextId);
        m_text.Text = TextTable.GetText(toast.missionNameTextId);
        bool is_achieved = toast.toastType != MissionToast.News;
        m_medal.SetActive(is_achieved && toast.itemId == 0);
        m_check.SetActive(is_achieved);
        m_is_displaying = m_animator.Enabled = m_canvas_group.TakesTouches = true;
        m_canvas_group.Alpha = 1;
        m_animator.Play(STATE, 0);
        m_animator.Advance(0);
    }
}
