/*
 * Takes item ids apart, puts them together and looks up what depends on them. An id is the sum of
 * category, sub-category index and number, each times its base from ItemID, and the checks here
 * rely on those bases. Ids of boxes and evolution items are led back to the part through
 * ItemLookup before a machine position is sought. For sorting, an id leads to a sort id, that to a
 * sort category, and that to its filter flag.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// One part has several ids: opened, boxed, as evolution item; and a position on the machine.
public static partial class MenuUtility
{
    public const int DummyPartsModelId = 900,
        NormalItemFrameIndex = 99;

    /// <summary>
    /// A sub-category holds category and index in one number; this division gets the first, the
    /// remainder in GetSubCategoryIndex the second. If the count were 100, 305 would be category 3,
    /// index 5.
    /// </summary>
    public static int GetCategory(int sub_category) => sub_category / ItemID.SUB_CATEGORY_COUNT;

    public static int GetSubCategoryIndex(int sub_category) => sub_category % ItemID.SUB_CATEGORY_COUNT;

    public static int GetItemId(int category, int sub_category_index, int number) =>
        category * ItemID.CATEGORY_BASE + sub_category_index * ItemID.SUB_CATEGORY_BASE + number * ItemID.UNIQUE_BASE;

    public static int ConvertUnopenedPartsIDtoPartsID(int item_id) => ItemLookup.PartInBox(item_id);

    public static int ConvertEvolutionItemIDtoPartsID(int item_id) => ItemLookup.PartToEvolve(item_id);

    /// <summary>Where a part of any kind of id sits on a machine; 0 for nowhere.</summary>
    public static int ConvertPartsIDtoPositionID(int item_id) =>
        MachineSettingPosition(ConvertEvolutionItemIDtoPartsID(ConvertUnopenedPartsIDtoPartsID(item_id)));

    private static int MachineSettingPosition(int parts_id) => MachineSettingBuilder.ConvertPartsIDtoPositionID(parts_id);

    /// <summary>
    /// The division drops the digits below the number, the remainder what stands above it. Number
    /// 899 is not a dummy, 900 is.
    /// </summary>
    public static bool CheckDummyPartsItemId(int item_id) => item_id / ItemID.UNIQUE_BASE % ItemID.UNIQUE_COUNT >= DummyPartsModelId;

    // These take an item id or its sub-category.
    private static int SubCategoryOf(int item_id_or_sub_category) =>
        item_id_or_sub_category >= ItemID.SUB_CATEGORY_BASE ? ItemID.GetSubCategory(item_id_or_sub_category) : item_id_or_sub_category;

    /// <summary>
    /// SubCategoryOf tells the two apart by size: from SUB_CATEGORY_BASE upwards a value is read as
    /// an item id, below that as a sub-category.
    /// </summary>
    public static bool CheckSubCategoryTicket(int item_id_or_sub_category) =>
        SubCategoryOf(item_id_or_sub_category) is SUB_CATEGORY_ITEM_LOTTERY_THICKET or SUB_CATEGORY_ITEM_LOTTERY_THICKET_OTHER;

    public static bool CheckSubCategoryGats(int item_id_or_sub_category) =>
        SubCategoryOf(item_id_or_sub_category) is SUB_CATEGORY_ITEM_GUTS or SUB_CATEGORY_ITEM_GUTS_LIMITED_TIME;

    /// <summary>
    /// "and" binds tighter than "or": a closed range, or the one value after it. Any sub-category
    /// numbered within the range counts as well.
    /// </summary>
    public static bool CheckItemAwakeningSoul(int item_id_or_sub_category) =>
        SubCategoryOf(item_id_or_sub_category)
            is >= SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_SOUL_BODY
                and <= SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_SOUL_EXTRA_PARTS
                or SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD;

    public static string? GetItemName(int item_id) => ItemLookup.NameOf(item_id);

    /// <summary>
    /// Sub-category 5 in short form asks for TEXT_ID_SUB_CATEGORY_SHORT_5; 0 and below have no
    /// name.
    /// </summary>
    public static string GetSubCategoryName(int sub_category, bool flag_short) =>
        sub_category < 1 ? "" : TextTable.GetText($"TEXT_ID_SUB_CATEGORY_{(flag_short ? "SHORT_" : "")}{sub_category}");

    /// <summary>Parts have a frame for each rarity, trophies, plates and all others one of their own.</summary>
    public static int GetIconFrameType(int item_id, int rarity) =>
        item_id == 0 && rarity == 0
            ? 0
            : ItemID.GetSubCategory(item_id) switch
            {
                SUB_CATEGORY_KEY_ITEM_TROPHY => 8,
                SUB_CATEGORY_KEY_ITEM_MY_PLATE => 9,
                _ => ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED ? rarity : NormalItemFrameIndex,
            };

    /// <summary>Items with the same sort id count as one kind.</summary>
    public static int GetSortId(int item_id) => MasterDataHolder.Item?.GetItemData(item_id)?.sortId ?? 0;

    /// <summary>
    /// The first matching row counts; -1 stands for no table or no row.
    /// </summary>
    public static int GetSortCategory(int sort_id) =>
        MasterDataHolder.ItemSortParam?.Rows.FirstOrDefault(row => row.sortId == sort_id)?.sortCategory ?? -1;

    /// <summary>
    /// Without a table or row, null is compared with 1, which gives false.
    /// </summary>
    public static bool GetSortCategoryIgnoreFilterFlag(int sort_category) =>
        MasterDataHolder.ItemSortCategory?.Rows.FirstOrDefault(row => row.sortCategory == sort_category)?.ignoreFilterFlag == 1;
}
