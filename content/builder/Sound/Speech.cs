namespace Tavrin.Content.Sound;

/// <summary>Speaks a line in syllables: as long as its text, with the melody of a sentence, without words.</summary>
internal sealed class Speech
{
    private const string Vowels = "aeiou";
    private static readonly string[] s_digits = ["zero", "one", "two", "three", "four", "five", "six", "seven", "eight", "nine"];

    private readonly Dictionary<char, (double, double)> m_vowels = [];
    private readonly List<(string Letters, string Patch, double Note, double Velocity, double Length, double Wait)> m_onsets = [];
    private readonly Dictionary<string, (double Note, bool IsLoudspeaker)> m_voices = [];
    private readonly string m_soft = "";
    private readonly Dictionary<string, Patch> m_patches;
    private readonly NoteRenderer m_notes = new();

    public Speech(Inputs inputs)
    {
        m_patches = Patch.ReadAll(inputs, "content/sound/patches.txt");
        foreach (Statement line in Statement.ReadAll(inputs, "content/sound/voices.txt"))
        {
            switch (line.Kind)
            {
                case "vowel": m_vowels[line.Words[1][0]] = (line.NumberAt(2), line.NumberAt(3)); break;
                case "onset": m_onsets.Add((line.Words[1], line.Words[2], Notes.Parse(line, line.Words[3]), line.NumberAt(4),
                    line.NumberAt(5), line.NumberAt(6))); break;
                case "soft": m_soft = line.Words[1]; break;
                case "voice": m_voices[line.Words[1]] = (Notes.Parse(line, line.Words[2]), line.NumberAt(3) > 0); break;
                default: throw line.Wrong($"unknown word \"{line.Kind}\"");
            }
        }
    }

    private sealed record Syllable(char Before, string Vowels, bool IsFirst, bool IsLast, double Pause);

    public StereoMix Say(string text, string voice)
    {
        (double note, bool is_loudspeaker) = m_voices[voice];
        List<Syllable> syllables = Split(text);
        var mix = new StereoMix();
        double at = 0;
        uint seed = 1;
        for (int k = 0; k < syllables.Count; k++)
        {
            Syllable syllable = syllables[k];
            if (m_onsets.Find(onset => onset.Letters.Contains(syllable.Before)) is { Patch: not null } onset)
            {
                m_notes.Render(m_patches[onset.Patch], new NoteCall(onset.Note, onset.Velocity, onset.Length, seed++), mix, Samples(at));
                at += onset.Wait;
            }
            double length = (0.1 + 0.03 * (syllable.Vowels.Length - 1)) * (syllable.IsLast ? 1.5 : 1);
            bool is_end = k == syllables.Count - 1;
            double pitch = note - 4.0 * k / syllables.Count + (syllable.IsFirst ? 2 : 0) + (syllable.Vowels[0] * 7 % 5 - 2) / 2.0
                + (text.EndsWith('!') ? 3 : 0)
                + (is_end && text.EndsWith('?') ? 6 : 0);
            (double, double) from = m_vowels[syllable.Vowels[0]], to = m_vowels[syllable.Vowels[^1]];
            if (m_soft.Contains(syllable.Before))
            {
                from.Item1 *= 0.6;
            }
            var call = new NoteCall(pitch, 0.8, length, seed++, is_end ? text.EndsWith('?') ? 3 : -3 : -0.5, From: from, To: to);
            m_notes.Render(m_patches["talk"], call, mix, Samples(at));
            at += length + 0.012 + syllable.Pause;
        }
        if (is_loudspeaker)
        {
            mix = Loudspeaker(mix);
        }
        var gain = (float)Curves.Decibels(-20 - Loudness.Peak(mix));
        for (int i = 0; i < mix.Length; i++)
        {
            mix.Left[i] *= gain;
            mix.Right[i] *= gain;
        }
        return mix;
    }

    private static int Samples(double seconds) => (int)Math.Round(seconds * Curves.Rate);

    /// <summary>Every run of vowels is one; a lone e at a word's end is mute.</summary>
    private static List<Syllable> Split(string text)
    {
        var syllables = new List<Syllable>();
        foreach (string part in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            string word = string.Concat(part.ToLowerInvariant()
                .Select(c => char.IsAsciiDigit(c) ? s_digits[c - '0'] : c == 'y' ? "i" : c.ToString()));
            string letters = string.Concat(word.Where(char.IsAsciiLetter));
            double pause = part[^1] switch { ',' or ';' or ':' => 0.14, '.' or '!' or '?' => 0.24, _ => 0.02 };
            int first = syllables.Count;
            for (int i = 0; i < letters.Length; i++)
            {
                if (!Vowels.Contains(letters[i]))
                {
                    continue;
                }
                int end = i;
                while (end < letters.Length && Vowels.Contains(letters[end]))
                {
                    end++;
                }
                bool is_mute = syllables.Count > first && end == letters.Length && letters[i..end] == "e";
                if (!is_mute)
                {
                    syllables.Add(new Syllable(i > 0 ? letters[i - 1] : ' ', letters[i..end], syllables.Count == first, false, 0));
                }
                i = end;
            }
            if (syllables.Count > first)
            {
                syllables[^1] = syllables[^1] with { IsLast = true, Pause = pause };
            }
        }
        return syllables;
    }

    /// <summary>The small one beside the track.</summary>
    private static StereoMix Loudspeaker(StereoMix mix)
    {
        Filter high = default, low = default;
        high.Tune(300, 0.7);
        low.Tune(6500, 0.7);
        var heard = new StereoMix();
        var sent = new StereoMix();
        for (int i = 0; i < mix.Length; i++)
        {
            high.Step((mix.Left[i] + mix.Right[i]) / 2);
            low.Step(high.High);
            double x = Math.Tanh(3 * low.Low) / 2;
            heard.Add(i, x, x);
            sent.Add(i, 0.18 * x, 0.18 * x);
        }
        Room.AddTo(heard, sent, 0.8, mix.Length + Curves.Rate / 2);
        return heard;
    }
}
