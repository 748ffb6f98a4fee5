/*
 * Answers the footer keys of the tune-up list: take a part off, keep it, save the build or go
 * back. Current is the build on the machine now, and m_machine_setting is the one that tries start
 * from; the handlers compare or swap the two to tell a tried part from one that was there before.
 * Taking off, equipping and going back end in changeSceneBack, whose routine waits for
 * m_flag_finish_equip before it moves on. TakeBack lowers that flag for its rebuild and
 * onFinishBuild raises it again, so TakeBack has to come before changeSceneBack.
 */
using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// The keys below the grid: take off, keep, go back.
public sealed partial class MenuTuneUpSettingList
{
    private const string ASK_BEFORE_LEAVING = "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP";

    private Footer.ChangeSelectInfo FooterInfo
    {
        get
        {
            var info = new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_COMPLETE_SETTING",
                on_execute = requestMachineUpdateSetting,
                prev_clicked_change_scene_button = onPrevClickedChangeSceneButton,
                flag_stop_chat = !m_manager.RestartTeamChat(),
            };
            // Choosing a partner part needs only select and back, so this returns before the two
            // sub keys are set.
            if (m_mode_type == ModeType.PairParts)
            {
                info.text_execute = "TEXT_ID_SELECT";
                info.on_execute = OnClickedButtonSelectPairparts;
                return info;
            }
            if (m_mode_type == ModeType.RentalBody)
                return info;
            // For a body the first sub key leads to rental registration instead of removal; a
            // chassis gets only the equip key.
            if (m_select_position_id == PositionId.BODY)
            {
                info.text_sub = "TEXT_ID_RENTAL_BODY_REGISTOR";
                info.on_sub = OnRentalBodyButton;
                info.lock_sub = Protocol.Definitions.Button.HOME_TEAM;
            }
            else if (m_select_position_id != PositionId.CHASSIS)
            {
                info.text_sub = "TEXT_ID_REMOVE_PARTS";
                info.on_sub = OnClickedButtonRemove;
            }
            info.text_sub_2 = "TEXT_ID_EQUIP_PARTS";
            info.on_sub_2 = OnClickedButtonEquip;
            return info;
        }
    }

    public void OnClickedButtonRemove()
    {
        if (Builder is not { } builder || Panel is not { } panel)
            return;
        // The starting build has nothing here, or only a dummy part, so the part on show is a try
        // and comes off without a question.
        if (m_machine_setting is not null && !HasPart(m_machine_setting))
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Setting_Remove_Part);
            TakeBack(); // the part was only tried on
            changeSceneBack();
            return;
        }
        // Cloned before the next call puts the starting build on the machine; a refused removal or
        // a No shows this one again, tried part included.
        MachineSetting? before = Current.DeepClone();
        if (m_machine_setting is not null)
            panel.ChangeMachineSetting(m_machine_setting, on_finished: null, with_machine_shadow: true, flag_setting_only: true);
        // The test runs on the starting build, and gone lists what would come off. A single dummy
        // part in it is enough to refuse, without a message.
        if (!builder.TestRemoveParts(m_select_position_id, out List<MachinePartsSetting>? gone) || gone!.Exists(CheckDummyParts))
        {
            Show(before);
            return;
        }
        instatiateConfirmPargeItemList("TEXT_ID_CONFIRM_REMOVE_PARTS", gone, is_confirmed =>
        {
            if (is_confirmed)
                removeParts();
            else
                Show(before);
        });
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Remove_Part);
    }

    private void removeParts()
    {
        if (Builder is not { } builder || GetMachine(SelectMachineSlotIndex) is null)
            return;
        builder.RemoveParts(m_select_position_id, out _);
        // This build still holds the removed part. With null, closing asks nothing and the next
        // AskForParts takes a fresh clone of Current.
        m_machine_setting = null;
        Panel?.UpdateView();
        ForgetStyleCondition();
        changeSceneBack();
    }

    /// <summary>What the player looked at in the style may not hold any more.</summary>
    private void ForgetStyleCondition()
    {
        // A chosen index such as 3 becomes -1, while 0 and -1 stay as they are.
        if (m_manager.StyleCondition > 0)
            m_manager.StyleCondition = -1;
    }

    private void requestMachineUpdateSetting()
    {
        if (Current?.machinePartsSettingList is not { } parts)
            return;
        MenuPitboxManager.CheckLaserPartsCount(
            parts,
            (position, instance_id) =>
            {
                // Zero for either means there is no part to go to. Otherwise the present build,
                // tries included, becomes the new start, and both fields are set before Reload
                // because it reads them.
                if (position == 0 || instance_id == 0)
                    return;
                m_machine_setting = Current.DeepClone();
                m_select_position_id = position;
                Reload(null);
            },
            may_save =>
            {
                if (may_save)
                    m_manager.RequestMachineUpdateSetting(SelectMachineSlotIndex, parts, flag_synchronize_machine: false, answer =>
                        OnAnswered(answer.is_saved, answer.is_synchronized)
                    );
            }
        );
    }

    private void OnAnswered(bool is_saved, bool is_unchanged)
    {
        // The answer comes later, when the player may have left this screen.
        if (IsDestroyed)
            return;
        m_manager.StyleCondition = 0;
        SoundUtility.PlayMenuSE(is_saved ? OutGame_SE.Setting_Compile_Compose_Sound : OutGame_SE.Setting_Decide_Set_Parts);
        if (is_saved)
            UserDataHolder.MachineList.SetDirty();
        // A saved build returns to the race selection if the player came from there; otherwise
        // saved or unchanged goes back. If both are false, the tune-up screen opens with the
        // stored build that the manager hands over.
        if (is_saved && m_manager.PrevSceneId == (int)SceneID.RaceSelectMachine)
            MenuRaceSelectMachine.ChangeScene(m_manager.PrevManager as MenuRaceSelectManager);
        else if (is_saved || is_unchanged)
            changeSceneBack();
        else
            m_manager.WhenPartsHaveGone(stored => HideStatus(() => MenuTuneUpSetting.ChangeScene(m_manager, machine_setting: stored)));
    }

    /// <summary>The part stays on the machine; the build is kept when the player says so on the screen before.</summary>
    public void OnClickedButtonEquip()
    {
        // Must precede leaving, as the routine passes StyleCondition to the tune-up screen.
        ForgetStyleCondition();
        changeSceneBack();
        SoundUtility.PlayMenuSE(OutGame_SE.Setting_Decide_Set_Parts);
    }

    private void changeSceneBack()
    {
        if (Panel is not null)
            StartRoutine(waitEquipParts());
    }

    private IEnumerator waitEquipParts()
    {
        // The flag starts true, so this goes straight on unless a rebuild is under way.
        while (!m_flag_finish_equip)
            yield return null;
        if (m_mode_type == ModeType.PairParts)
        {
            changeModePairPartsToSetting();
            yield break;
        }
        Panel?.ChangePartsSceneType(MenuStatusMain.SceneType.TuneUpMachine);
        HideStatus(() =>
        {
            if (m_mode_type == ModeType.RentalBody)
                m_scene_object.ChangeScene(SceneID.PvpRentalBody, m_manager.PrevManager);
            else
                MenuTuneUpSetting.ChangeScene(m_manager, flag_open_status: true, selected_style_condition_index: m_manager.StyleCondition);
        });
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // CheckChangeQiv is true when the part lists differ, so the question comes only if a try
        // would be lost.
        if (m_machine_setting is null || !CheckChangeQiv(Current?.machinePartsSettingList, m_machine_setting.machinePartsSettingList))
            changeSceneBack();
        else
            InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CANCEL_EQUIP", yes =>
            {
                if (!yes)
                    return;
                TakeBack();
                changeSceneBack();
            })
                ?.WarnOfLoss();
    }

    private void TakeBack()
    {
        if (Builder is not { } builder)
            return;
        bool was_setting_only = builder.IsSettingOnly;
        builder.IsSettingOnly = true;
        // A clone, so that later tries on the builder leave the starting build untouched.
        builder.Setup(m_machine_setting.DeepClone(), is_setting_only: true);
        // Lowered before BuildObject: if the build ended within that call, lowering it afterwards
        // would keep waitEquipParts waiting for ever.
        m_flag_finish_equip = false;
        builder.BuildObject();
        builder.IsSettingOnly = was_setting_only;
    }

    /// <summary>A part that is only tried on comes off without a question.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        // Compares the starting build, not Current, with the stored one. With A stored, A as the
        // start and B tried on, nothing is asked and the slot is loaded again; if the start
        // already differs from A, the manager asks first.
        if (CreateMachineSetting(SelectMachineSlotIndex) is not { } stored)
            on_finished(true);
        else if (CheckChangeQiv(m_machine_setting?.machinePartsSettingList, stored.machinePartsSettingList))
            m_manager.OnPrevClickedChangeSceneButton(on_finished, ASK_BEFORE_LEAVING);
        else
        {
            m_manager.ChangeMachineSlot(on_finished: null, Panel?.DefaultFlagWithMachineShadow ?? true);
            WaitCount(1, () => on_finished(true));
        }
    }
}
