/*
 * Builds a tree of game objects from NodeData and keeps it as a pattern for copies. Build works in
 * two passes: BuildNode makes the nodes and components and only collects their field values, then
 * FieldReader converts and sets them, because a value may refer to a node that comes later in the
 * tree. SceneBinder runs last, on the filled tree. FieldReader calls itself for lists and structs
 * and loads assets where a field wants one; a value that fails is logged and the rest goes on.
 */
using System.Collections;

namespace Tavrin.Engine;

/// <summary>A built node tree that is only there to be copied. None of its hooks ever run.</summary>
public sealed class NodeTemplate : EngineObject
{
    private NodeTemplate(GameObject root) => Root = root;

    public GameObject Root { get; }

    public static NodeTemplate Build(NodeData data, AssetSource assets)
    {
        // The place in this list is the number that a NodeRef holds.
        var nodes = new List<GameObject>();
        var fields = new List<(object owner, IReadOnlyList<SceneField> known, List<(string, object?)> values, string where)>();
        GameObject root = BuildNode(data, nodes, fields);
        var reader = new FieldReader(nodes, assets);
        foreach ((object? owner, IReadOnlyList<SceneField>? known, List<(string, object?)>? values, string? where) in fields)
            reader.Fill(owner, known, values, where);
        new SceneBinder(assets).Bind(root, data);
        return new NodeTemplate(root) { Name = data.Name };
    }

    private static GameObject BuildNode(
        NodeData data,
        List<GameObject> nodes,
        List<(object, IReadOnlyList<SceneField>, List<(string, object?)>, string)> fields
    )
    {
        var node = new GameObject(data.Name, data.Rect is not null, App.Current.Scenes.Templates)
        {
            Tag = data.Tag,
            Layer = data.Layer,
            IsStatic = data.IsStatic,
        };
        // Must come before the children are built, so that the numbers run depth first: root 0,
        // its first child 1, that one's child 2, and only then the root's second child 3.
        nodes.Add(node);
        node.SetActiveFlagOnly(data.IsActive);
        if (data.Rect is { } rect && node.RectTransform is { } place)
        {
            place.AnchorMin = rect.AnchorMin;
            place.AnchorMax = rect.AnchorMax;
            place.Pivot = rect.Pivot;
            place.AnchoredPosition = rect.Position;
            place.SizeDelta = rect.Size;
        }
        else
            node.Transform.LocalPosition = data.Position;
        node.Transform.LocalRotation = data.Rotation;
        node.Transform.LocalScale = data.Scale;
        foreach (ComponentData component in data.Components)
        {
            // An unknown class costs only this component and its values. The numbering of nodes
            // isn't touched, since components aren't counted.
            if (ComponentType.Find(component.Type) is not { } type)
            {
                Log.Once(LogLevel.Warning, $"{data.Name}: there is no class '{component.Type}'");
                continue;
            }
            Component made = node.AttachWithoutHooks(type);
            made.SetEnabledFlagOnly(component.IsEnabled);
            fields.Add((made, ComponentType.Of(type).SceneFields, component.Fields, $"{data.Name}: {component.Type}"));
        }
        foreach (NodeData child in data.Children)
            node.Transform.AddChildSilently(BuildNode(child, nodes, fields).Transform);
        return node;
    }

    /// <summary>
    /// The tree belongs to the template and goes with it.
    /// </summary>
    protected override void OnReleased() => Destroy(Root);
}

/// <summary>Turns written values into what fields want.</summary>
internal sealed class FieldReader(List<GameObject> nodes, AssetSource assets)
{
    /// <summary>
    /// Sets the values in their written order, so a name given twice ends with the later value.
    /// Fields that aren't named keep what the constructor gave them.
    /// </summary>
    public void Fill(object owner, IReadOnlyList<SceneField> known, List<(string name, object? value)> values, string where)
    {
        foreach ((string name, object? value) in values)
        {
            SceneField? field = null;
            foreach (SceneField candidate in known)
                if (candidate.Name == name)
                {
                    field = candidate;
                    break;
                }
            if (field is null)
            {
                Log.Once(LogLevel.Warning, $"{where} has no field '{name}'");
                continue;
            }
            // Caught for each field, so one bad value leaves the others to be set. This holds
            // inside structs too, as their fields come through here again.
            try
            {
                field.Set(owner, Convert(value, field.Type));
            }
            catch (Exception e)
            {
                Log.Once(LogLevel.Error, $"{where}.{name}: {e.Message}");
            }
        }
    }

