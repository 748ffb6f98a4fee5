using System.Text.Json;

namespace Tavrin.Content;

/// <summary>
/// What several checkouts on one machine have built, for all of them: used when `.cache/shared` is there, as a folder or as a link to one.
/// Nothing in it is ever changed, only added; delete it when it grows too large.
/// </summary>
internal sealed class SharedStore
{
    private readonly string m_folder;
    private readonly Store m_own;

    private SharedStore(string folder, Store own)
    {
        m_folder = folder;
        m_own = own;
    }

    public static SharedStore? Find(string cacheFolder, Store own)
    {
        string folder = Path.Combine(cacheFolder, "shared");
        return Directory.Exists(folder) ? new SharedStore(folder, own) : null;
    }

    /// <summary>A build of the same piece by the same code from the same sources; its assets are in the own store then.</summary>
    public Built? Take(string name, string code, string given, Func<Built, bool> hasSameReads)
    {
        string folder = FolderOf(name, code, given);
        if (!Directory.Exists(folder))
            return null;
        foreach (string file in Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
        {
            try
            {
                Built? built = JsonSerializer.Deserialize<Built>(File.ReadAllBytes(file));
                if (
                    built is not null
                    && hasSameReads(built)
                    && built.Made.All(made =>
                        m_own.Has(made.Hash) || m_own.CopyFrom(Path.Combine(m_folder, made.Hash[..2], made.Hash), made.Hash)
                    )
                )
                {
                    return built;
                }
            }
            catch (Exception e) when (e is IOException or JsonException)
            {
                // Half written or half deleted by somebody: as if it were not there.
            }
        }
        return null;
    }

    public void Give(string name, Built built)
    {
        try
        {
            foreach (Stored made in built.Made)
            {
                string path = Path.Combine(m_folder, made.Hash[..2], made.Hash);
                if (!File.Exists(path))
                    Store.Keep(path, m_own.Read(made.Hash));
            }
            byte[] text = JsonSerializer.SerializeToUtf8Bytes(built);
            string folder = Directory.CreateDirectory(FolderOf(name, built.Code, built.Given)).FullName;
            Store.Replace(Path.Combine(folder, Hashing.Of(text) + ".json"), text);
        }
        catch (IOException)
        {
            // A full or foreign disk only means that others build it themselves.
        }
    }

    private string FolderOf(string name, string code, string given) =>
        Path.Combine(m_folder, "pieces", Hashing.Of(System.Text.Encoding.UTF8.GetBytes($"{name}\n{code}\n{given}")));
}
