/*
 * Turns note names into numbers and numbers into frequencies; text that doesn't begin with a
 * note's letter is read as a plain number.
 */
namespace Tavrin.Content.Sound;

/// <summary>Notes by name or number: C4 is 60, A4 is 440 Hz.</summary>
internal static class Notes
{
    /// <summary>
    /// A letter's place is its semitones above C, so Bb3 is 12 * (3 + 1) + 11 - 1 = 58.
    /// </summary>
    private const string Letters = "C D EF G A B";

    public static double Parse(Statement from, string text)
    {
        int letter = text.Length > 1 ? Letters.IndexOf(text[0]) : -1;
        if (letter < 0 || text[0] == ' ')
            return from.Parse(text);
        int sharp = text[1] switch
        {
            '#' => 1,
            'b' => -1,
            _ => 0,
        };
        return 12 * (from.Parse(text[(sharp == 0 ? 1 : 2)..]) + 1) + letter + sharp;
    }

    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);
}
