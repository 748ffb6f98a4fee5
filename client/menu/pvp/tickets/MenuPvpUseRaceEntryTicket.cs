/*
 * Decides whether a race may start, and asks the player when it would cost a ticket. UseTicket
 * first looks at free entries and revenges, then asks the server afresh, and turns to AskForTicket
 * if there is still nothing free. Initialize has to come first, as it supplies the manager from
 * which both the rivals and the season are read. The ticket itself is not spent here: Success
 * tells the caller to go ahead.
 */
namespace Tavrin.Client.Menu;

/// <summary>Asks before a race costs a ticket. The day's first races and revenges are free.</summary>
public sealed class MenuPvpUseRaceEntryTicket
{
    public enum UseTicketResult
    {
        Success,
        MoveShop,
        Cancel,
    }

    private MenuPvpManager? m_pvp_manager;

    /// <summary>
    /// The callback goes on to the count update, so a caller can wait with UseTicket until the
    /// number of tickets is there.
    /// </summary>
    public void Initialize(MenuPvpManager manager, Action end)
    {
        m_pvp_manager = manager;
        MenuPvpRivalManager.UpdateGekisouTicketCount(end);
    }

    public void Clear() => m_pvp_manager = null;

    public void UseTicket(Action<UseTicketResult> on_answered)
    {
        if (m_pvp_manager is not { pvpRivalManager: var rivals, pvpInfoManager: var season })
            return;
        // One free entry or one revenge is enough, and no question is asked. A missing rival list
        // makes the comparison false, so it counts as no revenge.
        if (rivals.freeEntryCount >= 1 || rivals.responseRivalList?.pvpInfo?.revengeCount >= 1)
            on_answered(UseTicketResult.Success);
        else
            // Who waits at this screen for the new day has free races again.
            rivals.RequestReadyRace(season.currentPvpSeasonId, is_known =>
            {
                // A failed request ends as Cancel, so no ticket is offered on a count that may be
                // out of date.
                if (!is_known)
                    on_answered(UseTicketResult.Cancel);
                else if (rivals.freeEntryCount >= 1)
                    on_answered(UseTicketResult.Success);
                else
                    AskForTicket(on_answered);
            });
    }

    private static void AskForTicket(Action<UseTicketResult> on_answered)
    {
        int owned = MenuPvpRivalManager.GetGekisouTicketCount();
        if (owned < 1)
            MenuUtility
                .InstantiateMessageBoxYesNo(
                    TextTable.GetText("TEXT_ID_PVP_SCOUT_NO_DIALOG_DESCRIPTION"),
                    buys =>
                    {
                        // The caller hears the answer before the scene changes, while its own
                        // screen is still there.
                        on_answered(buys ? UseTicketResult.MoveShop : UseTicketResult.Cancel);
                        if (buys)
                            MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Pvp, prev_manager: null);
                    },
                    TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET")
                )
                ?.TakeReturn();
        else
        {
            SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET_QUESTION"),
                agrees =>
                {
                    // The count is marked as outdated before the caller goes on to the race that
                    // will use up a ticket.
                    if (agrees)
                        MenuPvpRivalManager.SetDirtyGetkisouTicketCount();
                    on_answered(agrees ? UseTicketResult.Success : UseTicketResult.Cancel);
                },
                TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET")
            );
            // Shows the number before and after, for instance 3 and 2. The branch guarantees at
            // least one ticket, so the second number does not fall below 0.
            dialog?.AddPartsObj(
                PossessionLayout.Instantiate(new PossessionLayout.Arg("TEXT_ID_POSSESSION", PvpItemId.GekisouTicket, owned, owned - 1))
            );
        }
    }
}
