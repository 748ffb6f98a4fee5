using System.Numerics;

namespace Tavrin.Engine;

/// <summary>One part of a mesh with one material at one place: what cameras see. Everything here follows its source only when that
/// changed.</summary>
internal sealed class DrawItem
{
    /// <summary>For items without a renderer: what they show.</summary>
    public (Mesh? mesh, Material? material, PropertySet? properties) Wanted;
    public Matrix4x4 Place;
    public int WantedVersion;

    /// <summary>Which value of the properties' lists is this item's.</summary>
    public int Instance;
    public int Part;
    public int Layer;
    public int SortingOrder;

    public Mesh? Mesh;
    public Material? Material;
    public PropertySet? Properties;
    public Shader? Shader;
    public int Queue;

    /// <summary>Equal for items that one call can take, and a short number for it.</summary>
    public ulong Signature;
    public int Look;
    public bool IsTwoSided,
        HasNoDepthWrite,
        HasNoDepthTest;

    public int Number = -1;
    public int FirstVertex = -1,
        VertexCount;
    public GeometryStore.IndexRange? Indices;
    public bool IsMirrored;

    /// <summary>Its triangles aren't on the graphics card yet.</summary>
    public bool Waits;
    public int FirstIndex,
        IndexCount;

    public Vector3 Center,
        Extents;
    public float Distance;

    // What the values above were made from.
    public int MeshVersion,
        PlaceVersion = -1,
        MaterialVersion,
        PropertiesVersion;

    public bool IsTransparent => Queue >= 3000;
}
