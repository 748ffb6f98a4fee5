using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Server;

/// <summary>A player's device as the server sees it: signed requests, one-time numbers, a session.</summary>
sealed class TestClient(string address) : IDisposable
{
    readonly HttpClient _http = new();
    string _session = "";

    public long UserId { get; private set; }

    public string Password { get; private set; } = "";

    /// <summary>The number that the next request carries. Set it back to send a request again.</summary>
    public long Nonce { get; set; }

    /// <summary>Code of the last answer.</summary>
    public int Code { get; private set; }

    public ResponseHeader Header { get; private set; } = new();

    public static async Task<TestClient> NewPlayerAsync(string address)
    {
        TestClient client = new(address);
        ApiTavrinResponseUserCreate answer = await client.CallAsync<ApiTavrinResponseUserCreate>("user/create", new ApiTavrinRequestUserCreate { name = "Racer", platformUserId = "0" });
        client.UserId = answer.userId;
        client.Password = answer.password;
        return client;
    }

    public async Task<ApiTavrinResponseUserLogin> LoginAsync()
    {
        _session = "";
        return await CallAsync<ApiTavrinResponseUserLogin>("user/login", new ApiTavrinRequestUserLogin { password = Password });
    }

    /// <summary>Sends a command that has to succeed.</summary>
    public async Task<T> DoAsync<T>(string path, ApiTavrinRequest? request = null) where T : ApiTavrinResponse, new()
    {
        T answer = await CallAsync<T>(path, request);
        Assert.True(Code == 0, $"{path}: {Code} {Header.message}");
        return answer;
    }

    public async Task<T> CallAsync<T>(string path, ApiTavrinRequest? request = null) where T : ApiTavrinResponse, new()
    {
        request ??= new ApiTavrinRequest();
        request.requestHeader = new RequestHeader { userId = UserId, session = _session, nonce = Nonce };
        byte[] body = await SendAsync(path, HTTPSignature.InsertSignature(Json.WriteBytes(request))!);
        Assert.True(HTTPSignature.ValidateSignature(body), $"{path}: the answer isn't signed");
        T answer = Json.Read<T>(body)!;
        Header = answer.responseHeader;
        Code = Header.errorCode;
        Nonce = Header.nonce;
        if (_session == "")
        {
            _session = Header.session;
        }
        return answer;
    }

    public async Task<byte[]> SendAsync(string path, byte[] body)
    {
        using HttpResponseMessage answer = await _http.PostAsync($"{address}/api/{path}", new ByteArrayContent(body));
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsByteArrayAsync();
    }

    public void Dispose() => _http.Dispose();
}
