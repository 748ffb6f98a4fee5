/*
 * Computes the pixels of one tile from nothing but its key and the land, so the same tile comes
 * out the same each time. Paint first fills a grid of points, somewhat larger than the tile, in
 * which Look decides between land and sea and finds the prefecture. ColorAt then colours each
 * pixel from its point and the neighbours, which is why the whole grid must be there before the
 * first colour. Noise gives both passes their irregular shapes without any stored state.
 */
namespace Tavrin.Client.MapObject;

/// <summary>Draws tiles of the country: paper islands on the cutting mat. Works on any thread.</summary>
internal sealed class TilePainter(MapLand land, int size)
{
    /// <summary>Pixels beyond the tile that its edges and shadows look at.</summary>
    private const int MARGIN = 7;
    private const double NARROW = 0.82; // a degree of longitude beside one of latitude

    /// <summary>
    /// These have no alpha, and Mix drops it too; Paint sets the top byte at the end.
    /// </summary>
    private const uint SEA = 0x5A6314,
        SEA_SHALLOW = 0x6B7520,
        SEA_LINE = 0x757F2C,
        SHADOW = 0x383D0A,
        EDGE = 0xBEC4B4,
        TOWN = 0xE4E8DF,
        WOOD = 0xDCEDD3,
        STREET = 0xFFFFFF,
        ROAD = 0x63D6FF,
        ROAD_EDGE = 0x3FB0DE,
        BORDER = 0xB9C2AD;

    /// <summary>A breath of colour for each region.</summary>
    private static readonly uint[] s_regions = [0xF3F5F1, 0xF8F1EA, 0xEAF6EE, 0xE8F4FA, 0xF6ECF3];

    /// <summary>
    /// Height is kept beside IsLand because the sea is shaded by it near the coast.
    /// </summary>
    private readonly record struct Point(bool IsLand, float Height, short Prefecture, byte Region);

    public uint[] Paint(int zoom, int tile_x, int tile_y)
    {
        int wide = size + 2 * MARGIN;
        // One pixel as a share of the world's width, and in degrees of longitude: at zoom 7 with
        // 384 pixels, 360 / 128 / 384 is about 0.0073.
        double step = 1.0 / (1 << zoom) / size,
            left = (double)tile_x / (1 << zoom),
            top = (double)tile_y / (1 << zoom),
            degrees = step * 360;
        var points = new Point[wide * wide];
        double north = Projection.Latitude(top - MARGIN * step),
            south = Projection.Latitude(top + (size + MARGIN) * step),
            west = Projection.Longitude(left - MARGIN * step),
            east = Projection.Longitude(left + (size + MARGIN) * step);
        // What lies further off adds next to nothing to the height: a city at 0.9 degrees gives
        // exp(-0.81 / 0.052), below a millionth. A shorter reach would show as breaks in the coast
        // between tiles.
        MapLand.City[] cities = Near(land.Cities, static city => city, static city => city, 0.9);
        MapLand.Road[] roads = Near(land.Roads, static road => road.From, static road => road.To, 0.6);
        for (int y = 0; y < wide; y++)
        {
            // Latitude isn't linear in the projection and is worked out for each row; longitude
            // is, so steps of equal degrees do. The half aims at the middle of the pixel.
            double latitude = Projection.Latitude(top + (y - MARGIN + 0.5) * step);
            for (int x = 0; x < wide; x++)
                points[y * wide + x] = Look(latitude, west + (x + 0.5) * degrees, cities, roads, degrees);
        }
        uint[] pixels = new uint[size * size]; // the lowest row first
        for (int y = 0; y < size; y++)
        {
            double latitude = Projection.Latitude(top + (y + 0.5) * step);
            for (int x = 0; x < size; x++)
                pixels[(size - 1 - y) * size + x] =
                    0xFF000000 | ColorAt(points, wide, x, y, latitude, west + (x + MARGIN + 0.5) * degrees, cities, roads, degrees, zoom);
        }
        return pixels;

        // Keeps what has a bounding box that touches the tile widened by the reach. Longitude
        // needs the wider reach because distances shrink it by NARROW.
        T[] Near<T>(T[] all, Func<T, MapLand.City> from, Func<T, MapLand.City> to, double reach) =>
            [
                .. all.Where(one =>
                    Math.Max(from(one).Latitude, to(one).Latitude) > south - reach
                    && Math.Min(from(one).Latitude, to(one).Latitude) < north + reach
                    && Math.Max(from(one).Longitude, to(one).Longitude) > west - reach / NARROW
                    && Math.Min(from(one).Longitude, to(one).Longitude) < east + reach / NARROW
                ),
            ];
    }

