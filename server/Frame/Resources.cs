namespace Tavrin.Server;

/// <summary>Small tables that are built into the server.</summary>
internal static class Resources
{
    public static Stream Open(string name) =>
        typeof(Resources).Assembly.GetManifestResourceStream(name) ?? throw new FileNotFoundException($"{name} isn't built in");

    /// <summary>The lines of a text, without empty ones and those that begin with #.</summary>
    public static IEnumerable<string> Lines(string name)
    {
        using StreamReader reader = new(Open(name));
        while (reader.ReadLine() is { } line)
        {
            if (line != "" && line[0] != '#')
                yield return line;
        }
    }

    /// <summary>Lines by kind: "= name" begins one.</summary>
    public static ILookup<string, string> LinesByKind(string name)
    {
        string kind = "";
        return Lines(name)
            .Select(line =>
            {
                bool isKind = line.StartsWith("= ", StringComparison.Ordinal);
                kind = isKind ? line[2..] : kind;
                return (Kind: kind, Line: isKind ? "" : line);
            })
            .Where(line => line.Line != "")
            .ToLookup(line => line.Kind, line => line.Line);
    }
}
