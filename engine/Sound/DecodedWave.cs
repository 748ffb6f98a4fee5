namespace Tavrin.Engine;

/// <summary>
/// The samples of an effect, decoded while it plays for the first time and kept. Decoding whole banks ahead would fill the memory with
/// voices that are never heard, just while a screen is being built.
/// </summary>
internal sealed class DecodedWave(SoundWave wave)
{
    private float[]? m_samples;
    private SoundWave.Reader? m_reader;
    private int m_decoded;

    /// <summary>Left and right by turns; true at least up to that sample.</summary>
    public float[] UpTo(double sample)
    {
        m_samples ??= GC.AllocateUninitializedArray<float>(wave.Length * 2);
        int end = (int)Math.Min(sample + 1, wave.Length) * 2;
        if (end <= m_decoded)
            return m_samples;
        (m_reader ??= new SoundWave.Reader(wave)).Read(m_samples.AsSpan(m_decoded..end));
        m_decoded = end;
        if (end < m_samples.Length)
            return m_samples;
        m_reader.Dispose();
        m_reader = null;
        return m_samples;
    }
}
