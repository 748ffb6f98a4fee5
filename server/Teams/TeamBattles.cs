using System.Collections.Concurrent;
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>A team's battles of a week. The world owns it; its number is made of the period and the team.</summary>
public sealed class TeamBattleDocument : Document
{
    /// <summary>The own team and three others, for the whole period.</summary>
    public List<int> Teams { get; set; } = [];

    public List<BattleRound> Rounds { get; set; } = [];

    public static long IdOf(int period, long team) => period * 1_000_000L + team;
}

/// <summary>What players did in a round; what the people do follows from the seed.</summary>
public sealed class BattleRound
{
    /// <summary>The course that the own team defends; nothing when it didn't enter.</summary>
    public Course? Base { get; set; }

    public string Maker { get; set; } = "";
    public List<BattleRecord> Records { get; set; } = [];
}

/// <summary>A player's best time on a base.</summary>
public sealed class BattleRecord
{
    public long UserId { get; set; }

    /// <summary>The team whose base it is.</summary>
    public int BaseOf { get; set; }

    public int Time { get; set; }
    public long EntryId { get; set; }
    public Machine Machine { get; set; } = new();
}

/// <summary>When a round begins and when each of its phases ends.</summary>
public readonly record struct BattlePhases(int Period, int Round, long PeriodStart, long PeriodEnd, long Start)
{
    private const int Hour = 3600;

    /// <summary>Rounds of a period.</summary>
    public const int Rounds = 3;

    public const int RoundHours = 48;

    public long EntryEnd => Start + 10 * Hour;
    public long MatchEnd => EntryEnd + Hour;
    public long AttackEnd => MatchEnd + 33 * Hour;
    public long CountingEnd => AttackEnd + Hour;

    /// <summary>The last day of a period shows its result.</summary>
    public long End => IsLast ? PeriodEnd : Start + RoundHours * Hour;

    public bool IsLast => Round == Rounds;

    /// <summary>Number of the round for the client.</summary>
    public int Id => Period * 10 + Round;
}

/// <summary>Best time of a team on a base, with who drove it.</summary>
public sealed record BattleLine(int Team, TeamMate Who, int Time, Machine Machine, int Rank, int Points);

/// <summary>
/// Four teams race on each other's courses. Each team's best time on a base counts; places give points, points rank the
/// round, and the rounds the week.
/// </summary>
public sealed class TeamBattles(Request request)
{
    private const int Opponents = 3, Trials = 3;

    /// <summary>Periods that a team's history shows.</summary>
    public const int Remembered = 4;

    /// <summary>Share of the people, in percent, who run on a base.</summary>
    private const int Eagerness = 60;

    /// <summary>Week of the first period, from Monday 5 January 2026.</summary>
    private const int FirstWeek = 2922;

    private readonly Teams m_teams = request.Service<Teams>();
    private readonly GameServer m_server = request.Server;
    private readonly ConcurrentDictionary<(int Person, int Round, int BaseOf), (Starter Starter, int Time)> m_runs = new();

    public BattlePhases Now
    {
        get
        {
            Window week = request.Calendar.Window("week", request.Now);
            int round = (int)Math.Min(BattlePhases.Rounds, 1 + (request.Now - week.Start) / 3600 / BattlePhases.RoundHours);
            return Phases((int)week.Number - FirstWeek + 1, round);
        }
    }

    public BattlePhases Phases(int period, int round)
    {
        long monday = (period + FirstWeek - 1) * 7L + 4;
        long start = request.Calendar.At(monday, 4);
        return new BattlePhases(period, round, start, request.Calendar.At(monday + 7, 4),
            start + (round - 1) * BattlePhases.RoundHours * 3600);
    }

