using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>Something about the station that the menus look at.</summary>
public abstract class UGCStationDataBase : UserDataBase
{
    /// <summary>0 = none.</summary>
    public abstract long StationId { get; set; }

    /// <summary>The server knows no such station any more.</summary>
    public abstract bool CurrentStationIsNotFound { get; set; }
    public abstract int ErrorCode { get; }
    public abstract void SetDirtyAll();
}

/// <summary>
/// Keeps three answers side by side: for the player's own station, for the home station and for whatever else was selected.
/// Which one counts follows from the station's id at each call, so going to and fro between them loads nothing again.
/// </summary>
public abstract class UGCStationDataBaseImpl<TRequest, TResponse> : UGCStationDataBase
    where TRequest : ApiTavrinRequest, new()
    where TResponse : ApiTavrinResponse, new()
{
    private sealed class Copy
    {
        public TResponse? Body;
        public bool IsSynchronized,
            IsDirty;

        /// <summary>Whose answer it is.</summary>
        public long StationId;

        public void Clear() => (Body, IsSynchronized, IsDirty) = (null, false, false);

        public void TakeFrom(Copy other)
        {
            Body = other.Body;
            IsSynchronized = other.IsSynchronized;
            IsDirty = other.IsDirty;
            StationId = other.StationId;
            other.Body = new TResponse();
            other.IsSynchronized = false;
        }
    }

    private readonly Copy m_selected = new(),
        m_my_station = new(),
        m_home_station = new();
    private readonly Action<HTTPConnection> m_on_finished;

    [SceneData]
    private UgcStationDataStock m_stock = null!;

    [SceneData]
    private UserInfo m_user_info = null!;
    private int m_synchronizing_count,
        m_error_code;
    private bool m_is_synchronize_error;
    private long m_station_id;

    protected UGCStationDataBaseImpl() => m_on_finished = OnFinished;

    protected abstract Command<TRequest, TResponse> Command { get; }
    protected abstract TRequest GetRequestCommand();

    protected virtual void onSynchronized() { }

    private Copy Current =>
        currentIsMyStation ? m_my_station
        : currentIsHomeStation ? m_home_station
        : m_selected;
    private bool currentIsMyStation => m_station_id == m_user_info.Body.myStationId;
    private bool currentIsHomeStation => m_station_id == m_user_info.Body.regularStationId;

    public TResponse? Body => Current.Body;
    public override int ErrorCode => m_error_code;
    public override bool CurrentStationIsNotFound
    {
        get => m_stock.CurrentStationIsNotFound;
        set => m_stock.CurrentStationIsNotFound = value;
    }

    public override long StationId
    {
        get => m_station_id;
        set
        {
            if (m_station_id == value)
                return;
            m_selected.IsDirty = true;
            m_station_id = value;
            m_stock.CurrentStationId = value;
        }
    }

    public override void Synchronize() => Synchronize(null);

    /// <summary>The callback runs after the answer was taken over, or after the failure; never for a call that was needless.</summary>
    public void Synchronize(Action<HTTPConnection>? on_completed) => Fetch(on_completed);

    /// <summary>Fetches anew what the player sees already: he neither waits for it nor misses it.</summary>
    public void Refresh(Action<HTTPConnection> on_completed)
    {
        SetDirty();
        HTTPConnection call = Fetch(on_completed);
        call.IsUnawaited = call.IsRefresh = true;
    }

    private HTTPConnection Fetch(Action<HTTPConnection>? on_completed)
    {
        m_is_synchronize_error = false;
        // Who goes on to another station meanwhile must not find this one's answer there.
        long asked = m_station_id;
        HTTPConnection connection = HTTPQueue.Enqueue(Command, GetRequestCommand());
        connection.OnSuccess.AddListener(answered =>
        {
            if (asked == m_station_id)
                OnSuccess(answered);
        });
        connection.OnError.AddListener(failed =>
        {
            if (asked == m_station_id)
                OnError(failed);
        });
        connection.OnComplete.AddListener(m_on_finished);
        if (on_completed is not null)
        {
            connection.OnSuccess.AddListener(on_completed);
            connection.OnError.AddListener(on_completed);
        }
        connection.OnIgnored.AddListener(m_on_finished);
        connection.SetConnectionCondition(() => asked == m_station_id && NeedsSynchronize());
        m_synchronizing_count++;
        return connection;
    }

    private void OnFinished(HTTPConnection connection) =>
        (m_synchronizing_count, m_error_code) = (Math.Max(0, m_synchronizing_count - 1), 0);

    private void OnSuccess(HTTPConnection connection)
    {
        if (connection.Response is TResponse body)
        {
            Copy copy = Current;
            copy.Body = body;
            copy.IsSynchronized = true;
            copy.IsDirty = false;
            copy.StationId = m_station_id;
        }
        m_error_code = 0;
        onSynchronized();
    }

    private void OnError(HTTPConnection connection)
    {
        m_is_synchronize_error = true;
        if (Current.StationId != m_station_id)
            Current.Clear(); // nobody takes the last station for this one
        m_error_code = connection.Header?.errorCode ?? Protocol.Definitions.ErrorCode.ERROR_RESULT;
        if (m_error_code != Protocol.Definitions.ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID)
            return;
        connection.Header!.message = TextTable.GetText("TEXT_ID_UGC_STATION_DELETED_ERROR");
        CurrentStationIsNotFound = true;
    }

    public override bool IsSynchronizing() => m_synchronizing_count != 0;

    public override bool IsSynchronized() => !IsSynchronizing() && Current.IsSynchronized;

    public override bool NeedsSynchronize() => !CurrentStationIsNotFound && (!Current.IsSynchronized || Current.IsDirty);

    public override long GetLastSyncDate() => Body?.responseHeader.date ?? 0;

    public override bool IsDirty() => Current.IsDirty;

    public override void SetDirty() => Current.IsDirty = true;

    public override void SetDirtyAll() => m_selected.IsDirty = m_my_station.IsDirty = m_home_station.IsDirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    public override void Reset()
    {
        m_station_id = 0;
        m_error_code = 0;
        m_is_synchronize_error = false;
        m_synchronizing_count = 0;
        Forget();
    }

    private void Forget()
    {
        m_selected.Clear();
        m_my_station.Clear();
        m_home_station.Clear();
    }

    public void ResetMyStation() => m_my_station.Clear();

    /// <summary>The player has another home station: what is known of the one on show goes along.</summary>
    public void SetHomeStation(long station_id)
    {
        if (station_id == m_station_id)
            m_home_station.TakeFrom(m_selected);
        else
            m_home_station.Clear();
    }

    public void ResetHomeStation()
    {
        if (Current == m_home_station)
            m_selected.TakeFrom(m_home_station);
        else
            m_home_station.Clear();
    }

    protected override void OnEnabled()
    {
        m_station_id = 0;
        Forget();
    }

    protected override void OnDisabled() => Reset();
}
