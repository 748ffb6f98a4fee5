using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Pictures;

/// <summary>
/// Draws the look's slices, icons and glyphs and the screens' sprites into shared pages. A sprite is named after its folder and file:
/// "slice/plate", "icon/coin", "glyph/home", "lane/1".
/// </summary>
public sealed class AtlasStep : Step
{
    private const int PageWidth = 2048, LargestHeight = 4096, Margin = 8;

    public override string Name => "pictures";

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("atlas", Build);
        foreach (string photo in inputs.Find("content/screens/sample", "*.png"))
            yield return new Piece(photo, build => AddPhoto(build, photo), photo);
    }

    /// <summary>Every sprite name with its source file.</summary>
    public static SortedDictionary<string, string> Sources(Inputs inputs)
    {
        var found = new SortedDictionary<string, string>(StringComparer.Ordinal);
        Add("content/look/slices", _ => "slice");
        Add("content/look/icons", file => file.Contains("/glyphs/") ? "glyph" : "icon");
        Add("content/screens/sprites", file => Path.GetFileName(Path.GetDirectoryName(file)!));
        foreach (string file in inputs.Find("content/screens/sample", "*.svg")) found["sample/" + Path.GetFileNameWithoutExtension(file)] = file;
        return found;

        void Add(string folder, Func<string, string> group)
        {
            foreach (string pattern in (string[])["*.svg", "*.png"])
                foreach (string file in inputs.Find(folder, pattern))
                    found[group(file) + "/" + Path.GetFileNameWithoutExtension(file)] = file;
        }
    }

    /// <summary>Photographs for samples keep a texture of their own.</summary>
    private static void AddPhoto(PieceBuild build, string file)
    {
        string name = "sample/" + Path.GetFileNameWithoutExtension(file);
        Texture texture = Texture.FromImage(build.Bytes(file));
        (texture.Name, texture.HasMips) = (name + ".photo", true);
        build.BuiltIn(texture.Name, texture);
        build.BuiltIn(name, new Sprite(texture));
    }

    private sealed record Entry(string Name, PictureDrawer.Drawn Picture, float Scale)
    {
        public int X, Y, Page;
    }

    private static void Build(PieceBuild build)
    {
        LookFile look = LookFile.Read(build);
        SortedDictionary<string, string> sources = Sources(build);
        Entry[] entries = [.. sources.Select(s => (s.Key, s.Value, Bytes: build.Bytes(s.Value))).AsParallel().AsOrdered()
            .Select(s => new Entry(s.Key, PictureDrawer.Draw(s.Value, s.Bytes, ScaleOf(s.Key, s.Value)), ScaleOf(s.Key, s.Value)))];
        List<int> heights = Arrange(entries);
        Texture[] pages = [.. heights.Select((height, page) => Paint(entries.Where(e => e.Page == page), height, page))];
        foreach (Texture page in pages) build.BuiltIn(page.Name, page);
        foreach (Entry entry in entries) Add(build, entry, pages[entry.Page], look);
    }

    /// <summary>Pixels a canvas unit: things that are shown larger than they are drawn have more.</summary>
    private static float ScaleOf(string name, string file) => name switch
    {
        _ when file.EndsWith(".png", StringComparison.Ordinal) => 1,
        _ when name.StartsWith("glyph/", StringComparison.Ordinal) => 3,
        _ when name.StartsWith("slice/item", StringComparison.Ordinal) || name.StartsWith("slice/rank", StringComparison.Ordinal) => 2,
        _ when name.StartsWith("slice/", StringComparison.Ordinal) || name.StartsWith("tab/", StringComparison.Ordinal) => 1,
        _ => 2,
    };

    /// <summary>Shelves of falling height; answers the height of each page.</summary>
    private static List<int> Arrange(Entry[] entries)
    {
        var heights = new List<int>();
        int x = 0, y = 0, shelf = 0, page = 0;
        foreach (Entry entry in entries.OrderByDescending(e => e.Picture.Height).ThenBy(e => e.Name, StringComparer.Ordinal))
        {
            int width = entry.Picture.Width + 2 * Margin, height = entry.Picture.Height + 2 * Margin;
            if (x + width > PageWidth) { y += shelf; x = shelf = 0; }
            if (y + height > LargestHeight) { heights.Add(y + shelf); page++; x = y = shelf = 0; }
            (entry.X, entry.Y, entry.Page) = (x + Margin, y + Margin, page);
            x += width;
            shelf = Math.Max(shelf, height);
        }
        heights.Add(y + shelf);
        return heights;
    }

    /// <summary>Edges run on into the margin, so that neighbours never shine through; tiles go on with their other side.</summary>
    private static Texture Paint(IEnumerable<Entry> entries, int height, int page)
    {
        var pixels = new uint[PageWidth * height];
        foreach (Entry entry in entries)
        {
            (int w, int h) = (entry.Picture.Width, entry.Picture.Height);
            bool tiles = entry.Name.EndsWith("-tile", StringComparison.Ordinal);
            for (int row = -Margin; row < h + Margin; row++)
                for (int column = -Margin; column < w + Margin; column++)
                {
                    int sx = tiles ? (column % w + w) % w : Math.Clamp(column, 0, w - 1), sy = tiles ? (row % h + h) % h : Math.Clamp(row, 0, h - 1);
                    pixels[(height - 1 - entry.Y - row) * PageWidth + entry.X + column] = entry.Picture.Pixels[sy * w + sx];
                }
        }
        return new Texture(PageWidth, height, pixels) { Name = "Atlas/" + page, HasMips = true, Filter = TextureFilter.Trilinear };
    }

    private static void Add(PieceBuild build, Entry entry, Texture page, LookFile look)
    {
        var place = new Rect(entry.X, page.Height - entry.Y - entry.Picture.Height, entry.Picture.Width, entry.Picture.Height);
        look.Slices.TryGetValue(entry.Name.Replace("slice/", ""), out LookFile.Slice? slice);
        Vector4 border = slice is null ? default : new Vector4(slice.Insets[0], slice.Insets[3], slice.Insets[2], slice.Insets[1]) * entry.Scale;
        var sprite = new Sprite(page, place, border: border, unitsPerPixel: 1 / entry.Scale)
        {
            Name = entry.Name,
            IsGlyph = entry.Name.StartsWith("glyph/", StringComparison.Ordinal),
            Larger = slice is { Larger.Length: > 0 } ? new Sprite(null) { Name = "slice/" + slice.Larger } : null,
            LargerFrom = slice?.From ?? 0,
        };
        build.BuiltIn(entry.Name, sprite);
        if (slice is not null && entry.Name.EndsWith("-s", StringComparison.Ordinal)) build.BuiltIn(entry.Name[..^2], sprite); // the name without a size fits every place
    }
}
