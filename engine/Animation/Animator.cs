namespace Tavrin.Engine;

/// <summary>What a layer plays now. Normalised time keeps growing past 1, after the end and while looping.</summary>
public readonly record struct AnimatorStateInfo(
    string Name,
    int NameHash,
    int FullPathHash,
    float NormalizedTime,
    float Length,
    bool IsLooping,
    float Speed
)
{
    public bool IsName(string name) => Name == name;
}

/// <summary>
/// Plays states of a controller on the nodes below. States are named; an unknown one is said once and behaves like a clip that has ended.
/// </summary>
public sealed partial class Animator : Component
{
    [SceneData]
    private AnimatorController? m_controller;

    [SceneData]
    private bool m_is_unscaled;

    /// <summary>1 = as made, 0 holds.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Runs on real time, also at time scale 0.</summary>
    public bool IsUnscaled
    {
        get => m_is_unscaled;
        set => m_is_unscaled = value;
    }

    /// <summary>Stable for a name; the same for state, layer path and parameter names.</summary>
    public static int Hash(string name) => Hash(name, 2166136261);

    private static int PathHash(string layer, string state) => Hash(state, (uint)Hash(".", (uint)Hash(layer)));

    private static int Hash(string name, uint hash)
    {
        foreach (char c in name)
            hash = (hash ^ c) * 16777619;
        return (int)hash;
    }
}
