/*
 * Lists the current reminders as plates, each with a button that leads to the scene where the
 * thing is done. OnInitializeEnd makes one tutorial plate for a beginner; for others it asks
 * MenuReminderManager for the list and joins each record with its master row. A plate keeps its
 * Arg, from which its click handler later takes the target scene.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Hints at things worth doing, each with the way there.</summary>
[SceneBehaviour]
public sealed class MenuReminderTop : Component
{
    [SceneData]
    private RectTransform m_parent_obj_list = null!;
    private SceneObject m_scene_object = null!;

    public static SceneRequest? OpenScene() => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.ReminderTop);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_object, object?[] arg)
    {
        m_scene_object = scene_object;
        scene_object.IsFrontOf = SceneID.Footer;
        if (MenuTutorialManager.CheckBeginner())
        {
            // An empty challenge scene hides the plate's button, so the beginner gets text only.
            MenuReminderPlate.Instantiate(
                new MenuReminderPlate.Arg(MenuTutorialManager.GetReminderTextId(), challenge_scene: "", 0, m_parent_obj_list)
            );
            return;
        }
        List<Reminder> reminders = [];
        MenuReminderManager.SetupReminderList(ref reminders);
        // The flag is tested again because the manager's general hint comes through without that
        // test. A record without a master row has no text and is left out.
        foreach (Reminder reminder in reminders)
            if (reminder.clearFlag != 1 && MenuReminderManager.GetReminderMaster(reminder.reminderId) is { } row)
                MenuReminderPlate.Instantiate(
                    new MenuReminderPlate.Arg(row.reminderTextId, row.challengeScene, reminder.count, m_parent_obj_list)
                );
    }

    public void OnClickedButtonClosed()
    {
        m_scene_object.CloseBehindPicture();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}

/// <summary>One hint.</summary>
public sealed class MenuReminderPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Reminder/MenuReminderPlate";

    public sealed class Arg(string text, string challenge_scene, int count, RectTransform? parent)
    {
        public string Text { get; set; } = text;
        public string ChallengeScene { get; set; } = challenge_scene;
        public int Count { get; set; } = count;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnSelected { get; } = new();
    }

    /// <summary>Where hints lead, in the order of the pictures; the first is for all others.</summary>
    private static readonly string[] s_ways = ["-", "season_cup", "mission_beginner", "mission", "shop", "setting", "world", "team"];

    [SceneData]
    private UIImageContainer m_image_way = null!;

    [SceneData]
    private TextTableText m_text = null!;

    [SceneData]
    private GameObject m_obj_button = null!;
    private Arg? m_arg;

    public static MenuReminderPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuReminderPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.m_text.text = arg.Text;
        // Takes the first entry that the scene name starts with, so "mission_beginner" must stand
        // before "mission": the longer name gives 2, plain "mission" gives 3. No match gives -1,
        // raised to 0.
        made.m_image_way.Index = Math.Max(0, Array.FindIndex(s_ways, arg.ChallengeScene.StartsWith));
        made.m_obj_button.SetActive(arg.ChallengeScene.Length > 0);
        MenuTutorialManager.UpdateViewLockObject(made.m_obj_button, MenuTutorialManager.ConvertSceneIdToButtonId(arg.ChallengeScene));
        return made;
    }

    public void OnClickedButton()
    {
        if (m_arg is not { } arg)
            return;
        // Listeners are told before the lock is checked, so they run even when the scene doesn't
        // change. The sound plays only after a successful change.
        arg.OnSelected.Invoke();
        if (
            !MenuTutorialManager.OnClickedButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(arg.ChallengeScene))
            && Footer.ChangeScene(arg.ChallengeScene)
        )
            SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
