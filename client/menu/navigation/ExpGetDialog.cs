/*
 * Shows gained experience as a gauge that fills level by level, or just the level-up band for a
 * station or prefecture. OnInitializeEnd chooses between Run and ShowStationLevel. In Run each
 * step goes through Fill, and a step that is completed also through PlayLevelUp, which calls Turn
 * behind the band, and ShowRewards. While a new level is being shown its data lies in LocalData
 * through Remember, and it is removed at the end. FlagForceClose ends Run's waits for messages and
 * for the closing tap.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Experience gained: the gauge runs level by level, and each new level hands out its rewards. Then a tap closes it.</summary>
[SceneBehaviour]
public sealed class ExpGetDialog : Component
{
    public enum FacadeType
    {
        ExpGetDialog,
    }

    public sealed class SceneArgs
    {
        /// <summary>
        /// Without it Run shows no gain and only waits to be closed.
        /// </summary>
        public AddLevelUpPointInfo? ExpInfo;
        public bool FlagAutoMode,
            IsUgcStationLevelUp,
            IsPrefectureLevelUp,
            IsLast; // it is seen until the next screen is ready

        /// <summary>Opens the window that follows on a station's level: the screen below doesn't light up between them.</summary>
        public Action? OpenNext;
    }

    /// <summary>
    /// Seconds: for filling the gauge once, from the band's start until it hides what is below, and
    /// for staying open after OpenNext.
    /// </summary>
    private const float RUN_SECONDS = 0.6f,
        BAND_COVERS = 0.4f,
        WINDOW_OPENS = 0.3f;
    private const string STATE_LEVEL_UP = "CM_ExpGet_Demo";

    [SceneData]
    private GameObject m_levelup_root = null!;

    [SceneData]
    private Animator m_levelup_animator = null!;

    [SceneData]
    private Label m_get_point_text = null!;

    [SceneData]
    private Label m_level_text = null!;

    [SceneData]
    private Label m_text_next = null!;

    [SceneData]
    private GameObject m_exp_get_obj = null!;

    /// <summary>Hidden at the highest level.</summary>
    [SceneData]
    private GameObject m_obj_next = null!;

    /// <summary>Takes its place there.</summary>
    [SceneData]
    private GameObject m_obj_highest = null!;

    [SceneData]
    private Image m_gauge = null!;

    /// <summary>Whose level it is, if not the player's.</summary>
    [SceneData]
    private GameObject m_obj_whose = null!;

    [SceneData]
    private TextTableText m_text_whose = null!;

    private SceneObject m_scene_object = null!;
    /// <summary>
    /// Set once a level is reached, so that Run synchronizes the user info before it closes.
    /// </summary>
    private bool m_is_dirty;

    /// <summary>None while it tells of a station.</summary>
    public int? ToldLevel { get; private set; }

    /// <summary>Automatic play doesn't wait for a tap.</summary>
    public bool FlagForceClose { get; set; }

    public static ExpGetDialog? GetFacade(FacadeType type = FacadeType.ExpGetDialog) =>
        SceneStock.GetSceneObject(SceneID.ExpGet)?.FindFacade<ExpGetDialog>();

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // The second argument is optional and is called when the scene has finished, not when the
        // gauge has.
        if (arg.ElementAtOrDefault(1) is Action on_finished)
            scene_obj.OnFinished.AddListener(_ => on_finished());
        SceneArgs args = arg.FirstOrDefault() as SceneArgs ?? new SceneArgs();
        m_levelup_root.SetActive(false);
        bool is_station = args.IsUgcStationLevelUp || args.IsPrefectureLevelUp;
        m_exp_get_obj.SetActive(!is_station);
        m_obj_whose.SetActive(is_station);
        m_text_whose.text = args.IsPrefectureLevelUp ? "TEXT_ID_UI_PREFECTURE" : "TEXT_ID_UI_STATION";
        // Run gets a deep copy, so changes to the caller's object can't disturb the steps while
        // they are shown.
        StartRoutine(is_station ? ShowStationLevel(args.OpenNext) : Run(args.ExpInfo.DeepClone(), args.IsLast));
    }

    private IEnumerator ShowStationLevel(Action? open_next)
    {
        yield return PlayLevelUp();
        open_next?.Invoke();
        // Stays for WINDOW_OPENS while the next window comes up over it. With no next window the
        // loop is skipped and the scene closes at once.
        for (float since = 0; open_next is not null && since < WINDOW_OPENS; since += App.Current.Clock.Delta)
            yield return null;
        m_scene_object.CloseSelfScene();
    }

    private IEnumerator Run(AddLevelUpPointInfo? exp, bool is_last)
    {
        // False when exp is null, as a comparison with a missing value is.
        bool has_new_level = exp?.level > exp?.oldLevel;
        // Stored before the first wait and removed only after the last, so a show that is broken
        // off leaves its data in LocalData.
        if (has_new_level)
            Remember(exp);
        while (DialogRoot.IsBelowMessage && !FlagForceClose)
            yield return null;
        if (exp is not null)
        {
            BackgroundLoader.RequestIconList(exp.levelUpList.SelectMany(static level => level.addItemList));
            int level = exp.oldLevel;
            ToldLevel = level;
            // A first step with nextPoint of 0 or less means there is no further level. The loop
            // below then doesn't run, and the gauge stays full as set here.
            m_obj_next.SetActive(exp.levelUpList is [{ nextPoint: > 0 }, ..]);
            m_gauge.FillAmount = 1;
            m_get_point_text.Text = "+" + exp.addPoint.ToString("#,0");
            long from = exp.oldTotalPoint;
            foreach (LevelUpInfo step in exp.levelUpList.TakeWhile(static one => one.nextPoint > 0))
            {
                // From 80 to 230 points with levels at 100 and 250: the first step fills 80 to 100
                // and is completed; the second fills 100 to 230, short of 250, and ends the loop.
                // Reaching a border exactly counts as completed.
                long to = Math.Min(exp.totalPoint, step.nextTotalPoint);
                m_level_text.Text = level.ToString();
                yield return Fill(step, from, to);
                from = to;
                if (to < step.nextTotalPoint)
                    break;
                level++;
                m_is_dirty = true;
                TrackingWrapper.LevelUp(level);
                // The next step is looked up by the new level. If none is found, Turn shows the
                // sign for the highest level.
                yield return PlayLevelUp(() => Turn(level, exp.levelUpList.Find(one => one.level == level && one.nextPoint > 0)));
                // The rewards belong to the step just completed, while level is already the new
                // one.
                if (step.addItemList is { Count: > 0 } rewards)
                    yield return ShowRewards(level, rewards, step.machineSlotCount);
            }
            // Whatever the steps counted, the level named in the data is what stands there at the
            // end.
            m_level_text.Text = exp.level.ToString();
        }
        // Closing needs a released touch or the back key, and no message in front; FlagForceClose
        // overrides both.
        while (!FlagForceClose && (DialogRoot.IsBelowMessage || !CommonInput.IsPull() && !App.Current.Input.IsBackReleased))
            yield return null;
        ButtonExEscManager.NotifyExecuteESC();
        if (!FlagForceClose)
            SoundStock.OnTapped(App.Current.Clock.FrameNumber);
        if (has_new_level)
            Remember(null);
        if (m_is_dirty)
        {
            UserDataHolder.UserInfo.SetDirty();
            UserDataHolder.UserInfo.Synchronize();
        }
        if (is_last)
            m_scene_object.CloseBehindPicture();
        else
            m_scene_object.CloseSelfScene();
    }

    /// <summary>Whoever had the highest level before has nothing to see here.</summary>
    public static bool IsNeedless(AddLevelUpPointInfo? exp) => exp?.levelUpList is [{ nextPoint: <= 0 }, ..];

    /// <summary>
    /// Null clears what was stored.
    /// </summary>
    internal static void Remember(AddLevelUpPointInfo? exp) => LocalData.Change(settings => settings.LevelUp = exp);

    private IEnumerator Fill(LevelUpInfo step, long from, long to)
    {
        // At least 1, so that a step without any width doesn't divide by zero in Show.
        float width = Math.Max(1, step.nextTotalPoint - step.totalPoint);
        bool is_hurried = false;
        // A run takes RUN_SECONDS however many points it covers. A push breaks it off, and the
        // gauge jumps to its end.
        for (float at = 0; at < 1 && !is_hurried; at += App.Current.Clock.Delta / RUN_SECONDS)
        {
            is_hurried = CommonInput.IsPush();
            Show(Easing.Linear(at, from, to, 1));
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Gage_Reel);
            yield return null;
        }
        // The loop ends without having shown the exact end value, so it is set here.
        Show(to);
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Gage_Effect);
        if (is_hurried)
        {
            // The same touch doesn't close the window too.
            while (CommonInput.IsInput())
                yield return null;
            // One frame more, so that the end of this touch is past when Run asks for a release.
            yield return null;
        }

        void Show(float total)
        {
            // For a step from 100 to 250 and a total of 175 the gauge stands at 75 / 150 = 0.5,
            // and 75 points are left.
            m_gauge.FillAmount = (total - step.totalPoint) / width;
            m_text_next.Text = ((long)(step.nextTotalPoint - total)).ToString("#,0");
        }
    }

    private void Turn(int level, LevelUpInfo? next)
    {
        ToldLevel = level;
        m_level_text.Text = level.ToString();
        m_obj_next.SetActive(next is not null);
        m_obj_highest.SetActive(next is null);
        // At the highest level the gauge stays full, as Fill left it.
        if (next is null)
            return;
        m_gauge.FillAmount = 0;
        m_text_next.Text = next.nextPoint.ToString("#,0");
    }

    /// <param name="turn">Changes what stands below the band while nobody sees it.</param>
    private IEnumerator PlayLevelUp(Action? turn = null)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Level_Up);
        m_levelup_root.SetActive(true);
        bool is_over = false;
        MenuUtility.WaitAnimation(m_levelup_animator, STATE_LEVEL_UP, layer_index: 0, () => is_over = true, flag_start: true);
        for (float since = 0; !is_over; since += App.Current.Clock.Delta)
        {
            if (since > BAND_COVERS)
            {
                // Set to null after the call, so it runs once and not in each later frame.
                turn?.Invoke();
                turn = null;
            }
            yield return null;
        }
        // Does it now if the animation was over before BAND_COVERS had passed; otherwise turn is
        // already null.
        turn?.Invoke();
        m_levelup_root.SetActive(false);
    }

    private static IEnumerator ShowRewards(int level, List<SimpleItem> rewards, int machine_slots)
    {
        bool is_over = false;
        SelectDialog? dialog = MenuUtility.InstantiateRewardList(
            rewards,
            () => is_over = true,
            SelectDialog.DialogType.Reward,
            message: TextTable.GetText(machine_slots > 0 ? "TEXT_ID_UI_REWARD_LEVEL_SLOT" : "TEXT_ID_UI_REWARD_LEVEL_FULL", level),
            title: "TEXT_ID_UI_REWARD_LEVEL_UP"
        );
        // With no dialog nothing would ever set is_over, and the wait below wouldn't end.
        if (dialog is null)
            yield break;
        // Automatic play closes the list itself. By then it may already be gone, hence the check.
        MenuRaceSelectAutoPlay.GoOnLater(() => dialog.OrNull()?.Close(() => is_over = true));
        while (!is_over)
            yield return null;
    }
}
