/*
 * Runs races on a bare stage and measures in each frame where the own machine, its locator and the
 * camera are. Start comes first in each test: it computes a race, reduces it to the own run,
 * builds it and fills the fields that the rest reads. RunTo and RunUntil then drive the frames and
 * call back after each one, which is where the tests collect their measurements. Positions are
 * mostly taken relative to the locator or the camera, so that the shape of the course cancels out.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Showing;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>What is seen of a race, frame by frame at 60 a second.</summary>
public sealed class RaceMotionTests : IDisposable
{
    private const int Kitchen = 1001,
        LongAttic = 1004;
    private readonly RaceStage m_stage = new();
    /// <summary>
    /// This and the next two are empty until Start has run, and Start replaces them when a test
    /// goes through several courses.
    /// </summary>
    private RaceRecord m_run = null!;
    private RailController m_rail = null!;
    private MachineObject m_machine = null!;

    /// <summary>
    /// Asked for anew at each use, so it follows the manager if that changes its main camera.
    /// </summary>
    private Transform Eye => m_stage.Manager.GetMainCamera()!.Transform;

    /// <summary>The body as seen from its locator, after the last step.</summary>
    private Vector3 Aside => m_rail.RailPoint.Transform.InverseTransformPoint(m_machine.GetComponent<Rigidbody>()!.Position);

    public void Dispose() => m_stage.Dispose();

    /// <summary>The own machine alone, so that no other one's goal takes the camera away.</summary>
    private void Start(int course, string marks = "")
    {
        // The run is cut down and marked before Build, because the stage is to play the changed
        // record. After the start, the event camera is stopped first and only then is the chase
        // camera set on the machine.
        ComputedRace race = ExampleRace.Run(course, 1, ["A"]);
        race.Record.raceRecordList.RemoveAll(run => run.startLane != race.OwnLane);
        RaceRun.Mark(m_run = race.Record.raceRecordList[0], marks);
        m_stage.Build(race.Record, race.OwnLane);
        m_stage.Manager.GetComponent<CameraController>()!.ForceStopEventCamera();
        m_stage.Manager.ChangeTargetChaseCamera(race.OwnLane);
        m_stage.Manager.StartRace();
        m_rail = m_stage.Manager.GetRailController(race.OwnLane)!;
        m_machine = m_rail.GetAttachedMachineObject()!.GetComponent<MachineObject>()!;
    }

    /// <summary>Until the machine enters a record, counted as in the race's list.</summary>
    private void RunTo(int record, Action? each_frame = null) => RunUntil(() => m_rail.CurrentRecordIndex + 1 >= record, each_frame);

    private void RunUntil(Func<bool> is_done, Action? each_frame = null)
    {
        // At most 6000 frames, which is 100 seconds at 60 a second. At least one frame runs before
        // the first question. The callback is left out for the frame that fulfils the condition,
        // so collected values are those from just before it.
        for (int frame = 0; frame < 6000; frame++)
        {
            m_stage.App.RunFrame();
            if (is_done())
                break;
            each_frame?.Invoke();
        }
        // Fails when the frames ran out. The condition is asked a second time here, so it has to
        // give the same answer without a frame in between.
        Assert.True(is_done());
    }

    [Fact]
    public void The_race_is_heard_from_the_second_camera_while_that_is_wanted()
    {
        Start(Kitchen);
        SoundPlayer player = m_machine.GetComponent<SoundPlayer>()!;
        // Moves the second camera 100 up from the main one, so that the two places of listening
        // differ clearly for the same sound.
        m_stage.Manager.GetTemporaryCamera()!.Transform.Position = Eye.Position + new Vector3(0, 100, 0);
        // The elements are computed one after the other, so each reading follows its own switch.
        // The third one shows that switching back works too.
        float[] heard =
        [
            .. new[] { false, true, false }.Select(is_second =>
            {
                m_stage.Manager.ChangeSoundListner(is_second);
                return SoundControlParamUtility.Locate(player, Eye.Position);
            }),
        ];
        Assert.Equal([0, 1, 0], heard);
    }

    [Fact]
    public void On_every_course_the_machine_keeps_to_its_lane_and_the_chase_camera_sees_it()
    {
        foreach (int course in RaceCatalogue.Default.Courses.Keys)
        {
            Start(course);
            // Stops before the last record, so the checks cover the run but not what follows its
            // end.
            RunTo(m_run.sectionRecordList.Count - 1, () =>
            {
                string where = $"course {course}, record {m_rail.CurrentRecordIndex}";
                // The machine may be 0.012 to either side of its locator and no more than 0.002
                // below it. There is no upper limit here, as jumps lift it.
                Assert.True(Math.Abs(Aside.X) < 0.012f && Aside.Y > -0.002f, $"{where}: {Aside} beside its locator");
                // Aims at a point a little above the machine along its own up direction, so that
                // the ground it stands on does not count as hiding it.
                Vector3 sight = m_machine.Transform.Position + m_machine.Transform.Up * 0.04f - Eye.Position;
                // The ray is exactly as long as the line of sight, so things behind the machine
                // are not hit.
                Assert.False(
                    m_stage.App.Physics.Raycast(Eye.Position, Vector3.Normalize(sight), out _, sight.Length(), RaceLayer.BGCollideMask),
                    where + ": hidden"
                );
                Assert.True(Rotations.Angle(Eye.Forward, sight) < 18, where + ": at the edge of the picture");
            });
        }
    }

    [Fact]
    public void Fifty_steps_do_not_show_in_sixty_pictures()
    {
        Start(Kitchen);
        var seen = new List<Vector3>();
        // Positions are taken in the camera's own space, since a stutter that both share would not
        // be seen in the picture.
        RunTo(m_run.sectionRecordList.Count - 1, () => seen.Add(Eye.InverseTransformPoint(m_machine.Transform.Position)));
        // How much the machine's way through the picture bends from frame to frame: curves and joints bend it now and then, a stutter all
        // the time.
        float[] jerks = [.. Enumerable.Range(1, seen.Count - 2).Select(i => (seen[i - 1] - 2 * seen[i] + seen[i + 1]).Length()).Order()];
        // Even motion such as 0, 1, 2 gives 0 - 2 + 2 = 0, while 0, 1, 1 gives a bend of 1. The
        // values are sorted and the one at nine tenths is tested, so a tenth of the frames may
        // bend more.
        Assert.InRange(jerks[jerks.Length * 9 / 10], 0, 0.004f);
    }

    [Fact]
    public void A_jump_carries_into_the_piece_in_which_the_record_lands()
    {
        Start(LongAttic);
        // If no record lands, this is -1, the run stops at once, and the height of 0 fails the
        // next check.
        int landing = m_run.sectionRecordList.FindIndex(static passing => RaceUtility.IsLanding(passing.status));
        float height = 0;
        // Keeps the height of the last frame before the landing piece, as the callback is not
        // called on arrival.
        RunTo(landing, () => height = Aside.Y);
        Assert.InRange(height, 0.01f, 0.15f); // as it comes to that piece
        RunTo(landing + 1);
        Assert.True(m_machine.IsGrounding());
    }

    /// <summary>
    /// Landing repeats the end of the marked range, the record at which the move must be over.
    /// </summary>
    [Theory, InlineData("800000@8-13", 13), InlineData("800000@2-6", 6)] // round a corner; over the lane changer
    public void A_special_move_comes_down_on_its_lane_when_the_record_says(string marks, int landing)
    {
        Start(Kitchen, marks);
        TornadoController move = m_machine.GetComponentInChildren<TornadoController>()!;
        int announced = 0;
        m_stage.Manager.OnSpecialMoveStarted += () => announced++;
        float highest = 0;
        // Begins at normal speed, so that only a slowing down can lower it.
        float slowest = 1;
        bool was_upside_down = false;
        bool had_wind = false;
        Vector3 last = default;
        RunUntil(() => move.IsActivate);
        RunUntil(
            () => !move.IsActivate,
            () =>
            {
                highest = Math.Max(highest, m_machine.Transform.Position.Y);
                slowest = Math.Min(slowest, m_stage.App.Clock.TimeScale);
                // Overwritten in each frame, so in the end it holds the place just before the move
                // ended.
                last = Aside;
                was_upside_down |= move.Transform.Up.Y < -0.5f;
                had_wind |= Eye.GetComponentInChildren<ParticleEffect>() is { Count: > 0 };
            }
        );
        // For landing 13 the time is that of list index 12. The move may end up to 40 milliseconds
        // before or after it.
        Assert.InRange(m_stage.Manager.GetTimer().CurrentTimeMSec - m_run.sectionRecordList[landing - 1].passageTime, -40, 40);
        Assert.InRange(last.Length(), 0, 0.1f);
        Assert.Equal((1, 0.25f, true, true, true), (announced, slowest, highest > 0.1f, was_upside_down, had_wind));
        // Some records later everything must be as before: upright, on the lane, at normal time,
        // and with the wind effect removed, not merely switched off.
        RunTo(landing + 4);
        Assert.True(move.IsStandby && move.Transform.Up.Y > 0.9f && Aside.Length() < 0.012f);
        Assert.Equal(1, m_stage.App.Clock.TimeScale);
        Assert.Null(Eye.GetComponentInChildren<ParticleEffect>(includeInactive: true));
    }

    [Fact]
    public void A_race_stopped_in_the_middle_of_a_special_move_leaves_the_machine_on_its_wheels()
    {
        Start(Kitchen, "800000@8-13");
        TornadoController move = m_machine.GetComponentInChildren<TornadoController>()!;
        // An up direction below -0.5 means more than 120 degrees away from upright, so the race is
        // stopped at the worst moment. No frame runs afterwards: StopRace itself has to put the
        // machine right.
        RunUntil(() => move.Transform.Up.Y < -0.5f);
        m_stage.Manager.StopRace();
        Assert.True(move.IsStandby && move.Transform.Up.Y > 0.9f);
    }

    [
        Theory,
        InlineData("800000@8-13,1@13"),
        InlineData("1@9"),
        InlineData("81@9"),
        InlineData("800000@8-9,4200@10,c000@11,400080@12,3c0000@13,1@15")
    ]
    public void Whatever_ends_a_run_the_machine_stays_on_the_ground_and_time_goes_on(string marks)
    {
        Start(Kitchen, marks);
        // The end of the race is not enough; the machines must also have run down before the final
        // state is looked at.
        RunUntil(() => m_stage.IsOver && m_stage.Manager.IsAllMachinePowerOff());
        m_stage.App.RunFrame();
        Assert.InRange(m_machine.Transform.Position.Y, -0.03f, 0.15f);
        // or it would go on whirring
        Assert.False(m_machine.GetComponentInChildren<TornadoController>(includeInactive: true)?.IsActivate ?? false);
        Assert.Equal(1, m_stage.App.Clock.TimeScale);
    }

    [Fact]
    public void A_lapped_machine_blinks_and_is_whole_again_for_the_replay()
    {
        Start(Kitchen, "5@9");
        Renderer model = m_machine.GetComponentInChildren<MeshRenderer>()!;
        RunTo(9);
        var shown = new List<bool>();
        RunUntil(m_stage.Manager.IsAllMachinePowerOff, () => shown.Add(model.Enabled));
        // Compares each frame with the next and counts the changes: on, off, off, on has two. The
        // lower limit asks for real blinking, the upper one forbids a flicker in nearly every
        // frame.
        Assert.InRange(shown.Zip(shown.Skip(1)).Count(static pair => pair.First != pair.Second), 20, 200);
        // The blinking may have ended on a hidden frame, so getting ready again has to bring the
        // model back.
        m_stage.Manager.ReadyRace();
        Assert.True(model.Enabled && m_machine.GameObject.ActiveInHierarchy);
    }
}
