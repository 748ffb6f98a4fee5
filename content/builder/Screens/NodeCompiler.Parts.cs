/*
 * Adds the engine's components for each kind of element to its node: layouts, labels, images,
 * views, scrolls, sliders, input fields and the looks of states. Methods with children go back
 * through Make, which may answer null for a child that yields no node. In a picture, samples take
 * the place of what the game fills in, and the parts that only work in play are mostly left out.
 * Components point at other nodes by NodeLink; NodeLinks replaces these with numbers once the tree
 * is complete.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

internal sealed partial class NodeCompiler
{
    /// <summary>
    /// The order counts: AddLooks writes the looks in it.
    /// </summary>
    private static readonly string[] s_states = ["pressed", "disabled", "focused", "main"];

    /// <summary>A look may be of two states.</summary>
    private static readonly string[] s_looks = [.. s_states, "main pressed"];

    /// <summary>
    /// An unknown word falls back to the given default without a report.
    /// </summary>
    private static LineAlign AlignOf(string text, LineAlign otherwise) =>
        text switch
        {
            "" => otherwise,
            "top" or "left" or "start" => LineAlign.Start,
            "bottom" or "right" or "end" => LineAlign.End,
            "center" => LineAlign.Center,
            "fill" => LineAlign.Fill,
            "baseline" => LineAlign.Baseline,
            _ => otherwise,
        };

    private static void AddGroup(Element e, NodeData node, Line line, Vector4 padding, Func<string, string> get)
    {
        float gap = get("gap").Length > 0 ? Places.Number(get("gap")) : 0;
        // The component's type is made from the kind, so Row gives "RowLayout". Only kinds for
        // which the engine has such a layout may come here.
        ComponentData group = node.Add(e.Kind + "Layout");
        if (padding != Vector4.Zero)
            group.With("Padding", padding);
        if (gap != 0)
            group.With("Spacing", new Vector2(gap));
        // Without "align" a column stretches its children across, while rows and grids centre
        // them.
        group.With("Align", (int)AlignOf(get("align"), line == Line.Column ? LineAlign.Fill : LineAlign.Center));
        if (get("pack").Length > 0)
            group.With("Pack", (int)AlignOf(get("pack"), LineAlign.Start));
        if (line != Line.Grid)
            return;
        // The cell size needs exactly two numbers, as in "120 80"; anything else gives zero. A
        // grid without "columns" has one.
        float[] cell = [.. get("cell").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Places.Number)];
        group
            .With("Columns", get("columns").Length > 0 ? (int)Places.Number(get("columns")) : 1)
            .With("CellSize", cell.Length == 2 ? new Vector2(cell[0], cell[1]) : Vector2.Zero);
    }

    private void AddLabel(Element e, NodeData node, TextLook look, Vector4 padding, Func<string, string> get)
    {
        // The sample takes the text's place only in a picture. The check below looks at the
        // written text, as that is what the game gets.
        string text = isPicture && e["sample"] is { Length: > 0 } sample ? sample : e["text"];
        if (!isPicture && !texts.IsAllowed(e["text"]))
            Report(e, "text", $"'{e["text"]}' must stand in the text table");
        // A picture shows the words themselves, while the game keeps the id. An id without a text
        // is shown as it stands.
        if (isPicture)
            text = texts.Find(text);
        ComponentData label = node.Add("Label")
            .With("m_text", text)
            .With("m_font", look.Font)
            .With("m_size", look.Size)
            .With("m_line_height", look.Line)
            .With("m_color", look.Color)
            .With("m_max_lines", get("lines").Length > 0 ? (int)Places.Number(get("lines")) : 1)
            .With("m_smallest", 0.85f);
        if (look.IsCaps)
            label.With("m_is_caps", true);
        if (padding != Vector4.Zero)
            label.With("m_padding", padding);
        // Left out, the field isn't written at all; any word other than "center" and "right" means
        // left.
        if (get("align") is { Length: > 0 } align)
            label.With(
                "m_align",
                (int)(
                    align switch
                    {
                        "center" => TextAlign.Center,
                        "right" => TextAlign.Right,
                        _ => TextAlign.Left,
                    }
                )
            );
        if (get("pack") is { Length: > 0 } pack)
            label.With(
                "m_vertical",
                (int)(
                    pack switch
                    {
                        "top" => TextVertical.Top,
                        "bottom" => TextVertical.Bottom,
                        _ => TextVertical.Middle,
                    }
                )
            );
        if (e.Is("plain"))
            label.With("m_is_plain", true);
        if (get("shadow").Length > 0)
            label.With("m_shadow", ColorOf(e, "shadow", get("shadow")));
        // A label lets touches through unless it asks for them or has an event of its own.
        label.With("m_takes_touches", e.Is("touch") || HasEvent(e));
        // All three channels must be above 0.8 to count as white, so a strong yellow with little
        // blue passes.
        if (look.IsOnTape && look.Color is { R: > 0.8f, G: > 0.8f, B: > 0.8f })
            Report(e, "style", "white text on tape can't be read");
        // Exactly 24 passes. A style with "tiny" in its name allows smaller text.
        if (look.Size < 24 && !e["style"].Contains("tiny"))
            Report(e, "style", "a text under 24 can't be read");
    }

    private void AddImage(Element e, NodeData node, StyleSum sum, TextLook look)
    {
        // The sample "on" only says that the element is shown, so the written sprite stays.
        string sprite = isPicture && e["sample"] is { Length: > 0 } sample and not "on" ? sample : e["sprite"];
        // After the report the image goes on without a sprite, so later problems are found in the
        // same build.
        if (sprite.Length > 0 && !sprites.Exists(sprite))
        {
            Report(e, e.Has("sample") ? "sample" : "sprite", $"there is no sprite '{sprite}'");
            sprite = "";
        }
        ComponentData image = node.Add("Image");
        if (sprite.Length > 0)
            image.With("m_sprite", new AssetRef(sprite));
        // White counts as the default and isn't written, even when it was asked for.
        Color color = e.Has("color") ? ColorOf(e, "color", e["color"], sum) : Color.White;
        if (color != Color.White)
            image.With("m_color", color);
        // Without a colour of its own the image gets the text colour for glyphs, so an icon can
        // follow the text beside it.
        if (!e.Has("color"))
            image.With("m_glyph_color", look.Color);
        if (e.Has("to"))
            image.With("m_has_gradient", true).With("m_to", ColorOf(e, "to", e["to"], sum));
        foreach (string name in (string[])["round", "line", "turn"])
            if (e.Has(name))
                image.With("m_" + name, Places.Number(e[name]));
        if (e.Has("fill"))
            image.With("m_fill_mode", (int)FillMode.Horizontal).With("m_fill_amount", Places.Number(e["fill"]));
        if (e.Has("sweep"))
            image.With("m_fill_mode", (int)FillMode.Radial).With("m_fill_amount", Places.Number(e["sweep"]));
        // Case doesn't matter, but a word that ImageFit doesn't have throws instead of being
        // reported.
        if (e.Has("fit"))
            image.With("m_fit", (int)Enum.Parse<ImageFit>(e["fit"], true));
        if (e.Is("tile"))
            image.With("m_is_tiled", true);
        if (e["flip"] == "y")
            image.With("m_is_flipped", true);
        if (sum.Layers.Count > 0)
            image.With("m_surface", Shapes(e).Compile(sum));
        // With neither colour, gradient nor rounding there is nothing to paint but the sprite, so
        // the image is marked as empty while it has none.
        if (!e.Has("color") && !e.Has("to") && !e.Has("round"))
            image.With("m_is_empty_without_sprite", true);
        image.With("m_takes_touches", e.Is("touch") || HasEvent(e));
    }

    private static bool HasEvent(Element e) => s_events.Any(e.Has);

    /// <summary>
    /// What the shape compiler complains about is reported at the element's "style".
    /// </summary>
    private ShapeCompiler Shapes(Element e) => new(styles, message => Report(e, "style", message));

    /// <summary>
    /// Unlike labels and images, a surface takes touches by default. Only touch="no" lets them
    /// through, and an event overrules even that.
    /// </summary>
    private void AddSurface(Element e, NodeData node, StyleSum sum) =>
        node.Add("Image")
            .With("m_is_surface", true)
            .With("m_surface", Shapes(e).Compile(sum))
            .With("m_takes_touches", e["touch"] != "no" || HasEvent(e));

    private void AddView(Element e, NodeData node)
    {
        ComponentData view = node.Add("RawImage").With("m_takes_touches", e.Is("touch") || HasEvent(e));
        if (e["fit"] == "cover")
            view.With("m_covers", true);
        // The game reads the sprite, a picture only the sample; without a sample the view stays
        // empty there.
        string picture = isPicture ? e["sample"] : e["sprite"];
        if (picture.Length > 0 && !sprites.Exists(picture))
            Report(e, "sample", $"there is no picture '{picture}'");
        else if (picture.Length > 0)
            view.With("m_texture", new AssetRef(picture));
    }

    /// <summary>Things with an edge stand still; the first other child is what moves.</summary>
    private void AddScroll(Element e, NodeData node, Vector4 padding, TextLook look, KeyTexts? key)
    {
        // An Image already there does for touches. So the node's image or surface must be added
        // before this call, or a needless TouchArea comes with it.
        if (!node.Components.Exists(c => c.Type is "Image" or "TouchArea"))
            node.Add("TouchArea");
        bool across = e["way"] == "across";
        // The margin of 40 lies on the axis that doesn't scroll.
        node.Add("Clip").With("Margin", across ? new Vector2(0, 40) : new Vector2(40, 0));
        ComponentData scroll = node.Add("ScrollView");
        if (across)
            scroll.With("IsHorizontal", true).With("IsVertical", false);
        bool hasContent = false;
        foreach (Element child in e.Children)
        {
            // A child pinned to any side keeps its place, like a scroll bar, and can't become the
            // content.
            bool stands = child.Has("left") || child.Has("right") || child.Has("top") || child.Has("bottom");
            if (Make(child, Line.None, padding, look, key) is not { } made)
                continue;
            node.Children.Add(made);
            if (!stands && !hasContent)
            {
                hasContent = true;
                scroll.With("Content", new NodeLink(made));
                // Any fitter that Make added goes first, so that just one remains, fitting only
                // along the way of scrolling.
                made.Components.RemoveAll(c => c.Type == "SizeFitter");
                made.Add("SizeFitter").With("FitsWidth", across).With("FitsHeight", !across);
                // Along the scroll the content starts at the left or top edge and grows with what
                // it holds; across it fills the view less the padding. In the padding X and Z
                // belong to the vertical axis, W and Y to the horizontal one.
                made.Rect = across
                    ? Places.Rect(
                        new Places.Axis(AnchorLow: 0, AnchorHigh: 0, Low: 0, High: 0, Fits: true),
                        new Places.Axis(0, 1, padding.Z, -padding.X),
                        new Vector2(0, 1)
                    )
                    : Places.Rect(
                        new Places.Axis(0, 1, padding.W, -padding.Y),
                        new Places.Axis(1, 1, Low: 0, High: 0, Fits: true),
                        new Vector2(0, 1)
                    );
                // The fitted vertical axis has no room for padding, so the column takes it over.
                // Padding (10, 20, 30, 40) puts 40 and 20 into the rect and leaves (10, 0, 30, 0)
                // for the column, in place of any padding it had.
                if (made.Components.Find(c => c.Type == "ColumnLayout") is { } column && !across && (padding.X != 0 || padding.Z != 0))
                {
                    column.Fields.RemoveAll(f => f.name == "Padding");
                    column.With("Padding", new Vector4(padding.X, 0, padding.Z, 0));
                }
            }
            if (Find(made, "thumb") is { } thumb && !isPicture)
                scroll.With("Thumb", new NodeLink(thumb));
        }
    }

    private void AddSlider(Element e, NodeData node)
    {
        if (isPicture)
            return;
        // A Slider that the node already has is filled in rather than doubled.
        ComponentData slider = node.Components.Find(c => c.Type == "Slider") ?? node.Add("Slider");
        if (!node.Components.Exists(c => c.Type is "Image" or "TouchArea"))
            node.Add("TouchArea");
        // Thumb and bar are found by name at any depth, so the children must be on the node before
        // this runs.
        if (Find(node, "thumb") is { } thumb)
            slider.With("Thumb", new NodeLink(thumb));
        if (Find(node, "bar") is { } bar)
            slider.With("Bar", new NodeLink(bar));
        if (e.Has("min"))
            slider.With("Minimum", Places.Number(e["min"]));
        if (e.Has("max"))
            slider.With("Maximum", Places.Number(e["max"]));
        if (e.Is("whole"))
            slider.With("HasWholeNumbers", true);
    }

    /// <summary>The written text, and the hint that stands there while nothing is written.</summary>
    private void AddInput(Element e, NodeData node, StyleSum sum, TextLook look, Vector4 padding)
    {
        // Text and hint both fill the node less its padding, so they lie exactly over each other.
        RectData place = Places.Rect(
            new Places.Axis(0, 1, padding.W, -padding.Y),
            new Places.Axis(0, 1, padding.Z, -padding.X),
            new Vector2(0.5f)
        );
        // "lines" left out or "1" means a single line; any other value makes the field multi-line,
        // whatever the number.
        bool many = e["lines"].Length > 0 && e["lines"] != "1";
        // In the game the text starts empty and the hint keeps its id. A picture shows the sample
        // as if typed, and both are looked up in the texts.
        NodeData text = Written("text", isPicture ? texts.Find(e["sample"]) : "", look.Color),
            hint = Written("hint", isPicture ? texts.Find(e["text"]) : e["text"], look.Second);
        node.Children.AddRange([text, hint]);
        if (isPicture)
        {
            // A typed text hides the hint, as it would in play.
            if (e["sample"].Length > 0)
                node.Children.Remove(hint);
            foreach (Element child in e.Children)
                if (Make(child, Line.None, padding, look) is { } shown)
                    node.Children.Add(shown);
            return;
        }
        ComponentData field = node.Add("InputField")
            .With("Label", new NodeLink(text))
            .With("Placeholder", new NodeLink(hint))
            .With("IsMultiLine", many);
        if (e.Has("max"))
            field.With("MaxLength", (int)Places.Number(e["max"]));
        if (e.Has("kind"))
            field.With("Kind", (int)Enum.Parse<InputKind>(e["kind"], true));
        if (sum.Attributes.TryGetValue("caret", out string? caret))
            field.With("CaretColor", ColorOf(e, "style", caret, sum));
        foreach (Element child in e.Children)
            if (Make(child, Line.None, padding, look) is { } made)
            {
                // A direct child named "count" becomes the field's counter; one that lies deeper
                // isn't found.
                node.Children.Add(made);
                if (made.Name == "count")
                    field.With("Counter", new NodeLink(made));
            }

        // Each call makes its own RectData from the shared place, so moving one of the two nodes
        // leaves the other alone.
        NodeData Written(string name, string value, Color color)
        {
            var made = new NodeData
            {
                Name = name,
                Rect = new RectData
                {
                    AnchorMin = place.AnchorMin,
                    AnchorMax = place.AnchorMax,
                    Pivot = place.Pivot,
                    Position = place.Position,
                    Size = place.Size,
                },
            };
            made.Add("Label")
                .With("m_text", value)
                .With("m_font", look.Font)
                .With("m_size", look.Size)
                .With("m_line_height", look.Line)
                .With("m_color", color)
                .With("m_max_lines", many ? 0 : 1)
                .With("m_vertical", (int)(many ? TextVertical.Top : TextVertical.Middle))
                .With("m_takes_touches", false);
            return made;
        }
    }

    /// <summary>
    /// One style with one state is enough. "main pressed" needs no check of its own, as it is put
    /// together from two of these states.
    /// </summary>
    private bool HasStates(StyleSum sum) => sum.Names.Exists(n => s_states.Any(s => styles.Exists($"{n}:{s}")));

    private bool ApplyState(StyleSum sum, string state)
    {
        bool found = false;
        // The loop runs over a copy of the names, so it holds even if Apply changes the list.
        // Later styles go over earlier ones.
        foreach (string name in sum.Names.ToArray())
            if (styles.Exists($"{name}:{state}"))
            {
                styles.Apply($"{name}:{state}", sum);
                found = true;
            }
        return found;
    }

    private void AddLooks(Element e, NodeData node, StyleSum sum, KeyTexts members, TextLook look)
    {
        var looks = new List<object?>();
        foreach (string state in s_looks)
        {
            // Every look starts from a fresh copy of the resting style, so one state can't leak
            // into the next.
            StyleSum changed = sum.Copy();
            // The parts are applied in order, so in "main pressed" the pressed values win over
            // those of main. If any part has no style, the look is left out.
            if (!Array.TrueForAll(state.Split(' '), part => ApplyState(changed, part)))
                continue;
            var fields = new List<(string, object?)> { ("Name", state), ("Surface", Shapes(e).Compile(changed)) };
            // Padding is written only when the state changes it, and a padding on the element
            // itself beats the state's.
            if (changed.Attributes.GetValueOrDefault("padding") != sum.Attributes.GetValueOrDefault("padding") && !e.Has("padding"))
                fields.AddRange([("HasPadding", true), ("Padding", PaddingOf(e, changed.Attributes["padding"]))]);
            if (new[] { "color", "color2" }.Any(n => changed.Attributes.GetValueOrDefault(n) != sum.Attributes.GetValueOrDefault(n)))
            {
                TextLook then = LookOf(e, changed, look, out _, out _);
                // One colour for each member, in the same order as "Texts" below. The two lists
                // are matched by position and must change together.
                fields.Add(("TextColors", members.Members.Select(m => (object?)(m.isSecond ? then.Second : then.Color)).ToArray()));
            }
            looks.Add(new StructData(fields));
        }
        ComponentData made = node.Add("StateLook")
            .With("Looks", looks.ToArray())
            .With("Texts", members.Members.Select(m => (object?)new NodeLink(m.node)).ToArray());
        if (e.Has("state"))
            made.With("m_state", e["state"]);
    }

    /// <summary>
    /// Nodes in space have position, rotation and scale instead of a rect, and pass no padding on
    /// to their children.
    /// </summary>
    private NodeData MakeInSpace(Element e, NodeData node, TextLook look)
    {
        if (e.Has("at"))
            node.Position = Vector(e["at"]);
        if (e.Has("turn"))
            node.Rotation = Rotations.FromAngles(Vector(e["turn"]));
        if (e.Has("scale"))
            node.Scale = Vector(e["scale"]);
        AddNotes(e, node, e["name"].Split(' ', StringSplitOptions.RemoveEmptyEntries));
        foreach (string script in e["script"].Split(' ', StringSplitOptions.RemoveEmptyEntries))
            node.Add(script);
        foreach (Element child in e.Children)
            if (Make(child, Line.None, Vector4.Zero, look) is { } made)
                node.Children.Add(made);
        // Kept for later, when the states are turned into animation; a node without states isn't
        // listed.
        if (e.States.Count > 0)
            m_animated.Add((node, e));
        return node;

        static Vector3 Vector(string text)
        {
            float[] n = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Places.Number)];
            // One number holds for all three axes, so "2" is (2, 2, 2). Otherwise three are
            // needed, and two would throw.
            return n.Length == 1 ? new Vector3(n[0]) : new Vector3(n[0], n[1], n[2]);
        }
    }

    /// <summary>
    /// Looks at the node itself first, then depth first through the children, so the first match in
    /// tree order wins. The whole name must be equal.
    /// </summary>
    private static NodeData? Find(NodeData node, string name)
    {
        if (node.Name == name)
            return node;
        foreach (NodeData child in node.Children)
            if (Find(child, name) is { } found)
                return found;
        return null;
    }
}

/// <summary>Stands for a node until its number in the tree is known.</summary>
internal sealed record NodeLink(NodeData Node);

/// <summary>
/// Turns NodeLinks into NodeRefs in two passes, since a link may point at a node that comes later
/// in the tree. Numbering goes on from what is already counted, so use one instance for one tree,
/// and only when the tree no longer changes.
/// </summary>
internal sealed class NodeLinks
{
    /// <summary>
    /// Nodes are told apart by identity, so two with equal contents still get two numbers.
    /// </summary>
    private readonly Dictionary<NodeData, int> m_numbers = new(ReferenceEqualityComparer.Instance);

    public void Resolve(NodeData root)
    {
        Count(root);
        foreach (NodeData node in m_numbers.Keys)
        foreach (ComponentData component in node.Components)
            for (int i = 0; i < component.Fields.Count; i++)
                component.Fields[i] = (component.Fields[i].name, Replace(component.Fields[i].value));
    }

    private void Count(NodeData node)
    {
        // A parent comes before its children: the root is 0, its first child 1, that child's child
        // 2, the second child 3. The count is read before the node is entered.
        m_numbers[node] = m_numbers.Count;
        foreach (NodeData child in node.Children)
            Count(child);
    }

    /// <summary>
    /// A link to a node outside the tree becomes null. Lists are searched at any depth, but a link
    /// inside another value, such as a StructData, would stay as it is.
    /// </summary>
    private object? Replace(object? value) =>
        value switch
        {
            NodeLink link => m_numbers.TryGetValue(link.Node, out int number) ? new NodeRef(number) : null,
            object?[] list => list.Select(Replace).ToArray(),
            _ => value,
        };
}
