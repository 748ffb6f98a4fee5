/*
 * Turns a drawing with placeholders into SVG without any picture or label of its own, which
 * MenuPicturesStep then has drawn. Compose fills in the values, parses the result and replaces
 * each picture through Included and each label through Written. Included gets its drawing from
 * Find, which looks among cast figures, the results of other steps, item drawings and the atlas
 * sources. The composer keeps a running number across calls, from which included drawings get
 * names of their own.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;
using Tavrin.Content.Cast;
using Tavrin.Content.Models;

namespace Tavrin.Content.Pictures;

/// <summary>
/// Puts drawings together: in an SVG, <c>picture</c> stands for another drawing ("glyph/cup", "slice/item-5", "item/book",
/// "cast/wren-explain", "machine/10203100", "made/11000100" for an item's picture) and <c>label</c> for a text that breaks and shrinks
/// until it fits.
/// </summary>
internal sealed partial class Composer(Inputs inputs)
{
    /// <summary>
    /// Distance between baselines as a share of the font size: 34.56 at size 32.
    /// </summary>
    private const float Leading = 1.08f;

    private static readonly XNamespace s_svg = "http://www.w3.org/2000/svg";

    private readonly SortedDictionary<string, string> m_sources = AtlasStep.Sources(inputs);
    /// <summary>
    /// Never set back, so that no two included drawings get the same prefix from this composer.
    /// </summary>
    private int m_included;

    /// <summary>The drawing with its values filled in, as plain SVG.</summary>
    public string Compose(string path, IReadOnlyDictionary<string, string> values)
    {
        // Values go in before the text is parsed, so they must be escaped: XText takes care of &
        // and <, and the quotation mark is replaced by hand because values also stand in
        // attributes. A placeholder without a value stops the build.
        var drawing = XElement.Parse(
            Value()
                .Replace(inputs.Text(path), match =>
                    values.TryGetValue(match.Groups[1].Value, out string? value)
                        ? new XText(value).ToString().Replace("\"", "&quot;")
                        : throw new ContentException(path, 0, $"nobody says what {{{match.Groups[1].Value}}} is")
                )
        );
        // The list is complete before the first replacement, since changing the tree would disturb
        // the walk. Elements that an included drawing brings along are therefore not replaced in
        // turn.
        foreach (XElement element in drawing.Descendants().Where(element => element.Name.LocalName is "picture" or "label").ToList())
        {
            // A value may be empty to leave a part out: the picture or label then disappears.
            if ((string?)element.Attribute("of") == "" || (string?)element.Attribute("text") == "")
            {
                element.Remove();
            }
            else
            {
                element.ReplaceWith(element.Name.LocalName == "picture" ? Included(path, element) : Written(path, element));
            }
        }
        return drawing.ToString(SaveOptions.DisableFormatting);
    }

    /// <summary>
    /// The order matters: colour and tint change the drawing before the mark goes in, so they leave
    /// the mark alone. Names are changed last, because the mark's place is found by its plain id
    /// "mark".
    /// </summary>
    private XElement Included(string path, XElement place)
    {
        string of = place.Attribute("of")!.Value;
        XElement drawing = Find(of)?.Root ?? throw new ContentException(path, 0, $"there is no drawing {of}");
        string text = drawing.ToString(SaveOptions.DisableFormatting);
        if ((string?)place.Attribute("colour") is { } colour)
        {
            text = White().Replace(text, $"\"{colour}\"");
        }
        // The tint is written like "#10211F"; the first character is dropped before the rest is
        // read as a hexadecimal number.
        if ((string?)place.Attribute("tint") is { Length: > 0 } tint)
            text = ItemDrawing.Tinted(text, Convert.ToUInt32(tint[1..], 16));
        if ((string?)place.Attribute("mark") is { Length: > 0 } mark)
        {
            // The drawing must have an element with the id "mark", or First throws. The mark is 48
            // wide and turns dark on a bright tint; otherwise the null adds no attribute and it
            // keeps its own colours.
            var marked = XElement.Parse(text);
            marked
                .Descendants()
                .First(element => (string?)element.Attribute("id") == "mark")
                .Add(
                    Included(
                        path,
                        new XElement(
                            "picture",
                            new XAttribute("of", mark),
                            new XAttribute("width", 48),
                            (string?)place.Attribute("tint") is { Length: > 0 } ground
                            && ItemDrawing.IsBright(Convert.ToUInt32(ground[1..], 16))
                                ? new XAttribute("colour", "#10211F")
                                : null
                        )
                    )
                );
            text = marked.ToString(SaveOptions.DisableFormatting);
        }
        // With the number 3, id="a" becomes id="d3-a" and url(#a) becomes url(#d3-a). A mark
        // inside was renamed already and gets a second prefix, but its names and references still
        // change alike.
        string own = $"d{++m_included}-";
        text = Name().Replace(text, match => match.Groups[1].Value + own + match.Groups[2].Value);
        drawing = XElement.Parse(text);
        // Left, top, width and height of the drawing. They must be parted by single spaces, and
        // width and height carry no unit where they stand in for the viewBox.
        float[] box =
        [
            .. (
                (string?)drawing.Attribute("viewBox") ?? $"0 0 {(string?)drawing.Attribute("width")} {(string?)drawing.Attribute("height")}"
            )
                .Split(' ')
                .Select(Number),
        ];
        // A missing height follows from the width in proportion: a box of 100 by 50 placed at
        // width 48 becomes 24 high.
        float width = Of(place, "width", box[2]),
            height = Of(place, "height", width * box[3] / box[2]);
        // The smaller ratio keeps the whole drawing inside its place, and the rest is split
        // evenly. A box "0 0 50 25" in a place of 100 by 100 is scaled by 2 and moved down by 25.
        // Subtracting box[0] and box[1] brings a viewBox that starts elsewhere back to the corner.
        float scale = Math.Min(width / box[2], height / box[3]);
        float x = Of(place, "x", 0) + (width - box[2] * scale) / 2 - box[0] * scale,
            y = Of(place, "y", 0) + (height - box[3] * scale) / 2 - box[1] * scale;
        // Just the contents move into the group; attributes on the root of the included drawing
        // stay behind.
        var group = new XElement(
            s_svg + "g",
            new XAttribute("transform", FormattableString.Invariant($"translate({x} {y}) scale({scale})")),
            drawing.Nodes()
        );
        if ((string?)place.Attribute("opacity") is { } opacity)
            group.SetAttributeValue("opacity", opacity);
        return group;
    }

    /// <summary>
    /// Gives null for a name without a drawing, which Included turns into an error naming the file.
    /// </summary>
    private XDocument? Find(string of)
    {
        string[] words = of.Split('/', 2);
        if (words[0] == "cast")
        {
            // The first dash parts figure from pose: "wren-explain" asks for "wren" and "explain",
            // while "wren" alone is shown as "normal".
            int dash = words[1].IndexOf('-');
            return dash < 0
                ? CastStep.Figure(inputs, words[1], "normal")
                : CastStep.Figure(inputs, words[1][..dash], words[1][(dash + 1)..]);
        }
        if (words[0] is "machine" or "made")
        {
            // These pictures are results of other steps, so a step that composes them must run
            // after those.
            byte[]? png =
                words[0] == "machine"
                    ? inputs.From("machine pictures", MachinePicturesStep.PathOf(words[1]))
                    : inputs.From("item pictures", ItemPicturesStep.PathOf("Large", int.Parse(words[1])));
            return png is null ? null : Photo(png);
        }
        string? source = words[0] == "item" ? $"content/models/items/{words[1]}.svg" : m_sources.GetValueOrDefault(of);
        return source is not null && inputs.Exists(source) ? XDocument.Parse(inputs.Text(source)) : null;
    }

    /// <summary>
    /// Wraps the picture in an SVG of its own size, so that Included can scale and place it like a
    /// drawing. The image is decoded just to learn that size; the bytes go in as they are.
    /// </summary>
    private static XDocument Photo(byte[] png)
    {
        using var image = SKImage.FromEncodedData(png);
        return new XDocument(
            new XElement(
                s_svg + "svg",
                new XAttribute("viewBox", $"0 0 {image.Width} {image.Height}"),
                new XElement(
                    s_svg + "image",
                    new XAttribute("width", image.Width),
                    new XAttribute("height", image.Height),
                    new XAttribute("href", "data:image/png;base64," + Convert.ToBase64String(png))
                )
            )
        );
    }

    /// <summary>The largest size at which the text keeps within its width and lines.</summary>
    private static XElement Written(string path, XElement place)
    {
        string face = (string?)place.Attribute("face") ?? "BlackItalic",
            text = place.Attribute("text")!.Value;
        // Without a width or height there is no limit in that direction, and one line is allowed
        // unless "lines" says otherwise.
        float width = Of(place, "width", float.MaxValue),
            height = Of(place, "height", float.MaxValue),
            size = Of(place, "size", 32),
            smallest = size * 0.5f;
        int most = (int)Of(place, "lines", 1);
        SKTypeface typeface = PictureDrawer.Face(face) ?? throw new ContentException(path, 0, $"there is no face {face}");
        List<string> lines;
        // Tries one size after another, breaking the text anew each time. At half the wanted size
        // or below it stops even if the text does not fit: from 32 it goes down to 16 at the
        // least, from 15 to 7. The width is checked for each line because Broken leaves a single
        // long word whole.
        while (true)
        {
            using var font = new SKFont(typeface, size);
            lines = Broken(text, width, font);
            if (
                size <= smallest
                || lines.Count <= most
                    && lines.Count * size * Leading <= height
                    && lines.TrueForAll(line => font.MeasureText(line) <= width)
            )
                break;
            size -= 1;
        }
        float x = Of(place, "x", 0),
            leading = size * Leading,
            y = Of(place, "y", 0);
        // Replaces y, which is otherwise the baseline of the first line. Two lines of size 32
        // around 100 give 100 + 11.36 - 17.28 = 94.08 for the first baseline and 128.64 for the
        // second.
        if ((string?)place.Attribute("middle") is { } middle)
        {
            y = Number(middle) + size * 0.355f - leading * (lines.Count - 1) / 2; // capitals stand around the middle
        }
        // Weight and style are derived from the face whose letters were measured; a face other
        // than "Medium" and "Bold" is written with weight 900.
        return new XElement(
            s_svg + "g",
            lines.Select(
                (line, i) =>
                    new XElement(
                        s_svg + "text",
                        new XAttribute("x", x.ToString(CultureInfo.InvariantCulture)),
                        new XAttribute("y", (y + i * leading).ToString(CultureInfo.InvariantCulture)),
                        new XAttribute("font-family", "Roboto"),
                        new XAttribute("font-size", size.ToString(CultureInfo.InvariantCulture)),
                        new XAttribute(
                            "font-weight",
                            face switch
                            {
                                "Medium" => 500,
                                "Bold" => 700,
                                _ => 900,
                            }
                        ),
                        new XAttribute("font-style", face == "BlackItalic" ? "italic" : "normal"),
                        new XAttribute("text-anchor", (string?)place.Attribute("anchor") ?? "start"),
                        new XAttribute("fill", (string?)place.Attribute("fill") ?? "#FFFFFF"),
                        line
                    )
            )
        );
    }

    /// <summary>
    /// Fills each line with as many words as fit. A word always goes onto an empty line, however
    /// wide, so there is at least one line and no endless breaking.
    /// </summary>
    private static List<string> Broken(string text, float width, SKFont font)
    {
        List<string> lines = [""];
        foreach (string word in text.Split(' '))
        {
            string longer = lines[^1] == "" ? word : lines[^1] + " " + word;
            if (lines[^1] != "" && font.MeasureText(longer) > width)
                lines.Add(word);
            else
                lines[^1] = longer;
        }
        return lines;
    }

    private static float Of(XElement place, string attribute, float otherwise) =>
        (string?)place.Attribute(attribute) is { } text ? Number(text) : otherwise;

    /// <summary>
    /// Drawings use a decimal point whatever the language of the machine.
    /// </summary>
    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Value();

    /// <summary>
    /// Matches white only as a whole quoted value, so white inside a longer style text stays.
    /// </summary>
    [GeneratedRegex("\"(#FFFFFF|#ffffff|#FFF|#fff|white)\"")]
    private static partial Regex White();

    /// <summary>Names and what refers to them: drawings that stand together may use the same ones.</summary>
    [GeneratedRegex("( id=\"|url\\(#|href=\"#)([^\")]+)")]
    private static partial Regex Name();
}
