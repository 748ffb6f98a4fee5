/*
 * Holds the data steps of the entrance scene's state machine: user data, present check, tables and
 * catalogue, asset bundles, sound banks and the change to the next scene. The steps hand over
 * through m_state; the Update methods are made to be called repeatedly, returning early while
 * their work is unfinished and moving the state on once it is done. Players with an introduction
 * race still open skip the downloads. Failures are reported through ExceptionBoardHolder and park
 * the state at Nop.
 */
namespace Tavrin.Client.Menu;

public sealed partial class EntranceScene
{
    private const string TAG_LEVEL = "Udemae";

    /// <summary>One sound bank of a bundle on its way.</summary>
    private readonly record struct SoundAssetBundleRequest(
        AssetBundleFileRequest<SoundManifest>? request,
        AssetBundleDescription.SoundFileDescription description
    );

    private readonly AssetBundleBackDownloadProcedure m_asset_bundle_bg_download = DataAsset.Get<AssetBundleBackDownloadProcedure>();
    /// <summary>
    /// Filled by ApplyNotification and polled by UpdateSounds.
    /// </summary>
    private readonly List<SoundAssetBundleRequest> m_sound_asset_bundle_requests = [];
    private AssetBundleCache.DownloadAllProcedure? m_download_assets_procedure;
    private Routine? m_download_asset_index_coroutine;
    /// <summary>
    /// The first flag marks a background download taken over in BeginUserData; the second keeps
    /// UpdateCatalogue from opening the download dialog again on its next call.
    /// </summary>
    private bool m_is_asset_bundle_bg_downloading,
        m_is_asked;

    /// <summary>The first races bring their own things.</summary>
    private bool isDataDownloadSkip() =>
        m_user_info.HasBody
        && m_user_info.Body.notClearTutorialIdList is { } open
        && (open.Contains(Definitions.Tutorial.RACE_INTRODUCTION_1) || open.Contains(Definitions.Tutorial.RACE_INTRODUCTION_2));

    /// <summary>
    /// True while either introduction race is in the list of uncleared tutorials. Without a user
    /// body or a list it is false, and the normal downloads run.
    /// </summary>
    public bool needsTransitRacerCreateScene() => isDataDownloadSkip();

    private void BeginUserData()
    {
        // Noted before Delegate hands over the procedure, because UpdateCatalogue later uses it to
        // choose between carrying on with that procedure and generating a new one.
        m_is_asset_bundle_bg_downloading = m_asset_bundle_bg_download.IsInProgress;
        m_download_assets_procedure = m_asset_bundle_bg_download.Delegate();
        UserDataHolder.ResetAll();
        m_user_info.Synchronize(static call => call.IsForceBackToTitleOnError = true);
        m_user_info.InitializeRoomNo();
        m_http_connection = null;
        m_state = State.SyncUserData;
    }

    private void TakeUserData()
    {
        CacheDataUserName name = CacheDataHolder.UserName;
        // Saves only when nothing is cached or the name differs, which spares a write on other
        // starts.
        if (!name.IsCached() || name.UserName != m_user_info.Body.name)
        {
            name.UserName = m_user_info.Body.name;
            name.Save();
        }
        m_notification.SetTag(TAG_LEVEL, m_user_info.Body.level.ToString());
        m_http_connection = sendPresentCheckRequest();
        m_state = State.WaitPresentCheck;
    }

    private void BeginMasterData()
    {
        m_http_connection = null;
        if (isDataDownloadSkip())
        {
            m_state = State.LoadCacheDataWait;
            return;
        }
        // The catalogue comes from another place and needn't wait for the tables.
        m_download_asset_index_coroutine = StartRoutine(m_asset_bundle_cache.DownloadLatestAssetBundleInfo());
        m_master_data_cache.Synchronize();
        m_state = State.SyncMasterData;
    }

