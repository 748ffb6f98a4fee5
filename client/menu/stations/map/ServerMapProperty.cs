using Tavrin.Client.Menu;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>Settings of the map. The server's table of properties changes them without an update.</summary>
public sealed class ServerMapProperty
{
    public static class ID
    {
        public const int Level0 = 1,
            Latitude = 5,
            Longitude = 6,
            StartTime = 7,
            EndTime = 8,
            Latitude_Min = 9,
            ThinningRange = 14,
            Zoom = 15,
            NearestSymbolRange = 16;
    }

    /// <summary>Zoom values of the levels; each is larger than the one before.</summary>
    public List<int> ZoomRange { get; set; } = [7, 9, 11, 13];

    /// <summary>How far the middle of the view may go: south, north, west, east.</summary>
    public List<int> MoveRange { get; set; } = [-840000000, 840000000, -1750000000, 1750000000];

    /// <summary>Metres between places when the map shows only some of them.</summary>
    public int ThinningRange { get; set; } = 10000;

    /// <summary>Metres; -1 = however far.</summary>
    public int NearestSymbolRange { get; set; } = -1;
    public string BaseUrl { get; set; } = HTTPQueue.UgcUrl;

    public ServerMapProperty()
    {
        for (int i = 0; i < 4; i++)
        {
            ZoomRange[i] = Find(ID.Level0 + i)?.propertyValue ?? ZoomRange[i];
            MoveRange[i] = Find(ID.Latitude_Min + i)?.propertyValue ?? MoveRange[i];
        }
        if (Find(ID.ThinningRange) is { propertyValue: > 0 } thinning)
            ThinningRange = thinning.propertyValue;
        if (Find(ID.NearestSymbolRange) is { propertyValue: > 0 } nearest)
            NearestSymbolRange = nearest.propertyValue;
    }

    private static UgcPropertyMaster? Find(int id) => MasterDataHolder.MasterDataUgcProperty?.GetData(id);

    public static void InitialLocation(ref int initial_latitude, ref int initial_longitude) =>
        (initial_latitude, initial_longitude) = (
            Find(ID.Latitude)?.propertyValue ?? initial_latitude,
            Find(ID.Longitude)?.propertyValue ?? initial_longitude
        );

    public static void InitialZoom(ref int initial_zoom) => initial_zoom = Find(ID.Zoom)?.propertyValue ?? initial_zoom;

    /// <summary>The map has its other music.</summary>
    public static bool IsEventTime()
    {
        if (DataAsset.Get<UgcStationDataStampRally>().IsAvailable())
            return true;
        long now = TimeUtility.GetNowUnixTime();
        return Find(ID.StartTime) is { propertyValue: not 0 } start
            && now >= start.propertyValue
            && Find(ID.EndTime) is { propertyValue: not 0 } end
            && end.propertyValue >= now;
    }
}
