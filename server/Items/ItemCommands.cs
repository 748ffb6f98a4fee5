/*
 * Answers the client's requests about items: listing them, opening wrapped parts, recycling, and
 * setting marks. Items come in two kinds, stacks that are only counted and parts with a number of
 * their own, and both are turned into the same item record for the client. Stacks are paid through
 * the ledger before anything is given for them. Work on single parts goes through PartBox and
 * Recycling, where the commands for loose and stored parts share one method each.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Items;

/// <summary>The player's items: lists, opening, recycling and marks.</summary>
public sealed class ItemCommands : CommandGroup
{
    /// <summary>
    /// The marks are single bits, and the first and last bound what Mark accepts.
    /// </summary>
    private const int FirstMark = Definitions.Item.PARTS_STATUS_FAVORITE_1;
    private const int LastMark = Definitions.Item.PARTS_STATUS_FAVORITE_11;

    [Command("item/itemList", Reads = true)]
    public ApiTavrinResponseItemItemList List(Request request, ApiTavrinRequestItemItemList body)
    {
        // An empty set means that no subcategory was asked for, and IsWanted then lets all of them
        // through.
        HashSet<int> wanted = SubCategories(body.subCategory);
        PartBox box = request.Service<PartBox>();
        // An Until of 0 means that the stack doesn't expire; otherwise it is left out from the
        // second it reaches that time.
        IEnumerable<Item> stacks = request
            .Store.All<StackDocument>(request.UserId)
            .Where(stack => IsWanted(stack.ItemId) && (stack.Until == 0 || stack.Until > request.Now))
            .Where(stack => Server.Masters.Find<ItemMaster>(stack.ItemId) is not null) // an older game had more kinds
            .Select(stack => Record(stack));
        // Parts are only read when the client asks for everything (0) or for their category;
        // stored ones stay out because Loose is the source.
        IEnumerable<Item> parts = body.category is 0 or Definitions.Item.CATEGORY_PARTS
            ? box.Loose.Where(part => IsWanted(part.ItemId)).Select(box.Record)
            : [];
        // The three keys give a steady order: equal items stand together, parts among them by
        // number, stacks by rarity.
        return new ApiTavrinResponseItemItemList
        {
            itemList =
            [
                .. parts.Concat(stacks).OrderBy(item => item.itemId).ThenBy(item => item.instanceItemId).ThenBy(item => item.rarity),
            ],
        };

        // Category and subcategory must both fit, and each counts as fitting when it wasn't given.
        bool IsWanted(int itemId) =>
            (body.category == 0 || ItemID.GetCategory(itemId) == body.category)
            && (wanted.Count == 0 || wanted.Contains(ItemID.GetSubCategory(itemId)));
    }

    /// <summary>They come as "102", "{102}" or "801,805,"; nothing means all.</summary>
    private static HashSet<int> SubCategories(string text) =>
        [
            .. text.Split(',', '{', '}')
                .Select(part => int.TryParse(part, out int subCategory) ? subCategory : 0)
                .Where(subCategory => subCategory > 0),
        ];

    /// <summary>
    /// The stored quantity is cut to the largest the client is told before the cast to int, so the
    /// answer can show less than the player has. Base rarity equals rarity, as a stack holds no
    /// evolved parts. The recycle price is 0 for items that have no row as unopened parts.
    /// </summary>
    private Item Record(StackDocument stack) =>
        new()
        {
            itemId = stack.ItemId,
            rarity = stack.Rarity,
            baseRarity = stack.Rarity,
            quantity = (int)Math.Min(stack.Quantity, Definitions.Item.MAX_QUANTITY_OF_ITEM),
            obtainTime = stack.Since,
            limitedTime = stack.Until,
            recyclePrice = Server.Masters.Find<ItemUnopenedPartsParamMaster>(stack.ItemId)?.recycleAddCoinQuantity ?? 0,
        };

    [Command("item/consume")]
    public ApiTavrinResponseItemConsume Open(Request request, ApiTavrinRequestItemConsume body)
    {
        Wrapping wrapping = request.Service<Wrapping>();
        List<PartDocument> parts = [];
        foreach (ConsumeItem item in body.consumeItemList)
        {
            // Comes before the payment, so a quantity of zero or less never reaches the ledger.
            request.Require(item.consumeQuantity > 0, ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
            // Each entry is paid before it is opened, so the same item listed twice has to be
            // covered twice.
            request.Ledger.Pay(item.itemId, item.consumeQuantity, item.rarity);
            parts.AddRange(wrapping.Open(item.itemId, item.rarity, item.consumeQuantity));
        }
        PartBox box = request.Service<PartBox>();
        // The records are made after all entries have been opened and list the new parts in that
        // order.
        return new ApiTavrinResponseItemConsume { addItemList = [.. parts.Select(box.Record)] };
    }

    [Command("item/sellItem")]
    public ApiTavrinResponseItemSellItem RecycleWrapped(Request request, ApiTavrinRequestItemSellItem body)
    {
        // One object gathers the rewards of all entries, and Pay hands them out together at the
        // end.
        Recycling recycling = new(request);
        foreach (SimpleItem item in body.sellItemList)
        {
            ItemUnopenedPartsParamMaster? row = Server.Masters.Find<ItemUnopenedPartsParamMaster>(item.itemId);
            // Only items with a row as unopened parts can be recycled here. The check also guards
            // the reads of the row below.
            request.Require(row is not null && item.quantity > 0, ErrorCode.GAME_ITEM_SALE_CAN_NOT_USES_ITEM);
            request.Ledger.Pay(item.itemId, item.quantity, item.rarity);
            // The reward is figured by the subcategory that the part would have once opened, not
            // by that of the wrapped item.
            recycling.Add(
                ItemID.GetOpenedSubCategoryFromUnOpened(ItemID.GetSubCategory(item.itemId)),
                item.rarity,
                row.recycleRewardItemId,
                row.recycleAddCoinQuantity,
                item.quantity
            );
            recycling.AddSouls(row.defaultSkillIdList, item.quantity);
        }
        return new ApiTavrinResponseItemSellItem { addItemList = recycling.Pay() };
    }

    /// <summary>
    /// Differs from the storage command only in the flag, which tells Take where the parts are
    /// expected to be.
    /// </summary>
    [Command("item/sellInstanceItem")]
    public ApiTavrinResponseItemSellInstanceItem Recycle(Request request, ApiTavrinRequestItemSellInstanceItem body) =>
        new() { addItemList = new Recycling(request).Take(body.sellInstanceItemList, stored: false) };

    [Command("storage/sellInstanceItem")]
    public ApiTavrinResponseStorageSellInstanceItem RecycleStored(Request request, ApiTavrinRequestStorageSellInstanceItem body) =>
        new() { addItemList = new Recycling(request).Take(body.sellInstanceItemList, stored: true) };

    [Command("item/updateStatus")]
    public ApiTavrinResponseItemUpdateStatus Mark(Request request, ApiTavrinRequestItemUpdateStatus body) =>
        new() { item = Mark(request, body.instanceItemId, body.status, body.value) };

    [Command("storage/updateStatus")]
    public ApiTavrinResponseStorageUpdateStatus MarkStored(Request request, ApiTavrinRequestStorageUpdateStatus body) =>
        new() { item = Mark(request, body.instanceItemId, body.status, body.value) };

    /// <summary>A part has one mark at most, so a new one takes the place of the old.</summary>
    private static Item Mark(Request request, long partId, int mark, int value)
    {
        // The range alone would let combinations through: 3 lies between 2 and 4 but has two bits
        // set. The test for a power of two leaves exactly one mark.
        request.Require(mark is >= FirstMark and <= LastMark && int.IsPow2(mark), ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
        PartBox box = request.Service<PartBox>();
        PartDocument part = box.Get(partId);
        // A value of 0 clears whatever mark the part has, even if the request names a different
        // one.
        part.Mark = value != 0 ? mark : 0;
        request.Store.Save(part);
        return box.Record(part);
    }
}
