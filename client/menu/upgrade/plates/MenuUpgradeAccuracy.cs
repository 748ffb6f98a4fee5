/*
 * Shows a part's level with a plus in front, such as +12, on a widget that Instantiate builds from
 * TEMPLATE_PATH under the Arg's parent; ChangeInfo then keeps the Arg and the label in step.
 */
namespace Tavrin.Client.Menu;

/// <summary>The sum of a part's customize levels, on icons and status panels.</summary>
public sealed class MenuUpgradeAccuracy : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeAccuracy";

    public sealed class Arg(int level, RectTransform? parent)
    {
        public int Level { get; set; } = level;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_level = null!;
    private Arg? m_arg;

    public static MenuUpgradeAccuracy? Instantiate(Arg arg)
    {
        MenuUpgradeAccuracy? made = Widget.Make<MenuUpgradeAccuracy>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.ChangeInfo(arg.Level);
        return made;
    }

    public void ChangeInfo(int level)
    {
        // Only Instantiate sets m_arg, so a component that came about in another way ignores the
        // call.
        if (m_arg is null)
            return;
        m_arg.Level = level;
        m_text_level.Text = "+" + level;
    }
}
