using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>The upright box around everything drawn below an object. Subtrees with the excluded tag, sparks and trails don't count; the
/// object's own place always does.</summary>
public sealed class HierarchicalAABB : Component
{
    private const string DEFAULT_EXCLUDE_TAG = "ExcludeHierarchicalAABB";

    [SceneData]
    public Color GizmosColor = new(1, 0.5f, 0.5f, 0.5f);
    public Bounds CapsuleBound { get; private set; }

    [SceneData]
    private string m_exclude_tag = DEFAULT_EXCLUDE_TAG;
    public string ExcludeTag
    {
        get => m_exclude_tag;
        set => m_exclude_tag = value;
    }
    public static string DefaultExcludeTag => DEFAULT_EXCLUDE_TAG;

    public void RecalcBoundVolume()
    {
        Vector3 place = Transform.Position;
        Transform.Position = Vector3.Zero;
        Bounds bounds = Grow(default, GameObject, ExcludeTag);
        Transform.Position = place;
        CapsuleBound = bounds with { Center = bounds.Center + place };
    }

    /// <summary>Without <paramref name="is_world"/> the centre is turned into the target's own space; the size stays as measured.</summary>
    public static Bounds CalculateBoundVolume(GameObject? target, bool is_world, string? exclude_tag)
    {
        if (target == null)
            return default;
        Bounds bounds = Grow(new Bounds(target.Transform.Position, Vector3.Zero), target, exclude_tag);
        return is_world ? bounds : bounds with { Center = target.Transform.InverseTransformPoint(bounds.Center) };
    }

    private static Bounds Grow(Bounds bounds, GameObject node, string? exclude_tag)
    {
        if (!string.IsNullOrEmpty(exclude_tag) && node.Tag == exclude_tag)
            return bounds;
        if (node.GetComponent<Renderer>() is { } renderer and not (ParticleEffect or TrailRenderer))
            bounds = bounds.Include(renderer.Bounds);
        foreach (Transform child in node.Transform.Children)
            bounds = Grow(bounds, child.GameObject, exclude_tag);
        return bounds;
    }
}
