/*
 * Shows the picture of one course condition on a small or a large plate: the layout type only
 * chooses the template in Instantiate, and ChangeConditionId can change the picture later.
 */
namespace Tavrin.Client.Menu;

/// <summary>The state of a course: wet, dusty and so on.</summary>
public sealed class ConditionLayout : Component
{
    public const string TEMPLATE_PATH_SMALL = "Menu/Common/ConditionLayout",
        TEMPLATE_PATH_LARGE = "Menu/Common/ConditionLayoutL",
        FILENAME_PREFIX = "CM_ConditionPlate";

    public enum LayoutType
    {
        ConditionS,
        ConditionL,
    }

    public sealed record Arg(int ConditionId, RectTransform? Parent, LayoutType Type);

    [SceneData]
    private Image m_image = null!;

    public static ConditionLayout? Instantiate(Arg arg)
    {
        ConditionLayout? made = Widget.Make<ConditionLayout>(
            arg.Type == LayoutType.ConditionL ? TEMPLATE_PATH_LARGE : TEMPLATE_PATH_SMALL,
            arg.Parent
        );
        made?.ChangeConditionId(arg.ConditionId);
        return made;
    }

    /// <summary>
    /// The id is appended to the prefix as it is, so 3 loads "CM_ConditionPlate3"; the id isn't
    /// checked against a range here.
    /// </summary>
    public void ChangeConditionId(int condition_id) => MenuUtility.LoadCommonSprite(m_image, FILENAME_PREFIX + condition_id);
}
