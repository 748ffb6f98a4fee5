/*
 * Measures the loudness of a mix behind two gates, and finds its loudest stretch. Measure and Peak
 * both go through Blocks, which filters each channel with Weighted, sums the squares and averages
 * them over overlapping windows; Level turns such a power into LUFS. Averages are taken of powers,
 * not of levels, and nothing is kept between calls.
 */
namespace Tavrin.Content.Sound;

/// <summary>How loud a mix is to the ear, in LUFS (ITU-R BS.1770), with its quiet parts left out.</summary>
internal static class Loudness
{
    private const int Block = Curves.Rate * 2 / 5;
    private const int Hop = Curves.Rate / 10;

    public static double Measure(StereoMix mix)
    {
        double[] blocks = Blocks(mix);
        if (blocks.Length == 0)
            return double.NegativeInfinity;
        double[] heard = [.. blocks.Where(power => Level(power) > -70)];
        if (heard.Length == 0)
            return double.NegativeInfinity;
        // The second gate stands 10 below the average of what passed -70: an average of -20 leaves
        // out blocks at -30 or lower. The loudest block is above it, so the last average has
        // something to take.
        double gate = Level(heard.Average()) - 10;
        return Level(heard.Where(power => Level(power) > gate).Average());
    }

    /// <summary>The loudest 0.4 seconds.</summary>
    public static double Peak(StereoMix mix) => Blocks(mix) is { Length: > 0 } blocks ? Level(blocks.Max()) : double.NegativeInfinity;

    private static double Level(double power) => -0.691 + 10 * Math.Log10(Math.Max(power, 1e-12));

    private static double[] Blocks(StereoMix mix)
    {
        double[] left = Weighted(mix.Left, mix.Length),
            right = Weighted(mix.Right, mix.Length);
        double[] sums = new double[Math.Max(0, mix.Length) / Hop + 1];
        for (int i = 0; i < mix.Length; i++)
            sums[i / Hop] += left[i] * left[i] + right[i] * right[i];
        // A mix of 1 second fills 10 hops and leaves an 11th empty, so 11 - 4 gives 7 windows. One
        // shorter than 0.4 seconds gets a single window, still divided by the whole Block.
        int wide = Block / Hop;
        return [.. Enumerable.Range(0, Math.Max(1, sums.Length - wide)).Select(i => sums.Skip(i).Take(wide).Sum() / Block)];
    }

    private static double[] Weighted(float[] samples, int length)
    {
        var shelf = new Biquad(1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585);
        var high = new Biquad(1, -2, 1, -1.99004745483398, 0.99007225036621);
        double[] weighted = new double[length];
        for (int i = 0; i < length; i++)
            weighted[i] = high.Step(shelf.Step(samples[i]));
        return weighted;
    }

    private sealed class Biquad(double b0, double b1, double b2, double a1, double a2)
    {
        private double m_x1,
            m_x2,
            m_y1,
            m_y2;

        public double Step(double x)
        {
            double y = b0 * x + b1 * m_x1 + b2 * m_x2 - a1 * m_y1 - a2 * m_y2;
            m_x2 = m_x1;
            m_x1 = x;
            m_y2 = m_y1;
            m_y1 = y;
            return y;
        }
    }
}
