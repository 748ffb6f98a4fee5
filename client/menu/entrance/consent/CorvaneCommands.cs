/*
 * Holds the three calls of the consent service: fetching the pages, fetching earlier choices and
 * sending new ones. Each command builds its call in Request and reads the finished call in
 * ResponseCheck, and the two that fetch write what they find into the shared CorvaneCore.
 * GetErrorCode has a meaning only after ResponseCheck. Request gives null when the core has no
 * valid address.
 */
using static Tavrin.Client.Corvane.CorvaneCore;

namespace Tavrin.Client.Corvane;

/// <summary>Where the pages stand that explain each consent.</summary>
public sealed class CorvaneCommand_TermURLGet : ICorvaneCommand
{
    private const string kAPIName = "/terms";

    public sealed class ResponseBody : ResponseBase
    {
        public List<ResponseData>? results;
    }

    public sealed class ResponseData
    {
        public int term_id,
            consent_type;
        public TermURL? url;
    }

    public sealed class TermURL
    {
        public string? ja;
    }

    private int m_error_code;

    public WebRequest? Request(CorvaneCore core) => core.CreateRequest(kAPIName, request_body: null, is_get_request: true);

    public bool ResponseCheck(CorvaneCore core, WebRequest request)
    {
        if (!GetResponse(request, is_ignore_notfound: false, out ResponseBody? body, out m_error_code))
            return false;
        // Entries are stored one by one, so pages read before a faulty entry stay set even though
        // the check fails. A consent_type the core does not know is ignored there.
        foreach (ResponseData data in body!.results ?? [])
        {
            if (string.IsNullOrEmpty(data.url?.ja))
            {
                m_error_code = ErrorCode.CORVANE_TERM_URL;
                return false;
            }
            core.SetConsentURL((ConsentType)data.consent_type, data.url.ja);
        }
        return true;
    }

    /// <summary>
    /// Can be SUCCESS although ResponseCheck returned false: an answer that parses but is not ok
    /// fails without a code.
    /// </summary>
    public int GetErrorCode() => m_error_code;
}

/// <summary>One choice as the service writes it; only 1 is a yes.</summary>
public sealed class ConsentDetail
{
    public int consent_type,
        consent_flg;
}

/// <summary>What the player chose before. No record is an answer too: then the player is asked.</summary>
public sealed class CorvaneCommand_ConsentInfosGet : ICorvaneCommand
{
    private const string kAPIName = "/consent_infos?user_id=";

    public sealed class ResponseBody : ResponseBase
    {
        public ResponseData? results;
    }

    public sealed class ResponseData
    {
        public string? user_id;
        public List<ConsentDetail>? details;
    }

    private int m_error_code;

    /// <summary>
    /// The user id is read at this moment and put at the end of the query, so the core must know it
    /// before the call.
    /// </summary>
    public WebRequest? Request(CorvaneCore core) =>
        core.CreateRequest(kAPIName + core.GetRequestUserID(), request_body: null, is_get_request: true);

    public bool ResponseCheck(CorvaneCore core, WebRequest request)
    {
        // Not found is let through here, but a body that can be read is still needed. A 404 with
        // {"ok":false} passes, has no results and so leads to the question; a 404 with an empty
        // body fails as RESPONSE_IS_EMPTY.
        if (!GetResponse(request, is_ignore_notfound: true, out ResponseBody? body, out m_error_code))
            return false;
        // Both a user id and at least one detail are needed to count as a record. A type missing
        // from the details keeps the value it has in the core.
        if (body!.results is { user_id.Length: > 0, details: { Count: > 0 } details })
            foreach (ConsentDetail detail in details)
                core.SetConsentValue((ConsentType)detail.consent_type, detail.consent_flg == 1);
        else
            core.IsRequiredOpen = core.IsNewRegister = true;
        return true;
    }

    public int GetErrorCode() => m_error_code;
}

/// <summary>Sends the choices.</summary>
public sealed class CorvaneCommand_ConsentInfosUpload : ICorvaneCommand
{
    private const string kAPIName = "/consent_infos";

    public sealed class RequestBody
    {
        public string user_id = "";
        public List<ConsentDetail> details = [];
    }

    public sealed class ResponseBody : ResponseBase;

    private int m_error_code;

    /// <summary>
    /// Overview is left out because it is no choice. Refusals are sent too: with Analysis ticked
    /// and Advertisement not, the details are type 1 with flag 1 and type 2 with flag 0.
    /// </summary>
    public WebRequest? Request(CorvaneCore core) =>
        core.CreateRequest(
            kAPIName,
            new RequestBody
            {
                user_id = core.GetRequestUserID(),
                details =
                [
                    .. core
                        .ConsentList.Where(static data => data.Type != ConsentType.Overview)
                        .Select(static data => new ConsentDetail { consent_type = (int)data.Type, consent_flg = data.Value ? 1 : 0 }),
                ],
            },
            is_get_request: false
        );

    /// <summary>
    /// The body is not used beyond its ok, so success means that the service answered and agreed.
    /// </summary>
    public bool ResponseCheck(CorvaneCore core, WebRequest request) =>
        GetResponse(request, is_ignore_notfound: false, out ResponseBody? _, out m_error_code);

    public int GetErrorCode() => m_error_code;
}
