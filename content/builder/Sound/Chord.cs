namespace Tavrin.Content.Sound;

/// <summary>A chord relative to the tonic: its tones from the root up, and the tone in the bass.</summary>
internal sealed record Chord(int[] Tones, int Bass, double Bars)
{
    /// <summary>What it costs when two tones lie a semitone apart.</summary>
    private const double Rubbing = 8;

    /// <summary>Scale degree, then "7" "9" "6" "s4" "s2", "M" "m" "o", "/bass degree", "*bars". A sign before the degree shifts it and
    /// makes it major.</summary>
    public static Chord Parse(Statement line, string word, int[] scale)
    {
        string[] length = word.Split('*');
        string[] parts = length[0].Split('/');
        string text = parts[0];
        int shift = text[0] switch
        {
            'b' => -1,
            '#' => 1,
            _ => 0,
        };
        if (shift != 0)
            text = text[1..];
        int degree = text[0] - '1';
        if (degree is < 0 or > 6)
        {
            throw line.Wrong($"\"{word}\" is no chord");
        }
        string kind = text[1..];
        char quality =
            kind.Contains('M') || shift != 0 ? 'M'
            : kind.Contains('m') ? 'm'
            : kind.Contains('o') ? 'o'
            : ' ';
        int root = Step(0) + shift;
        int third = quality switch
        {
            'M' => 4,
            'm' or 'o' => 3,
            _ => Above(2),
        };
        int fifth = quality switch
        {
            'M' or 'm' => 7,
            'o' => 6,
            _ => Above(4),
        };
        if (kind.Contains("s4") || kind.Contains("s2"))
        {
            third = kind.Contains("s4") ? 5 : 2;
            kind = kind.Replace("s4", "").Replace("s2", "");
        }
        var tones = new List<int> { root, root + third, root + fifth };
        foreach (char extension in kind)
        {
            switch (extension)
            {
                case '7':
                    tones.Add(
                        root
                            + (
                                quality == ' ' ? Above(6)
                                : quality == 'o' ? 9
                                : 10
                            )
                    );
                    break;
                case '9':
                    tones.Add(root + (quality == ' ' ? Above(8) : 14));
                    break;
                case '6':
                    tones.Add(root + (quality == ' ' ? Above(5) : 9));
                    break;
                case 'M' or 'm' or 'o':
                    break;
                default:
                    throw line.Wrong($"\"{word}\" is no chord");
            }
        }
        int bass = parts.Length > 1 ? scale[parts[1][0] - '1'] : root;
        return new Chord([.. tones], bass, length.Length > 1 ? line.Parse(length[1]) : 1);

        int Step(int up) => scale[(degree + up) % 7] + 12 * ((degree + up) / 7);
        int Above(int up) => Step(up) - Step(0);
    }

    /// <summary>The position of the chord that lies best in the hand after the one before.</summary>
    /// <param name="at">The note around which the part plays.</param>
    public double[] Place(int key, double at, double[]? before)
    {
        // Of more than four tones the bass has the root.
        int[] classes = [.. (Tones.Length > 4 ? Tones.Skip(1) : Tones).Select(tone => (tone + key) % 12)];
        double[] best = [];
        double least = double.MaxValue;
        for (int inversion = 0; inversion < classes.Length; inversion++)
        {
            double lowest = Nearest(classes[inversion], at - 4);
            foreach (int octave in new[] { 0, -12, 12 })
            {
                double[] notes = new double[classes.Length];
                notes[0] = lowest + octave;
                int[] others = [.. classes.Where((_, i) => i != inversion).Select(c => (c - classes[inversion] + 12) % 12).Order()];
                for (int i = 0; i < others.Length; i++)
                    notes[i + 1] = notes[0] + others[i];
                double off = Math.Abs(notes.Average() - at);
                double cost = off * (before is null ? 1 : 0.35) + (off > 7 ? 50 : 0);
                if (before is not null)
                {
                    cost +=
                        notes.Sum(note => before.Min(old => Math.Abs(note - old)))
                        + before.Sum(old => notes.Min(note => Math.Abs(note - old))) / 2;
                }
                cost += Rubbing * notes.Count(note => notes.Contains(note + 1));
                if (cost < least - 1e-9)
                {
                    best = notes;
                    least = cost;
                }
            }
        }
        return best;
    }

    /// <summary>The note of a pitch class nearest to another; the lower one of two.</summary>
    public static double Nearest(int pitchClass, double at)
    {
        double below = Math.Floor((at - pitchClass) / 12) * 12 + pitchClass;
        return at - below <= below + 12 - at ? below : below + 12;
    }
}
