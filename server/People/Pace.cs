using Tavrin.Server.Races;

namespace Tavrin.Server;

/// <summary>
/// How fast every known machine is on a course, also on one that a player built: each has run it some times. So a racer of
/// any strength finds a machine there, and not always the same one.
/// </summary>
public sealed class Pace
{
    private const ulong Trials = 5;

    /// <summary>Seconds that stand for a course on which nobody stays.</summary>
    private const double NobodyFinishes = 60;

    /// <summary>Levels at which the machines are tried. Between them the time falls evenly; how much a level brings depends on the course:
    /// where there are jumps, they brake for them.</summary>
    private static readonly int[] s_levels = [1, 6, 12, 19];

    /// <summary>Machines that come into question for somebody, before the own taste decides.</summary>
    private const int Choices = 8;

    private readonly (RivalChoice Machine, MachineSheet Sheet, double[] Times)[] m_machines;
    private readonly double m_kit,
        m_best;

    public Pace(Course course, int laps)
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        Track track = Track.TryLay(catalogue, course, out string? problem) ?? throw new InvalidDataException(problem);
        HasJump = track.HasJump;
        m_machines = SideBySide.Select(
            [
                .. catalogue
                    .Stages.Values.OrderBy(stage => stage.StageId)
                    .SelectMany(stage => stage.Rivals.Select((rival, i) => (new RivalChoice(stage.StageId, i, 1), rival.Machine))),
            ],
            ((RivalChoice Choice, MachineSheet Sheet) rival) =>
                (
                    rival.Choice,
                    rival.Sheet,
                    s_levels.Select(level => Time(rival.Sheet, level)).TakeWhile(static time => !double.IsInfinity(time)).ToArray()
                )
        );
        if (catalogue.Courses.TryGetValue(course.courseId, out CatalogueCourse? known))
        {
            m_kit = known.KitTime;
            m_best = known.BestTime;
        }
        else
        {
            m_best = 0.96 * Math.Min(m_machines.Min(machine => machine.Times.FirstOrDefault(NobodyFinishes)), NobodyFinishes);
            m_kit = Math.Max(Math.Min(Middle([.. catalogue.Kits.Select(kit => Time(kit.Machine, 1))]), NobodyFinishes), 1.1 * m_best);
        }

        // From the second level on nobody is there who doesn't stay on the track.
        double Time(MachineSheet sheet, int level)
        {
            MachinePhysics physics = MachineBuild.OfRival(catalogue, sheet, level: level, jumpCourse: HasJump);
            List<double> times = [];
            for (ulong trial = 1; trial <= Trials; trial++)
            {
                LaneRun run = Race.Run(track, laps, catalogue.Constants, trial, [new Racer(physics, 1)])[0];
                if (!run.HasFinished && level > 1)
                    return double.PositiveInfinity;
                times.Add(run.HasFinished ? run.LastTime / 1000.0 : double.PositiveInfinity);
            }
            return Middle(times);
        }
    }

    public bool HasJump { get; }

    /// <summary>The time in seconds that fits a strength: 0 is an unchanged kit, 1 the best that parts alone can do.</summary>
    public double TimeOf(double share) => m_kit - share * (m_kit - m_best);

    /// <summary>A machine for somebody of a strength. The taste decides among those that fit.</summary>
    /// <param name="allowed">Rules of the race, if it has any.</param>
    public RivalChoice Choose(double share, ulong taste, Func<MachineSheet, bool>? allowed = null)
    {
        double wanted = TimeOf(share);
        List<(RivalChoice Machine, double Level, double Away)> fitting =
        [
            .. m_machines
                .Where(machine => allowed is null || allowed(machine.Sheet))
                .Select(machine =>
                {
                    (double level, double time) = LevelFor(machine.Times, wanted);
                    return (machine.Machine, level, away: Math.Abs(time / wanted - 1) * 100 + level / 8);
                })
                .OrderBy(machine => machine.away)
                .Take(Choices),
        ];
        // Machines that fit much worse than the best one only make up the number.
        fitting.RemoveAll(machine => machine.Away > fitting[0].Away + 1.5);
        (RivalChoice choice, double chosenLevel, _) = new Chance(taste, "machine").Pick(fitting);
        return choice with { Level = chosenLevel };
    }

    /// <summary>The level at which a machine comes nearest to a time, and what it needs then. One that leaves the track comes last.</summary>
    private static (double Level, double Time) LevelFor(double[] times, double wanted)
    {
        if (times.Length == 0)
            return (s_levels[0], double.PositiveInfinity);
        if (times[0] <= wanted)
            return (s_levels[0], times[0]);
        int next = Array.FindIndex(times, time => time <= wanted);
        if (next < 0)
            return (s_levels[times.Length - 1], times[^1]);
        double part = (times[next - 1] - wanted) / (times[next - 1] - times[next]);
        return (double.Lerp(s_levels[next - 1], s_levels[next], part), wanted);
    }

    private static double Middle(List<double> times)
    {
        times.Sort();
        return times[times.Count / 2];
    }
}
