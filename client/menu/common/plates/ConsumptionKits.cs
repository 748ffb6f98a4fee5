/*
 * Fills a fixed row of slots with the materials something needs, each with its icon and count.
 * Instantiate makes an empty row, and ChangeInfo can then be called again whenever needs or stock
 * change, as it reads the player's stock anew each time.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Materials that something takes, a few in a row; red where there are too few.</summary>
public sealed class ConsumptionKits : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ConsumptionKits";

    [SceneData]
    private List<GameObject?> m_consume_item_obj = [];

    [SceneData]
    private List<Image?> m_consume_item_sprite = [];

    [SceneData]
    private List<Label?> m_consume_item_count_text = [];

    public static ConsumptionKits? Instantiate() => Widget.Make<ConsumptionKits>(TEMPLATE_PATH);

    /// <param name="least">Not red while there is this much of each.</param>
    public void ChangeInfo(List<SimpleItem> items, bool is_possession_disp, List<int>? least = null)
    {
        // Entries with no quantity are left out and the rest move up, so the row has no holes.
        List<SimpleItem> needed = items.FindAll(item => item.quantity > 0);
        // Runs over the slots, not the materials: slots left over are hidden, and materials beyond
        // the last slot aren't shown. The three lists belong together by index.
        for (int i = 0; i < m_consume_item_obj.Count; i++)
        {
            m_consume_item_obj[i].OrNull()?.SetActive(i < needed.Count);
            if (i >= needed.Count)
                continue;
            MenuUtility.LoadConsumeIconSprite(m_consume_item_sprite[i], needed[i].itemId);
            int owned = MenuUtility.GetConsumeItemCount(needed[i].itemId);
            string count = needed[i].quantity.ToCommaString();
            // Needing 5 and owning 3 gives a red 5 followed by "/3". When least is given it
            // replaces the quantity as the limit; it is looked up by the place in the unfiltered
            // items, and a missing entry counts as 0, which is never red.
            if (is_possession_disp)
                count =
                    (
                        owned < (least is null ? needed[i].quantity : least.ElementAtOrDefault(items.IndexOf(needed[i])))
                            ? MenuUtility.GetColorText(count, MenuUtility.WARNING_COLOR)
                            : count
                    )
                    + "/"
                    + owned.ToCommaString();
            if (m_consume_item_count_text[i] is { } label)
                label.Text = count;
        }
    }
}
