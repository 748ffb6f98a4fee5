/*
 * Drives races without the player. OnInitializeEnd takes the road's manager and starting mode;
 * each display then calls its Setup method, which lays this scene over it through StandOver, and
 * polls CheckWaitTime until it may go on. The mode itself is kept in the manager, so it outlives
 * this scene, and ChangeMode writes it and keeps the screen awake to match. Without a manager the
 * mode reads as None and nothing plays by itself.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>
/// Races a cleared stage of the world again and again: lies over the race's displays, and each of them asks it how long to wait for the
/// player. While it isn't open nothing plays by itself.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectAutoPlay : Component, IRaceAutoPlay
{
    public enum AutoModeType
    {
        None,
        AutoPlayRepeat,
        AutoPlayChallenge,
        Num,
    }

    /// <summary>Why it has ended; Active = the next race follows.</summary>
    public enum FinishType
    {
        Invalid = -1,
        Active,
        Lose,
        EmptyStamina,
        EmptyCost,
        ClearChallenge,
        LimitCount,
        ChangeBuff,
        ClearMaxLevel,
        ClearedLevel,
    }

    /// <summary>Seconds that displays wait for the player.</summary>
    public const int WaitSecondRaceStart = IRaceAutoPlay.WaitSecondRaceStart,
        WaitSecondRaceResult = IRaceAutoPlay.WaitSecondRaceResult;
    private const int WAIT_NEXT = 5,
        WAIT_EXIT = 2;

    [SceneData]
    private GameObject m_obj_button_change_mode = null!;

    [SceneData]
    private GameObject[] m_obj_button_change_mode_image = [];

    [SceneData]
    private Label m_text_select_level = null!;

    [SceneData]
    private GameObject m_obj_wait_close = null!;

    [SceneData]
    private Label m_text_wait = null!;

    [SceneData]
    private GameObject m_obj_button_close = null!;

    [SceneData]
    private Animator m_animator_button_close = null!;
    private SceneObject m_scene_object = null!;
    private MenuRaceSelectManager? m_manager;
    /// <summary>
    /// Unix time of the first question, or 0 while no wait is running.
    /// </summary>
    private long m_wait_begun;
    /// <summary>
    /// Cuts CountDown short. ChangeModeNone and SetupEntryNextStage raise it, and CountDown lowers
    /// it when it starts.
    /// </summary>
    private bool m_flag_force_wait;
    /// <summary>
    /// Held while automatic play is on and null otherwise; the same handle has to be given back to
    /// LeaveNeverSleep.
    /// </summary>
    private ScreenHelper.ISuppressHandler? m_handler_never_sleep;
    /// <summary>
    /// What the mode button switches back to. Taken once at the start, so it survives switching
    /// off.
    /// </summary>
    private AutoModeType m_auto_mode_default;

    /// <summary>
    /// True from the end of a countdown until the next entry is set up or the scene is initialised
    /// again.
    /// </summary>
    public bool FlagFinishResult { get; private set; }
    public FinishType ResultFinishType { get; set; } = FinishType.Invalid;

    public static MenuRaceSelectAutoPlay? GetFacade() =>
        SceneStock.GetSceneObject(SceneID.RaceSelectAutoPlay)?.FindFacade<MenuRaceSelectAutoPlay>();

    public static bool CheckAutoMode() => GetFacade()?.IsAutomatic == true;

    /// <summary>Answers a window for the player, who has time to read it.</summary>
    public static void GoOnLater(Action answer)
    {
        // Asked again after the delay, because the player may have stopped automatic play
        // meanwhile; then the window is his to answer.
        if (CheckAutoMode())
            MenuUtility.WaitMilliSecond(WaitSecondRaceResult * 1000, () =>
            {
                if (CheckAutoMode())
                    answer();
            });
    }

    public bool IsAutomatic => Mode is AutoModeType.AutoPlayRepeat or AutoModeType.AutoPlayChallenge;

    /// <summary>Only over races of the world, on stages that are cleared and cost nothing special.</summary>
    public static SceneRequest? AddScene(MenuRaceSelectManager? manager) =>
        IsValidRace(manager) ? SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.RaceSelectAutoPlay, manager) : null;

    /// <summary>
    /// Every condition sits in one pattern, so a missing manager, a road from another feature or a
    /// map that isn't loaded gives false instead of an exception.
    /// </summary>
    private static bool IsValidRace(MenuRaceSelectManager? manager) =>
        manager
            is {
                SelectRaceType: MenuRaceSelectManager.RaceType.World,
                PrevManager: MenuWorldManager { SelectMapData.costForceUse: <= 0 } world
            }
        && MenuWorldManager.CheckStageClear(world.SelectStageData);

    /// <summary>Tells the player why it has ended; null when there is nothing to tell.</summary>
    public static SelectDialog? InstantiateFinishTypeDialog(FinishType type, Action? on_finished)
    {
        // Active and Invalid have no text. on_finished is then called at once, so the caller goes
        // on whether or not a dialog appears.
        string? text = type switch
        {
            FinishType.Lose => "LOSE",
            FinishType.EmptyStamina => "EMPTY_STAMINA",
            FinishType.EmptyCost => "EMPTY_COST",
            FinishType.ClearChallenge => "CLEAR_CHALLENGE",
            FinishType.LimitCount => "LIMIT_COUNT",
            FinishType.ChangeBuff => "CHANGE_BUFF",
            FinishType.ClearMaxLevel => "CLEAR_MAX_LEVEL",
            FinishType.ClearedLevel => "CLEARED_LEVEL",
            _ => null,
        };
        if (text is not null)
            return MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_AUTOPLAY_FINISH_TYPE_" + text,
                on_finished,
                "TEXT_ID_AUTOPLAY",
                flag_error_se: true
            );
        on_finished?.Invoke();
        return null;
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_object, object?[] arg)
    {
        m_scene_object = scene_object;
        m_manager = arg.ElementAtOrDefault(0) as MenuRaceSelectManager;
        if (m_manager is null)
            return;
        // A mode already chosen on the road wins; otherwise the selected stage proposes one, which
        // waits behind the button without being switched on.
        m_auto_mode_default = Mode != AutoModeType.None ? Mode : World?.GetSelectStageAutoMode() ?? AutoModeType.None;
        ShowNothing();
        // Writes back the mode that is already set; the point is that a road arriving in automatic
        // mode gets its hold on the screen.
        ChangeMode(Mode);
        FlagFinishResult = false;
    }

    /// <summary>
    /// The scene can go while automatic play is still on, and nobody else has the handle to let the
    /// screen sleep again.
    /// </summary>
    protected override void OnDestroyed() => ReleaseScreen();

    // Mode

    private AutoModeType Mode => m_manager?.SelectAutoModeType ?? AutoModeType.None;
    private MenuWorldManager? World => m_manager?.PrevManager as MenuWorldManager;

    private void ChangeMode(AutoModeType mode)
    {
        if (m_manager is null)
            return;
        m_manager.SelectAutoModeType = mode;
        // ??= takes at most one hold: changing from repeat to challenge keeps the handle that is
        // there.
        if (mode == AutoModeType.None)
            ReleaseScreen();
        else
            m_handler_never_sleep ??= ScreenHelper.EnterNeverSleep();
    }

    private void ReleaseScreen()
    {
        if (m_handler_never_sleep is null)
            return;
        ScreenHelper.LeaveNeverSleep(m_handler_never_sleep);
        // Emptied so that a second release does nothing and the next ChangeMode can take a new
        // hold.
        m_handler_never_sleep = null;
    }

    /// <summary>From now on every display waits for the player again.</summary>
    public void ChangeModeNone()
    {
        ChangeMode(AutoModeType.None);
        // Takes back an Active that a running countdown still carries; its callback comes all the
        // same, but SetupEntryNextStage then refuses.
        ResultFinishType = FinishType.Invalid;
        m_flag_force_wait = true;
        ShowNothing();
    }

    public void OnClickedButtonClose() => ChangeModeNone();

    public void OnClickedButtonChangeMode()
    {
        // A click that arrives while the button is hidden is ignored.
        if (m_manager is null || !m_obj_button_change_mode.ActiveSelf)
            return;
        // If the default is None too, the click changes nothing but the display.
        ChangeMode(Mode == AutoModeType.None ? m_auto_mode_default : AutoModeType.None);
        ShowInRace();
    }

    /// <summary>The first question starts the wait; true once it is over.</summary>
    public bool CheckWaitTime(int seconds)
    {
        // Asked with 3 seconds at times 100, 102 and 103, it answers false, false, true. The true
        // answer also clears the start, so a question at 104 begins a new wait. Even with 0
        // seconds the first question gets false.
        long now = TimeUtility.GetNowUnixTime();
        if (Mode == AutoModeType.None)
            m_wait_begun = 0;
        else if (m_wait_begun == 0)
            m_wait_begun = now;
        else if (now - m_wait_begun >= seconds)
        {
            m_wait_begun = 0;
            return true;
        }
        return false;
    }

    // Displays of the race

    public void SetupRacePaddock() => StandOver(SceneID.RacePaddockHUD, ShowClose);

    public void SetupRaceSwtich() => StandOver(SceneID.RaceSwitchHUD, ShowClose);

    public void SetupRaceStart() => StandOver(SceneID.RaceStartHUD, ShowClose);

    public void SetupRace() => StandOver(SceneID.HeaderHUDRacerInfo, ShowInRace);

    public void SetupRaceResult() => StandOver(SceneID.RaceResultHUD, ShowClose);

    public void ChangeScenenVisible(bool is_visible)
    {
        // Only the canvas is switched, so a countdown goes on behind it. OrNull covers a scene
        // object that is gone or not yet set.
        if (m_scene_object.OrNull()?.SceneCanvas is { } canvas)
            canvas.Enabled = is_visible;
    }

    private void StandOver(SceneID scene, Action show)
    {
        // A wait begun over the previous display must not shorten the one over this display.
        m_wait_begun = 0;
        show();
        ChangeScenenVisible(true);
        if (m_scene_object != null)
            m_scene_object.IsFrontOf = scene;
    }

    private void ShowNothing() => Show(has_mode_button: false, has_close_button: false);

    private void ShowClose() => Show(has_mode_button: false, Mode != AutoModeType.None);

    /// <summary>
    /// Each call sets all the controls anew and takes the countdown text away. The close button is
    /// switched on when needed but never off here: its animator hides it, and is addressed only
    /// while the button is active.
    /// </summary>
    private void Show(bool has_mode_button, bool has_close_button)
    {
        m_obj_button_change_mode.SetActive(has_mode_button);
        if (has_close_button)
            m_obj_button_close.SetActive(true);
        if (m_obj_button_close.ActiveSelf)
            m_animator_button_close.SetBool("FlagActive", has_close_button);
        m_obj_wait_close.SetActive(false);
    }

    private void ShowInRace()
    {
        Show(has_mode_button: true, has_close_button: false);
        m_text_select_level.Text = LevelText;
        // Picture 0 stands for off and picture 1 for either automatic mode; further ones stay
        // hidden.
        for (int i = 0; i < m_obj_button_change_mode_image.Length; i++)
            m_obj_button_change_mode_image[i].SetActive(i == (Mode == AutoModeType.None ? 0 : 1));
    }

    private string LevelText
    {
        get
        {
            // Goes by the default and not the current mode, so the player can still read what the
            // button would switch on after he has switched it off. Empty when there is no stage or
            // nothing to switch on.
            if (World is not { SelectStageData: not null } world || m_auto_mode_default == AutoModeType.None)
                return "";
            return TextTable.GetText(
                m_auto_mode_default == AutoModeType.AutoPlayChallenge
                    ? "TEXT_ID_AUTOPLAY_CHALLENGE_LEVEL"
                    : "TEXT_ID_AUTOPLAY_REPEAT_LEVEL",
                MenuWorldManager.GetLevelText(world.SelectMapData, world.SelectStageLevel)
            );
        }
    }
}
