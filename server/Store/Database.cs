using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// The one SQLite file. Work reads from a picture of it that nobody changes and collects what it wants to write; only the
/// writing itself stands in a queue. If what the work had read was changed meanwhile, it is done again on a new picture: the
/// result is always as if everything had run one after the other.
/// </summary>
public sealed class Database : IAsyncDisposable
{
    private const string Schema = """
        CREATE TABLE IF NOT EXISTS document (
            kind TEXT NOT NULL, owner INTEGER NOT NULL, id INTEGER NOT NULL, key TEXT, body BLOB NOT NULL,
            PRIMARY KEY (kind, owner, id)) WITHOUT ROWID;
        CREATE INDEX IF NOT EXISTS document_key ON document (kind, key) WHERE key IS NOT NULL;
        CREATE TABLE IF NOT EXISTS counter (
            owner INTEGER NOT NULL, name TEXT NOT NULL, period TEXT NOT NULL, count INTEGER NOT NULL,
            PRIMARY KEY (owner, name, period)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS answer (
            owner INTEGER NOT NULL, command TEXT NOT NULL, nonce INTEGER NOT NULL, at INTEGER NOT NULL, body BLOB NOT NULL,
            PRIMARY KEY (owner, command, nonce)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS post (
            room TEXT NOT NULL, id INTEGER NOT NULL, at INTEGER NOT NULL, body BLOB NOT NULL,
            PRIMARY KEY (room, id)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS score (
            board TEXT NOT NULL, owner INTEGER NOT NULL, score INTEGER NOT NULL,
            PRIMARY KEY (board, owner)) WITHOUT ROWID;
        CREATE INDEX IF NOT EXISTS score_order ON score (board, score, owner);
        """;

    private const string Reading = "PRAGMA query_only = ON",
        Shorten = "PRAGMA wal_checkpoint(TRUNCATE)";

    /// <summary>SQLite's number for a full disk.</summary>
    private const int Full = 13;

    /// <summary>After so many vain tries, work has the database to itself.</summary>
    private const int Tries = 3;

    /// <summary>Bytes. A busy server writes as much in a few hundredths of a second, and moving it takes no longer.</summary>
    private const long LongJournal = 4 << 20,
        FarTooLongJournal = 32 << 20;

    /// <summary>So long after a change it is forced to the disk, where no power cut reaches it.</summary>
    private static readonly TimeSpan s_tend_after = TimeSpan.FromSeconds(1);

    private readonly string m_file;
    private readonly Action<Connection>? m_tend;
    private readonly Action<Action> m_with_room;
    private readonly Connection m_writer;
    private readonly ConcurrentBag<Connection> m_readers = [];
    private readonly SemaphoreSlim m_turn = new(1, 1);

    /// <summary>Places by effort. Who asks for much that takes long waits for others who do, not they for him. Together the slow ones leave
    /// some processors free.</summary>
    private readonly SemaphoreSlim[] m_room =
    [
        new(Math.Max(4, 2 * Environment.ProcessorCount)),
        new(Math.Max(2, Environment.ProcessorCount * 3 / 8)),
        new(Math.Max(1, Environment.ProcessorCount / 4)),
        new(1),
    ];

    /// <summary>Work of one player runs in its order, and takes one place at a time.</summary>
    private readonly Queues m_players = new();

    /// <summary>Who came too late for something that others change, too, stands in line for it: all at once they would go on trying in
    /// vain. Nobody stands in two lines.</summary>
    private readonly Queues m_crowds = new();

    private readonly Memory m_memory = new();
    private readonly ConcurrentDictionary<string, long> m_numbers = new();
    private readonly CancellationTokenSource m_closing = new();
    private Task m_tending = Task.CompletedTask,
        m_shortening = Task.CompletedTask;

    /// <summary>The next look after the data is still to come: it will see what is written now.</summary>
    private volatile bool m_is_tended_soon;

    /// <summary>From here on the journal is to be shortened.</summary>
    private long m_next_length = LongJournal;

    private long m_commits;

    /// <param name="tend">Called now and then beside all work, with a connection that may read.</param>
    /// <param name="withRoom">Does something although the disk is full.</param>
    internal Database(string file, bool isLasting = false, Action<Connection>? tend = null, Action<Action>? withRoom = null)
    {
        m_with_room = withRoom ?? (work => work());
        m_file = file;
        m_tend = tend;
        // Checkpoints wait for the disk; they are made beside the work, see Tend. Without a time-out of its own, whoever meets
        // another's lock sleeps much longer than that one needs.
        m_writer = new Connection(
            file,
            $"PRAGMA busy_timeout = 1000; PRAGMA journal_mode = WAL; PRAGMA wal_autocheckpoint = 0; PRAGMA synchronous = {(isLasting ? "NORMAL" : "OFF")}"
        );
        m_writer.DoOnce(Schema);
        // Changes nothing, but finds a file that can't be written now, and not when the first player comes.
        m_writer.DoOnce("PRAGMA user_version = 0");
    }

