namespace Tavrin.Server;

/// <summary>Small tables that are built into the server.</summary>
static class Resources
{
    public static Stream Open(string name)
        => typeof(Resources).Assembly.GetManifestResourceStream(name) ?? throw new FileNotFoundException($"{name} isn't built in");

    /// <summary>The lines of a text, without empty ones and those that begin with #.</summary>
    public static IEnumerable<string> Lines(string name)
    {
        using StreamReader reader = new(Open(name));
        while (reader.ReadLine() is { } line)
        {
            if (line != "" && line[0] != '#')
            {
                yield return line;
            }
        }
    }
}
