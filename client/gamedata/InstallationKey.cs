using System.Security.Cryptography;
using System.Text;
using Tavrin.Client.Core;

namespace Tavrin.Client.GameData;

/// <summary>A key made for this installation and readable by its user alone. It protects the stored credential.</summary>
internal static class InstallationKey
{
    private const string FILENAME = "installation.key";
    private const int NonceSize = 12, TagSize = 16, KeySize = 32;

    public static string Protect(string text)
    {
        byte[] plain = Encoding.UTF8.GetBytes(text), sealed_text = new byte[NonceSize + TagSize + plain.Length];
        Span<byte> nonce = sealed_text.AsSpan(0, NonceSize), tag = sealed_text.AsSpan(NonceSize, TagSize);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(Read(make: true)!, TagSize);
        aes.Encrypt(nonce, plain, sealed_text.AsSpan(NonceSize + TagSize), tag);
        return Convert.ToBase64String(sealed_text);
    }

    /// <summary>Empty when the text is damaged or comes from another installation.</summary>
    public static string Unprotect(string text)
    {
        try
        {
            byte[] sealed_text = Convert.FromBase64String(text);
            if (sealed_text.Length < NonceSize + TagSize || Read(make: false) is not { } key) return "";
            byte[] plain = new byte[sealed_text.Length - NonceSize - TagSize];
            using var aes = new AesGcm(key, TagSize);
            aes.Decrypt(sealed_text.AsSpan(0, NonceSize), sealed_text.AsSpan(NonceSize + TagSize), sealed_text.AsSpan(NonceSize, TagSize), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (Exception e) when (e is FormatException or CryptographicException) { return ""; }
    }

    private static byte[]? Read(bool make)
    {
        string path = FileIO.CreateFilePath(FILENAME);
        if (File.Exists(path) && File.ReadAllBytes(path) is { Length: KeySize } known) return known;
        if (!make) return null;
        byte[] key = RandomNumberGenerator.GetBytes(KeySize);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new FileStream(path, options);
        file.Write(key);
        file.Flush(flushToDisk: true);
        return key;
    }
}
