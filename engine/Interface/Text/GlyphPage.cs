using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tavrin.Engine;

/// <summary>Glyphs as they were needed, drawn once a size and quarter of a pixel, packed into one texture.</summary>
internal sealed class GlyphPage
{
    private const int Size = 1024,
        Border = 1;
    private readonly Dictionary<(FontFace face, ushort glyph, int size, int shift), GlyphPicture> m_glyphs = [];
    private int m_x,
        m_y,
        m_row;
    private uint[] m_scratch = [];

    public Texture Texture { get; } = new(Size, Size) { Name = "glyphs" };

    /// <summary>Grows when the page was full and started again: whoever holds places in it asks anew.</summary>
    public int Generation { get; private set; } = 1;

    /// <summary>The picture of a glyph at a size in pixels, with its origin a few quarters of a pixel into the first one.</summary>
    public GlyphPicture Find(FontFace face, ushort glyph, float size, int quarter)
    {
        int steps = (int)MathF.Round(size * 4);
        (FontFace face, ushort glyph, int steps, int quarter) key = (face, glyph, steps, quarter);
        if (m_glyphs.TryGetValue(key, out GlyphPicture known))
            return known;
        return m_glyphs[key] = Draw(face, glyph, steps / 4f, quarter / 4f);
    }

    private GlyphPicture Draw(FontFace face, ushort glyph, float size, float shift)
    {
        using SKFont font = face.MakeFont(Math.Max(size, 0.25f));
        using SKPath? outline = font.GetGlyphPath(glyph);
        if (outline is null || outline.IsEmpty)
            return default;
        SKRect bounds = outline.TightBounds;
        int left = (int)MathF.Floor(bounds.Left + shift) - Border,
            top = (int)MathF.Floor(bounds.Top) - Border;
        int width = (int)MathF.Ceiling(bounds.Right + shift) + Border - left,
            height = (int)MathF.Ceiling(bounds.Bottom) + Border - top;
        if (width > Size || height > Size)
            return default;
        if (!Reserve(width, height, out int x, out int y))
            return default;

        if (m_scratch.Length < width * height)
            m_scratch = new uint[width * height];
        Array.Clear(m_scratch);
        var pin = GCHandle.Alloc(m_scratch, GCHandleType.Pinned);
        try
        {
            using var surface = SKSurface.Create(
                new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul),
                pin.AddrOfPinnedObject(),
                width * 4
            );
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            surface.Canvas.Translate(shift - left, -top);
            surface.Canvas.DrawPath(outline, paint);
            surface.Flush();
        }
        finally
        {
            pin.Free();
        }

        uint[] page = Texture.Pixels;
        for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++)
            // white, so that edges don't darken
            page[(y + height - 1 - row) * Size + x + column] = m_scratch[row * width + column] | 0xFFFFFF;
        Texture.Changed(x, y, width, height);
        return new GlyphPicture(
            new Vector2(left - shift, -(top + height)),
            new Vector2(width, height),
            new Vector2(x, y) / Size,
            new Vector2(x + width, y + height) / Size
        );
    }

    private bool Reserve(int width, int height, out int x, out int y)
    {
        if (m_x + width > Size)
        {
            m_y += m_row;
            m_x = m_row = 0;
        }
        if (m_y + height > Size)
        {
            m_glyphs.Clear();
            Array.Clear(Texture.Pixels);
            Texture.Changed();
            m_x = 0;
            m_y = 0;
            m_row = 0;
            Generation++;
        }
        x = m_x;
        y = m_y;
        m_x += width;
        m_row = Math.Max(m_row, height);
        return true;
    }
}

/// <summary>Where a glyph lies: lower left corner from its origin and size in pixels, and its part of the page. Empty for blanks.</summary>
internal readonly record struct GlyphPicture(Vector2 Corner, Vector2 Size, Vector2 UvMin, Vector2 UvMax);