    /// <summary>The round with a number, if it is the running one.</summary>
    public BattlePhases Get(int roundId)
    {
        BattlePhases now = Now;
        request.Require(now.Id == roundId, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        return now;
    }

    /// <summary>The team's battles of a period, made when there are none yet.</summary>
    public TeamBattleDocument Of(TeamDocument team, int period)
    {
        long id = TeamBattleDocument.IdOf(period, team.Id);
        if (request.Store.Find<TeamBattleDocument>(0, id) is { } battle) return battle;
        double strength = Strength(team);
        battle = new TeamBattleDocument { Id = id, Rounds = [.. Enumerable.Range(0, BattlePhases.Rounds).Select(_ => new BattleRound())] };
        battle.Teams =
        [
            (int)team.Id,
            .. Enumerable.Range(1, m_server.Teams.Count).Where(other => other != team.Id).Select(other => m_teams.Find(other)!)
                .OrderBy(other => Math.Abs(Strength(other) - strength) + 0.05
                * new Chance(m_server.WorldSeed, "league", period, other.Id).Part()).Take(Opponents).Select(other => (int)other.Id),
        ];
        // Where the people decide, the team course is the base.
        if (team.Leader.UserId == 0)
        {
            foreach (BattleRound round in battle.Rounds) (round.Base, _, round.Maker) = request.Service<TeamCourses>().Of(team);
        }
        // Nobody asks later how a week went for a team without players.
        if (team.Members.Exists(member => member.UserId != 0)) request.Store.Save(battle);
        return battle;
    }

    /// <summary>Forgets the battles of a week that no history shows any more.</summary>
    public void Tidy(int teamId)
    {
        for (int period = Now.Period - Remembered - 4; period < Now.Period - Remembered; period++)
        {
            if (request.Store.Find<TeamBattleDocument>(0, TeamBattleDocument.IdOf(period, teamId)) is { } battle)
                request.Store.Delete(battle);
        }
    }

    /// <summary>The course that a team defends; nothing when it didn't enter.</summary>
    public (Course Course, string Maker)? Base(TeamBattleDocument battle, int round, int teamId)
    {
        if (teamId == battle.Teams[0]) return battle.Rounds[round - 1] is { Base: { } own } entered ? (own, entered.Maker) : null;
        (Course course, _, string maker) = request.Service<TeamCourses>().Of(m_teams.Get(teamId));
        return (course, maker);
    }

    /// <summary>The best runs on a base by now: one of each team, best first.</summary>
    public List<BattleLine> Standing(TeamBattleDocument battle, BattlePhases phases, int baseOf)
    {
        if (Base(battle, phases.Round, baseOf) is not { } place) return [];
        RunAll(battle, phases, [baseOf]);
        int[] points = [.. m_server.Economy.Value("team.battle.roundPoints").EnumerateArray().Select(value => value.GetInt32())];
        List<BattleLine> best = [.. battle.Teams.Select(id => Runs(battle, phases, baseOf, place.Course, m_teams.Get(id)).MinBy(run =>
            run.Time)).OfType<BattleLine>().OrderBy(run => run.Time)];
        return [.. best.Select((line, i) => line with { Rank = i + 1, Points = points[Math.Min(i, points.Length - 1)] })];
    }

    /// <summary>Points of each team in a round, best first.</summary>
    public List<(int Team, int Points, int Rank)> Totals(TeamBattleDocument battle, BattlePhases phases)
    {
        RunAll(battle, phases, battle.Teams);
        List<BattleLine> lines = [.. battle.Teams.SelectMany(id => Standing(battle, phases, id))];
        return Ranked(battle.Teams.Select(id => (id, lines.Where(line => line.Team == id).Sum(line => line.Points))));
    }

    /// <summary>Points of the period's rounds that were counted.</summary>
    public List<(int Team, int Points, int Rank)> PeriodTotals(TeamBattleDocument battle, int period)
    {
        Dictionary<int, int> points = battle.Teams.ToDictionary(id => id, _ => 0);
        for (int round = 1; round <= BattlePhases.Rounds; round++)
        {
            BattlePhases phases = Phases(period, round);
            if (request.Now >= phases.CountingEnd)
            {
                foreach ((int team, int won, _) in Totals(battle, phases)) points[team] += won;
            }
        }
        return Ranked(points.Select(team => (team.Key, team.Value)));
    }

    /// <summary>What a place in the period brings.</summary>
    public List<SimpleItem> Reward(int rank) => m_server.Economy.Rows("team.battle.periodReward").Where(row => rank >= row.Int("minRank")
        && rank <= row.Int("maxRank")).SelectMany(row => row.Items("itemList")).ToList();

    /// <summary>A team's runs on a base that were done by now.</summary>
    private IEnumerable<BattleLine> Runs(TeamBattleDocument battle, BattlePhases phases, int baseOf, Course course, TeamDocument team)
    {
        if (team.Id == battle.Teams[0])
        {
            foreach (BattleRecord record in battle.Rounds[phases.Round - 1].Records.Where(record => record.BaseOf == baseOf
                && team.Members.Exists(member => member.UserId == record.UserId)))
            {
                yield return new BattleLine((int)team.Id, new TeamMate { UserId = record.UserId }, record.Time, record.Machine, 0, 0);
            }
        }
        foreach (Person person in PeopleOn(team, phases, baseOf))
        {
            if (Run(person, phases, baseOf, course, TeamCourses.LapsOf(course)) is (var starter, > 0 and var time))
                yield return new BattleLine((int)team.Id, new TeamMate { Person = person.Number }, time, starter.Machine, 0, 0);
        }
    }

    /// <summary>Whoever looks first after a long time waits for all these runs, so they are done beside each other; later they are
    /// known.</summary>
    private void RunAll(TeamBattleDocument battle, BattlePhases phases, IEnumerable<int> bases)
    {
        List<(Person Person, int BaseOf, Course Course, int Laps)> runs = [];
        foreach (int baseOf in bases)
        {
            if (Base(battle, phases.Round, baseOf) is not { Course: var course }) continue;
            int laps = TeamCourses.LapsOf(course);
            runs.AddRange(battle.Teams.SelectMany(id => PeopleOn(m_teams.Get(id), phases, baseOf))
                .Select(person => (person, baseOf, course, laps)));
        }
        runs.Where(run => !m_runs.ContainsKey((run.Person.Number, phases.Id, run.BaseOf))).AsParallel()
            .ForAll(run => Run(run.Person, phases, run.BaseOf, run.Course, run.Laps));
    }

    private (Starter Starter, int Time) Run(Person person, BattlePhases phases, int baseOf, Course course, int laps) =>
        m_runs.GetOrAdd((person.Number, phases.Id, baseOf), _ =>
    {
        Starter starter = m_server.People.Starter(person, course, laps);
        return (starter, m_server.People.BestTime(starter, course, laps, Trials,
            Chance.Mix(person.Seed, "battleRun", phases.Id, baseOf)));
    });

    /// <summary>The people of a team who have run on a base by now.</summary>
    private IEnumerable<Person> PeopleOn(TeamDocument team, BattlePhases phases, int baseOf) => m_teams.PeopleOf(team).Where(person =>
    {
        Chance chance = new(person.Seed, "battle", phases.Id, baseOf);
        long at = phases.MatchEnd + chance.Below((int)(phases.AttackEnd - phases.MatchEnd));
        return chance.Percent(Eagerness) && at <= request.Now;
    });

    private double Strength(TeamDocument team) => m_teams.PeopleOf(team).Select(person => person.Share).DefaultIfEmpty(0.3).Average();

    private static List<(int Team, int Points, int Rank)> Ranked(IEnumerable<(int Team, int Points)> teams)
        => [.. teams.OrderByDescending(team => team.Points).Select((team, i) => (team.Team, team.Points, i + 1))];
}
