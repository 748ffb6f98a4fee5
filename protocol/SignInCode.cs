using System.Text;

namespace Tavrin.Protocol;

/// <summary>The game server's own sign-in: a name and a passphrase of the player's, in the place where a phone's service has its
/// code.</summary>
public readonly record struct SignInCode(string Name, string Passphrase)
{
    public const int ShortestName = 3,
        LongestName = 20,
        ShortestPassphrase = 10,
        LongestPassphrase = 64;

    public bool HasValidName => Name.Length is >= ShortestName and <= LongestName && !Name.Any(char.IsControl);

    public bool IsValid =>
        HasValidName && Passphrase.Length is >= ShortestPassphrase and <= LongestPassphrase && !Passphrase.Any(char.IsControl);

    /// <summary>Written alike on every keyboard: spaces around it make no other name.</summary>
    public static SignInCode Of(string name, string passphrase) => new(Plain(name), Plain(passphrase));

    public override string ToString() => Name + "\n" + Passphrase;

    /// <summary>Not valid when it is something else.</summary>
    public static SignInCode Parse(string? text) =>
        text?.Split('\n') is [var name, var passphrase] ? Of(name, passphrase) : new(Name: "", Passphrase: "");

    private static string Plain(string text)
    {
        try
        {
            return text.Trim().Normalize(NormalizationForm.FormKC);
        }
        catch (ArgumentException)
        {
            return "";
        } // half a character
    }
}
