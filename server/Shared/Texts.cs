namespace Tavrin.Server;

/// <summary>What players may write where others can read it.</summary>
internal static class Texts
{
    /// <summary>
    /// Rich text is drawn by tags, so a name could otherwise dress up as a message of the game; and letters that nobody sees
    /// or that turn others round make one name look like another.
    /// </summary>
    public static bool IsAllowed(string text, bool severalLines = false) =>
        !RudeWords.Has(text)
        && !text.Any(letter =>
            letter is '<' or '>' || IsHidden(letter) || char.IsControl(letter) && !(severalLines && letter is '\n' or '\r')
        );

    /// <summary>The joiners stay allowed: scripts and little pictures are put together with them.</summary>
    private static bool IsHidden(char letter) =>
        letter is not ('\u200C' or '\u200D')
        && char.GetUnicodeCategory(letter)
            is System.Globalization.UnicodeCategory.Format
                or System.Globalization.UnicodeCategory.LineSeparator;
}
