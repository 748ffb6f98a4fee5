/*
 * Shows the body's style with its level and top level. UpdateView calls ShowStyle before it draws
 * the icons and hands them the returned style, from which ShowParts works out their style points.
 * A null result means the style is hidden, no body is set or no style was found for it, and then
 * the icons get no points.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The style of the machine's body, in a line.
public sealed partial class MenuStatusParts
{
    [SceneData]
    private GameObject m_obj_style = null!;

    [SceneData]
    private List<GameObject?> m_obj_style_level = [];

    [SceneData]
    private Image m_image_attribute = null!;

    [SceneData]
    private Label m_text_style_name = null!;

    [SceneData]
    private Label m_text_style_level = null!;

    [SceneData]
    private Label m_text_style_level_max = null!;

    [SceneData]
    private Image m_image_style_bg = null!;

    private MenuUtility.StyleInfo? ShowStyle(Arg arg)
    {
        MachineParts? body = arg.IsHideStyleInfo ? null : GetPartsSetting(PositionId.BODY)?.parts;
        MenuUtility.StyleInfo? style = body is null
            ? null
            : MenuUtility.GetStyleLvInfoByBodyParts(
                body.partsId,
                body.rarity,
                MenuStatusMain.StyleOverLimitOf(arg.StyleOverLimitCount, body.instanceId)
            );
        // In PartsTrend the line is hidden but the style is still returned, so the icons can keep
        // their style marks.
        m_obj_style.SetActive(style is not null && arg.InfoType != InfoType.PartsTrend);
        foreach (GameObject? level in m_obj_style_level)
            level.OrNull()?.SetActive(style is not null && !arg.IsHideStyleDetail);
        if (style is null)
            return null;
        int attribute = MenuUtility.GetStyleMainAttribute(style.Style);
        MenuUtility.LoadAttributeIconSprite(m_image_attribute, attribute, is_large_icon: true);
        m_text_style_name.Text = style.Style?.styleName ?? "";
        m_text_style_level.Text = MenuUtility.GetStyleLevelByMachineSetting(style, arg.PartsSettingList).ToString();
        m_text_style_level_max.Text = style.MaxLv.ToString();
        // Attribute 1 takes the first colour, and numbers past the table's end start over; at 0 or
        // below the background keeps its colour.
        if (attribute > 0)
            m_image_style_bg.Color = MenuUtility.STYLE_IMAGE_COLOR_TABLE[(attribute - 1) % MenuUtility.STYLE_IMAGE_COLOR_TABLE.Length];
        return style;
    }
}
