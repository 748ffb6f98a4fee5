/*
 * Builds two built-in objects in a single piece: a catalogue of icons, made from constants through
 * Icons and Count, and a list of points, read from the table of prefectures. Both go out through
 * the same PieceBuild, so a change in the table makes the catalogue again as well.
 */
using System.Globalization;
using System.Numerics;
using Tavrin.Content.Tables;
using Tavrin.Engine;

namespace Tavrin.Content.Stations;

/// <summary>What the map of stations brings along: the pictures of its marks by their numbers, and where each prefecture lies.</summary>
internal sealed class StationMapStep : Step
{
    private const string Prefectures = "content/tables/prefectures.tsv",
        Texture = "MapObject/Texture/";

    public override string Name => "station map";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("catalogue and places", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        build.BuiltIn(
            "MapObject/SymbolIconCatalog",
            new ObjectData { Type = "SymbolIconCatalog" }
                .With("m_symbol_stand_icon_datas", Icons("Stand", 1, 3))
                .With("m_symbol_pin_icon_datas", Icons("Pin", 0, 6))
                .With("m_symbol_sub_icon_datas", Icons("Sign", 0, 5))
                .With("m_popularity_datas", new[] { Count(1, 0, "#10211F"), Count(10, 1, "#10211F"), Count(50, 2, "#FFFFFF") })
        );
        // The code itself isn't written, only the place in the array tells the prefectures apart.
        // It is parsed for sorting because as text 10 would come before 2. X holds the latitude, Y
        // the longitude.
        build.BuiltIn(
            "MapObject/MapMovePointData",
            new ObjectData { Type = "MovePointData" }.With(
                "m_point_list",
                Tsv.Read(build, Prefectures)
                    .Rows.OrderBy(static row => int.Parse(row["prefectureCode"]))
                    .Select(static row => new Vector2(Number(row["latitude"]), Number(row["longitude"])))
                    .ToArray()
            )
        );
    }

    /// <summary>
    /// Under a culture with a decimal comma, the point in 35.5 would not be read as a decimal
    /// point.
    /// </summary>
    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// The last argument is how many, not the last number: Icons("Pin", 0, 6) gives the IDs 0 to 5,
    /// with pictures MapObject/Texture/Pin0 to Pin5.
    /// </summary>
    private static StructData[] Icons(string kind, int first, int count) =>
        [.. Enumerable.Range(first, count).Select(id => new StructData([("ID", id), ("IconImage", new AssetRef($"{Texture}{kind}{id}"))]))];

    private static StructData Count(int minimum, int picture, string ink) =>
        new([("Minimum", minimum), ("IconImage", new AssetRef($"{Texture}Count{picture}")), ("FontColor", Color.Parse(ink))]);
}
