/*
 * Loads the official stations in two steps: Synchronize asks for the stations, and their answer
 * starts SynchronizeRaceWorldMap with the ids of their maps. Both requests go through Ask, which
 * counts the calls under way, notes errors and lets a call go only while NeedsSynchronize holds.
 * The data count as synchronized once the maps have come, so the readers should wait for
 * IsSynchronized.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Stations that the game itself runs: each is a map of the world, so the maps are fetched after the stations.</summary>
public sealed class UgcOfficialStationData : UserDataBase
{
    private ApiTavrinResponseUgcMapGetOfficialStations? m_official_stations;
    private ApiTavrinResponseRaceWorldMapListByMapIds? m_race_world_map_list_by_map_ids;
    private readonly List<int> m_requested_world_map_ids = [];
    private Action<HTTPConnection>? m_on_completed;
    private int m_synchronizing_count;
    private bool m_is_synchronized,
        m_is_dirty,
        m_is_synchronize_error;

    /// <summary>
    /// An empty answer stands in until the server's own is there, so that readers get an object and
    /// not null.
    /// </summary>
    public ApiTavrinResponseUgcMapGetOfficialStations OfficialStations => m_official_stations ??= new();
    public ApiTavrinResponseRaceWorldMapListByMapIds RaceWorldMapList => m_race_world_map_list_by_map_ids ??= new();

    public List<RaceWorldMap> GetUgcOfficialList() => RaceWorldMapList.worldMapList;

    public List<RaceWorldBuffEvent> GetWorldBuffEventList() => OfficialStations.worldBuffEventList;

    public override void Synchronize() => Synchronize(null);

    /// <summary>The callback runs when the maps were answered, a moment before they can be read.</summary>
    public void Synchronize(Action<HTTPConnection>? on_completed)
    {
        // Kept until the stations have come. If they fail, the maps aren't asked for and the
        // callback doesn't run.
        m_on_completed = on_completed;
        Ask(Api.UgcMapGetOfficialStations, request: null, stations =>
        {
            m_official_stations = stations;
            SynchronizeRaceWorldMap([.. stations.ugcOfficialList.Select(static one => one.worldMapId)], m_on_completed);
        });
    }

    public void SynchronizeRaceWorldMap(List<int>? map_ids, Action<HTTPConnection>? on_completed)
    {
        // The ids add up over the calls and all are sent each time, since the answer replaces the
        // former maps as a whole: after 1 and 2, a call with 3 sends 1, 2, 3.
        foreach (int id in map_ids ?? [])
            if (!m_requested_world_map_ids.Contains(id))
                m_requested_world_map_ids.Add(id);
        HTTPConnection call = Ask(Api.RaceWorldMapListByMapIds, new() { mapIds = [.. m_requested_world_map_ids] }, maps =>
        {
            m_race_world_map_list_by_map_ids = maps;
            // Set here and not after the stations: otherwise NeedsSynchronize would be false by
            // then and hold back the request for the maps.
            m_is_synchronized = true;
            m_is_dirty = false;
        });
        if (on_completed is not null)
            call.OnComplete.AddListener(on_completed);
    }

    private HTTPConnection Ask<TRequest, T>(Command<TRequest, T> command, TRequest? request, Action<T> received)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        m_is_synchronize_error = false;
        HTTPConnection call = HTTPQueue.Enqueue(command, request);
        call.OnSuccess.AddListener(done =>
        {
            if (done.Response is T answer)
                received(answer);
        });
        call.OnError.AddListener(_ => m_is_synchronize_error = true);
        call.OnComplete.AddListener(Finish);
        // A call that was dropped as needless must lower the count too, or IsSynchronizing would
        // stay true.
        call.OnIgnored.AddListener(Finish);
        call.SetConnectionCondition(NeedsSynchronize);
        m_synchronizing_count++;
        return call;
    }

    /// <summary>
    /// Reset sets the count to 0 even with calls under way; when they end, it must not fall to -1,
    /// which would read as synchronizing.
    /// </summary>
    private void Finish(HTTPConnection call) => m_synchronizing_count = Math.Max(0, m_synchronizing_count - 1);

    public override bool IsSynchronizing() => m_synchronizing_count != 0;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override long GetLastSyncDate() => m_race_world_map_list_by_map_ids?.responseHeader.date ?? 0;

    public override bool IsDirty() => m_is_dirty;

    /// <summary>
    /// IsSynchronized isn't touched: the old data stay readable until new ones replace them.
    /// </summary>
    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    public override void Reset() =>
        (m_is_synchronized, m_is_dirty, m_is_synchronize_error, m_official_stations, m_synchronizing_count) = (
            false,
            false,
            false,
            null,
            0
        );

    protected override void OnDisabled() => Reset();
}
