using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Triangles with their vertices. Clockwise seen from the front (left-handed space). Read and changed at run time; call <see
/// cref="Changed"/> after.</summary>
public sealed class Mesh : EngineObject
{
    private Bounds? m_bounds;

    public Vector3[] Positions = [];
    public Vector3[] Normals = [];
    public Vector2[] Uvs = [];

    /// <summary>Free for shaders: x = baked ambient light 0..1, y = a mark.</summary>
    public Vector2[] Extras = [];

    /// <summary>Packed r, g, b, a from low to high; see <see cref="Color.Packed"/>.</summary>
    public uint[] Colors = [];
    public int[] Indices = [];

    /// <summary>First index and count of each part that has a material of its own; empty = one part.</summary>
    public (int start, int count)[] Parts = [];

    /// <summary>What physics keeps of it for moving bodies.</summary>
    internal Vector3[]? Hull;

    /// <summary>Grows with each change; the drawing service uploads again.</summary>
    public int Version { get; private set; }
    public int TriangleCount => Indices.Length / 3;

    public Bounds Bounds
    {
        get
        {
            if (m_bounds is { } known)
                return known;
            if (Positions.Length == 0)
                return default;
            Vector3 min = Positions[0],
                max = min;
            foreach (Vector3 p in Positions)
            {
                min = Vector3.Min(min, p);
                max = Vector3.Max(max, p);
            }
            return (m_bounds = Bounds.FromMinMax(min, max)).Value;
        }
    }

    public void Changed()
    {
        m_bounds = null;
        Hull = null;
        Version++;
    }

    public Mesh Clone() =>
        new()
        {
            Name = Name,
            Positions = [.. Positions],
            Normals = [.. Normals],
            Uvs = [.. Uvs],
            Extras = [.. Extras],
            Colors = [.. Colors],
            Indices = [.. Indices],
            Parts = [.. Parts],
        };

    internal void Write(BinaryWriter w)
    {
        w.WriteArray(Positions);
        w.WriteArray(Normals);
        w.WriteArray(Uvs);
        w.WriteArray(Extras);
        w.WriteArray(Colors);
        w.WriteArray(Indices);
        w.Write(Parts.Length);
        foreach ((int start, int count) in Parts)
        {
            w.Write(start);
            w.Write(count);
        }
    }

    internal static Mesh Read(BinaryReader r)
    {
        var mesh = new Mesh
        {
            Positions = r.ReadArray<Vector3>(),
            Normals = r.ReadArray<Vector3>(),
            Uvs = r.ReadArray<Vector2>(),
            Extras = r.ReadArray<Vector2>(),
            Colors = r.ReadArray<uint>(),
            Indices = r.ReadArray<int>(),
        };
        mesh.Parts = new (int, int)[r.ReadInt32()];
        for (int i = 0; i < mesh.Parts.Length; i++)
            mesh.Parts[i] = (r.ReadInt32(), r.ReadInt32());
        return mesh;
    }
}
