using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>The device's settings and the small things that screens remember. Setters change memory; <see cref="Save"/> keeps the
/// change.</summary>
public sealed partial class LocalData
{
    public const string FILENAME = "f640808d56ede0348aae435f4d9b7410";
    private const int FORMAT_VERSION = 1;

    private static readonly LocalFileWriter s_writer = new(() => FileIO.CreateFilePath(FILENAME));
    private static LocalData? s_instance;

    /// <summary>None before it was loaded or created.</summary>
    public static LocalData? GetInstance() => s_instance;
    public static bool IsLoaded() => s_instance is not null;
    public static bool Exists() => FileIO.IsExistFile(FILENAME);
    public static void Delete() => FileIO.DeleteFile(FILENAME);
    internal static void Forget() => s_instance = null;

    /// <summary>A fresh record. A new player never sees the one-time notice about the promotion race's voice.</summary>
    public static void Create()
    {
        s_instance = new LocalData { m_format_version = FORMAT_VERSION, m_is_promotion_race_voice = true };
        Save();
    }

    public static void Load() => Take(FileIO.ReadFileString(FILENAME));

    /// <summary>Reads on another thread; the record stands when the operation is done.</summary>
    public static Operation<LocalData> LoadAsync()
    {
        var loading = new LoadOperation();
        Operation<string> reading = App.Current.Background.Run(() => FileIO.ReadFileString(FILENAME));
        reading.Completed += () =>
        {
            Take(reading.Result ?? "");
            loading.Finish(s_instance!);
        };
        return loading;
    }

    public static void Save()
    {
        if (s_instance is not null) s_writer.Save(Json.Write(s_instance));
    }

    // Missing fields keep the defaults of a new record; a file that can't be read gives way to a fresh one.
    private static void Take(string text)
    {
        LocalData record = s_instance ?? new LocalData();
        try
        {
            if (text.Length > 0 && Json.Overwrite(text, record))
            {
                s_instance = record;
                return;
            }
        }
        catch (System.Text.Json.JsonException e) { FileIO.SendExceptionLog(e); }
        Create();
    }

    private sealed class LoadOperation : Operation<LocalData>
    {
        public void Finish(LocalData record) => Complete(record);
    }
}

/// <summary>The announcer of races.</summary>
public enum VoiceType : byte
{
    MC_ORVEK = 0,
    KV_HERALD = 1,
    FOR_TUTORIAL = 99,
}

/// <summary>What the player answered to the request for a review.</summary>
public sealed class ReviewLog
{
    public long last_displayed_date;
    public int last_selection;
    public int total_displayed_count;
    public int last_major_app_version;
}
