/*
 * Draws each person of the cast once for every expression and files the pictures under the names
 * by which the game asks for them. Pieces makes one piece for each SVG; Draw collects the
 * expressions that apply to that person, and Figure returns the drawing with just the right layers
 * showing. The result is encoded as a texture and put into the menu bundle, and some pictures also
 * go into the built-in resources for the race display. The layer ids in the SVG, the kinds in
 * s_kinds and the keys in the expression table must agree, or the build stops.
 */
using System.Text;
using System.Text.Json;
using System.Xml.Linq;
using Tavrin.Content.Pictures;
using Tavrin.Engine;

namespace Tavrin.Content.Cast;

/// <summary>
/// The people with all their expressions: "wren-explain" is a file of layers and a row of the table that says which of them are
/// seen. Whoever speaks, sells or races is looked up by such a name, or by a number that stands for the normal face.
/// </summary>
internal sealed class CastStep : Step
{
    private const string Folder = "content/cast";
    private const string Expressions = Folder + "/expressions.json";
    private const string Bundle = "Menu/Illust";
    private const int Quality = 90;

    /// <summary>
    /// These are both the keys of a row and the beginnings of layer ids, as in "eyes-2". Layers
    /// with other ids are left as drawn.
    /// </summary>
    private static readonly string[] s_kinds = ["brows", "eyes", "mouth", "hand", "mark"];

    // The pictures beside the commentary, in the order of their numbers.
    private static readonly string[] s_announcing = ["normal", "thumb-up", "fist", "heat-up", "scream", "praise"];

    public override string Name => "cast";

    public override IReadOnlyList<string> Code => [.. base.Code, "content/builder/Pictures"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        inputs
            .Find(Folder, "*.svg")
            .Select(path => new Piece(Path.GetFileNameWithoutExtension(path), build => Draw(build, path), Given: path));

    private static void Draw(PieceBuild build, string path)
    {
        string person = Path.GetFileNameWithoutExtension(path);
        using var table = JsonDocument.Parse(build.Bytes(Expressions));
        // A person's own expressions come before those for all. A name found in both is drawn
        // once, and Figure then picks the person's own row. A person without an entry in the table
        // makes GetProperty throw, so even an empty one is needed.
        IEnumerable<string> rows = table
            .RootElement.GetProperty(person)
            .EnumerateObject()
            .Concat(table.RootElement.GetProperty("all").EnumerateObject())
            .Select(row => row.Name)
            .Distinct();
        int number = Number(build, person);
        foreach (string expression in rows)
        {
            PictureDrawer.Drawn drawn = PictureDrawer.Draw(
                path,
                Encoding.UTF8.GetBytes(Figure(build, person, expression).ToString(SaveOptions.DisableFormatting)),
                1
            );
            Texture texture = PictureFile.Encode(drawn, Quality);
            // The normal face has the bare name, the others a suffix: "wren" and "wren-explain".
            string name = expression == "normal" ? person : $"{person}-{expression}";
            texture.Name = "Page/" + name;
            build.Bundle(Bundle, texture.Name, texture);
            Sprite sprite = new(texture) { Name = name };
            build.Bundle(Bundle, $"Texture/{name}.png", sprite);
            if (expression == "normal")
            {
                // The normal face answers to several names with one sprite. A person "wren" with
                // number 3 is found as Texture/wren.png, Texture/wren-normal.png and
                // Texture/3.png.
                build.Bundle(Bundle, $"Texture/{person}-normal.png", sprite);
                // Zero means that the economy's table of faces has no row for this person.
                if (number > 0)
                {
                    build.Bundle(Bundle, $"Texture/{number}.png", sprite);
                }
            }
            if (person == "wren" && (expression is "normal" or "explain"))
            {
                texture.Name = $"Race/RaceHUD/Talk/{name}.picture";
                build.BuiltIn(texture.Name, texture);
                build.BuiltIn($"Race/RaceHUD/Talk/{name}", new Sprite(texture));
            }
            // The position in s_announcing becomes the file's name, so "fist" is stored as 2 and
            // reordering that list changes which picture a number shows. An expression outside the
            // list gives -1 and is left out here.
            if (person is "orvek" or "herald" && Array.IndexOf(s_announcing, expression) is >= 0 and var image)
            {
                texture.Name = $"Race/RaceHUD/Announcer/{person}/{image}.picture";
                build.BuiltIn(texture.Name, texture);
                build.BuiltIn($"Race/RaceHUD/Announcer/{person}/{image}", new Sprite(texture));
            }
        }
    }

    /// <summary>The drawing of a person with one of the expressions.</summary>
    public static XDocument Figure(Inputs inputs, string person, string expression)
    {
        string path = $"{Folder}/{person}.svg";
        using var table = JsonDocument.Parse(inputs.Bytes(Expressions));
        // A person's own row replaces the common one whole. Kinds that it leaves out aren't filled
        // in from "all", so their layers stay hidden.
        JsonElement row =
            table.RootElement.TryGetProperty(person, out JsonElement own) && own.TryGetProperty(expression, out JsonElement special)
                ? special
            : table.RootElement.GetProperty("all").TryGetProperty(expression, out JsonElement usual) ? usual
            : throw new ContentException(Expressions, 0, $"{person} has no expression {expression}");
        var drawing = XDocument.Parse(inputs.Text(path));
        Show(drawing, row, path);
        return drawing;
    }

    /// <summary>Of the layers that change, exactly those of the row are seen.</summary>
    private static void Show(XDocument drawing, JsonElement row, string path)
    {
        // The ids that must be visible. A kind holds one value or an array of them: {"brows": 1,
        // "mark": [2, 3]} gives brows-1, mark-2 and mark-3. A kind that the row lacks adds
        // nothing, which hides all of its layers.
        HashSet<string> seen =
        [
            .. s_kinds
                .Where(kind => row.TryGetProperty(kind, out _))
                .SelectMany(kind =>
                    row.GetProperty(kind) is { ValueKind: JsonValueKind.Array } several
                        ? several.EnumerateArray().Select(one => $"{kind}-{one}")
                        : [$"{kind}-{row.GetProperty(kind)}"]
                ),
        ];
        foreach (
            XElement layer in drawing
                .Descendants()
                .Where(element => element.Attribute("id") is { } id && s_kinds.Any(kind => id.Value.StartsWith(kind + "-")))
        )
        {
            string id = layer.Attribute("id")!.Value;
            // An inline style takes precedence over the display attribute in SVG, so a display set
            // there would defeat the next step.
            layer.Attribute("style")?.Remove();
            // Remove both answers whether the layer is wanted and ticks it off. A null value
            // deletes the attribute, which makes the layer visible. If two layers had the same id,
            // the second would be hidden.
            layer.SetAttributeValue("display", seen.Remove(id) ? null : "none");
        }
        // Whatever is left was asked for by the row but matched no layer in the drawing.
        if (seen.Count > 0)
        {
            throw new ContentException(path, 0, $"there is no layer {string.Join(", ", seen)}");
        }
    }

    /// <summary>
    /// Looks the person up in the economy's faces, where a row begins with the name and then the
    /// number. Gives 0 when there is no such row.
    /// </summary>
    private static int Number(PieceBuild build, string person)
    {
        using var economy = JsonDocument.Parse(build.Bytes("content/economy/economy.json"));
        return economy
            .RootElement.GetProperty("faces")
            .GetProperty("rows")
            .EnumerateArray()
            .Where(row => row[0].GetString() == person)
            .Select(row => row[1].GetInt32())
            .FirstOrDefault();
    }
}
