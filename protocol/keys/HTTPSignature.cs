using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Protocol;

/// <summary>
/// The signature of requests and answers: base64 of an HMAC-SHA1 over the body, taken while the signature's own text is empty.
/// </summary>
public static class HTTPSignature
{
    /// <summary>Stands in a request's header until the one-time number is known, which is when the request goes out.</summary>
    public const long RequestBaseNonce = 324983150;

    public const int BASE64_STRING_LENGTH = 28;

    public static ReadOnlySpan<byte> SIGNATURE_DEFINE_BYTE => "\"signature\":\""u8;

    public static ReadOnlySpan<byte> NONCE_DEFINE_BYTE => "\"nonce\":"u8;

    /// <summary>The signed body, or none when the body has no place for a signature.</summary>
    public static byte[]? InsertSignature(ReadOnlySpan<byte> body)
    {
        int marker = body.IndexOf(SIGNATURE_DEFINE_BYTE);
        if (marker < 0)
            return null;
        int place = marker + SIGNATURE_DEFINE_BYTE.Length;
        byte[] hash = HMACSHA1.HashData(SharedKeys.Current.Signing, body);
        return [.. body[..place], .. Encoding.ASCII.GetBytes(Convert.ToBase64String(hash)), .. body[place..]];
    }

    public static bool ValidateSignature(ReadOnlySpan<byte> body)
    {
        int marker = body.IndexOf(SIGNATURE_DEFINE_BYTE);
        if (marker < 0)
            return false;
        int place = marker + SIGNATURE_DEFINE_BYTE.Length;
        int length = body[place..].IndexOf((byte)'"');
        if (length < BASE64_STRING_LENGTH)
            return false;
        string text = Encoding.UTF8.GetString(body.Slice(place, length)).Replace("\\/", "/");
        Span<byte> expected = stackalloc byte[HMACSHA1.HashSizeInBytes];
        if (!Convert.TryFromBase64String(text, expected, out int written) || written != expected.Length)
            return false;
        byte[] hash = HMACSHA1.HashData(SharedKeys.Current.Signing, (byte[])[.. body[..place], .. body[(place + length)..]]);
        return CryptographicOperations.FixedTimeEquals(hash, expected);
    }

    /// <summary>Puts the one-time number in place of RequestBaseNonce and signs; what goes over the wire.</summary>
    public static byte[] Seal(ReadOnlySpan<byte> body, long nonce)
    {
        byte[] placeholder = [.. NONCE_DEFINE_BYTE, .. Encoding.ASCII.GetBytes(RequestBaseNonce.ToString())];
        int place = body.IndexOf(placeholder);
        if (place >= 0)
        {
            body = (byte[])
                [
                    .. body[..(place + NONCE_DEFINE_BYTE.Length)],
                    .. Encoding.ASCII.GetBytes(nonce.ToString()),
                    .. body[(place + placeholder.Length)..],
                ];
        }
        return InsertSignature(body) ?? throw new InvalidOperationException("The request has no header to sign");
    }
}
