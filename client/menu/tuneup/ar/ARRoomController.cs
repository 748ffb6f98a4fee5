using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>
/// Stands in for the camera of a phone, which a desktop doesn't have: a room with a desk. The player looks around by dragging and walks
/// with the arrow keys or W, A, S and D; what he points at is found as a surface.
/// </summary>
public sealed class ARRoomController : Component
{
    private const string ROOM = "Menu/Workroom/Room";
    private const float AIM = 1.35f,
        STEP = 0.14f,
        FOLLOW = 0.2f,
        TURN = 70,
        STEEPEST = 80,
        FIRST_PITCH = 30;
    private const int PUSHES = 40;

    /// <summary>How near the player steps up to a thing, and how high his eyes are over it, both by its size.</summary>
    private const float DISTANCE = 4.4f,
        HEIGHT = 2.6f,
        NEAREST = 2,
        STANDING = 1.36f,
        HALF_TURN = 180;

    /// <summary>Far from where the garage and courses stand, so that none shows in the other's pictures.</summary>
    private static readonly Vector3 s_place = new(0, 40, 20),
        s_room_min = new(-2.9f, 0.2f, -13.9f),
        s_room_max = new(2.6f, 2.4f, 1.3f);

    private GameObject m_room = null!;
    private Camera m_camera = null!;
    private ARSurface[] m_surfaces = [];
    private ARObstacle[] m_obstacles = [];
    private Transform m_aim = null!;
    private Vector3 m_goal;
    private float m_yaw,
        m_pitch = FIRST_PITCH;
    private Transform? m_watched;
    private (Vector3 goal, float yaw, float pitch) m_before;
    private bool m_is_detected;

    /// <summary>Told once, of the first surface.</summary>
    public ARScene.OnPlaneDetectedDelegate? OnPlaneDetected { get; set; }
    public Camera Camera => m_camera;

    /// <summary>How far the machine reaches to all sides of its middle.</summary>
    public float Room { get; set; } = 0.08f;

    /// <summary>A ring shows where the machine would stand.</summary>
    public bool IsAiming { get; set; }

    protected override void OnCreated()
    {
        m_room = Instantiate(App.Current.Assets.Load<GameObject>(ROOM)!);
        m_room.Transform.Position = s_place;
        m_camera = m_room.GetComponentInChildren<Camera>()!;
        m_camera.GameObject.AddComponent<CameraRaycasterController>(); // lamps glow only when somebody tells them that they are seen
        m_surfaces = [.. m_room.GetComponentsInChildren<ARSurface>()];
        m_obstacles = [.. m_room.GetComponentsInChildren<ARObstacle>()];
        m_aim = m_room.Transform.Find("aim")!;
        m_goal = m_camera.Transform.Position;
        Look();
    }

    protected override void OnDestroyed() => Destroy(m_room.OrNull());

    /// <summary>Where a thing would stand that is put down in the middle of the picture, facing away from the player.</summary>
    public bool GetClickedPositionAndRotation(ref Vector3 position, ref Quaternion rotation)
    {
        Vector3 origin = m_camera.Transform.Position;
        Vector3 direction = m_camera.Transform.Forward;
        foreach (bool is_endless in (ReadOnlySpan<bool>)[false, true])
        {
            (Vector3 point, Vector3 place)[] hits =
            [
                .. m_surfaces
                    .Where(one => one.HasRoom(Room))
                    .Select(one => (one, distance: one.Hit(origin, direction, is_endless)))
                    .Where(static hit => !float.IsInfinity(hit.distance))
                    .OrderBy(static hit => hit.distance)
                    .Select(hit => (origin + direction * hit.distance, PlaceOn(hit.one, origin + direction * hit.distance))),
            ];
            if (hits.Length == 0)
                continue;
            position = is_endless ? hits.MinBy(static hit => Vector3.Distance(hit.point, hit.place)).place : hits[0].place;
            rotation = Rotations.FromAngles(0, MathF.Atan2(position.X - origin.X, position.Z - origin.Z) * HALF_TURN / MathF.PI, 0);
            return true;
        }
        return false;
    }

