using System.Buffers;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Tavrin.Engine;

/// <summary>What the sun sees of some <see cref="Occluders"/>: their heights, stored so that they filter like soft shadows.</summary>
internal sealed class ShadowPicture
{
    /// <summary>The shaders' Light part reads heights back with the same steepness.</summary>
    private const float Steepness = 120,
        Highest = 0.7f;

    /// <summary>Bands of rows are drawn side by side; each sees a little of its neighbours, for the blur.</summary>
    private const int BandRows = 64,
        Rim = 3;

    /// <summary>Ground far below a track's edge would outshine all pixels near it, once they are blurred: it is taken to lie no lower than
    /// a wall's height below what stands within some pixels.</summary>
    private const float Drop = 0.055f;
    private const int Nearby = 4;

    private readonly Occluders m_casters;
    private readonly int m_size;

    public ShadowPicture(Occluders casters, Light light, int size)
    {
        m_casters = casters;
        m_size = size;
        Vector3 right = light.Transform.Right,
            up = light.Transform.Up;
        // Along a ray of the sun, what it meets first is the highest: the height takes the place of a depth.
        var fromSun = new Matrix4x4(right.X, up.X, 0, 0, right.Y, up.Y, 1, 0, right.Z, up.Z, 0, 0, 0, 0, 0, 1);
        Bounds seen = casters.BoundsIn(fromSun);
        Floor = seen.Min.Z;
        // A free rim: there the sun shines.
        Vector3 rim = seen.Size * 0.01f + new Vector3(0.01f),
            min = seen.Min - rim,
            span = seen.Size + 2 * rim;
        WorldToMap = fromSun * Matrix4x4.CreateTranslation(-min.X, -min.Y, -Floor) * Matrix4x4.CreateScale(1 / span.X, 1 / span.Y, 1);
    }

    /// <summary>x and y from 0 to 1 over the picture.</summary>
    public Matrix4x4 WorldToMap { get; }

    /// <summary>Heights count from here.</summary>
    public float Floor { get; }

    /// <summary>Long work, for a worker.</summary>
    public TextureLevels Draw() =>
        TextureLevels.OfNumbers(m_size, levels => Parallel.For(0, (m_size + BandRows - 1) / BandRows, Workers.Loop, band =>
            {
                int first = band * BandRows;
                DrawBand(
                    first,
                    MemoryMarshal.Cast<uint, float>(levels[0]).Slice(first * m_size, Math.Min(BandRows, m_size - first) * m_size)
                );
            }));

    private void DrawBand(int firstRow, Span<float> band)
    {
        const int around = Rim + Nearby;
        int width = m_size + 2 * around,
            rows = band.Length / m_size,
            all = width * (rows + 2 * around);
        float[] taken = ArrayPool<float>.Shared.Rent(width + 2 * all);
        Span<float> line = taken.AsSpan(0, width),
            heights = taken.AsSpan(width, all),
            highest = taken.AsSpan(width + all, all);
        heights.Clear();
        m_casters.DrawHeights(
            WorldToMap * Matrix4x4.CreateScale(m_size, m_size, 1) * Matrix4x4.CreateTranslation(around, around - firstRow, 0),
            heights,
            width
        );
        heights.CopyTo(highest);
        Widen(highest, 1);
        Widen(highest, width);
        heights = heights[(Nearby * (width + 1))..];
        for (int i = 0; i < heights.Length; i++)
        {
            float pixel = Math.Max(heights[i], highest[i] - Drop);
            heights[i] = pixel > 0 ? MathF.Exp(-Steepness * Math.Min(pixel, Highest)) : 1;
        }
        for (int y = 0; y < rows; y++)
        {
            Blur(heights[(y * width)..], width, line);
            Blur(line, 1, band.Slice(y * m_size, m_size));
        }
        ArrayPool<float>.Shared.Return(taken);
    }

    /// <summary>Each value becomes the greatest of itself and the next ones, a step apart: twice Nearby of them.</summary>
    private static void Widen(Span<float> values, int step)
    {
        for (int reach = 0, next = 1; reach < 2 * Nearby; reach += next, next = Math.Min(reach + 1, 2 * Nearby - reach))
        {
            Span<float> shifted = values[(next * step)..];
            Span<Vector<float>> many = MemoryMarshal.Cast<float, Vector<float>>(shifted),
                greatest = MemoryMarshal.Cast<float, Vector<float>>(values);
            for (int i = 0; i < many.Length; i++)
                greatest[i] = Vector.Max(greatest[i], many[i]);
            for (int i = many.Length * Vector<float>.Count; i < shifted.Length; i++)
                values[i] = Math.Max(values[i], shifted[i]);
        }
    }

    /// <summary>Seven values that lie a step apart, weighted 1 2 3 4 3 2 1.</summary>
    private static void Blur(ReadOnlySpan<float> from, int step, Span<float> to)
    {
        to.Clear();
        for (int tap = 0; tap <= 2 * Rim; tap++)
        {
            float weight = (Rim + 1 - Math.Abs(tap - Rim)) / 16f;
            ReadOnlySpan<float> shifted = from.Slice(tap * step, to.Length);
            ReadOnlySpan<Vector<float>> many = MemoryMarshal.Cast<float, Vector<float>>(shifted);
            Span<Vector<float>> sums = MemoryMarshal.Cast<float, Vector<float>>(to);
            for (int i = 0; i < sums.Length; i++)
                sums[i] += many[i] * weight;
            for (int i = sums.Length * Vector<float>.Count; i < to.Length; i++)
                to[i] += shifted[i] * weight;
        }
    }
}
