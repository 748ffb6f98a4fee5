/*
 * Runs the mission screen from opening to closing. The static methods pack an Opening for one of
 * two scenes; Gather reads it, gets the campaign list and then the missions of the campaign it
 * chooses, and Setup draws them and shows the screen a little later. After that, changes of
 * campaign go through OnChangedSelectCampaign, which fetches by SetupCampaign before it redraws.
 * The manager holds the campaigns and m_select_index points into its list, so the index has to be
 * looked up again when the list changes. OnDestroyed reports whether a mission was cleared.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuMissionManager;

namespace Tavrin.Client.Menu;

/// <summary>The missions of one campaign. Beginners have three campaigns as steps, in a scene of its own.</summary>
[SceneBehaviour]
public sealed partial class MenuMissionTop : MenuScreen
{
    /// <summary>
    /// The number is used directly as the image index of a tab, so the order has to match the
    /// images set up in the scene.
    /// </summary>
    public enum TabImageIndex
    {
        NotSelected,
        Selected,
        Locked,
        Num,
    }

    /// <summary>
    /// What a caller hands to Gather. What is left out keeps its default: side selection is on, and
    /// a previous scene of -1 means none.
    /// </summary>
    public sealed record Opening
    {
        /// <summary>Told whether a mission has been cleared.</summary>
        public Action<bool>? OnFinished { get; init; }
        public MenuMissionManager? Manager { get; init; }
        /// <summary>
        /// Anything below 1 counts as not chosen and lets the campaign id or the flags decide.
        /// </summary>
        public int Index { get; init; }

        /// <summary>Chosen in place of an index.</summary>
        public int CampaignId { get; init; }

        /// <summary>The first campaign that isn't for beginners.</summary>
        public bool IsComeback { get; init; }
        public bool HasSideSelect { get; init; } = true;
        public int PrevSceneId { get; init; } = -1;
        public object? PrevManager { get; init; }
    }

    /// <summary>
    /// Counts to wait before the screen appears, by which time the list has been laid out and moved
    /// to its top.
    /// </summary>
    private const int SHOWN_AFTER = 10;

    [SceneData]
    private ScrollView m_scroll_rect = null!;
    private MenuMissionManager m_manager = null!;
    private Action<bool>? m_on_finished;
    /// <summary>
    /// An index into m_manager.CampaignList, not an id; it is used by the redraw, the reward
    /// requests and the way to the work.
    /// </summary>
    private int m_select_index,
        m_mission_campain_id,
        m_prev_scene_id = -1;
    /// <summary>
    /// Set once a reward has been taken and never reset, as the screen reports it only when it is
    /// destroyed.
    /// </summary>
    private bool m_flag_cleared_mission,
        m_flag_side_select = true;
    private object? m_prev_manager;
    /// <summary>
    /// Stays null outside the beginners' scene. Otherwise it has one place per step, null where the
    /// campaign isn't listed, and such a tab is locked.
    /// </summary>
    private List<MissionCampaignData?>? m_mission_list_beginner;

    /// <summary>
    /// Decided by the scene, not by the campaign shown, so it can be asked before any campaign is
    /// loaded.
    /// </summary>
    private bool IsForBeginners => m_scene_object.SceneID == SceneID.MissionBeginner;

    private static SceneID SceneFor(bool flag_beginner) => flag_beginner ? SceneID.MissionBeginner : SceneID.MissionTop;

    /// <summary>
    /// Gives null when no scene is active, as there is nothing to open it from.
    /// </summary>
    public static SceneRequest? OpenScene(
        Action<bool>? on_finished,
        int select_index,
        MenuMissionManager? menu_mission_manager,
        bool flag_beginner,
        bool flag_comeback = false,
        bool flag_side_select = true,
        int prev_scene_id = -1,
        object? prev_manager = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneFor(flag_beginner),
                new Opening
                {
                    OnFinished = on_finished,
                    Manager = menu_mission_manager,
                    Index = select_index,
                    IsComeback = flag_comeback,
                    HasSideSelect = flag_side_select,
                    PrevSceneId = prev_scene_id,
                    PrevManager = prev_manager,
                }
            );

    public static SceneRequest? OpenSceneByCampaignId(
        int campaign_id,
        Action<bool>? on_finished,
        bool flag_beginner,
        bool flag_side_select = true,
        int prev_scene_id = -1,
        object? prev_manager = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneFor(flag_beginner), ForCampaign(campaign_id, on_finished, flag_side_select, prev_scene_id, prev_manager));

    public static SceneRequest? ChangeSceneByCampaignId(
        int campaign_id,
        Action<bool>? on_finished,
        bool flag_beginner,
        bool flag_side_select,
        int prev_scene_id = -1,
        object? prev_manager = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(SceneFor(flag_beginner), ForCampaign(campaign_id, on_finished, flag_side_select, prev_scene_id, prev_manager));

    /// <summary>
    /// Leaves the index at 0 on purpose: Gather then turns to FirstChoice, which looks for the
    /// campaign id.
    /// </summary>
    private static Opening ForCampaign(
        int campaign_id,
        Action<bool>? on_finished,
        bool flag_side_select,
        int prev_scene_id,
        object? prev_manager
    ) =>
        new()
        {
            CampaignId = campaign_id,
            OnFinished = on_finished,
            HasSideSelect = flag_side_select,
            PrevSceneId = prev_scene_id,
            PrevManager = prev_manager,
        };

    protected override bool HasBackGround => false;
    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_on_finished = opening.OnFinished;
        m_select_index = opening.Index;
        m_mission_campain_id = opening.CampaignId;
        m_flag_side_select = opening.HasSideSelect;
        m_prev_scene_id = opening.PrevSceneId;
        m_prev_manager = opening.PrevManager;
        // A manager that is passed in brings its loaded list along and spares the request below;
        // otherwise a new one is made for this scene.
        m_manager = opening.Manager ?? new MenuMissionManager { SceneObject = m_scene_object };
        m_scene_object.IsFrontOf = SceneID.Footer;
        if (m_manager.CampaignList is null)
            needs.Answer((Action<bool> done) => m_manager.RequestCampaignList(done));
        // The choice needs the campaign list, so it waits until the first answer is in.
        needs.Then(() =>
        {
            if (m_select_index < 1)
                m_select_index = FirstChoice(opening.IsComeback);
            needs.Answer(
                (Action<bool> done) =>
                    SetupCampaign(m_select_index, _ =>
                        done(
                            m_manager.CampaignList is { } campaigns
                                && (campaigns.Count == 0 || campaigns[m_select_index].MissionList is not null)
                        )
                    )
            );
        });
    }

    protected override void Setup()
    {
        UpdateView(false);
        // Runs alongside the wait below, so the list is already at its top when the screen
        // appears.
        StartRoutine(KeepAtTop());
        MenuUtility.WaitCount(SHOWN_AFTER, () =>
        {
            if (IsDestroyed)
                return;
            Show();
            // The lesson points at buttons, so it starts only when the screen has finished coming
            // in.
            MenuUtility.WaitAnimation(m_animator, StateIn, 0, CheckBeginnerTutorial);
        });
    }

    /// <summary>
    /// A campaign id goes first, then the comeback flag, then the beginners' latest step. What
    /// isn't found gives -1, which becomes the first campaign.
    /// </summary>
    private int FirstChoice(bool flag_comeback)
    {
        if (m_manager.CampaignList is not { } campaigns)
            return 0;
        if (m_mission_campain_id >= 1)
            return Math.Max(0, m_manager.ConvertCampaignIdToIndex(m_mission_campain_id));
        if (flag_comeback)
            return Math.Max(0, campaigns.FindIndex(static one => !one.IsBeginner));
        return IsForBeginners ? LatestStep : 0;
    }

    /// <summary>
    /// Relies on the beginners' steps standing in ascending order in the campaign list.
    /// </summary>
    private int LatestStep => Math.Max(0, m_manager.CampaignList?.FindLastIndex(static one => one.IsBeginner) ?? 0);

    /// <summary>
    /// Sets the selection and makes sure its missions are requested. It moves m_select_index before
    /// the answer comes, so a caller that may fail has to remember the old one, as
    /// OnChangedSelectCampaign does.
    /// </summary>
    private void SetupCampaign(int index, Action<bool>? on_finished)
    {
        if (m_manager.CampaignList is not { } campaigns)
        {
            on_finished.SafeInvoke(false);
            return;
        }
        // As uint a negative index becomes huge: -1 turns into 4294967295, fails the comparison
        // and gives 0, just as an index past the end does.
        m_select_index = (uint)index < (uint)campaigns.Count ? index : 0;
        if (campaigns.Count == 0)
        {
            on_finished.SafeInvoke(false);
            return;
        }
        // Needs a value first, since the callback holds it and may run before the request returns;
        // it then reports false. That is why callers look at MissionList rather than at this
        // result.
        bool is_asked = false;
        is_asked = m_manager.RequestMissionList(campaigns[m_select_index].CampaignId, flag_force: false, _ =>
        {
            // Built anew with each answer, so the tabs follow the current campaigns. The place is
            // the list type minus FIRST_STEP.
            if (IsForBeginners)
                m_mission_list_beginner =
                [
                    .. Enumerable
                        .Range(FIRST_STEP, LAST_STEP - FIRST_STEP + 1)
                        .Select(type => campaigns.Find(one => one.Campaign?.missionListType == type)),
                ];
            on_finished.SafeInvoke(is_asked);
        });
    }

    private IEnumerator KeepAtTop()
    {
        // Lasts two frames longer than the wait before showing, 12 in all, so a late layout can't
        // move the list just as it appears.
        for (int frame = 0; frame < SHOWN_AFTER + 2; frame++)
        {
            ScrollToTop();
            yield return null;
        }
    }

    private void ScrollToTop() => m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };

    private void OnChangedSelectCampaign(int index, Action? on_finished = null, bool flag_in_animation = false)
    {
        int before = m_select_index;
        // The outcome is judged by whether missions are there. If not, the earlier selection
        // returns and is drawn again.
        SetupCampaign(index, _ =>
        {
            if (IsDestroyed)
                return;
            if (m_manager.CampaignList?.ElementAtOrDefault(m_select_index)?.MissionList is null)
                m_select_index = before; // it may have ended meanwhile
            UpdateView(flag_in_animation);
            // Scrolling has to follow the redraw by a count. Only then is the caller told, so
            // GoToStep finds the new plates in place.
            MenuUtility.WaitCount(1, () =>
            {
                if (IsDestroyed)
                    return;
                ScrollToTop();
                on_finished?.Invoke();
            });
        });
    }

    /// <returns>False when that step is shown already, or isn't there.</returns>
    private bool SelectTab(int tab, Action? on_finished = null, bool flag_in_animation = false)
    {
        int index = 0;
        // Without steps the tab number isn't looked at and the first campaign is meant.
        if (m_mission_list_beginner is { } steps)
        {
            if (steps.ElementAtOrDefault(tab) is not { } step)
                return false;
            index = Math.Max(0, m_manager.ConvertCampaignIdToIndex(step.CampaignId));
        }
        // The caller's callback won't run on false, so it mustn't wait for it.
        if (index == m_select_index)
            return false;
        OnChangedSelectCampaign(index, on_finished, flag_in_animation);
        return true;
    }

    public void OnClickedButtonSelectTub(int tab) => SelectTab(tab);

    /// <summary>Where the mission can be worked on. This screen goes first, and with it the list that it was opened from.</summary>
    private void OnChallengeScene(string challenge_scene)
    {
        if (challenge_scene.Length == 0)
            return;
        // A beginner who came from no other scene is led back to these steps after the work; a
        // scene that was given is kept.
        if (IsForBeginners && m_prev_scene_id < 0)
            m_prev_scene_id = (int)SceneID.MissionBeginner;
        int campaign = m_manager.ConvertIndexToCampaignId(m_select_index),
            prev_scene_id = m_prev_scene_id;
        // This screen is gone by then, and with it everything that holds it.
        object? prev_manager = m_prev_manager;
        // Copied to a local so that the callback doesn't need this screen's fields after it has
        // closed.
        MenuMissionManager manager = m_manager;
        // Registered before the scene is closed, as the change happens only when that has
        // finished. The campaign's missions are dropped because the work will change their counts.
        m_scene_object.OnFinished.AddListener(_ => MenuUtility.WaitCount(1, () =>
            {
                manager.RemoveMission(campaign);
                Footer.ChangeScene(challenge_scene, on_finished: null, prev_scene_id, prev_manager);
                SoundUtility.PlayMenuSE_NORMALDECIDE();
            }));
        if (SceneStock.GetSceneObject(SceneID.MissionList) is { } list)
            list.CloseSelfScene();
        m_scene_object.CloseSelfScene();
    }

    public void OnClickedButtonClosed()
    {
        m_scene_object.CloseBehindPicture();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    protected override void OnDestroyed()
    {
        // What the manager remembers of the first steps is dropped with the beginners' scene, so
        // the next opening doesn't start from it.
        if (IsForBeginners)
            MenuMissionManager.ForgetFirstSteps();
        if (m_on_finished is not null)
            m_on_finished.SafeInvoke(m_flag_cleared_mission);
        else if (m_flag_cleared_mission)
            MenuMissionManager.RefreshMarks(); // home, where it's done otherwise, isn't below
    }

    // Lessons

    private void CheckBeginnerTutorial()
    {
        // The lesson belongs to the first step only: once a later one is listed the latest step
        // has another type, and nothing is shown.
        if (
            IsDestroyed
            || !IsForBeginners
            || m_manager.CampaignList?.ElementAtOrDefault(LatestStep)?.Campaign?.missionListType != FIRST_STEP
        )
            return;
        // Only the first active lesson of this scene counts; if another one is due, this one isn't
        // started from here.
        if (
            MenuTutorialManager.GetActiveMasterData(Footer.GetSceneName(SceneID.MissionBeginner))?.FirstOrDefault()?.tutorialId
            == Protocol.Definitions.Tutorial.BEGINNER_MISSION
        )
            ExecuteTutorial();
    }

    /// <summary>
    /// The tutorial gets a function, not a button, so the plates are searched when it asks. The
    /// first plate that knows the button id gives its key; an id that no plate knows gives null.
    /// </summary>
    private void ExecuteTutorial() =>
        MenuTutorialManager.executeTutorial(button_id =>
            Plates.Select(plate => plate.GetButtonObject(button_id)).FirstOrDefault(static button => button is not null)
        );
}
