using System.Numerics;

namespace Tavrin.Engine;

public sealed class MeshFilter : Component
{
    [SceneData] private Mesh? m_mesh;
    public Mesh? Mesh { get => m_mesh; set => m_mesh = value; }
}

public abstract class Renderer : Component
{
    [SceneData] private Material?[] m_materials = [];
    [SceneData] private int m_sorting_order;

    /// <summary>Shared with all who use them; one for each part of the mesh.</summary>
    public Material?[] Materials { get => m_materials; set => m_materials = value; }
    public Material? Material { get => m_materials.Length > 0 ? m_materials[0] : null; set { if (m_materials.Length == 0) m_materials = [value]; else m_materials[0] = value; } }
    /// <summary>Values of this renderer only, over those of its materials. Null = none.</summary>
    public PropertySet? Properties { get; set; }
    public int SortingOrder { get => m_sorting_order; set => m_sorting_order = value; }
    public abstract Bounds Bounds { get; }
}

/// <summary>Draws the mesh of the <see cref="MeshFilter"/> beside it.</summary>
public sealed class MeshRenderer : Renderer
{
    public override Bounds Bounds => GetComponent<MeshFilter>()?.Mesh.OrNull() is { } mesh ? mesh.Bounds.Transform(Transform.LocalToWorld) : new Bounds(Transform.Position, Vector3.Zero);
}

/// <summary>A ribbon through points.</summary>
public sealed class LineRenderer : Renderer
{
    [SceneData] public Vector3[] Points = [];
    [SceneData] public float StartWidth = 0.01f;
    [SceneData] public float EndWidth = 0.01f;
    [SceneData] public Color StartColor = Color.White;
    [SceneData] public Color EndColor = Color.White;
    [SceneData] public bool IsInWorld = true;
    public override Bounds Bounds
    {
        get
        {
            if (Points.Length == 0) return new Bounds(Transform.Position, Vector3.Zero);
            var box = new Bounds(Points[0], Vector3.Zero);
            foreach (Vector3 p in Points) box = box.Include(p);
            return IsInWorld ? box : box.Transform(Transform.LocalToWorld);
        }
    }
}

/// <summary>A ribbon along the way its node took.</summary>
public sealed partial class TrailRenderer : Renderer
{
    [SceneData] public float Seconds = 0.2f;
    [SceneData] public float Width = 0.01f;
    [SceneData] public Color Color = Color.White;
    public bool IsEmitting { get; set; } = true;
    public override Bounds Bounds => new(Transform.Position, new Vector3(0.5f));
    public void ClearTrail() { }
}

/// <summary>Small pictures that fly: amounts, speeds, sizes and colours over their life.</summary>
public sealed partial class ParticleEffect : Renderer
{
    [SceneData] public int Burst;
    [SceneData] public float PerSecond;
    [SceneData] public float Duration = 1;
    [SceneData] public bool IsLooping;
    [SceneData] public bool PlaysAtStart = true;
    [SceneData] public bool IsUnscaled;
    [SceneData] public bool IsInWorld = true;
    [SceneData] public Vector2 Life = new(0.5f, 1);
    [SceneData] public Vector2 Speed = new(0.1f, 0.2f);
    [SceneData] public Vector2 Size = new(0.01f, 0.02f);
    [SceneData] public float EndSize = 1;
    [SceneData] public float SpreadDegrees = 30;
    [SceneData] public float Gravity;
    [SceneData] public float Stretch;
    [SceneData] public Color StartColor = Color.White;
    [SceneData] public Color EndColor = new(1, 1, 1, 0);
    public Color Tint { get; set; } = Color.White;
    public bool IsPlaying { get; private set; }
    public override Bounds Bounds => new(Transform.Position, new Vector3(0.5f));

    /// <summary>From the start, with all effects below.</summary>
    public void Play(bool withChildren = true) => IsPlaying = true;
    public void Stop(bool clear = false, bool withChildren = true) => IsPlaying = false;
    public void Pause() { }
}

/// <summary>The sun and sky of a set: direction of the node's forward axis, colours linear.</summary>
public sealed class Light : Component
{
    [SceneData] public Vector3 SunColor = new(1.7f);
    [SceneData] public Vector3 SkyColor = new(0.42f);
    [SceneData] public Vector3 GroundColor = new(0.3f);
    [SceneData] public Vector3 HazeColor;
    [SceneData] public float Haze;
    [SceneData] public int CullingMask = -1;
}

/// <summary>Names of the 32 layers.</summary>
public static class Layers
{
    private static readonly string[] s_names = new string[32];
    public static void Name(int layer, string name) => s_names[layer] = name;
    /// <summary>-1 when no layer has that name.</summary>
    public static int Find(string name) => Array.IndexOf(s_names, name);
    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names) if (Find(name) is >= 0 and var layer) mask |= 1 << layer;
        return mask;
    }
}
