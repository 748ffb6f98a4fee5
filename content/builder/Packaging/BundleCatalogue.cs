using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Content;

/// <summary>The two files that tell the game which bundles there are and what lies in them.</summary>
internal static class BundleCatalogue
{
    private const string CatalogueName = "15ccfb04e7a54474491d425ea0e4f4c5";
    private const string DescriptionName = "18f0c79ee1c093e46bdb1ca1ef52eb20";
    private const string Root = "Assets/Data/Bundle/";

    // Texts inside texts: without this every quotation mark would take six characters.
    private static readonly JsonSerializerOptions s_options = new()
    {
        IncludeFields = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    /// <summary>
    /// Content for everybody lies below "Common", which a search for any variant also finds. A name with a slash in front
    /// stands beside it.
    /// </summary>
    public static string DirectoryOf(string bundle) => Root + (bundle.StartsWith('/') ? bundle[1..] : "Common/" + bundle);

    public static IEnumerable<(string Name, byte[] Data)> Files(IReadOnlyList<Bundle> bundles)
    {
        byte[] description = Cryptography
            .Encrypto(
                JsonSerializer.SerializeToUtf8Bytes(
                    new
                    {
                        m_path_tree = PathTreeBuilder.Build(bundles),
                        m_asset_bundle_contains_raw_data_list = Array.Empty<string>(),
                        m_sound_file_descriptions = Array.Empty<object>(),
                    },
                    s_options
                )
            )
            .ToArray();
        yield return (DescriptionName, description);

        string[] manifests =
        [
            .. bundles.Select(bundle =>
                JsonSerializer.Serialize(
                    new
                    {
                        label = bundle.Label,
                        crc = bundle.Packed.Crc,
                        size = bundle.Packed.Size,
                        compressed_size = bundle.Packed.CompressedSize,
                        version = Convert.ToUInt32(bundle.Packed.Key[..8], 16),
                        dependency = Array.Empty<string>(),
                    },
                    s_options
                )
            ),
        ];
        string all = string.Concat(manifests);
        yield return (
            CatalogueName,
            JsonSerializer.SerializeToUtf8Bytes(
                new
                {
                    version = Convert.ToUInt64(Hashing.Of(all)[..15], 16),
                    m_manifests_serialized = manifests,
                    m_manifest_hash = Convert.ToBase64String(SHAHash.ComputeSHA1(Encoding.UTF8.GetBytes(all))),
                    m_description_hash = SHAHash.BytesToStr(SHAHash.ComputeSHA1(description)),
                },
                s_options
            )
        );
    }
}
