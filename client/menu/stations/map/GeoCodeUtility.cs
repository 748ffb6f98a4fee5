/*
 * Converts between the units of the map (whole numbers of 10^-7 degree, degrees, metres, pixels)
 * and looks up places in the master tables. The conversions depend only on their arguments; the
 * lookups read MasterDataHolder and answer with false, null, zero or an empty text when a table or
 * row is missing. Const holds the numbers shared by the map's classes, among them the positions
 * inside the lists of ranges that the server sends. The search range of EntityCollection comes
 * from PixelDistanceOnZoom, whose metres DeltaLongitude turns into degrees.
 */
using System.Globalization;
using System.Numerics;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>A place in degrees: X is the latitude, Y the longitude.</summary>
public readonly record struct Vector2d(double X, double Y)
{
    public static Vector2d operator -(Vector2d a, Vector2d b) => new(a.X - b.X, a.Y - b.Y);

    /// <summary>
    /// In square degrees. It is enough for comparing distances and saves the root; a limit in
    /// degrees must be squared first.
    /// </summary>
    public double SquaredLength => X * X + Y * Y;
}

public static class Const
{
    /// <summary>
    /// What a layer takes in an upright window; the normal and thinning layers raise it with the
    /// breadth.
    /// </summary>
    public const int CollectMaxCount = 20,
        InitialBufferSize = 32,
        TimeoutTime = 30;

    public static class Coord
    {
        /// <summary>
        /// 180 degrees become 1,800,000,000, which still fits an int.
        /// </summary>
        public const int CoordDouble2Int = 10000000;
        /// <summary>
        /// Zoom0MPP is the metres per pixel at zoom 0. Each further zoom level halves them, and
        /// zooms below 0 count as 0.
        /// </summary>
        public const double CoordInt2Double = 1.0 / CoordDouble2Int,
            Zoom0MPP = 59959.436;

        /// <summary>Ranges in metres become degrees as they are here.</summary>
        public const float BaseLatitude = 35;
    }

    public static class MoveRange
    {
        /// <summary>
        /// Positions in the server's MoveRange list, not coordinates.
        /// </summary>
        public const byte Latitude_Min = 0,
            Latitude_Max = 1,
            Longitude_Min = 2,
            Longitude_Max = 3;
    }

    public static class ZoomRange
    {
        /// <summary>
        /// The levels are positions in the server's ZoomRange list, whereas InitialZoom is a zoom
        /// itself.
        /// </summary>
        public const byte Level_0 = 0,
            Level_1 = 1,
            Level_2 = 2,
            Level_3 = 3,
            InitialZoom = 10;
        /// <summary>
        /// Middle_End and Near_Start share a position: that zoom is the border where the near layer
        /// takes over.
        /// </summary>
        public const byte Far_Start = Level_0,
            Far_End = Level_3,
            Middle_Start = Level_1,
            Middle_End = Level_2,
            Near_Start = Level_2,
            Near_End = Level_3,
            Zoom_Start = Level_0,
            Zoom_End = Level_3;
    }
}

/// <summary>Coordinates (whole numbers, 10^-7 degree), and what the number of a place says: 1PPCCCNNN, prefecture, city, place.</summary>
public static class GeoCodeUtility
{
    private const int kSymbolPrefix = 100000000,
        kPrefectureSplit = 1000;
    /// <summary>
    /// 1 - (polar / equatorial)², about 0.0133; RadiusTerm and Distance build on it.
    /// </summary>
    private const double kEquatorialRadius = 6377397,
        kPolarRadius = 6334834,
        kEccentricityD = 1 - kPolarRadius * kPolarRadius / (kEquatorialRadius * kEquatorialRadius);
    private const double DEG_TO_RAD = 0.01745329238474369,
        RAD_TO_DEG = 57.295780181884766;

    public static double ConvertCoordInt2Double(int value) => value * Const.Coord.CoordInt2Double;

    /// <summary>
    /// The cast cuts off and doesn't round: 35.68123459 becomes 356812345.
    /// </summary>
    public static int ConvertCoordDouble2Int(double value) => (int)(value * Const.Coord.CoordDouble2Int);

    public static Vector2d ConvertCoordInt2Vector2d(int latitude, int longitude) =>
        new(ConvertCoordInt2Double(latitude), ConvertCoordInt2Double(longitude));

    public static void ConvertCoordVector2d2Int(Vector2d coord, out int latitude, out int longitude) =>
        (latitude, longitude) = (ConvertCoordDouble2Int(coord.X), ConvertCoordDouble2Int(coord.Y));

    /// <summary>
    /// The invariant culture keeps the decimal point; a culture with decimal commas would make the
    /// two numbers run together.
    /// </summary>
    public static string ConvertLocationString(Vector2d location) =>
        string.Create(CultureInfo.InvariantCulture, $"{location.X},{location.Y}");

    /// <summary>
    /// The limits themselves are excluded, so the poles and the 180th meridian don't count as
    /// valid.
    /// </summary>
    public static bool IsValidCoordinate(int latitude, int longitude) =>
        latitude is > -900000000 and < 900000000 && longitude is > -1800000000 and < 1800000000;

    public static void GetPrefectureAndCityIDFromSymbolID(int symbol_id, out int prefecture_id, out int city_id)
    {
        // 113101002 loses its leading 1 and gives 13101002, then city 13101 and prefecture 13. Ids
        // below the prefix, also 0 and negative ones, are raised to it and give 0 for both.
        city_id = Math.Max(symbol_id, kSymbolPrefix) % kSymbolPrefix / kPrefectureSplit;
        prefecture_id = city_id / kPrefectureSplit;
    }

