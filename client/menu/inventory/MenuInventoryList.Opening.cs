/*
 * Opens ticked unopened items after a confirmation and adds the resulting parts to the player's
 * list. executeOpenItem turns the ticks into a request, and requestOpenQiv sends it and carries a
 * success over into the local tables before the grid is listed again. After a refusal
 * SeeWhatIsLeft renews the view and keeps the ticks that still hold. on_finished gets true when
 * the player confirms the result, and false after a cancel or a refusal.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Unopened parts become parts.
public sealed partial class MenuInventoryList
{
    private void executeOpenItem(Action<bool>? on_finished = null)
    {
        List<Item> boxes = [];
        foreach (SelectInfo one in m_select_info_list)
        {
            // Works on a clone because the quantity is overwritten with the ticked count: of 10
            // owned with 3 ticked, the clone says 3 while the table must keep 10. Items no longer
            // found are skipped.
            if (GetItemData((int)one.Id, one.Rarity)?.DeepClone() is not { } box)
                continue;
            box.quantity = one.Count;
            boxes.Add(box);
        }
        List<ConsumeItem> wanted =
        [
            .. boxes.Select(static box => new ConsumeItem
            {
                itemId = box.itemId,
                rarity = box.rarity,
                consumeQuantity = box.quantity,
            }),
        ];
        // Ends before any dialog if nothing ticked could be found or the count check fails.
        if (boxes.Count == 0 || !CheckOpenQivCount(wanted))
        {
            on_finished?.Invoke(false);
            return;
        }
        SelectDialog? dialog = InstantiateConfirmItemList(
            "TEXT_ID_CONFIRM_OPEN",
            boxes,
            "TEXT_ID_OK",
            () =>
            {
                requestOpenQiv(wanted, on_finished);
                MenuTutorialManager.DestoryArrow();
            },
            "TEXT_ID_CANCEL",
            () => on_finished?.Invoke(false),
            SelectDialog.DialogType.Normal,
            "TEXT_ID_OPEN"
        );
        dialog.OrNull()?.TakeReturn();
        executeTutorial(Footer.SceneNameParam.ItemOpenDialog, dialog);
    }

    private void requestOpenQiv(List<ConsumeItem> wanted, Action<bool>? on_finished) => m_manager?.RequestOpenItem(wanted, opened =>
        {
            if (opened is null || IsDestroyed)
            {
                SeeWhatIsLeft();
                on_finished?.Invoke(false);
                return;
            }
            foreach (Item part in opened)
            {
                // Cloned so that setting the quantity to 1 doesn't alter the entries of opened,
                // which the result dialog below still shows.
                Item copy = part.DeepClone()!;
                copy.quantity = 1;
                UserDataHolder.ItemListParts.SetItemData(copy);
            }
            foreach (ConsumeItem box in wanted)
            {
                TakeAway(box.itemId, box.rarity, box.consumeQuantity);
                UserDataHolder.ItemListParts.SetDirtySubCategory(
                    ItemID.GetOpenedSubCategoryFromUnOpened(ItemID.GetSubCategory(box.itemId))
                );
            }
            // Has to come before Relist, which hands the current ticks to the grid and would tick
            // the opened boxes again.
            ClearSelection();
            Relist();
            InstantiateConfirmItemList(
                "TEXT_ID_FINISH_OPEN_PARTS",
                opened,
                "TEXT_ID_OK",
                () =>
                {
                    on_finished?.Invoke(true);
                    executeTutorial();
                },
                text_close: "",
                on_close: null,
                is_won: true
            );
        });

    /// <summary>The player sees the new number at once; the server's comes with the next look at the table.</summary>
    private static void TakeAway(int item_id, int rarity, int count)
    {
        if (GetItemData(item_id, rarity) is { } owned)
        {
            owned.quantity -= count;
            UserDataHolder.ItemListUnopenedParts.ModifyItemData(owned);
        }
        // Done even when no entry was found, so the table is marked for renewal in either case.
        UserDataHolder.ItemListUnopenedParts.SetDirty(item_id);
    }

    /// <summary>After a refusal: only what has gone loses its tick.</summary>
    private void SeeWhatIsLeft() => SeeWhatIsLeft(TablesOf(m_select_item_type), () =>
        {
            // Without its target this list has nothing to choose parts for, so the player's parts
            // are shown instead.
            if (m_select_item_type == ListType.StyleLvOverLimit && Target is null)
            {
                changeListType(ListType.InventoryQiv);
                return;
            }
            // Lost ticks go first, because Relist passes on whatever is still in
            // m_select_info_list.
            ForgetLost();
            Relist();
        });

    /// <summary>The grid lists what the player has now.</summary>
    private void Relist()
    {
        // True means that OnClickedButtonCategory has already refilled the grid and updated the
        // views, so doing it here again is needless.
        if (RenewCategories())
            return;
        m_select_item?.SetupList(
            [.. m_select_info_list.Select(static one => one.Id)],
            [.. m_select_info_list.Select(static one => one.Rarity)],
            getIgnoreIdList()
        );
        updateView(true);
    }
}
