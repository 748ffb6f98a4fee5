using Tavrin.Server.Races;

namespace Tavrin.Server;

/// <summary>
/// How fast every known machine is on a course, also on one that a player built: each has run it some times. So a racer of
/// any strength finds a machine there, and not always the same one.
/// </summary>
public sealed class Pace
{
    private const int Trials = 3;

    /// <summary>Seconds that stand for a course on which nobody stays.</summary>
    private const double NobodyFinishes = 60;

    private const double MostLevel = 9;

    /// <summary>What a level takes off a machine's time.</summary>
    private const double GainOfLevel = 0.0132;

    /// <summary>Machines that come into question for somebody, before the own taste decides.</summary>
    private const int Choices = 8;

    private readonly List<(RivalChoice Machine, MachineSheet Sheet, double Time)> m_machines = [];
    private readonly double m_kit,
        m_best;

    public Pace(Course course, int laps)
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        Track track = Track.TryLay(catalogue, course, out string? problem) ?? throw new InvalidDataException(problem);
        HasJump = track.HasJump;
        foreach (CatalogueStage stage in catalogue.Stages.Values.OrderBy(stage => stage.StageId))
        {
            for (int rival = 0; rival < stage.Rivals.Length; rival++)
                m_machines.Add((new RivalChoice(stage.StageId, rival, 1), stage.Rivals[rival].Machine, Time(stage.Rivals[rival].Machine)));
        }
        if (catalogue.Courses.TryGetValue(course.courseId, out CatalogueCourse? known))
        {
            m_kit = known.KitTime;
            m_best = known.BestTime;
        }
        else
        {
            m_best = 0.96 * Math.Min(m_machines.Min(machine => machine.Time), NobodyFinishes);
            m_kit = Math.Max(Math.Min(Middle([.. catalogue.Kits.Select(kit => Time(kit.Machine))]), NobodyFinishes), 1.1 * m_best);
        }

        double Time(MachineSheet sheet)
        {
            MachinePhysics physics = MachineBuild.OfRival(catalogue, sheet, jumpCourse: HasJump);
            return Middle([
                .. Enumerable
                    .Range(0, Trials)
                    .Select(trial => Race.Run(track, laps, catalogue.Constants, (ulong)trial + 1, [new Racer(physics, 1)])[0])
                    .Select(run => run.HasFinished ? run.LastTime / 1000.0 : double.PositiveInfinity),
            ]);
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
                    // A machine that leaves the track isn't asked how fast it was.
                    double level = double.IsInfinity(machine.Time)
                        ? 1
                        : Math.Clamp(1 + (machine.Time / wanted - 1) / GainOfLevel, 1, MostLevel);
                    double away = double.IsInfinity(machine.Time)
                        ? 1000
                        : Math.Abs(machine.Time * (1 - GainOfLevel * (level - 1)) / wanted - 1) * 100 + level / 4;
                    return (machine.Machine, level, away);
                })
                .OrderBy(machine => machine.away)
                .Take(Choices),
        ];
        // Machines that fit much worse than the best one only make up the number.
        fitting.RemoveAll(machine => machine.Away > fitting[0].Away + 1.5);
        (RivalChoice choice, double chosenLevel, _) = new Chance(taste, "machine").Pick(fitting);
        return choice with { Level = chosenLevel };
    }

    private static double Middle(List<double> times)
    {
        times.Sort();
        return times[times.Count / 2];
    }
}