    private void UpdateCatalogue()
    {
        // Only a routine still running holds this step; a null one counts as over.
        if (m_download_asset_index_coroutine is { IsOver: false })
            return;
        ShowLoading(false);
        // && binds before ||: the step waits once the player has been asked, or when a download
        // taken over has an error on display.
        if (m_is_asked || m_is_asset_bundle_bg_downloading && Display is { IsError: true })
            return;
        if (m_is_asset_bundle_bg_downloading)
        {
            onStartAssetBundleDownload();
            return;
        }
        // Four outcomes: null reports an error and stops, no manifests means nothing to fetch, a
        // procedure that needn't be asked about starts at once, and otherwise the dialog decides.
        // The state stays as it is while the dialog is open; its callbacks lead on.
        m_download_assets_procedure = m_asset_bundle_cache.GenerateDownloadAllProcedure();
        if (m_download_assets_procedure is null)
        {
            if (!ExceptionBoardHolder.HasError)
                ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.AssetBundleDownloadError);
            m_state = State.Nop;
        }
        else if (m_download_assets_procedure.manifests.Count == 0)
            m_state = State.LoadCacheDataWait;
        else if (!m_download_assets_procedure.HasToBeAsked)
            onStartAssetBundleDownload();
        else
        {
            m_is_asked = true;
            EntranceDialog.InstantiateDownloadAssetBundleDialog(
                onStartAssetBundleDownload,
                BackToTitle,
                m_download_assets_procedure.TotalCompressedSize,
                DialogParent
            );
        }
    }

    private void onStartAssetBundleDownload()
    {
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Tutrial);
        m_asset_bundle_cache.StartDownloadAllProcedure(m_download_assets_procedure!);
        m_state = State.LoadAssetBundleWait;
    }

    private void UpdateDownload()
    {
        m_download_assets_procedure = m_asset_bundle_cache.UpdateDownloadAllProcedure(m_download_assets_procedure);
        // Null counts as finished, just like a complete procedure.
        if (m_download_assets_procedure is not { IsComplete: false })
            m_state = State.LoadCacheDataWait;
    }

    private void ApplyNotification()
    {
        // Only a stored false switches notifications off; with no local data they are activated.
        if (LocalData.GetInstance() is { NotificationPush: false })
            m_notification.DeactivatePushNotification();
        else
            m_notification.ActivatePushNotification();
        if (LocalData.GetInstance() is { NotificationRace: false })
            m_notification.DeactivateRaceNotification();
        else
            m_notification.ActivateRaceNotification();
        if (isDataDownloadSkip())
        {
            // transitNextScene sets no state itself, so the machine is parked first.
            m_state = State.Nop;
            transitNextScene();
            return;
        }
        foreach (AssetBundleDescription.SoundFileDescription description in m_asset_bundle_cache.GetSoundFileDescriptions())
            m_sound_asset_bundle_requests.Add(
                new(
                    m_scene_object.LoadFromAssetBundle<SoundManifest>(
                        m_asset_bundle_cache.GetAssetBundlePath(description.bundle_name) ?? "",
                        description.manifest_name
                    ),
                    description
                )
            );
        ShowLoading(true);
        m_state = State.AddAssetBundleSound;
    }

    private void UpdateSounds()
    {
        // The first unfinished request ends the call until the next one, and a failed or null
        // request stops the whole step. With banks done, running and failed in that order, the
        // failure is reported only after the second has finished. The loop below thus runs only
        // when each request has succeeded, which is what request! relies on.
        foreach (SoundAssetBundleRequest sound in m_sound_asset_bundle_requests)
        {
            if (sound.request is { is_completed: false })
                return;
            if (sound.request is { is_error: false })
                continue;
            if (!ExceptionBoardHolder.HasError)
                ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.AssetBundleDownloadError);
            m_state = State.Nop;
            return;
        }
        foreach (SoundAssetBundleRequest sound in m_sound_asset_bundle_requests)
            SoundStock.AddSoundDescription(sound.request!.asset);
        ShowLoading(false);
        m_state = State.Nop;
        transitNextScene();
    }

    /// <summary>
    /// The order of the checks decides: an error blocks the change, then an open introduction race
    /// leads to racer creation, then a missing user name to its own scenes, and only then does
    /// m_next_scene apply. The film branch passes this method as its callback, so the checks would
    /// run again afterwards; IsPlaybackForSPMovie returns false, so that branch isn't taken.
    /// </summary>
    private void transitNextScene()
    {
        if (ExceptionBoardHolder.HasError)
            return; // leads to the title by itself
        if (isDataDownloadSkip())
            Fade(SceneID.RacerCreateWindow, null, MenuRaceSelectManager.RaceType.TutorialBattle);
        else if (m_user_info.HasBody && m_user_info.Body.notClearTutorialIdList?.Contains(Definitions.Tutorial.UPDATE_USER_NAME) == true)
        {
            if (m_next_scene != SceneID.SelectKit)
                MenuRacerCreate.ChangeScene();
            else
            {
                UserDataHolder.MachineList.Synchronize();
                MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.RacerCreateSelectKit, 0);
            }
        }
        else if (MovieAPI.IsPlaybackForSPMovie())
            MovieAPI.PlaySPMovie(transitNextScene);
        else
            Fade(m_next_scene, new MenuRaceSelectManageScene.Opening { Type = MenuRaceSelectManager.RaceType.Boot });
    }
}
