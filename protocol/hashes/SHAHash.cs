/*
 * Computes keyed 20-byte digests of bytes, array slices or files, and writes digests as
 * hexadecimal. Despite the method names, plain SHA-1 gives other results.
 */
using System.Security.Cryptography;

namespace Tavrin.Protocol;

/// <summary>The fingerprints of the asset catalogue: HMAC-SHA1 with the catalogue's key.</summary>
public static class SHAHash
{
    public static byte[] ComputeSHA1(ReadOnlySpan<byte> content) => HMACSHA1.HashData(SharedKeys.Current.Catalogue, content);

    public static byte[] ComputeSHA1(byte[] content, int offset, int count) => ComputeSHA1(content.AsSpan(offset, count));

    /// <summary>
    /// Hashes the file as a stream, without loading it whole.
    /// </summary>
    public static byte[] ComputeSHA1(string path)
    {
        using FileStream file = File.OpenRead(path);
        return HMACSHA1.HashData(SharedKeys.Current.Catalogue, file);
    }

    /// <summary>
    /// Upper-case digits, unlike BundleLabel's.
    /// </summary>
    public static string BytesToStr(byte[] digest) => Convert.ToHexString(digest);
}
