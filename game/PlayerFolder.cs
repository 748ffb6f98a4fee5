using System.Diagnostics;
using Tavrin.Engine;

namespace Tavrin.Game;

/// <summary>The folder with a player's files. One game at a time has it: two would write the same world.</summary>
internal sealed class PlayerFolder : IDisposable
{
    private const int STEP = 50; // milliseconds

    /// <summary>When its window has gone, a game still writes for a moment: who starts the next one at once waits for it.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    private readonly FileStream? m_lock;

    public PlayerFolder(string path, bool isShared)
    {
        Path = path;
        if (isShared)
            return;
        try
        {
            Directory.CreateDirectory(path);
            m_lock = Lock(System.IO.Path.Combine(path, "running.lock"));
        }
        catch (UnauthorizedAccessException e)
        {
            throw new CannotStartException($"The player's files can't be written: {e.Message}");
        }
        catch (IOException e)
        {
            throw new CannotStartException(
                IsLocked(e) ? "Tavrin is already running." : $"The player's files can't be written: {e.Message}"
            );
        }
    }

    public string Path { get; }

    public void Dispose() => m_lock?.Dispose();

    private static FileStream Lock(string file)
    {
        using var pause = new ManualResetEventSlim();
        for (long begun = Stopwatch.GetTimestamp(); ; pause.Wait(STEP))
        {
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException e) when (IsLocked(e) && Stopwatch.GetElapsedTime(begun) < s_patience) { }
        }
    }

    /// <summary>What the systems answer for a file that another program has for itself: Linux, macOS, Windows.</summary>
    private static bool IsLocked(IOException e) => e.HResult is 11 or 35 or unchecked((int)0x80070020);
}
