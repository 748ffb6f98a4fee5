/*
 * Carries one exchange from the chosen plate to the refreshed list. Select checks the contents and
 * begins a Purchase, whose callbacks lead back here: the requests go out through m_manager, and
 * Finish books the result and redraws. ReadAgain replaces the lineup's objects, so older contents
 * are matched to the new ones by id in Find.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// One exchange: how many, sure, sent, and what the player has then.
public sealed partial class MenuExchangeShopLineup
{
    private const int UNLIMITED = 99;

    /// <summary>
    /// A limit of 5 with 3 exchanged gives 2; below 1, Select does nothing.
    /// </summary>
    private static int MaximumOf(ExchangeContents contents) => IsLimited(contents) ? LeftOf(contents) : UNLIMITED;

    private void Select(ExchangeContents contents)
    {
        // Finish relies on this check, as it reads the first item and the price without testing
        // them again.
        if (MaximumOf(contents) < 1 || contents.contentsItemList is not [{ } first, ..] || contents.consumeItem is not { } price)
            return;
        // Most is worked out at each call: 7 left, 25 owned and a price of 10 give min(7, 2) = 2.
        // A price below 1 divides by 1, and contents gone from the lineup give null.
        MenuUtility.WaitSynchronizeItem(m_scene_object, ItemID.GetCategory(first.itemId), flag_set_dirty: false, () => new Purchase
            {
                Scene = m_scene_object,
                Title = contents.name,
                Items = contents.contentsItemList,
                Price = price,
                Most = () =>
                    Find(contents) is { } now
                        ? Math.Min(MaximumOf(now), MenuUtility.GetConsumeItemCount(price.itemId) / Math.Max(1, price.quantity))
                        : null,
                Buy = (count, on_answer) => m_manager.RequestExchangeExchangeContents(contents.contentsId, count, on_answer),
                BuyAndOpen = (count, on_answer) =>
                    m_manager.RequestExchangeExchangeContentsAndOpenedParts(contents.contentsId, count, on_answer),
                OnBought = (count, added) => Finish(contents, count, added),
                ReadAgain = ReadAgain,
            }.Begin());
    }

    /// <summary>A dialog may stand open while the stock is read anew.</summary>
    private ExchangeContents? Find(ExchangeContents contents) =>
        m_manager.LineupExchangeLineup.Find(now => now.contentsId == contents.contentsId);

    private void ReadAgain(Action? on_read = null) =>
        Fetch(
            needs =>
            {
                needs.Answer(done => m_manager.RequestExchangeLineup(m_select_category, done));
                needs.Then(() =>
                {
                    UserDataHolder.ItemList.SynchronizeAllIfNeeds();
                    needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
                });
            },
            () =>
            {
                UpdateView();
                on_read?.Invoke();
            },
            on_read
        );

    private void Finish(ExchangeContents contents, int quantity, List<SimpleItem> added)
    {
        (Find(contents) ?? contents).exchangeCount += quantity;
        // Other contents with the same first item lose their new mark too; those without items
        // compare null with an id and keep it.
        foreach (ExchangeContents one in m_manager.LineupExchangeLineup)
            one.isNew &= one.contentsItemList.FirstOrDefault()?.itemId != contents.contentsItemList[0].itemId;
        // Marked before the Fetch below, whose synchronization is to take in what was paid and
        // gained.
        MenuUtility.SetDirty(contents.consumeItem!.itemId);
        added.ForEach(MenuUtility.SetDirtyForItem);
        Fetch(
            static needs =>
            {
                UserDataHolder.ItemList.SynchronizeAllIfNeeds();
                needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
            },
            UpdateView
        );
    }
}
