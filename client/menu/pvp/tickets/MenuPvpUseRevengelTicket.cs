/*
 * Asks whether a revenge ticket should be used, or, with none left, whether the player wants to
 * buy one. The choice is noted on the MenuPvpResultManager and then reported through the callback.
 * Initialize supplies the manager and refreshes the count; after Clear, UseTicket answers Failure.
 * The shop is not opened here, so the caller has to act on MoveShop.
 */
namespace Tavrin.Client.Menu;

/// <summary>Asks before a ticket goes for a second try against the same rival.</summary>
public sealed class MenuPvpUseRevengelTicket
{
    public enum UseTicketResult
    {
        Success,
        Cancel,
        Failure,
        MoveShop,
    }

    private MenuPvpManager? m_pvp_manager;

    /// <summary>Calls back when the number of tickets is known.</summary>
    public void Initialize(MenuPvpManager manager, Action end)
    {
        m_pvp_manager = manager;
        MenuPvpResultManager.UpdateRevengeTicketCount(end);
    }

    public void Clear() => m_pvp_manager = null;

    public void UseTicket(Action<UseTicketResult> on_answered)
    {
        if (m_pvp_manager?.pvpResultManager is not { } result)
        {
            on_answered(UseTicketResult.Failure);
            return;
        }
        // Read once and captured, so that text, answer and layout agree on the same number while
        // the dialog is open.
        int owned = MenuPvpResultManager.GetRevengeTicketCount();
        string title = TextTable.GetText("TEXT_ID_PVP_REVENGE_NO_DIALOG_TITLE");
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            TextTable.GetText(owned < 1 ? "TEXT_ID_PVP_REVENGE_NO_DIALOG_DESCRIPTION" : "TEXT_ID_PVP_REVENGE_DIALOG_DESCRIPTION"),
            agrees =>
            {
                // With no ticket, a refusal is written too and resets the wish to buy. With a
                // ticket, the use flag is touched on a yes and left alone on a no. Both are set
                // before the callback, which may already read them.
                if (owned < 1)
                    result.SetBuyRevengeTicketFlg(agrees);
                else if (agrees)
                    result.SetUseRevengeTicket(true);
                // A yes means MoveShop with 0 tickets and Success with 2; a no is Cancel in both
                // cases.
                on_answered(
                    !agrees ? UseTicketResult.Cancel
                    : owned < 1 ? UseTicketResult.MoveShop
                    : UseTicketResult.Success
                );
            },
            title
        );
        if (owned >= 1)
            dialog?.AddPartsObj(
                PossessionLayout.Instantiate(new PossessionLayout.Arg("TEXT_ID_POSSESSION", PvpItemId.RevengeFlag, owned, owned - 1))
            );
        else
            dialog?.TakeReturn();
    }
}
