using Concentus;
using Concentus.Enums;
using static System.Buffers.Binary.BinaryPrimitives;

namespace Tavrin.Engine;

/// <summary>A recording of 48,000 stereo samples a second, as Opus packets. Its length is exact to the sample.</summary>
public sealed class SoundWave
{
    public const int Rate = 48000;
    private const int Frame = 960;
    private const int Channels = 2;

    /// <summary>Each packet behind its length in two bytes. Of a wave that was read they lie in its bank's bytes.</summary>
    private ReadOnlyMemory<byte> m_packets;
    private int m_skip,
        m_packet_count;

    /// <summary>In samples (left and right together count as one).</summary>
    public int Length { get; private set; }

    /// <summary>What lies before the beginning of a loop is its end: <paramref name="isLoop"/> lets the coder hear it.</summary>
    public static SoundWave Encode(ReadOnlySpan<float> left, ReadOnlySpan<float> right, int bitrate, bool isLoop = false)
    {
        int length = left.Length,
            lead = isLoop ? Math.Min(length, Frame * 5) : 0;
        using IOpusEncoder encoder = OpusCodecFactory.CreateEncoder(Rate, Channels, OpusApplication.OPUS_APPLICATION_AUDIO);
        encoder.Bitrate = bitrate;
        encoder.Complexity = 10;
        encoder.UseVBR = true;
        int skip = encoder.Lookahead + lead,
            count = (skip + length + Frame - 1) / Frame;
        var packets = new MemoryStream();
        using var writer = new BinaryWriter(packets);
        float[] frame = new float[Frame * Channels];
        byte[] packet = new byte[4000];
        for (int i = 0; i < count; i++)
        {
            for (int s = 0; s < Frame; s++)
            {
                int at = i * Frame + s - lead;
                if (isLoop)
                    at = (at + length) % length;
                bool inside = at >= 0 && at < length;
                frame[s * 2] = inside ? left[at] : 0;
                frame[s * 2 + 1] = inside ? right[at] : 0;
            }
            int size = encoder.Encode(frame, Frame, packet, packet.Length);
            writer.Write((ushort)size);
            writer.Write(packet, 0, size);
        }
        return new SoundWave
        {
            m_packets = packets.ToArray(),
            m_packet_count = count,
            m_skip = skip,
            Length = length,
        };
    }

    /// <summary>The whole wave, left and right by turns.</summary>
    public float[] Decode()
    {
        float[] samples = new float[Length * Channels];
        using var reader = new Reader(this);
        reader.Read(samples);
        return samples;
    }

    internal void Write(BinaryWriter w)
    {
        w.Write(Length);
        w.Write(m_skip);
        w.Write(m_packet_count);
        w.Write(m_packets.Span);
    }

    /// <param name="bytes">What the reader reads.</param>
    internal static SoundWave Read(BinaryReader r, byte[] bytes)
    {
        var wave = new SoundWave
        {
            Length = r.ReadInt32(),
            m_skip = r.ReadInt32(),
            m_packet_count = r.ReadInt32(),
        };
        int start = (int)r.BaseStream.Position,
            end = start;
        for (int i = 0; i < wave.m_packet_count; i++)
            if (end + 2 > bytes.Length || (end += 2 + ReadUInt16LittleEndian(bytes.AsSpan(end))) > bytes.Length)
                throw new EndOfStreamException("a wave is cut short");
        wave.m_packets = bytes.AsMemory(start..end);
        r.BaseStream.Position = end;
        return wave;
    }

    /// <summary>Decodes from the beginning on, as much as is asked for: music is never in memory as a whole.</summary>
    public sealed class Reader(SoundWave wave) : IDisposable
    {
        private readonly IOpusDecoder m_decoder = OpusCodecFactory.CreateDecoder(Rate, Channels);
        private readonly float[] m_frame = new float[Frame * Channels];
        private ReadOnlyMemory<byte> m_left = wave.m_packets;
        private int m_used = Frame * Channels,
            m_skip = wave.m_skip * Channels;

        /// <summary>Fills the buffer; silence behind the end.</summary>
        public void Read(Span<float> samples)
        {
            while (!samples.IsEmpty)
            {
                if (m_used == m_frame.Length)
                {
                    if (m_left.IsEmpty)
                    {
                        samples.Clear();
                        return;
                    }
                    int size = ReadUInt16LittleEndian(m_left.Span);
                    m_decoder.Decode(m_left.Span.Slice(2, size), m_frame, Frame);
                    m_left = m_left[(2 + size)..];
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
