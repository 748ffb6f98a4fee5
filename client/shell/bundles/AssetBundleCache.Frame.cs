/*
 * Carries bundles, frame by frame, from a finished download to a loaded bundle, and keeps the
 * record of what the device holds. Update takes at most one finished download, moves the head of
 * m_load_queue on by one step and lets SaveRecord write when changes are waiting. A loaded bundle
 * passes through Take, where raw files may have to be written out before its request completes. A
 * file that doesn't load is fetched once more; a second failure goes to Fail, which ends the other
 * downloads and loads as well.
 */
using System.Collections;
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

public sealed partial class AssetBundleCache
{
    private const float kWaitTime = 0.5f;
    private const int kBufferCount = 20,
        SAVE_ATTEMPTS = 10;
    private const string CRC_FILE_NAME = "8e0e8ef88fb54c54b4d853eb5296a92b.txt";

    private readonly Dictionary<Key128, uint> m_deployed_bundle_crc = [];
    private int m_unsaved_count,
        m_failed_saves;
    private float m_save_wait;
    private Operation? m_saving;

    internal void Update()
    {
        UpdateDownloader();
        if (m_load_queue.First is { } first)
            UpdateLoading(first.Value);
        if (m_unsaved_count > 0)
            SaveRecord(App.Current.Clock.UnscaledDelta);
    }

    private void UpdateDownloader()
    {
        m_downloader.Update();
        if (m_downloader.GetLoadFinishedRequest() is not { } finished)
            return;
        if (finished.is_error)
        {
            // The finished request has already left the downloader's queues, so GiveUp can't reach
            // its load; it is handed over here to be completed.
            Fail(finished.cache_req, finished.error);
            return;
        }
        OnDownloadEnd.Invoke(finished.label);
        if (m_latest_index?[finished.label] is { } manifest)
        {
            m_cached_index.Set(manifest);
            m_unsaved_count++;
            // While at most 20 changes are unsaved, each download starts the rest of 0.5 seconds
            // again; from the 21st on the countdown runs through even if files keep arriving.
            if (m_unsaved_count <= kBufferCount)
                m_save_wait = kWaitTime; // a long row of downloads doesn't put it off for ever
        }
        if (finished.cache_req is { } load)
            m_load_queue.AddLast(load);
    }

    /// <summary>One bundle at a time, those that it needs first.</summary>
    private void UpdateLoading(AssetBundleRequest head)
    {
        if (head.load_request is { } loading)
        {
            if (!loading.IsDone)
                return;
            m_load_queue.RemoveFirst();
            head.load_request = null;
            // No bundle counts as a damaged file: fetched again the first time, given up the
            // second. The head has left the queue by now, so GiveUp doesn't complete it as well.
            if (loading.Result is { } bundle)
                Take(head, bundle);
            else if (head.is_retry)
                Fail(head);
            else
                FetchAgain(head);
            return;
        }
        // Puts the head behind what it depends on: with A needing B, the queue A, B becomes B, A,
        // and B is tried in the next frame. A dependency that is neither queued nor in the
        // downloader doesn't hold the load back.
        if (
            GetAssetBundleDependency(head.label)
                .Any(needed => IsInDownloader(needed) || m_load_queue.Any(request => request != head && request.label == needed))
        )
        {
            m_load_queue.RemoveFirst();
            m_load_queue.AddLast(head);
            return;
        }
        // Without a catalogue there is no CRC to load with; the head stays where it is and is
        // tried again each frame.
        if (m_latest_index is null)
            return;
        if (m_latest_index[head.label] is { } manifest)
            head.load_request = AssetBundle.LoadFromFileAsync(GetCachedPath(head.label), manifest.Crc);
        else
            Fail(head);
    }

    /// <summary>
    /// Dropping the entry makes Contains false, so later requests join the download instead of
    /// loading the damaged file. If another load already waits for that download, this request
    /// takes over its outcome; otherwise it becomes the waiting load, and UpdateDownloader queues
    /// it again.
    /// </summary>
    private void FetchAgain(AssetBundleRequest request)
    {
        Log.Warning($"bundle {request.label} is damaged and is fetched again");
        request.is_retry = true;
        m_cached_index.Remove(request.label);
        AssetBundleDownloader.DownloadRequest download = m_downloader.Download(request.label, GetCachedPath(request.label));
        if (download.cache_req is { } newer) // asked for since the catalogue names another version
            newer.on_completed.AddListener(done =>
            {
                request.asset_bundle = done.asset_bundle;
                request.Complete(done.is_error);
            });
        else
            download.cache_req = request;
    }

