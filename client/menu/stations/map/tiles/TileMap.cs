using System.Numerics;

namespace Tavrin.Client.MapObject;

/// <summary>The map itself: square pictures side by side, drawn when they come into view, and the names of places over them.</summary>
public sealed class TileMap : Component
{
    /// <summary>Canvas units that a tile covers at its own zoom.</summary>
    private const float TILE_SIZE = 640;
    private const int TILE_PIXELS = 384,
        KEPT_TILES = 100,
        MOST_AT_ONCE = 6,
        OVERVIEW_ZOOM = 7; // the whole country: seen where the right tiles are still to come

    private readonly record struct TileKey(int Zoom, int X, int Y);

    private sealed class Tile(RawImage image)
    {
        public readonly RawImage Image = image;
        public Operation<uint[]>? Painting;
        public int LastSeen;
        public bool IsAwaited;
    }

    [SceneData]
    private RectTransform m_tile_root = null!;

    [SceneData]
    private RectTransform m_name_root = null!;
    private readonly Dictionary<TileKey, Tile> m_tiles = [];
    private readonly List<MapName> m_names = [];
    private TilePainter? m_painter;
    private Vector2 m_size;
    private double m_center_x,
        m_center_y;
    private float m_zoom;
    private int m_look,
        m_front_zoom;

    /// <summary>Every tile of the first view is there.</summary>
    public bool IsInitialized { get; private set; }
    public int AbsoluteZoom => (int)MathF.Floor(m_zoom);

    /// <summary>Canvas units around the whole world.</summary>
    private double WorldSize => TILE_SIZE * Math.Pow(2, m_zoom);

    public void Begin(Vector2d center, float zoom)
    {
        var land = MapLand.FromTables();
        m_painter = new TilePainter(land, TILE_PIXELS);
        foreach (MapLand.Name name in land.Names)
            if (MapName.Instantiate(name, m_name_root) is { } made)
                m_names.Add(made);
        foreach (MapLand.City city in land.Cities)
        {
            const int COUNT = 1 << OVERVIEW_ZOOM;
            TileAt(new TileKey(OVERVIEW_ZOOM, (int)(Projection.X(city.Longitude) * COUNT), (int)(Projection.Y(city.Latitude) * COUNT)));
        }
        UpdateMap(center, zoom);
    }

    /// <summary>A journey begins: its end is drawn first.</summary>
    public void Prepare(Vector2d destination)
    {
        foreach (TileKey key in KeysAround(Projection.X(destination.Y), Projection.Y(destination.X)))
            if (TileAt(key) is { Image.Texture: null } missing)
                missing.IsAwaited = true;
    }

    public void UpdateMap(Vector2d center, float zoom)
    {
        m_center_x = Projection.X(center.Y);
        m_center_y = Projection.Y(center.X);
        m_zoom = zoom;
        Place();
    }

    /// <summary>Cities and stations have names; otherwise prefectures.</summary>
    public bool IsNear => m_zoom >= MapName.CITIES_FROM;

    /// <summary>Pixels of a canvas unit.</summary>
    private float Scale => GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;

    /// <summary>From the middle of the map, in canvas units.</summary>
    public Vector2 GeoToPosition(Vector2d location) => At(Projection.X(location.Y), Projection.Y(location.X));

    private Vector2 At(double x, double y) => new((float)((x - m_center_x) * WorldSize), (float)((m_center_y - y) * WorldSize));

    /// <summary>The middle after a drag, so that the map stays under the finger.</summary>
    public Vector2d Shifted(Vector2d center, Vector2 pixels)
    {
        double units = 1 / (Scale * WorldSize);
        // Pixels count upwards, the world downwards.
        return new Vector2d(
            Projection.Latitude(Projection.Y(center.X) + pixels.Y * units),
            Projection.Longitude(Projection.X(center.Y) - pixels.X * units)
        );
    }

    /// <summary>The middle after a change of the zoom that leaves the place below a pixel where it is.</summary>
    public Vector2d Zoomed(Vector2d center, float zoom, Vector2 pixel)
    {
        Rect shown = App.Current.Interface.ScreenPlace(m_tile_root);
        return Shifted(center, (shown.Min + shown.Size / 2 - pixel) * (1 - MathF.Pow(2, m_zoom - zoom)));
    }

