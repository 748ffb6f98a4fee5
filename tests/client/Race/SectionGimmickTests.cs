/*
 * Checks that a flap which machines touch plays its invoke state while any machine is in contact
 * and goes back to idle after the last has left. The notificator is fed by hand with enter and
 * leave calls in place of real collisions.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Race;

public sealed class SectionGimmickTests : ClientTest
{
    public SectionGimmickTests() => App.AddComponentAssembly(typeof(SectionGimmick).Assembly);

    [Fact]
    public void A_touched_part_rests_only_when_the_last_machine_has_left()
    {
        var node = new GameObject("flap");
        AnimatorState State(string name) =>
            new()
            {
                Name = name,
                Clip = new AnimationClip { Name = name, Length = 0.1f },
            };
        node.AddComponent<Animator>().Controller = new AnimatorController
        {
            Layers = [new AnimatorLayer { Name = "Base", States = [State("idle"), State("invoke")] }],
        };
        node.AddComponent<BoxCollider>();
        node.AddComponent<SectionGimmick_MachineCollideAnim>().EnableGimmick();
        Frames(2);
        SectionGimmick_MachineCollideAnim.Notificator contact = node.GetComponent<SectionGimmick_MachineCollideAnim.Notificator>()!;
        MachineObject first = new GameObject("first").AddComponent<MachineObject>();
        MachineObject second = new GameObject("second").AddComponent<MachineObject>();
        string Now() => node.GetComponent<Animator>()!.GetState().Name;

        contact.EnterCollider(first);
        contact.EnterCollider(second);
        contact.LeaveCollider(first);
        // Sixty frames outlast the 0.1 s clip, so it is the second machine that keeps the state.
        Frames(60);
        Assert.Equal("invoke", Now());
        contact.LeaveCollider(second);
        Frames(10);
        Assert.Equal("idle", Now());
        // This extra leave must not take the count below zero, or the next enter would only bring
        // it back to zero and start nothing.
        contact.LeaveCollider(second); // a contact from before the count began anew
        contact.EnterCollider(first);
        Frames(60);
        Assert.Equal("invoke", Now());
    }
}
