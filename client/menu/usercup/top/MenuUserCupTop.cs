/*
 * Leads from the top menu of player-held cups to making, joining, following and looking back at
 * them. ReadOpening keeps a course if one was brought along, Ask names the data needed, and Setup
 * shows the state and either runs the tutorial or goes on with that course. ShowOwnCups derives
 * captions, news balloon and emphasis from the entered cups, and OnUpdate passes it on to be run
 * again. The click handlers hand m_manager to the next cup screen, so that object carries the
 * state between them.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The way into the cups that racers hold for each other: make one, find one, follow the own ones, look back.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupTop : UserCupScreen
{
    /// <summary>
    /// The number is the index into m_obj_buttons and, in the tutorial, into s_pages_of_key, so the
    /// order here must match both.
    /// </summary>
    public enum ButtonType
    {
        Create,
        Join,
        Entry,
        History,
    }

    private sealed record OnCourse(CourseParam Course) : Opening;

    /// <summary>By type.</summary>
    [SceneData]
    private ButtonEx[] m_obj_buttons = [];

    [SceneData]
    private RectTransform m_obj_balloon = null!;

    [SceneData]
    private Label m_text_entered = null!,
        m_text_create = null!;

    private Balloon? m_news;

    /// <summary>
    /// A missing list counts as no cups, which spares the callers a null check.
    /// </summary>
    private List<MinimumUserCup> Entered => m_manager.UserCupListEntry ?? [];

    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Race) { flag_esc_home = true };

    public static SceneRequest? ChangeScene(MenuUserCupManager? manager) => Change(SceneID.UserCupTop, manager);

    /// <summary>Goes straight on to making a cup on that course.</summary>
    public static SceneRequest? ChangeScene(CourseParam course_param) => Change(SceneID.UserCupTop, new OnCourse(course_param));

    public GameObject GetButtonObject(ButtonType type) => m_obj_buttons[(int)type].GameObject;

    /// <summary>
    /// An opening of another kind sets the course to null, so one from an earlier visit can't start
    /// the creation again.
    /// </summary>
    private protected override void ReadOpening(Opening opening) => m_manager.CourseParam = (opening as OnCourse)?.Course;

    /// <summary>Asked for at every visit: since the last one a cup may have been entered, made or finished.</summary>
    private protected override void Ask(Needs needs)
    {
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        needs.Table(UserDataHolder.UserInfo);
        needs.Answer(m_manager.RequestUserCupEntryList);
    }

    protected override void Setup()
    {
        m_manager.LeftList = null; // from here they begin at their top
        m_manager.WayBack = null;
        Show();
        ShowOwnCups();
        if (MenuTutorialManager.CheckClear(Definitions.Tutorial.EDIT_CUP))
            nextSceneCourseParam();
        else
            StartRoutine(Introduce());
    }

    protected override void OnUpdate() => FollowOwnCups(ShowOwnCups);

    private void ShowOwnCups()
    {
        m_obj_buttons[(int)ButtonType.Entry].IsInteractable = Entered.Count > 0;
        MenuTutorialManager.LookOff(GetButtonObject(ButtonType.Join), m_manager.HasNoPlaceLeft); // a touch tells why
        m_text_entered.Text = TextTable.GetText("TEXT_ID_RACE_NUMBER_1", m_manager.GuestCount, m_manager.UserCupEntryLimitCount);
        if (Entered.Find(static cup => cup.isOwner) is { } held)
            m_text_create.Text = TextTable.GetText(held.IsFinished() ? "TEXT_ID_UI_CUP_CREATE_HELD_OVER" : "TEXT_ID_UI_CUP_CREATE_HELD");
        // A reward to collect goes before an unseen round: with one cup of each kind the balloon
        // shows the cup result.
        string? news =
            Entered.Exists(static cup => cup.isAbleReceiveReward) ? Balloon.BalloonImageNameCupResult
            : Entered.Exists(static cup => cup.IsUnconfirmedRound()) ? Balloon.BalloonImageNameRaceResult
            : null;
        // The old balloon goes first, or repeated runs would stack them; without news none
        // replaces it.
        Destroy(m_news.OrNull()?.GameObject);
        if (news is not null)
            m_news = Balloon.Instantiate(new Balloon.Arg(Balloon.BalloonType.Normal, text: "", news, m_obj_balloon));
        // Just one of the two keys is emphasised: Join while there is room and no news, otherwise
        // Entry.
        bool wants_own = news is not null || m_manager.HasNoPlaceLeft;
        MenuTutorialManager.LookMain(GetButtonObject(ButtonType.Join), !wants_own);
        MenuTutorialManager.LookMain(GetButtonObject(ButtonType.Entry), wants_own);
    }

    private void nextSceneCourseParam()
    {
        // When ChangeSceneOwnCup returns true nothing more is done here; the plan choice opens
        // only when it returns false. Without a course the player stays in this menu.
        if (m_manager.CourseParam is not null && !m_manager.ChangeSceneOwnCup())
            MenuUserCupCreatePlanSelect.ChangeScene(m_manager);
    }

    public void OnClickedButtonCreate()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (!m_manager.ChangeSceneOwnCup())
            checkChangeCreateScene();
    }

    /// <summary>A cup needs a finished course of the player's own.</summary>
    private void checkChangeCreateScene()
    {
        MenuEditCourseManager editor = m_manager.EditCourseManager ??= MenuEditCourseManager.GetInstance();
        editor.SceneObject = m_scene_object;
        // The course list is read in the second callback, since it can be relied on only once the
        // request has been answered.
        Fetch(
            needs => needs.Answer(editor.RequestCourseList),
            () =>
            {
                if (editor.GetMyCourseInfoList(true).Count > 0)
                    MenuUserCupCreatePlanSelect.ChangeScene(m_manager);
                else
                    MenuUtility
                        .InstantiateMessageBoxYesNo(
                            "TEXT_ID_USERCUP_HOME_NEW_RACE_CAUTION_2",
                            yes =>
                            {
                                if (!yes)
                                    return;
                                // The local lets the way back carry the manager itself; reading
                                // m_manager there would tie it to this screen, which the player
                                // has left by then.
                                MenuUserCupManager cups = m_manager;
                                editor.WayBack = () => ChangeScene(cups);
                                MenuEditCourseTopList.ChangeScene(editor);
                            },
                            "TEXT_ID_USERCUP_HOME_NEW_RACE_CAUTION_1"
                        )
                        ?.TakeReturn();
            }
        );
    }

    public void OnClickedButtonJoin()
    {
        // The key only looks off and still takes the touch, so the full case is caught here and
        // explained with the error sound.
        if (m_manager.HasNoPlaceLeft)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROE_MESSAGE_TEXT_5", flag_error_se: true);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUserCupSearchTop.ChangeScene(m_manager);
    }

    public void OnClickedButtonEntry()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUserCupEntryRaceList.ChangeScene(m_manager);
    }

    public void OnClickedButtonHistory()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUserCupHistoryRaceList.ChangeScene(m_manager);
    }

    public void OnClickedButtonHelp() => OpenPage(URLList.Destination.HowToEditCup);
}
