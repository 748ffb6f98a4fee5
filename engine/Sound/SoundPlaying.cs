namespace Tavrin.Engine;

public enum SoundStatus
{
    Playing,
    Paused,
    Ended,
}

/// <summary>One sounding cue.</summary>
public sealed class SoundPlaying
{
    private const float LoopFadeIn = 0.03f,
        LoopFadeOut = 0.08f;

    private readonly Lock m_lock;
    private readonly LayerSource m_layers = new();
    private readonly Dictionary<int, float> m_controls = [];
    private SoundSource? m_source;
    private SoundMixer.Sheet? m_sheet;
    private float m_fade,
        m_fade_step,
        m_gain,
        m_presence = 1; // falls to nothing when it is paused, so that no wave is cut
    private bool m_is_paused,
        m_is_ended = true;

    /// <summary>Over before it began, as a missing sound or one too many stays.</summary>
    internal SoundPlaying(Lock mixer) => m_lock = mixer;

    internal void Begin(
        SoundMixer.Sheet sheet,
        SoundCue cue,
        SoundMixer.CategoryState category,
        SoundStart start,
        float pitch,
        bool isHeard
    )
    {
        m_sheet = sheet;
        Cue = cue;
        Category = category;
        m_is_ended = false;
        m_is_paused = false;
        m_presence = 1;
        IsStopping = false;
        m_fade = 1;
        m_fade_step = 0;
        m_gain = 0;
        PitchCents = 0;
        Pan = 0;
        m_controls.Clear();
        Volume = start.Volume == 0 && start == default ? 1 : start.Volume;
        Priority = start.Priority;
        m_source = cue.Blocks.Count > 0 ? new MusicSource(sheet.Bank, cue, start.Block, isHeard) : m_layers.Begin(sheet, cue, start, pitch);
        float fade = Math.Max(start.FadeInSeconds, cue.IsLoop ? LoopFadeIn : 0);
        if (fade > 0)
        {
            m_fade = 0;
            m_fade_step = 1 / (fade * SoundWave.Rate);
        }
    }

    internal SoundCue Cue { get; private set; } = null!;
    internal SoundMixer.CategoryState Category { get; private set; } = null!;
    internal bool IsStopping { get; private set; }
    internal float Priority { get; private set; }

    public SoundStatus Status =>
        m_is_ended ? SoundStatus.Ended
        : m_is_paused ? SoundStatus.Paused
        : SoundStatus.Playing;
    public bool IsEnded => m_is_ended;

    /// <summary>Still becomes louder, or softer until it ends.</summary>
    public bool IsFading => !m_is_ended && (m_fade_step < 0 || m_fade < 1);
    public float Seconds => m_source?.Seconds ?? 0;
    public float Volume { get; set; } = 1;
    public float PitchCents { get; set; }

    /// <summary>-1 left to 1 right.</summary>
    public float Pan { get; set; }

    /// <summary>Music: the block that sounds now.</summary>
    public int Block => (m_source as MusicSource)?.Block ?? 0;

    /// <summary>Music: goes on with this block, as soon as the piece allows it.</summary>
    public void SetNextBlock(int block)
    {
        lock (m_lock)
            (m_source as MusicSource)?.SetNext(block);
    }

    /// <summary>A named value 0..1 that the cue's curves follow.</summary>
    public void SetControl(string name, float value)
    {
        if (m_sheet is null)
            return;
        // Told every frame by all machines: nothing here may leave something to collect.
        foreach (SoundControl control in m_sheet.Bank.Controls)
            if (control.Name == name)
                lock (m_lock)
                    m_controls[control.Id] = value;
    }

    public void Pause(bool paused)
    {
        lock (m_lock)
        {
            m_is_paused = paused;
            if (paused && m_gain == 0)
                m_presence = 0; // there is nothing to fade yet
        }
    }

    public void Stop(float fadeSeconds = 0)
    {
        lock (m_lock)
        {
            if (m_is_ended)
                return;
            IsStopping = true;
            // Even a sound that ends at once must not click.
            m_fade_step = -1 / (Math.Max(fadeSeconds, Cue.IsLoop ? LoopFadeOut : 0.005f) * SoundWave.Rate);
            if (m_is_paused && m_presence <= 0)
                m_is_ended = true;
        }
    }

    /// <summary>The sum of the curves for a layer.</summary>
    internal float Curve(SoundCurveTarget target, string layer, float none = 0)
    {
        float sum = none;
        foreach (List<SoundCurve> curves in (ReadOnlySpan<List<SoundCurve>>)[m_sheet!.Bank.Curves, Cue.Curves])
        foreach (SoundCurve curve in curves)
        {
            if (curve.Target != target || (curve.Layer.Length > 0 && curve.Layer != layer))
                continue;
            float value = curve.At(Control(curve.Control));
            sum = target == SoundCurveTarget.LowPass ? Math.Min(sum, value) : sum + value;
        }
        return sum;
    }

    private float Control(int id)
    {
        if (m_controls.TryGetValue(id, out float value))
            return value;
        foreach (SoundControl control in m_sheet!.Bank.Controls)
            if (control.Id == id)
                return control.Start;
        return 0;
    }

    /// <summary>Runs so many samples on; adds them to the output if there is one.</summary>
    internal void Run(Span<float> output, int count)
    {
        if (m_is_ended)
            return;
        if (m_is_paused && m_presence <= 0)
        {
            m_is_ended = IsStopping;
            return;
        }
        float gain = m_fade * m_presence * Volume * Category.Gain * SoundMixer.Decibels(Cue.Gain);
        m_fade = Math.Clamp(m_fade + m_fade_step * count, 0, 1);
        m_presence = Math.Clamp(m_presence + count / (float)SoundWave.Rate / (m_is_paused ? -LoopFadeOut : LoopFadeIn), 0, 1);
        float next = m_fade * m_presence * Volume * Category.Gain * SoundMixer.Decibels(Cue.Gain);
        bool goesOn = m_source!.Run(this, output, count, m_gain == 0 ? gain : m_gain, next);
        m_gain = next;
        if (!goesOn || (m_fade_step < 0 && m_fade <= 0))
            m_is_ended = true;
    }
}

/// <summary>Where a playing's samples come from.</summary>
internal abstract class SoundSource
{
    public abstract float Seconds { get; }

    /// <summary>Adds samples whose level glides from one gain to another. False when it is over.</summary>
    public abstract bool Run(SoundPlaying playing, Span<float> output, int count, float from, float to);
}
