/*
 * Makes the built-in sprites of the user interface. Pieces hands out one piece for the shared
 * atlas and one for each photograph. For the atlas, Build collects the files through Sources,
 * draws them side by side, has PicturePages paint them into pages and then lets Add cut a sprite
 * from its page, with borders from the look file. Composer uses Sources as well, to find drawings
 * by the same names, so a change to the naming reaches composed pictures too.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Pictures;

/// <summary>
/// Draws the look's slices, icons and glyphs and the screens' sprites into shared pages. A sprite is named after its folder and file:
/// "slice/plate", "icon/coin", "glyph/home", "lane/1".
/// </summary>
public sealed class AtlasStep : Step
{
    public override string Name => "pictures";

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("atlas", Build);
        foreach (string photo in Photos(inputs))
            yield return new Piece(photo, build => AddPhoto(build, photo), photo);
    }

    /// <summary>Every sprite name with its source file.</summary>
    public static SortedDictionary<string, string> Sources(Inputs inputs)
    {
        // A later file replaces an earlier one of the same name. As "*.svg" is searched before
        // "*.png", a PNG takes the place of an SVG with the same group and file name.
        var found = new SortedDictionary<string, string>(StringComparer.Ordinal);
        Add("content/look/slices", _ => "slice");
        Add("content/look/icons", file => file.Contains("/glyphs/") ? "glyph" : "icon");
        Add("content/screens/sprites", file => Path.GetFileName(Path.GetDirectoryName(file)!));
        foreach (string file in inputs.Find("content/screens/sample", "*.svg"))
            found["sample/" + Path.GetFileNameWithoutExtension(file)] = file;
        return found;

        void Add(string folder, Func<string, string> group)
        {
            foreach (string pattern in (string[])["*.svg", "*.png"])
            foreach (string file in inputs.Find(folder, pattern))
                found[group(file) + "/" + Path.GetFileNameWithoutExtension(file)] = file;
        }
    }

    /// <summary>Photographs keep a texture of their own: "photo/title", and "sample/home" for pictures of screens.</summary>
    public static IEnumerable<string> Photos(Inputs inputs) =>
        inputs.Find("content/screens/sample", "*.png").Concat(inputs.Find("content/screens/photo", "*.jpg"));

    /// <summary>
    /// "content/screens/photo/title.jpg" becomes "photo/title".
    /// </summary>
    public static string NameOfPhoto(string file) =>
        Path.GetFileName(Path.GetDirectoryName(file)) + "/" + Path.GetFileNameWithoutExtension(file);

    private static void AddPhoto(PieceBuild build, string file)
    {
        string name = NameOfPhoto(file);
        var texture = Texture.FromImage(build.Bytes(file));
        // Texture and sprite are stored under different names: "photo/title.photo" and
        // "photo/title".
        texture.Name = name + ".photo";
        texture.HasMips = true;
        build.BuiltIn(texture.Name, texture);
        build.BuiltIn(name, new Sprite(texture));
    }

    private static void Build(PieceBuild build)
    {
        var look = LookFile.Read(build);
        SortedDictionary<string, string> sources = Sources(build);
        // Files are read in the Select before AsParallel, so one at a time; the drawing is what
        // runs in parallel. AsOrdered keeps the entries in name order, whichever drawing is done
        // first.
        PicturePages.Entry[] entries =
        [
            .. sources
                .Select(s => (s.Key, s.Value, Bytes: build.Bytes(s.Value)))
                .AsParallel()
                .AsOrdered()
                .Select(s => new PicturePages.Entry(
                    s.Key,
                    PictureDrawer.Draw(s.Value, s.Bytes, ScaleOf(s.Key, s.Value)),
                    ScaleOf(s.Key, s.Value)
                )),
        ];
        Texture[] pages = PicturePages.Paint(entries, "Atlas/", 2048);
        foreach (Texture page in pages)
            build.BuiltIn(page.Name, page);
        // Comes after Paint, because entry.Page picks from the pages that it returned.
        foreach (PicturePages.Entry entry in entries)
            Add(build, entry, pages[entry.Page], look);
    }

    /// <summary>Pixels a canvas unit: things that are shown larger than they are drawn have more.</summary>
    private static float ScaleOf(string name, string file) =>
        name switch
        {
            _ when file.EndsWith(".png", StringComparison.Ordinal) => 1,
            _ when name.StartsWith("glyph/", StringComparison.Ordinal) => 3,
            _ when name.StartsWith("slice/item", StringComparison.Ordinal) || name.StartsWith("slice/rank", StringComparison.Ordinal) => 2,
            _ when name.StartsWith("slice/", StringComparison.Ordinal) || name.StartsWith("tab/", StringComparison.Ordinal) => 1,
            _ => 2,
        };

    private static void Add(PieceBuild build, PicturePages.Entry entry, Texture page, LookFile look)
    {
        // Slices are listed in the look file without their folder: "slice/item-5" is looked up as
        // "item-5". A sprite without an entry gets no border and no larger form.
        look.Slices.TryGetValue(entry.Name.Replace("slice/", ""), out LookFile.Slice? slice);
        // Insets come as left, top, right, bottom, but the border wants left, bottom, right, top.
        // They are measured on the drawing, so they grow with the scale: 10, 12, 10, 14 at scale 2
        // gives 20, 28, 20, 24.
        Vector4 border = slice is null
            ? default
            : new Vector4(slice.Insets[0], slice.Insets[3], slice.Insets[2], slice.Insets[1]) * entry.Scale;
        // The inverse scale undoes the extra pixels: a glyph 24 units wide is drawn at scale 3
        // with 72 pixels and still measures 24. The larger slice is given by name alone, without a
        // texture.
        var sprite = new Sprite(page, entry.PlaceOn(page), border: border, unitsPerPixel: 1 / entry.Scale)
        {
            Name = entry.Name,
            IsGlyph = entry.Name.StartsWith("glyph/", StringComparison.Ordinal),
            Larger = slice is { Larger.Length: > 0 } ? new Sprite(null) { Name = "slice/" + slice.Larger } : null,
            LargerFrom = slice?.From ?? 0,
        };
        build.BuiltIn(entry.Name, sprite);
        // the name without a size fits every place
        if (slice is not null && entry.Name.EndsWith("-s", StringComparison.Ordinal))
            build.BuiltIn(entry.Name[..^2], sprite);
    }
}
