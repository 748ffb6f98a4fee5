namespace Tavrin.Protocol;

/// <summary>The head of every request record; a command without fields of its own is sent as this alone.</summary>
public class ApiTavrinRequest
{
    public RequestHeader requestHeader = new();
}

public class RequestHeader
{
    /// <summary>The server refuses older games. Whoever changes the protocol raises it to the version that brings the change.</summary>
    public const int OldestVersion = 10001702;

    public long userId; // 0 without an account
    public string session = "";
    public int appVer;
    public long nonce; // the one-time number that the previous answer handed out
    public long timestamp; // the device's unix seconds
    public string signature = "";
}
