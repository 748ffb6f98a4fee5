namespace Tavrin.Client.Ui;

/// <summary>Touches that meet no key are one, too: for windows that are only there to be read.</summary>
public sealed class TouchAnywhere : Component, IPointerClick
{
    private Action? m_on_touched;

    public static void Add(GameObject window, Action on_touched) => window.GetOrAddComponent<TouchAnywhere>().m_on_touched = on_touched;

    public void OnPointerClick(PointerEvent e) => m_on_touched?.Invoke();
}
