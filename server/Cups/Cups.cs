using System.Collections.Concurrent;
using Tavrin.Server.Races;

namespace Tavrin.Server.Cups;

/// <summary>Finds cups, moves them on with the time, and runs their rounds.</summary>
public sealed class Cups(Request request)
{
    /// <summary>Share of the places that people take before entries close. They make room for players.</summary>
    private const double Filled = 0.8;

    /// <summary>A cup stays for so long, and up to a year as long as prizes wait in it.</summary>
    private const int Kept = 30 * 86400,
        KeptWithPrizes = 365 * 86400;

    private readonly Store m_store = request.Store;
    private readonly GameServer m_server = request.Server;
    private readonly ConcurrentDictionary<(long Cup, int Person), Starter> m_starters = new();

    public CupRules Rules => m_server.Cups;

    /// <summary>Every cup that the player entered or holds, with what is left to do.</summary>
    public IEnumerable<(CupDocument Cup, CupTicketDocument Ticket)> Own => Of(m_store.All<CupTicketDocument>(request.UserId));

    /// <summary>Those whose reward wasn't taken yet. The others are over; they are the most, and a cup takes long to read.</summary>
    public IEnumerable<(CupDocument Cup, CupTicketDocument Ticket)> Unrewarded =>
        Of(m_store.All<CupTicketDocument>(request.UserId).Where(ticket => !ticket.IsRewarded));

    private IEnumerable<(CupDocument Cup, CupTicketDocument Ticket)> Of(IEnumerable<CupTicketDocument> tickets) =>
        tickets.Select(ticket => (Cup: Find(ticket.Id), ticket)).Where(own => own.Cup is not null)!;

    public CupDocument Get(long id) => Find(id) ?? throw new Refusal(ErrorCode.GAME_USER_CUP_NOT_FOUND);

    public CupDocument? Find(long id)
    {
        CupDocument? cup = m_store.Find<CupDocument>(0, id)
            ?? (id < WorldCups.FirstOwn ? WorldCups.Find(m_server, (int)id, request.Now) : null);
        if (cup is not null)
            Advance(cup);
        return cup;
    }

    /// <summary>The cup that a key leads to, as long as it takes entrants.</summary>
    public CupDocument? FindCode(int code) =>
        code >= 0 && m_store.FindKey<CupDocument>(CupDocument.KeyOf(code)) is { } held && Find(held.Id) is { Key.Length: > 0 } cup
            ? cup
            : null;

    /// <summary>Cups that take entrants and that anybody may find.</summary>
    public IEnumerable<CupDocument> Open =>
        WorldCups
            .OpenAt(request.Now)
            .Select(id => Find(id))
            .OfType<CupDocument>()
            .Concat(m_store.AllKey<CupDocument>(CupDocument.OpenKey).Where(cup => cup.Id >= WorldCups.FirstOwn))
            .Where(cup => Status(cup) == CupStatus.Open);

    public UserCupPlan Plan(CupDocument cup) => Rules.Plan(cup.PlanId)!;

    /// <summary>The plan with the prizes that the cup pays. Behind a key places can stay free, and each free place takes its share of them:
    /// otherwise one who enters with a second account wins more than a cup costs.</summary>
    public UserCupPlan Paid(CupDocument cup)
    {
        UserCupPlan plan = Plan(cup);
        return cup.Entrants.Count >= plan.capacity || request.Now < Limit(cup, 0) && cup.Rounds.Count == 0
            ? plan
            : CupRules.Share(plan, cup.Entrants.Count > 1 ? cup.Entrants.Count : 0); // alone, nobody is beaten
    }

    public CupStatus Status(CupDocument cup) =>
        cup.IsOver ? CupStatus.Over
        : request.Now >= Limit(cup, cup.Rounds.Count) ? CupStatus.Closed
        : cup.Rounds.Count == 0 ? CupStatus.Open
        : CupStatus.Between;

    /// <summary>When entries of a round close; rounds count from 0 here.</summary>
    public static long Limit(CupDocument cup, int round) =>
        cup.ClosedAt.TryGetValue(round, out long closedAt) ? closedAt : cup.Starts[round] - CupRules.Closing;

    /// <summary>People don't count: they make room.</summary>
    public bool HasRoom(CupDocument cup) => cup.Entrants.Count < Plan(cup).capacity;

