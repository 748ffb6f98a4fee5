/*
 * Tables for sorting and showing items, for unopened ones and for recycling; those with a lookup
 * of their own find one row by item id or rarity, and the others add nothing to the base class.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataItemSortCategory : MasterDataBaseImpl<ItemSortCategoryMaster>;

public sealed class MasterDataItemSortParam : MasterDataBaseImpl<ItemSortParamMaster>;

public sealed class MasterDataItemToImage : MasterDataBaseImpl<ItemToImageMaster>
{
    public ItemToImageMaster? GetData(int item_id) => First(item_id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemUserDisplayParam : MasterDataBaseImpl<ItemUserDisplayParamMaster>
{
    public ItemUserDisplayParamMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemRecycleEvolutionExp : MasterDataBaseImpl<ItemRarityRecycleEvolutionExpMaster>
{
    /// <summary>
    /// Takes a rarity, not an item id, so the caller reads the item's rarity first.
    /// </summary>
    public ItemRarityRecycleEvolutionExpMaster? GetData(int rarity) => First(rarity, static (row, key) => row.rarity == key);
}

public sealed class MasterDataUnopenedContents : MasterDataBaseImpl<ItemUnopenedContentsMaster>
{
    /// <summary>
    /// Gives one row for the unopened item, or null when the table has none for it.
    /// </summary>
    public ItemUnopenedContentsMaster? GetItemUnopenedContents(int id) => First(id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataUnopenedPartsParam : MasterDataBaseImpl<ItemUnopenedPartsParamMaster>;
