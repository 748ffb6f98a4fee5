/*
 * Builds the home screen of one cup and keeps its view in step with the cup the manager holds.
 * ReadOpening sets which cup that is, Setup starts the polling, and the polling loop calls
 * setupView for each answer that leads nowhere else. setupView picks one of three panels, for
 * matching, progress or the finished cup, and fills it along with the entry key and the rounds or
 * final rank. Between answers OnUpdate only renews the time left, and only while m_is_counting
 * says that the view and the cup belong together.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UserCupRaceInfoPlate;

namespace Tavrin.Client.Menu;

/// <summary>The home of one cup: its course, how far it has come, and what the player can do now.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupEntryTop : UserCupScreen
{
    /// <summary>
    /// The number of each member is its place in both m_obj_entry_buttons and s_guide_texts, so a
    /// new or moved member needs the same change in the scene and in the texts.
    /// </summary>
    public enum EntryButtonType
    {
        AcceptingOwner,
        AcceptingGuest,
        Joining,
        Closing,
        Impossible,
        Finished,
    }

    /// <param name="Id">None = the cup that the manager looks at.</param>
    private sealed record OfCup(int? Id) : Opening;

    /// <summary>
    /// How many round icons the strip shows at once.
    /// </summary>
    private const int SCREEN_ROUND_ICON_NUM = 4;

    /// <summary>Closer to the deadline there is nothing left to close early.</summary>
    private const int LAST_SECONDS = 9;

    /// <summary>By type of entry key.</summary>
    private static readonly string[] s_guide_texts =
    [
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_1",
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_1",
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_2",
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_3",
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_4",
        "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_5",
    ];

    [SceneData]
    private UserCupCoursePlate m_course = null!;

    [SceneData]
    private Label m_text_machine = null!,
        m_text_course_record = null!,
        m_text_entry_close_date = null!,
        m_text_remain_entry_time = null!,
        m_text_entry_guide = null!;

    [SceneData]
    private GameObject m_obj_entry_close_date = null!,
        m_obj_remain_entry_time = null!;

    /// <summary>By type.</summary>
    [SceneData]
    private GameObject[] m_obj_entry_buttons = [];

    [SceneData]
    private Image m_image_consume_item = null!;

    [SceneData]
    private Label m_text_price = null!;

    [SceneData]
    private ButtonEx m_close_button = null!,
        m_obj_result_button = null!;

    /// <summary>For friends, and for the team.</summary>
    [SceneData]
    private ButtonEx[] m_invite_keys = [];

    [SceneData]
    private GameObject m_obj_matching = null!,
        m_obj_progress = null!,
        m_obj_finished = null!;

    [SceneData]
    private Label m_text_match_id = null!,
        m_text_owner_name = null!,
        m_text_progress = null!,
        m_text_final_rank = null!;

    /// <summary>While it runs, and when it is over.</summary>
    [SceneData]
    private Label[] m_text_progress_max = [],
        m_text_point = [];

    [SceneData]
    private ScrollView m_round_scroll_view = null!;

    [SceneData]
    private UIImageContainer m_my_result_images = null!;

    /// <summary>
    /// Made when first needed and then reused: ShowRounds only adds what is missing and fills them
    /// all again.
    /// </summary>
    private readonly List<UserCupRoundIcon> m_round_icons = [];
    private readonly MenuTeamManager m_team_manager = MenuTeamManager.GetInstance();
    /// <summary>
    /// The round for which the strip was last scrolled, null before the first time. It keeps a poll
    /// within the same round from undoing the player's own scrolling.
    /// </summary>
    private int? m_round_in_view;

    /// <summary>
    /// Read from the manager at each use, so it may be another object, or null, after a request.
    /// Take it into a local before working with it.
    /// </summary>
    private UserCup? Cup => m_manager.UserCupEnterHome;
    private protected override Footer.ChangeSelectInfo FooterInfo => BackTo(OnClickedButtonBack);

    /// <param name="usercup_id">Without it, the cup that the manager looks at.</param>
    public static SceneRequest? ChangeScene(MenuUserCupManager? manager, int? usercup_id = null) =>
        Change(SceneID.UserCupEntryTop, new OfCup(usercup_id) { Manager = manager });

    private protected override void ReadOpening(Opening opening)
    {
        // This cup holds nothing but its id until the first answer, which is enough for the loop
        // to ask for the whole record.
        if (opening is OfCup { Id: { } id })
            m_manager.UserCupEnterHome = new UserCup { userCupId = id };
        m_chat_manager.SceneObject = m_team_manager.SceneObject = m_scene_object;
        CacheDataHolder.ChatConfirmed.DiscardExpiredData();
        CacheDataHolder.ChatConfirmed.Save();
    }

    private protected override void Ask(Needs needs)
    {
        needs.Table(UserDataHolder.MachineList);
        needs.Answer((Action done) => m_team_manager.RequestIsTeamLeader(_ => done())); // profile cards offer leaders more
        needs.Then(RefreshBadges());
    }

    /// <summary>
    /// True when the change of scene was accepted; WayOut uses it if the first request brings no
    /// cup to show.
    /// </summary>
    protected override bool TakeWayBack() => MenuUserCupTop.ChangeScene(m_manager) is not null;

    protected override void Setup()
    {
        // Another screen in front stops the polling. On return there are two cases: if the list of
        // entrants is still alive it is shown again and the polling rests until it closes,
        // otherwise the polling restarts at once.
        m_scene_object.OnBack.AddListener(() =>
        {
            stopPolling();
            m_user_list_dialog.OrNull()?.GameObject.SetActive(false); // it would lie over a profile card
        });
        m_scene_object.OnFront.AddListener(() =>
        {
            if (this == null)
                return;
            if (m_user_list_dialog.IsAlive())
                m_user_list_dialog.GameObject.SetActive(true);
            else
                restartPolling();
        });
        startPolling();
    }

    protected override void OnDestroyed()
    {
        // The list may be hidden behind another screen when the home goes, and then the player
        // couldn't close it.
        Destroy(m_user_list_dialog.OrNull()?.GameObject);
        base.OnDestroyed();
    }

    /// <summary>A cup with a key shows the key and its chat to those who are in it.</summary>
    private static bool HidesItsTalk(UserCup cup) => cup.roomId == CupKey.Secret;

    /// <summary>
    /// The order of the cases matters: a player who has entered is Joining even in a full cup, so
    /// that comes before the count of places. In a plan for 8 with 7 entries a guest gets
    /// AcceptingGuest, and the owner AcceptingOwner or Impossible, as the plan allows. With 8
    /// entries both get Impossible unless they are in. Without a plan the comparison with null is
    /// false, so the lines after it can rely on cup.plan.
    /// </summary>
    internal static EntryButtonType GetEntryButtonType(UserCup cup) =>
        (CupStatus)cup.status switch
        {
            CupStatus.Finished or CupStatus.Expired => EntryButtonType.Finished,
            CupStatus.TournamentEntry or CupStatus.RaceEntry when cup.isEntryTournament => EntryButtonType.Joining,
            CupStatus.TournamentEntry when cup.entryCount < cup.plan?.capacity => !cup.isOwner ? EntryButtonType.AcceptingGuest
            : cup.plan.isAllowOwnerEntry ? EntryButtonType.AcceptingOwner
            : EntryButtonType.Impossible,
            _ when cup.isEntryTournament && UserCupExtentions.IsWaitingForRace(cup.status) => EntryButtonType.Closing,
            _ => EntryButtonType.Impossible,
        };

    private void setupView(UserCup cup)
    {
        // is_first has to be read before Show, after which the base counts as shown.
        bool is_first = !m_obj_base.ActiveSelf,
            is_matching = cup.status == (int)CupStatus.TournamentEntry;
        m_obj_matching.SetActive(is_matching);
        m_obj_progress.SetActive(!is_matching && !cup.IsFinished());
        m_obj_finished.SetActive(cup.IsFinished());
        Show();
        if (is_first)
            ShowCourse(cup);

        UserCupEntry? own = cup.GetMyEntry();
        // While round 1 runs, no round is complete and there is no result to open.
        m_obj_result_button.IsInteractable = cup.entryCount > 0 && cup.round != 1;
        // Friends can be asked only while entries are open, a place is free and the cup has no
        // key. A missing plan makes the comparison false, which also greys the keys.
        bool takes_friends = is_matching && cup.entryCount < cup.plan?.capacity && !HidesItsTalk(cup);
        foreach (ButtonEx key in m_invite_keys)
            key.IsInteractable = takes_friends;
        m_text_machine.Text = TextTable.GetText("TEXT_ID_ENTRY_MACHINE", cup.entryCount, cup.plan?.capacity);
        // -1 goes in where the player has no time yet: not entered, or still in round 1.
        m_text_course_record.Text = RaceTimeToString(own is not null && cup.round != 1 ? own.bestRaceTime : -1);
        m_text_match_id.Text = GetSelectRoomCodeString(cup.roomId);
        m_text_owner_name.Text = cup.ownerName;
        m_chat_strip.Silence = TextTable.GetText(HidesItsTalk(cup) ? "TEXT_ID_UI_CUP_CHAT_INSIDE" : "TEXT_ID_UI_CUP_CHAT_SILENT");
        foreach (Label rounds in m_text_progress_max)
            rounds.Text = TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS_TITLE", cup.roundMax);
        foreach (Label points in m_text_point)
            points.Text = GetPointText(own?.winningPoint);
        setupEntryButton(cup);
        if (cup.IsFinished())
            ShowFinalRank(cup, own);
        else if (!is_matching)
            ShowRounds(cup, own is not null);
        ShowTimeLeft(cup);
        // From here on the view belongs to this cup, so OnUpdate may count on; the polling loop
        // clears it before each request.
        m_is_counting = true;
    }

    /// <summary>
    /// Called for the first view only, so later answers don't load the course picture again.
    /// </summary>
    private void ShowCourse(UserCup cup)
    {
        m_course.SetArg(
            new UserCupCoursePlate.Arg(cup.name, Parent: null, OnSelected: null, cup.course is { } course ? () => Preview(course) : null)
        );
        StartThumbnails(cup.course is null ? [] : [new CoursePlateInfo(m_course, cup.course)]);
    }

    private void setupEntryButton(UserCup cup)
    {
        EntryButtonType type = GetEntryButtonType(cup);
        for (int i = 0; i < m_obj_entry_buttons.Length; i++)
            m_obj_entry_buttons[i].SetActive(i == (int)type);
        m_text_entry_guide.Text = TextTable.GetText(s_guide_texts[(int)type]);
        if (type == EntryButtonType.AcceptingGuest && cup.entryFee is { } fee)
            ShowFee(m_image_consume_item, m_text_price, fee);
        // Only whether the key can be pressed; whether it is there at all is decided in
        // ShowTimeLeft, as that depends on the clock.
        m_close_button.IsInteractable = cup.entryCount > 0;
        UserCupSchedule? next = cup.GetNextUserCupSchedule();
        m_obj_entry_close_date.SetActive(next is not null && (CupStatus)cup.status == CupStatus.TournamentEntry);
        if (next is not null)
            m_text_entry_close_date.Text = GetTimeOfDayText(next.entryLimitAt);
    }

    /// <summary>
    /// Fills the strip for a cup whose entries have closed. Past rounds can be opened: who has
    /// entered sees their own race, others the results of the round.
    /// </summary>
    private void ShowRounds(UserCup cup, bool is_entered)
    {
        m_text_progress.Text = cup.round < 1 ? TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS_CLOSED") : GetRoundText(cup.round);
        // Also ends when an icon can't be made, which would otherwise keep the loop going for
        // ever.
        while (m_round_icons.Count < cup.roundMax && UserCupRoundIcon.Instantiate(m_round_scroll_view.Content) is { } icon)
            m_round_icons.Add(icon);
        for (int i = 0; i < m_round_icons.Count; i++)
        {
            // Declared inside the loop so that each click action keeps its own number.
            int round = i + 1;
            // In round 3, icons 1 and 2 open the player's own races and carry their positions,
            // while icon 3 and later do nothing. Where the schedule has no such round, the action
            // falls back to the results.
            UserCupSchedule? run = is_entered && round < cup.round ? cup.scheduleList.ElementAtOrDefault(i) : null;
            Action? on_click =
                run is not null ? () => WatchOwnRace(cup, round)
                : round < cup.round && cup.entryCount > 0 ? () => MenuUserCupEntryRaceResult.ChangeScene(m_manager, round)
                : null;
            m_round_icons[i].Show(round, cup.round, cup.roundMax, run?.position, on_click);
        }
        if (m_round_in_view != cup.round)
            setRoundScrollViewPosition(cup);
    }

    /// <summary>The strip ends with the round after the running one. Between rounds it stays where the player has moved it.</summary>
    private void setRoundScrollViewPosition(UserCup cup)
    {
        m_round_in_view = cup.round;
        // The number of icons pushed out on the left. With 10 rounds, in round 5, it is 6 - 4 = 2,
        // and the position 2 / (10 - 4) = 0.33; in round 2 it is below 1 and the strip stays at
        // the start; in round 10 it is 6 / 6 = 1. With four rounds or fewer it can't reach 1, so
        // the division by zero is never made.
        int hidden = Math.Min(cup.round + 1, cup.roundMax) - SCREEN_ROUND_ICON_NUM;
        // New icons have to be laid out first, as the position is a share of the content's full
        // width.
        App.Current.Interface.LayoutNow();
        m_round_scroll_view.NormalizedPosition = new Vector2(hidden < 1 ? 0 : (float)hidden / (cup.roundMax - SCREEN_ROUND_ICON_NUM), 1);
    }

    /// <summary>The first three have a picture that says it.</summary>
    private void ShowFinalRank(UserCup cup, UserCupEntry? own)
    {
        // The last image is for everybody without a picture of their own. With four images rank 2
        // shows index 1, while rank 4, rank 0 and a player who hasn't entered show index 3.
        int unplaced = m_my_result_images.Count - 1;
        m_my_result_images.Index = own?.rank is >= 1 and int rank && rank <= unplaced ? rank - 1 : unplaced;
        bool is_placed = own?.rank is >= 1 and <= 3;
        m_text_final_rank.GameObject.SetActive(!is_placed);
        // Three texts: not entered, entered but without a rank, and a rank out of the number of
        // entrants.
        if (!is_placed)
            m_text_final_rank.Text =
                own is null ? TextTable.GetText("TEXT_ID_ENTRY_HOME_FINAL_RANK_OUTER")
                : own.rank < 1 ? GetRankText(own.rank)
                : TextTable.GetText("TEXT_ID_ENTRY_HOME_FINAL_RANK", own.rank, cup.entryCount);
    }

    protected override void OnUpdate()
    {
        if (m_is_counting && m_manager?.UserCupEnterHome is { } cup)
            ShowTimeLeft(cup);
    }

    private void ShowTimeLeft(UserCup cup)
    {
        // Runs with each view and each frame, so the row and the key can vanish on time without a
        // new answer.
        UserCupSchedule? next = cup.GetNextUserCupSchedule();
        ScheduleType type = UserCupExtentions.GetScheduleType(cup.status, cup.isEntryTournament);
        m_text_remain_entry_time.Text = next is null ? "" : GetTimeLimitText(next.GetDeadline(type), flag_zero: false, type);
        // An empty text hides the row, be it for want of a next round or because there is no limit
        // to tell.
        m_obj_remain_entry_time.SetActive(m_text_remain_entry_time.Text.Length > 0);
        // Only for the owner, while the cup may be started early and more than 9 seconds are left:
        // at 10 the key is there, at 9 it is gone.
        m_close_button.GameObject.SetActive(
            cup is { isOwner: true, isAbleForceStart: true }
                && next is not null
                && MenuUtility.GetLeftLimitSecond(next.entryLimitAt) > LAST_SECONDS
        );
    }
}
