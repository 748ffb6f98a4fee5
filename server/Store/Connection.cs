using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>A connection to the database with its compiled commands. One piece of work at a time may use it.</summary>
sealed class Connection : IDisposable
{
    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];

    public Connection(string file, string settings)
    {
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            _connection.Open();
            Do(settings);
        }
        catch
        {
            _connection.Dispose();
            throw;
        }
    }

    /// <summary>A command compiled once.</summary>
    public SqliteCommand Prepared(string sql, params ReadOnlySpan<string> parameters)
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

    /// <summary>Runs a compiled command with these values.</summary>
    public void Do(string sql, ReadOnlySpan<string> parameters, params ReadOnlySpan<object?> values)
    {
        SqliteCommand command = Prepared(sql, parameters);
        for (int i = 0; i < values.Length; i++)
        {
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        }
        command.ExecuteNonQuery();
    }

    public void Do(string sql)
    {
        using SqliteCommand command = _connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    /// <summary>Copies the whole database as it is at this moment, while others go on writing.</summary>
    public void CopyTo(string file)
    {
        using SqliteConnection copy = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        copy.Open();
        _connection.BackupDatabase(copy);
    }

    public void Dispose()
    {
        foreach (SqliteCommand command in _commands.Values)
        {
            command.Dispose();
        }
        _connection.Dispose();
    }
}
