namespace Tavrin.Client.Ui;

/// <summary>All steps together; it ends with the last one.</summary>
public class ChainParallel : ChainSet
{
    private readonly List<Chain> busyChainList = [];

    // A step may end or skip the set from inside its own start: that is noted, and the loop that starts them finishes the work.
    private bool onStartFlg,
        onSkipFlg,
        onEndFlg;

    /// <summary>A step added while the others run starts at once.</summary>
    public override ChainSet Add(Chain chain)
    {
        if (!nowBusy || onStartFlg || onSkipFlg || onEndFlg)
            chainList.Add(chain);
        else
            Begin(chain);
        return this;
    }

    private void Begin(Chain chain)
    {
        busyChainList.Add(chain);
        chain.endCallback = () =>
        {
            busyChainList.Remove(chain);
            if (!onSkipFlg && !onEndFlg)
                ChildEnded();
        };
        chain.SetIsSkipped(isSkipped);
        chain.Start();
    }

    public override void Start()
    {
        if (nowBusy)
            return;
        if (chainList.Count == 0)
        {
            InvokeEndCallback();
            return;
        }
        nowBusy = true;
        onStartFlg = true;
        onSkipFlg = false;
        busyChainList.Clear();
        while (chainList.Count > 0 && !onSkipFlg && !onEndFlg)
            Begin(TakeFirst());
        if (onSkipFlg)
            Reset();
        else if (onEndFlg)
            End();
        else
            onStartFlg = false;
    }

    private protected virtual void ChildEnded()
    {
        if (busyChainList.Count == 0 && chainList.Count == 0)
            EndOrNote();
    }

    private protected void EndOrNote()
    {
        if (onStartFlg)
            onEndFlg = true;
        else
            End();
    }

    private void End()
    {
        Reset();
        InvokeEndCallback();
    }

    private void Reset()
    {
        SetIsSkipped(false);
        nowBusy = onStartFlg = onSkipFlg = onEndFlg = false;
    }

    public override void Skip()
    {
        if (!nowBusy || onSkipFlg || onEndFlg)
            return;
        onSkipFlg = true;
        FinishRest();
        if (!onStartFlg)
            Reset();
    }

    /// <summary>Brings what runs to its end, then what waits, in order.</summary>
    private void FinishRest()
    {
        while (busyChainList.Count > 0)
        {
            Chain running = busyChainList[0];
            busyChainList.RemoveAt(0);
            SkipRunning(running);
        }
        while (chainList.Count > 0)
            FastForward(TakeFirst());
    }

    /// <summary>Ends the set now, with whatever still runs or waits.</summary>
    private protected void Clip()
    {
        onEndFlg = true;
        FinishRest();
        if (!onStartFlg)
            End();
    }
}

/// <summary>All steps together; the first one to end ends the others too.</summary>
public sealed class ChainClipping : ChainParallel
{
    private protected override void ChildEnded() => Clip();
}
