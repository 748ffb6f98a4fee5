/*
 * Switches what a preview adds to the built machine: the battery with colliders on chassis and
 * front wheels, and a shadow under the chassis. Both methods work on the models of the current
 * build, found through GetLink. Without a chassis model the battery call returns at once, and the
 * shadow call only hides a shadow that exists. TellBuilt and releasePartsObject also switch the
 * shadow off, so it has to be asked for again after a build.
 */
using System.Numerics;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>What only the garage shows: cells on demand, a soft shadow, shapes that hide lights behind them.</summary>
public sealed partial class MachineSettingBuilder
{
    public void SetVisibleBatteryForPreview(bool is_visible)
    {
        if (GetChassisObject().OrNull() is not { } chassis || chassis.GetComponent<ChassisPartsController>() is not { } controller)
            return;
        controller.SetVisibleBattery(is_visible);
        if (chassis.GetComponentInChildren<LEDComponent>(includeInactive: true) is not { } light)
            return;
        light.SetEnableDetailRaycast(is_visible);
        if (is_visible)
        {
            Bounds bounds = HierarchicalAABB.CalculateBoundVolume(chassis, is_world: false, HierarchicalAABB.DefaultExcludeTag);
            BoxCollider box = chassis.GetOrAddComponent<BoxCollider>();
            // At the chassis' own height: it hides the lamps from below, not from above.
            (box.Center, box.Size) = (bounds.Center with { Y = 0 }, bounds.Size with { Y = 0 });
        }
        else
            chassis.RemoveComponent<BoxCollider>();
        // Wheels get their spheres only when the chassis carries an LEDComponent, because the
        // method has returned above otherwise.
        if (GetLink(PositionId.FRONT_WHEEL) is not { } wheels)
            return;
        foreach (GameObject? wheel in (GameObject?[])[wheels.Model, wheels.Twin])
        {
            if (wheel == null)
                continue;
            if (!is_visible)
            {
                wheel.RemoveComponent<SphereCollider>();
                continue;
            }
            Bounds bounds = HierarchicalAABB.CalculateBoundVolume(wheel, is_world: false, HierarchicalAABB.DefaultExcludeTag);
            SphereCollider ball = wheel.GetOrAddComponent<SphereCollider>();
            ball.Center = bounds.Center;
            // Extents are half sizes: a wheel 2.4 wide along X gets a radius of 1.2.
            ball.Radius = bounds.Extents.X;
        }
    }

    public void SetVisibleShadowForPreview(bool is_visible, bool with_adjust_position)
    {
        is_visible &= GetChassisObject() != null;
        if (m_preview_shadow != null)
            m_preview_shadow.GameObject.SetActive(is_visible);
        else if (is_visible)
            m_preview_shadow = MachineShadowEffect.Instantiate(GameObject);
        if (!is_visible || !with_adjust_position || m_preview_shadow == null)
            return;
        m_preview_shadow.RequestChangeShadowType(GetLink(PositionId.FRONT_WHEEL) is not null, GetLink(PositionId.REAR_WHEEL) is not null);
        // Only the extent is divided by the world scale: centre 0.5, extent 2 and scale 4 give a
        // height of 0.5 - 2 / 4 = 0.
        Bounds bounds = HierarchicalAABB.CalculateBoundVolume(GetChassisObject(), is_world: false, HierarchicalAABB.DefaultExcludeTag);
        // Its size is the one in the world, also where the machine stands as large as a car.
        m_preview_shadow.Transform.LocalPosition = new Vector3(0, bounds.Center.Y - bounds.Extents.Y / Transform.WorldScale.Y, 0);
    }
}
