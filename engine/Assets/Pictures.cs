using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tavrin.Engine;

/// <summary>Picture files in and out. Pixels are packed colours without premultiplied alpha, bottom row first.</summary>
public static class Pictures
{
    public static (int width, int height) Measure(byte[] encoded)
    {
        using var codec = SKCodec.Create(new MemoryStream(encoded));
        return codec is null ? throw new InvalidDataException("not a picture, or a damaged one") : (codec.Info.Width, codec.Info.Height);
    }

    public static uint[] Decode(byte[] encoded)
    {
        using SKCodec codec = SKCodec.Create(new MemoryStream(encoded))
            ?? throw new InvalidDataException("not a picture, or a damaged one");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        uint[] pixels = new uint[info.Width * info.Height];
        var pin = GCHandle.Alloc(pixels, GCHandleType.Pinned);
        try
        {
            if (codec.GetPixels(info, pin.AddrOfPinnedObject()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException("damaged picture");
        }
        finally
        {
            pin.Free();
        }
        FlipRows(pixels, info.Width, info.Height);
        return pixels;
    }

    public static byte[] EncodePng(uint[] pixels, int width, int height) => Encode(pixels, width, height, SKEncodedImageFormat.Png, 100);

    public static byte[] EncodeJpeg(uint[] pixels, int width, int height, int quality) =>
        Encode(pixels, width, height, SKEncodedImageFormat.Jpeg, quality);

    public static void FlipRows(uint[] pixels, int width, int height)
    {
        for (int top = 0, bottom = height - 1; top < bottom; top++, bottom--)
        {
            Span<uint> a = pixels.AsSpan(top * width, width),
                b = pixels.AsSpan(bottom * width, width);
            for (int i = 0; i < width; i++)
                (a[i], b[i]) = (b[i], a[i]);
        }
    }

    private static byte[] Encode(uint[] pixels, int width, int height, SKEncodedImageFormat format, int quality)
    {
        uint[] flipped = (uint[])pixels.Clone();
        FlipRows(flipped, width, height);
        var pin = GCHandle.Alloc(flipped, GCHandleType.Pinned);
        try
        {
            using var image = SKImage.FromPixelCopy(
                new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul),
                pin.AddrOfPinnedObject()
            );
            using SKData data = image.Encode(format, quality);
            return data.ToArray();
        }
        finally
        {
            pin.Free();
        }
    }
}
