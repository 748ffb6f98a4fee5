/*
 * Adapts chassis, tyres and body to the parts that are fitted. procedure_BuildMachine runs the
 * three coroutines: the chassis before the other models are loaded, the tyres and then the body
 * once those models hang in place. They read the parts list to learn what is fitted, and the
 * setting links to reach what was really placed. Lookup tables may still be loading, so they are
 * polled for up to TableRetries frames, after which the build goes on without them.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What chassis, tyres and body do once it is known which parts the machine has.</summary>
public sealed partial class MachineSettingBuilder
{
    /// <summary>
    /// Only the position counts: an entry whose parts is null is still a hit.
    /// </summary>
    private static bool HasAny(List<MachinePartsSetting> parts, params ReadOnlySpan<int> positions)
    {
        foreach (MachinePartsSetting setting in parts)
            if (positions.Contains(setting.positionId))
                return true;
        return false;
    }

    private IEnumerator adjustChassisParts(List<MachinePartsSetting> parts)
    {
        if (GetChassisObject()?.GetComponent<ChassisPartsController>() is not { } chassis)
            yield break;
        // The reset comes first because the calls below only turn on what the fitted parts need.
        chassis.AllReset();
        // On this chassis type nose and tail are units of their own. They are placed here, ahead
        // of the main loop, which skips both positions, because wheels, plates and brakes look for
        // their places on them.
        if (chassis.Type == ChassisType.CHASSIS_T13)
            foreach (int position in (int[])[PositionId.NOSE_UNIT, PositionId.TAIL_UNIT])
            {
                if (parts.Find(s => s.positionId == position)?.parts is not { } unit)
                {
                    chassis.SetVisibleT13Unit(position, is_visible: true);
                    continue;
                }
                foreach (object? wait in Steps(LoadAndPlace(unit.partsId, position, unit.instanceId)))
                    yield return wait;
                // The built-in unit is hidden only when the replacement got a link, so a failed
                // load does not hide it.
                if (GetLink(position) is not null)
                    chassis.SetVisibleT13Unit(position, is_visible: false);
            }
        if (HasAny(parts, PositionId.BODY))
            chassis.SetVisibleBodyCatch(true);
        if (HasAny(parts, PositionId.SIDE_PLATE, PositionId.SIDE_STABILIZER, PositionId.SIDE_ROLLER_TOP, PositionId.SIDE_ROLLER_BOTTOM))
            chassis.SetVisibleSideBumper(true);
        if (
            HasAny(
                parts,
                PositionId.REAR_PLATE,
                PositionId.REAR_STABILIZER,
                PositionId.REAR_ROLLER_TOP,
                PositionId.REAR_ROLLER_MIDDLE,
                PositionId.REAR_ROLLER_BOTTOM
            )
        )
            chassis.SetVisibleRearBumper(true);
        // Shafts and drive parts are switched only after the chassis has finished its attach
        // requests.
        while (!chassis.IsFinishedAttachRequest)
            yield return null;
        chassis.SetVisibleFrontShaft(HasAny(parts, PositionId.FRONT_WHEEL));
        chassis.SetVisibleRearShaft(HasAny(parts, PositionId.REAR_WHEEL));
        chassis.SetVisibleDriveParts(HasAny(parts, PositionId.MOTOR));
        for (int i = 0; i < TableRetries && !ResourceUtility.IsTutorialMode() && !ResourceUtility.IsLoadedVisualChassisData(); i++)
            yield return null;
    }

    /// <summary>Fits each tyre to its wheel.</summary>
    private IEnumerator applyTireDiameterAdjust(List<MachinePartsSetting> parts)
    {
        if (ResourceUtility.IsTutorialMode())
            yield break;
        bool is_loaded = false;
        for (int i = 0; i < TableRetries; i++)
        {
            // Part 0 serves only to ask whether the table has arrived; the returned data is
            // ignored.
            ResourceUtility.GetDiameterAdjustData(0, ref is_loaded);
            if (is_loaded)
                break;
            yield return null;
        }
        if (!is_loaded)
            yield break;
        foreach (
            (int wheel_position, int tire_position) in ((int, int)[])
                [(PositionId.FRONT_WHEEL, PositionId.FRONT_TIRE), (PositionId.REAR_WHEEL, PositionId.REAR_TIRE)]
        )
        {
            if (
                parts.Find(s => s.positionId == wheel_position)?.parts is not { } wheel
                || parts.Find(s => s.positionId == tire_position)?.parts is not { } tire
            )
                continue;
            float? wheel_diameter = ResourceUtility.GetDiameterAdjustData(wheel.partsId, ref is_loaded)?.Diameter,
                tire_diameter = ResourceUtility.GetDiameterAdjustData(tire.partsId, ref is_loaded)?.Diameter;
            // A missing entry makes the quotient null and so 1. With a wheel of 26 and a tyre of
            // 24 the ratio is about 1.083. A tyre diameter of 0 gives infinity or NaN, which the
            // next check also turns into 1.
            float ratio = wheel_diameter / tire_diameter ?? 1;
            if (!float.IsFinite(ratio))
                ratio = 1;
            LocatorData locator = MachinePartsFactory.GetLocatorData(tire_position);
            // The scale goes on the places that carry the tyre, the first on the wheel's model and
            // the second on its twin. Y stays 1, so only the two other axes follow the wheel.
            findParentTransform(wheel_position, locator.name1, 0).LocalScale = new Vector3(ratio, 1, ratio);
            findParentTransform(wheel_position, locator.name2, 1).LocalScale = new Vector3(ratio, 1, ratio);
        }
    }

    private IEnumerator adjustBodyOptionParts(List<MachinePartsSetting> parts, ChassisType chassis_type)
    {
        if (BodyController is not { } body || parts.Find(s => s.positionId == PositionId.BODY)?.parts is not { } body_parts)
            yield break;
        body.SetIsDetachWing(HasAny(parts, PositionId.BODY_OPTION_WING));
        body.SetIsDetachCowl(HasAny(parts, PositionId.BODY_OPTION_COWL));
        applyDressUp(body, body_parts);
        // Dressing the body may start attach requests; the offsets below wait until they are done.
        while (!body.IsFinishedAttachRequest)
            yield return null;

        // Inactive objects are included because the chassis stays switched off until the build
        // ends. The tyres must already hang below it, or their diameters would be missing here.
        TireMaterialData.DiameterType[] diameters =
        [
            .. GetChassisObject()!.GetComponentsInChildren<TireMaterialData>(includeInactive: true).Select(t => t.Diameter),
        ];
        bool is_loaded = false;
        BodyOffsetScriptableObject.BodyOffsetData? offset = null;
        for (int i = 0; i < TableRetries && !is_loaded && !ResourceUtility.IsTutorialMode(); i++)
        {
            offset = ResourceUtility.GetBodyOffsetData(body_parts.partsId, ref is_loaded);
            if (!is_loaded)
                yield return null;
        }
        // In tutorial mode, or if the table never arrived, offset is still null and is passed on
        // as such.
        body.ApplyBodyOffset(offset, chassis_type, diameters);

        if (GetLink(PositionId.BODY_OPTION_DRIVER) is not { } driver || ResourceUtility.IsTutorialMode())
            yield break;
        is_loaded = false;
        for (int i = 0; i < TableRetries && !is_loaded; i++)
        {
            DriverOffsetScriptableObject.DriverOffsetData? data = ResourceUtility.GetDriverOffsetData(driver.parts_id, ref is_loaded);
            if (data is not null)
            {
                // The key is the part number without its last two digits, cut to three: 10212300
                // gives 102123 and then 123. If the driver has no offset for that body, UnitX
                // means scale 1 and no shift, as X is the scale and Y and Z are the move.
                if (!data.GetOffset(body_parts.partsId / 100 % 1000, out Vector3 v))
                    v = Vector3.UnitX;
                driver.Model.Transform.LocalScale = new Vector3(v.X);
                driver.Model.Transform.Translate(new Vector3(0, v.Y, v.Z));
            }
            else if (!is_loaded)
                yield return null;
        }
    }
}
