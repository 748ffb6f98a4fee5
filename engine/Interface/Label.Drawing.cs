/*
 * Breaks a label's text into lines, fits them to its rectangle and writes them as glyph quads.
 * Prepare measures the text without a width limit, Place chooses lines, scale and dots for the
 * current size, and Fill has Write turn the result into triangles. HeightFor and BaselineFrom
 * answer questions of layout from the same measurements. All of them share m_block, whose lines
 * are those of its last Break, so whoever breaks it anew must clear m_is_placed. Glyphs live in a
 * shared page that can start again, and m_generation tells which state of it the triangles belong
 * to.
 */
using System.Numerics;

namespace Tavrin.Engine;

public sealed partial class Label
{
    /// <summary>
    /// Shared by all labels: what s_dots holds is good only until another label sets it, so Write
    /// sets it again before use.
    /// </summary>
    private static readonly TextBlock s_probe = new(),
        s_dots = new();
    private readonly TextBlock m_block = new();
    private readonly List<TextLine> m_lines = [];
    /// <summary>
    /// The first says that the text is measured, the second that m_lines and m_scale fit
    /// m_placed_size.
    /// </summary>
    private bool m_is_ready,
        m_is_placed;
    /// <summary>
    /// The natural width is that of the unwrapped text at full size. m_scale shrinks the text to
    /// fit its place, while m_pixels is how many pixels a unit takes, and glyphs are made for the
    /// product of both.
    /// </summary>
    private float m_natural_width,
        m_scale = 1,
        m_pixels = 1;
    private int m_own_lines = 1,
        m_texts_version,
        m_generation;
    private Vector2 m_placed_size;
    private bool m_is_too_long,
        m_has_dots;

    internal float PixelScale => m_pixels;

    /// <summary>
    /// Does nothing while the measurements hold. The version also reaches labels that the setter of
    /// TextOf does not visit, as it goes only through registered canvases.
    /// </summary>
    private void Prepare()
    {
        if (m_is_ready && m_texts_version == App.Current.Interface.TextsVersion)
            return;
        m_is_ready = true;
        m_is_placed = false;
        m_texts_version = App.Current.Interface.TextsVersion;
        m_block.Set(m_figure_count > 0 ? Figures : Look(m_text), m_font, m_size, !m_is_plain, m_is_caps);
        m_block.Break(0);
        m_natural_width = m_block.Width;
        m_own_lines = m_block.Lines.Count;
        // What a player wrote may have more lines than its place has; our own texts were written for theirs.
        m_is_too_long = m_is_plain && m_max_lines > 0 && m_own_lines > m_max_lines;
        // Five lines with three allowed count as three, so HeightFor asks for no more room than
        // will be shown.
        if (m_is_too_long)
            m_own_lines = m_max_lines;
    }

    private Rect Inner
    {
        // The padding's X is top, Y right, Z bottom and W left; the y axis points up, so the
        // bottom moves the origin.
        get
        {
            Rect rect = RectTransform?.Rect ?? new Rect(0, 0, m_natural_width, Distance);
            return m_padding == Vector4.Zero
                ? rect
                : new Rect(
                    rect.X + m_padding.W,
                    rect.Y + m_padding.Z,
                    rect.Width - m_padding.W - m_padding.Y,
                    rect.Height - m_padding.X - m_padding.Z
                );
        }
    }

    /// <summary>Height of the text in a given width, as the label would show it there.</summary>
    internal float HeightFor(float width)
    {
        Prepare();
        width -= m_padding.Y + m_padding.W;
        float around = m_padding.X + m_padding.Z;
        // The half unit, which Place also grants, keeps a label that got just its natural width
        // from wrapping through rounding.
        if (m_natural_width <= width + 0.5f || m_max_lines == 1)
            return m_own_lines * Distance + around;
        m_block.Break(width);
        // The break above replaced the lines that Place had chosen; without this the next Fill
        // would draw those of the asked width.
        m_is_placed = false;
        return (m_max_lines > 0 ? Math.Min(m_block.Lines.Count, m_max_lines) : m_block.Lines.Count) * Distance + around;
    }

    /// <summary>From the top of the label to the line on which the first row of letters stands.</summary>
    internal float BaselineFrom(float height)
    {
        FontFace face = Fonts.Named(m_font);
        height -= m_padding.X + m_padding.Z;
        float top =
            m_padding.X
            + (
                m_vertical switch
                {
                    TextVertical.Top => 0,
                    TextVertical.Bottom => height - m_own_lines * Distance,
                    _ => (height - m_own_lines * Distance) / 2,
                }
            );
        // Centres the letters in their line; Descent counts as positive below the baseline. With a
        // distance of 24, size 20, ascent 0.9 and descent 0.3 the baseline is 18 down, and the
        // letters reach from 0 to 24. Write does the same with y upwards.
        return top + (Distance + (face.Ascent - face.Descent) * m_size) / 2;
    }

