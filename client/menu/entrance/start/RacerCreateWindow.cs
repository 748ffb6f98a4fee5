/*
 * Takes a player without an account to the first race. OnInitialized either loads the account
 * record on the device or has onCreateRacer ask the server for one, and MoveIn then resets what is
 * kept locally. Both ways meet in initializeAssetBundleBackgroundDownload, which prepares the
 * download, asks where it has to and starts the race while the files come in. The optional handle
 * from the scene's arguments is given the contact id, or cancelled when the account can't be made
 * or saved.
 */
using System.Collections;
using Tavrin.Client.Corvane;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Makes the account of a new player, starts the download of everything and leads into the first race, which needs nothing of
/// it.</summary>
[SceneBehaviour]
public sealed class RacerCreateWindow : Component
{
    private readonly Notification m_notification = DataAsset.Get<Notification>();
    private readonly AssetBundleBackDownloadProcedure m_asset_bundle_bg_download_procedure =
        DataAsset.Get<AssetBundleBackDownloadProcedure>();
    private SceneObject m_scene_object = null!;
    private AssetBundleCache.DownloadAllProcedure? m_download_assets_procedure;
    private TouchCoverScope? m_touch_cover_scope;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject obj, object?[] args)
    {
        m_scene_object = obj;
        var handle = args.FirstOrDefault() as CorvaneWrapper.IHandle;
        // A record is there when an earlier visit got as far as saving it. It is used again,
        // without a second account and without the clearing in MoveIn.
        if (!AccountRecord.Exists())
        {
            onCreateRacer(handle);
            return;
        }
        var record = AccountRecord.Load();
        HTTPQueue.SetAccountRecord(record);
        handle?.Submit(record.ContactID.ToString());
        StartRoutine(initializeAssetBundleBackgroundDownload());
    }

    private void onCreateRacer(CorvaneWrapper.IHandle? handle)
    {
        // The default name only fills the gap until MenuRacerCreate asks for a real one. It is
        // passed on to MoveIn, so the local cache holds the same name as the server.
        var request = new ApiTavrinRequestUserCreate
        {
            name = TextTable.GetText("TEXT_ID_DEFAULT_RACER_NAME"),
            regionId = RomData.RegionID,
            lang = RomData.Language,
            platform = RomData.PlatformID,
            platformUserId = RomData.UserIdentifierEachPlatform,
            platformVersion = RomData.OperationSystemVersion,
            noticeToken = m_notification.Token,
            adId = RomData.AdvertisementId,
        };
        HTTPConnection call = m_scene_object.HTTPRequest(Api.UserCreate, request);
        call.IsForceBackToTitleOnError = true; // there is nothing to touch here
        call.OnError.AddListener(_ => handle?.Cancel());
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
            // Saving comes before everything else: without a record on the device the next visit
            // would make another account.
            if (AccountRecord.Save(record))
                MoveIn(record, request.name, handle);
            else
            {
                handle?.Cancel();
                ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.AccountDataOverWriteError);
            }
        });
    }

    private void MoveIn(AccountRecord record, string name, CorvaneWrapper.IHandle? handle)
    {
        handle?.Submit(record.ContactID.ToString(), on_finished: null);
        HTTPQueue.SetAccountRecord(record);
        // Has to come before the name is written below, or the new name would be discarded with
        // the rest. Likewise LocalData.Create must precede the important notice, whose shown flag
        // is kept there; EntranceScene reads it later and skips the page.
        CacheDataHolder.Stock.Discard(); // another racer's, if there was one
        m_notification.DiscardLocalNotification();
        LocalData.Create();
        CacheDataHolder.UserName.UserName = name;
        CacheDataHolder.UserName.Save();
        UserDataHolder.UserInfo.IsDayChanged = true;
        AttributionBridge.SendUserCreated(record.ID);
        AnalyticsBridge.SetUserId(record.ID.ToString());
        // The download is prepared only after the page has been closed.
        EntranceScene.OpenImportantNotice(() => StartRoutine(initializeAssetBundleBackgroundDownload()));
    }

    private IEnumerator initializeAssetBundleBackgroundDownload()
    {
        // Covers the screen only while the procedure initializes. Kept in a field so that
        // OnDestroyed can lift the cover if the scene goes in the meantime.
        m_touch_cover_scope = new TouchCoverScope(SceneID.RacerCreateWindow);
        yield return m_asset_bundle_bg_download_procedure.Initialize();
        m_touch_cover_scope.Dispose();
        m_download_assets_procedure = m_asset_bundle_bg_download_procedure.Generate();
        // Without a procedure there is nothing to download or to ask about, so neither answer is
        // run and the player sees the error.
        if (m_download_assets_procedure is null)
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
        else if (!m_download_assets_procedure.HasToBeAsked)
            onDownloadAgree();
        else
            EntranceDialog.InstantiateDownloadAssetBundleDialog(
                onDownloadAgree,
                onDownloadDisagree,
                m_download_assets_procedure.TotalCompressedSize,
                m_scene_object.SceneCanvas?.RectTransform
            );
    }

    private void onDownloadAgree()
    {
        // Both ways here come after the null check. Nothing waits for the download; the race
        // starts at once.
        m_asset_bundle_bg_download_procedure.StartDownload(m_download_assets_procedure!);
        StartTutorialBattle();
    }

    private void onDownloadDisagree()
    {
        // A no counts as "not now" in the first races, which run without the files. With user data
        // present, one of the two introductions still open is enough; with both cleared the player
        // goes back to the title.
        if (IsInFirstRaces)
            StartTutorialBattle();
        else
            m_scene_object.ChangeScene(SceneID.Title);
    }

    private static void StartTutorialBattle()
    {
        StandingPicture.Instance?.StandUntilFade(FaderScene.Dark);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.TutorialBattle);
    }

    /// <summary>Also before anything is known of the player.</summary>
    private static bool IsInFirstRaces =>
        UserDataHolder.UserInfo is not { HasBody: true, Body.notClearTutorialIdList: { } open }
        || open.Contains(Definitions.Tutorial.RACE_INTRODUCTION_1)
        || open.Contains(Definitions.Tutorial.RACE_INTRODUCTION_2);

    /// <summary>
    /// After an ordinary start the scope has been disposed of already, so Dispose must bear a
    /// second call.
    /// </summary>
    protected override void OnDestroyed() => m_touch_cover_scope?.Dispose();
}
