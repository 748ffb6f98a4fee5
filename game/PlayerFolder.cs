using Tavrin.Engine;

namespace Tavrin.Game;

/// <summary>The folder with a player's files. One game at a time has it: two would write the same world.</summary>
internal sealed class PlayerFolder : IDisposable
{
    private readonly FileStream? m_lock;

    public PlayerFolder(string path, bool isShared)
    {
        Path = path;
        if (isShared)
            return;
        try
        {
            Directory.CreateDirectory(path);
            m_lock = new FileStream(
                System.IO.Path.Combine(path, "running.lock"),
                FileMode.OpenOrCreate,
                FileAccess.ReadWrite,
                FileShare.None
            );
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

    /// <summary>What the systems answer for a file that another program has for itself: Linux, macOS, Windows.</summary>
    private static bool IsLocked(IOException e) => e.HResult is 11 or 35 or unchecked((int)0x80070020);
}
