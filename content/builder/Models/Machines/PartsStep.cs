/*
 * Turns part items and stickers into pieces that write models, controllers, textures and sticker
 * data to the bundle "Parts". PartsStep lists the item ids, and Write then picks the output by the
 * type inside the id. Bodies get extra meshes and sticker assets on top of their model. Those
 * assets refer to the shared textures that StickersStep draws, so both steps must build the
 * texture names through StickersStep.PathOf.
 */
using Tavrin.Content.Tables;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Part models for the bundle "Parts", a piece for each item.</summary>
internal sealed class PartsStep : Step
{
    public override string Name => "parts";
    public override IReadOnlyList<string> Code => ModelCode.Of("Machines", "Drawing");

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        // This library supplies the ids alone; Write makes its own from the PieceBuild it is
        // handed.
        var library = new ModelLibrary(inputs);
        foreach (int id in library.PartIds.Concat([ModelLibrary.DualMotor, ModelLibrary.SpacerPart, ModelLibrary.CellsPart, .. Empty]))
            yield return new Piece(id.ToString(), build => Write(build, id), Given: "");
    }

    /// <summary>Items that take a place and show nothing: no cowl, no wing.</summary>
    private static readonly int[] Empty = [10590000, 10690000];

    /// <summary>"02/012/00" for item 10201200.</summary>
    public static string PathOf(int id) => $"{PartTemplates.Type(id):D2}/{PartTemplates.Model(id):D3}/{id % 100:D2}";

    private static void Write(PieceBuild build, int id)
    {
        var library = new ModelLibrary(build);
        var writer = new TemplateWriter(build, "Parts");
        string path = PathOf(id);
        switch (PartTemplates.Type(id))
        {
            case 20:
                ChassisModel chassis = library.Chassis(id);
                writer.Write(path, chassis.Root);
                writer.Write(path + "/side_bumper", chassis.SideBumper);
                writer.Write(path + "/rear_bumper", chassis.RearBumper);
                writer.Controller(path, "switch", Controllers.Switch());
                return;
            // Bodies leave here with their extras, so they never reach the damper check at the
            // end.
            case 2:
                writer.Write(path, library.Part(id)!);
                WriteBodyExtras(build, writer, library, id);
                return;
            // The piece stays in the list but writes nothing. Without this case, an id for which
            // Part gives null would end in the exception below.
            case 34 or 23 or 30 or 32 or 33 or (>= 35 and <= 39):
                // Gears are part of the chassis and accessories lie inside it: the items have no model of their own.
                return;
        }
        // The Empty ids are tested first, so the library is not asked for them and they get a bare
        // node. For other ids a missing model stops the piece.
        ModelNode model = Empty.Contains(id)
            ? new ModelNode("nothing")
            : library.Part(id) ?? throw new ContentException(ModelLibrary.Catalogue, 0, $"part {id} has no model");
        writer.Write(path, model);
        if (model.Has("Animator"))
            writer.Controller(path, "damper", Controllers.Damper());
    }

    /// <summary>The four meshes for cut panels, and the sticker data with the body's own livery.</summary>
    private static void WriteBodyExtras(PieceBuild build, TemplateWriter writer, ModelLibrary library, int id)
    {
        // First throws when no design has this item id, so a body must be in the design table
        // before it can be built.
        BodyDesign design = library.Bodies.Bodies.First(b => b.ItemId == id);
        // The folder ends at the model number, without the last two digits that PathOf adds, so
        // bodies with the same Model would write to the same names.
        string folder = $"02/{design.Model:D3}";
        for (int i = 0; i < 4; i++)
            writer.Write($"{folder}/Meshes/01_{i + 1}", BodyTemplate.Insert(library.Bodies, design, i));
        // Numbers start at 1 as in StickersStep. The assets point to the shared textures by path
        // and nothing is drawn again here.
        for (int number = 1; number <= library.Stickers.Files.Count; number++)
            Sticker(number, StickersStep.PathOf(number));
        string own = $"{folder}/Stickers/own.png";
        build.Bundle("Parts", own, library.Stickers.Draw(design).ToTexture());
        // Stickers.Own must lie outside 1 to Files.Count, or two assets would get the same name.
        Sticker(Stickers.Own, own);

        void Sticker(int number, string texture) =>
            build.Bundle(
                "Parts",
                $"{folder}/Stickers/01_{number}.asset",
                new ObjectData { Type = "BodyDecalData" }.With("DecalTexture", new AssetRef(texture))
            );
    }
}

/// <summary>Stickers that fit every body.</summary>
internal sealed class StickersStep : Step
{
    public override string Name => "stickers";
    public override IReadOnlyList<string> Code => ModelCode.Of("Machines", "Drawing");

    /// <summary>
    /// Pads to two digits: 3 gives "Stickers/03.png".
    /// </summary>
    public static string PathOf(int number) => $"Stickers/{number:D2}.png";

    /// <summary>
    /// A sticker's number is its position in Files plus one, while the piece is named after the
    /// file. A change in the order of Files therefore moves item numbers and textures along with
    /// it.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        new Stickers(inputs).Files.Select(
            (file, i) =>
                new Piece(
                    Path.GetFileNameWithoutExtension(file),
                    build =>
                    {
                        // The first file belongs to the item that ends in 00001, the second to
                        // 00002, and so on.
                        int item = Definitions.Item.SUB_CATEGORY_ITEM_STICKER * 100_000 + i + 1;
                        if (!Tsv.Read(build, TableSources.Items).Rows.Any(row => row.Int("itemId") == item))
                            build.Problem(file, 0, $"{TableSources.Items} has no item {item} for this sticker");
                        build.Bundle("Parts", PathOf(i + 1), new Stickers(build).Draw(i + 1).ToTexture());
                    },
                    Given: ""
                )
        );
}
