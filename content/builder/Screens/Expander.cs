/*
 * Turns the XML of a screen into a tree of Elements in which no piece, parameter, condition or
 * repetition is left. Expand starts at the root; Add repeats an element, AddOne decides what its
 * name means, and AddPiece opens another file of the library and goes on there through Add. A
 * Scope goes along with the values, the number of the repetition and the way back to whoever used
 * the piece. The pieces now open are kept in m_open, which finds circles. Problems are reported to
 * the build, and the rest is still expanded.
 */
using System.Xml;
using System.Xml.Linq;

namespace Tavrin.Content.Screens;

/// <summary>Puts pieces into each other, fills parameters, repeats elements. For a picture it also takes the samples in.</summary>
public sealed class Expander(ScreenLibrary library, PieceBuild build, bool isPicture)
{
    /// <summary>
    /// These names become Elements. Any other name, save Sample, Slot and State, is looked up as a
    /// file of the library, so a file with a name from this list would never be used.
    /// </summary>
    private static readonly HashSet<string> s_kinds =
    [
        "Box",
        "Row",
        "Column",
        "Grid",
        "Label",
        "Image",
        "Input",
        "Slider",
        "View",
        "Scroll",
        "Space",
        "Node",
        "Scene",
    ];

    /// <summary>How often an element stands in pictures. The game has it once, and the check must know that more were meant.</summary>
    public const string Copies = "copies";
    private const string OnEscape = "m_click_on_escape";
    /// <summary>
    /// These steer the expansion and are not passed on as written; Copies comes back by way of
    /// OnlyShown.
    /// </summary>
    private static readonly HashSet<string> s_own = ["times", Copies, "if"];
    /// <summary>
    /// Names of the pieces being expanded, outermost first. AddPiece must take its name off again,
    /// or a second use side by side would look like a circle.
    /// </summary>
    private readonly List<string> m_open = [];

    /// <param name="Source">Where the elements stand that are being read.</param>
    /// <param name="Number">Of the nearest repeated element.</param>
    /// <param name="Slot">What stands inside the use of the piece, with the scope of who wrote it.</param>
    private sealed record Scope(ScreenFile Source, IReadOnlyDictionary<string, Written> Values, int Number, XElement? Slot, Scope? Outer)
    {
        public string File => Source.Path;
    }

    /// <summary>
    /// Answers with the first element that the root yields, or null when it yields none, as when
    /// its "if" fails or its piece isn't found.
    /// </summary>
    public Element? Expand(ScreenFile file)
    {
        var found = new Element(kind: "", file.Path, 0);
        m_open.Add(file.Name);
        Add(file.Root, new Scope(file, new Dictionary<string, Written>(), Number: 0, Slot: null, Outer: null), found);
        m_open.Clear();
        return found.Children.FirstOrDefault();
    }

    private void Add(XElement x, Scope scope, Element into)
    {
        // "times" goes before "copies", and "copies" repeats only in a picture. In the game such
        // an element is added once, but still counts as numbered.
        string times = (string?)x.Attribute("times") ?? (isPicture ? (string?)x.Attribute(Copies) : null) ?? "";
        if (times.Length == 0)
        {
            AddOne(x, scope, into, x.Attribute(Copies) is not null);
            return;
        }
        if (!int.TryParse(Fill(times, scope, x), out int count))
        {
            Report(scope, x, $"'{times}' is no number");
            return;
        }
        // Numbers start at 0, and a count of zero or less adds nothing. The inner number hides
        // that of an outer repetition.
        for (int i = 0; i < count; i++)
            AddOne(x, scope with { Number = i }, into, isNumbered: true);
    }

