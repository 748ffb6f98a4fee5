/*
 * Downloads packed files in turn and expands them in the background. Download puts a request in
 * m_wait_queue, where only the head is transferred; Update moves it to m_move_queue while it is
 * expanded and then to m_done_queue, from which GetLoadFinishedRequest hands it out. The owner has
 * to call Update steadily, since transfers start, are tried again and finish only there. The
 * queues belong to the thread that calls Update; the background works on the packed bytes and the
 * target path alone. Failures take the same way through the queues and show in the request's
 * error.
 */
using System.IO.Compression;

namespace Tavrin.Client.Shell;

/// <summary>Fetches files of the asset server one after another and puts each, expanded, where its caller wants it.</summary>
public sealed class AssetBundleDownloader
{
    private const float TIMEOUT = 60;
    /// <summary>
    /// RETRY_COUNT limits the attempts to write a file, VAIN_TRIES the broken transfers in a row
    /// without progress, MAX_REQUEST_RETRY_COUNT the new downloads of a damaged file.
    /// </summary>
    private const int RETRY_COUNT = 10,
        VAIN_TRIES = 8,
        MAX_REQUEST_RETRY_COUNT = 2;
    private const double TRY_PAUSE = 1;
    private static readonly TimeSpan s_pause = TimeSpan.FromMilliseconds(200);

    public sealed class DownloadRequest
    {
        public Key128 label { get; init; }
        public string url { get; init; } = "";
        public string save_path { get; init; } = "";

        /// <summary>What the player has to be told; None when all went well.</summary>
        public ExceptionBoard.ExceptionType error { get; internal set; }
        public bool is_error => error != ExceptionBoard.ExceptionType.None;
        public bool is_completed { get; internal set; }

        /// <summary>The bundle load that waits for this file.</summary>
        public AssetBundleRequest? cache_req { get; internal set; }
    }

    private sealed class Description(DownloadRequest request)
    {
        public readonly DownloadRequest Request = request;
        public WebRequest? Transfer;
        public Operation<ExceptionBoard.ExceptionType>? Expanding;
        public float Reached;
        public int VainTries;
        public int RetryCount;
        /// <summary>
        /// Null while the latest break hasn't been counted yet, otherwise the time from which the
        /// transfer may be sent again.
        /// </summary>
        public double? NextTry;
    }

    private readonly Queue<Description> m_wait_queue = new(),
        m_move_queue = new(),
        m_done_queue = new();

    private IEnumerable<Description> All => m_wait_queue.Concat(m_move_queue).Concat(m_done_queue);

    public DownloadRequest Download(Key128 label, string save_path)
    {
        // One that is being expanded counts, too: a second one would take the bundle away again from those who use it by then.
        if (All.FirstOrDefault(d => d.Request.label == label && !d.Request.is_completed) is { } under_way)
            return under_way.Request;
        var request = new DownloadRequest
        {
            label = label,
            url = UrlOf(label),
            save_path = save_path,
        };
        if (request.url.Length > 0)
            m_wait_queue.Enqueue(new Description(request));
        else
        {
            // Without an address the request fails at once, yet it goes through the done queue, so
            // the caller of GetLoadFinishedRequest learns of it like any other failure.
            request.error = ExceptionBoard.ExceptionType.AssetBundleDownloadError;
            request.is_completed = true;
            m_done_queue.Enqueue(new Description(request));
        }
        return request;
    }

    private static string UrlOf(Key128 label)
    {
        string address = HTTPQueue.AssetBaseUrl;
        return address.Length == 0
            ? ""
            : $"{address}/{(RomData.PlatformID == 2 ? "iOS" : "Android")}/Compressed/{label.ToStringWithCache()}";
    }

    /// <summary>The next finished one, well or not.</summary>
    public DownloadRequest? GetLoadFinishedRequest() => m_done_queue.TryDequeue(out Description? done) ? done.Request : null;

    /// <summary>0 while it waits, 1 when only the expanding is left.</summary>
    public float GetProgress(Key128 label)
    {
        if (m_wait_queue.TryPeek(out Description? head) && head.Request.label == label)
            return head.Transfer?.Progress ?? 0;
        return m_move_queue.Concat(m_done_queue).Any(d => d.Request.label == label) ? 1 : 0;
    }

    /// <summary>
    /// Finished files count until GetLoadFinishedRequest takes them, so a bundle that depends on
    /// one isn't loaded before it has been recorded.
    /// </summary>
    public bool Contains(Key128 label) => All.Any(d => d.Request.label == label);

    public bool IsInProgress() => m_wait_queue.TryPeek(out Description? head) && head.Transfer is not null;

    public DownloadRequest? GetCurrentRequest() => m_wait_queue.TryPeek(out Description? head) ? head.Request : null;

    private static Operation<ExceptionBoard.ExceptionType> ExpandLater(byte[] answer, string save_path) =>
        App.Current.Background.Follow(Task.Run(() => Expand(answer, save_path)));

