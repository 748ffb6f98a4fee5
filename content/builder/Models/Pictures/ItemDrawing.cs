/*
 * Draws items from a table row by editing the text of an SVG before it is rendered. Draw tints the
 * drawing, puts a glyph or icon in its placeholder and renders it; marks of text or a sticker are
 * painted on the finished pixels afterwards. A missing row gives null, so that the caller can
 * choose a substitute, while a row that names a missing drawing throws with its line in the table.
 * The rows are read once in the constructor and looked up by id.
 */
using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;
using Tavrin.Content.Pictures;
using Tavrin.Content.Tables;

namespace Tavrin.Content.Models;

/// <summary>
/// Pictures of items without a model: one drawing for many items, tinted, with a mark. The rows stand in items.tsv.
/// A mark is a glyph, "@icon" for a small coloured icon, "text:A1", or "sticker:3".
/// </summary>
internal sealed partial class ItemDrawing
{
    private const string Folder = "content/models/items/",
        Look = "content/look/icons/";

    /// <summary>The tones in which the drawings are made; an item's tint takes their place.</summary>
    private const string Base = "#F0402E",
        Dark = "#B3241A",
        Light = "#FF8B74";

    private readonly Inputs m_inputs;
    private readonly Dictionary<int, Tsv.Row> m_rows;

    public ItemDrawing(Inputs inputs)
    {
        m_inputs = inputs;
        // An id that stands twice in the table, or isn't a number, throws here, before anything is
        // drawn.
        m_rows = Tsv.Read(inputs, Folder + "items.tsv").Rows.ToDictionary(r => int.Parse(r["itemId"]));
    }

    public IEnumerable<int> Ids => m_rows.Keys;

    /// <summary>The drawing at 768 pixels, or null when the table has no row for the item.</summary>
    public Picture? Draw(int id)
    {
        if (!m_rows.TryGetValue(id, out Tsv.Row? row))
            return null;
        string drawing = row["drawing"],
            mark = row["mark"];
        // Such a row shows the icon as it is: neither its tint nor its mark is looked at.
        if (drawing.StartsWith("icon:"))
            return Render(Look + drawing[5..] + ".svg", m_inputs.Text(Look + drawing[5..] + ".svg"));
        string path = Folder + drawing + ".svg";
        if (!m_inputs.Exists(path))
            throw new ContentException(Folder + "items.tsv", row.Line, $"there is no drawing '{drawing}'");
        string svg = m_inputs.Text(path);
        // An empty tint means a light grey. Its brightness is about 204, over the limit of 172, so
        // marks on it are dark.
        uint tint = row["tint"] == "" ? 0xC3D0CBu : Convert.ToUInt32(row["tint"], 16);
        // The tint goes in before the mark, so that an icon using one of the replaced tones keeps
        // its colours.
        svg = Tinted(svg, tint);
        bool bright = IsBright(tint);
        // The placeholder's other attributes pass to the new group, which keeps the mark in its
        // place. Marks with a colon, and empty ones, only remove the placeholder. In a drawing
        // without one the mark isn't looked up at all.
        svg = MarkPlace()
            .Replace(svg, place => mark.Contains(':') || mark == "" ? "" : $"<g{place.Groups[1].Value}>{Mark(row, mark, bright)}</g>");
        Picture picture = Render(path, svg);
        if (mark.StartsWith("text:"))
            return Write(picture, mark[5..], bright);
        return mark.StartsWith("sticker:") ? Paste(picture, new Stickers(m_inputs).Draw(int.Parse(mark[8..]))) : picture;
    }

    /// <summary>
    /// The comparison is exact, so a drawing must write the three tones in capitals as above; other
    /// colours stay.
    /// </summary>
    public static string Tinted(string svg, uint tint) =>
        svg.Replace(Base, Hex(tint))
            .Replace(Dark, Hex(Brush.Mix(tint, 0x10211F, .34f)))
            .Replace(Light, Hex(Brush.Mix(tint, 0xFFFFFF, .46f)));

    /// <summary>White can't be read on it.</summary>
    public static bool IsBright(uint tint) => .30f * (tint >> 16 & 255) + .59f * (tint >> 8 & 255) + .11f * (tint & 255) > 172;

