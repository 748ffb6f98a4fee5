using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Tavrin.Client.Menu;

/// <summary>Takes out of a typed text what the game's letters can't show and what marks up texts.</summary>
public static partial class TextFilterUtility
{
    public static string Filter(string value)
    {
        string shown = string.Concat(Symbols().Replace(value, "").Where(IsDisplayable));
        return Arabic().Replace(Marks().Replace(WithPrintedApostrophes(shown), ""), "");
    }

    /// <summary>As a printer sets it: between letters it marks up nothing.</summary>
    public static string WithPrintedApostrophes(string value) => Apostrophes().Replace(value, "\u2019");

    /// <summary>What is said in a comment or a chat keeps its quotations: they are set as a printer does.</summary>
    public static string FilterTalk(string value) => Filter(Quotations().Replace(value, "\u201C$1\u201D"));

    /// <summary>The signs of a name that would be taken out of it or refused, each once.</summary>
    public static string Refused(string name) =>
        Each(name, static sign => sign.Value is '<' or '>' || RunsLeft(sign) || Filter(sign.ToString()).Length == 0);

    /// <summary>The letters of a text that are written from right to left, each once: the game's lines run the other way.</summary>
    public static string RefusedInTalk(string text) => Each(text, RunsLeft);

    private static string Each(string text, Func<Rune, bool> is_meant) =>
        string.Join(' ', text.EnumerateRunes().Where(is_meant).Distinct());

    private static bool RunsLeft(Rune sign) =>
        sign.Value is (>= '\u0590' and <= '\u08FF') or (>= '\uFB1D' and <= '\uFDFF') or (>= '\uFE70' and <= '\uFEFC');

    public static bool IsDisplayable(char value) =>
        char.GetUnicodeCategory(value)
            is not (
                UnicodeCategory.NonSpacingMark
                or UnicodeCategory.SpacingCombiningMark
                or UnicodeCategory.EnclosingMark
                or UnicodeCategory.Surrogate
            );

    [GeneratedRegex(
        " [\u2150-\u219F]|[\u2300-\u27FF]|[\u3280-\u33FF]|[\uE000-\uF8FF]|[ -9]\uFE0F[\u20E2-\u20E4]|\uFFFD\uFFFD|\u0001[\uF000-\uF9FF]"
    )]
    private static partial Regex Symbols();

    /// <summary>Between letters it belongs to the word: "don't". A printed one marks up nothing.</summary>
    [GeneratedRegex(@"(?<=\p{L})'(?=\p{L})")]
    private static partial Regex Apostrophes();

    [GeneratedRegex("\"([^\"]+)\"")]
    private static partial Regex Quotations();

    [GeneratedRegex("['\"\\\\@{}]")]
    private static partial Regex Marks();

    [GeneratedRegex("[\uFB50-\uFDFF]")]
    private static partial Regex Arabic();
}
