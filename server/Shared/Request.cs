using System.Diagnostics.CodeAnalysis;

namespace Tavrin.Server;

/// <summary>
/// One command being answered: who asks, when, and everything that a handler may use. What it changes is kept only when
/// the handler returns; <see cref="Refuse"/> undoes it all.
/// </summary>
public sealed class Request
{
    private readonly Dictionary<Type, object> m_services = [];

    internal Request(GameServer server, Store store, long userId, string host = "")
    {
        Server = server;
        Store = store;
        UserId = userId;
        Host = host;
        NowMilliseconds = server.Options.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        Counters = new Counters(store, userId);
        Happenings = new Happenings(this);
    }

    public GameServer Server { get; }

    public Store Store { get; }

    /// <summary>The account that asks; 0 before a login.</summary>
    public long UserId { get; internal set; }

    /// <summary>Address under which the asking machine reaches this server, without a slash at its end.</summary>
    public string Host { get; }

    /// <summary>The asking machine, see <see cref="Doorman.NameOf"/>.</summary>
    internal string Sender { get; init; } = "";

    /// <summary>Nobody waits for the answer any more: what takes long and changes nothing can stop.</summary>
    internal CancellationToken Left { get; init; }

    /// <summary>Completes the answer when the work on the store is done and written. It may take seconds, and reads nothing more from there.
    /// Not for answers that are kept.</summary>
    internal Action? Search { get; set; }

    /// <summary>The command's name.</summary>
    public string Path { get; internal set; } = "";

    /// <summary>Unix seconds.</summary>
    public long Now => NowMilliseconds / 1000;

    public long NowMilliseconds { get; }

    /// <summary>Number of the game day.</summary>
    public long Day => Server.Calendar.Day(Now);

    public Calendar Calendar => Server.Calendar;

    /// <summary>The game day, as counters name it.</summary>
    public string Today => Calendar.Window("day", Now).Period;

    public Counters Counters { get; private set; }

    public Happenings Happenings { get; }

    /// <summary>The asking player. Change it and save it: <c>request.Store.Save(request.Player)</c>.</summary>
    public PlayerDocument Player => Store.Find<PlayerDocument>(UserId) ?? throw new Refusal(ErrorCode.GAME_USER_NOT_FOUND_USER);

    /// <summary>A generator for this player; the same words and numbers give the same draws.</summary>
    public Chance Chance(string what, params ReadOnlySpan<long> numbers) => new(Player.Seed, what, numbers);

    /// <summary>The session text that a login opened; goes out in the answer's header.</summary>
    internal string? NewSession { get; set; }

    /// <summary>A service made for this request, such as <see cref="Ledger"/>: its constructor takes the request.</summary>
    public T Service<T>()
        where T : class
    {
        if (!m_services.TryGetValue(typeof(T), out object? service))
        {
            service = Activator.CreateInstance(typeof(T), this)!;
            m_services[typeof(T)] = service;
        }
        return (T)service;
    }

    /// <summary>What an account gives or takes.</summary>
    public Ledger Ledger => Service<Ledger>();

    public Presents Presents => Service<Presents>();

    /// <summary>Refuses unless a condition holds.</summary>
    public void Require([DoesNotReturnIf(false)] bool condition, int code)
    {
        if (!condition)
            throw new Refusal(code);
    }

    /// <summary>Continues as another account: a new one, or one that has just shown its password.</summary>
    internal void Become(long userId)
    {
        UserId = userId;
        Counters = new Counters(Store, userId);
        m_services.Clear();
    }
}
