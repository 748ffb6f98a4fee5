using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>A connection to the database with its compiled commands. One piece of work at a time may use it.</summary>
internal sealed class Connection : IDisposable
{
    private readonly SqliteConnection m_connection;
    private readonly Dictionary<string, SqliteCommand> m_commands = [];

    public Connection(string file, string settings)
    {
        m_connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            m_connection.Open();
            Do(settings);
        }
        catch
        {
            m_connection.Dispose();
            throw;
        }
    }

    /// <summary>The commands that were needed so far.</summary>
    public IEnumerable<string> Commands => m_commands.Keys;

    /// <summary>A command compiled once.</summary>
    public SqliteCommand Prepared(string sql, params ReadOnlySpan<string> parameters)
    {
        if (m_commands.TryGetValue(sql, out SqliteCommand? command))
            return command;
        command = m_connection.CreateCommand();
        command.CommandText = sql;
        foreach (string name in parameters)
            command.Parameters.Add(new SqliteParameter { ParameterName = name });
        command.Prepare();
        m_commands[sql] = command;
        return command;
    }

    /// <summary>Runs a compiled command with these values.</summary>
    public void Do(string sql, ReadOnlySpan<string> parameters, params ReadOnlySpan<object?> values)
    {
        SqliteCommand command = Prepared(sql, parameters);
        for (int i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        command.ExecuteNonQuery();
    }

    public void Do(string sql)
    {
        using SqliteCommand command = m_connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    /// <summary>Copies the whole database as it is at this moment, while others go on writing.</summary>
    public void CopyTo(string file)
    {
        using SqliteConnection copy = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        copy.Open();
        m_connection.BackupDatabase(copy);
    }

    public void Dispose()
    {
        foreach (SqliteCommand command in m_commands.Values)
            command.Dispose();
        m_connection.Dispose();
    }
}
