/*
 * Reads economy.json once, in the constructor, and answers later lookups by path from memory.
 * Value walks a path to an element, and the other path readers convert what it finds. A table is
 * an object with "fields", the column names, and "rows", arrays of cells in the same order; Row
 * joins the two by name.
 */
using System.Text.Json;

namespace Tavrin.Server;

/// <summary>
/// Prices, odds, rewards and curves: everything of the economy that isn't a master table. A path such as
/// "shop.contents" leads to a value; a table there gives rows whose cells are read by name.
/// </summary>
public sealed class Economy
{
    private readonly JsonElement m_root;

    public Economy()
    {
        using Stream stream = Resources.Open("economy.json");
        using var document = JsonDocument.Parse(stream);
        // The clone outlives the document, which is disposed when the constructor ends.
        m_root = document.RootElement.Clone();
    }

    /// <summary>
    /// Steps down one property per name from the root; a missing name throws, so there are no
    /// defaults.
    /// </summary>
    public JsonElement Value(string path)
    {
        JsonElement value = m_root;
        foreach (string name in path.Split('.'))
            value = value.GetProperty(name);
        return value;
    }

    public int Int(string path) => Value(path).GetInt32();

    public List<SimpleItem> Items(string path) => ReadItems(Value(path));

    public RankingPrizes Prizes(string path) =>
        new(Rows(path).Select(static row => (row.Int("minValue"), row.Int("maxValue"), row.Items("simpleItemList"))));

    public IEnumerable<Row> Rows(string path) => Rows(Value(path));

    public static IEnumerable<Row> Rows(JsonElement table)
    {
        // With fields ["id", "price"], "price" maps to 1, so Int("price") reads cell 1 of a row. A
        // field named twice throws here.
        var columns = table
            .GetProperty("fields")
            .EnumerateArray()
            .Select((field, index) => (Name: field.GetString()!, index))
            .ToDictionary(field => field.Name, field => field.index);
        return table.GetProperty("rows").EnumerateArray().Select(row => new Row(columns, row));
    }

    /// <summary>An item stands as [item id, quantity, rarity].</summary>
    public static SimpleItem ReadItem(JsonElement item) =>
        new()
        {
            itemId = item[0].GetInt32(),
            quantity = item[1].GetInt32(),
            rarity = item[2].GetInt32(),
        };

    public static List<SimpleItem> ReadItems(JsonElement items) => [.. items.EnumerateArray().Select(ReadItem)];

    public readonly struct Row(Dictionary<string, int> columns, JsonElement cells)
    {
        public JsonElement this[string column] => cells[columns[column]];

        public int Int(string column) => this[column].GetInt32();

        public double Number(string column) => this[column].GetDouble();

        public string Text(string column) => this[column].GetString()!;

        public SimpleItem OneItem(string column) => ReadItem(this[column]);

        public List<SimpleItem> Items(string column) => ReadItems(this[column]);
    }
}
