/*
 * Shows either the filter rows or the sort and order boxes for a SortInfo that the caller owns.
 * Instantiate stores that record and the caller's action, then builds the rows from the record's
 * present choices. The record is changed only on OK, which closes the dialog and passes the record
 * to the action; cancelling leaves it untouched. Choices are matched by position, so each list of
 * texts must run in step with its list of values.
 */
using static Tavrin.Client.Menu.MenuUserCupManager;

namespace Tavrin.Client.Menu;

/// <summary>Which cups the search lists, or in which order. OK rewrites the search's own record.</summary>
public sealed partial class UserCupSortDialog : Component
{
    public enum MenuType
    {
        Invalid = -1,
        Filter,
        Sort,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupSortDialog";

    /// <summary>
    /// Runs in step with TextListFilterUserCupDate: position 1 is 24 and the second text. The value
    /// itself, not the position, is saved and sent to the server.
    /// </summary>
    private static readonly int[] s_hours = [4, 24, 48];
    /// <summary>
    /// Same order as the texts in SetupSort, because the chosen position is looked up here.
    /// </summary>
    private static readonly ResultInfo[] TypeListSortUserCup =
    [
        new(ResultType.SortDate),
        new(ResultType.SortEntryCount),
        new(ResultType.SortEntryFee),
    ];
    /// <summary>
    /// CreateDefaultSortInfo and SetupSort rely on ascending being at 0 and descending at 1.
    /// </summary>
    private static readonly ResultInfo[] TypeListOrder = [new(ResultType.OrderAscending), new(ResultType.OrderDescending)];
    private static readonly List<string> TextListFilterUserCupDate =
    [
        "TEXT_ID_SQUEEZE_OPEN_TIME_LIST_1",
        "TEXT_ID_SQUEEZE_OPEN_TIME_LIST_2",
        "TEXT_ID_SQUEEZE_OPEN_TIME_LIST_3",
    ];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;
    /// <summary>
    /// Each row is kept with the results behind its texts, in the same order, so that the checked
    /// position gives the result.
    /// </summary>
    private readonly List<(DropdownCheckBox Row, ResultInfo[] Results)> m_check_box_filter = [];
    /// <summary>
    /// Both stay null in the filter dialog, and OK then leaves Sort and Order alone.
    /// </summary>
    private CheckBox? m_check_box_sort,
        m_check_box_order;
    private SortInfo m_sort_info = null!;
    private Action<SortInfo>? m_execute_action;

    /// <summary>
    /// The sort record starts with the date, descending. In the filter record Sort and Order keep
    /// their struct defaults, which are no valid sort choice and aren't used.
    /// </summary>
    public static SortInfo CreateDefaultSortInfo(MenuType menu_type) =>
        menu_type == MenuType.Sort ? new SortInfo { Sort = TypeListSortUserCup[0], Order = TypeListOrder[1] } : new SortInfo();

    public static UserCupSortDialog? Instantiate(
        MenuType menu_type,
        SortInfo sort_info,
        Action<SortInfo>? execute_action,
        RegulationList? bodies = null,
        RegulationList? motors = null,
        List<int>? capacities = null
    )
    {
        // Without a dialog the result is null and the action doesn't run. Otherwise the record
        // must be stored before the setup methods, which read it to preselect the rows.
        if (OwnDialog.Open<UserCupSortDialog>(TEMPLATE_PATH) is not { } made)
            return null;
        made.m_sort_info = sort_info;
        made.m_execute_action = execute_action;
        if (menu_type == MenuType.Filter)
            made.SetupFilter(bodies, motors, capacities ?? []);
        else
            made.SetupSort();
        return made;
    }

    private void SetupFilter(RegulationList? bodies, RegulationList? motors, List<int> capacities)
    {
        m_text_title.text = "TEXT_ID_FILTER";
        AddDropdown(
            "TEXT_ID_FILTER_OPEN_TIME",
            ResultType.FilterUserCupDate,
            TextListFilterUserCupDate.Select(static id => TextTable.GetText(id)),
            s_hours
        );
        // A kind without a list gets no row. OK rebuilds the filters from the existing rows, so
        // that kind is off afterwards.
        if (bodies is not null)
            AddDropdown("TEXT_ID_MACHINE_BODY", ResultType.FilterUserCupBody, bodies.GetNameList(), bodies.GetGroupIdList());
        if (motors is not null)
            AddDropdown("TEXT_ID_MOTOR", ResultType.FilterUserCupMotor, motors.GetNameList(), motors.GetGroupIdList());
        AddDropdown(
            "TEXT_ID_SQUEEZE_NUMBER",
            ResultType.FilterUserCupEntryCount,
            capacities.Select(static room => TextTable.GetText("TEXT_ID_SQUEEZE_NUMBER_LIST_X", room)),
            capacities
        );
        AddKeys("TEXT_ID_SQUEEZE_RESET");
    }

