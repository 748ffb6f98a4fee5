/*
 * Lists awakening skills for a part, an item or a whole machine, and opens dialogs with more about
 * them. UpdateAwakening gets the skills from GetAwakeningSkillList, reuses or creates the title,
 * plates and button, and places them in that order. Parts and other items get a plate per skill,
 * while a machine gets just the button. ShowAwakenable answers the button for a part and
 * ShowAwakened the one for a machine. The list of skills and the widgets are kept in fields
 * between updates.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Awakening skills, below everything else on the last tab.
public sealed partial class MenuStatusMain
{
    /// <summary>
    /// Holds the first result of GetAwakeningSkillList. While it is set, that method returns it
    /// whatever argument it gets, so it must be null before another part or machine is read.
    /// </summary>
    private List<AwakeningSkillSlot>? m_awakening_skill_list;
    private MenuStatusIndex? m_awakening_skill_text;
    private ButtonLayout? m_awakening_skill_button;
    /// <summary>
    /// Plate i shows skill i. The list grows when there are more skills than plates, and existing
    /// plates are filled anew.
    /// </summary>
    private readonly List<AwakeningSkillPlateS> m_awakening_plates = [];

    /// <summary>
    /// A list given in the argument comes first, narrowed to the item if a part is shown. Without
    /// one, a part is looked up by its instance, an item that carries a skill counts as that skill
    /// at level 1, and a machine gathers the skills of its parts, leaving out the visual body
    /// positions.
    /// </summary>
    private List<AwakeningSkillSlot> GetAwakeningSkillList(Arg arg) =>
        m_awakening_skill_list ??= arg is { InfoType: InfoType.Parts, AwakeningSkillList: { } given }
            ? MenuUtility.GetAwakenedSkillSlotList(given, arg.ItemInfo!.ItemId)
            : arg.AwakeningSkillList
                ?? arg.InfoType switch
                {
                    InfoType.Parts or InfoType.UnopenedParts => MenuUtility.GetAwakenedSkillSlotList(
                        arg.ItemInfo!.InstanceId,
                        arg.ItemInfo.ItemId,
                        is_storage_list: true
                    ) ?? [],
                    InfoType.Other
                        when MasterDataHolder.MasterDataItemAwakeningSoulParam?.GetData(arg.ItemInfo!.ItemId) is { skillId: > 0 } soul =>
                    [
                        new AwakeningSkillSlot { skillId = soul.skillId, skillLevel = 1 },
                    ],
                    InfoType.Machine =>
                    [
                        .. (arg.MachineSetting?.machinePartsSettingList ?? [])
                            .Where(setting => !MachinePositions.IsVisualBodyPartsPosition(setting.positionId))
                            .SelectMany(setting => setting.parts?.awakeningSkillList ?? []),
                    ],
                    _ => [],
                };

    private void UpdateAwakening(Arg arg)
    {
        List<AwakeningSkillSlot> skills = GetAwakeningSkillList(arg);
        // Leaves before any row is made or placed, so a thing without skills gets no title either.
        if (skills.Count == 0)
            return;
        int row = int.MaxValue - 100; // below the rows before; the order among them is that of the calls
        // Made once and kept; later updates only place it again.
        if (m_awakening_skill_text is null)
            AddRow(m_awakening_skill_text = MenuStatusIndex.Instantiate("TEXT_ID_AWAKENING_SKILL"));
        PlaceRow(m_awakening_skill_text, ref row);
        bool is_part = arg.InfoType is InfoType.Parts or InfoType.UnopenedParts;
        // The type is tested in the loop condition, so a machine passes through without a single
        // plate.
        for (int i = 0; i < skills.Count && arg.InfoType != InfoType.Machine; i++)
        {
            if (i == m_awakening_plates.Count)
            {
                // The zeros are placeholders, as Show fills the plate right after. If a plate
                // can't be made, the loop ends but the button below is still handled.
                if (
                    AwakeningSkillPlateS.Instantiate(new AwakeningSkillPlateS.Arg(skill_rank: 0, skill_id: 0, skill_level: 0, 1, is_part))
                    is not { } made
                )
                    break;
                m_awakening_plates.Add(made);
                AddRow(made);
            }
            Show(m_awakening_plates[i], EntryOf(arg, skills[i], 1, is_part));
            PlaceRow(m_awakening_plates[i], ref row);
        }
        // Other items end here, with their plates and no button.
        if (arg.InfoType == InfoType.Other)
            return;
        // The existing button is passed in and the result stored again. The actions capture the
        // argument and skills of this update, so they have to be set anew each time.
        m_awakening_skill_button = ShowButton(
            m_awakening_skill_button,
            is_part ? "TEXT_ID_AWAKENABLE_SKILL" : "TEXT_ID_AWAKENED_SKILL",
            is_part ? () => ShowAwakenable(arg, skills) : () => ShowAwakened(arg, skills)
        );
        PlaceRow(m_awakening_skill_button, ref row);
    }

    /// <summary>
    /// A skill missing from the table gets rank 0 instead of failing. The ban mark depends on the
    /// regulation effects in the argument.
    /// </summary>
    private static AwakeningSkillPlateS.Arg EntryOf(Arg arg, AwakeningSkillSlot slot, int quantity, bool shows_level = true) =>
        new(
            MasterDataHolder.MasterDataAwakeningSkill?.GetData(slot.skillId)?.skillRank ?? 0,
            slot.skillId,
            slot.skillLevel,
            quantity,
            shows_level,
            parent: null,
            MenuUtility.IsAwakeningSkillRegulationViolation(slot, arg.RegulationEffects)
        );

    /// <summary>
    /// Refills an existing plate, tap action included, where PlateOf makes a new one from the same
    /// kind of entry.
    /// </summary>
    private static void Show(AwakeningSkillPlateS plate, AwakeningSkillPlateS.Arg entry)
    {
        plate.ChangeInfo(entry.SkillRank, entry.SkillId, entry.SkillLevel, entry.Quantity, entry.FlagVisibleLevel, entry.IsBan);
        plate.ChangeOnClieked(AwakeningSkillPlateS.OnClickedAwakeingSkillPlateDefault);
    }

    private static GameObject? PlateOf(AwakeningSkillPlateS.Arg entry)
    {
        entry.OnClicked = AwakeningSkillPlateS.OnClickedAwakeingSkillPlateDefault;
        return AwakeningSkillPlateS.Instantiate(entry)?.GameObject;
    }

    /// <summary>All skills of the part's group: those it has, then those it can still get.</summary>
    private static void ShowAwakenable(Arg arg, List<AwakeningSkillSlot> skills)
    {
        if (arg.ItemInfo is not { } item)
            return;
        List<AwakeningSkillMaster> group = MenuUtility.GetAwakeningSkillDataList(MenuUtility.GetAwakeningGroup(item.ItemId));
        // RemoveAll both tests and removes: a skill gets a plate only if it was still in the
        // group. With group 1, 2, 3 and skills 2, 9, 2, one plate for 2 is made and 1 and 3
        // remain. The spread runs the query at once, which matters because the rest of the method
        // reads what is left of the group.
        List<GameObject?> awakened =
        [
            .. skills.Where(slot => group.RemoveAll(row => row.skillId == slot.skillId) > 0).Select(slot => PlateOf(EntryOf(arg, slot, 0))),
        ];
        List<GameObject?> rows = [.. awakened];
        // The heading goes in front only if there is something beneath it, whereas the heading for
        // the remaining skills is always added.
        if (rows.Count > 0)
            rows.Insert(0, MenuStatusIndex.Instantiate("TEXT_ID_AWAKENED")?.GameObject);
        rows.Add(MenuStatusIndex.Instantiate("TEXT_ID_UNAWAKED")?.GameObject);
        rows.AddRange(
            group.Select(row =>
                PlateOf(new AwakeningSkillPlateS.Arg(row.skillRank, row.skillId, skill_level: 0, quantity: 0, flag_visible_level: true))
            )
        );
        // Keeps the second heading from standing over nothing once the whole group is awakened.
        if (group.Count == 0)
            rows.Add(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_NO_AWAKENABLE_SKILL", flag_center: true))?.GameObject);
        MenuUtility.InstantiateSelectPlateList(
            "TEXT_ID_AWAKENABLE_SKILL",
            rows,
            "TEXT_ID_OK",
            on_main: null,
            text_sub: "",
            on_sub: null,
            TextTable.GetText("TEXT_ID_AWAKENABLE_SKILL_DESTRACTION", skills.Count.ToString()),
            ScrollList.SizeType.Large
        );
    }

    /// <summary>A machine's skills, equal ones counted.</summary>
    private static void ShowAwakened(Arg arg, List<AwakeningSkillSlot> skills)
    {
        if (MasterDataHolder.MasterDataAwakeningSkill is not { } table)
            return;
        // Skill and level together form the key: skill 7 at levels 1, 1 and 2 gives two entries
        // with quantities 2 and 1. Skills missing from the table are dropped first, so the line
        // count matches what can be shown.
        List<AwakeningSkillPlateS.Arg> entries =
        [
            .. skills
                .Where(slot => table.GetData(slot.skillId) is not null)
                .GroupBy(slot => (slot.skillId, slot.skillLevel))
                .Select(same => EntryOf(arg, same.First(), same.Count())),
        ];
        if (
            AwakeningSkillPlateS.Instantiate(
                new AwakeningSkillPlateS.Arg(skill_rank: 0, skill_id: 0, skill_level: 0, quantity: 0, flag_visible_level: true)
            )
            is not { } model
        )
            return;
        // The model is the pattern for the rows and stays hidden.
        model.GameObject.SetActive(false);
        SelectDialog? dialog = MenuUtility.InstantiateSelectReuseScrollList(
            "TEXT_ID_AWAKENED_SKILL",
            "TEXT_ID_OK",
            on_main: null,
            text_sub: "",
            on_sub: null,
            model.RectTransform,
            entries.Count,
            (line, row) =>
            {
                // A line outside the entries, negative ones included, yields no plate, and the row
                // is then switched off below.
                AwakeningSkillPlateS? plate = (uint)line < entries.Count ? row.GetComponent<AwakeningSkillPlateS>() : null;
                if (plate is not null)
                    Show(plate, entries[line]);
                // Also switches a row back on when it was hidden for an earlier line and now has
                // an entry.
                row.SetActive(plate is not null);
            },
            list_type: ScrollList.SizeType.Large
        );
        if (dialog is not null)
            model.Transform.SetParent(dialog.Transform, keepWorldPlacement: false); // goes with it
    }
}