    public static string GetSymbolAddress(int symbol_id)
    {
        GetPrefectureAndCityIDFromSymbolID(symbol_id, out int prefecture, out int city);
        // Both rows must exist; half an address is never returned.
        return
            MasterDataHolder.MasterDataUgcPrefecture?.GetData(prefecture) is { } region
            && MasterDataHolder.MasterDataUgcCity?.GetData(city) is { } town
            ? region.prefectureName + town.cityName
            : "";
    }

    /// <summary>The address with its street or sight: a city has several free places.</summary>
    public static string GetPlaceName(int symbol_id) =>
        $"{GetSymbolAddress(symbol_id)}, {MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id)?.placeName}".TrimEnd(',', ' ');

    public static bool GetSymbolCoord(int symbol_id, out int latitude, out int longitude)
    {
        // Without a row the coordinates are 0, 0, which IsValidCoordinate accepts, so callers have
        // to check the returned bool.
        UgcSymbolMaster? symbol = MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id);
        latitude = symbol?.latitude ?? 0;
        longitude = symbol?.longitude ?? 0;
        return symbol is not null;
    }

    public static bool GetSymbolList(List<int>? symbol_ids, out List<UgcSymbolMaster>? result)
    {
        // Null when there are no ids or no table. Ids without a row are dropped, so the list can
        // be shorter than the ids and no longer match them by index.
        result =
            symbol_ids is null or [] || MasterDataHolder.MasterDataUgcSymbol is not { } symbols
                ? null
                : [.. symbol_ids.Select(symbols.GetData).OfType<UgcSymbolMaster>()];
        return result is { Count: > 0 };
    }

    public static void GetInitialLocation(out int initial_latitude, out int initial_longitude)
    {
        initial_latitude = 350000000;
        initial_longitude = 1350000000;
        // The defaults, 35 degrees north and 135 east, go in by reference, so they stand unless
        // ServerMapProperty replaces them.
        ServerMapProperty.InitialLocation(ref initial_latitude, ref initial_longitude);
    }

    public static void GetInitialZoom(out int initial_zoom)
    {
        initial_zoom = Const.ZoomRange.InitialZoom;
        ServerMapProperty.InitialZoom(ref initial_zoom);
    }

    /// <summary>
    /// Needs the master table: until it is loaded, the answer is false for every id.
    /// </summary>
    public static bool IsOfficialSymbol(int symbol_id) =>
        symbol_id > 0 && IsOfficialSymbol(MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id));

    /// <summary>
    /// A null symbol compares as unequal, so it isn't official.
    /// </summary>
    public static bool IsOfficialSymbol(UgcSymbolMaster? target_symbol) => target_symbol?.symbolType == Ugc.SYMBOL_TYPE_OFFICIAL;

    public static bool GetMovePointCoord(int prefecture_code, out int latitude, out int longitude)
    {
        // One check covers both ends: code 0 gives -1, which as uint is far above any count. Code
        // 1 reads entry 0.
        Vector2? point =
            MovePointData.Get() is { } points && (uint)(prefecture_code - 1) < points.PointList.Count
                ? points.PointList[prefecture_code - 1]
                : null;
        (latitude, longitude) = point is { } found ? (ConvertCoordDouble2Int(found.X), ConvertCoordDouble2Int(found.Y)) : (0, 0);
        return point is not null;
    }

    private static double RadiusTerm(double latitude)
    {
        // 1 at the equator and smaller towards the poles, about 0.9978 at 35 degrees. Dividing the
        // equatorial radius by it gives the radius for east and west at that latitude.
        float sine = MathF.Sin((float)(latitude * DEG_TO_RAD));
        return Math.Sqrt(1 - kEccentricityD * sine * sine);
    }

    /// <summary>Metres.</summary>
    public static double Distance(double point_a_lat, double point_a_lon, double point_b_lat, double point_b_lon)
    {
        // Both radii are taken at the middle latitude and the two ways are joined as on a flat
        // plane, so the result suits short distances.
        double middle = (point_a_lat + point_b_lat) / 2,
            w = RadiusTerm(middle);
        // North and south have a radius of their own, hence the third power of w.
        double y = (point_a_lat - point_b_lat) * DEG_TO_RAD * kEquatorialRadius * (1 - kEccentricityD) / (w * w * w);
        double x = (point_a_lon - point_b_lon) * DEG_TO_RAD * kEquatorialRadius / w * MathF.Cos((float)(middle * DEG_TO_RAD));
        return Math.Sqrt(y * y + x * x);
    }

    /// <summary>Degrees of longitude that a distance in metres covers.</summary>
    public static double DeltaLongitude(double latitude, double distance) =>
        distance / (kEquatorialRadius / RadiusTerm(latitude) * MathF.Cos((float)(latitude * DEG_TO_RAD))) * RAD_TO_DEG;

    /// <summary>Metres that pixels of the screen cover.</summary>
    public static double PixelDistanceOnZoom(float zoom, float pixel) =>
        pixel <= 0 ? 0 : Const.Coord.Zoom0MPP * pixel / (zoom > 0 ? Math.Pow(2, zoom) : 1);
}

/// <summary>Where the map jumps to for each prefecture, by its code less one; latitude first.</summary>
public sealed class MovePointData : EngineObject
{
    private const string kResourcePath = "MapObject/MapMovePointData";

    [SceneData]
    private List<Vector2> m_point_list = [];
    public IReadOnlyList<Vector2> PointList => m_point_list;

    /// <summary>
    /// Null when the asset can't be loaded; GetMovePointCoord then returns false.
    /// </summary>
    public static MovePointData? Get() => App.Current.Assets.TryLoad<MovePointData>(kResourcePath);
}
