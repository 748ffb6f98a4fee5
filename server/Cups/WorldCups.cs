namespace Tavrin.Server.Cups;

/// <summary>Cups that the people hold. Every ten minutes one opens; it follows from the world's seed and its number alone.</summary>
internal static class WorldCups
{
    private const int Every = 600,
        FirstRound = 1200;

    /// <summary>Number of the ten minutes before the year 2026.</summary>
    private const int Before = 2_945_375;

    /// <summary>Cups of players have numbers from here on.</summary>
    public const int FirstOwn = 1_000_000_000;

    /// <summary>A cup nobody entered is forgotten this long after its last round.</summary>
    private const int Remembered = 3600;

    private static readonly string[] s_names =
    [
        "Biscuit tin cup",
        "The long way round",
        "Three laps and tea",
        "The quick one",
        "Rain or shine",
        "Kitchen table cup",
        "Back yard league",
        "Loose screws",
        "Two left wheels",
        "Slow and steady",
        "Fresh batteries",
        "Neighbours' cup",
        "Small wheels",
        "One more round",
    ];

    private static readonly string[] s_texts =
    [
        "Everybody is welcome. Bring a machine that stays on the track.",
        "A few rounds among friends, nothing serious.",
        "First cup here? Just enter and watch.",
        "I built a new machine and want to see what it can do.",
        "Last time it was decided by a hundredth.",
        "Good luck, and mind the last corner.",
    ];

    /// <summary>Cups that may take entrants at a moment, the oldest first. The ones before have begun.</summary>
    public static IEnumerable<int> OpenAt(long now) => Enumerable.Range(Number(now) - FirstRound / Every + 1, FirstRound / Every);

    public static CupDocument? Find(GameServer server, int id, long now)
    {
        if (id < 1 || id > Number(now))
            return null;
        CupRules rules = server.Cups;
        Chance chance = new(server.WorldSeed, "cup", id);
        long openedAt = (id + (long)Before) * Every;
        UserCupPlan plan = chance.Pick(rules.Plans);
        CupDocument cup = new()
        {
            Id = id,
            PlanId = plan.planId,
            Name = s_names[id % s_names.Length], // no two alike stand open side by side
            Text = chance.Pick(s_texts),
            OpenedAt = openedAt,
            Fee = chance.Pick(plan.entryFeeList),
            BodyRule = chance.Percent(20) ? chance.Pick(PartRules.Bodies).raceRegulationGroupId : 0,
            MotorRule = chance.Percent(30) ? chance.Pick(PartRules.Motors).raceRegulationGroupId : 0,
            Starts = [.. Enumerable.Range(0, plan.roundMax).Select(round => openedAt + FirstRound + round * CupRules.Pause)],
        };
        if (now > cup.Starts[^1] + Remembered)
            return null;
        Person host = chance.Pick(server.People.All);
        cup.HostName = host.Name;
        cup.HostProfile = host.ProfileId;
        CatalogueCourse course = chance.Pick([.. RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId)]);
        cup.Course = course.Record();
        cup.Laps = course.Laps;
        return cup;
    }

    private static int Number(long now) => (int)(now / Every - Before);
}
