/*
 * Films a machine that has come off its section, from the frozen moment until its power goes.
 * Initialize compares the headings at the section's two ends to choose a path, may cut closer, and
 * stops race time; it must have returned true before Update runs. Each Update draws m_place
 * towards the spot Goal gives, then fits lens and rotation to it. The approach runs on unscaled
 * time, the swing and the lens on Clock.Delta. Terminate has to follow, because it alone gives the
 * race its normal time back.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A machine leaves the track: the race holds its breath, then goes on at half speed while the camera swings round the
/// machine.</summary>
internal sealed class CourseOutSceneCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_offset_forward = 0.5f,
            m_offset_y = 0.5f,
            m_stop_interpolate_time = 1,
            m_stop_threshold_ratio = 0.7f,
            m_effect_time_scale = 0.5f,
            m_init_fov = 45,
            m_target_fov = 70,
            m_fov_interpolate_time = 1.5f;

        /// <summary>Metres behind the piece, where the camera doesn't swing, and above.</summary>
        public float OffsetForward => m_offset_forward;
        public float OffsetY => m_offset_y;

        /// <summary>Real seconds of the approach, and the share of it after which the race goes on.</summary>
        public float StopInterpolateTime => m_stop_interpolate_time;
        /// <summary>
        /// Compared with the eased arrival, not with elapsed seconds.
        /// </summary>
        public float StopThresholdRatio => m_stop_threshold_ratio;
        public float EffectTimeScale => m_effect_time_scale;
        public float InitFieldOfView => m_init_fov;
        public float TargetFieldOfView => m_target_fov;
        public float FieldOfViewInterpolateTime => m_fov_interpolate_time;
    }

    private enum CourseOutType
    {
        StraightType,
        CurveType,
        OtherType,
    }

    /// <summary>
    /// Distance is the level radius of the swing, Aside the sidestep when the view is blocked,
    /// Blocked the length of that test ray, and Filmed how far off the old camera may stand before
    /// the shot cuts.
    /// </summary>
    private const float Distance = 0.75f,
        Aside = 0.4f,
        Blocked = 0.5f,
        Filmed = 1.2f,
        SAME = 1000;

    private static readonly Vector3 s_roof = new(0, 0.042f, 0);

    /// <summary>Degrees on the way round the machine.</summary>
    private static readonly float[] s_swing = [15, 30, 45, 60, 75, 90, 105, 120, 135, 150, 165];

    private Parameter m_parameter = null!;
    private MachineObject m_machine_object = null!;
    private Transform m_start_point = null!,
        m_end_point = null!;
    private CourseOutType m_course_out_type;
    private BGObject? m_scenery;
    /// <summary>
    /// Signed degrees for Round; for OtherType only a choice of side. Neither clock below is set
    /// back in Initialize, so an instance serves one shot.
    /// </summary>
    private float m_end_angle,
        m_interpolate_time,
        m_fov_ease_time;
    /// <summary>
    /// The place before KeepInside corrects it, so the scenery's limits never bend the path of
    /// later frames.
    /// </summary>
    private Vector3 m_place,
        m_behind;
    private Quaternion m_rotation;

    /// <summary>Where the machine stood in the picture before; it comes to the middle from there.</summary>
    private Quaternion? m_aside;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (
            target_object?.GetComponent<MachineObject>() is not { } machine
            || section_object?.GetEndPoint() is not { } end
            || camera_param is not Parameter parameter
        )
            return false;
        // Comes after the checks: a refused shot leaves race time running as it was.
        base.Initialize(current_camera, target_object, section_object, camera_param);
        (m_parameter, m_machine_object, m_start_point, m_end_point) = (parameter, machine, section_object.GetStartPoint(), end);
        m_scenery = target_object.GetComponentInParent<Course>()?.GetBackGround()?.GetComponent<BGObject>();
        m_place = Position;
        m_rotation = Rotation;
        Vector3 place = machine.Transform.Position;
        m_behind = -m_start_point.Forward;
        if (Vector3.Distance(m_place, place) > Filmed) // a cut leads there, not a swing over the course
        {
            Vector3 above = place + new Vector3(0, parameter.OffsetY / 2, 0);
            // Turns round only if the other side is clear; with both blocked it stays behind. A
            // straight swing later starts from the same side.
            if (!IsSeenFrom(above + m_behind * Distance) && IsSeenFrom(above - m_behind * Distance))
                m_behind = -m_behind; // a bridge stands behind it
            m_place = above + m_behind * Distance;
            // No old view to blend from after a cut.
            m_aside = Quaternion.Identity;
        }
        bool is_odd = MathUtility.Random.Next(100) % 2 == 1;
        // A lane change keeps the heading too, but goes to OtherType.
        if (RaceUtility.IsEqualVector(m_start_point.Forward, end.Forward, SAME) && section_object.LaneChangeType == 0)
        {
            m_course_out_type = CourseOutType.StraightType;
            // Round the side where fewer things stand between.
            int left = s_swing.Count(angle => IsSeenFrom(Round(place, m_behind, -angle))),
                right = s_swing.Count(angle => IsSeenFrom(Round(place, m_behind, angle)));
            // Seven clear views on the left against four on the right give -180; at five each the
            // coin decides.
            m_end_angle = left > right || left == right && is_odd ? -180 : 180;
        }
        else if (RaceUtility.IsEqualVector(m_start_point.Right, end.Forward, SAME))
        {
            // The exit points to the entry's right; in the next case, to its left.
            m_course_out_type = CourseOutType.CurveType;
            m_end_angle = -90;
        }
        else if (RaceUtility.IsEqualVector(end.Right, m_start_point.Forward, SAME))
        {
            m_course_out_type = CourseOutType.CurveType;
            m_end_angle = 90;
        }
        else
        {
            m_course_out_type = CourseOutType.OtherType;
            m_end_angle = is_odd ? 180 : 0;
        }
        RaceUtility.SetRaceTimeScale(0);
        return true;

        bool IsSeenFrom(Vector3 eye) => Sight.IsClear(eye, place + s_roof);
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null || target_object != m_machine_object.OrNull()?.GameObject)
            return false;
        m_interpolate_time += App.Current.Clock.UnscaledDelta;
        // Past the end it is exactly 1, and a time of zero never reaches the easing.
        float arrival =
            m_interpolate_time < m_parameter.StopInterpolateTime
                ? Easing.Exponential.Out(m_interpolate_time, 0, 1, m_parameter.StopInterpolateTime)
                : 1;
        // Set anew each frame, so the race returns to full speed in the frame the power goes,
        // which is also the last one.
        if (arrival >= m_parameter.StopThresholdRatio)
            RaceUtility.SetRaceTimeScale(m_machine_object.IsPowerOn ? m_parameter.EffectTimeScale : 1);

        Vector3 target = target_object.Transform.Position;
        // The share applies to what is left since the last frame, not to the whole way: at 0.5
        // half the remaining gap closes now, and at 1 the camera sits on the goal. Goal still
        // reads the swing time of the frame before.
        m_place = target + Swing(m_place - target, Goal(target) - target, arrival);
        m_fov_ease_time += App.Current.Clock.Delta;
        FieldOfView =
            m_fov_ease_time < m_parameter.FieldOfViewInterpolateTime
                ? Easing.Cubic.Out(
                    m_fov_ease_time,
                    m_parameter.InitFieldOfView,
                    m_parameter.TargetFieldOfView,
                    m_parameter.FieldOfViewInterpolateTime
                )
                : m_parameter.TargetFieldOfView;
        Position = m_scenery?.KeepInside(m_place) ?? m_place;
        LookOver(target);
        // Taken once, after LookOver: the turn from the new view back to the old one. Applied in
        // full it gives the old picture, and it fades as arrival nears 1.
        m_aside ??= Quaternion.Inverse(Rotation) * m_rotation;
        Rotation *= Rotations.Slerp(m_aside.Value, Quaternion.Identity, arrival);
        return m_machine_object.IsPowerOn;
    }

    /// <summary>Round the machine: the straight way would lead over it.</summary>
    private static Vector3 Swing(Vector3 old, Vector3 next, float share)
    {
        // The remainder picks the shorter way: from 170 to -170 degrees is 20, not -340. A share
        // of 0.5 then leads to 180, with radius and height halfway as well.
        float angle = MathF.Atan2(old.X, old.Z),
            turn = MathF.IEEERemainder(MathF.Atan2(next.X, next.Z) - angle, MathF.Tau);
        float away = float.Lerp((old with { Y = 0 }).Length(), (next with { Y = 0 }).Length(), share);
        (float sin, float cos) = MathF.SinCos(angle + turn * share);
        return new Vector3(sin * away, float.Lerp(old.Y, next.Y, share), cos * away);
    }

    /// <summary>
    /// World position, worked out each frame because the machine may still move.
    /// </summary>
    private Vector3 Goal(Vector3 machine)
    {
        var up = new Vector3(0, m_parameter.OffsetY, 0);
        if (m_course_out_type == CourseOutType.OtherType)
        {
            Vector3 beyond = m_end_point.Position + m_end_point.Forward * m_parameter.OffsetForward + up;
            using var scope = new PhysicsSyncTransformScope(is_auto_sync: false);
            // Looks back from the camera's spot at its own height. With the default OffsetForward
            // the ray ends just above the end point; change one length and the other needs a look.
            bool is_blocked = App.Current.Physics.Raycast(beyond, -m_end_point.Forward, out _, Blocked, RaceLayer.BGCollideMask);
            return is_blocked ? beyond + m_end_point.Right * (m_end_angle < 90 ? Aside : -Aside) : beyond;
        }
        // Two seconds for 180 degrees, one for 90: the same mean pace.
        float time = m_course_out_type == CourseOutType.StraightType ? 2 : 1,
            angle = m_fov_ease_time < time ? Easing.Exponential.InOut(m_fov_ease_time, 0, m_end_angle, time) : m_end_angle;
        return Round(machine, m_course_out_type == CourseOutType.StraightType ? m_behind : m_start_point.Forward, angle);
    }

    private Vector3 Round(Vector3 machine, Vector3 from, float angle) =>
        machine + Vector3.Transform(from, Rotations.FromAngles(0, angle, 0)) * Distance + new Vector3(0, m_parameter.OffsetY, 0);

    /// <summary>
    /// Another machine leaving the track counts as the same event and doesn't change whom this shot
    /// films; only the goal differs.
    /// </summary>
    public override bool IsEqualEvent(in EventData check_data) => check_data.CameraType != EventCameraType.GOAL_SCENE;

    public override void Terminate()
    {
        base.Terminate();
        RaceUtility.ResetTimeScale();
    }
}
