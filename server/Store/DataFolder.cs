using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// The folder with the players' data: the database, a copy of each of the last days, and whatever was found damaged. One
/// server at a time works in it.
/// </summary>
internal sealed class DataFolder : IDisposable
{
    private const int Kept = 7;

    private readonly string m_folder;
    private readonly FileStream? m_lock;
    private readonly TimeProvider m_clock;
    private readonly bool m_is_lasting;

    /// <param name="folder">Empty: a temporary one that is gone with the server.</param>
    public DataFolder(string folder, TimeProvider clock)
    {
        m_clock = clock;
        m_is_lasting = folder != "";
        m_folder = m_is_lasting ? Directory.CreateDirectory(folder).FullName : Directory.CreateTempSubdirectory("tavrin-server").FullName;
        if (!m_is_lasting)
            return;
        try
        {
            m_lock = new FileStream(Path.Combine(m_folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException problem)
        {
            throw new IOException($"Another server uses the data in {m_folder}.", problem);
        }
    }

    private string File => Path.Combine(m_folder, "tavrin.db");

    private string Copies => Path.Combine(m_folder, "copies");

    /// <summary>Opens the database. A damaged one is set aside; the newest good copy takes its place, or a new world begins.</summary>
    public Database Open(out Repair? repair)
    {
        repair = m_is_lasting ? Mend() : null;
        return new Database(File, m_is_lasting, m_is_lasting ? CopyOfTheDay : null);
    }

    /// <summary>Makes the last copy of the day, when nothing is written any more.</summary>
    public void Close()
    {
        if (!m_is_lasting)
            return;
        try
        {
            using Connection reader = new(File, "PRAGMA query_only = ON");
            Copy(reader);
        }
        catch (Exception problem) when (problem is SqliteException or IOException or UnauthorizedAccessException)
        {
            // A full disk costs the copy, not the data: those are written, and yesterday's copy still stands.
        }
    }

    private void CopyOfTheDay(Connection reader)
    {
        if (!System.IO.File.Exists(Today))
            Copy(reader);
    }

    private string Today => Path.Combine(Copies, $"{m_clock.GetLocalNow():yyyy-MM-dd}.db");

    /// <summary>A copy counts only when it is sound: one of damaged data must not take the place of a good one.</summary>
    private void Copy(Connection reader)
    {
        string unfinished = Path.Combine(Copies, "unfinished");
        Directory.CreateDirectory(Copies);
        System.IO.File.Delete(unfinished);
        reader.CopyTo(unfinished);
        if (!IsSound(unfinished))
            return;
        System.IO.File.Move(unfinished, Today, overwrite: true);
        foreach (FileInfo old in Newest().Skip(Kept))
            old.Delete();
    }

    private IEnumerable<FileInfo> Newest() =>
        Directory.Exists(Copies)
            ? new DirectoryInfo(Copies).GetFiles("*.db").OrderByDescending(copy => copy.LastWriteTimeUtc).ToArray()
            : [];

    private Repair? Mend()
    {
        bool isLost = !System.IO.File.Exists(File) || new FileInfo(File).Length == 0;
        if (!isLost && IsSound(File))
            return null;
        FileInfo? copy = Newest().FirstOrDefault(copy => IsSound(copy.FullName));
        if (isLost && copy is null)
            return null;

        DateTimeOffset now = m_clock.GetLocalNow();
        string aside = Directory.CreateDirectory(Path.Combine(m_folder, "damaged", $"{now:yyyy-MM-dd-HHmmss}")).FullName;
        foreach (string part in Directory.GetFiles(m_folder, "tavrin.db*"))
            System.IO.File.Move(part, Path.Combine(aside, Path.GetFileName(part)), overwrite: true);
        if (copy is not null)
            System.IO.File.Copy(copy.FullName, File);
        return new Repair(now.ToUnixTimeSeconds(), copy?.LastWriteTimeUtc, aside);
    }

    private static bool IsSound(string file)
    {
        const int Damaged = 11,
            NoDatabase = 26;
        try
        {
            using Connection connection = new(file, "PRAGMA cache_size = -65536");
            return connection.Prepared("PRAGMA quick_check(1)").ExecuteScalar() is "ok"
                && connection.Prepared("SELECT count(*) FROM sqlite_schema WHERE name = 'document'").ExecuteScalar() is 1L;
        }
        catch (SqliteException problem) when (problem.SqliteErrorCode is Damaged or NoDatabase)
        {
            return false;
        }
    }

    public void Dispose()
    {
        m_lock?.Dispose();
        if (!m_is_lasting)
            Directory.Delete(m_folder, recursive: true);
    }
}

/// <summary>What was done about a damaged database.</summary>
/// <param name="At">Unix seconds.</param>
/// <param name="CopyFrom">When the copy was made that took its place; nothing when there was none.</param>
/// <param name="Aside">Where the damaged files are.</param>
internal sealed record Repair(long At, DateTimeOffset? CopyFrom, string Aside);
