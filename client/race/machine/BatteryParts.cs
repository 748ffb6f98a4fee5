/*
 * Places two battery cells symmetrically about the centre and puts a box collider around them on
 * request.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The two cells. How far apart they lie depends on where the motor is.</summary>
public sealed class BatteryParts : Component
{
    public const float kBatteryRadius = 0.00621302f;
    public const float kBatteryLength = 0.04989071f;

    [SceneData]
    private float m_offset_single;

    [SceneData]
    private float m_offset_dual;

    public void ApplyOffset(MotorType motor_type)
    {
        // With any other number of children, they are left where they lie.
        if (Transform.ChildCount != 2)
            return;
        float distance = motor_type == MotorType.Dual ? m_offset_dual : m_offset_single;
        Transform.GetChild(0).LocalPosition = new Vector3(distance, 0, 0);
        Transform.GetChild(1).LocalPosition = new Vector3(-distance, 0, 0);
    }

    /// <summary>Solid while the machine tumbles beside the course.</summary>
    public Collider AppendBoxColliderForOcclude()
    {
        if (GetComponent<BoxCollider>() is { } known)
            return known;
        BoxCollider collider = AddComponent<BoxCollider>();
        // The width follows from where the first cell lies now, so call ApplyOffset first; a box
        // that exists isn't resized. At 0.02 it is 2 * (0.02 + 0.00621302) = 0.05242604; without
        // children, the width of one cell.
        float distance = Transform.ChildCount > 0 ? Transform.GetChild(0).LocalPosition.X : 0;
        collider.Size = new Vector3(2 * (distance + kBatteryRadius), kBatteryRadius, kBatteryLength);
        collider.IsTrigger = true;
        return collider;
    }

    public void RemoveBoxColliderForOcclude() => GameObject.RemoveComponent<BoxCollider>();
}
