/*
 * Averages, blurs and pads pictures held as one uint per pixel, row after row, with red in the
 * lowest byte, then green, then blue. Each method returns a new array and leaves its input alone.
 * Sizes must be at least 1 and match the array, since nothing here checks them.
 */
namespace Tavrin.Client.Ui;

/// <summary>Shrinks and blurs packed colours; the result is opaque.</summary>
internal static class PixelBlur
{
    public static uint[] Shrink(uint[] from, int width, int height, int by)
    {
        // Pixels that don't fill a block at the far edge are dropped: width 10 by 4 gives 2
        // columns, and columns 8 and 9 go unread. A side shorter than one block still gives 1
        // pixel, averaged over what is there.
        int w = Math.Max(1, width / by), h = Math.Max(1, height / by);
        var to = new uint[w * h];
        for (int y = 0; y < h; y++)
            for (int x = 0; x < w; x++)
            {
                uint r = 0, g = 0, b = 0, count = 0;
                for (int sy = y * by; sy < Math.Min(height, (y + 1) * by); sy++)
                    for (int sx = x * by; sx < Math.Min(width, (x + 1) * by); sx++, count++)
                    {
                        uint c = from[sy * width + sx];
                        (r, g, b) = (r + (c & 255), g + (c >> 8 & 255), b + (c >> 16 & 255));
                    }
                to[y * w + x] = r / count | g / count << 8 | b / count << 16 | 0xFF000000;
            }
        return to;
    }

    /// <summary>The mean of a square, first along rows, then along columns.</summary>
    public static uint[] Blur(uint[] from, int width, int height, int radius) =>
        Along(Along(from, width, height, 1, width, radius), height, width, width, 1, radius);

    /// <summary>
    /// Serves both directions: step leads to the next pixel of a line, line_step to the next line.
    /// For rows they are 1 and width, for columns width and 1.
    /// </summary>
    private static uint[] Along(uint[] from, int length, int lines, int step, int line_step, int radius)
    {
        var to = new uint[from.Length];
        for (int line = 0; line < lines; line++)
            for (int i = 0; i < length; i++)
            {
                uint r = 0, g = 0, b = 0, count = (uint)(2 * radius + 1);
                // Places beyond an end repeat the end pixel, so the divisor stays the same: at i =
                // 0 with radius 2, pixels 0, 0, 0, 1 and 2 are summed and divided by 5.
                for (int k = i - radius; k <= i + radius; k++)
                {
                    uint c = from[line * line_step + Math.Clamp(k, 0, length - 1) * step];
                    (r, g, b) = (r + (c & 255), g + (c >> 8 & 255), b + (c >> 16 & 255));
                }
                to[line * line_step + i * step] = r / count | g / count << 8 | b / count << 16 | 0xFF000000;
            }
        return to;
    }

    /// <summary>Into the lower left of a larger picture; the edge runs on, so that sampling stays clean there.</summary>
    public static uint[] Place(uint[] from, int width, int height, int to_width, int to_height)
    {
        var to = new uint[to_width * to_height];
        for (int y = 0; y < to_height; y++)
            for (int x = 0; x < to_width; x++) to[y * to_width + x] = from[Math.Min(y, height - 1) * width + Math.Min(x, width - 1)];
        return to;
    }
}
