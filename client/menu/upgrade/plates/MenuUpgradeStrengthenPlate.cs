/*
 * Shows the slot that is being strengthened, with the level aimed at and its costs. The plate
 * doesn't keep the slot: each ChangeInfo draws everything from its arguments, so the caller
 * repeats it when the chosen level changes.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The slot that is being strengthened: the level it gets, and what that takes.</summary>
public sealed class MenuUpgradeStrengthenPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeStrengthenPlate";

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private GameObject m_obj_detail = null!;

    [SceneData]
    private List<GameObject?> m_result_obj_list = [];

    [SceneData]
    private MenuUpgradeAssessmentLayout m_assessment_layout = null!;

    [SceneData]
    private MenuUpgradeLevel m_level = null!;

    [SceneData]
    private ConsumptionKits m_kits = null!;
    private Action? m_on_click_detail_button;

    public Action? OnClickButtonDetail
    {
        // Null takes the button away as well, so once this has been set a visible button has a
        // handler.
        set
        {
            m_on_click_detail_button = value;
            m_obj_detail.SetActive(value is not null);
        }
    }

    /// <summary>
    /// Comes back without content: the caller has to follow with ChangeInfo and, for the button,
    /// OnClickButtonDetail.
    /// </summary>
    public static MenuUpgradeStrengthenPlate? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuUpgradeStrengthenPlate>(TEMPLATE_PATH, parent);

    public void ChangeInfo(
        CustomizeSlot customize_slot,
        List<SimpleItem> costs,
        int customize_max_level,
        int customize_level,
        bool flag_tutorial
    )
    {
        m_text_name.Text = MenuUpgradeList.NameOf(customize_slot.customizeId);
        // The level passed in is drawn, not customize_slot.customizeLevel, as it can be one not
        // yet reached.
        m_level.ChangeInfo(customize_level, customize_max_level);
        // Grades start at 1 and the list at 0: grade 3 lights index 2.
        for (int i = 0; i < m_result_obj_list.Count; i++)
            m_result_obj_list[i].OrNull()?.SetActive(customize_slot.result == i + 1);
        m_kits.GameObject.SetActive(!flag_tutorial); // the lesson pays
        m_kits.ChangeInfo(costs, is_possession_disp: true);
        m_assessment_layout.ChageInfo(customize_slot.customizeId);
    }

    public void onClickDetailButton() => m_on_click_detail_button?.Invoke();
}
