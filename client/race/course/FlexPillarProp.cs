/*
 * Stretches a pillar between its top and the ground by moving the first child, the foot, and
 * scaling the second, the shaft. OnCreated measures the shaft's length at a Y scale of 1, and
 * OnUpdate fits the pillar against that length and then disables the component, so enabling it
 * again asks for a new fit.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A pillar that stretches from raised track down to whatever lies below. It fits itself once for each time it is
/// enabled.</summary>
public sealed class FlexPillarProp : Component
{
    [SceneData]
    private float m_offset_top,
        m_offset_bottom;

    [SceneData]
    private bool m_is_use_mesh_volume = true;
    private Transform? m_bottom_node,
        m_middle_node;
    private float m_base_distance,
        m_lowered;

    protected override void OnCreated()
    {
        // With fewer than two children the base distance stays 0, and OnUpdate only disables the
        // component.
        if (Transform.ChildCount < 2)
            return;
        (m_bottom_node, m_middle_node) = (Transform.GetChild(0), Transform.GetChild(1));
        m_middle_node.LocalScale = m_middle_node.WorldScale with { Y = 1 };
        m_base_distance = Vector3.Distance(m_middle_node.Position, m_bottom_node.Position);
    }

    protected override void OnUpdate()
    {
        if (m_bottom_node != null && m_middle_node != null && m_base_distance > 0)
            Fit(m_bottom_node, m_middle_node);
        Enabled = false;
    }

    private void Fit(Transform foot, Transform shaft)
    {
        Transform.Rotation = Quaternion.Normalize(Rotations.FromTo(Transform.Up, Vector3.UnitY) * Transform.Rotation);
        // Fitted again, it hangs as low as the first time.
        Transform.Position += Vector3.UnitY * (m_lowered - m_offset_top);
        // Remembers the drop already made. With an offset of 0.5 the first fit moves the pillar by
        // -0.5, the next by 0.
        m_lowered = m_offset_top;

        Vector3 from = shaft.Position + shaft.Forward * 0.01f;
        // Where the ray meets nothing, height 0 serves as the ground.
        float floor = App.Current.Physics.Raycast(from, -Vector3.UnitY, out RayHit hit) ? hit.Point.Y : 0;
        foot.Position = shaft.Position with { Y = floor };
        foot.Position += Vector3.UnitY * (m_is_use_mesh_volume ? MeasureHeight(foot.GameObject) : m_offset_bottom);
        // With the shaft at 7, the foot at 1 and a base distance of 2, the scale becomes 3. The
        // base distance can't be 0 here, since OnUpdate tests it.
        shaft.LocalScale = shaft.LocalScale with { Y = Vector3.Distance(shaft.Position, foot.Position) / m_base_distance };
    }

    private static float MeasureHeight(GameObject node) =>
        HierarchicalAABB.CalculateBoundVolume(node, is_world: true, ExcludeHierarchicalAABB.TAG).Size.Y;
}
