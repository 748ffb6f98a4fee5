/*
 * Writes four built-in assets in one piece: two small node trees, for the lane and for the
 * tornado, and the animator controller that each of them refers to by path. Write assembles the
 * trees; Controller and WhirlController describe the layers, states and transitions. Both get
 * their motions from State, which turns short lists of keys into position and rotation curves,
 * with Lift supplying the height that belongs to a tilt.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Race;

/// <summary>The lane of a race: its locator, and what is added to the plain motion when a machine lifts, bounces or rolls.</summary>
internal sealed class RailStep : Step
{
    /// <summary>
    /// These paths are used twice, for storing a controller and for the AssetRef that points to it,
    /// so both stay equal when one is renamed. Added is also the controller's own name.
    /// </summary>
    private const string Folder = "Race/Rail/",
        Added = "added",
        Whirl = "tornado/whirl";
    /// <summary>
    /// Half the distance between the wheels, in the same unit as the heights of the position keys.
    /// </summary>
    private const float HalfTrack = .045f;

    public override string Name => "rail";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("lane", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        build.BuiltIn(Folder + Added, Controller());
        var lane = new NodeData { Name = "RailController" };
        lane.Add("RailController");
        var point = new NodeData { Name = "RailPoint" };
        lane.Children.Add(point);
        var center = new NodeData { Name = "Center" };
        var added = new NodeData { Name = "Added" };
        added.Add("Animator").With("m_controller", new AssetRef(Folder + Added));
        point.Children.AddRange([center, added]);
        // NodeRef takes a node's number in the tree, with the root as 0: RailController 0,
        // RailPoint 1, Center 2, Added 3. It has to reach the node that carries the Animator, so a
        // node put in before Added shifts the number.
        point.Add("RailPoint").With("m_additive_animator", new NodeRef(3));
        build.BuiltIn(Folder + "RailController", lane);
        var special = new NodeData { Name = "TornadoController" };
        var spin = new NodeData { Name = "Spin" };
        build.BuiltIn(Folder + Whirl, WhirlController());
        spin.Add("Animator").With("m_controller", new AssetRef(Folder + Whirl));
        special.Children.Add(spin);
        // Spin, the only child, is node 1 and carries the Animator.
        special.Add("TornadoController").With("m_animator", new NodeRef(1));
        build.BuiltIn(Folder + "tornado/TornadoController", special);
    }

    /// <summary>A special move winds itself up, whirls, and rocks when it is down again.</summary>
    private static AnimatorController WhirlController() =>
        new()
        {
            Name = "whirl",
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States =
                    [
                        State("Rest", 1, loops: false, (0, 0, 0), (1, 0, 0)),
                        State(
                            "In",
                            1,
                            loops: false,
                            (0, 0, 0),
                            (.3f, 0, 25),
                            (.55f, 0, -40),
                            (.72f, 0, -130),
                            (.87f, 0, -240),
                            (1, 0, -360)
                        ),
                        State("Loop", .24f, loops: true, (0, 0, 0), (.08f, 0, -120), (.16f, 0, -240), (.24f, 0, -360)),
                        State("Out", .3f, loops: false, (0, Lift(18), -18), (.1f, Lift(9), 9), (.2f, Lift(4), -4), (.3f, 0, 0)),
                    ],
                    Transitions =
                    [
                        new AnimatorTransition
                        {
                            // In ends at -360 degrees and Loop begins at 0, which is the same
                            // pose, so the change doesn't show. Out likewise ends level, where
                            // Rest stays. No transition leads into In or Out, or out of Loop:
                            // whoever plays the controller has to start those states by name.
                            From = "In",
                            To = "Loop",
                            AtEnd = true,
                        },
                        new AnimatorTransition
                        {
                            From = "Out",
                            To = "Rest",
                            AtEnd = true,
                        },
                    ],
                },
            ],
        };

    /// <summary>
    /// No transition leads into the lifts, the bound or the rolls, so they are started by name from
    /// outside. A lift ends tilted at 12 degrees and stays so until is_lifting is 0. The rolls have
    /// no transition out, but their last key is level, so they add nothing once they have run
    /// through. Mind the signs: lift_r tilts by positive degrees, roll_r by negative ones.
    /// </summary>
    private static AnimatorController Controller() =>
        new()
        {
            Name = Added,
            Parameters = [new AnimatorParameter { Name = "is_bounding" }, new AnimatorParameter { Name = "is_lifting" }],
            Layers =
            [
                // The rest pose is written anew each time, so that the layer above mixes with it and not with itself.
                new AnimatorLayer { Name = "Base", States = [State("Rest", 1, loops: true, (0, 0, 0), (1, 0, 0))] },
                new AnimatorLayer
                {
                    Name = "Additive",
                    States =
                    [
                        new AnimatorState { Name = "None" },
                        State("lift_r", .3f, loops: false, (0, 0, 0), (.12f, Lift(14), 14), (.2f, Lift(10), 10), (.3f, Lift(12), 12)),
                        State("lift_l", .3f, loops: false, (0, 0, 0), (.12f, Lift(14), -14), (.2f, Lift(10), -10), (.3f, Lift(12), -12)),
                        State(
                            "bound",
                            .5f,
                            loops: false,
                            (0, 0, 0),
                            (.06f, .018f, 2),
                            (.12f, .022f, 0),
                            (.18f, .016f, -2),
                            (.25f, 0, 0),
                            (.33f, .008f, -1),
                            (.41f, 0, 0),
                            (.5f, 0, 0)
                        ),
                        // A tilt and no whole turn: only a share of it is played, and a landing ends it at any moment.
                        State(
                            "roll_r",
                            .6f,
                            loops: false,
                            (0, 0, 0),
                            (.1f, Lift(40), -40),
                            (.22f, Lift(55), -55),
                            (.45f, Lift(15), -15),
                            (.6f, 0, 0)
                        ),
                        State(
                            "roll_l",
                            .6f,
                            loops: false,
                            (0, 0, 0),
                            (.1f, Lift(40), 40),
                            (.22f, Lift(55), 55),
                            (.45f, Lift(15), 15),
                            (.6f, 0, 0)
                        ),
                    ],
                    Transitions = [Ends("lift_r", "is_lifting"), Ends("lift_l", "is_lifting"), Ends("bound", "is_bounding")],
                },
            ],
        };

    /// <summary>The middle rises when the machine stands on two wheels.</summary>
    private static float Lift(float degrees) => MathF.Sin(degrees * MathF.PI / 180) * HalfTrack;

    /// <summary>
    /// Leads back to the empty state "None" once the parameter is 0, fading for .15 so that a tilt
    /// isn't cut off. The parameter has to be set while the state plays; if it is 0 from the start,
    /// the condition is already met.
    /// </summary>
    private static AnimatorTransition Ends(string state, string parameter) =>
        new()
        {
            From = state,
            To = "None",
            Fade = .15f,
            Conditions = [new AnimatorCondition { Parameter = parameter, Value = 0 }],
        };

    /// <summary>Keys of time, height and degrees about the way ahead.</summary>
    private static AnimatorState State(string name, float length, bool loops, params (float Time, float Height, float Roll)[] keys)
    {
        // Both curves share these times, so each key must give three numbers for the position and
        // four for the rotation: the eight keys of "bound" make 24 and 32. Keys are listed in
        // rising time, and the last one falls on the clip's length.
        float[] times = [.. keys.Select(k => k.Time)];
        return new AnimatorState
        {
            Name = name,
            IsLooping = loops,
            Clip = new AnimationClip
            {
                Name = name,
                Length = length,
                IsLooping = loops,
                Curves =
                [
                    new AnimationCurve
                    {
                        Property = "position",
                        Width = 3,
                        Times = times,
                        Values = [.. keys.SelectMany(k => new[] { 0, k.Height, 0 })],
                    },
                    new AnimationCurve
                    {
                        Property = "rotation",
                        Width = 4,
                        Times = times,
                        Values = [.. keys.SelectMany(k => Turn(k.Roll))],
                    },
                ],
            },
        };

        static float[] Turn(float degrees)
        {
            // A quaternion holds half the angle: -120 degrees give Z = -.866 and W = .5. Since 0
            // and -360 are the same pose, two keys alone can't describe a whole turn; "Loop"
            // therefore has keys at -120 and -240 between them, and steps should stay below 180
            // degrees to keep their direction.
            var q = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * MathF.PI / 180);
            return [q.X, q.Y, q.Z, q.W];
        }
    }
}
