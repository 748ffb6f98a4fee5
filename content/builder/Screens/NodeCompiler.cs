/*
 * Walks an expanded element tree and builds the matching tree of nodes, either the real piece or,
 * with isPicture, a preview filled from samples. Compile starts the recursion in Make, which sums
 * an element's styles, derives its look from its parent's, places it, adds components and then
 * makes its children. Look, padding and kind of line pass downwards as arguments, while KeyTexts
 * carries graphics back up to the element whose states recolour them. Elements with animated
 * states gather in m_animated, and Compile gives them animators once the tree stands. Mistakes
 * that Report is told about go to the build as problems, and compiling goes on.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Type and colours as they run down the tree.</summary>
internal readonly record struct TextLook(
    string Font,
    float Size,
    float Line,
    bool IsCaps,
    Color Color,
    Color Second,
    bool IsOnTape = false
);

/// <summary>Graphics whose colour comes from the key around them, so that its states can change them.</summary>
internal sealed class KeyTexts
{
    /// <summary>
    /// Make fills this while it walks the children; isSecond tells that the graphic takes the
    /// second colour of the look instead of the first.
    /// </summary>
    public List<(NodeData node, bool isSecond)> Members { get; } = [];
}

/// <summary>Turns an element with all below it into nodes with their components.</summary>
internal sealed partial class NodeCompiler(
    PieceBuild build,
    StyleBook styles,
    MotionBook motions,
    SpriteNames sprites,
    TextBook texts,
    string path,
    bool isPicture
)
{
    /// <summary>
    /// AddNotes records these attributes only when they hold text, unlike those starting with "m_",
    /// which it records even when empty.
    /// </summary>
    private static readonly HashSet<string> s_events = ["click", "press", "release", "hold", "flick", "change", "submit", "escape"];
    /// <summary>
    /// Filled after an element's children are made, so inner elements come before outer ones. The
    /// order decides the asset names that Compile gives out.
    /// </summary>
    private readonly List<(NodeData node, Element element)> m_animated = [];

    /// <summary>
    /// How the parent arranges an element, which decides in Place between layout sizes and anchors.
    /// </summary>
    private enum Line
    {
        /// <summary>
        /// The parent arranges nothing: the element is anchored by its edges, within the parent's
        /// padding.
        /// </summary>
        None,
        Row,
        Column,
        Grid,
        /// <summary>
        /// The topmost element: it gets anchors, and its width and height also go into a
        /// LayoutElement.
        /// </summary>
        Root,
    }

    /// <summary>
    /// Call this once per instance: m_animated is not cleared, so a second call would compile the
    /// earlier elements again.
    /// </summary>
    public NodeData Compile(Element root)
    {
        var plain = new TextLook("Medium", 32, 46, IsCaps: false, Color.White, Color.White);
        // Code puts widgets onto plates; a scene stands on the mat.
        if (
            !isPicture
            && root.Kind != "Scene"
            && styles.TryColor("ink", own: null, out Color ink)
            && styles.TryColor("ink-2", own: null, out Color second)
        )
            plain = plain with { Color = ink, Second = second };
        // Make gives null for a root that is hidden in a picture; an empty node then stands in, so
        // that callers always get a tree.
        NodeData node = Make(root, Line.Root, Vector4.Zero, plain) ?? new NodeData { Name = root.Kind, Rect = new RectData() };
        var states = new StateCompiler(build, motions);
        for (int i = 0; i < m_animated.Count && !isPicture; i++)
        {
            // The first name has no number: three animated elements give "path.states",
            // "path.states1" and "path.states2".
            string name = $"{path}.states{(i == 0 ? "" : i)}";
            build.BuiltIn(name, states.Compile(m_animated[i].element, m_animated[i].node));
            m_animated[i].node.Add("Animator").With("m_controller", new AssetRef(name));
        }
        return node;
    }

    private NodeData? Make(Element e, Line parent, Vector4 parentPadding, TextLook look, KeyTexts? key = null)
    {
        StyleSum sum = StyleOf(e);
        // The element's own attribute beats the one from its styles; where neither has it the
        // result is empty, never null.
        string Get(string name) => e.Has(name) ? e[name] : sum.Attributes.GetValueOrDefault(name, "");
        bool active = Get("active") != "no";
        if (isPicture && e.Has("sample"))
        {
            // A Label, Image or View shows unless its sample is "off"; other kinds show if the
            // sample holds, or if it is empty and they are active anyway.
            bool shows = e.Kind is "Label" or "Image" or "View"
                ? e["sample"] != "off"
                : Element.Holds(e["sample"]) || e["sample"].Length == 0 && active;
            // A sample with text can reveal an inactive element: a Label with active="no" and
            // sample="Hello" shows, but with an empty sample it stays hidden.
            active = shows && (active || e["sample"].Length > 0);
        }
        // A hidden element drops out of the picture with all below it. The real piece keeps it as
        // an inactive node, since code may switch it on.
        if (isPicture && !active)
            return null;

        CheckAttributes(e);
        string[] names = e["name"].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var node = new NodeData { Name = names.Length > 0 ? names[0] : e.Kind, IsActive = active };
        if (e.Kind == "Node")
            return MakeInSpace(e, node, look);
        AddNotes(e, node, names);

        // From here on look is the element's own, and it is what the children inherit.
        look = LookOf(e, sum, look, out bool hasColor, out bool isSecond);
        Place(e, node, parent, parentPadding, Get);
        if (e.Kind == "Scene")
            AddScene(e, node);
        foreach (string script in e["script"].Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (!isPicture)
                node.Add(script);

        // An element with states opens a new collection for its descendants, so each graphic
        // reports to the nearest such element above it. The element itself still reports to the
        // outer one, through key.
        KeyTexts? textsBelow = HasStates(sum) ? new KeyTexts() : key;
        // A picture can't change states, so the named one is applied to sum first; the look is
        // then read again, and AddSurface below gets the changed sum.
        if (isPicture && Get("state") is { Length: > 0 } fixedState && ApplyState(sum, fixedState))
            look = LookOf(e, sum, look, out _, out _);
        if (e.Has("color") && e.Kind != "Label")
            look = look with { IsOnTape = false }; // it brings its own ground
        // Layers give the element a ground of its own, so IsOnTape is set anew, to true or false.
        // Without layers it is inherited.
        if (sum.Layers.Count > 0 && e.Kind != "Image")
        {
            look = look with
            {
                IsOnTape =
                    sum.Attributes.GetValueOrDefault("face") == "tape"
                    && sum.Layers.Exists(l => ((string?)l.Attribute("sprite"))?.StartsWith("slice/tape", StringComparison.Ordinal) == true),
            };
            AddSurface(e, node, sum);
        }
        Vector4 padding = PaddingOf(e, Get("padding"));
        // Every other kind gives None, so its children are placed by edges within its padding.
        Line line = e.Kind switch
        {
            "Row" => Line.Row,
            "Column" => Line.Column,
            "Grid" => Line.Grid,
            _ => Line.None,
        };
        switch (e.Kind)
        {
            case "Row" or "Column" or "Grid":
                AddGroup(e, node, line, padding, Get);
                break;
            case "Label":
                AddLabel(e, node, look, padding, Get);
                break;
            case "Image":
                AddImage(e, node, sum, look);
                break;
            case "View":
                AddView(e, node);
                break;
            case "Space":
                // Takes up the free room along the parent's direction: width in a Row, height
                // elsewhere. The -1 leaves the other axis unset.
                node.Add("LayoutElement").With("Flexible", parent == Line.Row ? new Vector2(1, -1) : new Vector2(-1, 1));
                break;
        }
        // Only graphics without a fixed colour follow the key. A Label with color="color2" counts
        // as one of them, because LookOf then leaves hasColor false.
        if (e.Kind == "Label" && !hasColor || e.Kind == "Image" && !e.Has("color"))
            key?.Members.Add((node, isSecond));
        // Must come after the surface and the content are added, because it looks at the node's
        // components so far and adds a TouchArea only if no graphic is among them.
        if (e.Is("touch") && !node.Components.Exists(c => c.Type is "Image" or "Label" or "RawImage"))
            node.Add("TouchArea");
        if (e.Is("clip"))
        {
            ComponentData clip = node.Add("Clip");
            if (e.Has("round"))
                clip.With("Round", Places.Number(e["round"])).With("Cut", e.Has("cut") ? Places.Number(e["cut"]) : 0f);
        }
        if (e.Is("bleed"))
            node.Add("Bleed");
        if (Get("alpha").Length > 0)
            node.Add("CanvasGroup").With("m_alpha", Places.Number(Get("alpha")));

        if (e.Kind == "Scroll")
            AddScroll(e, node, padding, look, textsBelow);
        else if (e.Kind == "Input")
            AddInput(e, node, sum, look, padding);
        else
            foreach (Element child in e.Children)
                if (Make(child, line, padding, look, textsBelow) is { } made)
                    node.Children.Add(made);
        if (e.Kind == "Slider")
            AddSlider(e, node);
        // Must follow the children, which fill textsBelow. It can't be null here: outside a
        // picture sum has not been changed by ApplyState, and the same test created it above.
        if (HasStates(sum) && !isPicture)
            AddLooks(e, node, sum, textsBelow!, look);
        if (e.States.Count > 0)
            m_animated.Add((node, e));
        return node;
    }

    private StyleSum StyleOf(Element e)
    {
        var sum = new StyleSum();
        foreach (string name in e["style"].Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (!styles.Exists(name))
                Report(e, "style", $"unknown style '{name}'");
            styles.Apply(name, sum);
        }
        return sum;
    }

    /// <summary>
    /// Overrides only what the element or its styles mention and keeps the rest of the inherited
    /// look. Font and size come from styles alone; caps and colours may also stand on the element.
    /// </summary>
    private TextLook LookOf(Element e, StyleSum sum, TextLook look, out bool hasColor, out bool isSecond)
    {
        TextLook above = look;
        string font = sum.Attributes.GetValueOrDefault("font", ""),
            size = sum.Attributes.GetValueOrDefault("size", "");
        if (font.Length > 0)
            look = look with { Font = font };
        if (size.Length > 0 && size.Split('/') is [var type, var distance])
            look = look with { Size = Places.Number(type), Line = Places.Number(distance) };
        string caps = e.Has("caps") ? e["caps"] : sum.Attributes.GetValueOrDefault("caps", "");
        if (caps.Length > 0)
            look = look with { IsCaps = caps == "yes" };
        // An Image's own colour is left out here, so that it doesn't run down to its children.
        string first = e.Has("color") && e.Kind != "Image" ? e["color"] : sum.Attributes.GetValueOrDefault("color", "");
        string second = e.Has("color2") ? e["color2"] : sum.Attributes.GetValueOrDefault("color2", "");
        isSecond = first == "color2";
        hasColor = first.Length > 0 && !isSecond;
        // "color2" means the second colour of the look handed in, even if this element sets a new
        // second colour just below.
        if (isSecond)
            look = look with { Color = above.Second };
        else if (first.Length > 0)
            look = look with { Color = ColorOf(e, "color", first, sum) };
        if (second.Length > 0)
            look = look with { Second = ColorOf(e, "color2", second, sum) };
        return look;
    }

    private Color ColorOf(Element e, string attribute, string text, StyleSum? sum = null)
    {
        if (!styles.TryColor(text, sum?.Attributes, out Color color))
            Report(e, attribute, $"unknown colour '{text}'");
        // Compares with the element's own attribute, so a number that came from a style is not
        // reported.
        if (text.Contains('#') && e[attribute] == text)
            Report(e, attribute, "a colour by number belongs into the styles");
        return color;
    }

    /// <summary>
    /// Sets scale, rotation, layout wishes and rect. Children of a Row, Column or Grid are left to
    /// the group unless they name an edge, which takes them out of the line and back to anchors.
    /// </summary>
    private void Place(Element e, NodeData node, Line parent, Vector4 padding, Func<string, string> get)
    {
        string left = get("left"),
            right = get("right"),
            top = get("top"),
            bottom = get("bottom"),
            width = get("width"),
            height = get("height");
        bool hasEdge = left.Length + right.Length + top.Length + bottom.Length > 0,
            inLine = parent is Line.Row or Line.Column or Line.Grid && !hasEdge;
        // The | binds before the &&: the width goes if at least one of the two edges comes from a
        // style. Places.Along ignores a size between two edges anyway, but a root would still pass
        // it on as Preferred.
        if (left.Length > 0 && right.Length > 0 && width.Length > 0 && !e.Has("left") | !e.Has("right"))
            width = "";
        if (left.Length > 0 && right.Length > 0 && e.Has("width"))
            Report(e, "width", "left, right and width can't all be kept");
        if (top.Length > 0 && bottom.Length > 0 && e.Has("height"))
            Report(e, "height", "top, bottom and height can't all be kept");
        float scale = e.Has("scale") ? Places.Number(e["scale"]) : 1;
        if (scale != 1)
            node.Scale = new Vector3(scale, scale, 1);
        if (e.Kind != "Image" && e.Has("turn"))
            node.Rotation = Rotations.FromAngles(new Vector3(0, 0, Places.Number(e["turn"])));

        var element = new LayoutWishes();
        if (inLine || parent == Line.Root)
        {
            // A plain number becomes Preferred and a percentage Share, so "50%" gives 0.5. "fit"
            // or nothing leaves both at -1.
            if (Places.IsNumber(width))
                element.Preferred.X = Places.Number(width);
            if (Places.IsNumber(height))
                element.Preferred.Y = Places.Number(height);
            if (Places.IsShare(width))
                element.Share.X = Places.Share(width);
            if (Places.IsShare(height))
                element.Share.Y = Places.Share(height);
        }
        if (e.Has("grow"))
        {
            if (parent is not (Line.Row or Line.Column or Line.Root) || hasEdge)
                Report(e, "grow", "grow counts only in a Row or Column");
            else if (parent == Line.Column)
                element.Flexible.Y = Places.Number(e["grow"]);
            else
                element.Flexible.X = Places.Number(e["grow"]);
        }
        if (get("maxheight").Length > 0)
            element.Maximum.Y = Places.Number(get("maxheight"));
        if (get("maxwidth").Length > 0)
            element.Maximum.X = Places.Number(get("maxwidth"));
        element.Scale = scale;
        element.IsOutside = hasEdge && parent is Line.Row or Line.Column or Line.Grid && hasEdge;
        // Make gives a Space its LayoutElement later, so adding one here could leave it with two.
        if (e.Kind != "Space")
            element.AddTo(node);

        // The group moves the element, so it only needs a corner to start from. An unset size of
        // -1 becomes 0: width 200 without a height gives (200, 0).
        if (inLine)
        {
            node.Rect = new RectData
            {
                AnchorMin = new Vector2(0, 1),
                AnchorMax = new Vector2(0, 1),
                Size = Vector2.Max(element.Preferred, Vector2.Zero),
            };
            return;
        }
        // Padding is ordered top, right, bottom, left. "10 20" lets a child that says nothing
        // begin 20 from the left and right and 10 from the top and bottom. Groups are given their
        // padding in AddGroup instead.
        Vector4 fill = parent is Line.None ? padding : Vector4.Zero;
        Places.Axis x = Places.Along(left, right, width, fill.W, fill.Y),
            y = Places.Along(bottom, top, height, fill.Z, fill.X);
        // With a share as its left or bottom edge the element hangs by that edge: left="25%" and
        // width="100" give both anchors 0.25 and position 0.
        node.Rect = Places.Rect(x, y, new Vector2(Places.IsShare(left) ? 0 : 0.5f, Places.IsShare(bottom) ? 0 : 0.5f));
        if (x.Fits || y.Fits)
            node.Add("SizeFitter").With("FitsWidth", x.Fits).With("FitsHeight", y.Fits);
    }

    /// <summary>
    /// A picture gets a single note with its source place; the real piece gets one for each script,
    /// "m_" name, copy count or event to be looked at later.
    /// </summary>
    private void AddNotes(Element e, NodeData node, string[] names)
    {
        if (isPicture)
        {
            string use =
                e["style"].Split(' ').Contains("primary") ? "primary"
                : e.Has("click") || e["script"].Contains("ButtonEx", StringComparison.Ordinal) ? "key"
                : "";
            // For those who check the picture: where it was written, outside the piece if its user had a say.
            Written byUser = e.Attributes.Values.FirstOrDefault(w => w.File.Length > 0 && w.File != e.File);
            node.Notes.Add(new SceneNote("at", use, byUser.File is { Length: > 0 } ? byUser.Place : $"{e.File}:{e.Line}"));
            return;
        }
        if (e.Has("script"))
            node.Notes.Add(new SceneNote("script", e["script"], e.Attributes["script"].Place));
        foreach (string name in names)
            if (name.StartsWith("m_", StringComparison.Ordinal))
                node.Notes.Add(new SceneNote("name", name, e.Attributes["name"].Place));
        if (names.Length > 0 && e.Has(Expander.Copies))
            node.Notes.Add(new SceneNote(Expander.Copies, e[Expander.Copies], e.Attributes[Expander.Copies].Place));
        foreach ((string name, Written value) in e.Attributes)
            if (name.StartsWith("m_", StringComparison.Ordinal) || s_events.Contains(name) && value.Value.Length > 0)
                node.Notes.Add(new SceneNote(name, value.Value, value.Place));
    }

    /// <summary>
    /// Must run after Place, whose rect it replaces with the full canvas size.
    /// </summary>
    private void AddScene(Element e, NodeData node)
    {
        node.Name = e["id"];
        node.Rect = new RectData { Size = new Vector2(1080, 1920) };
        node.Tag = "SceneObject";
        node.Add("Canvas");
        if (isPicture)
            return;
        ComponentData scene = node.Add("SceneObject");
        if (e.Has("facades"))
            scene.With("m_facades", e["facades"]);
    }

    private Vector4 PaddingOf(Element e, string text)
    {
        try
        {
            // Throws on text such as "1 2 3" or on a word; that becomes a reported problem and
            // zero padding, so the rest still compiles.
            return Places.Padding(text);
        }
        catch (FormatException problem)
        {
            Report(e, "padding", problem.Message);
            return Vector4.Zero;
        }
    }

    private void Report(Element e, string attribute, string message)
    {
        // An attribute that came from a style isn't on the element, so the problem then points at
        // the element's own line.
        Written at = e.Attributes.TryGetValue(attribute, out Written written) ? written : new Written(Value: "", e.File, e.Line);
        build.Problem(at.File, at.Line, message);
    }
}

/// <summary>Collects what a LayoutElement must say, if anything.</summary>
internal struct LayoutWishes()
{
    /// <summary>
    /// In these four, -1 marks an axis as unset, because 0 is a real wish. Create the struct with
    /// new(): default would skip these values and leave zeros.
    /// </summary>
    public Vector2 Preferred = new(-1),
        Share = new(-1),
        Flexible = new(-1),
        Maximum = new(-1);
    public float Scale = 1;
    public bool IsOutside;

    public readonly void AddTo(NodeData node)
    {
        // Share, Flexible and Maximum are compared with Preferred, which at that point is known to
        // be -1.
        if (Preferred == new Vector2(-1) && Share == Preferred && Flexible == Preferred && Maximum == Preferred && Scale == 1 && !IsOutside)
            return;
        ComponentData made = node.Add("LayoutElement");
        if (Preferred != new Vector2(-1))
            made.With("Preferred", Preferred);
        if (Share != new Vector2(-1))
            made.With("Share", Share);
        if (Flexible != new Vector2(-1))
            made.With("Flexible", Flexible);
        if (Maximum != new Vector2(-1))
            made.With("Maximum", Maximum);
        if (Scale != 1)
            made.With("Scale", Scale);
        if (IsOutside)
            made.With("IsOutside", true);
    }
}
