/*
 * Keeps a list of reminders in a file and hands them to the Android bridge. Initialize reads the
 * list and applies it; the Register methods only change the list, and nothing is scheduled on the
 * device until Apply runs. Apply cancels all it knows and schedules anew by the current settings,
 * so it can be called repeatedly. Unregister, in contrast, cancels on the device at once.
 */
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>Reminders that the device shows at a time: stamina is full, a race begins.</summary>
public sealed class LocalNotification
{
    /// <summary>
    /// Stored as a number in each saved item, so changing these values would give existing records
    /// another meaning.
    /// </summary>
    public enum NotificationType
    {
        Stamina = 0,
        Race = 1,
    }

    private const string FILE_PATH = "d5695f8117d8dbb703090b248d85ed90";
    private static string OwnFile => AccountRecord.NoteFile(FILE_PATH);

    public sealed class LocalNotificationRecord
    {
        public List<Item> m_items = [];

        public sealed class Item
        {
            public int id,
                type;
            public string message = "",
                title = "";
            public long trigger_at;
        }
    }

    private LocalNotificationRecord m_record = new();

    public IReadOnlyList<LocalNotificationRecord.Item> Items => m_record.m_items;

    public void Initialize()
    {
        // Content that can't be parsed, or that yields null, starts an empty list; other
        // exceptions pass through.
        try
        {
            m_record = Json.Read<LocalNotificationRecord>(FileIO.ReadFileString(OwnFile)) ?? new LocalNotificationRecord();
        }
        catch (JsonException)
        {
            m_record = new LocalNotificationRecord();
        }
        if (AndroidPluginBridge.Bridge is { } device && device.NeedRequestPermissionScheduleExactAlarm())
            NetworkDialogs.Current.ShowMessage(
                TextTable.GetText("TEXT_ID_ASK_REQUEST_PERMISSION_EXACT_ALARM"),
                device.RequestPermissionScheduleExactAlarm
            );
        // Runs right after the message is requested, not from its callback.
        Apply();
    }

    public void RegisterStamina(long time)
    {
        if (!IsAllowed(time))
            return;
        // There is one stamina reminder at most: a known one keeps its id and texts and only gets
        // the new time.
        if (m_record.m_items.Find(item => item.type == (int)NotificationType.Stamina) is { } known)
            known.trigger_at = time;
        else
            Add(NotificationType.Stamina, "GREASE", time);
    }

    public void RegisterRace(long time)
    {
        // Several races can wait side by side; the same time is entered only once.
        if (IsAllowed(time) && !m_record.m_items.Exists(item => item.type == (int)NotificationType.Race && item.trigger_at == time))
            Add(NotificationType.Race, "RACE", time);
    }

    public void Unregister(NotificationType type)
    {
        // Copied first, because the loop removes from the list it searches.
        foreach (LocalNotificationRecord.Item item in m_record.m_items.Where(item => item.type == (int)type).ToArray())
        {
            AndroidPluginBridge.Bridge?.CancelNotification(item.id);
            m_record.m_items.Remove(item);
        }
    }

    /// <summary>Another racer has moved in: the former one's reminders go.</summary>
    public void Discard()
    {
        Unregister(NotificationType.Stamina);
        Unregister(NotificationType.Race);
        Save();
    }

    /// <summary>Takes all reminders back and schedules those that are still wanted.</summary>
    public void Apply()
    {
        if (AndroidPluginBridge.Bridge is not { } device)
            return;
        long now = TimeUtility.GetNowUnixTime();
        var settings = LocalData.GetInstance();
        // Cancelling comes before the past races are dropped, since their ids are gone from the
        // list afterwards.
        foreach (LocalNotificationRecord.Item item in m_record.m_items)
            device.CancelNotification(item.id);
        m_record.m_items.RemoveAll(item => item.type == (int)NotificationType.Race && item.trigger_at < now);
        foreach (LocalNotificationRecord.Item item in m_record.m_items)
        {
            // Unwanted items are skipped but stay in the list, so a later Apply can schedule them
            // once the setting is on. Without settings neither stamina nor race is scheduled. A
            // stamina time that has passed is held back here, while past races have already been
            // removed above.
            bool is_wanted = (NotificationType)item.type switch
            {
                NotificationType.Stamina => settings?.NotificationStamina == true && item.trigger_at > now,
                NotificationType.Race => settings?.NotificationRace == true,
                _ => true,
            };
            if (is_wanted)
                device.RegisterNotification(
                    item.message,
                    item.title,
                    item.message,
                    item.trigger_at,
                    item.id,
                    flag: (NotificationType)item.type == NotificationType.Race
                );
        }
    }

    // Nothing is announced for the time after the service ends.
    private static bool IsAllowed(long time) => HTTPQueue.NoticeAt <= 0 || time < HTTPQueue.NoticeAt;

    private void Add(NotificationType type, string text, long time)
    {
        // The id must be unique, as the device cancels by it. The count alone isn't enough after a
        // removal: with ids 1 and 2 left, the count is 2, which is taken, so the new item gets 3.
        int id = m_record.m_items.Count;
        while (m_record.m_items.Exists(item => item.id == id))
            id++;
        // Title and message are looked up now and saved as finished text, so they stay in the
        // language of this moment.
        m_record.m_items.Add(
            new LocalNotificationRecord.Item
            {
                id = id,
                type = (int)type,
                trigger_at = time,
                title = TextTable.GetText($"TEXT_ID_NOTIFICATION_{text}_TITLE"),
                message = TextTable.GetText($"TEXT_ID_NOTIFICATION_{text}_MESSAGE"),
            }
        );
        Save();
    }

    private void Save() => FileIO.WriteFileString(OwnFile, Json.Write(m_record));
}
