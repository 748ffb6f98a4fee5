/*
 * Checks which camera films which sections of a course, and that the start gate is hidden for a
 * view from above. The first test needs only a bare placement plan. The other two run an example
 * race, build its record on the shared stage and then question the course that the stage's manager
 * holds, so Build has to come before GetCourse.
 */
using System.Numerics;
using Tavrin.Client.Race;
using static Tavrin.Client.Race.CameraPlacementList;

namespace Tavrin.Tests.Play;

/// <summary>Who films which piece of a course.</summary>
public sealed class CourseCameraTests : IDisposable
{
    private readonly RaceStage m_stage = new();

    public void Dispose() => m_stage.Dispose();

    [Theory]
    [InlineData(false, "0-20", "21-59")]
    [InlineData(true, "0-20 51-59", "21-50")]
    public void Two_cameras_take_turns_on_a_long_course(bool is_closed, string first, string second)
    {
        List<CameraPlacement> plan = [];
        var settings = new SettingsForAuto(plan, section_count: 60);
        settings.Add(Vector3.UnitX);
        settings.Add(-Vector3.UnitX);
        // Each split ends one camera's turn. Splitting at 20 gives 0-20 and 21-59; on the closed
        // course a second split at 50 hands 51-59 back to the first camera, which then holds two
        // ranges.
        settings.Split(20);
        if (is_closed)
            settings.Split(50);
        Assert.Equal(
            [first, second],
            plan.Select(static camera => string.Join(' ', camera.Range.Select(static range => $"{range.Start}-{range.End}")))
        );
    }

    [Fact]
    public void The_start_gate_stands_before_lenses_but_not_below_a_view_from_above()
    {
        ComputedRace race = ExampleRace.Run(1001, 1, ["A"]);
        m_stage.Build(race.Record, race.OwnLane);
        Course course = m_stage.Manager.GetCourse();
        // The ray starts just above the track of section 0 and goes up one unit, so it hits
        // whatever hangs over the line there.
        Vector3 line = course.GetSection(0)!.Transform.TransformPoint(new Vector3(0, 0.01f, 0.45f));
        Assert.True(IsCovered());
        course.SetBirdEyeCulling(true);
        m_stage.App.RunFrame();
        Assert.False(IsCovered());

        bool IsCovered() => m_stage.App.Physics.Raycast(line, Vector3.UnitY, out _, distance: 1, RaceLayer.ThingsMask, hitTriggers: true);
    }

    [Fact]
    public void Official_courses_bring_a_camera_for_each_piece_and_others_get_some()
    {
        foreach (bool is_official in (bool[])[true, false])
        {
            ComputedRace race = ExampleRace.Run(1003, 1, ["A"]);
            // Without cameras in the record the course has to place its own, and then exactly two
            // are expected.
            if (!is_official)
                race.Record.courseData!.cameraList.Clear();
            m_stage.Build(race.Record, race.OwnLane);
            Course course = m_stage.Manager.GetCourse();
            CameraPlacement?[] cameras =
            [
                .. Enumerable
                    .Range(0, course.GetSectionCount())
                    .Select(piece => course.CameraList!.GetPlacementList(piece, enable_climax: false)),
            ];
            Assert.All(cameras, static camera => Assert.True(camera is { IsNormalPositionCamera: true }));
            Assert.InRange(cameras.Distinct().Count(), is_official ? 4 : 2, is_official ? 12 : 2);
        }
    }
}
