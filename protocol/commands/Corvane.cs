namespace Tavrin.Protocol.Commands;

/// <summary>"corvane/token". Sent outside the queue: the player agrees to the terms before there is a session.</summary>
public class ApiTavrinRequestCorvaneToken : ApiTavrinRequest;

/// <summary>"corvane/token"</summary>
public class ApiTavrinResponseCorvaneToken : ApiTavrinResponse
{
    public string token = ""; // base64 text of the bearer token for the consent service (decoded as UTF-8)
    public string url = ""; // the consent service's base address
    public string environment = ""; // the consent service's environment prefix
}
