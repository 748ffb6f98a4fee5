using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// A node tree as content writes it: scenes, widgets, models. Components are named by class, their scene-data fields by name.
/// Field values: null, bool, int, long, float, string, Vector2/3/4, Quaternion, Color, <see cref="AssetRef"/>, <see cref="NodeRef"/>,
/// object[] for arrays and lists, <see cref="StructData"/>.
/// </summary>
public sealed class NodeData
{
    public string Name = "";
    public string Tag = "";
    public int Layer;
    public bool IsActive = true,
        IsStatic;
    public Vector3 Position,
        Scale = Vector3.One;
    public Quaternion Rotation = Quaternion.Identity;

    /// <summary>Set for nodes of the interface; Position then only counts its z.</summary>
    public RectData? Rect;
    public List<ComponentData> Components = [];
    public List<NodeData> Children = [];

    /// <summary>What the source says by name and only the classes can tell the meaning of: names to bind, values of fields, calls of
    /// events.</summary>
    public List<SceneNote> Notes = [];

    public ComponentData Add(string type)
    {
        var component = new ComponentData { Type = type };
        Components.Add(component);
        return component;
    }

    /// <summary>What the fields of the whole tree refer to.</summary>
    internal IEnumerable<AssetRef> NamedAssets()
    {
        return Components
            .SelectMany(static c => c.Fields)
            .SelectMany(static field => In(field.value))
            .Concat(Children.SelectMany(static child => child.NamedAssets()));

        static IEnumerable<AssetRef> In(object? value) =>
            value switch
            {
                AssetRef asset => [asset],
                object?[] list => list.SelectMany(In),
                StructData data => data.Fields.SelectMany(static field => In(field.value)),
                _ => [],
            };
    }

    public void Write(BinaryWriter writer) => NodeDataForm.Write(this, writer);

    public static NodeData Read(BinaryReader reader) => NodeDataForm.Read(reader);
}

/// <summary>"name", an event such as "click", or the name of a field, with what the source gives it and the place where it stands
/// there.</summary>
public sealed record SceneNote(string Name, string Value, string Place = "");

public sealed class RectData
{
    public Vector2 AnchorMin = new(0.5f),
        AnchorMax = new(0.5f),
        Pivot = new(0.5f),
        Position,
        Size;
}

public sealed class ComponentData
{
    public string Type = "";
    public bool IsEnabled = true;
    public List<(string name, object? value)> Fields = [];

    public ComponentData With(string field, object? value)
    {
        Fields.Add((field, value));
        return this;
    }
}

/// <summary>An asset by path.</summary>
public sealed record AssetRef(string Path);

/// <summary>A node of the same tree, counted depth first from 0 at the root; the field's type says whether the node or a component of it is
/// meant.</summary>
public sealed record NodeRef(int Node);

/// <summary>A plain scene-data class or struct with its fields.</summary>
public sealed record StructData(List<(string name, object? value)> Fields);
