/*
 * Plays the change from one class to another over a parent or the dialog root. Instantiate makes
 * the object and SetArg fills it, hides it and loads the pictures; when the last one is there it
 * is shown and animated. The close button plays the way out and destroys the object, and its
 * destruction invokes OnFinished, which is how the caller learns that it can go on.
 */
namespace Tavrin.Client.Menu;

/// <summary>The old class gives way to the new one, across the whole screen.</summary>
public sealed class MenuRaceSelectClassUpDemo : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectClassUpDemo";
    private const string UNCHANGED = "ClassUpDemo_In1",
        UP = "ClassUpDemo_In2",
        DOWN = "ClassUpDemo_In3",
        OUT = "ClassUpDemo_Out";

    public sealed class Arg(
        string image_next,
        string image_prev,
        int class_value_next,
        int class_value_prev,
        int class_up_value,
        RectTransform? parent
    )
    {
        public string ImageNameNext { get; set; } = image_next;
        public string ImageNamePrev { get; set; } = image_prev;
        public int ClassValueNext { get; set; } = class_value_next;
        public int ClassValuePrev { get; set; } = class_value_prev;
        public int ClassUpValue { get; set; } = class_up_value;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>Missed seasons have led on from the class that this one brought, so that an unchanged one wasn't kept.</summary>
        public bool HasMovedSince { get; init; }
        /// <summary>
        /// Add listeners before the object can be destroyed, as they are invoked from OnDestroyed.
        /// </summary>
        public EventList OnFinished { get; } = new();
    }

    [SceneData]
    private Animator m_anime = null!;

    [SceneData]
    private Image m_image_prev = null!;

    [SceneData]
    private Image m_image_next = null!;

    [SceneData]
    private GameObject m_obj_change = null!;

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private UIImageContainer m_image_class_up = null!;
    private Arg? m_arg;

    public static MenuRaceSelectClassUpDemo? Instantiate(Arg arg)
    {
        // Null if the template gave no object. OnFinished won't fire then, so the caller has to go
        // on by itself.
        MenuRaceSelectClassUpDemo? made = Widget.Make<MenuRaceSelectClassUpDemo>(
            TEMPLATE_PATH,
            arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform
        );
        made?.SetArg(arg);
        return made;
    }

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        SoundUtility.PlayMenuSE(OutGame_SE.Season_Class_Announce);
        // 1 for a rise, -1 for a fall, 0 for the same class: from 5 to 4 gives -1, which picks the
        // falling text and animation.
        int way = Math.Sign(arg.ClassValueNext - arg.ClassValuePrev);
        m_image_prev.GameObject.SetActive(false);
        m_obj_change.SetActive(way != 0);
        string name = TextTable.GetText("TEXT_ID_CLASS_" + arg.ClassValueNext);
        m_text.ShowText(
            way > 0
                ? TextTable.GetText("TEXT_ID_CLASS_DEMO_DESCRIPTION", name)
                : TextTable.GetText(
                    way < 0 ? "TEXT_ID_CLASS_DEMO_DESCRIPTION_DOWN"
                        : arg.HasMovedSince ? "TEXT_ID_UI_CLASS_START"
                        : "TEXT_ID_UI_CLASS_KEPT",
                    name
                )
        );
        // Steps count from 1 and pictures from 0, so 1 shows the first picture. With 0, or more
        // steps than pictures, the image is hidden.
        bool has_steps = arg.ClassUpValue > 0 && arg.ClassUpValue <= m_image_class_up.Count;
        m_image_class_up.GameObject.SetActive(has_steps);
        if (has_steps)
            m_image_class_up.Index = arg.ClassUpValue - 1;
        GameObject.SetActive(false); // its words would be read before anything moves
        // One after the other, so that both pictures are there before the animation starts. An
        // unchanged class, or an old one without a picture name, goes straight to the new picture.
        if (way != 0 && arg.ImageNamePrev.Length > 0)
            MenuUtility.LoadCommonSprite(m_image_prev, $"{arg.ImageNamePrev}_L", _ => LoadNext());
        else
            LoadNext();

        void LoadNext() => MenuUtility.LoadCommonSprite(m_image_next, $"{arg.ImageNameNext}_L", _ =>
            {
                // The object may have been destroyed while the picture was loading.
                if (IsDestroyed)
                    return;
                GameObject.SetActive(true);
                m_anime.Play(
                    way > 0 ? UP
                    : way < 0 ? DOWN
                    : UNCHANGED
                );
            });
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_anime.SetTrigger("TriggerClose");
        // Destroyed when the way out has played, which in turn invokes OnFinished.
        MenuUtility.WaitAnimation(m_anime, OUT, 0, () => Destroy(GameObject));
    }

    protected override void OnDestroyed() => m_arg?.OnFinished.Invoke();
}
