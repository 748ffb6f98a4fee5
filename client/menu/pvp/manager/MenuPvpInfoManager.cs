/*
 * Asks the server for the current season and keeps the answer until Clear, so that later calls
 * return at once. When the answer names an ended season that waits for confirmation, the result of
 * that season is fetched before the caller is called back. Requests go through the scene object of
 * the MenuPvpManager; without a living one they end at once, with nothing new stored.
 */
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>The season: where it stands, and results that the player has yet to see.</summary>
public sealed class MenuPvpInfoManager(MenuPvpManager pvp_manager)
{
    /// <summary>
    /// The server's number is cast straight to this, so the order counts: 0 is None, 3 is
    /// Aggregate.
    /// </summary>
    public enum PvpStatus
    {
        None,
        Start,
        Open,
        Aggregate,
    }

    public ApiTavrinResponsePvpInfo? responsePvpInfo { get; private set; }
    public ApiTavrinResponsePvpResult? responseCurrentSeasonPvpResult { get; private set; }

    /// <summary>Of a season that has ended.</summary>
    public ApiTavrinResponsePvpResult? responsePvpResult { get; private set; }

    /// <summary>The player looks at something from the record of an ended season, and comes back to it.</summary>
    public bool backToBattleRecordFlg { get; private set; }

    public PvpStatus pvpStatus => (PvpStatus)(responsePvpInfo?.pvpStatus ?? 0);
    public int currentPvpSeasonId => responsePvpInfo?.pvpSeasonId ?? 0;

    public void SetBackFromBattleRecordFlg(bool flg) => backToBattleRecordFlg = flg;

    /// <summary>
    /// With responsePvpInfo gone, the next RequestPvpInfoAndPvpResult on a living scene asks again,
    /// and drops the current season's result too.
    /// </summary>
    public void Clear() => (responsePvpInfo, responsePvpResult, backToBattleRecordFlg) = (null, null, false);

    public void RequestPvpInfoAndPvpResult(Action? end)
    {
        if (responsePvpInfo is not null || !pvp_manager.sceneObject.IsAlive())
        {
            end?.Invoke();
            return;
        }
        responseCurrentSeasonPvpResult = null;
        responsePvpResult = null;
        pvp_manager.sceneObject.Send(Api.PvpInfo, new(), info =>
        {
            // Stored first, because pvpStatus in the next condition reads it.
            responsePvpInfo = info;
            // One season is fetched at a time: with [11, 12] and status Open, 11 is asked for.
            // During Aggregate no result is requested.
            if (info?.requiredConfirmPvpSeasonIdList is [var ended, ..] && pvpStatus is PvpStatus.None or PvpStatus.Start or PvpStatus.Open)
                RequestResultSeasonResultPvpResult(ended, end);
            else
                end?.Invoke();
        });
    }

    public void RequestResultSeasonResultPvpResult(int pvpseasonid, Action? end) => Ask(pvpseasonid, result =>
        {
            responsePvpResult = result;
            end?.Invoke();
        });

    public void RequestCurrentSeasonResultPvpResult(Action? end)
    {
        if (responseCurrentSeasonPvpResult is not null)
            end?.Invoke();
        else
            Ask(currentPvpSeasonId, result =>
            {
                responseCurrentSeasonPvpResult = result;
                end?.Invoke();
            });
    }

    private void Ask(int season, Action<ApiTavrinResponsePvpResult?> answered)
    {
        if (!pvp_manager.sceneObject.IsAlive())
            answered(null);
        else
            pvp_manager.sceneObject.Send(Api.PvpResult, new() { pvpSeasonId = season }, answered);
    }
}
