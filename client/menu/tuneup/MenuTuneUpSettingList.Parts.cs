/*
 * Takes the player from the selected part to the screens where it can be improved or where more
 * parts are found, and readies what is needed to come back. Roads that would lose a trial first go
 * through onPrevClickedChangeSceneButton and continue only if it answers true; others carry the
 * build along in WayBack. Evolution happens on this screen, and OnEvolved then writes the new
 * rarity into the builds that hold the part. The rest finds the buttons that the tutorial points
 * at.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Ways to make the part better, and to where more of them are.
public sealed partial class MenuTuneUpSettingList
{
    /// <summary>
    /// An empty place and a dummy part both give null, and the buttons that rely on this then do
    /// nothing.
    /// </summary>
    private MachineParts? OwnPart => PartAt(Current, m_select_position_id) is { } part && !CheckDummyParts(part.partsId) ? part : null;

    /// <summary>
    /// Made anew at each reading, so it has to be read while the trial is still on the machine. The
    /// machine is copied, the held build is passed as it is.
    /// </summary>
    private ParamInfo WayBack =>
        new()
        {
            MachineSetting = Current.DeepClone(),
            MachineSettingDefault = m_machine_setting,
            PitboxManager = m_manager,
            SelectPositionId = m_select_position_id,
        };

    public void OnClickedButtonUpgrade()
    {
        if (OwnPart is not { } part)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The part is the one found at the click, while the builds are read only when the status
        // has been hidden.
        HideStatus(() =>
            MenuUpgradeList.ChangeScene(
                m_manager,
                m_select_position_id,
                part.instanceId,
                MenuUpgradeList.MenuType.TuneUp,
                select_slot: -1,
                m_item_compare,
                Current,
                m_machine_setting
            )
        );
    }

    private void OnClickButtonEvolution()
    {
        // Goes by the part shown, which needn't be the one on the machine. It is caught once, so a
        // later search for materials concerns the same part even if another is shown by then.
        if (ShownPart is { } shown)
            InstantiateEvolutionDialog(shown, m_manager, on_execute: null, OnEvolved, (type, param1, param2) =>
                OnEvolutionItem(type, param1, param2, shown)
            );
    }

    /// <summary>The part is in the builds that the screen holds, and in stored machines, as a copy.</summary>
    private void OnEvolved(ItemInfo? evolved)
    {
        // Null means that nothing evolved, and the answer may also arrive after the screen is
        // gone.
        if (evolved is null || IsDestroyed)
            return;
        // Each build keeps its own record of the part, so the rarity is written wherever the
        // instance id matches: on the machine, in the held build and in the stored machines. One
        // left out would go on showing the old rarity.
        foreach (
            MachinePartsSetting one in (Current?.machinePartsSettingList ?? [])
                .Concat(m_machine_setting?.machinePartsSettingList ?? [])
                .Concat(UserDataHolder.MachineList.Body.machineList.SelectMany(static machine => machine.machinePartsSettingList))
        )
            if (one.parts?.instanceId == evolved.InstanceId)
                one.parts.rarity = evolved.Rarity;
        // The list has its own entry for the part, which must be updated before the views are
        // redrawn.
        if (m_select_item.OrNull()?.GetItemInfo(evolved.InstanceId, 0) is { } listed)
            listed.Rarity = evolved.Rarity;
        m_select_item.OrNull()?.UpdateView();
        updateView();
    }

    private void OnClickedButtonTradition() => ToWorkshop(SceneID.WorkshopTraditionMain);

    private void OnClickedButtonAwakening() => ToWorkshop(SceneID.WorkshopAwakeningMain);

    private void OnClickedButtonTransplant() => ToWorkshop(SceneID.WorkshopTransplantMain);

    private void ToWorkshop(SceneID room)
    {
        // The part is caught before the questions, because leaving may take a tried-on part off
        // and the place would then hold another one.
        if (OwnPart is not { } part)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The order is fixed: the player confirms the room, then the trial is settled, and only
        // then is the status hidden and the scene changed. A refusal at either step leaves the
        // player here.
        WorkshopRoads.WhenSure(room, part.instanceId, () => onPrevClickedChangeSceneButton(goes =>
            {
                if (goes)
                    HideStatus(() => WaysOfParts.ToWorkshop(room, m_manager, part, m_select_position_id));
            }));
    }

    private void OnClickedButtonStyleLvOverLimit()
    {
        // Asks for a positive instance id besides, since the next screen is given the part by that
        // id.
        if (OwnPart is not { instanceId: > 0 } part)
            return;
        WaysOfParts.ToStyleMaterial(m_manager, m_select_position_id, part.instanceId, WayBack);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void OnClickedButtonInventory()
    {
        // Needs no part at the place, so the way is open from an empty one too.
        WaysOfParts.ToWrappedParts(m_manager, m_select_position_id, WayBack);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }

    /// <summary>The part goes along on the machine, so that it is there when the player comes back.</summary>
    private protected override void OnEvolutionItem(EvolutionAvailableItemObtainType type, int param1, int param2, ItemInfo? item) =>
        onPrevClickedChangeSceneButton(goes =>
        {
            if (!goes)
                return;
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            // A missing item is looked up as id 0. If no part is found, the player stays on this
            // screen.
            if (
                Builder is not { } builder
                || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(item?.InstanceId ?? 0)) is not { } part
            )
                return;
            // Leaving has settled the trial, so the part is set again here, only as a setting. The
            // build handed on below therefore contains it.
            builder.IsSettingOnly = true;
            builder.SetParts(m_select_position_id, part, out _);
            checkChangePairParts(
                part.instanceId,
                m_select_position_id,
                flag_ignore_child_other_body: false,
                m_machine_setting,
                (_, _) =>
                {
                    // Whether the partners could be filled makes no difference here; the way is
                    // taken with the machine as it stands. Of the kinds of source, only the
                    // exchange shop and the world lead anywhere.
                    builder.IsSettingOnly = false;
                    if (type == EvolutionAvailableItemObtainType.ExchangeShop)
                        WaysOfParts.ToExchangeShop(SceneID.TuneUpSettingList, WayBack, param1);
                    else if (type == EvolutionAvailableItemObtainType.World)
                        WaysOfParts.ToWorld(
                            m_manager,
                            SceneID.TuneUpSettingList,
                            param1,
                            param2,
                            part.instanceId,
                            m_select_position_id,
                            Current.DeepClone()
                        );
                },
                flag_dialog: false
            );
        });

    /// <summary>Lends the body to the team.</summary>
    public void OnRentalBodyButton() => WaitSynchronizeUserInfo(m_manager.SceneObject, flag_set_dirty: false, () =>
        {
            // Read after the user's data has been synchronised, so that a team joined or left
            // meanwhile counts. A team id below 1 means no team; the message about it appears only
            // if the lock on the team button hasn't already answered.
            if (UserDataHolder.UserInfo.Body.myTeamId < 1)
            {
                if (!MenuTutorialManager.OnClickedButtonLock(Protocol.Definitions.Button.HOME_TEAM))
                    InstantiateMessageBoxOk("TEXT_ID_TEAM_NO_RENTALBODY");
            }
            else
            {
                ItemInfo? chosen = ShownPart; // one that is only tried on comes off first
                onPrevClickedChangeSceneButton(goes =>
                {
                    if (goes)
                        WaysOfParts.ToRentalBody(m_manager, chosen);
                });
            }
        });

    private void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // The tutorial may call back after the screen has been left, when there is no
                // button to point at.
                if (IsDestroyed)
                    return;
                MenuTutorialManager.InstantiateViewArrowObject(
                    getButtonObject(button_id),
                    arrow_position,
                    arrow_type,
                    on_clicked_action_hint: null,
                    button_id is 90000
                );
                MenuTutorialManager.ClearTutorial(null);
            }
        );

    private GameObject? getButtonObject(int button_id)
    {
        // The id decides who owns the button: 3 is asked of the footer, 80011 of the sub menu,
        // 90000 of the list of parts. An unknown id such as 7 gives null, as does an owner that no
        // longer exists.
        switch (button_id)
        {
            case >= 1 and <= 6 or 200 or 80002 or 80004 or 80010:
                return m_footer.OrNull()?.GetButtonObject(button_id);
            case 80011:
                return m_sub_menu.OrNull()?.GetButtonObject(button_id);
            case 80005 or 90000:
                GameObject? button = m_select_item.OrNull()?.GetButtonObject(button_id);
                // Unity's comparison also catches a destroyed object. A button missing from the
                // list is reported as a tutorial error, yet the method still returns normally.
                if (button == null)
                    ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.TutorialError);
                return button;
            default:
                return null;
        }
    }
}
