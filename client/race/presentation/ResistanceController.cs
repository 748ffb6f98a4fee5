/*
 * Turns two contacts, ground and wall, into values that ease over time, with two flags for when
 * the side value passes its thresholds. Initialize stores the shift data and resets the state;
 * then each Update notices a change of contact, restarts that contact's timer, adds the passed
 * time and reads the values off the curves.
 */
namespace Tavrin.Client.Race;

/// <summary>How the two resistances of a machine's sound move after a contact has begun or ended.</summary>
[SceneData]
public sealed class ResistanceShiftData
{
    /// <summary>From one percentage to another.</summary>
    [SceneData]
    public sealed class GroundShiftData
    {
        public float ShiftTime;
        public int StartBias,
            TargetBias;
    }

    /// <summary>Above the first threshold the wall rubs, above the second the rollers run.</summary>
    [SceneData]
    public sealed class FenceShiftData
    {
        public float ShiftTime,
            Threshold0,
            Threshold1;
    }

    public GroundShiftData OnGround = new(),
        InAerial = new();
    public FenceShiftData OnFence = new(),
        OffFence = new();

    public GroundShiftData GetGroundData(bool on_ground) => on_ground ? OnGround : InAerial;

    public FenceShiftData GetFenceData(bool is_collide_fence) => is_collide_fence ? OnFence : OffFence;
}

/// <summary>How hard a machine has it: the motor right after a landing, the rollers along a wall. Both change softly, from 0 to
/// 1.</summary>
public sealed class ResistanceController
{
    private ResistanceShiftData? m_parameter;
    private bool m_is_on_ground,
        m_is_on_fence;
    private float m_ground_time,
        m_fence_time,
        m_start_value;

    public float GroundResistanceValue { get; private set; } = 1;
    public float SideResistanceValue { get; private set; }
    public bool IsSideResisted { get; private set; }
    public bool IsSideResistedSub { get; private set; }

    public void Initialize(ResistanceShiftData? parameter)
    {
        m_parameter = parameter;
        m_is_on_ground = m_is_on_fence = IsSideResisted = IsSideResistedSub = false;
        m_ground_time = m_fence_time = m_start_value = SideResistanceValue = 0;
        GroundResistanceValue = 1;
    }

    public void Update(bool on_ground, bool is_collide_fence, float delta_time)
    {
        if (on_ground != m_is_on_ground)
        {
            m_is_on_ground = on_ground;
            m_ground_time = 0;
        }
        if (is_collide_fence != m_is_on_fence)
        {
            m_is_on_fence = is_collide_fence;
            m_fence_time = 0;
            // The side value goes on from where it stands: leaving the wall at 0.4 falls from 0.4,
            // not from 1. The ground value instead starts again at StartBias.
            m_start_value = SideResistanceValue;
        }
        m_ground_time += delta_time;
        m_fence_time += delta_time;
        // Without data both values are full and both flags keep the false from Initialize, so no
        // wall sound follows from them.
        if (m_parameter is null)
        {
            GroundResistanceValue = SideResistanceValue = 1;
            return;
        }
        ResistanceShiftData.GroundShiftData ground = m_parameter.GetGroundData(on_ground);
        // Biases are percentages, so a TargetBias of 80 ends at 0.8. Once ShiftTime is reached the
        // target is taken directly, which is at once for a ShiftTime of 0.
        GroundResistanceValue =
            0.01f
            * (
                m_ground_time >= ground.ShiftTime
                    ? ground.TargetBias
                    : Easing.Exponential.Out(m_ground_time, ground.StartBias, ground.TargetBias, ground.ShiftTime)
            );

        ResistanceShiftData.FenceShiftData fence = m_parameter.GetFenceData(is_collide_fence);
        if (m_fence_time >= fence.ShiftTime)
            SideResistanceValue = is_collide_fence ? 1 : 0;
        else
            SideResistanceValue = is_collide_fence
                ? Easing.Cubic.Out(m_fence_time, m_start_value, 1, fence.ShiftTime)
                : Easing.Cubic.In(m_fence_time, m_start_value, 0, fence.ShiftTime);
        // The thresholds come from the data of the present contact, so touching and leaving may
        // switch at different values. The test is strict: a value equal to the threshold does not
        // count.
        IsSideResisted = SideResistanceValue > fence.Threshold0;
        IsSideResistedSub = SideResistanceValue > fence.Threshold1;
    }
}
