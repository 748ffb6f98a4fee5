namespace Tavrin.Protocol.Commands;

/// <summary>
/// "corvane/token". Sent outside the queue to the game API's address (a trailing slash removed) followed by
/// "/corvane/token", as a POST with the headers "Content-Type" and "accept" both "application/json; charset=UTF-8" and a
/// 30-second time-out. The sender fills the header itself: userId 0, session empty, appVer the version number sent to the
/// server, nonce a random 64-bit number, timestamp the current unix time, signature empty. The response is accepted when
/// the transfer succeeded with a non-empty body, it parses, errorCode is 0 and the decoded token is not empty; otherwise
/// the consent flow fails with its error code 110000.
/// </summary>
public class ApiTavrinRequestCorvaneToken : ApiTavrinRequest;

/// <summary>"corvane/token"</summary>
public class ApiTavrinResponseCorvaneToken : ApiTavrinResponse
{
    public string token = ""; // base64 text of the bearer token for the consent service (decoded as UTF-8)
    public string url = ""; // the consent service's base address
    public string environment = ""; // the consent service's environment prefix
}
