namespace Tavrin.Content;

/// <summary>Something wrong in the sources, with its place. A line of 0 means the file as a whole.</summary>
public sealed record Problem(string File, int Line, string Message) : IComparable<Problem>
{
    public override string ToString() => Line > 0 ? $"{File}:{Line}: {Message}" : $"{File}: {Message}";

    public int CompareTo(Problem? other)
    {
        if (other is null)
            return 1;
        int order = string.CompareOrdinal(File, other.File);
        order = order != 0 ? order : Line.CompareTo(other.Line);
        return order != 0 ? order : string.CompareOrdinal(Message, other.Message);
    }
}

/// <summary>Ends the piece that is being built. What only deserves a remark is reported with <see cref="PieceBuild.Problem"/>.</summary>
public sealed class ContentException(string file, int line, string message) : Exception(message)
{
    public Problem Problem { get; } = new(file, line, message);
}
