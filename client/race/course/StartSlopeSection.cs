/*
 * Plays the exit of the start slope once those who were counted in by IncrementCheckCount have
 * been counted out by ExecuteEndOut. Enabled doubles as the state: off while the slope waits, on
 * while OnUpdate lifts and blinks it by the time since the exit began. ResetSlope makes it ready
 * for another run and clears the count, so it has to come before the new increments.
 */
namespace Tavrin.Client.Race;

/// <summary>Clears the start slope out of the way once the last machine has left it: it waits, rises, blinks and is gone.</summary>
public sealed class StartSlopeSection : Component
{
    private const float StartTime = 0.5f,
        BlinkTime = 1,
        EndOutTime = 1.5f,
        RiseSpeed = 1;

    public event Action<GameObject>? OnBeginEndOut,
        OnEndOut;
    private RaceUtility.TimeWatch? m_time_watch;
    private int m_check_count,
        m_count;
    private Renderer[] m_renderers = [];

    protected override void OnCreated() => Enabled = false;

    public void IncrementCheckCount() => m_check_count++;

    public void ExecuteEndOut()
    {
        m_check_count--;
        // With two counted in, the first call leaves 1 and returns, the second leaves 0 and
        // starts. Enabled keeps a surplus call from starting the exit again.
        if (m_check_count > 0 || Enabled)
            return;
        OnBeginEndOut?.Invoke(GameObject);
        m_time_watch = new RaceUtility.TimeWatch(is_real_time: false);
        m_renderers = GetComponentsInChildren<Renderer>();
        SetColliderEnabled(false); // nothing runs here any more, and shapes that move cost time
        Enabled = true;
    }

    public void ResetSlope()
    {
        m_check_count = 0;
        // Must come before the colliders are switched on, as the search for them doesn't ask for
        // inactive objects.
        GameObject.SetActive(true);
        m_time_watch = null;
        Enabled = false;
        SetRendererEnabled(true);
        SetColliderEnabled(true);
    }

    protected override void OnUpdate()
    {
        if (m_time_watch is not { } watch || watch.IsWithin(StartTime))
            return;
        Transform.Translate(new System.Numerics.Vector3(0, RiseSpeed * App.Current.Clock.Delta, 0), inWorld: true);
        if (watch.IsWithin(BlinkTime))
            return;
        // Shown in one frame out of four, while the rise goes on.
        m_count = (m_count + 1) % 4;
        SetRendererEnabled(m_count == 0);
        if (watch.IsWithin(EndOutTime))
            return;
        OnEndOut?.Invoke(GameObject);
        GameObject.SetActive(false);
    }

    private void SetRendererEnabled(bool enabled)
    {
        foreach (Renderer renderer in m_renderers)
            renderer.Enabled = enabled;
    }

    private void SetColliderEnabled(bool enabled)
    {
        foreach (Collider collider in GetComponentsInChildren<Collider>())
            collider.Enabled = enabled;
    }
}
