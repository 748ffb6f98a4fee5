/*
 * Runs iterators as routines that pause at "yield return" and go on in later frames.
 * RoutineHost.Start takes the first step at once; after that StepAll and AtEndOfFrame step the
 * routines whose phase and wait allow it. Step keeps a stack of nested iterators, and what the top
 * one yields decides the next wait. A routine that waits for another is parked: both loops pass it
 * by until End of the other one wakes it.
 */
using System.Collections;

namespace Tavrin.Engine;

/// <summary>Anything that a routine can wait for with "yield return".</summary>
public interface IWait
{
    bool IsOver { get; }
}

/// <summary>Game time; runs slower with the time scale and not at all at 0.</summary>
public sealed class WaitSeconds(float seconds) : IWait
{
    /// <summary>
    /// Fixed when the object is made, not when it is yielded, so an instance serves one wait. Made
    /// at 10 for 0.5 seconds it ends at 10.5, and the tolerance lets 10.4999995 pass already, so
    /// that rounding costs no extra frame.
    /// </summary>
    private readonly double m_until = App.Current.Clock.Time + seconds;
    public bool IsOver => App.Current.Clock.Time >= m_until - 1e-6;
}

public sealed class WaitRealSeconds(float seconds) : IWait
{
    private readonly double m_until = App.Current.Clock.UnscaledTime + seconds;
    public bool IsOver => App.Current.Clock.UnscaledTime >= m_until - 1e-6;
}

public sealed class WaitUntil(Func<bool> condition) : IWait
{
    public bool IsOver => condition();
}

/// <summary>Goes on after this frame was drawn.</summary>
public sealed class WaitEndOfFrame
{
    /// <summary>
    /// Not an IWait, because no condition is asked: Step turns it into a phase, and AtEndOfFrame
    /// looks for that.
    /// </summary>
    public static readonly WaitEndOfFrame Instance = new();
}

/// <summary>
/// A running iterator. Yield null for the next frame, an <see cref="IWait"/>, another routine, or an iterator to run inside this one.
/// </summary>
public sealed class Routine : IWait
{
    internal enum Phase
    {
        Frame,
        EndOfFrame,
        Parked,
    }

    private readonly Stack<IEnumerator> m_steps = new();
    private List<Routine>? m_followers;
    private IWait? m_wait;
    /// <summary>
    /// Keeps Step from entering itself when code inside the iterator leads back to this routine.
    /// </summary>
    private bool m_is_stepping;
    internal readonly Component? Owner;
    internal int LastStepFrame;
    internal Phase WaitsFor;

    internal Routine(IEnumerator steps, Component? owner)
    {
        m_steps.Push(steps);
        Owner = owner;
    }

    /// <summary>Came to its end, was stopped, or failed.</summary>
    public bool IsOver { get; private set; }

    /// <summary>May be called from inside the routine too.</summary>
    public void Stop()
    {
        if (IsOver)
            return;
        if (!m_is_stepping)
            while (m_steps.TryPop(out IEnumerator? steps))
                (steps as IDisposable)?.Dispose();
        End();
    }

    internal bool CanGoOn => m_wait is null || m_wait.IsOver;

    internal void Step()
    {
        if (IsOver || m_is_stepping)
            return;
        if (Owner is { IsDestroyed: true })
        {
            Stop();
            return;
        }
        // Reset before the iterator runs, so a plain null leaves no wait behind and the next frame
        // goes on.
        m_wait = null;
        WaitsFor = Phase.Frame;
        LastStepFrame = App.Current.Clock.FrameNumber;
        m_is_stepping = true;
        try
        {
            while (!IsOver)
            {
                IEnumerator steps = m_steps.Peek();
                if (!steps.MoveNext())
                {
                    (steps as IDisposable)?.Dispose();
                    if (m_steps.Count > 0)
                        m_steps.Pop();
                    if (m_steps.Count == 0)
                    {
                        End();
                        return;
                    }
                    // The outer iterator goes on in the same step, so the end of an inner one
                    // costs no frame.
                    continue;
                }
                if (IsOver)
                    return;
                switch (steps.Current)
                {
                    // Must stand before IWait, which Routine implements too. If the other is over
                    // already, the phase stays Frame and this one goes on in the next frame.
                    case Routine other:
                        if (other.IsOver)
                            return;
                        (other.m_followers ??= []).Add(this);
                        WaitsFor = Phase.Parked;
                        return;
                    case IWait wait:
                        m_wait = wait;
                        return;
                    case IEnumerator inner:
                        m_steps.Push(inner);
                        continue;
                    case WaitEndOfFrame:
                        WaitsFor = Phase.EndOfFrame;
                        return;
                    default:
                        return;
                }
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, "routine" + (Owner is null ? "" : " of " + Owner.GetType().Name));
            End();
        }
        finally
        {
            m_is_stepping = false;
        }
    }

    private void End()
    {
        if (IsOver)
            return;
        IsOver = true;
        if (m_followers is null)
            return;
        foreach (Routine follower in m_followers)
            if (!follower.IsOver && follower.WaitsFor == Phase.Parked)
            {
                // Keeps a follower from stepping twice in a frame here. If it parked in frame 7
                // and the other ends in 7 too, it goes on in 8; if the other ends in 9, it steps
                // right here in 9.
                if (App.Current.Clock.FrameNumber == follower.LastStepFrame)
                    follower.WaitsFor = Phase.Frame;
                else
                    follower.Step();
            }
    }
}

/// <summary>Steps all routines. Those of a component end with it, or when its object is hidden.</summary>
public sealed class RoutineHost
{
    private readonly List<Routine> m_routines = [];

    /// <summary>The first step runs inside this call. Without an owner the routine outlives scenes.</summary>
    public Routine Start(IEnumerator steps, Component? owner = null)
    {
        var routine = new Routine(steps, owner);
        if (owner is not null && (owner.IsDestroyed || !owner.GameObject.ActiveInHierarchy))
        {
            Log.Warning($"routine of {owner.GetType().Name} on {owner.Transform.Path} not started: its object is hidden or gone");
            routine.Stop();
            return routine;
        }
        m_routines.Add(routine);
        routine.Step();
        return routine;
    }

    public void EndAllOf(Component owner)
    {
        // By index and with the live count, because Stop can wake followers that start new
        // routines, and a foreach would throw when the list grows.
        for (int i = 0; i < m_routines.Count; i++)
            if (ReferenceEquals(m_routines[i].Owner, owner))
                m_routines[i].Stop();
    }

    internal void EndAllOf(GameObject owner)
    {
        for (int i = 0; i < m_routines.Count; i++)
            if (m_routines[i].Owner is { } o && ReferenceEquals(o.GameObject, owner))
                m_routines[i].Stop();
    }

    internal void StepAll()
    {
        // Routines started during the loop lie beyond this count; Start has given them their first
        // step already.
        int frame = App.Current.Clock.FrameNumber,
            count = m_routines.Count;
        for (int i = 0; i < count; i++)
        {
            Routine routine = m_routines[i];
            if (!routine.IsOver && routine.WaitsFor == Routine.Phase.Frame && routine.LastStepFrame != frame && routine.CanGoOn)
                routine.Step();
        }
        m_routines.RemoveAll(static r => r.IsOver);
    }

    internal void AtEndOfFrame()
    {
        int count = m_routines.Count;
        // Step sets the phase back to Frame, so one that yields the end of the frame again waits
        // for the next call.
        for (int i = 0; i < count; i++)
            if (m_routines[i].WaitsFor == Routine.Phase.EndOfFrame && !m_routines[i].IsOver)
                m_routines[i].Step();
    }
}
