namespace Tavrin.Client.Menu;

/// <summary>
/// From far above a track is a thread. This makes it a broad band of plastic with a lip and a shadow, as it lies on the mat of all
/// menus. Rows count from the bottom.
/// </summary>
internal static class TrackBand
{
    private const float BREADTH = 0.022f, // shares of the picture's height, to each side of the track
        MOST = 5, // pixels: in a large picture the track itself is broad, and neighbours would run into each other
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
        (short X, short Y)[] ways = FindWays(track, width, height);
        float[] away = [.. ways.Select(static way => way == s_no_way ? float.MaxValue : MathF.Sqrt(Square(way)))];
        float breadth = Math.Clamp(BREADTH * height, 1, MOST);
        int lip = Math.Max(1, (int)(LIP * height)),
            shadow = lip + Math.Max(1, (int)(SHADOW * height));
        uint[] made = ground ?? new uint[track.Length];
        for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
        {
            if (Cover(x, y, breadth + shadow + 1) == 0)
                continue;
            ref uint color = ref made[y * width + x];
            float face = Cover(x, y, breadth);
            if (face < 1)
            {
                color = Over(color, 0, SHADOW_STRENGTH * Cover(x, y + shadow, breadth + 1));
                // The lip runs from the band's edge down to its own depth.
                float edge = 0;
                int above = 0;
                for (int down = lip; down > 0 && edge < 1; down--)
                    if (Cover(x, y + down, breadth) is var cover && cover > edge)
                        (edge, above) = (cover, y + down);
                if (edge > 0)
                    color = Over(color, Shade(PaintAt(x, above)), edge);
            }
            if (face > 0)
                color = Over(color, PaintAt(x, y), face);
        }
        return made;

        float Cover(int x, int y, float reach) => y >= height ? 0 : Math.Clamp(reach + 0.5f - away[y * width + x], 0, 1);

        uint PaintAt(int x, int y)
        {
            (short X, short Y) way = ways[y * width + x];
            return PaintOf(track[(y + way.Y) * width + x + way.X]);
        }
    }

    private static readonly (short X, short Y) s_no_way = (short.MaxValue, 0);

    private static int Square((short X, short Y) way) => way.X * way.X + way.Y * way.Y;

    /// <summary>For each pixel the way to the next one of the track.</summary>
    private static (short X, short Y)[] FindWays(uint[] track, int width, int height)
    {
        var ways = new (short X, short Y)[track.Length];
        for (int i = 0; i < track.Length; i++)
            ways[i] = track[i] >> 24 >= SOLID ? default : s_no_way;
        // Once up and once down, each row in both directions: what a neighbour has found is near.
        for (int y = 0; y < height; y++)
            Sweep(y, -1);
        for (int y = height - 1; y >= 0; y--)
            Sweep(y, 1);
        return ways;

        void Sweep(int y, int row)
        {
            for (int x = 0; x < width; x++)
            {
                for (int side = -1; side <= 1; side++)
                    Try(x, y, side, row);
                Try(x, y, -1, 0);
            }
            for (int x = width - 1; x >= 0; x--)
                Try(x, y, 1, 0);
        }

        void Try(int x, int y, int right, int up)
        {
            ref (short X, short Y) own = ref ways[y * width + x];
            if (own == default || x + right < 0 || x + right >= width || y + up < 0 || y + up >= height)
                return;
            (short X, short Y) found = ways[(y + up) * width + x + right];
            if (found == s_no_way)
                return;
            found = ((short)(found.X + right), (short)(found.Y + up));
            if (own == s_no_way || Square(found) < Square(own))
                own = found;
        }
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
