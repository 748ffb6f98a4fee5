/*
 * Carries a computed race from entry through film, start and result to its closing, for all kinds
 * of race. What differs between kinds is left to the IRaceSource found by the race's id: it enters
 * the race, talks to the player and names the rewards. RaceEntries holds the entries, and an entry
 * whose Payment is null is still open. Result only shows what a race brings, Confirm closes
 * entries and adds up their payments, and Login settles those left open.
 */
namespace Tavrin.Server.Races;

/// <summary>From the computed race to its payment: the commands that every kind of race shares.</summary>
public sealed class RaceCommands : CommandGroup
{
    /// <summary>
    /// Counted before doubles are removed, so five ids pass and six are refused even if two are the
    /// same.
    /// </summary>
    private const int MostConfirmed = 5;

    [Command("race/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceEntryRace Enter(Request request, ApiTavrinRequestRaceEntryRace body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        // An id without a source and a source that returns no entry end in the same refusal.
        EntryDocument entry = entries.Source(body.raceUniqueId)?.Enter(request, body)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RACE);
        return new ApiTavrinResponseRaceEntryRace { raceEntry = entry.Record(), startAtTimestamp = (int)request.Now };
    }

    /// <summary>
    /// The film gives the awakenings in the player's own lane, while speeds and the advice trigger
    /// come from the own row of the entry. The source talks here as before the race, with isOver
    /// false.
    /// </summary>
    [Command("race/preResult", Reads = true)]
    public ApiTavrinResponseRacePreResult Film(Request request, ApiTavrinRequestRacePreResult body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        EntryDocument entry = entries.Get(body.raceEntryId);
        RaceResultMachine own = entry.OwnRow;
        RaceResultRecord film = entries.Film(entry);
        return new ApiTavrinResponseRacePreResult
        {
            raceResultData = film,
            awakeningSkillAcvList = RaceRecorder.Awakenings(film, entry.OwnLane),
            startMessageList = Messages(entries.Source(entry.RaceId)?.Talk(request, entry, isOver: false)),
            maxSpeed = own.maxSpeed,
            averageSpeed = own.averageSpeed,
            raceResultAdviceTriggerId = own.raceResultAdviceTriggerId,
        };
    }

    [Command("race/start")]
    public ApiTavrinResponseRaceStart Start(Request request, ApiTavrinRequestRaceStart body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        // The client gets back what RaceEntries.Start returns, which need not be the score it
        // sent.
        return new ApiTavrinResponseRaceStart { score = entries.Start(entries.Get(body.raceEntryId), body.score) };
    }

    /// <summary>The lesson's race is part of the client; there is nothing to keep.</summary>
    [Command("tutorial/race/start")]
    public ApiTavrinResponseTutorialRaceStart StartLesson(Request request, ApiTavrinRequestTutorialRaceStart body) => new();