    /// <summary>A cup with a key tells it, and what is said there, only to its host and to who is in it.</summary>
    public bool IsTold(CupDocument cup) => cup.Code == CupKey.OpenToAll || cup.Host == request.UserId || Mine(cup) is not null;

    /// <summary>Whoever counts on from another cup's number doesn't get into one with a key.</summary>
    public bool MayEnter(CupDocument cup) =>
        IsTold(cup)
        || request.Counters.Used(KeyShown(cup), Counters.Ever) > 0
        || cup.InvitedTeams.Contains(request.Service<Teams.Teams>().Membership.TeamId);

    /// <summary>The player knows the cup's key.</summary>
    public void Unlock(CupDocument cup)
    {
        if (!MayEnter(cup))
            request.Counters.Use(KeyShown(cup), Counters.Ever);
    }

    private static string KeyShown(CupDocument cup) => $"cup.key:{cup.Id}";

    public int KeyTold(CupDocument cup) => IsTold(cup) ? cup.Code : CupKey.Secret;

    /// <summary>Everybody who is in it by now. While entries are open, one place always looks free.</summary>
    public List<CupEntrant> Entrants(CupDocument cup)
    {
        if (cup.Rounds.Count > 0 || request.Now >= Limit(cup, 0))
            return cup.Entrants;
        double part = Math.Clamp((double)(request.Now - cup.OpenedAt) / Math.Max(1, Limit(cup, 0) - cup.OpenedAt), 0, 1);
        int count = Math.Min((int)(Math.Sqrt(part) * Filled * Plan(cup).capacity), Plan(cup).capacity - cup.Entrants.Count - 1);
        return [.. cup.Entrants, .. People(cup).Take(count)];
    }

    /// <summary>A player's name as it is now: who deletes a racer takes the name away. The people's names stay.</summary>
    public string NameOf(long player, string then) => m_store.Find<PlayerDocument>(player)?.Name ?? then;

    public CupEntrant? Mine(CupDocument cup) => cup.Entrants.Find(entrant => entrant.UserId == request.UserId);

    /// <summary>The player's ticket for a cup, made when there is none.</summary>
    public CupTicketDocument Ticket(CupDocument cup) =>
        m_store.Find<CupTicketDocument>(request.UserId, cup.Id) ?? new CupTicketDocument { Owner = request.UserId, Id = cup.Id };

    /// <summary>The player knows how so many rounds ended. Those that he didn't look at count like the others.</summary>
    public void See(CupDocument cup, CupTicketDocument ticket, int rounds)
    {
        for (; ticket.Seen < rounds; ticket.Seen++)
            foreach (CupMatch match in cup.Rounds[ticket.Seen])
            {
                int place = match.Lines.FindIndex(line => cup.Entrants[line.Entrant].UserId == request.UserId);
                if (place >= 0)
                    request.Happenings.Raise(
                        "raceRun",
                        detail: Definitions.RaceCategory.USER_CUP,
                        value: match.Lines[place].Time > 0 ? place + 1 : 0
                    );
            }
        m_store.Save(ticket);
    }

    public Starter Starter(CupDocument cup, CupEntrant entrant)
    {
        if (entrant.Machine is { } machine)
            return machine.Starter(NameOf(entrant.UserId, entrant.Name));
        return m_starters.GetOrAdd((cup.Id, entrant.Person), _ =>
            m_server.People.Starter(m_server.People.All[entrant.Person], cup.Course, cup.Laps, allowed: sheet =>
                PartRules.Keeps(sheet, cup.BodyRule, cup.MotorRule)
            )
        );
    }

    /// <summary>The record of a match and its result: as it was kept, or run once more.</summary>
    public (RaceResultRecord Film, List<RaceResultMachine> Rows) Film(CupDocument cup, int round, int match)
    {
        CupMatch played = cup.Rounds[round][match];
        if (played.Rows is { } rows && m_store.Find<RaceFilmDocument>(0, CupEntryId.Of(cup, round, match)) is { } film)
            return (PackedRecord.Unpack<RaceResultRecord>(film.Packed), rows);
        ComputedRace race = Run(
            cup,
            round,
            match,
            [.. played.Lines.OrderBy(line => line.Lane).Select(line => Starter(cup, cup.Entrants[line.Entrant]))]
        );
        return (race.Record, RaceOrder.Rank(race.Rows, 0, 0));
    }

