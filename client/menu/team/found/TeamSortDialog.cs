/*
 * Lets the player choose the filters of the team search or its order, with MenuType deciding which
 * controls Build creates. The caller's FilterAndSortInfo supplies the initial state; OK writes the
 * controls back into that same object and hands it to OnExecute, whereas cancel leaves it alone.
 * Filters are tied together by position: DropdownTypeList, the option lists and the rows share one
 * order, and OnFilteList runs parallel to SelectDropdownIndexList.
 */
namespace Tavrin.Client.Menu;

/// <summary>Which teams the search lists, or in which order.</summary>
public sealed class TeamSortDialog : Component
{
    public enum MenuType
    {
        Filter,
        Sort,
        Num,
    }

    public enum ResultType
    {
        FilterPolicy,
        FilterReceptionist,
        FilterRegion,
        OmitUnableJoin,
        MemberNum,
        OrderAscending,
        OrderDescending,
        Num,
    }

    /// <summary>Belongs to the search, which keeps one for each menu; the dialog changes it in place.</summary>
    public sealed class FilterAndSortInfo
    {
        public List<ResultType> OnFilteList { get; set; } = [];

        /// <summary>The choice of each filter in force, in the same order.</summary>
        public List<int> SelectDropdownIndexList { get; set; } = [];
        public ResultType Sort { get; set; }
        public ResultType Order { get; set; }
    }

    public sealed record Arg(
        MenuType MenuType,
        FilterAndSortInfo FilterAndSortInfo,
        List<string> PolicyTextList,
        List<string> ReceptionistTextList,
        List<string> RegionTextList,
        Action<FilterAndSortInfo> OnExecute
    );

    public const string TEMPLATE_PATH = "Menu/Team/TeamSortDialog";
    private const string SEARCH = "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_";
    /// <summary>
    /// The order matters: Build pairs these with the option lists by index, and
    /// OnClickedButtonExecute turns a row's index back into its type.
    /// </summary>
    public static readonly ResultType[] DropdownTypeList =
    [
        ResultType.FilterPolicy,
        ResultType.FilterReceptionist,
        ResultType.FilterRegion,
    ];
    /// <summary>
    /// In the order of the check box texts, so the chosen position can be used directly as an index
    /// here.
    /// </summary>
    private static readonly ResultType[] s_order_types = [ResultType.OrderAscending, ResultType.OrderDescending];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;
    private readonly List<DropdownCheckBox> m_check_box_filter = [];
    private CheckBox? m_check_box_order;
    private Arg m_arg = null!;

    /// <summary>
    /// OmitUnableJoin has no dropdown, so a default filter opens with no row ticked. Each call
    /// makes a new object, which matters because the dialog changes it in place.
    /// </summary>
    public static FilterAndSortInfo CreateDefaultFilterAndSortInfo(MenuType menu_type) =>
        menu_type == MenuType.Sort
            ? new() { Sort = ResultType.MemberNum, Order = ResultType.OrderDescending }
            : new() { OnFilteList = [ResultType.OmitUnableJoin] };

    public static TeamSortDialog? Instantiate(Arg arg)
    {
        TeamSortDialog? made = OwnDialog.Open<TeamSortDialog>(TEMPLATE_PATH);
        made?.Build(arg);
        return made;
    }

