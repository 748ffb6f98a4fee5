/*
 * Turns a source's bytes into a Drawn: Draw chooses by the path's ending, opens the source with
 * Svg.Skia or Skia, and hands Paint a size and a callback that draws. Paint owns the bitmap and
 * canvas and divides alpha out of the finished pixels. Texts in an SVG get their typefaces from
 * OwnFaces, whose cache also serves Face.
 */
using System.Runtime.InteropServices;
using SkiaSharp;
using Svg.Skia;
using Svg.Skia.TypefaceProviders;

namespace Tavrin.Content.Pictures;

/// <summary>Draws SVG and PNG sources as pixels: packed colours without premultiplied alpha, top row first.</summary>
public static class PictureDrawer
{
    public sealed record Drawn(int Width, int Height, uint[] Pixels);

    /// <summary>
    /// Scale counts for SVG only; any other ending is decoded as a bitmap and keeps its own size.
    /// The ending is compared with case, so ".SVG" goes to the bitmap decoder.
    /// </summary>
    public static Drawn Draw(string path, byte[] source, float scale)
    {
        if (path.EndsWith(".svg", StringComparison.Ordinal))
        {
            using var svg = new SKSvg();
            svg.Settings.TypefaceProviders = [new OwnFaces()];
            using SKPicture picture = svg.Load(new MemoryStream(source)) ?? throw new ContentException(path, 0, "this SVG can't be drawn");
            SKRect bounds = picture.CullRect;
            int width = Math.Max(1, (int)MathF.Round(bounds.Width * scale)),
                height = Math.Max(1, (int)MathF.Round(bounds.Height * scale));
            return Paint(width, height, canvas =>
            {
                // The factors come from the rounded size, so that the picture fills it: bounds
                // 10.4 wide at scale 1 give 10 pixels and a factor of 10 / 10.4. The translation
                // acts on points before the scaling, so it is in the picture's units.
                canvas.Scale(width / bounds.Width, height / bounds.Height);
                canvas.Translate(-bounds.Left, -bounds.Top);
                canvas.DrawPicture(picture);
            });
        }
        using SKBitmap bitmap = SKBitmap.Decode(source) ?? throw new ContentException(path, 0, "this picture is damaged");
        return Paint(bitmap.Width, bitmap.Height, canvas => canvas.DrawImage(SKImage.FromBitmap(bitmap), 0, 0, SKSamplingOptions.Default));
    }

    private static Drawn Paint(int width, int height, Action<SKCanvas> draw)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear(SKColors.Transparent);
            draw(canvas);
        }
        uint[] pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan()).ToArray();
        foreach (ref uint c in pixels.AsSpan())
        {
            uint a = c >> 24;
            // Alpha 0 would divide by zero, and 255 would change nothing.
            if (a is not (0 or 255))
                c = Whole(c, a) | Whole(c >> 8, a) << 8 | Whole(c >> 16, a) << 16 | a << 24;
        }
        return new Drawn(width, height, pixels);

        // Rounds to the nearest: 64 at alpha 128 gives (16320 + 64) / 128 = 128. The mask drops
        // the higher channels that the shifts leave in.
        static uint Whole(uint channel, uint a) => Math.Min(((channel & 255) * 255 + a / 2) / a, 255);
    }

    /// <summary>The game's own face: Medium, Bold, Black or BlackItalic.</summary>
    public static SKTypeface? Face(string name) => OwnFaces.Load(name);

    /// <summary>Texts in pictures use the faces that ship with the game, never those of the machine that builds.</summary>
    private sealed class OwnFaces : ITypefaceProvider
    {
        private static readonly System.Collections.Concurrent.ConcurrentDictionary<string, SKTypeface?> s_faces = new();

        /// <summary>
        /// The family name is ignored, and slant counts only from Black on: a bold italic gets the
        /// upright Bold.
        /// </summary>
        public SKTypeface? FromFamilyName(string familyName, SKFontStyleWeight weight, SKFontStyleWidth width, SKFontStyleSlant slant) =>
            Load(
                weight >= SKFontStyleWeight.Black
                    ? slant == SKFontStyleSlant.Upright
                        ? "Black"
                        : "BlackItalic"
                    : weight >= SKFontStyleWeight.Bold
                        ? "Bold"
                        : "Medium"
            );

        public static SKTypeface? Load(string name) => s_faces.GetOrAdd(name, name =>
            {
                using Stream? data = typeof(Engine.App).Assembly.GetManifestResourceStream("Fonts/Roboto-" + name);
                return data is null ? null : SKTypeface.FromStream(data);
            });
    }
}
