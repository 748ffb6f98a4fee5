using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>
/// The credential with which this device logs in, kept in two protected copies. A lost or damaged copy is restored from the other.
/// Every server knows its own players, so each has a record of its own; the one without a name belongs to the server beside the game.
/// </summary>
public sealed class AccountRecord
{
    public const string FILENAME = "2220ca1e74be1fd46b1d29472cc53f60";
    public const string FILENAME_BAK_SUFFIX = "_bak";
    public const string SHARED_PREFERENCE_NAME = "account";
    private const string BACKUP = FILENAME + FILENAME_BAK_SUFFIX;

    private static string s_store = SHARED_PREFERENCE_NAME;
    private static Func<AccountRecord?>? s_find_lost;
    private static bool s_is_unknown;

    [field: JsonField("id")]
    public uint ID { get; set; }

    [field: JsonField("password")]
    public string Password { get; set; } = "";

    /// <summary>The number that the player sees and quotes.</summary>
    [field: JsonField("contact_id")]
    public long ContactID { get; set; }

    public static bool IsLoading { get; private set; }

    /// <param name="address">Of a server elsewhere; empty for the one beside the game.</param>
    /// <param name="find_lost">Asked once, when there is no record that anybody can read.</param>
    internal static void SetServer(string address, Func<AccountRecord?>? find_lost)
    {
        string name = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(address.TrimEnd('/').ToLowerInvariant())))[..16];
        s_store = address.Length == 0 ? SHARED_PREFERENCE_NAME : $"{SHARED_PREFERENCE_NAME}_{name}";
        s_find_lost = find_lost;
        s_is_unknown = false;
    }

    /// <summary>What the device notes of a racer lies beside its account, one file for each server.</summary>
    public static string NoteFile(string name) => name + s_store[SHARED_PREFERENCE_NAME.Length..];

    /// <summary>The server doesn't know the player, who wants a new racer there. The old record stays until that one is made.</summary>
    internal static void BeginAnew()
    {
        s_is_unknown = true;
        HTTPQueue.SetAccountRecord(null);
    }

    /// <summary>The server knows it, so it belongs to that server.</summary>
    internal static void KeepForServer(AccountRecord record)
    {
        if (!HasCopy(FILENAME) && !HasCopy(BACKUP))
            Save(record);
    }

    // A record from before there was one for each server may belong to any of them.
    private static bool IsFromElsewhere => s_store != SHARED_PREFERENCE_NAME && !HasCopy(FILENAME) && !HasCopy(BACKUP);

    public static bool Exists() =>
        !s_is_unknown
        && (HasCopy(FILENAME) || HasCopy(BACKUP) || IsFromElsewhere && InCommonStore(static () => HasCopy(FILENAME) || HasCopy(BACKUP)));

    /// <summary>An empty record when nothing readable is stored.</summary>
    public static AccountRecord Load() => Restore() ?? new AccountRecord();

    public static void LoadAndSetToHTTPQueueAsync()
    {
        IsLoading = true;
        try
        {
            HTTPQueue.SetAccountRecord(Restore());
        }
        finally
        {
            IsLoading = false;
        }
    }

    /// <summary>True when at least one copy can be read back.</summary>
    public static bool Save(AccountRecord record)
    {
        s_is_unknown = false;
        string text = Json.Write(record);
        bool main = WriteCopy(FILENAME, text),
            backup = WriteCopy(BACKUP, text);
        return main || backup;
    }

    public static bool OverWrite(AccountRecord record) => Save(record);

    public static void Clear()
    {
        s_find_lost = null; // whoever wants it gone doesn't want it back
        foreach (string copy in (string[])[FILENAME, BACKUP])
        {
            FileIO.DeleteFile(copy);
            AndroidPluginBridge.Bridge?.DeleteSharedPreferences(StoreOf(copy), copy);
        }
        HTTPQueue.SetAccountRecord(null);
    }

    private static AccountRecord? Restore()
    {
        if (s_is_unknown)
            return null;
        if (IsFromElsewhere)
            return InCommonStore(RestoreCopies);
        if (RestoreCopies() is { } found)
            return found;
        Func<AccountRecord?>? find_lost = s_find_lost;
        s_find_lost = null;
        if (find_lost?.Invoke() is not { } lost)
            return null;
        Save(lost);
        return lost;
    }

    private static T InCommonStore<T>(Func<T> read)
    {
        string own = s_store;
        s_store = SHARED_PREFERENCE_NAME;
        try
        {
            return read();
        }
        finally
        {
            s_store = own;
        }
    }

    private static AccountRecord? RestoreCopies()
    {
        if (Parse(ReadCopy(FILENAME)) is { } main)
        {
            if (!HasCopy(BACKUP))
                WriteCopy(BACKUP, Json.Write(main));
            return main;
        }
        if (Parse(ReadCopy(BACKUP)) is not { } backup)
            return null;
        WriteCopy(FILENAME, Json.Write(backup));
        return backup;
    }

    private static AccountRecord? Parse(string text)
    {
        try
        {
            return Json.Read<AccountRecord>(text) is { ID: not 0 } record ? record : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static string StoreOf(string copy) =>
        copy.EndsWith(FILENAME_BAK_SUFFIX, StringComparison.Ordinal) ? s_store + FILENAME_BAK_SUFFIX : s_store;

    private static bool HasCopy(string copy) => AndroidPluginBridge.Bridge?.ExistsSharedPreferences(StoreOf(copy), copy) ?? false;

    // Plain text comes from older versions; the next save protects it.
    private static string ReadCopy(string copy)
    {
        if (!HasCopy(copy))
            return "";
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
