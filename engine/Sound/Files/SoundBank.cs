using System.Text;

namespace Tavrin.Engine;

/// <summary>A sheet of sounds as content writes it: cues by number, what they share, and their waves.</summary>
public sealed class SoundBank
{
    private const uint Mark = 0x42535654; // "TVSB"
    private const int Version = 2;

    public string Sheet = "";
    public List<SoundCategory> Categories = [];
    public List<SoundControl> Controls = [];

    /// <summary>Curves that hold for every cue.</summary>
    public List<SoundCurve> Curves = [];
    public List<SoundCue> Cues = [];
    public List<SoundWave> Waves = [];

    public byte[] ToArray()
    {
        var stream = new MemoryStream();
        using var w = new BinaryWriter(stream, Encoding.UTF8);
        w.Write(Mark);
        w.Write(Version);
        w.Write(Sheet);
        WriteAll(w, Categories, c => c.Write(w));
        WriteAll(w, Controls, c =>
        {
            w.Write(c.Name);
            w.Write(c.Id);
            w.Write(c.Start);
        });
        WriteAll(w, Curves, c => c.Write(w));
        WriteAll(w, Cues, c => c.Write(w));
        WriteAll(w, Waves, c => c.Write(w));
        w.Flush();
        return stream.ToArray();
    }

    /// <summary>Throws when the bytes are no bank of this form.</summary>
    public static SoundBank Read(byte[] bytes)
    {
        using var r = new BinaryReader(new MemoryStream(bytes, writable: false), Encoding.UTF8);
        if (bytes.Length < 8 || r.ReadUInt32() != Mark || r.ReadInt32() != Version)
            throw new InvalidDataException("no sound bank that this program reads");
        return new SoundBank
        {
            Sheet = r.ReadString(),
            Categories = ReadAll(r, SoundCategory.Read),
            Controls = ReadAll(r, static r => new SoundControl(r.ReadString(), r.ReadInt32(), r.ReadSingle())),
            Curves = ReadAll(r, SoundCurve.Read),
            Cues = ReadAll(r, SoundCue.Read),
            Waves = ReadAll(r, r => SoundWave.Read(r, bytes)),
        };
    }

    internal static void WriteAll<T>(BinaryWriter w, List<T> items, Action<T> write)
    {
        w.Write(items.Count);
        items.ForEach(write);
    }

    internal static List<T> ReadAll<T>(BinaryReader r, Func<BinaryReader, T> read)
    {
        var items = new List<T>();
        for (int count = r.ReadInt32(); count > 0; count--)
            items.Add(read(r));
        return items;
    }
}

/// <summary>A value by name that curves follow, and where it stands until somebody sets it.</summary>
public readonly record struct SoundControl(string Name, int Id, float Start);

/// <summary>Sounds that are mixed alike.</summary>
public sealed class SoundCategory
{
    public string Name = "";

    /// <summary>Which of the player's volumes applies: "SE", "BGM" or "VOICE".</summary>
    public string Volume = "";

    /// <summary>Decibels.</summary>
    public float Level;
    public int Voices;

    /// <summary>Lower ones are dropped first when there are too many voices.</summary>
    public int Rank;

    /// <summary>How far it goes down while another category sounds, in decibels.</summary>
    public List<(string by, float level)> Ducked = [];

    internal void Write(BinaryWriter w)
    {
        w.Write(Name);
        w.Write(Volume);
        w.Write(Level);
        w.Write(Voices);
        w.Write(Rank);
        SoundBank.WriteAll(w, Ducked, d =>
        {
            w.Write(d.by);
            w.Write(d.level);
        });
    }

    internal static SoundCategory Read(BinaryReader r) =>
        new()
        {
            Name = r.ReadString(),
            Volume = r.ReadString(),
            Level = r.ReadSingle(),
            Voices = r.ReadInt32(),
            Rank = r.ReadInt32(),
            Ducked = SoundBank.ReadAll(r, static r => (r.ReadString(), r.ReadSingle())),
        };
}

public enum SoundCurveTarget : byte
{
    Volume,
    Pitch,
    LowPass,
    Pan,
}

/// <summary>What a control does to a layer: straight lines between points, in decibels, semitones, hertz, or -1 to 1.</summary>
public sealed class SoundCurve
{
    /// <summary>Empty for all layers.</summary>
    public string Layer = "";
    public SoundCurveTarget Target;
    public int Control;
    public List<(float at, float value)> Points = [];

