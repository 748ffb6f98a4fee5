/*
 * Shows one reward item with its category, its name and quantity, and an icon. Instantiate makes
 * the widget under the given parent and fills it at once through updateView; if none was made,
 * nothing happens.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One item that a cup pays.</summary>
public sealed class UserCupRewardPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRewardPlate";

    /// <param name="EntryNum">For what is paid once for each racer.</param>
    public sealed record Arg(SimpleItem ItemInfo, int? EntryNum, RectTransform? Parent);

    [SceneData]
    private Label m_title = null!,
        m_reward = null!;

    [SceneData]
    private IconParts m_icon = null!;

    public static void Instantiate(Arg arg) => Widget.Make<UserCupRewardPlate>(TEMPLATE_PATH, arg.Parent)?.updateView(arg);

    private void updateView(Arg arg)
    {
        SimpleItem item = arg.ItemInfo;
        string name = MenuUtility.GetItemName(item.itemId) ?? "";
        // An item without a usable category name shows its own name as the title as well.
        m_title.Text = CategoryOf(item.itemId) ?? name;
        // The label spells the sum out while the icon carries the product: quantity 10 with
        // EntryNum 20 reads as the name, x 10 and the race number text, and the icon counts 200. A
        // quantity of 1 is left out of the label.
        m_reward.Text =
            name
            + (item.quantity > 1 ? $" x {item.quantity.ToCommaString()}" : "")
            + (arg.EntryNum is null ? "" : $" x {TextTable.GetText("TEXT_ID_RACE_NUMBER")}");
        UserCupRewardIcon.Draw(m_icon, item, item.quantity * (arg.EntryNum ?? 1));
    }

    /// <summary>Where a part sits on the machine, or what kind of item it is.</summary>
    private static string? CategoryOf(int item_id)
    {
        var position = (MenuUtility.PositionCategoryIndex)
            MenuUtility.ConvertPostionIdToPositionCategoryIndex(MenuUtility.ConvertPartsIDtoPositionID(item_id));
        string[] names =
        [
            MenuUtility.GetPositionCategoryName(position, flag_short: false),
            MenuUtility.GetSubCategoryName(ItemID.GetSubCategory(item_id), flag_short: false),
        ];
        // The position's name is tried before the subcategory's. A name that is empty or still a
        // TEXT_ID_ key is passed over, and null is returned when neither serves.
        return Array.Find(names, static name => name.Length > 0 && !name.StartsWith("TEXT_ID_", StringComparison.Ordinal));
    }
}
