namespace Tavrin.Client.Network;

/// <summary>One request to the web, behind an interface that a stand-in can take.</summary>
public interface IWebRequestWrapper : IDisposable
{
    string url { get; set; }

    /// <summary>Gets the answer when all of it is here.</summary>
    Action<byte[]>? downloadHandler { get; set; }

    /// <summary>What is sent; with it the request is a POST.</summary>
    byte[]? uploadHandler { get; set; }

    /// <summary>Seconds.</summary>
    int timeout { get; set; }
    long responseCode { get; }
    bool isDone { get; }
    ulong downloadedBytes { get; }
    ulong uploadedBytes { get; }
    string error { get; }
    bool isNetworkError { get; }
    byte[] downloadHandlerData { get; }
    Operation SendWebRequest();
    void Abort();
    Dictionary<string, string> GetResponseHeaders();
    void SetRequestHeader(string name, string value);
}

/// <summary>Passes everything on to the engine's request.</summary>
public sealed class WebRequestWrapper : IWebRequestWrapper
{
    private readonly WebRequest m_request;

    public WebRequestWrapper(WebRequest request)
    {
        m_request = request;
        request.Completed += () =>
        {
            if (request.Status > 0)
                downloadHandler?.Invoke(request.Answer);
        };
    }

    public string url
    {
        get => m_request.Address;
        set => m_request.Address = value;
    }

    public Action<byte[]>? downloadHandler { get; set; }

    public byte[]? uploadHandler
    {
        get => m_request.Body;
        set => m_request.Body = value;
    }

    public int timeout
    {
        get => (int)m_request.TimeOutSeconds;
        set => m_request.TimeOutSeconds = value;
    }

    public long responseCode => m_request.Status;
    public bool isDone => m_request.IsDone;
    public ulong downloadedBytes => (ulong)m_request.Arrived;

    /// <summary>The engine doesn't count them: all or none.</summary>
    public ulong uploadedBytes => m_request.Status > 0 ? (ulong)(m_request.Body?.Length ?? 0) : 0;
    public string error => m_request.ErrorText;
    public bool isNetworkError => m_request.Outcome is WebOutcome.NoAnswer or WebOutcome.TimeOut or WebOutcome.Aborted;
    public byte[] downloadHandlerData => m_request.Answer;

    public Operation SendWebRequest() => m_request.Send();

    public void Abort() => m_request.Abort();

    public void Dispose() => m_request.Dispose();

    public Dictionary<string, string> GetResponseHeaders() => m_request.GetAnswerHeaders();

    public void SetRequestHeader(string name, string value) => m_request.SetHeader(name, value);
}
