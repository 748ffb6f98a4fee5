using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>
/// Prepares stores, settings and local caches while the caution notice shows. A step that fails is reported and the next one runs:
/// what couldn't be read is asked of the server again.
/// </summary>
public sealed class BootObject : DataAsset
{
    /// <summary>All local data has been read.</summary>
    public bool IsDone { get; private set; }

    [BeforeFirstScene]
    internal static void InitOnLoad()
    {
        FileIO.Initialize();
        FileIO.SetSendExceptionLog(exception => Log.Warning("local file: " + exception.Message));
        RomData.RequestGetAdvertisementId();
        LocalData.Forget();
        MasterDataCache.HoldInput = static () => new TouchCoverScope(SceneID.Resident);
    }

    public void Boot() => CoroutineHelper.StartStaticCoroutine(Run());

    private IEnumerator Run()
    {
        if (AndroidPluginBridge.WaitInitializedTask is { } waiting)
            yield return waiting;
        Guard.Run(AccountRecord.LoadAndSetToHTTPQueueAsync, "loading the account");

        if (!LocalData.Exists())
            LocalData.Create();
        else
        {
            yield return LocalData.LoadAsync();
            ApplicationSettings.ApplyResolutionH(LocalData.GetInstance()!.ResolutionHeight);
        }
        SoundUtility.ApplyLocalDataVolume(LocalData.GetInstance());
        Guard.Run(AskNotificationPermission, "asking for notifications");

        yield return DataAsset.Get<AssetBundleCache>().LoadCached();
        yield return LoadMasterData();
        yield return DataAsset.Get<CacheDataStock>().Load();
        IsDone = true;
    }

    private static void AskNotificationPermission()
    {
        if (
            LocalData.GetInstance() is not { IsAskedNotificationPermission: false } settings
            || AndroidPluginBridge.Bridge is not { } device
        )
            return;
        if (!device.HasPostNotificationPermission())
            device.RequestPostNotificationPermission();
        settings.IsAskedNotificationPermission = true;
        LocalData.Save();
    }

    private static IEnumerator LoadMasterData()
    {
        MasterDataCache cache = DataAsset.Get<MasterDataCache>();
        // These go on between frames on this thread, so they can only be polled.
        foreach (Task<bool>? loading in (Task<bool>?[])[cache.LoadLocalCacheVersion(), cache.LoadLocalCache()])
            while (loading is { IsCompleted: false })
                yield return null;
    }
}
