using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>A thread with an OpenGL context of its own that shares the window's textures: making room for a large one takes longer than a
/// frame.</summary>
internal sealed class UploadThread : IDisposable
{
    private readonly BlockingCollection<(Action<GL> work, TaskCompletionSource done)> m_jobs = [];
    private readonly Thread m_thread;

    public UploadThread(GraphicsContext context)
    {
        m_thread = new Thread(() =>
        {
            GL? gl = context.EnterSecond();
            foreach ((Action<GL> work, TaskCompletionSource done) in m_jobs.GetConsumingEnumerable())
            {
                if (gl is not null && !m_jobs.IsAddingCompleted)
                    Guard.Run(() => work(gl), "uploading a picture");
                done.SetResult();
            }
            context.LeaveSecond();
        })
        {
            Name = "uploads",
            IsBackground = true,
        };
        m_thread.Start();
    }

    /// <summary>From any thread. The work is left undone when the system refuses the context or the run ends; the task ends all the
    /// same.</summary>
    public Task Run(Action<GL> work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (m_jobs)
        {
            if (m_jobs.IsAddingCompleted)
                return Task.CompletedTask;
            m_jobs.Add((work, done));
        }
        return done.Task;
    }

    public void Dispose()
    {
        lock (m_jobs)
            m_jobs.CompleteAdding();
        m_thread.Join();
    }
}
