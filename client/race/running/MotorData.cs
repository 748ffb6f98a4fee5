namespace Tavrin.Client.Race;

/// <summary>Revolutions of a motor, for its sound.</summary>
public sealed class MotorData : Component
{
    [SceneData]
    private uint m_motor_rpm = 10000;
    public uint MotorRPM => m_motor_rpm;
}
