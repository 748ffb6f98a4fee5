/*
 * Moves its element in each late update to where the target appears: the target's place in the
 * main camera's view is carried over to the interface camera. Refresh does this, and leaves the
 * element where it is while a camera or the target is missing; Place reckons a single point with
 * the current settings. With a reach set, the upper corners around the target are reckoned as
 * well, and the highest point wins.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Keeps an element of the interface over an object in space.</summary>
[Order(700)]
public sealed class Chase2DComponent : Component
{
    private const float FAR_AWAY = 100_000;

    [SceneData]
    private Camera? m_main_camera;

    [SceneData]
    private Camera? m_ui_camera;

    [SceneData]
    private Transform? m_chase_target;

    [SceneData]
    private Vector3 m_target_offset;

    /// <summary>Half the size of what mustn't be covered, around the object's own place; the element stands above all of it.</summary>
    [SceneData]
    private Vector3 m_target_reach;

    /// <summary>
    /// Added after the projection, so it doesn't shrink as the target moves away.
    /// </summary>
    [SceneData]
    private Vector2 m_ui_offset;

    [SceneData]
    private bool m_enable_back_culling = true;

    protected override void OnCreated() => GameObject.AddComponent<Roams>();

    public Camera? MainCamera
    {
        get => m_main_camera;
        set => m_main_camera = value;
    }
    public Camera? UICamera
    {
        get => m_ui_camera;
        set => m_ui_camera = value;
    }
    public Transform? ChaseTarget
    {
        get => m_chase_target;
        set => m_chase_target = value;
    }
    public Vector3 TargetOffset
    {
        get => m_target_offset;
        set => m_target_offset = value;
    }
    public Vector2 UIOffset
    {
        get => m_ui_offset;
        set => m_ui_offset = value;
    }
    public bool EnableBackCulling
    {
        get => m_enable_back_culling;
        set => m_enable_back_culling = value;
    }

    public bool IsValid() => m_main_camera != null && m_ui_camera != null && m_chase_target != null;

    public static Vector3 Convert3Dto2DPosition(
        Camera? main_camera,
        Camera? ui_camera,
        Vector3 target,
        Vector2 offset,
        bool enable_back_culling
    )
    {
        if (!main_camera.IsAlive() || !ui_camera.IsAlive())
            return Vector3.Zero;
        Vector3 seen = main_camera.WorldToViewport(target),
            place = ui_camera.ViewportToWorld(seen);
        // A point behind the camera can still project into the view, so it is put far aside
        // instead.
        if (enable_back_culling && seen.Z < 0)
            return new Vector3(FAR_AWAY, FAR_AWAY, place.Z); // behind the camera
        return new Vector3(place.X + offset.X, place.Y + offset.Y, enable_back_culling ? place.Z : 0);
    }

    public void Refresh()
    {
        if (!IsValid())
            return;
        // The offset is along the axes of the world and doesn't turn with the target; the reach
        // below does.
        Vector3 place = Place(m_chase_target!.Position + m_target_offset);
        if (m_target_reach != Vector3.Zero)
            for (int corner = 0; corner < 4; corner++)
            {
                // Corners 0 to 3 give (-1, 1, -1), (1, 1, -1), (-1, 1, 1) and (1, 1, 1): the four
                // upper ones. Which looks highest depends on the camera, so all are tried.
                var end = new Vector3(corner % 2 * 2 - 1, 1, corner / 2 * 2 - 1);
                // Only the height is taken from a corner; X and Z stay those of the target's own
                // point.
                place.Y = Math.Max(
                    place.Y,
                    Place(m_chase_target.Position + Vector3.Transform(end * m_target_reach, m_chase_target.Rotation)).Y
                );
            }
        Transform.Position = place;
    }

    private Vector3 Place(Vector3 target) => Convert3Dto2DPosition(m_main_camera, m_ui_camera, target, m_ui_offset, m_enable_back_culling);

    protected override void OnLateUpdate()
    {
        Refresh();
        // Looks at the target's own switch, not at those of its parents. Nothing here switches the
        // element on again, so whoever brings the target back has to do that.
        if (m_chase_target.IsAlive() && !m_chase_target.GameObject.ActiveSelf)
            GameObject.SetActive(false);
    }
}
