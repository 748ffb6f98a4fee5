namespace Tavrin.Server.Account;

/// <summary>An account found by a sign-in, for the minutes in which the player decides to take it over. Key is the number handed
/// out.</summary>
public sealed class TransferDocument : Document
{
    public long UserId { get; set; }
    public long Until { get; set; }
}

/// <summary>
/// Names and passphrases linked to accounts. Whoever gives the same ones on another device gets the account there, with a new
/// password; the old device's one stops working.
/// </summary>
internal sealed class Links(Request request)
{
    private const int ValidFor = 600;

    /// <summary>After so many wrong sign-ins of a minute a machine isn't asked any more, with that name or with any: somebody is
    /// guessing. A name that many machines guess is shut for all of them.</summary>
    private const int MostGuessesOfOne = 5,
        MostGuesses = 20,
        MostGuessers = 30;

    /// <summary>A minute, of one account: each of them costs the server as much as hundreds of other commands.</summary>
    private const int MostSaves = 5;

    public void Save(string service, string code)
    {
        var signIn = SignInCode.Parse(code);
        request.Require(signIn.IsValid, ErrorCode.GAME_AUTH_FAILED_OAUTH_PROCESS);
        string saves = "save:" + request.UserId;
        request.Require(!request.Server.Doorman.IsShut(saves, MostSaves), ErrorCode.GAME_AUTH_FAILED_LOCK_UNIQUE_ID);
        request.Server.Doorman.Count(saves);
        AccountDocument account = request.Store.Find<AccountDocument>(request.UserId)!;
        LinkDocument? other = request.Store.FindKey<LinkDocument>(KeyOf(service, signIn));
        request.Require(other is null || other.Owner == request.UserId, ErrorCode.GAME_AUTH_ALREADY_USED_UNIQUE_ID_BY_OTHER_USER);
        request.Require(!account.Links.Contains(service) || other is not null, ErrorCode.GAME_AUTH_ALREADY_SAVED_OAUTH_ACCOUNT);
        request.Store.Save(
            new LinkDocument
            {
                Owner = request.UserId,
                Id = NumberOf(service),
                Key = KeyOf(service, signIn),
                Passphrase = Passphrases.Hash(signIn.Passphrase),
            }
        );
        account.Links.Add(service);
        request.Store.Save(account);
    }

    public void Cancel(string service)
    {
        AccountDocument account = request.Store.Find<AccountDocument>(request.UserId)!;
        if (request.Store.Find<LinkDocument>(request.UserId, NumberOf(service)) is { } link)
            request.Store.Delete(link);
        account.Links.Remove(service);
        request.Store.Save(account);
    }

    /// <summary>The account behind a sign-in, and the number with which it can be taken over.</summary>
    public (string UniqueId, PlayerDocument Player, AccountDocument Account) Find(string service, string code)
    {
        var signIn = SignInCode.Parse(code);
        string key = KeyOf(service, signIn);
        Doorman doorman = request.Server.Doorman;
        (string Name, int Most)[] limits =
        [
            ("guess:" + request.Sender, MostGuesses),
            ($"guess:{request.Sender}:{key}", MostGuessesOfOne),
            ("guessed:" + key, MostGuessers),
        ];
        request.Require(!limits.Any(limit => doorman.IsShut(limit.Name, limit.Most)), ErrorCode.GAME_AUTH_FAILED_LOCK_UNIQUE_ID);
        LinkDocument? link = request.Store.FindKey<LinkDocument>(key);
        if (!Passphrases.Matches(signIn.Passphrase, link?.Passphrase) || link is null)
        {
            foreach ((string name, int _) in limits)
                doorman.Count(name);
            throw new Refusal(ErrorCode.GAME_AUTH_NOT_FOUND_USER_INFO_FROM_DB);
        }
        string uniqueId = Secrets.New();
        request.Store.Save(
            new TransferDocument
            {
                Owner = link.Owner,
                Key = Secrets.Hash(uniqueId),
                UserId = link.Owner,
                Until = request.Now + ValidFor,
            }
        );
        return (uniqueId, request.Store.Find<PlayerDocument>(link.Owner)!, request.Store.Find<AccountDocument>(link.Owner)!);
    }

    /// <summary>Moves the account to the asking device. The number stays good for its minutes: the answer may have been lost.</summary>
    public (uint UserId, string Password, long ContactId) Load(string uniqueId, string noticeToken)
    {
        TransferDocument? transfer = request.Store.FindKey<TransferDocument>(Secrets.Hash(uniqueId));
        request.Require(transfer is not null && transfer.Until > request.Now, ErrorCode.GAME_AUTH_NOT_FOUND_USER_INFO_FROM_DB);
        AccountDocument? account = request.Store.Find<AccountDocument>(transfer.UserId);
        request.Require(account is not null, ErrorCode.GAME_AUTH_NOT_FOUND_USER_INFO_FROM_DB); // deleted meanwhile
        string password = Secrets.New();
        account.PasswordHash = Secrets.Hash(password);
        account.NoticeToken = noticeToken;
        request.Store.Save(account);
        if (request.Store.Find<SessionDocument>(account.Owner) is { } session)
            request.Store.Delete(session);
        return ((uint)account.Owner, password, account.ContactId);
    }

    private static int NumberOf(string service) =>
        service switch
        {
            "google" => 1,
            "ios" => 2,
            "apple" => 3,
            _ => 4,
        };

    /// <summary>Capitals make no other name.</summary>
    private static string KeyOf(string service, SignInCode code) => service + ":" + code.Name.ToUpperInvariant();
}

/// <summary>One sign-in of an account. Key is its service and name.</summary>
public sealed class LinkDocument : Document
{
    public string Passphrase { get; set; } = "";
}
