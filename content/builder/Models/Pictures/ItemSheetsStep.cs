/*
 * Reads the finished item pictures back and bundles them as textures with sprites. Large pictures
 * get a texture each; the other sizes are laid out in a grid on square pages, with one sprite cut
 * out per item. Drawing and cutting use the same cell numbers but count y from opposite edges, so
 * they must change together.
 */
using SkiaSharp;
using Tavrin.Engine;
using Tavrin.Protocol;

namespace Tavrin.Content.Models;

/// <summary>
/// Puts the item pictures into the bundle "Menu/Icon": the small ones together on pages, so that a list of items is
/// drawn in few calls, the large ones alone.
/// </summary>
internal sealed class ItemSheetsStep : Step
{
    private const string Bundle = "Menu/Icon";
    /// <summary>
    /// Empty pixels around each picture, so that smoothing and smaller mip levels don't mix in its
    /// neighbours as quickly.
    /// </summary>
    private const int Page = 1024,
        Margin = 3;

    public override string Name => "item sheets";
    public override IReadOnlyList<string> After => ["tables", "item pictures"];
    public override IReadOnlyList<string> Code => ["content/builder/Models/Pictures", "content/builder/Models/Drawing"];

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        yield return new Piece("Large", build =>
        {
            foreach (int id in ItemPicturesStep.Ids(build))
                WriteAlone(build, id);
        });
        // The side must equal that of the stored picture: 768 / 6 = 128 for Middle and 768 / 8 =
        // 96 for Small.
        foreach ((string? size, int shrink) in ItemPicturesStep.Sizes)
            if (size != "Large")
                yield return new Piece(size, build => WritePages(build, size, ModelPicture.Size / shrink), size);
    }

    /// <summary>
    /// A missing picture stops the build instead of leaving a hole on the page.
    /// </summary>
    private static byte[] Read(Inputs build, string size, int id) =>
        build.From("item pictures", ItemPicturesStep.PathOf(size, id))
        ?? throw new ContentException("content/models/items/items.tsv", 0, $"item {id} has no picture");

    private static void WriteAlone(PieceBuild build, int id)
    {
        var texture = Texture.FromImage(Read(build, "Large", id));
        texture.Name = $"Page/Large/{id}";
        texture.HasMips = true;
        texture.Filter = TextureFilter.Trilinear;
        build.Bundle(Bundle, texture.Name, texture);
        build.Bundle(Bundle, $"Texture/Large/{id}.png", new Sprite(texture) { Name = id.ToString() });
    }

    private static void WritePages(PieceBuild build, string size, int side)
    {
        // Middle: a cell of 134, 7 across, 49 to a page. Small: 102, 10 across, 100 to a page.
        int cell = side + 2 * Margin,
            across = Page / cell,
            number = 0;
        foreach (int[] ids in ItemPicturesStep.Ids(build).Chunk(across * across))
        {
            var picture = Picture.Draw(Page, Page, canvas =>
            {
                for (int i = 0; i < ids.Length; i++)
                {
                    using var image = SKImage.FromEncodedData(Read(build, size, ids[i]));
                    // The remainder gives the column and the quotient the row, counted from the
                    // top. For Middle, i = 8 lands at 137, 137.
                    canvas.DrawImage(image, i % across * cell + Margin, i / across * cell + Margin, new SKSamplingOptions());
                }
            });
            var texture = Texture.FromImage(picture.ToPng());
            texture.Name = $"Page/{size}/{++number}";
            texture.HasMips = true;
            texture.Filter = TextureFilter.Trilinear;
            build.Bundle(Bundle, texture.Name, texture);
            for (int i = 0; i < ids.Length; i++)
            {
                // Sprites count y from the bottom. The same i = 8 gives 1024 - 2 * 134 + 3 = 759,
                // which is 1024 less the picture's lower edge at 265.
                var place = new Rect(i % across * cell + Margin, Page - (i / across + 1) * cell + Margin, side, side);
                var sprite = new Sprite(texture, place) { Name = ids[i].ToString() };
                build.Bundle(Bundle, $"Texture/{size}/{ids[i]}.png", sprite);
                // Costs name their currency or ticket by this path.
                if (size == "Middle" && ItemID.GetCategory(ids[i]) is (>= 5 and <= 8))
                    build.Bundle(Bundle, $"Texture/Consume/{ids[i]}.png", sprite);
            }
        }
    }
}
