/*
 * Makes the bench's meshes from formulas. Gutter sweeps a cross-section along an arc, Turned spins
 * an outline about the x axis for Wheel and Box, and Shell bends a grid into a half dome. They all
 * hand their corners to a Builder one quad at a time and end with its Build. The order of a quad's
 * corners decides which way its normal points, so a new shape must go round in the same sense.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Benching;

/// <summary>Meshes with as many triangles as the game's own, made at once.</summary>
internal static class BenchShapes
{
    /// <summary>Marks and finishes as models use them: walls take the scenery's base colour, floors its floor colour.</summary>
    private const float Own = 0,
        Main = 1,
        Base = 3,
        Floor = 5;

    /// <summary>Walled lanes swept along an arc.</summary>
    public static Mesh Gutter(int lanes, float pitch, float radius, float angle, int steps)
    {
        var profile = new List<(float x, float y, float mark)>();
        for (int lane = 0; lane <= lanes; lane++)
        {
            float x = (lane - lanes / 2f) * pitch;
            // A point's mark belongs to the strip that runs from it to the next point. The sixth
            // point of a wall therefore begins the lane's floor, which ends at the foot of the
            // next wall; the very last one begins no strip.
            profile.AddRange([
                (x - 0.0032f, 0, Base),
                (x - 0.0028f, 0.048f, Base),
                (x - 0.0012f, 0.05f, Own),
                (x + 0.0012f, 0.05f, Own),
                (x + 0.0028f, 0.048f, Base),
                (x + 0.0032f, 0, Floor),
            ]);
        }
        var mesh = new Builder();
        // Five lanes have six walls, so 36 points and 35 strips. With 16 steps that makes 560
        // quads, or 1120 triangles.
        for (int s = 0; s < steps; s++)
        for (int i = 0; i + 1 < profile.Count; i++)
            mesh.Quad(At(s, i), At(s, i + 1), At(s + 1, i + 1), At(s + 1, i), 0xffffffff, profile[i].mark);
        return mesh.Build();

        Vector3 At(int step, int point)
        {
            (float sin, float cos) = MathF.SinCos(angle * step / steps);
            // The profile's x is a distance from the middle line, so outer lanes are longer than
            // inner ones.
            float r = radius + profile[point].x;
            return new Vector3(-cos * r, profile[point].y, sin * r);
        }
    }

    /// <summary>Turns about the x axis.</summary>
    public static Mesh Wheel(float radius, float width, int sides) =>
        Turned(
            [(radius * 0.3f, -0.5f), (radius * 0.9f, -0.5f), (radius, -0.3f), (radius, 0.3f), (radius * 0.9f, 0.5f), (radius * 0.3f, 0.5f)],
            width,
            sides,
            0x281c1c1e,
            Own
        );

    public static Mesh Shell(float halfWidth, float height, float halfLength)
    {
        var mesh = new Builder();
        // 400 quads, or 800 triangles. At both ends a row shrinks to a point, so the quads there
        // are in effect triangles.
        for (int i = 0; i < 20; i++)
        for (int k = 0; k < 20; k++)
            mesh.Quad(At(i, k), At(i + 1, k), At(i + 1, k + 1), At(i, k + 1), 0xffffffff, Main);
        return mesh.Build();

        // Both angles run over half a turn, so y doesn't go below the ground and the dome is open
        // underneath. The top is at i = 10, k = 10, with y = height.
        Vector3 At(int i, int k)
        {
            float along = MathF.PI * i / 20,
                around = MathF.PI * k / 20;
            return new Vector3(
                -MathF.Cos(around) * MathF.Sin(along) * halfWidth,
                MathF.Sin(around) * MathF.Sin(along) * height,
                -MathF.Cos(along) * halfLength
            );
        }
    }

    public static Mesh Box(Vector3 size)
    {
        Vector3 h = size / 2;
        // Four sides turn the outline into a bar along x. The radius of 0.001 at both ends all but
        // closes them.
        return Turned([(0.001f, -0.5f), (h.Y * 1.4f, -0.5f), (h.Y * 1.4f, 0.5f), (0.001f, 0.5f)], size.X, 4, 0x38362f2b, Own);
    }

    private static Mesh Turned((float radius, float x)[] profile, float width, int sides, uint color, float mark)
    {
        var mesh = new Builder();
        for (int s = 0; s < sides; s++)
        for (int i = 0; i + 1 < profile.Length; i++)
            mesh.Quad(At(i, s), At(i, s + 1), At(i + 1, s + 1), At(i + 1, s), color, mark);
        return mesh.Build();

        Vector3 At(int point, int side)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * side / sides);
            // The outline's x is a share of the width, from -0.5 to 0.5, which centres the shape
            // on its node.
            return new Vector3(profile[point].x * width, cos * profile[point].radius, sin * profile[point].radius);
        }
    }

    private sealed class Builder
    {
        private readonly List<Vector3> m_positions = [],
            m_normals = [];
        private readonly List<Vector2> m_extras = [];
        private readonly List<uint> m_colors = [];
        private readonly List<int> m_indices = [];

        public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, uint color, float mark)
        {
            // The diagonals give a normal even where one edge has shrunk to nothing, as at the
            // ends of Shell. A quad without area would give no direction to normalize, so it takes
            // the upward one.
            var normal = Vector3.Cross(c - a, d - b);
            normal = normal.LengthSquared() > 1e-20f ? Vector3.Normalize(normal) : Vector3.UnitY;
            int first = m_positions.Count;
            // Corners aren't shared between quads: each quad has one normal for its whole face, so
            // edges look sharp. The four lists of corner data must grow together, as one index
            // reads them all.
            foreach (Vector3 corner in (ReadOnlySpan<Vector3>)[a, b, c, d])
            {
                m_positions.Add(corner);
                m_normals.Add(normal);
                m_extras.Add(new Vector2(1, mark));
                m_colors.Add(color);
            }
            // Two triangles with the same sense of rotation. The second quad begins at 4 and adds
            // 4, 5, 6 and 4, 6, 7.
            m_indices.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        public Mesh Build() =>
            new()
            {
                Positions = [.. m_positions],
                Normals = [.. m_normals],
                Extras = [.. m_extras],
                Colors = [.. m_colors],
                Indices = [.. m_indices],
            };
    }
}
