using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Behind the own machine, on a spring: it stays back for a moment when the machine shoots off, and for good before a bridge that
/// the machine dives under.</summary>
internal sealed class StartEventCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_offset_distance = 0.15f,
            m_offset_y = 0.15f,
            m_max_spring_length = 0.2f;

        /// <summary>Metres behind the machine and above it.</summary>
        public float OffsetDistance => m_offset_distance;
        public float OffsetY => m_offset_y;
        public float MaxSpringLength => m_max_spring_length;
    }

    /// <summary>Metres before a bridge.</summary>
    private const float Room = 0.5f;

    private Parameter m_parameter = null!;
    private bool m_stays;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object == null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        Position = AnchorOf(target_object.Transform);
        return Update(target_object);
    }

    private Vector3 AnchorOf(Transform machine) =>
        machine.Position - machine.Forward * m_parameter.OffsetDistance + new Vector3(0, m_parameter.OffsetY, 0);

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        Vector3 anchor = AnchorOf(target_object.Transform),
            way = Position - anchor;
        float length = Math.Clamp(way.Length() * (1 - App.Current.Clock.Delta), 0, m_parameter.MaxSpringLength);
        Vector3 next = way.LengthSquared() > 1e-9f ? anchor + Vector3.Normalize(way) * length : anchor;
        m_stays = m_stays || !Sight.IsClear(next, next + target_object.Transform.Forward * Room);
        if (!m_stays)
            Position = next;
        LookAt(target_object.Transform.Position + new Vector3(0, m_parameter.OffsetY / 2, 0));
        return true;
    }
}
