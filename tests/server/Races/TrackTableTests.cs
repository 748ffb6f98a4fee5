/*
 * Compares the geometry that races are computed with against the rows of track.json that models
 * are built from. The test indexes those rows by item number, gathers the pieces of all courses
 * and two start slopes, and looks each one up. Number reads a field and Root finds the folder that
 * the path starts from.
 */
using System.Text.Json;
using Tavrin.Protocol.Machines;

namespace Tavrin.Tests.Server.Races;

/// <summary>Machines are raced on numbers and shown on models: both must mean the same pieces.</summary>
public class TrackTableTests
{
    [Fact]
    public void Raced_pieces_are_the_ones_that_are_built()
    {
        using var table = JsonDocument.Parse(File.ReadAllText(Path.Combine(Root(), "content", "models", "track.json")));
        // A row can serve several items, but an item in two rows makes ToDictionary throw.
        var built = table
            .RootElement.GetProperty("pieces")
            .EnumerateArray()
            .SelectMany(row => row.GetProperty("items").EnumerateArray(), (row, item) => (Item: item.GetInt32(), Row: row))
            .ToDictionary(pair => pair.Item, pair => pair.Row);
        IEnumerable<TrackPiece> raced = RaceCatalogue
            .Default.Courses.Values.SelectMany(course => course.Sections)
            .Distinct()
            .Select(laid => RaceCatalogue.Default.Piece(laid)!)
            .Append(RaceCatalogue.Default.StartSlope(3))
            .Append(RaceCatalogue.Default.StartSlope(5))
            .Where(piece => !piece.IsMirrored);
        foreach (TrackPiece? piece in raced)
        {
            JsonElement row = built[piece.ItemId];
            double turn = Number(row, "angle");
            // A curve's length is its arc: radius 2 at 90 degrees gives 3.14 m.
            double length = turn == 0 ? Number(row, "length") : Number(row, "radius") * turn * Math.PI / 180;
            Assert.True(Math.Abs(length - piece.Length) < 0.001, $"{piece.ItemId}: built {length} m, raced {piece.Length} m");
            Assert.Equal((turn, Number(row, "side"), piece.Lanes), (piece.Turn, piece.Side, row.GetProperty("lanes").GetInt32()));
            Assert.Equal(Number(row, "rise"), piece.Rise, 3);
            // The table holds degrees, the race a tangent: 45 becomes 1.
            Assert.Equal(Math.Tan(Number(row, "bank") * Math.PI / 180), piece.Bank, 3);
            // A missing or unknown word counts as no lane change.
            string? change = row.TryGetProperty("change", out JsonElement text) ? text.GetString() : "";
            Assert.Equal(
                change switch
                {
                    "right" => LCType.RightShift,
                    "12" => LCType.OneTwo,
                    "45" => LCType.FourFive,
                    _ => LCType.None,
                },
                piece.Change
            );
        }
    }

    /// <summary>
    /// Rows may omit a field; it then counts as zero.
    /// </summary>
    private static double Number(JsonElement row, string name) => row.TryGetProperty(name, out JsonElement value) ? value.GetDouble() : 0;

    private static string Root()
    {
        // Climbs from the test's output folder to the one with the solution, so the tests must run
        // somewhere below it.
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Tavrin.slnx")))
            folder = folder.Parent!;
        return folder.FullName;
    }
}
