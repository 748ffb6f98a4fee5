/*
 * Builds the last tab's list for a machine or an item, out of rows kept in fields and reused.
 * UpdateEtc first refreshes the shown numbers; for parts it then waits until the evolution items
 * are synchronized, otherwise it fills at once. Fill hides all rows, and the methods it calls show
 * again those that apply. A running row index goes through them by reference or as a return value,
 * and PlaceRow turns it into the sibling position, so the order of the calls is the order on
 * screen.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The last tab: everything else there is to know. Rows are made once and hidden when they say nothing.
public sealed partial class MenuStatusMain
{
    private MenuStatusOther? m_other;
    private MenuStatusTransplantPlate? m_etc_group_plate_transplant,
        m_etc_group_plate_awakening;
    private MenuStatusEvolutionPlate? m_evolution_plate;
    private MenuStatusDescription? m_description,
        m_section_advice;
    private readonly List<SkillLayout> m_body_skill_plates = [];
    private ButtonLayout? m_body_skill_button;

    private void UpdateEtc(Arg arg)
    {
        if (m_info_etc_list == null || arg.InfoType == InfoType.Invalid)
            return;
        // Must come before Fill: FillMachineRows reads m_shown.Parameters and leaves out the skill
        // button when there are none.
        SetShown(arg);
        if (arg.InfoType is not (InfoType.Parts or InfoType.UnopenedParts))
            Fill();
        // the material's count
        else
            MenuUtility.WaitSynchronizeItem(SceneStock.GetSceneObject(SceneID.Resident), CATEGORY_EVOLUTION, flag_set_dirty: false, Fill);

        void Fill()
        {
            // Fill may run after a wait. If the list is gone or the panel shows another arg by
            // then, this late call must not overwrite the newer rows.
            if (!m_info_etc_list.IsAlive() || m_arg != arg)
                return;
            // Rows of the previous item are still in the list; whatever isn't placed again below
            // stays hidden.
            m_info_etc_list.HideAllParts();
            if (arg.InfoType == InfoType.Machine)
                FillMachineRows(arg);
            else if (arg.ItemInfo is { } item)
                FillItemRows(arg, item);
            UpdateAwakening(arg);
        }
    }

    private void FillMachineRows(Arg arg)
    {
        if (
            BodyOf(arg.MachineSetting) is not { } body
            || MenuUtility.GetItemBodySkillSlotList(body.partsId, body.bodySkillList) is not { Count: > 0 } skills
        )
            return;
        int row = ShowBodySkills(arg, skills, 0);
        if (arg.IsHideStyleInfoOfParts || m_shown.Parameters is not { } parameters)
            return;
        // ShowButton is called on each fill because the click handler holds the skills and
        // parameters of this machine.
        m_body_skill_button = ShowButton(m_body_skill_button, "TEXT_ID_BODY_SKILL_DETAIL", () =>
            MenuStatusDialog.Instantiate(new MenuStatusDialog.BodySkillEffectDetailArg(skills, parameters))
        );
        // With no skill id above 0 there are no details to open, so the button is shown but can't
        // be pressed.
        if (m_body_skill_button?.GetMainButtonObject()?.GetComponent<ButtonEx>() is { } button)
            button.IsInteractable = skills.Exists(skill => skill.bodySkillId > 0);
        PlaceRow(m_body_skill_button, ref row);
    }

    private void FillItemRows(Arg arg, MenuUtility.ItemInfo item)
    {
        // In these two scenes the item is treated as no part, which drops the transplant plate and
        // picks the other awakening check. The money test below asks for the real category again
        // and isn't affected.
        int row = 0,
            category = arg.SceneType is SceneType.RegistRentalBody or SceneType.PvpRivalDetailOld
                ? CATEGORY_OTHER
                : ItemID.GetCategory(item.ItemId);
        bool is_part = category is CATEGORY_PARTS or CATEGORY_UNOPENED;
        if (!arg.IsAdvice && ItemID.GetCategory(item.ItemId) != CATEGORY_MONEY)
        {
            if (m_other is not null)
                m_other.ChangeInfo(item);
            else
                AddRow(m_other = MenuStatusOther.Instantiate(new MenuStatusOther.Arg(item, arg.CustomizeInstance is null)));
            PlaceRow(m_other, ref row);
        }
        if (is_part)
            PlaceRow(GroupPlate(ref m_etc_group_plate_transplant, MenuStatusTransplantPlate.GropuType.Transplant, item.ItemId), ref row);
        // Parts and other items are tested for awakening by different rules, but share the same
        // plate.
        if (is_part ? MenuUtility.CheckEnableAwakening(item.ItemId) : MenuUtility.CheckItemAwakeningSoul(item.ItemId))
            PlaceRow(GroupPlate(ref m_etc_group_plate_awakening, MenuStatusTransplantPlate.GropuType.Awakening, item.ItemId), ref row);
        // Skills are looked for by instance first, then by item id, and end as an empty list. The
        // fallback happens on null only: an empty list from the instance is kept.
        List<BodySkillSlot>? skills =
            item.InstanceId > 0
                ? MenuUtility.GetPartsBodySkillSlotList(item.InstanceId, arg.BodySkillSlotList, is_storage_list: true)
                : null;
        row = ShowBodySkills(arg, skills ?? MenuUtility.GetItemBodySkillSlotList(item.ItemId, arg.BodySkillSlotList) ?? [], row);
        ShowEvolution(arg, item, ref row);
        if (arg.IsAdvice)
            PlaceRow(Text(ref m_section_advice, MenuStatusDescription.TextType.SectionAdvice, item.ItemId), ref row);
        else
            PlaceRow(Text(ref m_description, MenuStatusDescription.TextType.ItemDescription, item.ItemId), ref row);
    }

    /// <summary>
    /// Takes the field by reference, so a plate made on the first call is stored for the next. If
    /// none could be made the field stays null, PlaceRow skips it, and the next fill tries again.
    /// </summary>
    private MenuStatusTransplantPlate? GroupPlate(
        ref MenuStatusTransplantPlate? plate,
        MenuStatusTransplantPlate.GropuType type,
        int item_id
    )
    {
        if (plate is null)
            AddRow(plate = MenuStatusTransplantPlate.Instantiate(new(type, item_id)));
        else
            plate.ChangeInfo(type, item_id);
        return plate;
    }

    /// <summary>
    /// The type counts only when the row is made, as ChangeInfo gets just the item id; each field
    /// must therefore keep to one type.
    /// </summary>
    private MenuStatusDescription? Text(ref MenuStatusDescription? text, MenuStatusDescription.TextType type, int item_id)
    {
        if (text is null)
            AddRow(text = MenuStatusDescription.Instantiate(new(type, item_id, Parent: null)));
        else
            text.ChangeInfo(item_id);
        return text;
    }

    /// <summary>The first skill is the main one.</summary>
    private int ShowBodySkills(Arg arg, List<BodySkillSlot> skills, int row)
    {
        // In these scenes, and for advice, no skill is marked, even if its status is 1.
        bool marks_done =
            arg.SceneType is not (SceneType.RaceMachine or SceneType.ProfileCard or SceneType.InventryUnopend or SceneType.PvpRivalDetail)
            && !arg.IsAdvice;
        // Plates are reused by index and may outnumber the skills: with five plates and three
        // skills, plates 3 and 4 stay hidden. The returned row is the next free position.
        for (int i = 0; i < skills.Count; i++)
        {
            BodySkillSlot slot = skills[i];
            if (i == m_body_skill_plates.Count)
            {
                // The plate type is fixed here by index, so plate 0 serves the main skill on later
                // fills as well. If no plate can be made the loop has to stop, because the list
                // would have no entry i to change below.
                if (
                    SkillLayout.Instantiate(
                        new SkillLayout.Arg(
                            slot.bodySkillId,
                            null,
                            plate_type: i == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
                        )
                    )
                    is not { } made
                )
                    break;
                m_body_skill_plates.Add(made);
                AddRow(made);
            }
            m_body_skill_plates[i]
                .ChangeSkill(
                    slot.bodySkillId,
                    marks_done && slot.status == 1,
                    MenuUtility.IsBodySkillRegulationViolation(slot, arg.RegulationEffects),
                    () => MenuStatusDialog.Instantiate(new MenuStatusDialog.BodySkillArg(slot))
                );
            PlaceRow(m_body_skill_plates[i], ref row);
        }
        return row;
    }

    private void AddRow(Component? row) => m_info_etc_list.OrNull()?.AddPartsObj(row);

    /// <summary>
    /// The index moves on only for a row that exists, so a missing one leaves no gap: at index 2 a
    /// live row takes position 2 and the next gets 3.
    /// </summary>
    private static void PlaceRow(Component? row, ref int index)
    {
        if (!row.IsAlive())
            return;
        row.Transform.SiblingIndex = index++;
        row.GameObject.SetActive(true);
    }

    /// <summary>
    /// A new Arg is built on each call, so it carries just the listener for the current content.
    /// </summary>
    private ButtonLayout? ShowButton(ButtonLayout? button, string text, Action clicked)
    {
        ButtonLayout.Arg arg = new(ButtonLayout.ButtonLayoutType.Normal, text, sprite_id_main: 1);
        arg.OnExecuteMain.AddListener(clicked);
        if (button is null)
            AddRow(button = ButtonLayout.Instantiate(arg));
        else
            button.ChangeInfo(arg);
        return button;
    }
}
