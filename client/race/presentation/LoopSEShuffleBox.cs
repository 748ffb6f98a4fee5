namespace Tavrin.Client.Race;

/// <summary>Gives each machine of a race another running sound; the own one always has the first.</summary>
public sealed class LoopSEShuffleBox
{
    public const int DefaultSE = 1;
    private const int FirstOther = 2,
        LastOther = 5;
    private readonly List<int> m_cues = [];
    private int m_next;

    public void RegisterDefault()
    {
        for (int cue = FirstOther; cue <= LastOther; cue++)
            m_cues.Add(cue);
    }

    public void Ready()
    {
        MathUtility.Random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_cues));
        m_next = 0;
    }

    public int Get(bool is_default_se) => is_default_se || m_cues.Count == 0 ? DefaultSE : m_cues[m_next++ % m_cues.Count];
}
