/*
 * Builds the dialogs behind the Style tab and leads from a combination to the tune-up screen.
 * OnClickedButtonStyleInfo fills two lists of rows for a two-sided dialog; tapping a combination
 * there goes on to OpenCombination. If equipping is allowed, a picked part passes through
 * ChoosePosition, which settles the place, and GoToParts, which changes the scene with the part
 * tried on by TryOn. The combination's number travels along the whole way, so that
 * OpenComboConditionDetailDialog can open the same one again. The machine and style are read from
 * m_arg, which the other half of the class sets.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What levels give, how points are earned, and from a combination straight to the parts it wants.
public sealed partial class MenuStatusSkill
{
    /// <param name="side">0 what levels give, 1 how points are earned.</param>
    public void OnClickedButtonStyleInfo(int side)
    {
        if (m_arg?.StyleInfo is not { } style)
            return;
        int points = MenuUtility.GetStylePointByMachineSetting(style.Style, Parts);
        List<Component> bonuses = [],
            conditions = [];
        // A missing bonus list counts as empty, so that side of the dialog simply has no rows.
        foreach (MenuUtility.StyleBonusData bonus in MenuUtility.GetStyleLevelBonus(style, points) ?? [])
            Add(bonuses, MenuStatusStyleLevelPlate.Instantiate(bonus));
        if (MenuUtility.GetStylePointEarninigCondition(style.Style, Parts) is { } earning)
            AddConditions(conditions, earning, points);
        MenuStatusDialog.Instantiate(
            new MenuStatusDialog.SideSelectArg(
                side,
                ("TEXT_ID_STYLE_LEVEL_BONUS", bonuses),
                ("TEXT_ID_STYLE_POINT_EARNINIG_CONDITION", conditions)
            )
        );
    }

    private static void Add(List<Component> rows, Component? row)
    {
        // Making a row can yield null; such rows are dropped here so that the dialog gets only
        // real ones.
        if (row is not null)
            rows.Add(row);
    }

    /// <summary>
    /// The order of the calls is the order on screen: the total if there is a machine, the synergy
    /// heading and its rows, then the combination heading and its rows.
    /// </summary>
    private void AddConditions(List<Component> rows, MenuUtility.StylePointEarninigCondition earning, int points)
    {
        bool has_machine = Parts is not null;
        if (has_machine)
            Add(rows, MenuStatusDialogStylePoint.Instantiate(new(points)));
        Add(rows, MenuStatusIndex.Instantiate("TEXT_ID_STYLE_SYNERGY"));
        // The first synergy stands for the main attribute and gets its own row, unless HasParts
        // denies its attribute.
        if (earning.Synergys.Count > 0 && MenuUtility.HasParts(earning.Synergys[0].Attribute))
            AddSynergies(earning.Synergys[..1], 0);
        // The remaining synergies share one row, marked with class 1 for sub attributes.
        if (earning.Synergys.Count > 1)
            AddSynergies(earning.Synergys[1..], 1);
        Add(rows, MenuStatusIndex.Instantiate("TEXT_ID_STYLE_COMBO"));
        for (int i = 0; i < earning.ComboConditions.Count; i++)
        {
            // The number follows the place in the full list, so a null entry leaves a gap: with
            // the second of three null, the rows read 1 and 3. OpenComboConditionDetailDialog
            // relies on this when it looks up number - 1. It is also a fresh variable per turn,
            // while the lambda would share i with later turns.
            int number = i + 1;
            if (earning.ComboConditions[i] is { } condition)
                Add(rows, MenuStatusParameterCombo.Instantiate(new(number, condition, row =>
                        {
                            // The row sits inside the dialog, so the dialog is found through the
                            // row and closed before the next one opens.
                            SelectDialog.Destroy(row.GetComponentInParent<SelectDialog>());
                            OpenCombination(number, condition);
                        })));
        }

        // Sums points times count: 10 × 2 and 5 × 1 give 25. Without a machine it passes -1, which
        // the row shows as no points.
        void AddSynergies(List<MenuUtility.Synergy> synergies, int attribute_class) =>
            Add(
                rows,
                MenuStatusDialogStylePoint.Instantiate(
                    new(has_machine ? synergies.Sum(synergy => synergy.CollectPoint * synergy.Count) : -1, synergies, attribute_class)
                )
            );
    }

    /// <summary>Numbers from 1; the tune-up screen comes back here from the list of parts.</summary>
    public void OpenComboConditionDetailDialog(int number, int picked_part = 0)
    {
        // The earnings are worked out anew from the current style and parts, so the number is
        // checked again. Out of range, or at a null entry, nothing opens.
        if (
            MenuUtility.GetStylePointEarninigCondition(m_arg?.StyleInfo?.Style, Parts) is { } earning
            && number >= 1
            && number <= earning.ComboConditions.Count
            && earning.ComboConditions[number - 1] is { } condition
        )
            OpenCombination(number, condition, picked_part);
    }

    private void OpenCombination(int number, MenuUtility.StyleComboCoditionDetail condition, int picked_part = 0)
    {
        // Parts can be picked only when both the active scene and the surrounding panel are in
        // tune-up; otherwise the dialog gets no handler for it.
        bool can_equip =
            SceneStock.IsActiveScene(SceneID.TuneUpSetting)
            && GetComponentInParent<MenuStatusMain>() is { SelectSceneType: MenuStatusMain.SceneType.TuneUpMachine };
        MenuStatusDialog.Instantiate(
            new MenuStatusDialog.ComboConditionDetailArg(number, condition)
            {
                PickedPart = picked_part,
                OnClickEvent = () => OnClickedButtonStyleInfo(1),
                OnSelectEquipParts = can_equip ? (group, parts_id) => ChoosePosition(group, number, parts_id) : null,
            }
        );
    }

    /// <summary>
    /// Sorting descending by a bool puts true first, and the sort is stable, so places otherwise
    /// keep the order of the master data. No data for the group gives an empty list.
    /// </summary>
    private void ChoosePosition(int position_group, int number, int parts_id)
    {
        // Only places that take this kind of part; first those that this machine has, as only they get a key.
        List<int> positions =
        [
            .. (MasterDataHolder.MasterDataPositionCondition?.GetDataByGroupId(position_group) ?? [])
                .Select(row => row.positionId)
                .Where(position => MenuUtility.PositionCategoryAt(position) == MenuUtility.PositionCategoryOf(parts_id))
                .OrderByDescending(IsOnMachine),
        ];
        // A single place leaves nothing to ask, so the list of parts is skipped.
        if (positions.Count == 1)
            GoToParts(positions[0], number, parts_id);
        // Ends the call both when no place fits and when the only one has just been taken above.
        if (positions.Count < 2)
            return;
        // Runs parallel to positions, index by index; 0 marks a place with no part on it.
        List<long> parts =
        [
            .. positions.Select(position => Parts?.Find(setting => setting.positionId == position)?.parts?.instanceId ?? 0),
        ];
        // Declared before the call because the lambda below captures the variable, which holds the
        // dialog by the time a part is selected.
        SelectDialog? dialog = null;
        dialog = MenuUtility.InstantiatePartsList(
            parts,
            positions,
            pit_list: null,
            main_button_text: "",
            sub_button_text: "TEXT_ID_CANCEL",
            on_sub_button: () => OpenComboConditionDetailDialog(number, parts_id),
            message: "TEXT_ID_COMBO_DETAIL_SELECT_POSITION",
            text_select_parts_button: "TEXT_ID_STYLE_QIV_EQUIP",
            flag_position_name_detail: true,
            select_button_active_list: [.. positions.Select(IsOnMachine)],
            on_select_parts: (position, _) =>
            {
                SelectDialog.Destroy(dialog);
                GoToParts(position, number, parts_id);
            }
        );
    }

    private bool IsOnMachine(int position) =>
        MenuUtility.CheckActivePosition(position, m_arg?.AttachableRollerPosition, m_arg?.AccesorySlotCount ?? -1);

    private void GoToParts(int position, int number, int parts_id)
    {
        // A copy, so what the tune-up screen gets is separate from the machine this tab shows.
        // Without a MenuStatusMain above, no scene change follows.
        MachineSetting? machine = m_arg?.MachineSetting.DeepClone();
        GetComponentInParent<MenuStatusMain>()
            ?.SetActiveAnimation(false, () =>
                MenuTuneUpSettingList.ChangeScene(manager: null, position, TryOn(machine, position, parts_id), machine, number)
            );
    }

    /// <summary>The machine with the picked part, or as it is where that doesn't fit or something else would have to go.</summary>
    private static MachineSetting? TryOn(MachineSetting? machine, int position, int parts_id)
    {
        // Of the owned parts with this id the one of highest rarity is tried. The part that gives
        // way may only be the one at the same place: for place 3, a displaced part at 3 is fine,
        // while one at 5 returns the machine unchanged.
        if (
            machine.DeepClone() is not { } tried
            || MenuUtility.GetMachineParts(
                UserDataHolder.ItemListParts.Where(owned => owned.itemId == parts_id).MaxBy(static owned => owned.rarity)
            )
                is not { } part
            || MenuPitboxMachineSlot.GetFacade()?.Manager?.MachineSettingBuilder is not { } builder
            || !builder.TestSetParts(position, part, out List<MachinePartsSetting>? gone, identity_parts_is: false)
            || gone?.Exists(one => one.positionId != position) == true
        )
            return machine;
        // The old entry goes first, so the place ends up with exactly one part.
        tried.machinePartsSettingList.RemoveAll(one => one.positionId == position);
        tried.machinePartsSettingList.Add(new MachinePartsSetting { positionId = position, parts = part });
        return tried;
    }
}
