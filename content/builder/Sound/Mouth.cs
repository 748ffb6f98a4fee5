using Tavrin.Content.Tables;

namespace Tavrin.Content.Sound;

/// <summary>Speaks words: a voice and noise through formants that move from sound to sound.</summary>
internal sealed class Mouth
{
    private enum Kind
    {
        Vowel,
        Nasal,
        Glide,
        Breath,
        Hiss,
        Stop,
    }

    private sealed record Phone(
        string Sign,
        Kind Kind,
        double Length,
        double[] From,
        double[] To,
        double Share,
        double Voice,
        double Breath,
        double Noise,
        double NoiseAt,
        double NoiseWidth
    );

    /// <summary>A stretch of sound, in seconds.</summary>
    private sealed record Part(Phone Phone, double Start, double Length, double Voice, double Breath, double Noise);

    public sealed record Manner(double Pitch, double Range, double Pace, double Size);

    private readonly Dictionary<string, Phone> m_phones = [];
    private readonly Dictionary<string, string> m_words = [];

    public Mouth(IEnumerable<Statement> sounds, IEnumerable<Tsv.Row> words)
    {
        foreach (Statement line in sounds)
        {
            double[] n = [.. line.Words.Skip(line.Kind == "vowel" ? 2 : 3).Select(line.Parse)];
            m_phones[line.Words[1]] =
                line.Kind == "vowel"
                    ? new Phone(line.Words[1], Kind.Vowel, n[0] / 1000, n[1..4], n[4..7], 0, 0, -99, -99, 3000, 1000)
                    : new Phone(
                        line.Words[1],
                        Enum.Parse<Kind>(line.Words[2], true),
                        n[0] / 1000,
                        n[1..4],
                        n[1..4],
                        n[4],
                        n[5],
                        n[6],
                        n[7],
                        n[8],
                        n[9]
                    );
        }
        foreach (Tsv.Row row in words)
        {
            m_words[row["word"]] = row["sounds"];
        }
    }

    /// <summary>One word, as long as the room that lines leave for it.</summary>
    public StereoMix Name(string name, Manner manner, double room)
    {
        var parts = new List<Part>();
        var accents = new List<(double At, double Height)>();
        double at = 0;
        foreach (string word in name.ToLowerInvariant().Split(' '))
        {
            at = Word(Sounds(word), at, false, manner, parts, accents);
        }
        double scale = (room - 0.02) / at;
        parts = [.. parts.Select(part => part with { Start = part.Start * scale, Length = part.Length * scale })];
        accents = [.. accents.Select(accent => (accent.At * scale, accent.Height))];
        return Sound(parts, accents, [(room + 0.4, ',')], room, manner);
    }

    private string Sounds(string word) =>
        m_words.GetValueOrDefault(word) ?? throw new ContentException("content/sound/words.tsv", 0, $"how is \"{word}\" said?");

