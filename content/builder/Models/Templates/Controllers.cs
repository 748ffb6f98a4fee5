/*
 * Builds the animation controllers of the power switch and of the dampers in code. Both public
 * methods put their states into one layer and leave the clips to Moves, which turns a list of keys
 * into a single position curve for one node. The node is named by its path, so a renamed node in
 * the model needs the same change here. Keys are taken in the order given, without sorting.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>The animation controllers that models bring along.</summary>
public static class Controllers
{
    /// <summary>The power switch's knob slides across, to the right for who looks at it from below.</summary>
    public static AnimatorController Switch() =>
        new()
        {
            Name = "switch",
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States =
                    [
                        new AnimatorState
                        {
                            // The clip takes the knob's x from 0 to -.006 over a length of 1; the
                            // path names the slider below its locator.
                            Name = "switch",
                            Clip = Moves("switch", "pos_power_switch/slider", 1, loops: false, (0, 0, 0, 0), (1, -.006f, 0, 0)),
                        },
                    ],
                },
            ],
        };

    /// <summary>A damper's weight: still, trembling, lifted in the fall, thrown down and up again on landing.</summary>
    public static AnimatorController Damper()
    {
        // Gives the same loops value to the state and to its clip, so that the two can't differ.
        AnimatorState State(string name, float length, bool loops, params (float, float, float, float)[] keys) =>
            new()
            {
                Name = name,
                IsLooping = loops,
                Clip = Moves(name, "weight", length, loops, keys),
            };
        // The states meet at equal heights: fall ends at .0032, where impact begins, and impact
        // ends at 0, where idle begins. If one end changes, the other must follow, or the weight
        // jumps. Idle itself starts and ends at 0, so its loop shows no seam.
        return new AnimatorController
        {
            Name = "damper",
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States =
                    [
                        State("none", 1, loops: false, (0, 0, 0, 0), (1, 0, 0, 0)),
                        State(
                            "idle",
                            .16f,
                            loops: true,
                            (0, 0, 0, 0),
                            (.04f, 0, .0004f, 0),
                            (.08f, 0, 0, 0),
                            (.12f, 0, .0003f, 0),
                            (.16f, 0, 0, 0)
                        ),
                        State("fall", .25f, loops: false, (0, 0, 0, 0), (.25f, 0, .0032f, 0)),
                        State(
                            "impact",
                            .45f,
                            loops: false,
                            (0, 0, .0032f, 0),
                            (.04f, 0, 0, 0),
                            (.14f, 0, .0022f, 0),
                            (.22f, 0, 0, 0),
                            (.30f, 0, .0009f, 0),
                            (.38f, 0, 0, 0),
                            (.45f, 0, 0, 0)
                        ),
                    ],
                    Transitions =
                    [
                        new AnimatorTransition
                        {
                            // Impact already rests at 0 from .38 to .45, so the fade into idle
                            // starts from a still weight. The other states have no transition
                            // here.
                            From = "impact",
                            To = "idle",
                            AtEnd = true,
                            Fade = .05f,
                        },
                    ],
                },
            ],
        };
    }

    /// <summary>
    /// The length is given apart from the keys and isn't checked against them; the clips here keep
    /// the last key's time equal to it, as .25 in fall.
    /// </summary>
    private static AnimationClip Moves(
        string name,
        string path,
        float length,
        bool loops,
        params (float Time, float X, float Y, float Z)[] keys
    ) =>
        new()
        {
            Name = name,
            Length = length,
            IsLooping = loops,
            Curves =
            [
                new AnimationCurve
                {
                    // Width 3 means three numbers in Values for each one in Times, in the order x,
                    // y, z. Fall's two keys give Times 0, .25 and Values 0, 0, 0, 0, .0032, 0.
                    Path = path,
                    Property = "position",
                    Width = 3,
                    Times = [.. keys.Select(k => k.Time)],
                    Values = [.. keys.SelectMany(k => new[] { k.X, k.Y, k.Z })],
                },
            ],
        };
}
