using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Rotations in the engine's left-handed space.</summary>
public static class Rotations
{
    private const float ToRadians = MathF.PI / 180,
        ToDegrees = 180 / MathF.PI;

    /// <summary>Degrees: x = pitch (positive looks down), y = yaw, z = roll. Roll applies first, then pitch, then yaw.</summary>
    public static Quaternion FromAngles(float pitch, float yaw, float roll) =>
        Quaternion.CreateFromYawPitchRoll(yaw * ToRadians, pitch * ToRadians, roll * ToRadians);

    public static Quaternion FromAngles(Vector3 angles) => FromAngles(angles.X, angles.Y, angles.Z);

    /// <summary>Angles of a rotation, each 0..360.</summary>
    public static Vector3 ToAngles(Quaternion q)
    {
        var m = Matrix4x4.CreateFromQuaternion(Quaternion.Normalize(q));
        // Rows are the turned axes: row 3 is forward = (cos p sin y, -sin p, cos p cos y).
        float sin = Math.Clamp(-m.M32, -1, 1),
            pitch = MathF.Asin(sin),
            yaw,
            roll;
        if (Math.Abs(sin) < 0.99999f)
        {
            yaw = MathF.Atan2(m.M31, m.M33);
            roll = MathF.Atan2(m.M12, m.M22);
        }
        else
        {
            yaw = MathF.Atan2(-m.M13, m.M11);
            roll = 0;
        }
        return new Vector3(Wrap(pitch * ToDegrees), Wrap(yaw * ToDegrees), Wrap(roll * ToDegrees));

        static float Wrap(float a) =>
            a < 0
                ? a + 360 >= 360
                    ? 0
                    : a + 360
                : a;
    }

    /// <summary>Looks along a direction; a zero direction gives no turn.</summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        if (forward.LengthSquared() < 1e-16f)
            return Quaternion.Identity;
        Vector3 z = Vector3.Normalize(forward),
            x = Vector3.Cross(up, z);
        if (x.LengthSquared() < 1e-12f)
            x = Vector3.Cross(Math.Abs(z.Y) > 0.9f ? Vector3.UnitZ * -MathF.Sign(z.Y) : Vector3.UnitY, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.Normalize(
            Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1))
        );
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        axis.LengthSquared() < 1e-16f ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * ToRadians);

    /// <summary>The shortest turn from one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        if (from.LengthSquared() < 1e-16f || to.LengthSquared() < 1e-16f)
            return Quaternion.Identity;
        from = Vector3.Normalize(from);
        to = Vector3.Normalize(to);
        float dot = Vector3.Dot(from, to);
        if (dot < -0.99999f)
            return Quaternion.CreateFromAxisAngle(AnyAcross(from), MathF.PI);
        var cross = Vector3.Cross(from, to);
        return Quaternion.Normalize(new Quaternion(cross, 1 + dot));
    }

    /// <summary>Degrees between two rotations.</summary>
    public static float Angle(Quaternion a, Quaternion b) => 2 * MathF.Acos(Math.Min(Math.Abs(Quaternion.Dot(a, b)), 1)) * ToDegrees;

    public static float Angle(Vector3 a, Vector3 b)
    {
        float length = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return length < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / length, -1, 1)) * ToDegrees;
    }

    public static Quaternion Slerp(Quaternion a, Quaternion b, float t) => Quaternion.Slerp(a, b, Math.Clamp(t, 0, 1));

    /// <summary>Direction on the great circle, length linear. Safe for zero and opposite vectors.</summary>
    public static Vector3 Slerp(Vector3 a, Vector3 b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        float la = a.Length(),
            lb = b.Length();
        if (la < 1e-9f || lb < 1e-9f)
            return Vector3.Lerp(a, b, t);
        Vector3 na = a / la,
            nb = b / lb;
        float dot = Math.Clamp(Vector3.Dot(na, nb), -1, 1),
            length = la + (lb - la) * t;
        if (dot > 0.9995f)
            return Vector3.Normalize(Vector3.Lerp(na, nb, t)) * length;
        if (dot < -0.9995f)
            return Vector3.Transform(na, Quaternion.CreateFromAxisAngle(AnyAcross(na), MathF.PI * t)) * length;
        float angle = MathF.Acos(dot);
        return (na * MathF.Sin((1 - t) * angle) + nb * MathF.Sin(t * angle)) / MathF.Sin(angle) * length;
    }

    /// <summary>Inverse of a placement; an axis of zero scale maps to zero.</summary>
    public static Matrix4x4 SafeInverse(in Matrix4x4 m)
    {
        if (Math.Abs(m.GetDeterminant()) > 1e-30f && Matrix4x4.Invert(m, out Matrix4x4 inverse))
            return inverse;
        // Transposed axes over their squared lengths: right for rotations with scale, zero where an axis is zero.
        Vector3 x = new(m.M11, m.M12, m.M13),
            y = new(m.M21, m.M22, m.M23),
            z = new(m.M31, m.M32, m.M33),
            t = m.Translation;
        x = Over(x);
        y = Over(y);
        z = Over(z);
        return new Matrix4x4(
            x.X,
            y.X,
            z.X,
            0,
            x.Y,
            y.Y,
            z.Y,
            0,
            x.Z,
            y.Z,
            z.Z,
            0,
            -Vector3.Dot(t, x),
            -Vector3.Dot(t, y),
            -Vector3.Dot(t, z),
            1
        );

        static Vector3 Over(Vector3 v) => v.LengthSquared() < 1e-24f ? Vector3.Zero : v / v.LengthSquared();
    }

    private static Vector3 AnyAcross(Vector3 v) =>
        Vector3.Normalize(Vector3.Cross(v, Math.Abs(v.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX));
}
