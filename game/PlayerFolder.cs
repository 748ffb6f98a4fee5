using System.Diagnostics;
using System.Text;
using Tavrin.Engine;

namespace Tavrin.Game;

/// <summary>The game that runs already has come to the front, with the link that opened this one.</summary>
internal sealed class TakenOverException() : Exception("Tavrin is already running: its window comes to the front.");

/// <summary>The folder with a player's files. One game at a time has it: two would write the same world.</summary>
internal sealed class PlayerFolder : IDisposable
{
    private const int STEP = 50; // milliseconds

    /// <summary>When its window has gone, a game still writes for a moment: who starts the next one at once waits for it.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    private readonly FileStream? m_lock;

    /// <summary>Holds the link of a game that was started beside the running one, or nothing. Who takes it removes it.</summary>
    private readonly string m_call;

    /// <param name="path">The folder.</param>
    /// <param name="isShared">The run leaves the player's files alone.</param>
    /// <param name="link">What a game that runs already is called to the front with; null = it isn't called.</param>
    public PlayerFolder(string path, bool isShared, string? link = null)
    {
        Path = path;
        m_call = System.IO.Path.Combine(path, "opened.txt");
        if (isShared)
            return;
        try
        {
            Directory.CreateDirectory(path);
            m_lock = Lock(System.IO.Path.Combine(path, "running.lock"), link);
            TakeCall(); // it was for a game that has ended
        }
        catch (UnauthorizedAccessException e)
        {
            throw new CannotStartException($"The player's files can't be written: {e.Message}");
        }
        catch (IOException e)
        {
            if (link is not null)
                TakeCall(); // or that game would follow it much later
            throw new CannotStartException(
                IsLocked(e) ? "Tavrin is already running." : $"The player's files can't be written: {e.Message}"
            );
        }
    }

    public string Path { get; }

    public void Dispose() => m_lock?.Dispose();

    /// <summary>The link with which the game was started once more, empty without one; null when it wasn't.</summary>
    public string? TakeCall()
    {
        if (!File.Exists(m_call))
            return null;
        try
        {
            string link = File.ReadAllText(m_call);
            File.Delete(m_call);
            return link;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null; // the next look may have it
        }
    }

    /// <summary>A game that ends leaves its files to this one, one that runs takes its link, and one that hangs does neither.</summary>
    private FileStream Lock(string file, string? link)
    {
        using var pause = new ManualResetEventSlim();
        bool has_called = false;
        for (long begun = Stopwatch.GetTimestamp(); ; pause.Wait(STEP))
        {
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException e) when (IsLocked(e) && Stopwatch.GetElapsedTime(begun) < s_patience) { }
            if (link is null)
                continue;
            if (!has_called)
                Files.WriteAllBytes(m_call, Encoding.UTF8.GetBytes(link));
            else if (!File.Exists(m_call))
                throw new TakenOverException();
            has_called = true;
        }
    }

    /// <summary>What the systems answer for a file that another program has for itself: Linux, macOS, Windows.</summary>
    private static bool IsLocked(IOException e) => e.HResult is 11 or 35 or unchecked((int)0x80070020);
}
