namespace Tavrin.Server;

/// <summary>
/// One family of commands. The server makes one object of every class derived from this; its public methods marked with
/// <see cref="CommandAttribute"/> answer. They keep nothing in fields that a player could change: two players share them.
/// </summary>
public abstract class CommandGroup
{
    /// <summary>The server that it belongs to, for tables and settings.</summary>
    public GameServer Server { get; internal set; } = null!;

    /// <summary>Called once when the server starts, before the first command.</summary>
    public virtual void Start() { }

    /// <summary>The player logs in for the first time on a new game day, or again with things left open: settle what is due.</summary>
    public virtual void Login(Request request, bool newDay) { }

    /// <summary>Forgets what nobody needs any more. Called once a game day, for nobody, and again as long as it says that there is
    /// more: each time with a little, so that who plays doesn't wait.</summary>
    public virtual bool Tidy(Request request) => false;

    /// <summary>Something happened in another group; see <see cref="Happenings"/>.</summary>
    public virtual void Happened(Request request, Happening happening) { }
}

/// <summary>
/// Marks the method that answers a command. Its form is <c>ResponseRecord Name(Request request, RequestRecord body)</c>,
/// or without the body where only the header is sent. Several marks give several paths to one method.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class CommandAttribute(string path) : Attribute
{
    public string Path => path;

    /// <summary>It changes nothing. A change is made once: whoever sends the same number again gets the first answer again.</summary>
    public bool Reads { get; init; }

    /// <summary>Why a change may be made again with the same number, where the first answer isn't wanted.</summary>
    public string AgainBecause { get; init; } = "";

    /// <summary>What takes long has places of its own, so that it keeps nobody waiting.</summary>
    public Effort Effort { get; init; }

    /// <summary>The method's records only look like the command's: fields of the same name are carried over.</summary>
    public bool IsAlike { get; init; }
}
