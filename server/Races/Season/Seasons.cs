using System.Text.Json;
using Microsoft.Data.Sqlite;
using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>The player's season cup. Its races run by themselves: whoever looks finds them run.</summary>
public sealed class Seasons(Request request)
{
    private const long ExtraRaceAfter = 120;

    /// <summary>What a race makes the next rivals stronger or weaker: the player wins three of five that he finishes.</summary>
    public const double AfterWin = 0.06,
        AfterDefeat = -0.09;

    /// <summary>So much weaker than their class rivals become at most. Whose machine can't hold a class doesn't rise any further.</summary>
    private const double MostBelow = 0.15;

    /// <summary>Races that can wait to be seen; older ones are only counted.</summary>
    private const int MostUnseen = 12;

    /// <summary>Seasons that a machine stays entered without a look of its player.</summary>
    private const int MostAway = 4;

    /// <summary>Everybody who is entered, by the time of the next race or of its season's count.</summary>
    private const string Entered = "season.entered";

    /// <summary>Counter that holds the last season whose rankings are gone.</summary>
    private const string Forgotten = "season.forgotten";

    private readonly SeasonPlan m_plan = request.Server.Seasons;
    private readonly SeasonGrid m_grid = new(request);
    private readonly Dictionary<long, Board> m_classes = [];
    private int m_at_once = Environment.ProcessorCount;
    private SeasonCardDocument? m_current;
    private SeasonWeek? m_now;

    public SeasonPlan Plan => m_plan;

    /// <summary>The season that is on. Where the server was off at its end, the machines of others may have races of it left: until they
    /// have run, it is being counted, and the next one waits.</summary>
    public SeasonWeek Now => m_now ??= m_plan.At(Math.Min(request.Now, FirstOther ?? request.Now));

    /// <summary>When the first machine of somebody else has something to race or to count.</summary>
    private long? FirstOther =>
        request.Store.Scores.From(Entered, 0, 0, 2).Where(line => line.Owner != request.UserId).Select(line => (long?)line.Score).Min();

    /// <summary>This season's card, with every race run that was due.</summary>
    public SeasonCardDocument Card
    {
        get
        {
            if (m_current is not null)
                return m_current;
            SeasonWeek week = Now;
            m_current = Finish(week);
            if (m_current?.Id != week.Id)
            {
                Run(m_current = Begin(week, m_current, isAway: false), week);
                CloseRaces(MostUnseen);
                Await(m_current, week);
            }
            return m_current;
        }
    }

    /// <summary>The card of the last look, if a season has ended since.</summary>
    public SeasonCardDocument? Old => m_current is null && Cards.LastOrDefault() is { } last && last.Id < Now.Id ? last : null;

    /// <summary>The class of any player, for those who show it.</summary>
    public ClassLevel ClassOf(long userId) => m_plan.Classes[CardsOf(userId).FindLast(card => card.Id <= Now.Id)?.Class ?? 0].Record;

    /// <summary>Any player's seasons. Who can't be read in the cup still has a garage, a profile and records that others look at.</summary>
    public List<SeasonCardDocument> CardsOf(long userId) => Read(userId) ?? [];

    /// <summary>Else the cup is closed to the player, and nothing else is.</summary>
    public bool IsReadable => Read(request.UserId) is not null;

    /// <summary>A card that can't be read is never written over: another version of the server may read it. Until then the cup says
    /// so.</summary>
    public List<SeasonCardDocument> Cards =>
        Read(request.UserId) ?? throw new Refusal(ErrorCode.GAME_SEASON_FAILED_CREATE_USER_SEASON_RESULT);

