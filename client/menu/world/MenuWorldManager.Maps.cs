using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// What the number of a map says, when it is open, and how often it may be played.
public sealed partial class MenuWorldManager
{
    public const int ConvertValueMapIdToWorldType = 1000,
        ConvertValueMapIdToSideStory = 10,
        ConvertValueStageIdToStageNo = 100,
        NewMapIdStart = 1160,
        OffsetNewMapNo = 10;

    /// <summary>Times on a map for a while: after the end they are counted, then published.</summary>
    public enum PhaseType
    {
        Open,
        Aggregate,
        Publish,
        Close,
        Num,
        Invalid,
    }

    public static int ConvertMapIdToWorldType(int world_map_id) => world_map_id / ConvertValueMapIdToWorldType;

    internal static bool IsNormal(int world_map_id) => ConvertMapIdToWorldType(world_map_id) == WORLD_TYPE_NORMAL;

    /// <summary>Told between the main maps.</summary>
    public static bool IsSideStory(int world_map_id) => IsNormal(world_map_id) && world_map_id % ConvertValueMapIdToSideStory != 0;

    /// <summary>The second part counts anew.</summary>
    public static int GetMapNo(int world_map_id) =>
        IsSideStory(world_map_id)
            ? 0
            : world_map_id % ConvertValueMapIdToWorldType / ConvertValueMapIdToSideStory
                - (world_map_id >= NewMapIdStart ? OffsetNewMapNo : 0);

    public static int GetStageNo(int world_map_id, int stage_id)
    {
        int no = stage_id % ConvertValueStageIdToStageNo;
        return IsSideStory(world_map_id) ? (no + 1) / 2 : no;
    }

    /// <summary>Only normal maps come one after the other; any other counts as cleared.</summary>
    public static bool CheckClearNormalWorldMap(int world_map_id) =>
        !IsNormal(world_map_id) || UserDataHolder.UserInfo.Body is { } user && user.clearNormalWorldMapId >= world_map_id;

    /// <summary>The normal world's next stage; zeros when there is none.</summary>
    public static void GetNormalWorldProgress(out int progress_no, out int world_map_id, out int stage_id)
    {
        progress_no = 0;
        world_map_id = 0;
        stage_id = 0;
        if (MasterDataHolder.RaceWorldStage?.Rows is not { } rows || UserDataHolder.UserInfo.Body is not { } user)
            return;
        int wanted = user.normalWorldProgressNo + 1;
        if (rows.FirstOrDefault(row => row.progressNo == wanted) is not { } next)
            return;
        if (next.raceWorldMapId > user.clearNormalWorldMapId)
        {
            progress_no = next.progressNo;
            world_map_id = next.raceWorldMapId;
            stage_id = next.raceWorldStageId;
        }
        else if (
            rows.Where(row => row.progressNo >= wanted && row.raceWorldMapId > user.clearNormalWorldMapId)
                .MinBy(static row => row.progressNo) is
            { } later
        )
        {
            progress_no = later.progressNo;
            world_map_id = later.raceWorldMapId;
        }
    }

    /// <summary>The way to the normal world's next stage, or to the side story that waits behind the last one, and its name; empty when
    /// there is none.</summary>
    public static (string link, string name) GetNextStage()
    {
        GetNormalWorldProgress(out _, out int map, out int stage);
        if (map <= 0 && UserDataHolder.UserInfo.Body is { } user)
            map = (MasterDataHolder.RaceWorldStage?.Rows ?? [])
                .Select(static row => row.raceWorldMapId)
                .Where(other => IsNormal(other) && other > user.clearNormalWorldMapId)
                .DefaultIfEmpty(0)
                .Min();
        return map <= 0 ? ("", "")
            : stage <= 0 ? ($"world_{map}", MenuUtility.GetWorldMapNameText(map))
            : ($"world_{map}_{stage}", MenuUtility.GetWorldMapStageNameText(stage));
    }

    public static List<RaceWorldMap> GetWorldMapList(List<RaceWorldMap>? maps, int world_type) =>
        [.. (maps ?? []).Where(map => map.worldType == world_type)];

    /// <summary>Asked only once the maps have come.</summary>
    public bool IsAllNormalMapClear() =>
        MapList?.TrueForAll(static map => map.worldType != WORLD_TYPE_NORMAL || map.clearStatus >= MAP_CLEAR_STATUS_CLEARED) == true;

    // Times

    public static TimeAttackStage? GetTimeAttackData(RaceWorldMap? map) => map?.timeAttackStageList?.FirstOrDefault();

