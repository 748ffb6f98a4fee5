/*
 * Turns an utterance into sound in two passes. MomentsOf lays out what the mouth does in every
 * millisecond, calling Fill for each stretch, which blends the phone's shapes with its neighbours'
 * through Border and Between. Speak then walks these moments and makes the samples: voice and
 * breath go through six resonators in a row, hiss through two beside them. Resonators and smoothed
 * levels carry over, so moments have to be played in order.
 */
namespace Tavrin.Content.Sound;

/// <summary>Speaks: a voice and noise through formants that move from sound to sound.</summary>
/// <param name="pitch">Of the voice, in Hz.</param>
/// <param name="range">How far its melody moves.</param>
/// <param name="size">1 is a man's, 1.13 a woman's.</param>
internal sealed class Mouth(double pitch, double range, double size)
{
    private const int Formants = 3,
        Step = Curves.Rate / 1000;

    /// <summary>Part of a vibration in which the vocal cords are open.</summary>
    private const double Open = 0.62;

    /// <summary>The upper formants stand still.</summary>
    private static readonly double[] s_upper = [3500, 4500, 5600],
        s_widths = [70, 100, 150, 250, 300, 400],
        s_at_rest = [500, 1500, 2500];

    /// <summary>What the mouth does in one millisecond.</summary>
    private sealed record Moment(double[] Shape, double Voice, double Breath, double Noise, double NoiseAt, double NoiseWidth);

    public StereoMix Speak(Utterance said)
    {
        var mix = new StereoMix();
        var random = new Noise(7, 1);
        // Resonator is a struct, so the elements are ready without being made. Tune and Pass must
        // be called on the elements themselves, as a copy would take the new state with it.
        var mouth = new Resonator[s_widths.Length];
        var teeth = new Resonator[2];
        double phase = 0,
            voice = 0,
            breath = 0,
            noise = 0,
            cords = 0;
        for (int formant = Formants; formant < mouth.Length; formant++)
            mouth[formant].Tune(s_upper[formant - Formants] * size, s_widths[formant]);
        foreach ((int time, Moment now) in MomentsOf(said).Index())
        {
            for (int formant = 0; formant < Formants; formant++)
                mouth[formant].Tune(now.Shape[formant] * size, s_widths[formant]);
            // Moments without noise keep the old tuning, so that the hiss fades out where it was.
            if (now.NoiseAt > 0)
            {
                teeth[0].Tune(now.NoiseAt, now.NoiseWidth);
                teeth[1].Tune(now.NoiseAt * 0.8, now.NoiseWidth * 1.5);
            }
            // At a range of 6, a melody of 1 raises the pitch by half an octave, to 1.41 times.
            // The sine adds a wobble of 0.6%, about 6.4 times a second, as time is in
            // milliseconds.
            double frequency = pitch * Math.Pow(2, said.MelodyAt(time / 1000.0) * range / 12) * (1 + 0.006 * Math.Sin(time * 0.04));
            for (int i = time * Step; i < (time + 1) * Step; i++)
            {
                // Levels move by a share of the distance in each sample, since a jump between two
                // milliseconds would click. Noise rises four times faster than it falls.
                voice += (now.Voice - voice) * 0.004;
                breath += (now.Breath - breath) * 0.004;
                noise += (now.Noise - noise) * (now.Noise > noise ? 0.02 : 0.005);
                phase = (phase + frequency / Curves.Rate) % 1;
                // How fast the air's flow between the vocal cords changes.
                double x = phase / Open;
                // This is the slope of x * x - x * x * x: it crosses 0 at x = 2/3, falls to -1 as
                // the cords close and is then 0. The 0.55 softens that jump.
                cords += ((x < 1 ? 2 * x - 3 * x * x : 0) - cords) * 0.55;
                double wind = random.Plain(),
                    y = cords * voice + wind * (breath * 0.5 + voice * (x < 1 ? 0.02 : 0.005));
                for (int formant = 0; formant < mouth.Length; formant++)
                    y = mouth[formant].Pass(y);
                y += (teeth[0].Peak(wind * noise) + 0.5 * teeth[1].Peak(wind * noise)) * 0.9;
                mix.Add(i, y, y);
            }
        }
        return mix;
    }

