/*
 * Checks the physics of the engine against one small scene: a floor with a low wall, and a box
 * that stands in for a toy car. Each test builds what it needs from Floor and Toy, then either
 * asks App.Physics directly or runs frames and looks at where the body went. The expected numbers
 * follow from the sizes in those two helpers, so changing a size there shifts distances, depths
 * and resting heights throughout.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public class PhysicsTests : EngineTest
{
    /// <summary>A floor with a wall across at z = 0.5, 5 cm high, as triangles.</summary>
    private static MeshCollider Floor(float size = 1)
    {
        // The corners are wound so that the floor's normal points up and the wall's points to -z,
        // the directions that the casts below expect of their hits.
        MeshCollider collider = new GameObject("floor").AddComponent<MeshCollider>();
        collider.Mesh = new Mesh
        {
            Positions =
            [
                new(-size, 0, -size),
                new(-size, 0, size),
                new(size, 0, size),
                new(size, 0, -size),
                new(-size, 0, 0.5f),
                new(-size, 0.05f, 0.5f),
                new(size, 0.05f, 0.5f),
                new(size, 0, 0.5f),
            ],
            Indices = [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7],
        };
        return collider;
    }

    /// <summary>
    /// The box is centred on the body, so it reaches 0.05 to each side in x, 0.025 in y and 0.075
    /// in z. Those halves are behind most of the expected values here.
    /// </summary>
    private static Rigidbody Toy(Vector3 at, bool trigger = false)
    {
        Rigidbody body = new GameObject("toy").AddComponent<Rigidbody>();
        body.Transform.Position = at;
        body.Mass = 0.17f;
        BoxCollider box = body.GameObject.AddComponent<BoxCollider>();
        box.Size = new Vector3(0.1f, 0.05f, 0.15f);
        box.IsTrigger = trigger;
        return body;
    }

    [Fact]
    public void Casts_find_the_nearest()
    {
        MeshCollider floor = Floor();
        Rigidbody toy = Toy(new Vector3(0, 0.1f, 0));
        toy.IsKinematic = true;
        Assert.True(App.Physics.Raycast(new Vector3(0, 1, 0), -Vector3.UnitY, out RayHit hit));
        Assert.Same(toy, hit.Body);
        // The top of the toy is at 0.1 + 0.025 = 0.125, which a ray from y = 1 meets after 0.875.
        Assert.Equal(0.875f, hit.Distance, 3);
        Assert.True(App.Physics.Raycast(new Vector3(0, 1, 0), -Vector3.UnitY, out hit, ignore: toy));
        Assert.Same(floor, hit.Collider);
        Assert.True(Vector3.Distance(hit.Normal, Vector3.UnitY) < 1e-3f);
        // The toy's top is 0.875 away, so a ray of 0.5 ends in the air.
        Assert.False(App.Physics.Raycast(new Vector3(0, 1, 0), -Vector3.UnitY, out _, distance: 0.5f));

        Span<RayHit> all = new RayHit[4];
        // The buffer has room for four, so the count of two is what was hit, not what fitted.
        Assert.Equal(2, App.Physics.RaycastAll(new Vector3(0, 1, 0), -Vector3.UnitY, all));
        Assert.True(all[0].Distance < all[1].Distance);

        // A box of a machine's size against the wall, over a floor that it nearly touches.
        Assert.True(
            App.Physics.BoxCast(
                new Vector3(0.4f, 0.03f, 0),
                new Vector3(0.05f, 0.025f, 0.075f),
                Quaternion.Identity,
                Vector3.UnitZ,
                out hit
            )
        );
        // The second vector holds half sizes: the front of the box starts at z = 0.075 and the
        // wall stands at 0.5, which leaves 0.425. The underside is 0.005 above the floor, and a
        // hit on the floor would give another distance and normal.
        Assert.InRange(hit.Distance, 0.424f, 0.426f);
        Assert.True(hit.Normal.Z < -0.9f);

        floor.GameObject.Layer = 9;
        // At x = 0.5 the ray passes beside the toy, so with layer 9 masked out nothing is left to
        // hit.
        Assert.False(App.Physics.Raycast(new Vector3(0.5f, 1, 0), -Vector3.UnitY, out _, mask: ~(1 << 9)));
        Span<Collider> found = new Collider[2];
        // These are half sizes too. The first box spans y 0.09 to 0.11 and lies inside the toy;
        // the second spans -0.01 to 0.11 and also cuts the floor.
        Assert.Equal(1, App.Physics.OverlapBox(new Vector3(0, 0.1f, 0), new Vector3(0.01f), Quaternion.Identity, found));
        Assert.Equal(2, App.Physics.OverlapBox(new Vector3(0, 0.05f, 0), new Vector3(0.06f), Quaternion.Identity, found));
    }

    [Fact]
    public void Penetration_says_the_way_out()
    {
        MeshCollider floor = Floor();
        // The underside lies at 0.02 - 0.025 = -0.005, hence the depth of 0.005 below.
        BoxCollider box = Toy(new Vector3(0, 0.02f, 0)).GetComponent<BoxCollider>()!;
        Assert.True(
            App.Physics.Penetration(
                box,
                box.Transform.Position,
                box.Transform.Rotation,
                floor,
                floor.Transform.Position,
                floor.Transform.Rotation,
                out Vector3 way,
                out float depth
            )
        );
        // Either sign passes; only the axis is checked.
        Assert.True(Math.Abs(way.Y) > 0.99f, way.ToString());
        Assert.Equal(0.005f, depth, 3);
        // The pose is an argument: the same box is asked about at y = 0.2 while its body stays
        // where it is.
        Assert.False(
            App.Physics.Penetration(
                box,
                new Vector3(0, 0.2f, 0),
                box.Transform.Rotation,
                floor,
                floor.Transform.Position,
                floor.Transform.Rotation,
                out _,
                out _
            )
        );
        // The top of the box is at 0.045, so the point at 0.09 is 0.045 above it.
        Assert.Equal(0.045f, Vector3.Distance(box.ClosestPoint(new Vector3(0, 0.09f, 0)), new Vector3(0, 0.09f, 0)), 2);
    }

    [Fact]
    public void A_toy_falls_and_comes_to_rest()
    {
        Floor();
        Rigidbody toy = Toy(new Vector3(0, 0.4f, -0.2f));
        toy.Velocity = new Vector3(0.3f, 0, 0);
        toy.AngularVelocity = new Vector3(3, 1, 6);
        float lowest = 1;
        for (int i = 0; i < 300; i++)
        {
            Frames(1);
            lowest = Math.Min(lowest, toy.Position.Y);
        }
        // The toy may come to rest on any face: its centre is then at 0.025, 0.05 or 0.075.
        Assert.InRange(toy.Position.Y, 0.02f, 0.08f);
        // Taken over all frames, because a body that sinks in and is pushed out again would look
        // right at the end. Lying flat its centre is at 0.025, so this allows about 1 cm.
        Assert.True(lowest > 0.015f, $"sank to {lowest}");
        Assert.True(toy.Velocity.Length() < 0.05f);
    }

    [Fact]
    public void Bodies_glide_by_velocity_and_are_drawn_between_steps()
    {
        Rigidbody toy = Toy(Vector3.Zero, trigger: true);
        toy.UsesGravity = false;
        toy.Velocity = new Vector3(0, 0, 3);
        var places = new List<float>();
        for (int i = 0; i < 60; i++)
        {
            Frames(1);
            places.Add(toy.Transform.Position.Z);
        }
        // At 3 units a second and 60 frames a second each frame must move the drawn place by 0.05.
        // A frame without a physics step, or with two, would show as a stall or a jump. The first
        // frames are left out.
        for (int i = 10; i < places.Count; i++)
            Assert.InRange(places[i] - places[i - 1], 0.049f, 0.051f);
        Assert.InRange(toy.Position.Z, 2.8f, 3.1f);
        // A place set by hand has to hold at once, not be blended with the old one near x = 0.
        toy.Transform.Position = new Vector3(5, 0, 0);
        Frames(1);
        Assert.InRange(toy.Transform.Position.X, 4.99f, 5.01f);
    }

    private sealed class Feeler : Component
    {
        public readonly List<string> Felt = [];

        protected override void OnContactEnter(Collider other) => Felt.Add("enter " + other.Name);

        protected override void OnContactLeave(Collider other) => Felt.Add("leave " + other.Name);
    }

    [Fact]
    public void Triggers_report_once_a_step()
    {
        Floor().GameObject.Name = "track";
        Rigidbody toy = Toy(new Vector3(0, 0.03f, 0), trigger: true);
        toy.UsesGravity = false;
        Feeler feeler = toy.GameObject.AddComponent<Feeler>();
        Frames(5);
        // The underside hovers 0.005 above the floor, so nothing touches yet.
        Assert.Empty(feeler.Felt);
        toy.Velocity = new Vector3(0, 0, 1);
        // The box touches the wall while its centre goes from z = 0.425 to 0.575, about nine
        // frames at this speed. Still there must be one enter and one leave.
        Frames(60);
        Assert.Equal(["enter track", "leave track"], feeler.Felt);
    }
}
