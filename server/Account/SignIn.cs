namespace Tavrin.Server.Account;

/// <summary>
/// What a device shows to prove a sign-in. Each service has a name of its own for it; the other fields are alike everywhere.
/// </summary>
public sealed class SignIn : ApiTavrinRequest
{
    public string authCode = "";
    public string oauthToken = "";

    /// <summary>A player id, or the number under which an account that was found can be taken over.</summary>
    public string uniqueId = "";

    public string noticeToken = "";

    public string Code => authCode + oauthToken + uniqueId;
}

/// <summary>The account behind a sign-in.</summary>
public sealed class FoundAccount : ApiTavrinResponse
{
    public string uniqueId = "";
    public string userName = "";
    public int level;
    public long contactId;
}

/// <summary>What a device needs to log in.</summary>
public sealed class TakenAccount : ApiTavrinResponse
{
    public uint userId;
    public string password = "";
    public long contactId;
}
