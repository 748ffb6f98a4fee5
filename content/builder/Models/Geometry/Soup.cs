using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>One corner of a triangle. Ambient is the share of sky light that reaches it; a bake multiplies it.</summary>
public readonly record struct Corner(Vector3 Position, Vector2 Uv = default, float Ambient = 1);

/// <summary>
/// Loose painted triangles, the only thing that generators emit. A triangle's outside is where
/// (b - a) x (c - a) points.
/// </summary>
public sealed class Soup
{
    private readonly List<Corner> m_corners = [];
    private readonly List<Paint> m_paints = [];

    public IReadOnlyList<Corner> Corners => m_corners;
    public IReadOnlyList<Paint> Paints => m_paints;
    public int TriangleCount => m_paints.Count;

    public void Triangle(Corner a, Corner b, Corner c, Paint paint)
    {
        float area = Vector3.Cross(b.Position - a.Position, c.Position - a.Position).LengthSquared();
        if (area < 1e-18f)
            return;
        m_corners.Add(a);
        m_corners.Add(b);
        m_corners.Add(c);
        m_paints.Add(paint);
    }

    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Paint paint) => Triangle(new Corner(a), new Corner(b), new Corner(c), paint);

    /// <summary>A quad a-b-c-d, split along its shorter diagonal so that bent quads stay smooth.</summary>
    public void Quad(Corner a, Corner b, Corner c, Corner d, Paint paint)
    {
        if (Vector3.DistanceSquared(a.Position, c.Position) <= Vector3.DistanceSquared(b.Position, d.Position))
        {
            Triangle(a, b, c, paint);
            Triangle(a, c, d, paint);
        }
        else
        {
            Triangle(a, b, d, paint);
            Triangle(b, c, d, paint);
        }
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Paint paint) =>
        Quad(new Corner(a), new Corner(b), new Corner(c), new Corner(d), paint);

    /// <summary>Adds another soup moved by a matrix; a mirroring matrix flips the triangles back to face outwards.</summary>
    public Soup Add(Soup other, Matrix4x4 place)
    {
        bool mirrored = place.GetDeterminant() < 0;
        for (int i = 0; i < other.m_paints.Count; i++)
        {
            Corner a = Move(other.m_corners[3 * i], place);
            Corner b = Move(other.m_corners[3 * i + 1], place);
            Corner c = Move(other.m_corners[3 * i + 2], place);
            m_corners.Add(a);
            m_corners.Add(mirrored ? c : b);
            m_corners.Add(mirrored ? b : c);
            m_paints.Add(other.m_paints[i]);
        }
        return this;
    }

    public Soup Add(Soup other) => Add(other, Matrix4x4.Identity);

    public Soup AddAt(Soup other, Vector3 place) => Add(other, Matrix4x4.CreateTranslation(place));

    /// <summary>The same triangles in a new soup, moved by a matrix.</summary>
    public Soup Moved(Matrix4x4 place) => new Soup().Add(this, place);

    public Soup Scaled(float factor) => Moved(Matrix4x4.CreateScale(factor));

    /// <summary>Mirrored left to right.</summary>
    public Soup Mirrored() => Moved(Matrix4x4.CreateScale(-1, 1, 1));

    /// <summary>Turns the triangles added since `from` outwards; they must enclose a volume.</summary>
    public Soup FaceOutwards(int from = 0)
    {
        if (from >= m_paints.Count)
            return this;
        Vector3 middle = Vector3.Zero;
        for (int i = 3 * from; i < m_corners.Count; i++)
            middle += m_corners[i].Position;
        middle /= m_corners.Count - 3 * from;
        double volume = 0;
        for (int i = 3 * from; i < m_corners.Count; i += 3)
            volume += Vector3.Dot(
                m_corners[i].Position - middle,
                Vector3.Cross(m_corners[i + 1].Position - middle, m_corners[i + 2].Position - middle)
            );
        if (volume < 0)
            for (int i = 3 * from; i < m_corners.Count; i += 3)
                (m_corners[i + 1], m_corners[i + 2]) = (m_corners[i + 2], m_corners[i + 1]);
        return this;
    }

    /// <summary>Turns the triangles added since `from` away from a point inside; for convex solids.</summary>
    public Soup FaceAwayFrom(Vector3 inside, int from)
    {
        for (int i = 3 * from; i < m_corners.Count; i += 3)
        {
            Vector3 a = m_corners[i].Position,
                b = m_corners[i + 1].Position,
                c = m_corners[i + 2].Position;
            if (Vector3.Dot(Vector3.Cross(b - a, c - a), (a + b + c) / 3 - inside) < 0)
                (m_corners[i + 1], m_corners[i + 2]) = (m_corners[i + 2], m_corners[i + 1]);
        }
        return this;
    }

    private static Corner Move(Corner corner, Matrix4x4 place) => corner with { Position = Vector3.Transform(corner.Position, place) };
}
