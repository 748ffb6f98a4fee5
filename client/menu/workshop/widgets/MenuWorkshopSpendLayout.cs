/*
 * Fills a row for each consumed item with its icon, its name, the amount used and the amount
 * owned, and hides the rows left over.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>What is used up: a line each, with how many of how many.</summary>
public sealed class MenuWorkshopSpendLayout : Component
{
    [SceneData]
    private GameObject[] m_obj_item = [];

    [SceneData]
    private IconParts[] m_icon_parts = [];

    [SceneData]
    private Label[] m_text_item_name = [];

    [SceneData]
    private Label[] m_text_consume = [];

    [SceneData]
    private Label[] m_text_consume_quantity = [];

    [SceneData]
    private Label[] m_text_quantity = [];

    public void ChangeInfo(List<SelectItemInfo>? consume_list)
    {
        // The rows set the limit: with three rows and five items the last two are not shown. The
        // other arrays share this index, so they need an entry for each row in use.
        for (int i = 0; i < m_obj_item.Length; i++)
        {
            // A null list, a list that is too short and an entry without item data all end in a
            // hidden row.
            SelectItemInfo? chosen = consume_list?.ElementAtOrDefault(i);
            m_obj_item[i].SetActive(chosen?.SimpleItem is not null);
            if (chosen?.SimpleItem is not { } item)
                continue;
            MenuUtility.SetupIcon(
                m_icon_parts[i],
                MenuUtility.ItemIconType.Rarity,
                chosen.InstanceId,
                item.itemId,
                item.rarity,
                pit: -1,
                text: ""
            );
            m_text_item_name[i].Text = MenuUtility.GetItemName(item.itemId) ?? "";
            m_text_consume[i].Text = TextTable.GetText("TEXT_ID_CONSUME");
            m_text_consume_quantity[i].Text = item.quantity.ToCommaString();
            // Looked up among the player's items, while the amount used comes from the selection;
            // 0 if nothing is found.
            m_text_quantity[i].Text = (MenuUtility.GetItemData(item.itemId, item.rarity, chosen.InstanceId)?.quantity ?? 0).ToCommaString();
        }
    }
}
