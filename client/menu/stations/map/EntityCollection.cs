/*
 * Chooses which places the map shows around its centre. InitialBuild comes first and needs
 * ServerProperty; its coroutine splits the master table into official places and a NearestEntities
 * with the rest, then makes three layers over them. NearestNeighbors asks all layers, and each
 * adds places only if the zoom lies in its range. Until the build is done there are no layers, so
 * results are empty and NearestSymbol is null.
 */
using System.Collections;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>Chooses the places to show around the middle of the map: some of them from afar, all when near.</summary>
public sealed class EntityCollection : Disposable
{
    private const float kDistanceBasePixel = 320;
    private readonly List<UgcSymbolMaster> m_result_list = new(Const.InitialBufferSize);
    private readonly List<AbstractEntityLayer> m_symbol_entity_layers = [];
    private NearestEntities? m_entity_tree;
    private List<UgcSymbolMaster> m_official_entities = [];
    /// <summary>
    /// Not null only while the build runs, so that Dispose can stop it.
    /// </summary>
    private IEnumerator? m_building;
    /// <summary>
    /// Stays negative, which means no limit, unless the server sets a range above 0.
    /// </summary>
    private double m_nearest_collect_range = -1;
    private float m_collect_range;
    private int m_prev_zoom;

    public bool IsReady => m_entity_tree is not null;
    /// <summary>
    /// The very list that NearestNeighbors clears and fills, so copy it to keep a result.
    /// </summary>
    public List<UgcSymbolMaster> LastResult => m_result_list;

    /// <summary>The nearest place where a player may settle.</summary>
    public UgcSymbolMaster? NearestSymbol { get; private set; }

    public void InitialBuild(MapProperty map_property)
    {
        ServerMapProperty server = map_property.ServerProperty!;
        if (server.NearestSymbolRange > 0)
            m_nearest_collect_range = GeoCodeUtility.DeltaLongitude(Const.Coord.BaseLatitude, server.NearestSymbolRange);
        m_building = CoroutineHelper.StartStaticCoroutineLight(buildEntityTree(server));
    }

    /// <summary>The table may be long: a frame takes only so much of it.</summary>
    private IEnumerator buildEntityTree(ServerMapProperty server)
    {
        const double SLICE = 1 / 30.0;
        var tree = new NearestEntities();
        List<UgcSymbolMaster> officials = [];
        double began = App.Current.Clock.RealTime;
        foreach (UgcSymbolMaster row in MasterDataHolder.MasterDataUgcSymbol?.Rows ?? [])
        {
            // Official places never enter the tree, so NearestSymbol can't be one of them.
            if (GeoCodeUtility.IsOfficialSymbol(row))
                officials.Add(row);
            else
                tree.Add(row);
            // Checked after a row is stored, so every frame gets at least one row done.
            if (App.Current.Clock.RealTime - began <= SLICE)
                continue;
            yield return null;
            began = App.Current.Clock.RealTime;
        }
        List<int> zoom = server.ZoomRange;
        // A layer's upper end is excluded, so the + 1 lets the last zoom in. The middle layer goes
        // without it, as the near one starts at that zoom: a ZoomRange of 5, 10, 13, 18 gives near
        // 13 to 18, middle 10 to 12 and far 5 to 18.
        m_symbol_entity_layers.Add(new NormalSymbolLayer(zoom[Const.ZoomRange.Near_Start], zoom[Const.ZoomRange.Near_End] + 1, tree));
        m_symbol_entity_layers.Add(
            new ThinningSymbolLayer(zoom[Const.ZoomRange.Middle_Start], zoom[Const.ZoomRange.Middle_End], tree, server.ThinningRange)
        );
        m_symbol_entity_layers.Add(new OfficialSymbolLayer(zoom[Const.ZoomRange.Far_Start], zoom[Const.ZoomRange.Far_End] + 1, officials));
        // Nothing yields between the first layer and this line, so layers and IsReady appear in
        // the same frame.
        m_entity_tree = tree;
        m_official_entities = officials;
        m_building = null;
    }

    /// <summary>
    /// 1 for a window of 9:16 or narrower; 1920 by 1080 gives 30720 / 9720, about 3.16.
    /// </summary>
    private static float Breadth => Math.Max(1, App.Current.Window.Width * 16f / (App.Current.Window.Height * 9f));

