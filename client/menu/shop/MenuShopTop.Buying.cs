using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

// From a tap on an offer to the item in the player's hands.
public sealed partial class MenuShopTop
{
    private const int MOST_AT_ONCE = 99;

    private ShopContents? FindOffer(int contents_id) =>
        contents_id < 0 ? null : FindCategory()?.shopContentsList.Find(offer => offer.contentsId == contents_id);
    internal static int MostOf(ShopContents offer) => offer.contentsLimit < 0 ? MOST_AT_ONCE : offer.contentsLimit - offer.buyCount;

    /// <param name="limit_unixtime">When the offer ends; 0 for offers without an end.</param>
    public void OnClickedButtonItem(int contents_id, long limit_unixtime)
    {
        if (m_manager == null) return;
        if (LineUp.GetAutoUpdateTime() is not { } next || TimeUtility.GetNowUnixTime() >= next)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", () => ReadOffersAgain(ShowNewOffers), flag_error_se: true);
            return;
        }
        if (limit_unixtime > 0 && MenuUtility.GetLeftLimitSecond(limit_unixtime) <= 0)
        {
            ReadOffersAgain(() =>
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", flag_error_se: true);
                ShowNewOffers();
            });
            return;
        }
        if (FindOffer(contents_id) is not { } offer || !HasLeft(offer) || offer.itemList?.FirstOrDefault() is not { itemId: >= 1 } first)
            return;
        MenuUtility.SetDirty(first.itemId);
        MenuUtility.WaitSynchronizeItem(m_scene_object, ItemID.GetCategory(first.itemId), false, () => Buy(offer, 1));
    }

    public void OnClickedButtonDetail(int contents_id)
    {
        if (m_manager == null || FindOffer(contents_id) is not { } offer) return;
        CreateConfirmDialogItemList(offer.contentsName, offer.itemList);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    private void ReadOffersAgain(Action on_finished)
    {
        LineUp.SetDirty();
        m_manager!.RequestShopLineup(on_finished);
    }

    private void ShowNewOffers()
    {
        Say(SITUATION_UPDATE);
        setupCategory();
        updateViewList();
    }

    private void Buy(ShopContents offer, int count)
    {
        if (offer.itemList?.FirstOrDefault() is null) return;
        if (offer.contentsLimit >= 0 && MostOf(offer) < 2) ConfirmBuy(offer, 1, null);
        else CreateMultiBuyDialog(offer.contentsName, offer.itemList, offer.consumeItem, MostOf(offer), count,
            chosen => ConfirmBuy(offer, chosen, has_bought =>
        {
            if (!has_bought) Buy(offer, chosen);
        }));
    }

    private void ConfirmBuy(ShopContents offer, int count, Action<bool>? on_finished) =>
        CreateConfirmDialogBuy(offer.contentsName, offer.itemList, offer.consumeItem, MostOf(offer), count, (buys, opens) =>
    {
        if (!buys || m_manager == null || offer.itemList is not { Count: > 0 })
        {
            on_finished?.Invoke(false);
            return;
        }
        List<ConsumeItem> wrapped = opens ? ToOpen(offer, count) : [];
        if (wrapped.Count == 0) m_manager!.RequestBuyContents(offer.templateContentsId, m_select_category, count, Bought);
        else if (MenuUtility.CheckOpenQivCount(wrapped, () => on_finished?.Invoke(false)))
            m_manager!.RequestBuyContentsAndOpenedParts(offer.templateContentsId, m_select_category, count, Bought);

        void Bought(List<SimpleItem>? received)
        {
            if (received is null) on_finished?.Invoke(false);
            else OnBought(offer, count, received, () => on_finished?.Invoke(true));
        }
    });

    /// <summary>Parts are only opened when there is nothing else in the offer.</summary>
    internal static List<ConsumeItem> ToOpen(ShopContents offer, int count) =>
        offer.itemList.Exists(static item => ItemID.GetCategory(item.itemId) != Definitions.Item.CATEGORY_UNOPENED) ? []
            : [.. offer.itemList.Select(item => new ConsumeItem { itemId = item.itemId, rarity = item.rarity,
                consumeQuantity = count * item.quantity })];

    private void OnBought(ShopContents offer, int count, List<SimpleItem> received, Action on_finished)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Shop_Buy_Decide);
        offer.buyCount += count;
        MenuUtility.SetDirty(Definitions.Item.MONEY_STAR_COIN);
        MenuUtility.SetDirty(Definitions.Item.MONEY_COIN);
        foreach (SimpleItem item in received) MenuUtility.SetDirty(item.itemId);
        MenuUtility.WaitSynchronizeAllIfNeeds(() =>
        {
            if (this == null) return;
            Say(SITUATION_BUY, [offer.consumeItem?.itemId is Definitions.Item.MONEY_STAR_COIN or Definitions.Item.MONEY_FREE_STAR_COIN
                ? SITUATION_CONFIRM_BUY_MONEY : SITUATION_CONFIRM_BUY_FREE_MONEY]);
            if (!HasLeft(offer) && LineUp.GetPopContontsIdList().Exists(pop => pop.contentsId == offer.templateContentsId))
                ReadOffersAgain(() =>
                {
                    setupCategory();
                    updateViewList();
                    on_finished();
                });
            else
            {
                on_finished();
                updateViewList();
            }
        });
    }
}
