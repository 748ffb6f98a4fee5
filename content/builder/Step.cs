namespace Tavrin.Content;

/// <summary>
/// One kind of content. A class derived from this is found by itself: its pieces are built side by side, each one again
/// only when something that it read has changed.
/// </summary>
public abstract class Step
{
    public abstract string Name { get; }

    /// <summary>Steps that must be done before this one lists its pieces, because it reads their output.</summary>
    public virtual IReadOnlyList<string> After => [];

    /// <summary>Folders with the code that makes the output, and what is compiled into it; a change there builds every piece again.</summary>
    public virtual IReadOnlyList<string> Code => ["content/builder/" + GetType().Namespace!.Split('.')[^1]];

    /// <summary>
    /// True for what takes minutes: an ordinary build leaves it as it is, and the game starts without it. Such a step can't
    /// read the output of others.
    /// </summary>
    public virtual bool Late => false;

    /// <summary>Called in every run, so it only looks at what there is and leaves the work to the pieces.</summary>
    public abstract IEnumerable<Piece> Pieces(Inputs inputs);
}

/// <summary>The smallest thing that is built and cached by itself.</summary>
/// <param name="Name">Unique within the step.</param>
/// <param name="Build">Reads through its argument only: that is how the frame knows when to build again.</param>
/// <param name="Given">
/// What the build takes over from the listing, as text. Without it the piece depends on every file that the listing read.
/// </param>
public sealed record Piece(string Name, Action<PieceBuild> Build, string? Given = null);
