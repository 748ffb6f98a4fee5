namespace Tavrin.Content.Sound;

/// <summary>The shapes that all levels are made of.</summary>
internal static class Curves
{
    public const int Rate = 48000;

    /// <summary>Falls by 60 dB in a time; without a time it stays.</summary>
    public static double Decay(double t, double time) => time > 0 ? Math.Exp(-6.907755 * t / time) : 1;

    /// <summary>Rises from 0 to 1 without corners.</summary>
    public static double Soft(double x)
    {
        if (x <= 0)
            return 0;
        double sine = x >= 1 ? 1 : Math.Sin(x * Math.PI / 2);
        return sine * sine;
    }

    public static double Decibels(double db) => Math.Pow(10, db / 20);

    /// <summary>-1 left, 0 middle (where both are 1), 1 right.</summary>
    public static (double Left, double Right) Pan(double pan) =>
        (Math.Sqrt(2) * Math.Cos((pan + 1) * Math.PI / 4), Math.Sqrt(2) * Math.Sin((pan + 1) * Math.PI / 4));
}

/// <summary>A filter that can be moved while it runs, with three outputs.</summary>
internal struct Filter
{
    private double m_s1,
        m_s2,
        m_a1,
        m_a2,
        m_a3,
        m_k;

    public double Low,
        Band,
        High;

    public void Tune(double cutoff, double quality)
    {
        double g = Math.Tan(Math.PI * Math.Clamp(cutoff, 20, 21000) / Curves.Rate);
        m_k = 1 / quality;
        m_a1 = 1 / (1 + g * (g + m_k));
        m_a2 = g * m_a1;
        m_a3 = g * m_a2;
    }

    public void Step(double x)
    {
        double v3 = x - m_s2;
        double v1 = m_a1 * m_s1 + m_a2 * v3;
        double v2 = m_s2 + m_a2 * m_s1 + m_a3 * v3;
        m_s1 = 2 * v1 - m_s1;
        m_s2 = 2 * v2 - m_s2;
        Low = v2;
        Band = m_k * v1;
        High = x - m_k * v1 - v2;
    }
}

/// <summary>Noise that is the same in every run.</summary>
internal struct Noise(uint seed, int strand)
{
    private uint m_state = 2463534242u ^ unchecked(seed * 2654435761u + (uint)strand * 40503u);
    private double m_before;

    /// <summary>-1 to 1.</summary>
    public double Plain()
    {
        m_state ^= m_state << 13;
        m_state ^= m_state >> 17;
        m_state ^= m_state << 5;
        return (int)m_state / 2147483648.0;
    }

    public double Smooth()
    {
        double now = Plain();
        double sum = (now + m_before) / 2;
        m_before = now;
        return sum;
    }

    /// <summary>0 to 1.</summary>
    public double Unit() => (Plain() + 1) / 2;
}
