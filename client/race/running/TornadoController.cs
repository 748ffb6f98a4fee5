using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The special move: the machine leaves its lane in a spinning flight and lands further on.</summary>
public sealed class TornadoController : Component
{
    public bool IsStandby { get; private set; } = true;
    public bool IsActivate { get; private set; }
    public event Action? OnRollingStarted;

    public void Atttach(RailPoint? rail_point, MachineObject? machine) { }
    public void Runup(Vector3 start_pos, float runup_time) { }
    public void Activate(float activate_time, Vector3 target_pos, float speed_bias_time, bool is_success) => OnRollingStarted?.Invoke();
    public void Standby() { }
    public void Abort() { }
}