    private List<SeasonCardDocument>? Read(long userId)
    {
        try
        {
            List<SeasonCardDocument> cards = request.Store.All<SeasonCardDocument>(userId);
            // A season begins only when the one before is settled. Else a wrong date has begun it, and it begins anew in its time.
            while (cards is [.., { End: null }, { Machine: null, Runs: 0 }])
                cards.RemoveAt(cards.Count - 1);
            return cards;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Seasons that ended and whose result the player hasn't seen.</summary>
    public List<SeasonCardDocument> Unseen => [.. Cards.Where(card => card.Id < Card.Id && !card.Shown && card.Runs > 0)];

    /// <summary>Who looks at the cup again after a result has seen it to its end. Who closed the game meanwhile had to log in first, and is
    /// told again.</summary>
    public void CloseTold()
    {
        foreach (SeasonCardDocument told in Unseen.Where(card => card.ToldAt > 0 && card.ToldAt >= request.Player.LastLogin))
        {
            told.Shown = true;
            request.Store.Save(told);
        }
    }

    /// <summary>The next race: of who is entered the one that starts next, of anybody else the next one to enter. Nothing once the last one
    /// is over.</summary>
    public SeasonSlot? Next =>
        Slots(Card, Now)
            .Where(slot => (Card.Machine is null || Card.EnteredAt > slot.DeadlineAt ? slot.DeadlineAt : slot.StartAt) > request.Now)
            .Cast<SeasonSlot?>()
            .FirstOrDefault();

    /// <summary>The timetable with the player's extra races, numbered as they come.</summary>
    public List<SeasonSlot> Slots(SeasonCardDocument card, SeasonWeek week) =>
        [.. week.Slots.Select(slot => slot.StartAt).Concat(card.Visits).Order().Select((start, i) => new SeasonSlot(i + 1, start))];

    /// <summary>Leaves a machine entered for all races to come, as it is now.</summary>
    public void Enter(long machineId)
    {
        SeasonCardDocument card = Card;
        SeasonSlot? next = Next;
        request.Require(next is not null, ErrorCode.GAME_RACE_ALREADY_PAST_ENTRY_DEADLINE_AT);
        request.Require(card.Machine is null || request.Now < next.Value.DeadlineAt, ErrorCode.GAME_RACE_ALREADY_PAST_ENTRY_DEADLINE_AT);
        Machines machines = request.Service<Machines>();
        MachineDocument document = request.Store.Find<MachineDocument>(request.UserId, machineId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_MACHINE);
        Machine machine = machines.Record(document);
        request.Require(
            MachinePositionRules.HasRequirePartsSetting(machine.machinePartsSettingList),
            ErrorCode.GAME_RACE_NOT_ENOUGH_MACHINE_CONDITION
        );
        card.Machine = machine;
        card.Values = machines.Values(document).ToDictionary(value => value.Unit.raceParam, value => value.Total);
        card.Customizes = machines.Customizes(document);
        card.OverLimit = machines.OverLimit(document);
        card.EnteredAt = request.Now;
        // Each day brings one, also when the date goes back and comes again.
        if (request.Now + ExtraRaceAfter < Now.CountingAt && request.Counters.Use("season.visit", request.Today) == 1)
            card.Visits.Add(request.Now + ExtraRaceAfter);
        request.Store.Save(card);
        Await(card, Now);
    }

    /// <summary>The player's class by racer points. Accounts that began one after the other race together; people fill what is free, and
    /// race as the days go by.</summary>
    public Board ClassBoard(SeasonCardDocument card)
    {
        if (!m_classes.TryGetValue(card.Id, out Board? board))
        {
            long league = request.UserId / m_plan.Size;
            int run = m_plan.Season((int)card.Id).Slots.Count(slot => slot.StartAt <= request.Now);
            m_classes[card.Id] = board = new Board(
                request,
                $"season:{card.Id}:{card.Class}:{league}",
                request
                    .Server.People.Pick(
                        Chance.Mix(request.Server.WorldSeed, "season", card.Id, card.Class, league),
                        m_plan.Classes[card.Class].Strength,
                        m_plan.Size
                    )
                    .Select(person => (person, (long)(run * Usual(person)))),
                places: m_plan.Size
            );
        }
        board.Enter(card.RacerPoint);
        return board;

        double Usual(Person person)
        {
            Chance chance = new(person.Seed, "season", card.Id);
            return Math.Max(0, 13 + 4 * (chance.Part() + chance.Part() + chance.Part() + chance.Part() - 2) * Math.Sqrt(3));
        }
    }

    /// <summary>Everybody's best times of a season.</summary>
    public Board TimeBoard(SeasonCardDocument card)
    {
        CatalogueCourse course = m_plan.Season((int)card.Id).Course;
        Board board = new(request, $"season:{card.Id}:time", request.Server.People.TimesOn(course), isTime: true);
        if (card.BestTime > 0)
            board.Enter(card.BestTime);
        return board;
    }

    /// <summary>Others see what a race has brought before the player looks at a ranking.</summary>
    internal void Rank(SeasonCardDocument card)
    {
        ClassBoard(card);
        TimeBoard(card);
    }

    /// <summary>Before a season's first race all have the same, and nobody leads.</summary>
    public bool HasPlaces(SeasonCardDocument card) => ClassBoard(card).Top(1)[0].Result > 0;

    public int Place(SeasonCardDocument card) => card.End?.Place ?? ClassBoard(card).Place(card.RacerPoint);

    public int TimePlace(SeasonCardDocument card) => card.End?.TimePlace ?? (card.BestTime > 0 ? TimeBoard(card).Place(card.BestTime) : 0);

    /// <summary>For places by the best time.</summary>
    public RankingPrizes TimeRewards => request.Server.Economy.Prizes("season.nationalRanking.reward");

    /// <summary>What the end of a season brings: once for every new class, and each time for the class and the best time.</summary>
    public (List<SimpleItem> First, List<SimpleItem> Usual) Rewards(SeasonCardDocument card)
    {
        int next = NextClass(card);
        return (
            [.. m_plan.Classes.Where(step => step.Step > card.BestClass && step.Step <= next).SelectMany(step => step.FirstReward)],
            [.. m_plan.Classes[card.Class].Reward, .. TimeRewards.For(TimePlace(card)).Where(prize => !HadTrophy(prize, card))]
        );
    }

    /// <summary>Each trophy is won once: with the first season that brings it, also when several results are still to be told.</summary>
    private bool HadTrophy(SimpleItem prize, SeasonCardDocument card) =>
        ItemID.GetSubCategory(prize.itemId) == Definitions.Item.SUB_CATEGORY_KEY_ITEM_TROPHY
        && Cards.Exists(before => before.Id < card.Id && TimeRewards.For(TimePlace(before)).Exists(won => won.itemId == prize.itemId));

    public void CountFirstPlace(SeasonCardDocument card)
    {
        if (Place(card) == 1)
            request.Happenings.Raise("season.rank1");
    }

    /// <summary>The class in which the next season is raced.</summary>
    public int NextClass(SeasonCardDocument card) =>
        card.End?.Class
        ?? (card.Runs == 0 ? card.Class : Math.Clamp(card.Class + m_plan.Steps(Place(card), card.Runs), 0, m_plan.Classes.Count - 1));

    /// <summary>Those whose machines have something to race or to count by now, the furthest behind first. Nobody begins a season before
    /// everybody is through with the one before.</summary>
    internal static List<(long Owner, long At)> Due(Store store, SeasonPlan plan, long now, int most)
    {
        List<(long Owner, long Score)> first = store.Scores.From(Entered, 0, 0, most);
        return [.. first.TakeWhile(line => line.Score <= now && plan.At(line.Score).Id == plan.At(first[0].Score).Id)];
    }

    /// <summary>Runs what the player's machine has left by now, as if he looked. At the end of a season it is counted to its end.</summary>
    /// <param name="due">When it was due.</param>
    /// <param name="atOnce">Races that may run side by side.</param>
    internal void CatchUp(long due, int atOnce)
    {
        m_at_once = atOnce;
        try
        {
            SeasonCardDocument? card = Cards.FindLast(card => card.Id <= Now.Id);
            int season = Math.Max(m_plan.At(due).Id, (int)(card?.Id ?? 0));
            if (Finish(m_plan.Season(request.Now < m_plan.Season(season).CountingAt ? season : season + 1)) is null)
                request.Store.Scores.Set(Entered, request.UserId, score: null);
        }
        catch (Exception problem) when (problem is not SqliteException)
        {
            // A machine that can't race any more is its owner's matter, and stays behind.
            request.Server.Report($"The machine of player {request.UserId} left the season cup: {problem.Message}");
            try
            {
                Leave();
            }
            catch (Exception another) when (another is not SqliteException)
            {
                // Not even his card can be read or settled. Nobody waits for him any more, which is what counts for the others.
            }
        }
    }

    /// <summary>Takes the machine out of all races to come.</summary>
    internal void Leave()
    {
        request.Store.Scores.Set(Entered, request.UserId, score: null);
        if (Cards.LastOrDefault() is not { } card)
            return;
        card.Machine = null;
        request.Store.Save(card);
        if (card.Id < Now.Id)
        {
            Settle(card);
            request.Store.Save(card);
        }
    }

    /// <summary>Writes down when an entered machine has something to race or to count next.</summary>
    /// <param name="week">The season before which nothing is left.</param>
    private void Await(SeasonCardDocument card, SeasonWeek week) =>
        request.Store.Scores.Set(
            Entered,
            request.UserId,
            card.Machine is null ? null
                : card.Id < week.Id ? m_plan.Season((int)card.Id + 1).CountingAt
                : Slots(card, week)
                    .Select(slot => slot.StartAt)
                    .FirstOrDefault(at => at > card.SettledUntil && at < week.CountingAt, week.CountingAt)
        );

    /// <summary>Drops the rankings of seasons in which everybody's place is settled: also that of who is away.</summary>
    internal void Forget()
    {
        long settled = request.Store.Scores.From(Entered, 0, 0, 1).Select(line => m_plan.At(line.Score).Id).Append(Now.Id).Min() - 2,
            before = request.Store.Count(0, Forgotten, Counters.Ever);
        if (settled <= before)
            return;
        for (long season = before + 1; season <= settled; season++)
            request.Store.Scores.Drop($"season:{season}:");
        request.Store.SetCount(0, Forgotten, Counters.Ever, settled);
    }

    /// <summary>Runs all races that were left before a season. Gives the last card, which isn't settled yet.</summary>
    private SeasonCardDocument? Finish(SeasonWeek week)
    {
        // A wrong date may have made cards of later seasons. They wait until their time comes.
        SeasonCardDocument? card = Cards.FindLast(card => card.Id <= week.Id);
        if (card is null)
            return null;
        Run(card, m_plan.Season((int)card.Id));
        // What wasn't looked at counts all the same before places are final.
        CloseRaces(card.Id < week.Id ? 0 : MostUnseen);
        while (card.Machine is not null && card.Id < week.Id - 1)
        {
            SeasonWeek missed = m_plan.Season((int)card.Id + 1);
            card = Begin(missed, card, isAway: true);
            Count(card, missed);
        }
        Await(card, week);
        return card;
    }

    /// <summary>Only the last races can still be seen.</summary>
    private void CloseRaces(int but)
    {
        RaceEntries entries = request.Service<RaceEntries>();
        if (but == 0 || entries.UnseenCount > but)
            entries.CloseUnseen(entries.Unseen.SkipLast(but));
    }

    /// <summary>A season that went by without its player isn't told after his return: one after the other would be. What it brings waits
    /// with the prizes of its races.</summary>
    private void SendRewards(SeasonCardDocument missed)
    {
        (List<SimpleItem> first, List<SimpleItem> usual) = Rewards(missed);
        request.Presents.Send(
            "TEXT_ID_PRESENT_RACE",
            RacePayment.Together([.. first, .. usual]),
            titleOptions: [m_plan.Season((int)missed.Id).Name]
        );
        CountFirstPlace(missed);
        missed.Shown = true;
    }

    private void Settle(SeasonCardDocument card) => card.End ??= new SeasonEnd(Place(card), TimePlace(card), NextClass(card));

    /// <summary>Settles the season before and begins the next one.</summary>
    private SeasonCardDocument Begin(SeasonWeek week, SeasonCardDocument? before, bool isAway)
    {
        if (before is { End: null })
        {
            Settle(before);
            if (before is { Away: > 0, Runs: > 0 })
                SendRewards(before);
            request.Store.Save(before);
        }
        int step = before is null ? 0 : NextClass(before);
        SeasonCardDocument card = new()
        {
            Owner = request.UserId,
            Id = week.Id,
            Class = step,
            // A good machine doesn't have to win a dozen races before it meets its like, and a new class is no break.
            Form = Math.Max(
                -MostBelow,
                (before is null ? request.Server.World.Usual(request.Player.Level) : m_grid.StrengthOf(before))
                    - m_plan.Classes[step].Strength
            ),
            BestClass =
                before is null ? -1
                : before.Runs == 0 ? before.BestClass
                : Math.Max(before.BestClass, NextClass(before)),
            SettledUntil = request.Now,
            Away = isAway ? 1 + (before?.Away ?? 0) : 0,
        };
        if (before?.Machine is not null && card.Away <= MostAway)
        {
            // Who was entered stays entered.
            card.Machine = before.Machine;
            card.Values = before.Values;
            card.Customizes = before.Customizes;
            card.OverLimit = before.OverLimit;
            card.EnteredAt = before.EnteredAt;
            card.SettledUntil = week.Start;
        }
        request.Store.Save(card);
        return card;
    }

    /// <summary>Runs a whole season that the player has missed. Nobody can watch its races any more.</summary>
    private void Count(SeasonCardDocument card, SeasonWeek week)
    {
        if (card.Machine is null)
            return;
        List<Starter> rivals = m_grid.Rivals(card, week);
        List<SimpleItem> prizes = [];
        // Nobody waits for one of them before the next can run.
        foreach (
            ComputedRace race in week
                .Slots.Where(slot => slot.StartAt < week.CountingAt)
                .Select(slot => (Plan: m_grid.Race(card, week, slot, rivals), Seed: m_grid.SeedOf(card, slot)))
                .ToList()
                .AsParallel()
                .AsOrdered()
                .WithDegreeOfParallelism(m_at_once)
                .Select(static race => RaceRecorder.Run(RaceCatalogue.Default, race.Plan, race.Seed, 0))
        )
        {
            RaceResultMachine row = RaceOrder.Rank(race.Rows, race.OwnLane, 0).First(row => row.startLane == race.OwnLane);
            prizes.AddRange(SeasonRaces.Count(m_plan, card, row, race.Rows.Count).Prizes);
        }
        card.SettledUntil = week.CountingAt;
        request.Store.Save(card);
        Rank(card);
        request.Presents.Send("TEXT_ID_PRESENT_RACE", RacePayment.Together(prizes), titleOptions: [week.Name]);
    }

    /// <summary>Runs the races that have started since the last look.</summary>
    private void Run(SeasonCardDocument card, SeasonWeek week)
    {
        List<SeasonSlot> due =
        [
            .. Slots(card, week)
                .Where(slot => slot.StartAt > card.SettledUntil && slot.StartAt <= request.Now && slot.StartAt < week.CountingAt),
        ];
        if (due.Count == 0)
            return;
        card.SettledUntil = due[^1].StartAt;
        request.Store.Save(card);
        if (card.Machine is null)
            return;

        RaceEntries entries = request.Service<RaceEntries>();
        foreach (SeasonSlot slot in due.Where(slot => card.EnteredAt <= slot.DeadlineAt))
        {
            long id = request.Store.NextId<EntryDocument>(0, everywhere: true);
            RacePlan race = m_grid.Race(card, week, slot, m_grid.Rivals(card, week));
            EntryDocument entry = entries.Keep(race, id, m_grid.SeedOf(card, slot), slot.StartAt);
            entry.Reaction = 0;
            request.Store.Save(entry);
            // Leaving the track says nothing about the others.
            if (entry.HasFinished)
                card.Form = Math.Max(-MostBelow, card.Form + (entry.HasWon ? AfterWin : AfterDefeat));
        }
        request.Store.Save(card);
    }
}
