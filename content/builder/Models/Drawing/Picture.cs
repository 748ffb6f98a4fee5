/*
 * Holds an image as bytes, four to a pixel, and carries it to and from Skia. Draw paints on a
 * premultiplied surface and lets From read it back with straight alpha. ToImage goes the other way
 * and feeds ToPng, which feeds ToTexture. Sample and Shrunk work on the bytes directly.
 */
using System.Numerics;
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>Plain RGBA pixels, not premultiplied, top row first.</summary>
public sealed class Picture(int width, int height, byte[]? pixels = null)
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    /// <summary>
    /// A given array is kept, not copied, so the caller shares it. It must hold width * height * 4
    /// bytes.
    /// </summary>
    public byte[] Pixels { get; } = pixels ?? new byte[width * height * 4];

    /// <summary>Draws with Skia on a transparent ground.</summary>
    public static Picture Draw(int width, int height, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        draw(surface.Canvas);
        using SKImage image = surface.Snapshot();
        return From(image);
    }

    public static Picture From(SKImage image)
    {
        var picture = new Picture(image.Width, image.Height);
        unsafe
        {
            // Pinned, so the array can't move while Skia writes into it. Asking for Unpremul makes
            // Skia divide the colours by alpha on the way.
            fixed (byte* to = picture.Pixels)
                image.ReadPixels(
                    new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul),
                    (nint)to,
                    image.Width * 4,
                    0,
                    0
                );
        }
        return picture;
    }

    public SKImage ToImage() =>
        SKImage.FromPixelCopy(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul), Pixels, Width * 4);

    public byte[] ToPng()
    {
        using SKImage image = ToImage();
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>For surfaces that are seen from near and far.</summary>
    public Engine.Texture ToTexture()
    {
        var texture = Engine.Texture.FromImage(ToPng());
        texture.Filter = Engine.TextureFilter.Trilinear;
        texture.HasMips = true;
        return texture;
    }

    /// <summary>Colour in 0..1 at a place in 0..1, v = 0 at the bottom row, repeated outside.</summary>
    public Vector4 Sample(Vector2 uv)
    {
        // The half pixel puts samples at pixel centres: with a Width of 4, u = .125 gives exactly
        // column 0, and u = 0 gives -.5, halfway between the last column and the first.
        float x = (uv.X - MathF.Floor(uv.X)) * Width - .5f,
            y = (1 - (uv.Y - MathF.Floor(uv.Y))) * Height - .5f;
        // Floor and not a bare cast, which would turn -.5 into 0 instead of -1.
        int x0 = (int)MathF.Floor(x),
            y0 = (int)MathF.Floor(y);
        float fx = x - x0,
            fy = y - y0;
        return Vector4.Lerp(Vector4.Lerp(At(x0, y0), At(x0 + 1, y0), fx), Vector4.Lerp(At(x0, y0 + 1), At(x0 + 1, y0 + 1), fx), fy);
    }

    private Vector4 At(int x, int y)
    {
        // C#'s % keeps the sign, hence the second round: with a Width of 4, -1 becomes 3.
        x = (x % Width + Width) % Width;
        y = (y % Height + Height) % Height;
        int i = (y * Width + x) * 4;
        return new Vector4(Pixels[i], Pixels[i + 1], Pixels[i + 2], Pixels[i + 3]) / 255;
    }

    /// <summary>A smaller copy; colours are averaged by their cover, so edges keep no dark rim.</summary>
    public Picture Shrunk(int factor)
    {
        // Columns and rows that don't fill a block are dropped: 10 wide by a factor of 4 gives 2.
        var small = new Picture(Width / factor, Height / factor);
        for (int y = 0; y < small.Height; y++)
        for (int x = 0; x < small.Width; x++)
        {
            // The sums fit an int up to a factor of 181.
            int r = 0,
                g = 0,
                b = 0,
                a = 0;
            for (int k = 0; k < factor * factor; k++)
            {
                int i = ((y * factor + k / factor) * Width + x * factor + k % factor) * 4;
                int alpha = Pixels[i + 3];
                r += Pixels[i] * alpha;
                g += Pixels[i + 1] * alpha;
                b += Pixels[i + 2] * alpha;
                a += alpha;
            }
            int o = (y * small.Width + x) * 4;
            // A clear block keeps the new array's zeros, and nothing is divided by zero.
            if (a == 0)
                continue;
            // One opaque pixel of red 200 among three clear ones gives 200 * 255 / 255 = 200, with
            // an alpha of 255 / 4 = 63.
            small.Pixels[o] = (byte)(r / a);
            small.Pixels[o + 1] = (byte)(g / a);
            small.Pixels[o + 2] = (byte)(b / a);
            small.Pixels[o + 3] = (byte)(a / (factor * factor));
        }
        return small;
    }
}
