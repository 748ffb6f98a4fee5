/*
 * Turns an item id or a row of track pieces into a picture by choosing meshes, a dress and a
 * viewing direction, and handing them to ModelPicture.Draw. Part takes these choices from the
 * item's type, and in a few cases from its model number too. Pieces needs no such choice: it lays
 * the track out first and views it from one fixed corner.
 */
using System.Numerics;
using Tavrin.Protocol;

namespace Tavrin.Content.Models;

/// <summary>Item pictures of everything that has a model.</summary>
internal static class PartPictures
{
    public static Picture Part(ModelLibrary library, int id)
    {
        int type = PartTemplates.Type(id);
        // The subcategory is tested before the library is asked, so items of 502 are built from
        // the library's looks. For other ids a null part ends in an exception that names the item.
        ModelNode root = type switch
        {
            _ when ItemID.GetSubCategory(id) == 502 => new PartTemplates(library.Looks).Cells(id),
            _ => library.Part(id) ?? throw new InvalidDataException($"item {id} has no model to draw"),
        };
        var dress = new Dress();
        // Just these items are painted in their design's first colour with its sticker; the rest
        // keep the plain dress. First throws if no body carries the id.
        if (type == 2 && ItemID.GetCategory(id) == 1)
        {
            BodyDesign design = library.Bodies.Bodies.First(b => b.ItemId == id);
            dress = new Dress(Main: design.Colour(0), Sticker: library.Stickers.Draw(design));
        }
        Vector3 from = type switch
        {
            2 => new Vector3(.72f, .55f, .95f),
            // The one with three blades is seen from lower, between them.
            6 => new Vector3(.3f, PartTemplates.Model(id) == 3 ? .3f : .8f, -1),
            11 => new Vector3(.5f, .35f, 1),
            12 => new Vector3(.75f, .55f, -.8f),
            20 => new Vector3(.75f, 1.25f, .85f),
            21 => new Vector3(.75f, 1, .85f),
            22 => new Vector3(.75f, 1, -.85f),
            31 => new Vector3(.75f, .7f, .85f),
            40 or 41 or 42 or 43 => new Vector3(-1, .32f, .62f),
            50 or 51 or 52 => new Vector3(.1f, 1.35f, .8f),
            53 => new Vector3(.4f, .75f, 1),
            54 => new Vector3(.4f, .45f, 1),
            57 => new Vector3(.3f, .9f, .9f),
            34 => new Vector3(.2f, 1.2f, .9f),
            81 => new Vector3(.62f, .8f, PartTemplates.Model(id) == 4 ? -.95f : .95f),
            _ => new Vector3(.7f, .75f, .9f),
        };
        // Posts and long thin things lie aslant to fill the square.
        Matrix4x4 lean = type switch
        {
            54 => Matrix4x4.CreateRotationZ(-.6f),
            50 or 51 => Matrix4x4.CreateRotationY(.62f),
            52 => Matrix4x4.CreateRotationY(MathF.PI + .62f),
            57 => Matrix4x4.CreateScale(.5f, 2.2f, 1.6f) * Matrix4x4.CreateRotationY(.6f),
            // What is wide and thin draws itself together.
            6 => Matrix4x4.CreateScale(.52f, 1.05f, 1.4f) * Matrix4x4.CreateRotationZ(-.3f),
            81 when PartTemplates.Model(id) == 2 => Matrix4x4.CreateScale(.24f, 2.1f, 1),
            _ => Matrix4x4.Identity,
        };
        // The lean is multiplied in after each node's own placement, so the model tilts and
        // stretches as one about the origin instead of node by node.
        return ModelPicture.Draw(root.All().Where(n => n.Mesh != null).Select(n => (n.Mesh!, n.World * lean)), dress, from);
    }

    /// <summary>One track piece, or several in a row.</summary>
    public static Picture Pieces(TrackTable table, int[][] members)
    {
        // Each member must hold at least two numbers, passed on as a pair in the order given.
        var layout = new CourseLayout(table, members.Select(m => (m[0], m[1])));
        var dress = new Dress(FloorPattern: FloorPattern.Draw(0xFF6A2A));
        return ModelPicture.Draw(
            layout.Pieces.Select(p => (ModelMesh.From(new TrackMesher(p.Piece, p.Curve, table.LanePitch).Visible()), p.Place)),
            dress,
            new Vector3(-.62f, .95f, -.62f)
        );
    }
}
