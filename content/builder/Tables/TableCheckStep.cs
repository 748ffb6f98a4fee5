/*
 * Looks through the finished tables for references without a target and calls build.Problem for
 * each. Check loads the output of the "tables" step as JSON, then goes through the links of
 * links.tsv, the item and text ids in the tables, the names in ItemMaster and last the economy
 * file. Everywhere and Below flatten a table into single Values, Column picks one field of them,
 * and Report turns the ones without a target into problems with a place to look.
 */
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tavrin.Content.Tables;

/// <summary>Finds values in the master tables that point to nothing: the links of links.tsv, every item (the economy's too) and every
/// text.</summary>
internal sealed partial class TableCheckStep : Step
{
    private const string Links = "content/tables/links.tsv";

    public override string Name => "table-check";

    public override IReadOnlyList<string> After => ["tables", "texts"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("links", Check)];

    private static void Check(PieceBuild build)
    {
        // The key is the bare file name, which is how links.tsv names a table:
        // master/ItemMaster.json becomes ItemMaster.
        var tables = build
            .AllFrom("tables")
            .ToDictionary(
                path => Path.GetFileNameWithoutExtension(path),
                path => JsonDocument.Parse(build.From("tables", path)!).RootElement
            );
        HashSet<string> texts = [.. Column(tables["TextMaster"], "id").Select(value => value.Text)];
        foreach (Tsv.Row link in Tsv.Read(build, Links).Rows)
        {
            // Such a target is no table field but the beginning of a text id, which the value
            // completes in upper case: TEXT_ID_PART_ with the value ab1 needs the text
            // TEXT_ID_PART_AB1.
            if (link["to"].StartsWith("TEXT_ID_"))
            {
                Report(
                    build,
                    link["from"],
                    Values(link, "from").Where(value => !texts.Contains(link["to"] + value.Text.ToUpperInvariant())),
                    $"the texts as {link["to"]}..."
                );
                continue;
            }
            HashSet<string> known = [.. Values(link, "to").Select(value => value.Text)];
            Report(build, link["from"], Values(link, "from").Where(value => !known.Contains(value.Text)), link["to"]);
        }

        HashSet<string> items = [.. Column(tables["ItemMaster"], "itemId").Select(value => value.Text)];
        // These two hold the ids that the others are checked against; ItemMaster's names have
        // their own check below.
        foreach ((string name, JsonElement rows) in tables.Where(table => table.Key is not ("ItemMaster" or "TextMaster")))
        {
            // The ending without its first letter takes in itemId as well as longer names such as
            // rewardItemId.
            Report(
                build,
                name,
                Everywhere(rows).Where(value => value.Field.EndsWith("temId") && !items.Contains(value.Text)),
                "ItemMaster"
            );
            Report(
                build,
                name,
                Everywhere(rows).Where(value => value.Text.StartsWith("TEXT_ID_") && !texts.Contains(value.Text)),
                "the texts"
            );
        }
        // A name has to be a text id, so it is checked whether or not it begins with TEXT_ID_,
        // unlike the values above.
        Report(build, "ItemMaster", Column(tables["ItemMaster"], "name").Where(value => !texts.Contains(value.Text)), "the texts");

        // Going through the raw text line by line gives each problem its line number, counted from
        // 1. The pattern finds an item only if its eight-digit id, quantity and rarity stand on
        // one line with one blank after each comma, as in [12345678, 5, 3].
        string[] lines = build.Text(TableSources.Economy).Split('\n');
        for (int i = 0; i < lines.Length; i++)
        {
            foreach (Match item in Item().Matches(lines[i]).Where(item => !items.Contains(item.Groups[1].Value)))
            {
                build.Problem(TableSources.Economy, i + 1, $"item {item.Groups[1].Value} is not in ItemMaster");
            }
        }

        IEnumerable<Value> Values(Tsv.Row link, string side)
        {
            // Both sides are written as Table.field, except for text targets, which don't come
            // here. An unknown table throws at the link's line and ends the check, whereas a
            // missing value is only reported.
            string[] names = link[side].Split('.');
            return tables.TryGetValue(names[0], out JsonElement rows)
                ? Column(rows, names[1])
                : throw link.Wrong($"there is no table {names[0]}");
        }
    }

    private static void Report(PieceBuild build, string from, IEnumerable<Value> missing, string to)
    {
        string table = from.Split('.')[0];
        string path = $"content/tables/master/{table}.tsv";
        Tsv? written = build.Exists(path) ? Tsv.Read(build, path) : null;
        foreach (Value value in missing)
        {
            build.Problem(written is null ? table : path, written?.Rows[value.Row].Line ?? 0, $"{value.Field} {value.Text} is not in {to}");
        }
    }

    /// <summary>
    /// A row that lacks the field gives nothing.
    /// </summary>
    private static IEnumerable<Value> Column(JsonElement rows, string field) => Everywhere(rows).Where(value => value.Field == field);

    /// <summary>All values of all rows, also those in lists; what stands for "none" is left out of the rows already.</summary>
    private static IEnumerable<Value> Everywhere(JsonElement rows) =>
        rows.EnumerateArray()
            .Index()
            .SelectMany(row => row.Item.EnumerateObject().SelectMany(field => Below(row.Index, field.Name, field.Value)));

    /// <summary>
    /// The row stays that of the outermost record, while the field becomes the innermost name: an
    /// item inside a rewardList is found as itemId. Entries of a plain list keep the list's name.
    /// </summary>
    private static IEnumerable<Value> Below(int row, string field, JsonElement value) =>
        value.ValueKind switch
        {
            JsonValueKind.Array => value.EnumerateArray().SelectMany(entry => Below(row, field, entry)),
            JsonValueKind.Object => value.EnumerateObject().SelectMany(inner => Below(row, inner.Name, inner.Value)),
            _ => [new Value(row, field, value.ToString())],
        };

    /// <summary>Items in the economy stand as [id, quantity, rarity].</summary>
    [GeneratedRegex(@"\[(\d{8}), -?\d+, \d\]")]
    private static partial Regex Item();

    /// <summary>
    /// Row counts from 0 within its table. Text is the value written out, so the number 5 and the
    /// string "5" are equal when compared.
    /// </summary>
    private readonly record struct Value(int Row, string Field, string Text);
}
