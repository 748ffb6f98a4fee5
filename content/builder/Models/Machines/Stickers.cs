using System.Runtime.InteropServices;
using System.Text;
using System.Xml.Linq;
using Tavrin.Content.Pictures;

namespace Tavrin.Content.Models;

/// <summary>
/// Transparent sticker pictures. The left half lies over the body as seen from above, nose up; the right half holds a strip for
/// each side. All bodies share this layout. The drawings are in the body's own millimetres: "top" from above, "side" from the left,
/// "words" what must be readable on both sides.
/// </summary>
public sealed class Stickers(Inputs inputs)
{
    private const string Bought = "content/models/stickers",
        Liveries = "content/models/liveries/",
        Panels = "content/models/panels.svg";

    // A body is 110 wide, 140 long and 50 high. On a strip "up" is to the right.
    private const string FromAbove = "matrix(2.3273 0 0 3.6571 128 256)",
        Left = "matrix(0 3.6571 -2.56 0 256 256)",
        Right = "matrix(0 3.6571 -2.56 0 384 256)",
        WordsRight = "matrix(0 -3.6571 -2.56 0 384 256)";

    private static readonly XNamespace Svg = "http://www.w3.org/2000/svg";

    /// <summary>Number of the sticker that a body comes with.</summary>
    public const int Own = 99;

    /// <summary>The drawings of the stickers that players buy, in the order of their numbers.</summary>
    public IReadOnlyList<string> Files => inputs.Find(Bought, "*.svg");

    /// <param name="number">From 1.</param>
    public Picture Draw(int number) => Draw(Files[number - 1], inputs.Text(Files[number - 1]));

    public Picture Draw(BodyDesign design)
    {
        string file = Liveries + design.Livery.Kind + ".svg";
        return Draw(
            file,
            inputs
                .Text(file)
                .Replace("{ink}", "#" + design.Livery.Ink)
                .Replace("{body}", "#" + design.Colours[0])
                .Replace("{number}", design.Livery.Number.ToString())
        );
    }

    private Picture Draw(string file, string drawing)
    {
        // Thin dark lines that read as gaps between panels lie over every sticker.
        var sheet = new XElement(
            Svg + "svg",
            new XAttribute("viewBox", "0 0 512 512"),
            new XAttribute("width", 512),
            new XAttribute("height", 512),
            Clip("above", 0),
            Clip("sides", 257),
            Lay(drawing),
            Lay(inputs.Text(Panels))
        );
        PictureDrawer.Drawn drawn = PictureDrawer.Draw(file, Encoding.UTF8.GetBytes(sheet.ToString(SaveOptions.DisableFormatting)), 1);
        return new Picture(drawn.Width, drawn.Height, MemoryMarshal.AsBytes(drawn.Pixels.AsSpan()).ToArray());
    }

    /// <summary>The two halves must not run into one another.</summary>
    private static XElement Clip(string name, int x) =>
        new(
            Svg + "clipPath",
            new XAttribute("id", name),
            new XElement(Svg + "rect", new XAttribute("x", x), new XAttribute("width", 255), new XAttribute("height", 512))
        );

    private static XElement Lay(string drawing)
    {
        var root = XElement.Parse(drawing);
        return new XElement(
            Svg + "g",
            root.Attributes().Where(a => !a.IsNamespaceDeclaration && a.Name != "viewBox"),
            new XElement(Svg + "g", new XAttribute("clip-path", "url(#above)"), Part("top", FromAbove)),
            new XElement(
                Svg + "g",
                new XAttribute("clip-path", "url(#sides)"),
                Part("side", Left),
                Part("side", Right),
                Part("words", Left),
                Part("words", WordsRight)
            )
        );

        XElement Part(string name, string place) =>
            new(Svg + "g", new XAttribute("transform", place), root.Elements().Where(e => (string?)e.Attribute("id") == name).Nodes());
    }
}
