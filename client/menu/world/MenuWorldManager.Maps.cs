using Tavrin.Client.GameData;

namespace Tavrin.Client.Menu;

// What is open on the world maps.
public sealed partial class MenuWorldManager
{
    private const int NORMAL_MAPS = 1000, MAPS_PER_TYPE = 1000;

    /// <summary>Only normal maps come one after the other; any other counts as cleared.</summary>
    public static bool CheckClearNormalWorldMap(int world_map_id) =>
        world_map_id is < NORMAL_MAPS or >= NORMAL_MAPS + MAPS_PER_TYPE || UserDataHolder.UserInfo.Body is { } user && user.clearNormalWorldMapId >= world_map_id;

    public static int ConvertMapIdToWorldType(int world_map_id) => world_map_id / MAPS_PER_TYPE;

    /// <summary>The highest level of a stage that has opened by then; 0 for none.</summary>
    public static int GetStageLevelMax(int stage_id, long now_unixtime) => (MasterDataHolder.RaceWorldStageLevel?.Rows ?? [])
        .Where(row => row.raceWorldStageId == stage_id && row.openedTimestamp <= now_unixtime).Select(row => row.level).DefaultIfEmpty(0).Max();
}