    private void Build(Arg arg)
    {
        m_arg = arg;
        bool is_filter = arg.MenuType == MenuType.Filter;
        m_text_title.text = SEARCH + (is_filter ? "SHIBORIKOMI_TITLE" : "FILTER_TITLE");
        if (is_filter)
        {
            List<string>[] options = [arg.PolicyTextList, arg.ReceptionistTextList, arg.RegionTextList];
            // Types without a dropdown are left out, so that a place in this list matches a place
            // in SelectDropdownIndexList.
            List<ResultType> known = [.. arg.FilterAndSortInfo.OnFilteList.Where(DropdownTypeList.Contains)];
            for (int i = 0; i < options.Length; i++)
            {
                // A filter not in force has place -1. Math.Max merely keeps the lookup in range
                // then, and its result is ignored below. With [FilterPolicy, FilterRegion] and [2,
                // 5], the region row has place 1 and choice 5; if there are just four options, it
                // falls back to 0.
                int place = known.IndexOf(DropdownTypeList[i]),
                    choice = arg.FilterAndSortInfo.SelectDropdownIndexList.ElementAtOrDefault(Math.Max(0, place));
                if (
                    DropdownCheckBox.Instantiate(
                        new DropdownCheckBox.Arg(
                            $"{SEARCH}SHIBORIKOMI_BUTTON_{i + 1}",
                            options[i],
                            place >= 0,
                            place >= 0 && choice < options[i].Count ? choice : 0,
                            m_obj_parent
                        )
                    ) is
                    { } row
                )
                    m_check_box_filter.Add(row);
            }
        }
        else
        {
            // Shows the one sort key there is. Its result is not kept, as OK writes MemberNum
            // regardless.
            CheckBox.Choose([SEARCH + "FILTER_BUTTON_1"], 0, m_obj_parent);
            TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, SEARCH + "FILTER_SUBTITLE", m_obj_parent));
            // An Order that is neither of the two gives -1 and is shown as ascending, position 0.
            m_check_box_order = CheckBox.Choose(
                [SEARCH + "FILTER_ASCENDING_ORDER", SEARCH + "FILTER_DESCENDING_ORDER"],
                Math.Max(0, Array.IndexOf(s_order_types, arg.FilterAndSortInfo.Order)),
                m_obj_parent
            );
        }
        var keys = new ButtonLayout.Arg(
            ButtonLayout.ButtonLayoutType.Footer,
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            is_filter ? SEARCH + "SHIBORIKOMI_BUTTON_4" : "",
            m_obj_parent,
            1,
            1,
            1
        );
        keys.OnExecuteMain.AddListener(OnClickedButtonExecute);
        keys.OnExecuteSub.AddListener(OnClickedButtonClose);
        keys.OnExecuteCheck.AddListener(OnClickedButtonReset);
        KeyTouch.Set(ButtonLayout.Instantiate(keys)?.GetMainButtonObject(), is_touched: true);
    }

    private void OnClickedButtonExecute()
    {
        // All four properties are written whichever menu is open. The filter menu thus sets an
        // ascending order and the sort menu empties the filter lists, but the search keeps a
        // separate object for each menu and reads from each just what belongs to it.
        FilterAndSortInfo info = m_arg.FilterAndSortInfo;
        (int type, int choice)[] on =
        [
            .. m_check_box_filter.Select(static (row, i) => (i, row.GetCheckIndex())).Where(static row => row.Item2 >= 0),
        ];
        // Both lists come from the same selection and so stay parallel. Rows reporting 2, -1 and 5
        // leave (0, 2) and (2, 5), which become [FilterPolicy, FilterRegion] and [2, 5].
        info.OnFilteList = [.. on.Select(static row => DropdownTypeList[row.type])];
        info.SelectDropdownIndexList = [.. on.Select(static row => row.choice)];
        (info.Sort, info.Order) = (ResultType.MemberNum, s_order_types[Math.Max(0, m_check_box_order.OrNull()?.Chosen ?? 0)]);
        // Called after the object is complete, since the search reads it at once, and before the
        // dialog is closed.
        m_arg.OnExecute(info);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        this.CloseDialog(m_animator);
    }

    /// <summary>
    /// The controls hold the changes until OK, so closing here keeps the former choice.
    /// </summary>
    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseDialog(m_animator);
    }

    /// <summary>
    /// Unticks the rows but leaves the stored filter as it is until OK is pressed. The sort menu
    /// has no such rows, so nothing is reset there.
    /// </summary>
    private void OnClickedButtonReset()
    {
        m_check_box_filter.ForEach(static row => row.SetCheckFlag(0, false));
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
