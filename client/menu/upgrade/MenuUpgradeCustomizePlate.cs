/*
 * Shows one customize by its name and reports clicks on its detail button. Instantiate makes the
 * widget under the parent given in Arg, stores the Arg and fills in the text; listeners sit on the
 * Arg, so the caller can add them before or after.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A customize that a part can get.</summary>
public sealed partial class MenuUpgradeCustomizePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeCustomizePlate";

    public sealed class Arg(Customize customize, bool flag_selected, RectTransform? parent, bool flag_view_customize, bool flag_tutorial)
    {
        public Customize Customize { get; set; } = customize;
        public bool FlagSelected { get; set; } = flag_selected;
        public RectTransform? Parent { get; set; } = parent;
        /// <summary>Only to be looked at.</summary>
        public bool FlagViewCustomize { get; set; } = flag_view_customize;
        public bool FlagTutorial { get; set; } = flag_tutorial;
        public EventList<Customize> OnSelected { get; } = new();
        public EventList<Customize> OnDetailed { get; } = new();
    }

    [SceneData] private Label? m_text_name;
    private Arg? m_arg;

    public static MenuUpgradeCustomizePlate? Instantiate(Arg arg, bool is_small)
    {
        // The small form is a template of its own, with S at the end of the path.
        if (Widget.Make<MenuUpgradeCustomizePlate>(TEMPLATE_PATH + (is_small ? "S" : ""), arg.Parent) is not { } made) return null;
        // Must be set before Reflesh, which does nothing without it.
        made.m_arg = arg;
        made.Reflesh();
        return made;
    }

    /// <summary>
    /// The id is padded to five digits to match the text keys: 42 gives TEXT_ID_CUSTOM_NAME_00042.
    /// </summary>
    public void Reflesh() { if (m_arg is { } arg && m_text_name != null) m_text_name!.Text = TextTable.GetText($"TEXT_ID_CUSTOM_NAME_{arg.Customize.customizeId:D5}"); }
    public void OnClickedButtonDeetail() { if (m_arg is { } arg) arg.OnDetailed.Invoke(arg.Customize); }
}
