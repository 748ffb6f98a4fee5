using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class RivalTests
{
    private const int Runs = 24;

    /// <summary>A course on which no slow machine is known makes the first class and the first levels a wall.</summary>
    [Fact]
    public void RivalsAreAsFastAsPlannedOnEveryCourse()
    {
        RivalBook book = new(new Economy());
        foreach (var course in RaceCatalogue.Default.Courses.Values)
        {
            var track = Track.TryLay(RaceCatalogue.Default, course.Sections, out _)!;
            CourseTrial trial = new(RaceCatalogue.Default, track, course.Laps);
            foreach (var planned in new[] { 0.1, 0.3, 0.6, 1 })
            {
                var rival = Assert.Single(book.Nearest(course.CourseId, [course.TimeOf(planned)]));
                var seconds = trial.Run(book.Make(rival, track.HasJump, (0, 0)).Physics, Runs).Seconds;
                var strength = (course.KitTime - seconds) / (course.KitTime - course.BestTime);
                Assert.True(Math.Abs(strength - planned) < 0.06, $"{course.Name}: {strength:0.00} instead of {planned}");
            }
        }
    }
}
