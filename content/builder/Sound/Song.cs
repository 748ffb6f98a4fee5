/*
 * Reads songs from a sound file and holds them as parts, patterns, sections and blocks. ReadAll
 * goes through the statements from top to bottom and keeps a current song and a current section,
 * so a "song" line has to stand before what belongs to it, and a "sec" line before its chords and
 * voices. A first word that is no known command is taken as the name of a part, and the line
 * becomes that part's voice in the current section. Begin, Take, SetChords and SetVoice do the
 * work for single lines, and what doesn't fit is thrown with the place of the line.
 */
namespace Tavrin.Content.Sound;

/// <summary>A piece of music as text.</summary>
internal sealed class Song
{
    public const int StepsPerBar = 16;

    public required string Name { get; init; }
    public int Cue { get; init; }
    public double Tempo { get; set; }

    /// <summary>Pitch class of the tonic.</summary>
    public int Key { get; set; }
    public required int[] Scale { get; init; }
    public double Swing { get; init; }

    /// <summary>Bars after which another block may begin.</summary>
    public int Exit { get; init; }
    public double Room { get; init; }

    /// <summary>In sixteenths.</summary>
    public double Echo { get; init; }
    public double Feedback { get; init; }
    public double Gain { get; set; }
    public List<Part> Parts { get; private set; } = [];
    public Dictionary<string, string> Patterns { get; private set; } = [];
    public Dictionary<string, Section> Sections { get; private set; } = [];
    public List<Block> Blocks { get; private set; } = [];

    internal sealed record Part(string Name, string Patch, double Volume, double Pan, double Room, double Echo, double Duck, double At)
    {
        /// <summary>Others may still follow it.</summary>
        public bool IsSilent { get; init; }
    }

    /// <summary>What a part plays in a section: the kind of line and its words.</summary>
    internal sealed record Voice(char Kind, string[] Words, Statement Line);

    internal sealed record Section(int Bars, List<Chord> Chords, Dictionary<string, Voice> Voices);

    internal sealed record Block(int Number, int Next, string[] Sections);

    /// <summary>
    /// Semitones above the tonic, one for each step of the scale. Begin hands these arrays out
    /// without copying them, so songs in one mode share an array and nobody may write into it.
    /// </summary>
    private static readonly Dictionary<string, int[]> s_modes = new()
    {
        ["ion"] = [0, 2, 4, 5, 7, 9, 11],
        ["dor"] = [0, 2, 3, 5, 7, 9, 10],
        ["phr"] = [0, 1, 3, 5, 7, 8, 10],
        ["lyd"] = [0, 2, 4, 6, 7, 9, 11],
        ["mix"] = [0, 2, 4, 5, 7, 9, 10],
        ["aeo"] = [0, 2, 3, 5, 7, 8, 10],
    };

    public static List<Song> ReadAll(Inputs inputs, string path)
    {
        var songs = new List<Song>();
        Song song = null!;
        string section = "";
        foreach (Statement line in Statement.ReadAll(inputs, path))
        {
            switch (line.Kind)
            {
                case "song":
                    song = Begin(line);
                    songs.Add(song);
                    break;
                case "use":
                    // The search covers what has been read so far, so a song can build on one
                    // above it but not on one further down.
                    song.Take(
                        songs.Find(other => other.Name == line.Words[1]) ?? throw line.Wrong($"there is no song {line.Words[1]} above")
                    );
                    break;
                case "part":
                    // A part named again replaces the earlier one and moves to the end of the
                    // list. So a song can change a part that it took over with "use".
                    song.Parts.RemoveAll(part => part.Name == line.Words[1]);
                    song.Parts.Add(
                        new Part(
                            line.Words[1],
                            line.Words[2],
                            line.Number("vol"),
                            line.Number("pan"),
                            line.Number("room"),
                            line.Number("echo"),
                            line.Number("duck"),
                            Notes.Parse(line, line.Get("at", "C4"))
                        )
                    );
                    break;
                case "pat":
                    song.Patterns[line.Words[1]] = line.Words[2];
                    break;
                case "sec":
                    section = line.Words[1];
                    // "sec B = A" starts B as a copy of A. The voices go into a new dictionary
                    // because SetVoice changes it in place and would otherwise change A too. The
                    // chord list may stay shared, as SetChords puts a new list in its place.
                    song.Sections[section] =
                        line.Words[2] == "="
                            ? song.Sections[line.Words[3]] with
                            {
                                Voices = new(song.Sections[line.Words[3]].Voices),
                            }
                            : new Section((int)line.NumberAt(2), [], []);
                    break;
                case "ch":
                    song.SetChords(section, line);
                    break;
                case "block":
                    // The fourth word is skipped unread; the names of the sections begin with the
                    // fifth.
                    song.Blocks.Add(new Block((int)line.NumberAt(1), (int)line.NumberAt(2), [.. line.Words.Skip(4)]));
                    break;
                default:
                    song.SetVoice(section, line);
                    break;
            }
        }
        return songs;
    }

