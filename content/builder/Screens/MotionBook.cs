/*
 * Reads motion recipes from one XML file and writes them as animation curves for the node at a
 * given path. The constructor keeps the recipes by name; Add then turns the attributes of one into
 * curves in the caller's list. Ask Exists first, since Stagger and Add throw on an unknown name.
 */
using System.Globalization;
using System.Xml.Linq;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Recipes of motion by name, turned into curves for a node.</summary>
public sealed class MotionBook
{
    private const string Path = "content/screens/motions.xml";
    private readonly Dictionary<string, XElement> m_sources = [];

    public MotionBook(ScreenLibrary library)
    {
        // Of two recipes with the same name the later one stays.
        foreach (XElement x in library.Read(Path).Root.Elements("Motion"))
            m_sources[(string)x.Attribute("name")!] = x;
    }

    public bool Exists(string name) => m_sources.ContainsKey(name);

    public float Stagger(string name) => Number(m_sources[name], "stagger", 0);

    /// <summary>Adds the curves and answers when they have ended.</summary>
    public float Add(string recipe, string path, float delay, List<AnimationCurve> curves)
    {
        XElement x = m_sources[recipe];
        // With delay 0.2, wait 0.1 and time 0.4 the motion goes from 0.3 to 0.7, and 0.7 is the
        // answer.
        float from = delay + Number(x, "wait", 0),
            to = from + Number(x, "time", 0);
        string ease = (string?)x.Attribute("ease") ?? "linear";
        float[] across = Values(x, "x"),
            down = Values(x, "y");
        // Both ways share one curve, so the shorter list is stretched to the keys of the longer
        // one. y is written downwards and turned round here.
        if (across.Length + down.Length > 0)
        {
            int keys = Math.Max(across.Length, down.Length);
            Add("position", 3, [.. Enumerable.Range(0, keys).SelectMany(i => (float[])[At(across, i, keys), -At(down, i, keys), 0])]);
        }
        if (Values(x, "turn") is { Length: > 0 } turn)
            Add("angles", 3, [.. turn.SelectMany(degrees => (float[])[0, 0, -degrees])]);
        if (Values(x, "scale") is { Length: > 0 } scale)
            Add("scale", 1, scale);
        if (Values(x, "alpha") is { Length: > 0 } alpha)
            Add("alpha", 1, alpha);
        // The opposite state is held from 0 until the start. "yes" with a start of 0.3 gives times
        // 0 and 0.3 with values 0 and 1.
        if ((string?)x.Attribute("active") is { } active)
            curves.Add(
                new AnimationCurve
                {
                    Path = path,
                    Property = "active",
                    Times = from > 0 ? [0, from] : [0],
                    Values = from > 0 ? [active == "yes" ? 0 : 1, active == "yes" ? 1 : 0] : [active == "yes" ? 1 : 0],
                }
            );
        return to;

        void Add(string property, int width, float[] values)
        {
            int keys = values.Length / width;
            // Keys are spread evenly: three from 0.3 to 0.7 stand at 0.3, 0.5 and 0.7. With one
            // key or no duration only the last value is kept, at the end; this also avoids
            // dividing by zero.
            float[] times =
                keys == 1 || to <= from ? [to] : [.. Enumerable.Range(0, keys).Select(i => from + (to - from) * i / (keys - 1))];
            curves.Add(
                new AnimationCurve
                {
                    Path = path,
                    Property = property,
                    Width = width,
                    IsRelative = property != "alpha",
                    Times = times,
                    Values = times.Length == 1 ? values[^width..] : values,
                    Eases = ease.Split(' '),
                }
            );
        }
    }

    /// <summary>The shorter way of the two takes as long as the other one.</summary>
    private static float At(float[] values, int i, int keys)
    {
        // One value holds for all keys and a missing list counts as 0. Past this line there are at
        // least two keys, so the division is sound.
        if (values.Length < 2)
            return values.FirstOrDefault();
        // For "0 8" stretched to three keys, key 1 lies at place 0.5 and gives 4.
        float place = (float)i * (values.Length - 1) / (keys - 1);
        // The last key would otherwise read past the end; now it takes the last pair at its full
        // share.
        int from = Math.Min((int)place, values.Length - 2);
        return float.Lerp(values[from], values[from + 1], place - from);
    }

    private static float[] Values(XElement x, string name) =>
        [
            .. ((string?)x.Attribute(name) ?? "")
                .Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(w => float.Parse(w, CultureInfo.InvariantCulture)),
        ];

    private static float Number(XElement x, string name, float otherwise) =>
        (string?)x.Attribute(name) is { } text ? float.Parse(text, CultureInfo.InvariantCulture) : otherwise;
}
