namespace Tavrin.Protocol;

/// <summary>Gathers 64-bit hash codes into one 128-bit value.</summary>
public struct HashCode128
{
    public ulong HighValue { get; set; }
    public ulong LowValue { get; set; }

    /// <summary>Turns the state left by 12 bits and mixes the value into its low half.</summary>
    public void Combine(long value)
    {
        var state = UInt128.RotateLeft(new UInt128(HighValue, LowValue), 12);
        HighValue = (ulong)(state >> 64);
        LowValue = (ulong)state ^ (ulong)value;
    }

    public void Combine(HashCode128 other)
    {
        Combine((long)other.HighValue);
        Combine((long)other.LowValue);
    }

    public void Reset() => this = default;

    public override readonly string ToString() => $"{HighValue:x16}{LowValue:x16}";
}
