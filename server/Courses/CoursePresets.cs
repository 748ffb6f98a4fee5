using Tavrin.Server.Races;

namespace Tavrin.Server.CourseEditing;

/// <summary>Courses to start from: a loop of the pieces that every player has, then those of the catalogue.</summary>
static class CoursePresets
{
    /// <summary>The small loop; below the catalogue's numbers.</summary>
    public const int StarterLoop = 1000;

    public const int StartSection = 30110199;
    const int Straight = 30110100, Curve = 30120300, Changer = 30140100;

    public static IEnumerable<Course> All => [MakeStarterLoop(), .. RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId).Select(course => course.Record())];

    public static Course? Find(int id) => id == StarterLoop ? MakeStarterLoop() : RaceCatalogue.Default.Courses.GetValueOrDefault(id)?.Record();

    public static Course MakeStarterLoop()
    {
        (int Item, int Count)[] runs =
        [
            (StartSection, 1), (Straight, 6), (Curve, 1), (Straight, 3), (Curve, 1),
            (Straight, 2), (Changer, 1), (Straight, 4), (Curve, 1), (Straight, 3), (Curve, 1), (Straight, 1),
        ];
        return new Course
        {
            courseId = StarterLoop,
            name = "Starter loop",
            comment = "Twice round the table, once across",
            scenery = Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID,
            attributeList = [3],
            sectionList = [.. runs.SelectMany(run => Enumerable.Range(0, run.Count).Select(_ => new CourseSection { itemId = run.Item }))],
            xyz = [0, 0, 0, 1],
        };
    }
}
