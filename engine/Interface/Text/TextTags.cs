/*
 * Turns marked-up text into a face, size and colour for each character, at the same index as in
 * the text. Read fills an array that the caller has cleared, since the characters of accepted tags
 * are skipped, not written, and must already have size 0. ReadTags walks the text once, while
 * Apply checks each tag and switches the current style, keeping the outer ones on a stack. Strip
 * works later, once the letters have been filled in too.
 */
using System.Globalization;

namespace Tavrin.Engine;

/// <summary>Reads colour, b, i and size tags. What is no known tag, or isn't closed, stands as it is written.</summary>
internal static class TextTags
{
    private static readonly Dictionary<string, Color> s_colors = new(StringComparer.OrdinalIgnoreCase)
    {
        ["red"] = Color.Red,
        ["green"] = Color.FromBytes(0, 128, 0),
        ["blue"] = Color.Blue,
        ["cyan"] = new(0, 1, 1),
        ["gray"] = Color.Gray,
        ["grey"] = Color.Gray,
        ["magenta"] = new(1, 0, 1),
        ["yellow"] = new(1, 1, 0),
        ["black"] = Color.Black,
        ["white"] = Color.White,
        ["orange"] = Color.FromBytes(255, 165, 0),
        ["lime"] = new(0, 1, 0),
    };

    /// <summary>A name that tags know, or # with six or eight digits.</summary>
    public static bool TryColor(ReadOnlySpan<char> text, out Color color)
    {
        text = text.Trim('"');
        if (text.StartsWith("#"))
            return Color.TryParse(text, out color);
        // Looks up by span, so no string is made for the name; the dictionary's comparer ignores
        // case here too.
        return s_colors.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text, out color);
    }

    /// <summary>Gives each character its face, size and colour; characters of tags keep size 0.</summary>
    public static void Read(ReadOnlySpan<char> text, TextChar[] chars, string font, float size, bool hasTags)
    {
        FontFace face = Fonts.Named(font);
        // Text without a '<' needs neither the string copy nor the stack.
        if (hasTags && text.Contains('<'))
            ReadTags(text.ToString(), chars, font, size, face);
        else
            for (int i = 0; i < text.Length; i++)
            {
                chars[i].Face = face;
                chars[i].Size = size;
            }
    }

    private static void ReadTags(string text, TextChar[] chars, string font, float size, FontFace face)
    {
        // The stack holds the styles outside the open tags; now is the one in force, with the name
        // of the tag that began it.
        var open = new Stack<(string tag, string font, float size, Color? color)>();
        (string tag, string font, float size, Color? color) now = ("", font, size, null);
        for (int i = 0; i < text.Length; i++)
        {
            // A refused tag falls through and its '<' is styled like any letter. In "a<b>x</b>"
            // the tag spans 1 to 3, so i jumps to 3 and x at 4 is next.
            if (text[i] == '<' && text.IndexOf('>', i) is > 0 and var end && Apply(text.AsSpan(i + 1, end - i - 1), text, end))
            {
                face = Fonts.Named(now.font);
                i = end;
                continue;
            }
            chars[i].Face = face;
            chars[i].Size = now.size;
            if (now.color is { } color)
            {
                chars[i].Color = color;
                chars[i].HasColor = true;
            }
        }

        bool Apply(ReadOnlySpan<char> tag, string whole, int end)
        {
            if (tag.Length > 1 && tag[0] == '/')
            {
                // Only the innermost tag can be closed: in "<b><i>x</b></i>" the "</b>" stays
                // visible, and bold lasts to the end.
                if (open.Count == 0 || !tag[1..].Equals(now.tag, StringComparison.OrdinalIgnoreCase))
                    return false;
                now = open.Pop();
                return true;
            }
            int equals = tag.IndexOf('=');
            string name = (equals < 0 ? tag : tag[..equals]).ToString().ToLowerInvariant();
            ReadOnlySpan<char> value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
            (string, string font, float size, Color? color) next = (name, now.font, now.size, now.color);
            switch (name)
            {
                case "b" when equals < 0:
                    // From Medium, b inside i and i inside b both end at BlackItalic; b inside b
                    // goes from Bold to Black.
                    next.font =
                        now.font is "Medium" ? "Bold"
                        : now.font is "MediumItalic" ? "BlackItalic"
                        : "Black";
                    break;
                case "i" when equals < 0:
                    next.font = now.font is "Medium" or "MediumItalic" ? "MediumItalic" : "BlackItalic";
                    break;
                // The size replaces the current one and doesn't scale it. Zero is refused because
                // size 0 marks characters that take no part.
                case "size" when float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float wished) && wished > 0:
                    next.size = wished;
                    break;
                case "color" when TryColor(value, out Color color):
                    next.color = color;
                    break;
                default:
                    return false;
            }
            // Looks for a closing tag anywhere after this one, without checking the nesting.
            if (whole.IndexOf("</" + name + ">", end, StringComparison.OrdinalIgnoreCase) < 0)
                return false;
            // The old style must be pushed before now is replaced, as the closing tag brings it
            // back.
            open.Push(now);
            now = next;
            return true;
        }
    }

    /// <summary>The text without its tags.</summary>
    public static string Strip(ReadOnlySpan<TextChar> chars)
    {
        // Letter isn't set by Read but by TextBlock.Set, so capitals made there show up here.
        var left = new System.Text.StringBuilder(chars.Length);
        foreach (ref readonly TextChar c in chars)
            if (c.Size != 0)
                left.Append(c.Letter);
        return left.ToString();
    }
}
