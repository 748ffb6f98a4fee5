using Tavrin.Server.Races;

namespace Tavrin.Server;

/// <summary>
/// A ranking that all players of the server share. Each period has a board of its own, so one that is over stands: its places can
/// be asked for whenever a prize is due.
/// </summary>
/// <param name="name">With the period in it, such as "pvp:12".</param>
/// <param name="people">What the people have reached by now.</param>
/// <param name="isTime">The lowest result is the best, not the highest.</param>
/// <param name="places">People only fill so many places; the more players there are, the fewer people.</param>
public sealed class Board(
    Request request,
    string name,
    IEnumerable<(Person Who, long Result)> people,
    bool isTime = false,
    int? places = null
)
{
    /// <summary>Few enough that who does it for the others doesn't wait.</summary>
    private const int TakenAtOnce = 50;

    private List<Racer>? m_people;

    /// <summary>The best first, as in the store: the lowest score is the best.</summary>
    private List<Racer> People =>
        m_people ??= [
            .. (places is { } most ? people.Take(most - request.Store.Scores.Below(name, long.MaxValue)) : people)
                .Select(person => new Racer(0, person.Who, Score(person.Result)))
                .OrderBy(person => person.Score),
        ];

    /// <summary>Writes down what the player has reached.</summary>
    public void Enter(long result) => request.Store.Scores.Set(name, request.UserId, Score(result));

    /// <summary>The same, but only if it is better than before.</summary>
    public void Improve(long result)
    {
        if (request.Store.Scores.Of(name, request.UserId) is not { } before || Score(result) < before)
            Enter(result);
    }

    /// <summary>The place of a result of the player, from 1. Of equals the one who has played longer is ahead, and people stand behind
    /// players.</summary>
    public int Place(long result) => PlaceOf(request.UserId, Score(result));

    /// <summary>What the player has reached; nothing for who isn't on the board.</summary>
    public long? Result => request.Store.Scores.Of(name, request.UserId) is { } score ? Math.Abs(score) : null;

    /// <summary>Any player's place; 0 for who isn't on the board.</summary>
    public int PlaceOf(long player) => request.Store.Scores.Of(name, player) is { } score ? PlaceOf(player, score) : 0;

    /// <summary>Everybody on the board.</summary>
    public int Count => request.Store.Scores.Below(name, long.MaxValue) + People.Count;

    public List<long> Players => [.. request.Store.Scores.From(name, long.MinValue, 0, int.MaxValue).Select(player => player.Owner)];

    /// <summary>Nobody will ask for it any more.</summary>
    public void Clear() => Players.ForEach(player => request.Store.Scores.Set(name, player, score: null));

    /// <summary>Takes the last players off a board that is over. Nobody before them is counted by them, so the others keep their
    /// places.</summary>
    /// <param name="keep">Writes a player's place down, if he still has to see it.</param>
    public void Shorten(Action<long, int> keep)
    {
        foreach ((long player, long score) in request.Store.Scores.Before(name, long.MaxValue, long.MaxValue, TakenAtOnce))
        {
            keep(player, PlaceOf(player, score));
            request.Store.Scores.Set(name, player, score: null);
        }
    }

    /// <summary>The first lines.</summary>
    public List<BoardLine> Top(int count) => Write(From(long.MinValue, 0, count), 0);

    /// <summary>Some lines near the player's, which costs the same wherever that is.</summary>
    /// <param name="own">The player's place, from 0.</param>
    private List<BoardLine> Near(int own, int first, int count)
    {
        long score = request.Store.Scores.Of(name, request.UserId) ?? long.MaxValue;
        int reach = count + Math.Abs(first - own);
        List<Racer> better =
        [
            .. request
                .Store.Scores.Before(name, score, request.UserId, reach)
                .Select(player => new Racer(player))
                .Concat(People.Where(person => person.Score < score).TakeLast(reach))
                .OrderBy(racer => racer.Score)
                .ThenBy(racer => racer.Player == 0)
                .ThenBy(racer => racer.Player)
                .TakeLast(reach),
        ];
        return Write(better.Concat(From(score, request.UserId, reach)).Skip(first - own + better.Count).Take(count), first);
    }

    private IEnumerable<Racer> From(long score, long player, int count) =>
        request
            .Store.Scores.From(name, score, player, count)
            .Select(player => new Racer(player))
            .Concat(People.Where(person => person.Score >= score).Take(count))
            .OrderBy(racer => racer.Score)
            .Take(count);

    private List<BoardLine> Write(IEnumerable<Racer> racers, int first) =>
        [
            .. racers.Select(
                (racer, i) =>
                    racer.Person is { } person
                        ? new BoardLine(first + i + 1, Math.Abs(racer.Score), person.ProfileId, person.Name, person.Display)
                        : LineOf(request.Store.Find<PlayerDocument>(racer.Player)!, first + i + 1, Math.Abs(racer.Score))
            ),
        ];

    /// <summary>The player's own line, on the board or not.</summary>
    public BoardLine Own(int place, long result) => LineOf(request.Player, place, result);

    /// <summary>The pages that a screen asks for.</summary>
    /// <param name="own">The player's place; 0 without one.</param>
    public (List<TLine> Top, List<TLine> Near) Pages<TLine>(int own, IReadOnlyList<RankingSearch> searches, Func<BoardLine, TLine> write) =>
        RankingPages.Of(
            (first, count) => Top(first + count).Skip(first).Select(write),
            (first, count) => Near(own - 1, first, count).Select(write),
            own - 1,
            searches
        );

    private int PlaceOf(long player, long score) =>
        1 + request.Store.Scores.Below(name, score, player) + People.Count(person => person.Score < score);

    private long Score(long result) => isTime ? result : -result;

    private static BoardLine LineOf(PlayerDocument player, int place, long result) =>
        new(place, result, player.ProfileId, player.Name, Shown.Display(player));

    /// <summary>A player, or one of the people.</summary>
    private readonly record struct Racer(long Player, Person? Person, long Score)
    {
        public Racer((long Owner, long Score) player)
            : this(player.Owner, Person: null, player.Score) { }
    }
}

/// <summary>A racer on a <see cref="Board"/>.</summary>
public sealed record BoardLine(int Place, long Result, string ProfileId, string Name, UserDisplayData Display)
{
    public TimeAttackRank Time =>
        new()
        {
            rank = Place,
            time = (int)Result,
            profileId = ProfileId,
            userName = Name,
            userDisplayData = Display,
        };
}
