/*
 * Lists cups that still take entrants, found by a filtered and sorted server search or by a room
 * key. The hits belong to the manager and are read through Found, so a later visit can show them
 * again without a request. Setup loads the saved filter and sort choices, the two dialogs rewrite
 * them, and refreshList turns them into a request whose answer fills the reuse list. The list
 * calls updateItem for its rows, and each plate leads to the entry screen or to the information
 * dialog.
 */
using System.Numerics;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UserCupRaceInfoPlate;
using static Tavrin.Client.Menu.UserCupSortDialog;

namespace Tavrin.Client.Menu;

/// <summary>Cups that take entrants: by what they are like, or by their room key.</summary>
[SceneBehaviour]
public sealed class MenuUserCupSearchTop : UserCupScreen
{
    /// <summary>Seconds until the same search can be asked for again.</summary>
    private const long RequestSearchInterval = 5;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private Label m_sort_text = null!,
        m_text_filtered = null!,
        m_obj_no_item = null!;

    [SceneData]
    private GameObject m_obj_filtered = null!;
    /// <summary>
    /// The dialogs get these very objects and rewrite them in place, which is why the fields can be
    /// readonly. One only uses its Filter list, the other only Sort and Order.
    /// </summary>
    private readonly UserCupSortDialog.SortInfo m_filter_info = CreateDefaultSortInfo(MenuType.Filter),
        m_sort_info = CreateDefaultSortInfo(MenuType.Sort);

    /// <summary>By cup, until the next search.</summary>
    private readonly Dictionary<int, UserCup> m_detail_cache = [];
    /// <summary>
    /// When the last successful search was answered. It is 0 before that and after a refused
    /// search, so the waiting time doesn't hold up a retry.
    /// </summary>
    private long m_request_unixtime;

    private ReuseScrollList List => m_scroll_rect.GetComponent<ReuseScrollList>()!;
    /// <summary>
    /// Without a search result each read gives a new empty list, so the callers need no null check.
    /// The removals in this class count on getting the manager's same list at every read.
    /// </summary>
    private List<MinimumUserCup> Found => m_manager.UserCupListSearch ?? [];

    private protected override Footer.ChangeSelectInfo FooterInfo
    {
        get
        {
            Footer.ChangeSelectInfo bar = BackTo(() => MenuUserCupTop.ChangeScene(m_manager));
            bar.text_execute = "TEXT_ID_UPDATE";
            bar.on_execute = OnClickedButtonSearch;
            return bar;
        }
    }

    public static SceneRequest? ChangeScene(MenuUserCupManager? manager) => Change(SceneID.UserCupSearchTop, manager);

    /// <summary>Its entry closes shortly before.</summary>
    private static bool HasStarted(MinimumUserCup cup) =>
        (cup.GetNextUserCupSchedule()?.entryLimitAt ?? (uint)cup.startAt) <= TimeUtility.GetNowUnixTime();

    /// <summary>
    /// The saved choices are loaded first because the label, the notice and the request are all
    /// made from them. Hits that are still open from the last visit are shown as they are; with
    /// none left, a new search starts.
    /// </summary>
    protected override void Setup()
    {
        m_filter_info.LoadFilterInfo();
        m_sort_info.LoadSortInfo();
        Show();
        updateSortInfo();
        // A list kept from the last visit doesn't pass through refreshList, so the notice gets its
        // text here in case OnUpdate empties that list later.
        ShowWhyEmpty(is_known: true);
        // Set before the item count, so that the rows can be filled as soon as there are any.
        List.OnUpdateItemAction = updateItem;
        Found.RemoveAll(HasStarted); // what is left of the last visit is shown again
        if (Found.Count > 0)
        {
            setupScrollInfo();
            // Comes after setupScrollInfo, which resets the scroll position and would undo the
            // kept place.
            TakePlace(m_scroll_rect);
        }
        else
            refreshList();
    }

