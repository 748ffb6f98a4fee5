namespace Tavrin.Client.Ui;

/// <summary>A step of a presentation: started, perhaps skipped, and reporting its end once.</summary>
public abstract class Chain
{
    /// <summary>What follows; taken out when it is called.</summary>
    public Action? endCallback;

    /// <summary>It runs to reach its final state at once.</summary>
    public bool isSkipped { get; private set; }

    public void SetIsSkipped(bool value) => isSkipped = value;

    public abstract void Start();

    /// <summary>To the final state at once, without a report.</summary>
    public abstract void Skip();

    protected void InvokeEndCallback()
    {
        Action? callback = endCallback;
        endCallback = null;
        isSkipped = false;
        callback?.Invoke();
    }

    /// <summary>A step that has begun is brought to its end.</summary>
    protected static void SkipRunning(Chain chain)
    {
        chain.endCallback = null;
        chain.Skip();
        chain.SetIsSkipped(false);
    }

    /// <summary>A step that hasn't begun is run and ended in one go, so that its effects happen in order.</summary>
    protected static void FastForward(Chain chain)
    {
        bool has_ended = false;
        chain.endCallback = () => has_ended = true;
        chain.SetIsSkipped(true);
        chain.Start();
        chain.endCallback = null;
        if (!has_ended)
            chain.Skip();
        chain.SetIsSkipped(false);
    }
}

/// <summary>A chain made of others.</summary>
public abstract class ChainSet : Chain
{
    protected readonly List<Chain> chainList = [];

    public bool nowBusy { get; protected set; }

    public abstract ChainSet Add(Chain chain);

    public virtual void Clear()
    {
        Skip();
        chainList.Clear();
    }

    protected Chain TakeFirst()
    {
        Chain first = chainList[0];
        chainList.RemoveAt(0);
        return first;
    }
}