    private void SetupSort()
    {
        m_text_title.text = "TEXT_ID_SORT";
        // An unknown sort key gives -1 from IndexOf and is shown as the first choice. The
        // comparison covers Type and Value, so a sort key has to keep Value at 0.
        m_check_box_sort = CheckBox.Choose(
            ["TEXT_ID_FILTER_OPEN_TIME", "TEXT_ID_FILTER_NUMBER", "TEXT_ID_FILTER_COST"],
            Math.Max(0, Array.IndexOf(TypeListSortUserCup, m_sort_info.Sort)),
            m_obj_parent
        );
        TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, "TEXT_ID_ORDER", m_obj_parent));
        m_check_box_order = CheckBox.Choose(
            ["TEXT_ID_ORDER_ASCENDING", "TEXT_ID_ORDER_DESCENDING"],
            m_sort_info.Order == TypeListOrder[0] ? 0 : 1,
            m_obj_parent
        );
        AddKeys("");
    }

    private void AddDropdown(string title, ResultType kind, IEnumerable<string> texts, IEnumerable<int> values)
    {
        ResultInfo[] results = [.. values.Select(value => new ResultInfo(kind, value))];
        // Finds the choice that the record already has. With 24 hours saved, the results 4, 24 and
        // 48 give position 1 and a checked row. A saved value that is no longer offered gives -1,
        // and the row starts unchecked at position 0.
        int chosen = Array.FindLastIndex(results, m_sort_info.Filter.Contains);
        if (
            DropdownCheckBox.Instantiate(new DropdownCheckBox.Arg(title, [.. texts], chosen >= 0, Math.Max(0, chosen), m_obj_parent)) is
            { } row
        )
            m_check_box_filter.Add((row, results));
    }

    private void AddKeys(string text_reset)
    {
        ButtonLayout.Arg keys = new(ButtonLayout.ButtonLayoutType.Footer, "TEXT_ID_OK", "TEXT_ID_CANCEL", text_reset, m_obj_parent);
        keys.OnExecuteMain.AddListener(OnClickedButtonExecute);
        keys.OnExecuteSub.AddListener(OnClickedButtonClose);
        keys.OnExecuteCheck.AddListener(OnClickedButtonReset);
        KeyTouch.Set(ButtonLayout.Instantiate(keys)?.GetMainButtonObject(), is_touched: true);
    }

    private void OnClickedButtonExecute()
    {
        // The cast turns an index of -1 into 4294967295, so one comparison drops both a row
        // without a choice and an index past the end.
        m_sort_info.Filter =
        [
            .. m_check_box_filter
                .Where(static filter => (uint)filter.Row.GetCheckIndex() < filter.Results.Length)
                .Select(static filter => filter.Results[filter.Row.GetCheckIndex()]),
        ];
        // Null means that the box wasn't built, a negative number that nothing is chosen; either
        // way the old key stays.
        if (m_check_box_sort?.Chosen is >= 0 and int key)
            m_sort_info.Sort = TypeListSortUserCup[key];
        if (m_check_box_order?.Chosen is >= 0 and int order)
            m_sort_info.Order = TypeListOrder[order];
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Taken into locals so that the callback, which CloseDialog gets, doesn't depend on the
        // dialog's fields.
        Action<SortInfo>? execute = m_execute_action;
        SortInfo chosen = m_sort_info;
        this.CloseDialog(m_animator, () => execute.SafeInvoke(chosen));
    }

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseDialog(m_animator);
    }

    private void OnClickedButtonReset()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Clears the rows but not the record, so cancelling after a reset keeps the old filters.
        m_check_box_filter.ForEach(static filter => filter.Row.SetCheckFlag(index: -1, false));
    }
}
