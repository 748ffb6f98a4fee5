/*
 * Places the target objects by the offset entry that lists the type of the chassis found, and
 * shows them. Without such an entry m_not_found_to decides between the parent's origin and hiding.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Shifts or hides pieces by the type of chassis.</summary>
public sealed class ObjectAdjusterOnChassisType : PartsSettingAdjuster
{
    public enum NotFoundMethod
    {
        PositionZero,
        Invisible,
    }

    [SceneData]
    public sealed class OffsetData
    {
        public ChassisType[] TargetType = [];
        public Vector3 Offset;
    }

    [SceneData]
    private List<GameObject> m_target_objects = [];

    [SceneData]
    private List<OffsetData> m_offset_datas = [];

    [SceneData]
    private NotFoundMethod m_not_found_to;

    public override void Execute()
    {
        // The first matching entry wins, and a missing chassis counts as no match.
        OffsetData? found = FindChassis() is { } chassis ? m_offset_datas.Find(o => o.TargetType.Contains(chassis.Type)) : null;
        foreach (GameObject target in m_target_objects)
        {
            if (target == null)
                continue;
            bool is_visible = found is not null || m_not_found_to == NotFoundMethod.PositionZero;
            // The offset is turned by the target's own rotation and replaces the position, so
            // running again doesn't add up.
            if (is_visible)
                target.Transform.LocalPosition = Vector3.Transform(found?.Offset ?? Vector3.Zero, target.Transform.LocalRotation);
            target.SetActive(is_visible);
        }
    }
}