    private void AddOne(XElement x, Scope scope, Element into, bool isNumbered)
    {
        // The condition is filled and picked before it is judged: with "{n}=0" only the first of
        // the repeated elements stays.
        if (x.Attribute("if") is { } condition && !Element.Holds(Pick(Fill(condition.Value, scope, x), scope.Number)))
            return;
        string kind = x.Name.LocalName;
        switch (kind)
        {
            case "Sample":
                if (isPicture)
                    foreach (XElement child in x.Elements())
                        Add(child, scope, into);
                return;
            // What stands in the slot is read in the scope of its writer, so its parameters and
            // number are those of the outer file. The piece is still open meanwhile, so using it
            // again in its own slot counts as a circle.
            case "Slot":
                if (scope.Slot is { } slot)
                    foreach (XElement child in slot.Elements())
                        Add(child, scope.Outer!, into);
                return;
            // A State is kept apart from the children, and only its attributes are read.
            case "State":
                Element state = Make(x, scope);
                into.States.Add(state);
                return;
        }
        if (s_kinds.Contains(kind))
        {
            Element element = Make(x, scope);
            foreach (XElement child in x.Elements())
                Add(child, scope, element);
            into.Children.Add(element);
            return;
        }
        AddPiece(x, kind, scope, into, isNumbered);
    }

    private void AddPiece(XElement x, string name, Scope scope, Element into, bool isNumbered)
    {
        if (library.Find(name) is not { } piece)
        {
            Report(scope, x, $"'{name}' is neither a file nor one of {string.Join(' ', s_kinds)}");
            return;
        }
        if (m_open.Contains(name))
        {
            Report(scope, x, $"{string.Join(" uses ", m_open)} uses {name}: a circle");
            return;
        }
        var values = new Dictionary<string, Written>();
        var rest = new List<(string name, Written value)>();
        foreach (XAttribute attribute in x.Attributes())
        {
            string key = attribute.Name.LocalName;
            if (s_own.Contains(key))
                continue;
            // Values are filled in the scope of the use, before the piece sees them, so the piece
            // never has to look outwards for names.
            Written value = Read(attribute, scope, x);
            // A numbered use picks its part now. Otherwise a parameter such as "red|blue" goes in
            // whole, and repeated elements inside the piece can pick from it by their own number.
            if (isNumbered)
                value = value with { Value = Pick(value.Value, scope.Number) };
            if (piece.Parameters.ContainsKey(key))
                values[key] = value;
            else
                rest.Add((key, value with { Value = Pick(value.Value, scope.Number) }));
        }
        if (LeadsBack(name, values, rest))
            rest.Add((OnEscape, new Written("yes", scope.File, LineOf(x))));
        if (OnlyShown(x, scope) is { } copies)
            rest.Add((Copies, copies));
        // In the game, children that are all Samples pass without a Slot, since they would be
        // dropped anyway.
        if (
            x.HasElements
            && !piece.Root.DescendantsAndSelf("Slot").Any()
            && x.Elements().Any(e => isPicture || e.Name.LocalName != "Sample")
        )
            Report(scope, x, $"{name} has no Slot for what stands inside");
        // An empty or "off" sample leaves the whole use out of the picture. This comes after the
        // checks, so their problems are reported all the same.
        if (isPicture && x.Attribute("sample") is { } sample && Pick(Fill(sample.Value, scope, x), scope.Number) is "" or "off")
            return;
        // Only the children added by this use get the remaining attributes; those before this
        // index belong to its neighbours.
        int before = into.Children.Count;
        m_open.Add(name);
        Add(piece.Root, new Scope(piece, values, scope.Number, x, scope), into);
        m_open.RemoveAt(m_open.Count - 1);
        for (int i = before; i < into.Children.Count; i++)
            foreach ((string key, Written value) in rest)
                Merge(into.Children[i], key, value);
    }

