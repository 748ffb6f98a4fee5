using System.Collections;
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>
/// All bundles on the device: the server's catalogue, the record of what is here, downloads and loads. A file that is damaged is
/// fetched once more; what can't be had ends in the download error.
/// </summary>
public sealed partial class AssetBundleCache : DataAsset
{
    private const string ASSET_BUNDLE_DIRECTORY = "AssetBundle";
    private const string ASSET_BUNDLE_INDEX_CACHED_FILE_NAME = "1c767800f55e1844aa958187f8c49847";
    private static readonly Key128 s_index_file = Key128.Parse("15ccfb04e7a54474491d425ea0e4f4c5");

    private readonly AssetBundleDownloader m_downloader = new();
    private readonly LinkedList<AssetBundleRequest> m_load_queue = new();
    private AssetBundleIndex? m_latest_index;
    private AssetBundleIndex m_cached_index = new();
    private AssetBundleDescription? m_description;
    private string m_description_hash = "";

    public SceneEvent<Key128> OnDownloadEnd { get; } = new();
    public SceneEvent<AssetBundleRequest> OnLoadEnd { get; } = new();

    /// <summary>Version of the device's record.</summary>
    public ulong CachedAssetBundleIndexVersion => m_cached_index.Version;

    private static string CachePath => FileIO.CreateFilePath(ASSET_BUNDLE_DIRECTORY);

    private static string GetCachedPath(Key128 key) => $"{CachePath}/{key.ToStringWithCache()}";

    /// <summary>Known to the catalogue that was last fetched.</summary>
    public bool IsListed(Key128 key) => m_latest_index?.Contains(key) ?? false;

    /// <summary>On the device, in the version that the catalogue wants.</summary>
    public bool Contains(Key128 key) =>
        m_cached_index[key] is { } own
        && (m_latest_index?[key] is not { } latest || latest.Equals(own))
        && FileIO.IsExistFilePath(GetCachedPath(key));

    public IReadOnlyList<Key128> GetAssetBundleDependency(Key128 key) => m_latest_index?[key]?.Dependency ?? [];

    public AssetBundleAssetAddress GetAssetBundleAddress(string bundle_path, string file_name) =>
        m_description?.PathTree.Find(bundle_path, file_name) ?? AssetBundleAssetAddress.Empty;

    public string? GetAssetBundlePath(string label) => m_description?.PathTree.GetPath(label);

    /// <summary>Bundles with files that are written out before anyone can read them.</summary>
    public IReadOnlyCollection<string> GetBundleContainsRawDataList() => m_description?.AssetBundleContainsRawDataList ?? [];

    public bool IsBundleContainsRawData(string label) => GetBundleContainsRawDataList().Contains(label);

    public IReadOnlyList<AssetBundleDescription.SoundFileDescription> GetSoundFileDescriptions() =>
        m_description?.SoundFileDescriptions ?? [];

    public bool IsDownloading() => m_downloader.IsInProgress();

    public bool IsInProgress() => IsDownloading() || m_load_queue.Count > 0;

    public bool IsExistingCache() => Directory.Exists(CachePath);

    public AssetBundleDownloader.DownloadRequest? GetCurrentDownloadRequest() => m_downloader.GetCurrentRequest();

    public float GetCurrentDownloadProgress(Key128 key) => m_downloader.GetProgress(key);

    internal bool IsInDownloader(Key128 key) => m_downloader.Contains(key);

    /// <summary>Brings a bundle into memory, from the server if need be. None before a catalogue was fetched.</summary>
    public AssetBundleRequest? Request(Key128 key)
    {
        if (m_latest_index is null)
            return null;
        if (!Contains(key))
        {
            AssetBundleDownloader.DownloadRequest download = m_downloader.Download(key, GetCachedPath(key));
            return download.cache_req ??= new AssetBundleRequest(key);
        }
        if (m_load_queue.FirstOrDefault(request => request.label == key) is { } queued)
            return queued;
        var load = new AssetBundleRequest(key);
        m_load_queue.AddLast(load);
        return load;
    }

    /// <summary>None when it is here already.</summary>
    public AssetBundleDownloader.DownloadRequest? RequestDownloadOnly(Key128 key) =>
        m_latest_index is null || Contains(key) ? null : m_downloader.Download(key, GetCachedPath(key));

    /// <summary>Fetches catalogue and description; once more when they don't fit, for the server may have changed them meanwhile. Without
    /// them nothing is requested or loaded.</summary>
    public IEnumerator DownloadLatestAssetBundleInfo()
    {
        m_latest_index = null;
        yield return FetchInfo();
        if (m_latest_index is null && !ExceptionBoardHolder.HasError)
            yield return FetchInfo();
    }

