using System.Runtime.CompilerServices;

namespace Tavrin.Engine;

/// <summary>Something that was asked for and arrives in a later frame: poll it, yield it, await it, or listen.</summary>
public abstract class Operation : IWait, INotifyCompletion
{
    private Action? m_completed;

    public bool IsDone { get; private set; }
    public bool IsOver => IsDone;

    /// <summary>Why it failed, or null.</summary>
    public Exception? Error { get; private set; }
    public virtual float Progress { get; protected internal set; }

    /// <summary>Called on the main thread; at once when already done.</summary>
    public event Action Completed
    {
        add
        {
            if (IsDone)
                value();
            else
                m_completed += value;
        }
        remove => m_completed -= value;
    }

    protected internal void Complete(Exception? error = null)
    {
        if (IsDone)
            return;
        Error = error;
        Progress = 1;
        IsDone = true;
        Action? listeners = m_completed;
        m_completed = null;
        if (listeners is null)
            return;
        foreach (Delegate listener in listeners.GetInvocationList())
            Guard.Run((Action)listener, "listener of an operation");
    }

    public Operation GetAwaiter() => this;

    public bool IsCompleted => IsDone;

    public void OnCompleted(Action continuation) => Completed += continuation;

    public void GetResult()
    {
        if (Error is not null)
            throw Error;
    }
}

/// <summary>An operation that brings something; the default when it failed.</summary>
public class Operation<T> : Operation
{
    public T? Result { get; private set; }

    protected internal void Complete(T? result, Exception? error = null)
    {
        Result = result;
        Complete(error);
    }

    public new Operation<T> GetAwaiter() => this;

    public new T? GetResult()
    {
        base.GetResult();
        return Result;
    }
}

/// <summary>
/// Work on other threads whose results arrive on the main thread, in a later frame at the earliest.
/// In headless runs each result arrives a fixed number of frames after its request and the run waits for it, so runs repeat.
/// </summary>
public sealed class Background(bool isFixed) : IDisposable
{
    internal const int HeadlessFrames = 2;
    private readonly List<(Task task, int frame, int least, Action finish)> m_running = [];

    public Operation<T> Run<T>(Func<T> work) => Follow(Workers.Run(work));

    /// <summary>Brings the result of a task to the main thread. Call on the main thread.</summary>
    public Operation<T> Follow<T>(Task<T> task, int headlessFrames = HeadlessFrames)
    {
        var operation = new Operation<T>();
#pragma warning disable RS0030 // the task is completed here
        m_running.Add(
            (task, App.Current.Clock.FrameNumber, headlessFrames, () =>
                operation.Complete(task.IsCompletedSuccessfully ? task.Result : default, Problem(task))
            )
        );
#pragma warning restore RS0030
        return operation;
    }

    public Operation Follow(Task task) =>
        Follow(
            task.ContinueWith(
                static ended =>
                {
                    ended.GetAwaiter().GetResult();
                    return true;
                },
                TaskScheduler.Default
            )
        );

    public Operation<bool> Run(Action work) =>
        Run(() =>
        {
            work();
            return true;
        });

    internal void Deliver()
    {
        int frame = App.Current.Clock.FrameNumber,
            count = m_running.Count;
        List<Action>? ready = null;
        for (int i = 0; i < count; i++)
        {
            (Task task, int asked, int least, Action finish) = m_running[i];
            if (isFixed)
            {
                if (frame < asked + least)
                    continue;
                ((IAsyncResult)task).AsyncWaitHandle.WaitOne();
            }
            else if (!task.IsCompleted || frame <= asked)
                continue;
            (ready ??= []).Add(finish);
            m_running[i] = default;
        }
        if (ready is null)
            return;
        m_running.RemoveAll(static r => r.task is null);
        foreach (Action finish in ready)
            finish();
    }

    /// <summary>A headless run ends when its work has: then its folders belong to nobody. A player doesn't wait.</summary>
    public void Dispose()
    {
        if (isFixed)
            ((IAsyncResult)Task.WhenAll(m_running.Select(static r => r.task))).AsyncWaitHandle.WaitOne();
    }

    private static Exception? Problem(Task task) => task.IsCanceled ? new OperationCanceledException() : task.Exception?.InnerException;
}
