using Tavrin.Protocol;

namespace Tavrin.Client.Network;

/// <summary>
/// Keeps answers of commands that only read, so that the same request is answered again for a while without the server. Every command
/// that may have changed something there empties it. Whoever gets an answer may change it: each gets a record of its own.
/// </summary>
public sealed class ApiResponseCacheDictionary
{
    private const int CAPACITY = 5;

    /// <summary>Each answer sets the clock anew, some seconds earlier or later. Whatever goes back further was set back.</summary>
    private const int CLOCK_PLAY_SECOND = 60;

    private sealed record Entry(string Request, ApiTavrinResponse Response, long Since, long ValidUntil);

    private readonly Dictionary<Type, List<Entry>> m_dictionary = [];

    public bool TryGet(Type response_type, ApiTavrinRequest? request, out ApiTavrinResponse? response)
    {
        response = null;
        if (!m_dictionary.TryGetValue(response_type, out List<Entry>? entries))
            return false;
        string key = KeyOf(request);
        long now = TimeUtility.GetNowUnixTime();
        // When the server's clock was set back, the end of its time is far away.
        response = entries
            .Find(entry => entry.Request == key && now > entry.Since - CLOCK_PLAY_SECOND && now < entry.ValidUntil)
            ?.Response.DeepClone();
        return response is not null;
    }

    public void Add(Type response_type, ApiTavrinRequest? request, ApiTavrinResponse response)
    {
        if (ApiResponseCachePolicy.Find(response_type) is not { Seconds: > 0 } policy)
            return;
        if (response.DeepClone() is not { } copy)
            return;
        policy.Prepare?.Invoke(copy);
        long now = TimeUtility.GetNowUnixTime(),
            until = Math.Min(now + policy.Seconds, policy.End?.Invoke(copy) ?? long.MaxValue);
        until = Math.Min(until, TimeUtility.GetNextHour()); // what a day allows begins anew then
        foreach (long change in policy.Changes?.Invoke(copy) ?? [])
        {
            if (change > now)
                until = Math.Min(until, change);
        }
        if (!m_dictionary.TryGetValue(response_type, out List<Entry>? entries))
            m_dictionary[response_type] = entries = [];
        string key = KeyOf(request);
        entries.RemoveAll(entry => entry.Request == key);
        if (entries.Count == CAPACITY)
            entries.RemoveAt(0);
        entries.Add(new Entry(key, copy, now, until));
    }

    public void Discard(Type response_type) => m_dictionary.Remove(response_type);

    public void DiscardAll() => m_dictionary.Clear();

    /// <summary>After every request that was sent, whatever came of it.</summary>
    public void DiscardOutdatedCache(Type response_type)
    {
        if (ApiResponseCachePolicy.Find(response_type) is not { OutdatesAll: false } policy)
            DiscardAll();
        else
            foreach (Type other in policy.Outdates)
                Discard(other);
    }

    // The fields of the request itself tell requests apart, not its header.
    private static string KeyOf(ApiTavrinRequest? request)
    {
        request ??= new ApiTavrinRequest();
        RequestHeader header = request.requestHeader;
        request.requestHeader = new RequestHeader();
        string key = Json.Write(request);
        request.requestHeader = header;
        return key;
    }
}
