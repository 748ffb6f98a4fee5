using Tavrin.Client.GameData;

namespace Tavrin.Client.Menu;

// What is open on the world maps.
public sealed partial class MenuWorldManager
{
    private const int NORMAL_MAPS = 1000, MAPS_PER_TYPE = 1000, SECOND_PART = 1160;

    /// <summary>Only normal maps come one after the other; any other counts as cleared.</summary>
    public static bool CheckClearNormalWorldMap(int world_map_id) =>
        world_map_id is < NORMAL_MAPS or >= NORMAL_MAPS + MAPS_PER_TYPE || UserDataHolder.UserInfo.Body is { } user && user.clearNormalWorldMapId >= world_map_id;

    public static int ConvertMapIdToWorldType(int world_map_id) => world_map_id / MAPS_PER_TYPE;

    /// <summary>The highest level of a stage that has opened by then; 0 for none.</summary>
    public static int GetStageLevelMax(int stage_id, long now_unixtime) => (MasterDataHolder.RaceWorldStageLevel?.Rows ?? [])
        .Where(row => row.raceWorldStageId == stage_id && row.openedTimestamp <= now_unixtime).Select(row => row.level).DefaultIfEmpty(0).Max();

    /// <summary>Told between the main maps.</summary>
    public static bool IsSideStory(int world_map_id) => world_map_id is >= NORMAL_MAPS and < NORMAL_MAPS + MAPS_PER_TYPE && world_map_id % 10 != 0;
    /// <summary>The second part counts anew.</summary>
    public static int GetMapNo(int world_map_id) => IsSideStory(world_map_id) ? 0 : world_map_id % MAPS_PER_TYPE / 10 - (world_map_id >= SECOND_PART ? 10 : 0);
    public static int GetStageNo(int world_map_id, int stage_id) => IsSideStory(world_map_id) ? (stage_id % 100 + 1) / 2 : stage_id % 100;

    /// <summary>The normal world's next stage; zeros when there is none.</summary>
    public static void GetNormalWorldProgress(out int progress_no, out int world_map_id, out int stage_id)
    {
        (progress_no, world_map_id, stage_id) = (0, 0, 0);
        if (MasterDataHolder.RaceWorldStage?.Rows is not { } rows || UserDataHolder.UserInfo.Body is not { } user) return;
        int wanted = user.normalWorldProgressNo + 1;
        if (rows.FirstOrDefault(row => row.progressNo == wanted) is not { } next) return;
        if (next.raceWorldMapId > user.clearNormalWorldMapId) (progress_no, world_map_id, stage_id) = (next.progressNo, next.raceWorldMapId, next.raceWorldStageId);
        else if (rows.Where(row => row.progressNo >= wanted && row.raceWorldMapId > user.clearNormalWorldMapId).MinBy(static row => row.progressNo) is { } later)
            (progress_no, world_map_id) = (later.progressNo, later.raceWorldMapId);
    }
}
