namespace Tavrin.Server.CourseEditing;

/// <summary>Courses to start from: a loop of the pieces that every player has, then those of the catalogue that can be built of what the
/// editor sells.</summary>
internal static class CoursePresets
{
    /// <summary>The small loop; below the catalogue's numbers.</summary>
    public const int StarterLoop = 1000,
        LessonLoop = 999;

    public const int StartSection = 30110199;
    private const int Straight = 30110100,
        Curve = 30120300,
        Changer = 30140100,
        Left = 1;

    /// <param name="sections">What the editor sells.</param>
    public static IEnumerable<Course> BuiltOf(IReadOnlySet<int> sections) =>
        [
            MakeStarterLoop(),
            .. RaceCatalogue
                .Default.Courses.Values.Where(course =>
                    course.Sections.All(section => section.ItemId == StartSection || sections.Contains(section.ItemId))
                )
                .OrderBy(course => course.CourseId)
                .Select(course => course.Record()),
        ];

    public static Course MakeStarterLoop()
    {
        (int Item, int Count)[] runs =
        [
            (StartSection, 1),
            (Straight, 6),
            (Curve, 1),
            (Straight, 3),
            (Curve, 1),
            (Straight, 2),
            (Changer, 1),
            (Straight, 4),
            (Curve, 1),
            (Straight, 3),
            (Curve, 1),
            (Straight, 1),
        ];
        return new Course
        {
            courseId = StarterLoop,
            name = "Starter loop",
            comment = "Twice round the table, once across",
            scenery = Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID,
            sectionList = [.. runs.SelectMany(run => Enumerable.Range(0, run.Count).Select(_ => new CourseSection { itemId = run.Item }))],
        };
    }

    /// <summary>Round to the left; a straight, a left corner and a lane changer close it.</summary>
    public static Course MakeLessonLoop()
    {
        (int Item, int Direction, int Count)[] runs =
        [
            (StartSection, 0, 1),
            (Straight, 0, 2),
            (Curve, Left, 1),
            (Straight, 0, 2),
            (Curve, Left, 1),
            (Straight, 0, 5),
            (Curve, Left, 1),
            (Straight, 0, 1),
        ];
        return new Course
        {
            courseId = LessonLoop,
            name = "First loop",
            comment = "Three sections are still missing",
            scenery = Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID,
            sectionList =
            [
                .. runs.SelectMany(run =>
                    Enumerable.Range(0, run.Count).Select(_ => new CourseSection { itemId = run.Item, direction = run.Direction })
                ),
            ],
        };
    }
}
