/*
 * Shows a dialog's buttons from one Arg and passes clicks back to it. Instantiate chooses the
 * template, and SetArg stores the Arg, places the row and calls UpdateView, which sets texts,
 * visibility, sprites, balloon and buffs anew. The Change methods and SetBuff alter or swap the
 * Arg and refresh what depends on it. Clicks invoke the event lists of the Arg held at that
 * moment, so listeners belong to the Arg and not to the widget.
 */
namespace Tavrin.Client.Ui;

/// <summary>The row of a dialog's buttons: main, sub and check, or one large button, with a balloon and active buffs.</summary>
public sealed class ButtonLayout : Component
{
    public enum ButtonLayoutType
    {
        Normal,
        Footer,
        Large,
    }

    public const string TEMPLATE_PATH_NORMAL = "Menu/Common/ButtonLayout",
        TEMPLATE_PATH_FOOTER = "Menu/Common/ButtonFooterLayout",
        TEMPLATE_PATH_FOOTER_CHECK = "Menu/Common/ButtonFooterLayout_Check";

    public sealed class Arg(
        ButtonLayoutType type,
        string? text_main,
        string? text_sub = "",
        string? text_check = "",
        RectTransform? parent = null,
        int sprite_id_main = 0,
        int sprite_id_sub = 1,
        int sprite_id_large = 0,
        List<Buff.BuffInfo>? buff_list = null,
        string balloon_text = ""
    )
    {
        public ButtonLayoutType ButtonLayoutType { get; set; } = type;
        public string? TextMain { get; set; } = text_main;
        public string? TextSub { get; set; } = text_sub;
        public string? TextCheck { get; set; } = text_check;
        public int SpriteIdMain { get; set; } = sprite_id_main;
        public int SpriteIdSub { get; set; } = sprite_id_sub;
        public int SpriteIdLarge { get; set; } = sprite_id_large;
        public string? BalloonText { get; set; } = balloon_text;
        /// <summary>
        /// Copied, so the caller's list stays its own; null stays null and means no buffs.
        /// </summary>
        public List<Buff.BuffInfo>? BuffList { get; set; } = buff_list is null ? null : [.. buff_list];
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnExecuteMain { get; } = new();
        public EventList OnExecuteSub { get; } = new();
        public EventList OnExecuteCheck { get; } = new();
    }

    // The text stands inside its button: the button is the text's parent.
    [SceneData]
    private Label m_text_main = null!;

    [SceneData]
    private Label m_text_sub = null!;

    /// <summary>The cross of keys that only lead back.</summary>
    [SceneData]
    private GameObject? m_mark_back;

    [SceneData]
    private Label? m_text_check;

    [SceneData]
    private Label? m_text_large;

    [SceneData]
    private Sprite?[] m_sprite_button = [];

    [SceneData]
    private Image m_image_main = null!;

    [SceneData]
    private Image m_image_sub = null!;

    [SceneData]
    private Label? m_text_loss;

    [SceneData]
    private Image? m_image_loss;

    [SceneData]
    private Image? m_image_large;

    [SceneData]
    private GameObject m_balloon_obj = null!;

    [SceneData]
    private Label m_balloon_text = null!;

    [SceneData]
    private RectTransform m_obj_buff = null!;
    private Arg? m_arg;

    public static ButtonLayout? Instantiate(Arg arg)
    {
        string path = TEMPLATE_PATH_NORMAL;
        // A footer has fixed sprites, written into the caller's Arg. Its template depends on
        // whether there is a check text now; later changes do not choose again.
        if (arg.ButtonLayoutType == ButtonLayoutType.Footer)
        {
            arg.SpriteIdMain = 0;
            arg.SpriteIdSub = 1;
            path = string.IsNullOrEmpty(arg.TextCheck) ? TEMPLATE_PATH_FOOTER : TEMPLATE_PATH_FOOTER_CHECK;
        }
        ButtonLayout? made = Widget.Make<ButtonLayout>(path);
        made?.SetArg(arg);
        return made;
    }

    public void ChangeInfo(Arg arg)
    {
        // Listeners on the former Arg are no longer called. Template and place stay as they are,
        // whatever type and parent the new Arg names.
        m_arg = arg;
        UpdateView();
    }

    public void ChangeButtonCheckText(string? text)
    {
        if (m_arg is null)
            return;
        // Kept in the Arg as well, so that a later full refresh shows the same text.
        m_arg.TextCheck = text;
        UpdateCheck(m_arg);
    }

    public void SetBuff(List<Buff.BuffInfo>? buff_list)
    {
        if (m_arg is null)
            return;
        m_arg.BuffList = buff_list is null ? null : [.. buff_list];
        UpdateView();
    }

    /// <summary>The main key is red: what it does can't be undone.</summary>
    public void WarnOfLoss()
    {
        // A template without both parts of the red key keeps its usual one.
        if (m_text_loss.OrNull() is not { } text || m_image_loss.OrNull() is not { } face)
            return;
        // The usual key must be hidden before the fields are swapped, since GetMainButtonObject
        // finds the button through m_text_main. From then on text, sprite and visibility go to the
        // red key, and UpdateView shows it.
        GetMainButtonObject()?.SetActive(false);
        (m_text_main, m_image_main) = (text, face);
        UpdateView();
    }

