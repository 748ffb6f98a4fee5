/*
 * Holds the data of an animation state machine, parameters and layers of states with the
 * transitions between them, and carries it to and from a binary stream. The classes are plain
 * containers; nothing here plays a state or tests a condition. Write and Read mirror each other
 * without field tags, so a field added, dropped or moved in one must change the same way in the
 * other. Counts stand before their items, and each state's clip is written in place by
 * AnimationClip's own pair of methods.
 */
namespace Tavrin.Engine;

public enum ParameterKind
{
    /// <summary>
    /// Write stores the number of the kind as a byte, so a new kind belongs at the end; moving one
    /// changes what stored controllers mean.
    /// </summary>
    Bool,
    Int,
    Float,
    Trigger,
}

public sealed class AnimatorParameter
{
    public string Name = "";
    public ParameterKind Kind;
    /// <summary>
    /// One float serves every kind, bools and triggers as 1 or 0; whole numbers are exact up to
    /// 16777216.
    /// </summary>
    public float Value;
}

public sealed class AnimatorCondition
{
    public string Parameter = "";

    /// <summary>One of = ! &lt; &gt;; a bool or trigger uses = with 1 or 0.</summary>
    public char Test = '=';
    public float Value = 1;
}

/// <summary>A way from one state (or any) to another.</summary>
public sealed class AnimatorTransition
{
    /// <summary>Empty = from any state.</summary>
    public string From = "";
    /// <summary>
    /// States are referred to by text, here and in From; Read doesn't check that such a state
    /// exists.
    /// </summary>
    public string To = "";
    public AnimatorCondition[] Conditions = [];

    /// <summary>Only when the state has played to its end.</summary>
    public bool AtEnd;

    /// <summary>Seconds of blending.</summary>
    public float Fade;

    /// <summary>Looked at only when a parameter changes and when the animator starts, never every frame.</summary>
    public bool OnChangeOnly;
}

public sealed class AnimatorState
{
    public string Name = "";
    public AnimationClip? Clip;
    public float Speed = 1;

    /// <summary>Seconds; 0 = the clip's.</summary>
    public float Length;
    /// <summary>
    /// Kept apart from the clip's own IsLooping; both are stored.
    /// </summary>
    public bool IsLooping;
}

public sealed class AnimatorLayer
{
    public string Name = "";
    public float Weight = 1;
    public bool IsAdditive;

    /// <summary>The first is where the layer starts.</summary>
    public AnimatorState[] States = [];
    public AnimatorTransition[] Transitions = [];
}

/// <summary>Layers of states with their clips, and the ways between them.</summary>
public sealed class AnimatorController : EngineObject
{
    public AnimatorLayer[] Layers = [];
    public AnimatorParameter[] Parameters = [];

    internal void Write(BinaryWriter w)
    {
        w.Write(Name);
        w.Write(Parameters.Length);
        foreach (AnimatorParameter p in Parameters)
        {
            w.Write(p.Name);
            w.Write((byte)p.Kind);
            w.Write(p.Value);
        }
        w.Write(Layers.Length);
        foreach (AnimatorLayer layer in Layers)
        {
            w.Write(layer.Name);
            w.Write(layer.Weight);
            w.Write(layer.IsAdditive);
            w.Write(layer.States.Length);
            foreach (AnimatorState s in layer.States)
            {
                w.Write(s.Name);
                w.Write(s.Speed);
                w.Write(s.Length);
                w.Write(s.IsLooping);
                // Tells Read whether a clip follows. A clip that two states share is written twice
                // and comes back as two separate objects.
                w.Write(s.Clip is not null);
                s.Clip?.Write(w);
            }
            w.Write(layer.Transitions.Length);
            foreach (AnimatorTransition t in layer.Transitions)
            {
                w.Write(t.From);
                w.Write(t.To);
                w.Write(t.AtEnd);
                w.Write(t.Fade);
                w.Write(t.OnChangeOnly);
                w.Write(t.Conditions.Length);
                foreach (AnimatorCondition c in t.Conditions)
                {
                    w.Write(c.Parameter);
                    // A char goes out in the writer's encoding, so the reader must have the same
                    // one; AssetForms gives both UTF-8.
                    w.Write(c.Test);
                    w.Write(c.Value);
                }
            }
        }
    }

    /// <summary>
    /// Clips lie inside the stream, so nothing is loaded through assets; this fits
    /// AssetForms.IsForAnyThread, which lets workers read controllers.
    /// </summary>
    internal static AnimatorController Read(BinaryReader r, AssetSource assets)
    {
        // Initializers run in the order in which they stand, which has to be that of the stream:
        // the name, then the count.
        var controller = new AnimatorController { Name = r.ReadString(), Parameters = new AnimatorParameter[r.ReadInt32()] };
        for (int i = 0; i < controller.Parameters.Length; i++)
            controller.Parameters[i] = new AnimatorParameter
            {
                Name = r.ReadString(),
                Kind = (ParameterKind)r.ReadByte(),
                Value = r.ReadSingle(),
            };
        controller.Layers = new AnimatorLayer[r.ReadInt32()];
        for (int l = 0; l < controller.Layers.Length; l++)
        {
            // The number of states stays last, because the states follow it directly; the array
            // holds nulls until the loop below fills it.
            AnimatorLayer layer = controller.Layers[l] = new AnimatorLayer
            {
                Name = r.ReadString(),
                Weight = r.ReadSingle(),
                IsAdditive = r.ReadBoolean(),
                States = new AnimatorState[r.ReadInt32()],
            };
            for (int i = 0; i < layer.States.Length; i++)
            {
                layer.States[i] = new AnimatorState
                {
                    Name = r.ReadString(),
                    Speed = r.ReadSingle(),
                    Length = r.ReadSingle(),
                    IsLooping = r.ReadBoolean(),
                };
                if (r.ReadBoolean())
                    layer.States[i].Clip = AnimationClip.Read(r);
            }
            layer.Transitions = new AnimatorTransition[r.ReadInt32()];
            for (int i = 0; i < layer.Transitions.Length; i++)
            {
                // Here too the count must stay last: the conditions come right after it.
                AnimatorTransition t = layer.Transitions[i] = new AnimatorTransition
                {
                    From = r.ReadString(),
                    To = r.ReadString(),
                    AtEnd = r.ReadBoolean(),
                    Fade = r.ReadSingle(),
                    OnChangeOnly = r.ReadBoolean(),
                    Conditions = new AnimatorCondition[r.ReadInt32()],
                };
                for (int c = 0; c < t.Conditions.Length; c++)
                    t.Conditions[c] = new AnimatorCondition
                    {
                        Parameter = r.ReadString(),
                        Test = r.ReadChar(),
                        Value = r.ReadSingle(),
                    };
            }
        }
        return controller;
    }
}
