using System.IO.Hashing;
using System.Text;

namespace Tavrin.Engine;

/// <summary>One asset in a pack: where it lies and what it is.</summary>
public readonly record struct AssetEntry(string Path, string Kind, long Offset, int Length);

/// <summary>
/// Many named assets in one file: the built-in resources and every bundle. Paths have no extension and use "/".
/// </summary>
public sealed class AssetPack : IDisposable
{
    internal const uint Mark = 0x4B505654; // "TVPK"
    internal const int Version = 1;
    private readonly Dictionary<string, AssetEntry> m_entries = new(StringComparer.OrdinalIgnoreCase);
    private readonly Stream m_data;
    private Dictionary<string, AssetEntry>? m_stems;
    private readonly Lock m_lock = new();
    private int m_loads;

    private AssetPack(string name, Stream data)
    {
        Name = name;
        m_data = data;
        using var reader = new BinaryReader(data, Encoding.UTF8, leaveOpen: true);
        if (data.Length < 12 || reader.ReadUInt32() != Mark)
            throw new InvalidDataException($"{name} is no asset pack");
        int version = reader.ReadInt32(),
            count = reader.ReadInt32();
        if (version != Version || count < 0)
            throw new InvalidDataException($"{name} has form {version}; this program reads {Version}");
        for (int i = 0; i < count; i++)
        {
            var entry = new AssetEntry(reader.ReadString(), reader.ReadString(), reader.ReadInt64(), reader.ReadInt32());
            if (entry.Offset < 0 || entry.Length < 0 || entry.Offset + entry.Length > data.Length)
                throw new InvalidDataException($"{name} is damaged at {entry.Path}");
            m_entries[entry.Path] = entry;
        }
    }

    public string Name { get; }
    public IReadOnlyCollection<AssetEntry> Entries => m_entries.Values;

    /// <summary>The file stays open, and assets are read from it when they are asked for.</summary>
    public static AssetPack Open(string file)
    {
        var data = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
        try
        {
            return new AssetPack(System.IO.Path.GetFileNameWithoutExtension(file), data);
        }
        catch
        {
            data.Dispose();
            throw;
        }
    }

    public static AssetPack Open(string name, byte[] bytes) => new(name, new MemoryStream(bytes, writable: false));

    /// <summary>The checksum that catalogues carry.</summary>
    public static uint Checksum(ReadOnlySpan<byte> file) => Crc32.HashToUInt32(file);

    internal static uint ChecksumOf(string file)
    {
        using FileStream stream = File.OpenRead(file);
        var sum = new Crc32();
        sum.Append(stream);
        return sum.GetCurrentHashAsUInt32();
    }

    public bool TryFind(string path, out AssetEntry entry) => m_entries.TryGetValue(path, out entry);

    /// <summary>By its full name or by the part before the ending; of several the first counts.</summary>
    public bool TryFindWithoutEnding(string path, out AssetEntry entry)
    {
        if (TryFind(path, out entry))
            return true;
        if (m_stems is null)
        {
            var stems = new Dictionary<string, AssetEntry>(StringComparer.OrdinalIgnoreCase);
            foreach (AssetEntry one in m_entries.Values.OrderBy(static e => e.Path, StringComparer.Ordinal))
                if (one.Path.LastIndexOf('.') is > 0 and var dot && dot > one.Path.LastIndexOf('/'))
                    stems.TryAdd(one.Path[..dot], one);
            m_stems = stems;
        }
        return m_stems.TryGetValue(path, out entry);
    }

    /// <summary>May be called from any thread.</summary>
    public byte[] Read(AssetEntry entry)
    {
        byte[] bytes = new byte[entry.Length];
        lock (m_lock)
        {
            m_data.Position = entry.Offset;
            m_data.ReadExactly(bytes);
        }
        return bytes;
    }

    /// <summary>Loads under way; the data stays until the last of them has ended.</summary>
    internal void Use(bool on)
    {
        m_loads += on ? 1 : -1;
        if (IsReleased && m_loads == 0)
            m_data.Dispose();
    }

    internal bool IsReleased { get; private set; }

    public void Dispose()
    {
        IsReleased = true;
        if (m_loads == 0)
            m_data.Dispose();
    }
}

/// <summary>Puts a pack together. The same assets give the same bytes.</summary>
public sealed class AssetPackWriter
{
    private readonly SortedDictionary<string, (string kind, byte[] bytes)> m_assets = new(StringComparer.Ordinal);

    public void Add(string path, string kind, byte[] bytes)
    {
        if (!m_assets.TryAdd(path, (kind, bytes)))
            throw new ArgumentException($"asset '{path}' stands twice in one pack");
    }

    /// <summary>Adds an asset in the form that <see cref="AssetForms"/> has for its class.</summary>
    public void Add<T>(string path, T asset)
        where T : class => Add(path, AssetForms.KindOf(typeof(T)), AssetForms.Write(asset));

    public byte[] ToArray()
    {
        var head = new MemoryStream();
        for (int pass = 0; pass < 2; pass++) // the first pass only measures the index
        {
            long offset = head.Length;
            head = new MemoryStream();
            using var writer = new BinaryWriter(head, Encoding.UTF8, leaveOpen: true);
            writer.Write(AssetPack.Mark);
            writer.Write(AssetPack.Version);
            writer.Write(m_assets.Count);
            foreach ((string path, (string kind, byte[] bytes)) in m_assets)
            {
                writer.Write(path);
                writer.Write(kind);
                writer.Write(offset);
                writer.Write(bytes.Length);
                offset += bytes.Length;
            }
        }
        foreach ((_, byte[] bytes) in m_assets.Values)
            head.Write(bytes);
        return head.ToArray();
    }
}
