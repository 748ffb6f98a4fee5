/*
 * Arranges a block of a song into timed notes for each part. For each section Arrange lays the
 * chords on a Timeline, finds every part's chord positions, and lets the kind of its voice choose
 * how words become notes. Up to there all is counted in steps from the section's start; Time then
 * turns it into seconds from the block's start. The hand positions in m_positions outlive a
 * section and a call, so the order in which blocks are arranged can change how chords are laid.
 */
namespace Tavrin.Content.Sound;

/// <summary>Turns the lines of a block's sections into notes: what a part plays, when, how long and how loud.</summary>
internal sealed class Arranger(Song song)
{
    /// <summary>
    /// In seconds; Time lets no note get shorter.
    /// </summary>
    private const double ShortestNote = 0.03;

    // Off-beats are played a little softer.
    private static readonly double[] s_beat = [1, 0.9, 0.95, 0.9];

    /// <summary>
    /// Where each part's hand was at its latest chord, by part name.
    /// </summary>
    private readonly Dictionary<string, double[]?> m_positions = [];

    /// <summary>In steps from the block's beginning until the sound is timed.</summary>
    internal readonly record struct Note(double Pitch, double Velocity, double Start, double Length);

    /// <summary>
    /// A quarter of a beat: 0.125 seconds at a tempo of 120.
    /// </summary>
    private double StepSeconds => 60 / song.Tempo / 4;

    /// <summary>The notes of every part, in seconds.</summary>
    public Dictionary<string, List<Note>> Arrange(Song.Block block, out double seconds)
    {
        // Silent parts get an empty list too, so callers find every part.
        var notes = song.Parts.ToDictionary(part => part.Name, _ => new List<Note>());
        Song.Section[] sections = [.. block.Sections.Select(name => song.Sections[name])];
        int bar = 0;
        for (int i = 0; i < sections.Length; i++)
        {
            // The last chord leads to the next section, in the last one back to the first.
            Chord next = sections[(i + 1) % sections.Length].Chords[0];
            var timeline = new Timeline(sections[i].Chords, next);
            var melodies = new Dictionary<string, List<Note>>();
            // Harmonies are sorted last because they need the notes of another part in the same
            // section. The sort is stable, so the other parts keep the song's order.
            foreach (
                Song.Part part in song.Parts.OrderBy(part => sections[i].Voices.TryGetValue(part.Name, out Song.Voice? v) && v.Kind == 'h')
            )
            {
                // Comes before the check for a voice: a part that is silent here still follows the
                // chords, and comes back in from a position near the current one.
                double[][] positions = Positions(part, timeline);
                if (!sections[i].Voices.TryGetValue(part.Name, out Song.Voice? voice))
                    continue;
                int steps = sections[i].Bars * Song.StepsPerBar;
                // In an 'a' line the digit picks a tone of the position from 0 up: 4 over three
                // tones is the second one, an octave higher. Drums have no pitch, hence NaN.
                List<Note> played = voice.Kind switch
                {
                    'm' => Melody(part, voice, steps),
                    'h' => Harmony(
                        melodies.GetValueOrDefault(voice.Words[0]) ?? throw voice.Line.Wrong($"{voice.Words[0]} plays no melody here"),
                        timeline
                    ),
                    'c' =>
                    [
                        .. Strokes(voice, steps)
                            .SelectMany(s =>
                                positions[timeline.IndexAt(s.At)].Select(pitch => new Note(pitch, Loudness(s.Sign), s.At, s.Steps))
                            ),
                    ],
                    'a' =>
                    [
                        .. Strokes(voice, steps)
                            .Select(s => new Note(
                                Counted(positions[timeline.IndexAt(s.At)], s.Sign - '0'),
                                s.At % 4 == 0 ? 0.85 : 0.7,
                                s.At,
                                s.Steps
                            )),
                    ],
                    'b' =>
                    [
                        .. Strokes(voice, steps).Select(s => new Note(Bass(part, timeline, s), s.At % 8 == 0 ? 0.88 : 0.78, s.At, s.Steps)),
                    ],
                    'd' => [.. Strokes(voice, steps).Select(s => new Note(double.NaN, Loudness(s.Sign), s.At, s.Steps))],
                    _ => throw voice.Line.Wrong($"no line is of the kind \"{voice.Kind}\""),
                };
                // Kept in steps, before Time, because Harmony looks up chords by step.
                melodies[part.Name] = played;
                // The part of its length that a note sounds; the rest is a gap before the next
                // one.
                double share = voice.Kind is 'm' or 'h' ? 0.94 : 0.9;
                notes[part.Name].AddRange(played.Select(note => Time(note, bar * Song.StepsPerBar, share, voice.Kind == 'd')));
            }
            bar += sections[i].Bars;
        }
        // Counted from the bars, so rests at the end belong to the block.
        seconds = bar * Song.StepsPerBar * StepSeconds;
        return notes;
    }

