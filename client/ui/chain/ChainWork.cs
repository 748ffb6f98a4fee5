/*
 * Lets a screen supply the work of a step as callbacks. Start calls onStart, then onUpdate runs
 * once a frame until the screen calls Finish, which reports the end, or until a skip calls onSkip
 * instead.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>A step that the screen runs itself: it says when it has finished.</summary>
public sealed class ChainWork : Chain
{
    private Routine? m_routine;

    public Action? onStart { get; set; }
    public Action? onUpdate { get; set; }

    /// <summary>Must bring what is shown to its final state.</summary>
    public Action? onSkip { get; set; }
    public bool nowBusy { get; private set; }

    public override void Start()
    {
        nowBusy = true;
        if (onStart is not { } begin)
        {
            Finish();
            return;
        }
        begin();
        // onStart may already have called Finish; then no routine is needed.
        if (nowBusy)
            m_routine = CoroutineHelper.StartStaticCoroutine(Work());
    }

    private IEnumerator Work()
    {
        yield return null;
        while (nowBusy)
        {
            onUpdate?.Invoke();
            yield return null;
        }
    }

    public void Finish()
    {
        // Read before Clear resets it, so that a second Finish reports nothing.
        bool was_busy = nowBusy;
        Clear();
        if (was_busy)
            InvokeEndCallback();
    }

    public override void Skip()
    {
        // Taken out before the call, so that a skip from inside it can't call it again.
        Action? skip = onSkip;
        onSkip = null;
        skip?.Invoke();
        Clear();
    }

    public void Clear()
    {
        onStart = null;
        onSkip = null;
        nowBusy = false;
        CoroutineHelper.StopStaticCoroutine(m_routine);
        m_routine = null;
    }
}
