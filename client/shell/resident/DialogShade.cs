namespace Tavrin.Client.Shell;

/// <summary>
/// The dark behind windows. It stands from one window to the next and until what a window has asked for is there, so that the screen below
/// doesn't light up for a moment in between.
/// </summary>
[Order(1000)]
public sealed class DialogShade : Component
{
    /// <summary>Of the dark that each window brings along.</summary>
    private const float DARKNESS = 0.74f;
    private const float FADE_SECONDS = 0.15f,
        LONGEST_SECONDS = 2,
        SECONDS_TO_COVER = 0.25f;
    private const int CALM_FRAMES = 3;
    private const TouchCover.LockFactor BUSY =
        TouchCover.LockFactor.SceneLoading | TouchCover.LockFactor.SceneClosing | TouchCover.LockFactor.ServerResponse;

    private static DialogShade? s_instance;

    [SceneData]
    private Image m_shade = null!;
    private float m_seen,
        m_dark,
        m_rises_to;
    private bool m_is_moving;
    private int m_calm_frames;
    private double m_since,
        m_awaits_until,
        m_uncovered;

    /// <summary>The screen is still dark after its last window.</summary>
    public static bool IsSeen => s_instance.OrNull() is { m_shade.Enabled: true };

    protected override void OnCreated()
    {
        s_instance = this;
        GetComponent<Canvas>()!.SortingOrder = (int)SceneManifest.CanvasSortingOrderDefine.Dialog - 1;
        m_shade.Enabled = false;
    }

    /// <summary>A window tells this in each frame.</summary>
    /// <param name="alpha">How much of its own dark is seen.</param>
    /// <param name="is_moving">It opens or closes.</param>
    public static void Tell(float alpha, bool is_moving)
    {
        if (s_instance.OrNull() is not { } shade)
            return;
        shade.m_seen = Math.Max(shade.m_seen, Math.Min(1, alpha / DARKNESS));
        shade.m_is_moving |= is_moving;
    }

    /// <summary>It grows dark now for a window that comes when something else has gone.</summary>
    public static void Rise(float alpha = DARKNESS)
    {
        if (s_instance.OrNull() is { } shade)
            shade.m_rises_to = alpha / DARKNESS;
    }

    /// <summary>What is dark stays so for a moment: a window comes that is still laid out.</summary>
    public static void Await()
    {
        const double SECONDS_TO_LAY_OUT = 0.3;
        if (s_instance.OrNull() is { } shade)
            shade.m_awaits_until = App.Current.Clock.UnscaledTime + SECONDS_TO_LAY_OUT;
    }

    /// <summary>A panel with the same dark behind it goes now, or is about to come back.</summary>
    public static void Stay()
    {
        if (s_instance.OrNull() is { } shade)
            (shade.m_dark, shade.m_since, shade.m_calm_frames) = (1, App.Current.Clock.UnscaledTime, 0);
    }

    /// <summary>Before a picture of the screen is taken, or when another dark takes over.</summary>
    public static void Lift()
    {
        if (s_instance.OrNull() is { } shade)
            (shade.m_dark, shade.m_rises_to, shade.m_shade.Enabled) = (0, 0, false);
    }

    protected override void OnLateUpdate()
    {
        double now = App.Current.Clock.UnscaledTime;
        if (!SceneStock.Contains(SceneID.FaderScene))
            m_uncovered = now;
        bool is_covered = now - m_uncovered > SECONDS_TO_COVER; // nobody sees it go, and what comes begins without it
        if (StandingPicture.IsRaceSeen)
            (m_since, m_calm_frames, m_uncovered) = (now, 0, now); // it is the ground of the next window
        else if (m_dark < m_rises_to)
        {
            (m_dark, m_since, m_calm_frames) = (Math.Min(m_rises_to, m_dark + App.Current.Clock.UnscaledDelta / FADE_SECONDS), now, 0);
            if (m_dark >= m_rises_to)
                m_rises_to = 0;
        }
        else if (m_seen >= m_dark || is_covered)
            (m_dark, m_since, m_calm_frames) = (m_seen, now, 0);
        else
        {
            bool is_awaited =
                m_is_moving || now < m_awaits_until || TouchCover.Instance is { } cover && (cover.IsLockedBy(BUSY) || cover.IsSceneAwaited);
            m_calm_frames = is_awaited ? 0 : m_calm_frames + 1;
            if (m_calm_frames > CALM_FRAMES || now - m_since > LONGEST_SECONDS)
                m_dark = Math.Max(m_seen, m_dark - App.Current.Clock.UnscaledDelta / FADE_SECONDS);
        }
        m_shade.Alpha = 1 - (1 - DARKNESS * m_dark) / (1 - DARKNESS * m_seen); // with the window's own dark it makes the whole
        m_shade.Enabled = m_dark > m_seen;
        (m_seen, m_is_moving) = (0, false);
    }
}
