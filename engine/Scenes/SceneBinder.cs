/*
 * Connects a tree of built nodes with the notes written for them, by setting fields and adding
 * bound calls through reflection. Bind first walks the tree with BindBelow, which carries a list
 * of the components above and hands each note to BindName, SetField or BindEvent. Values for
 * arrays and lists are gathered in m_many and set once the walk is done. FillRest comes last,
 * because it fills only what is still null and then lets SceneCheck look for gaps. Misfits go to
 * SceneCheck.Report and don't stop the binding.
 */
using System.Collections;
using System.Reflection;

namespace Tavrin.Engine;

/// <summary>
/// Resolves what scenes say by name: a named node fills the field of that name in the nearest class above it, an event calls the
/// nearest class that has the method. Fields that nothing names take a component of their own node, or the one data asset of their type.
/// </summary>
internal sealed class SceneBinder(AssetSource assets)
{
    /// <summary>On a node that stands several times in pictures and once in the game.</summary>
    private const string CopiesNote = "copies";
    /// <summary>
    /// Keyed by component and field, since several nodes may name the same array. Entries stay
    /// after Bind, so use a new binder for each tree.
    /// </summary>
    private readonly Dictionary<(Component, SceneField), List<object>> m_many = [];

    public void Bind(GameObject root, NodeData data)
    {
        BindBelow(root, data, []);
        // Only now is the number of items known, which an array needs when it is made. Items keep
        // the order in which the walk met their nodes.
        foreach (((Component owner, SceneField field), List<object> values) in m_many)
            field.Set(owner, MakeList(field.Type, values));
        FillRest(root);
    }

    /// <param name="above">Components of the nodes above, nearest last.</param>
    private void BindBelow(GameObject node, NodeData data, List<Component> above)
    {
        foreach (SceneNote note in data.Notes) // names look above this node, so before its own classes join
            if (note.Name == "name")
                BindName(node, note, above, data.Notes.Exists(n => n.Name == CopiesNote));
        // The list is shared by the whole walk. With 3 components above and 2 here, the children
        // see 5, and the cut at the end leaves 3 again for the siblings; a button that BindEvent
        // adds goes with it.
        int count = above.Count;
        foreach (Component component in node.ComponentList.ToArray())
            if (component is not Tavrin.Engine.Transform)
                above.Add(component);
        foreach (SceneNote note in data.Notes)
        {
            if (note.Name == "script")
                SceneCheck.CheckClasses(note);
            if (note.Name is "script" or "at")
                SceneCheck.Stands(node, note);
            if (note.Name is "name" or "script" or "at" or CopiesNote)
                continue;
            // The prefix alone decides: "m_" means a field of a component on this node, any other
            // name an event.
            if (note.Name.StartsWith("m_", StringComparison.Ordinal))
                SetField(node, note);
            else
                BindEvent(node, note, above);
        }
        // Children are matched by position, so nothing may add, remove or reorder child nodes
        // between building and binding.
        for (int i = 0; i < data.Children.Count; i++)
            BindBelow(node.Transform.GetChild(i).GameObject, data.Children[i], above);
        above.RemoveRange(count, above.Count - count);
    }

