/*
 * Turns the master tables into what the map is drawn from: one point for each city code, roads
 * between those points, and names. FromTables places the cities first, then strings those of a
 * prefecture together and picks one as its center, and last joins the centers of near prefectures.
 * TilePainter makes land and streets of the result, TileMap makes labels.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>
/// The country as it follows from its places: there is land where they are, roads join the cities, and everything between is chance
/// that always falls the same way.
/// </summary>
public sealed class MapLand
{
    /// <summary>Prefectures that are closer than this, in degrees, hang together.</summary>
    private const double NEIGHBOURS = 1.17;

    public readonly record struct City(double Latitude, double Longitude, int Prefecture, int Region);

    public readonly record struct Road(City From, City To, bool IsMain);

    public readonly record struct Name(string Text, Vector2d Location, bool IsPrefecture);

    public required City[] Cities { get; init; }
    public required Road[] Roads { get; init; }
    public required Name[] Names { get; init; }

    /// <summary>
    /// A missing table leads to an empty country, region 0 or an empty name, not to an error.
    /// </summary>
    public static MapLand FromTables()
    {
        List<Name> names = [];
        List<City> cities = [];
        foreach (
            IGrouping<int, UgcSymbolMaster> city in (MasterDataHolder.MasterDataUgcSymbol?.Rows ?? []).GroupBy(static symbol =>
                symbol.cityCode
            )
        )
        {
            UgcSymbolMaster first = city.First();
            int region = MasterDataHolder
                .MasterDataUgcArea?.Rows.FirstOrDefault(area => area.prefectureCode == first.prefectureCode)
                ?.ugcRegionId
                ?? 0;
            cities.Add(
                new City(
                    city.Average(static symbol => symbol.latitude) * Const.Coord.CoordInt2Double,
                    city.Average(static symbol => symbol.longitude) * Const.Coord.CoordInt2Double,
                    first.prefectureCode,
                    region
                )
            );
            names.Add(
                new Name(
                    MasterDataHolder.MasterDataUgcCity?.GetData(city.Key)?.cityName.Trim(' ', ',') ?? "",
                    Of(cities[^1]),
                    IsPrefecture: false
                )
            );
        }
        List<Road> roads = [];
        List<City> centers = [];
        foreach (IGrouping<int, City> prefecture in cities.GroupBy(static city => city.Prefecture))
        {
            City[] own = [.. prefecture];
            // A chain in the order of the table: 4 cities give 3 roads, a single one gives none.
            for (int i = 1; i < own.Length; i++)
                roads.Add(new Road(own[i - 1], own[i], IsMain: false));
            // The middle of the chain, not of the area: the third of 5 cities, and also the third
            // of 4.
            centers.Add(own[own.Length / 2]);
            names.Add(
                new Name(
                    MasterDataHolder.MasterDataUgcPrefecture?.GetData(prefecture.Key)?.prefectureName ?? "",
                    Of(centers[^1]),
                    IsPrefecture: true
                )
            );
        }
        // The smaller code comes first, so a pair is joined once and no center with itself.
        // Longitude isn't narrowed here: 1.0 north and 0.5 east is 1.25 squared, below 1.3689, and
        // makes a road.
        foreach (City a in centers)
        foreach (City b in centers)
            if (a.Prefecture < b.Prefecture && (Of(a) - Of(b)).SquaredLength < NEIGHBOURS * NEIGHBOURS)
                roads.Add(new Road(a, b, IsMain: true));
        return new MapLand
        {
            Cities = [.. cities],
            Roads = [.. roads],
            Names = [.. names],
        };
    }

    /// <summary>
    /// Latitude is X and longitude is Y; TileMap reads locations in this order.
    /// </summary>
    private static Vector2d Of(City city) => new(city.Latitude, city.Longitude);
}
