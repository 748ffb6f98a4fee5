/*
 * Draws the marks on the map and reuses their objects. SymbolObjectController keeps the shown
 * marks in one list from north to south, takes the mark for a new place from those lying under
 * CachedRoot or makes one, and puts it back there when the place leaves. SymbolObject fills its
 * images, texts and balloon from a SymbolData in SetProperty. In UpdateObject the controller first
 * has the marks move and note the room they take, then lets them place their names in what is
 * left; the names depend on those positions, so this order must stay.
 */
using System.Numerics;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>The mark of a place above the map.</summary>
public sealed class SymbolObject : Component, IDrag
{
    [SceneData]
    private Image m_type_icon_image = null!;

    [SceneData]
    private Image m_pin_icon_image = null!;

    [SceneData]
    private Image m_sub_icon_image = null!;

    [SceneData]
    private Image m_popularity_image = null!;

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private RectTransform m_name_place = null!;

    [SceneData]
    private Label m_popularity_text = null!;

    [SceneData]
    private Label? m_popularity_unit_text;

    [SceneData]
    private SymbolObjectBalloon m_balloon = null!;
    private Action<SymbolData>? m_on_selected;
    private SymbolData? m_symbol_data;
    private Vector2d m_location;
    private long m_last_update_time;
    private Vector2? m_name_home;

    public SymbolData? GetProperty() => m_symbol_data;

    public void Setup(Action<SymbolData> on_selected)
    {
        m_on_selected = on_selected;
        SetProperty(null);
    }

    public void SetProperty(SymbolData? data)
    {
        // The same object can come back with a new document, so its CacheTime is compared as well.
        // Null always goes through, as Setup relies on it to switch a fresh mark off.
        if (data is not null && data == m_symbol_data && data.CacheTime == m_last_update_time)
            return;
        m_symbol_data = data;
        GameObject.SetActive(data is not null);
        if (data is null)
        {
            m_balloon.Inactivate();
            return;
        }
        m_last_update_time = data.CacheTime;
        m_location = data.Location;
        StationSymbolIconSetter.Show(m_type_icon_image, data.SymbolStandIcon?.IconImage);
        StationSymbolIconSetter.Show(m_pin_icon_image, data.SymbolPinIcon?.IconImage);
        StationSymbolIconSetter.Show(m_sub_icon_image, data.SymbolSubIcon?.IconImage);
        StationSymbolIconSetter.Show(m_popularity_image, data.PopularityIcon?.IconImage);
        // Reads Enabled, which Show has just set from the picture, so it has to come after that
        // call.
        m_popularity_image.GameObject.SetActive(m_popularity_image.Enabled && !data.IsEmptySymbol);
        m_name_text.Text = data.Name;
        // TakeRoom goes by this text to learn whether the number takes up room, so it must be
        // empty without a PopularityIcon.
        m_popularity_text.Text = data.PopularityIcon is null ? "" : $"{data.S3SymbolData?.activeCount ?? 0}";
        if (data.PopularityIcon is { } popularity)
        {
            m_popularity_text.Color = popularity.FontColor;
            if (m_popularity_unit_text.IsAlive())
                m_popularity_unit_text.Color = popularity.FontColor;
        }
        m_balloon.ActivateIfNeeded(data);
    }

    public void UpdateObject(TileMap map)
    {
        RectTransform!.AnchoredPosition = map.GeoToPosition(m_location);
        RectTransform.LocalScale = Vector3.One;
        // PlaceName may have switched the name off in the last round; here it is switched on again
        // and gets a new try.
        m_name_text.Transform.Parent!.GameObject.SetActive(map.IsNear && m_name_text.Text.Length > 0);
    }

    // Canvas units from the place on which the mark stands.
    private static readonly Rect s_mark = new(-46, 4, 92, 130),
        s_guests = new(11, 109, 84, 44),
        s_balloon = new(-71, 123, 56, 56);
    /// <summary>
    /// BELOW and BESIDE give the height of the name's middle: at -18 a name 34 high reaches from
    /// -35 to -1, under the mark, which starts at 4; at 58 it stands next to it.
    /// </summary>
    private const float NAME_HEIGHT = 34,
        NAME_MARGIN = 20,
        BELOW = -18,
        BESIDE = 58;

    private Rect At(Rect part) =>
        part with
        {
            X = part.X + RectTransform!.AnchoredPosition.X,
            Y = part.Y + RectTransform.AnchoredPosition.Y,
        };

    internal void TakeRoom(List<Rect> taken)
    {
        taken.Add(At(s_mark));
        if (m_popularity_text.Text.Length > 0)
            taken.Add(At(s_guests));
        if (m_balloon.GameObject.ActiveSelf)
            taken.Add(At(s_balloon));
    }

