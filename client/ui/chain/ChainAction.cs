namespace Tavrin.Client.Ui;

/// <summary>Calls something and has ended.</summary>
public sealed class ChainAction : Chain
{
    public Action? action { get; set; }

    public ChainAction() { }

    public ChainAction(Action? action) => this.action = action;

    /// <summary>The call learns whether it happens in a skip.</summary>
    public ChainAction(Action<bool> action) => this.action = () => action(isSkipped);

    public override void Start()
    {
        action?.Invoke();
        InvokeEndCallback();
    }

    public override void Skip() { }
}

/// <summary>Has ended when it starts.</summary>
public sealed class ChainEmpty : Chain
{
    public override void Start() => InvokeEndCallback();

    public override void Skip() { }
}

/// <summary>Never ends by itself: for sets in which another step decides.</summary>
public sealed class ChainInfinity : Chain
{
    public override void Start() { }

    public override void Skip() { }
}
