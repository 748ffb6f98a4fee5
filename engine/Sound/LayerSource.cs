/*
 * Mixes the chosen layers of a cue into an output buffer, chunk by chunk. Begin must come first:
 * it sets the cue and picks the layers. Each Run then moves every layer's volume, pitch, pan and
 * low pass toward what the curves ask, and either lets Add resample the wave into the output or,
 * without an output, only advances the position. Run returns false once no layer has anything left
 * and the cue is no loop.
 */
using System.Runtime.InteropServices;

namespace Tavrin.Engine;

/// <summary>The layers of an effect: they run together, and curves move each by itself.</summary>
internal sealed class LayerSource : SoundSource
{
    /// <summary>
    /// A volume going from 0 to 1 stands at 0.15 after one chunk and at 0.2775 after two.
    /// </summary>
    private const float Smoothing = 0.15f; // of the way in each chunk: about 30 ms
    private readonly List<Layer> m_layers = [];
    private SoundMixer.Sheet m_sheet = null!;
    private SoundCue m_cue = null!;
    private float m_pitch;
    private double m_position;
    private bool m_is_first;

    /// <summary>
    /// A struct held by value in the list, so changes last only when made through a ref, as Run
    /// does.
    /// </summary>
    private struct Layer(SoundLayer data, int length)
    {
        public readonly SoundLayer Data = data;
        public readonly int Length = length;
        /// <summary>
        /// In samples of the wave, with a fraction; below zero the layer still waits for its start.
        /// </summary>
        public double Position;
        public float Volume,
            Pitch,
            Pan,
            LowPass = 20000,
            Left,
            Right;
    }

    public LayerSource Begin(SoundMixer.Sheet sheet, SoundCue cue, SoundStart start, float pitch)
    {
        m_sheet = sheet;
        // Must be set before the layers are chosen, since LabelOf reads it.
        m_cue = cue;
        m_pitch = pitch;
        m_position = 0;
        m_is_first = true;
        m_layers.Clear();
        // A layer that starts at 0.5 s gets position -24000 when the cue starts at 0.
        foreach (SoundLayer layer in cue.Layers)
            if (layer.Selector.Length == 0 || layer.Label == LabelOf(layer.Selector, start.Labels?.GetValueOrDefault(layer.Selector)))
                m_layers.Add(
                    new Layer(layer, sheet.Bank.Waves[layer.Wave].Length) { Position = (start.StartSeconds - layer.Start) * SoundWave.Rate }
                );
        return this;
    }

    /// <summary>The wanted one where the cue has it, else its first.</summary>
    private string? LabelOf(string selector, string? wanted)
    {
        string? first = null;
        foreach (SoundLayer layer in m_cue.Layers)
        {
            if (layer.Selector != selector)
                continue;
            if (layer.Label == wanted)
                return wanted;
            first ??= layer.Label;
        }
        return first;
    }

    /// <summary>
    /// Counts the output since Begin, whatever the pitch or the start offset.
    /// </summary>
    public override float Seconds => (float)(m_position / SoundWave.Rate);

    public override bool Run(SoundPlaying playing, Span<float> output, int count, float from, float to)
    {
        bool goesOn = m_cue.IsLoop; // also a silent one, which only takes others down
        foreach (ref Layer layer in CollectionsMarshal.AsSpan(m_layers))
        {
            float volume = SoundMixer.Decibels(layer.Data.Gain + playing.Curve(SoundCurveTarget.Volume, layer.Data.Name));
            float pitch = m_pitch + playing.PitchCents / 100 + playing.Curve(SoundCurveTarget.Pitch, layer.Data.Name);
            float pan = Math.Clamp(playing.Pan + playing.Curve(SoundCurveTarget.Pan, layer.Data.Name), -1, 1);
            float low = playing.Curve(SoundCurveTarget.LowPass, layer.Data.Name, 20000);
            // The first chunk takes the wanted values at once; gliding there from zero would be
            // heard as a fade-in and a pitch sweep.
            float before = layer.Volume,
                share = m_is_first ? 1 : Smoothing;
            layer.Volume += (volume - layer.Volume) * share;
            layer.Pitch += (pitch - layer.Pitch) * share;
            layer.Pan += (pan - layer.Pan) * share;
            layer.LowPass += (low - layer.LowPass) * share;
            // 12 semitones up give 2 wave samples for each output sample, 12 down give 0.5.
            double step = Math.Pow(2, layer.Pitch / 12);
            // Nothing is decoded for a silent chunk, yet the layers keep their time together.
            if (output.IsEmpty)
                layer.Position += step * count;
            else
                Add(ref layer, output, count, step, from * (m_is_first ? layer.Volume : before), to * layer.Volume);
            if (m_cue.IsLoop)
                layer.Position %= layer.Length;
            goesOn |= layer.Position < layer.Length;
        }
        m_position += count;
        m_is_first = false;
        return goesOn;
    }

    private void Add(ref Layer layer, Span<float> output, int count, double step, float from, float to)
    {
        // Equal power, scaled so that the middle leaves both sides at 1; fully left gives about
        // 1.41 and 0.
        float toLeft = MathF.Sqrt(2) * MathF.Cos((layer.Pan + 1) * MathF.PI / 4);
        float toRight = MathF.Sqrt(2) * MathF.Sin((layer.Pan + 1) * MathF.PI / 4);
        // Share of the way a one-pole filter goes toward each new sample: about 0.12 at 1000 Hz.
        // At 1 the sample passes unchanged.
        float filter = layer.LowPass >= 19000 ? 1 : 1 - MathF.Exp(-MathF.Tau * layer.LowPass / SoundWave.Rate);
        // Decodes ahead to the last sample this chunk can touch, and one more for the
        // interpolation; UpTo stops at the wave's end.
        float[] samples = m_sheet.Waves[layer.Data.Wave].UpTo(Math.Max(0, layer.Position + step * count + 1));
        for (int i = 0; i < count; i++)
        {
            if (layer.Position < 0)
            {
                layer.Position += step;
                continue;
            }
            int at = (int)layer.Position;
            if (at >= layer.Length)
            {
                if (!m_cue.IsLoop)
                    return;
                // Subtracting, not zeroing, keeps the fraction, so the loop stays in time.
                layer.Position -= layer.Length;
                at = (int)layer.Position;
            }
            // The neighbour to blend with: a loop's last sample leads into its first, otherwise it
            // repeats itself.
            int next =
                at + 1 < layer.Length ? at + 1
                : m_cue.IsLoop ? 0
                : at;
            float share = (float)(layer.Position - at),
                gain = from + (to - from) * i / count;
            layer.Left += filter * (samples[at * 2] + (samples[next * 2] - samples[at * 2]) * share - layer.Left);
            layer.Right += filter * (samples[at * 2 + 1] + (samples[next * 2 + 1] - samples[at * 2 + 1]) * share - layer.Right);
            // Adds, because other layers share the buffer.
            output[i * 2] += layer.Left * gain * toLeft;
            output[i * 2 + 1] += layer.Right * gain * toRight;
            layer.Position += step;
        }
    }
}
