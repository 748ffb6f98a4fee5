using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Server;

/// <summary>
/// Passwords and session texts. The server makes them itself from 32 random bytes, so a plain hash is enough to keep
/// them: there is nothing to guess.
/// </summary>
internal static class Secrets
{
    public static string New() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));

    public static string Hash(string secret) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    public static bool Matches(string secret, string hash) =>
        CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(Hash(secret)), Encoding.ASCII.GetBytes(hash));

    /// <summary>A number that nobody can guess.</summary>
    public static long Number(long from, long below)
    {
        Span<byte> random = stackalloc byte[8];
        RandomNumberGenerator.Fill(random);
        return from + (long)((UInt128)BitConverter.ToUInt64(random) * (ulong)(below - from) >> 64);
    }

    /// <summary>A one-time number; never 0, which stands for "none yet".</summary>
    public static long Nonce() =>
        RandomNumberGenerator.GetInt32(1, int.MaxValue) * 0x40000000L + RandomNumberGenerator.GetInt32(0x40000000);
}
