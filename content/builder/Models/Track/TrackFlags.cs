/*
 * Puts four small flags on the outer walls of a piece and supplies the animation that makes them
 * swing. Add hangs a stand with rod, arm and touch box for each flag under the template's root;
 * TrackTemplate.Make calls it for pieces with Flags set. Swing builds the controller for one side,
 * which TrackStep writes beside the template. The two meet only through names: the controller
 * names that start with Controller, and the node "arm" that the clip turns.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>Little flags that reach over the outer walls into the lanes: whoever passes knocks them aside, and they swing back.</summary>
internal static class TrackFlags
{
    public const string Controller = "flag";

    /// <summary>How far a flag reaches over its lane, and where it is touched.</summary>
    private const float Reach = .016f,
        Height = .044f;

    public static void Add(ModelNode root, TrackPiece piece, TrackCurve curve, float pitch, bool mirrored)
    {
        // One group over all lanes, so x counts from the middle of the piece: with 3 lanes at .115
        // the flags stand at -.1725 and .1725, on the wall's top at .05.
        var whole = new LaneGroup(1, piece.Lanes, _ => (0, 0), _ => (1, 1));
        foreach (double t in new[] { .25, .75 })
        foreach (int side in new[] { -1, 1 })
        {
            Frame frame = curve.FrameOf(whole, t);
            Vector3 foot = frame.At(side * piece.Lanes * pitch / 2, .05f);
            // The sign of local X that points over the lanes. Mirroring moves the foot of side -1
            // to the right, so its arm must then point to -X. The controller follows this sign,
            // not side.
            int inwards = mirrored ? side : -side;
            if (mirrored)
                foot.X = -foot.X;
            // The arm swings about its rod: a flag on the right is a flag on the left, turned round.
            ModelNode stand = root.Add(
                    new ModelNode("flag")
                    {
                        Position = foot,
                        Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, inwards > 0 ? 0 : MathF.PI),
                    }
                )
                .With("Animator", ("m_controller", new ControllerRef(Controller + (inwards > 0 ? "_left" : "_right"))))
                .With("SectionGimmick_MachineCollideAnim");
            Soup rod = new Soup().Cylinder(new Vector3(0, -.002f, 0), .0022f, .032f, .0004f, 8, new Paint(0xF6F7F8, Finish.WallTop));
            stand.Add(new ModelNode("rod") { Mesh = ModelMesh.From(rod), Material = "track" });
            Soup cloth = new Soup().Box(
                new Vector3(.019f, .003f, 0),
                new Vector3(.034f, .026f, .0012f),
                0,
                new Paint(0, Finish.Skirt, Mark.Accent)
            );
            // The clip finds this node by its name. The touch box hangs from the stand instead, so
            // it stays in place while the arm swings.
            stand.Add(new ModelNode("arm") { Mesh = ModelMesh.From(cloth), Material = "track" });
            // Machines feel it; rays that look for the floor don't.
            stand
                .Add(new ModelNode("touch") { Layer = "IgnoreRaycast" })
                .With("BoxCollider", ("Center", new Vector3(Reach / 2, Height - .05f, 0)), ("Size", new Vector3(Reach, .008f, .004f)));
        }
    }

    /// <param name="way">1 when the machines come from behind the arm.</param>
    public static AnimatorController Swing(string name, int way)
    {
        // Each key becomes one quaternion of four floats, hence Width 4. With way 1, 78 degrees
        // turns an arm along +X towards +Z; the right stand is turned by half a circle, so it
        // needs way -1 to swing towards +Z as well.
        AnimatorState State(string state, float length, params (float Time, float Degrees)[] keys) =>
            new()
            {
                Name = state,
                Clip = new AnimationClip
                {
                    Name = state,
                    Length = length,
                    Curves =
                    [
                        new AnimationCurve
                        {
                            Path = "arm",
                            Property = "rotation",
                            Width = 4,
                            Times = [.. keys.Select(key => key.Time)],
                            Values =
                            [
                                .. keys.Select(key => Quaternion.CreateFromAxisAngle(Vector3.UnitY, -way * key.Degrees * MathF.PI / 180))
                                    .SelectMany(turn => new[] { turn.X, turn.Y, turn.Z, turn.W }),
                            ],
                        },
                    ],
                },
            };
        return new AnimatorController
        {
            Name = name,
            Layers =
            [
                new AnimatorLayer
                {
                    // The swing dies down from 84 degrees over -34, 20, -11 and 5 to 0, so
                    // "invoke" ends in the pose that "idle" holds.
                    Name = "Base",
                    States =
                    [
                        State("idle", .1f, (0, 0), (.1f, 0)),
                        State("invoke", .9f, (0, 0), (.05f, 78), (.16f, 84), (.30f, -34), (.44f, 20), (.58f, -11), (.74f, 5), (.9f, 0)),
                    ],
                },
            ],
        };
    }
}
