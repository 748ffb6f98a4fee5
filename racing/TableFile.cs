using System.Globalization;
using System.Reflection;

namespace Tavrin.Racing;

/// <summary>Reads a content table (tabs, a line of column names first) that is built in.</summary>
internal static class TableFile
{
    /// <summary>A table that is written out under its row record's name.</summary>
    public static List<TRow> Master<TRow>()
        where TRow : new() => Rows<TRow>($"tables.master.{typeof(TRow).Name}.tsv");

    /// <summary>Columns fill the fields of the same name; other columns are left out.</summary>
    public static List<TRow> Rows<TRow>(string name)
        where TRow : new()
    {
        using var reader = new StreamReader(
            typeof(TableFile).Assembly.GetManifestResourceStream(name) ?? throw new FileNotFoundException($"{name} isn't built in")
        );
        FieldInfo?[] fields = [.. reader.ReadLine()!.Split('\t').Select(column => typeof(TRow).GetField(column))];
        List<TRow> rows = [];
        while (reader.ReadLine() is { } line)
        {
            if (line == "")
                continue;
            string[] cells = line.Split('\t');
            var row = new TRow();
            for (int i = 0; i < cells.Length; i++)
            {
                if (fields[i] is { } field && Read(cells[i], field.FieldType) is { } value)
                    field.SetValue(row, value);
            }
            rows.Add(row);
        }
        return rows;
    }

    // An empty cell leaves the field as it is.
    private static object? Read(string cell, Type type) =>
        cell == ""
            ? null
            : Type.GetTypeCode(type) switch
            {
                TypeCode.Int32 => int.Parse(cell, CultureInfo.InvariantCulture),
                TypeCode.Int64 => long.Parse(cell, CultureInfo.InvariantCulture),
                TypeCode.Single => float.Parse(cell, CultureInfo.InvariantCulture),
                TypeCode.Boolean => cell is "true" or "1",
                TypeCode.String => cell,
                _ => null,
            };
}
