using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>The player's season cup. Its races run by themselves: whoever looks finds them run.</summary>
public sealed class Seasons(Request request)
{
    private const long ExtraRaceAfter = 120;

    /// <summary>Races that can wait to be seen; older ones are only counted.</summary>
    private const int MostUnseen = 12;

    private readonly SeasonPlan m_plan = request.Server.Seasons;
    private SeasonCardDocument? m_current;

    /// <summary>The last ranking that was worked out: most screens ask for it several times.</summary>
    private ((long Season, int Class, int Points) Of, List<SeasonClassRanking> Lines) m_ranking = ((0, 0, 0), []);

    public SeasonPlan Plan => m_plan;

    public SeasonWeek Now => m_plan.At(request.Now);

    /// <summary>This season's card, with every race run that was due.</summary>
    public SeasonCardDocument Card
    {
        get
        {
            if (m_current is not null) return m_current;
            Advance();
            return m_current!;
        }
    }

    /// <summary>The class of any player, for those who show it.</summary>
    public ClassLevel ClassOf(long userId) =>
        m_plan.Classes[request.Store.All<SeasonCardDocument>(userId).FindLast(card => card.Id <= Now.Id)?.Class ?? 0].Record;

    /// <summary>Seasons that ended and whose result the player hasn't seen.</summary>
    public List<SeasonCardDocument> Unseen =>
        [.. request.Store.All<SeasonCardDocument>(request.UserId).Where(card => card.Id < Card.Id && !card.Shown && card.Runs > 0)];

    /// <summary>The next race: of who is entered the one that starts next, of anybody else the next one to enter. Nothing once the last one
    /// is over.</summary>
    public SeasonSlot? Next => Slots(Card, Now).Where(slot => (Card.Machine is null ? slot.DeadlineAt : slot.StartAt) > request.Now)
        .Cast<SeasonSlot?>().FirstOrDefault();

    /// <summary>The timetable with the player's extra races, numbered as they come.</summary>
    public List<SeasonSlot> Slots(SeasonCardDocument card, SeasonWeek week) =>
        [.. week.Slots.Select(slot => slot.StartAt).Concat(card.Visits).Order().Select((start, i) => new SeasonSlot(i + 1, start))];

    /// <summary>Leaves a machine entered for all races to come, as it is now.</summary>
    public void Enter(long machineId)
    {
        var card = Card;
        var next = Next;
        request.Require(next is not null, ErrorCode.GAME_RACE_ALREADY_PAST_ENTRY_DEADLINE_AT);
        request.Require(card.Machine is null || request.Now < next.Value.DeadlineAt, ErrorCode.GAME_RACE_ALREADY_PAST_ENTRY_DEADLINE_AT);
        var machines = request.Service<Machines>();
        var document = request.Store.Find<MachineDocument>(request.UserId, machineId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_MACHINE);
        var machine = machines.Record(document);
        request.Require(MachinePositionRules.HasRequirePartsSetting(machine.machinePartsSettingList),
            ErrorCode.GAME_RACE_NOT_ENOUGH_MACHINE_CONDITION);
        card.Machine = machine;
        card.Values = machines.Values(document).ToDictionary(value => value.Unit.raceParam, value => value.Total);
        card.Customizes = machines.Customizes(document);
        card.OverLimit = machines.OverLimit(document);
        card.EnteredAt = request.Now;
        if (card.VisitDay != request.Day && request.Now + ExtraRaceAfter < Now.CountingAt)
        {
            card.VisitDay = request.Day;
            card.Visits.Add(request.Now + ExtraRaceAfter);
        }
        request.Store.Save(card);
    }

    /// <summary>Points of everybody in the player's class, best first. The others are made up and race as the days go by.</summary>
    public List<SeasonClassRanking> Ranking(SeasonCardDocument card)
    {
        if (m_ranking.Of != (card.Id, card.Class, card.RacerPoint)) m_ranking = ((card.Id, card.Class, card.RacerPoint), Rank(card));
        return m_ranking.Lines;
    }

    private List<SeasonClassRanking> Rank(SeasonCardDocument card)
    {
        var week = m_plan.Season((int)card.Id);
        var run = week.Slots.Count(slot => slot.StartAt <= request.Now);
        var others = request.Server.People.Pick(Chance.Mix(request.Player.Seed, "season", card.Id), m_plan.Classes[card.Class].Strength,
            m_plan.Size - 1);
        List<SeasonClassRanking> lines = [.. others.Select(person =>
        {
            Chance chance = new(person.Seed, "season", card.Id);
            var usual = 13 + 4 * (chance.Part() + chance.Part() + chance.Part() + chance.Part() - 2) * Math.Sqrt(3);
            return new SeasonClassRanking { profileId = person.ProfileId, userName = person.Name,
                racerPoint = (int)(run * Math.Max(0, usual)), userDisplayData = person.Display };
        })];
        lines.Add(new SeasonClassRanking { profileId = request.Player.ProfileId, userName = request.Player.Name,
            racerPoint = card.RacerPoint, userDisplayData = Shown.Display(request.Player) });
        lines = [.. lines.OrderByDescending(line => line.racerPoint).ThenBy(line => line.profileId == request.Player.ProfileId ? 0 : 1)];
        for (var i = 0; i < lines.Count; i++) lines[i].rank = i + 1;
        return lines;
    }

