using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>The device's settings and the small things that screens remember. Setters change memory; <see cref="Save"/> keeps the
/// change.</summary>
public sealed partial class LocalData
{
    public const string FILENAME = "f640808d56ede0348aae435f4d9b7410";
    private const int FORMAT_VERSION = 1;

    private static readonly LocalFileWriter s_writer = new(() => FileIO.CreateFilePath(OwnFile));
    private static LocalData? s_instance;

    private static string OwnFile => AccountRecord.NoteFile(FILENAME);

    /// <summary>None before it was loaded or created.</summary>
    public static LocalData? GetInstance() => s_instance;

    public static bool IsLoaded() => s_instance is not null;

    public static bool Exists() => FileIO.IsExistFile(OwnFile);

    public static void Delete() => FileIO.DeleteFile(OwnFile);

    internal static void Forget() => s_instance = null;

    /// <summary>A fresh record for a new racer, who never sees the one-time notice about the promotion race's voice. The device's
    /// settings stay, also on another server.</summary>
    public static void Create()
    {
        LocalData device = s_instance ?? Read(FileIO.ReadFileString(FILENAME), new LocalData()) ?? new LocalData();
        s_instance = new LocalData
        {
            m_format_version = FORMAT_VERSION,
            m_is_promotion_race_voice = true,
            m_is_play_sound = device.m_is_play_sound,
            m_bgm_volume = device.m_bgm_volume,
            m_se_volume = device.m_se_volume,
            m_voice_volume = device.m_voice_volume,
            m_voice_type = device.m_voice_type,
            m_resolution_height = device.m_resolution_height,
            m_notification_push = device.m_notification_push,
            m_notification_race = device.m_notification_race,
            m_notification_stamina = device.m_notification_stamina,
            m_is_asked_notification_permission = device.m_is_asked_notification_permission,
            m_review_log = device.m_review_log,
            m_is_course_out_event = device.m_is_course_out_event,
            m_is_laser_effect_enable = device.m_is_laser_effect_enable,
            m_is_auto_open_advice_dialog = device.m_is_auto_open_advice_dialog,
        };
        Save();
    }

    public static void Load() => Take(FileIO.ReadFileString(OwnFile));

    /// <summary>Reads on another thread; the record stands when the operation is done.</summary>
    public static Operation<LocalData> LoadAsync()
    {
        var loading = new LoadOperation();
        Operation<string> reading = App.Current.Background.Run(static () => FileIO.ReadFileString(OwnFile));
        reading.Completed += () =>
        {
            Take(reading.Result ?? "");
            loading.Finish(s_instance!);
        };
        return loading;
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