    /// <summary>Forgets what is long over: a few cups each time. True while there are more to look at.</summary>
    public bool Tidy()
    {
        const string Seen = "cups.tidied";
        const int AtOnce = 20;
        List<CupDocument> next = m_store.After<CupDocument>(0, m_store.Count(0, Seen, Counters.Ever), AtOnce);
        m_store.SetCount(0, Seen, Counters.Ever, next.Count < AtOnce ? 0 : next[^1].Id);
        foreach (
            CupDocument cup in next.Where(cup =>
                    request.Now > cup.Starts[^1] + (HasPrizes(cup) ? KeptWithPrizes : Kept)
                    || (cup.Host == 0 && cup.IsOver && cup.Entrants.TrueForAll(entrant => entrant.UserId == 0))
                )
                .ToList()
        )
        {
            for (int round = 0; round < cup.Rounds.Count; round++)
            {
                for (int match = 0; match < cup.Rounds[round].Count; match++)
                {
                    if (m_store.Find<RaceFilmDocument>(0, CupEntryId.Of(cup, round, match)) is { } film)
                        m_store.Delete(film);
                }
            }
            foreach (long user in cup.Entrants.Select(static entrant => entrant.UserId).Append(cup.Host).Distinct())
            {
                if (TicketOf(user, cup) is { } ticket)
                    m_store.Delete(ticket);
            }
            m_store.Delete(cup);
        }
        return next.Count == AtOnce;

        bool HasPrizes(CupDocument cup) => cup.Entrants.Exists(entrant => IsWaiting(entrant.UserId, cup)) || IsWaiting(cup.Host, cup);

        bool IsWaiting(long user, CupDocument cup) => TicketOf(user, cup) is { IsRewarded: false };

        CupTicketDocument? TicketOf(long user, CupDocument cup) => user == 0 ? null : m_store.Find<CupTicketDocument>(user, cup.Id);
    }

    private void Advance(CupDocument cup)
    {
        if (cup.IsOver || request.Now < Limit(cup, cup.Rounds.Count))
            return;
        if (cup.Rounds.Count == 0)
        {
            List<CupEntrant> people = [.. People(cup).Take(Plan(cup).capacity - cup.Entrants.Count)];
            if (people.Count > 0 || cup.Key is { Length: > 0 })
            {
                cup.Entrants.AddRange(people);
                cup.Key = "";
                m_store.Save(cup);
            }
        }
        bool is_empty = cup.Entrants.Count == 0; // its host needn't wait for rounds without machines
        if (!is_empty && request.Now < cup.Starts[cup.Rounds.Count])
            return;
        while (!cup.IsOver && (is_empty || request.Now >= cup.Starts[cup.Rounds.Count]))
            Play(cup);
        List<CupEntrant> ranking =
        [
            .. cup
                .Entrants.OrderByDescending(entrant => entrant.Points)
                .ThenByDescending(entrant => entrant.Wins)
                .ThenBy(entrant => entrant.BestTime == 0 ? int.MaxValue : entrant.BestTime),
        ];
        for (int i = 0; i < ranking.Count; i++)
            ranking[i].Rank = ranking[i].Points > 0 ? i + 1 : 0; // nobody wins a cup without reaching the goal
        m_store.Save(cup);
    }

