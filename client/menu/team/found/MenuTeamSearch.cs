/*
 * Finds teams either by conditions or by a typed number, and shows both kinds of result in one
 * reused scroll list. Gather restores an earlier search from its Opening or starts with defaults
 * and a first search; Setup then draws what the manager holds. Later searches go through
 * ShowFound, which sets m_select_search_mode and calls updateView, and updatePlate fills the rows
 * by that mode. Results live in the manager, while filter, order and scroll position are kept here
 * and handed on when the player leaves for another scene.
 */
using System.Numerics;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;
using FilterAndSortInfo = Tavrin.Client.Menu.TeamSortDialog.FilterAndSortInfo;
using ResultType = Tavrin.Client.Menu.TeamSortDialog.ResultType;

namespace Tavrin.Client.Menu;

/// <summary>Teams to join: by what they are like, or by their number.</summary>
[SceneBehaviour]
public sealed class MenuTeamSearch : MenuScreen
{
    public enum SearchMode
    {
        Id,
        Conditions,
        Num,
    }

    /// <summary>With a filter and an order the player comes back to a list that was found already.</summary>
    public sealed record Opening
    {
        public MenuTeamManager? Manager { get; init; }
        /// <summary>
        /// Counts as a return only together with Sort. If either is null, Gather ignores the other
        /// and takes the defaults for both.
        /// </summary>
        public FilterAndSortInfo? Filter { get; init; }
        public FilterAndSortInfo? Sort { get; init; }

        /// <summary>1 = top.</summary>
        public float ScrollPosition { get; init; } = 1;
    }

    /// <summary>
    /// Limit given to the naming scene. Ten digits can go beyond int, whose largest value is
    /// 2147483647: 9999999999 fails to parse in AskForId and is asked for as 0.
    /// </summary>
    private const int TEAM_ID_MAX = 10;
    private const string SORT_ASCENDING_TEXT_ID = "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_FILTER_STATUS_ASC",
        SORT_DESCENDING_TEXT_ID = "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_FILTER_STATUS_DESC";

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private Label m_text_sort_description = null!,
        m_text_filtered = null!;

    [SceneData]
    private GameObject m_obj_empty_list = null!,
        m_obj_filtered = null!;
    private MenuTeamManager m_manager = null!;
    private ReuseScrollList? m_reuse_scroll_list;
    private SearchMode m_select_search_mode = SearchMode.Num;
    private FilterAndSortInfo m_filter_info = null!,
        m_sort_info = null!;

    /// <summary>1 = top. Where the player was before looking at a team's members.</summary>
    private float m_team_search_scroll_vertical_pos = 1;

    public static SceneRequest? ChangeScene(
        MenuTeamManager? manager,
        FilterAndSortInfo? filter,
        FilterAndSortInfo? sort,
        float scroll_position
    ) =>
        ChangeScene(
            new Opening
            {
                Manager = manager,
                Filter = filter,
                Sort = sort,
                ScrollPosition = scroll_position,
            }
        );

