namespace Tavrin.Engine;

/// <summary>What a curve writes: "position", "rotation", "scale", "active", "alpha", or a number or colour field of a component.</summary>
public sealed class AnimationCurve
{
    /// <summary>Node below the controller's own, as a path; empty = itself.</summary>
    public string Path = "";

    /// <summary>Component class; empty for the place and the active flag.</summary>
    public string Component = "";
    public string Property = "";

    /// <summary>Seconds, rising.</summary>
    public float[] Times = [];

    /// <summary><see cref="Width"/> numbers a key: 3 for places, 4 for rotations and colours, else 1.</summary>
    public float[] Values = [];
    public int Width = 1;

    /// <summary>How values run from each key to the next; one name for all or one a key. Empty = linear.</summary>
    public string[] Eases = [];

    /// <summary>Values are added to where the node stands without animation, or multiplied for scale and alpha.</summary>
    public bool IsRelative;
}

public sealed class AnimationEvent
{
    public float Time;

    /// <summary>A public method of a component on the controller's node, with no, one int, float or text argument.</summary>
    public string Method = "";
    public object? Argument;
}

/// <summary>Curves over a time, and calls at moments of it.</summary>
public sealed class AnimationClip : EngineObject
{
    public float Length;
    public bool IsLooping;
    public AnimationCurve[] Curves = [];
    public AnimationEvent[] Events = [];

    internal void Write(BinaryWriter w)
    {
        w.Write(Name);
        w.Write(Length);
        w.Write(IsLooping);
        w.Write(Curves.Length);
        foreach (AnimationCurve c in Curves)
        {
            w.Write(c.Path);
            w.Write(c.Component);
            w.Write(c.Property);
            w.WriteArray(c.Times);
            w.WriteArray(c.Values);
            w.Write(c.Width);
            w.Write(string.Join(' ', c.Eases));
            w.Write(c.IsRelative);
        }
        w.Write(Events.Length);
        foreach (AnimationEvent e in Events)
        {
            w.Write(e.Time);
            w.Write(e.Method);
            NodeDataForm.WriteValue(e.Argument, w);
        }
    }

    internal static AnimationClip Read(BinaryReader r)
    {
        var clip = new AnimationClip
        {
            Name = r.ReadString(),
            Length = r.ReadSingle(),
            IsLooping = r.ReadBoolean(),
            Curves = new AnimationCurve[r.ReadInt32()],
        };
        for (int i = 0; i < clip.Curves.Length; i++)
            clip.Curves[i] = new AnimationCurve
            {
                Path = r.ReadString(),
                Component = r.ReadString(),
                Property = r.ReadString(),
                Times = r.ReadArray<float>(),
                Values = r.ReadArray<float>(),
                Width = r.ReadInt32(),
                Eases = r.ReadString().Split(' ', StringSplitOptions.RemoveEmptyEntries),
                IsRelative = r.ReadBoolean(),
            };
        clip.Events = new AnimationEvent[r.ReadInt32()];
        for (int i = 0; i < clip.Events.Length; i++)
            clip.Events[i] = new AnimationEvent
            {
                Time = r.ReadSingle(),
                Method = r.ReadString(),
                Argument = NodeDataForm.ReadValue(r),
            };
        return clip;
    }
}
