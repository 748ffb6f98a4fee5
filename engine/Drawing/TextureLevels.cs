using System.Buffers;

namespace Tavrin.Engine;

/// <summary>
/// A picture as the graphics card takes it: colours premultiplied with alpha, then each size at half of the one before. Made on any thread,
/// because decoding and shrinking a large picture would hold a frame up.
/// </summary>
internal sealed class TextureLevels
{
    private readonly uint[] m_pixels;
    private readonly List<(int start, int width, int height)> m_levels = [];

    private TextureLevels(uint[] pixels) => m_pixels = pixels;

    public int Count => m_levels.Count;
    public int WidthOf(int level) => m_levels[level].width;
    public int HeightOf(int level) => m_levels[level].height;
    public ReadOnlySpan<uint> this[int level] => m_pixels.AsSpan(m_levels[level].start, m_levels[level].width * m_levels[level].height);

    /// <param name="isData">Values are no colours and stay as they are.</param>
    /// <param name="asLight">Multiplied and mixed as linear values, kept as sRGB.</param>
    public static TextureLevels Make(uint[] pixels, int width, int height, bool isData, bool asLight, bool hasMips)
    {
        int size = width * height;
        for (int w = width, h = height; hasMips && (w > 1 || h > 1); size += w * h) (w, h) = (Math.Max(w / 2, 1), Math.Max(h / 2, 1));
        var levels = new TextureLevels(ArrayPool<uint>.Shared.Rent(size));
        levels.m_levels.Add((0, width, height));
        if (isData) pixels.CopyTo(levels.m_pixels, 0);
        else Premultiplied.Convert(pixels, levels.m_pixels.AsSpan(0, width * height), asLight);
        while (hasMips && levels.m_levels[^1] is var (start, w, h) && (w > 1 || h > 1))
        {
            (int next, int half_width, int half_height) = (start + w * h, Math.Max(w / 2, 1), Math.Max(h / 2, 1));
            Shrink(levels.m_pixels.AsSpan(start, w * h), w, h, levels.m_pixels.AsSpan(next), half_width, half_height, !isData && asLight);
            levels.m_levels.Add((next, half_width, half_height));
        }
        return levels;
    }

    /// <summary>The pixels go back to where they were taken; nothing of this may be used any more.</summary>
    public void Release() => ArrayPool<uint>.Shared.Return(m_pixels);

    private static void Shrink(ReadOnlySpan<uint> from, int width, int height, Span<uint> to, int half_width, int half_height, bool asLight)
    {
        int right = width > 1 ? 1 : 0, up = height > 1 ? width : 0;
        for (int y = 0; y < half_height; y++)
        {
            int row = y * 2 * width;
            for (int x = 0; x < half_width; x++)
            {
                int at = row + x * 2;
                uint a = from[at], b = from[at + right], c = from[at + up], d = from[at + up + right];
                to[y * half_width + x] = a == b && a == c && a == d ? a : asLight ? Premultiplied.MeanLight(a, b, c, d) : Mean(a, b, c, d);
            }
        }
    }

    /// <summary>Two channels at a time.</summary>
    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        const uint Even = 0x00ff00ff, Half = 0x00020002;
        uint low = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half, high = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
        return low >> 2 & Even | (high >> 2 & Even) << 8;
    }
}
