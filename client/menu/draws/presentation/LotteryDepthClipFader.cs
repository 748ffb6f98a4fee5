/*
 * Fades the alpha of a DepthColorClipCommand found among its children towards a target, frame by
 * frame. Begin stores a closure in m_update, which OnUpdate runs until the time is up; then the
 * component switches itself off. A new fade replaces a running one, and Clear drops it and
 * restores the first alpha.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>Darkens all that lies behind the machines, and lifts it again.</summary>
public sealed class LotteryDepthClipFader : Component
{
    [SceneData]
    private float m_target_alpha = 0.5f;
    private DepthColorClipCommand? m_color_clip;
    private Action? m_update;
    private float m_fade_duration,
        m_elapsed,
        m_start_alpha,
        m_initial_alpha;

    private DepthColorClipCommand? ColorClip =>
        m_color_clip.OrNull() ?? (m_color_clip = GetComponentInChildren<DepthColorClipCommand>(includeInactive: true));

    /// <summary>Clips switch it on.</summary>
    protected override void OnCreated()
    {
        // Has to be read before Clear, which writes it back.
        m_initial_alpha = ColorClip?.EffectColor.A ?? 0;
        Clear();
    }

    protected override void OnUpdate() => m_update?.Invoke();

    public void StartClipFade(float duration) => Begin(duration, m_target_alpha, is_on: true);

    public void StopClipFade(float duration) => Begin(duration, 0, is_on: false);

    public void Clear()
    {
        if (ColorClip is { } clip)
        {
            clip.EffectColor = clip.EffectColor.WithAlpha(m_initial_alpha);
            clip.Enabled = false;
        }
        m_update = null;
        Enabled = false;
    }

    private void Begin(float duration, float target, bool is_on)
    {
        Enabled = ColorClip is not null;
        if (ColorClip is not { } clip)
            return;
        if (is_on)
            clip.Enabled = true;
        m_fade_duration = duration;
        m_elapsed = 0;
        // Starts from the present alpha, so a turn midway makes no jump: rising from 0 to 0.5 over
        // 2 s, it stands at 0.25 after 1 s, and a stop then sinks from 0.25.
        m_start_alpha = clip.EffectColor.A;
        m_update = () =>
        {
            m_elapsed += App.Current.Clock.Delta;
            bool is_over = m_elapsed >= m_fade_duration;
            // A duration of 0 is over at the first update, so the division isn't reached.
            clip.EffectColor = clip.EffectColor.WithAlpha(
                is_over ? target : m_start_alpha + (target - m_start_alpha) * m_elapsed / m_fade_duration
            );
            if (!is_over)
                return;
            m_update = null;
            Enabled = false;
            // The darkening is switched off only once it has faded out.
            if (!is_on)
                clip.Enabled = false;
        };
    }
}
