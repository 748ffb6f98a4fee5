/*
 * Tries a part from the list on the machine, fills the places that depend on it, and builds the
 * result once the player agrees. A click runs through OnClickedButtonSelect to epuipParts, which
 * sets the part while the builder is in setting-only state, lets checkChangePairParts fill the
 * partners, and then asks a question that ends in Finish or Cancel. TryOnAgain takes the same road
 * without a question. Trials start from m_machine_setting, while Current is the machine with
 * whatever is tried on. IsSettingOnly has to be on before checkChangePairParts is called, and is
 * switched off again when the trial ends.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Trying a part on. What the machine can't do without is filled from the player's parts, and the player is asked before anything else goes.
public sealed partial class MenuTuneUpSettingList
{
    /// <summary>What can't go without the other: a parent and one of its children.</summary>
    internal static readonly (int parent, int child)[] PairPartsList =
    [
        (PositionId.CHASSIS, PositionId.BODY),
        (PositionId.FRONT_WHEEL, PositionId.FRONT_TIRE),
        (PositionId.REAR_WHEEL, PositionId.REAR_TIRE),
        (PositionId.CHASSIS, PositionId.MOTOR),
        (PositionId.CHASSIS, PositionId.GEAR),
        (PositionId.CHASSIS, PositionId.NOSE_UNIT),
        (PositionId.CHASSIS, PositionId.TAIL_UNIT),
    ];

    /// <summary>
    /// Both sides of a pair count: MOTOR is found as a child, CHASSIS as a parent. A place outside
    /// the table gives false, and then its part is tested and swapped on its own.
    /// </summary>
    private static bool HasPair(int position_id) =>
        Array.Exists(PairPartsList, pair => pair.parent == position_id || pair.child == position_id);

    private void OnClickedButtonSelect(ItemInfo info)
    {
        // Up to the call of epuipParts nothing is set on the machine, so every refusal here can
        // simply return.
        if (Builder is not { } builder)
            return;
        if (Current is null || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(info.InstanceId)) is not { } part)
            return;
        if (IsOfOtherAxle(part.partsId))
        {
            InstantiateMessageBoxOk("TEXT_ID_UI_OTHER_AXLE", flag_error_se: true);
            return;
        }
        // Only a place without partners is tested here. In a pair the part may fail to go on
        // merely because its partner doesn't suit it, and checkChangePairParts can still choose
        // another partner and reports its own failure.
        if (!HasPair(m_select_position_id) && !builder.TestSetParts(m_select_position_id, part, out _, identity_parts_is: true))
        {
            InstantiateMessageBoxOk("TEXT_ID_ERROR_ENABLE_EQUIP", flag_error_se: true);
            return;
        }
        // The answer may never come: when the player goes on to choose a partner, the marks in the
        // list and the tutorial are left alone.
        epuipParts(part, is_equipped =>
        {
            if (!is_equipped)
                return;
            onEquipParts(info);
            executeTutorial();
        });
    }

    /// <summary>The list has those of both.</summary>
    private bool IsOfOtherAxle(int parts_id) =>
        (m_select_position_id, ConvertPartsIDtoPositionID(parts_id))
            is
                (PositionId.FRONT_WHEEL, PositionId.REAR_WHEEL)
                or
                (PositionId.REAR_WHEEL, PositionId.FRONT_WHEEL)
                or
                (PositionId.FRONT_TIRE, PositionId.REAR_TIRE)
                or
                (PositionId.REAR_TIRE, PositionId.FRONT_TIRE);

    private void onEquipParts(ItemInfo? info)
    {
        // The old marks are cleared before the new one is set, otherwise the new one would be
        // wiped as well. With null for info the list ends up without a mark.
        if (m_select_item.IsAlive())
        {
            m_select_item.SetAllFlagCheck(false);
            info?.SetFlagCheck(true);
            m_select_item.OnTriedOn(info);
        }
        Panel?.UpdateView();
        updateView();
    }

    /// <summary>Answers true when the part is on the machine, false when it isn't; nothing when the player goes on to choose one of the
    /// partners.</summary>
    private void epuipParts(MachineParts part, Action<bool> on_finished)
    {
        // Answers false rather than just returning, so that the caller learns that nothing was put
        // on.
        if (Builder is not { } builder || Panel is not { } panel)
        {
            on_finished(false);
            return;
        }
        // checkChangePairParts does nothing without this state. Build and Cancel switch it off, as
        // does the change button of the partners' dialog.
        builder.IsSettingOnly = true;
        // Copied before the machine is reset below, so that Cancel brings back what was shown at
        // the click, including a part tried on earlier.
        MachineSetting? prev = Current.DeepClone();
        // Each trial starts from the held build. Without this, what an earlier trial pushed off or
        // filled in would carry over into the next one.
        if (m_machine_setting is not null)
        {
            panel.ChangeMachineSetting(m_machine_setting, on_finished: null, with_machine_shadow: true, flag_setting_only: true);
            panel.FinishRotation();
        }
        // Read before SetParts, which moves the part. For a part that isn't on the machine yet
        // this is the selected place itself, and the swap below is then skipped.
        int came_from = builder.GetPartsSetting(part.instanceId)?.positionId ?? m_select_position_id;
        MachineParts? replaced = builder.GetPartsSetting(m_select_position_id)?.parts;
        builder.SetParts(m_select_position_id, part, out List<MachinePartsSetting>? displaced);
        // The part came from another place of the same machine, so the one it replaced is offered
        // that place. Places with partners are left out, since their parts depend on each other.
        if (came_from != m_select_position_id && replaced is not null && !HasPair(m_select_position_id))
            FillPlace(came_from, replaced);
        // For a chassis of the same kind as in the held build, checkChangePairParts is told to
        // mind only a missing body. For any other place this stays false.
        bool is_same_chassis =
            m_select_position_id == PositionId.CHASSIS && KindOf(PartAt(m_machine_setting, PositionId.CHASSIS)) == KindOf(part);
        checkChangePairParts(
            part.instanceId,
            m_select_position_id,
            is_same_chassis,
            m_machine_setting,
            (is_ok, changed) =>
            {
                // Three outcomes: the machine can't go like this and is put back; no partner
                // changed (null or an empty list), so only the parts coming off are asked about;
                // or partners changed and are shown for approval.
                if (!is_ok)
                    Cancel();
                else if (changed is not { Count: > 0 })
                {
                    // A displaced part that found another place, as after FillPlace, isn't coming
                    // off. It is recognised by its instance id and left out of the question.
                    displaced?.RemoveAll(gone =>
                        Current?.machinePartsSettingList.Exists(now => now.parts?.instanceId == gone.parts?.instanceId) == true
                    );
                    instatiateConfirmPargeItemList("TEXT_ID_CONFIRM_EQUIP_PARTS", displaced, is_confirmed =>
                    {
                        if (is_confirmed)
                            Finish();
                        else
                            Cancel();
                    });
                }
                else
                    AskAboutPartners(
                        m_select_position_id,
                        changed,
                        prev,
                        () =>
                        {
                            // While a partner is being chosen, the places this trial changed are
                            // noted for the way back. The list holds the last agreed trial only;
                            // OnClickedButtonSelectPairparts joins it with the places from the
                            // start.
                            if (m_pair_parts_param is { } pair)
                                pair.PositionIdListLocal = [.. changed];
                            Finish();
                        },
                        Cancel
                    );
            },
            flag_dialog: true
        );

        void Finish()
        {
            // Built first, because the caller refreshes the list and the view from the machine as
            // soon as it hears true.
            Build();
            on_finished(true);
        }

        void Cancel()
        {
            // The state is left before the old build is shown, since Show asks for a full change
            // and not for a setting-only one.
            builder.IsSettingOnly = false;
            Show(prev);
            on_finished(false);
        }
    }

    /// <summary>Two parts of one machine change places: of two equal ones in the list, the one that is already on it is easily taken, and
    /// its old place would stay empty.</summary>
    private void FillPlace(int position_id, MachineParts part)
    {
        // The swap is made only if the part fits and pushes nothing else off. Otherwise the old
        // place stays empty, and the replaced part remains among the displaced ones.
        if (
            Builder!.TestSetParts(position_id, part, out List<MachinePartsSetting>? pushed_off, identity_parts_is: true)
            && pushed_off is null
        )
            Builder.SetParts(position_id, part, out _);
    }

    /// <summary>Without a question: the player has seen what it changes. Where it doesn't go on any more, the machine stays as it was.</summary>
    private void TryOnAgain(long instance_id)
    {
        if (
            Builder is not { } builder
            || builder.GetPartsSetting(instance_id) is not null // at another place of the machine it stays there
            || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id)) is not { } part
        )
            return;
        // What is on the machine now becomes the held build, so the comparison below and the undo
        // both start from here.
        m_machine_setting = Current.DeepClone();
        m_manager.ChangeMachineSetting(m_machine_setting, on_finished: null, with_machine_shadow: true, flag_setting_only: true);
        // Must come before checkChangePairParts, which would otherwise return without calling
        // back, and the machine would never be built.
        builder.IsSettingOnly = true;
        builder.SetParts(m_select_position_id, part, out _);
        checkChangePairParts(
            instance_id,
            m_select_position_id,
            flag_ignore_child_other_body: false,
            m_machine_setting,
            (is_ok, _) =>
            {
                // The undo takes a copy, so that later changes in the builder can't reach the held
                // build. BuildObject follows in both cases, because up to here the machine was
                // only set.
                if (!is_ok)
                    builder.Setup(m_machine_setting.DeepClone(), is_setting_only: true);
                builder.BuildObject();
                builder.IsSettingOnly = false;
            },
            flag_dialog: false
        );
    }

    /// <summary>
    /// No chassis counts as kind 0, so a missing one can be compared like any other.
    /// </summary>
    private static int KindOf(MachineParts? chassis) => chassis is null ? 0 : StatusUtility.GetProprietyType(chassis.partsId);

    /// <summary>The player has agreed: the machine is built as it is set.</summary>
    private void Build()
    {
        m_flag_finish_equip = false;
        // The objects are built while the setting-only state is still on, and it is left
        // afterwards, in the same order as in TryOnAgain.
        Builder!.BuildObject();
        Builder.IsSettingOnly = false;
        playSeSelectPart();
    }

    private void Show(MachineSetting? setting)
    {
        // Without a stored build there is nothing to go back to, and the machine stays as it is.
        if (setting is not null)
            Panel?.ChangeMachineSetting(setting, on_finished: null, with_machine_shadow: true);
    }

    /// <summary>
    /// The sound goes by the category of the place. Front and rear tyres share one, and wheels,
    /// like whatever else isn't listed, get the common one.
    /// </summary>
    private void playSeSelectPart() =>
        SoundUtility.PlayMenuSE(
            Category switch
            {
                PositionCategoryIndex.Chassis => OutGame_SE.Setting_Chassis_Decide,
                PositionCategoryIndex.TireF or PositionCategoryIndex.TireR => OutGame_SE.Setting_Tire_Decide,
                PositionCategoryIndex.Roller => OutGame_SE.Setting_Roller_Metal_Decide,
                _ => OutGame_SE.Setting_Common_Decide,
            }
        );

    /// <summary>A parent has all its children, a child its one parent; other places have none.</summary>
    internal static List<int> getPairPartsPositionIdList(int target_position_id, out bool is_parent)
    {
        // CHASSIS gives BODY, MOTOR, GEAR, NOSE_UNIT and TAIL_UNIT with is_parent true; MOTOR
        // gives just CHASSIS with is_parent false. A place outside the table gives an empty list
        // and false.
        is_parent = false;
        List<int> partners = [];
        foreach ((int parent, int child) in PairPartsList)
        {
            // Returning at the first match is enough because a child appears once in the table and
            // no place is both child and parent. A new pair must keep to that, or the answer would
            // depend on the order of the table.
            if (child == target_position_id)
                return [parent];
            if (parent != target_position_id)
                continue;
            partners.Add(child);
            is_parent = true;
        }
        return partners;
    }

    /// <summary>Fills the partners of a part that has just been set, from the player's best. Works on the machine while it is only being
    /// set, not built.</summary>
    /// <param name="flag_ignore_child_other_body">Only a missing body counts.</param>
    /// <param name="on_finished">Whether the machine can go like this, and the places that have changed.</param>
    private void checkChangePairParts(
        long target_instance_id,
        int target_position_id,
        bool flag_ignore_child_other_body,
        MachineSetting? compared,
        Action<bool, List<int>?> on_finished,
        bool flag_dialog
    )
    {
        // Ids of real parts start at 1; anything lower is answered as a failure.
        if (target_instance_id < 1)
        {
            on_finished(false, null);
            return;
        }
        // Outside the setting-only state on_finished isn't called at all, so callers have to
        // switch it on first.
        if (Builder is not { IsSettingOnly: true } builder)
            return;
        List<int> partners = getPairPartsPositionIdList(target_position_id, out bool is_parent);
        // SetParts may have refused the part. Comparing the instance id shows whether it really
        // sits where it was meant to go.
        bool is_in_place = PartAt(Current, target_position_id)?.instanceId == target_instance_id;
        // A partner is fine when its place is filled, or when the flag is set and it isn't the
        // body. With the flag, a chassis lacking only its motor passes, while one lacking its body
        // doesn't.
        bool is_complete = partners.TrueForAll(position =>
            PartAt(Current, position) is not null || flag_ignore_child_other_body && position != PositionId.BODY
        );
        // With no partners, or with the part in place and its partners complete, nothing needs
        // filling, and null tells the caller that no partner changed.
        if (partners.Count == 0 || is_in_place && is_complete)
        {
            on_finished(true, null);
            return;
        }
        m_manager.SetupAutoPartsList(sort_info_list: null, out Dictionary<PositionCategoryIndex, List<Item>> owned);
        List<int> changed = [];
        if (is_parent)
        {
            // Only empty children are filled; those that stayed on when the parent was set are
            // kept. If none is empty, the check above can only have failed because the part itself
            // isn't in place.
            List<int> missing = [.. partners.Where(position => builder.GetPartsSetting(position)?.parts is null)];
            if (missing.Count == 0)
            {
                Fail(PositionId.INVALID); // the part itself doesn't fit
                return;
            }
            foreach (int position in missing)
            {
                // A child that can't be filled is tolerated: a wheel goes on even if no tyre is
                // found for it. A body is required, and without one the whole trial fails.
                if (
                    m_manager.SetAutoPart(
                        getPairPartsList(position, owned),
                        position,
                        item_list_child: null,
                        PositionId.INVALID,
                        laser_parts_count_limit: -1,
                        out _
                    )
                )
                    changed.Add(position);
                else if (position is PositionId.CHASSIS or PositionId.BODY)
                {
                    Fail(position);
                    return;
                }
            }
        }
        else
        {
            // A child has exactly one parent. Its siblings are the parent's other children: for
            // MOTOR they are BODY, GEAR, NOSE_UNIT and TAIL_UNIT, for FRONT_TIRE there are none.
            int parent = partners[0];
            List<int> siblings = [.. getPairPartsPositionIdList(parent, out _).Where(position => position != target_position_id)];
            // The part didn't go on with the present parent, so its place is emptied before a
            // parent that takes it is looked for.
            if (!is_in_place)
                builder.RemoveParts(m_select_position_id, out _);
            // The last two lists run in parallel: the candidates at an index belong to the sibling
            // at the same index.
            if (
                !m_manager.SetAutoParentPart(
                    target_instance_id,
                    target_position_id,
                    getPairPartsList(parent, owned),
                    parent,
                    laser_parts_count_limit: -1,
                    out _,
                    siblings,
                    [.. siblings.Select(position => (List<Item>?)getPairPartsList(position, owned))]
                )
            )
            {
                Fail(parent);
                return;
            }
            // Parent and siblings are all entered as possibly changed; checkChangePositionIdList
            // below strikes out those that kept their part.
            changed.AddRange([parent, .. siblings]);
        }
        if (changed.Count == 0)
        {
            on_finished(true, null);
            return;
        }
        // Works through a copy, because parts are removed and set in the builder meanwhile. The
        // list of changes is trimmed only afterwards, against the machine as it then stands, and
        // may end up empty.
        checkRemoveParts(target_instance_id, Current.DeepClone(), compared);
        checkChangePositionIdList(compared, Current, changed);
        on_finished(true, changed);

        // With a dialog, the caller gets its answer only once the message is closed; without one
        // it comes at once. INVALID stands for the part itself not fitting, any other place for a
        // partner that couldn't be found.
        void Fail(int position)
        {
            string reason =
                position == PositionId.INVALID
                    ? "TEXT_ID_ERROR_ENABLE_EQUIP"
                    : TextTable.GetText("TEXT_ID_ERROR_AUTO_PAIR_PARTS", NameOf(target_position_id), NameOf(position));
            if (flag_dialog)
                InstantiateMessageBoxOk(reason, () => on_finished(false, null), flag_error_se: true);
            else
                on_finished(false, null);
        }
    }

    private static string NameOf(int position_id) =>
        GetPositionCategoryName((PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(position_id), flag_short: false);

    /// <summary>Wheels and tyres of the other axle fit as well.</summary>
    private static List<Item> getPairPartsList(int position_id, Dictionary<PositionCategoryIndex, List<Item>> owned)
    {
        // For WheelF the list holds the front wheels first and the rear ones after them. Other
        // categories have no counterpart, and a category the player owns nothing of counts as
        // empty.
        var category = (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(position_id);
        PositionCategoryIndex other = category switch
        {
            PositionCategoryIndex.WheelF => PositionCategoryIndex.WheelR,
            PositionCategoryIndex.WheelR => PositionCategoryIndex.WheelF,
            PositionCategoryIndex.TireF => PositionCategoryIndex.TireR,
            PositionCategoryIndex.TireR => PositionCategoryIndex.TireF,
            _ => PositionCategoryIndex.Invalid,
        };
        return [.. owned.GetValueOrDefault(category) ?? [], .. owned.GetValueOrDefault(other) ?? []];
    }

    /// <summary>Accessories that are there twice go; what was pushed off comes back where it still fits.</summary>
    private void checkRemoveParts(long target_instance_id, MachineSetting? now, MachineSetting? before)
    {
        if (Builder is not { } builder)
            return;
        // Removed first, so that the places they held are free when the old parts are tried below.
        foreach (MachinePartsSetting twice in checkInvalidAccessorySetting(now?.machinePartsSettingList) ?? [])
            builder.RemoveParts(twice.positionId, out _);
        foreach (MachinePartsSetting was in before?.machinePartsSettingList ?? [])
        {
            // The copy dates from before the removal above, so an accessory just taken off as a
            // double still counts as present and isn't put back.
            if (was.parts is null || now?.machinePartsSettingList.Exists(one => one.parts?.instanceId == was.parts.instanceId) == true)
                continue;
            // An old part returns only if it fits and doesn't push off the part this trial is
            // about.
            if (
                builder.TestSetParts(was.positionId, was.parts, out List<MachinePartsSetting>? pushed_off, identity_parts_is: true)
                && pushed_off?.Exists(one => one.parts?.instanceId == target_instance_id) != true
            )
                builder.SetParts(was.positionId, was.parts, out _);
        }
    }

    /// <summary>The later ones of a kind.</summary>
    internal static List<MachinePartsSetting>? checkInvalidAccessorySetting(List<MachinePartsSetting>? parts) =>
        parts
            ?.Where(static one => one.parts is not null && RaceUtility.IsAccessoryPosition(one.positionId))
            .GroupBy(static one => ItemID.GetSubCategory(one.parts!.partsId))
            .SelectMany(static same => same.Skip(1))
            .ToList();

    /// <summary>Leaves only places that hold another part now.</summary>
    internal static void checkChangePositionIdList(MachineSetting? before, MachineSetting? now, List<int>? changed)
    {
        if (before is null || now is null)
            return;
        // An empty place counts as instance 0. Part 7 before and 9 now keeps the place in the
        // list; 7 and 7, or 7 and nothing, strike it out. If either build is missing, the list
        // stays untouched.
        changed?.RemoveAll(position =>
            (PartAt(now, position)?.instanceId ?? 0) is var instance
            && (instance == 0 || instance == (PartAt(before, position)?.instanceId ?? 0))
        );
    }

    /// <summary>
    /// The selected place is left out: replacing the part there is what the player asked for.
    /// </summary>
    private void instatiateConfirmPargeItemList(string message, List<MachinePartsSetting>? parts, Action<bool> on_finished) =>
        m_manager.ConfirmPartsComingOff(message, (parts ?? []).Where(one => one.positionId != m_select_position_id), on_finished);
}