    /// <summary>Whoever can't be entered any more leaves the list while the player looks at it.</summary>
    protected override void OnUpdate()
    {
        // The manager is tested first because Found reads it. A cup counts as started from the
        // very second of its limit: with entryLimitAt 1000 it goes at 1000, not at 1001. Without a
        // next schedule, startAt is the limit. Removal waits until IsAtRest holds.
        if (m_manager is null || !Found.Exists(HasStarted) || !IsAtRest)
            return;
        Found.RemoveAll(HasStarted);
        // Sets the count alone and not the scroll position, since the player may be in the middle
        // of the list.
        List.ItemCount = Found.Count;
        m_obj_no_item.GameObject.SetActive(Found.Count == 0);
    }

    /// <summary>
    /// Filters that are off are sent as 0 for time and capacity but as -1 for the two regulation
    /// groups, where 0 is a value that a chosen filter can have. With only a 24 hour filter and the
    /// fee ascending, this gives "entryFee", "asc", 24, -1, -1 and 0.
    /// </summary>
    private static ApiTavrinRequestUserCupSimpleSearch CreateRequest(UserCupSortDialog.SortInfo filter, UserCupSortDialog.SortInfo sort) =>
        new()
        {
            sortType = sort.Sort.Type switch
            {
                ResultType.SortEntryCount => "capacity",
                ResultType.SortEntryFee => "entryFee",
                _ => "termination",
            },
            sortOrder = sort.Order.Type == ResultType.OrderAscending ? "asc" : "desc",
            filterTimeRange = filter.ValueOf(ResultType.FilterUserCupDate) ?? 0,
            filterRegulationGroupIdBody = filter.ValueOf(ResultType.FilterUserCupBody) ?? -1,
            filterRegulationGroupIdMotor = filter.ValueOf(ResultType.FilterUserCupMotor) ?? -1,
            filterCapacity = filter.ValueOf(ResultType.FilterUserCupEntryCount) ?? 0,
        };

    private void refreshList()
    {
        // Rows of the former result vanish while the request runs, and the notice stays hidden
        // until it is known whether anything was found.
        List.ItemCount = 0;
        m_obj_no_item.GameObject.SetActive(false);
        m_manager.RequestUserCupSearch(CreateRequest(m_filter_info, m_sort_info), is_known =>
        {
            // Only a successful answer starts the waiting time; a refused one can be repeated at
            // once.
            m_request_unixtime = is_known ? TimeUtility.GetNowUnixTime() : 0;
            m_detail_cache.Clear();
            // Chooses the wording before setupScrollInfo decides whether the notice is visible.
            ShowWhyEmpty(is_known);
            setupScrollInfo();
        });
    }

    private void setupScrollInfo()
    {
        List.ItemCount = Found.Count;
        m_scroll_rect.NormalizedPosition = new Vector2(0, 1);
        m_obj_no_item.GameObject.SetActive(Found.Count == 0);
    }

    private void updateItem(int index, GameObject item)
    {
        // The list can have become shorter since the row was asked for; a row past its end is left
        // alone.
        if (Found.ElementAtOrDefault(index) is not { } cup)
            return;
        // A cup without a next schedule gets ScheduleType.None and a limit of 0. The fee is the
        // cup's own, else the first one of its plan, else null.
        UserCupSchedule? next = cup.GetNextUserCupSchedule();
        item.GetComponent<UserCupRaceInfoPlate>()
            ?.SetArg(
                new ArgSearch(
                    ArgBase.Of(cup, () => onPlateDecide(cup), () => openRaceInfo(cup.userCupId)),
                    next is null ? ScheduleType.None : ScheduleType.Entry,
                    next?.entryLimitAt ?? 0,
                    cup.entryFee ?? cup.plan?.entryFeeList.FirstOrDefault()
                )
            );
    }

