/*
 * Streams 16-bit samples to disk behind a gap left for the header. Dispose fills that gap last,
 * because only then is the length known, so the file can't be played before.
 */
using System.Buffers.Binary;

namespace Tavrin.Engine;

/// <summary>Writes stereo samples of 16 bits as a file that every player opens.</summary>
internal sealed class WaveFile : IDisposable
{
    private const int HeaderBytes = 44,
        SampleBytes = 4,
        ChannelBytes = 2;

    private readonly FileStream m_file;
    private byte[] m_bytes = [];

    /// <param name="silence">Samples before the first one that is written.</param>
    public WaveFile(string path, long silence)
    {
        m_file = File.Create(path);
        // The skipped bytes read as zeros, which is silence: a track that starts late lines up
        // with the mix.
        m_file.Position = HeaderBytes + silence * SampleBytes;
    }

    /// <summary>Left and right by turns.</summary>
    public void Write(ReadOnlySpan<float> samples)
    {
        if (m_bytes.Length < samples.Length * ChannelBytes)
            m_bytes = new byte[samples.Length * ChannelBytes];
        for (int i = 0; i < samples.Length; i++)
            BinaryPrimitives.WriteInt16LittleEndian(
                m_bytes.AsSpan(i * ChannelBytes),
                (short)(Math.Clamp(samples[i], -1, 1) * short.MaxValue)
            );
        // The buffer only grows and may hold leftovers from a longer call, so the length comes
        // from the samples.
        m_file.Write(m_bytes, 0, samples.Length * ChannelBytes);
    }

    public void Dispose()
    {
        // The position still stands at the end of the data and gives its length; the cap keeps the
        // sum with the header within an int.
        int bytes = (int)Math.Min(m_file.Position - HeaderBytes, int.MaxValue - HeaderBytes);
        m_file.Position = 0;
        using var writer = new BinaryWriter(m_file);
        writer.Write("RIFF"u8);
        writer.Write(bytes + HeaderBytes - 8);
        writer.Write("WAVEfmt "u8);
        writer.Write(16); // bytes of what follows
        writer.Write((short)1); // plain samples
        writer.Write((short)2);
        writer.Write(SoundWave.Rate);
        writer.Write(SoundWave.Rate * SampleBytes);
        writer.Write((short)SampleBytes);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(bytes);
    }
}
