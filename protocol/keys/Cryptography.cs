using System.Security.Cryptography;

namespace Tavrin.Protocol;

/// <summary>
/// The cipher of local files and bundles: AES-128, CBC, PKCS#7. Key and vector are fixed, so equal contents give equal files.
/// </summary>
public static class Cryptography
{
    /// <summary>Without data when there was nothing to read or it did not decrypt.</summary>
    public readonly record struct Result(byte[]? data, long length)
    {
        public byte[] ToArray() => data ?? [];
    }

    public static Result Encrypto(byte[]? content) => Run(content, (aes, bytes) => aes.EncryptCbc(bytes, SharedKeys.Current.FileVector));

    public static Result Decrypto(byte[]? content) => Run(content, (aes, bytes) => aes.DecryptCbc(bytes, SharedKeys.Current.FileVector));

    private static Result Run(byte[]? content, Func<Aes, byte[], byte[]> work)
    {
        if (content is null or [])
            return default;
        try
        {
            using var aes = Aes.Create();
            aes.Key = SharedKeys.Current.File;
            byte[] result = work(aes, content);
            return new Result(result, result.Length);
        }
        catch (CryptographicException)
        {
            return default;
        }
    }
}