    public StereoMix Say(string text, Manner manner, double room, Action<string, double> leave)
    {
        var parts = new List<Part>();
        var accents = new List<(double At, double Height)>();
        double at = 0.02;
        var ends = new List<(double At, char Mark)>();
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < words.Length; i++)
        {
            string word = new string([.. words[i].ToLowerInvariant().Where(static c => char.IsAsciiLetter(c) || c == '\'')]).Trim('\'');
            char mark = words[i].Trim('"')[^1];
            bool is_end = i == words.Length - 1 || mark is '.' or '!' or '?' or ',' or ':' or ';';
            if (words[i].Contains('{'))
            {
                leave(words[i].Substring(words[i].IndexOf('{'), 3), at);
                at += room;
            }
            else if (word.Length > 0)
            {
                at = Word(Sounds(word), at, is_end, manner, parts, accents);
            }
            if (!is_end)
            {
                continue;
            }
            ends.Add((at, mark));
            at += (mark is ',' ? 0.09 : 0.17) * manner.Pace;
        }
        return Sound(parts, accents, ends, at, manner);
    }

    private List<(Phone Phone, bool IsStressed)> Read(string sounds)
    {
        var read = new List<(Phone, bool)>();
        for (int i = 0; i < sounds.Length; )
        {
            bool is_stressed = sounds[i] == '\'';
            if (is_stressed)
            {
                i++;
            }
            if (sounds[i] == '.')
            {
                i++;
                continue;
            }
            int length = i + 1 < sounds.Length && m_phones.ContainsKey(sounds.Substring(i, 2)) ? 2 : 1;
            if (is_stressed && length == 2 && sounds.Substring(i, 2) == "er")
            {
                length = 1;
            }
            read.Add((m_phones[sounds.Substring(i, length)], is_stressed));
            i += length;
        }
        return read;
    }

    private double Word(string sounds, double at, bool is_end, Manner manner, List<Part> parts, List<(double, double)> accents)
    {
        List<(Phone Phone, bool IsStressed)> phones = Read(sounds);
        int last_vowel = phones.FindLastIndex(static one => one.Phone.Kind == Kind.Vowel);
        for (int i = 0; i < phones.Count; i++)
        {
            (Phone phone, bool is_stressed) = phones[i];
            bool before_vowel = i + 1 < phones.Count && phones[i + 1].Phone.Kind is Kind.Vowel or Kind.Glide;
            double length = phone.Length * manner.Pace * (is_end && i >= last_vowel ? 1.35 : 1);
            if (phone.Kind == Kind.Vowel)
            {
                length *= is_stressed ? 1.1 : 0.72;
                if (i + 1 < phones.Count && phones[i + 1].Phone is { Kind: Kind.Stop or Kind.Hiss, Voice: < -50 })
                {
                    length *= 0.8;
                }
                if (is_stressed)
                {
                    accents.Add((at + length * 0.4, 1));
                }
                Add(phone, length, is_stressed ? 0 : -2.5, -99, -99);
                continue;
            }
            if (phone.Kind != Kind.Stop)
            {
                Add(phone, length, phone.Voice, phone.Breath, phone.Noise);
                continue;
            }
            Add(phone, length, phone.Voice, -99, -99);
            if (phone.Sign is "C" or "J")
            {
                Add(phone, 0.06 * manner.Pace, phone.Voice > -50 ? -14 : -99, -99, phone.Noise);
                continue;
            }
            bool after_s = i > 0 && phones[i - 1].Phone.Sign == "s";
            bool is_next_stop = i + 1 < phones.Count && phones[i + 1].Phone.Kind == Kind.Stop;
            if (is_next_stop)
            {
                continue;
            }
            Add(phone, phone.Sign is "k" or "g" ? 0.018 : 0.011, -99, -99, phone.Noise - (before_vowel ? 0 : 1));
            if (phone.Breath > -50 && before_vowel && !after_s)
            {
                Add(phone, 0.032, -99, phone.Breath, phone.Noise - 16);
            }
        }
        return at;

        void Add(Phone phone, double length, double voice, double breath, double noise)
        {
            parts.Add(new Part(phone, at, length, voice, breath, noise));
            at += length;
        }
    }

    private static double[] Edge(Part left, Part right)
    {
        double[] edge = new double[3];
        double[] a = left.Phone.To,
            b = right.Phone.From;
        for (int f = 0; f < 3; f++)
        {
            bool a_free = left.Phone.Kind == Kind.Breath,
                b_free = right.Phone.Kind == Kind.Breath;
            if (a_free || b_free)
            {
                edge[f] = a_free ? b[f] : a[f];
                continue;
            }
            bool a_rules = left.Phone.Kind != Kind.Vowel,
                b_rules = right.Phone.Kind != Kind.Vowel;
            double share =
                a_rules && b_rules ? 0.5
                : a_rules ? left.Phone.Share
                : b_rules ? 1 - right.Phone.Share
                : 0.5;
            edge[f] = a[f] + (b[f] - a[f]) * share;
        }
        return edge;
    }

    private static StereoMix Sound(
        List<Part> parts,
        List<(double At, double Height)> accents,
        List<(double At, char Mark)> ends,
        double duration,
        Manner manner
    )
    {
        const int step = 48; // a millisecond
        int frames = (int)(duration * 1000) + 60;
        double[,] formants = new double[3, frames];
        double[,] levels = new double[3, frames];
        var noise = new (double At, double Width)[frames];
        for (int i = 0; i < parts.Count; i++)
        {
            Part part = parts[i];
            Part? before = i > 0 && part.Start - parts[i - 1].Start - parts[i - 1].Length < 0.01 ? parts[i - 1] : null;
            Part? after = i + 1 < parts.Count && parts[i + 1].Start - part.Start - part.Length < 0.01 ? parts[i + 1] : null;
            bool same_before = before?.Phone == part.Phone,
                same_after = after?.Phone == part.Phone;
            double[] from = part.Phone.Kind == Kind.Breath ? after?.Phone.From ?? [500, 1500, 2500] : part.Phone.From;
            double[] to = part.Phone.Kind == Kind.Breath ? from : part.Phone.To;
            double[] left = before is null || same_before ? from : Edge(before, part),
                right = after is null || same_after ? to : Edge(part, after);
            double move = Math.Min(
                part.Length / 2,
                part.Phone.Kind == Kind.Vowel ? 0.045
                    : part.Phone.Kind == Kind.Glide ? 0.025
                    : 0.02
            );
            int start = (int)(part.Start * 1000),
                end = Math.Min(frames, (int)((part.Start + part.Length) * 1000));
            for (int k = start; k < end; k++)
            {
                double t = k / 1000.0 - part.Start,
                    x = t / part.Length;
                for (int f = 0; f < 3; f++)
                {
                    double steady = from[f] + (to[f] - from[f]) * Math.Clamp((x - 0.2) / 0.7, 0, 1);
                    double value =
                        t < move ? left[f] + (steady - left[f]) * t / move
                        : part.Length - t < move ? right[f] + (steady - right[f]) * (part.Length - t) / move
                        : steady;
                    formants[f, k] = value * manner.Size;
                }
                levels[0, k] = Curves.Decibels(part.Voice);
                levels[1, k] = Curves.Decibels(part.Breath);
                levels[2, k] = Curves.Decibels(part.Noise);
                noise[k] = (part.Phone.NoiseAt, part.Phone.NoiseWidth);
            }
        }
        // Gaps keep the last shape of the mouth.
        for (int k = 1; k < frames; k++)
        for (int f = 0; f < 3; f++)
            if (formants[f, k] == 0)
            {
                formants[f, k] = formants[f, k - 1] == 0 ? 500 + 1000 * f : formants[f, k - 1];
            }

        var mix = new StereoMix();
        var random = new Noise(7, 1);
        var mouth = new Resonator[6];
        var hiss = new Resonator[2];
        double phase = 0,
            voice = 0,
            breath = 0,
            fric = 0,
            tilt = 0;
        for (int i = 0; i < frames * step; i++)
        {
            int k = i / step;
            double t = i / (double)Curves.Rate;
            if (i % step == 0)
            {
                double[] width = [70, 100, 150, 250, 300, 400];
                for (int f = 0; f < 3; f++)
                {
                    mouth[f].Tune(formants[f, k], width[f]);
                }
                for (int f = 3; f < 6; f++)
                {
                    mouth[f].Tune(new[] { 3500, 4500, 5600 }[f - 3] * manner.Size, width[f]);
                }
                if (noise[k].At > 0)
                {
                    hiss[0].Tune(noise[k].At, noise[k].Width);
                    hiss[1].Tune(noise[k].At * 0.8, noise[k].Width * 1.5);
                }
            }
            voice += (levels[0, k] - voice) * 0.004;
            breath += (levels[1, k] - breath) * 0.004;
            fric += (levels[2, k] - fric) * (levels[2, k] > fric ? 0.02 : 0.005);
            double pitch = Pitch(t, accents, ends, manner);
            phase += pitch / Curves.Rate;
            if (phase >= 1)
            {
                phase -= 1;
            }
            // The derivative of the air's flow between the vocal cords.
            const double open = 0.62;
            double x = phase / open,
                pulse = phase < open ? 2 * x - 3 * x * x : 0;
            tilt += (pulse - tilt) * 0.55;
            double wind = random.Plain();
            double y = tilt * voice + wind * (breath * 0.5 + voice * (phase < open ? 0.02 : 0.005));
            for (int f = 0; f < 6; f++)
            {
                y = mouth[f].Step(y);
            }
            double z = wind * fric;
            z = (hiss[0].Peak(z) + 0.5 * hiss[1].Peak(z)) * 0.9;
            mix.Add(i, y + z, y + z);
        }
        return mix;
    }

    private static double Pitch(double t, List<(double At, double Height)> accents, List<(double At, char Mark)> ends, Manner manner)
    {
        int k = ends.FindIndex(end => t <= end.At + 0.05);
        if (k < 0)
        {
            k = ends.Count - 1;
        }
        double begin = k > 0 ? ends[k - 1].At : 0,
            end_at = ends[k].At;
        double x = Math.Clamp((t - begin) / Math.Max(0.1, end_at - begin), 0, 1);
        double semitones = 2 - 4 * x;
        foreach ((double at, double height) in accents)
        {
            double d = Math.Abs(t - at) / 0.13;
            if (d < 1)
            {
                semitones += 3 * height * (1 - d * d);
            }
        }
        double tail = Math.Clamp(1 - (end_at - t) / 0.18, 0, 1);
        semitones += ends[k].Mark switch
        {
            '?' => 7 * tail,
            ',' => 2 * tail,
            _ => -4 * tail,
        };
        if (ends[k].Mark == '!')
        {
            semitones += 2;
        }
        return manner.Pitch * Math.Pow(2, semitones * manner.Range / 12) * (1 + 0.006 * Math.Sin(t * 40));
    }

    private struct Resonator
    {
        private double m_a,
            m_b,
            m_c,
            m_y1,
            m_y2,
            m_gain;

        public void Tune(double at, double width)
        {
            double r = Math.Exp(-Math.PI * width / Curves.Rate);
            m_c = -r * r;
            m_b = 2 * r * Math.Cos(2 * Math.PI * at / Curves.Rate);
            m_a = 1 - m_b - m_c;
            m_gain = 1 - r;
        }

        /// <summary>Lets the deepest pass as they are.</summary>
        public double Step(double x) => Run(m_a * x);

        /// <summary>The same height at every frequency.</summary>
        public double Peak(double x) => Run(m_gain * x * 2);

        private double Run(double x)
        {
            double y = x + m_b * m_y1 + m_c * m_y2;
            (m_y2, m_y1) = (m_y1, y);
            return y;
        }
    }
}