    public static SceneRequest? ChangeScene(Opening opening) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamSearch, opening);

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = Take(opening.Manager, m_scene_object);
        // Whatever KeepList stored has served its purpose once this screen opens again, and
        // dropping it keeps a later visit from finding it.
        m_manager.LeftSearch = null;
        bool is_back = opening is { Filter: not null, Sort: not null };
        m_filter_info = is_back ? opening.Filter! : TeamSortDialog.CreateDefaultFilterAndSortInfo(TeamSortDialog.MenuType.Filter);
        m_sort_info = is_back ? opening.Sort! : TeamSortDialog.CreateDefaultFilterAndSortInfo(TeamSortDialog.MenuType.Sort);
        m_team_search_scroll_vertical_pos = opening.ScrollPosition;
        // A number search is resumed just when the player comes back and its team is still held.
        // That is why KeepList and OpenMembers clear the team when leaving from the list of
        // conditions.
        m_select_search_mode = is_back && m_manager.TeamSearchId is not null ? SearchMode.Id : SearchMode.Conditions;
        needs.Until(() => m_manager.CanSend);
        // otherwise the list that was found is still there
        if (!is_back)
            needs.Then(() => needs.Answer((Action<bool> done) => SearchByConditions(done)));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = onClickedButtonBack });
    }

    /// <summary>
    /// The result says whether a scene request came about, so a null from ChangeScene is reported
    /// as false.
    /// </summary>
    protected override bool TakeWayBack() => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false) is not null;

    protected override void Setup()
    {
        m_reuse_scroll_list = m_scroll_rect.GetComponent<ReuseScrollList>();
        m_reuse_scroll_list!.OnUpdateItemAction = updatePlate;
        updateView();
    }

    /// <summary>
    /// Draws from the manager's results and the current mode, so both must be up to date before the
    /// call.
    /// </summary>
    private void updateView()
    {
        // Setup binds the list. Before that there is nothing to draw on, and Setup draws by itself
        // afterwards.
        if (m_reuse_scroll_list is not { } list)
            return;
        // A number gives one row or none. For conditions, a list that was not yet received counts
        // as empty.
        int count =
            m_select_search_mode == SearchMode.Id
                ? m_manager.TeamSearchId is null
                    ? 0
                    : 1
                : m_manager.TeamListSearchConditions?.Count ?? 0;
        list.ItemCount = count;
        m_scroll_rect.NormalizedPosition = new Vector2(0, m_team_search_scroll_vertical_pos);
        // The restored height is used for one draw. Later searches bring other teams and start at
        // the top again.
        m_team_search_scroll_vertical_pos = 1;
        m_obj_empty_list.SetActive(count < 1);
        m_text_sort_description.Text =
            m_select_search_mode == SearchMode.Id
                ? "" // a single team has no order
                : TextTable.GetText(m_sort_info.Order == ResultType.OrderAscending ? SORT_ASCENDING_TEXT_ID : SORT_DESCENDING_TEXT_ID);
        // Counts the dropdown filters alone. The default filter holds just OmitUnableJoin, which
        // is not among them, so the count is 0 and the marker stays hidden.
        int conditions = m_select_search_mode == SearchMode.Id ? 0 : ChosenConditions.Count();
        m_obj_filtered.SetActive(conditions > 0);
        m_text_filtered.Text = conditions.ToString();
    }

    // Searching

    private IEnumerable<ResultType> ChosenConditions => m_filter_info.OnFilteList.Where(TeamSortDialog.DropdownTypeList.Contains);

    /// <summary>
    /// Sends the three dropdown choices, with -1 for a filter not in force, and the order as 1 for
    /// ascending or 0 for descending. It draws nothing; that is left to on_finished.
    /// </summary>
    private void SearchByConditions(Action<bool>? on_finished)
    {
        // Looks up a choice by its place among the chosen filters. With OnFilteList [FilterPolicy,
        // FilterRegion] and indexes [2, 5], FilterRegion is at place 1 and gives 5, while
        // FilterReceptionist is not found and gives -1.
        int Choice(ResultType type)
        {
            int index = ChosenConditions.ToList().IndexOf(type);
            // The cast covers both ends in one test: a place of -1 turns into 4294967295, which is
            // beyond any Count, as is a place without a matching index.
            return (uint)index < m_filter_info.SelectDropdownIndexList.Count ? m_filter_info.SelectDropdownIndexList[index] : -1;
        }
        m_manager.RequestTeamSearchConditions(
            Choice(ResultType.FilterPolicy),
            Choice(ResultType.FilterReceptionist),
            Choice(ResultType.FilterRegion),
            m_sort_info.Order == ResultType.OrderAscending ? 1 : 0,
            on_finished
        );
    }

    /// <summary>
    /// Repeats the search with the current filter and order. After a number search it also returns
    /// the screen to the list of conditions, though only if the search succeeds.
    /// </summary>
    private void SearchAgain() => SearchByConditions(is_found => ShowFound(SearchMode.Conditions, is_found));

    /// <summary>The list keeps what it shows until there is something else.</summary>
    private void ShowFound(SearchMode mode, bool is_found)
    {
        if (!is_found)
            return;
        // Set before drawing, because updateView and updatePlate choose their source by it.
        m_select_search_mode = mode;
        updateView();
    }

    public void OnClickedButtonFilterDialog() =>
        OpenSortDialog(TeamSortDialog.MenuType.Filter, m_filter_info, info => m_filter_info = info);

    public void OnClickedButtonSortDialog() => OpenSortDialog(TeamSortDialog.MenuType.Sort, m_sort_info, info => m_sort_info = info);

    /// <summary>
    /// The dialog hands back the same object it was given, already changed. Apply runs before the
    /// search so that the search reads the new choice.
    /// </summary>
    private void OpenSortDialog(TeamSortDialog.MenuType type, FilterAndSortInfo info, Action<FilterAndSortInfo> apply)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        TeamSortDialog.Instantiate(
            new TeamSortDialog.Arg(type, info, m_manager.PolicyTextList, m_manager.ReceptionistTextList, m_manager.RegionTextList, chosen =>
            {
                apply(chosen);
                SearchAgain();
            })
        );
    }

    public void OnClickedButtonEditTeamId()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForId("");
    }

    /// <summary>
    /// Calls itself again when the request fails, offering the typed number without its leading
    /// noughts: 0000012345 comes back as 12345. The loop ends with a team found or with the player
    /// leaving the entry.
    /// </summary>
    private void AskForId(string begun) =>
        MenuUtility.OpenSceneNaming(
            "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_ID_SEARCH_TITLE",
            TEAM_ID_MAX,
            begun,
            text =>
                m_manager.RequestTeam(
                    int.TryParse(text, out int id) ? id : 0, // no team has it: the server says so, as of any other number
                    found =>
                    {
                        // Stored first, since ShowFound redraws at once and the row is filled from
                        // it.
                        m_manager.TeamExtensionSearchId = found;
                        ShowFound(SearchMode.Id, is_found: true);
                    },
                    () => AskForId(text.TrimStart('0')) // a digit may be missing; the field has filled up with noughts
                ),
            flag_number: true,
            flag_cancel: true,
            flag_confirm_online: false
        );

    public void onClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
    }

    // The list

    private void updatePlate(int index, GameObject item)
    {
        if (item.GetComponent<TeamSearchResultPlate>() is not { } plate)
            return;
        // A team found by number is already complete, so its buttons open without a request, and
        // the index is not needed. Rows of the other list hold a SimpleTeam and must fetch the
        // full one first; if that fails, the list is searched anew.
        if (m_select_search_mode == SearchMode.Id)
        {
            if (m_manager.TeamExtensionSearchId is { team: { } found } known)
                plate.SetTeam(found, () => OpenDetail(known), () => OpenMembers(known));
        }
        else if (m_manager.TeamListSearchConditions?.ElementAtOrDefault(index) is { } team)
            plate.SetTeam(
                team,
                () => m_manager.RequestTeam(team.userTeamId, OpenDetail, SearchAgain),
                () => m_manager.RequestTeam(team.userTeamId, OpenMembers, SearchAgain)
            );
    }

    /// <summary>
    /// The callback's second value has two meanings: the team's Receptionist setting when is_done
    /// is true, an error code when it is false. Combinations not named below leave the screen as it
    /// is.
    /// </summary>
    private void OpenDetail(TeamExtension team) =>
        OpenSceneTeamDetailDialogWithJoinButton(
            m_manager,
            team.team,
            team.teamBattle,
            (is_done, value) =>
            {
                if (is_done && value is ((int)Receptionist.Open or (int)Receptionist.Manual))
                {
                    // Must come before the scene change, as it reads the scroll position. After a
                    // number search nothing is kept, and LeftSearch stays null as Gather left it.
                    if (m_select_search_mode == SearchMode.Conditions)
                        KeepList();
                    MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
                }
                else if (
                    !is_done
                    && value
                        is (
                            ErrorCode.GAME_TEAM_DOES_NOT_EXIST
                            or ErrorCode.GAME_TEAM_MEMBER_UPPER_LIMIT
                            or ErrorCode.GAME_TEAM_DOES_NOT_ACCEPT_THE_APPLICATION
                        )
                )
                {
                    // The team can't be joined, so it is dropped before the new search.
                    m_manager.TeamExtensionSearchId = null;
                    SearchAgain(); // after one that was found by its number, too: there are others
                }
            },
            on_join_cancel: null
        );

    /// <summary>
    /// Stores a complete Opening with both filter and order, which makes Gather treat it as a
    /// return and show the found list without searching again.
    /// </summary>
    private void KeepList()
    {
        m_manager.TeamExtensionSearchId = null;
        m_manager.LeftSearch = new Opening
        {
            Manager = m_manager,
            Filter = m_filter_info,
            Sort = m_sort_info,
            ScrollPosition = m_scroll_rect.NormalizedPosition.Y,
        };
    }

    /// <summary>
    /// Filter, order and height go along, because the way back to this screen needs them to restore
    /// the list.
    /// </summary>
    private void OpenMembers(TeamExtension team)
    {
        if (m_select_search_mode == SearchMode.Conditions)
            m_manager.TeamExtensionSearchId = null; // what is left there is what the player comes back to
        MenuTeamMemberList.ChangeScene(
            m_manager,
            m_filter_info,
            m_sort_info,
            SceneID.TeamSearch,
            m_scroll_rect.NormalizedPosition.Y,
            team.team
        );
    }
}
