/*
 * Builds one StructData per layer of a StyleSum, in layer order, for the shapes of a surface.
 * Compile picks the one layer that counts as the face, and Make turns each layer's attributes into
 * named fields, with Places working out the axes and ColorOf the colours. Mostly a field is
 * written only where the layer departs from the plain case, so a missing field means the default.
 */
using System.Numerics;
using System.Xml.Linq;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Turns the layers of a style into the shapes of a surface.</summary>
internal sealed class ShapeCompiler(StyleBook styles, Action<string> report)
{
    public object?[] Compile(StyleSum sum)
    {
        // The last layer coloured exactly "face" wins, else the topmost index. Without layers the
        // index is -1 and the result is empty.
        int face = sum.Layers.FindLastIndex(l => (string?)l.Attribute("color") == "face");
        if (face < 0)
            face = sum.Layers.Count - 1;
        return [.. sum.Layers.Select((layer, i) => (object?)Make(layer, sum, i == face))];
    }

    private StructData Make(XElement layer, StyleSum sum, bool isFace)
    {
        string Get(string name) => (string?)layer.Attribute(name) ?? "";
        var fields = new List<(string, object?)>();
        Places.Axis x = Places.Along(Get("left"), Get("right"), Get("width")),
            y = Places.Along(Get("bottom"), Get("top"), Get("height"));
        // Left out are anchors of 0 and 1 and offsets of 0. If one axis differs, both are written,
        // since they share a vector.
        if (x.AnchorLow != 0 || y.AnchorLow != 0)
            fields.Add(("AnchorMin", new Vector2(x.AnchorLow, y.AnchorLow)));
        if (x.AnchorHigh != 1 || y.AnchorHigh != 1)
            fields.Add(("AnchorMax", new Vector2(x.AnchorHigh, y.AnchorHigh)));
        if (x.Low != 0 || y.Low != 0)
            fields.Add(("OffsetMin", new Vector2(x.Low, y.Low)));
        if (x.High != 0 || y.High != 0)
            fields.Add(("OffsetMax", new Vector2(x.High, y.High)));
        Color color = ColorOf(Get("color"), sum);
        fields.Add(("Color", color));
        // Without "to" both ends get the same colour.
        fields.Add(("To", Get("to").Length > 0 ? ColorOf(Get("to"), sum) : color));
        if (Get("sprite").Length > 0)
            fields.Add(("Sprite", new AssetRef(Get("sprite"))));
        foreach (
            (string name, string field) in ((string, string)[])[("round", "Round"), ("line", "Line"), ("sweep", "Sweep"), ("turn", "Turn")]
        )
            if (Get(name).Length > 0)
                fields.Add((field, Places.Number(Get(name))));
        if (Get("tile") == "yes")
            fields.Add(("IsTiled", true));
        if (Get("flip") == "y")
            fields.Add(("IsFlipped", true));
        if (Get("bleed") == "yes")
            fields.Add(("Bleeds", true));
        if (Get("fit").Length > 0)
            fields.Add(("Fit", Enum.Parse<ImageFit>(Get("fit"), true)));
        if (isFace)
            fields.Add(("IsFace", true));
        return new StructData(fields);
    }

    private Color ColorOf(string text, StyleSum sum)
    {
        if (text.Length == 0)
            return Color.White;
        // The style's own attributes go along so that a layer can name one of them as its colour.
        if (!styles.TryColor(text, sum.Attributes, out Color color))
            report($"unknown colour '{text}'");
        return color;
    }
}
