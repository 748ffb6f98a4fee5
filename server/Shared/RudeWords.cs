using System.Text.RegularExpressions;

namespace Tavrin.Server;

/// <summary>
/// Words that nobody has to read in a toy race. Most count only as whole words, so that places, names and tools stay allowed:
/// Scunthorpe, Hancock, a cockpit. Short names are often written without a gap, so the rest counts anywhere, though not in a
/// rabbitchaser.
/// </summary>
internal static partial class RudeWords
{
    private static readonly HashSet<string> s_words =
    [
        "bastard",
        "bitch",
        "cocksucker",
        "cunt",
        "faggot",
        "hitler",
        "kike",
        "nazi",
        "nigga",
        "nigger",
        "porn",
        "shit",
        "slut",
        "twat",
        "wank",
        "wanker",
        "whore",
    ];
    private static readonly string[] s_endings = ["s", "es", "y", "ty", "ed", "ing", "ting"];

    /// <summary>Digits and signs that stand in for letters: 0 is an o.</summary>
    private const string Signs = "013457@$!",
        Letters = "oieastasi";

    public static bool Has(string text)
    {
        string[] words = new string([.. Calls().Replace(text, " ").Select(Plain)]).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return words
            .Append(SpelledOut(words))
            .Select(WithoutRepeats)
            .Any(static word =>
                s_words.Contains(word)
                || Anywhere().IsMatch(word)
                || s_endings.Any(ending => word.EndsWith(ending, StringComparison.Ordinal) && s_words.Contains(word[..^ending.Length]))
            );
    }

    private static char Plain(char letter) =>
        Signs.IndexOf(letter) is >= 0 and var at ? Letters[at]
        : char.IsLetter(letter) ? char.ToLowerInvariant(letter)
        : ' ';

    /// <summary>Letters with gaps between them are a word as well.</summary>
    private static string SpelledOut(string[] words) => string.Concat(words.Where(static word => word.Length == 1));

    /// <summary>Three of a kind and more are one; two belong to the word.</summary>
    private static string WithoutRepeats(string word) => Repeats().Replace(word, "$1");

    [GeneratedRegex("arsehole|asshole|bitch(?![aehioru])|bullshit|dickhead|fuck|shithead")]
    private static partial Regex Anywhere();

    /// <summary>At the end of a word this sign stands for no letter.</summary>
    [GeneratedRegex(@"!+(?!\w)")]
    private static partial Regex Calls();

    [GeneratedRegex(@"(.)\1{2,}")]
    private static partial Regex Repeats();
}