    public static long GetUnixtimeOpened(RaceWorldMap? map) =>
        GetTimeAttackData(map) is { openedAt: not 0 } attack ? attack.openedAt : map?.openedTimestamp ?? 0;

    public static long GetUnixtimeClosed(RaceWorldMap? map) =>
        GetTimeAttackData(map) is { closedAt: not 0 } attack ? attack.closedAt : map?.closedTimestamp ?? 0;

    /// <summary>Not raced yet, and there is still time for it.</summary>
    public static bool IsNew(RaceWorldMap? map) =>
        map?.playStatus == MAP_PLAY_STATUS_NOT_PLAY && GetPhase(map) is not (PhaseType.Aggregate or PhaseType.Publish);

    /// <param name="now_unixtime">Negative = the server's clock.</param>
    public static PhaseType GetPhase(RaceWorldMap? map, long now_unixtime = -1)
    {
        if (map is null)
            return PhaseType.Invalid;
        if (now_unixtime < 0)
            now_unixtime = TimeUtility.GetNowUnixTime();
        if (now_unixtime < GetUnixtimeOpened(map))
            return PhaseType.Invalid;
        if (now_unixtime < GetUnixtimeClosed(map))
            return PhaseType.Open;
        if (GetTimeAttackData(map) is not { } attack)
            return PhaseType.Close;
        return now_unixtime < attack.aggregateClosedAt ? PhaseType.Aggregate
            : now_unixtime >= attack.resultConfirmationClosedAt ? PhaseType.Close
            : PhaseType.Publish;
    }

    /// <summary>The player took part and hasn't seen the result yet.</summary>
    public static bool IsCanConfirmTimeAttackResult(RaceWorldMap? map, long now_unixtime = -1) =>
        GetTimeAttackData(map) is { status: not NOT_ENTERED and not CONFIRMED } && GetPhase(map, now_unixtime) == PhaseType.Publish;

    private const int NOT_ENTERED = 0,
        CONFIRMED = 2;

    public bool CheckActiveEvent() => SelectMapData is null || CheckActiveEvent(SelectMapData);

    /// <summary>Tells the player when a map has closed, and leads back to the list of maps, which is fetched anew. If it went with the day,
    /// the new one is all that he hears of.</summary>
    public bool CheckActiveEvent(RaceWorldMap? map)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (map?.worldType == WORLD_TYPE_NORMAL)
            return true;
        if (
            map is { worldType: WORLD_TYPE_EVENT or WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED }
            && GetUnixtimeOpened(map) <= now
            && now < GetUnixtimeClosed(map)
        )
            return true;
        CheckDayChange(is_changed =>
        {
            if (!is_changed)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_WORLD_EVENT_TIME", Leave, flag_error_se: true);
        });
        return false;

        void Leave()
        {
            if (SceneStock.GetSceneObject(SceneID.WorldStageInfo) is { } panel)
                UgcUtility.CloseThen(panel, ShowMaps);
            else
                ShowMaps();
        }

        void ShowMaps()
        {
            if (!SceneStock.IsActiveScene(SceneID.WorldSelectStage))
                SceneStock.GetSceneObject(SceneID.WorldSelectStage)?.CloseSelfScene();
            MenuWorldSelectMap.ChangeScene(
                this,
                unlock_map_id_list: null,
                map?.worldType ?? WORLD_TYPE_NORMAL,
                MenuRaceSelectAutoPlay.FinishType.Invalid,
                select_map_id: 0,
                select_stage_id: 0,
                select_level: 0,
                SelectPrevSceneInfo
            );
        }
    }

    // How often

    private static bool IsLimited(RaceWorldMap? map) => map?.worldType is WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED;

    /// <summary>What is left today; 1 where nobody counts.</summary>
    public static int GetPlayCount(RaceWorldMap? map) =>
        map is null ? 0
        : IsLimited(map) && map.dailyPlayCountProgress is { all: > 0 } plays ? plays.current
        : 1;

    /// <summary>0 = as often as wanted.</summary>
    public static int GetPlayCountMax(RaceWorldMap? map) => IsLimited(map) ? map!.dailyPlayCountProgress?.all ?? 0 : 0;

    /// <summary>Errands name their levels, all others number them.</summary>
    public static string GetLevelText(RaceWorldMap? map, int level) =>
        map?.worldType == WORLD_TYPE_RESTRICTED
            ? TextTable.GetText("TEXT_ID_WORLD_DIFFICULTY_" + level)
            : TextTable.GetText("TEXT_ID_LEVEL") + level;

    public static string ConvertPlayCountString(int count) =>
        count < 1 ? $"<color=#848484>{count.ToCommaString()}</color>" : count.ToCommaString();
}
