/*
 * Builds the start gate as its own node under a track piece, and separately the checkered line on
 * the floor. Add sizes the gate from lane count and pitch, has Make shape posts, beam, sign and
 * lamps into one soup, then lets TrackFan put a fan over each post. AddLine writes into a soup
 * that the caller owns, so the line does not belong to the gate node. Both use the same distance
 * along the piece, which keeps the line under the beam.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>The gate over the start line: two posts with a fan each, a beam with the name, five lamps. Views from above hide it: it would
/// cover the line.</summary>
internal static class StartGate
{
    private const float Along = .45f,
        Beam = .300f;

    public static ModelNode Add(ModelNode root, int lanes, float pitch)
    {
        // Posts stand outside the lanes: five lanes at .115 give .2875 + .029 = .3165 from the
        // middle.
        float x = lanes * pitch / 2 + .009f + .020f;
        ModelNode gate = root.Add(new ModelNode("gate") { Mesh = ModelMesh.From(Make(x)), Material = "track" })
            .With("SpecifyCullingTag")
            .With("ExcludeHierarchicalAABB");
        TrackFan.Add(root, gate, new[] { -1, 1 }.Select(side => new Vector3(side * x, Beam + .089f, Along)), Quaternion.Identity);
        return gate;
    }

    /// <param name="x">From the middle to a post.</param>
    private static Soup Make(float x)
    {
        var soup = new Soup();
        Paint post = new(0, Finish.Skirt, Mark.Base),
            accent = new(0, Finish.Skirt, Mark.Accent);
        const float z = Along,
            beam = Beam;
        foreach (float side in new[] { -1f, 1f })
        {
            soup.Box(new Vector3(side * x, beam / 2 - .006f, z), new Vector3(.013f, beam + .012f, .013f), .002f, post);
            soup.Box(new Vector3(side * x, -.008f, z), new Vector3(.034f, .008f, .050f), .002f, post);
            soup.Box(new Vector3(side * x, beam + .018f, z), new Vector3(.020f, .020f, .020f), .004f, accent);
        }
        soup.Box(new Vector3(0, beam + .018f, z), new Vector3(2 * x, .036f, .010f), .002f, post);
        var paint = new Paint(0x12141C, Finish.Plain, Mark.Sign);
        float w = x - .018f,
            h = .0135f;
        foreach (int face in new[] { 1, -1 })
        {
            // The sign lies .0055 from the beam's middle, just clear of its .005 half depth. For
            // face -1 both x and the z offset flip, so the name reads left to right from behind
            // too.
            Corner P(float px, float py) =>
                new(new Vector3(face * px * w, beam + .018f + py * h, z - face * .0055f), FloorPattern.Sign(px / 2 + .5f, py / 2 + .5f), 1);
            soup.Quad(P(-1, -1), P(-1, 1), P(1, 1), P(1, -1), paint);
        }
        for (int i = 0; i < 5; i++)
        {
            var lamp = new Paint(i < 3 ? 0xFF2A1Au : 0x38B8E8u, Finish.TailLamp);
            // The turn comes before the shift, so the lamp tips about its own middle to look back
            // along -z and is then moved under the beam.
            soup.Add(
                new Soup().Cylinder(Vector3.Zero, .0042f, .004f, .0008f, 10, lamp),
                Matrix4x4.CreateRotationX(-MathF.PI / 2) * Matrix4x4.CreateTranslation((i - 2) * .019f, beam - .0065f, z - .002f)
            );
        }
        return soup;
    }

    /// <summary>The line on the floor, one checkered strip a lane.</summary>
    public static void AddLine(Soup soup, int lanes, float half)
    {
        for (int lane = 0; lane < lanes; lane++)
        {
            float from = -half + lane * .115f + .0066f,
                to = from + .115f - .0132f;
            // Picture column 2 holds the checker; u runs from 2.03 to 2.97 columns to keep
            // neighbouring columns from bleeding in.
            Corner F(float fx, float fz, float u, float v) =>
                new(new Vector3(fx, .0004f, fz), new Vector2((2 + .03f + .94f * u) / FloorPattern.Columns, v), 1);
            soup.Quad(
                F(from, Along - .014f, 0, .25f),
                F(from, Along + .014f, 0, .5f),
                F(to, Along + .014f, 1, .5f),
                F(to, Along - .014f, 1, .25f),
                new Paint(0, Finish.Floor, Mark.Floor)
            );
        }
    }
}
