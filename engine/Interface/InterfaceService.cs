using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Layout, touches and text of all canvases.</summary>
public sealed partial class InterfaceService
{
    /// <summary>What takes the keys; pressing it selects it, pressing anything else clears it before scripts update.</summary>
    public GameObject? Selected { get; private set; }
    public void Select(GameObject? target) => Selected = target;

    /// <summary>Switched off, no touch reaches anything.</summary>
    public bool TakesTouches { get; set; } = true;

    /// <summary>All elements under a point of the screen that take touches, topmost first.</summary>
    public void ElementsAt(Vector2 screen, List<Graphic> found) { }

    /// <summary>Lays out now instead of in this frame's pass: everything, or one part.</summary>
    public void LayoutNow(RectTransform? part = null) { }
    public void MarkForLayout(RectTransform part) { }

    /// <summary>Looks up a text id; scenes' texts pass through it. Set by the game.</summary>
    public Func<string, string>? TextOf { get; set; }

    internal void Layout() { }
}