    /// <summary>Gaps keep the last shape.</summary>
    private static Moment[] MomentsOf(Utterance said)
    {
        var silence = new Moment(s_at_rest, Voice: 0, Breath: 0, Noise: 0, NoiseAt: 0, NoiseWidth: 0);
        // The 60 milliseconds more let levels and resonators die away.
        var moments = new Moment?[(int)(said.Length * 1000) + 60];
        for (int i = 0; i < said.Stretches.Count; i++)
            Fill(
                moments,
                said.Stretches[i],
                i > 0 ? said.Stretches[i - 1] : null,
                i + 1 < said.Stretches.Count ? said.Stretches[i + 1] : null
            );
        // Each moment may need the shape before it, so last is carried through the Select in
        // order. Until the first sound it is the shape at rest.
        Moment last = silence;
        return [.. moments.Select(moment => last = moment ?? silence with { Shape = last.Shape })];
    }

    private static void Fill(Moment?[] moments, Utterance.Stretch part, Utterance.Stretch? before, Utterance.Stretch? after)
    {
        // A neighbour more than 10 milliseconds away has no influence, and the sound begins or
        // ends in its own shape.
        if (before is null || part.Start - before.End > 0.01)
            before = null;
        if (after is null || after.Start - part.End > 0.01)
            after = null;
        Phone phone = part.Phone;
        bool isBreath = phone.Kind == PhoneKind.Breath; // it has no shape of its own
        double[] from = isBreath ? after?.Phone.From ?? s_at_rest : phone.From,
            to = isBreath ? from : phone.To,
            left = before is null || before.Phone == phone ? from : Border(before.Phone, phone),
            right = after is null || after.Phone == phone ? to : Border(phone, after.Phone);
        // At most half the length, so that the blend at the start is over before the one at the
        // end begins: a vowel of 60 milliseconds gets 30, not 45.
        double move = Math.Min(
            part.Length / 2,
            phone.Kind switch
            {
                PhoneKind.Vowel => 0.045,
                PhoneKind.Glide => 0.025,
                _ => 0.02,
            }
        );
        for (int k = (int)(part.Start * 1000); k < Math.Min(moments.Length, (int)(part.End * 1000)); k++)
        {
            // The shape holds for the first 20% of the sound and arrives at 90%: after 110 of 200
            // milliseconds, way is (0.55 - 0.2) / 0.7 = 0.5.
            double passed = k / 1000.0 - part.Start,
                leftOver = part.Length - passed,
                way = Math.Clamp((passed / part.Length - 0.2) / 0.7, 0, 1);
            double[] shape = Between(from, to, way);
            if (passed < move)
                shape = Between(left, shape, passed / move);
            else if (leftOver < move)
                shape = Between(right, shape, leftOver / move);
            moments[k] = new Moment(
                shape,
                Curves.Decibels(part.Voice),
                Curves.Decibels(part.Breath),
                Curves.Decibels(part.Noise),
                phone.NoiseAt,
                phone.NoiseWidth
            );
        }
    }

    /// <summary>Where two sounds meet. Consonants rule vowels, and breath follows whoever is beside it.</summary>
    private static double[] Border(Phone left, Phone right)
    {
        // Breath counts as ruling here, so it has to be asked for first below. With a Share of
        // 0.75, a consonant at 400 Hz and a vowel at 800 meet at 700, whichever comes first.
        bool leftRules = left.Kind != PhoneKind.Vowel,
            rightRules = right.Kind != PhoneKind.Vowel;
        return Between(
            left.To,
            right.From,
            left.Kind == PhoneKind.Breath ? 1
                : right.Kind == PhoneKind.Breath ? 0
                : leftRules == rightRules ? 0.5
                : leftRules ? left.Share
                : 1 - right.Share
        );
    }

    private static double[] Between(double[] a, double[] b, double share) => [.. a.Zip(b, (from, to) => from + (to - from) * share)];

    private struct Resonator
    {
        private double m_a,
            m_b,
            m_c,
            m_y1,
            m_y2,
            m_gain;

        /// <summary>
        /// Changes only the coefficients; what still rings in m_y1 and m_y2 goes on. A width above
        /// 0 keeps r below 1, so the ringing dies out, and sooner the wider it is.
        /// </summary>
        public void Tune(double at, double width)
        {
            double r = Math.Exp(-Math.PI * width / Curves.Rate);
            m_c = -r * r;
            m_b = 2 * r * Math.Cos(2 * Math.PI * at / Curves.Rate);
            // Lets a steady input leave Pass unchanged: y = a * x + b * y + c * y then gives y =
            // x.
            m_a = 1 - m_b - m_c;
            m_gain = 1 - r;
        }

        /// <summary>Lets the deepest pass as they are.</summary>
        public double Pass(double x) => Run(m_a * x);

        /// <summary>The same height at every frequency.</summary>
        public double Peak(double x) => Run(m_gain * x * 2);

        private double Run(double x)
        {
            double y = x + m_b * m_y1 + m_c * m_y2;
            m_y2 = m_y1;
            m_y1 = y;
            return y;
        }
    }
}
