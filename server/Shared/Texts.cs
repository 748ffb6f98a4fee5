using System.Globalization;
using System.Text;

namespace Tavrin.Server;

/// <summary>What players may write where others can read it.</summary>
internal static class Texts
{
    /// <summary>Letters of Korean and Braille that are drawn as nothing. Whoever wants no name finds them.</summary>
    private const string Fillers = "\u115F\u1160\u2800\u3164\uFFA0";

    /// <summary>Rich text is drawn by tags, so a name could otherwise dress up as a message of the game.</summary>
    public static bool IsAllowed(string text, bool severalLines = false) =>
        text.AsSpan().IndexOfAny('<', '>') < 0 && IsAllowedInTalk(text, severalLines);

    /// <summary>A name needs something to see.</summary>
    public static bool IsName(string text) => IsAllowed(text) && !IsBlank(text);

    public static bool IsBlank(string text) =>
        text.All(static letter =>
            char.IsWhiteSpace(letter)
            || IsJoiner(letter)
            || Fillers.Contains(letter)
            || char.GetUnicodeCategory(letter) == UnicodeCategory.NonSpacingMark
        );

    /// <summary>Talk is drawn without tags. Letters that nobody sees or that turn others round make one text look like another.</summary>
    public static bool IsAllowedInTalk(string text, bool severalLines = true) =>
        !RudeWords.Has(text)
        && !text.EnumerateRunes()
            .Any(letter => IsHidden(letter) || Rune.IsControl(letter) && !(severalLines && letter.Value is '\n' or '\r'));

    /// <summary>The joiners stay allowed: scripts and little pictures are put together with them.</summary>
    private static bool IsHidden(Rune letter) =>
        !IsJoiner(letter.Value) && Rune.GetUnicodeCategory(letter) is UnicodeCategory.Format or UnicodeCategory.LineSeparator;

    private static bool IsJoiner(int letter) => letter is '\u200C' or '\u200D';
}
