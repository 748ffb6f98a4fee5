namespace Tavrin.Server.Account;

/// <summary>Linking an account to a sign-in and carrying it to another device. The four services differ in nothing but their names.</summary>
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

    [Command("auth/google/save")]
    public ApiTavrinResponseAuthGoogleSave SaveGoogle(Request request, ApiTavrinRequestAuthGoogleSave body)
    {
        new Links(request).Save("google", body.authCode);
        return new ApiTavrinResponseAuthGoogleSave();
    }

    [Command("auth/google/cancel")]
    public ApiTavrinResponseAuthGoogleCancel CancelGoogle(Request request)
    {
        new Links(request).Cancel("google");
        return new ApiTavrinResponseAuthGoogleCancel();
    }

    [Command("auth/google/confirm")]
    public ApiTavrinResponseAuthGoogleConfirm ConfirmGoogle(Request request, ApiTavrinRequestAuthGoogleConfirm body)
    {
        (string uniqueId, PlayerDocument player, AccountDocument account) = new Links(request).Find("google", body.authCode);
        return new ApiTavrinResponseAuthGoogleConfirm { uniqueId = uniqueId, userName = player.Name, level = player.Level, contactId = account.ContactId };
    }

    [Command("auth/google/load")]
    public ApiTavrinResponseAuthGoogleLoad LoadGoogle(Request request, ApiTavrinRequestAuthGoogleLoad body)
    {
        (uint userId, string password, long contactId) = new Links(request).Load(body.uniqueId, body.noticeToken);
        return new ApiTavrinResponseAuthGoogleLoad { userId = userId, password = password, contactId = contactId };
    }

    [Command("auth/ios/save")]
    public ApiTavrinResponseAuthIosSave SaveIos(Request request, ApiTavrinRequestAuthIosSave body)
    {
        new Links(request).Save("ios", body.uniqueId);
        return new ApiTavrinResponseAuthIosSave();
    }

    [Command("auth/ios/cancel")]
    public ApiTavrinResponseAuthIosCancel CancelIos(Request request)
    {
        new Links(request).Cancel("ios");
        return new ApiTavrinResponseAuthIosCancel();
    }

    [Command("auth/ios/confirm")]
    public ApiTavrinResponseAuthIosConfirm ConfirmIos(Request request, ApiTavrinRequestAuthIosConfirm body)
    {
        (string uniqueId, PlayerDocument player, AccountDocument account) = new Links(request).Find("ios", body.uniqueId);
        return new ApiTavrinResponseAuthIosConfirm { uniqueId = uniqueId, userName = player.Name, level = player.Level, contactId = account.ContactId };
    }

    [Command("auth/ios/load")]
    public ApiTavrinResponseAuthIosLoad LoadIos(Request request, ApiTavrinRequestAuthIosLoad body)
    {
        (uint userId, string password, long contactId) = new Links(request).Load(body.uniqueId, body.noticeToken);
        return new ApiTavrinResponseAuthIosLoad { userId = userId, password = password, contactId = contactId };
    }

    [Command("auth/apple/save")]
    public ApiTavrinResponseAuthAppleSave SaveApple(Request request, ApiTavrinRequestAuthAppleSave body)
    {
        new Links(request).Save("apple", body.oauthToken);
        return new ApiTavrinResponseAuthAppleSave();
    }

    [Command("auth/apple/cancel")]
    public ApiTavrinResponseAuthAppleCancel CancelApple(Request request)
    {
        new Links(request).Cancel("apple");
        return new ApiTavrinResponseAuthAppleCancel();
    }

    [Command("auth/apple/confirm")]
    public ApiTavrinResponseAuthAppleConfirm ConfirmApple(Request request, ApiTavrinRequestAuthAppleConfirm body)
    {
        (string uniqueId, PlayerDocument player, AccountDocument account) = new Links(request).Find("apple", body.oauthToken);
        return new ApiTavrinResponseAuthAppleConfirm { uniqueId = uniqueId, userName = player.Name, level = player.Level, contactId = account.ContactId };
    }

    [Command("auth/apple/load")]
    public ApiTavrinResponseAuthAppleLoad LoadApple(Request request, ApiTavrinRequestAuthAppleLoad body)
    {
        (uint userId, string password, long contactId) = new Links(request).Load(body.uniqueId, body.noticeToken);
        return new ApiTavrinResponseAuthAppleLoad { userId = userId, password = password, contactId = contactId };
    }

    [Command("auth/twitter/save")]
    public ApiTavrinResponseAuthTwitterSave SaveTwitter(Request request, ApiTavrinRequestAuthTwitterSave body)
    {
        new Links(request).Save("twitter", body.oauthToken);
        return new ApiTavrinResponseAuthTwitterSave();
    }

    [Command("auth/twitter/cancel")]
    public ApiTavrinResponseAuthTwitterCancel CancelTwitter(Request request)
    {
        new Links(request).Cancel("twitter");
        return new ApiTavrinResponseAuthTwitterCancel();
    }

    [Command("auth/twitter/confirm")]
    public ApiTavrinResponseAuthTwitterConfirm ConfirmTwitter(Request request, ApiTavrinRequestAuthTwitterConfirm body)
    {
        (string uniqueId, PlayerDocument player, AccountDocument account) = new Links(request).Find("twitter", body.oauthToken);
        return new ApiTavrinResponseAuthTwitterConfirm { uniqueId = uniqueId, userName = player.Name, level = player.Level, contactId = account.ContactId };
    }

    [Command("auth/twitter/load")]
    public ApiTavrinResponseAuthTwitterLoad LoadTwitter(Request request, ApiTavrinRequestAuthTwitterLoad body)
    {
        (uint userId, string password, long contactId) = new Links(request).Load(body.uniqueId, body.noticeToken);
        return new ApiTavrinResponseAuthTwitterLoad { userId = userId, password = password, contactId = contactId };
    }
}
