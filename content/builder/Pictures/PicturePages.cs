using Tavrin.Engine;

namespace Tavrin.Content.Pictures;

/// <summary>Many pictures on few textures, so that a screen full of them is drawn in few calls.</summary>
internal static class PicturePages
{
    private const int LargestHeight = 4096,
        Margin = 8;

    /// <param name="Scale">Pixels a canvas unit.</param>
    public sealed record Entry(string Name, PictureDrawer.Drawn Picture, float Scale)
    {
        public int X,
            Y,
            Page;

        public Rect PlaceOn(Texture page) => new(X, page.Height - Y - Picture.Height, Picture.Width, Picture.Height);
    }

    /// <summary>Gives every entry its place and answers the pages.</summary>
    public static Texture[] Paint(Entry[] entries, string name, int width) =>
        [
            .. Arrange(entries, width)
                .Select((height, page) => Paint(entries.Where(entry => entry.Page == page), name + page, width, height)),
        ];

    /// <summary>Shelves of falling height; answers the height of each page.</summary>
    private static List<int> Arrange(Entry[] entries, int pageWidth)
    {
        var heights = new List<int>();
        int x = 0,
            y = 0,
            shelf = 0,
            page = 0;
        foreach (Entry entry in entries.OrderByDescending(e => e.Picture.Height).ThenBy(e => e.Name, StringComparer.Ordinal))
        {
            int width = entry.Picture.Width + 2 * Margin,
                height = entry.Picture.Height + 2 * Margin;
            if (x + width > pageWidth)
            {
                y += shelf;
                x = shelf = 0;
            }
            if (y + height > LargestHeight)
            {
                heights.Add(y + shelf);
                page++;
                x = y = shelf = 0;
            }
            entry.X = x + Margin;
            entry.Y = y + Margin;
            entry.Page = page;
            x += width;
            shelf = Math.Max(shelf, height);
        }
        heights.Add(y + shelf);
        return heights;
    }

    /// <summary>Edges run on into the margin, so that neighbours never shine through; tiles go on with their other side.</summary>
    private static Texture Paint(IEnumerable<Entry> entries, string name, int width, int height)
    {
        uint[] pixels = new uint[width * height];
        foreach (Entry entry in entries)
        {
            int w = entry.Picture.Width;
            int h = entry.Picture.Height;
            bool tiles = entry.Name.EndsWith("-tile", StringComparison.Ordinal);
            for (int row = -Margin; row < h + Margin; row++)
            for (int column = -Margin; column < w + Margin; column++)
            {
                int sx = tiles ? (column % w + w) % w : Math.Clamp(column, 0, w - 1),
                    sy = tiles ? (row % h + h) % h : Math.Clamp(row, 0, h - 1);
                pixels[(height - 1 - entry.Y - row) * width + entry.X + column] = entry.Picture.Pixels[sy * w + sx];
            }
        }
        return new Texture(width, height, pixels)
        {
            Name = name,
            HasMips = true,
            Filter = TextureFilter.Trilinear,
        };
    }
}
