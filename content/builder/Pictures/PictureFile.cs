/*
 * Packs a Drawn into an image file inside a Texture: lossy WebP below quality 100, PNG from 100
 * on. Mips and trilinear filtering are then set on the texture.
 */
using System.Runtime.InteropServices;
using SkiaSharp;
using Tavrin.Engine;

namespace Tavrin.Content.Pictures;

/// <summary>Drawn pictures as small files for packs.</summary>
public static class PictureFile
{
    /// <param name="quality">1 to 99 gives up a little, 100 nothing.</param>
    public static Texture Encode(PictureDrawer.Drawn drawn, int quality)
    {
        // Unpremul has to match what PictureDrawer.Paint leaves behind; declared as Premul,
        // half-transparent pixels would come out with wrong colours.
        var info = new SKImageInfo(drawn.Width, drawn.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var image = SKImage.FromPixelCopy(info, MemoryMarshal.AsBytes(drawn.Pixels.AsSpan()));
        using SKData data = quality < 100 ? image.Encode(SKEncodedImageFormat.Webp, quality) : image.Encode(SKEncodedImageFormat.Png, 100);
        var texture = Texture.FromImage(data.ToArray());
        texture.HasMips = true;
        texture.Filter = TextureFilter.Trilinear;
        return texture;
    }
}
