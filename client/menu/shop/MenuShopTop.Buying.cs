/*
 * Takes an offer from the tap to the received items. OnClickedButtonItem first makes sure the
 * line-up and the offer are still current, fetches the player's stock of the item, and lets Buy
 * start a Purchase. That dialog works through callbacks: it asks how many can be had, sends one of
 * the two requests, rereads the offers when needed and reports to OnBought. OnBought books the
 * count locally, synchronizes what changed and redraws the list.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

// From a tap on an offer to the item in the player's hands.
public sealed partial class MenuShopTop
{
    /// <summary>
    /// The most in a single purchase when the offer itself sets no limit.
    /// </summary>
    private const int MOST_AT_ONCE = 99;

    /// <summary>
    /// A negative id stands for no offer. The search covers the category that FindCategory returns,
    /// not the whole line-up.
    /// </summary>
    private ShopContents? FindOffer(int contents_id) =>
        contents_id < 0 ? null : FindCategory()?.shopContentsList.Find(offer => offer.contentsId == contents_id);

    /// <summary>
    /// A limit of 5 with 2 bought leaves 3; a negative limit gives MOST_AT_ONCE, however many were
    /// bought.
    /// </summary>
    internal static int MostOf(ShopContents offer) => offer.contentsLimit < 0 ? MOST_AT_ONCE : offer.contentsLimit - offer.buyCount;

    /// <param name="limit_unixtime">When the offer ends; 0 for offers without an end.</param>
    public void OnClickedButtonItem(int contents_id, long limit_unixtime)
    {
        if (m_manager == null)
            return;
        // The whole line-up is out of date, or has no refresh time: nothing can be bought from it,
        // and it is read again once the message is closed.
        if (LineUp.GetAutoUpdateTime() is not { } next || TimeUtility.GetNowUnixTime() >= next)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", () => ReadOffersAgain(ShowNewOffers), flag_error_se: true);
            return;
        }
        // The line-up still holds but this offer has run out. Here the reading comes first, and
        // the message follows with the new list.
        if (limit_unixtime > 0 && MenuUtility.GetLeftLimitSecond(limit_unixtime) <= 0)
        {
            ReadOffersAgain(() =>
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", flag_error_se: true);
                ShowNewOffers();
            });
            return;
        }
        // An offer that is gone, sold out or without a real item ignores the tap.
        if (FindOffer(contents_id) is not { } offer || !HasLeft(offer) || offer.itemList?.FirstOrDefault() is not { itemId: >= 1 } first)
            return;
        // Only this item is marked stale, which is why the wait is told not to mark its category.
        // The purchase begins once the stock is up to date.
        MenuUtility.SetDirty(first.itemId);
        MenuUtility.WaitSynchronizeItem(m_scene_object, ItemID.GetCategory(first.itemId), flag_set_dirty: false, () => Buy(offer));
    }

    public void OnClickedButtonDetail(int contents_id)
    {
        if (m_manager == null || FindOffer(contents_id) is not { } offer)
            return;
        ShowContents(offer.contentsName, offer.itemList);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>
    /// The table has to be marked stale before the request, or it would count as current.
    /// on_finished runs after an error too, and then finds the old offers.
    /// </summary>
    private void ReadOffersAgain(Action on_finished)
    {
        LineUp.SetDirty();
        m_manager!.RequestShopLineup(on_finished);
    }

    /// <summary>
    /// The message is said only if the next refresh lies ahead; a missing time compares as false.
    /// Categories are set up before the list that is drawn from them.
    /// </summary>
    private void ShowNewOffers()
    {
        if (TimeUtility.GetNowUnixTime() < LineUp.GetAutoUpdateTime()) // else they couldn't be read
            Say(SITUATION_UPDATE);
        setupCategory();
        updateViewList();
        ScrollToTop();
    }

    /// <summary>
    /// Most looks the offer up anew at each call, so purchases and rereads count; null tells the
    /// dialog that the offer is gone or its price has changed.
    /// </summary>
    private void Buy(ShopContents offer) =>
        new Purchase
        {
            Scene = m_scene_object,
            Title = offer.contentsName,
            Items = offer.itemList,
            Price = offer.consumeItem,
            Most = () => Find(offer) is { } now ? MostOf(now) : null,
            Buy = (count, on_answer) => m_manager!.RequestBuyContents(offer.templateContentsId, m_select_category, count, on_answer),
            BuyAndOpen = (count, on_answer) =>
                m_manager!.RequestBuyContentsAndOpenedParts(offer.templateContentsId, m_select_category, count, on_answer),
            OnBought = (count, received) => OnBought(offer, count, received),
            ReadAgain = then =>
                ReadOffersAgain(() =>
                {
                    // The list behind the dialog is redrawn before the dialog goes on.
                    updateViewList();
                    then();
                }),
        }.Begin();

    /// <summary>The same offer as it is now. New ones are numbered anew.</summary>
    private static ShopContents? Find(ShopContents offer) =>
        LineUp
            .GetLineUp()
            .SelectMany(static category => category.shopContentsList)
            .FirstOrDefault(now =>
                now.contentsId == offer.contentsId
                && now.templateContentsId == offer.templateContentsId
                && now.consumeItem?.quantity == offer.consumeItem?.quantity
            );

    /// <summary>
    /// Raising buyCount here lets HasLeft and MostOf count the purchase without a new reading: with
    /// a limit of 3 and 1 bought, buying 2 leaves 0.
    /// </summary>
    private void OnBought(ShopContents offer, int count, List<SimpleItem> received)
    {
        (FindOffer(offer.contentsId) ?? offer).buyCount += count; // new offers may have been read while the dialog stood open
        // Both currencies and all received items are marked before the single wait below, so that
        // it covers them together.
        MenuUtility.SetDirty(Definitions.Item.MONEY_STAR_COIN);
        MenuUtility.SetDirty(Definitions.Item.MONEY_COIN);
        foreach (SimpleItem item in received)
            MenuUtility.SetDirty(item.itemId);
        MenuUtility.WaitSynchronizeAllIfNeeds(() =>
        {
            // The screen may have been closed during the wait.
            if (this == null)
                return;
            Say(
                SITUATION_BUY,
                [
                    offer.consumeItem?.itemId is Definitions.Item.MONEY_STAR_COIN or Definitions.Item.MONEY_FREE_STAR_COIN
                        ? SITUATION_CONFIRM_BUY_MONEY
                        : SITUATION_CONFIRM_BUY_FREE_MONEY,
                ]
            );
            // Pop contents are listed by template id, hence the comparison of unlike names. When
            // such an offer sells out the line-up is read again and the categories rebuilt;
            // otherwise the local count is enough for a redraw.
            if (!HasLeft(offer) && LineUp.GetPopContontsIdList().Exists(pop => pop.contentsId == offer.templateContentsId))
                ReadOffersAgain(() =>
                {
                    setupCategory();
                    updateViewList();
                });
            else
                updateViewList();
        });
    }
}
