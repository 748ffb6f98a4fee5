/*
 * Holds the chosen group and type of station list and gives one face to the data sources behind
 * them. Setting SelectGroupType picks the group's default type; setting SelectContentType tells
 * the listener, stores the type and synchronizes it. SourceOf maps a type to its source, and
 * fetching goes through it. The map has no source: its rows are the symbols in StationListSymbol,
 * read through SymbolRows. Open uses Left to bring a player back to the page he left, and Reset
 * forgets both that and the fetched data, but not the choice.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the list of stations shows, shared by the map, the list and the footer: a choice made in one of them stands in
/// all.</summary>
public sealed class UgcStationListContents : DataAsset
{
    /// <summary>
    /// Official stands in no group, so no tab leads to it. Map, Num and Invalid have no source, and
    /// SourceOf gives null for them.
    /// </summary>
    public enum ContentType
    {
        Map,
        Favorite,
        Surge,
        New,
        Popular,
        Search,
        Official,
        History,
        NoticeEvent,
        NewEvent,
        StampRally,
        Challenge,
        Num,
        Invalid = -1,
    }

    public enum ListType
    {
        Symbol,
        Search,
    }

    public enum BalloonSpriteType
    {
        InTimeAttack,
        InResult,
        InTournament,
        InStampRally,
    }

    public static class ListGroup
    {
        /// <summary>
        /// The values are indices into Contents, so both must keep the same order.
        /// </summary>
        public enum Type
        {
            MapGroup,
            FavoriteGroup,
            SurgeGroup,
            SearchGroup,
        }

        /// <summary>
        /// The order within a group is that of the tabs, and the first is its usual default. Mind
        /// the names: ContentType.Surge stands in SearchGroup, while SurgeGroup holds the challenge
        /// and the rally.
        /// </summary>
        internal static readonly ContentType[][] Contents =
        [
            [ContentType.Map],
            [ContentType.Favorite, ContentType.History, ContentType.NoticeEvent],
            [ContentType.Challenge, ContentType.StampRally],
            [ContentType.Surge, ContentType.NewEvent, ContentType.New, ContentType.Popular],
        ];

        /// <summary>Content that belongs to no group counts as the map's.</summary>
        public static Type Of(ContentType type) => (Type)Math.Max(0, Array.FindIndex(Contents, group => group.Contains(type)));
    }

    /// <summary>The places that the map has handed over.</summary>
    private sealed class SymbolRows(UgcStationListContents contents) : IStationRows
    {
        /// <summary>
        /// Counts the places that RowAt answers with null as well. IsFilteredOut relies on this:
        /// places but no rows means that something is hidden.
        /// </summary>
        public int PlaceCount => contents.StationListSymbol?.Count ?? 0;

        /// <summary>
        /// Null stands for an empty entry, one without data, or one that the filter hides. The list
        /// must be there and the place below PlaceCount.
        /// </summary>
        public UgcS3Symbol? RowAt(int place) =>
            contents.StationListSymbol![place]?.S3SymbolData is { } document && UgcStationFilter.CheckFilter(document) ? document : null;
    }

    /// <summary>
    /// Indexed by BalloonSpriteType, so the order must match that enum.
    /// </summary>
    private static readonly string[] s_balloons = ["CM_StationBalloon0", "CM_StationBalloon1", "CM_StationBalloon2", "CM_StationBalloon3"];

    [SceneData]
    private UgcStationDataListOfficial m_list_official = null!;

    [SceneData]
    private UgcStationDataListSurge m_list_surge = null!;

    [SceneData]
    private UgcStationDataListNew m_list_new = null!;

    [SceneData]
    private UgcStationDataListPopular m_list_popular = null!;

    [SceneData]
    private UgcStationDataListNewEvent m_list_new_event = null!;

    [SceneData]
    private UgcFavoriteStation m_list_favorite = null!;

    [SceneData]
    private UgcStationDataListHistory m_list_history = null!;

    [SceneData]
    private UgcStationDataListNoticeEvent m_list_notice_event = null!;

    [SceneData]
    private UgcStationDataListChallenge m_challenge = null!;

    [SceneData]
    private UgcStationDataListSearch m_list_search = null!;

    [SceneData]
    private UgcStationDataStampRally m_stamprally = null!;
    private readonly SymbolRows m_symbols;
    /// <summary>
    /// Keeps texts until Reset. The name of a search changes with the search, so OpenSearchDialog
    /// takes it out.
    /// </summary>
    private readonly Dictionary<ContentType, string> m_list_type_name_cache = [];
    /// <summary>
    /// Must fit the group below, as neither setter has run yet.
    /// </summary>
    private ContentType m_select_content_type = ContentType.Favorite;
    private ListGroup.Type m_select_group_type = ListGroup.Type.FavoriteGroup;

    public UgcStationListContents() => m_symbols = new SymbolRows(this);

    public Action<ContentType>? OnContentTypeChangedAction { get; set; }

    /// <summary>What the player tapped on the map, and the places around it.</summary>
    public List<SymbolData?>? StationListSymbol { get; set; }

    public ContentType SelectContentType
    {
        get => m_select_content_type;
        set
        {
            // Choosing the same type again fetches nothing; who wants that calls Synchronize.
            if (m_select_content_type == value)
                return;
            // Called before the type is stored: a listener gets the new one as its argument and
            // still reads the old one from the property.
            OnContentTypeChangedAction?.Invoke(value);
            m_select_content_type = value;
            // Leaving a search drops its results, which is why Open can't always go back to one.
            if (value != ContentType.Search)
                m_list_search.Reset();
            // Comes after the type is stored, because it reads the source of the stored type.
            Synchronize();
        }
    }

    public ListGroup.Type SelectGroupType
    {
        get => m_select_group_type;
        set
        {
            if (m_select_group_type == value)
                return;
            m_select_group_type = value;
            // There is no way back: setting a type leaves the group as it is, so callers set the
            // group first.
            SelectContentType = GetDefaultContentType(value);
        }
    }

    private static bool HasResult => CacheDataHolder.UgcStationNoticeEvent.HasInResultEvent(TimeUtility.GetNowUnixTime());

    /// <summary>The page from which the player went to a station, and how much of it lay above the view.</summary>
    internal (ListGroup.Type Group, ContentType Page, float HeightAbove)? Left { get; set; }

    /// <summary>What the player reads on the plates of a place's stations.</summary>
    internal UgcStationPlate.DispType SelectDispType { get; set; }

    /// <summary>How near the map was when the player left it; 0 = not yet.</summary>
    internal int LeftZoom { get; set; }

    /// <summary>Whoever comes back from a station goes on where he chose it, unless another page calls.</summary>
    /// <returns>How much of the page lay above the view.</returns>
    internal float Open(ListGroup.Type group)
    {
        // A change of group already chooses and synchronizes the default type, even if the page
        // that was left replaces it below.
        SelectGroupType = group;
        ContentType first = GetDefaultContentType(group);
        (ListGroup.Type, ContentType, float)? left = Left;
        // Good for one return only.
        Left = null;
        // Any of these sends the player to the default page at the top. If he left Popular in
        // SearchGroup at 420, a call for SearchGroup gives Popular and 420, while one for
        // FavoriteGroup gives that group's default and 0. New stamps and event results go before
        // the page that was left.
        if (
            left is not (var left_group, var page, var height_above)
            || left_group != group
            || first == ContentType.StampRally && m_stamprally.HasNewStamps()
            || first == ContentType.NoticeEvent
            || page == ContentType.Search && m_select_content_type != page // its results are gone
        )
            (page, height_above) = (first, 0);
        // Asked before the page is chosen, since choosing it synchronizes it. If the list can't
        // keep what it had, the offset means nothing and the page opens at the top.
        if (height_above > 0 && SourceOf(page) is UgcStationPagedList list && !list.Keep())
            height_above = 0;
        SelectContentType = page;
        return height_above;
    }

    /// <summary>
    /// The rally comes first while stamps are left or new, otherwise SurgeGroup opens with the
    /// challenge. A group outside the table gives Invalid.
    /// </summary>
    public ContentType GetDefaultContentType(ListGroup.Type group) =>
        group == ListGroup.Type.SurgeGroup && (m_stamprally.HasStampsLeft() || m_stamprally.HasNewStamps()) ? ContentType.StampRally
        : group == ListGroup.Type.FavoriteGroup && HasResult ? ContentType.NoticeEvent // the footer has called for it
        : ListGroup.Contents.ElementAtOrDefault((int)group)?[0] ?? ContentType.Invalid;

    public ListType SelectListType => m_select_content_type == ContentType.Map ? ListType.Symbol : ListType.Search;
    public bool IsAvailableSearch => m_select_group_type == ListGroup.Type.SearchGroup;

    /// <summary>The rally and the challenge have pages of their own.</summary>
    public bool IsStandardFormList => m_select_content_type is not (ContentType.StampRally or ContentType.Challenge);

    // Tabs

    public int GetContentCountInGroup() => ListGroup.Contents[(int)m_select_group_type].Length;

    /// <summary>
    /// The cast turns a negative index into a huge one, so one test covers both ends and -1 gives
    /// Invalid.
    /// </summary>
    public ContentType GetContentTypeInGroup(int index) =>
        ListGroup.Contents[(int)m_select_group_type] is var group && (uint)index < group.Length ? group[index] : ContentType.Invalid;

    public void SetContentTypeInGroup(int index)
    {
        ContentType type = GetContentTypeInGroup(index);
        // The setter would ignore the same type, so the source is asked directly.
        if (type == m_select_content_type)
            Synchronize(); // it may have been refused
        else
            SelectContentType = type;
    }

    public string GetListTypeNameInGroup(int index) => GetListTypeName(GetContentTypeInGroup(index));

    public bool IsAvailableIndexInGroup(int index) => IsAvailable(GetContentTypeInGroup(index));

    public bool IsDisplayBadgeIndexInGroup(int index) => IsDisplayBadge(GetContentTypeInGroup(index));

    /// <summary>
    /// The rally keeps its tab while it is chosen, even if it stops being available meanwhile;
    /// otherwise the player would stand on a page without a tab.
    /// </summary>
    public bool IsAvailable(ContentType type) =>
        type != ContentType.Invalid && (type == m_select_content_type || type != ContentType.StampRally || m_stamprally.IsAvailable());

    public static bool IsDisplayBadge(ContentType type) =>
        type switch
        {
            ContentType.Challenge => UgcStationDataListChallenge.IsDisplayBadge(),
            ContentType.StampRally => UgcStationDataStampRally.IsDisplayBadge(),
            ContentType.NoticeEvent => HasResult,
            _ => false,
        };

    public string SelectListTypeName => GetListTypeName(m_select_content_type);

    public string GetListTypeName(ContentType type)
    {
        if (m_list_type_name_cache.TryGetValue(type, out string? known))
            return known;
        // The middle part of the text's id: NewEvent becomes TEXT_ID_STATION_LIST_NEW_EVENT_TAB.
        // Search gets its name from its own source, and types without an id, such as Map, get an
        // empty one.
        string? id = type switch
        {
            ContentType.Favorite => "FAVORITE",
            ContentType.Surge => "SURGE",
            ContentType.New => "NEW",
            ContentType.Popular => "POPULAR",
            ContentType.Official => "OFFICIAL",
            ContentType.History => "HISTORY",
            ContentType.NoticeEvent => "NOTICE_EVENT",
            ContentType.NewEvent => "NEW_EVENT",
            ContentType.StampRally => "STAMPRALLY",
            ContentType.Challenge => "CHALLENGE",
            _ => null,
        };
        return m_list_type_name_cache[type] =
            type == ContentType.Search ? m_list_search.GetListTypeName()
            : id is null ? ""
            : TextTable.GetText($"TEXT_ID_STATION_LIST_{id}_TAB");
    }

    // Rows

    private IStationRows? Rows =>
        m_select_content_type switch
        {
            ContentType.Map => m_symbols,
            _ => getListData() as IStationRows,
        };

    public StationRows GetEnumerable() => new(Rows);

    /// <summary>
    /// Lets foreach walk the contents directly; the rows are those of the type chosen at that
    /// moment.
    /// </summary>
    public StationRows.Enumerator GetEnumerator() => GetEnumerable().GetEnumerator();

    public int ItemCount => GetEnumerable().Count();

    /// <summary>Of a list without rows: there are stations, and the player's filter hides them all.</summary>
    public bool IsFilteredOut => UgcStationFilter.IsExist() && Rows is { PlaceCount: > 0 };

    public UgcS3Symbol? GetCurrentContent(int index) => GetEnumerable().At(index);

    public UgcS3Symbol? GetHomeStation() => m_list_favorite.HomeStation;

    public string GetRecordCountText() =>
        m_select_content_type switch
        {
            ContentType.Favorite => Count(m_list_favorite.GetMaxInfoCount()),
            ContentType.History => Count(m_list_history.GetMaxInfoCount()),
            ContentType.NoticeEvent => Count(m_list_notice_event.GetMaxInfoCount()),
            _ => "",
        };

    /// <summary>
    /// ItemCount is that of the chosen type, so the maximum must come from the same list, as it
    /// does in GetRecordCountText.
    /// </summary>
    private string Count(int most) => TextTable.GetText("TEXT_ID_STATION_LIST_RECORD_COUNT", ItemCount, most);

    // Fetching

    private UserDataBase? SourceOf(ContentType type) =>
        type switch
        {
            ContentType.Favorite => m_list_favorite,
            ContentType.Surge => m_list_surge,
            ContentType.New => m_list_new,
            ContentType.Popular => m_list_popular,
            ContentType.Official => m_list_official,
            ContentType.NewEvent => m_list_new_event,
            ContentType.Search => m_list_search.GetCurrrentListData(),
            ContentType.History => m_list_history,
            ContentType.NoticeEvent => m_list_notice_event,
            ContentType.Challenge => m_challenge,
            ContentType.StampRally => m_stamprally,
            _ => null,
        };

    /// <summary>
    /// Null means that there is nothing to fetch, which callers take as synchronized, not refused
    /// and without more to come.
    /// </summary>
    private UserDataBase? getListData() => SourceOf(m_select_content_type);

    public void Synchronize()
    {
        // Asks the source first, so repeated calls start no fetch that it does not need.
        if (getListData() is { } source && source.NeedsSynchronize())
            source.Synchronize();
    }

    /// <summary>After a refusal the list waits until it is chosen again.</summary>
    public void SynchronizeNext()
    {
        // IsEnableSynchronizeMore is true only for a source that is a UgcStationListData, so
        // neither the source nor the cast can be null here.
        if (IsEnableSynchronizeMore() && !getListData()!.IsSynchronizeError())
            (getListData() as UgcStationListData)!.SynchronizeMore();
    }

    /// <summary>
    /// A source of another kind comes in one piece and has no more to give.
    /// </summary>
    public bool IsEnableSynchronizeMore() => (getListData() as UgcStationListData)?.IsEnableSynchronizeMore() ?? false;

    public bool IsSynchronized() => getListData()?.IsSynchronized() ?? true;

    /// <summary>Nothing is known of what the player has chosen.</summary>
    public bool IsRefused => getListData() is { } source && source.IsSynchronizeError() && !source.IsSynchronized();

    public long GetLastSyncDate() => getListData()?.GetLastSyncDate() ?? 0;

    public void SetDirty(ContentType type) => SourceOf(type)?.SetDirty();

    /// <summary>
    /// Gather calls this before it chooses a type, so that these two can be fetched again when the
    /// sheet opens.
    /// </summary>
    public void SetLocalDataDirty()
    {
        m_list_history.SetDirty();
        m_list_notice_event.SetDirty();
    }

    public void OnListClosed()
    {
        m_list_history.SetDirty();
        m_list_history.RemoveExpiredItem();
    }

    public void Reset()
    {
        // The values include Num and Invalid, whose source is null. Search is left out because
        // SourceOf knows only its current result list; its own Reset follows.
        foreach (ContentType type in Enum.GetValues<ContentType>())
            if (type != ContentType.Search)
                SourceOf(type)?.Reset();
        m_list_search.Reset();
        Left = null;
        LeftZoom = 0;
        // Names are looked up again when they are next asked for.
        m_list_type_name_cache.Clear();
    }

    public void OpenSearchDialog() =>
        m_list_search.OpenSearchDialog(is_chosen =>
        {
            if (!is_chosen)
                return;
            // The name of the search before is still in the cache and would stay on the title.
            m_list_type_name_cache.Remove(ContentType.Search);
            SelectContentType = ContentType.Search;
            // If a search was already shown, the setter above does nothing, and this call fetches
            // the new one.
            Synchronize();
        });

    /// <summary>By the pin that the station's owner has chosen.</summary>
    public static void LoadListItemPlateSprite(Image? image, int pin) =>
        MenuUtility.LoadSprite(image, UgcUtility.BUNDLE_UGC, "Texture/", $"Ugc_Plate{Math.Clamp(pin, 0, UgcUtility.PIN_COUNT - 1)}");

    public static string GetBalloonSprite(BalloonSpriteType type) => s_balloons[(int)type];
}
