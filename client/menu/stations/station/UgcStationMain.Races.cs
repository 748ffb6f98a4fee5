/*
 * Shows one race slot of the station at a time, chosen by m_select_race_index, and lets the player
 * step through the slots. setupHomeRace makes the first choice, Step and changeSelectRace move it,
 * and updateViewRaceInfo redraws the whole panel from it, ending in UpdateEvent for the time
 * attack and the balloons. UpdateEvent remembers the event and its state, and FollowEvent redraws
 * as soon as the clock has changed that state. While the selected slot has no course, updateNoRace
 * keeps the text in its place up to date.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// The panel with the station's races, one at a time.
public sealed partial class UgcStationMain
{
    public enum OwnerBattleBallon
    {
        TimeAttack,
        Tournament,
        Result,
        StampRally,
        Challenge,
        Count,
    }

    private const int PANEL_LAYER = 1;
    /// <summary>
    /// Indexed by the value of OwnerBattleBallon, so both must keep the same order and length. The
    /// numbers in the names do not follow the enum: Tournament is 1 but takes the sprite ending in
    /// 2, and Result is 2 but takes the one ending in 1.
    /// </summary>
    private static readonly string[] m_owner_battle_balloon_sprite_name =
    [
        "CM_StationBalloon0",
        "CM_StationBalloon2",
        "CM_StationBalloon1",
        "CM_StationBalloon3",
        "CM_StationBalloon4",
    ];

    [SceneData]
    private Image m_image_course_bg = null!;

    [SceneData]
    private Image m_image_course_thumbnail = null!;

    [SceneData]
    private GameObject[] m_obj_change_race_button = [];

    [SceneData]
    private GameObject m_top_time_attack_objs = null!;

    [SceneData]
    private Label m_time_attack_time_texts = null!;

    [SceneData]
    private Label m_time_attack_plan_text = null!;

    [SceneData]
    private Label m_time_attack_period_texts = null!;

    [SceneData]
    private UIImageContainer m_time_attack_phase_images = null!;

    [SceneData]
    private Animator m_time_attack_phase_animators = null!;

    [SceneData]
    private Label m_race_name_text = null!;

    [SceneData]
    private GameObject m_race_stars = null!;

    [SceneData]
    private Label m_race_nice_count_text = null!;

    [SceneData]
    private Label m_race_play_count_text = null!;

    [SceneData]
    private Label m_race_best_time_text = null!;

    [SceneData]
    private Label m_race_best_name_text = null!;

    [SceneData]
    private Label m_course_creater_name_text = null!;

    [SceneData]
    private GameObject m_owner_battle_button = null!;

    [SceneData]
    private GameObject m_event_battle_button = null!;

    [SceneData]
    private RectTransform m_battle_balloon = null!;

    [SceneData]
    private RectTransform m_balloon_position_play_button = null!;

    [SceneData]
    private GameObject m_obj_button_course_preview = null!;

    [SceneData]
    private GameObject m_obj_button_user_cup = null!;

    [SceneData]
    private GameObject m_obj_button_friend_match = null!;

    [SceneData]
    private GameObject m_obj_button_race_list = null!;

    [SceneData]
    private GameObject m_obj_no_race = null!;

    [SceneData]
    private Label m_text_no_race = null!;

    [SceneData]
    private Label m_text_no_race_time = null!;
    /// <summary>
    /// Index into the list of race slots; -1 means that no race is selected.
    /// </summary>
    private int m_select_race_index = -1;
    private Routine? m_no_race,
        m_balloon_wait;
    /// <summary>
    /// The time attack the panel was last drawn with, and null when there is none, which makes
    /// FollowEvent idle.
    /// </summary>
    private UgcTimeAttack? m_event;
    /// <summary>
    /// What StateOf gave at the last drawing. FollowEvent compares the present state with it.
    /// </summary>
    private (bool IsRunning, int Phase) m_event_state;

    private UgcRaceInfo? SelectedRace => UgcUtility.GetCurrentRaceInfo(m_select_race_index);

    /// <summary>
    /// Both ends are excluded: with start 100 and end 200 it holds from 101 to 199.
    /// </summary>
    private static bool IsAfter(long now, long start, long end) => start < now && now < end;

    /// <summary>
    /// Index of the slot marked as home, or -1 when there is no list or no such slot.
    /// </summary>
    private static int ShownFirst => UgcUtility.GetCurrentRaceInfoList()?.FindIndex(static slot => slot.isHome) ?? -1;

    /// <summary>An event has called its guests from the map and from lists.</summary>
    private static int Event =>
        UgcUtility
            .GetCurrentRaceInfoList()
            ?.FindIndex(static slot =>
                slot.raceInfo.FirstOrDefault() is { } race
                && UgcUtility.HasVaildTimeAttack(race, is_ignore_time: true)
                && StateOf(race.timeAttack[0], TimeUtility.GetNowUnixTime()).IsRunning
            )
        ?? -1;

    /// <summary>
    /// A visitor is led to a running event first; the owner skips that step. Then comes the slot
    /// marked as home, then slot 0, and -1 when there are no slots. With an event in slot 2 and the
    /// home mark on slot 1, a visitor starts at 2 and the owner at 1.
    /// </summary>
    private void setupHomeRace() =>
        m_select_race_index =
            !m_flag_owner && Event is >= 0 and var running ? running
            : ShownFirst >= 0 ? ShownFirst
            : UgcUtility.GetCurrentRaceInfoList() is { Count: > 0 } ? 0
            : -1;

    public void OnClickedButtonChangeRaceL() => Step(-1);

    public void OnClickedButtonChangeRaceR() => Step(1);

    private void Step(int way)
    {
        // With no list or an empty one the count is 0 and the loop does not run, so the remainder
        // below is never taken by zero.
        int count = UgcUtility.GetCurrentRaceInfoList()?.Count ?? 0;
        for (int i = 1; i <= count; i++)
        {
            // Adding count twice keeps the sum from going negative before the remainder is taken.
            // Of three slots, a step left from 0 gives (0 - 1 + 6) % 3 = 2; even from -1 the last
            // try gives -1 - 3 + 6 = 2. Slots without a race are passed over, and the last try of
            // a full round is the present index, which changeSelectRace ignores.
            int index = (m_select_race_index + way * i + count * 2) % count;
            if (UgcUtility.GetCurrentRaceInfo(index) is null)
                continue;
            changeSelectRace(index);
            return;
        }
    }

    private void changeSelectRace(int race_index)
    {
        if (race_index == m_select_race_index || UgcUtility.GetCurrentRaceInfo(race_index) is not { } race)
            return;
        // The selection moves before the data are there, so when the course is missing the old
        // view stays until the request succeeds. updateViewRaceInfo reads the selection afresh, so
        // a late answer draws whatever is selected by then.
        m_select_race_index = race_index;
        if (race.course is not null)
            updateViewRaceInfo();
        else
            UgcUtility.RequestUgcStationMainInfo(m_stock.CurrentStationId, is_received =>
            {
                if (is_received && !IsDestroyed)
                    updateViewRaceInfo();
            });
    }

    private static int getActiveRaceCount() => UgcUtility.GetCurrentRaceInfoList()?.Count(static slot => slot.raceInfo.Count > 0) ?? 0;

    public void OnClickedButtonRaceDialog()
    {
        // An open plate always closes; a closed one opens only when a race is selected.
        bool is_open = !Panel.GetBool(FlagOwnerPlate) && SelectedRace is not null;
        SoundUtility.PlayMenuSE_GENERALPRESS();
        Panel.SetBool(FlagOwnerPlate, is_open);
        updateViewRaceInfo();
        if (is_open)
            executeTutorial(false);
    }

    private void updateViewRaceInfo()
    {
        if (SelectedRace is null)
            Panel.SetBool(FlagOwnerPlate, false); // its race has just been deleted
        // Read after the possible closing above, so that the rest of the method sees the plate as
        // it now is.
        bool is_open = Panel.GetBool(FlagOwnerPlate);
        m_button_race_dialog.SetActive(SelectedRace is not null && !is_open); // one main key at a time
        CourseRecord? course = SelectedRace?.course;
        // Must come before setupCourseThumbnail: a picture already in the list is applied within
        // that call, and hiding the image afterwards would lose it.
        m_image_course_thumbnail.GameObject.SetActive(false); // another race's course may stand there
        if (course is not null)
            setupCourseThumbnail(m_select_race_index, course, applyThumbnail);
        else
            m_image_course_bg.GameObject.SetActive(false);
        if (is_open)
            DrawAllCourses(); // before one steps to them
        m_obj_no_race.SetActive(course is null && m_stock.RaceSlotList.IsSynchronized()); // a refused list says nothing
        foreach (GameObject arrow in m_obj_change_race_button)
            arrow.SetActive(is_open && getActiveRaceCount() > 1);
        m_obj_button_course_preview.SetActive(course is not null);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_user_cup, Button.FOOTER_RACE_USER_CUP);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_friend_match, Button.FOOTER_RACE_EVERYONE);
        // Cleared before the early return, so that FollowEvent does not go on redrawing for the
        // event of a race that is gone.
        m_event = null;
        if (SelectedRace is not { } race)
            return;

        m_race_stars.SetActive(UgcRaceNice.IsFor(race));
        m_race_nice_count_text.Text = race.niceCount.ToCommaString();
        m_race_play_count_text.Text = race.playCount.ToCommaString();
        // Times below 1 count as no record and are passed on as -1.
        m_race_best_time_text.Text = RaceUtility.RaceTimeToString(race.bestTime >= 1 ? race.bestTime : -1);
        m_race_best_name_text.Text = race.bestUserName;
        m_race_best_name_text.Transform.Parent!.GameObject.SetActive(race.bestUserName.Length > 0);
        bool is_own_course = race.courseCreatorType == Ugc.COURSE_CREATOR_TYPE_OWN && Home is not null;
        m_course_creater_name_text.GameObject.SetActive(is_own_course);
        if (is_own_course)
            m_course_creater_name_text.Text = "@" + Home!.userName;

        // The race's own time attack comes first, even outside its period. The station's first one
        // is used only when the slot's race has no course yet; a race with a course but without a
        // time attack gets none.
        UgcTimeAttack? timed =
            UgcUtility.HasVaildTimeAttack(race, is_ignore_time: true) ? race.timeAttack[0]
            : course is null ? Home?.timeAttack.FirstOrDefault()
            : null;
        bool is_named_so = course is null || UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false); // until its start the race is open
        // A race that has its course but whose time attack fails the check with time keeps its own
        // name, although the event is still handed to UpdateEvent.
        m_race_name_text.Text = is_named_so && timed is not null ? timed.name : race.name;
        UpdateEvent(timed, is_open);
    }

    /// <summary>
    /// The phase is compared along with the running flag because it can change while the flag does
    /// not. Without an event the flag is false.
    /// </summary>
    private static (bool IsRunning, int Phase) StateOf(UgcTimeAttack? timed, long now) =>
        (timed is not null && IsAfter(now, timed.startAt, timed.finishAt), UgcUtility.GetTimeAttackPhaseImageIndex(timed, now));

    /// <summary>Who stands here while an event begins or ends sees that.</summary>
    private void FollowEvent()
    {
        // Called each frame. The redraw stores the new state through UpdateEvent, so one change
        // causes one redraw.
        if (m_event is { } timed && StateOf(timed, TimeUtility.GetNowUnixTime()) != m_event_state)
            updateViewRaceInfo();
    }

    private void UpdateEvent(UgcTimeAttack? timed, bool is_open)
    {
        // One reading of the clock serves the whole method, and the balloon callback too, so that
        // the parts cannot disagree about the phase.
        long now = TimeUtility.GetNowUnixTime();
        m_event = timed;
        m_event_state = StateOf(timed, now);
        bool is_in_period = m_event_state.IsRunning;
        m_owner_battle_button.SetActive(!is_in_period);
        m_event_battle_button.SetActive(is_in_period);
        m_battle_balloon.GameObject.RemoveChildren();
        // A wait begun for the race shown before would otherwise put its balloons on this one.
        m_balloon_wait?.Stop();
        // The balloons are put up only after the plate's opening animation. While it is closed
        // there are none.
        if (is_open)
            m_balloon_wait = MenuUtility.WaitAnimation(m_animator, OwnerPlateIn, PANEL_LAYER, () =>
            {
                if (IsDestroyed)
                    return;
                // Running event, result to be confirmed or nothing: at most one of these, to which
                // the rally and challenge balloons may be added. The event cannot be null in the
                // first case, as StateOf reports no running without one.
                List<OwnerBattleBallon> shown =
                    is_in_period ? [UgcUtility.IsTournament(timed!.planType) ? OwnerBattleBallon.Tournament : OwnerBattleBallon.TimeAttack]
                    : UgcUtility.IsTimeAttackConfirmation(timed, now) ? [OwnerBattleBallon.Result]
                    : [];
                if (isCurrentStamprallyCourse())
                    shown.Add(OwnerBattleBallon.StampRally);
                if (isCurrentBalloonChallengeStation())
                    shown.Add(OwnerBattleBallon.Challenge);
                Put(m_battle_balloon, shown);
            });
        m_balloon_position_play_button.GameObject.RemoveChildren();
        if (hasStamprallyCourse())
            Put(m_balloon_position_play_button, [OwnerBattleBallon.StampRally]);

        // The block outlives the event itself, until the time for confirming results closes. Past
        // this check the event is known not to be null.
        bool is_shown = timed is not null && now < timed.resultConfirmationClosedAt;
        m_top_time_attack_objs.SetActive(is_shown);
        if (!is_shown)
            return;
        // Before the start the event's own name stands here, from then on the name of its plan.
        m_time_attack_plan_text.Text = now < timed!.startAt ? timed.name : UgcUtility.NameOfPlan(timed.timeAttackPlanId);
        m_time_attack_period_texts.Text = MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt);
        m_time_attack_time_texts.Text = RaceUtility.RaceTimeToString(timed.myBestRecord >= 1 ? timed.myBestRecord : -1);
        m_time_attack_phase_images.Index = UgcUtility.GetTimeAttackPhaseImageIndex(timed, now);
        string phase = UgcUtility.GetTimeAttackPhaseAnimationHash(timed, now);
        m_time_attack_phase_animators.GameObject.SetActive(phase.Length > 0);
        if (phase.Length > 0)
            m_time_attack_phase_animators.Play(phase);
    }

    /// <summary>
    /// Replaces whatever the parent held; an empty list just clears it.
    /// </summary>
    private static void Put(RectTransform parent, List<OwnerBattleBallon> shown)
    {
        parent.GameObject.RemoveChildren();
        if (shown.Count > 0)
            Balloon.Instantiate(
                new Balloon.Arg(
                    shown.ConvertAll(static one => new Balloon.BalloonInfo(
                        Balloon.BalloonType.Large,
                        Text: "",
                        m_owner_battle_balloon_sprite_name[(int)one]
                    )),
                    parent
                )
            );
    }

    private bool isCurrentBalloonChallengeStation() => Challenge is { isRunCompletion: false };

    /// <summary>
    /// Runs as a routine, once per frame, and ends as soon as the selected slot has a course or the
    /// station's data are gone.
    /// </summary>
    private IEnumerator updateNoRace()
    {
        while (Home is { } body && UgcUtility.GetCurrentCourseInfo(m_select_race_index) is null)
        {
            // Only an official tournament has a start worth counting down to. Without one the text
            // is set once and the routine ends.
            UgcTimeAttack? official = body.timeAttack.FirstOrDefault() is { planType: Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT } found
                ? found
                : null;
            m_text_no_race.Text = TextTable.GetText(
                official is null ? "TEXT_ID_UGC_STATION_NO_RACE" : "TEXT_ID_UGC_STATION_NO_RACE_OFFICIAL_TOURNAMENT"
            );
            m_text_no_race_time.GameObject.SetActive(official is not null);
            if (official is null)
                yield break;
            m_text_no_race_time.Text = TextTable.GetText(
                "TEXT_ID_UGC_STATION_NO_RACE_TIME",
                MenuUtility.GetTimeLimitText(official.startAt, flag_second: false)
            );
            // The start has come, so the station is fetched again, and the routine ends so that
            // this is asked only once.
            if (TimeUtility.GetNowUnixTime() >= official.startAt)
            {
                FetchAnew();
                yield break;
            }
            yield return null;
        }
    }
}
