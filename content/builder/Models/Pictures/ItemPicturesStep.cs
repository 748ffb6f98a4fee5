/*
 * Makes one piece of work for each item id, which draws the item once and stores it as PNG in
 * three sizes. Draw picks the source by category: a rendered part, rendered track pieces, or a
 * drawing from the item table. Ids and PathOf are also what the sheets are built from, so a change
 * to either reaches both steps.
 */
using System.Text.Json.Nodes;
using Tavrin.Protocol;

namespace Tavrin.Content.Models;

/// <summary>A picture of every item, in the largest size and in two smaller ones that the sheets take over.</summary>
internal sealed class ItemPicturesStep : Step
{
    /// <summary>
    /// Divisors of the 768 pixel picture: 256, 128 and 96 pixels. Another divisor should go into
    /// 768 without remainder, because the sheets work out their cells by whole division.
    /// </summary>
    public static readonly (string Name, int Shrink)[] Sizes = [("Large", 3), ("Middle", 6), ("Small", 8)];

    private const string Tracks = "content/models/track.json";

    public override string Name => "item pictures";
    public override IReadOnlyList<string> After => ["tables"];
    public override IReadOnlyList<string> Code =>
        [.. ModelCode.Of("Machines", "Track", "Drawing", "Preview", "Pictures"), "content/builder/Pictures"];

    public static string PathOf(string size, int id) => $"items/{size}/{id}.png";

    /// <summary>The ids that have a picture of their own: the code maps packages and materials to their part, money to its first
    /// item.</summary>
    public static List<int> Ids(Inputs inputs)
    {
        JsonArray rows = JsonNode
            .Parse(
                inputs.From("tables", "master/ItemMaster.json")
                    ?? throw new ContentException("content/tables", 0, "there is no table of items")
            )!
            .AsArray();
        // Category 2 is left out, category 7 keeps only three subcategories, and category 6 only
        // ids ending in 00.
        return
        [
            .. rows.Select(r => (int)r!["itemId"]!)
                .Where(id =>
                    ItemID.GetCategory(id) is not 2
                    && (ItemID.GetCategory(id) != 7 || ItemID.GetSubCategory(id) is 760 or 761 or 762)
                    && (ItemID.GetCategory(id) != 6 || id % 100 == 0)
                ),
        ];
    }

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        Ids(inputs).Select(id => new Piece(id.ToString(), build => Write(build, id), Given: ""));

    private static void Write(PieceBuild build, int id)
    {
        Picture picture = Draw(build, id);
        // Each size is shrunk from the full picture and not from the size before, so losses don't
        // add up.
        foreach ((string? size, int shrink) in Sizes)
            build.Between(PathOf(size, id), picture.Shrunk(shrink).ToPng());
    }

    private static Picture Draw(PieceBuild build, int id)
    {
        int category = ItemID.GetCategory(id);
        // "&&" binds first: category 1 without the two named ids, or subcategory 502 whatever its
        // category. The two exceptions go on to the item table.
        if (category == 1 && id is not (10590000 or 10690000) || ItemID.GetSubCategory(id) == 502)
            return PartPictures.Part(new ModelLibrary(build), id);
        if (category == 3 && ItemID.GetSubCategory(id) is 301 or 302)
        {
            TrackTable table = ModelTables.Parse<TrackTable>(build, Tracks);
            // An id that is no group is drawn as a group of one.
            return PartPictures.Pieces(
                table,
                table.Groups.FirstOrDefault(g => g.Id == id)?.Members
                    ??
                    [
                        [id, 0],
                    ]
            );
        }
        if (new ItemDrawing(build).Draw(id) is { } drawn)
            return drawn;
        // Reports the gap and still returns a picture, so the files that the sheets ask for get
        // written.
        build.Problem("content/models/items/items.tsv", 0, $"item {id} has no picture");
        return ItemDrawing.Plain(build);
    }
}
