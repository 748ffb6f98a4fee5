using System.Collections.Concurrent;

namespace Tavrin.Content;

/// <summary>An asset as the cache knows it: where it lies in the store, not the bytes themselves.</summary>
internal sealed record Stored(Place Place, string Bundle, string Path, string Type, string Hash, int Length)
{
    /// <summary>The name by which other steps read it.</summary>
    public string Key => Bundle == "" ? Path : Bundle + "/" + Path;
}

/// <summary>What the steps of this run have made so far.</summary>
internal sealed class Outputs(Store store)
{
    private readonly ConcurrentDictionary<string, SortedDictionary<string, Stored>> m_steps = new();

    public IEnumerable<(string Step, Stored Made)> All =>
        m_steps.OrderBy(s => s.Key, StringComparer.Ordinal).SelectMany(s => s.Value.Values.Select(made => (s.Key, made)));

    /// <summary>Called once a step, when all its pieces are done.</summary>
    public void Add(string step, IEnumerable<Stored> made, Action<Stored> twice)
    {
        var byPath = new SortedDictionary<string, Stored>(StringComparer.Ordinal);
        foreach (Stored one in made)
        {
            if (!byPath.TryAdd(one.Key, one))
                twice(one);
        }
        m_steps[step] = byPath;
    }

    public IReadOnlyList<string> Paths(string step) =>
        m_steps.TryGetValue(step, out SortedDictionary<string, Stored>? made) ? [.. made.Keys] : [];

    public string Hash(string step, string path) => Find(step, path)?.Hash ?? "";

    public byte[]? Read(string step, string path) => Find(step, path) is { } found ? store.Read(found.Hash) : null;

    private Stored? Find(string step, string path) =>
        m_steps.TryGetValue(step, out SortedDictionary<string, Stored>? made) && made.TryGetValue(path, out Stored? found) ? found : null;
}
