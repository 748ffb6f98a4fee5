using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>Where a camera has to stand to see something whole. Angles in degrees.</summary>
public static class CameraUtility
{
    private const float ToRadians = MathF.PI / 180,
        UsualPace = 60;

    /// <summary>How many usual frames this one stands for: what comes nearer by a share a frame keeps up where pictures are few.</summary>
    public static float FramesPassed => Math.Max(1, App.Current.Clock.UnscaledDelta * UsualPace);

    /// <summary>Half the horizontal angle of a camera with this vertical field of view.</summary>
    public static float CalculateFovHorizontal(float screen_width, float screen_height, float fov) =>
        MathF.Atan(screen_width / screen_height * MathF.Tan(fov / 2 * ToRadians)) / ToRadians;

    /// <summary>A width or height of 0 stands for the window's.</summary>
    public static Vector3 CalculateKeepInSightPosition(
        Bounds bounds,
        Quaternion rotation,
        float fov,
        float near_clip,
        float screen_width = 0,
        float screen_height = 0
    )
    {
        if (screen_width <= 0)
            screen_width = App.Current.Window.Width;
        if (screen_height <= 0)
            screen_height = App.Current.Window.Height;
        return CalculateKeepInSightPosition(
            CornersOf(bounds),
            rotation,
            fov / 2,
            CalculateFovHorizontal(screen_width, screen_height, fov),
            near_clip
        );
    }

    public static Vector3 CalculateKeepInSightPosition(
        IReadOnlyList<Vector3> points,
        Quaternion rotation,
        float half_vertical,
        float half_horizontal,
        float near_clip
    )
    {
        (float sin_v, float cos_v) = MathF.SinCos(half_vertical * ToRadians);
        (float sin_h, float cos_h) = MathF.SinCos(half_horizontal * ToRadians);
        float bottom = Furthest(0, -cos_v, -sin_v),
            top = Furthest(0, cos_v, -sin_v);
        float left = Furthest(-cos_h, 0, -sin_h),
            right = Furthest(cos_h, 0, -sin_h);
        float back = Furthest(0, 0, -1) + near_clip;

        float distance = Math.Max(back, Math.Max((left + right) / 2 / sin_h, (bottom + top) / 2 / sin_v));
        var place = new Vector3((right - left) / 2 / cos_h, (top - bottom) / 2 / cos_v, -distance);
        return Vector3.Transform(place, rotation);

        float Furthest(float x, float y, float z) => MathUtility.MaxDotVector(points, Vector3.Transform(new Vector3(x, y, z), rotation));
    }

    /// <summary>The same for a part of the picture, whose edges lie at -1 and 1.</summary>
    public static Vector3 CalculateKeepInSightPosition(
        Bounds bounds,
        Quaternion rotation,
        float fov,
        float aspect,
        Vector2 min,
        Vector2 max
    )
    {
        float height = MathF.Tan(fov / 2 * ToRadians),
            width = height * aspect;
        Vector3[] corners = [.. CornersOf(bounds).Select(corner => Vector3.Transform(corner, Quaternion.Conjugate(rotation)))];
        (float First, float Last) across = Reach(static corner => corner.X, min.X * width, max.X * width),
            along = Reach(static corner => corner.Y, min.Y * height, max.Y * height);
        float depth = Math.Min(
            (across.First - across.Last) / (max.X - min.X) / width,
            (along.First - along.Last) / (max.Y - min.Y) / height
        );
        var place = new Vector3(
            (across.First + across.Last + (min.X + max.X) * width * depth) / 2,
            (along.First + along.Last + (min.Y + max.Y) * height * depth) / 2,
            depth
        );
        return Vector3.Transform(place, rotation);

        // How far the eye may go before a corner leaves the part on one side, and has to go for the other, from depth 0.
        (float, float) Reach(Func<Vector3, float> axis, float from, float to) =>
            (corners.Min(corner => axis(corner) - from * corner.Z), corners.Max(corner => axis(corner) - to * corner.Z));
    }

    public static Vector3[] CornersOf(Bounds bounds) =>
        [
            .. Enumerable
                .Range(0, 8)
                .Select(i => bounds.Center + bounds.Extents * new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i & 4) / 2 - 1)),
        ];
}