    private static Point Look(double latitude, double longitude, MapLand.City[] cities, MapLand.Road[] roads, double degrees)
    {
        // Below zero is sea. A city adds up to 1, so one alone makes land to about 0.19 degrees
        // around it, before the coast is roughened.
        double height = -0.5,
            nearest = double.MaxValue;
        short prefecture = 0;
        byte region = 0;
        // Borders wind a little.
        double bend = (Noise(latitude * 5, longitude * 5) - 0.5) * 0.16;
        foreach (MapLand.City city in cities)
        {
            double y = latitude - city.Latitude,
                x = (longitude - city.Longitude) * NARROW,
                distance = y * y + x * x;
            height += Math.Exp(-distance / 0.052);
            // Only the border uses the bent place, moved by up to 0.08 degrees each way; the
            // height keeps the true distance, so winding borders don't move the coast.
            double to_border = (y + bend) * (y + bend) + (x - bend) * (x - bend);
            if (to_border >= nearest)
                continue;
            nearest = to_border;
            prefecture = (short)city.Prefecture;
            region = (byte)city.Region;
        }
        // Main roads raise land under themselves, so that prefectures they join aren't parted by
        // sea. Other roads don't.
        foreach (MapLand.Road road in roads)
            if (road.IsMain)
                height += 0.85 * Math.Exp(-SquaredDistance(road, latitude, longitude) / 0.03);
        // The coast: ever smaller bays, as far as they can be seen and still matter.
        double strength = 0.24;
        // Each pass adds at most its strength either way, and all that follow together about 2.13
        // times the present one. Once the height is further from zero than that, land and sea are
        // as good as settled and the rest is spared.
        for (
            double scale = 1.7;
            strength > 0.002 && 1 / scale > degrees * 1.5 && Math.Abs(height) < strength * 2.1;
            scale *= 2, strength *= 0.53
        )
            height += (Noise(latitude * scale + scale, longitude * scale) - 0.5) * 2 * strength;
        return new Point(height > 0, (float)height, prefecture, region);
    }

    private static uint ColorAt(
        Point[] points,
        int wide,
        int x,
        int y,
        double latitude,
        double longitude,
        MapLand.City[] cities,
        MapLand.Road[] roads,
        double degrees,
        int zoom
    )
    {
        // The grid begins MARGIN pixels before the tile. Looking further than MARGIN from here
        // would leave the array at the corners; the shadow looks 6 rows up.
        int at = (y + MARGIN) * wide + x + MARGIN;
        Point here = points[at];
        if (!here.IsLand)
        {
            // Land above and to the left throws its shadow down to the right.
            if (points[at - 2 * wide - 1].IsLand || points[at - 4 * wide - 2].IsLand || points[at - 6 * wide - 3].IsLand)
                return SHADOW;
            bool is_line = IsLine(longitude, degrees, zoom) || IsLine(latitude, degrees, zoom);
            return is_line ? SEA_LINE
                : here.Height > -0.16 ? Mix(SEA_SHALLOW, SEA, -here.Height / 0.16)
                : SEA;
        }
        // Two rows are checked below but one on the other sides, so the lower rim of the paper is
        // thicker.
        if (
            !points[at + wide].IsLand
            || !points[at + 2 * wide].IsLand
            || !points[at + 1].IsLand
            || !points[at - 1].IsLand
            || !points[at - wide].IsLand
        )
            return EDGE;
        // A region without a colour of its own takes the first one.
        uint color = s_regions[here.Region < s_regions.Length ? here.Region : 0];
        // The weights add up to 1, so the sum stays within 0 to 1. Woods begin at 0.6 and have
        // their full colour from about 0.64.
        double wood = Noise(latitude * 9 + 50, longitude * 9) * 0.7 + Noise(latitude * 31, longitude * 31 + 9) * 0.3;
        if (wood > 0.6)
            color = Mix(color, WOOD, Math.Min(1, (wood - 0.6) * 24));
        // From here on later layers cover earlier ones: town, then border, then road.
        if (zoom >= 9)
            color = Town(color, latitude, longitude, cities, degrees);
        if (
            here.Prefecture != points[at + 1].Prefecture
            || here.Prefecture != points[at + wide].Prefecture
            || here.Prefecture != points[at - 1].Prefecture
        )
            color = BORDER;
        return zoom >= 8 ? OnRoad(color, latitude, longitude, roads, degrees) : color;
    }

    /// <summary>The lines of the mat; they halve as one comes closer.</summary>
    private static bool IsLine(double value, double degrees, int zoom)
    {
        // In degrees: 0.5 at zoom 7, 0.25 at zoom 8.
        double width = 64.0 / (1 << zoom);
        return value - Math.Floor(value / width) * width < degrees * 1.5;
    }

