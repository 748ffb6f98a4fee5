/*
 * Runs, as coroutines, the steps that lead to a session: master tables, then the catalogue of
 * bundles, then an account. LogIn finishes one step before it begins the next, and looks at the
 * record held by HTTPQueue to choose between logging in and Create, which asks the server for a
 * new account. StartAnew clears AccountRecord and then goes the same way.
 */
using System.Collections;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Shell;

/// <summary>Brings a run of development to where screens have their data: all tables, the catalogue of bundles, a session.</summary>
public static class DebugAccount
{
    /// <summary>Makes an account when this device has none.</summary>
    public static IEnumerator LogIn()
    {
        // Held across the yields: it is disposed when the routine ends, at the early exit too.
        using var cover = new TouchCoverScope(SceneID.DebugLauncher);
        MasterDataCache tables = DataAsset.Get<MasterDataCache>();
        tables.Synchronize();
        // Failure ends the wait as well, or a failed load would hold the routine here for good.
        yield return new WaitUntil(() => tables.IsSychronized() || tables.HasFailed);
        yield return DataAsset.Get<AssetBundleCache>().DownloadLatestAssetBundleInfo();
        if (ErrorTransition.IsInProgress)
            yield break;

        HTTPConnection call = HTTPQueue.GetAccountRecord() is null ? Create() : HTTPQueue.LogIn(false);
        yield return new WaitUntil(() => call.IsComplete);
        UserDataHolder.SetDirtyAll();
    }

    /// <summary>
    /// Clear has run by the time the caller gets the routine, while the steps of LogIn wait until
    /// it is driven.
    /// </summary>
    public static IEnumerator StartAnew()
    {
        AccountRecord.Clear();
        return LogIn();
    }

    private static HTTPConnection Create()
    {
        HTTPConnection call = HTTPQueue.Enqueue(
            Api.UserCreate,
            new()
            {
                name = TextTable.GetText("TEXT_ID_DEFAULT_RACER_NAME"),
                regionId = RomData.RegionID,
                lang = RomData.Language,
                platform = RomData.PlatformID,
                platformUserId = RomData.UserIdentifierEachPlatform,
                platformVersion = RomData.OperationSystemVersion,
            }
        );
        call.OnSuccess.AddListener(made =>
        {
            if (made.Response is not ApiTavrinResponseUserCreate account)
                return;
            var record = new AccountRecord
            {
                ID = account.userId,
                Password = account.password,
                ContactID = account.contactId,
            };
            // HTTPQueue is handed the new record on condition that Save returned true.
            if (AccountRecord.Save(record))
                HTTPQueue.SetAccountRecord(record);
        });
        return call;
    }
}
