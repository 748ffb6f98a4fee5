namespace Tavrin.Server.Teams;

/// <summary>One round as a team sees it: which course each of the four defends, who raced there, and how that stands.</summary>
public sealed class TeamRound(Request request, TeamBattleDocument battle, BattlePhases phases)
{
    private const int Trials = 3;

    private readonly Teams m_teams = request.Service<Teams>();
    private readonly TeamBattles m_battles = request.Service<TeamBattles>();
    private readonly GameServer m_server = request.Server;

    /// <summary>Bases on which everybody's runs are known by now.</summary>
    private readonly HashSet<int> m_run = [];

    public TeamBattleDocument Battle => battle;
    public BattlePhases Phases => phases;

    /// <summary>What the team and its players did.</summary>
    public BattleRound Own => battle.Rounds[phases.Round - 1];

    /// <summary>The course that a team defends; nothing when it didn't enter.</summary>
    public (Course Course, string Maker)? Base(int teamId)
    {
        if (!HasEntered(teamId))
            return null;
        if (RoundOf(teamId) is { Base: { } course } round)
            return (course, m_teams.MakerOf(course, round.Maker));
        (Course usual, _, string maker) = request.Service<TeamCourses>().Of(m_teams.Known(teamId));
        return (usual, maker);
    }

    private bool HasEntered(int teamId) => teamId == battle.Teams[0] ? Own.Base is not null : m_battles.HasEntered(phases, teamId);

    private BattleRound? RoundOf(int teamId) =>
        (teamId == battle.Teams[0] ? battle : m_battles.Stored(teamId, phases.Period))?.Rounds[phases.Round - 1];

    /// <summary>The best runs on a base by now: one of each team, best first. Equal times share a place.</summary>
    public List<BattleLine> Standing(int baseOf)
    {
        if (Own.Result is { } result)
            return result.FindAll(line => line.BaseOf == baseOf);
        if (Base(baseOf) is not { } place)
            return [];
        RunAll([baseOf]);
        List<BattleLine> best =
        [
            .. Entered()
                .Select(id => Runs(baseOf, place.Course, id).MinBy(run => run.Time))
                .OfType<BattleLine>()
                .OrderBy(run => run.Time)
                .ThenBy(run => run.Team),
        ];
        return
        [
            .. best.Select(line => 1 + best.Count(other => other.Time < line.Time))
                .Zip(best, (rank, line) => line with { Rank = rank, Points = m_battles.PointsFor(rank) }),
        ];
    }

    /// <summary>Points of each team that entered a round, best first.</summary>
    public List<(int Team, int Points, int Rank)> Totals()
    {
        List<int> entered = [.. Entered()];
        List<BattleLine> lines = Lines();
        return TeamBattles.Ranked(entered.Select(id => (id, lines.Where(line => line.Team == id).Sum(line => line.Points))));
    }

    /// <summary>The player's time.</summary>
    /// <param name="baseOf">0 = wherever it was driven.</param>
    public BattleRecord? OwnRecord(int baseOf = 0) =>
        Own.Records.Find(record => record.UserId == request.UserId && (baseOf == 0 || record.BaseOf == baseOf));

    /// <summary>The machine that drove a best time.</summary>
    public Machine MachineOf(BattleLine line)
    {
        if (line.Who.UserId != 0)
        {
            return RecordsOf(line.Team).Find(record => record.UserId == line.Who.UserId && record.BaseOf == line.BaseOf)?.Machine
                ?? new Machine();
        }
        Person person = m_server.People.All[line.Who.Person];
        return Base(line.BaseOf) is { Course: var course }
            ? m_server.People.Starter(person, course, TeamCourses.LapsOf(course)).Machine
            : m_server.People.Machine(person);
    }

    /// <summary>The best runs on all bases.</summary>
    public List<BattleLine> Lines()
    {
        if (Own.Result is { } result)
            return result;
        RunAll(battle.Teams);
        return [.. battle.Teams.SelectMany(Standing)];
    }

    private IEnumerable<int> Entered() => battle.Teams.Where(HasEntered);

    private List<BattleRecord> RecordsOf(int teamId) => RoundOf(teamId)?.Records ?? [];

    /// <summary>A team's runs on a base that were done by now.</summary>
    private IEnumerable<BattleLine> Runs(int baseOf, Course course, int teamId)
    {
        foreach (BattleRecord record in RecordsOf(teamId).Where(record => record.BaseOf == baseOf))
            yield return new BattleLine(baseOf, teamId, new TeamMate { UserId = record.UserId }, record.Time);
        int laps = TeamCourses.LapsOf(course);
        foreach (Person person in PeopleOn(baseOf, teamId))
        {
            if (TimeOf(person, baseOf, course, laps) is > 0 and var time)
                yield return new BattleLine(baseOf, teamId, new TeamMate { Person = person.Number }, time);
        }
    }

    /// <summary>Whoever looks first after a long time waits for all these runs, so they are done beside each other; later they are
    /// known.</summary>
    private void RunAll(IEnumerable<int> bases)
    {
        List<(Person Person, int BaseOf, Course Course, int Laps)> runs = [];
        foreach (int baseOf in bases.Where(m_run.Add))
        {
            if (Base(baseOf) is not { Course: var course })
                continue;
            int laps = TeamCourses.LapsOf(course);
            runs.AddRange(Entered().SelectMany(id => PeopleOn(baseOf, id)).Select(person => (person, baseOf, course, laps)));
        }
        SideBySide.Select(runs, run => TimeOf(run.Person, run.BaseOf, run.Course, run.Laps));
    }

    private int TimeOf(Person person, int baseOf, Course course, int laps) =>
        m_server.People.Best(person, course, laps, Trials, Chance.Mix(person.Seed, "battleRun", phases.Id, baseOf)).Time;

    /// <summary>The people who have run on a base by now, for the team in which they were then.</summary>
    private IEnumerable<Person> PeopleOn(int baseOf, int teamId)
    {
        List<int> bases = [.. Entered().Order()];
        foreach (TeamMate member in m_teams.Known(teamId).Members.Where(member => member.UserId == 0))
        {
            Person person = m_server.People.All[member.Person];
            Chance chance = new(person.Seed, "battle", phases.Id);
            long at = phases.MatchEnd + chance.Below((int)(phases.AttackEnd - phases.MatchEnd));
            if (bases[chance.Below(bases.Count)] == baseOf && at <= request.Now && member.Since <= at)
                yield return person;
        }
    }
}