    /// <summary>The same piece with other numbers: blocks of several songs can be one.</summary>
    public Song Copy() => (Song)MemberwiseClone();

    /// <summary>
    /// A Copy shares its lists with the song it came from. New lists are set here instead of
    /// changing the old ones, which would change both songs. Patterns and Sections stay shared.
    /// </summary>
    public void Replace(List<Part> parts, List<Block> blocks) => (Parts, Blocks) = (parts, blocks);

    /// <summary>
    /// The key is written without an octave: "D" is read as "D4", and the remainder by 12 drops the
    /// octave again. An unknown mode stops the build, while a number that is left out gets its
    /// default.
    /// </summary>
    private static Song Begin(Statement line) =>
        new()
        {
            Name = line.Words[1],
            Cue = (int)line.Number("cue"),
            Tempo = line.Number("bpm"),
            Key = (int)Notes.Parse(line, line.Get("key", "C") + "4") % 12,
            Scale = s_modes.TryGetValue(line.Get("mode", "ion"), out int[]? scale)
                ? scale
                : throw line.Wrong($"unknown mode {line.Get("mode")}"),
            Swing = line.Number("swing"),
            Exit = (int)line.Number("exit", 1),
            Room = line.Number("room", 0.8),
            Echo = line.Number("echo"),
            Feedback = line.Number("fb"),
            Gain = line.Number("gain"),
        };

    /// <summary>
    /// Replaces what this song has gathered so far, so "use" belongs above the song's own parts,
    /// patterns and sections. Blocks are not taken over. The collections are new, but the Section
    /// objects in them are the other song's until a "sec" or "ch" line puts new ones in.
    /// </summary>
    private void Take(Song other)
    {
        Parts = [.. other.Parts];
        Patterns = new(other.Patterns);
        Sections = new(other.Sections);
    }

    private void SetChords(string section, Statement line)
    {
        List<Chord> chords = [.. line.Words.Skip(1).Select(word => Chord.Parse(line, word, Scale))];
        double bars = chords.Sum(chord => chord.Bars);
        // Lengths may be fractions whose sum is not exact: ten chords of 0.1 bars give
        // 0.9999999999999999, which still has to count as one bar.
        if (Math.Abs(bars - Sections[section].Bars) > 1e-6)
        {
            throw line.Wrong($"chords for {bars} bars in a section of {Sections[section].Bars}");
        }
        // A new record instead of a change to the old one, which another song may hold as well.
        Sections[section] = Sections[section] with { Chords = chords };
    }

    private void SetVoice(string section, Statement line)
    {
        // A misspelt command ends up here too and is reported as a missing part.
        if (!Parts.Exists(part => part.Name == line.Kind))
        {
            throw line.Wrong($"song {Name} has no part \"{line.Kind}\"");
        }
        // A dash silences the part, which is of use in a section that began as a copy of another.
        if (line.Words[1] == "-")
        {
            Sections[section].Voices.Remove(line.Kind);
        }
        else
        {
            Sections[section].Voices[line.Kind] = new Voice(line.Words[1][0], [.. line.Words.Skip(2)], line);
        }
    }
}