    /// <summary>The name stands below its mark or beside it, wherever it covers nothing, and else not at all.</summary>
    internal void PlaceName(List<Rect> taken)
    {
        GameObject name = m_name_text.Transform.Parent!.GameObject;
        if (!name.ActiveSelf)
            return;
        Vector2 size = new(m_name_text.PreferredSize.X + NAME_MARGIN, NAME_HEIGHT);
        // A text 80 wide makes a name 100 wide and aside 46 + 50 = 96, so on the right the name
        // begins just at the mark's edge, at 46.
        float aside = s_mark.XMax + size.X / 2;
        foreach (Vector2 middle in (ReadOnlySpan<Vector2>)[new(0, BELOW), new(aside, BESIDE), new(-aside, BESIDE)])
        {
            Rect place = At(new Rect(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y));
            if (taken.Exists(place.Overlaps))
                continue;
            // m_name_home is read once, before the first move, and belongs to the place below:
            // there the shift is 0; on the right, with aside 96, it is 96 across and 58 + 18 = 76
            // up.
            m_name_place.AnchoredPosition = (m_name_home ??= m_name_place.AnchoredPosition) + middle - new Vector2(0, BELOW);
            // Names placed later have to keep clear of this one.
            taken.Add(place);
            return;
        }
        name.SetActive(false);
    }

    /// <summary>The map moves instead, and the mark wasn't meant.</summary>
    public void OnDrag(PointerEvent e) { }

    public void OnSelected()
    {
        if (m_symbol_data is not null)
            m_on_selected?.Invoke(m_symbol_data);
    }
}

/// <summary>Keeps the marks on their places, southern ones in front, and uses them again.</summary>
public sealed class SymbolObjectController(MapProperty map_property, Action<SymbolData> on_selected_symbol)
{
    private const int RESERVE = 10;
    /// <summary>
    /// Descending by latitude and in the order of SiblingIndex. A mark in it has its data, which is
    /// why other methods read GetProperty() without a check.
    /// </summary>
    private readonly List<SymbolObject> m_symbol_objects = new(Const.CollectMaxCount);

    public bool IsVisibleEmptySymbol { get; set; } = true;

    public void InitialReserve()
    {
        for (int i = 0; i < RESERVE; i++)
            Make();
    }

    private SymbolObject Make()
    {
        var made = GameObject.Instantiate(map_property.SourceSymbol!, map_property.CachedRoot);
        SymbolObject symbol = made.GetComponent<SymbolObject>()!;
        symbol.Setup(on_selected_symbol);
        return symbol;
    }

    /// <summary>
    /// Without a FuncIsVisibleSymbol the call gives null, which isn't false, so the place is shown.
    /// </summary>
    public bool IsVisibleSymbol(SymbolData symbol_data) =>
        (IsVisibleEmptySymbol || !symbol_data.IsEmptySymbol) && map_property.FuncIsVisibleSymbol?.Invoke(symbol_data) != false;

    public void CheckValidSymbols(List<UgcSymbolMaster> valid_symbol) =>
        m_symbol_objects.RemoveAll(shown =>
        {
            if (shown.GetProperty() is { } data && valid_symbol.Exists(symbol => symbol.symbolId == data.ID) && IsVisibleSymbol(data))
                return false;
            // Under CachedRoot the mark can be found by Cached() again; SetProperty(null) then
            // makes it inactive and stops its balloon.
            shown.Transform.SetParent(map_property.CachedRoot, keepWorldPlacement: false);
            shown.SetProperty(null);
            return true;
        });

    public void UpdateSymbolProperty(SymbolData? symbol_data)
    {
        if (symbol_data is null || !IsVisibleSymbol(symbol_data))
            return;
        SymbolObject? symbol = GetSymbolObject(symbol_data.ID);
        if (symbol is null)
        {
            // Counts the marks at the same latitude or farther north: among 60, 55 and 50, a new
            // 55 gets place 2.
            int place = m_symbol_objects.TakeWhile(shown => shown.GetProperty()!.Latitude >= symbol_data.Latitude).Count();
            symbol = Cached() ?? Make();
            // Taking it out of CachedRoot also keeps Cached() from handing it out a second time.
            symbol.Transform.SetParent(map_property.SymbolRoot, keepWorldPlacement: false);
            symbol.Transform.SiblingIndex = place;
            m_symbol_objects.Insert(place, symbol);
        }
        symbol.SetProperty(symbol_data);
        UpdateObject();
    }

    /// <summary>The one that all are copied from lies there too, and stays.</summary>
    private SymbolObject? Cached() =>
        map_property
            .CachedRoot!.Children.Where(node => node.GameObject != map_property.SourceSymbol)
            .Select(static node => node.GetComponent<SymbolObject>())
            .FirstOrDefault();

    public void UpdateObject()
    {
        // Two rounds, because a name must keep clear of all the marks, also of those later in the
        // list.
        List<Rect> taken = [];
        foreach (SymbolObject symbol in m_symbol_objects)
        {
            symbol.UpdateObject(map_property.MapObject!);
            symbol.TakeRoom(taken);
        }
        for (int i = m_symbol_objects.Count - 1; i >= 0; i--) // those in front first
            m_symbol_objects[i].PlaceName(taken);
        map_property.MapObject!.MakeRoom(taken);
    }

    public SymbolObject? GetSymbolObject(int symbol_id) => m_symbol_objects.Find(symbol => symbol.GetProperty()?.ID == symbol_id);

    public void CollectVisibleSymbolData(List<SymbolData> result) =>
        result.AddRange(m_symbol_objects.Select(static symbol => symbol.GetProperty()!));

    public void Release() => m_symbol_objects.Clear();
}
