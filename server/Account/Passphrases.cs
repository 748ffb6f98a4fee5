using System.Security.Cryptography;

namespace Tavrin.Server.Account;

/// <summary>What people think of can be guessed, so it is kept as a hash that takes its time, with a salt of its own.</summary>
internal static class Passphrases
{
    private const int Rounds = 210_000,
        Size = 32;

    /// <summary>Compared with where there is no account, so that the time of an answer tells nobody which names exist.</summary>
    private static readonly string s_nobody = Hash(Secrets.New());

    public static string Hash(string passphrase)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(Size);
        return $"{Rounds}:{Convert.ToHexString(salt)}:{Convert.ToHexString(Derive(passphrase, salt, Rounds))}";
    }

    public static bool Matches(string passphrase, string? hash)
    {
        string[] parts = (string.IsNullOrEmpty(hash) ? s_nobody : hash).Split(':');
        return parts is [var rounds, var salt, var derived]
            && int.TryParse(rounds, out int count)
            && CryptographicOperations.FixedTimeEquals(
                Derive(passphrase, Convert.FromHexString(salt), count),
                Convert.FromHexString(derived)
            );
    }

    private static byte[] Derive(string passphrase, byte[] salt, int rounds) =>
        Rfc2898DeriveBytes.Pbkdf2(passphrase, salt, rounds, HashAlgorithmName.SHA512, Size);
}
