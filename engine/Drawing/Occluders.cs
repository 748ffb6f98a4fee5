using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// The solid triangles below a node as they stood at one moment. Workers draw them into pictures of heights, from which shadows are
/// made without holding up a frame.
/// </summary>
public sealed class Occluders
{
    private const int FirstClearQueue = 3000;

    private readonly List<(Vector3[] positions, int[] indices, Matrix4x4 place, Bounds bounds)> m_shapes = [];

    /// <param name="casts">Which of the shown renderers count; none = all.</param>
    public Occluders(GameObject root, Func<Renderer, bool>? casts = null)
    {
        foreach (MeshRenderer renderer in root.GetComponentsInChildren<MeshRenderer>())
            if (
                renderer.IsActiveAndEnabled
                && renderer.Mesh is { Indices.Length: > 0 } mesh
                && !(renderer.Material.OrNull()?.Queue >= FirstClearQueue)
                && casts?.Invoke(renderer) != false
            )
                m_shapes.Add((mesh.Positions, mesh.Indices, renderer.Transform.LocalToWorld, renderer.Bounds));
    }

    public bool IsEmpty => m_shapes.Count == 0;

    /// <summary>Around all of them, in another space.</summary>
    public Bounds BoundsIn(Matrix4x4 space) =>
        m_shapes.Select(shape => shape.bounds.Transform(space)).Aggregate(static (all, one) => all.Include(one));

    /// <summary>Raises each pixel to the highest triangle over its middle. May be called from any thread.</summary>
    /// <param name="worldToPicture">x and y in pixels; z is the height.</param>
    public void DrawHeights(in Matrix4x4 worldToPicture, Span<float> heights, int width)
    {
        int rows = heights.Length / width;
        foreach ((Vector3[] positions, int[] indices, Matrix4x4 place, Bounds bounds) in m_shapes)
        {
            Bounds seen = bounds.Transform(worldToPicture);
            if (seen.Max.Y < 0 || seen.Min.Y > rows || seen.Max.X < 0 || seen.Min.X > width)
                continue;
            // Whole numbers are the middles of pixels from here on.
            Matrix4x4 toPicture = place * worldToPicture * Matrix4x4.CreateTranslation(-0.5f, -0.5f, 0);
            Vector3[] corners = System.Buffers.ArrayPool<Vector3>.Shared.Rent(positions.Length);
            for (int i = 0; i < positions.Length; i++)
                corners[i] = Vector3.Transform(positions[i], toPicture);
            for (int i = 0; i + 2 < indices.Length; i += 3)
                DrawTriangle(corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]], heights, width, rows);
            System.Buffers.ArrayPool<Vector3>.Shared.Return(corners);
        }
    }

    private static void DrawTriangle(Vector3 a, Vector3 b, Vector3 c, Span<float> heights, int width, int rows)
    {
        if (a.Y > b.Y)
            (a, b) = (b, a);
        if (b.Y > c.Y)
            (b, c) = (c, b);
        if (a.Y > b.Y)
            (a, b) = (b, a);
        int first = (int)Math.Max(MathF.Ceiling(a.Y), 0),
            end = (int)Math.Min(MathF.Ceiling(c.Y), rows);
        for (int y = first; y < end; y++)
        {
            Vector3 left = Crossing(a, c, y),
                right = y < b.Y ? Crossing(a, b, y) : Crossing(b, c, y);
            if (left.X > right.X)
                (left, right) = (right, left);
            int from = (int)Math.Max(MathF.Ceiling(left.X), 0),
                to = (int)Math.Min(MathF.Ceiling(right.X), width);
            if (from >= to)
                continue;
            float slope = (right.Z - left.Z) / (right.X - left.X),
                height = left.Z + (from - left.X) * slope;
            foreach (ref float pixel in heights.Slice(y * width + from, to - from))
            {
                if (height > pixel)
                    pixel = height;
                height += slope;
            }
        }

        static Vector3 Crossing(Vector3 low, Vector3 high, int y) => low + (high - low) * ((y - low.Y) / (high.Y - low.Y));
    }
}