    /// <summary>Tells what the race brings; only closing it pays. A race with friends isn't closed in another way: it counts when it
    /// is watched.</summary>
    [Command("race/resultInfo", AgainBecause = "looking again shows the same", Effort = Effort.Race)]
    public ApiTavrinResponseRaceResultInfo Result(Request request, ApiTavrinRequestRaceResultInfo body)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        // Uses Find and not Get, to answer a missing entry with the code for a missing result.
        EntryDocument entry = entries.Find(body.raceEntryId) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // Comes before the answer is built, so that position, talk and rewards are read from the
        // entry as Watch leaves it.
        if (entry is { Category: Definitions.RaceCategory.FRIEND, IsAwaited: false })
            entries.Watch(entry);
        IRaceSource? source = entries.Source(entry.RaceId);
        // The advice list must go in as the very object that RaceAdvice returns: its search may
        // run later and insert pages into that list, which a copy would miss. Items are empty if
        // the client hides them, those paid if the entry is closed, and otherwise what the source
        // would give.
        return new ApiTavrinResponseRaceResultInfo
        {
            myPosition = entry.Position,
            raceResultInfoList = entry.Ranked,
            raceResultAdviceHintsTipsUrlList = RaceAdvice.For(request, entry),
            resultMessageList = Messages(source?.Talk(request, entry, isOver: true)),
            addItemList =
                body.isHideAddItemList == 1 ? [] : entry.Payment?.Items ?? RacePayment.Together(source?.Rewards(request, entry) ?? []),
        };
    }

    [Command("race/confirmed")]
    public ApiTavrinResponseRaceConfirmed Confirm(Request request, ApiTavrinRequestRaceConfirmed body)
    {
        request.Require(body.raceUnconfirmedList.Count <= MostConfirmed, ErrorCode.VALIDATION_ERROR);
        RaceEntries entries = request.Service<RaceEntries>();
        // All entries are fetched before the first one is closed, and an id sent twice is closed
        // once. Their order is that of the request, which the sums below rely on.
        List<EntryDocument> closed = [.. body.raceUnconfirmedList.Select(entry => entry.raceEntryId).Distinct().Select(entries.Get)];
        // Has to run before Close, while Payment still tells whether the entry was open. The |=
        // never takes back a flag that is already set.
        foreach (EntryDocument entry in closed)
            entry.IsOnlyTold |= entry is { Category: Definitions.RaceCategory.FRIEND, Payment: null };
        // Kept as a list because closing has effects: a lazy query would close the entries again
        // for each sum below.
        List<RacePayment> payments = [.. closed.Select(entry => entries.Close(entry))];
        // Gains of 30 and 20 points become one of 50, from the first one's old level to the last
        // one's new level. The streak likewise runs from the first payment to the last. With no
        // payments the gains are empty ones and the counts 0.
        return new ApiTavrinResponseRaceConfirmed
        {
            raceResultList = [.. closed.Select(entry => entry.Result())],
            addItemList = [.. payments.SelectMany(payment => payment.Items)],
            addUgcChallengeItemList = [.. payments.SelectMany(payment => payment.Challenge)],
            addExpPointInfo = PointGains.Merge(payments.Select(payment => payment.Exp)) ?? request.Service<Experience>().Add(0),
            addRacerPointInfo = PointGains.Merge(payments.Select(payment => payment.Racer)) ?? PointGains.None,
            addSeasonPointInfo = PointGains.Merge(payments.Select(payment => payment.Season)) ?? PointGains.None,
            addRacerPointJoin = payments.Sum(payment => payment.RacerPointJoin),
            addRacerPointCompletion = payments.Sum(payment => payment.RacerPointCompletion),
            addRacerPointMaxContinuousPrizeCount = payments.Sum(payment => payment.RacerPointStreak),
            beforeMaxContinuousPrizeCount = payments.Select(payment => payment.StreakBefore).DefaultIfEmpty().First(),
            afterMaxContinuousPrizeCount = payments.Select(payment => payment.StreakAfter).DefaultIfEmpty().Last(),
        };
    }

    /// <summary>
    /// Only closed races are shown, in the reverse of the order in which All gives them.
    /// </summary>
    [Command("race/resultHistory", Reads = true)]
    public ApiTavrinResponseRaceResultHistory History(Request request) =>
        new()
        {
            raceResultHistoryList =
            [
                .. request.Service<RaceEntries>().All.Where(entry => entry.Payment is not null).Reverse().Select(entry => entry.Result()),
            ],
        };

    /// <summary>Races that were left open wait until the player has been told of them.</summary>
    public override void Login(Request request, bool newDay)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        // The open entries are copied to a list first, so that Settle may change the entries
        // without disturbing the loop. One whose race has no source stays open.
        foreach (EntryDocument open in entries.All.Where(static entry => entry is { Payment: null, IsAwaited: true }).ToList())
            entries.Source(open.RaceId)?.Settle(request, open);
        if (!newDay)
            return;
        // Tidying comes after settling, so open races are dealt with before old data is cleared.
        entries.Tidy();
        request.Service<WorldProgress>().Tidy();
    }

    /// <summary>
    /// No lines make no message at all, rather than one with nothing in it; otherwise all lines go
    /// into a single message.
    /// </summary>
    private static List<NpcMessage> Messages(IEnumerable<string>? lines) =>
        lines?.ToList() is { Count: > 0 } ids ? [new NpcMessage { textIdList = ids }] : [];
}