    /// <summary>What an item without a drawing shows.</summary>
    public static Picture Plain(Inputs inputs) => Render(Look + "gift.svg", inputs.Text(Look + "gift.svg"));

    private string Mark(Tsv.Row row, string mark, bool bright)
    {
        string path = Look + (mark[0] == '@' ? mark[1..] : "glyphs/" + mark) + ".svg";
        if (!m_inputs.Exists(path))
            throw new ContentException(Folder + "items.tsv", row.Line, $"there is no mark '{mark}'");
        string svg = m_inputs.Text(path);
        // Keeps what is between the opening and closing svg tags. Looking for "<svg" first skips
        // the end of an XML declaration. The root's own attributes are lost, so a glyph can't rely
        // on them.
        string inside = svg[
            (svg.IndexOf('>', svg.IndexOf("<svg", StringComparison.Ordinal)) + 1)..svg.LastIndexOf("</svg>", StringComparison.Ordinal)
        ];
        if (mark[0] == '@')
            return $"<g transform=\"scale(.375)\">{inside}</g>";
        // Only glyphs change from white to dark ink on a bright tint; icons returned above keep
        // their colours.
        return bright ? inside.Replace("#FFFFFF", "#10211F") : inside;
    }

    private static Picture Render(string path, string svg)
    {
        PictureDrawer.Drawn drawn = PictureDrawer.Draw(path, Encoding.UTF8.GetBytes(svg), 6);
        return new Picture(
            drawn.Width,
            drawn.Height,
            System.Runtime.InteropServices.MemoryMarshal.AsBytes(drawn.Pixels.AsSpan()).ToArray()
        );
    }

    private static Picture Write(Picture below, string text, bool bright) => Over(below, canvas =>
        {
            // One character is set larger and lower than several: "A" at 420 on the baseline 512,
            // "A1" at 330 on 480.
            using var font = new SKFont(Fonts.BlackItalic, text.Length > 1 ? 330 : 420);
            using var paint = new SKPaint { IsAntialias = true, Color = bright ? Brush.Colour(0x10211F) : SKColors.White };
            canvas.DrawText(text, 376, text.Length > 1 ? 480 : 512, SKTextAlign.Center, font, paint);
        });

    /// <summary>The sticker's upper half as it lies on its sheet.</summary>
    private static Picture Paste(Picture below, Picture sticker) => Over(below, canvas =>
        {
            using SKImage image = sticker.ToImage();
            using var paint = new SKPaint { IsAntialias = true };
            // The two moves make the picture's middle, 384 of 768, the centre of the turn; without
            // them it would turn around the upper left corner.
            canvas.Translate(384, 384);
            canvas.RotateDegrees(-7);
            canvas.Translate(-384, -384);
            canvas.ClipRect(SKRect.Create(168, 132, 432, 420));
            // The source ends at x = 238, within the left half of the sheet, so nothing of the
            // side strips gets in.
            canvas.DrawImage(
                image,
                SKRect.Create(18, 0, 220, 300),
                SKRect.Create(168, 132, 432, 420),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear),
                paint
            );
        });

    /// <summary>
    /// Paints on a new picture of the same size, first the old one and then the addition, so the
    /// order decides what lies on top.
    /// </summary>
    private static Picture Over(Picture below, Action<SKCanvas> draw) => Picture.Draw(below.Width, below.Height, canvas =>
        {
            using SKImage image = below.ToImage();
            canvas.DrawImage(image, 0, 0, new SKSamplingOptions());
            draw(canvas);
        });

    /// <summary>
    /// Six digits with leading zeros, as SVG needs them: 0x00FF10 becomes #00FF10.
    /// </summary>
    private static string Hex(uint rgb) => $"#{rgb:X6}";

    /// <summary>
    /// The placeholder must be an empty, self-closed group with the id as its first attribute.
    /// Group 1 is the rest of its attributes.
    /// </summary>
    [GeneratedRegex("<g id=\"mark\"([^>]*)/>")]
    private static partial Regex MarkPlace();
}
