/*
 * Creates accounts, logs players in and answers what the client shows about them. Create stores an
 * account and, through NewPlayer, its player, then hands out a password; Login checks that
 * password, brings the player's visits up to date and lets each command group react. Both open a
 * session, and both call Become before that, because the session's owner is taken from the
 * request. Info gathers the summary from the player's document and several services. Names pass
 * through CheckName, at creation and at renaming alike.
 */
using Tavrin.Server.Missions;
using Tavrin.Server.Races;
using Tavrin.Server.Shops;

namespace Tavrin.Server.Account;

/// <summary>Making an account, logging in, the player's summary and name.</summary>
public sealed class UserCommands : CommandGroup
{
    private const int LongestName = 10;

    /// <summary>Raised when the pages for terms and privacy change; players are then asked again.</summary>
    private const int TermsVersion = 1;

    private const int WebVersion = 1;

    /// <summary>
    /// Names the counter of visits. Login counts with it and DropDays tidies by it, so both must
    /// use the same text.
    /// </summary>
    private const string Visit = "login";

    /// <summary>Who comes back after so many days is welcomed back.</summary>
    private const int LongAbsence = 30;

    /// <summary>Days of a player that are remembered one by one, and how often the older ones are forgotten.</summary>
    private const int DaysKept = 400,
        TidyEvery = 30;

    [Command("user/create", AgainBecause = "finds the account again by itself; the answer holds a password")]
    public ApiTavrinResponseUserCreate Create(Request request, ApiTavrinRequestUserCreate body)
    {
        // Comes first, so that a refused name leaves no account behind.
        string name = CheckName(request, body.name);
        // A client that got no answer sends the same number again. It gets the account that was made then, with a new password.
        string? nonce = body.requestHeader.nonce == 0 ? null : $"{body.platformUserId}:{body.requestHeader.nonce}";
        // Number 0 means the client sent none: nothing is looked up and a new account is made.
        // Otherwise the key joins both values, as in "abc:42", and finds the account until its
        // first login clears the key.
        AccountDocument? account = nonce is null ? null : request.Store.FindKey<AccountDocument>(nonce);
        if (account is null)
        {
            // The client shows the terms before it makes an account.
            account = new AccountDocument
            {
                Owner = AccountDocument.Next(request.Store),
                Key = nonce,
                Device = body.platformVersion,
                Terms = TermsVersion,
            };
            // Sixteen digits: a support page shows them, and clients that count in doubles keep them.
            account.ContactId = Secrets.Number(1_000_000_000_000_000, 9_000_000_000_000_000);
            // Leads from the contact number back to the owner of the account.
            request.Store.Save(new ContactDocument { Owner = account.Owner, Key = account.ContactId.ToString() });
            // NewPlayer.Make takes owner and seed from request.UserId, so the request has to act
            // for the new user before the call.
            request.Become(account.Owner);
            NewPlayer.Make(request, name);
        }
        // An account that was found again skipped the block above, so the request becomes its user
        // here.
        request.Become(account.Owner);
        string password = Secrets.New();
        // Replaces the hash of an earlier try: only the password in the latest answer works.
        account.PasswordHash = Secrets.Hash(password);
        account.NoticeToken = body.noticeToken;
        request.Store.Save(account);
        Sessions.Open(request);
        return new ApiTavrinResponseUserCreate
        {
            userId = (uint)account.Owner,
            password = password,
            name = name,
            contactId = account.ContactId,
        };
    }

