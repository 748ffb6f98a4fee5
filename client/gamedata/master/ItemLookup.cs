using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.GameData;

/// <summary>What the tables know of an item's id. One part has several: opened, boxed, as evolution item.</summary>
public static class ItemLookup
{
    public static string? NameOf(int item_id) =>
        MasterDataHolder.Item?.GetItemData(item_id) is { } row ? TextTable.GetText(row.name) : null;

    /// <summary>The part in a box; a kit holds many and stays what it is.</summary>
    public static int PartInBox(int item_id) =>
        ItemID.GetCategory(item_id) == CATEGORY_UNOPENED && ItemID.GetSubCategory(item_id) != SUB_CATEGORY_UNOPENED_KIT
            ? MasterDataHolder.UnopenedContents?.GetItemUnopenedContents(item_id)?.contentsItemId ?? item_id
            : item_id;

    /// <summary>The part that an evolution item stands for; wildcards stand for none.</summary>
    public static int PartToEvolve(int item_id) =>
        ItemID.GetCategory(item_id) == CATEGORY_EVOLUTION
        && ItemID.GetSubCategory(item_id)
            is not (SUB_CATEGORY_EVOLUTION_WILDCARD or SUB_CATEGORY_EVOLUTION_WILDCARD_SPECIAL or SUB_CATEGORY_EVOLUTION_WILDCARD_ADVANCED)
            ? item_id % ItemID.CATEGORY_BASE + ItemID.CATEGORY_BASE
            : item_id;
}
