using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>Tells a web page who the player is, readable for the pages' operator alone and different each time.</summary>
public static class URLUserId
{
    private const int KEY_SIZE = 32, ITERATIONS = 1000;

    public readonly record struct Token(string Text, string Date, string Time, string Random);

    /// <summary>The key comes enciphered, in base64; its plain text exists only here.</summary>
    public static Token Encrypt(string contact_id, string salt, string stored_key)
    {
        DateTime now = App.Current.Clock.Now.LocalDateTime; // the page reads the same moment from the device's clock
        string Format(string form) => now.ToString(form, CultureInfo.InvariantCulture);
        string key = Encoding.UTF8.GetString(Cryptography.Decrypto(Convert.FromBase64String(stored_key)).ToArray());
        string random = MathUtility.Random.Next(10000).ToString("D4", CultureInfo.InvariantCulture);
        string password = Reverse(Format("mmHH")) + random + Reverse(Format("MMyyyydd")) + key;

        using var aes = Aes.Create();
        aes.Key = Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), Encoding.UTF8.GetBytes(salt), ITERATIONS,
            HashAlgorithmName.SHA1, KEY_SIZE);
        byte[] payload = Encoding.UTF8.GetBytes(Convert.ToBase64String(Encoding.UTF8.GetBytes(contact_id)));
        string cipher = Convert.ToBase64String(aes.EncryptCbc(payload, aes.IV));
        string text = salt + Convert.ToHexString(aes.IV) + Convert.ToHexString(Encoding.UTF8.GetBytes(cipher));
        return new Token(text, Format("yyyyMMdd"), Format("HHmm"), random);
    }

    private static string Reverse(string text) => string.Concat(text.Reverse());
}
