/*
 * Builds records by reflection from a text table whose header gives the field names. Read makes
 * one record a line and sets each column through Value, which converts by the field's type and
 * calls itself for the entries of a list. Entries that are items go to Entry, which takes them
 * apart by the names in s_entries and sends each part back to Value.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using Tavrin.Protocol.Records;

namespace Tavrin.Content.Tables;

/// <summary>
/// Turns a text table into row records: a column a field. Lists stand with blanks between their entries ("3 5 8"), lists of
/// items with commas inside an entry ("item,quantity,rarity"; a race's reward has its reason before).
/// </summary>
internal static class RowReader
{
    /// <summary>
    /// The names stand in the order of an entry's parts: "1001,5,3" is itemId 1001, quantity 5 and
    /// rarity 3. Another item type in a list needs its names here, or Value would try to convert
    /// its words whole.
    /// </summary>
    private static readonly Dictionary<Type, string[]> s_entries = new()
    {
        [typeof(SimpleItem)] = ["itemId", "quantity", "rarity"],
        [typeof(RaceRewardItem)] = ["raceRewardType", "itemId", "quantity", "rarity"],
    };

    public static List<object> Read(Tsv table, Type record)
    {
        var fields = new List<FieldInfo>();
        foreach (string name in table.Fields)
        {
            // Names must match public fields exactly, case included. The header is checked before
            // any row, so a wrong name is reported even if the table has no rows. Fields without a
            // column keep what the record starts with.
            fields.Add(record.GetField(name) ?? throw new ContentException(table.Path, 1, $"{record.Name} has no field {name}"));
        }
        var rows = new List<object>(table.Rows.Count);
        foreach (Tsv.Row line in table.Rows)
        {
            object row = Activator.CreateInstance(record)!;
            foreach (FieldInfo field in fields)
                field.SetValue(row, Value(line, field.Name, line[field.Name], field.FieldType));
            rows.Add(row);
        }
        return rows;
    }

    private static object Value(Tsv.Row line, string field, string text, Type type)
    {
        if (type == typeof(string))
            return text.Replace("\\n", "\n");
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            Type entry = type.GetGenericArguments()[0];
            var list = (IList)Activator.CreateInstance(type)!;
            // Several blanks count as one, and empty text gives an empty list, not null. As blanks
            // part the entries, a string inside a list can't contain one.
            foreach (string word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                list.Add(
                    s_entries.TryGetValue(entry, out string[]? names)
                        ? Entry(line, field, word, entry, names)
                        : Value(line, field, word, entry)
                );
            }
            return list;
        }
        // An empty cell means the type's default, such as 0 or false. This has to come before the
        // conversion, which would refuse empty text as a number.
        if (text == "")
            return Activator.CreateInstance(type)!;
        try
        {
            // The invariant culture reads numbers alike on every machine. Malformed text and
            // numbers out of range, such as 300 for a byte, are reported with their line; other
            // exceptions pass through.
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            throw line.Wrong($"{field} can't be \"{text}\"");
        }
    }

    private static object Entry(Tsv.Row line, string field, string word, Type type, string[] names)
    {
        // Empty parts are kept, so "1001,,3" still has three and its quantity takes the default,
        // while "1001,5" is refused.
        string[] parts = word.Split(',');
        if (parts.Length != names.Length)
        {
            throw line.Wrong($"{field}: \"{word}\" should be {string.Join(',', names)}");
        }
        object entry = Activator.CreateInstance(type)!;
        for (int i = 0; i < names.Length; i++)
        {
            FieldInfo part = type.GetField(names[i])!;
            part.SetValue(entry, Value(line, field, parts[i], part.FieldType));
        }
        return entry;
    }
}
