namespace Tavrin.Protocol;

public enum Session
{
    Needed,
    NotNeeded,
    OutsideQueue, // posted directly, without session and signature
}

/// <summary>One command of the game server: its path and the records that it carries.</summary>
public abstract record Command(string Path, Session Session)
{
    public abstract Type Request { get; }
    public abstract Type Response { get; }

    public abstract ApiTavrinRequest NewRequest();

    public abstract ApiTavrinResponse NewResponse();

    public sealed override string ToString() => Path;
}

/// <summary>The compiler sees to it that a command is sent and answered with its own records.</summary>
public sealed record Command<TRequest, TResponse>(string Path, Session Session = Session.Needed) : Command(Path, Session)
    where TRequest : ApiTavrinRequest, new()
    where TResponse : ApiTavrinResponse, new()
{
    public override Type Request => typeof(TRequest);
    public override Type Response => typeof(TResponse);

    public override ApiTavrinRequest NewRequest() => new TRequest();

    public override ApiTavrinResponse NewResponse() => new TResponse();
}
