using System.Numerics;

namespace Tavrin.Engine;

public sealed class MeshFilter : Component
{
    [SceneData]
    private Mesh? m_mesh;
    public Mesh? Mesh
    {
        get => m_mesh;
        set => m_mesh = value;
    }
}

public abstract class Renderer : Component
{
    [SceneData]
    private Material?[] m_materials = [];

    [SceneData]
    private int m_sorting_order;

    /// <summary>Shared with all who use them; one for each part of the mesh.</summary>
    public Material?[] Materials
    {
        get => m_materials;
        set => m_materials = value;
    }
    public Material? Material
    {
        get => m_materials.Length > 0 ? m_materials[0] : null;
        set
        {
            if (m_materials.Length == 0)
                m_materials = [value];
            else
                m_materials[0] = value;
        }
    }

    /// <summary>Values of this renderer only, over those of its materials. Null = none.</summary>
    public PropertySet? Properties { get; set; }
    public int SortingOrder
    {
        get => m_sorting_order;
        set => m_sorting_order = value;
    }
    public abstract Bounds Bounds { get; }

    protected internal override void OnEnabled() => App.Current.Drawing.Renderers.Add(this);

    protected internal override void OnDisabled() => App.Current.Drawing.Renderers.Remove(this);
}

/// <summary>Draws the mesh of the <see cref="MeshFilter"/> beside it: part n with material n, further materials over the last
/// part.</summary>
public sealed class MeshRenderer : Renderer
{
    private MeshFilter? m_filter;
    internal DrawItem[] Items = [];

    public override Bounds Bounds =>
        Mesh is { } mesh ? mesh.Bounds.Transform(Transform.LocalToWorld) : new Bounds(Transform.Position, Vector3.Zero);

    internal Mesh? Mesh
    {
        get
        {
            if (m_filter is null || m_filter.IsDestroyed)
                m_filter = GetComponent<MeshFilter>();
            return m_filter is null ? null : m_filter.Mesh.OrNull();
        }
    }

    protected internal override void OnDestroyed() => App.Current.Drawing.Forget(this);
}

/// <summary>The sun and sky of a set: direction of the node's forward axis, colours linear.</summary>
public sealed class Light : Component
{
    [SceneData]
    public Vector3 SunColor = new(1.7f);

    [SceneData]
    public Vector3 SkyColor = new(0.42f);

    [SceneData]
    public Vector3 GroundColor = new(0.3f);

    [SceneData]
    public Vector3 HazeColor;

    [SceneData]
    public float Haze;

    /// <summary>Lights the pictures of cameras that see one of these layers.</summary>
    [SceneData]
    public int CullingMask = -1;

    protected internal override void OnEnabled() => App.Current.Drawing.Lights.Add(this);

    protected internal override void OnDisabled() => App.Current.Drawing.Lights.Remove(this);
}

/// <summary>Names of the 32 layers.</summary>
public static class Layers
{
    private static readonly string[] s_names = new string[32];

    public static void Name(int layer, string name) => s_names[layer] = name;

    /// <summary>-1 when no layer has that name.</summary>
    public static int Find(string name) => Array.IndexOf(s_names, name);
}
