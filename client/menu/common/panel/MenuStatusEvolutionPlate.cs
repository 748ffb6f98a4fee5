/*
 * Shows how much of an evolution material is owned and needed, and offers a way to get more.
 * Instantiate wires the button once, and ChangeInfo can then be called again for each new material
 * or level. The caller supplies the owned amount and sets TransGetItemEvent to decide where the
 * button leads.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>The material a part needs to evolve, how much of it there is, and the way to more.</summary>
public sealed class MenuStatusEvolutionPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusEvolutionPlate";

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Label m_own_exp_text = null!;

    [SceneData]
    private Label m_use_exp_text = null!;

    [SceneData]
    private Label m_own_text = null!;

    [SceneData]
    private Label m_use_text = null!;

    [SceneData]
    private ButtonEx m_trans_get_scene_button = null!;

    [SceneData]
    private GameObject m_badge_obj = null!;

    /// <summary>
    /// Read at the moment of the tap, so it may be set or replaced after Instantiate. While it is
    /// null, a tap does nothing.
    /// </summary>
    public Action? TransGetItemEvent { get; set; }

    public static MenuStatusEvolutionPlate? Instantiate(RectTransform? parent)
    {
        MenuStatusEvolutionPlate? made = Widget.Make<MenuStatusEvolutionPlate>(TEMPLATE_PATH, parent);
        made?.m_trans_get_scene_button.OrNull()?.Clicked.SetListener(() => made.TransGetItemEvent?.Invoke());
        return made;
    }

    /// <param name="owned">Of all that counts: another material may stand in for the part's own.</param>
    public void ChangeInfo(ItemMaster material, ItemEvolutionLevelMaster level, int owned)
    {
        // The default tap action of the icon is switched off here.
        MenuUtility.SetupIcon(
            m_icon_parts,
            MenuUtility.ItemIconType.Rarity,
            instance_id: 0,
            material.itemId,
            rarity: 0,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            flag_default_click_action: false
        );
        m_use_exp_text.Text = level.itemQuantity.ToCommaString();
        m_own_exp_text.Text = owned.ToCommaString();
        m_own_text.Text = TextTable.GetText("TEXT_ID_POSSESSION") + TextTable.GetText("TEXT_ID_EXP");
        m_use_text.Text = TextTable.GetText("TEXT_ID_REQUIREMENT") + TextTable.GetText("TEXT_ID_EXP");
        // The exact amount is enough: with 50 needed, the badge shows at 50 owned but not at 49.
        m_badge_obj.SetActive(owned >= level.itemQuantity);
    }
}
