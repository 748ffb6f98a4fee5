using System.Collections.Concurrent;

namespace Tavrin.Client.GameData;

/// <summary>
/// Writes one local file on another thread. Saves follow one another, and of those that wait for the same file only the newest is
/// written. The file is the one whose path held at the save: with another server the next save has another. When a text can't be
/// written for two seconds, the error leads back to the title.
/// </summary>
public sealed class LocalFileWriter(Func<string> path)
{
    private const int RETRY_COUNT = 10;
    private static readonly TimeSpan s_pause = TimeSpan.FromMilliseconds(200);
    private static readonly ConcurrentDictionary<LocalFileWriter, Task> s_running = [];

    private readonly Lock m_lock = new();
    private readonly Dictionary<string, string?> m_waiting = []; // by path; none deletes the file
    private bool m_is_running;

    public bool IsSaving
    {
        get
        {
            lock (m_lock)
                return m_is_running;
        }
    }

    public void Save(string text)
    {
        lock (m_lock)
        {
            m_waiting[path()] = text;
            if (m_is_running)
                return;
            m_is_running = true;
        }
        Task<bool> writing = Task.Run(WriteAll);
        s_running[this] = writing;
        Operation<bool> following = App.Current.Background.Follow(writing);
        following.Completed += () =>
        {
            s_running.TryRemove(new KeyValuePair<LocalFileWriter, Task>(this, writing));
            if (!following.Result)
                ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.LocalFileIOError);
        };
    }

    /// <summary>After what is being written, so that the file doesn't come back.</summary>
    public void Delete()
    {
        lock (m_lock)
        {
            if (m_is_running)
            {
                m_waiting[path()] = null;
                return;
            }
        }
        FileIO.DeleteFilePath(path());
    }

    /// <summary>At the end of the run: what was saved must be on the disk. False when that takes too long.</summary>
    public static bool FinishAll() => ((IAsyncResult)Task.WhenAll(s_running.Values)).AsyncWaitHandle.WaitOne(s_pause * RETRY_COUNT);

    private async Task<bool> WriteAll()
    {
        var failed = new HashSet<string>();
        while (true)
        {
            string file;
            string? text;
            lock (m_lock)
            {
                if (m_waiting.Count == 0)
                {
                    m_is_running = false;
                    return failed.Count == 0;
                }
                (file, text) = m_waiting.First();
                m_waiting.Remove(file);
            }
            if (text is null)
                FileIO.DeleteFilePath(file);
            if (text is null || await Write(file, text).ConfigureAwait(false))
                failed.Remove(file);
            else
                failed.Add(file);
        }
    }

    private static async Task<bool> Write(string file, string text)
    {
        for (int attempt = 0; attempt < RETRY_COUNT; attempt++)
        {
            if (FileIO.WriteFileStringPath(file, text).IsSucceeded())
                return true;
            await Task.Delay(s_pause).ConfigureAwait(false);
        }
        return false;
    }
}
