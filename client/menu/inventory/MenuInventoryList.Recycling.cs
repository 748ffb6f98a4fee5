/*
 * Sells the selection back through a confirmation dialog and brings the local lists in line with
 * the answer. requestSellItem handles counted items and requestSellInstanceItem handles parts
 * known by instance id; both go through InstantiateSellList, send their request once the player
 * agrees, and end in FinishRecycling. On the way LackedWithout guards the required machine
 * positions, and getSellItem works out the rewards for the dialog from the master tables. The
 * selection has to stay filled until the answer is booked, because FinishRecycling empties it.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Items go back to the maker for coins and material.
public sealed partial class MenuInventoryList
{
    /// <summary>
    /// ResetCardOf builds an item id from these two: the base plus the category group's id times
    /// the step.
    /// </summary>
    private const int RESET_CARDS = 80400000,
        EACH_CARD = 100;

    /// <summary>
    /// Selection entries here are pairs of item id and rarity with a count. on_finished gets false
    /// when there is nothing to sell, when the player cancels or when the request fails, and true
    /// after the closing message of FinishRecycling.
    /// </summary>
    private void requestSellItem(Action<bool>? on_finished = null)
    {
        // Both lists are built from the same selection in the same order, since getSellItem pairs
        // them by index.
        List<ItemInfo> shown = [.. m_select_info_list.Select(static one => new ItemInfo((int)one.Id, one.Rarity, flag_check: false))];
        List<int> counts = [.. m_select_info_list.Select(static one => one.Count)];
        if (shown.Count == 0 || m_manager is null)
        {
            on_finished?.Invoke(false);
            return;
        }
        // The dialog shows the lists built above, but the request reads the selection again when
        // OK is pressed, so the selection must not change while the question is open.
        InstantiateSellList(
            shown,
            counts,
            () =>
                m_manager.RequestSellItem(
                    [
                        .. m_select_info_list.Select(static one => new SimpleItem
                        {
                            itemId = (int)one.Id,
                            rarity = one.Rarity,
                            quantity = one.Count,
                        }),
                    ],
                    received =>
                    {
                        // A null answer means nothing was sold. The list may also have been closed
                        // while the request was running, and then its state is not booked any
                        // further.
                        if (received is null || IsDestroyed)
                        {
                            SeeWhatIsLeft();
                            on_finished?.Invoke(false);
                            return;
                        }
                        // Has to run before FinishRecycling, which clears the selection this loop
                        // reads.
                        foreach (SelectInfo one in m_select_info_list)
                            TakeAway((int)one.Id, one.Rarity, one.Count);
                        FinishRecycling(received, on_finished);
                    }
                ),
            () => on_finished?.Invoke(false)
        );
    }

    /// <summary>
    /// Parts are sold one by one by instance id, so no counts are involved. The parts found at the
    /// start are used for the dialog, the request and the booking alike, whatever happens to the
    /// selection in between.
    /// </summary>
    private void requestSellInstanceItem(Action<bool>? on_finished = null)
    {
        // Decides which request is sent, how awakened skills are looked up and which list is
        // booked afterwards, so it is read once for the whole course.
        bool is_stored = m_select_item_type == ListType.InventoryGarageOut;
        // Ids without part data give null and are dropped by OfType, so later counts must come
        // from parts and not from the selection.
        List<Item> parts = [.. m_select_info_list.Select(one => GetItemDataParts(one.Id)).OfType<Item>()];
        if (parts.Count == 0 || m_manager is null)
        {
            on_finished?.Invoke(false);
            return;
        }
        List<ItemInfo> shown =
        [
            .. parts.Select(static part => new ItemInfo(
                part.instanceItemId,
                part.itemId,
                part.rarity,
                pit: -1,
                GetAwakenedSkillRank(part),
                flag_check: false
            )),
        ];
        InstantiateSellList(
            shown,
            quantity_list: null,
            () =>
            {
                List<SimpleInstanceItem> sold =
                [
                    .. parts.Select(static part => new SimpleInstanceItem { instanceItemId = part.instanceItemId, itemId = part.itemId }),
                ];
                // The two requests differ in where the parts lie, but share the same answer
                // handler.
                if (is_stored)
                    m_manager.RequestStorageSellInstanceItem(sold, Finish);
                else
                    m_manager.RequestSellInstanceItem(sold, Finish);
            },
            () => on_finished?.Invoke(false),
            is_stored
        );

        // Runs with the answer of either request. null means the sale failed, and then none of the
        // counts below may be lowered.
        void Finish(List<Item>? received)
        {
            if (received is null || IsDestroyed)
            {
                SeeWhatIsLeft();
                on_finished?.Invoke(false);
                return;
            }
            setupStatus(null);
            // Without a garage place in the current selection there is no pending move to correct.
            if (GetSelectGarageInfo() is { } place)
                TakeOutOfMove(place, parts);
            // Stored parts lower the storage count and mark that storage as dirty; other parts are
            // marked one by one in the player's own list. The marks come before FinishRecycling,
            // which waits for the synchronisation and passes flag_set_dirty: false for the
            // storage.
            if (is_stored)
            {
                m_storage_count -= parts.Count;
                SetDirtyItemDataStorage(GetGarageNumber());
            }
            else
                foreach (Item part in parts)
                    UserDataHolder.ItemListParts.SetDirty(part);
            FinishRecycling(received, on_finished);
        }
    }

    /// <summary>What no longer exists can't be moved.</summary>
    private void TakeOutOfMove(MenuInventoryGarageTop.GarageInfo place, List<Item> parts)
    {
        // The count, the place's part list and the earlier move selection have to shrink together.
        // With 12 parts at the place and 2 sold the count becomes 10, and the two instance ids
        // vanish from both lists.
        place.GarageCurrentCount -= parts.Count;
        place.PartsList?.RemoveAll(one => parts.Exists(part => part.instanceItemId == one.InstanceId));
        m_prev_select_info_list.RemoveAll(one => parts.Exists(part => part.instanceItemId == one.Id));
    }

    /// <summary>
    /// Common end of both sales, called after the sold things have been booked. It marks what was
    /// received, waits for the data, then rebuilds the list and tells the player; on_finished gets
    /// true when that message is closed.
    /// </summary>
    private void FinishRecycling(List<Item> received, Action<bool>? on_finished)
    {
        ClearSelection();
        // The received items have to be marked before the wait below, or it would not know of
        // them.
        foreach (Item item in received)
            SetDirty(item.itemId);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Item_Selling);
        // A negative number means no storage is involved, so the second wait is left out.
        int storage = GetGarageNumber();
        WaitSynchronizeAllIfNeeds(() =>
        {
            // The wait can outlast the list; then there is nothing to rebuild and no message is
            // shown.
            if (IsDestroyed)
                return;
            if (storage < 0)
                Tell();
            else
                WaitSynchronizeItemStorage(m_scene_object, storage, flag_set_dirty: false, Tell);
        });

        void Tell()
        {
            // The list is rebuilt before the message, so the player already sees the new stock
            // behind it.
            Relist();
            InstantiateMessageBoxOk("TEXT_ID_FINISH_RECYCLING", () => on_finished?.Invoke(true));
        }
    }

    /// <summary>Asks before items are given away, and shows what comes back for them. Without anything coming back there is no
    /// question.</summary>
    /// <param name="is_storage_list">The items lie in a storage.</param>
    /// <returns>None also while the storages are asked whether more lies there of what every machine needs.</returns>
    public static SelectDialog? InstantiateSellList(
        List<ItemInfo> items,
        List<int>? quantity_list,
        Action? on_execute,
        Action? on_close,
        bool is_storage_list = false
    )
    {
        // With no lack in the data at hand the question can be asked at once, and the caller gets
        // the dialog.
        if (LackedWithout(items) == 0)
            return AskToSell(items, quantity_list, on_execute, on_close, is_storage_list);
        // Storage lists that are not loaded count as empty in LackedWithout, so the lack may only
        // be apparent. The storages are synchronised and the check is repeated before the sale is
        // refused.
        WaitSynchronizeItemStorage(SceneStock.GetActiveSceneObject(), flag_set_dirty: false, () =>
        {
            // The position found is used for the text key: a lack at position 3 looks up
            // TEXT_ID_PARTS_TREND_POSITION_3.
            if (LackedWithout(items) is > 0 and var position)
                InstantiateMessageBoxOk(
                    TextTable.GetText("TEXT_ID_UI_RECYCLE_LAST", TextTable.GetText("TEXT_ID_PARTS_TREND_POSITION_" + position)),
                    on_close,
                    "TEXT_ID_RECYCLING",
                    flag_error_se: true
                );
            else
                AskToSell(items, quantity_list, on_execute, on_close, is_storage_list);
        });
        // The question or refusal comes later from the callback, so there is no dialog to hand out
        // yet.
        return null;
    }

    /// <summary>
    /// Builds the question with the sold things above the arrow and the rewards below it. Returns
    /// null when either side has no icons or the dialog can't be made.
    /// </summary>
    private static SelectDialog? AskToSell(
        List<ItemInfo> items,
        List<int>? quantity_list,
        Action? on_execute,
        Action? on_close,
        bool is_storage_list
    )
    {
        // getSellItem makes separate entries even for equal rewards, so they pass through AddUp
        // before becoming icons. Its null for unusable input is treated as no rewards.
        List<TypePlate.IconInfo> sold = GetItemIconInfoList(items, quantity_list),
            rewards = GetItemIconInfoList([.. AddUp(getSellItem(items, quantity_list, is_storage_list) ?? [])]);
        // The order matters: the dialog is created by the last condition, so none is opened when
        // one of the icon lists is empty.
        if (
            sold.Count == 0
            || rewards.Count == 0
            || InstantiateSelectDialog("TEXT_ID_RECYCLING", "TEXT_ID_OK", on_execute, "TEXT_ID_CANCEL", on_close) is not { } dialog
        )
            return null;
        dialog.WarnOfLoss();
        string message = TextTable.GetText("TEXT_ID_CONFIRM_RECYCLING");
        // One awakened part among the items is enough to add the red warning line.
        if (items.Exists(static item => CheckAwakened(item.InstanceId, item.ItemId)))
            message += "\n" + GetColorText(TextTable.GetText("TEXT_ID_CONFIRM_RECYCLING_AWAKEND_PARTS"), "ff0000");
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(message, flag_center: true)));
        dialog.AddPartsObj(InstantiateSpacer());
        AddIcons(dialog, sold);
        dialog.AddPartsObj(InstantiateSpacer());
        dialog.AddPartsObj(InstantiateSpacer(Spacer.SpacerType.Arrow));
        AddIcons(dialog, rewards);
        return dialog;
    }

    /// <summary>Whoever gives away what every machine needs can't race, and so can't earn a new one.</summary>
    /// <returns>The first position that no part would be left for; 0 when there is none.</returns>
    private static int LackedWithout(List<ItemInfo> items)
    {
        // Things without a positive instance id are not parts and can't leave a position empty.
        ItemInfo[] parts = [.. items.Where(static item => item.InstanceId > 0)];
        HashSet<long> sold = [.. parts.Select(static part => part.InstanceId)];
        StorageItemListStock storages = UserDataHolder.StorageItemListStock;
        // Collects the positions still covered after the sale, from the player's own parts and the
        // storages together. The parts being sold are taken out by instance id, so a second part
        // of the same kind still counts.
        HashSet<int> left =
        [
            .. UserDataHolder
                .ItemListParts.Concat(storages.GetStorageNumbers().SelectMany(number => storages.GetItemList(number) ?? []))
                .Where(part => !sold.Contains(part.instanceItemId))
                .Select(static part => ConvertPartsIDtoPositionID(part.itemId)),
        ];
        // Positions are checked in the order of the items. If the last part for required position
        // 3 is sold, the result is 3; if another one lies in a loaded storage, 3 is in left and
        // the search goes on. FirstOrDefault gives 0 when nothing matches.
        return parts
            .Select(static part => ConvertPartsIDtoPositionID(part.ItemId))
            .FirstOrDefault(position => MachinePositions.Required.Contains(position) && !left.Contains(position));
    }

    private static void AddIcons(SelectDialog dialog, List<TypePlate.IconInfo> icons)
    {
        // A single icon is centred on a plate, while several go into a scrolling list. AskToSell
        // has already turned away empty lists.
        if (icons.Count == 1)
            dialog.AddPartsObj(TypePlate.Instantiate(new TypePlate.Arg { InfoList = icons, FlagCenter = true }));
        else if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Small, null, flag_reuse_scroll: true)) is { } list)
        {
            dialog.AddPartsObj(list);
            list.AddIconList(icons);
        }
    }

    /// <summary>Equal things for different items stand apart.</summary>
    internal static List<SimpleItem>? getSellItem(List<ItemInfo>? items, List<int>? quantity_list, bool is_storage_list)
    {
        // null marks unusable input, such as 3 items with 2 counts. An empty result means there is
        // nothing to give.
        if (items is null || quantity_list is not null && quantity_list.Count != items.Count)
            return null;
        List<SimpleItem> rewards = [];
        if (MasterDataHolder.ItemRecycleEvolutionExp is not { } table)
            return rewards;
        for (int i = 0; i < items.Count; i++)
        {
            ItemInfo item = items[i];
            // Without a list of counts each entry stands for one piece. Counts below 1 are
            // skipped.
            int count = quantity_list?[i] ?? 1;
            if (count < 1)
                continue;
            ItemRarityRecycleEvolutionExpMaster? row = table.Rows.FirstOrDefault(row => row.rarity == item.Rarity);
            // The product is formed before ?? applies: 3 pieces at 2 cards give 6, and without a
            // row for the rarity the product is null and becomes 0, which Add drops.
            Add(ResetCardOf(item.ItemId), count * row?.rewardResetCardQuantity ?? 0);
            Add(GetEvolutionItemId(item.ItemId), count * row?.rewardQuantity ?? 0);
            // Coins depend on the item itself and not on its rarity row. Parts and unopened parts
            // have their own tables; other categories bring no coins.
            Add(
                MONEY_COIN,
                count
                    * (
                        ItemID.GetCategory(item.ItemId) switch
                        {
                            CATEGORY_PARTS => GetItemPartsParamMaster(item.ItemId)?.recycleAddCoinQuantity ?? 0,
                            CATEGORY_UNOPENED => GetItemUnopendedPartsParamMaster(item.ItemId)?.recycleAddCoinQuantity ?? 0,
                            _ => 0,
                        }
                    )
            );
            // Each slot with a skill and a level above 0 returns the soul item of that skill. The
            // level doesn't change the quantity: two filled slots on one part make two entries of
            // 1.
            foreach (AwakeningSkillSlot slot in GetAwakenedSkillSlotList(item.InstanceId, item.ItemId, is_storage_list) ?? [])
                if (slot is { skillId: > 0, skillLevel: > 0 })
                    Add(
                        MasterDataHolder.MasterDataItemAwakeningSoulParam?.Rows.FirstOrDefault(soul => soul.skillId == slot.skillId)?.itemId
                            ?? 0,
                        count
                    );
        }
        return rewards;

        // Filters out ids and quantities of 0, which is why the lookups above can pass 0 for
        // anything they don't find.
        void Add(int item_id, int quantity)
        {
            if (item_id > 0 && quantity > 0)
                rewards.Add(
                    new SimpleItem
                    {
                        itemId = item_id,
                        rarity = 1,
                        quantity = quantity,
                    }
                );
        }
    }

    /// <summary>
    /// An unopened part is first converted to its part id, so both lead to the same group. Group 3
    /// gives 80400000 + 3 * 100 = 80400300; without a matching group the result is 0 and Add
    /// ignores it.
    /// </summary>
    private static int ResetCardOf(int item_id) =>
        MasterDataHolder.ItemCategoryGroup?.Rows.FirstOrDefault(row =>
            row.subCategory == ItemID.GetSubCategory(ConvertUnopenedPartsIDtoPartsID(item_id))
        )
            is { } group
            ? RESET_CARDS + group.categoryGroupId * EACH_CARD
            : 0;
}
