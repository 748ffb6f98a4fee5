/*
 * Turns a cup into the records that screens show, seen by the player of the request: Full for one
 * cup, Short with fewer details, Entry for a single entrant. Status, entrants, key and prizes are
 * asked of Cups, because they depend on the time and on who looks. Nothing is saved here, and the
 * cup should come from Cups.Get or Find, which have played the rounds that are due.
 */
namespace Tavrin.Server.Cups;

/// <summary>Cups as the screens read them.</summary>
public sealed class CupRecords(Request request)
{
    private readonly Cups m_cups = request.Service<Cups>();

    public UserCup Full(CupDocument cup)
    {
        CupStatus status = m_cups.Status(cup);
        CupEntrant? own = m_cups.Mine(cup);
        // Who has no ticket gets a fresh one that isn't stored; its Seen is 0 and its reward not
        // taken.
        CupTicketDocument ticket = m_cups.Ticket(cup);
        // While entries are open this includes people who aren't in cup.Entrants yet, so the count
        // shown grows with the time.
        List<CupEntrant> entrants = m_cups.Entrants(cup);
        int round = Round(cup);
        // For who isn't in the cup, all rounds run count as confirmed, so none waits to be looked
        // at; an entrant gets the count from his ticket. The key and the last words in the room go
        // only to those whom IsTold allows.
        return new UserCup
        {
            userCupId = (int)cup.Id,
            name = cup.Name,
            description = cup.Text,
            plan = m_cups.Paid(cup),
            status = (int)status,
            ownerName = m_cups.NameOf(cup.Host, cup.HostName),
            ownerProfileId = cup.HostProfile,
            isOwner = cup.Host == request.UserId,
            course = cup.Course,
            laps = cup.Laps,
            entryFee = cup.Fee,
            regulationDetailBody = PartRules.Find(cup.BodyRule),
            regulationDetailMotor = PartRules.Find(cup.MotorRule),
            isAbleForceStart = cup.Host == request.UserId && status is CupStatus.Open or CupStatus.Between,
            startAt = (int)cup.Starts[0],
            endAt = (int)cup.Starts[^1],
            remainEntryTimeMinutes = MinutesToEnter(cup),
            roomId = m_cups.KeyTold(cup),
            isEntryTournament = own is not null,
            isEntryNextRace = own is not null && !cup.IsOver,
            round = round,
            roundText = round == 0 ? "" : Name(round),
            roundMax = cup.Starts.Count,
            confirmedRound = own is null ? cup.Rounds.Count : ticket.Seen,
            scheduleList = Schedule(cup),
            latestChatPost = m_cups.IsTold(cup) ? request.Service<Rooms>().Read($"cup:{cup.Id}", 0, 1).LastOrDefault() : null,
            isAbleReceiveReward = CanReceive(cup, ticket),
            entryCount = entrants.Count,
            myEntry = own is null ? null : Entry(cup, own),
            bestEntry = cup.Entrants.Where(entrant => entrant.BestTime > 0).MinBy(entrant => entrant.BestTime) is { } best
                ? Entry(cup, best)
                : null,
        };
    }

    /// <summary>
    /// Has to agree with Full on status, rounds, key and reward, since both describe the same cup.
    /// The rank is 0 for who isn't in it, as for an entrant without points.
    /// </summary>
    public MinimumUserCup Short(CupDocument cup)
    {
        CupTicketDocument ticket = m_cups.Ticket(cup);
        CupEntrant? own = m_cups.Mine(cup);
        bool isIn = own is not null;
        return new MinimumUserCup
        {
            userCupId = (int)cup.Id,
            name = cup.Name,
            plan = m_cups.Paid(cup),
            status = (int)m_cups.Status(cup),
            isOwner = cup.Host == request.UserId,
            entryFee = cup.Fee,
            isRegulationBody = cup.BodyRule,
            isRegulationMotor = cup.MotorRule,
            startAt = (int)cup.Starts[0],
            endAt = (int)cup.Starts[^1],
            remainEntryTimeMinutes = MinutesToEnter(cup),
            roomId = m_cups.KeyTold(cup),
            isEntryTournament = isIn,
            round = Round(cup),
            roundMax = cup.Starts.Count,
            confirmedRound = isIn ? ticket.Seen : cup.Rounds.Count,
            scheduleList = Schedule(cup),
            isAbleReceiveReward = CanReceive(cup, ticket),
            entryCount = m_cups.Entrants(cup).Count,
            myRank = own?.Rank ?? 0,
        };
    }

