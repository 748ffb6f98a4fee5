/*
 * Asks, before an awakened part is used up as awakening material, whether to recycle it instead,
 * and carries that out. IsWorthRecycling picks the items to ask about. From OfferRecycling the
 * recycle button leads through getSellItemCount, Recycle and requestSellItem, each step going on
 * in a callback of the one before. The answer in on_finished is true only when the player uses the
 * item up after all; a cancel, a refusal and a finished sale all answer false.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// An awakened part is worth more recycled than used up: the player is offered that first.
public sealed partial class MenuWorkshopSelectItem
{
    /// <summary>
    /// Only the screen for awakening materials asks, and an item whose FlagCheck is set passes
    /// without the question.
    /// </summary>
    private bool IsWorthRecycling(ItemInfo item) =>
        m_select_type == SelectType.AwakeningConsume && !item.FlagCheck && CheckAwakened(item.InstanceId, item.ItemId);

    /// <summary>Names all that would be lost, so that one question is enough. Answers whether the item is used up after all.</summary>
    private void OfferRecycling(ItemInfo item, Action<bool> on_finished)
    {
        SelectDialog? dialog = InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_AWAKE",
            "TEXT_ID_WORKSHOP_SELECT_CONSUME_ITEM",
            () => on_finished(true),
            "TEXT_ID_WORKSHOP_NOT_SELECT_CONSUME_ITEM",
            () => on_finished(false)
        );
        if (dialog is null)
            return;
        dialog.AddPartsObj(InstantiateTextLeftLayout("TEXT_ID_CONFIRM_SELECT_AWAKENING_CONSUME_AWAKENED_PARTS"));
        List<string> warnings = GetItemDataParts(item.InstanceId, is_storage_list: true) is { } part
            ? MenuPitboxManager.GetConfirmWarnings(MenuPitboxManager.ConfirmType.AwakeningConsume, part)
            : [];
        if (warnings.Count > 0)
            dialog.AddPartsObj(InstantiateTextLeftLayout(string.Join('\n', warnings.Select(static id => TextTable.GetText(id)))));
        dialog.AddPartsObj(InstantiateSpacer());
        var recycle = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, "TEXT_ID_EXECUTE_RECYCLING");
        // The count is asked for in Close's callback, so this dialog is dealt with before the next
        // one comes. A count of 0 means that the player backed out or has none to sell.
        recycle.OnExecuteMain.AddListener(() => dialog.Close(() => getSellItemCount(item, count =>
                {
                    if (count > 0)
                        Recycle(item, count, on_finished);
                    else
                        on_finished(false);
                })));
        dialog.AddPartsObj(ButtonLayout.Instantiate(recycle));
    }

    private static void getSellItemCount(ItemInfo item, Action<int> on_finished)
    {
        // A part with an instance is a single piece. Of loose items only unopened ones can be
        // recycled here; others count as 0, which ends like a cancel.
        int owned =
            item.InstanceId >= 1 ? 1
            : ItemID.GetCategory(item.ItemId) == CATEGORY_UNOPENED ? GetConsumeItemCount(item.ItemId, item.Rarity)
            : 0;
        // With 0 or 1 there is nothing to choose, so the answer comes without a dialog.
        if (owned < 2)
        {
            on_finished(owned);
            return;
        }
        var selector = new MultipleSelect.Arg(0, owned, 0);
        if (
            InstantiateSelectDialog(
                GetItemName(item.ItemId),
                "TEXT_ID_OK",
                () => on_finished(selector.Value),
                "TEXT_ID_CANCEL",
                () => on_finished(0)
            )
            is not { } dialog
        )
            return;
        AddIcon(dialog, item);
        dialog.AddPartsObj(MultipleSelect.Instantiate(selector));
    }

    private static void AddIcon(SelectDialog dialog, ItemInfo item)
    {
        TypePlate.IconInfo icon = GetItemIconInfoList([item], quantity_list: null)[0] with { text = "" };
        dialog.AddPartsObj(TypePlate.Instantiate(new TypePlate.Arg { InfoList = [icon], FlagCenter = true }));
    }

    /// <summary>
    /// The player confirms in the sell list, the server answers, and then the data is synchronized.
    /// on_finished gets false however it ends, since the item is either kept or already sold.
    /// </summary>
    private void Recycle(ItemInfo item, int count, Action<bool> on_finished) =>
        MenuInventoryList.InstantiateSellList([item], [count], () => requestSellItem(item, count, received =>
                {
                    if (received is null)
                    {
                        on_finished(false); // the refusal has been told
                        SeeWhatIsLeftAfterRefusal();
                        return;
                    }
                    foreach (Item one in received)
                        SetDirtyForItem(one);
                    // The received items are marked before the wait, and the list is rebuilt only
                    // after it, so that it doesn't show the old stock.
                    WaitSynchronizeAllIfNeeds(() =>
                    {
                        InstantiateMessageBoxOk("TEXT_ID_FINISH_RECYCLING", () => on_finished(false));
                        // The screen may have been closed during the wait; the message still
                        // comes, but there is no list left to rebuild.
                        if (!IsDestroyed)
                            ListAnew();
                    });
                }), () => on_finished(false), is_storage_list: false);

    /// <summary>
    /// A part is sold by its instance, as one piece, so sell_count matters to loose items only.
    /// </summary>
    private void requestSellItem(ItemInfo item, int sell_count, Action<List<Item>?> on_finished)
    {
        if (item.InstanceId >= 1)
            m_manager.RequestSellInstanceItem([new SimpleInstanceItem { instanceItemId = item.InstanceId, itemId = item.ItemId }], Finish);
        else
            m_manager.RequestSellItem(
                [
                    new SimpleItem
                    {
                        itemId = item.ItemId,
                        quantity = sell_count,
                        rarity = item.Rarity,
                    },
                ],
                Finish
            );

        void Finish(List<Item>? received)
        {
            // Marked after a refusal too, since that can mean that the count held here is out of
            // date.
            SetDirty(item.ItemId);
            on_finished(received);
        }
    }
}
