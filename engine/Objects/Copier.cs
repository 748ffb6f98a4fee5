/*
 * Clones a GameObject and all below it in passes. CopyTree builds the nodes and bare components
 * without hooks and records each original with its twin in a map. CopyFields and CopyValue then
 * fill the scene-data fields and use the map to turn references to the new tree; the tree must be
 * complete by then, as a field may point to a part built later. Placement under the parent
 * follows, and RunHooks comes last.
 */
using System.Collections;

namespace Tavrin.Engine;

/// <summary>Copies object trees. Fields marked as scene data are taken over, references inside the tree point into the copy, run-time state
/// starts fresh.</summary>
internal static class Copier
{
    public static T Instantiate<T>(T original, Transform? parent, bool keepWorldPlacement)
        where T : EngineObject
    {
        if (original is null || original.IsDestroyed)
            throw new ArgumentException("there is nothing to copy: the original is missing or destroyed");
        GameObject source = original switch
        {
            GameObject o => o,
            Component c => c.GameObject,
            _ => throw new ArgumentException($"a {original.GetType().Name} can't be instantiated"),
        };
        // By reference, because EngineObject.Equals calls any two destroyed objects equal.
        var map = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var components = new List<(Component from, Component to)>();
        GameObject copy = CopyTree(source, App.Current.Scenes.Target, map, components);
        foreach ((Component from, Component to) in components)
            CopyFields(from, to, map);
        // Without a live parent the copy stays a root of the target scene, where the GameObject
        // constructor put it.
        if (parent is not null && !parent.IsDestroyed)
            PlaceBelow(copy.Transform, parent, keepWorldPlacement);
        RunHooks(copy, components);
        // For a component this is its twin on the copy, though the whole GameObject was copied.
        return (T)map[original];
    }

    /// <summary>Hooks of a tree that was put together silently: all created hooks first, then the enable hooks, both from the top
    /// down.</summary>
    public static void RunHooks(GameObject root, List<(Component from, Component to)> components)
    {
        if (root.IsTemplate)
            return;
        // CopyTree left the tree inactive. The flags are set throughout before the first hook
        // runs, so that hooks don't meet nodes still waiting for theirs.
        root.AdoptActive(root.Transform.Parent is null || root.Transform.Parent.GameObject.ActiveInHierarchy);
        foreach ((_, Component to) in components)
            to.RunCreated();
        // A created hook may have destroyed components of the tree.
        foreach ((_, Component to) in components)
            if (!to.IsDestroyed)
                to.RefreshEnabled();
    }

    private static void PlaceBelow(Transform copy, Transform parent, bool keepWorldPlacement)
    {
        if (keepWorldPlacement)
            copy.SetParent(parent);
        else
            parent.AddChildSilently(copy);
    }

    private static GameObject CopyTree(
        GameObject source,
        Scene scene,
        Dictionary<object, object> map,
        List<(Component, Component)> components
    )
    {
        var copy = new GameObject(source.Name, source.Transform is RectTransform, scene)
        {
            Tag = source.Tag,
            Layer = source.Layer,
            IsStatic = source.IsStatic,
        };
        copy.SetActiveFlagOnly(source.ActiveSelf);
        // The constructor has set a live object active. Kept inactive until RunHooks, the
        // half-built copy makes RectTransform.InvalidateRect stop before it reports sizes or runs
        // rect hooks.
        copy.AdoptActive(false);
        copy.Transform.CopyPlacementFrom(source.Transform);
        map[source] = copy;
        map[source.Transform] = copy.Transform;
        components.Add((source.Transform, copy.Transform));
        foreach (Component component in source.Components)
        {
            // The constructor has already made the Transform. A destroyed component gets no twin,
            // so a field pointing to it keeps the old reference, which still equals null.
            if (component is Transform || component.IsDestroyed)
                continue;
            Component twin = copy.AttachWithoutHooks(component.GetType());
            twin.SetEnabledFlagOnly(component.Enabled);
            map[component] = twin;
            components.Add((component, twin));
        }
        for (int i = 0; i < source.Transform.ChildCount; i++)
        {
            GameObject child = source.Transform.GetChild(i).GameObject;
            if (!child.IsDestroyed)
                copy.Transform.AddChildSilently(CopyTree(child, scene, map, components).Transform);
        }
        return copy;
    }

    private static void CopyFields(object from, object to, Dictionary<object, object> map)
    {
        IReadOnlyList<SceneField> fields = from is Component ? ComponentType.Of(from.GetType()).SceneFields : PlainFields(from.GetType());
        for (int i = 0; i < fields.Count; i++)
            fields[i].Set(to, CopyValue(fields[i].Get(from), map));
    }

    private static object? CopyValue(object? value, Dictionary<object, object> map)
    {
        if (value is null || value is string || value.GetType().IsPrimitive)
            return value;
        // Must come before the cases below: it turns references inside the tree to their twins,
        // lets two fields that share a list share its copy too, and ends cycles.
        if (map.TryGetValue(value, out object? known))
            return known;
        switch (value)
        {
            case EngineObject:
                return value; // outside the tree, or an asset: shared
            case Delegate:
                return value;
            case Array array:
                if (array.GetType().GetElementType()!.IsPrimitive)
                    return array.Clone();
                var items = (Array)array.Clone();
                // Entered before the elements are copied, so that an element leading back here
                // finds it.
                map[value] = items;
                for (int i = 0; i < items.Length; i++)
                    items.SetValue(CopyValue(items.GetValue(i), map), i);
                return items;
            case IList list when value.GetType().IsGenericType:
                var copy = (IList)Activator.CreateInstance(value.GetType())!;
                map[value] = copy;
                foreach (object? item in list)
                    copy.Add(CopyValue(item, map));
                return copy;
        }
        Type type = value.GetType();
        // The mark isn't inherited here: a subclass of a marked class needs its own, or copy and
        // original share the instance.
        if (type.IsValueType || !type.IsDefined(typeof(SceneDataAttribute), false))
            return value;
        // An EventList, for example, becomes a new one whose Bound holds new BoundCalls, each
        // Target inside the tree turned to its twin; m_listeners isn't scene data and starts
        // empty.
        object twin = Activator.CreateInstance(type, nonPublic: true)!;
        map[value] = twin;
        CopyFields(value, twin, map);
        return twin;
    }

    private static readonly Dictionary<Type, SceneField[]> s_plain = [];

    private static SceneField[] PlainFields(Type type) =>
        s_plain.TryGetValue(type, out SceneField[]? fields) ? fields : s_plain[type] = SceneField.Of(type);
}
