using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

public enum SymbolLayerType
{
    Normal,
    Thinning,
    Official,
}

/// <summary>One way to choose places, for a range of zooms; the upper end doesn't belong to it.</summary>
public abstract class AbstractEntityLayer(int min_zoom, int max_zoom)
{
    public int MinZoom => min_zoom;
    public int MaxZoom => max_zoom;

    public virtual void SetValid(bool is_valid) { }

    public abstract SymbolLayerType LayerType { get; }
    protected abstract void collectEntity(Vector2d center, float range, float breadth, List<UgcSymbolMaster> result);

    /// <param name="breadth">The window is so many times as wide as an upright one, and so many more places have room.</param>
    public void Collect(int zoom, Vector2d center, float range, float breadth, List<UgcSymbolMaster> result)
    {
        if (zoom >= min_zoom && zoom < max_zoom && range > 0)
            collectEntity(center, range, breadth, result);
    }
}

/// <summary>All that are near.</summary>
public sealed class NormalSymbolLayer(int min_zoom, int max_zoom, NearestEntities entity_tree) : AbstractEntityLayer(min_zoom, max_zoom)
{
    public override SymbolLayerType LayerType => SymbolLayerType.Normal;

    protected override void collectEntity(Vector2d center, float range, float breadth, List<UgcSymbolMaster> result) =>
        result.AddRange(entity_tree.Around(center, Const.CollectMaxCount, range, breadth));
}

/// <summary>Some of them with room between. Those that were shown stay, so that nothing flickers while the map moves.</summary>
public sealed class ThinningSymbolLayer(int min_zoom, int max_zoom, NearestEntities entity_tree, int thinning_range)
    : AbstractEntityLayer(min_zoom, max_zoom)
{
    private const int kAdjustSize = 5;
    private static List<UgcSymbolMaster> s_last_shown = []; // whoever comes back from a station finds the same ones
    private readonly double m_threshold = GeoCodeUtility.DeltaLongitude(Const.Coord.BaseLatitude, thinning_range);
    private List<UgcSymbolMaster> m_last_result = s_last_shown;

    public override SymbolLayerType LayerType => SymbolLayerType.Thinning;

    protected override void collectEntity(Vector2d center, float range, float breadth, List<UgcSymbolMaster> result)
    {
        List<UgcSymbolMaster> near = [.. entity_tree.Around(center, kAdjustSize * Const.CollectMaxCount, range, breadth)],
            previous = m_last_result;
        m_last_result = near.FindAll(symbol => previous.Exists(shown => shown.symbolId == symbol.symbolId));
        foreach (UgcSymbolMaster symbol in near)
        {
            if (m_last_result.Count >= (int)(Const.CollectMaxCount * breadth))
                break;
            if (!m_last_result.Contains(symbol) && m_last_result.TrueForAll(kept => IsApart(kept, symbol)))
                m_last_result.Add(symbol);
        }
        s_last_shown = m_last_result;
        result.AddRange(m_last_result);
    }

    private bool IsApart(UgcSymbolMaster a, UgcSymbolMaster b) =>
        GeoCodeUtility.ConvertCoordInt2Vector2d(a.latitude - b.latitude, a.longitude - b.longitude).SquaredLength
        > m_threshold * m_threshold;
}

/// <summary>Stations of the game itself: few, and seen from far away.</summary>
public sealed class OfficialSymbolLayer(int min_zoom, int max_zoom, List<UgcSymbolMaster> officials)
    : AbstractEntityLayer(min_zoom, max_zoom)
{
    /// <summary>They are landmarks: none may be missing in a corner of the screen.</summary>
    private static double ReachOf(float breadth) => double.Hypot(1.7 * breadth, 3.06);

    private bool m_is_valid = true;
    public override SymbolLayerType LayerType => SymbolLayerType.Official;

    public override void SetValid(bool is_valid) => m_is_valid = is_valid;

    protected override void collectEntity(Vector2d center, float range, float breadth, List<UgcSymbolMaster> result)
    {
        double reach = range * ReachOf(breadth);
        if (m_is_valid)
            result.AddRange(
                officials
                    .Select(symbol =>
                        (
                            symbol,
                            distance: (GeoCodeUtility.ConvertCoordInt2Vector2d(symbol.latitude, symbol.longitude) - center).SquaredLength
                        )
                    )
                    .Where(one => one.distance <= reach * reach)
                    .OrderBy(static one => one.distance)
                    .Take(Const.CollectMaxCount)
                    .Select(static one => one.symbol)
            );
    }
}
