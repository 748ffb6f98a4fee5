/*
 * Plays a cue made of blocks as a chain of overlapping voices. SoundPlaying calls Run chunk by
 * chunk under the mixer's lock; Run cuts the chunk wherever UntilChange puts a change, Add mixes
 * each voice into the piece, and Change picks what begins there. The position counts within the
 * current block's body, while a voice counts down its whole wave, so a tail can outlive its block.
 * The source is over once no voice is left.
 */
namespace Tavrin.Engine;

/// <summary>Blocks of music: at the end of one's body the next begins on that very sample, while the old one rings on.</summary>
internal sealed class MusicSource : SoundSource
{
    private const int ChangeFade = SoundWave.Rate * 12 / 100;
    private readonly SoundBank m_bank;
    private readonly SoundCue m_cue;
    private readonly bool m_is_heard;
    /// <summary>
    /// Holds left and right for one SoundMixer.Chunk, so Run must not be asked for more samples
    /// than that at once.
    /// </summary>
    private readonly float[] m_buffer = new float[SoundMixer.Chunk * 2];
    private readonly List<Voice> m_voices = [];
    private SoundBlock m_block;
    private int? m_wanted;
    private int m_position;
    private long m_played;

    private sealed class Voice(SoundWave wave, bool isHeard)
    {
        public readonly SoundWave.Reader? Reader = isHeard ? new SoundWave.Reader(wave) : null;
        /// <summary>
        /// Counts down without a reader, too, so unheard music lasts as long as heard.
        /// </summary>
        public int Left = wave.Length;

        /// <summary>Samples until it has faded out; below 0: it isn't fading.</summary>
        public int Fade = -1;
    }

    public MusicSource(SoundBank bank, SoundCue cue, int block, bool isHeard)
    {
        m_bank = bank;
        m_cue = cue;
        m_is_heard = isHeard;
        m_block = null!;
        Begin(block);
    }

    public override float Seconds => (float)m_played / SoundWave.Rate;

    public int Block => m_block.Number;

    /// <summary>A block that the piece doesn't have changes nothing.</summary>
    public void SetNext(int block)
    {
        // Asking for the current block takes back a request that still waits.
        if (m_cue.Blocks.Exists(one => one.Number == block))
            m_wanted = block == m_block.Number ? null : block;
    }

    public override bool Run(SoundPlaying playing, Span<float> output, int count, float from, float to)
    {
        float slope = (to - from) / count;
        while (count > 0 && m_voices.Count > 0)
        {
            int part = Math.Min(count, UntilChange());
            if (part > 0)
            {
                foreach (Voice voice in m_voices)
                    Add(voice, output, part, from, slope);
                m_voices.RemoveAll(static voice => voice.Left <= 0 || voice.Fade == 0);
                m_position += part;
                m_played += part;
                count -= part;
                // Carries the level on, so that a chunk cut in two still glides as one.
                from += slope * part;
                if (!output.IsEmpty)
                    output = output[(part * 2)..];
            }
            // This comes before the loop looks for voices again: a wave exactly as long as its
            // body is gone by now, and the new block's voice keeps the music alive.
            if (UntilChange() == 0)
                Change();
        }
        return m_voices.Count > 0;
    }

    /// <summary>A block that was asked for begins at the next bar line that allows it, else the body runs to its end.</summary>
    private int UntilChange()
    {
        if (m_position > m_block.Length)
            return int.MaxValue;
        int end = m_block.Length;
        // Rounds up to a multiple of Exit: with Exit 1000, position 2300 gives 3000, so 700
        // samples remain. A position right on a multiple changes at once.
        if (m_wanted is not null && m_cue.Exit > 0)
            end = Math.Min(end, (m_position + m_cue.Exit - 1) / m_cue.Exit * m_cue.Exit);
        return end - m_position;
    }

    private void Change()
    {
        if (m_wanted is { } wanted)
        {
            // Only an early exit fades the old voices; at the end of the body their tails ring out
            // in full.
            if (m_position < m_block.Length)
                foreach (Voice voice in m_voices)
                    voice.Fade = ChangeFade;
            Begin(wanted);
        }
        else if (m_block.Next >= 0)
            Begin(m_block.Next);
        else
            m_position = m_block.Length + 1; // only the tail is left
    }

    private void Begin(int number)
    {
        // An unknown number falls back to the lowest one. The cue must have a block, which
        // SoundPlaying checks before it makes this source.
        m_block = m_cue.Blocks.Find(block => block.Number == number) ?? m_cue.Blocks.MinBy(static block => block.Number)!;
        m_wanted = null;
        m_position = 0;
        m_voices.Add(new Voice(m_bank.Waves[m_block.Wave], m_is_heard));
    }

    private void Add(Voice voice, Span<float> output, int count, float from, float slope)
    {
        voice.Left -= count;
        int fade = voice.Fade;
        if (fade > 0)
            voice.Fade = Math.Max(0, fade - count);
        if (output.IsEmpty || voice.Reader is null)
            return;
        Span<float> samples = m_buffer.AsSpan(0, count * 2);
        voice.Reader.Read(samples);
        for (int i = 0; i < count; i++)
        {
            float gain = from + slope * i;
            if (fade >= 0)
                gain *= Math.Max(0, fade - i) / (float)ChangeFade;
            output[i * 2] += samples[i * 2] * gain;
            output[i * 2 + 1] += samples[i * 2 + 1] * gain;
        }
    }
}
