namespace Tavrin.Content.Sound;

/// <summary>What a patch is asked to play.</summary>
/// <param name="Slide">Semitones by which the pitch moves from the beginning to the note's end.</param>
/// <param name="Cycle">For loops: every steady rate is rounded to whole cycles in this time. 0 for none.</param>
/// <param name="From">For speech: where the two vowel formants begin; they glide to <paramref name="To"/>.</param>
internal readonly record struct NoteCall(
    double Note,
    double Velocity,
    double Length,
    uint Seed,
    double Slide = 0,
    double Cycle = 0,
    (double, double) From = default,
    (double, double) To = default
);

/// <summary>Plays notes of patches, one after the other.</summary>
internal sealed class NoteRenderer
{
    private const int Control = 16;
    private const double FadeShare = 0.12;

    // Kept from note to note: there are thousands in a piece.
    private double[] m_left = [];
    private double[] m_right = [];

    public static double Duration(Patch patch, double length) => patch.IsFree ? patch.Decay : length + patch.Release;

    /// <summary>Adds the note to a stereo mix from a sample on.</summary>
    public void Render(Patch patch, NoteCall call, StereoMix mix, int start, double gainDb = 0, double pan = 0)
    {
        int length = mix.Reach(start, (int)Math.Ceiling(Duration(patch, call.Length) * Curves.Rate));
        if (length > m_left.Length)
        {
            m_left = new double[length];
            m_right = new double[length];
        }
        Span<double> left = m_left.AsSpan(0, length),
            right = m_right.AsSpan(0, length);
        left.Clear();
        right.Clear();
        foreach ((int index, Strand strand) in patch.Strands.Index())
            new StrandVoice(patch, strand, index + 1, call).AddTo(left, right);

        double gain = Curves.Decibels(patch.Gain + gainDb) * Math.Pow(call.Velocity, 1.5);
        (double toLeft, double toRight) = Curves.Pan(pan);
        double drive = Math.Tanh(patch.Drive);
        double fall = Curves.Decay(1.0 / Curves.Rate, patch.Decay),
            decayed = 1;
        for (int i = 0; i < length; i++)
        {
            double t = (double)i / Curves.Rate;
            double level = gain * Envelope(patch, call.Length, t, decayed);
            decayed *= t < patch.Attack ? 1 : fall;
            mix.Left[start + i] += (float)(Shape(left[i]) * level * toLeft);
            mix.Right[start + i] += (float)(Shape(right[i]) * level * toRight);
        }

        double Shape(double y) => patch.Drive > 0 ? Math.Tanh(patch.Drive * y) / drive : y;
    }

    private static double Envelope(Patch patch, double end, double t, double decayed)
    {
        double sustain = patch.IsFree ? 0 : patch.Sustain;
        double level = t < patch.Attack ? Curves.Soft(t / patch.Attack) : sustain + (1 - sustain) * decayed;
        if (patch.IsFree)
            return level * Math.Clamp((patch.Decay - t) / (FadeShare * patch.Decay), 0, 1);
        if (t <= end)
            return level;
        double x = Math.Min(1, (t - end) / patch.Release);
        return level * Curves.Decay(x, 1.6) * (1 - x);
    }

    /// <summary>The semitones that a patch adds to its notes at a time.</summary>
    internal static double Bend(Patch patch, NoteCall call, double t) =>
        (patch.PitchOffset != 0 ? patch.PitchOffset * Curves.Decay(t, patch.PitchTime) : 0)
        + (call.Slide != 0 ? call.Slide * Math.Min(1, t / call.Length) : 0)
        + (
            patch.Vibrato != 0
                ? patch.Vibrato
                    / 100
                    * (patch.VibratoDelay > 0 ? Math.Min(1, t / patch.VibratoDelay) : 1)
                    * Math.Sin(2 * Math.PI * patch.VibratoRate * t)
                : 0
        );

    internal const int ControlPeriod = Control;
}
