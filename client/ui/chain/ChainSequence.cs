/*
 * Runs steps in the order they were added: Start takes the first, and the end of each calls
 * Advance for the next, until none waits and the set reports its own end. Skip ends the running
 * step, then runs the waiting ones through, without a report.
 */
namespace Tavrin.Client.Ui;

/// <summary>One step after the other.</summary>
public sealed class ChainSequence : ChainSet
{
    private Chain? currentChain;
    private bool onSkipFlg;

    /// <summary>Also while it runs: the step comes after those that wait.</summary>
    public override ChainSet Add(Chain chain)
    {
        chainList.Add(chain);
        return this;
    }

    public override void Start()
    {
        if (nowBusy)
            return;
        nowBusy = true;
        onSkipFlg = false;
        Advance();
    }

    private void Advance()
    {
        if (onSkipFlg)
            return;
        if (chainList.Count == 0)
        {
            // Cleared before the report, so that the callback can start the set again.
            nowBusy = false;
            InvokeEndCallback();
            return;
        }
        // Stored before the start, because a step may end inside its own Start and move on to the
        // next from there.
        Chain next = currentChain = TakeFirst();
        next.endCallback = () =>
        {
            currentChain = null;
            Advance();
        };
        next.SetIsSkipped(isSkipped);
        next.Start();
    }

    public override void Skip()
    {
        if (!nowBusy || onSkipFlg)
            return;
        onSkipFlg = true;
        if (currentChain is { } running)
            SkipRunning(running);
        currentChain = null;
        while (chainList.Count > 0)
            FastForward(TakeFirst());
        nowBusy = false;
        onSkipFlg = false;
        SetIsSkipped(false);
    }
}
