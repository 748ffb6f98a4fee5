using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A point that sits on a machine, and glides over when the camera turns to another one.</summary>
internal sealed class ObjectInterporator
{
    private const float GlideTime = 0.3f;

    private Transform? m_target;
    private Vector3 m_way_back;
    private float m_elapsed;

    /// <summary>The next machine is shown at once.</summary>
    public void Initialize() => (m_target, m_elapsed) = (null, GlideTime);

    public Vector3 Calculate(Transform target)
    {
        // As a way from the new machine: a point that stayed behind in the world would lose both of them.
        if (m_target != null && m_target != target)
            (m_way_back, m_elapsed) = (At(m_target) - target.Position, 0);
        m_target = target;
        m_elapsed += App.Current.Clock.UnscaledDelta;
        return At(target);
    }

    private Vector3 At(Transform target) =>
        target.Position + (m_elapsed < GlideTime ? m_way_back * Easing.Sinusoidal.InOut(m_elapsed, 1, 0, GlideTime) : Vector3.Zero);
}
