/*
 * Answers the userCup commands and also acts for cups as chat room and as source of badges. The
 * methods ask the request for their helpers: Cups finds cups, tickets and entrants, and CupRecords
 * turns a cup into the record that is sent. Preview and Create both build the cup with Make, which
 * does the checks; only Create goes on to take the price, number the cup and save it. Get and Poll
 * share LookAt, which brings the talk up to date before the record is built. Receive marks the
 * player's ticket, then collects what is due to an entrant and to the host and gives it in one go.
 * The class holds no fields but constants, so state lives in the documents and services.
 */
using Tavrin.Server.Missions;
using Tavrin.Server.Profiles;
using Tavrin.Server.Teams;

namespace Tavrin.Server.Cups;

/// <summary>Cups that players hold: finding, opening, following and finishing them.</summary>
public sealed class CupCommands : CommandGroup, IRooms, IBadges
{
    private const int PollMilliseconds = 5000;
    /// <summary>
    /// All in seconds. Offered starts lie at least FirstStart ahead and fall on multiples of
    /// StartStep, a cup may start at most six hours from now, and KeptPrice is how far back Create
    /// looks for a price.
    /// </summary>
    private const int FirstStart = 600,
        StartStep = 300,
        LatestStart = 6 * 3600,
        KeptPrice = 3600;
    /// <summary>
    /// Counted in UTF-16 units, as string.Length does, so many emoji take two or more.
    /// </summary>
    private const int LongestName = 20,
        LongestText = 500;

    /// <summary>More than a player can be in, hold and see in a list.</summary>
    private const int MostFetched = 50;

    /// <summary>Wrong keys of one player a minute: most people take short ones.</summary>
    private const int MostTries = 20;

    /// <summary>The talk goes on for a day after the last round.</summary>
    private const int TalkAfter = 86400;

    public string Word => "cup";

    /// <summary>
    /// Reading has no time limit, while writing ends TalkAfter seconds after the last round's
    /// start: one that starts at 1,000,000 takes posts until just before 1,086,400. An unknown cup
    /// and a closed one get the same refusal code.
    /// </summary>
    public void Enter(Request request, long id, bool writes)
    {
        Cups cups = request.Service<Cups>();
        CupDocument? cup = cups.Find(id);
        request.Require(cup is not null && (!writes || request.Now < cup.Starts[^1] + TalkAfter), ErrorCode.GAME_CHAT_CLOSED_ROOM);
        if (writes && !cups.IsTold(cup))
            throw new Refusal(ErrorCode.GAME_CHAT_CLOSED_ROOM, "Enter the cup first: this talk is for those who are in it. ");
        // Comes after the refusals, so a refused request doesn't touch the talk.
        request.Service<CupTalk>().CatchUp(cup);
    }

    public bool Hears(Request request, long id) => request.Service<Cups>().IsTold(request.Service<Cups>().Get(id));

    /// <summary>
    /// The host belongs to the room without having entered the cup. Profile ids are compared here,
    /// not user ids.
    /// </summary>
    public bool Holds(Request request, long id, string profileId)
    {
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(id);
        return cup.HostProfile == profileId || cups.Entrants(cup).Exists(entrant => entrant.ProfileId == profileId);
    }

    /// <summary>
    /// The cast binds to Math.Max alone, so whole seconds are divided and the rest is dropped: 119
    /// seconds left give 1, and 59 give 0 although Enter still lets players write.
    /// </summary>
    public int MinutesLeft(Request request, long id) =>
        (int)Math.Max(0, request.Service<Cups>().Get(id).Starts[^1] + TalkAfter - request.Now) / 60;

