using Tavrin.Client.GameData;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>What one battle brings back from the race to the menus.</summary>
public sealed partial class MenuPvpResultManager
{
    public const int REVENGE_TICKET = 51202700;

    public ApiTavrinResponseRacePvpResultInfo? responseRaceResultInfo { get; private set; }
    /// <summary>A revenge was paid for: the way back leads straight into it.</summary>
    public bool useRevengeTicketFlg { get; private set; }
    /// <summary>There was no ticket: the way back leads to the shop.</summary>
    public bool buyRevengeTicketFlg { get; private set; }
    public bool inRaceSkipFlg { get; private set; }
    /// <summary>Wins in a row before this race.</summary>
    public int ConsecutiveWins { get; set; }

    /// <summary>The streak with this win; 0 when there is none to speak of.</summary>
    public int resultWinsCount => responseRaceResultInfo?.myPosition == 1 && ConsecutiveWins >= 1 ? ConsecutiveWins + 1 : 0;

    public void SetResponsePvpRaceResultInfo(ApiTavrinResponseRacePvpResultInfo? response) => responseRaceResultInfo = response;
    public void SetInRaceSkip(bool flg) => inRaceSkipFlg = flg;
    public void SetBuyRevengeTicketFlg(bool flg) => buyRevengeTicketFlg = flg;

    public void SetUseRevengeTicket(bool flg)
    {
        useRevengeTicketFlg = true;
        if (flg) UserDataHolder.ItemListConsumeItem.SetDirty(REVENGE_TICKET);
    }

    public static int GetRevengeTicketCount() => UserDataHolder.ItemListConsumeItem.GetItemQuantity(REVENGE_TICKET);
}
