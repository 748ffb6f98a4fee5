using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The ground below a course with the shade that the course throws on it: one quad, and a picture with a value for each point of a grid over it.</summary>
public sealed class AmbientPlane : Component
{
    private static readonly Vector2[] s_plane_uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    private static readonly int[] s_plane_indices = [0, 1, 2, 0, 2, 3];
    private Mesh? m_mesh;
    private Material? m_material;
    private Operation<Vector3[]>? m_grid;

    public float Width { get; set; } = 100;
    public float Height { get; set; } = 100;
    /// <summary>Cells a side; the picture has one point more.</summary>
    public int Division { get; set; } = 255;
    /// <summary>White where the sky is open. Row 0 lies at the smallest z.</summary>
    public Texture? Texture { get; set; }

    /// <summary>The points of the grid in the plane's own space, row by row; null until a worker has made them.</summary>
    internal Vector3[]? Vertices => m_grid?.Result;

    protected override void OnFirstFrame()
    {
        float w = Width / 2, h = Height / 2;
        m_mesh = new Mesh { Name = "AmbientPlane", Positions = [new(-w, 0, -h), new(-w, 0, h), new(w, 0, h), new(w, 0, -h)], Uvs = s_plane_uvs, Indices = s_plane_indices };
        GameObject.GetOrAddComponent<MeshFilter>().Mesh = m_mesh;
        (float width, float height, int division) = (Width, Height, Division);
        m_grid = App.Current.Background.Run(() => MakeGrid(width, height, division));
        m_material = new Material("AmbientOcculusion/AOShow") { Name = "AmbientPlane", Queue = 3000 };
        GameObject.GetOrAddComponent<MeshRenderer>().Material = m_material;
        Texture = new Texture(division + 1, division + 1, [.. Enumerable.Repeat(Color.White.Packed, (division + 1) * (division + 1))]) { Name = "AmbientPlane", IsData = true };
        m_material.Properties.SetTexture("_Tex", Texture);
    }

    /// <summary>Shows the texture as it is now.</summary>
    public void Apply()
    {
        m_material?.Properties.SetTexture("_Tex", Texture);
        Texture?.Changed();
    }

    internal static Vector3[] MakeGrid(float width, float height, int division)
    {
        int side = division + 1;
        var points = new Vector3[side * side];
        for (int i = 0; i < points.Length; i++) points[i] = new Vector3(i % side * width / division - width / 2, 0, i / side * height / division - height / 2);
        return points;
    }

    protected override void OnDestroyed()
    {
        Destroy(m_material);
        Destroy(Texture);
        Destroy(m_mesh);
    }
}
