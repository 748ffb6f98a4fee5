using Tavrin.Server.Missions;

namespace Tavrin.Server;

/// <summary>How far the player has come on the world maps, for those who open something with it.</summary>
public sealed class Progress(Request request)
{
    /// <summary>The highest main map that was cleared; 0 for none.</summary>
    public int ClearedMap => request.Server.Economy.Rows("world.maps")
        .Where(map => map.Int("worldType") == Definitions.World.WORLD_TYPE_NORMAL).Select(map => map.Int("raceWorldMapId"))
        .Where(map => request.Service<Tally>().Count($"world.map.{map}", Counters.Ever) > 0).DefaultIfEmpty(0).Max();
}
