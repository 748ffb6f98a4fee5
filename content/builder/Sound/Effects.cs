/*
 * Effects that work on whole mixes. Room and Echo read what was sent and add their answer to
 * another mix from its first sample, for as long as the caller asks, so they can ring on behind
 * the dry sound. Finish comes after them and changes the samples in place: Cue removes the lowest
 * part, and Song does so too before it shapes the level. Delay lines and filters start empty in
 * each call.
 */
namespace Tavrin.Content.Sound;

/// <summary>The room that sounds are sent to: eight delays that feed one another.</summary>
internal static class Room
{
    private const double Damping = 0.35;
    private const double Rumble = 0.026;
    /// <summary>
    /// Delays in samples, about 18 to 43 ms. No two share a factor, so their repeats seldom fall
    /// together.
    /// </summary>
    private static readonly int[] s_lengths = [887, 1049, 1201, 1381, 1559, 1733, 1913, 2083];

    /// <summary>Adds the answer to what was sent, for so many samples.</summary>
    /// <param name="seconds">The time in which it falls by 60 dB.</param>
    public static void AddTo(StereoMix mix, StereoMix sent, double seconds, int length)
    {
        if (sent.Length == 0)
            return;
        double[][] lines = [.. s_lengths.Select(line => new double[line])];
        // A longer line loses more in each pass, so all fall equally fast: for 0.6 seconds, 887
        // samples give 10^(-0.092), or 0.81.
        double[] gains = [.. s_lengths.Select(line => Math.Pow(10, -3 * line / (Curves.Rate * seconds)))];
        Span<double> u = stackalloc double[s_lengths.Length];
        double slowLeft = 0;
        double slowRight = 0;
        for (int i = 0; i < length; i++)
        {
            double sum = 0;
            // All lines are read before any is written, because each write needs the sum of all.
            // Damping smooths what is read, so high tones die sooner.
            for (int k = 0; k < lines.Length; k++)
            {
                u[k] += (1 - Damping) * (gains[k] * lines[k][i % s_lengths[k]] - u[k]);
                sum += u[k];
            }
            (double leftIn, double rightIn) = i < sent.Length ? (sent.Left[i], sent.Right[i]) : (0, 0);
            // Taking away a quarter of the sum, 2 / 8 for eight lines, mixes the lines without
            // adding energy. Another number of lines needs another divisor, or the room may grow
            // louder instead of fading.
            for (int k = 0; k < lines.Length; k++)
                lines[k][i % s_lengths[k]] = u[k] - sum / 4 + 0.5 * (k % 2 == 0 ? leftIn : rightIn);
            double left = u[0] - u[2] + u[4] - u[6],
                right = u[1] - u[3] + u[5] - u[7];
            // Follows what lies below about 200 Hz, which is then subtracted to keep the room from
            // booming.
            slowLeft += Rumble * (left - slowLeft);
            slowRight += Rumble * (right - slowRight);
            mix.Add(i, left - slowLeft, right - slowRight);
        }
    }
}

/// <summary>An echo that goes from side to side.</summary>
internal static class Echo
{
    public static void AddTo(StereoMix mix, StereoMix sent, int delay, double feedback, int length)
    {
        // The delay counts samples; with 0 the remainder below would throw.
        if (sent.Length == 0 || delay < 1)
            return;
        double[] first = new double[delay];
        double[] second = new double[delay];
        Band firstBand = default,
            secondBand = default;
        for (int i = 0; i < length; i++)
        {
            double x = first[i % delay];
            double y = second[i % delay];
            mix.Add(i, x, y);
            double input = i < sent.Length ? (sent.Left[i] + sent.Right[i]) / 2 : 0;
            // Sound enters on the left only and crosses over: with a delay of 100, a click at 0 is
            // heard left at 100, right at 200 and left again at 300.
            first[i % delay] = input + feedback * secondBand.Step(y);
            second[i % delay] = 0.9 * firstBand.Step(x);
        }
    }

    private struct Band
    {
        private double m_low,
            m_high;

        public double Step(double x)
        {
            // A quick follower minus a slow one leaves the middle, so the echo gets thinner at
            // both ends with each pass.
            m_low += 0.33 * (x - m_low);
            m_high += 0.04 * (m_low - m_high);
            return m_low - m_high;
        }
    }
}

/// <summary>What every mix passes at its end.</summary>
internal static class Finish
{
    /// <summary>Takes out what is too low to be heard.</summary>
    public static void Cue(StereoMix mix)
    {
        WithoutRumble(mix.Left.AsSpan(0, mix.Length));
        WithoutRumble(mix.Right.AsSpan(0, mix.Length));
    }

    /// <summary>Also opens the sound and keeps the peaks below full scale.</summary>
    public static void Song(StereoMix mix, double gainDb)
    {
        Cue(mix);
        double gain = Curves.Decibels(gainDb);
        Open(mix.Left.AsSpan(0, mix.Length), gain);
        Open(mix.Right.AsSpan(0, mix.Length), gain);
    }

    private static void WithoutRumble(Span<float> samples)
    {
        double slow = 0;
        foreach (ref float x in samples)
        {
            // A slow average that follows only what is below about 23 Hz.
            slow += 0.003 * (x - slow);
            x -= (float)slow;
        }
    }

    private static void Open(Span<float> samples, double gain)
    {
        var middle = new Filter();
        middle.Tune(700, 0.7);
        double smooth = 0;
        foreach (ref float x in samples)
        {
            middle.Step(x);
            smooth += 0.25 * (x - smooth);
            double y = (x - 0.25 * middle.Band + 0.45 * (x - smooth)) * gain;
            // Small values pass almost straight and large ones bend towards 0.89, about 1 dB below
            // full scale: y = 0.1 gives 0.089, y = 1 gives 0.71.
            x = (float)(0.89 * y / Math.Cbrt(1 + Math.Abs(y * y * y)));
        }
    }
}
