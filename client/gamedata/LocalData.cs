using System.Reflection;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The device's settings and the small things that screens remember.</summary>
public sealed partial class LocalData
{
    public const string FILENAME = "f640808d56ede0348aae435f4d9b7410";
    private const int FORMAT_VERSION = 1;

    private static readonly FieldInfo[] s_device_fields =
    [
        .. typeof(LocalData)
            .GetFields(BindingFlags.Instance | BindingFlags.NonPublic)
            .Where(static field => !field.IsDefined(typeof(OfRacerAttribute))),
    ];
    private static readonly LocalFileWriter s_writer = new(() => FileIO.CreateFilePath(OwnFile));
    private static LocalData? s_instance;

    private static string OwnFile => AccountRecord.NoteFile(FILENAME);

    /// <summary>None before it was loaded or created.</summary>
    public static LocalData? GetInstance() => s_instance;

    public static bool IsLoaded() => s_instance is not null;

    public static bool Exists() => FileIO.IsExistFile(OwnFile);

    public static void Delete() => s_writer.Delete();

    internal static void Forget() => s_instance = null;

    /// <summary>The record of another racer. What the player of this device has set, agreed to or seen stays, also on another
    /// server.</summary>
    public static void Create()
    {
        LocalData device = s_instance ?? Read(FileIO.ReadFileString(FILENAME), new LocalData()) ?? new LocalData();
        s_instance = new LocalData();
        foreach (FieldInfo field in s_device_fields)
            field.SetValue(s_instance, field.GetValue(device));
        s_instance.FormatVersion = FORMAT_VERSION;
        s_instance.IsPromotionRaceVoice = true; // the notice is for players from before the second announcer
        Save();
    }

    public static void Load() => Take(FileIO.ReadFileString(OwnFile));

    /// <summary>Reads on another thread; the record stands when the operation is done.</summary>
    public static Operation<LocalData> LoadAsync()
    {
        var loading = new LoadOperation();
        string path = FileIO.CreateFilePath(OwnFile);
        Operation<string> reading = App.Current.Background.Run(() => FileIO.ReadFileStringPath(path));
        reading.Completed += () =>
        {
            Take(reading.Result ?? "");
            loading.Finish(s_instance!);
        };
        return loading;
    }

    /// <summary>Sets something that has to be there at the next start, too.</summary>
    public static void Change(Action<LocalData> change)
    {
        if (s_instance is null)
            return;
        change(s_instance);
        Save();
    }

    public static void Save()
    {
        if (s_instance is not null)
            s_writer.Save(Json.Write(s_instance));
    }

    // Missing fields keep the defaults of a new record; a file that can't be read gives way to a fresh one.
    private static void Take(string text)
    {
        if (Read(text, s_instance ?? new LocalData()) is { } record)
            s_instance = record;
        else
            Create();
    }

    private static LocalData? Read(string text, LocalData record)
    {
        try
        {
            return text.Length > 0 && Json.Overwrite(text, record) ? record : null;
        }
        catch (System.Text.Json.JsonException e)
        {
            FileIO.SendExceptionLog(e);
            return null;
        }
    }

    /// <summary>A field that begins anew with another racer.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    private sealed class OfRacerAttribute : Attribute;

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

/// <summary>What a result comes to, in one window.</summary>
public sealed class ResultNote
{
    public string title = "";
    public string message = "";
    public List<SimpleItem> rewards = [];
}

/// <summary>What the player answered to the request for a review.</summary>
public sealed class ReviewLog
{
    public long last_displayed_date;
    public int last_selection;
    public int total_displayed_count;
    public int last_major_app_version;
}
