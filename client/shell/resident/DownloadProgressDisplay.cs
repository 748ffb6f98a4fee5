/*
 * Shows how far a download has come, with a tips object loaded beside it. A caller hands the
 * procedure to SetDownloadProcedure; OnUpdate then passes it to the asset bundle cache in each
 * frame in which the display shows, and writes the result to the label and the gauge. Finish ends
 * this after completion, an error or a reset, and gives up both the procedure and the hold on
 * sleep.
 */
using System.Globalization;

namespace Tavrin.Client.Shell;

/// <summary>The gauge of the download that the player has to wait for, with tips that can be touched meanwhile.</summary>
public sealed class DownloadProgressDisplay : Component
{
    [SceneData]
    private GameObject m_canvas = null!;

    [SceneData]
    private Image m_download_gauge = null!;

    [SceneData]
    private Label m_percentage_text = null!;

    private readonly AssetBundleCache m_asset_bundle_cache = DataAsset.Get<AssetBundleCache>();
    private readonly AssetBundleBackDownloadProcedure m_asset_bundle_bg_download = DataAsset.Get<AssetBundleBackDownloadProcedure>();
    private AssetBundleCache.DownloadAllProcedure? m_download_all_procedure;
    private GameObject? m_instantiated_tips_display;
    private ScreenHelper.ISuppressHandler? m_handler_never_sleep;

    /// <summary>
    /// Set only through the methods below; a procedure that ends in error in OnUpdate hides the
    /// display but leaves this as it was.
    /// </summary>
    public bool IsError { get; private set; }

    protected override void OnCreated() => Show(false);

    public void SetDownloadProcedure(AssetBundleCache.DownloadAllProcedure procedure)
    {
        IsError = false;
        m_download_all_procedure = procedure;
        // With a size of 0 the display stays hidden, so sleep isn't held off either. A second call
        // keeps the handler it has, so Finish has just one to give back.
        if (procedure.TotalSize > 0)
            m_handler_never_sleep ??= ScreenHelper.EnterNeverSleep();
    }

    public void ResetDownloadProcedure()
    {
        IsError = false;
        Finish();
    }

    public void SetErrorDownloadProcedure() => IsError = true;

    public void ResetErrorDownloadProcedure() => IsError = false;

    protected override void OnUpdate()
    {
        // While the background download is in progress the canvas hides and the procedure isn't
        // updated from here, but it is kept and shows again afterwards.
        bool shows = m_download_all_procedure is { TotalSize: > 0 } && !m_asset_bundle_bg_download.IsInProgress;
        // Only on a change, because Show destroys and loads the tips anew each time.
        if (m_canvas.ActiveSelf != shows)
            Show(shows);
        if (!shows || m_asset_bundle_cache.UpdateDownloadAllProcedure(m_download_all_procedure) is not { } procedure)
            return;
        // The value is a fraction: 0.256 becomes "25.6%", with a point in every locale.
        m_percentage_text.Text = (procedure.DownloadedPercentage * 100).ToString("F1", CultureInfo.InvariantCulture) + "%";
        m_download_gauge.FillAmount = (float)procedure.DownloadedPercentage;
        // A complete download stays in view until its wait time has passed; an error closes at
        // once.
        if (procedure.IsComplete ? procedure.HasWaitTimePassed() : procedure.IsError)
            Finish();
    }

    private void Finish()
    {
        m_download_all_procedure = null;
        ScreenHelper.LeaveNeverSleep(m_handler_never_sleep);
        m_handler_never_sleep = null;
        Show(false);
    }

    private void Show(bool on)
    {
        m_canvas.SetActive(on);
        Destroy(m_instantiated_tips_display);
        m_instantiated_tips_display =
            on && App.Current.Assets.Load<GameObject>("Menu/Entrance/TipsDisplay") is { } template
                ? Instantiate(template, Transform)
                : null;
    }
}
