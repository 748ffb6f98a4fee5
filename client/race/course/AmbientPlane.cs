using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The ground below a course with the shade that the course throws on it: one quad, and a picture with a value for each point of a
/// grid over it.</summary>
public sealed class AmbientPlane : Component
{
    private static readonly Vector2[] s_plane_uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    private static readonly int[] s_plane_indices = [0, 1, 2, 0, 2, 3];
    private Mesh? m_mesh;
    private Material? m_material;

    public float Width { get; set; } = 100;
    public float Height { get; set; } = 100;

    /// <summary>Cells a side; the picture has one point more.</summary>
    public int Division { get; set; } = 255;

    /// <summary>White where the sky is open. Row 0 lies at the smallest z.</summary>
    public Texture? Texture { get; private set; }

    /// <summary>To the picture's pixels in x and y, and the height over the plane in z.</summary>
    internal Matrix4x4 WorldToGrid =>
        Transform.WorldToLocal
        * Matrix4x4.CreateTranslation(Width / 2, 0, Height / 2)
        * new Matrix4x4((Division + 1) / Width, 0, 0, 0, 0, 0, 1, 0, 0, (Division + 1) / Height, 0, 0, 0, 0, 0, 1);

    /// <summary>Shows the baked picture; until then the plane shows nothing.</summary>
    public void Apply(uint[] pixels)
    {
        float w = Width / 2,
            h = Height / 2;
        m_mesh = new Mesh
        {
            Name = "AmbientPlane",
            Positions = [new(-w, 0, -h), new(-w, 0, h), new(w, 0, h), new(w, 0, -h)],
            Uvs = s_plane_uvs,
            Indices = s_plane_indices,
        };
        Texture = new Texture(Division + 1, Division + 1, pixels) { Name = "AmbientPlane", IsData = true };
        m_material = new Material("AmbientOcculusion/AOShow") { Name = "AmbientPlane", Queue = 3000 };
        m_material.Properties.SetTexture("_Tex", Texture);
        GameObject.GetOrAddComponent<MeshFilter>().Mesh = m_mesh;
        GameObject.GetOrAddComponent<MeshRenderer>().Material = m_material;
    }

    protected override void OnDestroyed()
    {
        Destroy(m_material);
        Destroy(Texture);
        Destroy(m_mesh);
    }
}
