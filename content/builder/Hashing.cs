/*
 * Names content by the first 16 bytes of its SHA-256, as 32 lower-case hex digits.
 */
using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Content;

internal static class Hashing
{
    public static string Of(ReadOnlySpan<byte> data) => Convert.ToHexStringLower(SHA256.HashData(data).AsSpan(0, 16));

    public static string Of(string text) => Of(Encoding.UTF8.GetBytes(text));
}