    private void Take(AssetBundleRequest request, AssetBundle bundle)
    {
        request.asset_bundle = bundle;
        OnLoadEnd.Invoke(request);
        // Whoever waits for the request may read the raw files at once, so it completes only after
        // they are written.
        if (request.is_need_deploy)
            CoroutineHelper.StartStaticCoroutine(DeployRawFiles(request, bundle));
        else
            request.Complete();
    }

    /// <summary>The record follows the last download after a short rest.</summary>
    private void SaveRecord(float passed)
    {
        if (m_saving is { IsDone: false })
            return;
        m_save_wait -= passed;
        if (m_save_wait >= 0)
            return;
        // Count and text are settled before the background takes over: the file gets one fixed
        // state, and downloads that end during the write count for the next save.
        m_unsaved_count = 0;
        string text = m_cached_index.SerializeRecord(),
            path = GetCachedPath(Key128.Parse(ASSET_BUNDLE_INDEX_CACHED_FILE_NAME));
        m_saving = App.Current.Background.Run(() => Files.WriteAllBytes(path, System.Text.Encoding.UTF8.GetBytes(text)));
        m_saving.Completed += () =>
        {
            if (m_saving.Error is not { } error)
            {
                m_failed_saves = 0;
                return;
            }
            // Failures one to nine in a row raise the count again and bring another try after 0.5
            // seconds; after the tenth, saving waits for a new change.
            FileIO.SendExceptionLog(error);
            // Without it the next start fetches everything anew.
            if (++m_failed_saves < SAVE_ATTEMPTS)
                (m_unsaved_count, m_save_wait) = (m_unsaved_count + 1, kWaitTime);
        };
    }

    /// <summary>The name that a raw file has inside its bundle: "a.bank" becomes "a_bank.bytes".</summary>
    public static string GetRawFileNameInAssetBundle(string name)
    {
        string extension = Path.GetExtension(name);
        return extension.Length == 0 ? name : name.Replace(extension, "_" + extension[1..] + ".bytes");
    }

    /// <summary>Writes out what others read as plain files, once for each version of the bundle.</summary>
    private IEnumerator DeployRawFiles(AssetBundleRequest request, AssetBundle bundle)
    {
        string label = request.label.ToStringWithCache(),
            folder = FileIO.CreateFilePath(label),
            marker = $"{folder}/{CRC_FILE_NAME}";
        uint crc = m_cached_index[request.label]?.Crc ?? 0;
        bool is_written = m_deployed_bundle_crc.GetValueOrDefault(request.label) == crc;
        if (!is_written && File.Exists(marker))
        {
            Operation<string> reading = App.Current.Background.Run(() => File.ReadAllText(marker));
            yield return reading;
            is_written = reading.Result == crc.ToString(); // what can't be read is written anew
        }
        if (!is_written && GetAssetBundlePath(label) is { } path && ListOf(bundle, path) is { } list)
        {
            var files = new List<(string name, byte[] bytes)>();
            foreach (string key in list.Keys)
            {
                // With the path "sound/bgm", the key "sound/bgm/a.bank" is cut to "a.bank" and
                // looked up as "a_bank.bytes".
                string raw = GetRawFileNameInAssetBundle(
                    key.StartsWith(path + "/", StringComparison.Ordinal) ? key[(path.Length + 1)..] : key
                );
                string name = GetAssetBundleAddress(path, raw).FileName;
                // Names come from outside: a file must not land elsewhere.
                if (name.Length > 0 && Path.GetFileName(name) is { } file_name && bundle.Load<TextAsset>(name) is { } asset)
                    files.Add((file_name, asset.Bytes));
                yield return null;
            }
            Operation<bool> writing = App.Current.Background.Run(() =>
            {
                foreach ((string name, byte[] bytes) in files)
                    Files.WriteAllBytes($"{folder}/{name}", bytes);
                // Written last: if a file before it fails, the marker is missing or keeps its old
                // CRC, and the next try writes the files again.
                Files.WriteAllBytes(marker, System.Text.Encoding.UTF8.GetBytes(crc.ToString()));
            });
            yield return writing;
            if (writing.Error is not null)
            {
                FileIO.SendExceptionLog(writing.Error);
                Fail(request, ExceptionBoard.ExceptionType.LocalFileIOError);
                yield break;
            }
        }
        m_deployed_bundle_crc[request.label] = crc;
        request.Complete();

        AssetBundleRawDataList? ListOf(AssetBundle from, string directory) =>
            GetAssetBundleAddress(directory, AssetBundleRawDataList.FILE_NAME).FileName is { Length: > 0 } name
            && from.Load<TextAsset>(name) is { } text
                ? Json.Read<AssetBundleRawDataList>(Cryptography.Decrypto(text.Bytes).ToArray())
                : null;
    }
}
