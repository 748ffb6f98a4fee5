/*
 * Checks that PhysicsSyncTransformScope(false) holds back moved transforms from physics queries
 * until the outermost scope ends. IsAt casts a ray down from height 3 to tell whether a box is
 * there.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Race;

public sealed class PhysicsScopeTests : ClientTest
{
    [Fact]
    public void What_moves_inside_is_found_at_its_new_place_only_afterwards()
    {
        Transform box = new GameObject("box").AddComponent<BoxCollider>().Transform;
        bool IsAt(float x) => App.Physics.Raycast(new Vector3(x, 3, 0), -Vector3.UnitY, out _);
        Assert.True(IsAt(0));
        box.Position = new Vector3(10, 0, 0);
        using (new PhysicsSyncTransformScope(false))
        {
            // Moves made before the scope are already known inside it.
            Assert.True(IsAt(10)); // moved before
            box.Position = new Vector3(20, 0, 0);
            using (new PhysicsSyncTransformScope(false))
                Assert.False(IsAt(20));
            Assert.False(IsAt(20)); // the outer one still holds
            new GameObject("new").AddComponent<BoxCollider>().Transform.Position = new Vector3(30, 0, 0);
            // A collider created inside is found at once, unlike one that was moved.
            Assert.True(IsAt(30));
        }
        Assert.True(IsAt(20));
        Assert.False(IsAt(10));
    }
}
