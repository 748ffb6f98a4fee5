namespace Tavrin.Racing;

/// <summary>The race's own generator: the same seed gives the same race on every machine and in every version.</summary>
public struct Luck(ulong seed)
{
    private ulong m_state = seed;
    private readonly bool m_off;

    private Luck(bool off)
        : this(0) => m_off = off;

    /// <summary>Every deviate is 0: for measuring machines, not for racing them.</summary>
    public static Luck Off => new(true);

    /// <summary>Each start lane has its own stream, so one machine's parts never change another's luck.</summary>
    public static Luck OfLane(ulong raceSeed, int startLane) => new(Mix(raceSeed) ^ Mix((ulong)startLane));

    public static ulong Mix(ulong value) => new Luck(value).Next();

    public ulong Next() => Scramble(m_state += 0x9E3779B97F4A7C15);

    // SplitMix64's last step.
    public static ulong Scramble(ulong x)
    {
        x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9;
        x = (x ^ (x >> 27)) * 0x94D049BB133111EB;
        return x ^ (x >> 31);
    }

    /// <summary>About a normal deviate, of four even ones; bounded, so that no race meets an absurd number.</summary>
    public double Deviate() => m_off ? 0 : (Even() + Even() + Even() + Even() - 2) * 1.7320508075688772;

    private double Even() => (Next() >> 11) / (double)(1UL << 53);
}
