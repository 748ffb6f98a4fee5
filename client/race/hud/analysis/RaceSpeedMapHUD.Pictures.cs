/*
 * Renders the coloured course into two textures, one by speed and one by damage, and sets the
 * start marks on them. MakePictures runs on opening and for each newly chosen rival: it borrows a
 * camera, changes it and the course, captures twice and then restores them. The same sections are
 * recoloured between the captures, so the order of analysis and capture is fixed. The textures
 * belong to this object, which destroys them before new ones are made and when it goes itself.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The course from straight above, once by speed and once by damage.</summary>
public sealed partial class RaceSpeedMapHUD
{
    private void MakePictures()
    {
        ReleasePictures();
        if (
            m_args.SpeedMapData is not { } analysis
            || m_args.CourseObject is not { } course
            || course == null
            || m_args.TargetLaneNoList.Length == 0
        )
            return;
        Camera camera = m_args.RenderCamera.OrNull() ?? OwnCamera();
        Vector3 place = camera.Transform.Position;
        Quaternion rotation = camera.Transform.Rotation;
        bool was_on = camera.Enabled;
        bool had_haze = camera.HasHaze;
        bool had_culling = course.IsBirdEyeCulling;
        Color background = camera.BackgroundColor;
        camera.HasHaze = false;
        camera.BackgroundColor = Color.Clear;
        // The first index comes unchecked from the arguments: 5 with three lanes is taken as 2.
        byte lane = m_args.TargetLaneNoList[Math.Clamp(m_target_index, 0, m_args.TargetLaneNoList.Length - 1)];
        // Needed before the loop below, because it sets TargetData for the chosen lane.
        analysis.AnalyzeSpeedMap(lane, is_damage_map: false);
        foreach (SpeedMapData? run in (SpeedMapData?[])[analysis.BaseData, analysis.TargetData])
            if (run is not null)
                run.AwakeningCount = ResultOf(run)?.AwakeningSkillActvCount ?? 0;

        Vector2 size = m_speed_raw_image.RectTransform!.Rect.Size;
        CameraController.SetBirdEyeCamera(camera, course.GetCourseBounds(), size.X, size.Y);
        course.PropManageList.SetVisibleActiveProps(false);
        course.SetBirdEyeCulling(true);
        // The marks are projected from the camera's new place, so they have to follow
        // SetBirdEyeCamera.
        PlaceStartLine(camera, course, size, m_speed_start_line);
        PlaceStartLine(camera, course, size, m_damage_start_line);
        m_speed_raw_image.Texture = m_speed_map_image = Capture(camera, course, size);
        analysis.AnalyzeSpeedMap(lane, is_damage_map: true);
        m_damage_raw_image.Texture = m_damage_map_image = Capture(camera, course, size);
        analysis.ResetSpeedMap();
        course.PropManageList.SetVisibleActiveProps(true);
        course.SetBirdEyeCulling(had_culling);
        camera.Transform.SetPositionAndRotation(place, rotation);
        camera.Enabled = was_on;
        camera.HasHaze = had_haze;
        camera.BackgroundColor = background;

        m_base_row.Show(analysis.BaseData);
        m_target_row.Show(analysis.TargetData);
        ShowView();
    }

    private static Texture? Capture(Camera camera, Course course, Vector2 size) =>
        ObjectSnapshot.CaptureThumbnail(
            course.SectionsObject,
            camera,
            ObjectSnapshot.GetDefaultThumnailLayer(),
            (int)size.X,
            (int)size.Y,
            is_alpha_adjusted: false
        );

    /// <summary>For races that have no second camera to lend.</summary>
    private Camera OwnCamera()
    {
        // Made once and kept for later pictures; OnDestroyed removes it.
        if (m_own_camera != null)
            return m_own_camera;
        m_own_camera = new GameObject("analysis camera").AddComponent<Camera>();
        m_own_camera.Enabled = false;
        m_own_camera.FieldOfView = 40;
        m_own_camera.Near = 0.05f;
        m_own_camera.Far = 100;
        return m_own_camera;
    }

    /// <summary>The mark lies where the first section begins and points along it.</summary>
    private static void PlaceStartLine(Camera camera, Course course, Vector2 size, RectTransform marker)
    {
        if (course.GetSection(0) is not { } first)
            return;
        Transform start = first.GetStartPoint();
        var seen = Vector3.Transform(start.Position - camera.Transform.Position, Quaternion.Inverse(camera.Transform.Rotation));
        var ahead = Vector3.Transform(start.Forward, Quaternion.Inverse(camera.Transform.Rotation));
        // Picture units for one unit of the course at that depth; pi / 360 turns degrees into half
        // the angle in radians. A height of 400, an angle of 40 and a depth of 10 give about 55.
        // The floor of 0.01 keeps the divisor above zero.
        float scale = size.Y / (2 * MathF.Tan(camera.FieldOfView * MathF.PI / 360) * Math.Max(seen.Z, 0.01f));
        marker.AnchoredPosition = new Vector2(seen.X, seen.Y) * scale;
        // A direction of (0, 1) gives 0 degrees and (1, 0) gives -90, so the unturned mark has to
        // point up.
        marker.LocalRotation = Rotations.FromAngles(new Vector3(0, 0, MathF.Atan2(-ahead.X, ahead.Y) * 180 / MathF.PI));
    }

    private void ReleasePictures()
    {
        // The images let go of the textures before these are destroyed.
        m_speed_raw_image.Texture = m_damage_raw_image.Texture = null;
        Destroy(m_speed_map_image);
        Destroy(m_damage_map_image);
        m_speed_map_image = null;
        m_damage_map_image = null;
    }

    protected override void OnDestroyed()
    {
        ReleasePictures();
        Destroy(m_own_camera.OrNull()?.GameObject);
    }
}
