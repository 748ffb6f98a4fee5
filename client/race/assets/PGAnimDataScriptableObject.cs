namespace Tavrin.Client.Race;

/// <summary>How fast something turns, in degrees a second, and how long it takes to get there and to stop.</summary>
public struct RotationParameter
{
    [SceneData]
    public float m_max_angle,
        m_on_transit_time,
        m_off_transit_time;
    public readonly float MaxAngle => m_max_angle;
    public readonly float OnTransitTime => m_on_transit_time;
    public readonly float OffTransitTime => m_off_transit_time;
}

public sealed class PGAnimDataScriptableObject : EngineObject
{
    [SceneData]
    public RotationParameter WheelAnimData,
        RollerAnimData,
        SectionFanAnimData;
}
