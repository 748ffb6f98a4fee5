using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>
/// Keeps all tables of the game up to date: asks the server for its list of versions, fetches what differs, three ids a call,
/// and writes it to the device. One step a frame.
/// </summary>
public sealed partial class MasterDataCache : DataAsset
{
    public const int MAX_CONCURRENT_SYNCHRONIZE_COUNT = 3;

    /// <summary>The list of versions on the device; it is written after the last table.</summary>
    public const string CACHE_FILE_NAME = "1f8ee4030f1c50241b91b15c5d809ad9";

    private readonly Queue<MasterDataCall> m_sync_master_connection = new();
    private List<Task<bool>?> m_parse_tasks = [];
    private State m_current_state = State.Init;
    private VersionInfo m_local_cache_version_info = new();
    private VersionInfo m_latest_version_info = new();
    private MasterDataCall? m_version_request;
    private MasterDataCall? m_synchronize_request;
    private VersionInfoSaveRequester? m_version_info_write_requester;
    private int m_local_cache_task_count;

    public enum State
    {
        Init = 0,
        Wait = 1,
        DownloadVersion = 2,
        StartRequestData = 3,
        RequestData = 4,
        WaitLoadLocalCache = 5,
        SynchronizeData = 6,
        SaveCache = 7,
    }

    /// <summary>A list of versions, the server's or the device's.</summary>
    public sealed class VersionInfo
    {
        public List<Protocol.Records.VersionInfo> version = [];

        public VersionInfo() { }

        public VersionInfo(VersionInfo source) => version = [.. source.version];

        public Protocol.Records.VersionInfo? FindById(int id) => version.Find(entry => entry.id == id);
    }

    /// <summary>The list of versions is being read from the device.</summary>
    public bool IsLocalCacheLoading => m_local_cache_task_count > 0;

    /// <summary>The last synchronisation came to its end.</summary>
    public bool IsSychronized() => m_current_state == State.Wait;

    /// <summary>The last synchronisation was given up; whoever waits for its end should stop waiting.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Does nothing while a synchronisation runs.</summary>
    public void Synchronize()
    {
        if (m_current_state <= State.Wait)
        {
            HasFailed = false;
            m_current_state = State.DownloadVersion;
            m_version_request = MasterDataCall.Send(Api.ParameterVersion, request: null, download_url: "");
        }
    }

    /// <summary>No task when there is no list on the device.</summary>
    public Task<bool>? LoadLocalCacheVersion() => FileIO.IsExistFile(CACHE_FILE_NAME) ? LoadVersions() : null;

    /// <summary>Reads all tables from the device.</summary>
    public async Task<bool> LoadLocalCache()
    {
        foreach (Task<bool> loading in m_master_data.Select(table => table.Load()).OfType<Task<bool>>().ToList())
            await loading;
        return true;
    }

    /// <summary>Forgets all tables, also on the device.</summary>
    public void LocalCacheClear()
    {
        foreach (MasterDataBase table in m_master_data)
            table.Clear();
        FileIO.DeleteFile(CACHE_FILE_NAME);
    }

    public void Update()
    {
        switch (m_current_state)
        {
            case State.DownloadVersion:
                DownloadVersion();
                break;
            case State.StartRequestData:
                StartRequestData();
                break;
            case State.RequestData:
                RequestData();
                break;
            case State.WaitLoadLocalCache:
                WaitLoadLocalCache();
                break;
            case State.SynchronizeData:
                SynchronizeData();
                break;
            case State.SaveCache:
                SaveCache();
                break;
        }
    }

    protected override void OnDisabled()
    {
        m_current_state = State.Init;
        m_latest_version_info = new VersionInfo();
        m_local_cache_task_count = 0;
        m_version_request = m_synchronize_request = null;
        VersionInfoSaveRequester.Abort(ref m_version_info_write_requester);
    }

    private async Task<bool> LoadVersions()
    {
        m_local_cache_task_count++;
        try
        {
            string text = await App.Current.Background.Run(() => FileIO.ReadFileString(CACHE_FILE_NAME)) ?? "";
            Json.Overwrite(text, m_local_cache_version_info);
        }
        catch (Exception e)
        {
            Log.Warning("list of table versions on the device: " + e.Message); // fetched anew
            m_local_cache_version_info = new VersionInfo();
        }
        finally
        {
            m_local_cache_task_count = Math.Max(0, m_local_cache_task_count - 1);
        }
        return true;
    }

