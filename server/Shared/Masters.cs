using System.Collections.Concurrent;
using System.Reflection;

namespace Tavrin.Server;

/// <summary>
/// The static game tables as the content builder wrote them: what clients are sent and what the server looks up itself.
/// Rows are found by their first field, which is each table's key.
/// </summary>
public sealed class Masters
{
    private const int Numbers = 9973; // a prime

    private readonly string m_folder;
    private readonly ConcurrentDictionary<Type, object> m_tables = new();
    private readonly ConcurrentDictionary<string, string> m_texts = new();
    private readonly Lazy<IReadOnlyList<Version>> m_versions;

    public Masters(string contentFolder)
    {
        m_folder = Path.Combine(contentFolder, "server", "master");
        m_versions = new Lazy<IReadOnlyList<Version>>(() =>
            File.Exists(Path.Combine(m_folder, "versions.json"))
                ? Json.ReadArray<Version>(File.ReadAllText(Path.Combine(m_folder, "versions.json")))
                : []
        );
    }

    /// <summary>A table that clients are told about.</summary>
    public sealed class Version
    {
        public string type = "";
        public int id;
        public int version;
    }

    /// <summary>Tables without rows are left out: an empty one throws the player back to the title.</summary>
    public IReadOnlyList<Version> Versions => m_versions.Value;

    /// <summary>Another one when any table has changed: a game that runs with the old ones goes back to its title and fetches them. Never 0,
    /// and short, for the title shows it.</summary>
    public int Number => 1 + Versions.Aggregate(0, static (sum, table) => (int)((31L * sum + table.id + table.version) % Numbers));

    /// <summary>A table's rows as text, in the form in which they travel.</summary>
    public string Text(string type) =>
        m_texts.GetOrAdd(type, static (_, file) => File.Exists(file) ? File.ReadAllText(file) : "[]", FileOf(type));

    /// <summary>All rows, in table order.</summary>
    public IReadOnlyList<T> Rows<T>()
        where T : class => Table<T>().Rows;

    /// <summary>The first row with this key.</summary>
    public T? Find<T>(long key)
        where T : class => Table<T>().ByKey[key].FirstOrDefault();

    /// <summary>Every row with this key, in table order.</summary>
    public IEnumerable<T> All<T>(long key)
        where T : class => Table<T>().ByKey[key];

    private Table<T> Table<T>()
        where T : class => (Table<T>)m_tables.GetOrAdd(typeof(T), _ => new Table<T>(Json.ReadArray<T>(Text(typeof(T).Name))));

    private string FileOf(string type) => Path.Combine(m_folder, type + ".json");
}

internal sealed class Table<T>(T[] rows)
    where T : class
{
    private static readonly FieldInfo s_key = typeof(T).GetFields()[0];

    public T[] Rows => rows;

    public ILookup<long, T> ByKey { get; } = rows.ToLookup(row => s_key.GetValue(row) is int key ? key : 0L);
}
