/*
 * Holds what the client knows of a place on the map and remembers it for a limited time. A
 * SymbolData starts with its number alone, gets its row and coordinates from SetSymbolEntityData
 * and its document and pictures from SetS3SymbolData, and can be filled again in place, so whoever
 * holds it sees the new values. SymbolDataCache keeps these objects by number, gives out through
 * Get only those whose CacheTime hasn't passed, and drops old ones there or in Optimize.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.MapObject;

/// <summary>A place on the map: its row, its document once that came, and the pictures that stand for it.</summary>
public sealed class SymbolData(int id = 0)
{
    public int ID { get; } = id;

    /// <summary>Until then it needn't be fetched again.</summary>
    public long CacheTime { get; private set; }
    public SymbolIconCatalog.IconData? SymbolStandIcon { get; private set; }
    public SymbolIconCatalog.IconData? SymbolPinIcon { get; private set; }
    public SymbolIconCatalog.IconData? SymbolSubIcon { get; private set; }
    public SymbolIconCatalog.PopularityData? PopularityIcon { get; private set; }
    public Vector2d Location { get; private set; }
    public UgcSymbolMaster? Entity { get; private set; }
    public UgcS3Symbol? S3SymbolData { get; private set; }
    public bool IsOfficialSymbol { get; private set; }

    public double Latitude => Location.X;
    public double Longitude => Location.Y;
    public string Name => S3SymbolData?.stationName ?? "";
    public bool IsRequesting => S3SymbolData is null;
    public bool IsValidCache => CacheTime >= TimeUtility.GetNowUnixTime();
    /// <summary>
    /// A place whose document hasn't come counts as empty too; IsRequesting tells the two apart.
    /// </summary>
    public bool IsEmptySymbol => S3SymbolData is null or { stationId: 0 };

    public SymbolData SetSymbolEntityData(UgcSymbolMaster entity)
    {
        Entity = entity;
        IsOfficialSymbol = GeoCodeUtility.IsOfficialSymbol(entity);
        Location = GeoCodeUtility.ConvertCoordInt2Vector2d(entity.latitude, entity.longitude);
        return this;
    }

    public SymbolData SetS3SymbolData(UgcS3Symbol symbol_data, SymbolIconCatalog? icons)
    {
        S3SymbolData = symbol_data;
        SymbolIconCatalog.IconData? stand = null,
            sub = null,
            pin = null;
        // Without a catalogue all four pictures become null, so none from an earlier document is
        // left.
        icons?.GetSymbolIconData(symbol_data.symbolIconId, out stand, out sub, out pin);
        (SymbolStandIcon, SymbolSubIcon, SymbolPinIcon, PopularityIcon) = (
            stand,
            sub,
            pin,
            icons?.GetPopularityIconData(symbol_data.activeCount)
        );
        return this;
    }

    public SymbolData SetCacheLifetime(int lifetime)
    {
        CacheTime = TimeUtility.GetNowUnixTime() + lifetime;
        return this;
    }
}

/// <summary>Places by number, each for a while.</summary>
public sealed class SymbolDataCache(int cache_time)
{
    private readonly Dictionary<int, SymbolData> m_cache_data = new(32);
    private long m_next_optimize_time = TimeUtility.GetNowUnixTime() + cache_time;

    public bool Get(int id, out SymbolData? data)
    {
        if (!m_cache_data.TryGetValue(id, out data))
            return false;
        if (data.IsValidCache)
            return true;
        m_cache_data.Remove(id);
        data = null;
        return false;
    }

    /// <summary>
    /// Gives out an expired entry as well and leaves it in, so that a new document can go into the
    /// same object.
    /// </summary>
    public SymbolData? GetIgnoreCacheTime(int id) => m_cache_data.GetValueOrDefault(id);

    public void ResetCacheTime(SymbolData? data) => data?.SetCacheLifetime(cache_time);

    /// <summary>
    /// An entry already there under that ID stays, with its old lifetime; whoever refills it has to
    /// call ResetCacheTime.
    /// </summary>
    public void Register(SymbolData data)
    {
        if (m_cache_data.TryAdd(data.ID, data))
            ResetCacheTime(data);
    }

    public void Unregister(int id) => m_cache_data.Remove(id);

    public void Clear() => m_cache_data.Clear();

    /// <summary>
    /// Sweeps at most once per cache_time: with 600 and a sweep at 1000, calls before 1600 return
    /// at once.
    /// </summary>
    public void Optimize()
    {
        long now = TimeUtility.GetNowUnixTime();
        if (now < m_next_optimize_time)
            return;
        // The numbers are copied first, so that nothing is removed while the query still reads the
        // dictionary.
        foreach (int id in m_cache_data.Where(one => one.Value.CacheTime <= now).Select(static one => one.Key).ToArray())
            m_cache_data.Remove(id);
        m_next_optimize_time = now + cache_time;
    }
}
