/*
 * Shows one cup as a list row in three forms, each with its own record around a common ArgBase.
 * Each SetArg first calls setupBase, which fills the common parts and hides fee and place, then
 * turns on what its form adds. Search and entry rows also hand a moment to SetDeadline, and
 * OnUpdate rewrites the remaining time from it. History rows show a fixed closing time instead.
 * Entry and history rows can be made here through Instantiate; a search row is filled by SetArg on
 * an existing plate.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A cup in a list: as one to find, one that the player is in, or one that is over.</summary>
public sealed class UserCupRaceInfoPlate : Component
{
    /// <summary>
    /// Entry, Race and Machine show the time left, Finish a fixed text and None nothing.
    /// </summary>
    public enum ScheduleType
    {
        None,
        Entry,
        Race,
        Finish,

        /// <summary>Between two rounds an entrant can still choose another one.</summary>
        Machine,
    }

    /// <summary>
    /// The number picks the object in m_entry_status, so Entry_Done lights the one at index 2 and
    /// the order must match the template.
    /// </summary>
    public enum StatusType
    {
        Entry_Open,
        Entry_Accept,
        Entry_Done,
        Entry_Impossible,
        Cup_Finished,
    }

    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRaceInfoPlate";

    public sealed record ArgBase(
        string CupName,
        long StartAt,
        int EntryCount,
        int EntryMax,
        bool RegulationRestrict,
        SimpleItem? RewardItem,
        Action? OnDecideAction,
        Action? OnDetailAction
    )
    {
        public string? BalloonImageName { get; init; }
        public RectTransform? Parent { get; init; }

        /// <summary>
        /// Without a plan the capacity is 0. The reward is asked for with number 1, the same number
        /// that setupBase gives to the icon.
        /// </summary>
        public static ArgBase Of(MinimumUserCup cup, Action on_decide, Action on_detail) =>
            new(
                cup.name,
                cup.startAt,
                cup.entryCount,
                cup.plan?.capacity ?? 0,
                cup.IsRegulationLimited(),
                cup.plan.GetRankingRewardRecommendItem(1),
                on_decide,
                on_detail
            );
    }

    /// <param name="ConsumeItem">The entry fee.</param>
    public sealed record ArgSearch(ArgBase Base, ScheduleType NextScheduleType, long NextScheduleAt, SimpleItem? ConsumeItem);

    public sealed record ArgEntry(ArgBase Base, ScheduleType NextScheduleType, long NextScheduleAt, bool IsOwner, StatusType Status);

    /// <param name="Rank">The player's own place; 0 = none.</param>
    public sealed record ArgHistory(ArgBase Base, bool IsOwner, long EndAt, int Rank);

    [SceneData]
    private UserCupRewardIcon m_icon = null!;

    [SceneData]
    private Label m_name = null!,
        m_date = null!,
        m_entry = null!,
        m_regulation = null!,
        m_limit = null!;

    [SceneData]
    private RectTransform m_obj_balloon = null!;

    [SceneData]
    private GameObject m_obj_owner = null!,
        m_obj_guest = null!;

    [SceneData]
    private GameObject m_entry_price = null!;

    [SceneData]
    private Image m_image_price = null!;

    [SceneData]
    private Label m_text_price = null!;

    [SceneData]
    private GameObject m_obj_place = null!;

    [SceneData]
    private Label m_text_place = null!;

    /// <summary>By status; a cup that is over has none.</summary>
    [SceneData]
    private GameObject[] m_entry_status = [];
    private ArgBase? m_arg;
    /// <summary>
    /// A plate made for history never sets it, so it stays at None and OnUpdate leaves the closing
    /// time alone.
    /// </summary>
    private ScheduleType m_next_schedule;
    private long m_next_schedule_at;

    public static void Instantiate(ArgEntry arg) => Widget.Make<UserCupRaceInfoPlate>(TEMPLATE_PATH, arg.Base.Parent)?.SetArg(arg);

    public static void Instantiate(ArgHistory arg) => Widget.Make<UserCupRaceInfoPlate>(TEMPLATE_PATH, arg.Base.Parent)?.SetArg(arg);

    public void SetArg(ArgSearch arg)
    {
        setupBase(arg.Base, is_owner: null, status: null);
        SetDeadline(arg.NextScheduleType, arg.NextScheduleAt);
        // No fee: the price stays hidden, as setupBase left it.
        if (arg.ConsumeItem is not { } fee)
            return;
        m_entry_price.SetActive(true);
        MenuUserCupManager.ShowFee(m_image_price, m_text_price, fee);
    }

    public void SetArg(ArgEntry arg)
    {
        setupBase(arg.Base, arg.IsOwner, arg.Status);
        SetDeadline(arg.NextScheduleType, arg.NextScheduleAt);
    }

    public void SetArg(ArgHistory arg)
    {
        setupBase(arg.Base, arg.IsOwner, status: null);
        // EndAt is Unix time; it is turned into local time before its parts are taken, so the day
        // can differ from the UTC one.
        DateTime end = TimeUtility.ConvertLocalFromUnixTime(arg.EndAt);
        m_limit.ShowText(TextTable.GetText("TEXT_ID_OLD_RACE_CLOSED_TIME", end.Year, end.Month, end.Day, end.Hour, end.Minute));
        m_obj_place.SetActive(arg.Rank > 0);
        m_text_place.Text = TextTable.GetText("TEXT_ID_RANK", arg.Rank.ToCommaString());
    }

    private void setupBase(ArgBase arg, bool? is_owner, StatusType? status)
    {
        m_arg = arg;
        m_name.Text = arg.CupName;
        m_date.Text = MenuUserCupManager.GetDateTimeText(arg.StartAt, MenuUserCupManager.DateTimeTextType.VeryShort);
        m_entry.Text = TextTable.GetText("TEXT_ID_RACE_NUMBER_1", arg.EntryCount, arg.EntryMax);
        m_regulation.Text = TextTable.GetText(
            arg.RegulationRestrict ? "TEXT_ID_RACE_REGULATION_LIMIT" : "TEXT_ID_RACE_REGULATION_NO_LIMIT"
        );
        m_icon.Show(arg.RewardItem, 1);
        // Hidden here and turned on again by the SetArg that needs them, so a plate filled anew
        // doesn't keep them from before.
        m_entry_price.SetActive(false);
        m_obj_place.SetActive(false);
        // Three cases: true shows the owner mark, false the guest mark, and null, as for a search,
        // neither.
        m_obj_owner.SetActive(is_owner == true);
        m_obj_guest.SetActive(is_owner == false);
        // Comparing with a null status is false for every index, so the status objects then all go
        // off.
        for (int i = 0; i < m_entry_status.Length; i++)
            m_entry_status[i].SetActive(i == (int?)status);
        if (arg.BalloonImageName is { } news)
            Balloon.Instantiate(new Balloon.Arg(Balloon.BalloonType.Normal, text: "", news, m_obj_balloon));
    }

    private void SetDeadline(ScheduleType type, long at)
    {
        (m_next_schedule, m_next_schedule_at) = (type, at);
        if (type is ScheduleType.Entry or ScheduleType.Race or ScheduleType.Machine)
            ShowTimeLeft();
        else
            m_limit.ShowText(type == ScheduleType.Finish ? TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS_CLOSED") : "");
    }

    protected override void OnUpdate()
    {
        // The time left depends on the current time, so its text is built anew at each update; the
        // fixed texts don't need that.
        if (m_next_schedule is ScheduleType.Entry or ScheduleType.Race or ScheduleType.Machine)
            ShowTimeLeft();
    }

    private void ShowTimeLeft() =>
        m_limit.ShowText(MenuUserCupManager.GetTimeLimitText(m_next_schedule_at, flag_zero: true, m_next_schedule));

    public void OnClickDecide() => Run(m_arg?.OnDecideAction);

    public void OnClickDetail() => Run(m_arg?.OnDetailAction);

    private static void Run(Action? action)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        action?.Invoke();
    }
}