    /// <summary>
    /// Each start is raised to at least FirstStart from now and then rounded up to a multiple of
    /// StartStep, as Make demands. With Now at 1000 and an offset of 600 or less, 1899 / 300 * 300
    /// gives 1800. Several short offsets can end at the same time, which Distinct removes.
    /// </summary>
    [Command("userCup/planList", Reads = true)]
    public ApiTavrinResponseUserCupPlanList Plans(Request request) =>
        new()
        {
            planList = [.. Server.Cups.Offers(request.Calendar, request.Now)],
            startAtList =
            [
                .. Server
                    .Cups.Starts.Select(after =>
                        (uint)((request.Now + Math.Max(FirstStart, after) + StartStep - 1) / StartStep * StartStep)
                    )
                    .Distinct(),
            ],
            regulationDetailBodyList = [.. PartRules.Bodies],
            regulationDetailMotorList = [.. PartRules.Motors],
        };

    [Command("userCup/filterList", Reads = true)]
    public ApiTavrinResponseUserCupFilterList Filters(Request request) =>
        new()
        {
            regulationDetailBodyList = [.. PartRules.Bodies],
            regulationDetailMotorList = [.. PartRules.Motors],
            filterCapacityList = [.. Server.Cups.Plans.Select(plan => plan.capacity)],
        };

    /// <summary>
    /// The body goes through JSON to become the one that Create takes, so that Make can check both
    /// alike; this needs the same field names in both types. Nothing is saved, the cup has no Id
    /// yet, and the creation cost isn't looked at.
    /// </summary>
    [Command("userCup/confirmCreate", Reads = true)]
    public ApiTavrinResponseUserCupConfirmCreate Preview(Request request, ApiTavrinRequestUserCupConfirmCreate body) =>
        new()
        {
            userCup = request.Service<CupRecords>().Full(Make(request, Json.Read<ApiTavrinRequestUserCupCreate>(Json.WriteBytes(body))!)),
        };

    /// <summary>
    /// The order matters: Make and the price check can refuse before anything is taken, and payment
    /// comes before the cup gets its number and is saved.
    /// </summary>
    [Command("userCup/create")]
    public ApiTavrinResponseUserCupCreate Create(Request request, ApiTavrinRequestUserCupCreate body)
    {
        CupDocument cup = Make(request, body);
        // A price that was read a moment ago still holds.
        SimpleItem? cost = Server
            .Cups.Plans.Concat(Server.Cups.Offers(request.Calendar, request.Now))
            .Concat(Server.Cups.Offers(request.Calendar, request.Now - KeptPrice))
            .Where(plan => plan.planId == cup.PlanId)
            .SelectMany(static plan => plan.costList)
            .FirstOrDefault(cost => Same(cost, body.costItemId, body.costItemQuantity));
        // The item and quantity sent only pick one of the costs known here, and that one is paid.
        // A cost passes if it stands in the plan itself, in the offers of now or in those of an
        // hour ago; one that ended between then and now is still found.
        request.Require(cost is not null, ErrorCode.GAME_USER_CUP_NOT_FOUND_PLAN_CREATE_COST);
        request.Ledger.Pay([cost]);
        // The number must be set before the saving and the invitation, as Invite writes cup.Id
        // into its post. Cups of players are numbered from WorldCups.FirstOwn.
        cup.Id = request.Store.NextId<CupDocument>(0, first: WorldCups.FirstOwn);
        request.Store.Save(cup);
        // The host has a ticket without entering; Receive needs one to mark the host's share as
        // handed out.
        request.Store.Save(request.Service<Cups>().Ticket(cup));
        request.Happenings.Raise("usercup.create");
        // Only a cup on a station's course is announced there, and only if it is open to all: one
        // with a code stays out of that room.
        if (body.ugcId != 0 && cup.Code == CupKey.OpenToAll)
            Invite(request, cup, $"station:{Stations.StationRace.StationOf(body.ugcId)}", "TEXT_ID_USER_CUP_STATION_INVITATION");
        Server.People.Expect(cup.Course, cup.Laps);
        return new ApiTavrinResponseUserCupCreate { userCup = request.Service<CupRecords>().Full(cup) };
    }

