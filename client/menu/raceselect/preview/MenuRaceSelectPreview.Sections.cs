/*
 * Breaks a course into pieces for the preview: counts them by name for the list dialog, and shows
 * the name and tip of the piece the camera stands at. PiecesOf is the common source: CountSections
 * sums it into m_section_name_count_list once the course is built, and ShowSection looks up one
 * position in it. OnClickedSectionList shows the finished counts, so CountSections must have run
 * before. While the dialog is open the camera is suspended, and OnUpdate leaves the keys alone as
 * long as m_section_list_dialog is set.
 */
using System.Text.RegularExpressions;

namespace Tavrin.Client.Menu;

// What the course is made of.
public sealed partial class MenuRaceSelectPreview
{
    /// <summary>Pieces of one name.</summary>
    private sealed class SectionIListItem(string name, int item)
    {
        public string Name => name;
        /// <summary>
        /// The first piece met under this name stands for its other variants too.
        /// </summary>
        public int BaseItemId => item;
        public int Count { get; set; }
    }

    private readonly List<SectionIListItem> m_section_name_count_list = [];
    private MenuRaceSelectDialog? m_section_list_dialog;

    /// <summary>
    /// Greedy: takes everything from the first opening bracket to the last closing one, so "Curve
    /// (L) up (R)" ends as "Curve" after the trim.
    /// </summary>
    [GeneratedRegex(@"\(.+\)")]
    private static partial Regex Variant();

    /// <summary>Variants of a piece differ only in brackets.</summary>
    private static string NameOf(int item_id) => Variant().Replace(MenuUtility.GetItemName(item_id) ?? "", "").Trim();

    /// <summary>Some pieces are groups of others; their advice is the group's.</summary>
    internal static IEnumerable<(int Item, int Advice)> PiecesOf(CourseRecord? course) =>
        (course?.sectionList ?? []).SelectMany(static section =>
            (
                MasterDataHolder
                    .ItemCourseGroupSection?.Rows.Where(row => row.itemId == section.itemId)
                    .Select(static row => row.includeItemId)
                ?? []
            )
                .DefaultIfEmpty(section.itemId)
                .Select(item => (item, section.itemId))
        );

    private void CountSections()
    {
        m_section_name_count_list.Clear();
        // A section whose group has rows for items 3 and 4 gives two pieces here; a section
        // without rows counts as itself.
        foreach ((int item, _) in PiecesOf(m_course))
        {
            string name = NameOf(item);
            // Pieces "Bend (L)" and "Bend (R)" meet in one entry with Count 2. A new entry starts
            // at 0 and gets its first count below.
            if (m_section_name_count_list.Find(one => one.Name == name) is not { } known)
                m_section_name_count_list.Add(known = new SectionIListItem(name, item));
            known.Count++;
        }
    }

    /// <summary>The camera stands at another piece.</summary>
    private void ShowSection(int index)
    {
        (int item, int advice) = PiecesOf(m_course).ElementAtOrDefault(index);
        // An index outside the course gives item 0 and advice 0, which empties both labels and so
        // hides the tip panel.
        m_text_course_name.Text = item == 0 ? "" : NameOf(item);
        m_text_advice.Text = advice == 0 ? "" : MenuUtility.GetTextSectionAdvice(advice);
        ShowAdvice();
    }

    public void OnClickedSectionList()
    {
        if (m_model_course == null)
            return;
        var arg = new MenuRaceSelectDialog.Arg(
            race_name: "",
            season_info: "",
            title: "",
            info: "",
            parent: null,
            no_data: "",
            is_reuse_scroll_rect: true
        )
        {
            IsDisplayTitleText = false,
            OnMainButton = () =>
            {
                // Must be cleared on closing, or OnUpdate would go on returning early and the keys
                // would no longer come and go.
                m_section_list_dialog = null;
                setVisibleUI();
                m_model_course.OrNull()?.ResumeCamera();
            },
        };
        m_section_list_dialog = MenuRaceSelectDialog.Instantiate(arg);
        if (m_section_list_dialog is not { } dialog)
            return;
        dialog.RaceNameText = m_course?.name ?? "";
        SideSelect.Instantiate(
            new SideSelect.Arg(
                title: "",
                select_index: 0,
                ["TEXT_ID_COURSE_SECTION_LIST_DIALOG_TITLE"],
                new_list: null,
                flag_auto_change_index: false,
                dialog.ParentSideSelect
            )
        );
        if (dialog.ReuseScrollList is { } list)
        {
            // Row 0 holds the total and row n the name at n - 1, hence one row more than there are
            // names: 4 names make 5 rows.
            list.OnUpdateItemAction = (index, row) =>
            {
                SectionText? text = row.GetComponentInChildren<SectionText>();
                // A row that was filled before still has its text, so a new one is made just for a
                // row without.
                if (text is null && (text = SectionText.Instantiate()) is not null)
                    text.PlaceBelow(row.Transform);
                if (index == 0)
                    text?.UpdateView(new SectionText.TotalArg(m_section_name_count_list.Sum(static one => one.Count)));
                else if (m_section_name_count_list.ElementAtOrDefault(index - 1) is { } one)
                    text?.UpdateView(new SectionText.SectionArg(one.Name, one.Count, one.BaseItemId));
            };
            list.HeightOfLine = static _ => SectionText.HEIGHT;
            list.ItemCount = m_section_name_count_list.Count + 1;
        }
        // Suspended only once the dialog exists, since its main button is what resumes the camera.
        m_model_course!.SuspendCamera();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        setInvisibleUI();
    }
}