    private Note Time(Note note, int from, double share, bool isDrum)
    {
        double step = StepSeconds;
        // Swing delays only odd steps. At tempo 120 and swing 0.2, step 3 of a section that starts
        // at step 16 begins at 19 * 0.125 + 0.025 = 2.4 seconds.
        double late = (int)note.Start % 2 == 1 ? song.Swing * step : 0;
        return note with
        {
            Velocity = note.Velocity * (isDrum ? 1 : s_beat[(int)note.Start % 4]),
            Start = (from + note.Start) * step + late,
            Length = Math.Max(ShortestNote, note.Length * step * share),
        };
    }

    /// <summary>One position for each chord; a part moves as little as it can, also from section to section.</summary>
    private double[][] Positions(Song.Part part, Timeline timeline)
    {
        double[][] positions = new double[timeline.Chords.Count][];
        double[]? before = m_positions.GetValueOrDefault(part.Name);
        // Each position is the starting point for the next chord.
        for (int i = 0; i < positions.Length; i++)
            positions[i] = before = timeline.Chords[i].Place(song.Key, part.At, before);
        m_positions[part.Name] = before;
        return positions;
    }

    private static double Loudness(char sign) =>
        sign switch
        {
            'X' => 0.97,
            'o' => 0.55,
            _ => 0.8,
        };

    /// <summary>Counted from below, going on an octave higher.</summary>
    private static double Counted(double[] notes, int number) => notes[number % notes.Length] + 12 * (number / notes.Length);

    private double Bass(Song.Part part, Timeline timeline, Stroke stroke)
    {
        Chord chord = timeline.Chords[timeline.IndexAt(stroke.At)];
        // The chord's bass tone, not its root, in the octave nearest to the part's centre.
        double root = Chord.Nearest((chord.Bass + song.Key) % 12, part.At);
        switch (stroke.Sign)
        {
            case '1':
                return root;
            case '8':
                return root + 12;
            case '5':
                return root + Fifth(chord);
            case '4':
                // The fifth again, an octave lower: 7 - 12.
                return root - 5;
            case '3':
                // Major only if the chord has a tone four semitones above its bass, else minor,
                // even if it has no third. Adding 24 keeps the remainder from going negative.
                return root + (chord.Tones.Any(tone => (tone - chord.Bass + 24) % 12 == 4) ? 4 : 3);
            case '7':
                return root + 10;
            // Leads into the next chord: from a semitone below its bass down to the first note of
            // the scale. In C major a coming G at 43 gives 42, which is foreign, then 41.
            case 'n':
                Chord next = timeline.After(stroke.At);
                double below = Chord.Nearest((next.Bass + song.Key) % 12, part.At) - 1;
                while (!song.Scale.Contains((int)(below - song.Key + 120) % 12))
                    below--;
                return below;
            default:
                throw stroke.Line.Wrong($"no bass note is called \"{stroke.Sign}\"");
        }
    }

    /// <summary>Under an inverted chord the fifth above the bass may be foreign to it: then the chord's own tone next to it.</summary>
    private static int Fifth(Chord chord)
    {
        // The first match in this order wins. For C major over E the tones lie 8, 0 and 3 above
        // the bass, so the answer is 8, the C.
        foreach (int up in (ReadOnlySpan<int>)[7, 8, 9, 5])
        {
            if (chord.Tones.Any(tone => (tone - chord.Bass + 24) % 12 == up))
                return up;
        }
        return 7;
    }

    /// <summary>The highest chord tone that lies at least three semitones below each note.</summary>
    private List<Note> Harmony(List<Note> melody, Timeline timeline) =>
        [
            .. melody.Select(note =>
            {
                Chord chord = timeline.Chords[timeline.IndexAt(note.Start)];
                double pitch = note.Pitch - 3;
                // Goes down by semitones. Under an E at 64 in C major it starts at 61 and stops at
                // 60.
                while (!chord.Tones.Any(tone => (tone + song.Key) % 12 == (int)(pitch + 120) % 12))
                    pitch--;
                return note with { Pitch = pitch, Velocity = note.Velocity * 0.9 };
            }),
        ];

    /// <summary>
    /// At and Steps count from the section's start; Line is there for error messages.
    /// </summary>
    private readonly record struct Stroke(char Sign, int At, int Steps, Statement Line);

