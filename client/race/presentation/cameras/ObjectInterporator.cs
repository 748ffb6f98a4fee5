using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A point that sits on a machine, and glides over within some frames when the camera turns to another one.</summary>
internal sealed class ObjectInterporator
{
    private Vector3 m_target_position;
    private float m_interpolate_ratio = 1;
    private GameObject? m_target;

    public void Initialize(Vector3 init_position) => (m_target_position, m_interpolate_ratio, m_target) = (init_position, 1, null);

    /// <param name="delta">How much nearer the point comes with each frame: 0.1 = it has arrived after ten.</param>
    public Vector3 Calculate(GameObject target_object, float delta, float distance_thresould)
    {
        Vector3 there = target_object.Transform.Position;
        bool is_cut = m_target is not { ActiveInHierarchy: true };
        if (is_cut)
            m_target_position = there; // whoever comes first is seen at once, and so is the next one when the old one has gone
        if (m_target != target_object)
        {
            m_target = target_object;
            m_interpolate_ratio = is_cut ? 1 : 0;
        }
        m_interpolate_ratio = Math.Min(1, m_interpolate_ratio + delta * CameraUtility.FramesPassed);
        m_target_position = Vector3.Lerp(m_target_position, there, m_interpolate_ratio);
        if (Vector3.Distance(m_target_position, there) < distance_thresould)
            m_target_position = there;
        return m_target_position;
    }
}
