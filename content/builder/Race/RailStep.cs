using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Race;

/// <summary>The lane of a race: its locator, and what is added to the plain motion when a machine lifts, bounces or rolls.</summary>
internal sealed class RailStep : Step
{
    private const string Folder = "Race/Rail/", Added = "added";
    private const float HalfTrack = .045f;

    public override string Name => "rail";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("lane", Write, "")];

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
        point.Add("RailPoint").With("m_additive_animator", new NodeRef(3));
        build.BuiltIn(Folder + "RailController", lane);
        var special = new NodeData { Name = "TornadoController" };
        special.Add("TornadoController");
        build.BuiltIn(Folder + "tornado/TornadoController", special);
    }

    private static AnimatorController Controller() => new()
    {
        Name = Added,
        Parameters = [new AnimatorParameter { Name = "is_bounding" }, new AnimatorParameter { Name = "is_lifting" }],
        Layers =
        [
            // The rest pose is written anew each time, so that the layer above mixes with it and not with itself.
            new AnimatorLayer { Name = "Base", States = [State("Rest", 1, true, (0, 0, 0), (1, 0, 0))] },
            new AnimatorLayer
            {
                Name = "Additive",
                States =
                [
                    new AnimatorState { Name = "None" },
                    State("lift_r", .3f, false, (0, 0, 0), (.12f, Lift(14), 14), (.2f, Lift(10), 10), (.3f, Lift(12), 12)),
                    State("lift_l", .3f, false, (0, 0, 0), (.12f, Lift(14), -14), (.2f, Lift(10), -10), (.3f, Lift(12), -12)),
                    State("bound", .5f, false, (0, 0, 0), (.06f, .018f, 2), (.12f, .022f, 0), (.18f, .016f, -2), (.25f, 0, 0), (.33f, .008f, -1), (.41f, 0, 0), (.5f, 0, 0)),
                    State("roll_r", .6f, false, (0, 0, 0), (.15f, .03f, -90), (.3f, .05f, -180), (.45f, .03f, -270), (.6f, 0, -360)),
                    State("roll_l", .6f, false, (0, 0, 0), (.15f, .03f, 90), (.3f, .05f, 180), (.45f, .03f, 270), (.6f, 0, 360)),
                ],
                Transitions = [Ends("lift_r", "is_lifting"), Ends("lift_l", "is_lifting"), Ends("bound", "is_bounding")],
            },
        ],
    };

    /// <summary>The middle rises when the machine stands on two wheels.</summary>
    private static float Lift(float degrees) => MathF.Sin(degrees * MathF.PI / 180) * HalfTrack;

    private static AnimatorTransition Ends(string state, string parameter) => new() { From = state, To = "None", Fade = .15f, Conditions = [new AnimatorCondition { Parameter = parameter, Value = 0 }] };

    /// <summary>Keys of time, height and degrees about the way ahead.</summary>
    private static AnimatorState State(string name, float length, bool loops, params (float Time, float Height, float Roll)[] keys)
    {
        float[] times = [.. keys.Select(k => k.Time)];
        return new AnimatorState
        {
            Name = name, IsLooping = loops,
            Clip = new AnimationClip
            {
                Name = name, Length = length, IsLooping = loops,
                Curves =
                [
                    new AnimationCurve { Property = "position", Width = 3, Times = times, Values = [.. keys.SelectMany(k => new[] { 0, k.Height, 0 })] },
                    new AnimationCurve { Property = "rotation", Width = 4, Times = times, Values = [.. keys.SelectMany(k => Turn(k.Roll))] },
                ],
            },
        };

        static float[] Turn(float degrees)
        {
            Quaternion q = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * MathF.PI / 180);
            return [q.X, q.Y, q.Z, q.W];
        }
    }
}