    public float At(float control)
    {
        if (Points.Count == 0)
            return 0;
        if (control <= Points[0].at)
            return Points[0].value;
        for (int i = 1; i < Points.Count; i++)
        {
            ((float x, float y), (float at, float value)) = (Points[i - 1], Points[i]);
            if (control <= at)
                return at > x ? y + (value - y) * (control - x) / (at - x) : value;
        }
        return Points[^1].value;
    }

    internal void Write(BinaryWriter w)
    {
        w.Write(Layer);
        w.Write((byte)Target);
        w.Write(Control);
        SoundBank.WriteAll(w, Points, p =>
        {
            w.Write(p.at);
            w.Write(p.value);
        });
    }

    internal static SoundCurve Read(BinaryReader r) =>
        new()
        {
            Layer = r.ReadString(),
            Target = (SoundCurveTarget)r.ReadByte(),
            Control = r.ReadInt32(),
            Points = SoundBank.ReadAll(r, static r => (r.ReadSingle(), r.ReadSingle())),
        };
}

/// <summary>One sound: layers that start together, or blocks of music that follow one another.</summary>
public sealed class SoundCue
{
    public int Id;
    public string Name = "";
    public string Category = "";

    /// <summary>Decibels.</summary>
    public float Gain;

    /// <summary>Semitones.</summary>
    public float Pitch;

    /// <summary>Each start is out of tune by up to so many cents.</summary>
    public float RandomCents;

    /// <summary>At most so many at once; the oldest gives way. 0 = any number.</summary>
    public int Limit;

    /// <summary>A start sooner than this after the last one is silent.</summary>
    public int GapMilliseconds;
    public bool IsLoop;

    /// <summary>A change to another block happens on multiples of this, in samples.</summary>
    public int Exit;
    public List<SoundLayer> Layers = [];
    public List<SoundCurve> Curves = [];
    public List<SoundBlock> Blocks = [];

    internal void Write(BinaryWriter w)
    {
        w.Write(Id);
        w.Write(Name);
        w.Write(Category);
        w.Write(Gain);
        w.Write(Pitch);
        w.Write(RandomCents);
        w.Write(Limit);
        w.Write(GapMilliseconds);
        w.Write(IsLoop);
        w.Write(Exit);
        SoundBank.WriteAll(w, Layers, l => l.Write(w));
        SoundBank.WriteAll(w, Curves, c => c.Write(w));
        SoundBank.WriteAll(w, Blocks, b => b.Write(w));
    }

    internal static SoundCue Read(BinaryReader r) =>
        new()
        {
            Id = r.ReadInt32(),
            Name = r.ReadString(),
            Category = r.ReadString(),
            Gain = r.ReadSingle(),
            Pitch = r.ReadSingle(),
            RandomCents = r.ReadSingle(),
            Limit = r.ReadInt32(),
            GapMilliseconds = r.ReadInt32(),
            IsLoop = r.ReadBoolean(),
            Exit = r.ReadInt32(),
            Layers = SoundBank.ReadAll(r, SoundLayer.Read),
            Curves = SoundBank.ReadAll(r, SoundCurve.Read),
            Blocks = SoundBank.ReadAll(r, SoundBlock.Read),
        };
}

/// <summary>A wave of a cue that curves move by itself.</summary>
public sealed class SoundLayer
{
    public string Name = "";
    public float Gain;

    /// <summary>With a selector the layer is heard only under its label; the first label counts when none was chosen.</summary>
    public string Selector = "",
        Label = "";
    public int Wave;

    /// <summary>Seconds after the cue's start; not for loops.</summary>
    public float Start;

    internal void Write(BinaryWriter w)
    {
        w.Write(Name);
        w.Write(Gain);
        w.Write(Selector);
        w.Write(Label);
        w.Write(Wave);
        w.Write(Start);
    }

    internal static SoundLayer Read(BinaryReader r) =>
        new()
        {
            Name = r.ReadString(),
            Gain = r.ReadSingle(),
            Selector = r.ReadString(),
            Label = r.ReadString(),
            Wave = r.ReadInt32(),
            Start = r.ReadSingle(),
        };
}

/// <summary>A block of music: its wave rings on behind the body while the next block begins.</summary>
public sealed class SoundBlock
{
    public int Number;

    /// <summary>The block that follows; -1 ends the music.</summary>
    public int Next;

    /// <summary>The body's length in samples.</summary>
    public int Length;
    public int Wave;

    internal void Write(BinaryWriter w)
    {
        w.Write(Number);
        w.Write(Next);
        w.Write(Length);
        w.Write(Wave);
    }

    internal static SoundBlock Read(BinaryReader r) =>
        new()
        {
            Number = r.ReadInt32(),
            Next = r.ReadInt32(),
            Length = r.ReadInt32(),
            Wave = r.ReadInt32(),
        };
}
