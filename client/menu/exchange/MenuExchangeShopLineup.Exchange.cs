using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// One exchange: how many, sure, sent, and what the player has then.
public sealed partial class MenuExchangeShopLineup
{
    private const int UNLIMITED = 99;

    private static int MaximumOf(ExchangeContents contents) => IsLimited(contents) ? LeftOf(contents) : UNLIMITED;

    private void Select(ExchangeContents contents)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (MaximumOf(contents) > 0) Choose(contents, 1);
    }

    private void Choose(ExchangeContents contents, int quantity)
    {
        if (contents.contentsItemList is not [{ } first, ..] || contents.consumeItem is null) return;
        MenuUtility.WaitSynchronizeItem(m_scene_object, ItemID.GetCategory(first.itemId), false, () =>
        {
            int affordable = MenuUtility.GetConsumeItemCount(contents.consumeItem.itemId) / Math.Max(1, contents.consumeItem.quantity),
            most = Math.Min(MaximumOf(contents), affordable);
            if (most > 1)
                MenuShopTop.CreateMultiBuyDialog(contents.name, contents.contentsItemList, contents.consumeItem, most, quantity,
                chosen => Confirm(contents, chosen, () => Choose(contents, chosen)));
            else Confirm(contents, 1, null);
        });
    }

    /// <param name="on_failed">The question of how many comes again.</param>
    private void Confirm(ExchangeContents contents, int quantity, Action? on_failed) =>
        MenuShopTop.CreateConfirmDialogBuy(contents.name, contents.contentsItemList, contents.consumeItem, MaximumOf(contents), quantity,
        (buys, opens) =>
        {
            if (buys) Send(contents, quantity, opens, on_failed);
            else on_failed?.Invoke();
        });

    private void Send(ExchangeContents contents, int quantity, bool opens, Action? on_failed)
    {
        if (!opens || !contents.contentsItemList.TrueForAll(static item => ItemID.GetCategory(item.itemId) == CATEGORY_UNOPENED))
        {
            m_manager.RequestExchangeExchangeContents(contents.contentsId, quantity, Receive);
            return;
        }
        List<ConsumeItem> boxes = [.. contents.contentsItemList.Select(item =>
            new ConsumeItem { itemId = item.itemId, rarity = item.rarity, consumeQuantity = item.quantity * quantity })];
        MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_PARTS, false, () =>
        {
            if (MenuUtility.CheckOpenQivCount(boxes, on_failed))
                m_manager.RequestExchangeExchangeContentsAndOpenedParts(contents.contentsId, quantity, Receive);
        });

        void Receive(List<SimpleItem>? added)
        {
            if (added is null) on_failed?.Invoke();
            else Finish(contents, quantity, added);
        }
    }

    private void Finish(ExchangeContents contents, int quantity, List<SimpleItem> added)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Shop_Buy_Decide);
        contents.exchangeCount += quantity;
        MenuUtility.SetDirty(contents.consumeItem!.itemId);
        added.ForEach(MenuUtility.SetDirtyForItem);
        Fetch(static needs =>
        {
            UserDataHolder.ItemList.SynchronizeAllIfNeeds();
            needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
        }, UpdateView);
    }
}
