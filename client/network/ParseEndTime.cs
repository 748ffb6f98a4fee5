using System.Globalization;
using System.Text.RegularExpressions;

namespace Tavrin.Client.Network;

/// <summary>Reads the end times that lists of races carry as texts, in unix seconds; 0 when there is none.</summary>
public static partial class ParseEndTime
{
    private const char TILDE = '～'; // full width, between the start and the end of a term

    /// <summary>A weekday in brackets may stand in the text.</summary>
    public static bool TryParse(string src, out long unix_time)
    {
        bool is_date = DateTime.TryParse(Weekday().Replace(src, ""), CultureInfo.InvariantCulture, out DateTime date);
        unix_time = is_date ? TimeUtility.ConvertToUnixTime(date) : 0;
        return is_date;
    }

    public static bool TryParseFromTermString(string? src, out long unix_time)
    {
        unix_time = 0;
        return src?.Split(TILDE) is [_, string end, ..] && TryParse(end, out unix_time);
    }

    [GeneratedRegex(@"\(.{3}\)")]
    private static partial Regex Weekday();
}
