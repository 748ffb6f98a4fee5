/*
 * Runs the screen of one map, from loading its data to opening a stage on it. Gather takes the
 * Opening, picks the manager and requests whatever is missing; Setup then draws the icons, scrolls
 * to a stage, lets StartRaceResult play the changes and draws again. The selected stage lives in
 * the manager, so it has to be set there before OpenSelectStage, which reads it and branches to
 * the info panel or to a talk. When the info panel closes, its flags decide where the player goes
 * next. The lesson for beginners hangs on whether a stage of this map has been won.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;
using static Tavrin.Protocol.Definitions.Tutorial;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>One map of the world with its stages. After a race it shows first how things stood, then what has changed.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldSelectStage : MenuScreen, ILinkFollower
{
    private const int MUSIC = 41;

    public enum FacadeType
    {
        MenuWorldSelectStage,
        Num,
    }

    /// <summary>
    /// Carries the arguments of a scene change to Gather, which keeps them in m_wish because Setup
    /// needs ProgressNo and FinishType later. Zero in StageId or ProgressNo means that none was
    /// asked for.
    /// </summary>
    public sealed record Opening
    {
        public MenuWorldManager? Manager { get; init; }
        public int MapId { get; init; }

        /// <summary>Opened at once.</summary>
        public int StageId { get; init; }
        public int Level { get; init; }

        /// <summary>How the races that ran by themselves have ended.</summary>
        public FinishType FinishType { get; init; } = FinishType.Invalid;
        public int ProgressNo { get; init; }
        public MenuWorldManager.PrevSceneInfo? PrevScene { get; init; }
    }

    private MenuWorldManager? m_manager;
    private Opening m_wish = new();

    protected override string StateIn => "Map_In";

    public static SceneRequest? ChangeScene(
        MenuWorldManager? manager,
        int select_map_id,
        int select_stage_id,
        int select_level = 0,
        Footer.BadgeManager? badge_manager = null,
        FinishType autoplay_finish_type = FinishType.Invalid,
        MenuWorldManager.PrevSceneInfo? prev_scene_info = null
    ) =>
        Open(
            new Opening
            {
                Manager = manager,
                MapId = select_map_id,
                StageId = select_stage_id,
                Level = select_level,
                FinishType = autoplay_finish_type,
                PrevScene = prev_scene_info,
            }
        );

    /// <summary>
    /// The progress number is a fallback: SetupProgressStage looks at it when Setup has found no
    /// selected stage.
    /// </summary>
    public static SceneRequest? ChangeSceneByProgressNo(
        MenuWorldManager? manager,
        int progress_no,
        int select_stage_id,
        Footer.BadgeManager? badge_manager
    ) =>
        Open(
            new Opening
            {
                Manager = manager,
                StageId = select_stage_id,
                ProgressNo = progress_no,
            }
        );

    /// <summary>
    /// Null when there is no active scene to change from, so callers must expect no request.
    /// </summary>
    private static SceneRequest? Open(Opening opening) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldSelectStage, opening);

    public static MenuWorldSelectStage? GetFacade(FacadeType type = FacadeType.MenuWorldSelectStage) =>
        type == FacadeType.MenuWorldSelectStage
            ? SceneStock.GetSceneObject(SceneID.WorldSelectStage)?.FindFacade<MenuWorldSelectStage>()
            : null;

    /// <summary>
    /// Going back does the same as the close button, and true is returned whatever came of it.
    /// </summary>
    protected override bool TakeWayBack()
    {
        OnClickedButtonClose();
        return true;
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_wish = opening;
        // Setup relies on m_manager being set here. A caller may bring its own manager; otherwise
        // the shared instance is used.
        m_manager = opening.Manager ?? MenuWorldManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        m_manager.SelectPrevSceneInfo = opening.PrevScene;
        MissionAchievementDisplay.WaitFor(this); // the challenges count up where banners lie
        // The map's bgmId is an offset: 2 gives track 43, and without a selected map it is track
        // 41.
        SoundUtility.PlayBGM(MUSIC + (m_manager.SelectMapData?.bgmId ?? 0));
        // When this check fails the screen is left before any of the requests below is made.
        if (!m_manager.CheckActiveEvent())
        {
            needs.Leave();
            return;
        }
        // A missing or outdated list is reloaded together with the selection. With a fresh list
        // the stage is selected at once, and a StageId of 0 leaves the manager's selection as it
        // is.
        if (m_manager.StageList is null || m_manager.IsOutOfDate)
            needs.Answer(done => m_manager.RefleshSelectInfo(done, opening.MapId, opening.StageId, opening.Level));
        else if (opening.StageId > 0)
            m_manager.SetSelectStage(opening.StageId, opening.Level);
        // Synchronizing must be started before the wait below is registered, or there would be
        // nothing to wait for.
        UserDataHolder.ItemList.SynchronizeAllIfNeeds();
        needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix));
    }

    protected override void Setup()
    {
        // This first drawing shows the stages as they stood before the result; the callback
        // further down draws them a second time.
        SetupStageIcon();
        SetupRouteIcon();
        UpdateView();
        m_manager!.SetupLocalBadge();
        // Comes before SetupProgressStage, which keeps its hands off a stage that is already
        // selected. The result travels on to OpenSelectStage as the retry flag.
        bool flag_retry = m_manager.SetupPrevSelectStage();
        SetupProgressStage(m_wish.ProgressNo);
        // Scrolls to the selected stage, or else to the map's last one. Beginners without a
        // selection get 0, as does a map that isn't known.
        int target = m_manager.SelectStageData?.raceWorldStageId
            ?? (MenuTutorialManager.CheckBeginner() ? 0 : m_manager.SelectMapData?.lastStageId ?? 0);
        // Input stays locked through scrolling and result, until the callback releases it after
        // the second drawing.
        Lock(true);
        StartRoutine(SetupScrollPos(target, 5, () => StartRaceResult(() =>
                {
                    SetupStageIcon();
                    UpdateView();
                    Lock(false);
                    // Releases the display that WaitFor held back in Gather.
                    MissionAchievementDisplay.GoOnAfter(this);
                    InstantiateFinishTypeDialog(m_wish.FinishType, () => m_manager.CheckDayChange(is_changed =>
                        {
                            // Each of these means that something else takes over, so no stage is
                            // opened and no lesson begins.
                            if (is_changed || IsDestroyed || MenuMissionTop.CheckBeginnerMissionClear())
                                return;
                            // the first lesson shows which stage to open
                            if (HasWonHere != false || !MenuTutorialManager.SkipTo(Footer.GetSceneName(SceneID.WorldSelectStage)))
                                OpenSelectStage(flag_retry);
                            if (MenuWorldStageInfo.IsRequiredExceptionalTutorial(flag_retry))
                                return;
                            // After a win the lesson jumps to its closing words; before it, the
                            // way to the race is shown again. ExecuteTutorial follows in both
                            // cases, so the result of PointAtFirstRace isn't needed here.
                            if (HasWonHere == true)
                                MenuTutorialManager.SkipToLastWords(WORLD_1_1, Footer.GetSceneName(SceneID.WorldSelectStage));
                            else
                                PointAtFirstRace();
                            ExecuteTutorial();
                        }));
                })));
    }

    /// <summary>The first stage from a point of the story on that isn't cleared yet.</summary>
    private void SetupProgressStage(int progress_no)
    {
        // Does nothing without a progress number, with a stage already selected, or before the
        // list is loaded.
        if (progress_no == 0 || m_manager is not { SelectStageData: null, StageList: { } stages })
            return;
        // Keeps the order of the master rows and skips those the player's list lacks: of rows 11,
        // 12 and 13, with 11 cleared and 12 missing, 13 is chosen.
        RaceWorldStage? next = (MasterDataHolder.RaceWorldStage?.GetProgressStageList(progress_no) ?? [])
            .Select(row => stages.Find(stage => stage.raceWorldStageId == row.raceWorldStageId))
            .FirstOrDefault(static stage => stage is not null && !MenuWorldManager.CheckStageClear(stage));
        if (next is not null)
            m_manager.SetSelectStage(next, 0);
    }

    // A stage

    public bool CheckMapId(int select_map_id) => m_manager?.SelectMapData is { } map && map.raceWorldMapId == select_map_id;

    /// <summary>
    /// True says that there is a manager and the id is at least 1, not that a stage was opened: an
    /// id missing from the list finds null, and the overload returns at once.
    /// </summary>
    public bool OnSelectStage(int select_stage_id, int select_stage_level)
    {
        if (m_manager is null || select_stage_id < 1)
            return false;
        OnSelectStage(m_manager.StageList?.Find(stage => stage.raceWorldStageId == select_stage_id), select_stage_level);
        return true;
    }

    public void OnSelectStage(RaceWorldStage? stage_data, int select_stage_level = 0)
    {
        if (stage_data is null || m_manager is null)
            return;
        // Must come first, because OpenSelectStage takes the stage from the manager and not from
        // an argument.
        m_manager.SetSelectStage(stage_data, select_stage_level);
        OpenSelectStage(false);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>Links to a stage of this map need no other screen.</summary>
    public bool FollowLink(Footer.SceneNameType type, int param1, int param2, int param3)
    {
        // False leaves the link to the caller. Here param1 is the map, param2 the stage and param3
        // its level; a link to this map counts as followed even if its stage isn't found.
        if (
            type is not (Footer.SceneNameType.World or Footer.SceneNameType.WorldEvent or Footer.SceneNameType.WorldLimited)
            || !CheckMapId(param1)
        )
            return false;
        OnSelectStage(param2, param3);
        return true;
    }

    private void OpenSelectStage(bool flag_retry)
    {
        if (
            m_manager?.SelectStageData is not { } stage
            || MasterDataHolder.RaceWorldStage?.GetWorldStage(stage.raceWorldStageId) is not { } master
        )
            return;
        // A stage of any other type opens nothing.
        if (master.stageType is STAGE_TYPE_RACE or STAGE_TYPE_BOSS_RACE)
            OpenStageInfo(flag_retry);
        else if (master.stageType == STAGE_TYPE_CONVERSATION)
            OpenSceneTalk(stage, master);
    }

    private void OpenStageInfo(bool flag_enable_retry) =>
        MenuWorldStageInfo
            .OpenScene(m_manager, flag_enable_retry)
            ?.AddFinishedEvent(_ =>
            {
                // The panel's flags tell why it was closed, and the first that is set wins: entry,
                // ranking, then profile. From the profile the player returns to the same panel
                // with the same retry flag. With none set the map is shown again, and the lesson
                // goes on if no stage has been won.
                var panel = MenuWorldStageInfo.GetFacade();
                if (panel is { FlagEntry: true })
                    panel.ChangeSceneRace(true);
                else if (panel is { FlagRanking: true })
                    MenuUtility.WaitCount(1, () => MenuWorldRanking.ChangeScene(m_manager, response: null));
                else if (panel is { FlagProfile: true })
                    MenuWorldStageInfo.OpenTopRacerProfile(m_manager, SceneID.WorldSelectStage, () => OpenStageInfo(flag_enable_retry));
                else if (!IsDestroyed)
                {
                    UpdateView();
                    if (PointAtFirstRace())
                        ExecuteTutorial();
                }
            });

    /// <summary>Until a stage is won, the first lesson leads to the race and praises nothing.</summary>
    private bool PointAtFirstRace() =>
        HasWonHere == false && MenuTutorialManager.ShowWayAgain(Footer.GetSceneName(SceneID.WorldSelectStage));

    /// <summary>
    /// Three answers: null while manager or list is missing, false when no stage is cleared, true
    /// from the first cleared one on. Comparing with == false therefore demands a loaded list,
    /// while != false also lets the unknown case through.
    /// </summary>
    private bool? HasWonHere => m_manager?.StageList?.Exists(MenuWorldManager.CheckStageClear);

    // Keys

    public void OnClickedButtonClose()
    {
        if (m_manager is not { } manager)
            return;
        // A previous scene that lies behind the map list isn't entered directly: it is handed on
        // to the list, from where the way back continues.
        MenuWorldManager.PrevSceneInfo? behind_list = manager.SelectPrevSceneInfo is { IsBehindList: true } before ? before : null;
        // True means that the previous scene is already opening, so the selection stays untouched.
        if (behind_list is null && manager.ChangePrevScene())
            return;
        // Selection and remembered race state belong to the manager, which outlives this screen,
        // so they are cleared before the list opens.
        manager.ClearSelectStage();
        manager.ClearPrevRaceStageInfo();
        MenuWorldSelectMap.ChangeScene(
            manager,
            unlock_map_id_list: null,
            manager.SelectMapData?.worldType ?? WORLD_TYPE_NORMAL,
            prev_scene_info: behind_list
        );
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    public void OnClickedButtonEvent()
    {
        if (m_manager?.SelectMapData is not { } map)
            return;
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.EventInformation, map.informationEventId);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonMision()
    {
        if (m_manager?.SelectMapData is not { } map)
            return;
        m_manager.OpenSceneMissionTop(map, (int)SceneID.WorldSelectStage, m_manager);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void ExecuteTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // Two buttons can be pointed at: that of the first stage icon and the footer's
                // home button. For other ids, button stays null.
                MenuWorldStageIcon? first = button_id == Protocol.Definitions.Button.WORLD_STAGE_TOP ? Icons.FirstOrDefault() : null;
                GameObject? button = first?.GetButtonObject(button_id)
                    ?? (button_id == Protocol.Definitions.Button.FOOTER_HOME ? m_footer.OrNull()?.GetButtonObject(button_id) : null);
                List<GameObject> beside = first is null ? [] : [first.GetLevelObject(), first.GetLockObject(), first.GetNewObject()];
                MenuTutorialManager.InstantiateViewArrowObject(
                    button,
                    arrow_position,
                    arrow_type,
                    ExecuteTutorial,
                    flag_truncate_children: false,
                    beside
                );
                // Each cleared step starts the next one by calling ExecuteTutorial again, unless
                // the screen has gone in the meantime.
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    if (is_cleared && !IsDestroyed)
                        ExecuteTutorial();
                });
            }
        );

    /// <summary>
    /// The arrow is handled by the static tutorial manager, so it is removed explicitly along with
    /// the screen.
    /// </summary>
    protected override void OnDestroyed() => MenuTutorialManager.DestoryArrow();
}
