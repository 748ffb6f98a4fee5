using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>Copies pixels of a render texture into a plain one without stalling the frame. Run the routine and wait for it.</summary>
public static class AsyncReadPixels
{
    public static bool IsSupported => !App.Current.Drawing.IsOff;

    public static IEnumerator Request(RenderTexture source, Texture destination) =>
        RequestReadFromRectToRect(
            source,
            destination,
            clip_x: 0,
            clip_y: 0,
            target_x: 0,
            target_y: 0,
            Math.Min(source.Width, destination.Width),
            Math.Min(source.Height, destination.Height)
        );

    /// <summary>The lower left block.</summary>
    public static IEnumerator RequestReadToRect(RenderTexture source, Texture destination, int width, int height) =>
        RequestReadFromRectToRect(source, destination, clip_x: 0, clip_y: 0, target_x: 0, target_y: 0, width, height);

    /// <summary>A block from a place of the source to a place of the destination; what lies outside either is left out.</summary>
    public static IEnumerator RequestReadFromRectToRect(
        RenderTexture source,
        Texture destination,
        int clip_x,
        int clip_y,
        int target_x,
        int target_y,
        int target_width,
        int target_height
    )
    {
        int width = Math.Min(target_width, Math.Min(source.Width - clip_x, destination.Width - target_x)),
            height = Math.Min(target_height, Math.Min(source.Height - clip_y, destination.Height - target_y));
        if (width <= 0 || height <= 0 || clip_x < 0 || clip_y < 0 || target_x < 0 || target_y < 0)
            yield break;
        Operation<uint[]> reading = source.ReadPixelsAsync(clip_x, clip_y, width, height);
        yield return reading;
        if (reading.Result is not { } pixels || destination.IsDestroyed)
            yield break;
        for (int row = 0; row < height; row++)
            pixels.AsSpan(row * width, width).CopyTo(destination.Pixels.AsSpan((target_y + row) * destination.Width + target_x));
        destination.Changed(target_x, target_y, width, height);
    }
}