    [Command("user/login", AgainBecause = "opens another session; the answer holds it")]
    public ApiTavrinResponseUserLogin Login(Request request, ApiTavrinRequestUserLogin body)
    {
        AccountDocument? account = request.Store.Find<AccountDocument>(body.requestHeader.userId);
        // An unknown user and a wrong password get the same error code, so the answer doesn't say
        // which it was.
        if (account is null || !Secrets.Matches(body.password, account.PasswordHash))
            throw new Refusal(ErrorCode.GAME_USER_NOT_FOUND_USER);
        // From here on request.Player and the session belong to this account; before the password
        // was checked they must not.
        request.Become(account.Owner);
        if (account.Key is not null)
        {
            // The client knows its password: the number under which it could ask for a new one has served its time.
            account.Key = null;
            request.Store.Save(account);
        }

        PlayerDocument player = request.Player;
        // Each day counts once, also when the date goes back and comes again.
        bool newDay = request.Counters.Use(Visit, request.Today) == 1;
        StaminaRules.Mend(player, request.Now);
        player.LoginDays += newDay ? 1 : 0;
        player.LoginBefore = player.LastSeen(); // the first day begins without a login
        player.LastLogin = request.Now;
        // Whole days of 86400 seconds: a gap of 2591999 seconds gives 29 and no welcome, 2592000
        // gives 30. LoginBefore has to be set before LastLogin moves to now, or the gap would be
        // 0. DaysAway later chooses the comeback flag.
        if (newDay && (player.LastLogin - player.LoginBefore) / 86400 is >= LongAbsence and var away)
        {
            player.CameBack = request.Now;
            player.DaysAway = (int)away;
        }
        request.Store.Save(player);
        Sessions.Open(request);
        request.Store.DropAnswers(request.UserId, request.Now - 86400);
        // Counts days with a login, not calendar days: it runs at 30, 60, 90 and so on. Without
        // newDay, each further login on such a day would tidy again.
        if (newDay && player.LoginDays % TidyEvery == 0)
            request.Store.DropDays(request.UserId, Visit, DaysKept);
        // The groups come after the save and the new session, so they meet a player whose visit is
        // already entered. They run on each login; newDay tells them whether it is the first of
        // the day.
        foreach (CommandGroup group in Server.Groups)
            group.Login(request, newDay);
        // Raised once a day, after the groups had their turn, with the number of login days as its
        // value.
        if (newDay)
            request.Happenings.Raise("login", value: player.LoginDays);
        // Terms are asked for when the accepted version is lower than the current one: 0 against 1
        // asks, 1 against 1 doesn't. A new account starts with the current version.
        return new ApiTavrinResponseUserLogin
        {
            termsCheckFlag = account.Terms < TermsVersion ? 1 : 0,
            updateDayFlag = newDay ? 1 : 0,
            webVersion = WebVersion,
        };
    }

    [Command("user/updateTermsVersion")]
    public ApiTavrinResponseUserUpdateTermsVersion AcceptTerms(Request request)
    {
        AccountDocument account = request.Store.Find<AccountDocument>(request.UserId)!;
        // Takes the version the server has now, so the next login doesn't ask until TermsVersion
        // is raised.
        account.Terms = TermsVersion;
        request.Store.Save(account);
        return new ApiTavrinResponseUserUpdateTermsVersion();
    }

    [Command("user/updateUserName")]
    public ApiTavrinResponseUserUpdateUserName Rename(Request request, ApiTavrinRequestUserUpdateUserName body)
    {
        // A refusal in CheckName comes before the assignment, so the old name stays.
        request.Player.Name = CheckName(request, body.name);
        request.Store.Save(request.Player);
        return new ApiTavrinResponseUserUpdateUserName();
    }

    [Command("user/updateNoticeToken", AgainBecause = "sets what it is told")]
    public ApiTavrinResponseUserUpdateNoticeToken SetNoticeToken(Request request, ApiTavrinRequestUserUpdateNoticeToken body)
    {
        AccountDocument account = request.Store.Find<AccountDocument>(request.UserId)!;
        // Overwrites what Create stored; Login leaves the token alone.
        account.NoticeToken = body.noticeToken;
        request.Store.Save(account);
        return new ApiTavrinResponseUserUpdateNoticeToken();
    }

