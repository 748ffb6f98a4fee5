/*
 * Shows the skill slots of one part and leads on to awakening, changing or strengthening the skill
 * in the chosen slot. Setup loads the slot records and hooks ShowLine to the list; UpdateView then
 * redraws rows, footer, mechanic and description, and onSelect runs it again after each choice.
 * The chosen slot lives in m_select_slot_index while the screen is open and is copied to Info
 * before going forward, so that the next screen knows it and a return can restore it. Closing
 * clears it from Info.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>A part and the skills that have woken in it.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopAwakeningMain : AwakeningScreen
{
    private const int SITUATION = 13,
        HAS_SKILL = 91;

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Label m_text_name = null!;
    private List<AwakeningSkillSlot> m_awakening_skill_list = [];
    private int m_select_slot_index = -1,
        m_confirm_id = -1;

    /// <param name="status">The panel that the last screen showed, if it shall come along.</param>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info, MenuStatusMain? status) =>
        Change(SceneID.WorkshopAwakeningMain, manager, select_info, status);

    /// <summary>
    /// Null while nothing is chosen and also for a slot without a record, so callers fall back to
    /// id 0 and level 0.
    /// </summary>
    private AwakeningSkillSlot? Selected => SlotAt(m_select_slot_index);

    private AwakeningSkillSlot? SlotAt(int slot) => m_awakening_skill_list.Find(one => one.slot == slot);

    private protected override Footer.ChangeSelectInfo FooterInfo
    {
        get
        {
            var info = new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine) { on_back = OnClickedButtonClose };
            // The level decides the main button: 0 offers awakening, 1 up to just below MAX_LEVEL
            // offers strengthening, and MAX_LEVEL leaves it unset. With no slot chosen, the way
            // back is all that is offered.
            int level = Selected?.skillLevel ?? 0;
            if (m_select_slot_index < 0)
                return info;
            if (level < 1)
            {
                info.text_execute = "TEXT_ID_WORKSHOP_EXECUTE_AWAKENING";
                info.on_execute = OnClickedButtonAwakening;
            }
            else if (level < Definitions.Awakening.MAX_LEVEL)
            {
                info.text_execute = "TEXT_ID_WORKSHOP_EXECUTE_AWAKENING_STRENGTHEN";
                info.on_execute = OnClickedButtonStrengthen;
            }
            // A skill can change while there is one that the part doesn't know.
            if (level > 0 && m_awakening_skill_list.Count(static slot => slot.skillId > 0) < getAwakeningSkillCount(BaseItemId))
            {
                info.text_sub_2 = "TEXT_ID_WORKSHOP_EXECUTE_CHANGE_AWAKENING";
                info.on_sub_2 = OnClickedButtonAwakening;
            }
            return info;
        }
    }

    /// <summary>
    /// How many skills the part's awakening group contains. With 5 in the group and 2 held, a
    /// change is offered; with all 5 held there is nothing left to change to.
    /// </summary>
    private static int getAwakeningSkillCount(int item_id) =>
        MenuUtility.GetAwakeningSkillDataList(MenuUtility.GetAwakeningGroup(item_id)).Count;

    protected override void Setup()
    {
        // Takes up the slot stored in Info by an earlier visit; a negative index leaves nothing
        // chosen.
        if (Info.SelectSlotIndex >= 0)
            m_select_slot_index = Info.SelectSlotIndex;
        m_manager.QivInfoManager?.SetupQivInfo();
        m_awakening_skill_list = MenuUtility.GetAwakenedSkillSlotList(Info.BaseInstanceId, BaseItemId) ?? [];
        // The row callback and the slot records must both be in place before UpdateView refreshes
        // the list, because ShowLine reads them.
        m_list.OnUpdateItemAction = ShowLine;
        UpdateView();
        RunTutorial();
    }

    private void UpdateView()
    {
        ShowBase(m_icon);
        m_text_name.Text = MenuUtility.GetItemName(BaseItemId) ?? "";
        // One row for each slot that the master data allows, filled or not. Without master data
        // the list is empty.
        m_list.ItemCount = MenuUtility.GetItemPartsAwakeningParamMaster(BaseItemId)?.skillSlotMax ?? 0;
        m_list.Refresh();
        m_footer.OrNull()?.ChangeSelect(FooterInfo);
        // The situation changes only when the chosen slot goes between having a skill and having
        // none. The id starts at -1, so the first pass differs from both values. The assignment
        // sits inside the null-conditional call: without a mechanic it isn't run, and the next
        // update tries again.
        int confirm = Selected is { skillId: >= 1 } ? HAS_SKILL : 0;
        if (confirm != m_confirm_id)
            m_workshop_mechanic.OrNull()?.ChangeSituation(SITUATION, m_confirm_id = confirm);
        int level = Selected?.skillLevel ?? 0;
        ShowDescription(Selected?.skillId ?? 0, level, NextLevel(level));
    }

    private static int NextLevel(int level) => SelectInfo.NextLevel(level);

    private void ShowLine(int line, GameObject row)
    {
        // A record with skill id 0 counts as an empty slot here, so the plate gets id, level and
        // rank 0.
        AwakeningSkillSlot? slot = SlotAt(line) is { skillId: > 0 } held ? held : null;
        // The first row is never locked. A later row without a skill is locked when the list entry
        // at line - 1 exists and has no skill: if entry 0 has skill id 0, row 1 is locked.
        bool is_locked = slot is null && line >= 1 && m_awakening_skill_list.ElementAtOrDefault(line - 1) is { skillId: < 1 };
        MenuWorkshopAwakeningSkillPlate.Fill(
            row,
            new MenuWorkshopAwakeningSkillPlate.Arg
            {
                SlotIndex = line,
                SkillId = slot?.skillId ?? 0,
                SkillLevel = slot?.skillLevel ?? 0,
                SkillRank = slot is null ? 0 : RankOf(slot.skillId),
                FlagCheck = line == m_select_slot_index,
                FlagLock = is_locked,
                OnSelect = onSelect,
                OnHold = at => MenuWorkshopAwakeningSkillPlate.Explain(SlotAt(at)?.skillId ?? 0, SlotAt(at)?.skillLevel ?? 0),
            }
        );
    }

    private void onSelect(int slot_index)
    {
        // The check mark is worked out row by row in ShowLine, so the list must be refreshed to
        // move it from the old row to the new one.
        m_select_slot_index = slot_index;
        UpdateView();
    }

    /// <summary>A first skill, or another one in its place.</summary>
    public void OnClickedButtonAwakening()
    {
        if (m_select_slot_index < 0)
            return;
        // The skill choice uses this index to ask whether the slot already has an awakening.
        Info.SelectSlotIndex = m_select_slot_index;
        Leave(MenuWorkshopAwakeningSelectSkill.ChangeScene(m_manager, Info, m_status), OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnClickedButtonStrengthen()
    {
        // Repeats the footer's conditions and needs a base part as well, since the picker works
        // out points from that part and SelectId.
        if (!Info.HasBase || Selected is not { skillId: > 0, skillLevel: < Definitions.Awakening.MAX_LEVEL } slot)
            return;
        Info.SelectSlotIndex = m_select_slot_index;
        Info.SelectId = slot.skillId;
        Leave(
            MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.AwakeningConsume, Info, NO_CATEGORY),
            OutGame_SE.Menu_General_Normal_Decide
        );
    }

    public void OnClickedButtonClose()
    {
        // Cleared so that the next part opened with this Info doesn't start with this slot chosen.
        // The base picker is the way out when LeaveToEntrance answers false.
        Info.SelectSlotIndex = -1;
        if (!LeaveToEntrance(Info.SelectPositionId))
            Leave(
                MenuWorkshopSelectItem.ChangeScene(m_manager, SelectType.AwakeningBase, Info, NO_CATEGORY),
                OutGame_SE.Menu_General_Tap_Cancel
            );
    }
}
