using System.Text.Json;
using Tavrin.Client.Core;
using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>
/// The credential with which this device logs in, kept in two protected copies. A lost or damaged copy is restored from the other.
/// </summary>
public sealed class AccountRecord
{
    public const string FILENAME = "2220ca1e74be1fd46b1d29472cc53f60";
    public const string FILENAME_BAK_SUFFIX = "_bak";
    public const string SHARED_PREFERENCE_NAME = "account";
    private const string BACKUP = FILENAME + FILENAME_BAK_SUFFIX;

    [JsonField] private uint id;
    [JsonField] private string password = "";
    [JsonField] private long contact_id;

    public uint ID { get => id; set => id = value; }
    public string Password { get => password; set => password = value; }
    /// <summary>The number that the player sees and quotes.</summary>
    public long ContactID { get => contact_id; set => contact_id = value; }

    public static bool IsLoading { get; private set; }

    public static bool Exists() => HasCopy(FILENAME) || HasCopy(BACKUP);

    /// <summary>An empty record when nothing readable is stored.</summary>
    public static AccountRecord Load() => Restore() ?? new AccountRecord();

    public static void LoadAndSetToHTTPQueueAsync()
    {
        IsLoading = true;
        try { HTTPQueue.SetAccountRecord(Restore()); }
        finally { IsLoading = false; }
    }

    /// <summary>True when at least one copy can be read back.</summary>
    public static bool Save(AccountRecord record)
    {
        string text = Json.Write(record);
        bool main = WriteCopy(FILENAME, text), backup = WriteCopy(BACKUP, text);
        return main || backup;
    }

    public static bool OverWrite(AccountRecord record) => Save(record);

    public static void Clear()
    {
        foreach (string copy in (string[])[FILENAME, BACKUP])
        {
            FileIO.DeleteFile(copy);
            AndroidPluginBridge.Bridge?.DeleteSharedPreferences(StoreOf(copy), copy);
        }
        HTTPQueue.SetAccountRecord(null);
    }

    private static AccountRecord? Restore()
    {
        if (Parse(ReadCopy(FILENAME)) is { } main)
        {
            if (!HasCopy(BACKUP)) WriteCopy(BACKUP, Json.Write(main));
            return main;
        }
        if (Parse(ReadCopy(BACKUP)) is not { } backup) return null;
        WriteCopy(FILENAME, Json.Write(backup));
        return backup;
    }

    private static AccountRecord? Parse(string text)
    {
        try { return Json.Read<AccountRecord>(text) is { id: not 0 } record ? record : null; }
        catch (JsonException) { return null; }
    }

    private static string StoreOf(string copy) => copy.EndsWith(FILENAME_BAK_SUFFIX, StringComparison.Ordinal) ? SHARED_PREFERENCE_NAME + FILENAME_BAK_SUFFIX : SHARED_PREFERENCE_NAME;
    private static bool HasCopy(string copy) => AndroidPluginBridge.Bridge?.ExistsSharedPreferences(StoreOf(copy), copy) ?? false;

    // Plain text comes from older versions; the next save protects it.
    private static string ReadCopy(string copy)
    {
        if (!HasCopy(copy)) return "";
        string stored = AndroidPluginBridge.Bridge!.ReadSharedPreferences(StoreOf(copy), copy);
        return stored.StartsWith('{') ? stored : InstallationKey.Unprotect(stored);
    }

    private static bool WriteCopy(string copy, string text)
    {
        AndroidPluginBridge.Bridge?.WriteSharedPreferences(StoreOf(copy), copy, InstallationKey.Protect(text));
        FileIO.WriteFileString(copy, Guid.NewGuid().ToString());
        return ReadCopy(copy) == text;
    }
}