    /// <summary>One round: everybody races once, against whoever the draw brings.</summary>
    private void Play(CupDocument cup)
    {
        int round = cup.Rounds.Count;
        int lanes = Track.TryLay(RaceCatalogue.Default, cup.Course, out _)!.Lanes;
        Chance chance = new(m_server.WorldSeed, "cupRound", cup.Id, round);
        int[] order =
        [
            .. Enumerable
                .Range(0, cup.Entrants.Count)
                .Select(entrant => (entrant, at: chance.Part()))
                .OrderBy(entry => entry.at)
                .Select(entry => entry.entrant),
        ];
        int races = (order.Length + lanes - 1) / lanes;
        List<CupMatch> matches = [];
        cup.Rounds.Add(matches);
        // Made before the races, which several threads run: players' names stand in the store.
        List<Starter> starters = [.. cup.Entrants.Select(entrant => Starter(cup, entrant))];
        // Each gets as many as the others: nobody races alone while others are three. The races don't depend on each other; together
        // they take as long as the slowest.
        (int[] Block, ComputedRace Race)[] played = SideBySide.Select([.. Enumerable.Range(0, races)], match =>
        {
            int[] block = order[(order.Length * match / races)..(order.Length * (match + 1) / races)];
            return (block, Run(cup, round, match, [.. block.Select(entrant => starters[entrant])]));
        });
        foreach ((int[] block, ComputedRace race) in played)
        {
            List<RaceResultMachine> rows = RaceOrder.Rank(race.Rows, 0, 0);
            CupMatch match = new()
            {
                // The first starts in lane 1, and so on.
                Lines =
                [
                    .. rows.Select(row => new CupLine
                    {
                        Entrant = block[row.startLane - 1],
                        Lane = row.startLane,
                        Time = row.time,
                        Points = row.time > 0 || rows.Count == 1 ? Rules.Points(row.position) : 0,
                    }),
                ],
            };
            if (Array.Exists(block, entrant => cup.Entrants[entrant].UserId != 0))
            {
                match.Rows = rows;
                m_store.Save(
                    new RaceFilmDocument
                    {
                        Owner = 0,
                        Id = CupEntryId.Of(cup, round, matches.Count),
                        Packed = PackedRecord.Pack(race.Record),
                    }
                );
            }
            matches.Add(match);
            foreach (CupLine line in match.Lines)
            {
                CupEntrant entrant = cup.Entrants[line.Entrant];
                entrant.Points += line.Points;
                entrant.Wins += line == match.Lines[0] && line.Time > 0 ? 1 : 0;
                if (line.Time > 0 && (entrant.BestTime == 0 || line.Time < entrant.BestTime))
                {
                    entrant.BestTime = line.Time;
                    entrant.BestMachine = entrant.Machine;
                }
            }
        }
    }

    private ComputedRace Run(CupDocument cup, int round, int match, List<Starter> starters)
    {
        long id = CupEntryId.Of(cup, round, match);
        return RaceRecorder.Run(
            RaceCatalogue.Default,
            new RacePlan
            {
                Category = Definitions.RaceCategory.USER_CUP,
                RaceId = $"cup:{cup.Id}:{round + 1}",
                Name = cup.Name,
                Course = cup.Course,
                Laps = cup.Laps,
                Own = starters[0],
                Rivals = starters[1..],
            },
            Chance.Mix(m_server.WorldSeed, "cupRace", id),
            id
        );
    }

    /// <summary>The people who come to a cup, in the order in which they arrive. Who gives a cup a key wants no strangers.</summary>
    private IEnumerable<CupEntrant> People(CupDocument cup)
    {
        if (cup.Code != CupKey.OpenToAll)
            return [];
        Chance chance = new(m_server.WorldSeed, "cupPeople", cup.Id);
        return m_server
            .People.All.Where(person => person.Share is >= 0.1 and <= 1)
            .Select(person => (person, at: chance.Part()))
            .OrderBy(entry => entry.at)
            .Take(Plan(cup).capacity)
            .Select(entry => new CupEntrant
            {
                Person = entry.person.Number,
                Name = entry.person.Name,
                ProfileId = entry.person.ProfileId,
            });
    }
}

public enum CupStatus
{
    /// <summary>Takes entrants.</summary>
    Open = 0,

    /// <summary>Between two rounds: machines may still be changed.</summary>
    Between = 100,

    /// <summary>The next round is about to start.</summary>
    Closed = 200,

    Over = 900_000,
}

/// <summary>Numbers of cup races: they lead back to the match and to the lane, so nothing has to be stored for them.</summary>
internal static class CupEntryId
{
    private const long First = 1L << 50;
    private const int Rounds = 8,
        Matches = 32,
        Lanes = 8;

    public static long Of(CupDocument cup, int round, int match, int lane = 0) =>
        First + ((cup.Id * Rounds + round) * Matches + match) * Lanes + lane;

    /// <summary>Nothing for the number of another kind of race.</summary>
    public static (long Cup, int Round, int Match, int Lane)? Read(long id)
    {
        id -= First;
        return id < 0
            ? null
            : (id / Lanes / Matches / Rounds, (int)(id / Lanes / Matches % Rounds), (int)(id / Lanes % Matches), (int)(id % Lanes));
    }
}
