/*
 * Fills one row with the outcome of one slot. Instantiate makes the widget and passes its Arg on
 * to Show, where IsCustomize picks the wording: customizing shows the number of tries and a result
 * mark, strengthening shows the part's name and the old and new level.
 */
namespace Tavrin.Client.Menu;

/// <summary>One slot of several that were changed at once.</summary>
public sealed class MenuUpgradeResultList : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeResultList";

    public sealed record Arg(MenuUpgradeResult.SlotResult Result, bool IsCustomize, RectTransform? Parent);

    [SceneData]
    private Label m_text_slot = null!;

    [SceneData]
    private Label m_text_level = null!;

    [SceneData]
    private GameObject m_obj_rate_up = null!;

    /// <summary>Failure and the three grades.</summary>
    [SceneData]
    private GameObject[] m_result_obj = [];

    [SceneData]
    private RectTransform m_obj_skill = null!;

    public static MenuUpgradeResultList? Instantiate(Arg arg)
    {
        MenuUpgradeResultList? made = Widget.Make<MenuUpgradeResultList>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        MenuUpgradeResult.SlotResult one = arg.Result;
        // Slots count from 0 in the data and from 1 on screen, so slot 0 reads as 1.
        string slot = $"{TextTable.GetText("TEXT_ID_SLOT")} {one.Slot.slot + 1}";
        m_text_slot.Text = arg.IsCustomize ? slot : $"{slot}: {MenuUpgradeList.NameOf(one.Slot.customizeId)}";
        m_text_level.Text = arg.IsCustomize
            ? TextTable.GetText("TEXT_ID_CUSTOMIZE_BULK_COUNT", one.Tries)
            : TextTable.GetText("TEXT_ID_STRENGTHEN_BULK_LV", one.OldLevel, one.Slot.customizeLevel);
        m_obj_rate_up.SetActive(one.IsRateUp);
        // The result is the index of its mark: 0 lights the failure, 1 to 3 a grade. When
        // strengthening, no index passes and all marks stay off.
        for (int i = 0; i < m_result_obj.Length; i++)
            m_result_obj[i].SetActive(arg.IsCustomize && i == one.Slot.result);
        // A result of 0 is a failure, so there are no changed values to list.
        if (one.Slot.result > 0)
            MenuUpgradeResult.ShowChanges(m_obj_skill, one.Before, one.After);
    }
}
