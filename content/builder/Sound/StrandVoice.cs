/*
 * Computes one strand of one note, sample by sample, and adds it to the buffers it is given. The
 * constructor sets the starting phases, noises and modes. AddTo then runs through the buffer: once
 * per control period it sets frequency, level and filters anew, and for each sample it takes a
 * value from Source and applies filter, level, flutter and pan. Phases, filters and the string's
 * memory live in fields and are not reset, so an object stands for one pass over one note.
 */
namespace Tavrin.Content.Sound;

/// <summary>One strand of one note: source, filter, level. Everything that moves is set anew every few samples.</summary>
internal sealed class StrandVoice
{
    private readonly Patch m_patch;
    private readonly Strand m_strand;
    private readonly NoteCall m_call;
    private readonly int m_number;
    private Noise m_noise;
    /// <summary>
    /// A noise of its own for the flutter, so its draws don't shift those of the sound.
    /// </summary>
    private Noise m_jitter;
    private Filter m_filter;
    private Filter m_vowel1,
        m_vowel2;
    private double m_phase,
        m_modulator,
        m_flutter,
        m_flutter_depth = 1;
    private double[] m_line = [];
    private double[] m_excitation = [];
    private readonly Mode[] m_modes;
    private double m_line_before,
        m_line_fall,
        m_index_level = 1;
    private readonly double m_index_fall;
    /// <summary>
    /// Samples of the string written so far. It keeps growing, and its remainder by the length of
    /// m_line is the place in that ring.
    /// </summary>
    private int m_written;

    public StrandVoice(Patch patch, Strand strand, int number, NoteCall call)
    {
        m_patch = patch;
        m_strand = strand;
        m_number = number;
        m_call = call;
        m_noise = new Noise(call.Seed, number);
        m_jitter = new Noise(call.Seed, number + 100);
        // Spreads the strands over the wave so that stacked ones don't start in step: strands 0 to
        // 4 begin at 0, 0.31, 0.62, 0.93 and 0.24.
        m_phase = strand.Source is StrandSource.Saw or StrandSource.Pul or StrandSource.Tri ? 0.31 * number % 1 : 0;
        // Copies, because Modal lowers the level as it goes. Fall is the factor for a single
        // sample, which saves working out the decay anew each time.
        m_modes =
        [
            .. strand.Modes.Select(mode => new Mode
            {
                Ratio = mode.Ratio,
                Level = mode.Level,
                Fall = Curves.Decay(1.0 / Curves.Rate, mode.Time),
            }),
        ];
        m_index_fall = Curves.Decay(1.0 / Curves.Rate, strand.IndexDecay);
    }

    public void AddTo(Span<double> left, Span<double> right)
    {
        (double toLeft, double toRight) = Curves.Pan(m_strand.Pan);
        int wait = (int)(m_strand.Wait * Curves.Rate);
        double level = 0,
            frequency = 0;
        // Jittered flutter keeps its rate even in a loop. Otherwise 5.3 turns a second in a cycle
        // of 2 seconds, 10.6 turns, become 11 turns and so 5.5 a second.
        double flutter = Whole(m_strand.FlutterRate, m_strand.FlutterJitter == 0);
        for (int i = wait; i < left.Length; i++)
        {
            double t = (double)(i - wait) / Curves.Rate;
            // Counted from the strand's own start, so its first sample already sets level and
            // frequency, which are 0 until then.
            if ((i - wait) % NoteRenderer.ControlPeriod == 0)
            {
                frequency = Frequency(t);
                level = m_strand.Level * Curves.Decay(t, m_strand.Decay) * (m_strand.Attack > 0 ? Curves.Soft(t / m_strand.Attack) : 1);
                Tune(t, frequency);
            }
            double y = Source(frequency);
            if (m_strand.Filter != StrandFilter.None)
            {
                m_filter.Step(y);
                y = m_strand.Filter switch
                {
                    StrandFilter.Low => m_filter.Low,
                    StrandFilter.High => m_filter.High,
                    _ => m_filter.Band,
                };
            }
            y *= level;
            if (flutter > 0)
            {
                double wave = 0.5 + 0.5 * Math.Cos(2 * Math.PI * m_flutter);
                wave = m_strand.FlutterShape == 1 ? wave : Math.Pow(wave, m_strand.FlutterShape);
                // With a depth of 0.4 and no jitter the factor swings between 0.6 and 1.
                y *= 1 - m_strand.FlutterDepth + m_strand.FlutterDepth * m_flutter_depth * wave;
                m_flutter += flutter / Curves.Rate;
                if (m_flutter >= 1)
                {
                    m_flutter -= 1;
                    // Drawn once per turn of the flutter, so the depth differs from turn to turn
                    // and holds within one.
                    m_flutter_depth = 1 - m_strand.FlutterJitter * (m_strand.FlutterJitter > 0 ? m_jitter.Unit() : 0);
                }
            }
            left[i] += y * toLeft;
            right[i] += y * toRight;
        }
    }

