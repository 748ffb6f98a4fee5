using System.Text;

namespace Tavrin.Content;

/// <summary>Reads sources (paths from the project's root, with slashes) and other steps' output, and remembers what was read.</summary>
public class Inputs
{
    private readonly Sources m_sources;
    private readonly Outputs m_outputs;
    private readonly SortedDictionary<string, string> m_reads = new(StringComparer.Ordinal);

    internal Inputs(Sources sources, Outputs outputs)
    {
        m_sources = sources;
        m_outputs = outputs;
    }

    /// <summary>For tools and tests that read a project's sources outside a build.</summary>
    public static Inputs At(string root) => new(new Sources(root), new Outputs(new Store(Path.Combine(root, ".cache", "content"))));

    internal IReadOnlyDictionary<string, string> Reads => m_reads;

    public bool Exists(string path) => Remember("file:" + path) != "";

    public byte[] Bytes(string path)
    {
        if (Remember("file:" + path) == "")
            throw new ContentException(path, 0, "there is no such file");
        return m_sources.Read(path);
    }

    public string Text(string path) => Encoding.UTF8.GetString(Bytes(path)).TrimStart('\uFEFF');

    /// <summary>The files below a folder whose names match a pattern like "*.xml", in a fixed order.</summary>
    public IReadOnlyList<string> Find(string folder, string pattern)
    {
        Remember($"list:{folder}|{pattern}");
        return m_sources.Find(folder, pattern);
    }

    /// <summary>What another step wrote under this path, or null. The step must stand in <see cref="Step.After"/>.</summary>
    public byte[]? From(string step, string path)
    {
        Remember($"made:{step}|{path}");
        return m_outputs.Read(step, path);
    }

    /// <summary>The paths that another step wrote.</summary>
    public IReadOnlyList<string> AllFrom(string step)
    {
        Remember($"made:{step}");
        return m_outputs.Paths(step);
    }

    private string Remember(string read)
    {
        if (!m_reads.TryGetValue(read, out string? stamp))
            m_reads[read] = stamp = Stamp(read, m_sources, m_outputs);
        return stamp;
    }

    /// <summary>The present state of something that was read, as a short text; empty when it is missing.</summary>
    internal static string Stamp(string read, Sources sources, Outputs outputs)
    {
        int colon = read.IndexOf(':');
        string kind = read[..colon];
        string[] words = read[(colon + 1)..].Split('|', 2);
        return kind switch
        {
            "file" => sources.Hash(words[0]),
            "list" => Hashing.Of(string.Join('\n', sources.Find(words[0], words[1]))),
            "made" when words.Length == 1 => Hashing.Of(string.Join('\n', outputs.Paths(words[0]))),
            _ => outputs.Hash(words[0], words[1]),
        };
    }
}
