/*
 * Answers the commands that tie an account to an outside sign-in and let another device take it
 * over. Save, Cancel and Confirm read the service from the request's path and leave the rules and
 * the stored documents to Links. Taking over needs two calls in order: Confirm checks name and
 * passphrase and hands out a uniqueId, then Load trades that id for a new password within 600
 * seconds.
 */
namespace Tavrin.Server.Account;

/// <summary>Linking an account to a sign-in and carrying it to another device. The four services differ in nothing but their
/// names.</summary>
public sealed class AuthCommands : CommandGroup
{
    [Command("auth/oauthStatus", Reads = true)]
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

    [Command("auth/google/save", IsAlike = true, Effort = Effort.Hash)]
    [Command("auth/ios/save", IsAlike = true, Effort = Effort.Hash)]
    [Command("auth/apple/save", IsAlike = true, Effort = Effort.Hash)]
    [Command("auth/twitter/save", IsAlike = true, Effort = Effort.Hash)]
    public ApiTavrinResponse Save(Request request, SignIn body)
    {
        // Saving the same name again replaces its passphrase, but a second name for a service
        // already linked is refused until Cancel has removed the first.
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

    [Command("auth/google/confirm", IsAlike = true, Reads = true, Effort = Effort.Hash)]
    [Command("auth/ios/confirm", IsAlike = true, Reads = true, Effort = Effort.Hash)]
    [Command("auth/apple/confirm", IsAlike = true, Reads = true, Effort = Effort.Hash)]
    [Command("auth/twitter/confirm", IsAlike = true, Reads = true, Effort = Effort.Hash)]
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

    /// <summary>
    /// The uniqueId alone decides which account is moved; the service in the path isn't looked at.
    /// Each call sets another password and ends the open session, so only the password of the
    /// latest answer works.
    /// </summary>
    [Command("auth/google/load", IsAlike = true, AgainBecause = "the answer holds a password")]
    [Command("auth/ios/load", IsAlike = true, AgainBecause = "the answer holds a password")]
    [Command("auth/apple/load", IsAlike = true, AgainBecause = "the answer holds a password")]
    [Command("auth/twitter/load", IsAlike = true, AgainBecause = "the answer holds a password")]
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

    /// <summary>
    /// "auth/google/save" gives "google". These words are also what Status looks up and what Links
    /// numbers; a fifth service needs its own number there, or it would share 4 with twitter.
    /// </summary>
    private static string ServiceOf(Request request) => request.Path.Split('/')[1];
}
