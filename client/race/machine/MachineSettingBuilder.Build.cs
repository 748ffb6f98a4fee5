/*
 * Builds the visible machine from the parts list as a coroutine spread over frames.
 * buildMachineObject starts it with the chassis, procedure_BuildMachine then takes one part after
 * another through LoadAndPlace and createPartsObject, and each placed model is recorded in
 * m_setting_links. Later parts find their place on earlier ones through those links, so parents
 * must come before children in the list. m_build_handle and m_temporary_object hold the one load
 * in progress, which is why parts are not loaded side by side here. The chassis stays inactive
 * until the end, and TellBuilt reports the end of the build even when there was no chassis to
 * show.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Hangs the models of all parts together, one after another as they arrive.</summary>
public sealed partial class MachineSettingBuilder
{
    /// <summary>Frames to wait for a table; then the machine is built without it.</summary>
    private const int TableRetries = 10;
    /// <summary>
    /// The build loop stops at the first entry above this position, so entries with a model have to
    /// stand before those without.
    /// </summary>
    private const int LastModelPosition = 199;

    private void buildMachineObject()
    {
        List<MachinePartsSetting> parts = m_machine_setting!.machinePartsSettingList;
        // The chassis must be the first entry and have a part, since everything else hangs on it.
        // Without it, or without a load for it, no routine starts and only TellBuilt runs.
        if (
            parts is [{ positionId: PositionId.CHASSIS, parts: { } chassis }, ..]
            && m_parts_object_cache!.Get(chassis.partsId, 0) is { } load
        )
        {
            GameObject.SetActive(true);
            m_build_handle = load;
            // The routine gets its own copy of the list, so entries added or removed while it
            // waits do not shift its index. The entries themselves are still shared.
            Routine started = StartRoutine(procedure_BuildMachine([.. parts]));
            // If the chassis load is already done but gave no model, the routine ends inside
            // StartRoutine. Storing it then would undo the null that Finish has set and leave a
            // dead routine behind.
            if (!started.IsOver)
                m_build_routine = started;
            return;
        }
        TellBuilt();
    }

    /// <summary>Whoever builds the machine next finds its models loaded.</summary>
    public static void Prefetch(List<MachinePartsSetting> parts) =>
        MachinePartsFactory.Prefetch(
            parts
                .Where(static s => s.positionId <= LastModelPosition && !IsWithoutLook(s.positionId))
                .Select(static s => s.parts?.partsId ?? -1)
        );

    private IEnumerator procedure_BuildMachine(List<MachinePartsSetting> parts)
    {
        OnBeginBuild?.Invoke(GameObject);
        Prefetch(parts);
        ResourceUtility.IsLoadedVisualChassisData();
        // The pattern also ends the wait if the handle has become null; the chassis is then null
        // too and the build finishes without a model.
        while (m_build_handle is { HasDone: false })
            yield return null;
        var chassis = m_build_handle?.Result as GameObject;
        m_build_handle = null;
        if (chassis == null)
        {
            Finish();
            yield break;
        }
        chassis.SetActive(false);
        if (chassis.GetComponent<LaserEffectColorTag>() is { } tag)
            tag.SettingPosition = PositionId.CHASSIS;
        // The link has to exist before the next steps, because findParentTransform reaches the
        // chassis model through it.
        m_setting_links.Add(new SettingLink(chassis, Twin: null, parts[0].parts!.instanceId, PositionId.CHASSIS, parts[0].parts!.partsId));
        chassis.Transform.SetParent(Transform, keepWorldPlacement: false);
        foreach (object? wait in Steps(adjustChassisParts(parts)))
            yield return wait;

        var facts = new ChassisFacts(chassis.GetComponent<ChassisPartsController>(), parts);
        // Index 0 is the chassis, which already stands.
        for (int i = 1; i < parts.Count && parts[i].positionId <= LastModelPosition; i++)
        {
            int position = parts[i].positionId;
            MachineParts? part = parts[i].parts;
            if (part is null || IsWithoutLook(position) || position is PositionId.NOSE_UNIT or PositionId.TAIL_UNIT)
                continue;
            // The model shown can differ from the part owned: Replace may return another number,
            // or 0 for no model at all. The link keeps the number shown together with the instance
            // of the part owned.
            int id = facts.Replace(position, part.partsId);
            if (id == 0)
                continue;
            foreach (object? wait in Steps(LoadAndPlace(id, position, part.instanceId)))
                yield return wait;
            // Parts that load at once would otherwise all be placed in one frame; a spent budget
            // moves the rest to the next.
            if (BuildBudget.IsSpent)
                yield return null;
        }
        // Tyres are fitted before the body, whose offset reads the tyre diameters.
        foreach (object? wait in Steps(applyTireDiameterAdjust(parts)))
            yield return wait;
        foreach (object? wait in Steps(adjustBodyOptionParts(parts, facts.Controller?.Type ?? default)))
            yield return wait;

        // These searches start at the chassis and reach the parts hung below it, so they must
        // follow the placing. Inactive objects count, as the chassis is still off.
        foreach (PartsExcluder excluder in chassis.GetComponentsInChildren<PartsExcluder>(includeInactive: true))
            facts.Controller?.ExcludeAttachParts(excluder.TargetPosition);
        foreach (PartsSettingAdjuster adjuster in chassis.GetComponentsInChildren<PartsSettingAdjuster>(includeInactive: true))
            adjuster.Execute();
        // No wait lies between putting the standing links away and showing the new chassis, so
        // both happen in the same frame.
        PutAway(m_standing_links);
        chassis.SetActive(true);
        yield return null;
        Finish();

        void Finish()
        {
            // The clone records what now counts as built, and later edits of the setting do not
            // reach it. The routine is cleared before TellBuilt, so listeners no longer see a
            // build in progress.
            m_prev_machine_setting = m_machine_setting.DeepClone();
            m_build_routine = null;
            TellBuilt();
        }
    }

    /// <summary>The waits of a step, as waits of the whole.</summary>
    private static IEnumerable<object?> Steps(IEnumerator step)
    {
        // Runs a nested coroutine to its end and passes its waits up. A step that does not wait
        // costs no frame.
        while (step.MoveNext())
            yield return step.Current;
    }

    /// <summary>What a chassis and its neighbours change about the parts that are shown.</summary>
    private sealed class ChassisFacts(ChassisPartsController? controller, List<MachinePartsSetting> parts)
    {
        public ChassisPartsController? Controller => controller;

        /// <summary>
        /// Yields 0 for an empty position as well as for an entry without a part.
        /// </summary>
        private int At(int position) => parts.Find(s => s.positionId == position)?.parts?.partsId ?? 0;

        /// <summary>0 = nothing is shown.</summary>
        public int Replace(int position, int id)
        {
            bool is_loaded = false;
            switch (position)
            {
                case PositionId.MOTOR:
                    // Without a controller the comparison is false, so the motor is looked up as
                    // for a chassis that is not dual.
                    return ResourceUtility.GetReplaceMotorForChassisType(id, controller?.GetMotorType() == MotorType.Dual, ref is_loaded);
                case PositionId.SIDE_PLATE or PositionId.SIDE_ROLLER_TOP:
                    // With this pairing of body and side plate, the plate and the top side roller
                    // both vanish, since both cases share the test.
                    return ResourceUtility.IsDamperBodyAndPoleSidePlate(At(PositionId.BODY), At(PositionId.SIDE_PLATE), ref is_loaded)
                        ? 0
                        : id;
                case PositionId.REAR_PLATE:
                    return RearPlate(id, At(PositionId.REAR_ROLLER_TOP) != 0);
                case PositionId.REAR_ROLLER_TOP or PositionId.REAR_ROLLER_BOTTOM:
                    // Rear rollers need a plate to sit on: they are hidden if none is fitted or if
                    // the plate itself would be replaced by 0. The plate is asked about as with a
                    // top roller, for the bottom roller too.
                    return At(PositionId.REAR_PLATE) is 0 || RearPlate(At(PositionId.REAR_PLATE), with_top_roller: true) == 0 ? 0 : id;
                default:
                    return id;
            }
        }

        private int RearPlate(int id, bool with_top_roller)
        {
            bool is_loaded = false;
            return ResourceUtility.GetReplaceRearPlateForChassisType(
                id,
                controller?.IsAllowSinglePointPlate ?? true,
                with_top_roller,
                ref is_loaded
            );
        }
    }

    private IEnumerator LoadAndPlace(int id, int position, long instance_id)
    {
        if ((m_build_handle = m_parts_object_cache!.Get(id, 0)) is null)
            yield break;
        while (!m_build_handle.HasDone)
            yield return null;
        m_temporary_object = m_build_handle.Result as GameObject;
        m_build_handle = null;
        if (m_temporary_object == null)
            yield break;
        // The model stays off while a spacer may still have to load; createPartsObject turns it
        // on.
        m_temporary_object.SetActive(false);
        if (m_temporary_object.GetComponent<LaserEffectColorTag>() is { } tag)
            tag.SettingPosition = position;
        // The spacer is settled before the roller is placed. Afterwards the roller's own link
        // would stand at that position and CheckSpacerObject would find it occupied.
        if (
            CheckSpacerObject(position, out int spacer_position)
            && (m_build_handle = m_parts_object_cache.Get(MachinePartsFactory.kVisPartsID, 0)) is not null
        )
        {
            while (!m_build_handle.HasDone)
                yield return null;
            if (m_build_handle.Result is GameObject spacer && spacer != null)
                CreateSpacerObject(spacer, spacer_position, id);
            m_build_handle = null;
        }
        createPartsObject(id, position, instance_id, m_temporary_object);
    }

    // Spacers

    private bool CheckSpacerObject(int position, out int spacer_position)
    {
        // A high-mount roller asks about the high-mount plate instead of itself, so a fitted plate
        // makes the spacer unnecessary. Other rollers ask about their own position.
        spacer_position = position == PositionId.HIGHMOUNT_ROLLER ? PositionId.HIGHMOUNT_PLATE : position;
        return position is >= PositionId.FRONT_ROLLER_TOP and <= PositionId.HIGHMOUNT_ROLLER && GetLink(spacer_position) is null;
    }

    private void CreateSpacerObject(GameObject spacer, int position, int roller_parts_id)
    {
        LocatorData locator = MachinePartsFactory.GetLocatorData(position);
        GameObject twin = m_pair_parts_object_cache!.Get(MachinePartsFactory.kVisPartsID) ?? Instantiate(spacer);
        spacer.Transform.SetParent(findParentTransform(parentLocation(position), locator.name1, 0), keepWorldPlacement: false);
        twin.Transform.SetParent(findParentTransform(parentLocation(position), locator.name2, 1), keepWorldPlacement: false);
        if (!ResourceUtility.IsTutorialMode())
        {
            // The offset depends on the roller the spacer belongs to, hence the roller's number
            // and not the spacer's.
            spacer.GetComponentInChildren<VisAdjuster>(includeInactive: true)?.ApplyOffset(roller_parts_id);
            twin.GetComponentInChildren<VisAdjuster>(includeInactive: true)?.ApplyOffset(roller_parts_id);
        }
        // Instance 0 marks a link with no owned part behind it.
        m_setting_links.Add(new SettingLink(spacer, twin, instance_id: 0, position, MachinePartsFactory.kVisPartsID));
    }

    // Placing

    private void createPartsObject(int parts_id, int position, long instance_id, GameObject? model)
    {
        // From here the model belongs to the hierarchy and its link, so the shared field lets go
        // of it.
        m_temporary_object = null;
        if (model == null)
            return;
        model.SetActive(true);
        // An extra part names the position whose locator it uses, while its link below still
        // records EXTRA_PARTS.
        int locator_position =
            position == PositionId.EXTRA_PARTS && model.GetComponent<ExtraPartsComponent>() is { } extra
                ? (int)extra.BasePositionID
                : position;
        LocatorData locator = MachinePartsFactory.GetLocatorData(locator_position);
        int parent = parentLocation(locator.id);
        Hang(model, findParentTransform(parent, locator.name1, 0));
        GameObject? twin = null;
        if (locator.isPair)
        {
            // A twin from the pair cache is preferred; otherwise the model is cloned. Hang then
            // resets its placement, so it does not matter where the source was.
            twin = m_pair_parts_object_cache!.Get(parts_id) ?? Instantiate(model);
            // A mirrored twin gets the tag's scale and, where there are switch nodes, shows the
            // right one in place of the left. Other twins are set back to scale 1, so no earlier
            // scale remains on them.
            if (locator.isMirror && twin.GetComponentInChildren<MirrorScaleTag>(includeInactive: true) is { } mirror)
            {
                mirror.Transform.LocalScale = mirror.GetMirrorScale();
                if (mirror.HasVisibleSwitchNode)
                {
                    mirror.GetSwitchNode(out GameObject? left_node, out GameObject? right_node);
                    left_node.OrNull()?.SetActive(false);
                    right_node.OrNull()?.SetActive(true);
                }
            }
            else
                twin.Transform.LocalScale = Vector3.One;
            Hang(twin, findParentTransform(parent, locator.name2, 1));
        }
        if (position is >= PositionId.FRONT_ROLLER_TOP and <= PositionId.HIGHMOUNT_ROLLER)
        {
            SetRoller(model, position);
            SetRoller(twin, position);
        }
        m_setting_links.Add(new SettingLink(model, twin, instance_id, position, parts_id));

        static void Hang(GameObject node, Transform parent)
        {
            // With keepWorldPlacement false, the zeroed local placement survives the change of
            // parent and the node sits exactly on its locator.
            node.Transform.SetLocalPositionAndRotation(Vector3.Zero, Quaternion.Identity);
            node.Transform.SetParent(parent, keepWorldPlacement: false);
        }
    }

    private static void SetRoller(GameObject? roller, int position)
    {
        if (roller == null)
            return;
        // The second argument of SetEquipPositionId is true only when the adjuster had to be added
        // here.
        RollerAdjuster? own = roller.GetComponent<RollerAdjuster>();
        (own ?? roller.AddComponent<RollerAdjuster>()).SetEquipPositionId(position, own is null);
    }

    /// <summary>The position whose model carries the place; 0 = the chassis.</summary>
    internal static int parentLocation(int position) =>
        position switch
        {
            PositionId.BODY
            or PositionId.MOTOR
            or PositionId.NOSE_UNIT
            or PositionId.TAIL_UNIT
            or PositionId.GEAR
            or PositionId.SIDE_PLATE
            or PositionId.EXTRA_PARTS
            or PositionId.SIDE_BUMPER
            or (>= PositionId.ACCESSORY_5 and <= PositionId.ACCESSORY_8) => PositionId.CHASSIS,
            PositionId.FRONT_WHEEL or PositionId.FRONT_PLATE or PositionId.FRONT_BRAKE => PositionId.NOSE_UNIT,
            PositionId.REAR_WHEEL or PositionId.REAR_PLATE or PositionId.REAR_BRAKE or PositionId.REAR_BUMPER => PositionId.TAIL_UNIT,
            PositionId.FRONT_TIRE => PositionId.FRONT_WHEEL,
            PositionId.REAR_TIRE => PositionId.REAR_WHEEL,
            >= PositionId.BODY_OPTION_WING and <= PositionId.BODY_OPTION_INTAKE => PositionId.BODY,
            PositionId.FRONT_STABILIZER or PositionId.FRONT_ROLLER_TOP or PositionId.FRONT_ROLLER_BOTTOM or PositionId.FRONT_MASSDAMPER =>
                PositionId.FRONT_PLATE,
            PositionId.SIDE_STABILIZER or PositionId.SIDE_ROLLER_TOP or PositionId.SIDE_ROLLER_BOTTOM or PositionId.SIDE_MASSDAMPER =>
                PositionId.SIDE_PLATE,
            PositionId.REAR_STABILIZER
            or PositionId.REAR_ROLLER_TOP
            or PositionId.REAR_ROLLER_MIDDLE
            or PositionId.REAR_ROLLER_BOTTOM
            or PositionId.REAR_MASSDAMPER => PositionId.REAR_PLATE,
            PositionId.HIGHMOUNT_ROLLER or PositionId.HIGHMOUNT_PLATE => PositionId.BODY_OPTION_WING,
            _ => 0,
        };

    /// <summary>Looks for a place on the parent's model, then on its parent's, down to the chassis.</summary>
    private Transform findParentTransform(int parent_position, string name, int index)
    {
        // A front tyre tries FRONT_WHEEL, NOSE_UNIT and CHASSIS, then parentLocation gives 0 and
        // the loop ends. Positions without a link are skipped, which is how wheels reach a chassis
        // that has no separate nose. The table in parentLocation must therefore stay free of
        // cycles.
        for (int position = parent_position; position != 0; position = parentLocation(position))
        {
            if (GetLink(position) is not { } link)
                continue;
            // Index 0 is the model and 1 its twin. A single parent such as the nose carries both
            // places on one model, so the search for the second place falls back to it.
            GameObject? found = MachinePartsFactory.GetPartsLocator(link[index].OrNull()!, name)
                ?? (index == 1 ? MachinePartsFactory.GetPartsLocator(link.Model, name) : null);
            if (found is not null)
                return found.Transform;
        }
        // If no model has the place, the part hangs on the chassis itself, or on the builder when
        // there is no chassis.
        return GetChassisObject()?.Transform ?? Transform;
    }
}
