namespace Tavrin.Protocol;

/// <summary>The head of every response record.</summary>
public class ApiTavrinResponse
{
    public ResponseHeader responseHeader = new();
}

public class ResponseHeader
{
    public int errorCode; // ErrorCode; 0 = success
    public string session = "";
    public long date; // the server's unix seconds, base of the client's server clock
    public string message = ""; // shown to the player with an error
    public int serverVersion;
    public bool isMissionNotice; // mission notices wait to be fetched
    public long tillForcedRelog; // not 0 while a changed server version is still accepted
    public long nonce; // the one-time number that the next request must carry
    public long timestamp;
    public string signature = "";
}
