using System.Text.Json;

namespace Tavrin.Content;

/// <summary>What is known of a piece that was built before.</summary>
internal sealed record Built(string Code, string Given, SortedDictionary<string, string> Reads, List<Stored> Made, List<Problem> Problems);

/// <summary>The cache folder: built assets by the hash of their bytes, and an index of the pieces that made them.</summary>
internal sealed class Store
{
    private readonly string m_folder;
    private readonly string m_index;

    public Store(string folder)
    {
        m_folder = folder;
        m_index = Path.Combine(folder, "index.json");
        Directory.CreateDirectory(folder);
    }

    public Dictionary<string, Built> ReadIndex()
    {
        try
        {
            using FileStream file = File.OpenRead(m_index);
            return JsonSerializer.Deserialize<Dictionary<string, Built>>(file) ?? [];
        }
        catch (Exception e) when (e is IOException or JsonException)
        {
            return [];
        }
    }

    public void WriteIndex(IReadOnlyDictionary<string, Built> index) =>
        Replace(
            m_index,
            JsonSerializer.SerializeToUtf8Bytes(new SortedDictionary<string, Built>(index.ToDictionary(), StringComparer.Ordinal))
        );

    public bool Has(string hash) => File.Exists(PathOf(hash));

    public bool CopyFrom(string file, string hash)
    {
        if (!File.Exists(file))
            return false;
        Keep(PathOf(hash), File.ReadAllBytes(file));
        return true;
    }

    public byte[] Read(string hash) => File.ReadAllBytes(PathOf(hash));

    public Stored Add(Made made)
    {
        string hash = Hashing.Of(made.Data);
        if (!Has(hash))
            Keep(PathOf(hash), made.Data);
        return new Stored(made.Place, made.Bundle, made.Path, made.Type, hash, made.Data.Length);
    }

    /// <summary>Removes the assets that no piece of the index made, but not those that another builder may just be making.</summary>
    public void Sweep(IEnumerable<Built> index, DateTime since)
    {
        var kept = index.SelectMany(b => b.Made).Select(m => m.Hash).ToHashSet();
        foreach (string file in Directory.EnumerateDirectories(m_folder).SelectMany(Directory.EnumerateFiles))
        {
            if (!kept.Contains(Path.GetFileName(file)) && File.GetLastWriteTimeUtc(file) < since)
                File.Delete(file);
        }
    }

    /// <summary>When the index was written last.</summary>
    public DateTime IndexTime => File.GetLastWriteTimeUtc(m_index);

    /// <summary>Writes a file that is named after its bytes. Another thread may just have done the same, and Windows replaces no file that
    /// somebody reads: then the other's is as good.</summary>
    public static void Keep(string path, byte[] data)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            Replace(path, data);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException && File.Exists(path)) { }
    }

    /// <summary>Writes beside the target and renames, so that nobody reads half a file.</summary>
    public static void Replace(string path, byte[] data)
    {
        string beside = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}.new";
        try
        {
            File.WriteAllBytes(beside, data);
            File.Move(beside, path, true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    private string PathOf(string hash) => Path.Combine(m_folder, hash[..2], hash);
}
