/*
 * Rows for the style dialogs and panels: what a level gives, how far the limit is raised, points
 * by attribute, and a combination. Each is made by its static Instantiate, which returns null if
 * the widget can't be made, and is filled from the values passed in. The level plate and the point
 * row are filled once, while the upgrade row and the combination have public methods for new
 * values. The rows work out no points themselves; they only choose what to show and how.
 */
namespace Tavrin.Client.Menu;

// Rows of the style details.

/// <summary>What one level of a style gives.</summary>
public sealed class MenuStatusStyleLevelPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusStyleLevelPlate";

    [SceneData]
    private Label m_level_text = null!;

    [SceneData]
    private Label m_require_pt_text = null!;

    [SceneData]
    private Label m_description_text = null!;

    [SceneData]
    private GameObject m_achieve_obj = null!;

    [SceneData]
    private GameObject m_not_achieve_obj = null!;

    public static MenuStatusStyleLevelPlate? Instantiate(MenuUtility.StyleBonusData bonus)
    {
        if (Widget.Make<MenuStatusStyleLevelPlate>(TEMPLATE_PATH) is not { } made)
            return null;
        made.m_level_text.Text = TextTable.GetText("TEXT_ID_STYLE_LEVEL_NUM", bonus.Level.ToString());
        made.m_require_pt_text.Text = bonus.RequirePoint.ToString();
        // A bonus above the limit gets a note on a line of its own below the effect.
        made.m_description_text.Text = bonus.IsAboveLimit
            ? bonus.StyleEffect + "\n" + TextTable.GetText("TEXT_ID_STYLE_LEVEL_ABOVE_LIMIT")
            : bonus.StyleEffect;
        // Exactly one of the two marks is on, so both are set from the same flag.
        made.m_achieve_obj.SetActive(bonus.IsAchieve);
        made.m_not_achieve_obj.SetActive(!bonus.IsAchieve);
        return made;
    }
}

/// <summary>How far a body's style limit has been raised: of a higher style the steps taken and those still open, of a simple one a row
/// that never grows.</summary>
public sealed class MenuStatusStyleUpgradeSlot : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusStyleUpgradeSlot";

    public sealed record Arg(bool FlagUpperStyle, int StyleLvOverLimit, string DescriptionText, RectTransform? Parent = null);

    [SceneData]
    private Label m_text_description = null!;

    [SceneData]
    private List<UIImageContainer?> m_image_style_lv_over_limit = [];

    [SceneData]
    private List<GameObject?> m_obj_style_lv_over_limit_bg = [];

    public static MenuStatusStyleUpgradeSlot? Instantiate(Arg arg)
    {
        MenuStatusStyleUpgradeSlot? made = Widget.Make<MenuStatusStyleUpgradeSlot>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeSkill(arg.FlagUpperStyle, arg.StyleLvOverLimit, arg.DescriptionText);
        return made;
    }

    /// <summary>
    /// A higher style shows as many steps as were taken and backgrounds for the rest: with four of
    /// each and a value of 2, steps 1 and 2 and backgrounds 3 and 4. A simple style shows the whole
    /// row of steps with the other image and no backgrounds, whatever the value.
    /// </summary>
    public void ChangeSkill(bool flag_upper_style, int style_lv_over_limit, string description_text)
    {
        for (int i = 0; i < m_image_style_lv_over_limit.Count; i++)
        {
            // Entries of the scene's list may be empty or destroyed; they are skipped and the
            // others keep their index.
            if (m_image_style_lv_over_limit[i].OrNull() is not { } step)
                continue;
            // Picks the image for the kind of style, 1 for a higher and 0 for a simple one, before
            // the step is shown or hidden.
            step.Index = flag_upper_style ? 1 : 0;
            step.GameObject.SetActive(!flag_upper_style || i < style_lv_over_limit);
        }
        for (int i = 0; i < m_obj_style_lv_over_limit_bg.Count; i++)
            m_obj_style_lv_over_limit_bg[i].OrNull()?.SetActive(flag_upper_style && i >= style_lv_over_limit);
        m_text_description.ShowText(description_text);
    }
}

