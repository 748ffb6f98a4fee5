using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Protocol;

/// <summary>A player's number in the address of a web page: readable for the pages' operator alone, and different each time.</summary>
/// <param name="salt">Also stands before the cipher.</param>
/// <param name="stored_key">Enciphered, in base64; its plain text exists only here.</param>
/// <param name="date">yyyyMMdd, as it stands in the address beside the cipher.</param>
/// <param name="time">HHmm</param>
public sealed class PageUser(string salt, string stored_key, string date, string time, string random)
{
    private const int KEY_SIZE = 32,
        ITERATIONS = 1000,
        IV_DIGITS = 32,
        DATE_DIGITS = 8,
        TIME_DIGITS = 4;

    public string Write(string contact_id)
    {
        using Aes aes = NewCipher();
        byte[] payload = Encoding.UTF8.GetBytes(Convert.ToBase64String(Encoding.UTF8.GetBytes(contact_id)));
        string cipher = Convert.ToBase64String(aes.EncryptCbc(payload, aes.IV));
        return salt + Convert.ToHexString(aes.IV) + Convert.ToHexString(Encoding.UTF8.GetBytes(cipher));
    }

    /// <summary>None for what this game hasn't written.</summary>
    public string? Read(string text)
    {
        if (
            !text.StartsWith(salt, StringComparison.Ordinal)
            || text.Length < salt.Length + IV_DIGITS
            || date.Length != DATE_DIGITS
            || time.Length != TIME_DIGITS
        )
            return null;
        try
        {
            byte[] iv = Convert.FromHexString(text.AsSpan(salt.Length, IV_DIGITS));
            string cipher = Encoding.UTF8.GetString(Convert.FromHexString(text.AsSpan(salt.Length + IV_DIGITS)));
            using Aes aes = NewCipher();
            string payload = Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(cipher), iv));
            return Encoding.UTF8.GetString(Convert.FromBase64String(payload));
        }
        catch (Exception problem) when (problem is FormatException or CryptographicException)
        {
            return null;
        }
    }

    private Aes NewCipher()
    {
        string key = Encoding.UTF8.GetString(Cryptography.Decrypto(Convert.FromBase64String(stored_key)).ToArray());
        string password = Reverse(time[2..] + time[..2]) + random + Reverse(date[4..6] + date[..4] + date[6..]) + key;
        var aes = Aes.Create();
        aes.Key = Rfc2898DeriveBytes.Pbkdf2(
            Encoding.UTF8.GetBytes(password),
            Encoding.UTF8.GetBytes(salt),
            ITERATIONS,
            HashAlgorithmName.SHA1,
            KEY_SIZE
        );
        return aes;
    }

    private static string Reverse(string text) => string.Concat(text.Reverse());
}
