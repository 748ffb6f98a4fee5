using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>A document as it stands in the database.</summary>
internal readonly record struct Row(long Owner, long Id, string? Key, byte[] Body);

/// <summary>What is asked of the documents: one of them, all of an owner, or those with a key.</summary>
internal readonly record struct Question(string Kind, long Owner, long Id = 0, string? Key = null, bool IsForAll = false);

/// <summary>
/// What was read of the database of late, and when something was changed. Each piece of work sees the database as it was at a commit,
/// and gets from here only what was the same then.
/// </summary>
internal sealed class Memory
{
    /// <summary>Places of changes, a power of two. Two things may share one: then what didn't change is read again now and then.</summary>
    private const int Places = 1 << 20;

    /// <summary>In bytes, of one answer and of all. What was asked for lately is kept twice as long.</summary>
    private const int MostOfOne = 512 << 10,
        Most = 64 << 20;

    private const int MostCounts = 2_000_000;

    private sealed record Answer(long Since, Row[] Rows);

    private readonly ConcurrentDictionary<(string Kind, Type Type), (long Since, object Value)> m_sums = new();

    private readonly long[] m_changed = new long[Places];
    private readonly ConcurrentDictionary<long, Counts> m_counts = new();
    private readonly Lock m_marking = new();
    private ConcurrentDictionary<Question, Answer> m_new = new(),
        m_old = new();
    private long m_size;
    private long m_counted;
    private int m_answers;

    public static int PlaceOfCounts(long owner) => HashCode.Combine("counts", owner);

    public bool HasChanged(int place, long since) => Volatile.Read(ref m_changed[place & (Places - 1)]) > since;

    /// <summary>Called before a commit: from then on nobody takes what it changes for up to date.</summary>
    public void Mark(IEnumerable<int> places, long commit)
    {
        lock (m_marking)
        {
            foreach (int place in places)
                Volatile.Write(ref m_changed[place & (Places - 1)], commit);
        }
    }

    /// <param name="place">Where a change of the answer is marked.</param>
    /// <param name="since">The last commit that the asking work sees.</param>
    public Row[] Ask(in Question question, int place, long since, Func<Row[]> read)
    {
        bool isNew = m_new.TryGetValue(question, out Answer? known);
        if ((isNew || m_old.TryGetValue(question, out known)) && !HasChanged(place, Math.Min(known!.Since, since)))
        {
            if (!isNew)
                Keep(question, known);
            return known.Rows;
        }
        Row[] rows = read();
        Keep(question, new Answer(since, rows));
        return rows;
    }

    /// <summary>The same for something that was worked out of all documents of a kind. There are few of them.</summary>
    public T Sum<T>(string kind, int place, long since, Func<T> make)
        where T : class
    {
        (string, Type) key = (kind, typeof(T));
        if (m_sums.TryGetValue(key, out (long Since, object Value) known) && !HasChanged(place, Math.Min(known.Since, since)))
            return (T)known.Value;
        T made = make();
        m_sums[key] = (since, made);
        return made;
    }

    private void Keep(in Question question, Answer answer)
    {
        int size = 200 + answer.Rows.Sum(row => 100 + row.Body.Length);
        if (size > MostOfOne)
            return;
        m_new[question] = answer;
        if (Interlocked.Add(ref m_size, size) < Most)
            return;
        Interlocked.Exchange(ref m_size, 0);
        m_old = m_new;
        m_new = new ConcurrentDictionary<Question, Answer>();
    }

    /// <summary>All counts of an owner as they are now. What has changed since the asking work's commit must be read.</summary>
    public Counts CountsOf(long owner, long since, Func<Counts> read)
    {
        if (m_counts.TryGetValue(owner, out Counts? counts))
            return counts;
        counts = read();
        lock (m_marking)
        {
            if (HasChanged(PlaceOfCounts(owner), since))
                return counts;
            if ((m_counted += counts.Size) > MostCounts)
            {
                m_counts.Clear();
                m_counted = counts.Size;
            }
            m_counts[owner] = counts;
        }
        return counts;
    }

    /// <summary>Called behind a commit, before anybody sees it.</summary>
    public void Count(long owner, string name, string period, long count)
    {
        if (m_counts.TryGetValue(owner, out Counts? counts))
            counts[name, period] = count;
    }

    /// <summary>How many answers were kept since the start, with this one.</summary>
    public int CountAnswer() => Interlocked.Increment(ref m_answers);

    public void ForgetCounts(long owner) => m_counts.TryRemove(owner, out _);
}
