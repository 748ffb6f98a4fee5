using System.Text.Json;

namespace Tavrin.Server.Races;

/// <summary>One race of a season. Entries close two minutes before it starts.</summary>
public readonly record struct SeasonSlot(int Index, long StartAt)
{
    public long DeadlineAt => StartAt - 120;
}

/// <summary>A class of the season cup and what its racers are like.</summary>
public sealed record SeasonClass(
    int Step,
    int ClassId,
    int Level,
    string Image,
    string Name,
    double Strength,
    List<SimpleItem> Reward,
    List<SimpleItem> FirstReward
)
{
    public ClassLevel Record =>
        new()
        {
            classId = ClassId,
            level = Level,
            image = Image,
        };
}

/// <summary>A season of races on one course.</summary>
public sealed record SeasonWeek(int Id, long Start, long End, CatalogueCourse Course, IReadOnlyList<SeasonSlot> Slots)
{
    /// <summary>Nothing counts any more in the last half hour.</summary>
    public long CountingAt => End - 1800;

    public string Name => $"{Course.Name} Cup";
}

/// <summary>The season cup's timetable, classes and prizes, the same for everybody.</summary>
public sealed class SeasonPlan
{
    /// <summary>Week of the first season, from Monday 5 January 2026.</summary>
    private const int FirstWeek = 2922;

    private static readonly int[] s_hours = [7, 12, 16, 18, 20, 22];

    private readonly Calendar m_calendar;
    private readonly int[] m_courses;
    private readonly int[][] m_rules;
    private readonly (int From, int To, int Steps)[] m_steps;

    public SeasonPlan(Economy economy, Calendar calendar)
    {
        m_calendar = calendar;
        m_courses = Numbers(economy.Value("season.courses"));
        m_rules = economy.Value("season.rules").Deserialize<int[][]>()!;
        Classes =
        [
            .. economy
                .Rows("season.classes")
                .Select(
                    (row, step) =>
                        new SeasonClass(
                            step,
                            row.Int("classId"),
                            row.Int("level"),
                            row.Text("image"),
                            row.Text("name"),
                            row.Number("share"),
                            row.Items("seasonReward"),
                            row.Items("firstTimeReward")
                        )
                ),
        ];
        JoinPoints = economy.Int("season.racerPoint.join");
        FinishPoints = economy.Int("season.racerPoint.finish");
        PlacePoints = Numbers(economy.Value("season.racerPoint.place"));
        StreakPoints = economy.Int("season.racerPoint.streak");
        MilesFinish = economy.Int("season.miles.finish");
        MilesRetired = economy.Int("season.miles.retired");
        PassPercent = economy.Int("season.miles.passPercent");
        MilesPlace = Numbers(economy.Value("season.miles.place"));
        Size = economy.Int("season.ranking.size");
        m_steps =
        [
            .. economy
                .Value("season.ranking.steps")
                .EnumerateArray()
                .Select(row => (row[0].GetInt32(), row[1].GetInt32(), row[2].GetInt32())),
        ];
        MileRewards =
        [
            .. economy
                .Rows("season.mileRewards")
                .Select(row => new PointReward { point = row.Int("point"), itemList = row.Items("itemList") }),
        ];
    }

    public IReadOnlyList<SeasonClass> Classes { get; }

    // Racer points
    public int JoinPoints { get; }
    public int FinishPoints { get; }
    public int[] PlacePoints { get; }

    /// <summary>For each race by which the season's longest run on the podium grows.</summary>
    public int StreakPoints { get; }

    public int MilesFinish { get; }
    public int MilesRetired { get; }

    /// <summary>So much more has who came back after a long time, in the first week.</summary>
    public int PassPercent { get; }

    public int[] MilesPlace { get; }

    /// <summary>Racers of a class, the player among them.</summary>
    public int Size { get; }

    /// <summary>What miles bring, by the number that it takes.</summary>
    public IReadOnlyList<PointReward> MileRewards { get; }

    public SeasonClass Class(ClassLevel level) => Classes.First(one => one.Image == level.image);

    public SeasonWeek At(long now) => Week((int)m_calendar.Window("season", now).Number);

    public SeasonWeek Season(int id) => Week(id + FirstWeek - 1);

    /// <summary>Numbers of the rules for awakening skills in a season. They take turns. What body skills bring is in the values with which a
    /// machine was entered, so no season can silence those.</summary>
    public IReadOnlyList<int> RulesOf(int season) => m_rules[(season - 1) % m_rules.Length];

    /// <summary>Classes that a place moves its racer; who raced too little doesn't fall.</summary>
    public int Steps(int place, int races)
    {
        int steps = m_steps.First(step => place >= step.From && (place <= step.To || step == m_steps[^1])).Steps;
        return steps < 0 && races < 20 ? 0 : steps;
    }

    /// <summary>Last place of a class that rises and first place that falls; 0 where there is no class above or below.</summary>
    public (int Promoted, int Demoted) Lines(int seasonClass) =>
        (
            seasonClass < Classes.Count - 1 ? m_steps.Last(step => step.Steps > 0).To : 0,
            seasonClass > 0 ? m_steps.First(step => step.Steps < 0).From : 0
        );

    private SeasonWeek Week(int number)
    {
        long first = (long)number * Calendar.SeasonDays + 4; // a Monday
        List<SeasonSlot> slots = [];
        for (long day = first; day < first + Calendar.SeasonDays; day++)
        {
            foreach (int hour in s_hours)
                slots.Add(new SeasonSlot(slots.Count + 1, m_calendar.At(day, hour)));
        }
        int id = Math.Max(1, number - FirstWeek + 1);
        return new SeasonWeek(
            id,
            m_calendar.At(first, 4),
            m_calendar.At(first + Calendar.SeasonDays, 4),
            RaceCatalogue.Default.Courses[m_courses[id % m_courses.Length]],
            slots
        );
    }

    private static int[] Numbers(JsonElement list) => [.. list.EnumerateArray().Select(number => number.GetInt32())];
}