    /// <summary>A file that broke off goes on from there, as often as it takes. Only when nothing more comes is it given up.</summary>
    private static bool GoesOn(Description head, WebRequest broken)
    {
        bool is_server_down = broken is { Outcome: WebOutcome.HttpError, Status: >= 500 }; // it may be starting anew
        // Success leaves here too: false means only that this transfer is over, and Update then
        // looks at its outcome.
        if (broken.Outcome is not (WebOutcome.NoAnswer or WebOutcome.TimeOut) && !is_server_down)
            return false;
        double now = App.Current.Clock.RealTime;
        if (ExceptionBoardHolder.CurrentException == ExceptionBoard.ExceptionType.AskRetryConnection)
        {
            head.VainTries = 0; // the player is being asked whether to go on
            head.NextTry = now;
            return true;
        }
        // Counts each break once; the frames after it only wait. Progress beyond Reached sets the
        // count to 0, which allows the next try at once.
        if (head.NextTry is null)
        {
            head.VainTries = broken.Progress > head.Reached ? 0 : head.VainTries + 1;
            head.Reached = broken.Progress;
            head.NextTry = now + TRY_PAUSE * head.VainTries;
        }
        // One time-out without progress is enough. Other breaks without progress get pauses of 1,
        // 2 and so on up to 7 seconds, 28 in all, and the eighth in a row ends it.
        if (head.VainTries >= (broken.Outcome == WebOutcome.TimeOut ? 1 : VAIN_TRIES))
            return false;
        if (now >= head.NextTry)
        {
            head.Transfer = broken.Again().Send();
            head.NextTry = null;
        }
        return true;
    }

    public void Update()
    {
        if (m_wait_queue.TryPeek(out Description? head) && head.Transfer is { IsDone: true } transfer && !GoesOn(head, transfer))
        {
            m_wait_queue.Dequeue();
            m_move_queue.Enqueue(head);
            string save_path = head.Request.save_path;
            if (transfer.Outcome == WebOutcome.Success)
                head.Expanding = ExpandLater(transfer.Answer, save_path);
            else
            {
                Log.Warning($"download of {head.Request.label} failed: {transfer.ErrorText}");
                head.Request.error = ExceptionBoard.ExceptionType.AssetBundleDownloadError;
            }
            transfer.Dispose();
        }
        // The next transfer starts while the previous file is still being expanded.
        if (m_wait_queue.TryPeek(out head))
            head.Transfer ??= new WebRequest(head.Request.url) { TimeOutSeconds = TIMEOUT, IsTimeOutOfSilence = true }.Send();
        // A failed transfer has no Expanding and passes straight through. Looking only at the head
        // keeps the files in the order in which their transfers ended.
        if (!m_move_queue.TryPeek(out Description? moving) || moving.Expanding is { IsDone: false })
            return;
        m_move_queue.Dequeue();
        if (moving.Expanding is { } expanding)
        {
            if (expanding.Error is { } error)
                FileIO.SendExceptionLog(error);
            // RetryCount passes at 0 and 1, so a damaged file is downloaded three times at most,
            // each time from the back of the queue.
            if (expanding.Error is InvalidDataException && moving.RetryCount++ < MAX_REQUEST_RETRY_COUNT)
            {
                moving.Transfer = null;
                moving.Expanding = null; // damaged on the way: it comes anew
                m_wait_queue.Enqueue(moving);
                return;
            }
            moving.Request.error = expanding.Error is null ? expanding.Result : ExceptionBoard.ExceptionType.AssetBundleDownloadError;
        }
        // Set after the error, since those who wait for is_completed look at is_error next.
        moving.Request.is_completed = true;
        m_done_queue.Enqueue(moving);
    }

    /// <summary>Drops everything; answers the bundle loads that waited.</summary>
    public IReadOnlyList<AssetBundleRequest> Reset()
    {
        if (m_wait_queue.TryPeek(out Description? head))
            head.Transfer?.Abort();
        foreach (Description description in All)
        {
            // Also ends the waits in FetchInfo, which watch only is_completed.
            description.Request.error = ExceptionBoard.ExceptionType.AssetBundleDownloadError;
            description.Request.is_completed = true;
        }
        // Collected into an array before the queues are cleared, because All reads them only when
        // it is run through.
        AssetBundleRequest[] waiting = [.. All.Select(d => d.Request.cache_req).OfType<AssetBundleRequest>()];
        m_wait_queue.Clear();
        m_move_queue.Clear();
        m_done_queue.Clear();
        return waiting;
    }

    private static async Task<ExceptionBoard.ExceptionType> Expand(byte[] packed, string save_path)
    {
        // Ten attempts with 200 milliseconds after each failure give a file that is held elsewhere
        // about two seconds. InvalidDataException is no IOException, so it passes the catch and
        // reaches Update as Expanding.Error, where the file is downloaded again.
        for (int attempt = 0; attempt < RETRY_COUNT; attempt++)
        {
            try
            {
                Files.Write(save_path, packed, ExpandInto);
                return ExceptionBoard.ExceptionType.None;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                FileIO.SendExceptionLog(e);
            }
            await Task.Delay(s_pause).ConfigureAwait(false);
        }
        return ExceptionBoard.ExceptionType.LocalFileIOError;
    }

    /// <summary>
    /// A gzip file ends with its expanded size in four bytes, lowest first: 00 10 00 00 means 4096,
    /// and file.Length has to be the same. The stream must therefore be empty at the start.
    /// </summary>
    private static void ExpandInto(byte[] packed, Stream file)
    {
        using (var gzip = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress))
            gzip.CopyTo(file);
        // Its last bytes tell how much it holds; a file that was cut off expands without a word.
        if (packed.Length < 4 || BitConverter.ToInt32(packed, packed.Length - 4) != file.Length)
            throw new InvalidDataException("a part of the file is missing");
    }
}
