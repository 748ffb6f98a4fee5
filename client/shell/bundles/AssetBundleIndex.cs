/*
 * Keeps a catalogue of bundles in memory, keyed by the hash of their labels, and converts it from
 * and to JSON. The text is nested: an outer object holds an array of strings, and each string is
 * the JSON of one manifest, so Parse can hash the strings as they came before reading them.
 * Callers then look up and change entries by key, and SerializeRecord writes the current entries
 * back with the version but without hashes.
 */
using System.Text;
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>The catalogue of all bundles as the server publishes it; in the same form the device keeps its record of what it has.</summary>
public sealed class AssetBundleIndex
{
    /// <summary>One bundle in one version.</summary>
    public sealed class Manifest : IEquatable<Manifest>
    {
        [JsonField]
        private string label = "";

        [JsonField]
        private uint crc;

        [JsonField]
        private long size,
            compressed_size;

        [JsonField]
        private uint version;

        [JsonField]
        private List<string> dependency = [];
        /// <summary>
        /// Both are parsed at the first read and kept until Label or DependencySerialized is
        /// assigned. A change made inside the dependency list after Dependency was read is not
        /// noticed.
        /// </summary>
        private Key128 m_label_hash;
        private List<Key128>? m_dependency_hash;

        public string Label
        {
            get => label;
            set => (label, m_label_hash) = (value, default);
        }
        public Key128 LabelHash => m_label_hash.IsSet ? m_label_hash : m_label_hash = Key128.Parse(label);
        public uint Crc
        {
            get => crc;
            set => crc = value;
        }
        public long Size
        {
            get => size;
            set => size = value;
        }
        public long CompressedSize
        {
            get => compressed_size;
            set => compressed_size = value;
        }
        public uint Version
        {
            get => version;
            set => version = value;
        }

        /// <summary>Bundles that must be loaded first.</summary>
        public IReadOnlyList<Key128> Dependency => m_dependency_hash ??= [.. dependency.Select(Key128.Parse)];
        public List<string> DependencySerialized
        {
            get => dependency;
            set => (dependency, m_dependency_hash) = (value, null);
        }

        /// <summary>
        /// Manifests that differ just in compressed size or dependencies count as equal.
        /// </summary>
        public bool Equals(Manifest? other) =>
            other is not null && crc == other.crc && version == other.version && size == other.size && LabelHash == other.LabelHash;

        public override bool Equals(object? other) => Equals(other as Manifest);

        public override int GetHashCode() => label.GetHashCode();
    }

    private sealed class Stored
    {
        public ulong version;
        public string[] m_manifests_serialized = [];
        public string m_manifest_hash = "",
            m_description_hash = "";
    }

    /// <summary>What is written for the device's own record.</summary>
    private sealed class AssetBundleSaveIndex
    {
        public ulong version;
        public string[] m_manifests_serialized = [];
    }

    private readonly Dictionary<Key128, Manifest> m_manifests = [];

    public ulong Version { get; set; }
    public string ManifestHash { get; private set; } = "";
    public string DescriptionHash { get; private set; } = "";
    public IReadOnlyCollection<Manifest> Manifests => m_manifests.Values;

    public Manifest? this[Key128 key] => m_manifests.GetValueOrDefault(key);

    public bool Contains(Key128 key) => m_manifests.ContainsKey(key);

    /// <summary>
    /// Files it under the key it has now, in place of an entry with the same key; changing Label
    /// afterwards doesn't move it.
    /// </summary>
    public void Set(Manifest manifest) => m_manifests[manifest.LabelHash] = manifest;

    public void Remove(Key128 key) => m_manifests.Remove(key);

    /// <summary>Reads a record; may run on any thread. Throws when the text is damaged, or signed and changed since.</summary>
    public static AssetBundleIndex Parse(ReadOnlySpan<byte> json, bool is_signed)
    {
        Stored stored = Json.Read<Stored>(json) ?? throw new InvalidDataException("an empty catalogue");
        // Hashes the strings as received, because manifests that were read and written again could
        // differ in their text.
        if (is_signed && stored.m_manifest_hash != CalcManifestHash(stored.m_manifests_serialized))
            throw new InvalidDataException("the catalogue's signature doesn't fit");
        var index = new AssetBundleIndex
        {
            Version = stored.version,
            ManifestHash = stored.m_manifest_hash,
            DescriptionHash = stored.m_description_hash,
        };
        // Entries that read as null, or whose label gives no set key, are left out without an
        // error; of two with the same key the later stays.
        foreach (string text in stored.m_manifests_serialized)
            if (Json.Read<Manifest>(text) is { LabelHash.IsSet: true } manifest)
                index.Set(manifest);
        return index;
    }

    /// <summary>The device's record as text, bundles in the order of their labels.</summary>
    public string SerializeRecord()
    {
        string[] manifests = [.. m_manifests.Values.Select(Json.Write)];
        // Ordinal order makes the text independent of the dictionary's order and of the device's
        // culture. The record carries no hash, so it has to be read back with is_signed false.
        Array.Sort(manifests, StringComparer.Ordinal);
        return Json.Write(new AssetBundleSaveIndex { version = Version, m_manifests_serialized = manifests });
    }

    /// <summary>
    /// Joins the strings with nothing between them, so their order counts: "a", "b" is hashed as
    /// "ab", but "b", "a" as "ba". The 20 bytes of SHA-1 become 28 characters of Base64.
    /// </summary>
    public static string CalcManifestHash(IEnumerable<string> manifests) =>
        Convert.ToBase64String(SHAHash.ComputeSHA1(Encoding.UTF8.GetBytes(string.Concat(manifests))));
}
