using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>What lies in the bundles: the tree of asset paths, bundles with raw files, and where the sound manifests are.</summary>
public sealed class AssetBundleDescription
{
    public const string FILE_NAME = "18f0c79ee1c093e46bdb1ca1ef52eb20";
    public static readonly Key128 FILE_NAME_HASH = Key128.Parse(FILE_NAME);

    public sealed class SoundFileDescription
    {
        public string bundle_name = "",
            settings_name = "",
            manifest_name = "";
    }

    [JsonField]
    private AssetBundlePathTree m_path_tree = new();

    [JsonField]
    private string[] m_asset_bundle_contains_raw_data_list = [];

    [JsonField]
    private SoundFileDescription[] m_sound_file_descriptions = [];

    public AssetBundlePathTree PathTree => m_path_tree;
    public IReadOnlyList<string> AssetBundleContainsRawDataList => m_asset_bundle_contains_raw_data_list;
    public IReadOnlyList<SoundFileDescription> SoundFileDescriptions => m_sound_file_descriptions;

    /// <summary>Reads the enciphered file; may run on any thread.</summary>
    public static AssetBundleDescription Parse(byte[] enciphered)
    {
        AssetBundleDescription description = Json.Read<AssetBundleDescription>(Cryptography.Decrypto(enciphered).ToArray())
            ?? throw new InvalidDataException("the description can't be read");
        description.m_path_tree.Initialize();
        return description;
    }
}

/// <summary>The raw files of a bundle: their asset paths are the keys.</summary>
public sealed class AssetBundleRawDataList
{
    public const string FILE_NAME = "e788acf6f96bcf845bffc07958086ab8.json";

    [JsonField]
    private FlatDictionary<string, string> m_dictionary = new();
    public int Count => m_dictionary.Count;
    public string[] Keys => m_dictionary.Key;
    public string this[string key] => m_dictionary[key];
}
