namespace Tavrin.Client.Ui;

/// <summary>Touches that meet no key are one, too: for windows that are only there to be read.</summary>
public sealed class TouchAnywhere : Component, IPointerClick
{
    /// <summary>Canvas units from which a finger swipes.</summary>
    private const float SWIPE = 40;

    /// <summary>Whoever taps quickly through what comes after a race still sees what each window tells.</summary>
    private const double SECONDS_TO_READ = 0.9;
    private Action? m_on_touched;
    private double m_shown_since = App.Current.Clock.UnscaledTime;

    public static void Add(GameObject window, Action on_touched) => window.GetOrAddComponent<TouchAnywhere>().m_on_touched = on_touched;

    public void OnPointerClick(PointerEvent e)
    {
        float scale = GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;
        double now = App.Current.Clock.UnscaledTime;
        if (
            now - m_shown_since < SECONDS_TO_READ
            || (e.Position - e.PressPosition).Length() >= SWIPE * scale
            || !ButtonEx.TakeClick(e.DownFrame)
        )
            return;
        m_shown_since = now; // the next page
        m_on_touched?.Invoke();
    }
}
