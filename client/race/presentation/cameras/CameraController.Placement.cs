using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Where cameras stand that nobody has placed.</summary>
public sealed partial class CameraController
{
    private const float DEFAULT_CAMERA_HEIGHT = 0.9f;

    /// <summary>What a race's displays leave free of an upright picture, whose edges lie at -1 and 1: left of the cameras' keys, above the
    /// announcer, and below the running order of five or of three or at least below the clock.</summary>
    private const float FreeLeft = -0.98f,
        FreeRight = 0.72f,
        FreeBottom = -0.76f;
    private static readonly float[] s_free_tops = [0.36f, 0.54f, 0.82f];

    /// <summary>Wider pictures have the displays in their middle.</summary>
    private const float Upright = 0.65f;

    /// <summary>Straight above a box, which lies along the longer side of the picture and fits into it. 0 = the window's size.</summary>
    public static void SetBirdEyeCamera(Camera target_camera, Bounds target_bounds, float screen_width, float screen_height)
    {
        float width = screen_width > 0 ? screen_width : App.Current.Window.Width,
            height = screen_height > 0 ? screen_height : App.Current.Window.Height;
        Quaternion rotation = Rotations.FromAngles(89.9f, 0, 0);
        Vector3 size = target_bounds.Size;
        if (width < height && size.X > size.Z || width > height && size.X < size.Z)
            rotation *= Rotations.FromAngles(0, 0, -90);
        target_camera.Transform.SetPositionAndRotation(Vector3.UnitY, rotation);
        target_camera.Transform.LocalPosition = CameraUtility.CalculateKeepInSightPosition(
            target_bounds,
            target_camera.Transform.LocalRotation,
            target_camera.FieldOfView,
            target_camera.Near,
            width,
            height
        );
    }

    /// <summary>The whole course beside the keys, and below the running order where that costs no size.</summary>
    private static Vector3 AmongDisplays(Camera camera, Bounds bounds)
    {
        Transform eye = camera.Transform;
        if (camera.Aspect > Upright)
            return eye.LocalPosition;
        Vector3[] places = [.. s_free_tops.Select(top => Place(new Vector2(FreeLeft, FreeBottom), new Vector2(FreeRight, top)))];
        return places.First(place => place.Y < places[^1].Y + 0.01f);

        Vector3 Place(Vector2 min, Vector2 max) =>
            CameraUtility.CalculateKeepInSightPosition(bounds, eye.LocalRotation, camera.FieldOfView, camera.Aspect, min, max);
    }

    /// <summary>Completes a course's plan: places without a position get the course's corners, and a course without cameras gets one or
    /// two.</summary>
    public static void SetupNormalCameraPlacement(Course course_object)
    {
        CameraPlacementList plan = course_object.CameraList ??= new CameraPlacementList();
        if (plan.HasList)
            FillCorners(plan, BoxOf(course_object));
        else
            PlanAutomatically(plan, course_object, getStartCameraPosition(course_object));
    }

    private static void FillCorners(CameraPlacementList plan, Bounds box)
    {
        Vector3 min = box.Min;
        Vector3 max = box.Max;
        Queue<(float X, float Z)> corners = new([(min.X, min.Z), (min.X, max.Z), (max.X, max.Z), (max.X, min.Z)]);
        foreach (CameraPlacementList.CameraPlacement camera in plan.PlacementList)
            if (camera is { IsNormalCamera: true, IsNormalPositionCamera: false } && corners.TryDequeue(out (float X, float Z) corner))
                camera.Position = new Vector3(corner.X, DEFAULT_CAMERA_HEIGHT, corner.Z);
    }

    private static void PlanAutomatically(CameraPlacementList plan, Course course, Vector3 start)
    {
        CameraParameters parameters = ResourceUtility.GetCameraParams();
        int count = course.GetSectionCount();
        var settings = new CameraPlacementList.SettingsForAuto(plan.PlacementList, count);
        settings.Add(start);
        if (parameters.IncreaseThreshold < count)
            settings.Add(new Vector3(-start.X, start.Y, -start.Z));
        int half = count / 2 - parameters.AdjustStandby;
        settings.Split(half);
        if (course.IsCloseCourse())
            settings.Split(half + count / 2);
    }

    /// <summary>Beside the first piece, on the course's longer side.</summary>
    private static Vector3 getStartCameraPosition(Course course_object)
    {
        if (course_object.GetChildOfSections(0) is not { } first)
            return new Vector3(0, DEFAULT_CAMERA_HEIGHT, 0);
        Vector3 start = first.Transform.Position,
            extents = BoxOf(course_object).Extents;
        return extents.X > extents.Z
            ? new Vector3(start.X, DEFAULT_CAMERA_HEIGHT, start.Z < 0 ? -extents.Z : extents.Z)
            : new Vector3(start.X < 0 ? -extents.X : extents.X, DEFAULT_CAMERA_HEIGHT, start.Z);
    }

    internal static Bounds BoxOf(Course course) =>
        HierarchicalAABB.CalculateBoundVolume(course.SectionsObject, is_world: true, ExcludeHierarchicalAABB.TAG);
}
