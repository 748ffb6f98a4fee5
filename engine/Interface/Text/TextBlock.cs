namespace Tavrin.Engine;

/// <summary>What one character of the written text became: its glyph, or nothing for tags, blanks and parts of a glyph before.</summary>
internal struct TextChar
{
    public FontFace? Face;
    public ushort Glyph;

    /// <summary>Type size of this character; 0 = it takes no part (a tag, the rest of a pair).</summary>
    public float Size;
    public float Advance,
        X,
        Y;
    public Color Color;
    public bool HasColor;
    public char Letter;
}

/// <summary>Characters from start to end (not included) that stand in one line; width without blanks at the end.</summary>
internal readonly record struct TextLine(int Start, int End, float Width);

/// <summary>A text made ready: tags read, faces chosen, glyphs shaped; can be broken into lines of any width. Reused, so that steady texts
/// allocate nothing.</summary>
internal sealed class TextBlock
{
    private static readonly HarfBuzzSharp.Buffer s_buffer = new();
    private static readonly List<ShapedGlyph> s_glyphs = [];
    private TextChar[] m_chars = [];

    public int Length { get; private set; }
    public ReadOnlySpan<TextChar> Chars => m_chars.AsSpan(0, Length);
    public List<TextLine> Lines { get; } = [];
    public float Width { get; private set; }
    private bool m_has_cut_word;

    public void Set(ReadOnlySpan<char> text, string font, float size, bool hasTags, bool isCaps)
    {
        Length = text.Length;
        if (m_chars.Length < Length)
            m_chars = new TextChar[Math.Max(Length, 16)];
        Array.Clear(m_chars, 0, Length);
        TextTags.Read(text, m_chars, font, size, hasTags);
        for (int i = 0; i < Length; i++)
        {
            ref TextChar c = ref m_chars[i];
            if (c.Size == 0)
                continue;
            c.Letter = isCaps ? char.ToUpperInvariant(text[i]) : text[i];
            if (char.IsHighSurrogate(c.Letter) && i + 1 < Length && char.IsLowSurrogate(text[i + 1]))
            {
                c.Face = Fonts.For(char.ConvertToUtf32(text[i], text[i + 1]), c.Face!);
                m_chars[i + 1] = c with { Letter = text[i + 1] };
                i++;
            }
            else if (c.Letter >= ' ')
                c.Face = Fonts.For(c.Letter, c.Face!);
        }
        Shape();
    }

    private void Shape()
    {
        Span<char> run = stackalloc char[256];
        Span<int> from = stackalloc int[256];
        for (int i = 0; i < Length; )
        {
            ref TextChar first = ref m_chars[i];
            if (first.Size == 0 || first.Letter < ' ')
            {
                i++;
                continue;
            }
            int count = 0;
            for (; i < Length && count < 256; i++)
            {
                ref TextChar c = ref m_chars[i];
                if (c.Size == 0)
                    continue;
                if (c.Letter < ' ' || !ReferenceEquals(c.Face, first.Face) || c.Size != first.Size)
                    break;
                from[count] = i;
                run[count++] = c.Letter;
            }
            s_glyphs.Clear();
            first.Face!.Shape(run[..count], s_buffer, s_glyphs);
            for (int g = 0; g < s_glyphs.Count; g++)
            {
                ShapedGlyph glyph = s_glyphs[g];
                ref TextChar c = ref m_chars[from[glyph.Cluster]];
                if (c.Glyph != 0) // a second glyph of one character, such as a mark: it takes the place of a character without its own
                {
                    if (glyph.Cluster + 1 >= count || HasGlyph(glyph.Cluster + 1))
                        continue;
                    c = ref m_chars[from[glyph.Cluster + 1]];
                    if (c.Glyph != 0)
                        continue;
                }
                c.Glyph = glyph.Glyph;
                c.Advance = glyph.Advance * c.Size;
                c.X = glyph.X * c.Size;
                c.Y = glyph.Y * c.Size;
            }
            for (int k = 0; k < count; k++) // what went into the glyph before draws nothing, not even the sign for an unknown letter
                if (m_chars[from[k]].Glyph == 0 && !HasGlyph(k))
                    m_chars[from[k]].Face = null;
        }
    }

