/*
 * Steps that end after a number of frames or a time. Each subclass supplies a Timer, and the base
 * starts it, reports when it fires and stops it on a skip.
 */
namespace Tavrin.Client.Ui;

/// <summary>Waits for a timer of the menus.</summary>
public abstract class ChainWait : Chain
{
    private Routine? m_handle;
    private int m_round;

    /// <summary>Null when there is nothing to wait for.</summary>
    private protected abstract Func<Action, Routine?>? Timer { get; }

    public override void Start()
    {
        if (Timer is not { } timer)
        {
            InvokeEndCallback();
            return;
        }
        // The timer's call remembers its round. Skip raises m_round, so a call that still arrives
        // afterwards finds another number and does nothing.
        int round = ++m_round;
        m_handle = timer(() =>
        {
            if (round == m_round)
                End();
        });
    }

    private void End()
    {
        Skip();
        InvokeEndCallback();
    }

    public override void Skip()
    {
        m_round++;
        CoroutineHelper.StopStaticCoroutine(m_handle);
        m_handle = null;
    }
}

public sealed class ChainWaitFrame(int frame) : ChainWait
{
    public int frame { get; set; } = frame;
    private protected override Func<Action, Routine?>? Timer => frame < 1 ? null : end => Waits.WaitCount(frame, end);
}

public sealed class ChainWaitSecond(float second = 0) : ChainWait
{
    public float second { get; set; } = second;
    /// <summary>
    /// Cut to whole milliseconds: 0.25 waits 250, while 0.0005 becomes 0 and ends at once.
    /// </summary>
    private protected override Func<Action, Routine?>? Timer =>
        (int)(second * 1000) is var milliseconds and >= 1 ? end => Waits.WaitMilliSecond(milliseconds, end) : null;
}
