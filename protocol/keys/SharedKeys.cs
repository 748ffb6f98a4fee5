namespace Tavrin.Protocol;

/// <summary>
/// The keys that content builder, server and client share, read from keys.json beside the program. After a change the content
/// has to be built again, and devices fetch anew what they had stored.
/// </summary>
public sealed class SharedKeys
{
    private sealed class Texts
    {
        public string fileKey = "",
            fileVector = "",
            signingKey = "",
            catalogueKey = "";
    }

    public static SharedKeys Current { get; } = new(Path.Combine(AppContext.BaseDirectory, "keys.json"));

    /// <summary>AES-128 key and initialisation vector of local files and bundles.</summary>
    public readonly byte[] File,
        FileVector;

    /// <summary>Signs requests and answers.</summary>
    public readonly byte[] Signing;

    /// <summary>Fingerprints the asset catalogue.</summary>
    public readonly byte[] Catalogue;

    private SharedKeys(string path)
    {
        Texts texts = Json.Read<Texts>(System.IO.File.ReadAllText(path)) ?? throw new InvalidDataException($"{path} is empty");
        File = Decode(texts.fileKey, 16);
        FileVector = Decode(texts.fileVector, 16);
        Signing = Decode(texts.signingKey, 64);
        Catalogue = Decode(texts.catalogueKey, 64);

        byte[] Decode(string text, int length)
        {
            byte[] key = Convert.FromBase64String(text);
            return key.Length == length
                ? key
                : throw new InvalidDataException($"{path}: a key has {key.Length} bytes in place of {length}");
        }
    }
}
