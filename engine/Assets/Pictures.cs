/*
 * Turns encoded picture bytes into packed pixels and back with SkiaSharp. Skia's rows start at the
 * top and the engine's at the bottom, so both directions pass through FlipRows: decoding flips in
 * place once Skia has filled the buffer, encoding flips a copy. Decoding needs a buffer of exactly
 * the size that Measure reports. Bytes that Skia rejects end in an InvalidDataException, and
 * nothing is kept between calls.
 */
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
        (int width, int height) = Measure(encoded);
        uint[] pixels = new uint[width * height];
        Decode(encoded, pixels);
        return pixels;
    }

    /// <param name="pixels">As many as the picture has.</param>
    public static unsafe void Decode(byte[] encoded, Span<uint> pixels)
    {
        using SKCodec codec = SKCodec.Create(new MemoryStream(encoded))
            ?? throw new InvalidDataException("not a picture, or a damaged one");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        // Skia gets only a bare pointer below, without a length, so a shorter span would be
        // written past its end.
        if (pixels.Length != info.Width * info.Height)
            throw new ArgumentException("the pixels don't fit the picture");
        // IncompleteInput passes too: a file that is cut short gives what could be decoded instead
        // of an exception.
        fixed (uint* first = pixels)
            if (codec.GetPixels(info, (nint)first) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException("damaged picture");
        FlipRows(pixels, info.Width, info.Height);
    }

    public static byte[] EncodePng(uint[] pixels, int width, int height) => Encode(pixels, width, height, SKEncodedImageFormat.Png, 100);

    public static byte[] EncodeJpeg(uint[] pixels, int width, int height, int quality) =>
        Encode(pixels, width, height, SKEncodedImageFormat.Jpeg, quality);

    /// <summary>
    /// Swaps rows from both ends towards the middle, in place. With height 3, rows 0 and 2 change
    /// places and row 1 stays; heights 0 and 1 do nothing.
    /// </summary>
    public static void FlipRows(Span<uint> pixels, int width, int height)
    {
        for (int top = 0, bottom = height - 1; top < bottom; top++, bottom--)
        {
            Span<uint> a = pixels.Slice(top * width, width),
                b = pixels.Slice(bottom * width, width);
            for (int i = 0; i < width; i++)
                (a[i], b[i]) = (b[i], a[i]);
        }
    }

    private static byte[] Encode(uint[] pixels, int width, int height, SKEncodedImageFormat format, int quality)
    {
        // Flipping works in place, so a copy keeps the caller's pixels, such as a live texture's,
        // the right way up.
        uint[] flipped = (uint[])pixels.Clone();
        FlipRows(flipped, width, height);
        // The garbage collector must not move the array while Skia reads it by address; the
        // finally block releases the pin even when encoding throws.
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
