using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class RivalTests
{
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
                double strength = (course.KitTime - seconds) / (course.KitTime - course.BestTime);
                Assert.True(Math.Abs(strength - planned) < 0.06, $"{course.Name}: {strength:0.00} instead of {planned}");
            }
        }
    }
}
