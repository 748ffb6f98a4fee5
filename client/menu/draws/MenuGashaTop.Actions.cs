/*
 * Answers the keys around the draws and supplies the series logos. The law and odds keys go
 * through OpenPage, which opens the web view scene; the others turn to the manager's log, a dialog
 * built on the spot or the item details. Keys that depend on a campaign read Selected and do
 * nothing, not even a sound, without one. LoadSeriesGashaSprite is static and also serves the card
 * of a drawn item.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Keys beside the draws: log, odds, notices, what is featured.
public sealed partial class MenuGashaTop
{
    public void OnClickedButtonLog()
    {
        if (m_manager is null)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_manager.ShowLog();
    }

    public void OnClickedButtonTransactionLaw() => OpenPage(URLList.Destination.TransactionLaw);

    public void OnClickedButtonSettlementLaw() => OpenPage(URLList.Destination.SettlementLaw);

    /// <summary>The odds of the campaign in front.</summary>
    public void OnClickedButtonRate()
    {
        if (Selected is not { } campaign)
            return;
        // Types 2 and 4 share a page. A type outside 1 to 4 has none, and the key then stays
        // silent.
        URLList.Destination? page = campaign.lotteryType switch
        {
            1 => URLList.Destination.GashaEventSpec,
            2 or 4 => URLList.Destination.GashaSeasonSpec,
            3 => URLList.Destination.GashaSaleSpec,
            _ => null,
        };
        if (page is { } odds)
            OpenPage(odds, campaign.campaignId.ToString(), campaign.contentsDir);
    }

    private void OpenPage(URLList.Destination page, params object?[] parameters)
    {
        // The page comes first and its parameters follow flat: a law page sends one value, the
        // odds send three.
        m_scene_object.OpenScene(SceneID.WebView, [page, .. parameters]);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>All featured parts in a list.</summary>
    public void OnClickedButtonPickup()
    {
        // Selected is tested first, so no dialog is created when there is no campaign to fill it.
        if (
            Selected is not { } campaign
            || MenuUtility.InstantiateSelectDialog("TEXT_ID_GASHA_FEATUER", "TEXT_ID_OK", on_execute: null, text_sub: "", on_sub: null)
                is not { } dialog
        )
            return;
        dialog.AddPartsObj(MenuGashaPopupBalloon.Instantiate(new MenuGashaPopupBalloon.Arg("TEXT_ID_GASHA_PICKUP_BALLOON", Parent: null)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is { } list)
        {
            foreach (PickupItem item in campaign.pickupItemList)
                if (QivPlate.Instantiate(new QivPlate.Arg(item.itemId, item.rarity, 0, 0)) is { } plate)
                    list.AddPlateObj(plate.GameObject);
            dialog.AddPartsObj(list);
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>More about the featured part in front.</summary>
    public void OnClickedButtonItemInfo()
    {
        // The index counts in this same list, since FeaturedOf hands it on unchanged. An empty
        // list ends here.
        if (Selected?.pickupItemList.ElementAtOrDefault(m_select_pickup_index) is not { } item)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
        MenuUtility.OnHoldIconDefault(new MenuUtility.ItemInfo(item.itemId, item.rarity, flag_check: false));
    }

    /// <summary>The tables say which series there are.</summary>
    private static string SeriesLogo(int series) => $"CM_SeriesGasha_{series:D2}";

    /// <summary>The logo of the series that an item comes from, where it has one.</summary>
    public static void LoadSeriesGashaSprite(Image? image, int item_id, Action<bool>? on_finished)
    {
        // A missing image counts as series 0. Either branch reports through on_finished, with true
        // only if a sprite came. Series 7 asks for CM_SeriesGasha_07.
        int series = image == null ? 0 : MenuUtility.GetItemLotterySeriestId(item_id);
        if (series > 0)
            MenuUtility.LoadCommonSprite(image, SeriesLogo(series), sprite => on_finished?.Invoke(sprite is not null));
        else
            BundleSprites.ShowNothing(image, _ => on_finished?.Invoke(false));
    }
}
