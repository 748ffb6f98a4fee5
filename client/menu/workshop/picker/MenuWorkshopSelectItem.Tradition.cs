/*
 * Keeps the material list of the TraditionConsume step: at most two entries, with counts limited
 * by stock and by the rate that makes success certain. A touch runs through
 * selectConsumeItemTradition, which finds the limit, asks for a count where more than one fits,
 * and ends in ApplyTraditionCount, where the list in m_select_info changes and the view is
 * redrawn. Deciding goes through checkConsumeUnopenedParts, which opens wrapped bodies and lets
 * TakeOpened feed the parts back through the same selection before its callback runs. Limits are
 * computed from the list as it stands, so the list must be changed before a limit is asked for.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What hands a skill on: at most two things, and never more of them than make it certain. Books fill up what parts leave open.
public sealed partial class MenuWorkshopSelectItem
{
    /// <summary>
    /// CERTAIN is a rate multiplied by a buff: a rate of 100 with a buff of 100 reaches 10000.
    /// </summary>
    private const int MOST_MATERIALS = 2,
        CERTAIN = 10000;

    private static bool IsBook(int item_id) => ItemID.GetSubCategory(item_id) == SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK;

    private static bool IsBook(SimpleItem? item) => IsBook(item?.itemId ?? 0);

    private static string SpentText(int item_id) => IsBook(item_id) ? "TEXT_ID_CONSUME_TRADITION_BOOK" : "TEXT_ID_UI_BODIES_USED";

    private void selectConsumeItemTradition(ItemInfo? item)
    {
        if (item is null || m_select_info is not { } info)
            return;
        SelectItemInfo? chosen = info.GetConsumeItem(item.InstanceId, item.ItemId, item.Rarity);
        // At a full rate, a thing not yet in the list starts a new choice instead of adding to the
        // old one. The list is dropped before the limit is worked out, because
        // calcTraditionConsumeItemMax counts what is still in it and would leave too little room.
        if (info.CheckTraditionRate100(item) && info.ConsumeItemInfoList is not null && chosen is null)
        {
            info.ConsumeItemInfoList = null;
            m_select_item.OrNull()?.SetAllFlagCheck(false);
        }
        changeTraditionConsumeItemCount(item, chosen, calcTraditionConsumeItemMax(item), count =>
            ApplyTraditionCount(info, item, chosen, count)
        );
    }

    private int calcTraditionConsumeItemMax(ItemInfo? item) =>
        item is null ? 0 : calcTraditionConsumeItemMax(item.InstanceId, item.ItemId, item.Rarity);

    private int calcTraditionConsumeItemMax(long instance_id, SimpleItem? item) =>
        item is null ? 0 : calcTraditionConsumeItemMax(instance_id, item.itemId, item.rarity);

    /// <summary>As many as are owned, and as make the tradition certain.</summary>
    private int calcTraditionConsumeItemMax(long instance_id, int item_id, int rarity)
    {
        if (m_select_info is not { } info)
            return 0;
        // The thing itself is left out of the sum, so its new count is measured against the rest
        // alone. Books are left out too: they give way to parts, and TrimBooks cuts them down
        // afterwards.
        SelectItemInfo? itself = info.GetConsumeItem(instance_id, item_id, rarity);
        int others = Consumed
            .Where(chosen => chosen != itself && !IsBook(chosen.SimpleItem))
            .Sum(chosen => (int)info.CalcTraditionRate(chosen.SimpleItem));
        // A body is a single instance and counts once. Wrapped bodies are stocked by item and
        // rarity, books by item alone. A sub category not named here gives 0 and so cannot be
        // added.
        int owned = ItemID.GetSubCategory(item_id) switch
        {
            SUB_CATEGORY_PARTS_BODY => 1,
            SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => UserDataHolder.ItemListCustomizeItem.GetItemQuantity(item_id),
            SUB_CATEGORY_UNOPENED_BODY => UserDataHolder.ItemListUnopenedParts.GetItemQuantity(item_id, rarity),
            _ => 0,
        };
        return Math.Min(owned, PiecesToCertain(others, (int)info.CalcTraditionRate(item_id, 1), info.BuffOr100));
    }

    /// <summary>
    /// Rounds up to the number of pieces that closes the gap. With others at 30, one piece at 20
    /// and a buff of 100, 7000 remain and each piece brings 2000, so (7000 + 1999) / 2000 = 4. If
    /// the others are certain already, nothing remains and the result is 0; a piece that brings
    /// nothing also gives 0, which keeps the division from a zero divisor.
    /// </summary>
    internal static int PiecesToCertain(int rate_of_others, int rate_of_one, int buff)
    {
        int remaining = CERTAIN - Math.Min(buff * rate_of_others, CERTAIN),
            one = buff * rate_of_one;
        return one <= 0 ? 0 : (remaining + one - 1) / one;
    }

    /// <summary>Single things are taken or put back by the touch alone.</summary>
    private void changeTraditionConsumeItemCount(ItemInfo item, SelectItemInfo? chosen, int count_max, Action<int> on_finished)
    {
        if (m_select_info is not { } info)
            return;
        // Something chosen already is let through even at a limit of 0, so that it can still be
        // taken back.
        if (chosen is null && count_max < 1)
        {
            InstantiateMessageBoxOk("TEXT_ID_UI_TRADITION_CERTAIN");
            return;
        }
        // Here the touch works as a switch. Something new arrives with a limit of exactly 1 and is
        // taken once; something chosen gets 0, which ApplyTraditionCount reads as removal.
        if (count_max < 2)
        {
            on_finished(chosen is null ? count_max : 0);
            return;
        }
        int start = chosen?.SimpleItem?.quantity ?? 1; // who touches it wants one at least
        // What the rest contributes stays fixed while ShowRate adds the share of the count now on
        // the selector. Without the subtraction a stack already chosen would be counted twice.
        float buff = info.GetActiveBuffRate(Buff.BuffCategory.Tradition),
            others = info.GetTraditionRate() - info.CalcTraditionRate(chosen?.SimpleItem);
        if (
            AskCount("TEXT_ID_TRADITION_USE_ITEM_COUNT", SpentText(item.ItemId), item, start, count_max, on_finished)
            is not
            ({ } dialog, { } selector)
        )
            return;
        var rate = MenuWorkshopRate.Instantiate(null);
        ShowRate(start);
        dialog.AddPartsObj(rate);
        selector.OnChangeValue.AddListener(ShowRate);
        if (info.GetActiveBuffList(Buff.BuffCategory.Tradition) is { Count: > 0 } buffs)
        {
            dialog.SetBuff(buffs);
            dialog.AddPartsObj(InstantiateSpacer(Spacer.SpacerType.Large));
        }

        void ShowRate(int count) => rate?.ChangeInfo(others + info.CalcTraditionRate(item.ItemId, count), buff, is_display_buff_rate: true);
    }

    /// <summary>A dialog with the item, a selector of its count and what that takes of the player's stock.</summary>
    private static (SelectDialog? dialog, MultipleSelect.Arg? selector) AskCount(
        string title,
        string text_spend,
        ItemInfo item,
        int start,
        int count_max,
        Action<int> on_finished
    )
    {
        var selector = new MultipleSelect.Arg(start, count_max, 0);
        // The count is read when OK is pressed, so it is the selector's last value. Without a
        // dialog both halves of the pair are null, and the caller gives up without changing the
        // choice.
        if (
            InstantiateSelectDialog(title, "TEXT_ID_OK", () => on_finished(selector.Value), "TEXT_ID_CANCEL", on_sub: null)
            is not { } dialog
        )
            return default;
        dialog.AddPartsObj(InstantiateSpacer());
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(GetItemName(item.ItemId), flag_center: true)));
        AddIcon(dialog, item);
        dialog.AddPartsObj(MultipleSelect.Instantiate(selector));
        var spend = SpendCoin.Instantiate(new SpendCoin.Arg(text_spend, item.ItemId, start, count_max));
        dialog.AddPartsObj(spend);
        selector.OnChangeValue.AddListener(count => spend?.SetValue(count, count_max));
        return (dialog, selector);
    }

    /// <summary>
    /// A count below 1 removes the entry, an existing entry gets the new quantity, and something
    /// new is added if AddMaterial finds room. If it finds none, the method leaves before the mark
    /// is set or anything is redrawn.
    /// </summary>
    private void ApplyTraditionCount(SelectInfo info, ItemInfo item, SelectItemInfo? chosen, int count)
    {
        if (count < 1)
        {
            item.SetFlagCheck(false);
            if (chosen is not null)
                info.ConsumeItemInfoList?.Remove(chosen);
        }
        else if (chosen is not null)
            chosen.SimpleItem!.quantity = count;
        else if (!AddMaterial(info.ConsumeItemInfoList ??= [], new SelectItemInfo(item, count)))
            return;
        else
            item.SetFlagCheck(true);

        // Added parts leave less for the books to fill, so their count is cut again. A removal
        // does not raise it.
        if (count > 0 && ItemID.GetSubCategory(item.ItemId) != SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK)
            TrimBooks(info);
        // The skill that is handed on is among the grid's parameters and may have changed with the
        // list.
        m_select_item.OrNull()?.SetParam(ActiveParams);
        UpdateView();
    }

    /// <summary>A book makes room for something new.</summary>
    internal static bool AddMaterial(List<SelectItemInfo> chosen, SelectItemInfo item)
    {
        // A book leaves only when both places are taken: [part, book] plus a part becomes [part,
        // part], and a new book likewise replaces an old one. [part, part] has no book to give up,
        // stays full and returns false.
        if (chosen.Count >= MOST_MATERIALS && chosen.Find(static one => IsBook(one.SimpleItem)) is { } book)
            chosen.Remove(book);
        if (chosen.Count >= MOST_MATERIALS)
            return false;
        chosen.Add(item);
        return true;
    }

    private void TrimBooks(SelectInfo info)
    {
        if (info.ConsumeItemInfoList?.Find(static one => IsBook(one.SimpleItem)) is not { SimpleItem: { } item } book)
            return;
        // With a buff of 100, eight books of rate 10 beside a new part of rate 40 are cut to (6000
        // + 999) / 1000 = 6. If the parts alone are certain the limit is 0, and the entry is
        // removed.
        item.quantity = Math.Min(item.quantity, calcTraditionConsumeItemMax(0, item));
        if (item.quantity < 1)
            info.ConsumeItemInfoList.Remove(book);
    }

    // Wrapped bodies are opened before they can hand anything on

    private void checkConsumeUnopenedParts(Action on_finished)
    {
        // Without wrapped things among the material, or in another step, on_finished runs at once.
        // Otherwise it runs only after the opened parts have replaced them; a failed count check
        // or a refused request ends without it.
        List<SimpleItem> wrapped =
            m_select_type != SelectType.TraditionConsume
                ? []
                :
                [
                    .. Consumed
                        .Select(static chosen => chosen.SimpleItem)
                        .OfType<SimpleItem>()
                        .Where(static item => ItemID.GetCategory(item.itemId) == CATEGORY_UNOPENED),
                ];
        if (wrapped.Count == 0)
        {
            on_finished();
            return;
        }
        List<ConsumeItem> opened =
        [
            .. wrapped.Select(static item => new ConsumeItem
            {
                itemId = item.itemId,
                rarity = item.rarity,
                consumeQuantity = item.quantity,
            }),
        ];
        if (!CheckOpenQivCount(opened))
            return;
        InstantiateConfirmItemList("TEXT_ID_CONFIRM_OPEN", [.. wrapped], "TEXT_ID_OK", () => m_manager.RequestOpenItem(opened, parts =>
                {
                    if (parts is null)
                    {
                        SeeWhatIsLeftAfterRefusal();
                        return;
                    }
                    // The answer comes later, when the screen may be gone or the choice dropped.
                    if (IsDestroyed || m_select_info is not { ConsumeItemInfoList: not null } info)
                        return;
                    TakeOpened(info, opened, parts);
                    ListAnew();
                    on_finished();
                }), "TEXT_ID_CANCEL", on_close: null, title: "TEXT_ID_OPEN");
    }

    /// <summary>What came out takes the places of the boxes.</summary>
    private void TakeOpened(SelectInfo info, List<ConsumeItem> opened, List<Item> parts)
    {
        // Must be read before the boxes are removed, and needs at least one entry in the list. It
        // remembers that a box stood first, so its content can take that place again.
        bool comes_first = ItemID.GetCategory(info.ConsumeItemInfoList![0].SimpleItem?.itemId ?? 0) == CATEGORY_UNOPENED;
        foreach (ConsumeItem box in opened)
        {
            // The opened boxes are taken off the local stock here, so later limits no longer count
            // them.
            if (UserDataHolder.ItemListUnopenedParts.GetItemData(box.itemId, box.rarity) is { } owned)
            {
                owned.quantity -= box.consumeQuantity;
                UserDataHolder.ItemListUnopenedParts.SetItemData(owned);
            }
            info.ConsumeItemInfoList.RemoveAll(chosen =>
                chosen.SimpleItem is { } item && item.itemId == box.itemId && item.rarity == box.rarity
            );
            m_select_item.OrNull()?.GetItemInfo(box.itemId, box.rarity)?.SetFlagCheck(false);
        }
        for (int i = 0; i < parts.Count; i++)
        {
            Item part = parts[i];
            part.quantity = 1;
            UserDataHolder.ItemListParts.SetItemData(part);
            // For a body the limit is at most 1, so no count dialog opens and the list is settled
            // when this call returns.
            selectConsumeItemTradition(
                new ItemInfo(
                    part.instanceItemId,
                    part.itemId,
                    part.rarity,
                    PitOf(part.instanceItemId),
                    GetAwakenedSkillRank(part),
                    flag_check: false
                )
            );
            // New entries land at the end, so they are moved forward if a box stood first: [box,
            // A] becomes [A], then [A, P], and with i = 0 finally [P, A]. The check of i against
            // the count before removal keeps the insert within the shortened list.
            if (!comes_first || info.GetConsumeItem(part.instanceItemId, 0, 0) is not { } chosen || i >= info.ConsumeItemInfoList!.Count)
                continue;
            info.ConsumeItemInfoList.Remove(chosen);
            info.ConsumeItemInfoList.Insert(i, chosen);
        }
    }
}
