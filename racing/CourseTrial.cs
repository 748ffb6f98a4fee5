namespace Tavrin.Racing;

/// <summary>How a machine does on a course, or on several: the middle of some runs with changing luck and lanes.</summary>
/// <param name="Seconds">Of the runs that reached the goal, once round all courses; 0 when none did.</param>
/// <param name="Finished">Share of the runs that reached the goal.</param>
public readonly record struct TrialResult(double Seconds, double Finished)
{
    // What one run in ten that ends beside the track costs: as much as twenty percent of the time.
    private const double LossWorth = 2;

    /// <summary>One number to compare builds by; less is better.</summary>
    public double Cost => Finished == 0 ? double.MaxValue : Seconds * (1 + LossWorth * (1 - Finished));

    /// <summary>The same for each course; 0 where no run reached the goal.</summary>
    public IReadOnlyList<double> Each { get; init; } = [];

    /// <summary>How much shorter a run is than the other machine's: on average of the courses that both get round, 0 without one.</summary>
    public double SecondsLessThan(TrialResult other)
    {
        List<double> gains =
        [
            .. Each.Zip(other.Each).Where(pair => pair is { First: > 0, Second: > 0 }).Select(pair => pair.Second - pair.First),
        ];
        return gains.Count == 0 ? 0 : gains.Average();
    }
}

/// <summary>Tries machines on one course or on a mix of them, all with the same luck.</summary>
public sealed class CourseTrial(RaceCatalogue catalogue, params IReadOnlyList<(Track Track, int Laps)> courses)
{
    // Longer than any course takes: in a mix it is better to finish slowly than to leave one course out.
    private const double Lost = 120;

    public CourseTrial(RaceCatalogue catalogue, Track track, int laps)
        : this(catalogue, (track, laps)) { }

    public int Courses => courses.Count;

    /// <summary>One run without any luck: enough to see which machines are worth more of them. Less is better; who leaves the track comes
    /// after all others, the earliest last.</summary>
    public double Glance(MachinePhysics machine) =>
        courses.Sum(course =>
        {
            LaneRun run = MachineRun.Compute(course.Track, course.Laps, machine, catalogue.Constants, 1, startMsec: 0, Luck.Off);
            return run.HasFinished ? run.LastTime : (double)int.MaxValue - run.Passages.Count;
        });

    public TrialResult Run(MachinePhysics machine, int runs)
    {
        var results = courses.Select(course => Run(course.Track, course.Laps, machine, runs)).ToList();
        double finished = results.Average(result => result.Finished);
        return new TrialResult(finished == 0 ? 0 : results.Sum(result => result.Finished == 0 ? Lost : result.Seconds), finished)
        {
            Each = [.. results.Select(result => result.Seconds)],
        };
    }

    private TrialResult Run(Track track, int laps, MachinePhysics machine, int runs)
    {
        double seconds = 0;
        int finished = 0;
        for (int i = 0; i < runs; i++)
        {
            int lane = 1 + i % track.Lanes;
            LaneRun run = MachineRun.Compute(
                track,
                laps,
                machine,
                catalogue.Constants,
                lane,
                startMsec: 0,
                Luck.OfLane((ulong)i + 1, lane)
            );
            if (!run.HasFinished)
                continue;
            finished++;
            seconds += run.LastTime / 1000.0;
        }
        return new TrialResult(finished == 0 ? 0 : seconds / finished, (double)finished / runs);
    }
}
