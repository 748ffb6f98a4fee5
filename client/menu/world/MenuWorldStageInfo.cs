using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>Everything about a stage before it is raced. Whoever opened it reads here how the player has left.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldStageInfo : MenuScreen
{
    public enum FacadeType
    {
        WorldStageInfo,
        Num,
    }

    public enum TitleLogoType
    {
        Invalid = -1,
        ContinuousLimited,
        SeriouseLimited,
        Num,
    }

    private MenuWorldManager m_manager = null!;
    private bool m_flag_enable_retry;
    private int m_time_attack_rank;
    private ModelCourse? m_model_course;

    protected override string StateIn => "CM_Dialog_In";
    protected override bool HasBackGround => false;

    /// <summary>Enter the race.</summary>
    public bool FlagEntry { get; private set; }

    /// <summary>And again and again.</summary>
    public bool FlagAutoMode { get; private set; }
    public bool FlagRanking { get; private set; }
    public bool FlagProfile { get; private set; }

    private sealed record Opening(MenuWorldManager? Manager, bool CanRetry);

    public static SceneRequest? OpenScene(MenuWorldManager? manager, bool flag_enable_retry) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WorldStageInfo, new Opening(manager, flag_enable_retry));

    public static MenuWorldStageInfo? GetFacade(FacadeType type = FacadeType.WorldStageInfo) =>
        type == FacadeType.WorldStageInfo ? SceneStock.GetSceneObject(SceneID.WorldStageInfo)?.FindFacade<MenuWorldStageInfo>() : null;

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = opening?.Manager ?? MenuWorldManager.GetInstance();
        m_flag_enable_retry = opening is { CanRetry: true };
        m_manager.SceneObject = m_scene_object;
        needs.Table(UserDataHolder.ItemListConsumeItem);
        if (ModelCourse.GetFacade() == null)
            needs.Scene(ModelCourse.AddScene());
        int stage = m_manager.SelectStageData?.raceWorldStageId ?? m_manager.GetLastContinuousStageData()?.raceWorldStageId ?? 0;
        if (stage >= 1 && IsTimeAttack(stage))
            needs.Answer((Action done) => m_manager.RequestTimeAttackRankingSelfRank(stage, rank =>
                    {
                        m_time_attack_rank = rank;
                        done();
                    }));
    }

    private bool IsTimeAttack(int stage_id) => MenuWorldManager.GetTimeAttackData(m_manager.SelectMapData)?.raceWorldStageId == stage_id;

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        FlagAutoMode = m_manager.SelectStageData is { } stage && stage.raceWorldStageId == m_manager.AutoPlayStageId;
        if (m_manager.ContinuousStageList is { Count: > 0 } series)
            m_manager.SetSelectStage(series[0]);
        UpdateView();
        if (IsRequiredExceptionalTutorial(m_flag_enable_retry))
            ExecuteExceptionalTutorial();
        else
            ExecuteTutorial();
        SetupCourseThumbnail();
        m_course_image_creator.StartCreateSprite();
    }

    protected override void OnDestroyed() => ClearCourseThumbnail();

    /// <summary>The map may have closed; the day's entries are there again, and a bonus may have begun.</summary>
    protected override void OnNewHour()
    {
        if (m_manager.CheckActiveEvent())
            m_manager.RefleshSelectInfo(
                _ =>
                {
                    if (IsDestroyed)
                        return;
                    UpdateView();
                    m_manager.OnDayShown();
                },
                map_id: 0,
                stage_id: 0,
                m_manager.SelectStageLevel
            );
    }

    /// <summary>The way into the race, once the panel has gone.</summary>
    public void ChangeSceneRace(bool can_repeat) =>
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            RaceTypeOfMap,
            entry_info: null,
            m_manager,
            can_repeat && FlagAutoMode ? m_manager.GetSelectStageAutoMode() : AutoModeType.None
        );

    private MenuRaceSelectManager.RaceType RaceTypeOfMap =>
        m_manager.IsContinuousLimited ? MenuRaceSelectManager.RaceType.WorldContinuousLimited : MenuRaceSelectManager.RaceType.World;

    // Keys

    public void OnClickedButtonEntry()
    {
        if (!m_manager.CheckActiveEvent() || !CheckUnlocked() || !CheckPlayCount())
            return;
        FlagEntry = true;
        LeadOn(OutGame_SE.Menu_General_Final_Decide);
    }

    /// <summary>The panel is seen until the next screen is there.</summary>
    private void LeadOn(int sound)
    {
        SoundUtility.PlayMenuSE(sound);
        m_scene_object.CloseBehindPicture();
    }

    private void Leave(int sound)
    {
        m_scene_object.CloseSelfScene();
        DialogShade.Stay();
        SoundUtility.PlayMenuSE(sound);
    }

    private bool CheckUnlocked()
    {
        if (m_manager.SelectStageData?.unlockStatus != STAGE_UNLOCK_STATUS_LOCK)
            return true;
        MenuUtility.InstantiateMessageBoxOk(WhyLocked("TEXT_ID_WORLD_ATTENTION_LOCK_STARS", "TEXT_ID_WORLD_ATTENTION_LOCK_STAGE"));
        return false;
    }

    /// <param name="stars">Where stars are missing; it takes how many are needed and won.</param>
    /// <param name="stages">Where stages are.</param>
    private string WhyLocked(string stars, string stages)
    {
        int needed = MenuWorldStageIcon.GetStageUnlockChallengeNum(m_manager.SelectStageData?.raceWorldStageId ?? 0),
            won = m_manager.SelectMapData?.stageChallengeProgress?.current ?? 0;
        return needed > won ? TextTable.GetText(stars, needed, won) : stages;
    }

    private bool CheckPlayCount()
    {
        if (MenuWorldManager.GetPlayCount(m_manager.SelectMapData) > 0)
            return true;
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_PLAYABLE_COUNT", flag_error_se: true);
        return false;
    }

    public void OnClickedButtonRetry()
    {
        if (!m_flag_enable_retry || !m_manager.CheckActiveEvent() || !CheckUnlocked() || !CheckPlayCount())
            return;
        AutoModeType mode = FlagAutoMode ? m_manager.GetSelectStageAutoMode() : AutoModeType.None;
        SelectDialog? question = m_manager.InstantiateEntryDialog(flag_retry: true, mode, yes =>
        {
            if (IsDestroyed)
                return;
            if (!yes)
            {
                UpdateView();
                return;
            }
            s_has_retried = true;
            if (MenuWorldManager.GetConsumeItemId(m_manager.SelectMapData) is > 0 and var cost)
                MenuUtility.SetDirty(cost);
            MenuUtility.TakeMachineInPlaceOfKit();
            List<MenuRaceSelectManager.EntryInfo?> entry = [new(MenuUtility.SelectMachineSlotIndex, 0)];
            MenuRaceSelectManageScene.ChangeScene(manager: null, RaceTypeOfMap, entry, m_manager, mode);
        });
        if (question is not null && IsRequiredExceptionalTutorial(m_flag_enable_retry))
            question.OnOpened.AddListener(() =>
                MenuTutorialManager.InstantiateViewArrowObject(
                    question.GetButtonObject(Protocol.Definitions.Button.FUNC_YES),
                    1,
                    RetryArrow
                )
            );
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }

    public void OnClickedButtonClose()
    {
        m_manager.ClearSelectStage();
        Leave(OutGame_SE.Menu_General_Tap_Cancel);
    }

    public void OnClickedButtonRanking()
    {
        if (!m_manager.CheckActiveEvent())
            return;
        FlagRanking = true;
        LeadOn(OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnClickedButtonProfileTopRacer()
    {
        if (m_manager.SelectStageData?.topRecordInfo?.FirstOrDefault() is null)
            return;
        FlagProfile = true;
        Leave(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>The card of whoever holds the chosen stage's record; after it the panel comes back over the screen that it belongs to.</summary>
    public static void OpenTopRacerProfile(MenuWorldManager? manager, SceneID below, Action open_panel)
    {
        if (manager?.SelectStageData?.topRecordInfo?.FirstOrDefault() is not { } top)
            return;
        MenuUtility.WaitCount(1, () => MenuProfileCard
                .OpenSceneAnotherProfile(
                    manager: null,
                    top.profileId,
                    invisible_user_cup_entry_button: false,
                    add_header_scene: true,
                    invisible_machine_detail_button: true
                )
                ?.AddFinishedEvent(_ =>
                {
                    DialogShade.Stay();
                    MenuUtility.WaitCount(1, () =>
                    {
                        if (SceneStock.IsActiveScene(below))
                            open_panel();
                    });
                }));
    }

    public void OnClickedButtonRegulation()
    {
        if (!m_obj_regulation_parts[0].ActiveSelf)
            return;
        m_manager.InstantiateRegulationDialog();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonSelectContinuousLimitedRace(int index)
    {
        if (m_manager.ContinuousStageList?.ElementAtOrDefault(index) is not { } stage)
            return;
        m_manager.SetSelectStage(stage);
        UpdateView();
    }

    public void OnClickedButtonHelp()
    {
        if (m_manager.IsContinuousLimited)
            OpenPage(URLList.Destination.WorldContinuousLimited);
    }

    public void OnClickedButtonEvent()
    {
        if (m_manager.SelectMapData is { } map)
            OpenPage(URLList.Destination.EventInformation, map.informationEventId);
    }

    private void OpenPage(params object?[] page)
    {
        m_scene_object.OpenScene(SceneID.WebView, page);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonChangeAutoMode()
    {
        if (m_manager.SelectContinuousStageData is not null)
            return;
        FlagAutoMode = MenuWorldManager.CheckStageClear(m_manager.SelectStageData) && !FlagAutoMode;
        m_manager.AutoPlayStageId = FlagAutoMode ? m_manager.SelectStageData!.raceWorldStageId : 0;
        UpdateViewAutoPlay();
    }

    // Lessons

    /// <summary>None for the race into a stage that is still locked: the way there begins on the map.</summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id == Protocol.Definitions.Button.WORLD_STAGE_CHALLENGE
        && m_manager.SelectStageData?.unlockStatus != STAGE_UNLOCK_STATUS_LOCK
            ? m_obj_button_entry.GameObject
            : null;

    private void ExecuteTutorial() => MenuTutorialManager.executeTutorial(GetButtonObject);

    /// <summary>The lesson that follows the first lost race.</summary>
    public static bool IsRequiredExceptionalTutorial(bool is_retry_entry) =>
        is_retry_entry && UserDataHolder.UserInfo.Body?.notClearTutorialIdList?.Contains(EXCEPTIONAL_LESSON) != false;

    private const int EXCEPTIONAL_LESSON = 1000800;

    /// <summary>Led to the second try once; who loses that too is shown the way, but may go and tune up instead.</summary>
    private static int RetryArrow =>
        s_has_retried ? Protocol.Definitions.Tutorial.ARROW_TYPE_STAYING_HINT : Protocol.Definitions.Tutorial.ARROW_TYPE_FORCE_INDUCTION;
    private static bool s_has_retried;

    internal static void ForgetLesson() => s_has_retried = false;

    private void ExecuteExceptionalTutorial()
    {
        if (s_has_retried)
        {
            PointAtRetry();
            return;
        }
        TalkScene.Arg talk = new TalkScene.Arg()
            .SetTexts(["TEXT_ID_CHASSIS_EXCEPTIONAL_TUTORIAL_1", "TEXT_ID_CHASSIS_EXCEPTIONAL_TUTORIAL_2"])
            .SetBackGgoundType(TalkScene.BackgroundTypes.Partial);
        m_scene_object
            .OpenScene(SceneID.Talk, talk)
            .AddFinishedEvent(_ =>
            {
                if (!IsDestroyed)
                    PointAtRetry();
            });
    }

    private void PointAtRetry() => MenuTutorialManager.InstantiateViewArrowObject(m_obj_button_retry.GameObject, 1, RetryArrow);
}
