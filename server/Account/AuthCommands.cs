namespace Tavrin.Server.Account;

/// <summary>Linking an account to a sign-in and carrying it to another device. The four services differ in nothing but their
/// names.</summary>
public sealed class AuthCommands : CommandGroup
{
    [Command("auth/oauthStatus")]
    public ApiTavrinResponseAuthOauthStatus Status(Request request)
    {
        HashSet<string> links = request.Store.Find<AccountDocument>(request.UserId)!.Links;
        return new ApiTavrinResponseAuthOauthStatus
        {
            isSavedGoogle = links.Contains("google") ? 1 : 0,
            isSavedIos = links.Contains("ios") ? 1 : 0,
            isSavedTwitter = links.Contains("twitter") ? 1 : 0,
            isSavedApple = links.Contains("apple") ? 1 : 0,
        };
    }

    [Command("auth/google/save", IsAlike = true)]
    [Command("auth/ios/save", IsAlike = true)]
    [Command("auth/apple/save", IsAlike = true)]
    [Command("auth/twitter/save", IsAlike = true)]
    public ApiTavrinResponse Save(Request request, SignIn body)
    {
        new Links(request).Save(ServiceOf(request), body.Code);
        return new ApiTavrinResponse();
    }

    [Command("auth/google/cancel", IsAlike = true)]
    [Command("auth/ios/cancel", IsAlike = true)]
    [Command("auth/apple/cancel", IsAlike = true)]
    [Command("auth/twitter/cancel", IsAlike = true)]
    public ApiTavrinResponse Cancel(Request request)
    {
        new Links(request).Cancel(ServiceOf(request));
        return new ApiTavrinResponse();
    }

    [Command("auth/google/confirm", IsAlike = true)]
    [Command("auth/ios/confirm", IsAlike = true)]
    [Command("auth/apple/confirm", IsAlike = true)]
    [Command("auth/twitter/confirm", IsAlike = true)]
    public FoundAccount Confirm(Request request, SignIn body)
    {
        (string uniqueId, PlayerDocument player, AccountDocument account) = new Links(request).Find(ServiceOf(request), body.Code);
        return new FoundAccount
        {
            uniqueId = uniqueId,
            userName = player.Name,
            level = player.Level,
            contactId = account.ContactId,
        };
    }

    [Command("auth/google/load", IsAlike = true)]
    [Command("auth/ios/load", IsAlike = true)]
    [Command("auth/apple/load", IsAlike = true)]
    [Command("auth/twitter/load", IsAlike = true)]
    public TakenAccount Load(Request request, SignIn body)
    {
        (uint userId, string password, long contactId) = new Links(request).Load(body.uniqueId, body.noticeToken);
        return new TakenAccount
        {
            userId = userId,
            password = password,
            contactId = contactId,
        };
    }

    private static string ServiceOf(Request request) => request.Path.Split('/')[1];
}
