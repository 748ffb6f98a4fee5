namespace Tavrin.Server.Teams;

/// <summary>
/// Four teams race on each other's courses. Everybody keeps one time a round, so a team shares the bases out. Its best time on each
/// counts; places give points, points rank the round, and the rounds the week. Every team keeps what is its own; a result is written
/// down once, for all of them.
/// </summary>
public sealed class TeamBattles(Request request)
{
    private const int Opponents = 3;

    /// <summary>Other players' teams among the opponents. One team of people is always there: it misses no round.</summary>
    private const int MostPlayers = 2;

    /// <summary>Periods that a team's history shows.</summary>
    public const int Remembered = 4;

    /// <summary>Week of the first period, from Monday 5 January 2026.</summary>
    private const int FirstWeek = 2922;

    private readonly Teams m_teams = request.Service<Teams>();
    private readonly GameServer m_server = request.Server;

    /// <summary>Teams whose period was just counted and whose prizes are still to come.</summary>
    private readonly List<TeamBattleDocument> m_ended = [];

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
        return new BattlePhases(
            period,
            round,
            start,
            request.Calendar.At(monday + 7, 4),
            start + (round - 1) * BattlePhases.RoundHours * 3600
        );
    }

    /// <summary>The own team's round with a number: the running one, or the one before it, whose result can still be looked at.</summary>
    public TeamRound Round(int roundId)
    {
        TeamDocument team = m_teams.Get();
        BattlePhases now = Now;
        if (roundId != now.Id && now.Round > 1)
            now = Phases(now.Period, now.Round - 1);
        request.Require(now.Id == roundId, ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY);
        return Round(Of(team, now.Period), now.Round);
    }

    public TeamRound Round(TeamBattleDocument battle, int number) => new(request, battle, Phases(battle.Period, number));

    /// <summary>The team's battles of a period, made when there are none yet.</summary>
    public TeamBattleDocument Of(TeamDocument team, int period)
    {
        if (Find(team.Id, period) is { } known)
            return known;
        TeamBattleDocument battle = new()
        {
            Id = TeamBattleDocument.IdOf(period, team.Id),
            Teams = [(int)team.Id],
            Rounds = [.. Enumerable.Range(0, BattlePhases.Rounds).Select(_ => new BattleRound())],
        };
        BattlePhases now = Now;
        // For players who come later, rounds that are over stay as they were counted.
        EnterForPeople(team, battle, request.Now < now.CountingEnd ? now.Round : now.Round + 1);
        Update(battle);
        return battle;
    }

    /// <summary>Nobody else enters the coming rounds once one of the people leads.</summary>
    public void FollowLeader(TeamDocument team)
    {
        BattlePhases now = Now;
        EnterForPeople(team, Of(team, now.Period), request.Now < now.EntryEnd ? now.Round : now.Round + 1);
    }

    /// <summary>Where the people decide, the team course is the base.</summary>
    private void EnterForPeople(TeamDocument team, TeamBattleDocument battle, int first)
    {
        for (int number = first; team.Leader.UserId == 0 && number <= BattlePhases.Rounds; number++)
        {
            if (Round(battle, number) is not { Own.Base: null } round)
                continue;
            (Course course, _, string maker) = request.Service<TeamCourses>().Of(team);
            Enter(team, round, course, maker);
        }
    }

    /// <summary>The team's battles of a period, if it had any.</summary>
    public TeamBattleDocument? Find(long teamId, int period)
    {
        TeamBattleDocument? battle = Stored(teamId, period);
        if (battle is not null)
            Update(battle);
        return battle;
    }

    /// <summary>Chooses the course that a team defends in a round.</summary>
    public void Enter(TeamDocument team, TeamRound round, Course course, string maker)
    {
        round.Own.Base = course;
        round.Own.Maker = maker;
        if (!HasPlayers(team))
            return; // nobody asks later how a week went for it
        request.Store.Save(round.Battle);
        if (round.Battle.Teams.Count == 1 && round.Phases.Id == Now.Id)
            request.Store.Scores.Set(Waiting(round.Phases), team.Id, Strength(team));
    }

    /// <summary>Counts what is over before somebody leaves a team.</summary>
    public void Settle(TeamDocument team)
    {
        for (int period = Now.Period - 1; period <= Now.Period; period++)
            Find(team.Id, period);
    }

    /// <summary>Forgets the battles of a week that no history shows any more; only what they brought in all stays. Nobody may have looked for
    /// as long, so their prizes are given out first.</summary>
    public void Tidy(int teamId)
    {
        const int Year = 52;
        List<TeamBattleDocument> past = [];
        for (int period = Math.Max(1, Now.Period - Year); period < Now.Period - Remembered; period++)
        {
            if (Find(teamId, period) is { } battle)
                past.Add(battle);
        }
        if (past.Count == 0)
            return;
        TeamDocument team = m_teams.Known(teamId);
        team.PastBattles = past.Aggregate(team.PastBattles, static (totals, battle) => totals.With(battle));
        request.Store.Save(team);
        past.ForEach(request.Store.Delete);
    }

    /// <summary>Whether a team takes part in a round, for whoever looks at it from outside. Teams of people enter by themselves.</summary>
    public bool HasEntered(BattlePhases phases, int teamId) =>
        Stored(teamId, phases.Period)?.Rounds[phases.Round - 1].Base is not null
        || m_teams.Known(teamId) is { IsGone: false, Leader.UserId: 0 };

    /// <summary>What a place on a course brings.</summary>
    public int PointsFor(int rank)
    {
        System.Text.Json.JsonElement points = m_server.Economy.Value("team.battle.roundPoints");
        return points[Math.Min(rank, points.GetArrayLength()) - 1].GetInt32();
    }

    /// <summary>The team's points of the period's rounds that were counted.</summary>
    public int PointsOf(TeamBattleDocument battle) => Table(battle.Period).Find(total => total.Team == battle.Teams[0]).Points;

    /// <summary>A team's place among all teams of a period; 0 before the first round was counted.</summary>
    public int PlaceOf(int team, int period) =>
        Stored(team, period) is { Place: > 0 and var place } ? place : Table(period).Find(total => total.Team == team).Rank;

    /// <summary>All teams by the points of the rounds that were counted.</summary>
    public List<(int Team, int Points, int Rank)> Table(int period)
    {
        int counted = Enumerable.Range(1, BattlePhases.Rounds).Count(round => request.Now >= Phases(period, round).CountingEnd);
        // Nobody may have looked at some of them since.
        foreach (Score late in ScoresOf(period).FindAll(score => score.Rounds.Take(counted).Contains(null)))
            Find(late.Team, period);
        List<Score> scores = ScoresOf(period);
        var points = m_teams.All.ToDictionary(team => team.Team.userTeamId, static _ => 0);
        for (int round = 0; round < counted; round++)
        {
            // A team of people keeps what it won before a player came to it.
            var won = scores
                .Where(own => own.Team >= WorldTeams.FirstOwn || own.Rounds[round] is { Count: > 0 })
                .ToDictionary(own => own.Team, own => own.Rounds[round]?.GetValueOrDefault(own.Team) ?? 0);
            foreach ((int team, int brought) in scores.SelectMany(own => own.Rounds[round] ?? []).Concat(Unseen(Phases(period, round + 1))))
                won.TryAdd(team, brought);
            foreach (int team in points.Keys)
                points[team] += won.GetValueOrDefault(team);
        }
        return Ranked(points.Select(static team => (team.Key, team.Value)));
    }

    /// <param name="Rounds">What each brought to the teams that raced; null before it was counted.</param>
    private sealed record Score(int Period, int Team, List<Dictionary<int, int>?> Rounds);

    private List<Score> ScoresOf(int period) =>
        [
            .. request
                .Store.Sum<TeamBattleDocument, IReadOnlyList<Score>>(() =>
                    [
                        .. request
                            .Store.All<TeamBattleDocument>(0)
                            .Select(battle => new Score(
                                battle.Period,
                                battle.Teams[0],
                                [.. battle.Rounds.Select(round => round.Result is { } lines ? Won(battle, lines) : null)]
                            )),
                    ]
                )
                .Where(score => score.Period == period),
        ];

    private static Dictionary<int, int> Won(TeamBattleDocument battle, List<BattleLine> lines) =>
        lines.Count == 0 ? [] : battle.Teams.ToDictionary(id => id, id => lines.Where(line => line.Team == id).Sum(line => line.Points));

    /// <summary>What a round brings to the teams of people. Where no player takes part nobody sees them race: what they can do decides, and
    /// some luck. Four of like strength stay together for a period.</summary>
    private Dictionary<int, int> Unseen(BattlePhases phases)
    {
        const int Luck = 150,
            HasTime = 85;
        Dictionary<int, int> won = [];
        foreach (
            (int Id, int Strength)[] group in Enumerable
                .Range(1, m_server.Teams.Count)
                .Select(id => (Id: id, Strength: Strength(m_server.Teams.Make(id, phases.Start)!)))
                .OrderBy(team => team.Strength + Luck * new Chance(m_server.WorldSeed, "league", phases.Period, team.Id).Part())
                .Chunk(1 + Opponents)
        )
        {
            foreach ((int baseOf, _) in group)
            {
                Chance chance = new(m_server.WorldSeed, "unseenBattle", phases.Id, baseOf);
                int rank = 0;
                foreach (
                    (int team, _) in group
                        .Where(_ => chance.Percent(HasTime))
                        .Select(team => (team.Id, Skill: team.Strength + Luck * chance.Part()))
                        .OrderByDescending(static team => team.Skill)
                )
                    won[team] = won.GetValueOrDefault(team) + PointsFor(++rank);
            }
        }
        return won;
    }

    /// <summary>What a place in the period brings.</summary>
    public List<SimpleItem> Reward(int rank) =>
        m_server
            .Economy.Rows("team.battle.periodReward")
            .Where(row => rank >= row.Int("minRank") && rank <= row.Int("maxRank"))
            .SelectMany(row => row.Items("itemList"))
            .ToList();

    /// <summary>As <see cref="Find"/>, without drawing or counting what has become due.</summary>
    public TeamBattleDocument? Stored(long teamId, int period) =>
        request.Store.Find<TeamBattleDocument>(0, TeamBattleDocument.IdOf(period, teamId));

    /// <summary>Draws the opponents and counts the rounds for which it is time.</summary>
    private void Update(TeamBattleDocument battle)
    {
        for (int number = 1; number <= BattlePhases.Rounds; number++)
        {
            TeamRound round = Round(battle, number);
            if (request.Now < round.Phases.EntryEnd)
                return;
            if (battle.Teams.Count == 1 && round.Own.Base is not null)
                Draw(battle, round.Phases);
            if (request.Now >= round.Phases.CountingEnd && round.Own.Result is null)
                Count(round);
        }
    }

    /// <summary>Players' teams that entered the same round come first, then teams of people. All of like strength.</summary>
    private void Draw(TeamBattleDocument battle, BattlePhases phases)
    {
        TeamDocument team = m_teams.Known(battle.Teams[0]);
        string waiting = Waiting(phases);
        // The team itself may stand there with another strength: people have joined it since.
        int strength = Strength(team);
        List<TeamBattleDocument> players = !HasPlayers(team)
            ? []
            :
            [
                battle,
                .. request
                    .Store.Scores.Before(waiting, strength, 0, MostPlayers + 1)
                    .Concat(request.Store.Scores.From(waiting, strength, 0, MostPlayers + 1))
                    .Where(other => other.Owner != team.Id)
                    .OrderBy(other => Math.Abs(other.Score - strength))
                    .Select(other => Stored(other.Owner, phases.Period))
                    .OfType<TeamBattleDocument>()
                    .Where(other => other.Teams.Count == 1)
                    .Take(MostPlayers),
            ];
        List<int> group = players.Count == 0 ? [battle.Teams[0]] : [.. players.Select(other => other.Teams[0])];
        group.AddRange(
            Enumerable
                .Range(1, m_server.Teams.Count)
                .Except(group)
                .Select(other => m_teams.Find(other)!)
                .Where(other => !HasPlayers(other))
                .OrderBy(other =>
                    Math.Abs(Strength(other) - strength) + 50 * new Chance(m_server.WorldSeed, "league", phases.Period, other.Id).Part()
                )
                .Take(1 + Opponents - group.Count)
                .Select(other => (int)other.Id)
        );
        battle.Teams = [battle.Teams[0], .. group.Except(battle.Teams)];
        foreach (TeamBattleDocument other in players)
        {
            other.Teams = [other.Teams[0], .. group.Except([other.Teams[0]])];
            request.Store.Save(other);
            request.Store.Scores.Set(waiting, other.Teams[0], score: null);
        }
    }

    /// <summary>Writes a round's result down for all its teams; the last one ends the period.</summary>
    private void Count(TeamRound round)
    {
        TeamBattleDocument battle = round.Battle;
        BattlePhases phases = round.Phases;
        List<BattleLine> lines = round.Lines();
        List<TeamBattleDocument> group =
        [
            battle,
            .. battle
                .Teams.Skip(1)
                .Select(id => Stored(id, phases.Period))
                .OfType<TeamBattleDocument>()
                .Where(other => other.Teams.Contains(battle.Teams[0])),
        ];
        foreach (TeamBattleDocument own in group)
        {
            own.Rounds[phases.Round - 1].Result = lines;
            request.Store.Save(own);
        }
        if (!phases.IsLast)
            return;
        // Prizes go by the place among all, and whoever asks for that counts the others as well. They all get theirs together.
        m_ended.AddRange(group);
        if (m_ended.Count > group.Count)
            return;
        var places = Table(phases.Period).ToDictionary(static total => total.Team, static total => total.Rank);
        m_ended.ForEach(own => Award(own, places.GetValueOrDefault(own.Teams[0])));
        m_ended.Clear();
    }

    /// <summary>The prize is for those who raced, and for those who were there when the last round was fought.</summary>
    private void Award(TeamBattleDocument battle, int rank)
    {
        int last = battle.Rounds.FindLastIndex(round => round.Base is not null) + 1,
            team = battle.Teams[0],
            period = battle.Period;
        if (last == 0)
            return;
        battle.Place = rank;
        request.Store.Save(battle);
        if (rank == 0)
            return; // disbanded since: what its racers won with another team stays theirs
        foreach (
            long player in battle
                .Rounds.SelectMany(round => round.Records)
                .Select(record => record.UserId)
                .Concat(
                    m_teams
                        .Known(team)
                        .Members.Where(member => member.UserId != 0 && member.Since < Phases(period, last).MatchEnd)
                        .Select(member => member.UserId)
                )
                .Distinct()
        )
        {
            MembershipDocument membership = m_teams.Of(player);
            // Who has raced for two teams gets the better one's prize.
            if (membership.SeenResults.Contains(-period) || membership.Prizes.Exists(prize => prize.Period == period && prize.Rank <= rank))
                continue;
            membership.Prizes.RemoveAll(prize => prize.Period == period);
            membership.Prizes.Add(new BattlePrize(period, rank));
            request.Store.Save(membership);
        }
    }

    /// <summary>The board of teams that have entered a round and have no opponents yet.</summary>
    private static string Waiting(BattlePhases phases) => $"battle:{phases.Id}";

    private static bool HasPlayers(TeamDocument team) => team.Members.Exists(member => member.UserId != 0);

    /// <summary>In thousandths.</summary>
    private int Strength(TeamDocument team) =>
        (int)(1000 * m_teams.PeopleOf(team).Select(person => person.Share).DefaultIfEmpty(0.3).Average());

    /// <summary>Equals share a place and its prize; in the list, players' teams come first. Before the first points nobody has a
    /// place.</summary>
    public static List<(int Team, int Points, int Rank)> Ranked(IEnumerable<(int Team, int Points)> teams)
    {
        List<(int Team, int Points, int Rank)> ranked = [];
        foreach (
            (int team, int points) in teams
                .OrderByDescending(team => team.Points)
                .ThenBy(team => team.Team < WorldTeams.FirstOwn)
                .ThenBy(team => team.Team)
        )
        {
            bool isShared = ranked.Count > 0 && ranked[^1].Points == points;
            ranked.Add((team, points, isShared ? ranked[^1].Rank : ranked.Count + 1));
        }
        return ranked is [{ Points: > 0 }, ..] ? ranked : [.. ranked.Select(static total => total with { Rank = 0 })];
    }
}
