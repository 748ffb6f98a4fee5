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

    public void Initialize(MenuPvpManager manager, Action end)
    {
        m_pvp_manager = manager;
        MenuPvpRivalManager.UpdateGekisouTicketCount(end);
    }

    public void Clear() => m_pvp_manager = null;

    public void UseTicket(Action<UseTicketResult> on_answered)
    {
        if (m_pvp_manager?.pvpRivalManager is not { } rivals)
            return;
        int owned = MenuPvpRivalManager.GetGekisouTicketCount();
        if (rivals.freeEntryCount >= 1 || rivals.responseRivalList?.pvpInfo?.revengeCount >= 1)
            on_answered(UseTicketResult.Success);
        else if (owned < 1)
            MenuUtility.InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_PVP_SCOUT_NO_DIALOG_DESCRIPTION"),
                buys =>
                {
                    on_answered(buys ? UseTicketResult.MoveShop : UseTicketResult.Cancel);
                    if (buys)
                        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Pvp, prev_manager: null);
                },
                TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET")
            );
        else
        {
            SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET_QUESTION"),
                agrees =>
                {
                    if (agrees)
                        MenuPvpRivalManager.SetDirtyGetkisouTicketCount();
                    on_answered(agrees ? UseTicketResult.Success : UseTicketResult.Cancel);
                },
                TextTable.GetText("TEXT_ID_PVP_RUNFAST_TICKET")
            );
            dialog?.AddPartsObj(
                PossessionLayout.Instantiate(new PossessionLayout.Arg("TEXT_ID_POSSESSION", PvpItemId.GekisouTicket, owned, owned - 1))
            );
        }
    }
}
