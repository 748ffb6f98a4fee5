using System.Text.Json;
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>One map of the World and when it is open.</summary>
public sealed record WorldMap(
    int Id,
    int Type,
    int OrderId,
    int OpensAfter,
    int BgmId,
    int DailyPlays,
    int MissionCampaignId,
    string Character,
    IReadOnlyList<RaceWorldStageMaster> Stages
)
{
    /// <summary>The end of what has none: maps of the story stay open.</summary>
    public const long Never = 4102444800;

    public bool IsContinuous => Type == Definitions.World.WORLD_TYPE_CONTINUOUS_LIMITED;

    /// <summary>A fair comes round every few weeks, and everything on it begins anew.</summary>
    public bool IsFair => Type == Definitions.World.WORLD_TYPE_EVENT;

    /// <summary>The stretch of time in which the map is open now; nothing when it is closed.</summary>
    public Window? OpenAt(Calendar calendar, long now)
    {
        // Fairs and errands take turns in the order of their ids.
        int turn = Id / 10 % 100 - 1;
        switch (Type)
        {
            case Definitions.World.WORLD_TYPE_EVENT:
                Window week = calendar.Window("week", now);
                return week.Number % WorldMaps.Fairs == turn ? week : null;
            case Definitions.World.WORLD_TYPE_RESTRICTED:
                return Calendar.Weekday(calendar.Day(now)) == turn ? calendar.Window("day", now) : null;
            case Definitions.World.WORLD_TYPE_CONTINUOUS_LIMITED:
                Window weekend = calendar.Window("weekend", now);
                return weekend.Start <= now && now < weekend.End ? weekend : null;
            default:
                return new Window("ever", 0, 0, Never);
        }
    }
}

/// <summary>The World as it stands in the tables, the same for everybody.</summary>
public sealed class WorldMaps
{
    private const string TalkText = "TEXT_ID_WORLD_TALK_",
        OtherTalkText = TalkText + "AGAIN_";
    internal const int Fairs = 4;

    /// <summary>How much weaker each rival is than the first.</summary>
    private static readonly double[] s_behind = [0, 0.06, 0.12, 0.2];

    private readonly Dictionary<int, RaceWorldStageMaster> m_stages;
    private readonly Dictionary<int, int> m_stage_maps;
    private readonly ILookup<int, RaceWorldStageLevelMaster> m_levels;
    private readonly ILookup<int, string> m_other_talks;
    private readonly Dictionary<int, (int Win, int PerLevel)> m_exp;
    private readonly Dictionary<int, double> m_ahead;
    private readonly double[] m_way,
        m_growth;
    private readonly double m_less_of_four;
    private readonly Dictionary<(int, int), double> m_strengths;
    private readonly Dictionary<int, int[]> m_rules;
    private readonly (int RacerLevel, double Strength)[] m_usual;

    public WorldMaps(Economy economy, Masters masters)
    {
        ILookup<int, RaceWorldStageMaster> stages = masters.Rows<RaceWorldStageMaster>().ToLookup(stage => stage.raceWorldMapId);
        All =
        [
            .. economy
                .Rows("world.maps")
                .Select(row => new WorldMap(
                    row.Int("raceWorldMapId"),
                    row.Int("worldType"),
                    row.Int("orderId"),
                    row.Int("opensAfterMap"),
                    row.Int("bgmId"),
                    row.Int("dailyPlays"),
                    row.Int("missionCampaignId"),
                    row.Text("character"),
                    [.. stages[row.Int("raceWorldMapId")]]
                )),
        ];
        m_stages = All.SelectMany(map => map.Stages).ToDictionary(stage => stage.raceWorldStageId);
        m_stage_maps = m_stages.ToDictionary(stage => stage.Key, stage => stage.Value.raceWorldMapId);
        m_levels = masters.Rows<RaceWorldStageLevelMaster>().ToLookup(level => level.raceWorldStageId);
        m_exp = economy.Rows("world.exp").ToDictionary(row => row.Int("raceWorldStageId"), row => (row.Int("winExp"), row.Int("perLevel")));
        m_ahead = economy.Rows("world.ahead").ToDictionary(row => row.Int("mapOrStage"), row => row.Number("levels"));
        m_way = economy.Value("world.growth.way").Deserialize<double[]>()!;
        m_growth = economy.Value("world.growth.strength").Deserialize<double[]>()!;
        m_less_of_four = economy.Value("world.growth.lessOfFour").GetDouble();
        m_strengths = economy
            .Rows("world.difficulty")
            .ToDictionary(row => (row.Int("raceWorldStageId"), row.Int("level")), row => row.Number("share"));
        m_rules = economy.Rows("world.rules").ToDictionary(row => row.Int("raceWorldStageId"), row => row["rules"].Deserialize<int[]>()!);
        m_usual = [.. economy.Rows("world.usual").Select(row => (row.Int("racerLevel"), row.Number("share")))];
        Conditions = masters.Rows<RaceWorldStageUnlockConditionMaster>().ToLookup(row => row.raceWorldStageId);
        Challenges = masters.Rows<RaceWorldStageChallengeMaster>().ToLookup(row => row.raceWorldStageId);
        MapRewards = masters.Rows<RaceWorldMapChallengeMaster>().ToLookup(row => row.raceWorldMapId);
        ILookup<bool, string> talks = masters
            .Rows<TextMaster>()
            .Select(static text => text.id)
            .Where(static id => id.StartsWith(TalkText, StringComparison.Ordinal))
            .ToLookup(static id => id.StartsWith(OtherTalkText, StringComparison.Ordinal));
        Talks = talks[false].ToLookup(StageOf);
        m_other_talks = talks[true].ToLookup(StageOf);

        static int StageOf(string id) => int.Parse(id.Split('_')[^2]);
    }

