/*
 * Puts the question and reports one of four results. Initialize comes first: it stores the manager
 * and waits for the table from which the tickets are counted. UseTicket then asks either to buy or
 * to use, notes the answer in the shared MenuPvpResultManager and calls back; the change of screen
 * is left to the caller.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>Asks before a ticket goes for a second try against the same rivals.</summary>
public sealed class MenuPvpUseRevengelTicket
{
    public enum UseTicketResult { Success, Cancel, Failure, MoveShop }

    private MenuPvpManager? m_pvp_manager;

    /// <summary>Calls back when the number of tickets is known.</summary>
    public void Initialize(MenuPvpManager manager, Action end)
    {
        m_pvp_manager = manager;
        MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.ItemListConsumeItem, end);
    }

    public void UseTicket(Action<UseTicketResult> on_answered)
    {
        // Before Initialize there is no manager, so the answer is Failure and no question appears.
        if (m_pvp_manager?.pvpResultManager is not { } result) { on_answered(UseTicketResult.Failure); return; }
        string title = TextTable.GetText("TEXT_ID_PVP_REVENGE_NO_DIALOG_TITLE");
        if (MenuPvpResultManager.GetRevengeTicketCount() < 1)
            MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_REVENGE_NO_DIALOG_DESCRIPTION"), buys =>
            {
                // Noted before the callback, so that whoever handles the answer can read it. A no
                // also clears an earlier yes.
                result.SetBuyRevengeTicketFlg(buys);
                on_answered(buys ? UseTicketResult.MoveShop : UseTicketResult.Cancel);
            }, title);
        else
            MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_REVENGE_DIALOG_DESCRIPTION"), uses =>
            {
                if (uses) result.SetUseRevengeTicket(true);
                on_answered(uses ? UseTicketResult.Success : UseTicketResult.Cancel);
            }, title);
    }
}
