/*
 * Shows the partners that came with a part and lets the player swap one of them, using the same
 * screen in a second mode. AskAboutPartners opens the dialog, and its change button leads to
 * changeModeSettingToPairParts, which notes the start in m_pair_parts_param and moves the
 * selection to the partner. On the way back changeModePairPartsToSetting restores the selection
 * and the held build, and AskAgain puts the question again with the edited machine. Mode and
 * m_pair_parts_param change together and must stay in step.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// The partners that were chosen for a part are shown, and the player may go and choose others.
public sealed partial class MenuTuneUpSettingList
{
    /// <summary>While a partner is being chosen: where it began.</summary>
    public sealed class PairPartsParam
    {
        /// <summary>
        /// The place of the part that brought the partners along; the selection returns here.
        /// </summary>
        public int BasePositionId { get; set; }

        /// <summary>Before the part was tried on.</summary>
        public MachineSetting? MachineSettingPrev { get; set; }
        /// <summary>
        /// The held build at the start. While a partner is chosen, m_machine_setting is another
        /// one, so this copy is needed to put it back.
        /// </summary>
        public MachineSetting? MachineSettingDefault { get; set; }
        /// <summary>
        /// The changed partners as they stood when the choosing began, used alone if no trial was
        /// agreed to since.
        /// </summary>
        public List<int>? PositionIdListDefault { get; set; }

        /// <summary>Partners that changed since; none until one does.</summary>
        public List<int>? PositionIdListLocal { get; set; }
    }

    /// <summary>
    /// Null outside the choosing of partners. epuipParts notes its changes here whenever it is set.
    /// </summary>
    private PairPartsParam? m_pair_parts_param;

    private void AskAboutPartners(int target_position_id, List<int> changed, MachineSetting? prev, Action on_execute, Action on_cancel)
    {
        // Declared ahead of the call, because the change handler has to close the very dialog that
        // is being created.
        SelectDialog? dialog = null;
        dialog = instantiateConfirmPairPartsDialog(
            target_position_id,
            changed,
            "TEXT_ID_OK",
            on_execute,
            "TEXT_ID_CANCEL",
            on_cancel,
            (position, _) =>
            {
                // Neither on_execute nor on_cancel runs on this road. The trial goes on in the
                // other mode, and the dialog closes only if the mode really changed.
                Builder!.IsSettingOnly = false;
                if (changeModeSettingToPairParts(position, prev, changed))
                    dialog.OrNull()?.Close(null);
            }
        );
    }

    private SelectDialog? instantiateConfirmPairPartsDialog(
        int target_position_id,
        List<int> partners,
        string text_execute,
        Action on_execute,
        string text_cancel,
        Action on_cancel,
        Action<int, long> on_change
    )
    {
        // With no machine to show, the question counts as declined, and the caller gets no dialog.
        if (Current is null)
        {
            on_cancel();
            return null;
        }
        // The chosen part comes first, then its partners; ids, places and change marks all follow
        // this order. CHASSIS with BODY and MOTOR gives the marks false, true, true, so the part
        // itself can't be changed here. An empty place is passed as id 0.
        List<int> positions = [target_position_id, .. partners];
        // In other modes no change handler is passed, so choosing a partner can't start another
        // round of choosing inside it.
        bool can_change = m_mode_type == ModeType.Setting;
        return InstantiatePartsList(
            [.. positions.Select(position => PartAt(Current, position)?.instanceId ?? 0)],
            positions,
            pit_list: null,
            parent: null,
            title: "",
            text_execute,
            on_execute,
            text_cancel,
            on_cancel,
            TextTable.GetText("TEXT_ID_CONFIRM_AUTO_PAIR_PARTS", NameOf(target_position_id), string.Join(", ", partners.Select(NameOf))),
            text_no_data: "",
            flag_main_button_se: true,
            "TEXT_ID_CHANGE",
            can_change ? on_change : null,
            can_change ? [.. positions.Select(position => position != target_position_id)] : null
        );
    }

    private bool changeModeSettingToPairParts(int position_id, MachineSetting? before, List<int> changed)
    {
        if (m_mode_type == ModeType.PairParts)
            return false;
        m_mode_type = ModeType.PairParts;
        // Filled before the selection and the held build are overwritten below, since it keeps the
        // old values of both.
        m_pair_parts_param = new PairPartsParam
        {
            BasePositionId = m_select_position_id,
            MachineSettingDefault = m_machine_setting.DeepClone(),
            MachineSettingPrev = before.DeepClone(),
            PositionIdListDefault = [.. changed],
        };
        m_select_position_id = position_id;
        // The machine with the part tried on becomes the held build, so each partner is tried
        // against it and the part isn't lost.
        m_machine_setting = Current.DeepClone();
        Reload(m_machine_setting.DeepClone());
        return true;
    }

    public void OnClickedButtonSelectPairparts()
    {
        if (m_pair_parts_param is { PositionIdListDefault: { } from_start } pair)
        {
            // A partner's trial may have moved further places. From BODY and MOTOR at the start
            // and GEAR since, all three are kept, and then those that hold the same part as before
            // the first trial, or none, are dropped.
            pair.PositionIdListLocal = [.. from_start.Union(pair.PositionIdListLocal ?? [])];
            checkChangePositionIdList(pair.MachineSettingPrev, Current, pair.PositionIdListLocal);
        }
        changeSceneBack();
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Decide_Set_Parts);
    }

    /// <summary>Back at the place where it began, the machine is shown with all that was chosen, and the player is asked once
    /// more.</summary>
    private void changeModePairPartsToSetting()
    {
        if (m_mode_type != ModeType.PairParts || m_pair_parts_param is not { } pair)
            return;
        m_mode_type = OwnMode;
        m_machine_setting = pair.MachineSettingDefault.DeepClone();
        m_select_position_id = pair.BasePositionId;
        // Taken over together with the edited machine before the record is cleared and the screen
        // reloaded, because both steps lose them.
        List<int> changed = [.. pair.PositionIdListLocal ?? pair.PositionIdListDefault ?? []];
        MachineSetting? before = pair.MachineSettingPrev.DeepClone(),
            edited = Current.DeepClone();
        m_pair_parts_param = null;
        // The screen first returns to the build from before the trial. The question waits until
        // that is loaded, as it sets the edited machine on top.
        Reload(before, () =>
        {
            if (Builder is { } builder)
                AskAgain(builder, before, edited, changed);
        });
    }

    private void AskAgain(MachineSettingBuilder builder, MachineSetting? before, MachineSetting? edited, List<int> changed)
    {
        builder.IsSettingOnly = true;
        Panel?.ChangeMachineSetting(edited, on_finished: null, with_machine_shadow: true);
        // A partner's place that is empty in the edited build has nothing to show in the question.
        changed.RemoveAll(position => PartAt(edited, position) is null);
        AskAboutPartners(
            m_select_position_id,
            changed,
            before,
            () =>
            {
                Build();
                // Runs after Build, so the part is looked up on the finished machine. If the list
                // doesn't hold it, the marks are merely cleared.
                onEquipParts(
                    PartAt(Current, m_select_position_id) is { } part ? m_select_item.OrNull()?.GetItemInfo(part.instanceId, 0) : null
                );
            },
            () =>
            {
                // Declining here drops the part and all partners chosen for it, back to the build
                // before the first trial.
                builder.IsSettingOnly = false;
                Show(before);
            }
        );
    }
}
