/*
 * Owns one instance of each device cache and runs the steps that concern them together: loading,
 * asking whether loading is still under way, and discarding. Load is a coroutine that starts the
 * reads and then waits for them one by one. CacheDataHolder is a static shortcut that looks up the
 * stock and hands out its caches, so its properties need the asset to be available through
 * DataAsset.Get.
 */
using System.Collections;

namespace Tavrin.Client.GameData;

/// <summary>One of every device cache; loaded at the start, thrown away when another account moves in.</summary>
public sealed class CacheDataStock : DataAsset
{
    public CacheDataReminder Reminder { get; } = new();
    public CacheDataVersion Version { get; } = new();
    public CacheDataUserName UserName { get; } = new();
    public CacheDataCourseEditBackup CourseEditBackup { get; } = new();
    public CacheDataCourseEditNew CourseEditNew { get; } = new();
    public CacheDataNotificationDialogHistory NotificationDialogHistory { get; } = new();
    public CacheDataWorld World { get; } = new();
    public CacheDataChatConfirmed ChatConfirmed { get; } = new();
    public CacheDataIDForWebViewCache IDForWebViewCache { get; } = new();
    public CacheDataBestMachine BestMachine { get; } = new();
    public CacheDataBestMachineUgc BestMachineUgc { get; } = new();
    public CacheDataUgcVisitedStationHistory UgcVisitedStationHistory { get; } = new();
    public CacheDataUgcStationNoticeEvent UgcStationNoticeEvent { get; } = new();
    public CacheDataStampRally StampRally { get; } = new();
    public CacheDataUgcChallenge UgcChallenge { get; } = new();

    /// <summary>
    /// Load, IsLoading and Discard work from this list, so a new cache needs an entry here besides
    /// its property; otherwise it is neither read at the start nor emptied on an account change.
    /// The array is built anew on each access, but the caches in it are the same objects.
    /// </summary>
    private CacheDataBase[] All =>
        [
            Reminder,
            Version,
            UserName,
            CourseEditBackup,
            CourseEditNew,
            NotificationDialogHistory,
            World,
            ChatConfirmed,
            IDForWebViewCache,
            BestMachine,
            BestMachineUgc,
            UgcVisitedStationHistory,
            UgcStationNoticeEvent,
            StampRally,
            UgcChallenge,
        ];

    /// <summary>Reads all caches side by side; a damaged one starts empty.</summary>
    public IEnumerator Load()
    {
        // Building the array calls Load on each cache before the first yield; a lazy query would
        // start each read only after the one before had ended. OfType leaves out a null result,
        // which gives nothing to wait for.
        Operation<bool>[] loads = [.. All.Select(cache => cache.Load()).OfType<Operation<bool>>()];
        foreach (Operation<bool> load in loads)
            yield return load;
    }

    public bool IsLoading() => Array.Exists(All, cache => cache.IsLoading());

    /// <summary>What was the racer's; the versions are the server's.</summary>
    public void Discard()
    {
        // Calls each cache's own Discard, so the best machine caches also delete their parts files
        // here.
        foreach (CacheDataBase cache in All)
            if (cache != Version)
                cache.Discard();
    }
}

/// <summary>Access to the device caches from everywhere.</summary>
public static class CacheDataHolder
{
    /// <summary>
    /// Looked up on each access instead of being held in a field, so the holder keeps no reference
    /// of its own.
    /// </summary>
    public static CacheDataStock Stock => DataAsset.Get<CacheDataStock>();
    public static CacheDataReminder Reminder => Stock.Reminder;
    public static CacheDataVersion Version => Stock.Version;
    public static CacheDataUserName UserName => Stock.UserName;
    public static CacheDataCourseEditBackup CourseEditBackup => Stock.CourseEditBackup;
    public static CacheDataCourseEditNew CourseEditNew => Stock.CourseEditNew;
    public static CacheDataNotificationDialogHistory NotificationDialogHistory => Stock.NotificationDialogHistory;
    public static CacheDataWorld Wolrd => Stock.World;
    public static CacheDataChatConfirmed ChatConfirmed => Stock.ChatConfirmed;
    public static CacheDataIDForWebViewCache IDForWebViewCache => Stock.IDForWebViewCache;
    public static CacheDataBestMachine BestMachine => Stock.BestMachine;
    public static CacheDataBestMachineUgc BestMachineUgc => Stock.BestMachineUgc;
    public static CacheDataUgcVisitedStationHistory UgcVisitedStationHistory => Stock.UgcVisitedStationHistory;
    public static CacheDataUgcStationNoticeEvent UgcStationNoticeEvent => Stock.UgcStationNoticeEvent;
    public static CacheDataStampRally StampRally => Stock.StampRally;
    public static CacheDataUgcChallenge UgcChallenge => Stock.UgcChallenge;
}