    public int Place(SeasonCardDocument card) => Ranking(card).First(line => line.profileId == request.Player.ProfileId).rank;

    /// <summary>The class in which the next season is raced.</summary>
    public int NextClass(SeasonCardDocument card) =>
        card.Runs == 0 ? card.Class : Math.Clamp(card.Class + m_plan.Steps(Place(card), card.Runs), 0, m_plan.Classes.Count - 1);

    private void Advance()
    {
        var week = Now;
        // A wrong date may have made cards of later seasons. They wait until their time comes.
        var cards = request.Store.All<SeasonCardDocument>(request.UserId).FindAll(card => card.Id <= week.Id);
        if (cards.LastOrDefault() is { } last)
        {
            Run(last, m_plan.Season((int)last.Id));
            if (last.Id == week.Id)
            {
                m_current = last;
                return;
            }
        }
        var before = cards.LastOrDefault();
        var entries = request.Service<RaceEntries>();
        // What wasn't looked at counts all the same before places are final.
        foreach (var open in entries.All.Where(entry => entry.Payment is null && entry.Category == Definitions.RaceCategory.OFFICIAL)
            .ToList()) entries.Close(open);
        m_current = new SeasonCardDocument
        {
            Owner = request.UserId,
            Id = week.Id,
            Class = before is null ? 0 : NextClass(before),
            BestClass = before is null ? -1 : before.Runs == 0 ? before.BestClass : Math.Max(before.BestClass, NextClass(before)),
            SettledUntil = request.Now,
            // Who was entered stays entered.
            Machine = before?.Machine,
            Values = before?.Values ?? [],
            Customizes = before?.Customizes ?? [],
            OverLimit = before?.OverLimit ?? 0,
            EnteredAt = before?.EnteredAt ?? 0,
        };
        if (m_current.Machine is not null) m_current.SettledUntil = week.Start;
        request.Store.Save(m_current);
        Run(m_current, week);
    }

    /// <summary>Runs the races that have started since the last look.</summary>
    private void Run(SeasonCardDocument card, SeasonWeek week)
    {
        List<SeasonSlot> due = [.. Slots(card, week)
            .Where(slot => slot.StartAt > card.SettledUntil && slot.StartAt <= request.Now && slot.StartAt < week.CountingAt)];
        if (due.Count == 0) return;
        card.SettledUntil = due[^1].StartAt;
        request.Store.Save(card);
        if (card.Machine is null) return;

        var entries = request.Service<RaceEntries>();
        var rivals = Rivals(card, week);
        foreach (var slot in due.Where(slot => card.EnteredAt <= slot.DeadlineAt))
        {
            var id = request.Store.NextId<EntryDocument>(0, everywhere: true);
            var entry = entries.Keep(Race(card, week, slot, rivals), id,
                Chance.Mix(request.Player.Seed, "seasonRace", card.Id, slot.StartAt), slot.StartAt);
            entry.Reaction = 0;
            request.Store.Save(entry);
        }
        foreach (var old in entries.All.Where(entry => entry.Payment is null && entry.Category == Definitions.RaceCategory.OFFICIAL)
            .SkipLast(MostUnseen).ToList()) entries.Close(old);
    }

    private List<Starter> Rivals(SeasonCardDocument card, SeasonWeek week)
    {
        var strength = m_plan.Classes[card.Class].Strength;
        var jumps = Track.TryLay(RaceCatalogue.Default, week.Course.Sections, out _)!.HasJump;
        double[] spread = [-0.06, 0, 0.03, 0.06];
        return [.. request.Server.Rivals.Nearest(week.Course.CourseId,
            spread.Take(week.Course.Lanes - 1).Select(more => week.Course.TimeOf(strength + more)))
            .Select(rival => Dressed(request.Server.Rivals.Make(rival, jumps, (0, 250), awakened: RivalBook.AwakenedAt(strength)), card))];
    }

    private RacePlan Race(SeasonCardDocument card, SeasonWeek week, SeasonSlot slot, List<Starter> rivals) => new()
    {
        Category = Definitions.RaceCategory.OFFICIAL,
        RaceId = SeasonRaces.IdOf(card.Id, slot),
        Name = week.Name,
        Course = week.Course.Record(),
        Laps = week.Course.Laps,
        Own = new Starter(Classed(card), request.Player.Name, MachineBuild.OfValues(RaceCatalogue.Default, card.Values,
            card.Machine!.machinePartsSettingList)) { OldBest = card.BestTime > 0 ? card.BestTime : -1 },
        Rivals = rivals,
        StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.OFFICIAL),
    };

    private Machine Classed(SeasonCardDocument card)
    {
        card.Machine!.classLevel = m_plan.Classes[card.Class].Record;
        return card.Machine;
    }

    private Starter Dressed(Starter rival, SeasonCardDocument card)
    {
        rival.Machine.classLevel = m_plan.Classes[card.Class].Record;
        return rival;
    }
}
