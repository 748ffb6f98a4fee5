using System.Collections.Concurrent;

namespace Tavrin.Client.GameData;

/// <summary>
/// Writes one local file on another thread. Saves follow one another, and of those that wait only the newest is written. When a
/// text can't be written for two seconds, the error leads back to the title.
/// </summary>
public sealed class LocalFileWriter(Func<string> path)
{
    private const int RETRY_COUNT = 10;
    private static readonly TimeSpan s_pause = TimeSpan.FromMilliseconds(200);
    private static readonly ConcurrentDictionary<LocalFileWriter, Task> s_running = [];

    private readonly Lock m_lock = new();
    private string? m_waiting;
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
            m_waiting = text;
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
                m_waiting = "";
                return;
            }
        }
        FileIO.DeleteFilePath(path());
    }

    /// <summary>At the end of the run: what was saved must be on the disk. False when that takes too long.</summary>
    public static bool FinishAll() => ((IAsyncResult)Task.WhenAll(s_running.Values)).AsyncWaitHandle.WaitOne(s_pause * RETRY_COUNT);

    private async Task<bool> WriteAll()
    {
        bool is_written = true;
        while (true)
        {
            string text;
            lock (m_lock)
            {
                if (m_waiting is null)
                {
                    m_is_running = false;
                    return is_written;
                }
                text = m_waiting;
                m_waiting = null;
            }
            if (text.Length > 0)
                is_written = await Write(text).ConfigureAwait(false);
            else
                FileIO.DeleteFilePath(path());
        }
    }

    private async Task<bool> Write(string text)
    {
        for (int attempt = 0; attempt < RETRY_COUNT; attempt++)
        {
            if (FileIO.WriteFileStringPath(path(), text).IsSucceeded())
                return true;
            await Task.Delay(s_pause).ConfigureAwait(false);
        }
        return false;
    }
}
