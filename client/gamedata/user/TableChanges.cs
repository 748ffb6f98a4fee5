/*
 * Reads an embedded table once and answers from memory which succeeded commands make which table,
 * known by its class name, out of date.
 */
namespace Tavrin.Client.GameData;

/// <summary>Which commands make which mirrored table out of date (changes.tsv).</summary>
public static class TableChanges
{
    /// <summary>
    /// Filled at first use of the class; if reading throws, every later use fails too.
    /// </summary>
    private static readonly Dictionary<string, HashSet<string>> s_commands_of_table = Read();

    public static bool IsChangedBy(string table, string command) =>
        s_commands_of_table.TryGetValue(table, out HashSet<string>? commands) && commands.Contains(command);

    /// <summary>Whether a command changes any table.</summary>
    public static bool IsChanging(string command) => s_commands_of_table.Values.Any(commands => commands.Contains(command));

    private static Dictionary<string, HashSet<string>> Read()
    {
        var found = new Dictionary<string, HashSet<string>>();
        using Stream stream = typeof(TableChanges).Assembly.GetManifestResourceStream("changes.tsv")!;
        using var reader = new StreamReader(stream);
        // Skips the heading line.
        reader.ReadLine();
        while (reader.ReadLine() is { } line)
        {
            string[] cells = line.Split('\t');
            // A row "c", tab, "A B" files command c under both A and B.
            foreach (string table in cells[1].Split(' '))
            {
                if (!found.TryGetValue(table, out HashSet<string>? commands))
                    found[table] = commands = [];
                commands.Add(cells[0]);
            }
        }
        return found;
    }
}
