using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The machines set off: from one of five places, as chance will have it.</summary>
internal sealed class StartSceneCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_transit_time = 1.5f;

        /// <summary>Seconds of the race, which may run slower.</summary>
        public float TransitTime => m_transit_time;
    }

    /// <summary>From the first piece or from the machine; metres ahead of that; degrees from its way; metres above.</summary>
    private static readonly (bool IsAtSection, float Ahead, float Yaw, float Height)[] s_places =
    [
        (true, 0, 45, 0.5f),
        (true, 0, -45, 0.5f),
        (false, 0.5f, 180, 0.6f),
        (false, 0, 225, 0.6f),
        (false, 0, 135, 0.6f),
    ];

    /// <summary>Metres from the left to the right side of the picture, and that are seen of the way.</summary>
    private const float Shown = 0.44f,
        Stretch = 5;
    private const int Moments = 24;

    private readonly RaceUtility.TimeWatch m_time_watch = new(is_real_time: false);
    private readonly SoftTurn m_turn = new();
    private Parameter m_parameter = null!;
    private RailController? m_rail;

    /// <summary>Low before the machine, where the walls of its lane hide it from the place that was drawn.</summary>
    private Shot? m_shot;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object?.GetComponent<MachineObject>() is null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        (m_parameter, m_rail) = (parameter, target_object.GetComponentInParent<RailController>());
        (bool is_at_section, float ahead, float yaw, float height) = s_places[MathUtility.Random.Next(1000) % s_places.Length];
        Transform machine = target_object.Transform;
        Vector3 way = Vector3.Normalize(machine.Forward with { Y = 0 }),
            from = is_at_section && section_object is not null ? section_object.Transform.Position : machine.Position + way * ahead;
        Position = from + Vector3.Transform(way, Rotations.FromAngles(0, yaw, 0)) + new Vector3(0, height, 0);
        if (m_rail is not null && !SeesStart(m_rail))
        {
            m_shot = ShotTrial.FirstInSight(ShotBook.AtTheStart, m_rail, Stretch, is_whole: true)
                ?? ShotTrial.FirstInSight(ShotBook.AtTheStart, m_rail, Stretch);
            if (m_shot is null)
                return false;
        }
        m_time_watch.Reset();
        return Update(target_object);
    }

    private bool SeesStart(RailController rail)
    {
        for (int i = 0; i <= Moments; i++)
        {
            float distance = rail.DrawnDistance + Stretch * i / Moments;
            if (!Sight.Sees(Position, rail.Path, distance) || !Sight.SeesFlank(Position, rail.Path, distance))
                return false;
        }
        return true;
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        Vector3 machine = target_object.Transform.Position;
        if (m_shot is not null)
            Take(
                m_shot.Film(
                    m_rail!,
                    target_object.Transform,
                    CurrentCamera.Aspect,
                    Math.Min(1, m_time_watch.Elapse() / m_parameter.TransitTime),
                    rival: null,
                    m_turn
                )
            );
        else
        {
            FieldOfView = Shot.FieldFor(Shown, Vector3.Distance(Position, machine), CurrentCamera.Aspect, m_backup_fov);
            LookOver(machine);
        }
        return m_time_watch.IsWithin(m_parameter.TransitTime);
    }
}
