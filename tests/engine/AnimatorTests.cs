/*
 * Runs an Animator through whole engine frames and through steps made by hand, and checks the
 * pose, the state and the calls that come of it. Make puts a Listener and an Animator with a
 * one-layer controller on a single node; Slide supplies clips that move the node along x. A test
 * then calls Play or sets parameters and lets time pass by Frames or by Advance, whose step may be
 * zero. The first state in the list plays without a call to Play.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public class AnimatorTests : EngineTest
{
    private sealed class Listener : Component
    {
        public readonly List<string> Calls = [];

        public void OnHit(string text) => Calls.Add(text);

        public void OnEnd() => Calls.Add("end");
    }

    /// <summary>
    /// Two keys of three numbers each: at time 0 the place is (0, 0, 0), at the time length it is
    /// (to, 0, 0).
    /// </summary>
    private static AnimationClip Slide(string name, float length, float to, bool loops = false, params AnimationEvent[] events) =>
        new()
        {
            Name = name,
            Length = length,
            IsLooping = loops,
            Events = events,
            Curves =
            [
                new AnimationCurve
                {
                    Property = "position",
                    Width = 3,
                    Times = [0, length],
                    Values = [0, 0, 0, to, 0, 0],
                },
            ],
        };

    private static Animator Make(AnimatorTransition[] transitions, params AnimatorState[] states)
    {
        var node = new GameObject("animated");
        node.AddComponent<Listener>();
        Animator animator = node.AddComponent<Animator>();
        animator.Controller = new AnimatorController
        {
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States = states,
                    Transitions = transitions,
                },
            ],
        };
        return animator;
    }

    [Fact]
    public void Time_grows_past_one_and_the_pose_stays()
    {
        Animator animator = Make([], new AnimatorState { Name = "idle" }, new AnimatorState { Name = "in", Clip = Slide("in", 0.5f, 2) });
        animator.Play("in");
        Assert.Equal(0, animator.GetState().NormalizedTime);
        // Half of 0.5 s in 16 frames: the range allows 0.225 to 0.275 s, which fits steps of about
        // a sixtieth of a second.
        Frames(16);
        Assert.InRange(animator.GetState().NormalizedTime, 0.45f, 0.55f);
        Frames(60);
        Assert.True(animator.GetState().NormalizedTime > 2);
        Assert.Equal(2, animator.Transform.LocalPosition.X);

        // What has ended leaves the place to others.
        animator.Transform.LocalPosition = new Vector3(9, 0, 0);
        Frames(1);
        Assert.Equal(9, animator.Transform.LocalPosition.X);

        // Starting at the very end leaves no time to play, yet a step of zero must still write the
        // last pose over the 9.
        animator.Play("in", normalizedTime: 1);
        animator.Advance(0);
        Assert.Equal(2, animator.Transform.LocalPosition.X);
        animator.Play("in");
        animator.Advance(10000);
        Assert.Equal(2, animator.Transform.LocalPosition.X);
    }

    [Fact]
    public void A_motion_that_breaks_off_another_ends_at_the_own_size()
    {
        // The relative curve multiplies the node's own scale: it starts at twice that scale and
        // ends at it.
        static AnimationClip Shrink(string name) =>
            new()
            {
                Name = name,
                Length = 0.5f,
                Curves =
                [
                    new AnimationCurve
                    {
                        Property = "scale",
                        IsRelative = true,
                        Width = 1,
                        Times = [0, 0.5f],
                        Values = [2, 1],
                    },
                ],
            };
        Animator animator = Make(
            [],
            new AnimatorState { Name = "first", Clip = Shrink("first") },
            new AnimatorState { Name = "second", Clip = Shrink("second") }
        );
        animator.Transform.LocalScale = new Vector3(3);
        // With an own scale of 3 the curve runs from 6 down to 3; after 5 frames, about 0.08 of
        // 0.5 s, the scale is near 5.5.
        Frames(5);
        Assert.InRange(animator.Transform.LocalScale.X, 4, 6);
        // The second motion must still build on the own scale of 3. Taking the scale of this
        // moment for it would end near 5.5.
        animator.Play("second");
        Frames(60);
        Assert.Equal(3, animator.Transform.LocalScale.X);
    }

    [Fact]
    public void Zero_time_applies_transitions_at_once()
    {
        Animator animator = Make(
            [
                new AnimatorTransition
                {
                    // No From is given, so this transition isn't tied to one state. OnChangeOnly
                    // makes it wait for a change of the parameter and not just for its value.
                    To = "out",
                    Conditions = [new AnimatorCondition { Parameter = "FlagClose" }],
                    OnChangeOnly = true,
                },
                new AnimatorTransition
                {
                    From = "out",
                    To = "gone",
                    AtEnd = true,
                },
            ],
            new AnimatorState { Name = "in", Clip = Slide("in", 0.2f, 1) },
            new AnimatorState { Name = "out", Clip = Slide("out", 0.2f, 5) },
            new AnimatorState { Name = "gone" }
        );
        animator.SetBool("FlagClose", true);
        Assert.True(animator.GetState().IsName("in"));
        animator.Advance(0);
        Assert.True(animator.GetState().IsName("out"));
        Assert.Equal(Animator.Hash("Base.out"), animator.GetState().FullPathHash);
        Frames(20);
        Assert.True(animator.GetState().IsName("gone"));

        // The flag is still set, and must not pull back what code plays.
        animator.Play("in");
        Frames(3);
        Assert.True(animator.GetState().IsName("in"));
    }

    [Fact]
    public void Unknown_states_count_as_ended()
    {
        Animator animator = Make([], new AnimatorState { Name = "in", Clip = Slide("in", 0.2f, 1) });
        // A name without a state is kept as the current one and counts as run out, so code that
        // waits for the end isn't left waiting.
        animator.Play("no such state");
        Frames(1);
        Assert.True(animator.GetState().IsName("no such state"));
        Assert.True(animator.GetState().NormalizedTime >= 1);
        Frames(1);
        Assert.True(animator.GetState().NormalizedTime > 1);
    }

    [Fact]
    public void Hiding_restarts_and_switching_off_holds()
    {
        Animator animator = Make(
            [],
            new AnimatorState { Name = "first", Clip = Slide("a", 1, 1) },
            new AnimatorState { Name = "second", Clip = Slide("b", 1, 8) }
        );
        animator.SetInt("Rank", 3);
        animator.Play("second");
        Frames(31);
        float x = animator.Transform.LocalPosition.X;
        animator.Enabled = false;
        Frames(10);
        Assert.Equal(x, animator.Transform.LocalPosition.X);
        animator.Enabled = true;
        Assert.True(animator.GetState().IsName("second"));
        // Going inactive and back starts again at the first state, while parameters live on;
        // switching Enabled off and on keeps the state. The int set above reads back as a float.
        animator.GameObject.SetActive(false);
        animator.GameObject.SetActive(true);
        Assert.True(animator.GetState().IsName("first"));
        Assert.Equal(3, animator.GetFloat("Rank"));
    }

    [Fact]
    public void Events_come_once_a_pass()
    {
        AnimationEvent[] events =
        [
            new()
            {
                Time = 0,
                Method = "OnHit",
                Argument = "begin",
            },
            new()
            {
                Time = 0.1f,
                Method = "OnHit",
                Argument = "mid",
            },
            new() { Time = 0.2f, Method = "OnEnd" },
        ];
        // "once" has events at its start, its middle and its very end, so both borders of a pass
        // count.
        Animator animator = Make(
            [],
            new AnimatorState { Name = "once", Clip = Slide("once", 0.2f, 1, loops: false, events) },
            new AnimatorState { Name = "loop", Clip = Slide("loop", 0.2f, 1, loops: true, events[1]) }
        );
        Listener listener = animator.GetComponent<Listener>()!;
        Frames(60);
        Assert.Equal(["begin", "mid", "end"], listener.Calls);
        listener.Calls.Clear();
        animator.Play("once");
        animator.Advance(10000);
        Assert.Equal(["begin", "mid", "end"], listener.Calls);
        listener.Calls.Clear();
        animator.Play("loop");
        // About one second makes five passes of 0.2 s, with "mid" at 0.1, 0.3, 0.5, 0.7 and 0.9 s.
        // The normalized time isn't wrapped at the end of a pass but goes on towards 5.
        Frames(61);
        Assert.Equal(5, listener.Calls.Count);
        Assert.True(animator.GetState().NormalizedTime > 4.9f);
    }
}
