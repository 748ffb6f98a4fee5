/*
 * Measures whether rivals and people drive as fast as their planned strength says, on each course
 * of the catalogue. Each test has a starter made for a planned strength, runs it many times in a
 * CourseTrial and turns the resulting seconds back into a strength to compare.
 */
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class RivalTests
{
    /// <summary>
    /// Runs for each trial; fewer would make the measured strength less steady against the
    /// tolerances below.
    /// </summary>
    private const int Runs = 24;

    /// <summary>A course on which no slow machine is known makes the first class and the first levels a wall.</summary>
    [Fact]
    public void Rivals_are_as_fast_as_planned_on_every_course()
    {
        RivalBook book = new(TestServer.Content);
        foreach (CatalogueCourse course in RaceCatalogue.Default.Courses.Values)
        {
            Track track = course.Track;
            CourseTrial trial = new(RaceCatalogue.Default, track, course.Laps);
            foreach (double planned in new[] { 0.1, 0.3, 0.6, 1 })
            {
                RivalChoice rival = Assert.Single(book.Nearest(course.CourseId, [course.TimeOf(planned)]));
                double seconds = trial.Run(book.Make(rival, track.HasJump, (0, 0)).Physics, Runs).Seconds;
                // Strength is 0 at the kit time and 1 at the best time: with 60 and 50 seconds, a
                // run of 54 gives 6 / 10 = 0.6.
                double strength = (course.KitTime - seconds) / (course.KitTime - course.BestTime);
                Assert.True(Math.Abs(strength - planned) < 0.06, $"{course.Name}: {strength:0.00} instead of {planned}");
            }
        }
    }

    /// <summary>Duels are only as hard as the people's machines: where they brake for jumps, a level more doesn't help them as much.</summary>
    [Fact]
    public async Task People_are_as_fast_as_their_strength_on_every_course()
    {
        await using TestServer server = await TestServer.StartAsync();
        Person person = server.Server.People.All[40];
        foreach (CatalogueCourse course in RaceCatalogue.Default.Courses.Values)
        {
            CourseTrial trial = new(RaceCatalogue.Default, course.Track, course.Laps);
            // 1.05 asks for a little more than the best time, so the formula must hold beyond 1 as
            // well.
            foreach (double planned in new[] { 0.5, 0.8, 1.05 })
            {
                Starter starter = server.Server.People.Starter(person, course.Record(), course.Laps, planned, isAwake: false);
                TrialResult result = trial.Run(starter.Physics, Runs);
                double strength = (course.KitTime - result.Seconds) / (course.KitTime - course.BestTime);
                Assert.True(Math.Abs(strength - planned) < 0.2, $"{course.Name}: {strength:0.00} instead of {planned}");
                // A fast time proves little if the machine seldom arrives, so more than 60 % of
                // the runs must reach the goal.
                Assert.True(result.Finished > 0.6, $"{course.Name}: at {planned} only {result.Finished:0.00} of the runs reach the goal");
            }
        }
    }
}