    /// <summary>A key with the back arrow, or with the X that closes a window, does what the back key of the keyboard does.</summary>
    private static bool LeadsBack(string name, Dictionary<string, Written> values, List<(string name, Written value)> rest)
    {
        // An m_click_on_escape written by hand wins. The glyph must have come as a parameter, the
        // click as an attribute that Key doesn't declare.
        if (name != "Key" || !values.TryGetValue("glyph", out Written glyph) || rest.Exists(static r => r.name == OnEscape))
            return false;
        string click = rest.Find(static r => r.name == "click").value.Value ?? "";
        // An X may also delete.
        return glyph.Value == "back" ? click.Length > 0 : glyph.Value == "close" && click.Contains("Close") && !values.ContainsKey("text");
    }

    /// <summary>Names, styles and classes of a use join those of the piece; everything else takes their place.</summary>
    private static void Merge(Element root, string key, Written value)
    {
        // The piece's words come first: "a" in the piece and "b" at the use give "a b". The place
        // becomes that of the use.
        if (key is "name" or "style" or "script" && root[key].Length > 0)
            value = value with { Value = root[key] + " " + value.Value };
        root.Attributes[key] = value;
    }

    private Element Make(XElement x, Scope scope)
    {
        var element = new Element(x.Name.LocalName, scope.File, LineOf(x));
        foreach (XAttribute attribute in x.Attributes())
        {
            string key = attribute.Name.LocalName;
            if (s_own.Contains(key))
                continue;
            Written value = Read(attribute, scope, x);
            element.Attributes[key] = value with { Value = Pick(value.Value, scope.Number) };
        }
        if (OnlyShown(x, scope) is { } copies)
            element.Attributes[Copies] = copies;
        return element;
    }

    /// <summary>
    /// Null in a picture or beside "times", where the copies are really made or the count is
    /// already given.
    /// </summary>
    private Written? OnlyShown(XElement x, Scope scope) =>
        !isPicture && x.Attribute("times") is null && x.Attribute(Copies) is { } copies
            ? new Written(copies.Value, scope.File, LineOf(x))
            : null;

    /// <summary>What came in by a parameter was written by who used the piece.</summary>
    private Written Read(XAttribute attribute, Scope scope, XElement at)
    {
        var written = new Written(Fill(attribute.Value, scope, at), scope.File, LineOf(at));
        // Problems then point at the use that gave the value. With several parameters in one text,
        // the last one that isn't empty decides.
        foreach (System.Text.RegularExpressions.Match match in ScreenLibrary.ParameterPattern().Matches(attribute.Value))
            if (scope.Values.TryGetValue(match.Groups[1].Value, out Written given) && given.Value.Length > 0)
                written = written with { File = given.File, Line = given.Line };
        return written;
    }

    private string Fill(string text, Scope scope, XElement at)
    {
        if (!text.Contains('{'))
            return text;
        // The order is: the number for "n", the value from the use, the fallback written in the
        // braces, the piece's own default. A value given as empty still counts as given. If
        // nothing is found, the use is reported and the text becomes empty; a file opened by
        // itself isn't reported.
        return ScreenLibrary
            .ParameterPattern()
            .Replace(text, match =>
            {
                string name = match.Groups[1].Value;
                if (name == "n")
                    return scope.Number.ToString(System.Globalization.CultureInfo.InvariantCulture);
                if (scope.Values.TryGetValue(name, out Written value))
                    return value.Value;
                if (!match.Groups[2].Success && scope.Source.Parameters.GetValueOrDefault(name) is { } usual)
                    return usual;
                if (!match.Groups[2].Success && scope.Outer is not null)
                    Report(scope.Outer, scope.Slot ?? at, $"{scope.Source.Name} needs a value for '{name}'");
                return match.Groups[2].Value;
            });
    }

    private static string Pick(string value, int number)
    {
        if (!value.Contains('|'))
            return value;
        // The parts repeat in turn: "a|b|c" with number 4 gives 4 % 3 = 1, so "b".
        string[] each = value.Split('|');
        return each[number % each.Length];
    }

    private static int LineOf(XElement x) => ((IXmlLineInfo)x).LineNumber;

    private void Report(Scope scope, XElement x, string message) => build.Problem(scope.File, LineOf(x), message);
}