    private IEnumerator FetchInfo()
    {
        AssetBundleDownloader.DownloadRequest catalogue = m_downloader.Download(s_index_file, GetCachedPath(s_index_file));
        yield return new WaitUntil(() => catalogue.is_completed);
        if (catalogue.is_error)
            yield break;
        Operation<AssetBundleIndex> reading = App.Current.Background.Run(() =>
            AssetBundleIndex.Parse(File.ReadAllBytes(catalogue.save_path), is_signed: true)
        );
        yield return reading;
        if (reading.Result is not { } latest)
        {
            Report(reading.Error);
            yield break;
        }
        if (m_description is null || latest.DescriptionHash != m_description_hash)
        {
            AssetBundleDownloader.DownloadRequest description = m_downloader.Download(
                AssetBundleDescription.FILE_NAME_HASH,
                GetCachedPath(AssetBundleDescription.FILE_NAME_HASH)
            );
            yield return new WaitUntil(() => description.is_completed);
            if (description.is_error)
                yield break;
            Operation<string> loading = ReadDescription(latest.DescriptionHash);
            yield return loading;
            if (m_description is null)
            {
                Report(loading.Error);
                yield break;
            }
        }
        m_latest_index = latest;
        DeleteUnlisted(latest);

        static void Report(Exception? error) => Log.Warning("the asset catalogue can't be used: " + error?.Message);
    }

    /// <summary>Nobody can ask for what the catalogue no longer names. A file that something still holds goes another time.</summary>
    private void DeleteUnlisted(AssetBundleIndex latest)
    {
        foreach (AssetBundleIndex.Manifest old in m_cached_index.Manifests.Where(own => !latest.Contains(own.LabelHash)).ToArray())
        {
            string path = GetCachedPath(old.LabelHash);
            FileIO.DeleteFilePath(path);
            if (FileIO.IsExistFilePath(path))
                continue;
            m_cached_index.Remove(old.LabelHash);
            m_unsaved_count++;
        }
    }

    /// <summary>Reads the description file; with an expected hash, another file counts as damaged.</summary>
    private Operation<string> ReadDescription(string? expected_hash)
    {
        string path = GetCachedPath(AssetBundleDescription.FILE_NAME_HASH);
        AssetBundleDescription? read = null;
        Operation<string> reading = App.Current.Background.Run(() =>
        {
            byte[] bytes = File.ReadAllBytes(path);
            string hash = SHAHash.BytesToStr(SHAHash.ComputeSHA1(bytes));
            if (expected_hash is not null && hash != expected_hash)
                throw new InvalidDataException("the description doesn't fit the catalogue");
            read = AssetBundleDescription.Parse(bytes);
            return hash;
        });
        reading.Completed += () => (m_description, m_description_hash) = (read, reading.Result ?? "");
        return reading;
    }

    /// <summary>What the device knew at the end of the last run. Damaged files count as missing: bundles are then fetched anew.</summary>
    public IEnumerator LoadCached()
    {
        string path = GetCachedPath(Key128.Parse(ASSET_BUNDLE_INDEX_CACHED_FILE_NAME));
        if (File.Exists(path))
        {
            Operation<AssetBundleIndex> reading = App.Current.Background.Run(() =>
                AssetBundleIndex.Parse(File.ReadAllBytes(path), is_signed: false)
            );
            yield return reading;
            if (reading.Error is not null)
                FileIO.SendExceptionLog(reading.Error);
            m_cached_index = reading.Result ?? new AssetBundleIndex();
        }
        if (File.Exists(GetCachedPath(AssetBundleDescription.FILE_NAME_HASH)))
            yield return ReadDescription(null);
    }

    /// <summary>Deletes every bundle file. Throws when one can't be deleted; that one is fetched anew all the same.</summary>
    public void ClearAll()
    {
        m_cached_index = new AssetBundleIndex();
        FileIO.DeleteFolder(CachePath);
    }

    public void ResetDownloadProgress()
    {
        GiveUp();
        m_latest_index = null;
    }

    /// <summary>Ends all downloads and loads; whoever waits for one learns that it failed.</summary>
    private void GiveUp()
    {
        AssetBundleRequest[] waiting = [.. m_load_queue, .. m_downloader.Reset()];
        m_load_queue.Clear();
        foreach (AssetBundleRequest request in waiting)
            request.Complete(error: true);
    }

    private void Fail(
        AssetBundleRequest? request,
        ExceptionBoard.ExceptionType error = ExceptionBoard.ExceptionType.AssetBundleDownloadError
    )
    {
        SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<DownloadProgressDisplay>()?.SetErrorDownloadProcedure();
        ExceptionBoardHolder.NotifyException(error);
        GiveUp();
        request?.Complete(error: true);
    }

    protected override void OnDisabled() => m_downloader.Reset();
}
