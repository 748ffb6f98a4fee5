namespace Tavrin.Racing;

/// <summary>How a machine does on a course: the middle of some runs with changing luck and lanes.</summary>
/// <param name="Seconds">Of the runs that reached the goal; 0 when none did.</param>
/// <param name="Finished">Share of the runs that reached the goal.</param>
public readonly record struct TrialResult(double Seconds, double Finished)
{
    // What one run in ten that ends beside the track costs: as much as five percent of the time.
    const double LossWorth = 0.5;

    /// <summary>One number to compare builds by; less is better.</summary>
    public double Cost => Finished == 0 ? double.MaxValue : Seconds * (1 + LossWorth * (1 - Finished));
}

/// <summary>Tries machines on one course, all with the same luck.</summary>
public sealed class CourseTrial(RaceCatalogue catalogue, Track track, int laps)
{
    /// <summary>One run without any luck: enough to see which machines are worth more of them. Less is better; who leaves the track comes after all others, the earliest last.</summary>
    public double Glance(MachinePhysics machine)
    {
        var run = MachineRun.Compute(track, laps, machine, catalogue.Constants, 1, 0, Luck.Off);
        return run.HasFinished ? run.LastTime : int.MaxValue - run.Passages.Count;
    }

    public TrialResult Run(MachinePhysics machine, int runs)
    {
        double seconds = 0;
        int finished = 0;
        for (var i = 0; i < runs; i++)
        {
            var lane = 1 + i % track.Lanes;
            var run = MachineRun.Compute(track, laps, machine, catalogue.Constants, lane, 0, Luck.OfLane((ulong)i + 1, lane));
            if (!run.HasFinished) continue;
            finished++;
            seconds += run.LastTime / 1000.0;
        }
        return new TrialResult(finished == 0 ? 0 : seconds / finished, (double)finished / runs);
    }
}
