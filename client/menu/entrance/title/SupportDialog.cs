using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Help at the title, before any login: news, clearing and fetching of game data, contact, the player's id.</summary>
public sealed class SupportDialog : Component
{
    public enum ClearType
    {
        Partial,
        All,
    }

    public const string TEMPLATE_PATH = "Menu/Entrance/SupportDialog";
    private const float SECONDS_TO_RETRY = 0.5f;
    private const int MOST_TRIES = 6;

    [SceneData]
    private ButtonEx m_copy_key = null!;
    private readonly AssetBundleCache m_asset_cache = DataAsset.Get<AssetBundleCache>();
    private readonly AssetBundleStock m_asset_stock = DataAsset.Get<AssetBundleStock>();
    private readonly MasterDataCache m_master_data_cache = DataAsset.Get<MasterDataCache>();
    private DownloadProgressDisplay? m_download_progress_display;

    /// <summary>Who is new has no id yet.</summary>
    protected override void OnFirstFrame() => m_copy_key.IsInteractable = AccountRecord.Exists();

    private static TouchCoverScope Cover() => new(SceneID.Title);

    public void OnInformation() =>
        Start(Reach(static () => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.Information)));

    private void Start(IEnumerator action)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        StartRoutine(action);
    }

    /// <summary>Pages have no address before the list is there; who stands at the title may not have asked for it yet.</summary>
    private static IEnumerator Reach(Action open_page)
    {
        Operation<bool> addresses = HTTPQueue.RequestURL(HTTPURLGetter.OnMaintenanceDialogType.MessageBoxOnly, ignore_notice: true);
        using (Cover())
            yield return addresses;
        if (!ExceptionBoardHolder.HasError && addresses.Result)
            open_page();
    }

    public void OnCacheClear(int clear_type)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_CLEAR",
            "TEXT_ID_OK",
            () => StartRoutine(ClearCache((ClearType)clear_type)),
            "TEXT_ID_CANCEL",
            on_sub: null,
            parent: RectTransform
        );
        dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_SUPPORT_CACHE_CLEAR_CONFIRM", flag_center: true)));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
    }

    /// <summary>Account and settings stay.</summary>
    private IEnumerator ClearCache(ClearType clear_type)
    {
        using TouchCoverScope cover = Cover();
        while (m_master_data_cache.IsLocalCacheLoading)
            yield return null;
        m_master_data_cache.LocalCacheClear();
        WebView.ClearCache();
        for (int tries = 1; !TryClearFiles(clear_type); tries++)
        {
            if (tries == MOST_TRIES)
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_CLEAR_FAILED", flag_error_se: true);
                yield break;
            }
            yield return new WaitRealSeconds(SECONDS_TO_RETRY);
        }
        PlatformToast.Show(TextTable.GetText("TEXT_ID_UI_CLEARED"));
    }

    /// <summary>Another program may still hold a file.</summary>
    private bool TryClearFiles(ClearType clear_type)
    {
        try
        {
            CourseImageCreatorCache.ClearCacheAll();
            if (clear_type <= ClearType.Partial)
                return true;
            m_asset_stock.ClearCacheAll();
            return m_asset_stock.HasClearedCache();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            FileIO.SendExceptionLog(e);
            return false;
        }
    }

    public void OnDownloadAssetBundle() => Start(DownloadAll());

    private IEnumerator DownloadAll()
    {
        AssetMaintenanceChecker? checker;
        using (Cover())
        {
            Operation<bool> addresses = HTTPQueue.RequestURL(HTTPURLGetter.OnMaintenanceDialogType.MessageBoxOnly);
            yield return addresses;
            if (ExceptionBoardHolder.HasError || !addresses.Result)
                yield break;
            checker = AssetMaintenanceChecker.Request(HTTPQueue.AssetBaseUrl, HTTPQueue.ServerVersion);
            while (checker is not null && !checker.IsDone())
                yield return null;
            if (checker?.IsUsable() == true)
                yield return m_asset_cache.DownloadLatestAssetBundleInfo();
        }
        if (checker?.IsUsable() != true)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CANNOT_DOWNLOAD_ASSET", flag_error_se: true);
        else if (m_asset_cache.GenerateDownloadAllProcedure() is { } procedure)
            EntranceDialog.InstantiateDownloadAssetBundleDialog(
                () => Download(procedure),
                on_sub: null,
                procedure.TotalCompressedSize,
                RectTransform
            );
        else if (!ExceptionBoardHolder.HasError)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_NETWORK_UNKNOWN_ERROR", flag_error_se: true);
    }

    private void Download(AssetBundleCache.DownloadAllProcedure procedure) =>
        m_download_progress_display = m_asset_cache.StartDownloadAllProcedure(procedure);

    public void OnContact() => Start(Reach(static () => BrowserPage.Open(URLList.Load().GetURL(URLList.Destination.ContactAndFAQAndroid))));

    public void OnCopyID()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.CopyToClipBoard((HTTPQueue.GetAccountRecord()?.ContactID ?? 0).ToCommaString());
    }

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseWithAnimation();
    }

    protected override void OnUpdate()
    {
        if (m_download_progress_display is { IsDestroyed: false, IsError: true })
            ReleaseDisplay();
    }

    protected override void OnDestroyed() => ReleaseDisplay();

    private void ReleaseDisplay()
    {
        m_download_progress_display.OrNull()?.ResetDownloadProcedure();
        m_download_progress_display = null;
    }
}
