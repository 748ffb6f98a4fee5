using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using static System.BitConverter;

namespace Tavrin.Engine;

/// <summary>
/// A picture as the graphics card takes it: colours premultiplied with alpha, then each size at half of the one before. Made on any thread,
/// because decoding and shrinking a large picture would hold a frame up.
/// </summary>
internal sealed unsafe class TextureLevels
{
    /// <summary>Outside the managed heap: megabytes that live for a moment would set off collections there.</summary>
    private uint* m_pixels;
    private readonly List<(int start, int width, int height)> m_levels = [];

    private TextureLevels(int width, int height, bool hasMips, InternalFormat format)
    {
        Format = format;
        m_levels.Add((0, width, height));
        while (hasMips && m_levels[^1] is var (start, w, h) && (w > 1 || h > 1))
            m_levels.Add((start + w * h, Math.Max(w / 2, 1), Math.Max(h / 2, 1)));
        Size = sizeof(uint) * m_levels.Sum(static level => (long)level.width * level.height);
        m_pixels = (uint*)NativeMemory.Alloc((nuint)Size);
    }

    ~TextureLevels() => Release();

    public InternalFormat Format { get; }
    public int Count => m_levels.Count;

    /// <summary>In bytes.</summary>
    public long Size { get; }

    public int WidthOf(int level) => m_levels[level].width;

    public int HeightOf(int level) => m_levels[level].height;

    public Span<uint> this[int level] => new(m_pixels + m_levels[level].start, m_levels[level].width * m_levels[level].height);

    /// <param name="write">Writes the picture into room of its size.</param>
    /// <param name="isData">Values are no colours and stay as they are.</param>
    /// <param name="asLight">Multiplied and mixed as linear values, kept as sRGB.</param>
    public static TextureLevels Make(Action<Span<uint>> write, int width, int height, bool isData, bool asLight, bool hasMips)
    {
        var levels = new TextureLevels(width, height, hasMips, asLight && !isData ? InternalFormat.Srgb8Alpha8 : InternalFormat.Rgba8);
        write(levels[0]);
        if (!isData)
            Premultiplied.Convert(levels[0], levels[0], asLight);
        for (int level = 1; level < levels.Count; level++)
            levels.Shrink(level);
        return levels;
    }

    /// <summary>A square with one float a pixel; the caller fills level 0.</summary>
    public static TextureLevels OfNumbers(int size, Action<TextureLevels> fill)
    {
        var levels = new TextureLevels(size, size, hasMips: true, InternalFormat.R32f);
        fill(levels);
        for (int level = 1; level < levels.Count; level++)
            levels.Shrink(level);
        return levels;
    }

    /// <summary>Nothing of this may be used any more.</summary>
    public void Release()
    {
        NativeMemory.Free(m_pixels);
        m_pixels = null;
    }

    private void Shrink(int level)
    {
        Span<uint> from = this[level - 1],
            to = this[level];
        int width = WidthOf(level - 1);
        int height = HeightOf(level - 1);
        int halfWidth = WidthOf(level);
        int halfHeight = HeightOf(level);
        int right = width > 1 ? 1 : 0,
            up = height > 1 ? width : 0;
        for (int y = 0; y < halfHeight; y++)
        {
            int row = y * 2 * width;
            for (int x = 0; x < halfWidth; x++)
            {
                int at = row + x * 2;
                uint a = from[at],
                    b = from[at + right],
                    c = from[at + up],
                    d = from[at + up + right];
                to[y * halfWidth + x] =
                    a == b && a == c && a == d
                        ? a
                        : Format switch
                        {
                            InternalFormat.Srgb8Alpha8 => Premultiplied.MeanLight(a, b, c, d),
                            InternalFormat.R32f => SingleToUInt32Bits(
                                (UInt32BitsToSingle(a) + UInt32BitsToSingle(b) + UInt32BitsToSingle(c) + UInt32BitsToSingle(d)) / 4
                            ),
                            _ => Mean(a, b, c, d),
                        };
            }
        }
    }

    /// <summary>Two channels at a time.</summary>
    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        const uint Even = 0x00ff00ff,
            Half = 0x00020002;
        uint low = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half,
            high = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
        return low >> 2 & Even | (high >> 2 & Even) << 8;
    }
}
