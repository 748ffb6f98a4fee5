/*
 * Shows a machine from a fixed place behind and above it while the picture narrows. Initialize
 * sets place and direction once, refuses a missing target or a parameter of another type with
 * false, and then runs the first Update itself. Later Updates change only the field of view, so
 * the camera doesn't follow a machine that moves. Update relies on the parameter that Initialize
 * has stored.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Down on the machine whose switch is turned on.</summary>
internal sealed class SwitchEventCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_offset_distance = 0.15f,
            m_offset_y = 0.15f,
            m_init_fov = 60,
            m_target_fov = 45,
            m_lerp_time = 0.75f;

        /// <summary>Metres behind the machine and above it.</summary>
        public float OffsetDistance => m_offset_distance;
        public float OffsetY => m_offset_y;
        public float InitFoV => m_init_fov;
        public float TargetFoV => m_target_fov;
        public float LerpTime => m_lerp_time;
    }

    private Parameter m_parameter = null!;
    private float m_elapse_time;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object == null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        Transform machine = target_object.Transform;
        Position = machine.Position - machine.Forward * parameter.OffsetDistance + new Vector3(0, parameter.OffsetY, 0);
        // Position must be set before this: the point looked at is lifted to the eye's height,
        // which keeps the view level.
        LookAt(machine.Position with { Y = Position.Y });
        return Update(target_object);
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        // From LerpTime on the target value holds, and a LerpTime of zero skips the easing
        // altogether.
        FieldOfView =
            m_elapse_time < m_parameter.LerpTime
                ? Easing.Cubic.Out(m_elapse_time, m_parameter.InitFoV, m_parameter.TargetFoV, m_parameter.LerpTime)
                : m_parameter.TargetFoV;
        m_elapse_time += App.Current.Clock.Delta;
        return true;
    }
}
