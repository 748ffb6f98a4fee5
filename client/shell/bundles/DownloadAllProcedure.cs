/*
 * Downloads the bundles of the catalogue that the device lacks and measures how far that has come.
 * GenerateDownloadAllProcedure lists the missing manifests, and StartDownloadAllProcedure requests
 * them. UpdateDownloadAllProcedure has to be called repeatedly after that, as a procedure doesn't
 * refresh its size or completion by itself. AssetBundleBackDownloadProcedure holds one procedure
 * for a download in the background until Delegate passes it on.
 */
using System.Collections;

namespace Tavrin.Client.Shell;

public sealed partial class AssetBundleCache
{
    /// <summary>The download of everything that the device lacks.</summary>
    public sealed class DownloadAllProcedure(IReadOnlyList<AssetBundleIndex.Manifest> manifests)
    {
        /// <summary>
        /// Seconds left, reduced by one frame's time at each call of HasWaitTimePassed, so call
        /// that once a frame. With frames of 0.2 s it goes to 0.3, 0.1 and -0.1, and the third call
        /// returns true.
        /// </summary>
        private float m_wait_time = 0.5f;

        public IReadOnlyList<AssetBundleIndex.Manifest> manifests { get; } = manifests;
        internal List<AssetBundleDownloader.DownloadRequest> requests { get; } = [];
        public long TotalSize { get; } = manifests.Sum(manifest => manifest.Size);

        /// <summary>What the player has to download.</summary>
        public long TotalCompressedSize { get; } = manifests.Sum(manifest => manifest.CompressedSize);

        /// <summary>What only has to be copied from the player's own machine needs no question.</summary>
        public bool HasToBeAsked =>
            TotalCompressedSize > 0 && !(Uri.TryCreate(HTTPQueue.AssetBaseUrl, UriKind.Absolute, out Uri? address) && address.IsLoopback);
        public long DownloadedSize { get; internal set; }
        /// <summary>
        /// A fraction, where 1 is all, not a number up to 100. Nothing to download counts as 1,
        /// which avoids dividing 0 by 0.
        /// </summary>
        public double DownloadedPercentage => TotalCompressedSize == 0 ? 1 : (double)DownloadedSize / TotalCompressedSize;

        /// <summary>Every bundle is here.</summary>
        public bool IsComplete { get; internal set; } = manifests.Count == 0;
        /// <summary>
        /// One failure is enough, even while other requests still run.
        /// </summary>
        public bool IsError => requests.Exists(request => request.is_error);

        /// <summary>Keeps the full gauge in sight for a moment.</summary>
        public bool HasWaitTimePassed()
        {
            m_wait_time -= App.Current.Clock.UnscaledDelta;
            return m_wait_time < 0;
        }
    }

    /// <summary>None without a catalogue.</summary>
    public DownloadAllProcedure? GenerateDownloadAllProcedure() =>
        m_latest_index is null
            ? null
            : new DownloadAllProcedure([.. m_latest_index.Manifests.Where(manifest => !Contains(manifest.LabelHash))]);

    /// <summary>Starts it, or starts again what has failed.</summary>
    public DownloadProgressDisplay? StartDownloadAllProcedure(DownloadAllProcedure procedure)
    {
        // Left in the list, a failed request would keep IsError true throughout the new attempt.
        procedure.requests.RemoveAll(request => request.is_error);
        foreach (AssetBundleIndex.Manifest manifest in procedure.manifests)
        {
            // A request that has neither completed nor is still with the downloader doesn't count,
            // so its bundle is asked for again.
            bool is_asked = procedure.requests.Exists(request =>
                request.label == manifest.LabelHash && (request.is_completed || m_downloader.Contains(request.label))
            );
            if (!is_asked && RequestDownloadOnly(manifest.LabelHash) is { } request)
                procedure.requests.Add(request);
        }
        DownloadProgressDisplay? display = SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<DownloadProgressDisplay>();
        display?.SetDownloadProcedure(procedure);
        return display;
    }

    /// <summary>Measures it; called every frame by who shows the progress.</summary>
    public DownloadAllProcedure? UpdateDownloadAllProcedure(DownloadAllProcedure? procedure)
    {
        if (procedure is null)
            return null;
        int here = 0;
        long size = 0;
        foreach (AssetBundleIndex.Manifest manifest in procedure.manifests)
        {
            // Asks what the device has, not what became of the requests, so a bundle that arrived
            // by another way counts too.
            if (Contains(manifest.LabelHash))
            {
                here++;
                size += manifest.CompressedSize;
            }
            else
                size += (long)(m_downloader.GetProgress(manifest.LabelHash) * manifest.CompressedSize);
        }
        procedure.DownloadedSize = size;
        // Counts bundles and not bytes, because partial progress is cut to whole bytes: half of
        // 1001 adds 500.
        procedure.IsComplete = here == procedure.manifests.Count;
        return procedure;
    }
}

/// <summary>The download that runs while the first lessons are played.</summary>
public sealed class AssetBundleBackDownloadProcedure : DataAsset
{
    private readonly AssetBundleCache m_cache = Get<AssetBundleCache>();

    public AssetBundleCache.DownloadAllProcedure? DownloadProcedure { get; private set; }
    /// <summary>
    /// Stays true after the last bundle has arrived, until Delegate is called.
    /// </summary>
    public bool IsInProgress => DownloadProcedure is not null;

    /// <summary>Brings addresses and catalogue up to date.</summary>
    public IEnumerator Initialize()
    {
        if (HTTPQueue.AssetBaseUrl.Length == 0)
            yield return HTTPQueue.RequestURL(HTTPURLGetter.OnMaintenanceDialogType.MaintenanceDialog);
        // Looks at the address again, since the request above may have ended without one, and then
        // the catalogue can't be fetched.
        if (ExceptionBoardHolder.HasError || HTTPQueue.AssetBaseUrl.Length == 0)
            yield break;
        yield return m_cache.DownloadLatestAssetBundleInfo();
    }

    public AssetBundleCache.DownloadAllProcedure? Generate() => m_cache.GenerateDownloadAllProcedure();

    public void StartDownload(AssetBundleCache.DownloadAllProcedure procedure)
    {
        DownloadProcedure = procedure;
        m_cache.StartDownloadAllProcedure(procedure);
    }

    /// <summary>Hands the running download to the caller.</summary>
    public AssetBundleCache.DownloadAllProcedure? Delegate()
    {
        // Clearing the field ends IsInProgress but stops no request. From here on the caller has
        // to measure the procedure, and a second call returns null.
        AssetBundleCache.DownloadAllProcedure? running = DownloadProcedure;
        DownloadProcedure = null;
        return running;
    }
}
