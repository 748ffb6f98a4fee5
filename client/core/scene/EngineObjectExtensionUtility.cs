namespace Tavrin.Client.Core;

public static class EngineObjectExtensionUtility
{
    public static bool HasComponent<T>(this GameObject target)
        where T : Component => target.GetComponent<T>() != null;

    public static void RemoveComponent<T>(this GameObject target)
        where T : Component => EngineObject.Destroy(target.GetComponent<T>());

    /// <summary>Destroys the direct children that carry such a component; they leave the parent at once.</summary>
    public static void RemoveChildrenHasComponent<T>(this GameObject target)
        where T : Component
    {
        for (int i = target.Transform.ChildCount - 1; i >= 0; i--)
        {
            GameObject child = target.Transform.GetChild(i).GameObject;
            if (!child.HasComponent<T>())
                continue;
            child.Transform.SetParent(null, keepWorldPlacement: false);
            EngineObject.Destroy(child);
        }
    }

    /// <summary>Destroys all direct children; they leave the parent at once.</summary>
    public static void RemoveChildren(this GameObject target) => target.RemoveChildrenHasComponent<Transform>();

    /// <summary>
    /// By name or path: among the children first, then below each child in turn, so that a grandchild below the first child comes
    /// before one below the second.
    /// </summary>
    public static GameObject? FindFirstChild(this GameObject target, string? name)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (target.Transform.Find(name) is { } found)
            return found.GameObject;
        for (int i = 0; i < target.Transform.ChildCount; i++)
        {
            if (target.Transform.GetChild(i).GameObject.FindFirstChild(name) is { } below)
                return below;
        }
        return null;
    }
}
