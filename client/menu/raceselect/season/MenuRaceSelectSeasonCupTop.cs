using System.Collections;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>Home of the season cup: the next race and its entry, where the player stands in the class, and the ways to all that belongs to
/// a season.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectSeasonCupTop : Component
{
    private const int TREND_SHIFT_HOURS = 14, DAYS_TO_THURSDAY = 4, DAYS_TO_SUNDAY = 3;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;

    private SceneObject m_scene_object = null!;
    private MenuRaceSelectManager? m_manager;
    private ModelCourse? m_model_course;

    public static void ChangeScene(MenuRaceSelectManager? manager, bool flag_course_info, bool flag_history)
    {
        if (manager is not null) SceneStock.GetActiveSceneObject()
            ?.ChangeScene(SceneID.SeasonCupTop, manager, flag_course_info, flag_history);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_obj_base.SetActive(false);
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager;
        if (m_manager is null) return;
        m_manager.SceneObject = scene_obj;
        StartRoutine(wait(arg.ElementAtOrDefault(1) is true, arg.ElementAtOrDefault(2) is true));
    }

    private IEnumerator wait(bool flag_course_info, bool flag_history)
    {
        using var cover = new TouchCoverScope(SceneID.SeasonCupTop);
        m_obj_base.SetActive(false);
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Normal);
        SceneRequest? course = ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null;
        bool has_races = false;
        m_manager!.RequestOfficialRaceList(_ => has_races = true);
        List<UserDataBase> tables = [UserDataHolder.MachineList, UserDataHolder.ItemListConsumeItem];
        if (!MenuTutorialManager.CheckClear(Definitions.Tutorial.BEST_SEASON_RANK_FIRST_WIN)) tables.Add(UserDataHolder.ItemListKeyItem);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        needs.Until(() => has_races);
        needs.Scene(course);
        needs.Scene(footer);
        needs.Then(() => needs.Answer((Action done) => AskForNextStart(needs_it: m_manager.IssetAutoEntry, done)));
        yield return needs.Wait();
        if (needs.HasFailed) yield break;

        m_model_course = ModelCourse.GetFacade();
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix) { flag_esc_home = true,
            prev_clicked_change_scene_button = onPrevClickedChangeSceneButton });
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.SeasonCupTop;
        setup(flag_course_info, flag_history);
    }

    private void setup(bool flag_course_info, bool flag_history)
    {
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        m_manager!.SelectRaceInfo = m_manager.GetRaceInfo(0, RaceCategory.OFFICIAL);
        Footer.GetFacade()?.RemoveBadgeCache(Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP, Badge.RULE_NATIONAL_CAP_RESULT);
        LightTrendBadge();
        updateView();
        if (flag_course_info)
            m_scene_object.OpenScene(SceneID.Talk, new TalkScene.Arg().SetText("TEXT_ID_CHASSIS_RACE_INTRODUCTION_1")
            .SetBackGgoundType(TalkScene.BackgroundTypes.Partial))
                .AddFinishedEvent(_ => executeTutorial(true, () => openSceneNews(() => executeTutorial(false, null))));
        else if (flag_history) OpenHistory();
        else executeTutorial(false, null);
        MenuMissionTop.CheckBeginnerMissionClear();
    }

    protected override void OnDestroyed()
    {
        m_model_course.OrNull()?.Leave(SceneID.SeasonCupTop);
        m_image_course.OrNull()?.Sprite.Dispose();
    }

    /// <summary>The course under the screen is emptied before another screen takes its place.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        m_model_course.OrNull()?.Leave(SceneID.SeasonCupTop);
        on_finished(true);
    }

    /// <summary>Lessons of this screen follow each other; then what comes after them.</summary>
    private void executeTutorial(bool flag_season_start, Action? on_finished)
    {
        List<int> ignored = flag_season_start ? [Definitions.Tutorial.RACE_OFFICIAL_CLASS_RANKING,
            Definitions.Tutorial.BEST_SEASON_RANK_FIRST_WIN] : [Definitions.Tutorial.RACE_OFFICIAL_START];
        bool has_begun = MenuTutorialManager.ExecuteTutorial((_, _, _, flag_webview) =>
        {
            if (flag_webview) OpenPage(() => executeTutorial(false, on_finished), URLList.Destination.HowToWorldCup1);
            else executeTutorial(false, on_finished);
            MenuTutorialManager.ClearTutorial(null);
        }, ignore_tutorial_id_list: ignored);
        if (!has_begun) on_finished?.Invoke();
    }

    // The ranking of parts is new twice a week: on Sunday and on Thursday at 14:00.

    private static DateTime ShiftedNow => TimeUtility.ConvertLocalFromUnixTime(TimeUtility.GetNowUnixTime()).AddHours(-TREND_SHIFT_HOURS);

    private static void LightTrendBadge()
    {
        if (LocalData.GetInstance() is not { IsPartsTrendIcon: false } settings
            || !HasNewTrend(ShiftedNow, TimeUtility.ConvertLocalFromUnixTime(settings.SeasonCupDateTimeSec))) return;
        settings.IsPartsTrendIcon = true;
        LocalData.Save();
    }

    /// <param name="last">When the player last looked; both shifted so that the news comes at midnight.</param>
    internal static bool HasNewTrend(DateTime now, DateTime last)
    {
        bool is_late_now = now.DayOfWeek >= DayOfWeek.Thursday, was_late = last.DayOfWeek >= DayOfWeek.Thursday;
        return is_late_now != was_late || (now - last).Days >= (is_late_now ? DAYS_TO_THURSDAY : DAYS_TO_SUNDAY);
    }
}
