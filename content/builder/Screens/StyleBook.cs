/*
 * Keeps the styles of styles.xml by name and resolves colours for them. Apply walks from a style
 * to its bases and gathers the result in a StyleSum, which can take several styles one after the
 * other. TryColor looks a name up in the attributes gathered that way, then among the colours of
 * the LookFile, and last reads it as a "#" value.
 */
using System.Globalization;
using System.Xml.Linq;
using Tavrin.Content.Pictures;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Styles by name with their bases worked in, and colours by name.</summary>
public sealed class StyleBook
{
    private const string Path = "content/screens/styles.xml";
    private readonly Dictionary<string, XElement> m_sources = [];
    private readonly LookFile m_look;

    public StyleBook(PieceBuild build, ScreenLibrary library)
    {
        m_look = LookFile.Read(build);
        foreach (XElement x in library.Read(Path).Root.Elements("Style"))
            m_sources[(string)x.Attribute("name")!] = x;
    }

    public bool Exists(string name) => m_sources.ContainsKey(name);

    /// <summary>Adds a style's attributes and layers to what others have said before.</summary>
    public void Apply(string name, StyleSum sum)
    {
        // An unknown style or base adds nothing and raises no error; Exists tells the difference.
        if (!m_sources.TryGetValue(name, out XElement? x))
            return;
        sum.Names.Add(name);
        // The base goes first so that the style's own attributes overwrite it. Names was filled
        // before, so there a style stands ahead of its base.
        if ((string?)x.Attribute("base") is { } parent)
            Apply(parent, sum);
        foreach (XAttribute a in x.Attributes())
            if (a.Name.LocalName is not ("name" or "base"))
                sum.Attributes[a.Name.LocalName] = a.Value;
        // Layers are replaced as a whole, never mixed; a style without images keeps those gathered
        // so far.
        if (x.Elements("Image").Any())
            sum.Layers = [.. x.Elements("Image")];
    }

    /// <summary>"mat-900 74%", "#083A35", or one that the style itself names, such as "face".</summary>
    public bool TryColor(string text, IReadOnlyDictionary<string, string>? own, out Color color)
    {
        color = Color.White;
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length is 0 or > 2)
            return false;
        float strength = 1;
        if (words.Length == 2 && (!words[1].EndsWith('%') || !float.TryParse(words[1][..^1], CultureInfo.InvariantCulture, out strength)))
            return false;
        if (words.Length == 2)
            strength /= 100;
        // A name that stands for itself, as in face="face", would recurse forever, so it goes on
        // to the look's colours.
        if (own is not null && own.TryGetValue(words[0], out string? named) && named != words[0])
        {
            if (!TryColor(named, own, out color))
                return false;
        }
        else if (m_look.Colors.TryGetValue(words[0], out string? hex))
            color = Color.Parse(hex);
        else if (!words[0].StartsWith('#') || !Color.TryParse(words[0], out color))
            return false;
        // Strengths multiply through names: if face is "mat-900 50%", then "face 50%" has a
        // quarter of the alpha.
        color = color.WithAlpha(color.A * strength);
        return true;
    }
}

/// <summary>What several styles say together; later ones win.</summary>
public sealed class StyleSum
{
    public Dictionary<string, string> Attributes { get; init; } = [];
    public List<XElement> Layers { get; set; } = [];
    public List<string> Names { get; init; } = [];

    /// <summary>
    /// The copy shares the list of layers. Apply assigns a new list instead of changing the old
    /// one, and this has to stay so.
    /// </summary>
    public StyleSum Copy() =>
        new()
        {
            Attributes = new Dictionary<string, string>(Attributes),
            Layers = Layers,
            Names = [.. Names],
        };
}
