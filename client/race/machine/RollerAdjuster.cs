using System.Numerics;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Sets a roller on its screw: on top of a lower one if it is made for that, and the lowest rear one upside down.</summary>
public sealed class RollerAdjuster : PartsSettingAdjuster
{
    private const float kDefaultOffset = 0.003f;

    [SceneData]
    public sealed class BottomAdjust
    {
        public float Offset = kDefaultOffset;
        public bool IsRotation = true;
    }

    [SceneData]
    private bool m_enable_find_origin_tag;

    [SceneData]
    private BottomAdjust m_bottom_adjust = new();
    private int m_equip_position;
    private bool m_is_instant_component;

    /// <param name="is_instant_component">The builder added this adjuster; it goes after one run.</param>
    public void SetEquipPositionId(int position_id, bool is_instant_component) =>
        (m_equip_position, m_is_instant_component) = (position_id, is_instant_component);

    public override void Execute()
    {
        Transform.LocalPosition = Vector3.Zero;
        Vector3 place = Transform.Position;
        if (
            m_enable_find_origin_tag
            && m_equip_position is PositionId.FRONT_ROLLER_TOP or PositionId.SIDE_ROLLER_TOP or PositionId.REAR_ROLLER_TOP
            && Transform.Parent?.GetComponent<RollerAdjustOriginTag>()?.OrigineNode.OrNull() is { } origin
            && origin.GetComponentInChildren<RollerAdjustPositionTag>(includeInactive: true) is { } below
        )
            place = below.Transform.Position;
        bool is_bottom = m_equip_position == PositionId.REAR_ROLLER_BOTTOM;
        if (is_bottom)
            place.Y -= m_bottom_adjust.Offset;
        Transform.Position = place;
        Transform.LocalAngles = is_bottom && m_bottom_adjust.IsRotation ? new Vector3(0, 0, 180) : Vector3.Zero;
        if (m_is_instant_component)
            Destroy(this);
    }
}

/// <summary>Says on which stack the roller below this node stands.</summary>
public sealed class RollerAdjustOriginTag : Component
{
    [SceneData]
    private Transform? m_origin_node;
    public Transform? OrigineNode => m_origin_node;
}

/// <summary>Where the next roller of a stack sits.</summary>
public sealed class RollerAdjustPositionTag : Component;