    /// <summary>In canvas units; in wide windows more than the screen's own width.</summary>
    private Vector2 ShownSize => App.Current.Interface.ScreenPlace(RectTransform!).Size / Scale;

    private void Place()
    {
        m_size = ShownSize;
        m_look++;
        int zoom = AbsoluteZoom;
        foreach (TileKey key in KeysAround(m_center_x, m_center_y))
            TileAt(key).LastSeen = m_look;
        if (zoom != m_front_zoom)
            foreach ((_, Tile tile) in m_tiles.Where(one => one.Key.Zoom == zoom))
                tile.Image.Transform.SetAsLastSibling(); // others may have been drawn later
        m_front_zoom = zoom;
        foreach ((TileKey key, Tile tile) in m_tiles)
        {
            double size = 1.0 / (1 << key.Zoom);
            RectTransform place = tile.Image.RectTransform!;
            place.AnchoredPosition = At((key.X + 0.5) * size, (key.Y + 0.5) * size);
            place.SizeDelta = new Vector2((float)(size * WorldSize) + 0.5f);
            // Those of another zoom fill gaps until the right ones are there.
            bool is_near =
                key.Zoom == zoom
                || (Math.Abs(key.Zoom - zoom) == 1 || key.Zoom == OVERVIEW_ZOOM)
                    && Math.Abs(place.AnchoredPosition.X) < m_size.X / 2 + place.SizeDelta.X / 2
                    && Math.Abs(place.AnchoredPosition.Y) < m_size.Y / 2 + place.SizeDelta.Y / 2;
            tile.Image.GameObject.SetActive(tile.Image.Texture is not null && is_near);
        }
        foreach (MapName name in m_names)
            name.Place(GeoToPosition(name.Location), m_zoom, m_size);
    }

    /// <summary>What is in view when this is the middle.</summary>
    private IEnumerable<TileKey> KeysAround(double center_x, double center_y)
    {
        int count = 1 << AbsoluteZoom;
        double half_x = m_size.X / 2 / WorldSize,
            half_y = m_size.Y / 2 / WorldSize;
        for (int y = (int)Math.Floor((center_y - half_y) * count); y <= (int)Math.Floor((center_y + half_y) * count); y++)
        for (int x = (int)Math.Floor((center_x - half_x) * count); x <= (int)Math.Floor((center_x + half_x) * count); x++)
            yield return new TileKey(AbsoluteZoom, x, y);
    }

    private Tile TileAt(TileKey key) => m_tiles.TryGetValue(key, out Tile? tile) ? tile : m_tiles[key] = MakeTile();

    /// <summary>Names of places give way to what stands on the map.</summary>
    internal void MakeRoom(List<Rect> taken)
    {
        foreach (MapName name in m_names)
            name.MakeRoom(taken);
    }

    private Tile MakeTile()
    {
        var node = new GameObject("Tile", typeof(RectTransform), typeof(RawImage));
        node.Transform.SetParent(m_tile_root, keepWorldPlacement: false);
        RawImage image = node.GetComponent<RawImage>()!;
        image.TakesTouches = false;
        node.SetActive(false);
        return new Tile(image);
    }