    /// <summary>Escape presses the main key, not the one beside it.</summary>
    public void CloseOnEscape()
    {
        // Call this after the last refresh of a footer with a sub key: UpdateView gives escape to
        // that key again.
        if (GetSubButtonObject()?.GetComponent<ButtonEx>() is { } sub)
            sub.IsClickOnEscape = false;
        if (GetMainButtonObject()?.GetComponent<ButtonEx>() is { } main)
            main.IsClickOnEscape = true;
    }

    public GameObject? GetMainButtonObject() => ButtonOf(m_text_main);

    public GameObject? GetSubButtonObject() => ButtonOf(m_text_sub);

    /// <summary>
    /// Null when the text is missing or has no parent, so callers can ask for keys that a template
    /// lacks.
    /// </summary>
    private static GameObject? ButtonOf(Label? text) => text.OrNull()?.Transform.Parent?.GameObject;

    public void OnClickedButtonMain() => m_arg?.OnExecuteMain.Invoke();

    public void OnClickedButtonSub() => m_arg?.OnExecuteSub.Invoke();

    public void OnClickedButtonCheck() => m_arg?.OnExecuteCheck.Invoke();

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // The large type shows its one button even when the text is empty, and takes that text
        // from TextMain. In the other types an empty text hides the key.
        bool large = arg.ButtonLayoutType == ButtonLayoutType.Large,
            main = !large && !string.IsNullOrEmpty(arg.TextMain),
            sub = !large && !string.IsNullOrEmpty(arg.TextSub);
        Show(m_text_large, large, arg.TextMain);
        Show(m_text_main, main, arg.TextMain);
        Show(m_text_sub, sub, arg.TextSub);
        // Compares the raw text ID, so the cross appears for these two IDs and not for a text
        // already translated.
        m_mark_back.OrNull()?.SetActive(arg.TextSub is "TEXT_ID_CANCEL" or "TEXT_ID_CLOSE");
        // A key that stands alone takes the whole row.
        if (GetSubButtonObject()?.GetComponent<LayoutElement>() is { } place)
            place.Flexible = place.Flexible with { X = main ? -1 : 1 };
        UpdateCheck(arg);
        // In a footer escape goes to the sub key if it is shown, else to the main key, and to none
        // if both are hidden. The flag for KeyTouch is true only when the main key stands in for
        // the sub key.
        if (
            arg.ButtonLayoutType == ButtonLayoutType.Footer
            && (
                sub ? GetSubButtonObject()
                : main ? GetMainButtonObject()
                : null
            )?.GetComponent<ButtonEx>()
                is { } back
        )
        {
            back.IsClickOnEscape = true;
            KeyTouch.Set(back.GameObject, !sub);
        }
        SetSprite(m_image_main, arg.SpriteIdMain);
        SetSprite(m_image_sub, arg.SpriteIdSub);
        SetSprite(m_image_large, arg.SpriteIdLarge);
        UpdateBuff(arg);
        bool has_balloon = !string.IsNullOrEmpty(arg.BalloonText);
        m_balloon_obj.SetActive(has_balloon);
        if (has_balloon)
            m_balloon_text.Text = arg.BalloonText!;
    }

    private void UpdateCheck(Arg arg)
    {
        // When the check is hidden, null is passed on, so the label keeps its former text.
        bool check = arg.ButtonLayoutType != ButtonLayoutType.Large && !string.IsNullOrEmpty(arg.TextCheck);
        Show(m_text_check, check, check ? arg.TextCheck : null);
    }

    private static void Show(Label? text, bool shows, string? value)
    {
        // Labels that a template lacks are skipped. A live label must have a parent, because it is
        // the whole button that is switched on or off.
        if (!text.IsAlive())
            return;
        ButtonOf(text)!.SetActive(shows);
        if (value is not null)
            text.Text = value;
    }

    private void SetSprite(Image? image, int id)
    {
        // An ID outside the array, such as -1, or an empty entry leaves the present sprite in
        // place.
        if (image.IsAlive() && (uint)id < m_sprite_button.Length && m_sprite_button[id] is { } sprite)
            image.Sprite = sprite;
    }

    private void UpdateBuff(Arg arg)
    {
        // The strip is not kept in a field but looked up as the first child of its holder, so
        // nothing else may stand first there.
        Buff? strip = m_obj_buff.ChildCount > 0 ? m_obj_buff.GetChild(0).GetComponent<Buff>() : null;
        bool has_buffs = arg.BuffList is { Count: > 0 };
        // The holder is switched first, so a new strip is made under an active parent. Then one of
        // three things happens: without buffs the strip is destroyed, with buffs but no strip one
        // is made, and a living strip only gets the new list.
        m_obj_buff.GameObject.SetActive(has_buffs);
        if (!has_buffs)
            Destroy(strip.OrNull()?.GameObject);
        else if (!strip.IsAlive())
            Buff.Instantiate(new Buff.Arg(arg.BuffList!, m_obj_buff));
        else
            strip.ChangeInfo(arg.BuffList!);
    }
}
