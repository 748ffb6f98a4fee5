/*
 * Turns the front and rear shafts of a chassis with one spinner each, both with the same parameter
 * and direction. OnEnabled looks up the shafts, On, Off and Stop pass the order to both spinners,
 * and OnUpdate advances them by the frame time.
 */
namespace Tavrin.Client.Race;

/// <summary>Both axles of a machine that is switched on.</summary>
public sealed class WheelAnimController : Component
{
    private readonly PGAnimController m_wheel_animator_f = new(),
        m_wheel_animator_r = new();
    private bool m_is_set_up;

    protected override void OnEnabled()
    {
        // An inactive chassis counts too. If there is none yet, the next enabling tries again, and
        // until then the spinners have no node to turn.
        if (m_is_set_up || GetComponentInChildren<ChassisPartsController>(includeInactive: true) is not { } chassis)
            return;
        m_is_set_up = true;
        RotationParameter parameter = ResourceUtility.GetWheelAnimData();
        m_wheel_animator_f.SetupRotation(chassis.GetFrontShaftLocator(), parameter, PGAnimController.RotationFlag.POSITIVE_X);
        m_wheel_animator_r.SetupRotation(chassis.GetRearShaftLocator(), parameter, PGAnimController.RotationFlag.POSITIVE_X);
    }

    public void On()
    {
        m_wheel_animator_f.On();
        m_wheel_animator_r.On();
    }

    public void Off()
    {
        m_wheel_animator_f.Off();
        m_wheel_animator_r.Off();
    }

    public void Stop()
    {
        m_wheel_animator_f.Stop();
        m_wheel_animator_r.Stop();
    }

    protected override void OnUpdate()
    {
        float delta = App.Current.Clock.Delta;
        m_wheel_animator_f.Update(delta);
        m_wheel_animator_r.Update(delta);
    }
}
