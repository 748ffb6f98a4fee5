using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// The one SQLite file behind its one connection. Every command runs alone: whoever holds <see cref="BeginAsync"/>'s result
/// has the file to itself until it is disposed, and unless <see cref="Transaction.Commit"/> was called nothing has happened.
/// </summary>
public sealed class Database : IDisposable
{
    const string Schema = """
        PRAGMA locking_mode = EXCLUSIVE;
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = NORMAL;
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

    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];
    readonly SemaphoreSlim _turn = new(1, 1);

    public Database(string folder)
    {
        string source = ":memory:";
        if (folder != "")
        {
            Directory.CreateDirectory(folder);
            source = Path.Combine(folder, "tavrin.db");
        }
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = source, Pooling = false }.ToString());
        _connection.Open();
        Execute(Schema);
    }

    /// <summary>Waits for its turn and opens a transaction.</summary>
    public async ValueTask<Transaction> BeginAsync()
    {
        await _turn.WaitAsync();
        try
        {
            Prepared("BEGIN IMMEDIATE").ExecuteNonQuery();
            return new Transaction(this);
        }
        catch
        {
            _turn.Release();
            throw;
        }
    }

    /// <summary>A command compiled once. Only whoever holds the transaction may use it.</summary>
    internal SqliteCommand Prepared(string sql, params ReadOnlySpan<string> parameters)
    {
        if (_commands.TryGetValue(sql, out SqliteCommand? command))
        {
            return command;
        }
        command = _connection.CreateCommand();
        command.CommandText = sql;
        foreach (string name in parameters)
        {
            command.Parameters.Add(new SqliteParameter { ParameterName = name });
        }
        command.Prepare();
        _commands[sql] = command;
        return command;
    }

    void Execute(string sql)
    {
        using SqliteCommand command = _connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    public void Dispose()
    {
        _turn.Wait();
        foreach (SqliteCommand command in _commands.Values)
        {
            command.Dispose();
        }
        _connection.Dispose();
        _turn.Dispose();
    }

    /// <summary>The time in which one command has the file to itself.</summary>
    public sealed class Transaction(Database database) : IDisposable
    {
        bool _open = true;

        internal Database Database => database;

        public void Commit()
        {
            database.Prepared("COMMIT").ExecuteNonQuery();
            _open = false;
        }

        public void Dispose()
        {
            try
            {
                if (_open)
                {
                    database.Prepared("ROLLBACK").ExecuteNonQuery();
                }
            }
            finally
            {
                database._turn.Release();
            }
        }
    }
}
