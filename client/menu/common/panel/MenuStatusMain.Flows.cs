/*
 * Plays the panel in and out and swaps its content between a machine and one of its parts. Both
 * directions work alike: the panel is hidden first, and only the callback at the end of that
 * animation shows it again and calls ChangeInfo. The animator's FlagActive holds the last wish,
 * shown or hidden, and Hide reads it again when its animation ends. The callbacks work on the arg
 * captured at the click.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Showing, closing, and going from a machine to one of its parts and back.
public sealed partial class MenuStatusMain
{
    private const string FLAG_ACTIVE = "FlagActive",
        STATE_IN = "MenuStatusMain_In",
        STATE_OUT = "MenuStatusMain_Out";

    public void SetActiveAnimation(bool flag, Action? on_finished)
    {
        // An inactive object plays no animation to wait for, so the callback is run at once;
        // callers can count on it either way.
        if (!flag && !GameObject.ActiveInHierarchy)
        {
            on_finished?.Invoke();
            return;
        }
        if (flag)
            Show(on_finished);
        else
            Hide(on_finished);
    }

    private void Show(Action? on_finished)
    {
        // The object has to be active before its animator can run, hence the wait between
        // switching it on and setting the flag. The panel may be destroyed during that wait.
        GameObject.SetActive(true);
        MenuUtility.WaitActiveObject(GameObject, () =>
        {
            if (!m_animator.IsAlive())
                return;
            m_animator.SetBool(FLAG_ACTIVE, true);
            MenuUtility.WaitAnimation(m_animator, STATE_IN, 0, on_finished);
        });
    }

    /// <summary>The page around it comes in with all that it holds.</summary>
    private void StandAtOnce()
    {
        // The flag is set as well as the state, because Hide later takes a false flag as leave to
        // switch the object off.
        m_animator.SetBool(FLAG_ACTIVE, true);
        // A normalized time of 1 starts the state at its end, so no movement is seen.
        m_animator.Play(STATE_IN, 0, 1);
    }

    private void Hide(Action? on_finished)
    {
        m_animator.SetBool(FLAG_ACTIVE, false);
        // The callback runs even when the panel was shown again in the meantime; only switching it
        // off is skipped.
        MenuUtility.WaitAnimation(m_animator, STATE_OUT, 0, () =>
        {
            if (m_animator.IsAlive() && !m_animator.GetBool(FLAG_ACTIVE))
                GameObject.SetActive(false); // not shown again meanwhile
            on_finished?.Invoke();
        });
    }

    public void OnClickedButtonClose()
    {
        if (m_arg is not { } arg)
            return;
        // A part goes back to its machine only if the arg still holds that machine and the scene
        // allows it; otherwise closing just hides the panel.
        bool returns = arg is { InfoType: InfoType.Parts, MachineSetting: not null } && ReturnsToMachine(arg.SceneType);
        SetActiveAnimation(false, returns ? ReturnToMachine : null);
        // Raised right after the animation starts, not at its end, and also when the panel is
        // about to return to the machine.
        arg.OnClosed.Invoke();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);

        void ReturnToMachine()
        {
            SetActiveAnimation(true, on_finished: null);
            m_info_etc_list.OrNull()?.ScrollToTop();
            ChangeInfo(
                arg.MachineSetting,
                arg.MachineSettingCompare,
                arg.CustomizeInstance,
                arg.AddParamItemIdList,
                arg.AttachableRollerPosition,
                arg.AccesorySlotCount,
                arg.StyleOverLimitCount,
                arg.CustomizeInstanceCompare,
                arg.AddParamItemIdListCompare,
                arg.StyleOverLimitCountCompare,
                arg.RentalBodyInstanceId,
                arg.UserType
            );
            // The tab is found by its type, so s_machine_tabs may be reordered; a type missing
            // from that array would give -1.
            SelectTabIndex = Array.IndexOf(s_machine_tabs, TabType.Parts);
            Refresh();
        }
    }

    /// <summary>Elsewhere a part is what the screen is about.</summary>
    private static bool ReturnsToMachine(SceneType scene) =>
        scene
            is SceneType.TuneUpMachine
                or SceneType.RaceMachine
                or SceneType.MachineDetail
                or SceneType.OtherDetail
                or SceneType.MachineLog
                or SceneType.EntryMachineOld
                or SceneType.EntryMachineNew
                or SceneType.ProfileCard
                or SceneType.PvpRivalDetailOld
                or SceneType.PvpRivalDetail;

    public void OnClickedButtonPartsIcon(int position_id)
    {
        if (m_arg is not { } arg || arg.IsRaceMachine || arg.SceneType == SceneType.PvpRivalDetail || m_info_parts == null)
            return;
        // An empty position, or a part whose instance id is 0 or less, can't be opened and the
        // click does nothing.
        if (PartsAt(arg.MachineSetting, position_id) is not { instanceId: > 0 } parts)
            return;
        // Taken from the same position of the compared machine; it may be null, and the part is
        // then shown without a comparison.
        MachineParts? compared = PartsAt(arg.MachineSettingCompare, position_id);
        SetActiveAnimation(false, () =>
        {
            SetActiveAnimation(true, on_finished: null);
            m_info_customize_list.OrNull()?.ScrollToTop();
            m_info_etc_list.OrNull()?.ScrollToTop();
            SelectTabIndex = 0;
            // The part's own dress-up, body skill and awakening lists are passed on, so the view
            // can be filled from the machine's data instead of the player's inventory.
            ChangeInfo(
                ItemOf(parts),
                compared is null ? null : ItemOf(compared),
                arg.CustomizeInstance,
                parts.dressUpList,
                parts.bodySkillList,
                parts.awakeningSkillList,
                arg.StyleOverLimitCount,
                arg.CustomizeInstanceCompare,
                arg.AddParamItemIdListCompare,
                compared?.dressUpList,
                arg.StyleOverLimitCountCompare,
                arg.RentalBodyInstanceId,
                arg.UserType
            );
        });
    }

    /// <summary>
    /// Entries without a part are passed over in the search itself, so one of them can't hide a
    /// filled entry at the same position.
    /// </summary>
    private static MachineParts? PartsAt(MachineSetting? machine, int position_id) =>
        machine?.machinePartsSettingList?.Find(setting => setting.positionId == position_id && setting.parts is not null)?.parts;

    private static MenuUtility.ItemInfo ItemOf(MachineParts parts) =>
        new(parts.instanceId, parts.partsId, parts.rarity, pit: -1, MenuUtility.GetAwakenedSkillRank(parts), flag_check: true);
}
