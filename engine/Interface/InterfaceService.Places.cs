using System.Numerics;

namespace Tavrin.Engine;

public sealed partial class InterfaceService
{
    /// <summary>Where a rectangle lies in the window, in pixels from the bottom left. Canvas roots stand at the origin.</summary>
    public Rect ScreenPlace(RectTransform node)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        node.GetWorldCorners(corners);
        Vector3 low = corners[0], high = corners[0];
        foreach (Vector3 c in corners) { low = Vector3.Min(low, c); high = Vector3.Max(high, c); }
        float scale = node.GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;
        Vector2 middle = App.Current.Window.Size / 2;
        return Rect.FromMinMax(middle + new Vector2(low.X, low.Y) * scale, middle + new Vector2(high.X, high.Y) * scale);
    }
}
