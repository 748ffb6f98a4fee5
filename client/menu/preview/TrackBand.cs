namespace Tavrin.Client.Menu;

/// <summary>
/// From far above a track is a thread. This makes it a broad band of plastic with a lip and a shadow, as it lies on the mat of all
/// menus. Rows count from the bottom.
/// </summary>
internal static class TrackBand
{
    private const float BREADTH = 0.022f, // shares of the picture's height, to each side of the track
        LIP = 0.022f,
        SHADOW = 0.03f,
        LIP_SHADE = 0.72f,
        SHADOW_STRENGTH = 0.5f;
    private const uint SOLID = 128,
        MUCH_REDDER = 50;

    private static readonly uint s_white = Color.Parse("F1F5F3").Packed,
        s_red = Color.Parse("F0402E").Packed;

    /// <param name="track">The track alone on a clear ground.</param>
    /// <param name="ground">What it lies on; nothing when null.</param>
    public static uint[] Draw(uint[] track, int width, int height, uint[]? ground)
    {
        int[] nearest = FindNearest(track, width, height);
        float breadth = Math.Max(1, BREADTH * height);
        int lip = Math.Max(1, (int)(LIP * height)),
            shadow = lip + Math.Max(1, (int)(SHADOW * height));
        uint[] made = ground ?? new uint[track.Length];
        for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
        {
            if (Cover(x, y, breadth + shadow + 1, out _) == 0)
                continue;
            uint color = made[y * width + x];
            color = Over(color, 0, SHADOW_STRENGTH * Cover(x, y + shadow, breadth + 1, out _));
            // The lip runs from the band's edge down to its own depth.
            float edge = 0;
            uint paint = 0;
            for (int down = lip; down > 0; down--)
                if (Cover(x, y + down, breadth, out uint above) is var cover && cover > edge)
                    (edge, paint) = (cover, Shade(above));
            color = Over(color, paint, edge);
            float face = Cover(x, y, breadth, out uint own);
            made[y * width + x] = Over(color, own, face);
        }
        return made;

        float Cover(int x, int y, float reach, out uint color)
        {
            color = 0;
            if (y >= height || nearest[y * width + x] is var at && at < 0)
                return 0;
            color = PaintOf(track[at]);
            int dx = at % width - x,
                dy = at / width - y;
            return Math.Clamp(reach + 0.5f - MathF.Sqrt(dx * dx + dy * dy), 0, 1);
        }
    }

    /// <summary>For each pixel the next one of the track, or -1 where there is none at all.</summary>
    private static int[] FindNearest(uint[] track, int width, int height)
    {
        int[] nearest = new int[track.Length];
        for (int i = 0; i < track.Length; i++)
            nearest[i] = track[i] >> 24 >= SOLID ? i : -1;
        // Once up and once down, each row in both directions: what a neighbour has found is near.
        for (int y = 0; y < height; y++)
            Sweep(y, -1);
        for (int y = height - 1; y >= 0; y--)
            Sweep(y, 1);
        return nearest;

        void Sweep(int y, int row)
        {
            for (int x = 0; x < width; x++)
            {
                for (int side = -1; side <= 1; side++)
                    Try(x, y, x + side, y + row);
                Try(x, y, x - 1, y);
            }
            for (int x = width - 1; x >= 0; x--)
                Try(x, y, x + 1, y);
        }

        void Try(int x, int y, int other_x, int other_y)
        {
            if (other_x < 0 || other_x >= width || other_y < 0 || other_y >= height)
                return;
            int found = nearest[other_y * width + other_x],
                at = y * width + x;
            if (found >= 0 && (nearest[at] < 0 || Square(found, x, y) < Square(nearest[at], x, y)))
                nearest[at] = found;
        }

        int Square(int at, int x, int y) => (at % width - x) * (at % width - x) + (at / width - y) * (at / width - y);
    }

    /// <summary>Without the light and shade of the photograph, which would be specks here. Only the start is red.</summary>
    private static uint PaintOf(uint seen) => (seen & 255) > (seen >> 8 & 255) + MUCH_REDDER ? s_red : s_white;

    private static uint Shade(uint color) =>
        Byte(color, 0, LIP_SHADE) | Byte(color, 8, LIP_SHADE) << 8 | Byte(color, 16, LIP_SHADE) << 16 | 0xff000000;

    private static uint Byte(uint color, int shift, float factor) => (uint)((color >> shift & 255) * factor);

    /// <summary>A solid colour over another, which may be clear.</summary>
    private static uint Over(uint below, uint color, float strength)
    {
        if (strength <= 0)
            return below;
        float under = (below >> 24) / 255f * (1 - strength),
            alpha = strength + under;
        uint made = (uint)(alpha * 255 + 0.5f) << 24;
        for (int shift = 0; shift < 24; shift += 8)
            made |= (uint)(((color >> shift & 255) * strength + (below >> shift & 255) * under) / alpha + 0.5f) << shift;
        return made;
    }
}
