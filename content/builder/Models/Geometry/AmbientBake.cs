using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Darkens corners and gaps: how much of the sky each vertex sees, stored in the vertex.</summary>
public static class AmbientBake
{
    private static readonly Vector3[] Rays = MakeRays(96);

    public static void Apply(ModelMesh mesh, float reach, Soup? around = null, bool ground = true) =>
        Apply([(mesh, Matrix4x4.Identity)], reach, around, ground);

    /// <param name="reach">Length up to which something in the way darkens: .028 for machines, .08 for props.</param>
    /// <param name="around">Neighbours that shade the meshes but are not part of them.</param>
    /// <param name="ground">Whether the ground at height 0 takes part, at half strength.</param>
    /// <param name="which">Which of the meshes are baked; the others only cast. All when absent.</param>
    public static void Apply(
        IReadOnlyList<(ModelMesh Mesh, Matrix4x4 Place)> meshes,
        float reach,
        Soup? around,
        bool ground,
        bool[]? which = null
    )
    {
        var corners = new List<Vector3>();
        foreach ((ModelMesh? mesh, Matrix4x4 place) in meshes)
        foreach (int i in mesh.Indices)
            corners.Add(Vector3.Transform(mesh.Vertices[i].Position, place));
        if (around != null)
            foreach (Corner corner in around.Corners)
                corners.Add(corner.Position);
        var tree = new TriangleTree(corners);
        for (int m = 0; m < meshes.Count; m++)
        {
            if (which != null && !which[m])
                continue;
            (ModelMesh? mesh, Matrix4x4 place) = meshes[m];
            ModelVertex[] vertices = mesh.Vertices;
            Parallel.For(0, (vertices.Length + 255) / 256, block =>
            {
                for (int i = block * 256; i < Math.Min(vertices.Length, block * 256 + 256); i++)
                    vertices[i].Ambient *= Open(
                        tree,
                        Vector3.Transform(vertices[i].Position, place),
                        Vector3.Normalize(Vector3.TransformNormal(vertices[i].Normal, place)),
                        reach,
                        ground
                    );
            });
        }
    }

    private static float Open(TriangleTree tree, Vector3 position, Vector3 normal, float reach, bool ground)
    {
        Vector3 origin = position + normal * .00035f;
        var side = Vector3.Normalize(Vector3.Cross(MathF.Abs(normal.Y) < .9f ? Vector3.UnitY : Vector3.UnitX, normal));
        var other = Vector3.Cross(normal, side);
        float hidden = 0;
        foreach (Vector3 ray in Rays)
        {
            Vector3 direction = side * ray.X + other * ray.Z + normal * ray.Y;
            float covered = 1 - tree.Cast(origin, direction, reach) / reach;
            if (ground && direction.Y < -1e-4f)
                covered = MathF.Max(covered, .5f * (1 - MathF.Min(1, MathF.Max(0, origin.Y) / -direction.Y / reach)));
            hidden += covered;
        }
        return MathF.Pow(1 - hidden / Rays.Length, 1.25f);
    }

    /// <summary>Directions over the half sphere around y, as dense as light counts there.</summary>
    private static Vector3[] MakeRays(int count)
    {
        var rays = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            float share = (i + .5f) / count;
            (float sin, float cos) = MathF.SinCos(i * 2.39996323f);
            float radius = MathF.Sqrt(share);
            rays[i] = new Vector3(radius * cos, MathF.Sqrt(1 - share), radius * sin);
        }
        return rays;
    }
}