    /// <summary>Runs work and keeps what it saved, all or nothing. It may run several times, so it must change nothing but the
    /// store.</summary>
    /// <param name="player">Work with the same number runs in its order; 0 for nobody's.</param>
    public async Task<T> RunAsync<T>(long player, Func<Store, T> work, Effort effort = Effort.Quick)
    {
        if (player != 0)
            await m_players.EnterAsync(player);
        int? crowd = null;
        try
        {
            Numbers numbers = new(m_numbers);
            for (int attempt = 1; attempt <= Tries; attempt++)
            {
                // Who stands in line has others behind him: he doesn't wait once more for all who do what takes long.
                (Store store, T result, long since) = await LookAsync(numbers, work, m_room[(int)(crowd is null ? effort : Effort.Quick)]);
                if (!store.HasChanges || await InTurnAsync(() => Write(store, since)) is not { } changed)
                    return result;
                if (crowd == changed)
                    continue;
                if (crowd is { } before)
                    m_crowds.Leave(before);
                crowd = changed;
                await m_crowds.EnterAsync(changed);
            }
            return await InTurnAsync(() =>
            {
                (Store store, T result, long since) = Look(numbers, work);
                if (store.HasChanges)
                    Write(store, since);
                return result;
            });
        }
        finally
        {
            if (crowd is { } place)
                m_crowds.Leave(place);
            if (player != 0)
                m_players.Leave(player);
        }
    }

    private async Task<(Store Store, T Result, long Since)> LookAsync<T>(Numbers numbers, Func<Store, T> work, SemaphoreSlim room)
    {
        await room.WaitAsync();
        try
        {
            return Look(numbers, work);
        }
        finally
        {
            room.Release();
        }
    }

    private (Store Store, T Result, long Since) Look<T>(Numbers numbers, Func<Store, T> work)
    {
        numbers.Restart();
        // Taken before the picture: a commit between the two counts as later, which at worst costs another run.
        long since = Volatile.Read(ref m_commits);
        if (!m_readers.TryTake(out Connection? reader))
            reader = new Connection(m_file, Reading);
        reader.Do("BEGIN");
        // Only the first reading takes the picture.
        reader.Value("SELECT 1 FROM sqlite_schema");
        Store store = new(reader, m_memory, since, numbers);
        try
        {
            return (store, work(store), since);
        }
        finally
        {
            store.LetGo();
            reader.Do("COMMIT");
            m_readers.Add(reader);
        }
    }

    private async Task<T> InTurnAsync<T>(Func<T> work)
    {
        await m_turn.WaitAsync();
        try
        {
            return work();
        }
        finally
        {
            m_turn.Release();
        }
    }

    /// <summary>Gives the first place that the work had read and that was changed since; then nothing is written.</summary>
    private int? Write(Store store, long since)
    {
        foreach (int place in store.Places)
        {
            if (m_memory.HasChanged(place, since))
                return place;
        }
        long commit = m_commits + 1;
        m_memory.Mark(store.Touched, commit);
        try
        {
            try
            {
                Commit(store);
            }
            catch (SqliteException problem) when (problem.SqliteErrorCode == Full)
            {
                m_with_room(() =>
                {
                    m_writer.DoOnce(Shorten);
                    Commit(store);
                });
            }
            store.Remember();
        }
        finally
        {
            // Also when it failed: its places are marked with this number.
            Volatile.Write(ref m_commits, commit);
        }
        if (!m_is_tended_soon)
        {
            m_is_tended_soon = true;
            Task before = m_tending;
            m_tending = Task.Run(() => TendSoonAsync(before));
        }
        if (m_shortening.IsCompleted && JournalLength > m_next_length)
            m_shortening = Task.Run(ShortenJournal);
        return null;
    }

    private void Commit(Store store)
    {
        m_writer.Do("BEGIN IMMEDIATE");
        try
        {
            store.Write(m_writer);
            m_writer.Do("COMMIT");
        }
        catch
        {
            Undo();
            throw;
        }
    }

    /// <summary>A full disk may have ended the transaction already. The first error is the one that tells why.</summary>
    private void Undo()
    {
        try
        {
            m_writer.Do("ROLLBACK");
        }
        catch (SqliteException) { }
    }

    private async Task TendSoonAsync(Task before)
    {
        await before;
        await Task.Delay(s_tend_after, m_closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        m_is_tended_soon = false;
        if (!m_closing.IsCancellationRequested)
            Tend();
    }

    /// <summary>Moves the journal into the file, and lets the owner of the data look after it.</summary>
    private void Tend()
    {
        try
        {
            using Connection keeper = new(m_file, "PRAGMA busy_timeout = 1000; PRAGMA wal_checkpoint(PASSIVE)");
            m_tend?.Invoke(keeper);
        }
        catch (Exception problem) when (problem is SqliteException or IOException or UnauthorizedAccessException)
        {
            // Whoever writes next meets the same trouble and reports it.
        }
    }

    private long JournalLength => new FileInfo(m_file + "-wal") is { Exists: true } journal ? journal.Length : 0;

    /// <summary>While somebody always reads and writes, the journal never begins anew by itself. Then writers wait for a moment: for the
    /// disk, and for those who still read from the journal. Only when it is far too long do they wait for slow ones, too.</summary>
    private void ShortenJournal()
    {
        try
        {
            int patience = JournalLength > FarTooLongJournal ? 1000 : 10;
            // Most of it is moved before anybody waits.
            using Connection keeper = new(m_file, $"PRAGMA busy_timeout = {patience}; PRAGMA wal_checkpoint(PASSIVE)");
            m_turn.Wait();
            try
            {
                keeper.DoOnce(Shorten);
                m_next_length = JournalLength + LongJournal;
            }
            finally
            {
                m_turn.Release();
            }
        }
        catch (Exception problem) when (problem is SqliteException or IOException)
        {
            // Whoever writes next meets the same trouble and reports it.
        }
    }

    public async ValueTask DisposeAsync()
    {
        await m_closing.CancelAsync();
        await m_tending;
        // It may wait for its turn.
        await m_shortening;
        await m_turn.WaitAsync();
        foreach (Connection reader in m_readers)
            reader.Dispose();
        m_writer.Dispose();
        m_turn.Dispose();
        m_closing.Dispose();
    }
}