    private void DownloadVersion()
    {
        if (m_version_request is not { IsComplete: true } request)
            return;
        if (request.Response is not ApiTavrinResponseParameterVersion response)
        {
            m_version_request = null;
            GiveUp();
            return;
        }
        if (IsLocalCacheLoading)
            return;
        m_latest_version_info = new VersionInfo { version = response.version };
        RemoveUnlisted();
        RequestChanged();
        m_version_request = null;
        m_current_state = State.StartRequestData;
    }

    /// <summary>Bodies that the server no longer names.</summary>
    private void RemoveUnlisted()
    {
        foreach (MasterDataBase table in m_master_data)
        {
            foreach (int id in table.MASTER_DATA_ID ?? [])
            {
                if (m_latest_version_info.FindById(id) is null)
                    table.Remove(id);
            }
        }
    }

    /// <summary>An id with an address of its own goes alone, the others three by three; all in the order of the server's list.</summary>
    private void RequestChanged()
    {
        m_sync_master_connection.Clear();
        var batch = new List<int>(MAX_CONCURRENT_SYNCHRONIZE_COUNT);
        foreach (Protocol.Records.VersionInfo entry in m_latest_version_info.version.Where(NeedsFetch))
        {
            if (entry.url != "")
            {
                Enqueue(new ApiTavrinRequestParameterMaster { versionIdList = entry.id.ToString() }, entry.url);
                continue;
            }
            batch.Add(entry.id);
            if (batch.Count == MAX_CONCURRENT_SYNCHRONIZE_COUNT)
            {
                Enqueue(new ApiTavrinRequestParameterMaster { idList = [.. batch] });
                batch.Clear();
            }
        }
        if (batch.Count > 0)
        {
            Enqueue(new ApiTavrinRequestParameterMaster { idList = batch });
        }
    }

    private bool NeedsFetch(Protocol.Records.VersionInfo entry) =>
        m_local_cache_version_info.FindById(entry.id)?.version != entry.version
        || Array.Find(m_master_data, table => table.Contains(entry.id)) is not { } table
        || !table.IsCached()
        || table.GetVersion(entry.id) != entry.version;

    private void Enqueue(ApiTavrinRequestParameterMaster request, string url = "") =>
        m_sync_master_connection.Enqueue(MasterDataCall.Send(Api.ParameterMaster, request, url));

    private void StartRequestData()
    {
        m_current_state = m_sync_master_connection.TryDequeue(out m_synchronize_request) ? State.RequestData : State.Wait;
        if (m_current_state == State.Wait)
        {
            // The rows stay for the whole run. Moving them into the oldest generation takes a frame's time, in two steps:
            // better now, while the player waits anyway, than in the middle of the next screen.
            GC.Collect(1);
            GC.Collect(1);
        }
    }

    private void RequestData()
    {
        if (m_synchronize_request is not { IsComplete: true } request)
            return;
        if (request.Response is ApiTavrinResponseParameterMaster)
        {
            m_current_state = State.WaitLoadLocalCache;
        }
        else
        {
            GiveUp();
        }
    }

    private IEnumerable<Master> Received => ((ApiTavrinResponseParameterMaster)m_synchronize_request!.Response!).masterList;

    /// <summary>A table that is still being read from the device would replace what was just received.</summary>
    private void WaitLoadLocalCache()
    {
        if (Array.Exists(m_master_data, table => table.IsLoading()))
            return;
        m_parse_tasks =
        [
            .. from master in Received
            let latest = m_latest_version_info.FindById(master.id)
            where latest is not null
            from table in m_master_data
            where table.GetDataType() == master.type
            select table.Parse(master.id, latest.version, master.response),
        ];
        m_current_state = State.SynchronizeData;
    }

    private void SynchronizeData()
    {
        if (m_parse_tasks.Exists(task => task is { IsCompleted: false }))
            return;
        bool is_parsed = m_parse_tasks.TrueForAll(task => task is { IsCompletedSuccessfully: true } && task.GetAwaiter().GetResult());
        m_parse_tasks = [];
        if (is_parsed)
        {
            m_current_state = State.SaveCache;
            return;
        }
        GiveUp();
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
        m_sync_master_connection.Clear();
        VersionInfoSaveRequester.Abort(ref m_version_info_write_requester);
        Network.HTTPQueue.AbortForMasterRequest();
    }

    private void SaveCache()
    {
        foreach (string type in Received.Select(master => master.type).Distinct())
            Array.Find(m_master_data, table => table.GetDataType() == type)?.Save();
        m_version_info_write_requester ??= new VersionInfoSaveRequester(this);
        m_version_info_write_requester.ResetWaitTime();
        m_synchronize_request = null;
        m_current_state = State.StartRequestData;
    }

    private void GiveUp()
    {
        m_current_state = State.Init;
        HasFailed = true;
    }
}
