/*
 * Holds instruments as read from a text file, for NoteRenderer to play. ReadAll walks the lines
 * with one patch open at a time: a patch line opens the next, env, pitch and drive lines set its
 * fields, and any other line goes to Strand.Read as a source to add. Strand.Read fills the same
 * fields whatever the source, so a strand can carry values that its source doesn't need.
 */
namespace Tavrin.Content.Sound;

/// <summary>An instrument or noise: up to five strands under one envelope.</summary>
internal sealed class Patch
{
    public required string Name { get; init; }
    /// <summary>
    /// In dB: NoteRenderer adds the note's own gain before it turns the sum into a factor.
    /// </summary>
    public double Gain { get; init; }

    /// <summary>The note that drums always play.</summary>
    public double Ref { get; init; } = 60;
    public List<Strand> Strands { get; } = [];

    // Pitch: starts this many semitones off and returns in a time; vibrato in cents.
    public double PitchOffset,
        PitchTime,
        Vibrato,
        VibratoRate,
        VibratoDelay;

    /// <summary>
    /// Attack, Decay and Release are in seconds. A free patch sounds for just Decay, with Sustain
    /// taken as 0; another sounds for the note's length and Release more. A Drive of 0 leaves the
    /// sound undistorted.
    /// </summary>
    public double Attack,
        Decay,
        Sustain,
        Release,
        Drive;

    /// <summary>The note's length does not matter.</summary>
    public bool IsFree;

    public static Dictionary<string, Patch> ReadAll(Inputs inputs, string path)
    {
        var patches = new Dictionary<string, Patch>();
        Patch? patch = null;
        foreach (Statement line in Statement.ReadAll(inputs, path))
        {
            if (line.Kind == "patch")
            {
                patch = new Patch
                {
                    Name = line.Words[1],
                    Gain = line.Number("gain"),
                    Ref = Notes.Parse(line, line.Get("ref", "C4")),
                };
                // The name is the key by which a patch is found, so it can stand only once.
                if (!patches.TryAdd(patch.Name, patch))
                {
                    throw line.Wrong($"patch {patch.Name} stands here twice");
                }
                continue;
            }
            if (patch is null)
                throw line.Wrong("a line without a patch");
            switch (line.Kind)
            {
                case "env":
                    // An env line sets all of these, so a second one replaces the first as a
                    // whole.
                    patch.IsFree = line.Number("free") > 0;
                    (patch.Attack, patch.Decay, patch.Sustain, patch.Release) = (
                        line.Number("a"),
                        line.Number("d"),
                        line.Number("s"),
                        line.Number("r")
                    );
                    break;
                case "pitch":
                    (patch.PitchOffset, patch.PitchTime) = (line.Number("e"), line.Number("t"));
                    (patch.Vibrato, patch.VibratoRate, patch.VibratoDelay) = (line.Number("vib"), line.Number("vr"), line.Number("vd"));
                    break;
                case "drive":
                    patch.Drive = line.NumberAt(1);
                    break;
                default:
                    patch.Strands.Add(Strand.Read(line));
                    break;
            }
        }
        return patches;
    }
}

/// <summary>
/// These names are the words that open a strand's line, in upper or lower case, so renaming one
/// changes what the text files may say.
/// </summary>
internal enum StrandSource
{
    Sin,
    Tri,
    Saw,
    Pul,
    Fm,
    Noise,
    Modal,
    Pluck,
    Vox,
}

internal enum StrandFilter
{
    None,
    Low,
    High,
    Band,
}

/// <summary>One source with its filter and level.</summary>
internal sealed class Strand
{
    public StrandSource Source;
    public double Level,
        Pan,
        Wait,
        Attack,
        Decay,
        Semitones;

    /// <summary>0 follows the note.</summary>
    public double Hertz;

    // What single sources need.
    public double Width,
        Ratio,
        Index,
        IndexDecay,
        IndexFloor,
        Brightness,
        Damping,
        Vowel1,
        Vowel2;
    public List<(double Ratio, double Level, double Time)> Modes = [];

    public StrandFilter Filter;
    public double Cutoff,
        Quality,
        Sweep,
        SweepTime;

    /// <summary>The cutoff is a multiple of the note's frequency.</summary>
    public bool IsRelative;

    // Flutter.
    public double FlutterRate,
        FlutterDepth,
        FlutterShape,
        FlutterJitter;

    public static Strand Read(Statement line)
    {
        if (!Enum.TryParse(line.Kind, true, out StrandSource source))
        {
            throw line.Wrong($"no source is called \"{line.Kind}\"");
        }
        // IndexDecay and Damping both read di, but Damping is 1 when it is left out. Semitones
        // joins two units: st 12 and ct -5 give 11.95.
        var strand = new Strand
        {
            Source = source,
            Level = line.Number("l", 1),
            Pan = line.Number("pan"),
            Wait = line.Number("w"),
            Attack = line.Number("a"),
            Decay = line.Number("d"),
            Semitones = line.Number("st") + line.Number("ct") / 100,
            Hertz = line.Number("hz"),
            Width = line.Number("pw", 0.5),
            Ratio = line.Number("r", 1),
            Index = line.Number("i", 1),
            IndexDecay = line.Number("di"),
            IndexFloor = line.Number("fi"),
            Brightness = line.Number("br", 0.5),
            Damping = line.Number("di", 1),
            Vowel1 = line.Number("v1", 600),
            Vowel2 = line.Number("v2", 1200),
            Quality = line.Number("q", 0.7),
            Sweep = line.Number("sw"),
            SweepTime = line.Number("sd", 0.2),
            FlutterRate = line.Number("am"),
            FlutterDepth = line.Number("ad"),
            FlutterShape = line.Number("as", 1),
            FlutterJitter = line.Number("jit"),
        };
        foreach (string mode in line.Get("m").Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            // A mode is ratio:level:time, such as 2.5:0.4:0.3; with fewer than three numbers the
            // reading throws.
            double[] parts = [.. mode.Split(':').Select(text => line.Parse(text))];
            strand.Modes.Add((parts[0], parts[1], parts[2]));
        }
        // A strand has one filter: if a line gives several, the last in this order wins, so bp
        // goes before hp and hp before lp.
        foreach (
            (string key, StrandFilter filter) in new[] { ("lp", StrandFilter.Low), ("hp", StrandFilter.High), ("bp", StrandFilter.Band) }
        )
        {
            if (line.Has(key))
            {
                string text = line.Get(key);
                strand.Filter = filter;
                // 800 is a cutoff in Hz, while 2.5x is 2.5 times the note's frequency. The x has
                // to go before the number is parsed.
                strand.IsRelative = text.EndsWith('x');
                strand.Cutoff = line.Parse(text.TrimEnd('x'));
            }
        }
        return strand;
    }
}
