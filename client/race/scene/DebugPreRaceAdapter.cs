using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>For development: keeps the record of a race as a file, and takes the displays away that lie over the race.</summary>
public static class DebugPreRaceAdapter
{
    private const string DATA_PATH = "/Data/RaceData/";

    /// <summary>Gives the race that is shown.</summary>
    public static Func<RaceResultRecord?>? OnRequestRaceData { get; set; }

    public static event Action? OnChangeVisibleInRaceHUD;

    public static bool IsVisibleInRaceHUD
    {
        get;
        set
        {
            field = value;
            OnChangeVisibleInRaceHUD?.Invoke();
        }
    } = true;

    /// <summary>Writes readable text into the temporary folder.</summary>
    public static bool SaveRaceData(RaceResultRecord? record, string file_name)
    {
        if (record is null)
            return false;
        string path = FileIO.TEMPORARY_CACHE_PATH + DATA_PATH + file_name;
        Files.WriteAllBytes(path, Json.WriteBytes(record));
        FileIO.ScanFile(path, mime_type: null);
        Log.Info("the race was saved as " + path);
        return true;
    }
}