    /// <summary>
    /// Finds the form by the kind of value first and the wanted type second. The order of cases
    /// matters: arrays are ILists as well and have a fixed size, so they must be taken before the
    /// list case.
    /// </summary>
    public object? Convert(object? value, Type type)
    {
        // A boxed int? with a value is the same as a boxed int, so the inner type is enough to
        // convert to.
        type = Nullable.GetUnderlyingType(type) ?? type;
        switch (value)
        {
            case null:
                return type.IsValueType ? Activator.CreateInstance(type) : null;
            case AssetRef asset:
                return LoadAsset(asset.Path, type);
            case NodeRef node:
                // A number outside the tree throws here, and Fill logs it with the field's name.
                GameObject target = nodes[node.Node];
                return type == typeof(GameObject)
                    ? target
                    : target.GetComponent(type) ?? throw new InvalidDataException($"{target.Name} has no {type.Name}");
            case StructData data:
                // A struct stays boxed in this variable while Fill sets its fields; unboxing it
                // earlier would fill a copy.
                object made = Activator.CreateInstance(type, nonPublic: true)!;
                Fill(made, SceneField.Of(type), data.Fields, type.Name);
                return made;
            case object?[] list when type.IsArray:
                var array = Array.CreateInstance(type.GetElementType()!, list.Length);
                for (int i = 0; i < list.Length; i++)
                    array.SetValue(Convert(list[i], type.GetElementType()!), i);
                return array;
            // Needs a type with a parameterless constructor whose first generic argument is the
            // item type. For a List<float>, the items 1 and 2.5f become 1f and 2.5f.
            case object?[] list when typeof(IList).IsAssignableFrom(type):
                var items = (IList)Activator.CreateInstance(type)!;
                foreach (object? item in list)
                    items.Add(Convert(item, type.GetGenericArguments()[0]));
                return items;
            case string text when type.IsEnum:
                return Enum.Parse(type, text);
            case string text when type == typeof(Color):
                return Color.Parse(text);
            // The way back for enums, which WriteValue stores as plain ints.
            case int number when type.IsEnum:
                return Enum.ToObject(type, number);
            case string path when typeof(EngineObject).IsAssignableFrom(type):
                return LoadAsset(path, type);
        }
        // Numbers and texts that don't fit yet are converted by the invariant culture, so "1.5"
        // becomes 1.5f whatever the machine's language.
        return type.IsInstanceOfType(value)
            ? value
            : System.Convert.ChangeType(value, type, System.Globalization.CultureInfo.InvariantCulture);
    }

    private EngineObject? LoadAsset(string path, Type type)
    {
        // Data assets come from their own store and don't pass through the asset source.
        if (typeof(DataAsset).IsAssignableFrom(type))
            return DataAsset.Get(type, path);
        if (assets.Load<EngineObject>(path) is not { } asset)
            return null;
        // The field gets the template's own root or a component on that root, not a copy; children
        // aren't searched.
        if (asset is NodeTemplate template)
            return type == typeof(GameObject) ? template.Root
                : type == typeof(NodeTemplate) ? template
                : template.Root.GetComponent(type);
        // A sprite can stand in for its texture, but only where the field's type is exactly
        // Texture.
        return type.IsInstanceOfType(asset) ? asset
            : asset is Sprite sprite && type == typeof(Texture) ? sprite.Texture
            : throw new InvalidDataException($"'{path}' is a {asset.GetType().Name}, not a {type.Name}");
    }
}
