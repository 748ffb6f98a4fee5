/*
 * Assembles the machine of each body from its preview parts, dresses it in the body's first colour
 * and own sticker, and stores the rendered picture.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A picture of a whole machine with each body, for banners and boxes.</summary>
internal sealed class MachinePicturesStep : Step
{
    public override string Name => "machine pictures";
    public override IReadOnlyList<string> After => ["tables"];
    public override IReadOnlyList<string> Code => ModelCode.Of("Machines", "Drawing", "Preview", "Pictures");

    public static string PathOf(string body) => $"machines/{body}.png";

    /// <summary>
    /// Pieces are named after the body, but the stored file after its item id.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        new ModelLibrary(inputs).Bodies.Bodies.Select(body => new Piece(body.Name, build => Write(build, body.Name), body.Name));

    private static void Write(PieceBuild build, string name)
    {
        var library = new ModelLibrary(build);
        BodyDesign body = library.Bodies.Bodies.First(b => b.Name == name);
        // Only the direction of the last vector counts, as its length is normalised away. The
        // picture stays at the full 768 pixels.
        Picture picture = ModelPicture.Draw(
            new MachineModel(library, MachinePreview.Parts(library, body)).Meshes().Select(m => (m.Item1.Mesh!, m.Item2)),
            new Dress(Main: body.Colour(0), Sticker: library.Stickers.Draw(body)),
            new Vector3(.9f, .55f, .95f)
        );
        build.Between(PathOf(body.ItemId.ToString()), picture.ToPng());
    }
}