    /// <summary>Chooses lines and size for the label's own rectangle.</summary>
    private void Place()
    {
        Prepare();
        Vector2 size = Inner.Size;
        if (m_is_placed && m_placed_size == size)
            return;
        m_is_placed = true;
        m_placed_size = size;
        m_scale = 1;
        m_has_dots = false;
        float width = size.X + 0.5f;
        // A rectangle without width also ends here, so nothing below divides by it or wraps to it.
        if (m_natural_width <= width && !m_is_too_long || size.X <= 0)
            m_block.Break(0);
        else if (m_max_lines == 1 && !m_is_too_long)
        {
            m_block.Break(0);
            // At a width of 200 and a natural width of 400 with m_smallest 0.7, a number shrinks
            // to about 0.5 and stays whole; words stop at 0.7, still need 280, and get dots.
            // IsNumber is asked only when m_smallest is not enough.
            bool isNumber = m_natural_width * m_smallest > width && IsNumber();
            m_scale = Math.Max(width / m_natural_width, isNumber ? 0.1f : m_smallest);
            m_has_dots = m_natural_width * m_scale > width + 0.5f && m_smallest < 1;
        }
        else
        {
            m_block.Break(size.X);
            if (m_max_lines > 0 && m_block.Lines.Count > m_max_lines)
            {
                m_scale = m_is_too_long ? 1 : m_smallest;
                // The block measures at full size, so the room is divided by the scale: 200 at 0.8
                // holds what takes 250 unscaled. Text with too many lines of its own keeps scale
                // 1, as shrinking would not take those away.
                m_block.Break(size.X / m_scale);
                m_has_dots = m_block.Lines.Count > m_max_lines;
            }
            else if (m_align == TextAlign.Center)
                m_block.Balance(size.X);
        }
        m_lines.Clear();
        int count = m_max_lines > 0 && m_has_dots ? Math.Min(m_max_lines, m_block.Lines.Count) : m_block.Lines.Count;
        for (int i = 0; i < count; i++)
            m_lines.Add(m_block.Lines[i]);
        // The width goes in unscaled, to match the advances in the block.
        if (m_has_dots)
            EndInDots(width / m_scale);
    }

    /// <summary>Figures are never cut off: a wrong amount is worse than a small one.</summary>
    private bool IsNumber()
    {
        // Characters of size 0 are passed over; a text without letters counts as a number, signs
        // and spaces included.
        foreach (ref readonly TextChar c in m_block.Chars)
            if (c.Size != 0 && char.IsLetter(c.Letter))
                return false;
        return true;
    }

    private void EndInDots(float width)
    {
        s_dots.Set("…", m_font, m_size, hasTags: false, isCaps: false);
        s_dots.Break(0);
        for (int i = 0; i < m_lines.Count; i++)
        {
            bool isLast = i == m_lines.Count - 1;
            TextLine line = m_lines[i];
            // An earlier line is cut only if it is too wide by itself, such as one long word; the
            // last one always gets its dots, as text is missing after it.
            if (!isLast && line.Width <= width)
                continue;
            int fits = m_block.CountThatFits(line, width - s_dots.Width);
            // No space, comma or full stop stays before the dots: if "Hello, " fits, 7 goes back
            // to 5 and "Hello…" is shown.
            while (fits > 0 && m_block.Chars[line.Start + fits - 1].Letter is ' ' or ',' or '.')
                fits--;
            float kept = 0;
            for (int c = line.Start; c < line.Start + fits; c++)
                kept += m_block.Chars[c].Advance;
            // The earlier End is how Write knows a cut line, and the width includes the dots so
            // that centred and right-aligned lines stay in place.
            m_lines[i] = new TextLine(line.Start, line.Start + fits, kept + s_dots.Width);
        }
    }

    /// <summary>The glyphs are drawn for one size in pixels; when the label is shown larger or smaller for good, they are made
    /// anew.</summary>
    internal void FollowScale(float pixels)
    {
        // Changes of up to one percent are left alone: at 2 pixels per unit, 2.01 keeps the glyphs
        // and 2.05 makes new ones. A page that has started again makes the old picture places
        // worthless, whatever the scale.
        if (Math.Abs(pixels - m_pixels) > 0.01f * m_pixels || m_generation != App.Current.Interface.Glyphs.Generation)
        {
            m_pixels = Math.Clamp(pixels, 0.05f, 16);
            MarkDirty();
        }
    }

    protected internal override Texture? TextureToDraw => App.Current.Interface.Glyphs.Texture;

