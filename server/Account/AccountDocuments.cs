namespace Tavrin.Server;

/// <summary>Who may log in. Owner is the user id.</summary>
public sealed class AccountDocument : Document
{
    public string PasswordHash { get; set; } = "";
    public long ContactId { get; set; }

    /// <summary>Choices of the consent service by kind: 1 agreed, 0 refused.</summary>
    public Dictionary<int, int> Consents { get; set; } = [];

    /// <summary>Sign-ins that lead to it: google, apple, ios, twitter.</summary>
    public HashSet<string> Links { get; set; } = [];

    /// <summary>Version of the terms that were accepted.</summary>
    public int Terms { get; set; }

    public string NoticeToken { get; set; } = "";
    public string Device { get; set; } = "";

    private const int Before = 1000;

    public const long First = Before + 1;

    public static long Next(Store store) => Before + store.NextId<AccountDocument>(0);

    /// <summary>The highest account number by now.</summary>
    public static long Last(Store store) => Before + store.LastId<AccountDocument>();

    /// <summary>Where a search among all players begins, so that it doesn't always find the first ones.</summary>
    public static long Any(Store store, Chance chance) => chance.Between((int)First, (int)Last(store));

    /// <summary>
    /// The account with a contact id. Who knows the id may read and change its consents, so it can't be worked out from
    /// another one; only the first accounts have ids that follow from their number.
    /// </summary>
    public static AccountDocument? Find(Store store, long contactId)
    {
        const long Base = 5_000_000_000,
            Step = 7919;
        long owner = store.FindKey<ContactDocument>(contactId.ToString())?.Owner ?? (contactId - Base) / Step;
        return store.Find<AccountDocument>(owner) is { } account && account.ContactId == contactId ? account : null;
    }
}

/// <summary>Finds an account by its contact id, which is the key.</summary>
public sealed class ContactDocument : Document;

/// <summary>The one open session of an account; logging in again replaces it.</summary>
public sealed class SessionDocument : Document
{
    public string TextHash { get; set; } = "";

    /// <summary>Game day of the login. On the next one the player has to log in again.</summary>
    public long Day { get; set; }
}

/// <summary>A mission that was reached and that the player hasn't been told about yet.</summary>
public sealed class NoticeDocument : Document
{
    public int CampaignId { get; set; }
    public int MissionId { get; set; }

    /// <summary>A trophy or name plate that was earned, in place of a mission.</summary>
    public int ItemId { get; set; }

    /// <summary>What somebody else has decided, in place of a mission: the name of that team or racer, and a text's id.</summary>
    public string? Who { get; set; }

    public string? TextId { get; set; }
}

public sealed class PlayerDocument : Document
{
    /// <summary>The public number, 10 digits.</summary>
    public string ProfileId { get; set; } = "";

    public string Name { get; set; } = "";
    public int Level { get; set; } = 1;

    /// <summary>Experience of all levels together.</summary>
    public long Exp { get; set; }

    public string IconId { get; set; } = "";
    public int TrophyId { get; set; }
    public int PlateId { get; set; }

    /// <summary>Machine on the profile card; 0 takes the first.</summary>
    public long CardMachineId { get; set; }

    public bool HidesHistory { get; set; }
    public bool TakesNoInvitations { get; set; }

    /// <summary>Ids of the lessons that are still open.</summary>
    public List<int> Lessons { get; set; } = [];

    public StaminaValue Stamina { get; set; }
    public int LoginDays { get; set; }

    /// <summary>When the account was made.</summary>
    public long Since { get; set; }

    /// <summary>0 until the player comes for the second time.</summary>
    public long LastLogin { get; set; }

    /// <summary>The login before the last one, or when the account was made.</summary>
    public long LoginBefore { get; set; }

    /// <summary>When the player last came back after a month or more, and after how many days.</summary>
    public long CameBack { get; set; }
    public int DaysAway { get; set; }
    public long HomeStationId { get; set; }

    /// <summary>All chance around this player starts here.</summary>
    public ulong Seed { get; set; }

    public long LastSeen() => Math.Max(Since, LastLogin);

    /// <summary>Somebody by the public number. Who has given up his racer leaves the name behind, no account.</summary>
    public static PlayerDocument? WithAccount(Store store, string profileId) =>
        store.FindKey<PlayerDocument>(profileId) is { } player && store.Find<AccountDocument>(player.Owner) is not null ? player : null;
}

/// <summary>So much stamina at a moment; it grows from there.</summary>
public readonly record struct StaminaValue(int Value, long At);
