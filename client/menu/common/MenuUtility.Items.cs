/*
 * Reads and updates the client's copy of the player's belongings, held in the lists of
 * UserDataHolder, and checks whether more parts fit. Items are found by category: parts by
 * instance, boxes by id and rarity, the rest by id. AddItemData books a reward into these lists
 * and SetDirty marks them to be fetched again, so a booked number is provisional. The room checks
 * add what is to come, or what the boxes hold, to the parts owned, and may open a message box when
 * the limit is passed.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What the player owns, by item id or instance.
public static partial class MenuUtility
{
    /// <summary>
    /// Stamina has an item id but is no entry in the item lists; GetConsumeItemCount reads it from
    /// UserInfo.
    /// </summary>
    public const int ItemIdStamina = 60300600;
    /// <summary>
    /// The storages searched when just an instance id is known, in this order.
    /// </summary>
    private static readonly int[] STORAGES = [STORAGE_NUMBER_FREE, STORAGE_NUMBER_MINIMUM, STORAGE_NUMBER_MAX];

    /// <summary>Parts need their instance, boxed parts their rarity.</summary>
    public static Item? GetItemData(int item_id, int rarity, long instance_id = 0, bool is_storage_list = false) =>
        ItemID.GetCategory(item_id) switch
        {
            CATEGORY_PARTS => instance_id > 0 ? GetItemDataParts(instance_id, is_storage_list) : null,
            CATEGORY_UNOPENED => UserDataHolder.ItemListUnopenedParts.GetItemData(item_id, rarity),
            var category => UserDataHolder.GetItemListCategory(category)?.GetItemData(item_id),
        };

    /// <summary>
    /// The player's own list goes first; the storages are searched only if it has no such instance
    /// and the caller asked for them.
    /// </summary>
    public static Item? GetItemDataParts(long instance_id, bool is_storage_list = false) =>
        UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id) ?? (is_storage_list ? GetItemDataStorage(instance_id) : null);

    /// <summary>
    /// Select is lazy, so the search ends at the first storage that has the instance. Null if none
    /// does.
    /// </summary>
    public static Item? GetItemDataStorage(long instance_id) =>
        STORAGES.Select(number => GetItemDataStorage(instance_id, number)).FirstOrDefault(item => item is not null);

    public static Item? GetItemDataStorage(long instance_id, int garage_number) =>
        UserDataHolder.StorageItemListStock.GetItemDataByInstanceID(garage_number, instance_id);

    public static IReadOnlyList<Item>? GetItemDataListStorage(int garage_number) =>
        UserDataHolder.StorageItemListStock.GetItemList(garage_number);

    public static void SetItemDataStorage(Item user_data, int garage_number) =>
        UserDataHolder.StorageItemListStock.SetItemData(garage_number, user_data);

    /// <summary>
    /// A null item is ignored, so the result of a lookup can be passed in unchecked.
    /// </summary>
    public static void RemoveItemDataStorage(Item? user_data, int garage_number)
    {
        if (user_data is not null)
            UserDataHolder.StorageItemListStock.RemoveItemList(garage_number, user_data);
    }

    public static void SetDirtyItemDataStorage(int garage_number) => UserDataHolder.StorageItemListStock.Get(garage_number)?.SetDirty();

    /// <summary>Has the item's sub-category fetched again; answers the category.</summary>
    public static int SetDirty(int item_id)
    {
        // The category is returned even if it has no list, in which case nothing is marked.
        int category = ItemID.GetCategory(item_id);
        UserDataHolder.GetItemListCategory(category)?.SetDirty(item_id);
        return category;
    }

    /// <summary>
    /// The two overloads let a list of either item type pass this method straight to ForEach, as
    /// InstantiateRewardList does.
    /// </summary>
    public static void SetDirtyForItem(SimpleItem target_item) => SetDirty(target_item.itemId);

    public static void SetDirtyForItem(Item target_item) => SetDirty(target_item.itemId);

    /// <summary>Books a received item until the server is asked again. Opened parts and money are never made up here.</summary>
    public static void AddItemData(SimpleItem simple_item)
    {
        int category = ItemID.GetCategory(simple_item.itemId);
        // Money and evolution items leave here without even being marked dirty. Opened parts are
        // not booked either, but do reach SetDirty below.
        if (category is CATEGORY_MONEY or CATEGORY_EVOLUTION)
            return;
        if (category != CATEGORY_PARTS && UserDataHolder.GetItemListCategory(category) is { } table)
        {
            // A known entry is raised in place: with 4 owned and 3 received it holds 7. Boxes
            // match by id and rarity, so the same box in another rarity becomes a new entry; other
            // items match by id alone and keep the rarity they had.
            if (GetItemData(simple_item.itemId, simple_item.rarity) is { } known)
                known.quantity += simple_item.quantity;
            else
                table.SetItemData(
                    new Item
                    {
                        itemId = simple_item.itemId,
                        rarity = simple_item.rarity,
                        quantity = simple_item.quantity,
                    }
                );
        }
        SetDirty(simple_item.itemId);
    }

    /// <summary>
    /// An entry with a negative quantity counts as 0 and can't lower the sum.
    /// </summary>
    public static int GetPartsCount() => UserDataHolder.ItemListParts.Sum(item => Math.Max(0, item.quantity));

    /// <summary>
    /// Only the list of the part's own sub-category is searched, not all parts.
    /// </summary>
    public static int GetAllPartsCount(int item_id_opened) =>
        SumOf(UserDataHolder.ItemListParts, ItemID.GetSubCategory(item_id_opened), item => item.itemId == item_id_opened);

    /// <summary>
    /// A storage without a list counts as empty.
    /// </summary>
    public static int GetAllStoragePartsCount(int item_id, int storage_no) =>
        GetItemDataListStorage(storage_no)?.Where(item => item.itemId == item_id).Sum(item => item.quantity) ?? 0;

    /// <summary>Boxes with a part of this id inside.</summary>
    public static int GetAllUnopenedPartsCount(int item_id_opened_target) =>
        SumOf(
            UserDataHolder.ItemListUnopenedParts,
            ItemID.GetUnOpenedSubCategoryFromOpened(ItemID.GetSubCategory(item_id_opened_target)),
            item => ConvertUnopenedPartsIDtoPartsID(item.itemId) == item_id_opened_target
        );

    /// <summary>
    /// Adds up the quantities of the entries that pass the test. A sub-category without a list
    /// gives 0.
    /// </summary>
    private static int SumOf(ItemListCategory table, int sub_category, Func<Item, bool> counts)
    {
        int sum = 0;
        if (table.GetItemListSubCategory(sub_category) is { } items)
            foreach (Item item in items)
                if (counts(item))
                    sum += item.quantity;
        return sum;
    }

    /// <summary>Star coins count together, bought or free.</summary>
    public static int GetConsumeItemCount(int item_id, int rarity = 0) =>
        item_id switch
        {
            ItemIdStamina => UserDataHolder.UserInfo.CurrentStamina,
            MONEY_FREE_STAR_COIN => UserDataHolder.ItemListMoney.StarCoin,
            _ when ItemID.GetCategory(item_id) == CATEGORY_UNOPENED => UserDataHolder.ItemListUnopenedParts.GetItemQuantity(
                item_id,
                rarity
            ),
            _ => UserDataHolder.ItemList.GetItemQuantity(item_id),
        };

    public static bool IsStamina(int item_id_stamina) => item_id_stamina == ItemIdStamina;

    /// <summary>Is there room for more parts? If not, the player is told when wanted.</summary>
    public static bool CheckAddQivCount(
        int add_count,
        bool flag_message,
        Action? on_finished_full_dialog = null,
        string text = "TEXT_ID_QIV_FULL"
    )
    {
        // Reaching the limit exactly is allowed: 3 below it, 3 more parts fit and 4 don't. Adding
        // nothing passes even if the player is already at or over the limit.
        if (add_count < 1 || GetPartsCount() + add_count <= MAX_QUANTITY_OF_INSTANCE_ITEM_QIV)
            return true;
        // on_finished_full_dialog goes to the message box alone, so with flag_message off a
        // refusal shows just in the return value. The counts are added only if the box has none
        // yet, which keeps them from appearing twice.
        if (
            flag_message
            && InstantiateMessageBoxOk(text, on_finished_full_dialog, flag_error_se: true) is { } dialog
            && dialog.GetComponentInChildren<ItemPossessionLayout>() is null
        )
        {
            // Two lines for comparison: the parts owned now, and the number there would be
            // afterwards, which is over the limit.
            foreach (
                (string title, int count) in ((string, int)[])
                    [("TEXT_ID_UI_GARAGE_ROOM", GetPartsCount()), ("TEXT_ID_UI_GARAGE_ROOM_AFTER", GetPartsCount() + add_count)]
            )
                dialog.AddPartsObj(
                    ItemPossessionLayout.Instantiate(new ItemPossessionLayout.Arg(title, count, MAX_QUANTITY_OF_INSTANCE_ITEM_QIV))
                );
        }
        return false;
    }

    /// <summary>Is there room for what is in these boxes?</summary>
    public static bool CheckOpenQivCount(
        List<ConsumeItem>? open_item_list,
        Action? on_finished_full_dialog = null,
        string text = "TEXT_ID_QIV_FULL"
    ) =>
        open_item_list is not null
        && CheckAddQivCount(
            open_item_list.Sum(item => CountPartsIn(item.itemId) * item.consumeQuantity),
            flag_message: true,
            on_finished_full_dialog,
            text
        );

    /// <summary>A package may hold several of one part.</summary>
    public static int CountPartsIn(int item_id) => GetUnopendItemContentsList(item_id, 0).Sum(static part => part.quantity);

    /// <summary>
    /// The contents have no rarity of their own here; each gets the one passed in. CountPartsIn
    /// passes 0 because it needs just the quantities: a box with rows of 1 and 2 holds 3 parts, so
    /// opening three of them takes 9 places in CheckOpenQivCount. An unknown box, or a missing
    /// table, gives an empty list and so needs no room.
    /// </summary>
    public static List<SimpleItem> GetUnopendItemContentsList(int item_id, int rarity) =>
        [
            .. (MasterDataHolder.UnopenedContents?.Rows ?? [])
                .Where(row => row.itemId == item_id)
                .Select(row => new SimpleItem
                {
                    itemId = row.contentsItemId,
                    quantity = row.quantity,
                    rarity = rarity,
                }),
        ];
}
