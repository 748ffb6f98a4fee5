/*
 * Builds a dialog that lists the track pieces on which a skill works, grouped by what triggers it.
 * SectionLines flattens the sections into title lines and icon lines, and a reusable scroll list
 * draws them through ShowLine as they are needed. A tap goes to Choose, which moves the check mark
 * and updates the name above the list. Both local functions share the variable chosen, so that
 * rows drawn later mark the right piece.
 */
namespace Tavrin.Client.Menu;

// The track pieces on which an awakening skill works.
public static partial class MenuUtility
{
    private const float SECTION_TITLE_HEIGHT = 64,
        SECTION_ICONS_HEIGHT = 156;

    /// <summary>
    /// Either a title without items or items with an empty title; the row height depends on which.
    /// If a line held five icons, a section of eight pieces would become a title, a line of five
    /// and a line of three.
    /// </summary>
    private sealed record SectionLine(string Title, List<int> ItemIds);

    /// <summary>The name of what sets a skill off, then its pieces in lines.</summary>
    private static List<SectionLine> SectionLines(List<StatusUtility.AwakeningTriggerSectionInfo>? sections) =>
        [
            .. (sections ?? []).SelectMany(section =>
                section
                    .ItemIdList.Chunk(ScrollList.LineItemMaxItem)
                    .Select(ids => new SectionLine(Title: "", [.. ids]))
                    .Prepend(new SectionLine(SectionTitle(section.TriggerType), []))
            ),
        ];

    /// <summary>Elsewhere the name stands inside a sentence.</summary>
    private static string SectionTitle(string trigger_type)
    {
        string name = TextTable.GetText("TEXT_ID_TRIGGER_TYPE_" + trigger_type.ToUpperInvariant());
        // Only the first letter is raised; the rest stays as the table has it.
        return char.ToUpperInvariant(name[0]) + name[1..];
    }

    /// <summary>A tap on a piece names it.</summary>
    public static SelectDialog? InstantiateAwakeningSKillSectionDialog(List<StatusUtility.AwakeningTriggerSectionInfo>? sections)
    {
        // The count is tested before the dialog is made, so an empty or null list opens nothing.
        List<SectionLine> lines = SectionLines(sections);
        if (
            lines.Count == 0
            || InstantiateSelectDialog(
                "TEXT_ID_AWAKENING_SKILL_SCTION_LIST_TITLE",
                "TEXT_ID_OK",
                on_execute: null,
                text_sub: "",
                on_sub: null
            )
                is not { } dialog
        )
            return null;
        // There is at least one line, so sections is not null and has a first entry. A first
        // section without pieces gives 0.
        int chosen = sections![0].ItemIdList.FirstOrDefault();
        AddMessage(dialog, "TEXT_ID_AWAKENING_SKILL_SCTION_LIST_DESCRIPTION");
        var name = ListSectionDialog.Instantiate(new ListSectionDialog.Arg(chosen, null));
        dialog.AddPartsObj(name);
        dialog.AddPartsObj(InstantiateSpacer());
        // Without the list the caller still gets the dialog with its message and name.
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large, null, flag_reuse_scroll: true)) is not { } list)
            return dialog;
        dialog.AddPartsObj(list);
        list.SetupReuseScroll(line: null, lines.Count, ShowLine, line =>
            lines[line].ItemIds.Count > 0 ? SECTION_ICONS_HEIGHT : SECTION_TITLE_HEIGHT
        );
        return dialog;

        void ShowLine(int line, GameObject row)
        {
            // The cast turns a negative line into a huge number, so one comparison rejects both
            // ends.
            if ((uint)line >= lines.Count)
                return;
            // A title line has no items and so yields an empty icon list.
            List<TypePlate.IconInfo> icons =
            [
                .. lines[line]
                    .ItemIds.Select(id => new TypePlate.IconInfo(
                        instance_id: 0,
                        id,
                        1,
                        pit: -1,
                        upgrade: 0,
                        id == chosen,
                        flag_non_active: false,
                        text: "",
                        awakened_rank: 0,
                        IconParts.BanType.Invalid
                    )),
            ];
            TypePlate.Arg arg = new()
            {
                InfoList = icons,
                Parent = row.RectTransform,
                OnClickIcon = Choose,
                TitleText = lines[line].Title,
            };
            // The list reuses its rows: a plate already in the row, even an inactive one, gets the
            // new content, and only a row without one has a plate made.
            if (row.GetComponentInChildren<TypePlate>(true) is { } plate)
                plate.ChangePlate(arg);
            else
                TypePlate.Instantiate(arg)?.FillsWidth = true;
        }

        void Choose(long item_id, int rarity, GameObject icon)
        {
            // The old mark is cleared first, as it may be on an icon of another row.
            list.SetCheckedAllIcon(false);
            if (icon.GetComponent<IconParts>() is { } parts)
                parts.IsChecked = true;
            // ShowLine compares against this when a row is drawn again, so the mark survives
            // scrolling.
            chosen = (int)item_id;
            name?.ChangeInfo(chosen);
        }
    }
}
