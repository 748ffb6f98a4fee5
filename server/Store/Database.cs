using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>
/// The one SQLite file. Work reads from a picture of it that nobody changes and collects what it wants to write; only the
/// writing itself stands in a queue. If what the work had read was changed meanwhile, it is done again on a new picture: the
/// result is always as if everything had run one after the other.
/// </summary>
public sealed class Database : IAsyncDisposable
{
    const string Schema = """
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
        """;

    const string Reading = "PRAGMA query_only = ON";

    /// <summary>After so many vain tries, work has the database to itself.</summary>
    const int Tries = 3;

    /// <summary>Commits between two looks after the journal and the daily copy.</summary>
    const int TendEvery = 500;

    readonly string _file;
    readonly Action<Connection>? _tend;
    readonly Connection _writer;
    readonly ConcurrentBag<Connection> _readers = [];
    readonly SemaphoreSlim _turn = new(1, 1), _room = new(Math.Max(4, 2 * Environment.ProcessorCount));

    /// <summary>Work of one player runs in its order.</summary>
    readonly SemaphoreSlim[] _players = [.. Enumerable.Range(0, 256).Select(_ => new SemaphoreSlim(1, 1))];

    /// <summary>The last commit that changed something, by the hash of what it was. Two things may share a place: that costs a second run now and then.</summary>
    readonly long[] _changed = new long[1 << 16];

    readonly ConcurrentDictionary<string, long> _numbers = new();
    Task _tending = Task.CompletedTask;
    long _commits;

    /// <param name="tend">Called now and then beside all work, with a connection that may read.</param>
    internal Database(string file, bool isLasting, Action<Connection>? tend = null)
    {
        _file = file;
        _tend = tend;
        // Checkpoints wait for the disk; they are made beside the work, see Tend.
        _writer = new Connection(file, $"PRAGMA journal_mode = WAL; PRAGMA wal_autocheckpoint = 0; PRAGMA synchronous = {(isLasting ? "NORMAL" : "OFF")}");
        _writer.Do(Schema);
    }

    /// <summary>Runs work and keeps what it saved, all or nothing. It may run several times, so it must change nothing but the store.</summary>
    /// <param name="player">Whose work it is; 0 for nobody's.</param>
    public async Task<T> RunAsync<T>(long player, Func<Store, T> work)
    {
        SemaphoreSlim? own = player == 0 ? null : _players[(int)((ulong)player % (ulong)_players.Length)];
        if (own is not null) await own.WaitAsync();
        try
        {
            Numbers numbers = new(_numbers);
            for (int attempt = 1; attempt <= Tries; attempt++)
            {
                (Store store, T result, long since) = await LookAsync(numbers, work);
                if (!store.HasChanges || await InTurnAsync(() => Write(store, since))) return result;
            }
            return await InTurnAsync(() =>
            {
                (Store store, T result, long since) = Look(numbers, work);
                if (store.HasChanges) Write(store, since);
                return result;
            });
        }
        finally
        {
            own?.Release();
        }
    }

    async Task<(Store Store, T Result, long Since)> LookAsync<T>(Numbers numbers, Func<Store, T> work)
    {
        await _room.WaitAsync();
        try
        {
            return Look(numbers, work);
        }
        finally
        {
            _room.Release();
        }
    }

    (Store Store, T Result, long Since) Look<T>(Numbers numbers, Func<Store, T> work)
    {
        numbers.Restart();
        // Taken before the picture: a commit between the two counts as later, which at worst costs another run.
        long since = Volatile.Read(ref _commits);
        if (!_readers.TryTake(out Connection? reader)) reader = new Connection(_file, Reading);
        reader.Prepared("BEGIN").ExecuteNonQuery();
        try
        {
            Store store = new(reader, numbers);
            return (store, work(store), since);
        }
        finally
        {
            reader.Prepared("COMMIT").ExecuteNonQuery();
            _readers.Add(reader);
        }
    }

    async Task<T> InTurnAsync<T>(Func<T> work)
    {
        await _turn.WaitAsync();
        try
        {
            return work();
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <summary>False when something that the work had read was changed since.</summary>
    bool Write(Store store, long since)
    {
        if (store.Seen.Any(place => _changed[place & (_changed.Length - 1)] > since)) return false;
        _writer.Prepared("BEGIN IMMEDIATE").ExecuteNonQuery();
        try
        {
            store.Write(_writer);
            _writer.Prepared("COMMIT").ExecuteNonQuery();
        }
        catch
        {
            Undo();
            throw;
        }
        long commit = _commits + 1;
        foreach (int place in store.Touched) _changed[place & (_changed.Length - 1)] = commit;
        Volatile.Write(ref _commits, commit);
        if (commit % TendEvery == 1 && _tending.IsCompleted) _tending = Task.Run(Tend);
        return true;
    }

    /// <summary>A full disk may have ended the transaction already. The first error is the one that tells why.</summary>
    void Undo()
    {
        try
        {
            _writer.Prepared("ROLLBACK").ExecuteNonQuery();
        }
        catch (Microsoft.Data.Sqlite.SqliteException)
        {
        }
    }

    /// <summary>Moves the journal into the file, and lets the owner of the data look after it.</summary>
    void Tend()
    {
        try
        {
            using Connection keeper = new(_file, "PRAGMA wal_checkpoint(PASSIVE)");
            _tend?.Invoke(keeper);
        }
        catch (Exception problem) when (problem is Microsoft.Data.Sqlite.SqliteException or IOException)
        {
            // Whoever writes next meets the same trouble and reports it.
        }
    }

    public async ValueTask DisposeAsync()
    {
        await _turn.WaitAsync();
        await _tending;
        foreach (Connection reader in _readers) reader.Dispose();
        _writer.Dispose();
        _turn.Dispose();
    }
}
