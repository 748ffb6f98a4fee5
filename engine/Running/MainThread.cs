/*
 * Runs callbacks that "await" or other threads hand over on the thread that made this object,
 * whenever Pump is called. The constructor installs it as that thread's synchronization context
 * and Dispose puts the earlier one back, so call both on the same thread. Post only queues, while
 * Send from another thread also blocks until Pump has run its callback.
 */
using System.Collections.Concurrent;

namespace Tavrin.Engine;

/// <summary>Continuations of "await" on the main thread resume there, at the begin of a frame.</summary>
public sealed class MainThread : SynchronizationContext, IDisposable
{
    private readonly ConcurrentQueue<(SendOrPostCallback call, object? state)> m_waiting = new();
    /// <summary>
    /// Initializers run before the constructor body, so this still sees the context that is about
    /// to be replaced.
    /// </summary>
    private readonly SynchronizationContext? m_before = Current;
    private readonly int m_thread = Environment.CurrentManagedThreadId;

    public MainThread() => SetSynchronizationContext(this);

    public bool IsCurrent => Environment.CurrentManagedThreadId == m_thread;

    public override void Post(SendOrPostCallback d, object? state) => m_waiting.Enqueue((d, state));

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (IsCurrent)
        {
            d(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(
            _ =>
            {
                try
                {
                    d(state);
                }
                finally
                {
                    // Without this a callback that throws would leave the sending thread waiting.
                    done.Set();
                }
            },
            state: null
        );
        done.Wait();
    }

    /// <summary>Runs an action at the begin of the next frame.</summary>
    public void Post(Action action) => Post(static a => ((Action)a!)(), action);

    internal void Pump()
    {
        // The count is taken once, so what a callback posts meanwhile waits for the next call.
        for (int count = m_waiting.Count; count > 0 && m_waiting.TryDequeue(out (SendOrPostCallback call, object? state) item); count--)
            Run(item.call, item.state);

        static void Run(SendOrPostCallback call, object? state) => Guard.Run(() => call(state), "continuation on the main thread");
    }

    public void Dispose() => SetSynchronizationContext(m_before);
}
