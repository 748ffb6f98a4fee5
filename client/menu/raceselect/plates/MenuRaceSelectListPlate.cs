/*
 * Shows one race of a season as a plate in a list and keeps it current while time passes.
 * Instantiate and SetArg store the race in m_arg and call UpdateView, which draws everything from
 * the race's status, its result and the clock. OnUpdate then redraws the plate when the entry
 * closes and otherwise renews just the countdown. A click is passed to the listener in Arg, with a
 * flag for whether it should still lead to the entry.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One race of a season: when, with which machine, how it went. Its one key does what the race is ready for.</summary>
public sealed class MenuRaceSelectListPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectListPlate";

    /// <summary>Seconds after the entry has closed in which its key still leads to the entry.</summary>
    private const int PERIOD_OFFSET = 120;
    /// <summary>
    /// The order matters: the machine's name is shown for the range from OPEN to FINISHED, so a new
    /// status must not be put between them without checking that test.
    /// </summary>
    internal const int OPEN = 1,
        ENTERED = 2,
        COMPUTING = 3,
        FINISHED = 4,
        NOT_ENTERED = 5,
        PREPARED = 6;

    /// <summary>
    /// Belongs to the plate for its whole life: SetArg changes it in place when the plate is used
    /// for another race.
    /// </summary>
    public sealed class Arg(SeasonRaceSchedule schedule, bool is_entry_button_enable, RectTransform? parent)
    {
        public SeasonRaceSchedule SeasonRaceSchedule { get; set; } = schedule;
        public bool IsEntryButtonEnable { get; set; } = is_entry_button_enable;
        public RectTransform? Parent { get; } = parent;
        public EventList<bool> OnDetail { get; } = new();
    }

    [SceneData]
    private Label m_text_race_index = null!;

    [SceneData]
    private Label m_text_date = null!;

    [SceneData]
    private Label m_text_entry_dead = null!;

    [SceneData]
    private UIImageContainer m_image_ranking = null!;

    [SceneData]
    private GameObject m_obj_no_entry = null!;

    [SceneData]
    private UIImageContainer m_image_lane = null!;

    [SceneData]
    private Label m_text_time = null!;

    [SceneData]
    private Label m_text_retire = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private GameObject m_image_button = null!;

    [SceneData]
    private TextTableText m_text_button = null!;

    [SceneData]
    private GameObject m_obj_count_down = null!;

    [SceneData]
    private Label m_text_count_down = null!;

    [SceneData]
    private GameObject m_image_race_info = null!;
    private Arg? m_arg;
    /// <summary>
    /// Whether the entry was closed when the plate was last drawn. OnUpdate compares it with the
    /// clock to notice the moment of closing.
    /// </summary>
    private bool m_is_closed;

    public static MenuRaceSelectListPlate? Instantiate(Arg arg)
    {
        MenuRaceSelectListPlate? made = Widget.Make<MenuRaceSelectListPlate>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        // Must be set before UpdateView, because ShowTimeLeft reads the race from this field and
        // would return without writing the countdown.
        made.m_arg = arg;
        made.UpdateView(arg);
        return made;
    }

    /// <summary>The list uses the plate for another race.</summary>
    public void SetArg(SeasonRaceSchedule schedule, bool is_entry_button_enable, Action<bool>? on_detail)
    {
        if (m_arg is not { } arg)
            return;
        arg.SeasonRaceSchedule = schedule;
        arg.IsEntryButtonEnable = is_entry_button_enable;
        // The listener of the race shown before must go, or a click would also call it. With a
        // null on_detail the key then does nothing.
        arg.OnDetail.RemoveAllListeners();
        if (on_detail is not null)
            arg.OnDetail.AddListener(on_detail);
        UpdateView(arg);
    }

    /// <summary>
    /// The clock is read at the click, not when the plate was drawn. With a deadline of 1000, a
    /// click at 1119 still tells true and one at 1120 false.
    /// </summary>
    public void OnClickedButton() =>
        m_arg?.OnDetail.Invoke(TimeUtility.GetNowUnixTime() < m_arg.SeasonRaceSchedule.deadlineAt + PERIOD_OFFSET);

    private void UpdateView(Arg arg)
    {
        SeasonRaceSchedule race = arg.SeasonRaceSchedule;
        // A race in preparation is ahead but not running: it shows its deadline and lane, but no
        // strip and no countdown.
        bool is_ahead = race.status is OPEN or ENTERED or COMPUTING or PREPARED,
            is_running = race.status is OPEN or ENTERED or COMPUTING;
        // Any trigger id but 0 means a retirement. A finished race with one shows the reason in
        // place of position and time.
        bool has_retired = race.raceResultAdviceTriggerId != 0,
            has_result = race.status == FINISHED && !has_retired;
        // Kept before anything is drawn, since the deadline text and the key below depend on it.
        m_is_closed = HasClosed(race);
        m_text_race_index.Text = race.raceIndex.ToString();
        m_text_date.Text = DateText(race.startAt);
        // An open race keeps its deadline even after it has passed; an entered or computing one
        // loses the text once the entry is closed.
        m_text_entry_dead.ShowText(
            is_ahead && (race.status == OPEN || !m_is_closed)
                ? TextTable.GetText("TEXT_ID_LIST_ENTRY_DEAD_LINE_") + DateText(race.deadlineAt)
                : ""
        );
        // The strip at the edge marks races that can still be entered or are on their way.
        m_image_race_info.SetActive(is_running);
        m_obj_no_entry.SetActive(race.status == NOT_ENTERED);
        ShowNumbered(m_image_ranking, race.position, has_result);
        ShowNumbered(m_image_lane, race.startLane, is_ahead || race.status == FINISHED || has_retired);
        m_text_time.ShowText(has_result ? RaceUtility.RaceTimeToString(race.time) : "");
        m_text_retire.ShowText(has_retired ? RaceUtility.GetTextDataForRetire(race.raceResultAdviceTriggerId) : "");
        m_text_machine_name.ShowText(race.status is >= OPEN and <= FINISHED ? race.machineName : "");
        // Before the result, the key needs the caller's permission and an open entry. Afterwards
        // it is there for a finished race alone, whatever IsEntryButtonEnable says.
        m_image_button.SetActive(is_ahead ? arg.IsEntryButtonEnable && !m_is_closed : race.status == FINISHED);
        m_text_button.text = race.status switch
        {
            OPEN => "TEXT_ID_PARTICIPATION_RACE_ENTRY_TAG_4",
            ENTERED => "TEXT_ID_UI_CUP_CHANGE_MACHINE",
            COMPUTING => "TEXT_ID_CALCULATING_RACE",
            FINISHED => "TEXT_ID_RACE_RESULT",
            PREPARED => "TEXT_ID_IN_PREPARATION",
            _ => "",
        };
        m_obj_count_down.SetActive(is_running);
        // Has to come after the countdown is switched on or off, because ShowTimeLeft looks at
        // that state.
        ShowTimeLeft();
    }

    /// <summary>
    /// Numbers start at 1 and images at 0: with five images, number 3 shows index 2, while 0 and 6
    /// hide the image. The range check keeps a number without a picture from becoming a bad index.
    /// </summary>
    private static void ShowNumbered(UIImageContainer image, int number, bool is_shown)
    {
        bool has_image = is_shown && number >= 1 && number <= image.Count;
        image.GameObject.SetActive(has_image);
        if (has_image)
            image.Index = number - 1;
    }

    /// <summary>
    /// Gives the date in the device's local time. The weekday's text key ends in a number from 0
    /// for Sunday to 6 for Saturday.
    /// </summary>
    internal static string DateText(long unixtime)
    {
        DateTime local = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        return TextTable.GetText(
            "TEXT_ID_DATE_DAY_OF_WEEK",
            local.Month,
            local.Day,
            TextTable.GetText("TEXT_ID_DAY_OF_WEEK_" + (int)local.DayOfWeek),
            local.Hour,
            local.Minute
        );
    }

    /// <summary>Nothing can be entered or changed for it any more.</summary>
    private static bool HasClosed(SeasonRaceSchedule race) =>
        race.status is OPEN or ENTERED or COMPUTING && TimeUtility.GetNowUnixTime() >= race.deadlineAt;

    protected override void OnUpdate()
    {
        // A full redraw is needed only when the entry closes, as the key and the deadline text
        // change then. In other updates the countdown alone moves.
        if (m_arg is not null && HasClosed(m_arg.SeasonRaceSchedule) != m_is_closed)
            UpdateView(m_arg);
        else
            ShowTimeLeft();
    }

    private void ShowTimeLeft()
    {
        if (m_arg is null || !m_obj_count_down.ActiveSelf)
            return;
        SeasonRaceSchedule race = m_arg.SeasonRaceSchedule;
        // An open race counts down to its deadline, an entered or computing one to its start.
        bool waits_for_start = race.status != OPEN;
        // Held at zero once the moment has passed, so no negative time is shown. 3725 seconds left
        // become 1 hour, 2 minutes and 5 seconds.
        var left = TimeSpan.FromSeconds(Math.Max(0, (waits_for_start ? race.startAt : race.deadlineAt) - TimeUtility.GetNowUnixTime()));
        // At zero an entered or computing race is said to be running, while an open one goes on
        // showing a remaining time of zero.
        m_text_count_down.Text =
            waits_for_start && left == TimeSpan.Zero
                ? TextTable.GetText("TEXT_ID_UI_RACE_RUNS")
                : (waits_for_start ? TextTable.GetText("TEXT_ID_UI_ENTERED_STARTS") + " " : TextTable.GetText("TEXT_ID_REMAIN"))
                    + TextTable.GetText("TEXT_ID_HOUR_MINUTE_SECOND", left.Hours, left.Minutes, left.Seconds);
    }
}