    /// <summary>
    /// Callers build the room's name from a kind and a number, such as team:12. The post carries
    /// the cup's number as its only value.
    /// </summary>
    private static ChatPost Invite(Request request, CupDocument cup, string room, string textId) =>
        request.Service<Rooms>().Tell(room, "inviteUserCup", textId, new() { ["userCupId"] = cup.Id });

    [Command("userCup/get", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseUserCupGet Get(Request request, ApiTavrinRequestUserCupGet body) =>
        new() { userCup = LookAt(request, body.userCupId), waitPollingMilliSecond = PollMilliseconds };

    /// <summary>
    /// Repeated ids are dropped before the limit applies, so they don't use up places. Ids without
    /// a cup are left out by OfType, which skips nulls, so the answer can be shorter than the
    /// question.
    /// </summary>
    [Command("userCup/fetch", Reads = true)]
    public ApiTavrinResponseUserCupFetch Fetch(Request request, ApiTavrinRequestUserCupFetch body) =>
        new()
        {
            userCupList =
            [
                .. body
                    .userCupIdList.Distinct()
                    .Take(MostFetched)
                    .Select(id => request.Service<Cups>().Find(id))
                    .OfType<CupDocument>()
                    .Select(request.Service<CupRecords>().Full),
            ],
        };

    [Command("userCup/getByRoomId", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseUserCupGetByRoomId FindCode(Request request, ApiTavrinRequestUserCupGetByRoomId body)
    {
        string tries = "cup:" + request.UserId;
        // The count is tested first, so once it is reached even a right code is refused, without
        // being looked up. Both cases give the same error.
        if (Server.Doorman.IsShut(tries, MostTries) || request.Service<Cups>().FindCode(body.roomId) is not { } cup)
        {
            // Tries made while shut count as well; a right code that gets through doesn't.
            Server.Doorman.Count(tries);
            throw new Refusal(ErrorCode.GAME_USER_CUP_ILLEGAL_ROOM_ID);
        }
        // Must precede Full, so that the record is built from the state after unlocking.
        request.Service<Cups>().Unlock(cup);
        return new ApiTavrinResponseUserCupGetByRoomId { userCup = request.Service<CupRecords>().Full(cup) };
    }

    /// <summary>
    /// Looks through open cups only; a host without one gives an empty list, not a refusal.
    /// </summary>
    [Command("userCup/getByUserId", Reads = true)]
    public ApiTavrinResponseUserCupGetByUserId FindHost(Request request, ApiTavrinRequestUserCupGetByUserId body) =>
        new()
        {
            userCupList =
            [
                .. request.Service<Cups>().Open.Where(cup => cup.HostProfile == body.profileId).Select(request.Service<CupRecords>().Full),
            ],
        };

    /// <summary>Only what changes while somebody looks on.</summary>
    [Command("userCup/polling", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseUserCupPolling Poll(Request request, ApiTavrinRequestUserCupPolling body)
    {
        // The full record is built here as in Get; just the answer is smaller.
        UserCup cup = LookAt(request, body.userCupId);
        return new ApiTavrinResponseUserCupPolling
        {
            status = cup.status,
            startAt = (uint)cup.startAt,
            endAt = (uint)cup.endAt,
            remainEntryTimeMinutes = cup.remainEntryTimeMinutes,
            isEntryTournament = cup.isEntryTournament,
            isEntryNextRace = cup.isEntryNextRace,
            round = cup.round,
            roundText = cup.roundText,
            confirmedRound = cup.confirmedRound,
            scheduleList = cup.scheduleList,
            latestChatPost = cup.latestChatPost,
            isAbleReceiveReward = cup.isAbleReceiveReward,
            entryCount = cup.entryCount,
            bestEntry = cup.bestEntry,
        };
    }

    [Command("userCup/entryUserList", Reads = true)]
    public ApiTavrinResponseUserCupEntryUserList Entrants(Request request, ApiTavrinRequestUserCupEntryUserList body)
    {
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(body.userCupId);
        return new ApiTavrinResponseUserCupEntryUserList
        {
            entryList = [.. cups.Entrants(cup).Select(entrant => request.Service<CupRecords>().Entry(cup, entrant))],
        };
    }

    [Command("userCup/simple/search", Reads = true)]
    public ApiTavrinResponseUserCupSimpleSearch Search(Request request, ApiTavrinRequestUserCupSimpleSearch body)
    {
        CupRecords records = request.Service<CupRecords>();
        Cups cups = request.Service<Cups>();
        // Leaves out cups that are full, that the player hosts or that the player is already in.
        // Time range and capacity are ignored at 0 or below, but the two rule groups only below 0,
        // because 0 is compared like any other group. The time range is in hours: 2 lets through
        // starts up to 7200 seconds from now.
        IEnumerable<CupDocument> found = cups.Open.Where(cup =>
            cups.HasRoom(cup)
            && cup.Host != request.UserId
            && cups.Mine(cup) is null
            && (body.filterTimeRange <= 0 || cup.Starts[0] <= request.Now + body.filterTimeRange * 3600)
            && (body.filterRegulationGroupIdBody < 0 || cup.BodyRule == body.filterRegulationGroupIdBody)
            && (body.filterRegulationGroupIdMotor < 0 || cup.MotorRule == body.filterRegulationGroupIdMotor)
            && (body.filterCapacity <= 0 || cups.Plan(cup).capacity == body.filterCapacity)
        );
        // An unknown sort type falls back to the first round's start. The list is made here
        // because the query runs only when it is read.
        List<CupDocument> sorted =
        [
            .. found.OrderBy(cup =>
                body.sortType switch
                {
                    "capacity" => cups.Entrants(cup).Count,
                    "entryFee" => cup.Fee.quantity,
                    _ => cup.Starts[0],
                }
            ),
        ];
        // Any order but "asc", an empty one included, counts as descending. Reversing also turns
        // round cups with equal keys.
        if (body.sortOrder != "asc")
            sorted.Reverse();
        return new ApiTavrinResponseUserCupSimpleSearch { userCupList = [.. sorted.Select(records.Short)] };
    }

    /// <summary>
    /// Cups that are over stay in this list until their reward is received; after that History
    /// shows them.
    /// </summary>
    [Command("userCup/simple/entryList", Reads = true)]
    public ApiTavrinResponseUserCupSimpleEntryList Running(Request request) =>
        new()
        {
            entryLimitCount = CupRules.MostEntries,
            userCupList =
            [
                .. request
                    .Service<Cups>()
                    .Unrewarded.OrderBy(static own => own.Cup.Starts[0])
                    .Select(own => request.Service<CupRecords>().Short(own.Cup)),
            ],
        };

    [Command("userCup/simple/historyList", Reads = true)]
    public ApiTavrinResponseUserCupSimpleHistoryList History(Request request) =>
        new()
        {
            userCupList =
            [
                .. request
                    .Service<Cups>()
                    .Own.Where(own => own.Cup.IsOver && own.Ticket.IsRewarded)
                    .Select(own => request.Service<CupRecords>().Short(own.Cup)),
            ],
        };

    /// <summary>Tells the player's team about a cup, once.</summary>
    [Command("userCup/inviteTeam")]
    public ApiTavrinResponseUserCupInviteTeam Invite(Request request, ApiTavrinRequestUserCupInviteTeam body)
    {
        TeamDocument team = request.Service<Teams.Teams>().Get();
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(body.userCupId);
        // Checked before the counter is used, so a refused invitation doesn't spend the only one.
        request.Require(cups.Status(cup) == CupStatus.Open && cups.IsTold(cup), ErrorCode.GAME_USER_CUP_NOT_ACCEPTING_ENTRY);
        // Use returns the count with this call included: the first gives 1 and goes on, a second
        // gives 2 and ends in an answer without a post.
        if (request.Counters.Use($"cup.invited:{cup.Id}", Counters.Ever) > 1)
            return new ApiTavrinResponseUserCupInviteTeam();
        if (cup.Code != CupKey.OpenToAll)
        {
            // A cup with a code also notes the team, and is saved before the post goes out; an
            // open cup needs no such note.
            cup.InvitedTeams.Add((int)team.Id);
            request.Store.Save(cup);
        }
        return new ApiTavrinResponseUserCupInviteTeam { chatPost = Invite(request, cup, $"team:{team.Id}", "TEXT_ID_USER_CUP_INVITATION") };
    }

    [Command("userCup/receiveReward")]
    public ApiTavrinResponseUserCupReceiveReward Receive(Request request, ApiTavrinRequestUserCupReceiveReward body)
    {
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(body.userCupId);
        CupTicketDocument ticket = cups.Ticket(cup);
        CupEntrant? own = cups.Mine(cup);
        // Either role is enough: a host who didn't race passes, and so does an entrant who isn't
        // the host.
        request.Require(
            cup.IsOver && !ticket.IsRewarded && (own is not null || cup.Host == request.UserId),
            ErrorCode.GAME_USER_CUP_NOT_RECEIVING_PERIOD
        );
        // This flag is what makes a repeated call fail the check above, so it has to be set
        // whether or not there is anything to give.
        ticket.IsRewarded = true;
        cups.See(cup, ticket, cup.Rounds.Count); // the result tells how they ended

        ApiTavrinResponseUserCupReceiveReward answer = new();
        if (own is not null && cup.Entrants.Count > 1) // who was alone in the cup has beaten nobody
            RewardEntrant(request, cup, own, answer);
        if (cup.Host == request.UserId)
            RewardHost(request, cup, answer);
        // A player who both raced and hosted gets both parts in this single call. Lists that the
        // limits left unfilled add nothing.
        request.Ledger.Give(
            answer
                .rankingRewardList.Concat(answer.winningPointRewardList)
                .SelectMany(reward => reward.rewardList)
                .Concat(answer.ownerRevenueList)
        );
        // Built last, so that it shows the ticket as already rewarded.
        answer.userCup = request.Service<CupRecords>().Full(cup);
        answer.userCupEntry = answer.userCup.myEntry;
        return answer;
    }

    /// <summary>
    /// Experience and the win count even beyond the day's limit; only the items for rank and points
    /// stop there.
    /// </summary>
    private void RewardEntrant(Request request, CupDocument cup, CupEntrant own, ApiTavrinResponseUserCupReceiveReward answer)
    {
        request.Service<Experience>().Add(Server.Economy.Int("player.expOther.userCup"), isSeen: false);
        // Winning a cup that one hosts oneself doesn't count as a win.
        if (own.Rank == 1 && cup.Host != request.UserId)
            request.Happenings.Raise("usercup.win");
        // The count includes this cup, so the first MostEntries cups of a day pay and later ones
        // leave both lists as they were.
        if (request.Counters.Use("cup.reward", DayOf(request, cup)) > CupRules.MostEntries)
            return;
        UserCupPlan plan = request.Service<Cups>().Paid(cup);
        // Ranges include both ends: one from 2 to 3 rewards the second and the third. Rank and
        // points are looked up apart, so one entrant can gain from both lists.
        answer.rankingRewardList = plan.rankingRewardList.FindAll(reward => own.Rank >= reward.rangeStart && own.Rank <= reward.rangeEnd);
        answer.winningPointRewardList = plan.winningPointRewardList.FindAll(reward =>
            own.Points >= reward.rangeStart && own.Points <= reward.rangeEnd
        );
    }

    private static void RewardHost(Request request, CupDocument cup, ApiTavrinResponseUserCupReceiveReward answer)
    {
        // The host's own entry isn't a guest. With a share of 5, a cup of eight entrants that
        // includes the host brings 7 * 5 = 35.
        int guests = cup.Entrants.Count(entrant => entrant.UserId != request.UserId);
        // Guests are tested first, so a cup without any doesn't use up one of the day's places.
        // New items are made for the answer because multiplying in the plan's own list would
        // change its quantities for later cups.
        if (guests > 0 && request.Counters.Use("cup.hosted", DayOf(request, cup)) <= CupRules.MostEntries)
            answer.ownerRevenueList =
            [
                .. request
                    .Service<Cups>()
                    .Paid(cup)
                    .revenueList.Select(share => new SimpleItem
                    {
                        itemId = share.itemId,
                        rarity = share.rarity,
                        quantity = share.quantity * guests,
                    }),
            ];
        // Raised even when the day's limit is passed or nobody came; the second one then carries
        // 0.
        request.Happenings.Raise("usercup.host");
        request.Happenings.Raise("usercup.guests", guests);
    }

    /// <summary>Rewards are limited by the cup's own day: who looks at several days' results at once loses nothing.</summary>
    private static string DayOf(Request request, CupDocument cup) => request.Calendar.Window("day", cup.Starts[^1]).Period;

    public override bool Tidy(Request request) => request.Service<Cups>().Tidy();

    public IEnumerable<Badge> Badges(Request request)
    {
        Cups cups = request.Service<Cups>();
        List<(CupDocument Cup, CupTicketDocument Ticket)> own = [.. cups.Unrewarded];
        // Splits the cups that the player races in: true holds those with results not yet seen.
        // Seen at 2 with three rounds run lands there, and Receive clears it by setting Seen to
        // the number of rounds.
        ILookup<bool, CupDocument> raced = own.Where(held => cups.Mine(held.Cup) is not null)
            .ToLookup(static held => held.Ticket.Seen < held.Cup.Rounds.Count, static held => held.Cup);
        // Taken from all unrewarded cups, so those that the player only hosts count here too.
        ILookup<bool, CupDocument> over = own.Select(static held => held.Cup).ToLookup(static cup => cup.IsOver);
        // A lookup gives an empty sequence for a missing key, so no case needs a test. After two
        // rounds Starts[2] is the third round's start; cups that are over must be filtered out
        // first, as they have no next start to index.
        return
        [
            .. BadgeCommands.Marks(
                Definitions.Button.FOOTER_RACE_USER_CUP,
                Definitions.Badge.RULE_USER_CUP_MANY_RACE_RESULT,
                raced[true].Count(),
                raced[false].Where(static cup => !cup.IsOver).Select(static cup => cup.Starts[cup.Rounds.Count])
            ),
            .. BadgeCommands.Marks(
                Definitions.Button.FOOTER_RACE_USER_CUP,
                Definitions.Badge.RULE_USER_CUP_MANY_RESULT,
                over[true].Count(),
                over[false].Select(static cup => cup.Starts[^1])
            ),
        ];
    }

    /// <summary>The cup's screen reads its talk only when there is a new post.</summary>
    private static UserCup LookAt(Request request, int id)
    {
        CupDocument cup = request.Service<Cups>().Get(id);
        // Has to run before Full, whose record carries latestChatPost.
        request.Service<CupTalk>().CatchUp(cup);
        return request.Service<CupRecords>().Full(cup);
    }

    /// <summary>The cup that a player asks for, checked but neither paid nor kept.</summary>
    private CupDocument Make(Request request, ApiTavrinRequestUserCupCreate body)
    {
        UserCupPlan? plan = Server.Cups.Plan(body.planId);
        request.Require(plan is not null, ErrorCode.GAME_USER_CUP_NOT_FOUND_PLAN);
        // As with the cost, what was sent only selects a fee from the plan's list; the listed item
        // is what the cup keeps.
        SimpleItem? fee = plan.entryFeeList.Find(fee => Same(fee, body.entryFeeItemId, body.entryFeeItemQuantity));
        request.Require(fee is not null, ErrorCode.GAME_USER_CUP_NOT_FOUND_PLAN_ENTRY_FEE);
        // Leaves time for entering before entry closes; a start exactly on this limit is still
        // refused.
        request.Require(body.startAt > request.Now + CupRules.Closing + CupRules.LeastEntry, ErrorCode.GAME_USER_CUP_IMPOSSIBLE_START_TIME);
        // With Now at 1000 the limit is 22600, so 22500 is the last start that passes, being a
        // multiple of 300.
        request.Require(
            body.startAt % StartStep == 0 && body.startAt <= request.Now + LatestStart,
            ErrorCode.GAME_USER_CUP_ILLEGAL_START_TIME
        );
        // A host can have one unfinished cup at a time; one that is over but not yet rewarded
        // doesn't stand in the way.
        request.Require(
            !request.Service<Cups>().Unrewarded.Any(own => own.Cup.Host == request.UserId && !own.Cup.IsOver),
            ErrorCode.GAME_USER_CUP_EXIST_UNFINISHED
        );
        // The code must be in range and not in use. FindCode has to return null for OpenToAll too,
        // or no open cup could be made.
        request.Require(
            body.roomId is >= CupKey.OpenToAll and <= CupKey.Last && request.Service<Cups>().FindCode(body.roomId) is null,
            ErrorCode.GAME_USER_CUP_CONFLICT_ROOM_ID
        );
        // The length is taken before the trimming below, so spaces at the ends count towards the
        // limit.
        request.Require(body.name.Length <= LongestName && Texts.IsName(body.name), ErrorCode.GAME_USER_CUP_NAME_CONTAINS_NGWORD);
        request.Require(
            body.description.Length <= LongestText && Texts.IsAllowed(body.description, severalLines: true),
            ErrorCode.GAME_USER_CUP_DESCRIPTION_CONTAINS_NGWORD
        );
        request.Require(
            PartRules.IsKnown(PartRules.Bodies, body.regulationGroupIdBody)
                && PartRules.IsKnown(PartRules.Motors, body.regulationGroupIdMotor),
            ErrorCode.GAME_USER_CUP_NOT_FOUND_REGULATION
        );

        (Course course, int laps) = CourseOf(request, body);
        PlayerDocument player = request.Player;
        // Rounds are spaced by Pause: three of them start at startAt, startAt + Pause and startAt
        // + 2 * Pause. Id stays unset until Create has been paid.
        return new CupDocument
        {
            Key = CupDocument.KeyOf(body.roomId),
            PlanId = plan.planId,
            Name = body.name.Trim(),
            Text = body.description,
            Host = request.UserId,
            HostName = player.Name,
            HostProfile = player.ProfileId,
            Course = course,
            Laps = laps,
            Fee = fee,
            BodyRule = body.regulationGroupIdBody,
            MotorRule = body.regulationGroupIdMotor,
            Code = body.roomId,
            OpenedAt = request.Now,
            Starts = [.. Enumerable.Range(0, plan.roundMax).Select(round => body.startAt + (long)round * CupRules.Pause)],
        };
    }

    /// <summary>
    /// A station's race wins over myCourseId whenever ugcId isn't 0, and brings its own laps. A
    /// player's course is copied by ToRace, so editing it later doesn't change the cup.
    /// </summary>
    private static (Course Course, int Laps) CourseOf(Request request, ApiTavrinRequestUserCupCreate body)
    {
        if (body.ugcId != 0)
        {
            Stations.StationRace race = request.Service<Stations.Stations>().Race(body.ugcId).Race;
            return (race.Course, race.Laps);
        }
        return request
            .Service<Courses>()
            .ToRace(body.myCourseId, ErrorCode.GAME_USER_CUP_NOT_FOUND_MY_COURSE, ErrorCode.GAME_USER_CUP_TEMPORARY_MY_COURSE);
    }

    /// <summary>
    /// Rarity isn't compared; item and quantity decide alone.
    /// </summary>
    private static bool Same(SimpleItem item, int itemId, int quantity) => item.itemId == itemId && item.quantity == quantity;
}
