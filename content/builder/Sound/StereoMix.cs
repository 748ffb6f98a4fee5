namespace Tavrin.Content.Sound;

/// <summary>Left and right samples that grow as far as something is added, or have a fixed length.</summary>
internal sealed class StereoMix
{
    /// <summary>A fixed length gets room for whole minutes: nearly all pieces then share the same memory.</summary>
    private const int Minute = Curves.Rate * 60;

    private bool m_is_fixed;

    public float[] Left { get; private set; } = [];

    public float[] Right { get; private set; } = [];

    public int Length { get; private set; }

    /// <summary>Begins anew in silence. What would sound behind this length is left out. The memory is kept for the next time.</summary>
    public void Begin(int length)
    {
        m_is_fixed = true;
        Length = length;
        if (length > Left.Length)
        {
            int size = (length + Minute - 1) / Minute * Minute;
            // The old ones go first: both sizes together may be more than there is.
            Left = [];
            Right = [];
            Left = new float[size];
            Right = new float[size];
            return;
        }
        Left.AsSpan(0, length).Clear();
        Right.AsSpan(0, length).Clear();
    }

    /// <summary>Makes room for so many samples and answers how many of them will be heard.</summary>
    public int Reach(int at, int count)
    {
        if (m_is_fixed)
            return Math.Clamp(Length - at, 0, count);
        Length = Math.Max(Length, at + count);
        if (Length > Left.Length)
        {
            int size = Math.Max(Length, Left.Length * 2);
            Left = Resized(Left, size);
            Right = Resized(Right, size);
        }
        return count;
    }

    public void Add(int at, double left, double right)
    {
        if (Reach(at, 1) > 0)
        {
            Left[at] += (float)left;
            Right[at] += (float)right;
        }
    }

    public void Cut(int length)
    {
        Left = Resized(Left, length);
        Right = Resized(Right, length);
        Length = length;
    }

    private static float[] Resized(float[] samples, int length)
    {
        Array.Resize(ref samples, length);
        return samples;
    }
}
