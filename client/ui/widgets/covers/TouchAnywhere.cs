namespace Tavrin.Client.Ui;

/// <summary>Touches that meet no key are one, too: for windows that are only there to be read.</summary>
public sealed class TouchAnywhere : Component, IPointerClick
{
    /// <summary>Canvas units from which a finger swipes.</summary>
    private const float SWIPE = 40;
    private Action? m_on_touched;

    public static void Add(GameObject window, Action on_touched) => window.GetOrAddComponent<TouchAnywhere>().m_on_touched = on_touched;

    public void OnPointerClick(PointerEvent e)
    {
        float scale = GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;
        if ((e.Position - e.PressPosition).Length() < SWIPE * scale && ButtonEx.TakeClick())
            m_on_touched?.Invoke();
    }
}
