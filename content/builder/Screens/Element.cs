namespace Tavrin.Content.Screens;

/// <summary>A value with the place where somebody wrote it.</summary>
public readonly record struct Written(string Value, string File, int Line)
{
    public string Place => $"{File}:{Line}";
}

/// <summary>An element with all pieces put in and all parameters filled.</summary>
public sealed class Element(string kind, string file, int line)
{
    public string Kind { get; } = kind;
    public string File { get; } = file;
    public int Line { get; } = line;
    public SortedDictionary<string, Written> Attributes { get; } = new(StringComparer.Ordinal);
    public List<Element> Children { get; } = [];
    public List<Element> States { get; } = [];

    public string this[string name] => Attributes.TryGetValue(name, out Written w) ? w.Value : "";

    public bool Has(string name) => Attributes.ContainsKey(name);

    public bool Is(string name) => this[name] == "yes";

    /// <summary>Empty, "off" and "no" are no; "a=b" and "a!=b" compare.</summary>
    public static bool Holds(string value)
    {
        int at = value.IndexOf("!=", StringComparison.Ordinal);
        if (at >= 0)
            return value[..at] != value[(at + 2)..];
        at = value.IndexOf('=');
        return at >= 0 ? value[..at] == value[(at + 1)..] : value is not ("" or "off" or "no");
    }
}
