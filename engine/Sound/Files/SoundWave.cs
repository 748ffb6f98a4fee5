using Concentus;
using Concentus.Enums;

namespace Tavrin.Engine;

/// <summary>A recording of 48,000 stereo samples a second, as Opus packets. Its length is exact to the sample.</summary>
public sealed class SoundWave
{
    public const int Rate = 48000;
    private const int Frame = 960;
    private const int Channels = 2;

    private byte[][] m_packets = [];
    private int m_skip;

    /// <summary>In samples (left and right together count as one).</summary>
    public int Length { get; private set; }

    /// <summary>Left and right by turns. What lies before the beginning of a loop is its end: <paramref name="isLoop"/> lets the coder hear it.</summary>
    public static SoundWave Encode(ReadOnlySpan<float> samples, int bitrate, bool isLoop = false)
    {
        int length = samples.Length / Channels, lead = isLoop ? Math.Min(length, Frame * 5) : 0;
        using IOpusEncoder encoder = OpusCodecFactory.CreateEncoder(Rate, Channels, OpusApplication.OPUS_APPLICATION_AUDIO);
        encoder.Bitrate = bitrate;
        encoder.Complexity = 10;
        encoder.UseVBR = true;
        int skip = encoder.Lookahead + lead, count = (skip + length + Frame - 1) / Frame;
        var packets = new byte[count][];
        var frame = new float[Frame * Channels];
        var packet = new byte[4000];
        for (int i = 0; i < count; i++)
        {
            for (int s = 0; s < Frame; s++)
            {
                int at = i * Frame + s - lead;
                if (isLoop) at = (at + length) % length;
                bool inside = at >= 0 && at < length;
                frame[s * 2] = inside ? samples[at * 2] : 0;
                frame[s * 2 + 1] = inside ? samples[at * 2 + 1] : 0;
            }
            packets[i] = packet[..encoder.Encode(frame, Frame, packet, packet.Length)];
        }
        return new SoundWave { m_packets = packets, m_skip = skip, Length = length };
    }

    /// <summary>The whole wave, left and right by turns.</summary>
    public float[] Decode()
    {
        var samples = new float[Length * Channels];
        using var reader = new Reader(this);
        reader.Read(samples);
        return samples;
    }

    internal void Write(BinaryWriter w)
    {
        w.Write(Length);
        w.Write(m_skip);
        w.Write(m_packets.Length);
        foreach (byte[] packet in m_packets)
        {
            w.Write((ushort)packet.Length);
            w.Write(packet);
        }
    }

    internal static SoundWave Read(BinaryReader r)
    {
        var wave = new SoundWave { Length = r.ReadInt32(), m_skip = r.ReadInt32(), m_packets = new byte[r.ReadInt32()][] };
        for (int i = 0; i < wave.m_packets.Length; i++) wave.m_packets[i] = r.ReadBytes(r.ReadUInt16());
        return wave;
    }

    /// <summary>Decodes from the beginning on, as much as is asked for: music is never in memory as a whole.</summary>
    public sealed class Reader(SoundWave wave) : IDisposable
    {
        private readonly IOpusDecoder m_decoder = OpusCodecFactory.CreateDecoder(Rate, Channels);
        private readonly float[] m_frame = new float[Frame * Channels];
        private int m_packet, m_used = Frame * Channels, m_skip = wave.m_skip * Channels;

        /// <summary>Fills the buffer; silence behind the end.</summary>
        public void Read(Span<float> samples)
        {
            while (!samples.IsEmpty)
            {
                if (m_used == m_frame.Length)
                {
                    if (m_packet == wave.m_packets.Length)
                    {
                        samples.Clear();
                        return;
                    }
                    m_decoder.Decode(wave.m_packets[m_packet++], m_frame, Frame);
                    m_used = 0;
                }
                int skipped = Math.Min(m_skip, m_frame.Length - m_used);
                m_skip -= skipped;
                m_used += skipped;
                int count = Math.Min(samples.Length, m_frame.Length - m_used);
                m_frame.AsSpan(m_used, count).CopyTo(samples);
                m_used += count;
                samples = samples[count..];
            }
        }

        public void Dispose() => m_decoder.Dispose();
    }
}
