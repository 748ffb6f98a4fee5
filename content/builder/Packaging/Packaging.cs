using System.IO.Compression;
using System.Text.Json;
using Tavrin.Engine;
using Tavrin.Protocol;

namespace Tavrin.Content;

/// <summary>
/// Writes what was built to the folder that the game and its server read: "resources" ships with the game, a pack a step
/// (a pack a piece where they are late), "bundles" is what the asset address hands out, "server" is for the server alone.
/// </summary>
internal sealed class Packaging
{
    private const int Form = 1;

    private readonly Builder m_builder;
    private readonly string m_folder;
    private readonly string m_index;
    private readonly Dictionary<string, Packed> m_before;
    private readonly SortedDictionary<string, Packed> m_now = new(StringComparer.Ordinal);
    private readonly HashSet<string> m_written = new(StringComparer.Ordinal);

    private Packaging(Builder builder, string folder)
    {
        m_builder = builder;
        m_folder = Path.GetFullPath(folder);
        m_index = Path.Combine(folder, "packs.json");
        m_before = File.Exists(m_index) ? JsonSerializer.Deserialize<Dictionary<string, Packed>>(File.ReadAllBytes(m_index)) ?? [] : [];
    }

    /// <summary>A pack as it was last written; <c>Key</c> stands for everything in it.</summary>
    internal sealed record Packed(string Key, uint Crc, long Size, long CompressedSize);

    /// <summary>Writes only what differs and removes what nothing makes any more.</summary>
    public static void Write(Builder builder, string folder)
    {
        Directory.CreateDirectory(folder);
        new Packaging(builder, folder).Write();
    }

    /// <summary>Hands out one late asset and leaves all others as they are: a running game finds the new pack.</summary>
    public static void Add(Builder builder, string folder, string step, Stored made)
    {
        Directory.CreateDirectory(folder);
        var packaging = new Packaging(builder, folder);
        foreach ((string name, Packed packed) in packaging.m_before)
            packaging.m_now[name] = packed;
        packaging.Pack(packaging.PackOf(step, made), [made], compressed: false);
        packaging.Put("packs.json", JsonSerializer.SerializeToUtf8Bytes(packaging.m_now));
    }

    private string PackOf(string step, Stored made) =>
        "resources/" + (m_builder.IsLate(step) ? $"{step}.{Path.GetFileName(made.Path)}.pack" : $"{step}.pack");

    private void Write()
    {
        List<(string Step, Stored Made)> all = [.. m_builder.Made];
        foreach (
            IGrouping<string, Stored> pack in all.Where(one => one.Made.Place == Place.BuiltIn)
                .GroupBy(one => PackOf(one.Step, one.Made), one => one.Made)
        )
        {
            Pack(pack.Key, [.. pack], compressed: false);
        }

        var bundles = new SortedDictionary<string, Bundle>(StringComparer.Ordinal);
        foreach (
            IGrouping<string, Stored> group in all.Select(one => one.Made)
                .Where(made => made.Place == Place.Bundle)
                .GroupBy(made => made.Bundle)
        )
        {
            string label = BundleLabel.Of(group.Key);
            List<Stored> assets = [.. group.OrderBy(made => made.Path, StringComparer.Ordinal)];
            bundles[label] = new Bundle(
                label,
                BundleCatalogue.DirectoryOf(group.Key),
                assets,
                Pack("bundles/" + label, assets, compressed: true)
            );
        }
        foreach ((string name, byte[] data) in BundleCatalogue.Files([.. bundles.Values]))
            Put("bundles/" + name, Compress(data));

        foreach (Stored made in all.Select(one => one.Made).Where(made => made.Place == Place.Server))
        {
            string path = PathOf("server/" + made.Path);
            if (!File.Exists(path) || Hashing.Of(File.ReadAllBytes(path)) != made.Hash)
                Put("server/" + made.Path, m_builder.Store.Read(made.Hash));
            m_written.Add(path);
        }

        Put("packs.json", JsonSerializer.SerializeToUtf8Bytes(m_now));
        foreach (string old in Directory.GetFiles(m_folder, "*", SearchOption.AllDirectories).Where(file => !m_written.Contains(file)))
            File.Delete(old);
    }

    private Packed Pack(string name, List<Stored> assets, bool compressed)
    {
        string path = PathOf(name);
        string key = Hashing.Of(
            $"{Form}\n" + string.Join('\n', assets.Select(a => $"{a.Path}|{a.Type}|{a.Hash}").Order(StringComparer.Ordinal))
        );
        if (!m_before.TryGetValue(name, out Packed? packed) || packed.Key != key || !File.Exists(path))
        {
            var writer = new AssetPackWriter();
            assets.ForEach(asset => writer.Add(asset.Path, asset.Type, m_builder.Store.Read(asset.Hash)));
            byte[] pack = writer.ToArray();
            byte[] file = compressed ? Compress(pack) : pack;
            Put(name, file);
            packed = new Packed(key, AssetPack.Checksum(pack), pack.Length, file.Length);
        }
        m_written.Add(path);
        return m_now[name] = packed;
    }

    private void Put(string name, byte[] data)
    {
        string path = PathOf(name);
        m_written.Add(path);
        if (File.Exists(path) && File.ReadAllBytes(path).AsSpan().SequenceEqual(data))
            return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        Store.Replace(path, data);
    }

    /// <summary>Written as the system itself lists its files: Windows would answer with other strokes than those of the names.</summary>
    private string PathOf(string name) => Path.GetFullPath(name, m_folder);

    private static byte[] Compress(byte[] data)
    {
        var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Optimal))
        {
            gzip.Write(data);
        }
        return packed.ToArray();
    }
}

/// <summary>One bundle with the folder that its files seem to lie in.</summary>
internal sealed record Bundle(string Label, string Directory, List<Stored> Assets, Packaging.Packed Packed);