    /// <summary>Streets around the middle of a city, in a grid that each city turns its own way.</summary>
    private static uint Town(uint color, double latitude, double longitude, MapLand.City[] cities, double degrees)
    {
        foreach (MapLand.City city in cities)
        {
            double y = latitude - city.Latitude,
                x = (longitude - city.Longitude) * NARROW,
                distance = Math.Sqrt(y * y + x * x) + (Noise(latitude * 40, longitude * 40) - 0.5) * 0.03;
            if (distance > 0.115)
                continue;
            // The angle follows from the city's place alone, so its streets meet across tiles.
            double turn = city.Latitude * 37 + city.Longitude * 11,
                along = y * Math.Cos(turn) + x * Math.Sin(turn),
                across = x * Math.Cos(turn) - y * Math.Sin(turn);
            color = Mix(color, TOWN, Math.Min(1, (0.115 - distance) * 60));
            // Finer grids join in once a block is wider than 14 pixels. With tiles of 384 pixels
            // that is none at zoom 9, the 0.024 grid at zoom 10 and the 0.008 grid too at zoom 11.
            for (double block = 0.024; block > degrees * 14; block /= 3)
                if (Fraction(along, block) < degrees * 2 || Fraction(across, block * 1.4) < degrees * 2)
                    return Mix(color, STREET, 0.9);
        }
        return color;

        static double Fraction(double value, double width) => value - Math.Floor(value / width) * width;
    }

    private static uint OnRoad(uint color, double latitude, double longitude, MapLand.Road[] roads, double degrees)
    {
        double bend_y = (Noise(latitude * 7, longitude * 7 + 70) - 0.5) * 0.07,
            bend_x = (Noise(latitude * 7 + 33, longitude * 7) - 0.5) * 0.07;
        foreach (MapLand.Road road in roads)
        {
            // In pixels, so a road is equally wide at each zoom. The place is bent, not the road.
            double away = Math.Sqrt(SquaredDistance(road, latitude + bend_y, longitude + bend_x)) / degrees,
                width = road.IsMain ? 2.6 : 1.6;
            if (away < width)
                return ROAD;
            // No return here: another road may still cover this edge, which keeps crossings open.
            if (away < width + 1)
                color = ROAD_EDGE;
        }
        return color;
    }

    private static double SquaredDistance(MapLand.Road road, double latitude, double longitude)
    {
        double way_y = road.To.Latitude - road.From.Latitude,
            way_x = (road.To.Longitude - road.From.Longitude) * NARROW;
        double y = latitude - road.From.Latitude,
            x = (longitude - road.From.Longitude) * NARROW;
        // Held within 0 to 1, so beyond an end the distance is that to the end itself.
        double part = Math.Clamp((y * way_y + x * way_x) / (way_y * way_y + way_x * way_x), 0, 1);
        return (y - part * way_y) * (y - part * way_y) + (x - part * way_x) * (x - part * way_x);
    }

    /// <summary>Smooth chance, 0 to 1, the same for the same place.</summary>
    private static double Noise(double y, double x)
    {
        // Floor, not a plain cast, which would round negative values up and make the cell at zero
        // twice as wide.
        int iy = (int)Math.Floor(y),
            ix = (int)Math.Floor(x);
        double fy = y - iy,
            fx = x - ix;
        // Flattens the slope at the cell's edges, so that no creases show: 0.25 becomes about
        // 0.156.
        fy = fy * fy * (3 - 2 * fy);
        fx = fx * fx * (3 - 2 * fx);
        double above = Dice(iy, ix) + (Dice(iy, ix + 1) - Dice(iy, ix)) * fx,
            below = Dice(iy + 1, ix) + (Dice(iy + 1, ix + 1) - Dice(iy + 1, ix)) * fx;
        return above + (below - above) * fy;
    }

    private static double Dice(int y, int x)
    {
        // The products are expected to overflow and wrap; in a checked context they would throw.
        uint mixed = (uint)(y * 374761393 + x * 668265263);
        mixed = (mixed ^ mixed >> 13) * 1274126177;
        return (mixed ^ mixed >> 16) / (double)uint.MaxValue;
    }

    private static uint Mix(uint from, uint to, double part)
    {
        // Up to 256, not 255, so that a part of 1 gives exactly the second colour.
        uint weight = (uint)(Math.Clamp(part, 0, 1) * 256),
            rest = 256 - weight;
        // The outer two bytes are mixed in one go, the middle one apart, so that no product runs
        // into its neighbour.
        return ((from & 0xFF00FF) * rest + (to & 0xFF00FF) * weight >> 8 & 0xFF00FF)
            | ((from & 0xFF00) * rest + (to & 0xFF00) * weight >> 8 & 0xFF00);
    }
}