/// <summary>Style points: all of a machine's, or what parts of some attributes earn.</summary>
public sealed class MenuStatusDialogStylePoint : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusDialogStylePoint";

    /// <param name="Point">-1 without a machine.</param>
    /// <param name="Synergys">None for the total.</param>
    /// <param name="AttribteClass">0 for the main attribute.</param>
    public sealed record Arg(int Point, List<MenuUtility.Synergy>? Synergys = null, int AttribteClass = 0);

    [SceneData]
    private GameObject m_total_obj = null!;

    [SceneData]
    private Label m_total_pt_text = null!;

    [SceneData]
    private GameObject m_attribute_obj = null!;

    [SceneData]
    private TextTableText m_atribute_class_text = null!;

    [SceneData]
    private List<Image?> m_atribute_info_img = [];

    [SceneData]
    private List<Label?> m_atribute_info_text = [];

    [SceneData]
    private Label m_style_pt_text = null!;

    public static MenuStatusDialogStylePoint? Instantiate(Arg arg)
    {
        MenuStatusDialogStylePoint? made = Widget.Make<MenuStatusDialogStylePoint>(TEMPLATE_PATH);
        made?.Show(arg);
        return made;
    }

    /// <summary>
    /// Whether Synergys is null decides the face: null shows the total, a list, even an empty one,
    /// shows the attributes.
    /// </summary>
    private void Show(Arg arg)
    {
        m_total_obj.SetActive(arg.Synergys is null);
        m_attribute_obj.SetActive(arg.Synergys is not null);
        // Also written for the attribute face, where its object is hidden.
        m_total_pt_text.Text = arg.Point.ToString();
        if (arg.Synergys is not { } synergies)
            return;
        m_atribute_class_text.text = arg.AttribteClass == 0 ? "TEXT_ID_STYLE_CLASS_MAIN" : "TEXT_ID_STYLE_CLASS_SUB";
        // Negative points mean no machine, so the label is left blank instead of reading -1.
        m_style_pt_text.ShowText(arg.Point < 0 ? "" : arg.Point.ToString());
        // The scene's images set the number of turns, so icons beyond the synergies are turned
        // off, and synergies beyond the images aren't shown.
        for (int i = 0; i < m_atribute_info_img.Count; i++)
        {
            MenuUtility.Synergy? synergy = i < synergies.Count ? synergies[i] : null;
            m_atribute_info_img[i].OrNull()?.GameObject.SetActive(synergy is not null);
            if (synergy is not null)
                MenuUtility.LoadAttributeIconSprite(m_atribute_info_img[i], synergy.Attribute);
            // The list of labels may be shorter than that of the images. With 10 points and a
            // count of 2 the label reads 10, the unit text and × 2; without a machine the count is
            // left off, as nothing is fitted to be counted.
            if (i < m_atribute_info_text.Count)
                m_atribute_info_text[i]
                    .ShowText(
                        synergy is null
                            ? ""
                            : synergy.CollectPoint
                                + TextTable.GetText("TEXT_ID_STYLE_POINT_UNIT")
                                + (arg.Point < 0 ? "" : " × " + synergy.Count)
                    );
        }
    }
}

/// <summary>A combination of parts that earns points.</summary>
public sealed class MenuStatusParameterCombo : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameterCombo";

    /// <param name="Index">Its number on screen, from 1.</param>
    public sealed record Arg(int Index, MenuUtility.StyleComboCoditionDetail ComboCondtion, Action<GameObject>? OnClickEvent = null);

    [SceneData]
    private Label m_text_point = null!;

    [SceneData]
    private UIImageContainer m_image_plate = null!;

    [SceneData]
    private GameObject m_obj_not_achieve = null!;

    [SceneData]
    private Label m_text_index = null!;

    [SceneData]
    private Label m_text_condition = null!;
    /// <summary>
    /// Kept for OnClickedEvent, which needs the handler after SetArg has returned.
    /// </summary>
    private Arg? m_arg;

    public static MenuStatusParameterCombo? Instantiate(Arg arg)
    {
        MenuStatusParameterCombo? made = Widget.Make<MenuStatusParameterCombo>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// Can be called again for another combination; it sets every label and mark anew, and replaces
    /// the handler together with the texts.
    /// </summary>
    public void SetArg(Arg arg)
    {
        m_arg = arg;
        m_text_point.Text = arg.ComboCondtion.AcquirePoint.ToString();
        // Ranks count from 1 and images from 0, so rank 1 takes image 0.
        m_image_plate.Index = arg.ComboCondtion.Rank - 1;
        m_obj_not_achieve.SetActive(!arg.ComboCondtion.IsAchieve);
        m_text_index.Text = arg.Index.ToString();
        m_text_condition.Text = arg.ComboCondtion.ComboCondition;
        // Without a handler the row doesn't answer taps, so it serves as plain display too.
        this.AnswerTaps(arg.OnClickEvent is not null);
    }

    /// <summary>
    /// Hands over its own object, from which the handler can find the dialog around the row and
    /// close it.
    /// </summary>
    public void OnClickedEvent() => m_arg?.OnClickEvent?.Invoke(GameObject);
}