    public IReadOnlyList<WorldMap> All { get; }

    /// <summary>The pages that are told on a stage of talk, before the first race of a map, or after the first win of a race.</summary>
    public ILookup<int, string> Talks { get; }

    /// <summary>What is told on a stage of talk. Every other time that a fair comes round, its people have something else to say.</summary>
    public IEnumerable<string> TalkOn(RaceWorldStageMaster stage, Calendar calendar, long now) =>
        Map(stage.raceWorldMapId) is { IsFair: true } map
        && map.OpenAt(calendar, now) is { } week
        && week.Number / Fairs % 2 == 1
        && m_other_talks.Contains(stage.raceWorldStageId)
            ? m_other_talks[stage.raceWorldStageId]
            : Talks[stage.raceWorldStageId];

    /// <summary>All of a stage's conditions must hold.</summary>
    public ILookup<int, RaceWorldStageUnlockConditionMaster> Conditions { get; }

    public ILookup<int, RaceWorldStageChallengeMaster> Challenges { get; }

    /// <summary>Rewards of a map by the number of its challenges that were won.</summary>
    public ILookup<int, RaceWorldMapChallengeMaster> MapRewards { get; }

    public WorldMap? Map(int id) => All.FirstOrDefault(map => map.Id == id);

    public WorldMap? MapOf(int stageId) => m_stage_maps.TryGetValue(stageId, out int map) ? Map(map) : null;

    public RaceWorldStageMaster? Stage(int id) => m_stages.GetValueOrDefault(id);

    /// <summary>Numbers of the rules for parts and skills that hold on a stage.</summary>
    public IReadOnlyList<int> RulesOf(int stageId) => m_rules.GetValueOrDefault(stageId) ?? [];

    public int LevelsOf(int stageId) => m_levels[stageId].Select(level => level.level).DefaultIfEmpty(1).Max();

    public RaceWorldStageLevelMaster? Level(int stageId, int level) => m_levels[stageId].FirstOrDefault(row => row.level == level);

    public int Exp(int stageId, int level) =>
        m_exp.TryGetValue(stageId, out (int Win, int PerLevel) exp) ? exp.Win + exp.PerLevel * (level - 1) : 0;

    /// <summary>Who races there: the story's stages begin with machines of their own and end with the best, on others a table tells how
    /// strong they are.</summary>
    /// <param name="racerLevel">At fairs and errands everybody meets machines about as strong as those of his level usually are.</param>
    public List<RivalChoice> Rivals(RivalBook book, int stageId, int level, int racerLevel)
    {
        CatalogueCourse course = RaceCatalogue.Default.Courses[m_stages[stageId].raceCourseId];
        if (RaceCatalogue.Default.Stages.GetValueOrDefault(stageId) is not { } story)
        {
            double strength = m_strengths.GetValueOrDefault((stageId, level), 0.3);
            if (!MapOf(stageId)!.IsContinuous)
                strength += Usual(racerLevel);
            return Near(course.TimeOf(strength));
        }
        double way = m_way[level - 1],
            strong = m_growth[level - 1] - (course.Lanes > 3 ? m_less_of_four : 0),
            // The first levels of a map are ahead, and some stages more than others; the last ones need no more.
            ahead = (m_ahead.GetValueOrDefault(m_stage_maps[stageId]) + m_ahead.GetValueOrDefault(stageId)) * (1 - way);
        IEnumerable<RivalChoice> rivals =
            level == 1
                ? story.Rivals.Select((_, rival) => new RivalChoice(stageId, rival, 1))
                : Near(double.Lerp(book.TimeOf(course.CourseId, stageId, 0), course.TimeOf(strong), way));
        return [.. rivals.Select(rival => rival with { Level = rival.Level + ahead })];

        List<RivalChoice> Near(double time) =>
            book.Nearest(course.CourseId, s_behind.Take(course.Lanes - 1).Select(less => time + less * (course.KitTime - course.BestTime)));
    }

    /// <summary>How strong the machines of racers of a level usually are.</summary>
    public double Usual(int racerLevel)
    {
        int next = Array.FindIndex(m_usual, row => row.RacerLevel > racerLevel);
        if (next < 0)
            return m_usual[^1].Strength;
        (int from, double strength) = m_usual[Math.Max(0, next - 1)];
        return double.Lerp(strength, m_usual[next].Strength, (double)(racerLevel - from) / (m_usual[next].RacerLevel - from));
    }
}
