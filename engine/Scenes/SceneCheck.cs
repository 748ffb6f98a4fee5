namespace Tavrin.Engine;

/// <summary>Collects what doesn't fit between scenes and classes while templates are built. Off in the game.</summary>
public static class SceneCheck
{
    private static SortedSet<(string place, string message)>? s_found;
    private static readonly HashSet<(int, string)> s_bound = [];
    private static readonly HashSet<(Type, string)> s_called = [];

    /// <summary>Builds every scene and widget of the built-in packs and answers the problems, by file and line.</summary>
    public static IReadOnlyCollection<(string place, string message)> Run()
    {
        s_found = [];
        var carried = new HashSet<Type>();
        foreach (AssetEntry entry in App.Current.Assets.BuiltIn.Where(e => e.Kind == "nodes" && !e.Path.StartsWith("Views/", StringComparison.Ordinal)).ToArray())
            if (App.Current.Assets.Load<NodeTemplate>(entry.Path) is { } template)
                foreach (Component component in template.Root.GetComponentsInChildren<Component>(true)) carried.Add(component.GetType());
        IReadOnlyCollection<(string, string)> found = s_found;
        s_found = null;
        return found;
    }

    internal static void Report(string place, string message, bool counts = true) { if (counts) s_found?.Add((place, message)); }
    internal static void Bound(Component component, SceneField field) { if (s_found is not null) s_bound.Add((component.InstanceId, field.Name)); }
    internal static void Called(Component component, string method) { if (s_found is not null) s_called.Add((component.GetType(), method)); }

    /// <summary>Fields that must be filled and are not.</summary>
    internal static void Look(Component component)
    {
        if (s_found is null) return;
        foreach (SceneField field in ComponentType.Of(component.GetType()).SceneFields)
        {
            if (!typeof(EngineObject).IsAssignableFrom(field.Type) || field.Get(component) is not null) continue;
            if (field.MayBeMissing) continue;
            Report(component.Transform.Path.Split('/')[0], $"{component.GetType().Name}.{field.Name} has no node (at {component.Transform.Path})");
        }
    }
}