    private void BindName(GameObject node, SceneNote note, List<Component> above, bool isShownOften)
    {
        // From the nearest component outwards. The first that has the field settles it, even when
        // the node lacks the wanted part; classes further up aren't tried then.
        for (int i = above.Count - 1; i >= 0; i--)
        {
            if (FieldOf(above[i], note.Value) is not { } field)
                continue;
            // For an array or list the node must provide one item, not the whole list.
            Type wanted = ItemType(field.Type) ?? field.Type;
            if (PartOf(node, wanted) is not { } part)
            {
                SceneCheck.Report(note.Place, $"'{note.Value}' wants a {wanted.Name}, but this node has none");
                return;
            }
            if (ItemType(field.Type) is not null)
            {
                if (!m_many.TryGetValue((above[i], field), out List<object>? list))
                    m_many[(above[i], field)] = list = [];
                list.Add(part);
                if (isShownOften)
                    SceneCheck.Report(
                        note.Place,
                        $"{above[i].GetType().Name}.{note.Value} gets one node: 'copies' counts in pictures only, 'times' in the game too"
                    );
            }
            else if (field.Get(above[i]) is null or EngineObject { IsDestroyed: true })
                field.Set(above[i], part);
            else
                SceneCheck.Report(note.Place, $"{above[i].GetType().Name}.{note.Value} is filled twice, and is no array");
            return;
        }
        // A name on the root has nothing above it and is passed over in silence.
        if (above.Count > 0)
            SceneCheck.Report(note.Place, $"no class above has a field '{note.Value}'");
    }

    private static object? PartOf(GameObject node, Type type)
    {
        if (type == typeof(GameObject))
            return node;
        // Compares the node's own transform with the wanted type, so a node with another kind of
        // transform counts as having none.
        if (typeof(Transform).IsAssignableFrom(type))
            return type.IsInstanceOfType(node.Transform) ? node.Transform : null;
        if (node.GetComponent(type) is { } own)
            return own;
        // The wanted class is missing here. If its attribute names a class that the node does
        // have, it is attached now; otherwise null makes BindName report it.
        return type.GetCustomAttribute<StandsOnAttribute>() is { } stands && node.GetComponent(stands.Type) is not null
            ? node.AttachWithoutHooks(type)
            : null;
    }

    private void SetField(GameObject node, SceneNote note)
    {
        // The first component with the field takes the value; a second one with the same field
        // name gets nothing.
        foreach (Component component in node.ComponentList)
            if (FieldOf(component, note.Name) is { } field)
            {
                // Text that doesn't fit the field is reported with its place, and binding goes on.
                // Other kinds of exception pass through.
                try
                {
                    field.Set(component, SceneText.Convert(note.Value, field.Type, assets));
                }
                catch (Exception e) when (e is FormatException or ArgumentException or InvalidDataException or InvalidCastException)
                {
                    SceneCheck.Report(note.Place, $"{note.Name}=\"{note.Value}\": {e.Message}");
                }
                return;
            }
        // Quiet on nodes that carry only transforms, graphics and layout parts.
        if (node.ComponentList.Exists(c => c is not (Tavrin.Engine.Transform or Graphic or LayoutPart)))
            SceneCheck.Report(note.Place, $"no class on this node has a field '{note.Name}'");
    }

    private void BindEvent(GameObject node, SceneNote note, List<Component> above)
    {
        // "Open(3)" gives the method "Open" and the constant read from "3"; "Open" alone gives no
        // argument, and FindMethod is told which of the two it is.
        int bracket = note.Value.IndexOf('(');
        string method = bracket < 0 ? note.Value : note.Value[..bracket];
        object? argument = bracket < 0 ? null : SceneText.Constant(note.Value[(bracket + 1)..].TrimEnd(')'));
        Component? target = null;
        // The node's own components are in the list by now and come first. Methods declared by
        // Component itself don't count, so the search goes on above.
        for (int i = above.Count - 1; i >= 0 && target is null; i--)
            if (BoundCall.FindMethod(above[i].GetType(), method, argument is not null) is { } m && m.DeclaringType != typeof(Component))
                target = above[i];
        if (target is null)
        {
            // Reported only if a class from outside the engine's assembly is above; with engine
            // classes alone the event is dropped quietly.
            if (above.Exists(c => c.GetType().Assembly != typeof(App).Assembly))
                SceneCheck.Report(note.Place, $"no class above has a method '{method}'");
            return;
        }
        SceneCheck.Called(target, method);
        (Component owner, SceneField field)? place = EventOf(node, note.Name);
        // A node that doesn't raise the event gets a button, if that class is known, and is asked
        // once more. This is how a plain picture becomes clickable.
        if (place is null && ComponentType.Find("Button") is { } button)
        {
            above.Add(node.AttachWithoutHooks(button));
            place = EventOf(node, note.Name);
        }
        if (place is not { } found)
        {
            SceneCheck.Report(note.Place, $"nothing on this node raises '{note.Name}'");
            return;
        }
        object events = found.field.Get(found.owner)!;
        // Read by reflection, as the type of the event list is known only at run time. Bound must
        // therefore stay a public field that holds a List of BoundCall.
        var bound = (List<BoundCall>)events.GetType().GetField(nameof(EventList.Bound))!.GetValue(events)!;
        bound.Add(
            new BoundCall
            {
                Target = target,
                Method = method,
                Argument = argument,
            }
        );
    }

