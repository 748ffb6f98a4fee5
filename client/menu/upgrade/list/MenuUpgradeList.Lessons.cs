/*
 * Leads the player through the customizing and strengthening lessons on top of the normal list.
 * Actions in the list call GoOnWithLesson, which waits one count and then runs executeTutorial;
 * this picks the starting point and lets MenuTutorialManager place an arrow on the object that
 * getButtonObject finds. RunLesson does the same for a dialog and adds a follow-up for when the
 * lesson is cleared. CheckTutorialBeginnerStrengthen decides whether the strengthening lesson is
 * due, and so which slot selection and start are used.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

// The first customize and the first strengthening are shown step by step.
public sealed partial class MenuUpgradeList
{
    private const int LESSON_CUSTOMIZE = 31037,
        LESSON_MOTOR = 13100300,
        AFTER_STRENGTHEN = 4002601,
        BUTTON_SLOT = 110001,
        BUTTON_LAST_CUSTOMIZE = 110002;

    /// <summary>Bruna pays for this. After a refusal no arrow leads on, and the player may have turned to another part or effect.</summary>
    internal static bool IsTaught(int lesson, Protocol.Records.Item? part, int customize_id) =>
        MenuTutorialManager.GetActiveTutorialId() == lesson && part?.itemId == LESSON_MOTOR && customize_id == LESSON_CUSTOMIZE;

    /// <summary>Only while one is running.</summary>
    private void GoOnWithLesson(SelectDialog? dialog = null)
    {
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuUtility.WaitCount(1, () => executeTutorial(dialog));
    }

    /// <summary>
    /// The follow-up runs only if the lesson is reported as cleared, and only after the customize
    /// items are synchronized, so that it works with current counts. The dialog is closed before
    /// it, if it still exists.
    /// </summary>
    private void RunLesson(SelectDialog? dialog, Action again) =>
        executeTutorial(dialog, () =>
            MenuUtility.WaitSynchronizeItem(m_scene_object, Definitions.Item.CATEGORY_CUSTOMIZE_ITEM, flag_set_dirty: false, () =>
            {
                dialog.OrNull()?.Close();
                again();
            })
        );

    private void executeTutorial(SelectDialog? dialog = null, Action? on_clear = null)
    {
        // Callers get here after a wait, during which the list can have been destroyed.
        if (IsDestroyed)
            return;
        // The selection is dropped only while the lesson is due but not yet active. Once it is
        // active the check below is true at every step, so without the id test each step would
        // undo the slot just chosen.
        if (
            m_select_slot >= 0
            && MenuTutorialManager.GetActiveTutorialId() != Tutorial.STRENGTHEN
            && CheckTutorialBeginnerStrengthen(flag_check_other_slot: false, out _)
        )
            OnClickedButtonSelectSlot(slot: -1, is_update_parts_setting_view: false); // the lesson begins with choosing it
        Footer.SceneNameParam param = dialog is null ? Footer.SceneNameParam.Invalid : Footer.SceneNameParam.Strengthen;
        // Three cases: the strengthening lesson itself when it is due or running; AFTER_STRENGTHEN
        // when it is not due although the first row for this scene is still that lesson; otherwise
        // 0.
        int start =
            CheckTutorialBeginnerStrengthen(flag_check_other_slot: false, out _) ? Tutorial.STRENGTHEN
            : MenuTutorialManager.GetActiveMasterData(Footer.GetSceneName(Shell.SceneID.UpgradeList, param) ?? "")?.FirstOrDefault()?.id
            == Tutorial.STRENGTHEN
                ? AFTER_STRENGTHEN
            : 0;
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, flag_web_view) =>
            {
                if (IsDestroyed)
                    return;
                MenuTutorialManager.InstantiateViewArrowObject(getButtonObject(button_id, dialog), arrow_position, arrow_type);
                // The page differs with and without a dialog. The dialog is closed before the page
                // opens, so the lesson goes on without one when the page is finished.
                if (flag_web_view)
                {
                    if (dialog is not null)
                        dialog.OrNull()?.Close();
                    m_scene_object
                        .OpenScene(
                            Shell.SceneID.WebView,
                            dialog is null ? URLList.Destination.HowToSetting4 : URLList.Destination.HowToSetting5
                        )
                        .AddFinishedEvent(_ => GoOnWithLesson());
                }
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    if (is_cleared)
                        on_clear?.Invoke();
                });
            },
            dialog,
            param,
            start,
            HasLimitRisen ? null : [Tutorial.CUSTOMIZE_LIMIT]
        );
    }

    /// <summary>An effect that was strengthened can be again.</summary>
    private bool HasLimitRisen => m_customaize_slot_list.Exists(static slot => slot.customizeLevel > 1 && CanStrengthen(slot));

    /// <summary>
    /// Gives null when the button is not on show. Both lists put their plates under the same
    /// parent, so the slot and customize ids are resolved only while the matching list is
    /// displayed.
    /// </summary>
    private GameObject? getButtonObject(int button_id, SelectDialog? dialog) =>
        button_id switch
        {
            Definitions.Button.FUNC_YES => dialog.OrNull()?.GetButtonObject(button_id),
            Definitions.Button.FUNC_BACK or Definitions.Button.FUNC_CUSTOMIZE or Definitions.Button.FUNC_STRENGTHEN => m_footer
                .OrNull()
                ?.GetButtonObject(button_id),
            Definitions.Button.FUNC_MAX => dialog.OrNull()?.GetComponentInChildren<MultipleSelect>()?.GetButtonObj(button_id),
            BUTTON_SLOT when m_select_type == SelectType.SelectSlot => PlateAt<MenuUpgradeSlotPlate>(0)?.GameObject,
            BUTTON_LAST_CUSTOMIZE when m_select_type == SelectType.SelectCustomize => m_obj_parent
                .GetComponentsInChildren<MenuUpgradeCustomizePlate>()
                .FirstOrDefault(static plate => plate.CustomizeId == LESSON_CUSTOMIZE)
                ?.GameObject,
            _ => null,
        };

    private void ScrollToLesson()
    {
        if (MenuTutorialManager.GetActiveTutorialId() != Tutorial.CUSTOMIZE)
            return;
        List<Protocol.Records.Customize> offered = Offered;
        // If the taught customize is not offered, the index of -1 becomes 0 and the list shows its
        // top.
        int at = Math.Max(0, offered.FindIndex(static one => one.customizeId == LESSON_CUSTOMIZE));
        // A scroll position of 1 is the top and 0 the bottom: index 2 of 5 entries gives 1 - 2/4 =
        // 0.5. A single entry is left out because it would divide by zero.
        if (offered.Count > 1)
            MenuUtility.WaitCount(1, () =>
            {
                if (!IsDestroyed)
                    m_scroll_rect.NormalizedPosition = new(0, 1 - (float)at / (offered.Count - 1));
            });
    }

    /// <summary>The lesson goes on with a machine whose motor was customized in the lesson before, and not touched since.</summary>
    public static bool CheckTutorialBeginnerStrengthen(bool flag_check_other_slot, out int select_slot)
    {
        select_slot = 0;
        // While the lesson runs, the selected machine is taken as it is, without looking at its
        // motor.
        if (MenuTutorialManager.GetActiveTutorialId() == Tutorial.STRENGTHEN)
        {
            select_slot = MenuUtility.SelectMachineSlotIndex;
            return true;
        }
        // The lesson is due only between clearing the customizing lesson and clearing this one.
        if (MenuTutorialManager.CheckClear(Tutorial.STRENGTHEN) || !MenuTutorialManager.CheckClear(Tutorial.CUSTOMIZE))
            return false;
        int machines = MenuUtility.GetMachineCount();
        // The search starts at the selected machine and wraps: with 3 machines and index 2
        // selected it tries 2, 0, 1, or only 2 without the flag. With no machines the loop is not
        // entered, so the modulo never sees zero.
        for (int i = 0; i < (flag_check_other_slot ? machines : Math.Min(1, machines)); i++)
        {
            int slot = (MenuUtility.SelectMachineSlotIndex + i) % machines;
            long motor = MenuUtility
                .GetMachine(slot)
                ?.machinePartsSettingList.Find(static one => one.positionId == PositionId.MOTOR)
                ?.parts?.instanceId
                ?? 0;
            // The list pattern matches exactly one customize, at level 1. A second effect on the
            // motor, or a level of 2, rules the machine out.
            if (
                UserDataHolder.ItemListParts.GetItemDataByInstanceID(motor)
                is not { itemId: LESSON_MOTOR, customizeList: [{ customizeId: LESSON_CUSTOMIZE, customizeLevel: 1 }] }
            )
                continue;
            select_slot = slot;
            return true;
        }
        return false;
    }
}
