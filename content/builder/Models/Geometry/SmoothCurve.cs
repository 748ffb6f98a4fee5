/*
 * Passes a cubic through each pair of neighbouring points, with slopes worked out once in the
 * constructor and read by At. The places must rise strictly and there must be at least two. Both
 * arrays are kept, not copied, so they must not change afterwards.
 */
namespace Tavrin.Content.Models;

/// <summary>A curve through points that never swings beyond them.</summary>
public sealed class SmoothCurve
{
    private readonly float[] m_x,
        m_y,
        m_slope;

    public SmoothCurve(float[] x, float[] y)
    {
        if (x.Length != y.Length)
            throw new InvalidDataException($"a curve has {x.Length} places and {y.Length} values");
        m_x = x;
        m_y = y;
        int n = x.Length;
        float[] secant = new float[n - 1];
        for (int i = 0; i + 1 < n; i++)
            secant[i] = (y[i + 1] - y[i]) / (x[i + 1] - x[i]);
        m_slope = new float[n];
        m_slope[0] = secant[0];
        m_slope[^1] = secant[^1];
        // At a peak, a dip or beside a flat stretch the slope is 0, or the curve would run past
        // the point.
        for (int i = 1; i + 1 < n; i++)
            m_slope[i] = secant[i - 1] * secant[i] <= 0 ? 0 : (secant[i - 1] + secant[i]) / 2;
        // Slopes are held within three times the secant, taken together: a = 4 and b = 3 give 25,
        // so hold is .6 and they become 2.4 and 1.8.
        for (int i = 0; i + 1 < n; i++)
        {
            if (secant[i] == 0)
            {
                m_slope[i] = m_slope[i + 1] = 0;
                continue;
            }
            float a = m_slope[i] / secant[i],
                b = m_slope[i + 1] / secant[i],
                size = a * a + b * b;
            if (size <= 9)
                continue;
            float hold = 3 / MathF.Sqrt(size);
            m_slope[i] = hold * a * secant[i];
            m_slope[i + 1] = hold * b * secant[i];
        }
    }

    public float At(float x)
    {
        if (x <= m_x[0])
            return m_y[0];
        if (x >= m_x[^1])
            return m_y[^1];
        int i = 0;
        // Ends in time because x is below the last place here.
        while (x > m_x[i + 1])
            i++;
        float h = m_x[i + 1] - m_x[i],
            t = (x - m_x[i]) / h,
            t2 = t * t,
            t3 = t2 * t;
        return m_y[i] * (2 * t3 - 3 * t2 + 1)
            + h * m_slope[i] * (t3 - 2 * t2 + t)
            + m_y[i + 1] * (3 * t2 - 2 * t3)
            + h * m_slope[i + 1] * (t3 - t2);
    }
}