    /// <summary>The same list each time, filled anew.</summary>
    public List<UgcSymbolMaster> NearestNeighbors(Vector2d location, float zoom)
    {
        m_result_list.Clear();
        int int_zoom = (int)MathF.Floor(zoom);
        setupCollectDistance(int_zoom);
        foreach (AbstractEntityLayer layer in m_symbol_entity_layers)
            layer.Collect(int_zoom, location, m_collect_range, Breadth, m_result_list);
        NearestSymbol = m_entity_tree?.Nearest(location, 1, m_nearest_collect_range).FirstOrDefault();
        return m_result_list;
    }

    /// <summary>All official places, the near ones first.</summary>
    public List<UgcSymbolMaster> NearestNeighborsOnlyOfficial(Vector2d location)
    {
        List<UgcSymbolMaster> found = new(m_official_entities.Count);
        foreach (AbstractEntityLayer layer in m_symbol_entity_layers)
        {
            if (layer.LayerType != SymbolLayerType.Official)
                continue;
            // The layer's lowest zoom gives its widest range and passes its own zoom check.
            setupCollectDistance(layer.MinZoom);
            layer.Collect(layer.MinZoom, location, m_collect_range, Breadth, found);
        }
        // ToArray ends the reading of found before AddRange changes it. These places follow in
        // table order, not by distance.
        found.AddRange(m_official_entities.Where(symbol => !found.Contains(symbol)).ToArray());
        return found;
    }

    public void SetValidOfficialLayer(bool is_valid) => m_symbol_entity_layers.ForEach(layer => layer.SetValid(is_valid));

    /// <summary>
    /// Worked out again only when the whole zoom changes. At zoom 10, 320 pixels are about 18737
    /// metres, or 0.205 degrees.
    /// </summary>
    private void setupCollectDistance(int int_zoom)
    {
        if (int_zoom == m_prev_zoom)
            return;
        m_prev_zoom = int_zoom;
        m_collect_range = (float)
            GeoCodeUtility.DeltaLongitude(Const.Coord.BaseLatitude, GeoCodeUtility.PixelDistanceOnZoom(int_zoom, kDistanceBasePixel));
    }

    protected override void Dispose(bool is_disposing)
    {
        // Otherwise the coroutine would go on and add layers to the cleared list.
        if (m_building is not null)
            CoroutineHelper.StopStaticCoroutineLight(m_building);
        m_symbol_entity_layers.Clear();
        m_result_list.Clear();
        m_building = null;
        m_entity_tree = null;
        NearestSymbol = null;
    }
}

/// <summary>Finds places by their distance in degrees. There are some hundred of them, so looking at each is fastest.</summary>
public sealed class NearestEntities
{
    private readonly List<(Vector2d Location, UgcSymbolMaster Symbol)> m_all = [];
    /// <summary>
    /// Shared by all searches: what Nearest returns reads it lazily, so use a result up before the
    /// next search.
    /// </summary>
    private readonly List<(double Distance, UgcSymbolMaster Symbol)> m_found = [];

    public void Add(UgcSymbolMaster symbol) =>
        m_all.Add((GeoCodeUtility.ConvertCoordInt2Vector2d(symbol.latitude, symbol.longitude), symbol));

    /// <summary>The nearest ones, then those that a wide window shows to both sides.</summary>
    public IEnumerable<UgcSymbolMaster> Around(Vector2d center, int count, double threshold, float breadth)
    {
        // Copied at once, because the second search clears m_found. With a count of 20 and a
        // breadth of 3.16 that one takes up to 63 places, and Union drops those already there.
        UgcSymbolMaster[] near = [.. Nearest(center, count, threshold)];
        return near.Union(Nearest(center, (int)(count * breadth), threshold, breadth));
    }

    /// <param name="threshold">The square of the distance stays below; negative = however far.</param>
    /// <param name="breadth">East and west count so much less.</param>
    public IEnumerable<UgcSymbolMaster> Nearest(Vector2d center, int count, double threshold, float breadth = 1)
    {
        m_found.Clear();
        foreach ((Vector2d location, UgcSymbolMaster symbol) in m_all)
        {
            Vector2d way = location - center;
            // With a breadth of 2, a place 0.4 degrees to the east counts as if it were 0.2 away.
            double distance = new Vector2d(way.X, way.Y / breadth).SquaredLength;
            if (threshold < 0 || distance < threshold)
                m_found.Add((distance, symbol));
        }
        m_found.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        return m_found.Take(count).Select(static one => one.Symbol);
    }
}
