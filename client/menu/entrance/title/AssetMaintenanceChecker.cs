/*
 * Request starts one web request in a static coroutine and returns the checker that watches it.
 * Check turns the answer into m_is_usable, which the caller gets through the callback or by
 * polling IsDone and then IsUsable. Until an answer has been judged, IsUsable is false.
 */
using System.Collections;
using System.Globalization;
using System.Text;

namespace Tavrin.Client.Menu;

/// <summary>Asks the asset server whether its files may be fetched now. It names the two moments between which they may not.</summary>
public sealed class AssetMaintenanceChecker
{
    private const char kSeparateChar = ',';
    private const float kTimedoutTime = 30;

    private WebRequest? m_request;
    private Routine? m_coroutine;
    private bool m_is_usable;

    /// <summary>
    /// No routine counts as done, so this is also true after Abort; IsUsable alone tells whether
    /// the files may be fetched.
    /// </summary>
    public bool IsDone() => m_coroutine is not { IsOver: false };

    public bool IsUsable() => m_is_usable;

    /// <summary>None without an address.</summary>
    public static AssetMaintenanceChecker? Request(string url, int server_version, Action<bool>? callback = null)
    {
        if (url.Length == 0)
            return null;
        string address =
            $"{url}{(url.EndsWith('/') ? "" : "/")}{Definitions.System.ASSETS_STATUS_FILE_NAME}?serverVersion={server_version}";
        var checker = new AssetMaintenanceChecker { m_request = new WebRequest(address) { TimeOutSeconds = kTimedoutTime } };
        checker.m_coroutine = CoroutineHelper.StartStaticCoroutine(checker.Check(callback));
        return checker;
    }

    public void Abort()
    {
        // The routine stops before its request is disposed of, so Check doesn't go on with it and
        // the callback isn't called.
        CoroutineHelper.StopStaticCoroutine(m_coroutine);
        m_request?.Dispose();
        m_request = null;
        m_coroutine = null;
    }

    private IEnumerator Check(Action<bool>? callback)
    {
        WebRequest request = m_request!.Send();
        yield return request;
        m_is_usable = request.Outcome switch
        {
            WebOutcome.Success => IsUsableAt(Encoding.UTF8.GetString(request.Answer), TimeUtility.GetNowUnixTime()),
            WebOutcome.HttpError => request.Status is 403 or 404, // no file: nothing is announced
            _ => false,
        };
        m_request = null;
        m_coroutine = null;
        callback?.Invoke(m_is_usable);
    }

    /// <summary>What can't be read counts as closed, unless the other moment settles it.</summary>
    internal static bool IsUsableAt(string status, long now)
    {
        string[] parts = status.Split(kSeparateChar);
        long start = long.MinValue,
            end = long.MaxValue;
        if (parts.Length > 1)
        {
            if (long.TryParse(parts[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out long from))
                start = from;
            if (long.TryParse(parts[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out long to))
                end = to;
        }
        // Both moments themselves are open. With "100,200" the files are usable at 100 and at 200,
        // but not at 150. With "x,200" the start falls to the lowest value, so only 200 and later
        // is open.
        return start >= now || end <= now;
    }
}
