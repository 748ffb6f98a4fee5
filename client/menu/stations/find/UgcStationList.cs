/*
 * Runs the sheet of station lists as a scene. The static AddScene methods open it with a
 * ListSelect; Gather turns that into a choice in the shared UgcStationListContents and waits for
 * its data, Setup sizes and draws the sheet, and OnUpdate then resizes, fetches and redraws on
 * each frame. What is chosen lives in m_list_contents, so taps and ShowPlaces change it there and
 * the next updateView shows it. m_is_ready keeps OnUpdate idle until Setup has set the size.
 * OnDestroyed takes the callback back, since the contents outlive the sheet.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UgcStationListContents;

namespace Tavrin.Client.Menu;

/// <summary>A sheet with stations over the map or over a station: around a tapped place, favourites, searches, the rally and the
/// challenge.</summary>
[SceneBehaviour]
public sealed partial class UgcStationList : MenuScreen
{
    /// <summary>
    /// SyncInterval is held against a difference of Unix times, and matters only while a filter is
    /// set and the rows fill the view.
    /// </summary>
    private const int DefaultSymbolIconIdUser = 20001,
        DefaultSymbolIconIdOfficial = 30001,
        SyncInterval = 5;
    /// <summary>
    /// RESIZE_SECONDS is the time for the whole way between the two heights. NEAR_END is a
    /// normalized scroll position, where 1 is the top and 0 the end.
    /// </summary>
    private const float SECONDS_TO_FIND_PLACE = 3, // the rows above it count
        SHORT_HEIGHT = 700,
        RESIZE_SECONDS = 0.2f,
        NEAR_END = 0.1f;

    /// <summary>What the list opens with.</summary>
    public readonly record struct ListSelect(ListSelect.Type type, int selected)
    {
        /// <summary>
        /// Says which enum the number in selected was cast from. Gather casts it back by this tag,
        /// so a new kind needs a branch there too.
        /// </summary>
        public enum Type
        {
            ContentType,
            ListGroup,
        }

        public static ListSelect SelectByContentType(ContentType content) => new(Type.ContentType, (int)content);

        public static ListSelect SelectByListGroup(ListGroup.Type group) => new(Type.ListGroup, (int)group);
    }

    [SceneData]
    private GameObject m_obj_search = null!;

    [SceneData]
    private GameObject m_obj_disp_button = null!;

    [SceneData]
    private GameObject m_obj_filter_button = null!;

    [SceneData]
    private GameObject m_obj_filtered = null!;

    [SceneData]
    private Label m_text_filtered = null!;

    [SceneData]
    private GameObject m_search_button = null!;

    [SceneData]
    private ScrollView m_list_scroll = null!;

    [SceneData]
    private RectTransform m_list_parent = null!;

    [SceneData]
    private GameObject m_non_starndard_form_list_object = null!;

    [SceneData]
    private UgcStationListContents m_list_contents = null!;

    [SceneData]
    private Label m_text_select_list = null!;

    [SceneData]
    private UgcStationDataStock m_station_data_stock = null!;

    [SceneData]
    private UgcStationDataStampRallyEventSimple m_stamprally_event_simple = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private UgcStationCourseThumbnail m_course_thumbnail = null!;

    [SceneData]
    private Label m_change_list_size_text = null!;

    [SceneData]
    private UgcStationTypePlate m_list_title = null!;

    [SceneData]
    private UgcStationTypePlate m_home_title = null!;

    [SceneData]
    private UgcStationPlate m_home_station_plate = null!;

    [SceneData]
    private GameObject m_obj_tabs = null!;

    [SceneData]
    private ButtonEx[] m_tab_button = [];

    [SceneData]
    private Label[] m_tab_text = [];

    [SceneData]
    private UIImageContainer[] m_tab_image = [];

    [SceneData]
    private GameObject[] m_tab_badge = [];

    [SceneData]
    private UgcStampRallyHome m_stamp_rally_sheet = null!;

    [SceneData]
    private UgcChallengeList m_challenge_sheet = null!;

    [SceneData]
    private UgcStationSymbolDataStock m_station_symbol_stock = null!;

    [SceneData]
    private BannerList m_banner_list = null!;

    [SceneData]
    private GameObject m_obj_banner = null!;

    [SceneData]
    private HomeBanner m_home_banner = null!;
    /// <summary>
    /// Grows and never shrinks; plates beyond the rows are hidden and used again.
    /// </summary>
    private readonly List<UgcStationPlate> m_plates = [];
    private ListKeeper? m_keeper;
    /// <summary>
    /// No count is -1, so the first pass counts as a change.
    /// </summary>
    private int m_seen_count = -1;
    /// <summary>
    /// Kept because LineOf runs for each row on each frame and would otherwise make new delegates
    /// each time.
    /// </summary>
    private Action<UgcS3Symbol>? m_on_clicked_list_item_select,
        m_on_clicked_list_item_transfer,
        m_on_clicked_list_item_create;
    /// <summary>
    /// m_last_sync_unixtime is the sync date for which the toast was last shown, so waiting at the
    /// end shows it once for each fetch.
    /// </summary>
    private long m_set_home_station_id,
        m_last_sync_unixtime;
    /// <summary>
    /// m_height is the height of the moment and moves towards WantedHeight. m_height_above is the
    /// scroll offset to restore, with 0 for the top.
    /// </summary>
    private float m_height,
        m_height_above;
    private bool m_is_ready;
    private string m_drawn_empty = "";

    public UgcStationPlate.DispType SelectDispType
    {
        get => m_list_contents.SelectDispType;
        private set => m_list_contents.SelectDispType = value;
    }

    /// <summary>
    /// The size that is wanted; while the sheet still moves, its real height is m_height.
    /// </summary>
    public bool IsExtended { get; private set; }

    private static SceneRequest? AddScene(ListSelect select)
    {
        MenuTutorialManager.DestoryArrow(); // the one to a first station would stand over the list
        return SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.UgcStationList, select);
    }

    public static SceneRequest? AddSceneAsSymbol() => AddSceneAsContentType(ContentType.Map);

    public static SceneRequest? AddSceneAsContentType(ContentType content_type) => AddScene(ListSelect.SelectByContentType(content_type));

    public static SceneRequest? AddSceneAsSearch(ListGroup.Type list_group_type) => AddScene(ListSelect.SelectByListGroup(list_group_type));

    public static UgcStationList? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcStationList)?.FindFacade<UgcStationList>();

    public void CloseScene() => m_scene_object.OrNull()?.CloseSceneWithTag(SceneID.UgcStationList);

    protected override bool HasBackGround => false;
    private RectTransform Sheet => (RectTransform)m_obj_base.Transform;

    /// <summary>
    /// Settles what is shown before anything is drawn: old data is marked, the choice is made, its
    /// fetch is started, and then the scene waits.
    /// </summary>
    protected override void Gather(Needs needs, object?[] arg)
    {
        // Comes before the choice, because choosing a type already synchronizes it.
        m_list_contents.SetLocalDataDirty();
        m_station_symbol_stock.DiscardExpiredData();
        if (arg.FirstOrDefault() is ListSelect select)
        {
            // Only opening by group can go on where the player left; opening by type leaves
            // m_height_above at 0.
            if (select.type == ListSelect.Type.ListGroup)
                m_height_above = m_list_contents.Open((ListGroup.Type)select.selected);
            else
            {
                // The group goes first, since a change of group also picks its default type. For
                // NewEvent the group sets Surge and the next line NewEvent; the other way round
                // the list would end on Surge.
                m_list_contents.SelectGroupType = ListGroup.Of((ContentType)select.selected);
                m_list_contents.SelectContentType = (ContentType)select.selected;
            }
        }
        m_scene_object.IsFrontOf = SceneStock.Contains(SceneID.UgcMap) ? SceneID.UgcMap : SceneID.UgcStationMain;
        // Reset empties the sources but leaves the chosen type, so the Synchronize below can ask
        // for it anew.
        if (m_station_data_stock is { CurrentStationId: > 0, CurrentStationIsNotFound: true })
        {
            m_list_contents.Reset();
            m_station_data_stock.CurrentStationId = 0;
        }
        // The setters do nothing when the type is already chosen, so reopening the same page
        // depends on this call.
        m_list_contents.Synchronize();
        UgcStationMain.GetFacade()?.onBack();
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene()); // the courses' pictures are taken there
        needs.Bar(UgcFooter.AddScene(), static () => { });
        UgcUtility.Refresh(needs, m_stamprally_event_simple);
        // The map has no source and counts as synchronized, so it does not wait here. A search is
        // never given up and waits for its result.
        needs.Until(() => m_list_contents.IsSynchronized() || IsGivenUp());
        needs.Then(() =>
        {
            // Counted from when this step runs, not from the opening. Past this time the sheet
            // comes even if symbols are still on their way.
            double latest =
                App.Current.Clock.UnscaledTime + (m_height_above > 0 ? SECONDS_TO_FIND_PLACE : AssetBundleStock.SECONDS_FOR_PICTURES);
            needs.Until(() => !m_station_symbol_stock.IsSynchronizing() || App.Current.Clock.UnscaledTime >= latest); // rows come together
        });

        // A list that can't be had shows that there is nothing, rather than nothing at all.
        bool IsGivenUp() =>
            m_list_contents.SelectContentType != ContentType.Search
            && !Network.HTTPQueue.IsServerConnecting
            && !Network.HTTPQueue.IsServerResponse;
    }

    protected override void Setup()
    {
        m_course_thumbnail.Initalize(m_course_image_creator, ModelCourse.GetFacade(), SceneID.UgcStationList);
        bool is_map = m_list_contents.SelectContentType == ContentType.Map;
        if (is_map)
            ShortenList(is_animating: false, is_banner_view: false);
        else
            ExtendList(is_animating: false, HasBannerPlace);
        // Set after Gather has made its choice; from here on a change of type starts at the top.
        m_list_contents.OnContentTypeChangedAction = _ => ScrollToTop();
        m_home_banner.Setup(m_banner_list, Protocol.Definitions.Banner.TYPE_UGC);
        m_is_ready = true;
        updateView();
        if (m_height_above > 0)
        {
            // updateView has just made the plates. The layout must give them their heights first,
            // or the offset would be set on content that is still too short.
            App.Current.Interface.LayoutNow();
            m_list_scroll.HeightAbove = m_height_above;
        }
        if (m_animator is { } sheet)
            DialogRoot.ComeIn(sheet); // with the pictures of its page
        executeTutorial();
    }

    private bool HasBannerPlace => m_list_contents.SelectGroupType is ListGroup.Type.SearchGroup or ListGroup.Type.SurgeGroup;

    /// <summary>
    /// A vertical position of 1 is the top; the horizontal one stays as it is.
    /// </summary>
    internal void ScrollToTop() => m_list_scroll.NormalizedPosition = m_list_scroll.NormalizedPosition with { Y = 1 };

    protected override void OnDestroyed()
    {
        m_list_contents.OnListClosed();
        // The contents are shared and live on, and would otherwise call into a closed sheet.
        m_list_contents.OnContentTypeChangedAction = null;
        m_course_thumbnail.Reset();
        // The counterpart of onBack in Gather.
        UgcStationMain.GetFacade()?.onFront();
        UgcMap.GetFacade()?.ForgetPlace();
    }

    protected override void OnUpdate()
    {
        if (!m_is_ready)
            return;
        // Rows are drawn last, so FetchMore judges the room by what an earlier pass has laid out.
        Resize();
        FetchMore();
        updateView();
    }

    /// <summary>A filter may have left little of what came.</summary>
    private bool HasRoomLeft => m_list_parent.Rect.Height <= m_list_scroll.RectTransform!.Rect.Height;

    private void FetchMore()
    {
        // Rows that fill the view wait until the scroll is near its end: at 0.5 nothing is
        // fetched, at 0.05 it goes on. Rows that leave room do not ask for the position.
        if (!m_list_contents.IsStandardFormList || !HasRoomLeft && m_list_scroll.NormalizedPosition.Y >= NEAR_END)
            return;
        long synchronized = m_list_contents.GetLastSyncDate();
        // Without a filter, or with room left, the next page is asked for at once. With a filter
        // and a full view, a list last synchronized at 100 shows the toast at 103 and fetches at
        // 106.
        if (HasRoomLeft || !UgcStationFilter.IsExist() || TimeUtility.GetNowUnixTime() - synchronized > SyncInterval)
            m_list_contents.SynchronizeNext();
        else if (m_list_contents.IsEnableSynchronizeMore() && synchronized != m_last_sync_unixtime)
        {
            PlatformToast.Show(TextTable.GetText("TEXT_ID_UGC_ERROR_REQUEST_STATION_LIST_INTERVAL"));
            m_last_sync_unixtime = synchronized;
        }
    }

    /// <summary>The map has handed over others.</summary>
    internal void ShowPlaces()
    {
        // If the map's list is already shown, the size that the player has chosen stays.
        if (m_list_contents.SelectContentType != ContentType.Map)
            ShortenList(is_animating: true, is_banner_view: false);
        m_list_contents.SelectGroupType = ListGroup.Type.MapGroup;
        // Needed when the group is already the map's but the type is Official, which belongs to no
        // group: then the line above changes nothing.
        m_list_contents.SelectContentType = ContentType.Map;
        // New places under the same type do not call the callback, so the scroll is set here.
        ScrollToTop();
    }

    // Size

    public void ExtendList(bool is_animating, bool is_banner_view) => SetSize(is_large: true, is_animating, is_banner_view);

    public void ShortenList(bool is_animating, bool is_banner_view) => SetSize(is_large: false, is_animating, is_banner_view);

    /// <summary>
    /// Without animation the height is set at once. With it m_height stays where it is and Resize
    /// carries it on from the next frame.
    /// </summary>
    private void SetSize(bool is_large, bool is_animating, bool is_banner_view)
    {
        IsExtended = is_large;
        long now = TimeUtility.GetNowUnixTime();
        // A banner needs both the caller's wish and an open banner of this type; a list that is
        // still null shows none.
        m_obj_banner.SetActive(
            is_banner_view
                && m_banner_list.List?.Exists(banner =>
                    banner.bannerType == Protocol.Definitions.Banner.TYPE_UGC && HomeBanner.IsOpen(banner, now)
                ) == true
        );
        m_change_list_size_text.Text = TextTable.GetText(
            is_large ? "TEXT_ID_STATION_LIST_SHORTEN_LIST" : "TEXT_ID_STATION_LIST_EXTEND_LIST"
        );
        if (!is_animating)
            m_height = WantedHeight;
        Sheet.SetHeight(m_height = Math.Max(m_height, 1));
    }

    /// <summary>
    /// Follows the parent: at a height of 1920 the large sheet is 1600. When the parent changes,
    /// Resize moves the sheet without a call to SetSize.
    /// </summary>
    private float WantedHeight => IsExtended ? ((RectTransform)Sheet.Parent!).Rect.Height - 320 : SHORT_HEIGHT;

    private void Resize()
    {
        // An exact comparison is enough, because Min and Max below end on the wanted height
        // itself.
        if (m_height == WantedHeight)
            return;
        // With a parent of 1920 the way is 900, so a frame of 0.02 seconds moves 90 and ten frames
        // do it all.
        float step = (((RectTransform)Sheet.Parent!).Rect.Height - 320 - SHORT_HEIGHT) * App.Current.Clock.Delta / RESIZE_SECONDS;
        m_height = m_height < WantedHeight ? Math.Min(WantedHeight, m_height + step) : Math.Max(WantedHeight, m_height - step);
        Sheet.SetHeight(m_height);
    }

    // Keys

    public void OnClickedButtonTab(int index)
    {
        m_list_contents.SetContentTypeInGroup(index);
        StandingPicture.Instance?.WaitFor(() => !m_list_contents.IsSynchronized() || m_station_symbol_stock.IsSynchronizing());
        // Drawn before the tutorial, which may look for a visible plate.
        updateView();
        executeTutorial();
    }

    public void OnClickedButtonSearch() => m_list_contents.OpenSearchDialog();

    public void OnClickedButtonFilter() => UgcStationFilter.InstantiateStationFilterDialog();

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        CloseScene();
    }

    public void OnClickedButtonChangeDispType()
    {
        if (m_list_contents.SelectContentType == ContentType.Map)
            SelectDispType =
                SelectDispType == UgcStationPlate.DispType.SimpleInfo
                    ? UgcStationPlate.DispType.CourseInfo
                    : UgcStationPlate.DispType.SimpleInfo;
    }

    /// <summary>
    /// Hides the banner too, whichever way the size goes.
    /// </summary>
    public void OnClickedButtonScaling() => SetSize(!IsExtended, is_animating: true, is_banner_view: false);

    private void executeTutorial()
    {
        bool is_challenge = m_list_contents.SelectContentType == ContentType.Challenge;
        // The challenge asks for its tutorial each time; other types only go on with one that is
        // already active.
        if (!is_challenge && MenuTutorialManager.GetActiveTutorialId() <= 0)
            return;
        // Until UGC_HOW_TO_PLAY_UGC is cleared, the challenge's tutorial is on the list of those
        // to ignore.
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, flag_web_view) =>
            {
                // Without a visible plate there is no arrow, yet the tutorial is cleared all the
                // same.
                GameObject? button = m_plates.Find(static plate => plate.GameObject.ActiveInHierarchy).OrNull()?.GetButtonObject(button_id);
                if (button is not null)
                    MenuTutorialManager.InstantiateViewArrowObject(button, arrow_position, arrow_type);
                if (flag_web_view && MenuTutorialManager.GetActiveTutorialId() == Protocol.Definitions.Tutorial.UGC_CHALLENGE)
                    m_challenge_sheet.OnClickedButtonHelp();
                MenuTutorialManager.ClearTutorial(null);
            },
            scene_name_param: is_challenge ? Footer.SceneNameParam.UgcChallengeList : Footer.SceneNameParam.Invalid,
            ignore_tutorial_id_list: MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.UGC_HOW_TO_PLAY_UGC)
                ? []
                : [Protocol.Definitions.Tutorial.UGC_CHALLENGE],
            target_scene_id: is_challenge ? SceneID.UgcStationList : SceneID.Boot
        );
    }
}
