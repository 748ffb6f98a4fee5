using System.Text;
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.Corvane;

/// <summary>What one consent flow knows: how to reach the service, and what the player agrees to.</summary>
public sealed class CorvaneCore
{
    public enum ConsentType
    {
        /// <summary>Only a page; never a choice.</summary>
        Overview = 0,
        Analysis = 1,
        Advertisement = 2,
    }

    public sealed class ConsentData(ConsentType type)
    {
        public ConsentType Type { get; } = type;

        /// <summary>The page that explains it; empty until the service has named it.</summary>
        public string URL { get; set; } = "";
        public bool Value { get; set; }
    }

    public class ResponseBase
    {
        public bool ok;
    }

    public const string kContentType_Json = "application/json; charset=UTF-8";
    public const int kTimeoutTime = 3;
    public const char kSeparateChar = '/';

    private readonly List<ConsentData> m_consent_datas = [];
    private string m_corvane_url = "",
        m_token = "",
        m_user_id = "";
    private Action<int>? m_on_finished;

    public IReadOnlyList<ConsentData> ConsentList => m_consent_datas;
    public int LastErrorCode { get; private set; }
    public bool IsSucceeded => LastErrorCode == ErrorCode.SUCCESS;

    /// <summary>The player has to be asked, and the answer goes to the service.</summary>
    public bool IsRequiredOpen { get; set; }

    /// <summary>The service knows no choices of this player.</summary>
    public bool IsNewRegister { get; set; }

    public void SetBaseData(string url, string token, string env_prefix, string user_id, Action<int>? on_finished)
    {
        m_corvane_url = url;
        m_token = token;
        m_user_id = user_id;
        m_on_finished = on_finished;
        m_consent_datas.Clear();
        m_consent_datas.AddRange(Enum.GetValues<ConsentType>().Select(static type => new ConsentData(type)));
    }

    /// <summary>A new player has none until the account exists.</summary>
    public void SetUserID(string user_id)
    {
        if (user_id.Length > 0 && m_token.Length > 0)
            m_user_id = user_id;
    }

    public string GetRequestUserID() => m_user_id;

    public void SetFinished(Action<int>? on_finished) => m_on_finished = on_finished;

    public void InvokeOnFinished() => m_on_finished?.Invoke(LastErrorCode);

    public void SetErrorCode(int code) => LastErrorCode = code;

    private ConsentData? Find(ConsentType type) => m_consent_datas.Find(data => data.Type == type);

    public string GetConsentURL(ConsentType type) => Find(type)?.URL ?? "";

    public bool GetConsentValue(ConsentType type) => Find(type)?.Value ?? false;

    public void SetConsentURL(ConsentType type, string url)
    {
        if (url.Length > 0 && Find(type) is { } data)
            data.URL = url;
    }

    public void SetConsentValue(ConsentType type, bool value)
    {
        if (Find(type) is { } data)
            data.Value = value;
    }

    public void ToggleConsentValue(ConsentType type) => SetConsentValue(type, !GetConsentValue(type));

    public void SetAllConsentValue(bool value) => m_consent_datas.ForEach(data => data.Value = value);

    public bool Any() => m_consent_datas.Exists(static data => data.Value);

    /// <summary>Starts a call of the service; none when there is no address for it.</summary>
    public WebRequest? CreateRequest(string api_name, object? request_body, bool is_get_request)
    {
        if (api_name.Length == 0 || !Uri.TryCreate(m_corvane_url, UriKind.Absolute, out _))
            return null;
        string path = m_corvane_url.EndsWith(kSeparateChar) && api_name.StartsWith(kSeparateChar) ? api_name[1..] : api_name;
        var request = new WebRequest(m_corvane_url + path, is_get_request ? null : Json.WriteBytes(request_body!), kContentType_Json)
        {
            TimeOutSeconds = kTimeoutTime,
        };
        request.SetHeader("Authorization", "Bearer " + m_token);
        return request.Send();
    }

    /// <summary>Reads a finished call. An answer that says "not ok" fails without a code, and the flow goes on.</summary>
    public static bool GetResponse<T>(WebRequest? request, bool is_ignore_notfound, out T? response_body, out int error_code)
        where T : ResponseBase, new()
    {
        response_body = null;
        error_code = request switch
        {
            null => ErrorCode.FATAL_ERROR,
            { IsDone: false } => ErrorCode.NOT_FINISHED,
            { Outcome: WebOutcome.HttpError } when !is_ignore_notfound || request.Status != ErrorCode.HTTP_NOTFOUND => request.Status,
            { Outcome: not (WebOutcome.Success or WebOutcome.HttpError) } => ErrorCode.NETWORK_ERROR,
            { Answer.Length: 0 } => ErrorCode.RESPONSE_IS_EMPTY,
            _ => ErrorCode.SUCCESS,
        };
        if (error_code != ErrorCode.SUCCESS)
            return false;
        try
        {
            response_body = Json.Read<T>(Encoding.UTF8.GetString(request!.Answer));
        }
        catch (JsonException) { }
        if (response_body is null)
        {
            error_code = ErrorCode.RESPONSE_PARSE_ERROR;
            return false;
        }
        return request!.Status == ErrorCode.HTTP_NOTFOUND || response_body.ok;
    }
}