    private static bool HasGlyph(int cluster)
    {
        foreach (ShapedGlyph glyph in s_glyphs)
            if (glyph.Cluster == cluster)
                return true;
        return false;
    }

    /// <summary>Breaks into lines no wider than given; 0 = only where the text says so.</summary>
    public void Break(float width)
    {
        Lines.Clear();
        Width = 0;
        m_has_cut_word = false;
        int start = 0,
            chance = -1;
        float at = 0,
            ink = 0,
            chanceInk = 0,
            chanceAt = 0;
        for (int i = 0; i < Length; i++)
        {
            ref TextChar c = ref m_chars[i];
            if (c.Size == 0)
                continue;
            if (c.Letter == '\n')
            {
                End(i, ink);
                start = i + 1;
                chance = -1;
                at = ink = 0;
                continue;
            }
            if (i > start && LineBreaks.Allowed(Previous(i), c.Letter))
            {
                chance = i;
                chanceInk = ink;
                chanceAt = at;
            }
            at += c.Advance;
            if (c.Letter is ' ' or '\u3000')
                continue;
            if (width > 0 && at > width + 0.01f && i > start)
            {
                if (chance <= start)
                {
                    if (ink == 0)
                    {
                        ink = at;
                        continue;
                    }
                    chance = i;
                    chanceInk = ink;
                    chanceAt = at - c.Advance; // one word wider than the line
                    m_has_cut_word = true;
                }
                End(chance, chanceInk);
                start = chance;
                at -= chanceAt;
                chance = -1;
            }
            ink = at;
        }
        End(Length, ink);

        void End(int end, float lineWidth)
        {
            Lines.Add(new TextLine(start, end, lineWidth));
            Width = Math.Max(Width, lineWidth);
        }
    }

    /// <summary>As many lines as a width takes, but of about the same length: no single word stands alone below.</summary>
    public void Balance(float width)
    {
        const int steps = 6;
        int lines = Lines.Count;
        float enough = width,
            tooNarrow = width / 2;
        for (int i = 0; i < steps; i++)
        {
            float middle = (enough + tooNarrow) / 2;
            Break(middle);
            if (Lines.Count == lines && Width <= middle && !m_has_cut_word)
                enough = middle;
            else
                tooNarrow = middle;
        }
        Break(enough);
    }

    private char Previous(int i)
    {
        while (--i >= 0)
            if (m_chars[i].Size != 0)
                return m_chars[i].Letter;
        return '\0';
    }

    /// <summary>How many characters of a line fit into a width.</summary>
    public int CountThatFits(TextLine line, float width)
    {
        float at = 0;
        for (int i = line.Start; i < line.End; i++)
        {
            at += m_chars[i].Advance;
            if (at > width + 0.01f)
                return i - line.Start;
        }
        return line.End - line.Start;
    }
}

/// <summary>Where a line may end.</summary>
internal static class LineBreaks
{
    private const string NotFirst = "、。，．・：；？！ー」』）】〕〉》ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ々…‥゛゜,.:;?!)]}»”’%";
    private const string NotLast = "「『（【〔〈《([{«“‘";

    public static bool Allowed(char before, char next)
    {
        if (before is '\u00A0' or '\u202F' or '\u2060' or '\uFEFF' || next is '\u00A0' or '\u202F' or '\u2060' or '\uFEFF')
            return false;
        if (next is ' ' or '\u3000')
            return false;
        if (before is ' ' or '\u3000' or '\u200B')
            return true;
        if (before == '-')
            return char.IsLetter(next);
        if (!IsWide(before) && !IsWide(next))
            return false;
        return !NotFirst.Contains(next) && !NotLast.Contains(before) && !char.IsLowSurrogate(next);
    }

    private static bool IsWide(char c) =>
        c is >= '\u2E80' and <= '\uD7AF' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF' or >= '\uD840' and <= '\uDFFF';
}