    /// <summary>In a loop every steady rate fits a whole number of times.</summary>
    private double Whole(double rate, bool isSteady = true) =>
        m_call.Cycle > 0 && isSteady && rate > 0 ? Math.Max(1, Math.Round(rate * m_call.Cycle)) / m_call.Cycle : rate;

    /// <summary>
    /// A strand with Hertz ignores the note and keeps its own rate, fitted to the loop before it is
    /// bent. Otherwise the note decides. Bends are in semitones in both cases.
    /// </summary>
    private double Frequency(double t)
    {
        double bend = NoteRenderer.Bend(m_patch, m_call, t) + m_strand.Semitones;
        return m_strand.Hertz > 0 ? Whole(m_strand.Hertz) * Math.Pow(2, bend / 12) : Notes.Frequency(m_call.Note + bend);
    }

    private void Tune(double t, double frequency)
    {
        if (m_strand.Filter != StrandFilter.None)
        {
            // In octaves. For a low-pass a velocity of 0.8 is neutral; a note at 1 opens the
            // filter by 0.2 octaves, a softer one closes it.
            double octaves =
                m_strand.Sweep * Curves.Decay(t, m_strand.SweepTime) + (m_strand.Filter == StrandFilter.Low ? m_call.Velocity - 0.8 : 0);
            double cutoff = m_strand.IsRelative ? m_strand.Cutoff * Notes.Frequency(m_call.Note) : m_strand.Cutoff;
            m_filter.Tune(cutoff * Math.Pow(2, octaves), m_strand.Quality);
        }
        if (m_strand.Source == StrandSource.Vox)
        {
            // Runs from 0 to 1 over the note and then stays. Speech glides between two vowels with
            // it: from 700 to 300, halfway is 500. Without a first frequency in From the strand's
            // own vowel stands still.
            double x = m_call.Length > 0 ? Math.Min(1, t / m_call.Length) : 0;
            bool isSpeech = m_call.From.Item1 > 0;
            m_vowel1.Tune(isSpeech ? m_call.From.Item1 + (m_call.To.Item1 - m_call.From.Item1) * x : m_strand.Vowel1, 6);
            m_vowel2.Tune(isSpeech ? m_call.From.Item2 + (m_call.To.Item2 - m_call.From.Item2) * x : m_strand.Vowel2, 9);
        }
    }

    /// <summary>
    /// Noise, Modal and Pluck return at once as they don't use m_phase. The others read the wave at
    /// the current phase and then move on by step, the share of a turn that one sample takes.
    /// </summary>
    private double Source(double frequency)
    {
        double step = frequency / Curves.Rate,
            y;
        switch (m_strand.Source)
        {
            case StrandSource.Noise:
                return m_noise.Smooth();
            case StrandSource.Modal:
                return Modal(frequency);
            case StrandSource.Pluck:
                return Pluck();
            case StrandSource.Sin:
                y = Math.Sin(2 * Math.PI * m_phase);
                break;
            case StrandSource.Tri:
                y = 1 - 4 * Math.Abs(m_phase - 0.5);
                break;
            case StrandSource.Fm:
                // A velocity of 0.8 gives the factor 1. The index falls with m_index_level towards
                // IndexFloor's share, so the tone grows plainer as it rings.
                double index =
                    m_strand.Index * (0.4 + 0.75 * m_call.Velocity) * (m_strand.IndexFloor + (1 - m_strand.IndexFloor) * m_index_level);
                m_index_level *= m_index_fall;
                y = Math.Sin(2 * Math.PI * m_phase + index * Math.Sin(2 * Math.PI * m_modulator));
                m_modulator = (m_modulator + m_strand.Ratio * step) % 1;
                break;
            case StrandSource.Pul:
                double width = m_strand.Width;
                // Blep rounds the jump up at phase 0 and the jump down at width. The last term
                // takes off the mean: a width of 0.25 averages -0.5, which is 2 * 0.25 - 1.
                y = (m_phase < width ? 1 : -1) + Blep(m_phase, step) - Blep((m_phase + 1 - width) % 1, step) - (2 * width - 1);
                break;
            // Vox comes through here as well: the saw is its raw voice, which the two vowel
            // filters shape below.
            default:
                y = 2 * m_phase - 1 - Blep(m_phase, step);
                break;
        }
        m_phase = (m_phase + step) % 1;
        if (m_strand.Source == StrandSource.Vox)
        {
            double source = y + 0.08 * m_noise.Plain();
            m_vowel1.Step(source);
            m_vowel2.Step(source);
            y = m_vowel1.Band + 1.5 * m_vowel2.Band + 0.06 * source;
        }
        return y;
    }

