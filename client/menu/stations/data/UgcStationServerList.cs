using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Stations that the server picks. It names their places; what stands there comes from the places' documents.</summary>
public abstract class UgcStationServerList : UserDataBase, UgcStationListData, IStationRows
{
    protected const int DEFAULT_SYNCHRONIZE_COUNT = 20,
        ITEM_COUNT_MAX = 100;

    [SceneData]
    private UgcStationSymbolDataStock m_symbol_data_stock = null!;
    protected List<int> m_symbol_id_list = [];
    private ResponseHeader? m_response_header;
    private int m_synchronizing_count,
        m_error_code;
    private bool m_is_synchronized,
        m_is_dirty,
        m_is_synchronize_error,
        m_is_on_connection_registered;

    protected UgcStationSymbolDataStock Documents => m_symbol_data_stock;
    public IReadOnlyList<int> StationInfoList => m_symbol_id_list;
    public int CurrentOffset => 0;
    public int CurrentInfoCount => EnumerateCurrentContent().Count();
    public UgcS3Symbol? this[int index] => EnumerateCurrentContent().At(index);

    public StationRows EnumerateCurrentContent() => new(this);

    /// <summary>Places whose document is there, whether they make a row or not.</summary>
    public int CurrentRequestedCount => m_symbol_id_list.Count(id => m_symbol_data_stock.TryGet(id, out _));

    public int PlaceCount => m_symbol_id_list.Count;

    public virtual UgcS3Symbol? RowAt(int place) =>
        m_symbol_data_stock.TryGet(m_symbol_id_list[place], out UgcS3Symbol? found) && StationRows.IsOccupied(found) ? found : null;

    public virtual bool IsEnableSynchronizeMore() => false;

    public virtual void SynchronizeMore() { }

    public override void Synchronize() => Synchronize(null);

    public void Synchronize(Action<HTTPConnection>? on_completed)
    {
        m_is_synchronize_error = false;
        if (Ask() is not { } connection)
            return;
        connection.OnSuccess.AddListener(OnSuccess);
        connection.OnError.AddListener(OnError);
        connection.OnComplete.AddListener(OnFinished);
        if (on_completed is not null)
            connection.OnComplete.AddListener(on_completed);
        connection.OnIgnored.AddListener(OnFinished);
        connection.SetConnectionCondition(NeedsSynchronize);
        if (!m_is_on_connection_registered)
            HTTPQueue.OnConnectionSuccess.AddListener(OnServerConnection);
        m_is_on_connection_registered = true;
        m_synchronizing_count++;
    }

    /// <summary>None: there is nothing to ask for yet.</summary>
    protected abstract HTTPConnection? Ask();
    protected abstract void Take(HTTPConnection connection);

    protected void RequestDocuments(List<int> symbol_ids) => symbol_ids.ForEach(m_symbol_data_stock.Request);

    private void OnServerConnection(string command, ApiTavrinResponse response)
    {
        if (TableChanges.IsChangedBy(GetType().Name, command))
            SetDirty();
    }

    private void OnFinished(HTTPConnection connection) =>
        (m_synchronizing_count, m_error_code) = (Math.Max(0, m_synchronizing_count - 1), 0);

    private void OnSuccess(HTTPConnection connection)
    {
        m_response_header = connection.Header;
        Take(connection);
        m_is_synchronized = true;
        m_is_dirty = false;
        m_error_code = 0;
    }

    private void OnError(HTTPConnection connection) =>
        (m_is_synchronize_error, m_error_code) = (true, connection.Header?.errorCode ?? Protocol.Definitions.ErrorCode.ERROR_RESULT);

    public int ErrorCode => m_error_code;

    public override bool IsSynchronizing() => m_synchronizing_count != 0;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override long GetLastSyncDate() => m_response_header?.date ?? 0;

    public override bool IsDirty() => m_is_dirty;

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    /// <summary>Something else is looked for: until its answer comes nothing is known.</summary>
    protected virtual void Restart()
    {
        m_symbol_id_list = [];
        m_is_synchronized = false;
    }

    public override void Reset()
    {
        m_symbol_id_list = [];
        m_response_header = null;
        m_is_synchronized = false;
        m_is_dirty = false;
        m_is_synchronize_error = false;
        m_synchronizing_count = 0;
        m_error_code = 0;
    }

    protected override void OnDisabled() => Reset();
}

/// <summary>A list that comes page by page until the server has no more, or it is long enough.</summary>
public abstract class UgcStationPagedList : UgcStationServerList
{
    /// <summary>Stations rise, and events begin: an older list is asked for anew when it is chosen.</summary>
    private const int SECONDS_TO_LAST = 60,
        SECONDS_TO_KEEP = 1800;

    private int m_synchronizing_info_count;
    private long m_kept_at;
    private bool m_is_synchronized_to_current_limit,
        m_goes_on;

    protected abstract HTTPConnection? AskFor(int offset, int limit);

    /// <summary>The page, and where it begins; no page at all counts as an empty one.</summary>
    protected abstract (int Offset, List<int> Page) Read(HTTPConnection connection);

    /// <summary>Everything so far is on show: the end of the list was really reached.</summary>
    protected abstract bool IsComplete { get; }

    /// <summary>The next page, or the first one again: the order may be another by now.</summary>
    protected sealed override HTTPConnection? Ask()
    {
        int offset = m_goes_on ? m_symbol_id_list.Count : 0;
        m_goes_on = false;
        m_synchronizing_info_count = Math.Min(ITEM_COUNT_MAX - offset, DEFAULT_SYNCHRONIZE_COUNT);
        return AskFor(offset, DEFAULT_SYNCHRONIZE_COUNT);
    }

    protected override void Take(HTTPConnection connection)
    {
        (int offset, List<int> page) = Read(connection);
        m_is_synchronized_to_current_limit = page.Count < m_synchronizing_info_count;
        m_synchronizing_info_count = 0;
        if (offset == 0)
            m_symbol_id_list = [.. page];
        else if (offset == m_symbol_id_list.Count)
            m_symbol_id_list.AddRange(page); // otherwise the list began anew meanwhile
        RequestDocuments(page);
    }

    public override bool IsEnableSynchronizeMore() =>
        m_symbol_id_list.Count < ITEM_COUNT_MAX && !m_is_synchronized_to_current_limit && IsComplete;

    public override void SynchronizeMore()
    {
        if (IsSynchronizing() || m_symbol_id_list.Count < DEFAULT_SYNCHRONIZE_COUNT || Documents.IsSynchronizing())
            return;
        SetDirty();
        m_goes_on = true;
        Synchronize();
    }

    public override bool NeedsSynchronize() =>
        base.NeedsSynchronize() || TimeUtility.GetNowUnixTime() - Math.Max(GetLastSyncDate(), m_kept_at) > SECONDS_TO_LAST;

    /// <summary>Whoever comes back from a station finds his place in the list as it was: a new one is shorter.</summary>
    /// <returns>False: it is too old for that.</returns>
    public bool Keep()
    {
        long now = TimeUtility.GetNowUnixTime();
        if (base.NeedsSynchronize() || now - GetLastSyncDate() > SECONDS_TO_KEEP)
            return false;
        m_kept_at = now;
        RequestDocuments(m_symbol_id_list);
        return true;
    }

    protected override void Restart()
    {
        base.Restart();
        m_is_synchronized_to_current_limit = false;
    }

    public override void Reset()
    {
        base.Reset();
        m_kept_at = 0;
        m_synchronizing_info_count = 0;
        m_is_synchronized_to_current_limit = false;
    }
}
