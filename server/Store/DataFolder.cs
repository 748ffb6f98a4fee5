using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// The folder with the players' data: the database, a copy of each of the last days, and whatever was found damaged. One
/// server at a time works in it.
/// </summary>
internal sealed class DataFolder : IDisposable
{
    private const int Kept = 7;

    /// <summary>Bytes that are kept for a full disk. Without them the journal couldn't be taken over, and nobody could log in.</summary>
    private const int ReserveSize = 4 << 20;

    /// <summary>Bytes that are left free beside them: else every write would need them.</summary>
    private const int WorkingSpace = 1 << 19;

    /// <summary>A new world has no other copy than today's, so that one is made again and again.</summary>
    private static readonly TimeSpan s_first_day_step = TimeSpan.FromMinutes(10);

    private readonly string m_folder;
    private readonly FileStream? m_lock;
    private readonly TimeProvider m_clock;
    private readonly bool m_is_lasting;
    private DateTimeOffset m_copied;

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
        repair = null;
        if (!m_is_lasting)
            return new Database(File);
        // On a full disk it couldn't even be opened.
        if (FreeSpace < WorkingSpace)
            System.IO.File.Delete(Reserve);
        repair = Mend();
        Database database = new(File, isLasting: true, Tend, LendReserve);
        KeepReserve();
        return database;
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

    /// <summary>A folder of another machine may not tell.</summary>
    private long FreeSpace
    {
        get
        {
            try
            {
                return new DriveInfo(m_folder).AvailableFreeSpace;
            }
            catch (Exception problem) when (problem is ArgumentException or IOException or UnauthorizedAccessException)
            {
                return long.MaxValue / 2;
            }
        }
    }

    private string Reserve => Path.Combine(m_folder, "reserve");

    /// <summary>On a disk that is nearly full it is smaller.</summary>
    private void KeepReserve()
    {
        FileInfo reserve = new(Reserve);
        long kept = reserve.Exists ? reserve.Length : 0,
            size = Math.Min(ReserveSize, kept + FreeSpace - WorkingSpace);
        if (size <= kept)
            return;
        try
        {
            System.IO.File.WriteAllBytes(Reserve, new byte[size]);
        }
        catch (IOException)
        {
            // Somebody else has taken the room. What was to be written may fit all the same.
        }
    }

    private void LendReserve(Action work)
    {
        System.IO.File.Delete(Reserve);
        try
        {
            work();
        }
        finally
        {
            KeepReserve();
        }
    }

    private void Tend(Connection reader)
    {
        KeepReserve();
        bool isDue =
            !System.IO.File.Exists(Today)
            || m_clock.GetLocalNow() - m_copied >= s_first_day_step && Newest().All(copy => copy.FullName == Today);
        if (!isDue)
            return;
        m_copied = m_clock.GetLocalNow();
        Copy(reader);
    }

    private string Today => Path.Combine(Copies, $"{m_clock.GetLocalNow():yyyy-MM-dd}.db");

    /// <summary>A copy counts only when it is sound: one of damaged data must not take the place of a good one.</summary>
    private void Copy(Connection reader)
    {
        string unfinished = Path.Combine(Copies, "unfinished");
        Directory.CreateDirectory(Copies);
        System.IO.File.Delete(unfinished);
        // What is left belongs to those who play: a copy that ends at a full disk would stop them, and come to nothing.
        if (FreeSpace < new FileInfo(File).Length + ReserveSize)
            return;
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
        // Looking at the database takes the journal over, and ends it.
        int changes = isLost ? 0 : Journal.CountLost(File + "-wal");
        string? journal = changes > 0 ? SetAside(System.IO.File.Copy, "tavrin.db-wal") : null;
        if (!isLost && IsSound(File))
            return journal is null
                ? null
                : new Repair(m_clock.GetLocalNow().ToUnixTimeSeconds(), new FileInfo(File).LastWriteTimeUtc, journal, changes);
        FileInfo? copy = Newest().FirstOrDefault(copy => IsSound(copy.FullName));
        if (isLost && copy is null)
            return null;

        string aside = SetAside(System.IO.File.Move, "tavrin.db*");
        if (copy is not null)
            System.IO.File.Copy(copy.FullName, File);
        return new Repair(m_clock.GetLocalNow().ToUnixTimeSeconds(), copy?.LastWriteTimeUtc, aside);
    }

    private string SetAside(Action<string, string, bool> put, string files)
    {
        string aside = Directory.CreateDirectory(Path.Combine(m_folder, "damaged", $"{m_clock.GetLocalNow():yyyy-MM-dd-HHmmss}")).FullName;
        foreach (string part in Directory.GetFiles(m_folder, files))
            put(part, Path.Combine(aside, Path.GetFileName(part)), true);
        return aside;
    }

    private static bool IsSound(string file)
    {
        const int Damaged = 11,
            NoDatabase = 26;
        try
        {
            using Connection connection = new(file, "PRAGMA cache_size = -65536");
            return connection.Value("PRAGMA quick_check(1)") is "ok"
                && connection.Value("SELECT count(*) FROM sqlite_schema WHERE name = 'document'") is 1L;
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
/// <param name="LostChanges">Only the journal was damaged: the database goes on without so many of the last changes.</param>
internal sealed record Repair(long At, DateTimeOffset? CopyFrom, string Aside, int LostChanges = 0)
{
    public override string ToString() =>
        LostChanges > 0 ? $"The journal of the last changes was damaged: {LostChanges} or more of them are gone. It now lies in {Aside}."
        : CopyFrom is { } made ? $"The database was damaged and now lies in {Aside}. The copy of {made:u} took its place."
        : $"The database was damaged and now lies in {Aside}. There was no copy; a new world begins.";
}
