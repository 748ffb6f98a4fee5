using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>What elements that must reach the edges of the canvas undo on their way up to it.</summary>
internal static class CanvasWay
{
    public static RectTransform? CanvasOf(Component of) => of.GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.RectTransform;

    /// <summary>The nodes between an element and its canvas, nearest first.</summary>
    public static IEnumerable<RectTransform> Between(RectTransform target, RectTransform? canvas)
    {
        for (Transform? at = target.Parent; at is RectTransform node && !ReferenceEquals(node, canvas); at = at.Parent)
            yield return node;
    }

    /// <summary>Offsets that stretch an element over the whole canvas, whatever its parents are inset by.</summary>
    public static (Vector2 lower, Vector2 upper) StretchOffsets(RectTransform target, RectTransform? canvas, Vector2 size)
    {
        Vector2 lower = Vector2.Zero,
            upper = Vector2.Zero;
        foreach (RectTransform node in Between(target, canvas))
        {
            if (node.AnchorMin == node.Pivot || node.AnchorMax == node.Pivot)
                continue;
            lower -= size * node.AnchorMin + node.OffsetMin;
            upper += size * (Vector2.One - node.AnchorMax) - node.OffsetMax;
        }
        return (lower, upper);
    }

    /// <summary>1 divided by all scales on the way.</summary>
    public static Vector3 InverseScale(RectTransform target, RectTransform? canvas)
    {
        Vector3 scale = Vector3.One;
        foreach (RectTransform node in Between(target, canvas))
            scale /= new Vector3(Usable(node.LocalScale.X), Usable(node.LocalScale.Y), Usable(node.LocalScale.Z));
        return scale;

        static float Usable(float value) => value == 0 ? 1 : value;
    }
}
