/*
 * Poses the camera for views of a single object: a still thumbnail, a turntable, and a flat
 * picture from above that can be dragged and pinched. SetThumbnail, StartPreviewDemo and
 * EndPreviewDemo place the camera and choose the handler for the coming frames through Show. The
 * finger handlers form a small state machine, replacing one another in m_update_action as fingers
 * touch and lift. A gesture starts only with a touch inside the rectangle of m_render_texture,
 * which must be set before.
 */
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Views that aren't modes of their own: the pose of a thumbnail, a turntable, and a flat picture from above that fingers push about.
public sealed partial class CourseEditCamera
{
    private const float TURNS = 45,
        DEMO_DISTANCE = 0.9f,
        DEMO_HEIGHT = 0.8f,
        ROOM = 0.8f,
        SMALLEST = 0.5f,
        PINCH = 0.1f;

    [SceneData]
    private float m_zoom_speed = 0.00005f,
        m_move_speed = 0.15f;
    private Vector3 m_look_at;
    private Vector2 m_point_0;
    private float m_point_distance;

    /// <summary>
    /// Clears the late action too, so a handler left over from a course mode cannot go on moving
    /// the camera after the new pose is set.
    /// </summary>
    private void Show(Action? update) => (m_target_camera.IsOrthographic, m_update_action, m_late_update_action) = (false, update, null);

    /// <param name="position">Pitch, yaw and distance from the origin.</param>
    public void SetThumbnail(GameObject? target, Vector3 position)
    {
        if (!target.IsAlive())
            return;
        Quaternion rotation = Rotations.FromAngles(position.X, position.Y, 0);
        Transform.SetPositionAndRotation(Vector3.Transform(-Vector3.UnitZ, rotation) * position.Z, rotation);
        m_look_at = Measure(target).Center;
        Show(update_Default);
    }

    public void StartPreviewDemo(GameObject? target)
    {
        if (!target.IsAlive())
            return;
        Bounds box = Measure(target);
        m_look_at = box.Center;
        // The distance grows with the object: extents of length 10 put the camera 9 away along Z,
        // while the added height stays 0.8.
        Transform.SetPositionAndRotation(
            m_look_at + new Vector3(0, DEMO_HEIGHT, box.Extents.Length() * DEMO_DISTANCE),
            Quaternion.Identity
        );
        Show(update_PreviewDemo);
    }

    private void update_PreviewDemo()
    {
        Quaternion turn = Rotations.AngleAxis(TURNS * App.Current.Clock.Delta, Vector3.UnitY);
        // Turning the offset about the Y axis keeps both radius and height. The angle scales with
        // the frame's time, so the speed does not depend on the frame rate.
        Transform.Position = m_look_at + Vector3.Transform(Transform.Position - m_look_at, turn);
        Transform.LookAt(m_look_at);
    }

    public void EndPreviewDemo(GameObject? target)
    {
        Show(update_Default);
        // Has to follow Show, which switches the camera to perspective.
        m_target_camera.IsOrthographic = true;
        Reset(target);
    }

    /// <summary>All of it, straight from above.</summary>
    public void Reset(GameObject? target)
    {
        if (!target.IsAlive() || m_target_camera.Target.OrNull() is not { } picture)
            return;
        Bounds box = Measure(target);
        Quaternion rotation = Rotations.FromAngles(90, 0, 0);
        if (box.Size.X > box.Size.Y && m_target_camera.Aspect >= 1)
            rotation *= Rotations.FromAngles(0, 0, -90);
        Transform.SetPositionAndRotation(
            CameraUtility.CalculateKeepInSightPosition(
                box,
                rotation,
                m_target_camera.FieldOfView,
                m_target_camera.Near,
                picture.Width,
                picture.Height
            ),
            rotation
        );
        // Needs the position set just above: a camera 10 above the top of the box gets a size of
        // 8.
        m_target_camera.OrthographicSize = (Transform.Position.Y - box.Max.Y) * ROOM;
    }

    private void update_Default()
    {
        if (
            !m_render_texture.IsAlive()
            || !CommonInput.IsPush(0)
            || InputController.IsIgnoreInput()
            || !App.Current.Interface.ScreenPlace(m_render_texture.RectTransform!).Contains(CommonInput.GetPosition(0))
        )
            return;
        m_point_0 = CommonInput.GetPosition(0);
        m_update_action = update_Move;
    }

    private void update_Move()
    {
        if (CommonInput.IsPush(1))
        {
            m_point_distance = Vector2.Distance(CommonInput.GetPosition(0), CommonInput.GetPosition(1));
            m_update_action = update_Zoom;
            return;
        }
        if (!CommonInput.IsInput(0))
        {
            m_update_action = update_Default;
            return;
        }
        // Old minus new position, so the camera moves against the finger and the picture follows
        // it. m_point_0 is renewed every frame, which makes this one frame's step and not the
        // whole drag.
        Vector2 way = (m_point_0 - CommonInput.GetPosition(0)) * m_move_speed;
        m_point_0 = CommonInput.GetPosition(0);
        Transform.Position += Transform.Up * way.Y + Transform.Right * way.X;
    }

    private void update_Zoom()
    {
        if (!CommonInput.IsInput(1))
        {
            // Not back to update_Move: m_point_0 is stale after a pinch, and the picture would
            // jump. The remaining finger has to be lifted and pushed anew.
            m_update_action = update_Default;
            return;
        }
        float distance = Vector2.Distance(CommonInput.GetPosition(0), CommonInput.GetPosition(1));
        // Spreading the fingers makes the difference negative, which shrinks the visible area and
        // so magnifies. The lower limit keeps the size above zero.
        m_target_camera.OrthographicSize = Math.Max(
            m_target_camera.OrthographicSize + (m_point_distance - distance) * PINCH * m_zoom_speed,
            SMALLEST
        );
        m_point_distance = distance;
    }
}
