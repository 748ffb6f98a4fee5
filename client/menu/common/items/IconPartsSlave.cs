/*
 * Shows an item's icon on the scene objects of its template, driven by the setters that IconParts
 * calls. Labels and objects change at once, pictures arrive later through the load slots, and
 * animator values wait until the animator's object is active. Some setters read what earlier ones
 * left: pictures need the icon id, the tick and the style mark's place need the caption, and the
 * mark's shadow needs IsActive. Keep the order of calls in IconParts.SetIcon for that reason.
 * Loads still held in slots are stopped on destruction.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>The pictures, marks and texts of an item's icon. What a template lacks is not shown.</summary>
public sealed partial class IconPartsSlave : Component
{
    /// <summary>
    /// StylePt recognises these two ids as words and looks them up in the text table; any other
    /// value is shown as it stands.
    /// </summary>
    private const string StylePointUpText = "TEXT_ID_STYLE_HALF_SIZE",
        SynergyPointUpText = "TEXT_ID_SYNERGY_HALF_SIZE";

    /// <summary>Behind a style's mark, by attribute less one.</summary>
    public static readonly Color[] STYLE_PT_IMAGE_COLOR_TABLE =
    [
        .. Enumerable
            .Repeat(
                new[]
                {
                    0xFF2B2B,
                    0xFFDF2B,
                    0x29ACF6,
                    0x67FF2B,
                    0xE92BFF,
                    0xC9DEF4,
                    0xD2AC15,
                    0xFFF76A,
                    0x66DDCC,
                    0x00FDFF,
                    0xF2F2F2,
                    0x32B000,
                },
                2
            )
            .SelectMany(c => c)
            .Select(MenuUtility.ConvCode2Color),
    ];

    /// <summary>
    /// The size asked for when an item's picture is loaded by id; common pictures go by file name
    /// and do not use it.
    /// </summary>
    [SceneData]
    private IconSpriteType m_sprite_type = IconSpriteType.Middle;

    /// <summary>
    /// Set for the boxed template. It adds "_L" to some sprite names and allows the package
    /// picture.
    /// </summary>
    [SceneData]
    private bool m_flag_unopend;

    [SceneData]
    private Image m_icon_image = null!;

    [SceneData]
    private Image m_icon_image_exp = null!;

    [SceneData]
    private Image m_image_exp_plate = null!;

    [SceneData]
    private Image m_image_evolution_mark = null!;

    [SceneData]
    private Label m_bg_text = null!;

    [SceneData]
    private GameObject m_obj_bg_text = null!;

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private Image m_frame_image = null!;

    [SceneData]
    private Image m_package_image = null!;

    [SceneData]
    private Image m_rare_image = null!;

    [SceneData]
    private Image m_attribute_image = null!;

    [SceneData]
    private GameObject m_pit_image = null!;

    [SceneData]
    private Label m_text_pit = null!;

    [SceneData]
    private Image m_mark_image = null!;

    /// <summary>
    /// Parent of the upgrade badge, which is expected as its first child.
    /// </summary>
    [SceneData]
    private RectTransform m_upgrade_level_obj = null!;

    [SceneData]
    private GameObject m_checked_image = null!;

    [SceneData]
    private RectTransform m_tick = null!;

    [SceneData]
    private GameObject m_ban = null!;

    [SceneData]
    private UIImageContainer m_ban_image = null!;

    [SceneData]
    private GameObject m_require_image = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Animator m_animator_awakening = null!;

    [SceneData]
    private GameObject m_obj_awakened = null!;

    [SceneData]
    private Label m_text_awakened = null!;

    [SceneData]
    private GameObject m_obj_awakening_skill = null!;

    /// <summary>
    /// Units first, then tens and so on.
    /// </summary>
    [SceneData]
    private List<Image> m_image_awakening_skill = [];

    /// <summary>
    /// Indexed by digit, 0 first. A null entry hides the image that would show that digit.
    /// </summary>
    [SceneData]
    private List<Sprite?> m_sprite_awakening_skill = [];

    [SceneData]
    private Image m_image_laser_icon = null!;

    [SceneData]
    private Image m_image_extra_icon = null!;

    [SceneData]
    private GameObject m_rental_image = null!;

    [SceneData]
    private GameObject m_obj_no_base = null!;

    /// <summary>
    /// Units first, as ShowBook takes the number apart from its last digit.
    /// </summary>
    [SceneData]
    private List<Image> m_image_no_list = [];

    [SceneData]
    private IconPartsEffect m_icon_parts_effect = null!;

    [SceneData]
    private GameObject m_obj_icon_parts_effect_inactive = null!;

    [SceneData]
    private GameObject m_obj_style_pt_base = null!;

    [SceneData]
    private Image m_style_image = null!;

    /// <summary>
    /// Entry 0 is for plain values and entry 1 for words; the labels in m_style_pt_text follow the
    /// same index.
    /// </summary>
    [SceneData]
    private List<GameObject> m_obj_style_pt = [];

    [SceneData]
    private List<Label> m_style_pt_text = [];

    [SceneData]
    private GameObject m_obj_style_pt_shadow = null!;
    private static readonly Color INK = MenuUtility.ConvCode2Color(0x10211F),
        PRESSED = MenuUtility.ConvCode2Color(0xB8B8B8);
    private const int STYLE_PT_DROP = 62;
    private int m_icon_id = -1;
    /// <summary>
    /// Kept here because the animator's callback and the style mark's shadow read it later.
    /// </summary>
    private bool m_is_active;

    public int IconId
    {
        get => m_icon_id;
        set
        {
            // Stored before ShowItem, whose loads remember this id. From here on Guarded turns
            // away pictures still coming for the item before.
            m_icon_id = value;
            ShowItem();
        }
    }
    public int Frame
    {
        set => ShowFrame(value);
    }
    public int Attribute
    {
        set => ShowAttribute(value);
    }

    public int Pit
    {
        set
        {
            // Slots count from 0 and are shown from 1: slot 0 reads "1", and -1 hides the badge.
            m_pit_image.SetActive(value >= 0);
            m_text_pit.Text = (value + 1).ToString();
        }
    }

    // The caption stands on a strip of its own when the template has one.
    public string Text
    {
        get => m_text.Text;
        set
        {
            ShowCaption(m_text, value.Length > 0, value);
            // The style mark's place depends on the caption, so it is worked out after the caption
            // has changed.
            PlaceStylePt();
        }
    }
    public bool IsText
    {
        get => m_text.GameObject.ActiveSelf;
        set
        {
            ShowCaption(m_text, value, null);
            PlaceStylePt();
        }
    }
    public string BgText
    {
        get => m_bg_text.Text;
        set { m_bg_text.ShowText(value); }
    }
    public bool IsBgText
    {
        get => m_obj_bg_text.ActiveSelf;
        set
        {
            m_obj_bg_text.SetActive(value);
            // Without the strip the tick sits at 0. With it the tick rises to 38 when the caption
            // shows as well, otherwise to 6.
            m_tick.AnchoredPosition = new Vector2(
                0,
                !value ? 0
                    : IsText ? 38
                    : 6
            ); // not on the name
        }
    }

    private static void ShowCaption(Label? label, bool shows, string? text)
    {
        if (!label.IsAlive())
            return;
        // Null changes only the visibility and keeps the wording, which is how IsText uses it.
        if (text is not null)
            label.Text = text;
        label.GameObject.SetActive(shows);
        // When the label hangs directly under the icon, its parent is the icon itself and must not
        // be switched off with the caption. Any other parent is the strip, which also hides for an
        // empty text even while the label is on.
        if (label.Transform.Parent?.GetComponent<IconPartsSlave>() is null)
            label.Transform.Parent?.GameObject.SetActive(shows && label.Text.Length > 0);
    }

    /// <summary>The player's own mark, from 1.</summary>
    public int Mark
    {
        set =>
            ShowMark(m_mark_image, MenuUtility.GetFavoriteSpriteName(value) is { Length: > 0 }, MenuUtility.GetFavoriteSpriteName(value));
    }

    public int UpgradeLevel
    {
        set
        {
            // An existing badge is updated in place; making one on each assignment would pile them
            // up under the same parent.
            if (m_upgrade_level_obj.ChildCount > 0 && m_upgrade_level_obj.GetChild(0).GetComponent<MenuUpgradeAccuracy>() is { } badge)
                badge.ChangeInfo(value);
            else
                MenuUpgradeAccuracy.Instantiate(new MenuUpgradeAccuracy.Arg(value, m_upgrade_level_obj));
        }
    }

    public bool IsUpgradeLevel
    {
        get => m_upgrade_level_obj.GameObject.ActiveSelf;
        set => m_upgrade_level_obj.GameObject.SetActive(value);
    }
    public bool IsChecked
    {
        get => m_checked_image.ActiveSelf;
        set => m_checked_image.SetActive(value);
    }
    public bool IsRequire
    {
        get => m_require_image.ActiveSelf;
        set => m_require_image.SetActive(value);
    }
    public bool IsRental
    {
        get => m_rental_image.ActiveSelf;
        set => m_rental_image.SetActive(value);
    }

    public bool IsPressed
    {
        set => m_icon_image.Color = m_frame_image.Color = value ? PRESSED : Color.White;
    }

    /// <summary>A frame that is still to come shows itself.</summary>
    public bool IsFrame
    {
        get => m_frame_image.GameObject.ActiveSelf;
        set
        {
            if (m_frame_image is { Sprite: not null } frame)
                frame.GameObject.SetActive(value);
        }
    }

    public IconParts.BanType Ban
    {
        set
        {
            // Invalid is 0 and hides the sign. The pictures start one lower than the enum: Parts
            // (1) uses index 0 and UseCount (3) index 2.
            if (value > 0)
                m_ban_image.Index = (int)value - 1;
            m_ban.SetActive(value > 0);
        }
    }

    public bool IsActive
    {
        get => m_is_active;
        set
        {
            m_is_active = value;
            m_obj_icon_parts_effect_inactive.SetActive(!value);
            // The callback reads the field and not the assigned value, so after true and then
            // false, a delayed call for the first still sets false.
            WhenActive(m_animator, animator => animator.SetBool("BoolActive", m_is_active));
        }
    }

    public int AwakeningRank
    {
        set
        {
            // Switched on first, because the rank below is handed over only once this object is
            // active.
            m_animator_awakening.GameObject.SetActive(true);
            m_obj_awakened.SetActive(value > 0);
            m_text_awakened.Text = value.ToString();
            WhenActive(m_animator_awakening, animator => animator.SetInt("AwakeningRank", value));
        }
    }

    private static void WhenActive(Animator? animator, Action<Animator> set)
    {
        if (!animator.IsAlive())
            return;
        MenuUtility.WaitActiveObject(
            animator.GameObject,
            () =>
            {
                // Checked again, since the animator may have been disabled while waiting. The
                // value is then dropped; for the rank, IconParts sends it anew when it is enabled.
                if (animator.IsActiveAndEnabled)
                    set(animator);
            },
            wait_count: 2
        );
    }

    public string StylePt
    {
        set
        {
            if (m_obj_style_pt.Count == 0 || m_style_pt_text.Count == 0)
                return;
            bool is_word = value is StylePointUpText or SynergyPointUpText,
                shows = !string.IsNullOrEmpty(value);
            // Only the object of the chosen variant is on. "+5" takes variant 0 and is shown
            // unchanged, while a word takes variant 1. The bounds check below allows for a
            // template with a single label.
            int variant = is_word ? 1 : 0;
            for (int i = 0; i < m_obj_style_pt.Count; i++)
                m_obj_style_pt[i].SetActive(i == variant);
            if (shows && variant < m_style_pt_text.Count)
                m_style_pt_text[variant].Text = is_word ? TextTable.GetText(value) : value;
            m_obj_style_pt_base.SetActive(shows);
            PlaceStylePt();
            // Reads m_is_active as it is now, so IsActive has to be assigned before the style
            // text.
            m_obj_style_pt_shadow.SetActive(shows && !m_is_active);
        }
    }

    /// <summary>Where no caption stands it lies at the lower edge, off the picture.</summary>
    private void PlaceStylePt()
    {
        // The caption counts only when it is both switched on and not empty; then the mark stays
        // at 0, otherwise it drops by 62.
        if (m_obj_style_pt_base.OrNull()?.Transform is RectTransform place)
            place.AnchoredPosition = new Vector2(0, IsText && Text.Length > 0 ? 0 : -STYLE_PT_DROP);
    }

    /// <summary>Half of the colours are light: on those the text is dark.</summary>
    public void ChangeStylePtColor(int attribute)
    {
        // The table holds 12 colours twice over, so attributes 1 and 13 both give 0xFF2B2B. Values
        // outside the range, such as the 0 sent for no colour, give white.
        Color back = m_style_image.Color = attribute is >= 1 and <= 23 ? STYLE_PT_IMAGE_COLOR_TABLE[attribute - 1] : Color.White;
        // Weighted brightness, with green counting most. White comes to 1.0 and gets dark text;
        // the red 0xFF2B2B comes to about 0.42 and gets white text.
        bool is_light = 0.3f * back.R + 0.59f * back.G + 0.11f * back.B > 0.55f;
        foreach (Label text in m_style_pt_text)
            text.Color = is_light ? INK : Color.White;
    }

    protected override void OnDestroyed() => StopLoads();
}
