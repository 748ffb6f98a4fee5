namespace Tavrin.Server;

/// <summary>
/// Boards on which each owner has a number, in their order. Belongs to a <see cref="Store"/>: a picture of the database with the own changes
/// on top.
/// </summary>
public sealed class Scores
{
    private readonly Func<Connection> m_picture;
    private readonly Dictionary<(string Board, long Owner), long?> m_scores = [];
    private readonly List<string> m_dropped = [];

    internal Scores(Func<Connection> picture) => m_picture = picture;

    private Connection Picture => m_picture();

    internal bool HasChanges => m_scores.Count + m_dropped.Count > 0;

    /// <summary>Writes a score on a board, over an earlier one; nothing takes it off.</summary>
    public void Set(string board, long owner, long? score)
    {
        if (Of(board, owner) != score)
            m_scores[(board, owner)] = score;
    }

    public long? Of(string board, long owner) => m_scores.TryGetValue((board, owner), out long? score) ? score : Stored(board, owner);

    private long? Stored(string board, long owner) =>
        Picture.Value("SELECT score FROM score WHERE board = $board AND owner = $owner", board, owner) as long?;

    /// <summary>How many stand lower on a board: below a score, or beside it with a lower number.</summary>
    public int Below(string board, long score, long owner = long.MaxValue)
    {
        // Two counts are quicker than one that compares both columns.
        long stored = (long)
            Picture.Value(
                "SELECT (SELECT count(*) FROM score WHERE board = $board AND score < $score)"
                    + " + (SELECT count(*) FROM score WHERE board = $board AND score = $score AND owner < $owner)",
                board,
                score,
                owner
            )!;
        return (int)stored
            + m_scores
                .Where(own => own.Key.Board == board)
                .Sum(own => IsBelow(own.Value, own.Key.Owner) - IsBelow(Stored(board, own.Key.Owner), own.Key.Owner));

        int IsBelow(long? other, long whose) => other is { } known && (known, whose).CompareTo((score, owner)) < 0 ? 1 : 0;
    }

    /// <summary>The next ones on a board from a score upwards, and from an owner among its equals.</summary>
    public List<(long Owner, long Score)> From(string board, long score, long owner, int most) =>
        Neighbours(
            board,
            score,
            owner,
            most,
            "SELECT owner, score FROM score WHERE board = $board AND (score, owner) >= ($score, $owner) "
                + "ORDER BY score, owner LIMIT $most",
            1
        );

    /// <summary>The last ones below a score, the nearest first.</summary>
    public List<(long Owner, long Score)> Before(string board, long score, long owner, int most) =>
        Neighbours(
            board,
            score,
            owner,
            most,
            "SELECT owner, score FROM score WHERE board = $board AND (score, owner) < ($score, $owner) "
                + "ORDER BY score DESC, owner DESC LIMIT $most",
            direction: -1
        );

    private List<(long Owner, long Score)> Neighbours(string board, long score, long owner, int most, string sql, int direction)
    {
        List<(long Owner, long Score)> own =
        [
            .. m_scores.Where(line => line.Key.Board == board).Select(line => (line.Key.Owner, line.Value ?? long.MinValue)),
        ];
        List<(long Owner, long Score)> found = Picture.Ask(
            sql,
            static row => (row.GetInt64(0), row.GetInt64(1)),
            board,
            score,
            owner,
            (long)most + own.Count
        );
        if (own.Count == 0)
            return found;
        found.RemoveAll(line => m_scores.ContainsKey((board, line.Owner)));
        found.AddRange(
            own.Where(line =>
                m_scores[(board, line.Owner)] is not null && (line.Score, line.Owner).CompareTo((score, owner)) >= 0 == direction > 0
            )
        );
        found.Sort((a, b) => direction * (a.Score, a.Owner).CompareTo((b.Score, b.Owner)));
        return [.. found.Take(most)];
    }

    /// <summary>The boards whose names begin so.</summary>
    public List<string> Boards(string prefix) =>
        // From one name to the next: the lines between them are never read.
        Picture.Ask(
            "WITH RECURSIVE found(board) AS (SELECT min(board) FROM score WHERE board > $prefix AND board < $prefix || '~' UNION ALL "
                + "SELECT (SELECT min(board) FROM score WHERE board > found.board AND board < $prefix || '~') FROM found WHERE board IS NOT NULL) "
                + "SELECT board FROM found WHERE board IS NOT NULL",
            static row => row.GetString(0),
            prefix
        );

    /// <summary>Forgets all boards whose names begin so.</summary>
    public void Drop(string prefix) => m_dropped.Add(prefix);

    internal void Write(Connection database)
    {
        foreach (((string board, long owner), long? score) in m_scores)
        {
            if (score is null)
                database.Do("DELETE FROM score WHERE board = $board AND owner = $owner", board, owner);
            else
                database.Do("INSERT OR REPLACE INTO score (board, owner, score) VALUES ($board, $owner, $score)", board, owner, score);
        }
        foreach (string prefix in m_dropped)
            database.Do("DELETE FROM score WHERE board >= $prefix AND board < $prefix || '~'", prefix);
    }
}
