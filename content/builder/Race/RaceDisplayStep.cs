/*
 * Builds a colour table of two rows as a built-in resource, taking the colours from the look file
 * when the piece's callback runs.
 */
using System.Text.Json;
using Tavrin.Engine;

namespace Tavrin.Content.Race;

/// <summary>What the displays of a race read by name.</summary>
internal sealed class RaceDisplayStep : Step
{
    private const string Folder = "Race/RaceHUD/RaceInRaceHUD/",
        Look = "content/look/look.json";

    public override string Name => "race displays";

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("colours", build =>
        {
            using var look = JsonDocument.Parse(build.Bytes(Look));
            JsonElement colors = look.RootElement.GetProperty("colors");
            // The ID is the row's key and the token a name under "colors": 0 takes "ink", 1 takes
            // "plastic-0". A token missing there throws and ends the piece.
            StructData Row(int id, string token) => new([("ID", id), ("FontColor", Color.Parse(colors.GetProperty(token).GetString()))]);
            build.BuiltIn(
                Folder + "OrderPlateColorData",
                new ObjectData { Type = "OrderPlateColorData" }.With("m_color_table", new object[] { Row(0, "ink"), Row(1, "plastic-0") })
            );
        });
    }
}
