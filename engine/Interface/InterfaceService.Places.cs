using System.Numerics;

namespace Tavrin.Engine;

public sealed partial class InterfaceService
{
    /// <summary>The rectangle that a node fills, in its own coordinates: with <see cref="Tavrin.Engine.Bleed"/> on to the window's
    /// edge.</summary>
    public Rect DrawnRect(RectTransform node) => node.GameObject.GetComponent<Bleed>() is null ? node.Rect : Bleed(node, node.Rect);

    /// <summary>Where a rectangle lies in the window, in pixels from the bottom left. Canvas roots stand at the origin.</summary>
    public Rect ScreenPlace(RectTransform node)
    {
        Rect place = DrawnRect(node);
        Vector3 low = new(float.MaxValue),
            high = new(float.MinValue);
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = node.TransformPoint(new Vector3((i & 1) == 0 ? place.X : place.XMax, (i & 2) == 0 ? place.Y : place.YMax, 0));
            low = Vector3.Min(low, corner);
            high = Vector3.Max(high, corner);
        }
        float scale = node.GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;
        Vector2 middle = App.Current.Window.Size / 2;
        return Rect.FromMinMax(middle + new Vector2(low.X, low.Y) * scale, middle + new Vector2(high.X, high.Y) * scale);
    }

    /// <summary>Everything that a finger could press now, each with a point of the screen where it would be hit.</summary>
    public void FindPressable(List<(GameObject target, Vector2 at)> found) => FindHit(found, Find<IPointerClick>);

    /// <summary>Everything that a finger would come upon, whether it does something by itself or a script watches it.</summary>
    public void FindTouchable(List<(GameObject target, Vector2 at)> found) => FindHit(found, static top => top);

    private void FindHit(List<(GameObject target, Vector2 at)> found, Func<GameObject?, GameObject?> targetOf)
    {
        var known = new HashSet<GameObject>();
        Vector2 window = App.Current.Window.Size;
        for (int i = m_visible_count - 1; i >= 0; i--)
        {
            Visible v = m_visible[i];
            if (!v.TakesTouches || !v.Graphic.IsActiveAndEnabled || !v.Graphic.TakesTouches || v.Graphic.RectTransform is not { } node)
                continue;
            if (targetOf(v.Graphic.GameObject) is not { } target || known.Contains(target))
                continue;
            Rect place = ScreenPlace(node),
                clip = v.Clip ?? new Rect(0, 0, window.X, window.Y);
            Vector2 low = Vector2.Max(Vector2.Max(place.Min, clip.Min), Vector2.Zero),
                high = Vector2.Min(Vector2.Min(place.Max, clip.Max), window);
            if (low.X >= high.X || low.Y >= high.Y)
                continue;
            foreach (Vector2 share in s_places_to_try)
            {
                Vector2 at = low + (high - low) * share;
                if (!ReferenceEquals(targetOf(TopAt(at)), target))
                    continue;
                known.Add(target);
                found.Add((target, at));
                break;
            }
        }
    }

    /// <summary>All texts that are shown.</summary>
    public void FindLabels(List<Label> found)
    {
        for (int i = 0; i < m_visible_count; i++)
            if (m_visible[i] is { Alpha: > 0.05f, Graphic: Label { IsDestroyed: false } label })
                found.Add(label);
    }

    private static readonly Vector2[] s_places_to_try =
    [
        new(0.5f, 0.5f),
        new(0.2f, 0.5f),
        new(0.8f, 0.5f),
        new(0.5f, 0.15f),
        new(0.5f, 0.85f),
        new(0.1f, 0.1f),
        new(0.9f, 0.9f),
    ];
}