    [Command("user/info", Reads = true)]
    public ApiTavrinResponseUserInfo Info(Request request)
    {
        PlayerDocument player = request.Player;
        // The client gets progress inside the level, not the total: with 620 points in all and a
        // level that starts at 500, exp is 120.
        Levels.Level level = Server.Levels.Of(player.Exp);
        WorldProgress world = request.Service<WorldProgress>();
        return new ApiTavrinResponseUserInfo
        {
            userId = (int)request.UserId,
            profileId = player.ProfileId,
            name = player.Name,
            level = player.Level,
            notClearTutorialIdList = player.Lessons,
            exp = (int)(player.Exp - level.Start),
            maxExp = level.Length,
            machineSlotMax = Server.Levels.MachineSlots(player.Level),
            nextMachineSlotLevel = Server.Levels.NextMachineSlot(player.Level),
            userFlags = [.. Flags(request)],
            userDisplayData = Shown.Display(player),
            myTeamId = request.Service<Teams.Teams>().Membership.TeamId,
            myStationId = request.Service<Stations.Stations>().OwnNumber,
            regularStationId = request.Service<Stations.Stations>().HomeNumber,
            nextStationAt = request.Service<Stations.Stations>().NextAt,
            stamina = StaminaRules.Record(player, request.Now),
            clearNormalWorldMapId = world.HighestClearedMap,
            normalWorldProgressNo = world.ProgressNo,
            nextNormalStageChallenge = world.ChallengesToNextStage,
            worldAim = world.Aim,
        };
    }

    /// <summary>What is open for this player only: missions on the home screen, a draw.</summary>
    private static IEnumerable<UserFlag> Flags(Request request)
    {
        // The checks don't exclude each other, so a player can get several flags or none.
        Tally tally = request.Service<Tally>();
        if (tally.Step is not null)
            yield return new UserFlag { flagCode = Definitions.UserFlag.USER_MISSION_BEGINNER };
        // The end itself is outside: at the very second of expiredAt the flag is no longer sent.
        if (request.Now < DrawCampaign.NewcomerUntil(request.Player))
            yield return new UserFlag
            {
                flagCode = Definitions.UserFlag.USER_CREATED_WITHIN_3,
                startAt = request.Player.Since,
                expiredAt = DrawCampaign.NewcomerUntil(request.Player),
            };
        Window week = tally.WeekBack;
        // The highest bound that was reached wins: 95 days give the flag for 90, 75 the one for
        // 60. The last case takes the rest, which starts at 30 because Login sets DaysAway only
        // from LongAbsence on.
        if (tally.Comeback is not null)
            yield return new UserFlag
            {
                flagCode = request.Player.DaysAway switch
                {
                    >= 90 => Definitions.UserFlag.MISSION_COMEBACK_90,
                    >= 60 => Definitions.UserFlag.MISSION_COMEBACK_60,
                    _ => Definitions.UserFlag.MISSION_COMEBACK_30,
                },
                startAt = week.Start,
                expiredAt = week.End,
            };
        // Hangs on the window alone, so it can be sent without the comeback flag.
        if (request.Now < week.End)
            yield return new UserFlag
            {
                flagCode = Definitions.UserFlag.PREMIUM_PASS,
                startAt = week.Start,
                expiredAt = week.End,
            };
    }

    /// <summary>Client diagnostics. Nobody asks for them here, and what a client writes stays out of the server's log.</summary>
    [Command("user/customizeMessages")]
    public ApiTavrinResponseUserCustomizeMessages Diagnostics(Request request) => new();

    /// <summary>
    /// An unknown id is an ordinary answer with isExist false, not an error.
    /// </summary>
    [Command("user/searchUser", Reads = true)]
    public ApiTavrinResponseUserSearchUser Search(Request request, ApiTavrinRequestUserSearchUser body) =>
        new()
        {
            isExist =
                Server.People.Find(body.targetProfileId) is not null
                || PlayerDocument.WithAccount(request.Store, body.targetProfileId) is not null,
        };

    private static string CheckName(Request request, string name)
    {
        // Checked before the letters, so an empty name gets the error for its length. Ten
        // characters pass, eleven don't.
        request.Require(name.Length is >= 1 and <= LongestName, ErrorCode.GAME_USER_CREATE_NAME_LENGTH_ERROR);
        request.Require(Texts.IsName(name), ErrorCode.GAME_USER_CREATE_NAME_ERROR);
        return name;
    }
}
