using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A component on a node, by the name of its class, with its fields. A field may hold a node of the same tree.</summary>
public sealed record NodePart(string Type, List<(string Name, object? Value)> Fields);

/// <summary>A node of a model: a place, perhaps a mesh, what hangs below. Lengths in metres.</summary>
public sealed class ModelNode(string name)
{
    public string Name { get; } = name;
    public Vector3 Position { get; set; }
    public Quaternion Rotation { get; set; } = Quaternion.Identity;
    public Vector3 Scale { get; set; } = Vector3.One;
    public bool IsActive { get; set; } = true;

    /// <summary>Name of the layer; empty for the default one.</summary>
    public string Layer { get; set; } = "";
    public ModelMesh? Mesh { get; set; }

    /// <summary>The same with fewer triangles, for races.</summary>
    public ModelMesh? LowMesh { get; set; }
    public string Material { get; set; } = "";

    /// <summary>A mesh that is only touched, never seen.</summary>
    public ModelMesh? Contact { get; set; }
    public ModelNode? Parent { get; private set; }
    public List<ModelNode> Children { get; } = [];
    public List<NodePart> Parts { get; } = [];

    public ModelNode Add(ModelNode child)
    {
        child.Parent = this;
        Children.Add(child);
        return child;
    }

    /// <summary>A plain node at a place in millimetres.</summary>
    public ModelNode Locator(string name, Vector3 millimetres = default) => Add(new ModelNode(name) { Position = millimetres / 1000 });

    /// <summary>A leaf with a mesh, made of triangles in millimetres.</summary>
    public ModelNode Shape(string name, Func<Detail, Soup> make, string material = "parts")
    {
        Soup high = make(Detail.High);
        Soup low = make(Detail.Low);
        return Add(
            new ModelNode(name)
            {
                Mesh = ModelMesh.From(high.Scaled(.001f)),
                LowMesh = low.TriangleCount < high.TriangleCount * .8f ? ModelMesh.From(low.Scaled(.001f)) : null,
                Material = material,
            }
        );
    }

    public ModelNode With(string type, params (string Name, object? Value)[] fields)
    {
        Parts.Add(new NodePart(type, [.. fields]));
        return this;
    }

    public bool Has(string type) => Parts.Any(p => p.Type == type);

    public IEnumerable<ModelNode> All()
    {
        yield return this;
        foreach (ModelNode child in Children)
        foreach (ModelNode node in child.All())
            yield return node;
    }

    public Matrix4x4 Local =>
        Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Position);
    public Matrix4x4 World => Parent == null ? Local : Local * Parent.World;

    /// <summary>The node by which something hangs: this one for an empty name, a direct child, then the first found below.</summary>
    public ModelNode? Find(string name) =>
        name == ""
            ? this
            : Children.Find(c => c.Name == name)
                ?? Children.Select(c => c.Children.Count > 0 ? c.Find(name) : null).FirstOrDefault(n => n != null);

    public ModelNode Copy()
    {
        var copy = new ModelNode(Name)
        {
            Position = Position,
            Rotation = Rotation,
            Scale = Scale,
            IsActive = IsActive,
            Layer = Layer,
            Mesh = Mesh,
            LowMesh = LowMesh,
            Material = Material,
            Contact = Contact,
        };
        copy.Parts.AddRange(Parts);
        foreach (ModelNode child in Children)
            copy.Add(child.Copy());
        return copy;
    }

    /// <summary>Bakes ambient light into all meshes below, each shaded by the others.</summary>
    /// <param name="stand">Where the model stands in the machine, so that the ground counts; without it there is no ground.</param>
    public ModelNode Bake(float reach = .028f, Vector3? stand = null, Soup? around = null)
    {
        var place = Matrix4x4.CreateTranslation(stand ?? Vector3.Zero);
        AmbientBake.Apply([.. All().Where(n => n.Mesh != null).Select(n => (n.Mesh!, n.World * place))], reach, around, stand != null);
        var low = All().Where(n => n.Mesh != null).Select(n => (n.LowMesh ?? n.Mesh!, n.World * place, n.LowMesh != null)).ToList();
        if (low.Any(l => l.Item3))
            AmbientBake.Apply([.. low.Select(l => (l.Item1, l.Item2))], reach, around, stand != null, [.. low.Select(l => l.Item3)]);
        return this;
    }
}
