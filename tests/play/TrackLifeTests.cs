/*
 * Builds the stage of a computed race and checks what stands beside the lanes: the start signal
 * has to change with StartRace, and the flags of section 1 have to react to the passing machines.
 * The stage moves on by one App.RunFrame at a time and is disposed of after the test.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

/// <summary>What moves beside the machines.</summary>
public sealed class TrackLifeTests : IDisposable
{
    private const int Knot = 1003; // begins with a chicane
    private readonly RaceStage m_stage = new();

    public void Dispose() => m_stage.Dispose();

    [Fact]
    public void The_signal_turns_blue_at_the_start_and_machines_knock_flags_aside()
    {
        ComputedRace race = ExampleRace.Run(Knot, 1, ["A"]);
        m_stage.Build(race.Record, race.OwnLane);
        RaceManager manager = m_stage.Manager;
        PropStartSignal signal = manager.GetCourse().PropManageList.StartSignal!;
        Assert.Equal(PropStartSignal.Status.RED_SIGNAL, signal.CurrentStatus);
        manager.StartRace();
        Assert.Equal(PropStartSignal.Status.BLUE_SIGNAL, signal.CurrentStatus);

        Animator[] flags =
        [
            .. manager
                .GetCourse()
                .GetSection(1)!
                .GetComponentsInChildren<SectionGimmick_MachineCollideAnim>()
                .Select(static flag => flag.GetComponent<Animator>()!),
        ];
        HashSet<Animator> knocked = [];
        for (int frame = 0; frame < 180; frame++)
        {
            m_stage.App.RunFrame();
            // Looked at after each frame, because the flags are back at idle in the end. The set
            // holds a flag once, however many frames it spends in invoke.
            knocked.UnionWith(flags.Where(static flag => flag.GetState().Name == "invoke"));
        }
        Assert.Equal(4, flags.Length);
        Assert.Equal(flags.Length, knocked.Count); // two on either side; machines run in both outer lanes
        Assert.All(flags, static flag => Assert.Equal("idle", flag.GetState().Name));
    }
}