    /// <summary>Patterns one after the other, repeated to the section's end. "-" holds on, "." is a rest.</summary>
    private List<Stroke> Strokes(Song.Voice voice, int steps)
    {
        // A word that names no pattern is itself taken as one.
        string pattern = string.Concat(voice.Words.Select(word => song.Patterns.GetValueOrDefault(word, word)));
        if (steps % pattern.Length != 0)
        {
            throw voice.Line.Wrong($"{pattern.Length} steps don't fill {steps}");
        }
        var strokes = new List<Stroke>();
        for (int i = 0; i < steps; i++)
        {
            char sign = pattern[i % pattern.Length];
            // Holds on only if the last stroke reaches right up to this step: in "x-.-" the x
            // lasts two steps and the last sign is silent. A "-" at the pattern's start can
            // prolong the end of the round before.
            if (sign == '-' && strokes.Count > 0 && strokes[^1].At + strokes[^1].Steps == i)
            {
                strokes[^1] = strokes[^1] with { Steps = strokes[^1].Steps + 1 };
            }
            else if (sign is not ('.' or '-'))
                strokes.Add(new Stroke(sign, i, 1, voice.Line));
        }
        return strokes;
    }

    private List<Note> Melody(Song.Part part, Song.Voice voice, int steps)
    {
        double tonic = Chord.Nearest(song.Key, part.At);
        var once = new List<Note>();
        // The length stays in force until a word gives another: "1/2 3 5/4" starts notes at 0, 2
        // and 4, and takes 8 steps.
        int at = 0,
            length = 1;
        foreach (string word in voice.Words)
        {
            // Bar lines take no time; they only check that the steps so far fill whole bars.
            if (word == "|")
            {
                if (at % Song.StepsPerBar != 0)
                {
                    throw voice.Line.Wrong($"a bar line {at % Song.StepsPerBar} steps into a bar");
                }
                continue;
            }
            string[] parts = word.Split('/');
            if (parts.Length > 1)
                length = (int)voice.Line.Parse(parts[1]);
            // Lengthens the note before. As the first word it has nothing to hold and is refused
            // by Degree.
            if (parts[0] == "_" && once.Count > 0)
            {
                once[^1] = once[^1] with { Length = once[^1].Length + length };
            }
            else if (parts[0] != ".")
                once.Add(new Note(tonic + Degree(voice.Line, parts[0], out double velocity), velocity, at, length));
            at += length;
        }
        // The test for 0 must come first, or the remainder would divide by zero.
        if (at == 0 || steps % at != 0)
        {
            throw voice.Line.Wrong($"a melody of {at} steps doesn't fill {steps}");
        }
        // Repeats the melody to the section's end: 32 steps in a section of 64 are played at 0 and
        // again at 32.
        return [.. Enumerable.Range(0, steps / at).SelectMany(round => once.Select(note => note with { Start = note.Start + round * at }))];
    }

    /// <summary>
    /// Semitones above the tonic, with signs in any order: "b7+" in a major scale is -1 + 11 + 12 =
    /// 22. Signs without a degree are refused.
    /// </summary>
    private double Degree(Statement line, string text, out double velocity)
    {
        double pitch = 0;
        velocity = 0.8;
        bool hasDegree = false;
        foreach (char c in text)
        {
            switch (c)
            {
                case 'b':
                    pitch--;
                    break;
                case '#':
                    pitch++;
                    break;
                case '+':
                    pitch += 12;
                    break;
                case '-':
                    pitch -= 12;
                    break;
                case '!':
                    velocity = 0.97;
                    break;
                case '?':
                    velocity = 0.62;
                    break;
                case >= '1' and <= '7':
                    pitch += song.Scale[c - '1'];
                    hasDegree = true;
                    break;
                default:
                    throw line.Wrong($"\"{text}\" is no note");
            }
        }
        return hasDegree ? pitch : throw line.Wrong($"\"{text}\" is no note");
    }

    /// <summary>Which chord sounds at a step.</summary>
    private sealed class Timeline(List<Chord> chords, Chord next)
    {
        public List<Chord> Chords => chords;

        public int IndexAt(double step)
        {
            double end = 0;
            for (int i = 0; i < chords.Count; i++)
            {
                end += chords[i].Bars * Song.StepsPerBar;
                // A step on the border belongs to the next chord; the small margin absorbs
                // rounding in the summed bars. Steps past the end get the last chord.
                if (step < end - 1e-6)
                    return i;
            }
            return chords.Count - 1;
        }

        /// <summary>
        /// After the section's last chord comes the first one of the section that follows.
        /// </summary>
        public Chord After(double step) => IndexAt(step) + 1 is var index && index < chords.Count ? chords[index] : next;
    }
}
