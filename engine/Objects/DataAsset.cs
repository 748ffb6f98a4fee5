namespace Tavrin.Engine;

/// <summary>
/// An object without a node, one instance for the whole run, bound by type (by name where several share a type) into the fields of scenes
/// and of one another.
/// Its scene-data fields are filled when it is first used.
/// </summary>
public abstract class DataAsset : EngineObject
{
    private static readonly Dictionary<(Type, string), DataAsset> s_instances = [];

    protected virtual void OnEnabled() { }

    protected virtual void OnDisabled() { }

    public static T Get<T>(string name = "")
        where T : DataAsset => (T)Get(typeof(T), name);

    /// <summary>The one instance; made, bound and enabled on first use.</summary>
    public static DataAsset Get(Type type, string name = "")
    {
        if (s_instances.TryGetValue((type, name), out DataAsset? known))
            return known;
        var made = (DataAsset)Activator.CreateInstance(type, nonPublic: true)!;
        made.Name = name.Length > 0 ? name : type.Name;
        s_instances[(type, name)] = made;
        foreach (SceneField field in SceneField.Of(type))
            if (typeof(DataAsset).IsAssignableFrom(field.Type) && !field.Type.IsAbstract && field.Get(made) is null)
                field.Set(made, Get(field.Type));
        Guard.Run(made.OnEnabled, type.Name);
        return made;
    }

    /// <summary>What is there by now.</summary>
    public static IReadOnlyList<T> All<T>() => [.. s_instances.Values.OfType<T>()];

    /// <summary>Ends all instances: at the end of a run, and between tests.</summary>
    public static void ReleaseAll()
    {
        foreach (DataAsset asset in s_instances.Values.ToArray())
            Guard.Run(asset.OnDisabled, asset.Name);
        s_instances.Clear();
    }
}
