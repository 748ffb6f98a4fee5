/*
 * Runs the last settings screen before creation, one class for three kinds of race. Type derives
 * the kind from m_event and m_race, which ReadOpening fills, and the wording, the visible blocks,
 * the stored texts and the way back follow from it. Setup fills the choices, loads the last texts
 * and draws the screen. After that, typed input passes through Typed, which changes the value,
 * saves with KeepTexts and redraws with updateView. A cup's draft lives in the manager's
 * CreateInfo, while a station's race or event is the object handed to ChangeScene.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UgcCreateRace;

namespace Tavrin.Client.Menu;

/// <summary>The last step towards a cup, a station's race or an event on one: name and description, rules, start and fee.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupCreateDetailSetting : UserCupCreateScreen
{
    /// <summary>
    /// The values index s_wordings, so UserCup, UgcRace and UgcEvent must stay 0, 1 and 2 in the
    /// order of that array. Invalid (-1) and Num (3) have no entry there, and
    /// OpenScenChangeDescription throws for them.
    /// </summary>
    public enum RaceType
    {
        Invalid = -1,
        UserCup,
        UgcRace,
        UgcEvent,
        Num,
    }

    /// <summary>
    /// The order of the two matters, as ReadOpening takes them apart by position.
    /// </summary>
    private sealed record AtStation(CreateRaceInfo? Race, CreateEventInfo? Event) : Opening;

    /// <summary>
    /// DescriptionMax is the limit handed to the comment dialog: 500 for a cup, 160 for a station's
    /// race and 60 for an event.
    /// </summary>
    private sealed record Wording(string Title, string Overview, string NamePlaceholder, string DescriptionPlaceholder, int DescriptionMax);

    private const float TABS_HEIGHT = 160;
    private const int NAME_MAX = 20,
        DESCRIPTION_LINES = 25;

    /// <summary>By type.</summary>
    private static readonly Wording[] s_wordings =
    [
        new("TEXT_ID_NEW_RACE_DETAILED_TITLE", "TEXT_ID_RACE_INFO_OVERVIEW", "TEXT_ID_TOURNAMENT_NAME", "TEXT_ID_TOURNAMENT_TEXT", 500),
        new(
            "TEXT_ID_UGC_CREATE_RACE_DETAILED_TITLE",
            "TEXT_ID_UGC_RACE_INFO_OVERVIEW",
            "TEXT_ID_UGC_CREATE_RACE_RACE_NAME_DEFAULT",
            "TEXT_ID_UGC_CREATE_RACE_DESCRIPTION_DEFAULT",
            160
        ),
        new(
            "TEXT_ID_UGC_CREATE_EVENT_DETAILED_TITLE",
            "TEXT_ID_UGC_EVENT_INFO_OVERVIEW",
            "TEXT_ID_UGC_CREATE_EVENT_EVENT_NAME_DEFAULT",
            "TEXT_ID_UGC_CREATE_EVENT_DESCRIPTION_DEFAULT",
            60
        ),
    ];

    [SceneData]
    private Label m_text_title = null!,
        m_text_overview = null!,
        m_text_id = null!;

    [SceneData]
    private Label m_text_name = null!,
        m_text_name_placeholder = null!,
        m_text_comment = null!,
        m_text_comment_placeholder = null!;

    /// <summary>Never shown: the description's lines are counted in it.</summary>
    [SceneData]
    private Label m_text_comment_duplicate = null!;

    [SceneData]
    private Label m_text_plan_name = null!,
        m_text_plan_cost_label = null!,
        m_text_plan_cost = null!,
        m_text_plan_race_num = null!,
        m_text_plan_capacity = null!;

    [SceneData]
    private Image m_image_plan_cost = null!;

    [SceneData]
    private GameObject m_obj_content_plan = null!,
        m_obj_content_meet_up_id = null!,
        m_obj_id = null!,
        m_obj_laws = null!,
        m_obj_event_reward = null!;

    /// <summary>Off, on.</summary>
    [SceneData]
    private GameObject[] m_image_onoff = [];

    [SceneData]
    private UserCupCoursePlate m_course_plate = null!;

    // At most one of the two; with neither it is a cup.
    private CreateRaceInfo? m_race;
    private CreateEventInfo? m_event;
    /// <summary>
    /// What the screen shows and OK checks. LoadTexts fills them, typed input changes them, and
    /// KeepTexts carries them into the draft.
    /// </summary>
    private string m_name = "",
        m_description = "";

    private RaceType Type =>
        m_event is not null ? RaceType.UgcEvent
        : m_race is not null ? RaceType.UgcRace
        : RaceType.UserCup;
    private Wording Words => s_wordings[(int)Type];
    /// <summary>
    /// The manager's draft, shared with the plan scene, which writes PlanNo, Cost and Course into
    /// it before this screen opens.
    /// </summary>
    private UserCupCreate Cup => m_manager.CreateInfo;

    private protected override Footer.ChangeSelectInfo FooterInfo
    {
        get
        {
            Footer.ChangeSelectInfo bar = BackTo(OnClickedButtonBack);
            bar.text_execute = "TEXT_ID_OK";
            bar.on_execute = OnClickedButtonExecute;
            // Goes with the offset in Setup, which moves the lower edge by TABS_HEIGHT under the
            // same condition; change the two together.
            if (Type != RaceType.UserCup)
                bar.button_type = Footer.TopModeButtonType.Invalid;
            return bar;
        }
    }

    public static SceneRequest? ChangeScene(MenuUserCupManager manager) => Change(SceneID.UserCupCreateDetailSetting, manager);

    /// <summary>
    /// A null create_info leaves both fields null, and the screen then behaves as it does for a
    /// cup.
    /// </summary>
    public static SceneRequest? ChangeScene(CreateRaceInfo? create_info) =>
        Change(SceneID.UserCupCreateDetailSetting, new AtStation(create_info, Event: null));

    public static SceneRequest? ChangeScene(CreateEventInfo create_info) =>
        Change(SceneID.UserCupCreateDetailSetting, new AtStation(Race: null, create_info));

    /// <param name="target_text">With its line count, what the text must fit into.</param>
    public static void OpenScenChangeDescription(
        RaceType race_type,
        string description,
        Action<string> on_confirmed,
        Label? target_text = null,
        int line_count = 0
    ) =>
        MenuCommentDialog.OpenScene(
            "TEXT_ID_TOURNAMENT_TEXT_POPUP_TITLE",
            s_wordings[(int)race_type].DescriptionMax,
            description,
            TextTable.GetText("TEXT_ID_INPUT_TEXT_CAUTION_ONLINE", TextTable.GetText("TEXT_ID_TOURNAMENT_TEXT_POPUP_TITLE_COMMENT")),
            on_confirmed,
            flag_cancel: true,
            add_limit_text: null,
            target_text,
            line_count
        );

    private protected override void ReadOpening(Opening opening)
    {
        // When opened with the manager alone, both fields stay null, which is what makes it a cup.
        if (opening is AtStation station)
            (m_race, m_event) = station;
    }

    protected override void Setup()
    {
        m_text_title.Text = TextTable.GetText(Words.Title);
        m_text_overview.Text = TextTable.GetText(Words.Overview);
        m_text_name_placeholder.Text = TextTable.GetText(Words.NamePlaceholder);
        m_text_comment_placeholder.Text = TextTable.GetText(Words.DescriptionPlaceholder);
        m_obj_content_plan.SetActive(Type == RaceType.UserCup);
        m_text_plan_name.GameObject.SetActive(Type == RaceType.UserCup);
        m_obj_content_meet_up_id.SetActive(Type == RaceType.UserCup);
        m_obj_laws.SetActive(Type != RaceType.UgcRace);
        m_obj_event_reward.SetActive(Type == RaceType.UgcEvent);
        if (m_event is not null)
            SetupEventChoices(m_event);
        else if (m_race is not null)
            SetupRaceChoices(m_race);
        else if (m_manager.GetUserCupPlan(Cup.PlanNo) is { } plan && Cup.Cost is { } cost)
        {
            // Reached only with a known plan and a cost. Otherwise the cup gets neither plan nor
            // choices here, though its texts and course are still set below.
            ShowPlan(plan, cost);
            SetupCupChoices(plan);
        }
        if (Type != RaceType.UserCup)
            m_obj_base.RectTransform!.OffsetMin = new Vector2(0, -TABS_HEIGHT); // at a station the bar has no tabs below it
        // Must come before updateView, which draws the two texts; the other way round the
        // placeholders would stand where the stored texts belong.
        LoadTexts();
        updateView();
        Show();
        // The first course found wins: that of the event's race, of the station's race, of the
        // cup's draft, and last the player's own course looked up by its id. If none is found,
        // ShowCourse hides the plate.
        ShowCourse(
            m_event?.RaceInfo?.course ?? m_race?.Course ?? Cup.Course ?? m_manager.EditCourseManager?.GetCourseInfo(Cup.CourseId)?.Course
        );
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuTutorialManager.executeTutorial(static button_id => Footer.GetFacade()?.GetButtonObject(button_id));
    }

    private void ShowPlan(UserCupPlan plan, SimpleItem cost)
    {
        m_text_plan_name.Text = TextTable.GetText(plan.name);
        // Tickets alone have their own label; a cost in any other item is labelled as star coin.
        m_text_plan_cost_label.Text = TextTable.GetText(
            MenuUtility.CheckSubCategoryTicket(cost.itemId) ? "TEXT_ID_NEW_RACE_CONSUME_TICKET" : "TEXT_ID_NEW_RACE_CONSUME_STAR_COIN"
        );
        m_text_plan_cost.Text = cost.quantity.ToCommaString();
        MenuUtility.LoadConsumeIconSprite(m_image_plan_cost, cost.itemId);
        m_text_plan_race_num.Text = TextTable.GetText("TEXT_ID_NEW_RACE_RACE_NUM_2", plan.roundMax);
        m_text_plan_capacity.Text = TextTable.GetText("TEXT_ID_NEW_RACE_CAPACITY_2", 1, plan.capacity);
    }

    private void ShowCourse(CourseRecord? course)
    {
        m_course_plate.GameObject.SetActive(course is not null);
        if (course is null)
            return;
        // For an event the plate bears the name of the race, otherwise that of the course.
        m_course_plate.SetArg(
            new UserCupCoursePlate.Arg(m_event?.RaceInfo?.name ?? course.name, Parent: null, OnSelected: null, () => Preview(course))
        );
        StartThumbnails([new CoursePlateInfo(m_course_plate, course)]);
    }

    private void updateView()
    {
        ShowOrAsk(m_text_name, m_text_name_placeholder, m_name);
        ShowOrAsk(m_text_comment, m_text_comment_placeholder, m_description);
        // Reads as (i == 1) == NeedID. With NeedID false, index 0 gives false == false and the off
        // image shows; with NeedID true, index 1 gives true == true and the on image shows.
        for (int i = 0; i < m_image_onoff.Length; i++)
            m_image_onoff[i].SetActive(i == 1 == Cup.NeedID);
        m_obj_id.SetActive(Cup.NeedID);
        m_text_id.Text = GetSelectRoomCodeString(Cup.RoomCode);

        static void ShowOrAsk(Label text, Label placeholder, string value)
        {
            text.Text = value;
            // A text of blanks alone still brings up the placeholder, unlike the check behind OK,
            // which looks at the length.
            placeholder.GameObject.SetActive(string.IsNullOrWhiteSpace(value));
        }
    }

    // The texts of the last time are offered again.

    private void LoadTexts()
    {
        // Without stored data both texts stay empty and the placeholders ask for them.
        if (LocalData.GetInstance() is not { } kept)
            return;
        (m_name, m_description) = Type switch
        {
            RaceType.UgcEvent => (kept.UgcEventName, kept.UgcEventDescription),
            RaceType.UgcRace => (kept.UgcRaceName, kept.UgcRaceDescription),
            _ => (kept.UserCupRaceName, kept.UserCupRaceDescription),
        };
    }

    /// <summary>
    /// Writes both texts into the draft and into the stored data of the same kind, so that a cup's
    /// texts don't replace those of an event. The chained tuple assignments run from right to left,
    /// so draft and store get the same pair.
    /// </summary>
    private void KeepTexts()
    {
        LocalData kept = LocalData.GetInstance() ?? new LocalData();
        if (m_event is not null)
            (m_event.EventName, m_event.EventDesription) = (kept.UgcEventName, kept.UgcEventDescription) = (m_name, m_description);
        else if (m_race is not null)
            (m_race.RaceName, m_race.RaceDesription) = (kept.UgcRaceName, kept.UgcRaceDescription) = (m_name, m_description);
        else
            (Cup.CupName, Cup.CupComment) = (kept.UserCupRaceName, kept.UserCupRaceDescription) = (m_name, m_description);
        LocalData.Save();
    }

    // Keys

    /// <summary>For an input that the player may leave empty, which changes nothing.</summary>
    private Action<string> Typed(Action<string> take)
    {
        // Plays at once, when the input opens. The returned action runs only when the dialog hands
        // back a text, and by then this screen may be gone.
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        return text =>
        {
            if (this == null || string.IsNullOrEmpty(text))
                return;
            // Goes first, because KeepTexts and updateView read what it changes.
            take(text);
            KeepTexts(); // a look at another course doesn't lose them
            updateView();
        };
    }

    public void OnClickedButtonInputFieldName() =>
        MenuNaming.OpenScene(Words.NamePlaceholder, NAME_MAX, m_name, Typed(text => m_name = text), flag_confirm_online: true);

    /// <summary>
    /// The description has two limits: the length for its kind, and 25 lines as counted in the
    /// hidden label.
    /// </summary>
    public void OnClickedButtonInputFieldComment() =>
        OpenScenChangeDescription(Type, m_description, Typed(text => m_description = text), m_text_comment_duplicate, DESCRIPTION_LINES);

    public void OnClickedButtonInputFieldId() =>
        MenuNaming.OpenScene(
            "TEXT_ID_RANDEZVOUS_ID_SEARCH_TITLE",
            RoomCodeDigit,
            GetSelectRoomCodeString(Cup.RoomCode),
            Typed(text =>
            {
                // Input that isn't an int, or is negative, leaves the old code in place.
                if (int.TryParse(text, out int code) && code >= 0)
                    Cup.RoomCode = code;
            }),
            flag_number: true
        );

    /// <summary>
    /// Switching off keeps the code, so that the same one is back when the player switches on
    /// again.
    /// </summary>
    public void OnClickedButtonIdOnOff()
    {
        Cup.NeedID = !Cup.NeedID;
        // 0 stands for no code yet. Next leaves out its upper bound, so the + 1 lets CupKey.Last
        // itself be drawn.
        if (Cup.RoomCode == 0)
            Cup.RoomCode = MathUtility.Random.Next(1, CupKey.Last + 1); // until the player types one that he likes better
        if (Cup.NeedID)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        else
            SoundUtility.PlayMenuSE_TAPCANCEL();
        updateView();
    }

    /// <summary>
    /// Leads back along the way the player came. For a cup, a course given by CourseParam made
    /// ChooseCup skip the course scene, so back leads to the plans; without CourseParam it leads to
    /// the choice of a course.
    /// </summary>
    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // The draft outlives this screen in the manager, so the choices are put there before
        // leaving. The texts need no such step, as Typed saves them on input.
        if (Type == RaceType.UserCup)
            KeepCupChoices();
        // The start travels along and comes back in StartAt, so picking another plan doesn't lose
        // it.
        if (m_event is not null)
            MenuUserCupCreatePlanSelect.ChangeScene(m_event.RaceInfo, SelectedStart);
        else if (m_race is not null)
        {
            // The choices must be in m_race before it is handed to the hub as PrevManager.
            KeepRaceChoices(m_race);
            var hub = MenuRaceSelectManager.GetInstance();
            hub.SelectRaceType = MenuRaceSelectManager.RaceType.UgcStationTestRun;
            hub.PrevManager = m_race;
            MenuRaceSelectTop.ChangeScene(hub);
        }
        else if (m_manager.CourseParam is not null)
            MenuUserCupCreatePlanSelect.ChangeScene(m_manager);
        else
            MenuUserCupCreateCourseSelect.ChangeScene(m_manager);
    }
}