    private void onPlateDecide(MinimumUserCup cup)
    {
        // Tested again at the tap, as the limit may have passed since the row was drawn. The cup
        // then leaves the list from the message's callback; if OnUpdate has removed it by then,
        // Remove finds nothing and does no harm.
        if (!HasStarted(cup))
        {
            KeepPlace(m_scroll_rect);
            MenuUserCupEntryTop.ChangeScene(m_manager, cup.userCupId);
        }
        else
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROE_MESSAGE_TEXT_4", () =>
            {
                Found.Remove(cup);
                setupScrollInfo();
            });
    }

    private void openRaceInfo(int cup_id)
    {
        if (m_detail_cache.TryGetValue(cup_id, out UserCup? known))
            MenuUserCupManager.OpenUserCupRaceInfoDialog(known);
        else
            m_manager.RequestUserCupGet(cup_id, cup =>
            {
                // The answer can arrive when this screen is gone, hence the test of this. A null
                // cup isn't cached, so the next tap asks again.
                if (this != null && cup is not null)
                    MenuUserCupManager.OpenUserCupRaceInfoDialog(m_detail_cache[cup_id] = cup);
            });
    }

    private void updateSortInfo()
    {
        bool is_descending = m_sort_info.Order.Type == ResultType.OrderDescending;
        m_sort_text.Text = TextTable.GetText(
            m_sort_info.Sort.Type switch
            {
                ResultType.SortDate => is_descending ? "TEXT_ID_FILTER_TEXT_3" : "TEXT_ID_FILTER_TEXT_4",
                ResultType.SortEntryCount => is_descending ? "TEXT_ID_FILTER_TEXT_1" : "TEXT_ID_FILTER_TEXT_2",
                ResultType.SortEntryFee => is_descending ? "TEXT_ID_FILTER_TEXT_5" : "TEXT_ID_FILTER_TEXT_6",
                _ => "",
            }
        );
        // The badge shows the number of active filters: with a date and a body chosen it reads 2.
        m_obj_filtered.SetActive(m_filter_info.Filter.Count > 0);
        m_text_filtered.Text = m_filter_info.Filter.Count.ToString();
    }

    private void ShowWhyEmpty(bool is_known) =>
        m_obj_no_item.Text = TextTable.GetText(
            !is_known ? "TEXT_ID_UI_CUP_LIST_REFUSED"
            : m_filter_info.Filter.Count > 0 ? "TEXT_ID_UI_CUP_NONE_FOUND"
            : "TEXT_ID_UI_CUP_NONE_OPEN"
        );

    // Keys

    private void OnClickedButtonSearch()
    {
        // With the last answer at 1000, a tap at 1004 is turned down and one at 1005 goes through.
        // The dialogs call refreshList directly and don't pass this test.
        if (TimeUtility.GetNowUnixTime() - m_request_unixtime < RequestSearchInterval)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_REQUEST_INTERVAL", flag_error_se: true);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        refreshList();
    }

    public void OnClickedButtonIdSearch()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForRoomKey("");
    }

    /// <summary>
    /// Calls itself again with the typed text when no cup has that key. Text that isn't a whole
    /// number sends no request. After a miss, "00123" is offered again as "123".
    /// </summary>
    private void AskForRoomKey(string begun) =>
        MenuNaming.OpenScene(
            "TEXT_ID_ROOM_KEY",
            MenuUserCupManager.RoomCodeDigit,
            begun,
            text =>
            {
                if (int.TryParse(text, out int code))
                    m_manager.RequestUserCupGetByRoomId(code, is_found =>
                    {
                        if (this == null)
                            return;
                        if (is_found)
                            m_scene_object.ChangeScene(SceneID.UserCupEntryTop, new Opening { Manager = m_manager }); // the input stands in front
                        else
                            AskForRoomKey(text.TrimStart('0')); // a digit may be missing; the field has filled up with noughts
                    });
            },
            flag_number: true
        );

    public void OnClickedButtonFilter()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The capacity list serves as the sign that the dialog's choices have been fetched.
        // Otherwise they are requested first, and a failure opens nothing.
        if (m_manager.FilterCapacityList is not null)
            OpenFilter();
        else
            m_manager.RequestUserCupSearchFilterList(is_known =>
            {
                if (is_known)
                    OpenFilter();
            });
    }

    private void OpenFilter() =>
        UserCupSortDialog.Instantiate(
            MenuType.Filter,
            m_filter_info,
            info =>
            {
                // The dialog has already written the choice into m_filter_info, which is the same
                // object as info, so the label and the request both see it.
                info.SaveFilter();
                updateSortInfo();
                refreshList();
            },
            m_manager.RegulationBodyList,
            m_manager.RegulationMotorList,
            m_manager.FilterCapacityList
        );

    public void OnClickedButtonIdSort()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        UserCupSortDialog.Instantiate(MenuType.Sort, m_sort_info, info =>
        {
            info.SaveSortInfo();
            updateSortInfo();
            refreshList();
        });
    }
}