    /// <summary>Things push the machine aside. Where they leave no room between them, it stands nearer to the surface's middle.</summary>
    private Vector3 PlaceOn(ARSurface surface, Vector3 point)
    {
        Vector3 place = surface.Within(point, Room);
        for (int i = 0; i < PUSHES && InTheWay(place) is { } thing; i++)
            place = surface.Within(thing.Beside(place, Room), Room);
        Vector3 narrow = place;
        for (int i = 1; i <= PUSHES && InTheWay(place) is not null; i++)
            place = Vector3.Lerp(narrow, surface.Transform.Position, (float)i / PUSHES);
        return place;
    }

    private ARObstacle? InTheWay(Vector3 place) => m_obstacles.FirstOrDefault(one => one.IsInTheWay(place, Room));

    /// <summary>The player steps up to the machine and keeps it in the middle of the picture while he walks; with none he stands where he
    /// came from.</summary>
    public void Watch(Transform? machine)
    {
        if (machine is null)
        {
            if (m_watched is not null)
                (m_goal, m_yaw, m_pitch) = m_before;
            m_watched = null;
            return;
        }
        if (m_watched is null)
            m_before = (m_goal, m_yaw, m_pitch);
        m_watched = machine;
        Vector3 away = (m_goal - machine.Position) with { Y = 0 };
        away = away.LengthSquared() < 1e-4f ? -Vector3.UnitZ : Vector3.Normalize(away);
        Go(machine.Position + away * DISTANCE * Room + Vector3.UnitY * Math.Min(HEIGHT * Room, STANDING));
    }

    /// <param name="drag">In pixels.</param>
    public void LookAround(Vector2 drag)
    {
        drag *= TURN / App.Current.Window.Height;
        m_yaw = m_yaw - drag.X;
        m_pitch = Math.Clamp(m_pitch + drag.Y, -STEEPEST, STEEPEST);
    }

    protected override void OnUpdate()
    {
        foreach (KeyStroke stroke in App.Current.Input.KeyStrokes)
            Walk(stroke.Key);
        m_camera.Transform.Position += (m_goal - m_camera.Transform.Position) * FOLLOW;
        Look();
        Vector3 position = default;
        Quaternion rotation = default;
        bool is_found = GetClickedPositionAndRotation(ref position, ref rotation);
        m_aim.GameObject.SetActive(IsAiming && is_found);
        m_aim.Position = position;
        m_aim.LocalScale = new Vector3(Room * AIM);
        if (m_is_detected || !is_found)
            return;
        m_is_detected = true;
        OnPlaneDetected?.Invoke(position, rotation);
    }

    private void Walk(string key)
    {
        Vector2 step = key switch
        {
            "Up" or "W" => Vector2.UnitY,
            "Down" or "S" => -Vector2.UnitY,
            "Left" or "A" => -Vector2.UnitX,
            "Right" or "D" => Vector2.UnitX,
            _ => default,
        };
        Vector3 goal =
            m_goal
            + Vector3.Transform(
                new Vector3(step.X, 0, step.Y) * (m_watched is null ? STEP : STEP * Math.Min(1, 4 * Room)),
                Rotations.FromAngles(0, m_yaw, 0)
            );
        if (m_watched.OrNull() is not { } machine || Vector3.Distance(goal, machine.Position) >= NEAREST * Room)
            Go(goal);
    }

    private void Go(Vector3 goal) => m_goal = Vector3.Clamp(goal, s_place + s_room_min, s_place + s_room_max);

    private void Look()
    {
        if (m_watched.OrNull() is { } machine)
        {
            m_camera.Transform.LookAt(machine.Position);
            Vector3 angles = m_camera.Transform.Angles;
            m_pitch = angles.X > HALF_TURN ? angles.X - 2 * HALF_TURN : angles.X;
            m_yaw = angles.Y;
        }
        else
            m_camera.Transform.Rotation = Rotations.FromAngles(m_pitch, m_yaw, 0);
    }
}