    public UserCupEntry Entry(CupDocument cup, CupEntrant entrant)
    {
        // People have no machine in their entry, so theirs comes from the starter that Cups makes
        // for this cup's course, laps and rules.
        Machine machine = entrant.Machine?.Record ?? m_cups.Starter(cup, entrant).Machine;
        // A missing best time is 0 in the cup but -1 here. The best machine falls back to the
        // current one, both before a first finish and for people, whose entries keep none.
        return new UserCupEntry
        {
            profileId = entrant.ProfileId,
            userName = m_cups.NameOf(entrant.UserId, entrant.Name),
            isMine = entrant.UserId == request.UserId,
            winningPoint = entrant.Points,
            rank = entrant.Rank,
            bestRaceTime = entrant.BestTime > 0 ? entrant.BestTime : -1,
            bestRaceMachine = entrant.BestMachine?.Record ?? machine,
            rank1Count = entrant.Wins,
            machine = machine,
            customizeInstanceList = entrant.Machine?.Customizes ?? [],
            styleLevelLimitCount = entrant.Machine?.OverLimit ?? 0,
        };
    }

    /// <summary>
    /// Expects rounds counted from 1, so callers with an index add 1.
    /// </summary>
    public static string Name(int round) => $"Round {round}";

    /// <summary>The running round from 1; 0 when all were run.</summary>
    private static int Round(CupDocument cup) => cup.IsOver ? 0 : cup.Rounds.Count + 1;

    /// <summary>
    /// A host may receive without having entered, so a missing own entry alone doesn't rule it out.
    /// </summary>
    private bool CanReceive(CupDocument cup, CupTicketDocument ticket) =>
        cup.IsOver && !ticket.IsRewarded && (cup.Host == request.UserId || m_cups.Mine(cup) is not null);

    /// <summary>
    /// Counts to the close of the first round only, in whole minutes rounded down: 119 seconds give
    /// 1, 59 give 0, and a time gone by stays at 0.
    /// </summary>
    private int MinutesToEnter(CupDocument cup) => (int)Math.Max(0, (Cups.Limit(cup, 0) - request.Now) / 60);

    /// <summary>
    /// Limits come from Cups.Limit, so a round that the host closed early shows that moment. Place
    /// 0 also stands for rounds not run yet.
    /// </summary>
    private List<UserCupSchedule> Schedule(CupDocument cup) =>
        [
            .. cup.Starts.Select(
                (start, round) =>
                    new UserCupSchedule
                    {
                        round = round + 1,
                        roundText = Name(round + 1),
                        startAt = (uint)start,
                        entryLimitAt = (uint)Cups.Limit(cup, round),
                        position = round < cup.Rounds.Count ? PlaceIn(cup, round) : 0,
                    }
            ),
        ];

    /// <summary>The player's place in a round; 0 when there was none, as for who left the course.</summary>
    private int PlaceIn(CupDocument cup, int round)
    {
        int own = cup.Entrants.FindIndex(entrant => entrant.UserId == request.UserId);
        // Each match without a scoring line of the player gives -1, so Max picks the one that has
        // it: -1, 2, -1 makes place 3, and only -1 makes 0. The test for own comes first because a
        // cup without entrants has rounds without matches, on which Max would throw.
        return own < 0
            ? 0
            : 1 + cup.Rounds[round].Select(match => match.Lines.FindIndex(line => line.Entrant == own && line.Points > 0)).Max();
    }
}
