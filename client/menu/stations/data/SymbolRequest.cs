/*
 * Fetches a place's document with one web request at a time: Request sends it, IsDone is polled,
 * and TakeResult reads the answer and frees the object for the next place. Until the result is
 * taken or the request aborted, a further Request gives null. CreateWebRequest and Read are static
 * and touch no state of the object, so a caller that runs its own request can use them too.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.MapObject;

/// <summary>Fetches the public document of one place on the map.</summary>
public sealed class SymbolRequest(ServerMapProperty property) : Disposable
{
    private const int TIMEOUT_SECONDS = 30,
        FORBIDDEN = 403;

    /// <summary>What a free place looks like.</summary>
    public const int EMPTY_ICON_ID = 10000;
    private string m_base_url = property.BaseUrl;
    private int m_request_symbol_id = -1;
    private WebRequest? m_request_object;

    /// <summary>
    /// Also true when nothing was sent, so it doesn't promise that TakeResult will bring a
    /// document.
    /// </summary>
    public bool IsDone => m_request_object is null or { IsDone: true };

    public static WebRequest? CreateWebRequest(string? url)
    {
        if (string.IsNullOrEmpty(url))
            return null;
        string racer = UserDataHolder.UserInfo is { HasBody: true } user ? user.Body.profileId : "";
        var request = new WebRequest($"{url}?t={TimeUtility.GetNowUnixTime()}&for={racer}") { TimeOutSeconds = TIMEOUT_SECONDS };
        request.SetHeader("Cache-Control", "no-cache, no-store, must-revalidate");
        return request;
    }

    /// <summary>None: nothing was sent.</summary>
    public WebRequest? Request(int symbol_id)
    {
        // A second request would overwrite the number that the running one's answer is checked
        // against.
        if (symbol_id < 1 || m_request_object is not null)
            return null;
        m_request_symbol_id = symbol_id;
        return m_request_object = CreateWebRequest(m_base_url + symbol_id)?.Send();
    }

    /// <summary>False while it runs, and when it brought nothing.</summary>
    public bool TakeResult(out UgcS3Symbol? document)
    {
        document = null;
        if (m_request_object is not { IsDone: true } done)
            return false;
        document = Read(done, m_request_symbol_id);
        done.Dispose();
        m_request_object = null;
        return document is not null;
    }

    /// <summary>The document of a place; a free one for a place that the server keeps closed.</summary>
    public static UgcS3Symbol? Read(WebRequest request, int symbol_id)
    {
        // Status 403 still yields a document, that of an empty place; another failure yields null.
        if (request.Outcome != WebOutcome.Success)
            return request.Status == FORBIDDEN ? CreateEmpty(symbol_id) : null;
        try
        {
            // An answer for another place counts as none: asked for 7, a document with symbolId 8
            // gives null.
            return Json.Read<UgcS3Symbol>(request.Answer) is { } read && read.symbolId == symbol_id ? read : null;
        }
        catch (Exception e) when (e is System.Text.Json.JsonException or FormatException)
        {
            return null;
        }
    }

    public static UgcS3Symbol CreateEmpty(int symbol_id) => new() { symbolId = symbol_id, symbolIconId = EMPTY_ICON_ID };

    public void Abort()
    {
        m_request_object?.Abort();
        m_request_object = null;
    }

    protected override void Dispose(bool is_disposing)
    {
        Abort();
        m_base_url = "";
    }
}
