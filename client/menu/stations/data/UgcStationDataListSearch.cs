/*
 * Searches for stations either by one station number or by tags. UgcStationDataListSearch shows a
 * dialog with both ways and passes on to the dialog of the chosen list; once the player confirms
 * there, Finish notes the kind of search, resets the other list and tells the caller. The dialogs
 * send nothing themselves: Synchronize on the chosen list builds the query, and Take receives the
 * answer. Both lists hold only places, so rows appear as the documents of those places arrive.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One station, by the number that its owner gave away.</summary>
public sealed class UgcStationDataListByIds : UgcStationServerList
{
    private const int ID_DIGIT_NUM = 10;
    private long m_station_id;

    public long StationId
    {
        get => m_station_id;
        set
        {
            // Another number empties the list at once and makes NeedsSynchronize true, so the old
            // station doesn't stay on show under the new number.
            if (m_station_id != value)
                Restart();
            m_station_id = value;
        }
    }

    /// <summary>
    /// The number is read when the query is built, so StationId has to be set before Synchronize.
    /// </summary>
    protected override HTTPConnection Ask() => HTTPQueue.Enqueue(Api.UgcStationListIds, new() { stationIds = [m_station_id] });

    protected override void Take(HTTPConnection connection)
    {
        // A response of another type counts as an empty list and ends in the same message as a
        // number without a station.
        m_symbol_id_list = (connection.Response as ApiTavrinResponseUgcStationListByIds)?.symbolIdList ?? [];
        RequestDocuments(m_symbol_id_list);
        if (m_symbol_id_list.Count == 0)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_SEARCH_STATION_NOT_FOUND");
    }

    /// <param name="on_closed">Whether there is a number to look for.</param>
    public void OpenSearchDialog(Action<bool> on_closed) =>
        MenuNaming.OpenScene(
            "TEXT_ID_STATION_LIST_SEARCH_BY_ID_TITLE",
            ID_DIGIT_NUM,
            m_station_id > 0 ? m_station_id.ToString() : "", // a digit may have been wrong
            text =>
            {
                // Text that isn't a whole number, empty text included, leaves the list and the
                // last number alone and reaches the caller as false, just as a cancel does.
                bool is_number = long.TryParse(text, out long id);
                if (is_number)
                {
                    StationId = id;
                    SetDirty(); // also the same number is answered
                }
                on_closed(is_number);
            },
            flag_number: true,
            flag_cancel: true,
            flag_confirm_online: false,
            on_cancel: () => on_closed(false)
        );

    public override void Reset()
    {
        base.Reset();
        m_station_id = 0;
    }
}

/// <summary>Stations that carry all of the chosen tags.</summary>
public sealed class UgcStationDataListByTagIds : UgcStationPagedList
{
    private List<int> m_tag_ids = [];
    /// <summary>
    /// This and the marks below are null until the dialog first opens, and are handed back to it at
    /// the next opening. Mark i belongs to tag i + 1.
    /// </summary>
    private List<string>? m_tag_texts;
    private List<bool>? m_tag_selected;

    public List<int> TagIds
    {
        get => m_tag_ids;
        set
        {
            m_tag_ids = value;
            // The old rows stay until the answer comes, whereas Restart would empty the list at
            // once.
            SetDirty();
        }
    }

    /// <summary>
    /// Without tags the null makes Synchronize return before it counts a connection, so
    /// IsSynchronizing doesn't wait for an answer that can't come.
    /// </summary>
    protected override HTTPConnection? AskFor(int offset, int limit) =>
        m_tag_ids.Count == 0
            ? null
            : HTTPQueue.Enqueue(
                Api.UgcStationListTagIds,
                new()
                {
                    tagIds = m_tag_ids,
                    offset = offset,
                    limit = limit,
                }
            );

    /// <summary>
    /// The offset comes from the request because the list may have begun anew since it was sent;
    /// the base's Take compares the two before it appends a page.
    /// </summary>
    protected override (int, List<int>) Read(HTTPConnection connection) =>
        (
            (connection.Request as ApiTavrinRequestUgcStationListByTagIds)?.offset ?? 0,
            (connection.Response as ApiTavrinResponseUgcStationListByTagIds)?.symbolIdList ?? []
        );

    protected override void Take(HTTPConnection connection)
    {
        base.Take(connection);
        // Only an empty first page means that nothing was found. An empty page at offset 20 is
        // just the end of a list of 20.
        if (Read(connection) is (0, { Count: 0 }))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_SEARCH_STATION_NOT_FOUND");
    }

    /// <summary>
    /// Compares rows with places: 18 rows for 20 places give false, and IsEnableSynchronizeMore
    /// then holds back the next page.
    /// </summary>
    protected override bool IsComplete => CurrentInfoCount == m_symbol_id_list.Count;

    public void OpenSearchDialog(Action<bool> on_closed)
    {
        // A copy from before the dialog: on_ok compares the new choice with it, and Cancel puts it
        // back.
        int[] before = [.. m_tag_ids.Take(2)];
        (m_tag_texts, m_tag_selected) = UgcUtility.OpenSelectStationTagDialog(
            new UgcUtility.SelectStationTagDialogArg
            {
                title = TextTable.GetText("TEXT_ID_STATION_LIST_SEARCH_BY_TAG_ID_TITLE"),
                explanation = TextTable.GetText("TEXT_ID_UGC_CREATE_STATION_STATION_TAG_EXPLANATION"),
                on_over_tag_count_limit = TextTable.GetText("TEXT_ID_UGC_SEARCH_STATION_TAG_LIMIT_ATTENSION"),
                tag_ids = m_tag_ids,
                tag_texts = m_tag_texts,
                selected = m_tag_selected,
                needs_tag = true,
                on_ok = flags =>
                {
                    // Ids count from 1 and flags from 0, so true, false, true gives the ids 1 and
                    // 3. Writing the field instead of TagIds avoids SetDirty when the same tags
                    // are confirmed.
                    m_tag_ids = [.. Enumerable.Range(1, flags.Count).Where(id => flags[id - 1])];
                    if (!before.SequenceEqual(m_tag_ids.Take(2)))
                        Restart();
                    on_closed(true);
                },
                on_cancel = Cancel,
            }
        );

        void Cancel()
        {
            on_closed(false);
            m_tag_ids = [.. before];
            // If only tag 2 was chosen before, three marks become false, true, false. Without
            // marks the comparison with null is false and the loop doesn't run.
            for (int i = 0; i < m_tag_selected?.Count; i++)
                m_tag_selected[i] = before.Contains(i + 1);
        }
    }

    public string GetTypeName() =>
        m_tag_ids.Count == 0
            ? TextTable.GetText("TEXT_ID_STATION_LIST_SEARCH_BY_TAG_IDS")
            : string.Join("/", m_tag_ids.Select(UgcUtility.GetTagText));

    public override void Reset()
    {
        base.Reset();
        m_tag_ids = [];
        m_tag_texts = null;
        m_tag_selected = null;
    }
}

/// <summary>The search of the station list: by number or by tags.</summary>
public sealed class UgcStationDataListSearch : DataAsset
{
    public enum SearchType
    {
        ById,
        ByTagIds,
    }

    [SceneData]
    private UgcStationDataListByIds m_list_by_id = null!;

    [SceneData]
    private UgcStationDataListByTagIds m_list_by_tag_ids = null!;

    /// <summary>
    /// Starts as ById, the enum's zero value. Reset leaves it as it is.
    /// </summary>
    public SearchType SelectSearchType { get; set; }

    public UgcStationServerList? GetCurrrentListData() =>
        SelectSearchType switch
        {
            SearchType.ById => m_list_by_id,
            SearchType.ByTagIds => m_list_by_tag_ids,
            _ => null,
        };

    /// <summary>
    /// Walks the rows on each call, so the number can grow while documents arrive.
    /// </summary>
    public int CurrentInfoCount => EnumerateCurrentContent().Count();
    public UgcS3Symbol? this[int index] => EnumerateCurrentContent().At(index);

    public StationRows EnumerateCurrentContent() => new(GetCurrrentListData());

    public string GetListTypeName() =>
        SelectSearchType switch
        {
            SearchType.ById => TextTable.GetText("TEXT_ID_STATION_LIST_SEARCH_BY_ID"),
            SearchType.ByTagIds => m_list_by_tag_ids.GetTypeName(),
            _ => "",
        };

    public void Reset()
    {
        m_list_by_id.Reset();
        m_list_by_tag_ids.Reset();
    }

    public void OpenSearchDialog(Action<bool> on_closed)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText("TEXT_ID_STATION_LIST_SEARCH_TYPE_TITLE"),
            text_execute: "",
            on_execute: null,
            "TEXT_ID_CANCEL",
            () => on_closed(false)
        );
        // Without a dialog no button could call back, so the caller gets its answer here.
        if (dialog == null)
        {
            on_closed(false);
            return;
        }
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        Add("TEXT_ID_STATION_LIST_SEARCH_BY_ID", () =>
            m_list_by_id.OpenSearchDialog(is_chosen => Finish(is_chosen, SearchType.ById, m_list_by_tag_ids))
        );
        Add("TEXT_ID_STATION_LIST_SEARCH_BY_TAG_IDS", () =>
            m_list_by_tag_ids.OpenSearchDialog(is_chosen => Finish(is_chosen, SearchType.ByTagIds, m_list_by_id))
        );

        void Add(string text, Action open)
        {
            var arg = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, text);
            arg.OnExecuteMain.AddListener(() =>
            {
                open();
                dialog.Close();
            });
            dialog.AddPartsObj(ButtonLayout.Instantiate(arg));
        }

        void Finish(bool is_chosen, SearchType type, UgcStationServerList other)
        {
            // The type is set before on_closed, so that the caller already reads the new list. A
            // cancel leaves the type and the other list as they were.
            if (is_chosen)
            {
                SelectSearchType = type;
                other.Reset();
            }
            on_closed(is_chosen);
        }
    }
}