    /// <summary>Rounds the corner of a wave that jumps.</summary>
    private static double Blep(double p, double step)
    {
        // Just after the jump. At p = 0 this is -1, so the saw gives -1 + 1 = 0, the middle of its
        // jump, and the correction is gone one step later.
        if (p < step)
        {
            double x = p / step;
            return 2 * x - x * x - 1;
        }
        // Just before the jump: rises from 0 to 1, which brings the saw's 1 down to 0.
        if (p > 1 - step)
        {
            double x = (p - 1) / step;
            return x * x + 2 * x + 1;
        }
        return 0;
    }

    private double Modal(double frequency)
    {
        double sum = 0;
        for (int i = 0; i < m_modes.Length; i++)
        {
            // By reference, as Mode is a struct: a copy would lose the new level and phase.
            ref Mode mode = ref m_modes[i];
            double partial = mode.Ratio * frequency;
            // Partials too high to hear or too soft to matter skip the sine. Their level and phase
            // still move on, so one that a bend brings back below the limit is where it should be.
            if (partial <= 20000 && mode.Level > 1e-7)
                sum += mode.Level * Math.Sin(2 * Math.PI * mode.Phase);
            mode.Level *= mode.Fall;
            mode.Phase += partial / Curves.Rate;
            mode.Phase -= Math.Floor(mode.Phase);
        }
        return sum;
    }

    /// <summary>A string: what was written one period ago comes back a little duller and softer. Its pitch can't bend.</summary>
    private double Pluck()
    {
        double frequency = Notes.Frequency(m_call.Note + m_strand.Semitones);
        double period = Curves.Rate / frequency;
        if (m_line.Length == 0)
        {
            // Two periods and some spare, so what is read one period back has not been overwritten
            // yet.
            m_line = new double[(int)(period * 2) + 8];
            m_excitation = Excite((int)period);
            // The loss of one pass through the string, chosen so that the sound is down to a
            // thousandth after Damping seconds: at 200 Hz and 2 seconds that takes 400 passes.
            m_line_fall = Math.Pow(10, -3 / (frequency * m_strand.Damping));
        }
        // Mixing in the value before delays the string by 1 - Brightness samples, which is taken
        // off here to keep the pitch. With a period of 100 and a brightness of 0.6 it reads 99.6
        // samples back.
        double back = m_written - (period - (1 - m_strand.Brightness));
        int at = (int)Math.Floor(back);
        double share = back - at;
        // The place lies between two samples: at 10.25, three quarters come from sample 10 and one
        // quarter from 11.
        double z = Line(at) * (1 - share) + Line(at + 1) * share;
        double y =
            m_line_fall * (m_strand.Brightness * z + (1 - m_strand.Brightness) * m_line_before)
            + (m_written < m_excitation.Length ? m_excitation[m_written] : 0);
        m_line_before = z;
        m_line[m_written++ % m_line.Length] = y;
        return y;
    }

    /// <summary>
    /// Silence for places before the start or not yet written.
    /// </summary>
    private double Line(int at) => at < 0 || at >= m_written ? 0 : m_line[at % m_line.Length];

    private double[] Excite(int length)
    {
        double[] burst = new double[length];
        // How far the burst follows the noise: a harder hit makes it brighter. The limit of 1 lets
        // the noise through unsmoothed.
        double c = Math.Min(1, m_strand.Index * (0.4 + 0.75 * m_call.Velocity)),
            x = 0;
        for (int i = 0; i < length; i++)
        {
            x += c * (m_noise.Plain() - x);
            burst[i] = x;
        }
        // Without its mean, which would go round in the string as an offset, and scaled to an
        // effective level of 0.5, so that smoothing changes the colour and not the loudness.
        double mean = burst.Average();
        double power = Math.Sqrt(burst.Average(b => (b - mean) * (b - mean)));
        return [.. burst.Select(b => (b - mean) * 0.5 / power)];
    }

    private struct Mode
    {
        public double Ratio,
            Level,
            Fall,
            Phase;
    }
}
