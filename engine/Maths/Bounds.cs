/*
 * Boxes that grow around points or other boxes, move by a matrix and are tested against rays.
 * Centre and half size are stored; growing goes through the corners and back by FromMinMax. That
 * needs min no larger than max on each axis, or the half size turns negative.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>An upright box by centre and half size.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Min => Center - Extents;
    public Vector3 Max => Center + Extents;
    public Vector3 Size => Extents * 2;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public Bounds Include(Vector3 point) => FromMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public Bounds Include(Bounds other) => FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>
    /// Borders count as inside: a point within leaves both corners as they are.
    /// </summary>
    public bool Contains(Vector3 p) => Vector3.Min(p, Min) == Min && Vector3.Max(p, Max) == Max;

    /// <summary>The upright box around this one moved by a matrix.</summary>
    public Bounds Transform(in Matrix4x4 m)
    {
        // Absolute values keep the turned axes from cancelling out. A cube of half size 1 turned
        // 45 degrees about y gets 0.71 + 0.71 = 1.41 along x.
        Vector3 e = Extents;
        return new Bounds(
            Vector3.Transform(Center, m),
            new Vector3(
                Math.Abs(m.M11) * e.X + Math.Abs(m.M21) * e.Y + Math.Abs(m.M31) * e.Z,
                Math.Abs(m.M12) * e.X + Math.Abs(m.M22) * e.Y + Math.Abs(m.M32) * e.Z,
                Math.Abs(m.M13) * e.X + Math.Abs(m.M23) * e.Y + Math.Abs(m.M33) * e.Z
            )
        );
    }

    /// <summary>Distance at which a ray enters the box, or -1.</summary>
    public float RayEnters(Vector3 origin, Vector3 direction)
    {
        // Starting at 0 makes an origin inside the box return 0, and a box behind fail.
        float near = 0,
            far = float.MaxValue;
        for (int i = 0; i < 3; i++)
        {
            // Parallel to these sides there is nothing to divide by; the origin must already lie
            // between them.
            if (Math.Abs(direction[i]) < 1e-12f)
            {
                if (origin[i] < Min[i] || origin[i] > Max[i])
                    return -1;
                continue;
            }
            float a = (Min[i] - origin[i]) / direction[i],
                b = (Max[i] - origin[i]) / direction[i];
            // Latest entry and earliest exit over the axes. From x = -3 along +1, sides at -1 and
            // 1 give 2 and 4.
            near = Math.Max(near, Math.Min(a, b));
            far = Math.Min(far, Math.Max(a, b));
        }
        // Measured in lengths of direction, so only a unit vector gives true distance.
        return near <= far ? near : -1;
    }
}
