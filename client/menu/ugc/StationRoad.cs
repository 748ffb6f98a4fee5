/*
 * Holds what the client knows of the current station and offers the requests and scene changes
 * that build on it. The stock sits in one static field of UgcStationDataStockHolder; the getters
 * of UgcUtility read it and fall back to null or 0 while none is set. The requests go through the
 * active scene and hand their result to a callback as an error code with data. UgcStationMain
 * opens the station's screen either by race or by station id.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a race at a station takes along, and the ways back from it.

/// <summary>What the player has of the current station; screens of stations put their tables in.</summary>
public sealed partial class UgcStationDataStock
{
    public interface IStationTable
    {
        void SetDirty();
        void SetDirtyAll();
    }

    public interface IChallengeTable : IStationTable
    {
        UgcChallenge? UgcChallenge { get; }
        void SaveCompletedSymbolAndWon(int symbol_id, bool is_won);
    }

    public long CurrentStationId { get; set; }
    public ApiTavrinResponseUgcStationHome? HomeBody { get; set; }
    public UgcRaceInfo? CurrentRace { get; set; }
    public IStationTable? RaceSlotList { get; set; }
    public IStationTable? Home { get; set; }
    public IStationTable? StampRallyEventSimple { get; set; }
    public IChallengeTable? ListChallenge { get; set; }
}

public static partial class UgcStationDataStockHolder
{
    private static UgcStationDataStock? s_stock;
    public static UgcStationDataStock? GetInstance() => s_stock;
    public static void SetInstance(UgcStationDataStock? stock) => s_stock = stock;

    /// <summary>A race or its whole station may have gone.</summary>
    public static void SetDirtyRaces()
    {
        // Each table is asked on its own, so one that isn't registered doesn't keep the other from
        // being marked.
        s_stock?.RaceSlotList?.SetDirty();
        s_stock?.Home?.SetDirtyAll();
    }
}

public static partial class UgcUtility
{
    private const int LAPS = 3;

    public static UgcRaceInfo? GetCurrentRaceInfo() => UgcStationDataStockHolder.GetInstance()?.CurrentRace;
    public static long GetCurrentStationid() => UgcStationDataStockHolder.GetInstance()?.CurrentStationId ?? 0;
    public static int GetCurrentSymbolId() => UgcStationDataStockHolder.GetInstance()?.HomeBody?.symbolId ?? 0;

    /// <summary>
    /// A null race still gives a usable RaceInfo, with three laps, empty name and id, and no
    /// course.
    /// </summary>
    public static RaceInfo CreateRaceInfo(UgcRaceInfo? race, bool flag_free_battle, long closed_time) => new()
    {
        laps = LAPS, name = race?.name ?? "", raceUniqueId = race?.raceUniqueId ?? "", course = race?.course, entryDeadlineTimestamp = closed_time,
        raceCategory = flag_free_battle ? Protocol.Definitions.RaceCategory.UGC_FREE : Protocol.Definitions.RaceCategory.UGC_BATTLE,
    };

    /// <summary>
    /// Looks at the first time attack only. The start belongs to the span and the finish doesn't:
    /// from 100 to 200, second 100 counts and second 200 no longer does. With is_ignore_time it is
    /// enough that there is one.
    /// </summary>
    public static bool HasVaildTimeAttack(UgcRaceInfo? race, bool is_ignore_time) => race?.timeAttack.FirstOrDefault() is { } attack
        && (is_ignore_time || attack.startAt <= TimeUtility.GetNowUnixTime() && TimeUtility.GetNowUnixTime() < attack.finishAt);

    public static void RequestUgcMachine(long ugc_id, long machine_id, Action<int, RaceRegulationCheckMachineResult?> on_finished)
    {
        // Without an active scene nothing is sent and on_finished isn't called, unlike in
        // RequstUgcDetailInfo.
        if (SceneStock.GetActiveSceneObject() is not { } scene) return;
        var call = scene.HTTPRequest<ApiTavrinResponseUgcCheckMachine>("ugc/checkMachine", new ApiTavrinRequestUgcCheckMachine { ugcId = ugc_id, machineId = machine_id });
        call.OnSuccess.AddListener(done => on_finished(ErrorCode.SUCCESS_RESULT, (done.Response as ApiTavrinResponseUgcCheckMachine)?.checkResult));
        call.OnError.AddListener(failed =>
        {
            // The player is told first, then the caller gets the code with a null result, so
            // callers needn't show a message for a lost station themselves.
            MenuRaceSelectManager.TellThatStationIsGone(failed);
            on_finished(MenuRaceSelectManager.CodeOf(failed), null);
        });
    }

    public static void RequstUgcDetailInfo(long ugc_id, List<RaceRegulationDetail>? parts, List<RaceRegulationEffect>? effects, Action<int, List<RaceRegulationDetail>?, List<RaceRegulationEffect>?> on_finished)
    {
        // Lists fetched earlier are handed back without a request. Only parts decides this: an
        // empty list counts as fetched, and effects is passed on as it is, even null.
        if (parts is not null || SceneStock.GetActiveSceneObject() is not { } scene)
        {
            on_finished(ErrorCode.SUCCESS_RESULT, parts, effects);
            return;
        }
        var call = scene.HTTPRequest<ApiTavrinResponseUgcDetailInfo>("ugc/detailInfo", new ApiTavrinRequestUgcDetailInfo { ugcId = ugc_id });
        call.OnSuccess.AddListener(done =>
        {
            var answer = done.Response as ApiTavrinResponseUgcDetailInfo;
            on_finished(ErrorCode.SUCCESS_RESULT, answer?.partsRegulationList, answer?.effectRegulationList);
        });
        call.OnError.AddListener(failed => on_finished(MenuRaceSelectManager.CodeOf(failed), null, null));
    }
}

public sealed partial class UgcStationMain
{
    /// <summary>
    /// Both overloads fill the same four places in the same order, which the receiving scene relies
    /// on. 0L stands where the other passes its station id and keeps that argument a long.
    /// </summary>
    public static SceneRequest? ChangeScene(UgcRaceInfo? race, bool flag_open_race_list, bool flag_race_result_owner_battle) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcStationMain, 0L, race, flag_open_race_list, flag_race_result_owner_battle);
    public static SceneRequest? ChangeScene(long station_id) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcStationMain, station_id, null, false, false);
}
