using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>A table that mirrors the answer of one command.</summary>
public abstract class UserDataBaseImpl<TRequest, TResponse> : UserDataBase
    where TRequest : ApiTavrinRequest, new()
    where TResponse : ApiTavrinResponse, new()
{
    private readonly Action<HTTPConnection> m_onSynchronized_cache,
        m_resetRequest_cache,
        m_onSynchronizeError_cache;
    private readonly Func<bool> m_NeedsSynchronize_cache;
    private readonly Action<string, ApiTavrinResponse> m_OnServerConnection_cache;
    private int m_synchronizing_count;
    private TResponse? m_body;
    private bool m_is_synchronized,
        m_is_dirty,
        m_is_synchronize_error,
        m_is_registered;

    protected UserDataBaseImpl()
    {
        (m_onSynchronized_cache, m_resetRequest_cache, m_onSynchronizeError_cache) = (
            OnSuccess,
            _ => m_synchronizing_count = Math.Max(0, m_synchronizing_count - 1),
            _ => m_is_synchronize_error = true
        );
        m_NeedsSynchronize_cache = NeedsSynchronize;
        m_OnServerConnection_cache = OnServerConnection;
    }

    protected abstract Command<TRequest, TResponse> Command { get; }

    /// <summary>None sends the common request.</summary>
    protected virtual TRequest? GetRequestCommand() => null;

    /// <summary>Hears of every command that succeeded. By default those that change this table make it dirty.</summary>
    protected virtual void OnServerConnection(string command, ApiTavrinResponse response)
    {
        if (TableChanges.IsChangedBy(GetType().Name, command))
            SetDirty();
    }

    /// <summary>A new body was stored.</summary>
    protected virtual void onSynchronized() { }

    /// <summary>An empty record when nothing was received yet.</summary>
    public TResponse Body => m_body ??= new TResponse();
    public bool HasBody => m_body is not null;

    public override void Synchronize() => Synchronize(null);

    /// <summary>The callback runs when the call has ended, well or not, before the new body is stored.</summary>
    public void Synchronize(Action<HTTPConnection>? on_completed)
    {
        m_is_synchronize_error = false;
        // The answer becomes a new record: readers on the main thread never see one that is being written.
        HTTPConnection connection = HTTPQueue.Enqueue(Command, GetRequestCommand());
        connection.IsRefresh = m_is_synchronized;
        connection.OnSuccess.AddListener(m_onSynchronized_cache);
        connection.OnError.AddListener(m_onSynchronizeError_cache);
        connection.OnComplete.AddListener(m_resetRequest_cache);
        connection.OnIgnored.AddListener(m_resetRequest_cache);
        if (on_completed is not null)
        {
            connection.OnComplete.AddListener(on_completed);
            connection.OnIgnored.AddListener(ignored =>
            {
                if (!NeedsSynchronize())
                    on_completed.SafeInvoke(ignored); // another call has brought the body meanwhile
            });
        }
        connection.SetConnectionCondition(m_NeedsSynchronize_cache);
        m_synchronizing_count++;
        if (m_is_synchronized || m_is_registered)
            return;
        HTTPQueue.OnConnectionSuccess.AddListener(m_OnServerConnection_cache);
        m_is_registered = true;
    }

    private void OnSuccess(HTTPConnection connection)
    {
        m_body = connection.Response as TResponse;
        m_is_synchronized = true;
        m_is_dirty = false;
        onSynchronized();
    }

    public override bool IsSynchronizing() => m_synchronizing_count != 0;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    /// <summary>Was filled at least once, whatever is in flight.</summary>
    public bool IsSynchronizedOnce() => m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override long GetLastSyncDate() => m_body?.responseHeader.date ?? 0;

    public override bool IsDirty() => m_is_dirty;

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    /// <summary>The next refresh reaches the server.</summary>
    public void DiscardHTTPResponseCache() => HTTPQueue.DiscardCache<TResponse>();

    public override void Reset()
    {
        m_synchronizing_count = 0;
        m_is_synchronize_error = m_is_synchronized = m_is_dirty = false;
        m_body = null;
        if (m_is_registered)
            HTTPQueue.OnConnectionSuccess.RemoveListener(m_OnServerConnection_cache);
        m_is_registered = false;
    }

    protected override void OnDisabled() => Reset();
}
