using System.Numerics;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>An extra part hangs where the part of another position would, at the anchor that the machine offers for it.</summary>
public sealed class ExtraPartsComponent : PartsPositionAdjuster
{
    [SceneData]
    private PositionId.Enum m_base_position_id;

    [SceneData]
    private bool m_is_enable_anchor_adjust;

    public PositionId.Enum BasePositionID => m_base_position_id;

    public override void Execute()
    {
        base.Execute();
        if (!m_is_enable_anchor_adjust)
            return;
        ExtraPartsAnchor? anchor = FindChassis()
            ?.GetComponentsInChildren<ExtraPartsAnchor>(includeInactive: true)
            .Where(a => a.TargetBasePositionID == m_base_position_id)
            .MaxBy(a => a.Priority);
        Transform.LocalPosition = anchor?.Transform.LocalPosition ?? Vector3.Zero;
    }
}

/// <summary>Where an extra part may sit; of several the highest priority wins.</summary>
public sealed class ExtraPartsAnchor : Component
{
    [SceneData]
    private PositionId.Enum m_target_base_position_id;

    [SceneData]
    private int m_priority;

    public PositionId.Enum TargetBasePositionID => m_target_base_position_id;
    public int Priority => m_priority;
}
