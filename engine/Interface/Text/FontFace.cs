using HarfBuzzSharp;
using SkiaSharp;

namespace Tavrin.Engine;

/// <summary>One type face: shapes text and knows its measures. All lengths are shares of the type size.</summary>
internal sealed class FontFace
{
    private readonly SKTypeface m_typeface;
    private readonly HarfBuzzSharp.Font m_shaper;
    private readonly float m_unit;

    public FontFace(string name, SKData data, int index = 0, float scale = 1)
    {
        Name = name;
        Scale = scale;
        m_typeface = SKTypeface.FromData(data, index) ?? throw new InvalidDataException($"{name} is no type face");
        var face = new Face(new Blob(data.Data, (int)data.Size, MemoryMode.ReadOnly, () => data.Dispose()), index);
        m_shaper = new HarfBuzzSharp.Font(face);
        m_shaper.SetFunctionsOpenType();
        m_unit = 1f / face.UnitsPerEm;
        m_shaper.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        using var font = new SKFont(m_typeface, 1000) { LinearMetrics = true };
        Ascent = -font.Metrics.Ascent / 1000 * scale;
        Descent = font.Metrics.Descent / 1000 * scale;
    }

    public string Name { get; }

    /// <summary>Fallback faces are drawn a little smaller than the text around them.</summary>
    public float Scale { get; }
    public float Ascent { get; }
    public float Descent { get; }

    public bool Has(int codepoint) => m_shaper.TryGetGlyph((uint)codepoint, out uint glyph) && glyph != 0;

    /// <summary>Glyphs of a piece of text, in the order of drawing, for a size of 1.</summary>
    public void Shape(ReadOnlySpan<char> text, HarfBuzzSharp.Buffer buffer, List<ShapedGlyph> glyphs)
    {
        buffer.ClearContents();
        buffer.AddUtf16(text);
        buffer.GuessSegmentProperties();
        buffer.Direction = Direction.LeftToRight;
        m_shaper.Shape(buffer, s_features);
        ReadOnlySpan<GlyphInfo> infos = buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> places = buffer.GetGlyphPositionSpan();
        float unit = m_unit * Scale;
        for (int i = 0; i < infos.Length; i++)
            glyphs.Add(
                new ShapedGlyph(
                    (int)infos[i].Cluster,
                    (ushort)infos[i].Codepoint,
                    places[i].XAdvance * unit,
                    places[i].XOffset * unit,
                    places[i].YOffset * unit
                )
            );
    }

    public SKFont MakeFont(float size) =>
        new(m_typeface, size)
        {
            Subpixel = true,
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.None,
        };

    // One glyph a character keeps effects on single characters exact.
    private static readonly Feature[] s_features = [new Feature(new Tag('l', 'i', 'g', 'a'), 0)];
}

internal readonly record struct ShapedGlyph(int Cluster, ushort Glyph, float Advance, float X, float Y);
