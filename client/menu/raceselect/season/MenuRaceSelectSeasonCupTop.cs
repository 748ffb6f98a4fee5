using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>Home of the season cup: the next race and its entry, where the player stands in the class, and the ways to all that belongs to
/// a season.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectSeasonCupTop : MenuScreen
{
    private sealed record Opening
    {
        public MenuRaceSelectManager Manager { get; init; } = new();
        public bool ShowsCourse { get; init; }
        public bool ShowsHistory { get; init; }
    }

    private const int TREND_SHIFT_HOURS = 14,
        DAYS_TO_THURSDAY = 4,
        DAYS_TO_SUNDAY = 3;

    private MenuRaceSelectManager? m_manager;
    private ModelCourse? m_model_course;
    private bool m_flag_course_info,
        m_flag_history;

    /// <summary>The race that the player's machine has run meanwhile comes first, and so does the end of a season that was still on.</summary>
    public static void ChangeScene(MenuRaceSelectManager? manager, bool flag_course_info, bool flag_history)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (
            manager is { StartsAt: > 0 and var start } && start < now
            || manager?.SeasonInfo is { raceIndex: >= 0, lastAt: > 0 and var end } && end <= now
        )
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        else if (manager is not null)
            SceneStock
                .GetActiveSceneObject()
                ?.ChangeScene(
                    SceneID.SeasonCupTop,
                    new Opening
                    {
                        Manager = manager,
                        ShowsCourse = flag_course_info,
                        ShowsHistory = flag_history,
                    }
                );
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager;
        m_flag_course_info = opening.ShowsCourse;
        m_flag_history = opening.ShowsHistory;
        m_manager.SceneObject = m_scene_object;
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Normal);
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        AskForRaces(needs);
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix)
            {
                flag_esc_home = true,
                prev_clicked_change_scene_button = onPrevClickedChangeSceneButton,
            }
        );
    }

    private void AskForRaces(Needs needs)
    {
        needs.Answer((Action<bool> done) => m_manager!.RequestOfficialRaceList(_ => done(m_manager.OfficialRaceInfoList is not null)));
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListConsumeItem);
        if (!MenuTutorialManager.CheckClear(Definitions.Tutorial.BEST_SEASON_RANK_FIRST_WIN))
            needs.Table(UserDataHolder.ItemListKeyItem);
        needs.Then(() => needs.Answer((Action done) => AskForNextStart(needs_it: m_manager!.IssetAutoEntry, done)));
    }

    /// <summary>The clock has gone past what the screen tells. What it tells of another season comes after the end of this one.</summary>
    private void ShowNextRace()
    {
        ApiTavrinResponseSeasonInfo? shown = m_manager!.SeasonInfo;
        Fetch(
            needs =>
            {
                needs.Answer(
                    (Action<bool> done) =>
                        m_manager.RequestSeasonInfo(is_known =>
                        {
                            m_manager.SeasonInfo ??= shown; // the screen still tells of it
                            done(is_known);
                        })
                );
                needs.Then(() =>
                {
                    if (IsSame())
                        AskForRaces(needs);
                });
            },
            () =>
            {
                if (IsSame())
                    ShowRace();
                else
                    MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
            }
        );

        bool IsSame() => m_manager.SeasonInfo?.seasonId == shown?.seasonId;
    }

    private void ShowRace()
    {
        m_manager!.SelectRaceInfo = m_manager.GetRaceInfo(0, RaceCategory.OFFICIAL);
        m_shown_at = TimeUtility.GetNowUnixTime();
        updateView();
    }

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        Footer.GetFacade()?.RemoveBadgeCache(Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP, Badge.RULE_NATIONAL_CAP_RESULT);
        LightTrendBadge();
        ShowRace();
        // The page tells how the cup goes, unless a season has news of its own: nobody has to close it every week.
        bool has_news =
            m_manager!.SeasonInfo?.informationEventId > 0 || !MenuTutorialManager.CheckClear(Definitions.Tutorial.RACE_OFFICIAL_START);
        if (m_flag_course_info)
            m_scene_object
                .OpenScene(
                    SceneID.Talk,
                    new TalkScene.Arg()
                        .SetText(TextTable.NextOf("TEXT_ID_CHASSIS_RACE_INTRODUCTION_1"))
                        .SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
                )
                .AddFinishedEvent(_ => executeTutorial(flag_season_start: true, has_news ? () => openSceneNews(GoOn) : GoOn));
        else if (m_flag_history)
            OpenHistory();
        else
            GoOn();

        // Home, to the reward for a first step, it goes only when all has been told here.
        void GoOn() => executeTutorial(flag_season_start: false, () =>
            {
                if (!IsDestroyed)
                    MenuMissionTop.CheckBeginnerMissionClear();
            });
    }

    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.SeasonCupTop);

    /// <summary>The course under the screen is emptied before another screen takes its place.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        m_model_course.OrNull()?.Leave(SceneID.SeasonCupTop);
        on_finished(true);
    }

    /// <summary>Lessons of this screen follow each other; then what comes after them.</summary>
    private void executeTutorial(bool flag_season_start, Action? on_finished)
    {
        List<int> ignored = flag_season_start
            ? [Definitions.Tutorial.RACE_OFFICIAL_CLASS_RANKING, Definitions.Tutorial.BEST_SEASON_RANK_FIRST_WIN]
            : [Definitions.Tutorial.RACE_OFFICIAL_START];
        bool has_begun = MenuTutorialManager.ExecuteTutorial(
            (_, _, _, flag_webview) =>
                MenuTutorialManager.ClearTutorial(is_cleared => // its gift is on the screen alone
                {
                    if (!is_cleared)
                        on_finished?.Invoke();
                    else if (flag_webview)
                        OpenPage(() => executeTutorial(flag_season_start: false, on_finished), URLList.Destination.HowToWorldCup1);
                    else
                        executeTutorial(flag_season_start: false, on_finished);
                }),
            ignore_tutorial_id_list: ignored
        );
        if (!has_begun)
            on_finished?.Invoke();
    }

    // The ranking of parts is counted anew twice a week, on Sunday and on Thursday at 14:00, and tells of another course with each season.

    private static DateTime ShiftedNow => TimeUtility.ConvertLocalFromUnixTime(TimeUtility.GetNowUnixTime()).AddHours(-TREND_SHIFT_HOURS);

    private void LightTrendBadge()
    {
        if (LocalData.GetInstance() is not { IsPartsTrendIcon: false } settings)
            return;
        DateTime last = TimeUtility.ConvertLocalFromUnixTime(settings.SeasonCupDateTimeSec);
        if (
            !HasNewTrend(ShiftedNow, last)
            && last.AddHours(TREND_SHIFT_HOURS) >= TimeUtility.ConvertLocalFromUnixTime(m_manager?.SeasonInfo?.firstAt ?? 0)
        )
            return;
        settings.IsPartsTrendIcon = true;
        LocalData.Save();
    }

    /// <param name="last">When the player last looked; both shifted so that the news comes at midnight.</param>
    internal static bool HasNewTrend(DateTime now, DateTime last)
    {
        bool is_late_now = now.DayOfWeek >= DayOfWeek.Thursday,
            was_late = last.DayOfWeek >= DayOfWeek.Thursday;
        return is_late_now != was_late || (now - last).Days >= (is_late_now ? DAYS_TO_THURSDAY : DAYS_TO_SUNDAY);
    }
}
