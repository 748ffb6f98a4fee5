/*
 * Compiles shaders when they are first asked for and keeps them by name, keywords and pass. Find
 * reads a text, lets Expand put included texts in place and builds a Shader from the result; what
 * can't be found or built becomes the plain shader. FindProblem goes the same way but hands back
 * the first error as a message and stores no shader. PassCount counts passes from the text alone,
 * in a cache that all stores share.
 */
using System.Text;

namespace Tavrin.Engine;

/// <summary>
/// Shaders by name. A shader is one text with a "#vertex" part and a "#fragment" part a pass; "#include name" takes in another text,
/// keywords arrive as defines.
/// The engine's own lie in Drawing/Shaders; others come from packs as texts under "Shaders/".
/// </summary>
internal sealed class ShaderStore(GraphicsDevice device)
{
    private const string Fallback = "Plain";
    private static readonly System.Collections.Concurrent.ConcurrentDictionary<string, int> s_pass_counts = new();
    private readonly Dictionary<(string name, string keywords, int pass), Shader> m_shaders = [];

    /// <summary>Always something to draw with: an unknown or broken shader is said once and replaced by a plain one.</summary>
    public Shader Find(string name, string keywords = "", int pass = 0)
    {
        if (m_shaders.TryGetValue((name, keywords, pass), out Shader? known))
            return known;
        Shader shader;
        if (ReadSource(name) is not { } source)
        {
            Log.Once(LogLevel.Error, $"unknown shader '{name}', drawn plain");
            // Stored below under the name asked for, so the next call finds it without reading the
            // text again.
            shader = Find(Fallback);
        }
        else
        {
            // A broken fallback throws on to the caller: replacing it by itself would never end.
            try
            {
                shader = new Shader(device, name, Expand(source, name, 0), keywords, pass);
            }
            catch (InvalidDataException e) when (name != Fallback)
            {
                Log.Once(LogLevel.Error, e.Message);
                shader = Find(Fallback);
            }
        }
        return m_shaders[(name, keywords, pass)] = shader;
    }

    public string? FindProblem(string name, string keywords)
    {
        try
        {
            if (ReadSource(name) is not { } source)
                return $"unknown shader '{name}'";
            for (int pass = 0; pass < PassCount(name); pass++)
            {
                var shader = new Shader(device, name, Expand(source, name, 0), keywords, pass);
                // The specials after the first are built too, their keywords added to the given
                // ones, so an error in one shows up here.
                for (int special = 1; special < shader.Specials.Length; special++)
                    _ = new Shader(device, name, Expand(source, name, 0), keywords + shader.KeywordsOf(special), pass);
            }
            return null;
        }
        catch (InvalidDataException e)
        {
            return e.Message;
        }
    }

    public static int PassCount(string name)
    {
        if (s_pass_counts.TryGetValue(name, out int count))
            return count;
        // An unknown name isn't remembered, so a text that turns up later is still counted.
        if (ReadSource(name) is not { } source)
            return 0;
        // The failed lookup has set count to 0. Only lines that are exactly "#fragment" count: two
        // of them give 2.
        foreach (ReadOnlySpan<char> line in source.EnumerateLines())
            if (line is "#fragment")
                count++;
        return s_pass_counts[name] = Math.Max(count, 1); // an included text has the pass
    }

    private static string? ReadSource(string name)
    {
        using Stream? own = typeof(ShaderStore).Assembly.GetManifestResourceStream("Shaders/" + name);
        // The engine's own text wins over a pack's of the same name.
        if (own is null)
            return App.Current.Assets.TryLoad<TextAsset>("Shaders/" + name)?.Text;
        using var reader = new StreamReader(own);
        return reader.ReadToEnd();
    }

    private static string Expand(string source, string name, int depth)
    {
        // The shader's own text has depth 0: eight nested includes pass, the ninth throws, which
        // ends a circle.
        if (depth > 8)
            throw new InvalidDataException($"shader '{name}' includes itself");
        var text = new StringBuilder();
        foreach (string line in source.Split('\n'))
        {
            if (!line.StartsWith("#include ", StringComparison.Ordinal))
            {
                text.Append(line).Append('\n');
                continue;
            }
            // Trim also removes the '\r' that splitting at '\n' leaves behind.
            string other = line[9..].Trim();
            text.Append(
                Expand(
                    ReadSource(other) ?? throw new InvalidDataException($"shader '{name}' includes '{other}', which doesn't exist"),
                    name,
                    depth + 1
                )
            );
        }
        return text.ToString();
    }
}
