/*
 * Shows a body's style on its tab: name, level against maximum, raised limits, attributes and
 * style points. Instantiate stores the Arg and draws it; ChangeStyle writes new values into that
 * same Arg and draws again through UpdateView. m_arg is the one source for the drawing and for the
 * dialogs opened from the tab, so it has to be set before either. Without a machine the level
 * reads as a dash and the point objects are hidden.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The Style tab: the body's style, its level, and the way to what levels give and how points are earned.</summary>
public sealed partial class MenuStatusSkill : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusSkill";
    private const string StyleLevelTextLimitColor = "fff000";

    public sealed class Arg
    {
        public RectTransform? Parent { get; set; }
        public MenuUtility.StyleInfo? StyleInfo { get; set; }

        /// <summary>None for a body shown alone.</summary>
        public MachineSetting? MachineSetting { get; set; }
        /// <summary>
        /// Together with the slot count this decides which places the machine has when a part is to
        /// be equipped.
        /// </summary>
        public List<int>? AttachableRollerPosition { get; set; }
        public int AccesorySlotCount { get; set; }
    }

    [SceneData]
    private GameObject m_obj_style = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_level = null!;

    [SceneData]
    private Label m_text_slash = null!;

    [SceneData]
    private Label m_text_level_max = null!;

    [SceneData]
    private GameObject m_obj_over_limit = null!;

    [SceneData]
    private List<GameObject?> m_obj_over_limit_open = [];

    [SceneData]
    private List<GameObject?> m_obj_over_limit_bg = [];

    [SceneData]
    private Image m_image_attribute = null!;

    [SceneData]
    private Image m_image_attribute_sub1 = null!;

    [SceneData]
    private Image m_image_attribute_sub2 = null!;

    [SceneData]
    private GameObject m_obj_no_attribute_sub = null!;

    [SceneData]
    private Image m_image_bg = null!;

    [SceneData]
    private Label m_text_style_point = null!;

    [SceneData]
    private List<GameObject?> m_obj_style_point = [];
    /// <summary>
    /// Null until Instantiate sets it; Parts is then null too, as it is for a body without a
    /// machine.
    /// </summary>
    private Arg? m_arg;

    private List<MachinePartsSetting>? Parts => m_arg?.MachineSetting?.machinePartsSettingList;

    public static MenuStatusSkill? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuStatusSkill>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Must come before UpdateView, which hides the style when there is no Arg.
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    public void ChangeStyle(
        MenuUtility.StyleInfo style,
        MachineSetting? machine,
        List<int>? attachable_roller_position,
        int accessory_slot_count
    )
    {
        // The Arg is changed in place, so whoever passed it to Instantiate and still holds it sees
        // the new values as well.
        if (m_arg is not { } arg)
            return;
        arg.StyleInfo = style;
        arg.MachineSetting = machine;
        arg.AttachableRollerPosition = attachable_roller_position;
        arg.AccesorySlotCount = accessory_slot_count;
        UpdateView();
    }

    public void UpdateView()
    {
        // Without a style the block is hidden and the labels keep their old text, unseen.
        m_obj_style.SetActive(m_arg?.StyleInfo is not null);
        if (m_arg?.StyleInfo is not { } style)
            return;
        int level = MenuUtility.GetStyleLevelByMachineSetting(style, Parts);
        m_text_name.Text = style.Style?.styleName ?? "";
        // Level and slash are coloured once the level reaches LimitLv, the maximum by its own
        // comparison: at level 7 with maximum and limit 10, only the 10 is coloured.
        ShowLevel(m_text_level, m_arg.MachineSetting is null ? "-" : level.ToString(), level >= style.LimitLv);
        ShowLevel(m_text_slash, "/", level >= style.LimitLv);
        ShowLevel(m_text_level_max, style.MaxLv.ToString(), style.MaxLv >= style.LimitLv);
        m_obj_over_limit.SetActive(style.IsUpper);
        // The two lists complement each other: with a count of 2, the first two open marks show,
        // and the backgrounds show from the third on.
        for (int i = 0; i < m_obj_over_limit_open.Count; i++)
            m_obj_over_limit_open[i].OrNull()?.SetActive(i < style.OverLimitCount);
        for (int i = 0; i < m_obj_over_limit_bg.Count; i++)
            m_obj_over_limit_bg[i].OrNull()?.SetActive(i >= style.OverLimitCount);
        ShowAttributes(style);
        foreach (GameObject? point in m_obj_style_point)
            point.OrNull()?.SetActive(m_arg.MachineSetting is not null);
        // Written even without a machine, when the objects in m_obj_style_point are hidden.
        m_text_style_point.Text = MenuUtility.GetStylePointByMachineSetting(style.Style, Parts).ToString();
    }

    private static void ShowLevel(Label? label, string text, bool is_at_limit)
    {
        if (label.IsAlive())
            label.Text = is_at_limit ? MenuUtility.GetColorText(text, StyleLevelTextLimitColor) : text;
    }

    private void ShowAttributes(MenuUtility.StyleInfo style)
    {
        int main = MenuUtility.GetStyleMainAttribute(style.Style);
        MenuUtility.LoadAttributeIconSprite(m_image_attribute, main, is_large_icon: true);
        // The single | makes both calls run. With || a first sub attribute would skip the second
        // call, and that icon would keep the state of the style shown before.
        bool has_sub =
            ShowSub(m_image_attribute_sub1, style.Style?.subAttributeId1 ?? 0)
            | ShowSub(m_image_attribute_sub2, style.Style?.subAttributeId2 ?? 0);
        m_obj_no_attribute_sub.SetActive(!has_sub);
        // Attributes count from 1 and wrap round the table: with five colours, attribute 6 takes
        // the first again. At 0 or below the earlier colour stays.
        if (main > 0)
            m_image_bg.Color = MenuUtility.STYLE_IMAGE_COLOR_TABLE[(main - 1) % MenuUtility.STYLE_IMAGE_COLOR_TABLE.Length];
    }

    private static bool ShowSub(Image? image, int attribute_id)
    {
        // A style without this sub attribute comes in as 0; if it converts to 0, the icon is
        // hidden and no sprite is loaded.
        int attribute = MenuUtility.ConvertStyleIdToAttribute(attribute_id);
        image.OrNull()?.GameObject.SetActive(attribute != 0);
        if (attribute != 0)
            MenuUtility.LoadAttributeIconSprite(image, attribute);
        return attribute != 0;
    }
}
