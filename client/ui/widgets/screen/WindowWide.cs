using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Reaches for the sides of a window whose canvas is a column in its middle: what stands at the column's edges then leaves the
/// middle to the picture.</summary>
public sealed class WindowWide : Component
{
    /// <summary>Of the window's height: nobody looks for keys at the ends of a very wide one.</summary>
    [SceneData]
    private float m_widest = 2;

    private float m_more;

    protected override void OnCreated() => GameObject.AddComponent<Roams>();

    protected override void OnEnabled() => Fit();

    protected override void OnUpdate() => Fit();

    private void Fit()
    {
        if (RectTransform is not { } node || GameObject.GetComponentInParent<Canvas>(includeInactive: true) is not { } canvas)
            return;
        Vector2 window = canvas.WindowSize;
        float more = Math.Max(0, Math.Min(window.X, window.Y * m_widest) - canvas.ReferenceSize.X);
        if (more == m_more)
            return;
        node.SizeDelta += new Vector2(more - m_more, 0);
        m_more = more;
    }
}
