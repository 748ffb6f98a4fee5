using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>A connection to the database with its compiled commands. One piece of work at a time may use it.</summary>
internal sealed partial class Connection : IDisposable
{
    private readonly SqliteConnection m_connection;
    private readonly Dictionary<string, SqliteCommand> m_commands = [];

    public Connection(string file, string settings)
    {
        m_connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            m_connection.Open();
            DoOnce(settings);
        }
        catch
        {
            m_connection.Dispose();
            throw;
        }
    }

    /// <summary>The commands that were needed so far.</summary>
    public IEnumerable<string> Commands => m_commands.Keys;

    /// <summary>Values stand for the parameters in the order in which the text first names them. Each text is compiled once.</summary>
    public void Do(string sql, params ReadOnlySpan<object?> values) => Prepared(sql, values).ExecuteNonQuery();

    /// <summary>The first value of the answer; null without an answer.</summary>
    public object? Value(string sql, params ReadOnlySpan<object?> values) => Prepared(sql, values).ExecuteScalar();

    public List<T> Ask<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        List<T> found = [];
        using SqliteDataReader row = Prepared(sql, values).ExecuteReader();
        while (row.Read())
            found.Add(read(row));
        return found;
    }

    private SqliteCommand Prepared(string sql, params ReadOnlySpan<object?> values)
    {
        if (!m_commands.TryGetValue(sql, out SqliteCommand? command))
        {
            command = m_connection.CreateCommand();
            command.CommandText = sql;
            foreach (string name in Parameter().Matches(sql).Select(match => match.Value).Distinct())
                command.Parameters.Add(new SqliteParameter { ParameterName = name });
            command.Prepare();
            m_commands[sql] = command;
        }
        if (values.Length != command.Parameters.Count)
            throw new ArgumentException($"{values.Length} values for {command.Parameters.Count} parameters: {sql}");
        for (int i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }

    /// <summary>Settings and other commands that are needed once; several may stand in one text.</summary>
    public void DoOnce(string sql)
    {
        using SqliteCommand command = m_connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    [GeneratedRegex(@"\$\w+")]
    private static partial Regex Parameter();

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