    private static (Component, SceneField)? EventOf(GameObject node, string name)
    {
        foreach (Component component in node.ComponentList)
        foreach (SceneField field in ComponentType.Of(component.GetType()).SceneFields)
            if (field.Field.GetCustomAttribute<SceneEventAttribute>()?.Name == name)
                return (component, field);
        return null;
    }

    /// <summary>
    /// Parents before children. Components of the engine's own assembly are left as they are.
    /// </summary>
    private static void FillRest(GameObject node)
    {
        foreach (Component component in node.ComponentList)
        {
            if (component.GetType().Assembly == typeof(App).Assembly)
                continue;
            foreach (SceneField field in ComponentType.Of(component.GetType()).SceneFields)
            {
                // What a name or note has set is kept; fields of other types, such as arrays and
                // lists, are not touched here.
                if (!typeof(EngineObject).IsAssignableFrom(field.Type) || field.Get(component) is not null)
                    continue;
                if (typeof(DataAsset).IsAssignableFrom(field.Type))
                {
                    if (!field.Type.IsAbstract)
                        field.Set(component, DataAsset.Get(field.Type));
                }
                else if (
                    typeof(Component).IsAssignableFrom(field.Type)
                    && !(field.MayBeMissing && IsContent(field.Type))
                    && node.GetComponent(field.Type) is { } own
                )
                    field.Set(component, own);
            }
            SceneCheck.Look(component);
        }
        for (int i = 0; i < node.Transform.ChildCount; i++)
            FillRest(node.Transform.GetChild(i).GameObject);
    }

    /// <summary>A text, picture, button or place that a screen may lack isn't the one that happens to stand on its own node.</summary>
    private static bool IsContent(Type type) =>
        typeof(Graphic).IsAssignableFrom(type) || typeof(Selectable).IsAssignableFrom(type) || typeof(Transform).IsAssignableFrom(type);

    private static SceneField? FieldOf(Component component, string name)
    {
        IReadOnlyList<SceneField> fields = ComponentType.Of(component.GetType()).SceneFields;
        for (int i = 0; i < fields.Count; i++)
            if (fields[i].Name == name)
                return fields[i];
        return null;
    }

    /// <summary>
    /// Button[] and List&lt;Button&gt; both give Button, a plain Button gives null. An interface
    /// such as IReadOnlyList&lt;Button&gt; isn't an IList, so it counts as a single value.
    /// </summary>
    private static Type? ItemType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? type.GetGenericArguments()[0]
        : null;

    /// <summary>
    /// Builds a new collection that replaces what the field held. A type that is no array needs a
    /// public constructor without parameters.
    /// </summary>
    private static object MakeList(Type type, List<object> values)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, values.Count);
            for (int i = 0; i < values.Count; i++)
                array.SetValue(values[i], i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (object value in values)
            list.Add(value);
        return list;
    }
}

/// <summary>A class that scenes add by themselves to a node with another one, where a field of this class is named after the
/// node.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StandsOnAttribute(Type type) : Attribute
{
    public Type Type { get; } = type;
}
