/*
 * Lets the player pay to replace the shop's offers. OnClickedButtonChange asks first, in a dialog
 * that holds a MenuShopChange table of the costs step by step, and keeps the price and refresh
 * time it showed. After a yes, ChangeOffers reads the line-up again and sends the request only if
 * both still match. Either way the new offers are shown once the player's money has been
 * synchronized.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What each change of offers costs today, and which one comes next.</summary>
public sealed class MenuShopChange : Component
{
    public const string TEMPLATE_PATH = "Menu/Shop/MenuShopChange";

    public sealed record Arg(List<ShopUpdateConsumeItem> CostList, RectTransform? Parent);

    /// <summary>
    /// The three arrays run in parallel: index i is row i of the table and entry i of CostList.
    /// </summary>
    [SceneData]
    private Label[] m_text_count = [];

    [SceneData]
    private Label[] m_text_cost = [];

    [SceneData]
    private GameObject[] m_obj_current = [];
    private Arg? m_arg;

    public static MenuShopChange? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuShopChange>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.updateView();
        return made;
    }

    private void updateView()
    {
        if (m_arg is not { CostList: { } costs })
            return;
        // m_text_count sets the number of rows. With 5 rows and 3 costs the last two are hidden;
        // costs beyond the rows are not shown.
        for (int i = 0; i < m_text_count.Length; i++)
        {
            ShopUpdateConsumeItem? cost = costs.ElementAtOrDefault(i);
            m_text_count[i].GameObject.SetActive(cost is not null);
            // The cost labels and marks may be fewer than the rows, so each array is checked
            // against its own length.
            if (i < m_text_cost.Length)
                m_text_cost[i].GameObject.SetActive(cost is not null);
            // False for a missing cost as well, which clears the mark on unused rows.
            if (i < m_obj_current.Length)
                m_obj_current[i].SetActive(cost is { next: true });
            if (cost is null)
                continue;
            m_text_count[i].Text = cost.updateCount.ToString();
            if (i < m_text_cost.Length)
                m_text_cost[i].Text = cost.quantity.ToCommaString();
        }
    }
}

public sealed partial class MenuShopTop
{
    /// <summary>New offers now, for a price that grows with every change of the day.</summary>
    public void OnClickedButtonChange()
    {
        if (m_manager == null || LineUp.GetUpdateConsumeItem() is not { } price)
            return;
        // A negative quantity is no price: no change is to be had, so the player gets a message
        // and no question.
        if (price.quantity < 0)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_ERROR_CHANGE_LIST_COUNT");
            return;
        }
        // Taken before the dialog opens. Read only after the answer, it could already be the time
        // of newer offers, and ChangeOffers would have nothing to compare with.
        long? next = LineUp.GetAutoUpdateTime();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        if (
            MenuUtility.InstantiateSelectDialog(TITLE, "TEXT_ID_OK", () => ChangeOffers(price, next), "TEXT_ID_CANCEL", on_sub: null)
            is not { } dialog
        )
            return;
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(TextTable.GetText("TEXT_ID_CONFIRM_SHOP_LIST_UPDATE", price.quantity.ToCommaString()), flag_center: true)
            )
        );
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_CONFIRM_SHOP_LIST_UPDATE_DESCRIPTION", flag_center: true)));
        // The table is left out when there are no steps to list.
        if (LineUp.GetUpdateConsumeItemList() is { Count: > 0 } costs)
            dialog.AddPartsObj(MenuShopChange.Instantiate(new MenuShopChange.Arg(costs, Parent: null)));
        dialog.AddPartsObj(GetCoin.Instantiate(new GetCoin.Arg("TEXT_ID_UPDATE_FEE", price.itemId, price.quantity)));
        MenuUtility.ShowPayable(dialog, price.itemId, price.quantity);
    }

    /// <summary>The offers are read once more first: after a change on another device the next one costs more than the player was
    /// asked for, and nobody pays to lose offers that came by themselves behind the question.</summary>
    private void ChangeOffers(SimpleItem price, long? next)
    {
        // When the money check fails it ends here, with nothing read or requested.
        if (MenuUtility.CheckMoneyItemCount(price.itemId, price.quantity, TITLE))
            ReadOffersAgain(() =>
            {
                // The screen may have been closed while the answer was under way.
                if (IsDestroyed)
                    return;
                // Asked at 100 and now 200, or with a refresh time that has moved on, nothing is
                // paid: the player is told and then sees the current offers. A price that has
                // vanished differs too.
                if (LineUp.GetUpdateConsumeItem()?.quantity != price.quantity || LineUp.GetAutoUpdateTime() != next)
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", ShowChange, flag_error_se: true);
                else
                    m_manager!.RequestUpdateLineup(has_changed =>
                    {
                        // A refused change leaves the screen as it was.
                        if (has_changed)
                            ShowChange();
                    });
            });

        // Money is marked stale and fetched before the offers are drawn, because plates pale by
        // what the player holds.
        void ShowChange() =>
            MenuUtility.WaitSynchronizeItem(m_scene_object, Definitions.Item.CATEGORY_MONEY, flag_set_dirty: true, ShowNewOffers);
    }
}