    protected internal override void Fill(List<UiVertex> triangles)
    {
        Place();
        GlyphPage page = App.Current.Interface.Glyphs;
        for (int attempt = 0; attempt < 2; attempt++) // a page that fills up while the label is written starts again
        {
            triangles.Clear();
            // Noted before writing: if the page starts again during the second attempt too, the
            // numbers differ and FollowScale marks the label dirty.
            m_generation = page.Generation;
            Write(triangles, page);
            if (m_generation == page.Generation)
                return;
        }
    }

    /// <summary>
    /// next runs once through all characters of the block, across the lines. Those that no line
    /// shows, at breaks or after a cut, become blanks, so the order of the quads stays that of the
    /// text; dots are an extra quad after their line.
    /// </summary>
    private void Write(List<UiVertex> triangles, GlyphPage page)
    {
        Rect rect = Inner;
        FontFace face = Fonts.Named(m_font);
        float distance = Distance * m_scale,
            height = m_lines.Count * distance;
        float top = m_vertical switch
        {
            TextVertical.Top => rect.YMax,
            TextVertical.Bottom => rect.Y + height,
            _ => rect.Center.Y + height / 2,
        };
        float baseline = top - (distance + (face.Ascent - face.Descent) * m_size * m_scale) / 2;
        int next = 0;
        for (int l = 0; l < m_lines.Count; l++, baseline -= distance)
        {
            TextLine line = m_lines[l];
            for (; next < line.Start; next++)
                AddBlank(triangles);
            float width = line.Width * m_scale;
            float x = m_align switch
            {
                TextAlign.Center => rect.Center.X - width / 2,
                TextAlign.Right => rect.XMax - width,
                _ => rect.X,
            };
            // Lines start on whole pixels: at 2 pixels per unit, 10.3 becomes 10.5. Within the
            // line the advances keep their fractions.
            float y = MathF.Round(baseline * m_pixels) / m_pixels;
            x = MathF.Round(x * m_pixels) / m_pixels;
            for (; next < line.End; next++)
            {
                ref readonly TextChar c = ref m_block.Chars[next];
                Add(triangles, page, c, x, y);
                x += c.Advance * m_scale;
            }
            if (m_has_dots && s_dots.Length > 0 && (l == m_lines.Count - 1 || m_lines[l].End < m_block.Lines[l].End))
            {
                s_dots.Set("…", m_font, m_size, hasTags: false, isCaps: false);
                Add(triangles, page, s_dots.Chars[0], x, y);
            }
        }
        for (; next < m_block.Length; next++)
            AddBlank(triangles);
    }

    private void Add(List<UiVertex> triangles, GlyphPage page, in TextChar c, float x, float y)
    {
        if (c.Glyph == 0 && c.Letter <= ' ' || c.Face is null)
        {
            AddBlank(triangles);
            return;
        }
        // The left edge is taken down to a quarter of a pixel, so a glyph of one size needs at
        // most four pictures: 10.6 gives whole 10 and quarter 2, and is drawn at 10.5.
        float left = (x + c.X * m_scale) * m_pixels,
            whole = MathF.Floor(left);
        int quarter = (int)((left - whole) * 4);
        GlyphPicture picture = page.Find(c.Face, c.Glyph, c.Size * m_scale * c.Face.Scale * m_pixels, quarter);
        if (picture.Size.X == 0)
        {
            AddBlank(triangles);
            return;
        }
        Vector2 low = (new Vector2(whole + quarter / 4f, (y + c.Y * m_scale) * m_pixels) + picture.Corner) / m_pixels,
            high = low + picture.Size / m_pixels;
        // A character's own colour replaces the label's, but the label's opacity still fades it:
        // 0.5 of 0.5 leaves 0.25.
        Color color = c.HasColor ? c.Color with { A = c.Color.A * Color.A } : Color;
        ShapePainter.AddQuad(triangles, low, high, picture.UvMin, picture.UvMax, color, color);
    }

    private static readonly List<UiVertex> s_shadow = [];

    internal void DrawShadow(InterfaceDrawList list, ReadOnlySpan<UiVertex> triangles, Matrix3x2 place, float alpha, Rect? clip)
    {
        s_shadow.Clear();
        foreach (ref readonly UiVertex v in triangles)
            s_shadow.Add(v with { Color = m_shadow with { A = m_shadow.A * v.Color.A } });
        // Downwards by a twelfth of the letter size in pixels, but at least one: size 24 at 2
        // pixels per unit gives 4. The matrix is this method's own copy, so the caller's stays
        // put.
        place.M32 -= MathF.Max(1, MathF.Round(m_size * m_pixels / 12));
        list.Add(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(s_shadow), place, alpha, TextureToDraw, Material, clip);
    }

    /// <summary>Every character has its 6 corners, so that effects find the same one at the same place; those of blanks cover
    /// nothing.</summary>
    private static void AddBlank(List<UiVertex> triangles)
    {
        for (int i = 0; i < 6; i++)
            triangles.Add(default);
    }
}
