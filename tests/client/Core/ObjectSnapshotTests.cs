/*
 * Renders a thumbnail of an object built from coloured squares and reads single pixels to see what
 * was drawn. A square in front and a long trail are there to disturb the picture if they were
 * counted. Afterwards the object and the camera must have their old position, layer, mask and
 * state.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

/// <summary>Draws for real.</summary>
public sealed class ObjectSnapshotTests() : ClientTest(draws: true)
{
    /// <summary>
    /// The layer used for the capture differs from the cards' own layer 3, so a layer that wasn't
    /// restored would be noticed.
    /// </summary>
    private const int SIZE = 64,
        LAYER = 7;

    private static GameObject Card(string name, Color color, Vector3 place, Transform? parent = null)
    {
        var card = new GameObject(name, typeof(MeshFilter), typeof(MeshRenderer)) { Layer = 3 };
        card.GetComponent<MeshFilter>()!.Mesh = new Mesh
        {
            Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        card.GetComponent<MeshRenderer>()!.Material = new Material("Unlit") { Color = color };
        card.Transform.SetParent(parent);
        // Set after the parent, so that place is the final world position whatever the parent's
        // own position.
        card.Transform.Position = place;
        return card;
    }

    [Fact]
    public void The_object_alone_fills_the_picture_and_everything_is_as_before()
    {
        GameObject target = Card("left", Color.Red, new Vector3(40, 5, 0));
        Card("right", Color.Blue, new Vector3(42, 5, 0), target.Transform);
        Card("in the way", Color.Green, new Vector3(41, 5, -1));
        var trail = new GameObject("trail", typeof(TrailRenderer)); // what it leaves behind isn't the object
        trail.GetComponent<TrailRenderer>()!.Width = 0;
        trail.Transform.SetParent(target.Transform);
        trail.Transform.Position = new Vector3(90, 5, 0);
        Frames(2);
        // The two frames before this let the trail begin at x = 90. Moving it to the target now
        // gives it a stretch of 50 units, which would shrink the cards to a few pixels if it were
        // part of the measured size.
        trail.Transform.Position = target.Transform.Position;
        Camera camera = new GameObject("camera", typeof(Camera)).GetComponent<Camera>()!;
        camera.Transform.Position = new Vector3(1, 2, 3);

        Texture picture = ObjectSnapshot.CaptureThumbnail(target, camera, Vector3.Zero, LAYER, SIZE, SIZE, is_alpha_adjusted: true)!;
        Color At(int x, int y) => Color.FromPacked(picture.Pixels[y * SIZE + x]);
        // Together the cards are 4 wide and 2 high. In a square picture they fill the width, red
        // on the left and blue on the right, and leave about a quarter empty above and below.
        Assert.Equal((Color.Red, Color.Blue), (At(4, SIZE / 2), At(SIZE - 5, SIZE / 2)));
        Assert.Equal((Color.Black, Color.Black), (At(SIZE / 2, 4), At(SIZE / 2, SIZE - 5)));
        Assert.DoesNotContain(Color.Green.Packed, picture.Pixels);

        Assert.Equal((new Vector3(40, 5, 0), new Vector3(1, 2, 3)), (target.Transform.Position, camera.Transform.Position));
        Assert.Equal((3, -1, true), (target.Layer, camera.CullingMask, camera.Enabled));
        // An object with nothing to draw gives no picture.
        Assert.Null(ObjectSnapshot.CaptureThumbnail(new GameObject("empty"), camera, LAYER, SIZE, SIZE, is_alpha_adjusted: true));
    }
}
