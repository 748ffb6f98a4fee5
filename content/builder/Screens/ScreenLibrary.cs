using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Tavrin.Content.Screens;

/// <summary>A source file with the parameters that it mentions.</summary>
public sealed class ScreenFile(string path, XElement root, IReadOnlyDictionary<string, string?> parameters)
{
    public string Path { get; } = path;
    public string Name { get; } = System.IO.Path.GetFileNameWithoutExtension(path);
    public XElement Root { get; } = root;

    /// <summary>With the value that each has when a use gives none; it needs to be said once a file.</summary>
    public IReadOnlyDictionary<string, string?> Parameters { get; } = parameters;
}

/// <summary>Finds files by the name that elements use. Only what is used is read, so that a change builds few screens again.</summary>
public sealed partial class ScreenLibrary(PieceBuild build)
{
    public const string Folder = "content/screens";
    private static readonly ConcurrentDictionary<(string path, string text), ScreenFile> s_parsed = new();
    private readonly Dictionary<string, string> m_paths = Index(build);

    private static Dictionary<string, string> Index(Inputs inputs)
    {
        var paths = new Dictionary<string, string>();
        foreach (string path in inputs.Find(Folder, "*.xml"))
            paths.TryAdd(System.IO.Path.GetFileNameWithoutExtension(path), path);
        return paths;
    }

    public ScreenFile? Find(string name) => m_paths.TryGetValue(name, out string? path) ? Read(path) : null;

    public ScreenFile Read(string path)
    {
        string text = build.Text(path);
        return s_parsed.GetOrAdd((path, text), static key =>
        {
            try
            {
                XElement root = XDocument.Parse(key.text, LoadOptions.SetLineInfo).Root!;
                var parameters = new Dictionary<string, string?>();
                foreach (Match m in ParameterPattern().Matches(CommentPattern().Replace(key.text, "")))
                    if (!parameters.TryGetValue(m.Groups[1].Value, out string? value) || value is null)
                        parameters[m.Groups[1].Value] = m.Groups[2].Success ? m.Groups[2].Value : null;
                return new ScreenFile(key.path, root, parameters);
            }
            catch (XmlException e)
            {
                throw new ContentException(key.path, e.LineNumber, e.Message);
            }
        });
    }

    [GeneratedRegex(@"\{(\w+)(?:=([^{}]*))?\}")]
    internal static partial Regex ParameterPattern();

    [GeneratedRegex("<!--.*?-->", RegexOptions.Singleline)]
    private static partial Regex CommentPattern();
}
