using System.Numerics;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>A bumper's mesh gives way to a part that takes its place.</summary>
public sealed class ChassisBumperAdjuster : PartsSettingAdjuster
{
    [SceneData]
    private PositionId.Enum m_target_position;

    public override void Execute()
    {
        if (GetComponent<MeshRenderer>() is not { } renderer || FindChassis() is not { } chassis)
            return;
        renderer.Enabled = !chassis
            .GetComponentsInChildren<IPartsExcluder>(includeInactive: true)
            .Any(e => e.TargetPosition == m_target_position);
    }
}

/// <summary>Moves the left and right pieces of a side plate to where the chassis carries side rollers.</summary>
public sealed class SidePlateAdjuster : PartsSettingAdjuster
{
    [SceneData]
    private Transform[] m_left_nodes = [];

    [SceneData]
    private Transform[] m_right_nodes = [];

    public override void Execute()
    {
        if (FindChassis() is not { } chassis)
            return;
        LocatorData names = MachinePartsFactory.GetLocatorData(PositionId.SIDE_ROLLER_BOTTOM);
        Move(m_left_nodes, names.name1);
        Move(m_right_nodes, names.name2);

        void Move(Transform[] nodes, string locator)
        {
            if (MachinePartsFactory.GetPartsLocator(chassis.GameObject, locator) is not { } target)
                return;
            foreach (Transform node in nodes)
                node.Position = target.Transform.Position;
        }
    }
}

/// <summary>Shifts a wing by what the body says for its kind.</summary>
public sealed class WingPositionAdjuster : PartsSettingAdjuster
{
    public enum WingType
    {
        TYPE_1,
        TYPE_2,
        TYPE_3,
    }

    [SceneData]
    private WingType m_wing_type;

    [SceneData]
    private GameObject? m_target_object;

    public override void Execute()
    {
        if (m_target_object == null)
            return;
        Vector3 offset = GetComponentInParent<WingAdjustData>(includeInactive: true)?.GetOffset(m_wing_type) ?? Vector3.Zero;
        m_target_object.Transform.LocalPosition = Vector3.Transform(offset, m_target_object.Transform.LocalRotation);
    }
}

public sealed class WingAdjustData : Component
{
    [SceneData]
    public sealed class OffsetData
    {
        public WingPositionAdjuster.WingType[] TargetType = [];
        public Vector3 Offset;
    }

    [SceneData]
    private OffsetData[] m_offset_data = [];

    public Vector3 GetOffset(WingPositionAdjuster.WingType type) =>
        Array.Find(m_offset_data, o => o.TargetType.Contains(type))?.Offset ?? Vector3.Zero;
}

/// <summary>Shows a sponge only on a large brake plate.</summary>
public sealed class BrakeSpongeComponent : PartsSettingAdjuster
{
    [SceneData]
    private GameObject? m_toggle_model;

    public override void Execute() =>
        m_toggle_model.OrNull()?.SetActive(GetComponentInParent<LargeBrakePlateTag>(includeInactive: true) is not null);
}

public sealed class LargeBrakePlateTag : Component;

/// <summary>A body that rides on a movable damper: hangs the body on it, and in a race lets it move like a weight.</summary>
public sealed class BodyDamperParts : PartsSettingAdjuster
{
    [SceneData]
    private Transform? m_retargeting_node;

    public override void Execute()
    {
        if (FindChassis() is not { } chassis || chassis.GetComponentInChildren<BodyPartsController>(includeInactive: true) is not { } body)
            return;
        if (m_retargeting_node != null)
            body.Transform.SetParent(m_retargeting_node, keepWorldPlacement: false);
        chassis.SetVisibleBodyCatch(false);
    }

    public void AdjustForRace()
    {
        foreach (MeshFilter filter in GetComponentsInChildren<MeshFilter>(includeInactive: true))
            filter.GameObject.Tag = NotCombinedObject.TAG;
        GameObject.GetOrAddComponent<MassDamperParts>();
    }
}