    protected override void OnUpdate()
    {
        if (m_painter is null)
            return;
        if (ShownSize != m_size) // the window can grow without the map's own rectangle
            Place();
        int painting = m_tiles.Values.Count(static tile => tile.Painting is { IsDone: false });
        bool is_journey = m_tiles.Values.Any(static tile => tile is { IsAwaited: true, Painting: null });
        foreach ((TileKey key, Tile tile) in m_tiles)
        {
            if (tile.Image.Texture is not null)
                continue;
            if (tile.Painting is { IsDone: true, Result: { } pixels })
            {
                tile.Image.Texture = new Texture(TILE_PIXELS, TILE_PIXELS, pixels);
                tile.Image.GameObject.SetActive(key.Zoom == AbsoluteZoom || key.Zoom == OVERVIEW_ZOOM);
                if (key.Zoom == AbsoluteZoom)
                    tile.Image.Transform.SetAsLastSibling();
                else if (key.Zoom == OVERVIEW_ZOOM)
                    tile.Image.Transform.SetAsFirstSibling();
                tile.Painting = null;
                tile.IsAwaited = false;
            }
            else if (tile.Painting is null && IsDue(key, tile) && painting < MOST_AT_ONCE)
            {
                TilePainter painter = m_painter;
                tile.Painting = App.Current.Background.Run(() => painter.Paint(key.Zoom, key.X, key.Y));
                painting++;
            }
        }
        IsInitialized |= m_tiles.Values.All(tile => tile.LastSeen != m_look || tile.Image.Texture is not null);
        if (m_tiles.Count > KEPT_TILES)
            ForgetOldest();

        bool IsDue(TileKey key, Tile tile) =>
            is_journey ? tile.IsAwaited : tile.LastSeen == m_look || IsInitialized && key.Zoom == OVERVIEW_ZOOM;
    }

    private void ForgetOldest()
    {
        foreach (
            (TileKey key, Tile tile) in m_tiles
                .Where(one =>
                    one.Value.LastSeen != m_look && one.Value is { Painting: null, IsAwaited: false } && one.Key.Zoom != OVERVIEW_ZOOM
                )
                .OrderBy(static one => one.Value.LastSeen)
                .Take(m_tiles.Count - KEPT_TILES / 2)
                .ToArray()
        )
        {
            m_tiles.Remove(key);
            Destroy(tile.Image.Texture);
            Destroy(tile.Image.GameObject);
        }
    }

    protected override void OnDestroyed()
    {
        foreach (Tile tile in m_tiles.Values)
            Destroy(tile.Image.Texture);
    }
}

/// <summary>The world as a square, 0 to 1 from west to east and from north to south.</summary>
internal static class Projection
{
    public static double X(double longitude) => longitude / 360 + 0.5;

    public static double Y(double latitude) => 0.5 - Math.Asinh(Math.Tan(latitude * Math.PI / 180)) / (2 * Math.PI);

    public static double Longitude(double x) => (x - 0.5) * 360;

    public static double Latitude(double y) => Math.Atan(Math.Sinh((0.5 - y) * 2 * Math.PI)) * 180 / Math.PI;
}

/// <summary>The name of a city or a prefecture on the map.</summary>
public sealed class MapName : Component
{
    /// <summary>Prefectures are named from afar, cities when near.</summary>
    internal const float CITIES_FROM = 9;

    /// <summary>A station may stand in the middle. When near, it has its own name right below its mark.</summary>
    private const float BELOW_MARK = 26,
        BELOW_NAME = 60;

    [SceneData]
    private Label m_name_text = null!;
    private bool m_is_prefecture;

    public Vector2d Location { get; private set; }

    public static MapName? Instantiate(MapLand.Name name, Transform parent)
    {
        if (Widget.Make<MapName>(name.IsPrefecture ? "Menu/Ugc/MapNameL" : "Menu/Ugc/MapName", parent) is not { } made)
            return null;
        made.Location = name.Location;
        made.m_is_prefecture = name.IsPrefecture;
        made.m_name_text.Text = name.Text;
        return made;
    }

    public void Place(Vector2 position, float zoom, Vector2 view)
    {
        bool is_shown =
            m_is_prefecture == zoom < CITIES_FROM && Math.Abs(position.X) < view.X / 2 + 200 && Math.Abs(position.Y) < view.Y / 2 + 100;
        if (GameObject.ActiveSelf != is_shown)
            GameObject.SetActive(is_shown);
        if (is_shown)
            RectTransform!.AnchoredPosition = position - new Vector2(0, m_is_prefecture ? BELOW_MARK : BELOW_NAME);
    }

    public void MakeRoom(List<Rect> taken)
    {
        if (!GameObject.ActiveSelf)
            return;
        Vector2 size = m_name_text.PreferredSize,
            corner = RectTransform!.AnchoredPosition - size / 2;
        m_name_text.Enabled = !taken.Exists(new Rect(corner.X, corner.Y, size.X, size.Y).Overlaps);
    }
}
