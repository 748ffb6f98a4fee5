/*
 * Prepares text for display: whole numbers get group separators, and strings or builders are
 * wrapped in style tags. The named colours all go through Color. The string methods return a new
 * text, while the builder methods change the builder they are given and return it, so calls can be
 * chained; in both, the last call ends up outermost.
 */
using System.Text;

namespace Tavrin.Client.Core;

/// <summary>
/// The comma in the format only asks for grouping; the separator itself comes from the current
/// culture. The final 0 keeps a zero visible: 0 gives "0", and 1234567 gives "1,234,567" in an
/// English culture.
/// </summary>
public static class NumberExtentions
{
    public static string ToCommaString(this int value) => value.ToString("#,0");

    public static string ToCommaString(this long value) => value.ToString("#,0");

    public static string ToCommaString(this uint value) => value.ToString("#,0");
}

/// <summary>Puts a text into the tags that labels read.</summary>
public static class StringExtentions
{
    /// <summary>
    /// The colour goes into the tag unchecked, so it must be a name or code that the label
    /// understands.
    /// </summary>
    public static string Color(this string text, string color) => $"<color={color}>{text}</color>";

    public static string Bold(this string text) => $"<b>{text}</b>";

    public static string Italic(this string text) => $"<i>{text}</i>";

    public static string Red(this string text) => text.Color("red");

    public static string Green(this string text) => text.Color("green");

    public static string Blue(this string text) => text.Color("blue");

    public static string Cyan(this string text) => text.Color("cyan");

    public static string Gray(this string text) => text.Color("gray");

    public static string Magenta(this string text) => text.Color("magenta");

    public static string Yellow(this string text) => text.Color("yellow");

    public static string Black(this string text) => text.Color("black");

    public static string White(this string text) => text.Color("white");
}

/// <summary>The same around a builder's whole content.</summary>
public static class StringBuilderExtentions
{
    /// <summary>
    /// Wraps all that the builder holds at that moment; what is appended later stays outside.
    /// Append "a", call Bold, append "b", and only "a" is bold.
    /// </summary>
    public static StringBuilder Color(this StringBuilder text, string color) => text.Insert(0, $"<color={color}>").Append("</color>");

    public static StringBuilder Bold(this StringBuilder text) => text.Insert(0, "<b>").Append("</b>");

    public static StringBuilder Italic(this StringBuilder text) => text.Insert(0, "<i>").Append("</i>");

    public static StringBuilder Red(this StringBuilder text) => text.Color("red");

    public static StringBuilder Green(this StringBuilder text) => text.Color("green");

    public static StringBuilder Blue(this StringBuilder text) => text.Color("blue");

    public static StringBuilder Cyan(this StringBuilder text) => text.Color("cyan");

    public static StringBuilder Gray(this StringBuilder text) => text.Color("gray");

    public static StringBuilder Magenta(this StringBuilder text) => text.Color("magenta");

    public static StringBuilder Yellow(this StringBuilder text) => text.Color("yellow");

    public static StringBuilder Black(this StringBuilder text) => text.Color("black");

    public static StringBuilder White(this StringBuilder text) => text.Color("white");
}
