/*
 * Encrypts a short text with AES-GCM under a random key that lies in two files, and decrypts it
 * again. Protect takes the first stored key of the right length or makes one, and packs nonce, tag
 * and ciphertext into one Base64 string. Unprotect takes that string apart and tries the stored
 * keys in turn until one passes the tag check. Both call Keep, which rewrites a copy that is
 * missing or differs from the key in use. No key stays in a field: each call reads the files anew.
 */
using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Client.GameData;

/// <summary>A key made for this installation and readable by its user alone. It protects the stored credential, and is kept twice as that
/// is.</summary>
internal static class InstallationKey
{
    /// <summary>
    /// The order counts: Protect takes the first readable copy, even if the second holds another
    /// key.
    /// </summary>
    private static readonly string[] s_copies = ["installation.key", "installation.key_bak"];
    /// <summary>
    /// These sizes fix the stored layout: 12 + 16 = 28 bytes stand before the ciphertext, so a text
    /// of 5 bytes gives 33 bytes, or 44 Base64 characters.
    /// </summary>
    private const int NonceSize = 12,
        TagSize = 16,
        KeySize = 32;

    public static string Protect(string text)
    {
        byte[] plain = Encoding.UTF8.GetBytes(text),
            sealed_text = new byte[NonceSize + TagSize + plain.Length];
        Span<byte> nonce = sealed_text.AsSpan(0, NonceSize),
            tag = sealed_text.AsSpan(NonceSize, TagSize);
        // GCM must not see one nonce twice under the same key, so each call draws a new one, and
        // equal texts give different results.
        RandomNumberGenerator.Fill(nonce);
        byte[] key = Stored().FirstOrDefault() ?? RandomNumberGenerator.GetBytes(KeySize);
        Keep(key);
        using var aes = new AesGcm(key, TagSize);
        aes.Encrypt(nonce, plain, sealed_text.AsSpan(NonceSize + TagSize), tag);
        return Convert.ToBase64String(sealed_text);
    }

    /// <summary>Empty when the text is damaged or comes from another installation. A copy of the key that has opened it replaces one that
    /// can't.</summary>
    public static string Unprotect(string text)
    {
        byte[] sealed_text;
        try
        {
            sealed_text = Convert.FromBase64String(text);
        }
        catch (FormatException)
        {
            return "";
        }
        // Exactly 28 bytes is an empty text; with fewer, Open would ask for an array of negative
        // length.
        if (sealed_text.Length < NonceSize + TagSize)
            return "";
        foreach (byte[] key in Stored())
        {
            if (Open(sealed_text, key) is not { } plain)
                continue;
            Keep(key);
            return plain;
        }
        return "";
    }

    private static string? Open(byte[] sealed_text, byte[] key)
    {
        byte[] plain = new byte[sealed_text.Length - NonceSize - TagSize];
        using var aes = new AesGcm(key, TagSize);
        try
        {
            aes.Decrypt(
                sealed_text.AsSpan(0, NonceSize),
                sealed_text.AsSpan(NonceSize + TagSize),
                sealed_text.AsSpan(NonceSize, TagSize),
                plain
            );
        }
        catch (CryptographicException)
        {
            return null;
        }
        return Encoding.UTF8.GetString(plain);
    }

    private static List<byte[]> Stored() => [.. s_copies.Select(Read).OfType<byte[]>()];

    private static byte[]? Read(string copy)
    {
        string path = FileIO.CreateFilePath(copy);
        try
        {
            // A file of another length counts as no key, so Keep replaces it.
            return File.Exists(path) && File.ReadAllBytes(path) is { Length: KeySize } key ? key : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            FileIO.SendExceptionLog(e);
            return null;
        }
    }

    private static void Keep(byte[] key)
    {
        foreach (string copy in s_copies)
            if (Read(copy) is not { } known || !known.AsSpan().SequenceEqual(key))
                Write(FileIO.CreateFilePath(copy), key);
    }

    /// <summary>Never a part of it: it is written beside its place first.</summary>
    private static void Write(string path, byte[] key)
    {
        // Create empties a ".new" file left from an earlier attempt. The mode is set only off
        // Windows, where the property isn't supported.
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using (var file = new FileStream(path + ".new", options))
            {
                file.Write(key);
                // The bytes must reach the disk before the move gives them the final name.
                file.Flush(flushToDisk: true);
            }
            File.Move(path + ".new", path, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            FileIO.SendExceptionLog(e);
        }
    }
}
