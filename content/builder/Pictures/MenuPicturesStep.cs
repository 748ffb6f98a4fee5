/*
 * Makes the pictures listed in a table, one piece for each bundle named there. Build goes through
 * the bundle's rows; Values expands a row into sets of values, and each set fills the sprite name,
 * the path of the drawing and, through Composer, the drawing itself. Small pictures are gathered
 * and painted into shared pages at the end, larger ones are written at once with their own
 * texture. Both overloads of Write lead to the bundle or, for "-", to what ships with the game.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Tavrin.Content.Tables;
using Tavrin.Engine;

namespace Tavrin.Content.Pictures;

/// <summary>
/// The pictures that data names: badges, banners, marks, plates. Each row of the table makes one from a drawing, or many when its
/// values are lists ("n=1,2,3; glyph=star,cup,race") or the rows of a table ("rows=season/classes").
/// </summary>
internal sealed partial class MenuPicturesStep : Step
{
    private const string Folder = "content/pictures",
        Table = Folder + "/pictures.tsv";

    /// <summary>In place of a bundle: these ship with the game.</summary>
    private const string ShipsWithGame = "-";

    /// <summary>What is larger keeps a texture of its own.</summary>
    private const int LargestOnPage = 400;

    public override string Name => "menu pictures";

    /// <summary>
    /// Values and texts are read from the finished tables, and Composer takes machine and item
    /// pictures from the other two steps.
    /// </summary>
    public override IReadOnlyList<string> After => ["tables", "machine pictures", "item pictures"];

    /// <summary>
    /// Composer has figures drawn by CastStep, so the code in that folder counts towards this step.
    /// </summary>
    public override IReadOnlyList<string> Code => [.. base.Code, "content/builder/Cast"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        Tsv.Read(inputs, Table)
            .Rows.Select(row => row["bundle"])
            .Distinct()
            .Select(bundle => new Piece(bundle, build => Build(build, bundle), Given: bundle));

    private static void Build(PieceBuild build, string bundle)
    {
        // One composer serves the whole piece, so its atlas sources are searched once.
        var composer = new Composer(build);
        List<PicturePages.Entry> small = [];
        foreach (Tsv.Row row in Tsv.Read(build, Table).Rows.Where(row => row["bundle"] == bundle))
        {
            // An empty scale means 1.
            float scale = row["scale"] == "" ? 1 : float.Parse(row["scale"], CultureInfo.InvariantCulture);
            foreach (Dictionary<string, string> values in Values(build, row))
            {
                string path = $"{Folder}/{Filled(row, row["drawing"], values)}.svg",
                    name = Filled(row, row["name"], values);
                PictureDrawer.Drawn drawn = PictureDrawer.Draw(path, Encoding.UTF8.GetBytes(composer.Compose(path, values)), scale);
                // The longer side as drawn decides: 400 still goes onto a page, 401 does not.
                if (Math.Max(drawn.Width, drawn.Height) <= LargestOnPage)
                {
                    small.Add(new PicturePages.Entry(name, drawn, scale));
                    continue;
                }
                Texture texture = PictureFile.Encode(drawn, 92);
                // The texture lies below "Page/", which keeps the plain name free for the sprite
                // that loaders ask for.
                texture.Name = $"Page/{bundle}/{name}";
                Write(build, bundle, texture.Name, texture);
                Write(build, bundle, name, new Sprite(texture, unitsPerPixel: 1 / scale));
            }
        }
        // A bundle with nothing but large pictures needs no page.
        if (small.Count == 0)
            return;
        PicturePages.Entry[] entries = [.. small];
        Texture[] pages = PicturePages.Paint(entries, $"Page/{bundle}/", 1024);
        foreach (Texture page in pages)
            Write(build, bundle, page.Name, page);
        foreach (PicturePages.Entry entry in entries)
        {
            Write(
                build,
                bundle,
                entry.Name,
                new Sprite(pages[entry.Page], entry.PlaceOn(pages[entry.Page]), unitsPerPixel: 1 / entry.Scale)
            );
        }
    }

    /// <summary>Sprites are named after their files: loaders compare the names.</summary>
    private static void Write(PieceBuild build, string bundle, string name, Sprite sprite)
    {
        // "badge/cup" gives a sprite named "cup". In a bundle it lies at "badge/cup.png", among
        // the built-in assets at "badge/cup".
        sprite.Name = Path.GetFileName(name);
        // The type argument must stay: without it the call would choose this same method again and
        // never end.
        Write<Sprite>(build, bundle, bundle == ShipsWithGame ? name : name + ".png", sprite);
    }

    private static void Write<T>(PieceBuild build, string bundle, string path, T asset)
        where T : EngineObject
    {
        if (bundle == ShipsWithGame)
        {
            build.BuiltIn(path, asset);
        }
        else
        {
            build.Bundle(bundle, path, asset);
        }
    }

    /// <summary>One set of values for each picture of the row.</summary>
    private static IEnumerable<Dictionary<string, string>> Values(PieceBuild build, Tsv.Row row)
    {
        // Splits at the first = only, so a value may contain others. "n=1,2,3; glyph=star,cup"
        // becomes two lists, n with three entries and glyph with two.
        var lists = row["values"]
            .Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
            .Select(static value => value.Contains('=') ? value.Split('=', 2) : throw new InvalidDataException($"'{value}' has no ="))
            .ToDictionary(pair => pair[0], pair => pair[1].Split(','));
        // "rows" is taken out so that it is not filled in as a list itself. With it, the table's
        // rows decide how many pictures there are; without it, the longest list does, and a row
        // without values still makes one.
        IEnumerable<Dictionary<string, string>> all = lists.Remove("rows", out string[]? table)
            ? Rows(build, row, table[0])
            : Enumerable
                .Range(0, lists.Values.Select(list => list.Length).DefaultIfEmpty(1).Max())
                .Select(_ => new Dictionary<string, string>());
        foreach ((int i, Dictionary<string, string> values) in all.Index())
        {
            // Counts from 1 and replaces a column of the same name.
            values["i"] = (i + 1).ToString();
            foreach ((string name, string[] list) in lists)
            {
                // Shorter lists start again: with star,cup the third picture gets star. An entry
                // may itself contain {i} or a column of the table row, so "TEXT_ID_{i}" is filled
                // first and then exchanged for the text with that id.
                string value = Filled(row, list[i % list.Length], values);
                values[name] = value.StartsWith("TEXT_ID_") ? TextOf(build, row, value) : value;
            }
            yield return values;
        }
    }

    /// <summary>The rows of a master table or of a list in the economy; "ItemMaster itemId 402" takes those that begin so.</summary>
    private static IEnumerable<Dictionary<string, string>> Rows(PieceBuild build, Tsv.Row row, string wanted)
    {
        // Either the table alone, or table, column and beginning, parted by single spaces. Rows
        // are compared as text, so 402 also takes 40217.
        string[] words = wanted.Split(' ');
        string table = words[0];
        return words.Length == 1
            ? AllRows(build, row, table)
            : AllRows(build, row, table).Where(one => one[words[1]].StartsWith(words[2], StringComparison.Ordinal));
    }

    /// <summary>
    /// Gives each row as texts by column name. A finished master table comes first; if there is
    /// none of that name, the name is read as a path into the economy file, so "season/classes"
    /// means "classes" inside "season".
    /// </summary>
    public static IEnumerable<Dictionary<string, string>> AllRows(PieceBuild build, Tsv.Row row, string table)
    {
        if (build.From("tables", $"master/{table}.json") is { } master)
        {
            return JsonDocument
                .Parse(master)
                .RootElement.EnumerateArray()
                .Select(one => one.EnumerateObject().ToDictionary(field => field.Name, field => field.Value.ToString()))
                .ToList();
        }
        JsonElement place = JsonDocument.Parse(build.Bytes(TableSources.Economy)).RootElement;
        foreach (string step in table.Split('/'))
        {
            place = place.TryGetProperty(step, out JsonElement inner) ? inner : throw row.Wrong($"there is no {table}");
        }
        // A list in the economy has one of two forms: objects with named fields, or "fields" once
        // and "rows" of bare values. Fields id,name with the row 1,"a" give id=1 and name=a. Zip
        // ends with the shorter side, so a short row lacks its last columns.
        return place.ValueKind == JsonValueKind.Array
            ? place
                .EnumerateArray()
                .Select(one => one.EnumerateObject().ToDictionary(field => field.Name, field => field.Value.ToString()))
                .ToList()
            : place
                .GetProperty("rows")
                .EnumerateArray()
                .Select(one =>
                    place
                        .GetProperty("fields")
                        .EnumerateArray()
                        .Select(field => field.GetString()!)
                        .Zip(one.EnumerateArray())
                        .ToDictionary(pair => pair.First, pair => pair.Second.ToString())
                )
                .ToList();
    }

    /// <summary>
    /// A placeholder without a value stops the build and names the table row, so no braces end up
    /// in a file name.
    /// </summary>
    private static string Filled(Tsv.Row row, string text, Dictionary<string, string> values) =>
        Value()
            .Replace(text, match =>
                values.TryGetValue(match.Groups[1].Value, out string? value) ? value : throw row.Wrong($"nobody says what {match.Value} is")
            );

    /// <summary>
    /// Takes the first text with this id; an unknown id is an error of the table row.
    /// </summary>
    private static string TextOf(PieceBuild build, Tsv.Row row, string id) =>
        JsonDocument
            .Parse(build.From("tables", "master/TextMaster.json")!)
            .RootElement.EnumerateArray()
            .Where(text => text.GetProperty("id").GetString() == id)
            .Select(text => text.GetProperty("text").GetString()!)
            .FirstOrDefault()
        ?? throw row.Wrong($"there is no text {id}");

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Value();
}
