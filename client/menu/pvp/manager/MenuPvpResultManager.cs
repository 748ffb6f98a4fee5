using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What one battle brings back from the race to the menus.</summary>
public sealed class MenuPvpResultManager(MenuPvpManager pvp_manager)
{
    public ApiTavrinResponseRacePvpResultInfo? responseRaceResultInfo { get; private set; }
    public ApiTavrinResponseRacePvpConsentRace? responseConsentRace { get; private set; }

    /// <summary>A revenge was paid for: the way back leads straight into it.</summary>
    public bool useRevengeTicketFlg { get; private set; }

    /// <summary>There was no ticket: the way back leads to the shop.</summary>
    public bool buyRevengeTicketFlg { get; private set; }
    public bool inRaceSkipFlg { get; private set; }

    /// <summary>The streak with this win; 0 when there is none to speak of.</summary>
    public int resultWinsCount =>
        responseRaceResultInfo?.myPosition == 1
        && pvp_manager.pvpCourseManager.responseCourseList?.pvpInfo?.consecutiveWins is >= 1 and var before
            ? before + 1
            : 0;

    public void SetResponsePvpRaceResultInfo(ApiTavrinResponseRacePvpResultInfo? response) => responseRaceResultInfo = response;

    /// <summary>Several windows tell what it has changed, and the game may be closed at any of them.</summary>
    public void SetResponsePvpRaceConsentRace(ApiTavrinResponseRacePvpConsentRace? response)
    {
        responseConsentRace = response;
        if (response?.addExpPointInfo is { } exp && exp.level > exp.oldLevel)
            ExpGetDialog.Remember(exp);
        if (response is { pvpOldInfo: { } before, pvpInfo: { } after } && after.grade > before.grade)
            RememberPromotion(
                new ApiTavrinResponseRacePvpConsentRace
                {
                    pvpOldInfo = before,
                    pvpInfo = after,
                    addGradeItemList = response.addGradeItemList,
                }
            );
    }

    internal static void RememberPromotion(ApiTavrinResponseRacePvpConsentRace? promotion)
    {
        if (LocalData.GetInstance()?.PvpPromotion != promotion)
            LocalData.Change(settings => settings.PvpPromotion = promotion);
    }

    public void SetInRaceSkip(bool flg) => inRaceSkipFlg = flg;

    public void SetBuyRevengeTicketFlg(bool flg) => buyRevengeTicketFlg = flg;

    public void SetUseRevengeTicket(bool flg)
    {
        useRevengeTicketFlg = true;
        if (flg)
            UserDataHolder.ItemListConsumeItem.SetDirty(PvpItemId.RevengeFlag);
    }

    public void Clear() => (inRaceSkipFlg, useRevengeTicketFlg, responseRaceResultInfo, responseConsentRace) = (false, false, null, null);

    public static int GetRevengeTicketCount() => UserDataHolder.ItemListConsumeItem.GetItemQuantity(PvpItemId.RevengeFlag);

    public static void UpdateRevengeTicketCount(Action end) =>
        MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.ItemListConsumeItem, end);

    /// <summary>Where the player stands now. When this race has ended a promotion series, the series is shown once more with it.</summary>
    public PvpInfo GetResultPvpInfo()
    {
        PvpInfo now = responseConsentRace?.pvpInfo ?? new PvpInfo();
        if (responseConsentRace?.pvpOldInfo is not { promotion: not 0 } before || now.promotion != 0)
            return now;
        PvpInfo ended = now.DeepClone()!;
        ended.promotionLog = [.. before.promotionLog, responseConsentRace.raceResult is { position: <= 1, time: >= 0 } ? 1 : 0];
        ended.promotion = before.promotion;
        return ended;
    }
}
