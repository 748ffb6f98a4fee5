/*
 * Checks the life of game objects and components: the order of their hooks, destroying, copying,
 * routines, placement in space and fixed steps. The small components in here write each hook call
 * into s_calls, which the tests compare with the expected order. Some effects come at once and
 * others with the next frame, so where Frames is called is part of what is tested.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public class ObjectTests : EngineTest
{
    private static readonly List<string> s_calls = [];

    /// <summary>
    /// The list is static and outlives the instance that xUnit makes for each test, so what the
    /// last test left has to go.
    /// </summary>
    public ObjectTests() => s_calls.Clear();

    private class Caller : Component
    {
        [SceneData]
        public Component? Friend;

        [SceneData]
        public int[] Numbers = [];
        /// <summary>
        /// Without SceneData the field is not carried over to copies.
        /// </summary>
        public int RunTimeState;

        protected override void OnCreated() => s_calls.Add(Name + " created");

        protected override void OnEnabled() => s_calls.Add(Name + " enabled");

        protected override void OnFirstFrame() => s_calls.Add(Name + " first");

        protected override void OnUpdate() => s_calls.Add(Name + " update");

        protected override void OnDisabled() => s_calls.Add(Name + " disabled");

        protected override void OnDestroyed() => s_calls.Add(Name + " destroyed");
    }

    /// <summary>
    /// A lower order updates earlier: this one runs before Caller even though the test adds it
    /// later.
    /// </summary>
    [Order(-5)]
    private sealed class Early : Component
    {
        protected override void OnUpdate() => s_calls.Add("early");
    }

    private sealed class Thrower : Component
    {
        protected override void OnUpdate() => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void Hooks_run_in_their_order()
    {
        var node = new GameObject("a");
        node.AddComponent<Caller>();
        // Both hooks run inside AddComponent, while the first-frame hook waits for a frame.
        Assert.Equal(["a created", "a enabled"], s_calls);
        node.AddComponent<Early>();
        s_calls.Clear();
        Frames(1);
        Assert.Equal(["a first", "early", "a update"], s_calls);

        s_calls.Clear();
        node.SetActive(false);
        node.SetActive(true);
        Frames(1);
        // Switching off and on repeats neither the created nor the first-frame hook.
        Assert.Equal(["a disabled", "a enabled", "early", "a update"], s_calls);
    }

    [Fact]
    public void Destroyed_equals_null_at_once_and_is_removed_later()
    {
        var parent = new GameObject("p");
        var child = new GameObject("c");
        child.Transform.SetParent(parent.Transform);
        Caller component = child.AddComponent<Caller>();
        Transform place = child.Transform;
        s_calls.Clear();
        EngineObject.Destroy(parent);
        // Equality with null is true for a destroyed object although the reference still points to
        // it, and this goes for its children and their components as well.
        Assert.True(parent == null);
        Assert.True(child == null);
        Assert.True(component == null);
        Assert.True(place == null);
        Assert.Empty(s_calls);
        Frames(1);
        Assert.Equal(["c disabled", "c destroyed"], s_calls);
        // Only ReferenceEquals can look for the object itself here, because == treats a destroyed
        // object as null.
        Assert.DoesNotContain(App.Scenes.Active.RootObjects, r => ReferenceEquals(r, parent));
    }

    [Fact]
    public void Copies_point_into_the_copy()
    {
        var root = new GameObject("root");
        var child = new GameObject("child");
        child.Transform.SetParent(root.Transform);
        Caller outside = new GameObject("outside").AddComponent<Caller>();
        Caller a = root.AddComponent<Caller>();
        Caller b = child.AddComponent<Caller>();
        // One friend lies inside the tree to be copied and the other outside. The first must be
        // exchanged for its copy, the second kept.
        a.Friend = b;
        b.Friend = outside;
        a.Numbers = [1, 2];
        a.RunTimeState = 7;

        // Given a component, Instantiate copies its whole object with the children and returns the
        // matching component of the copy.
        Caller copy = EngineObject.Instantiate(a);
        Caller copiedChild = copy.Transform.GetChild(0).GetComponent<Caller>()!;
        Assert.Same(copiedChild, copy.Friend);
        Assert.Same(outside, copiedChild.Friend);
        Assert.Equal([1, 2], copy.Numbers);
        Assert.NotSame(a.Numbers, copy.Numbers);
        Assert.Equal(0, copy.RunTimeState);
    }

    [Fact]
    public void One_exception_stops_nobody_else()
    {
        // Errors may have been counted before, so only the difference is compared.
        int errors = Log.Errors;
        var node = new GameObject("a");
        node.AddComponent<Thrower>();
        node.AddComponent<Caller>();
        s_calls.Clear();
        Frames(2);
        Assert.Equal(["a first", "a update", "a update"], s_calls);
        // The thrower is called again in the second frame, so two frames add two errors.
        Assert.Equal(errors + 2, Log.Errors);
    }

    [Fact]
    public void Routines_start_at_once_and_step_once_a_frame()
    {
        Caller host = new GameObject("host").AddComponent<Caller>();
        var steps = new List<int>();
        IEnumerator Inner()
        {
            steps.Add(10);
            yield return null;
            steps.Add(11);
        }
        IEnumerator Outer()
        {
            steps.Add(1);
            yield return null;
            steps.Add(2);
            yield return Inner();
            steps.Add(3);
            yield return new WaitSeconds(0.1f);
            steps.Add(4);
        }
        // Starting runs the routine up to its first yield, so 1 is there before any frame.
        Routine routine = host.StartRoutine(Outer());
        Assert.Equal([1], steps);
        Frames(1);
        // The inner routine begins in the same frame that reaches it, hence 10 right after 2. When
        // it ends, the outer one also goes on without losing a frame, hence 3 right after 11.
        Assert.Equal([1, 2, 10], steps);
        Frames(1);
        Assert.Equal([1, 2, 10, 11, 3], steps);
        // The wait of 0.1 seconds must outlast three frames and be over after five more.
        Frames(3);
        Assert.False(routine.IsOver);
        Frames(5);
        Assert.True(routine.IsOver);

        Routine hidden = host.StartRoutine(Outer());
        host.GameObject.SetActive(false);
        // Hiding the host ends its routines at once, without a frame.
        Assert.True(hidden.IsOver);
    }

    [Fact]
    public void Space_is_left_handed()
    {
        var camera = new GameObject("camera");
        camera.Transform.Position = new Vector3(0, 0.28f, 0.36f);
        camera.Transform.Angles = new Vector3(40, 180, 0);
        // A turn of 180 degrees looks along -Z and 40 degrees about X tilts the view down, which
        // gives -sin 40 = -0.643 and -cos 40 = -0.766.
        Assert.True(Vector3.Distance(camera.Transform.Forward, new Vector3(0, -0.643f, -0.766f)) < 0.001f);
        Assert.True(Vector3.Distance(camera.Transform.Angles, new Vector3(40, 180, 0)) < 0.01f);
        // Several sets of angles can mean the same rotation, so the rotations are compared and not
        // the numbers.
        foreach (Vector3 angles in (Vector3[])[new(10, 20, 30), new(300, 200, 100), new(0, 359, 1)])
            Assert.True(
                Rotations.Angle(Rotations.FromAngles(angles), Rotations.FromAngles(Rotations.ToAngles(Rotations.FromAngles(angles)))) < 0.1f
            );

        // A point ahead lands in the middle of the picture, one to the right in its right half.
        Camera view = camera.AddComponent<Camera>();
        Vector3 ahead = view.WorldToViewport(camera.Transform.TransformPoint(new Vector3(0.1f, 0, 1)));
        // Z is the distance ahead of the camera, here 1.
        Assert.True(ahead.X > 0.5f && Math.Abs(ahead.Y - 0.5f) < 0.001f && Math.Abs(ahead.Z - 1) < 0.001f);
    }

    [Fact]
    public void Reparenting_keeps_world_or_local_placement()
    {
        var parent = new GameObject("p");
        parent.Transform.Position = new Vector3(1, 2, 3);
        parent.Transform.Angles = new Vector3(0, 90, 0);
        parent.Transform.LocalScale = new Vector3(2);
        var child = new GameObject("c");
        child.Transform.Position = new Vector3(5, 0, 0);
        child.Transform.SetParent(parent.Transform, keepWorldPlacement: true);
        Assert.True(Vector3.Distance(child.Transform.Position, new Vector3(5, 0, 0)) < 1e-4f);
        // Under a parent scaled by 2, the child's own scale has to change for its world scale to
        // stay 1.
        Assert.True(Vector3.Distance(child.Transform.WorldScale, Vector3.One) < 1e-4f);
        Vector3 local = child.Transform.LocalPosition;
        child.Transform.SetParent(null, keepWorldPlacement: false);
        // Without a parent, the kept local position is the world position.
        Assert.Equal(local, child.Transform.Position);

        // A scale of zero cannot be inverted, yet the result must not become NaN.
        parent.Transform.LocalScale = new Vector3(1, 0, 1);
        Assert.False(float.IsNaN(parent.Transform.InverseTransformPoint(Vector3.One).Length()));
    }

    [Fact]
    public void Fixed_steps_follow_real_time_and_stop_at_scale_zero()
    {
        int steps = 0;
        Stepper node = new GameObject("s").AddComponent<Stepper>();
        node.Step = () =>
        {
            steps++;
            Assert.Equal(0.01f, App.Clock.Delta, 5);
        };
        App.Clock.TimeScale = 0.5f;
        Frames(61);
        // About one second at half speed gives half a second of game time, or 50 steps of 0.01;
        // one more or less is allowed for rounding.
        Assert.InRange(steps, 49, 51);
        App.Clock.TimeScale = 0;
        int before = steps;
        Frames(60);
        Assert.Equal(before, steps);
    }

    private sealed class Stepper : Component
    {
        public Action? Step;

        protected override void OnFixedStep() => Step?.Invoke();
    }
}
