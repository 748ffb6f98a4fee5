namespace Tavrin.Content.Tables;

/// <summary>
/// A table as text: a line with the fields' names, then a row a line, cells between tabs. Lines that begin with "#" are
/// remarks. Blanks inside a cell belong to it.
/// </summary>
public sealed class Tsv
{
    private readonly Dictionary<string, int> m_columns = new(StringComparer.Ordinal);

    private Tsv(string path, string[] fields)
    {
        Path = path;
        Fields = fields;
        for (int i = 0; i < fields.Length; i++)
            m_columns[fields[i]] = i;
    }

    public string Path { get; }

    public IReadOnlyList<string> Fields { get; }

    public List<Row> Rows { get; } = [];

    public static Tsv Read(Inputs inputs, string path)
    {
        string[] lines = inputs.Text(path).Split('\n');
        Tsv? table = null;
        for (int i = 0; i < lines.Length; i++)
        {
            string line = lines[i].TrimEnd('\r');
            if (line == "" || line[0] == '#')
                continue;
            string[] cells = line.Split('\t');
            if (table is null)
            {
                table = new Tsv(path, cells);
            }
            else if (cells.Length > table.Fields.Count)
            {
                throw new ContentException(path, i + 1, $"{cells.Length} cells for {table.Fields.Count} fields");
            }
            else
            {
                table.Rows.Add(new Row(table, i + 1, cells));
            }
        }
        return table ?? throw new ContentException(path, 1, "the line with the fields' names is missing");
    }

    /// <summary>One row with its place in the file.</summary>
    public sealed class Row(Tsv table, int line, string[] cells)
    {
        public int Line => line;

        /// <summary>The text of a cell; empty where the line ends early.</summary>
        public string this[string field] =>
            table.m_columns.TryGetValue(field, out int column)
                ? column < cells.Length
                    ? cells[column]
                    : ""
                : throw Wrong($"there is no field {field}");

        public int Int(string field) =>
            int.TryParse(this[field], out int value) ? value : throw Wrong($"{field} is no number: \"{this[field]}\"");

        public ContentException Wrong(string message) => new(table.Path, line, message);
    }
}
