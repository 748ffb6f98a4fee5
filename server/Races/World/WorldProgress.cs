using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>How far a player has come on one stage.</summary>
public sealed class StageDocument : Document
{
    /// <summary>Levels that were won.</summary>
    public List<int> Won { get; set; } = [];

    /// <summary>Number of the fair that this belongs to; 0 for what stays for ever.</summary>
    public long Period { get; set; }

    /// <summary>It has been raced, so it isn't new any more.</summary>
    public bool Raced { get; set; }

    /// <summary>Races lost in a row on <see cref="LostLevel"/>.</summary>
    public int Lost { get; set; }

    public int LostLevel { get; set; }
}

/// <summary>How far a player has come on one map.</summary>
public sealed class MapDocument : Document
{
    public long Period { get; set; }
    public bool Cleared { get; set; }
    public int LastStage { get; set; }

    /// <summary>Best time on the stage that keeps a ranking; 0 for none.</summary>
    public int RankedTime { get; set; }

    /// <summary>The parts that drove it, by position.</summary>
    public Dictionary<int, int> RankedParts { get; set; } = [];

    /// <summary>How far each of them was evolved, by position.</summary>
    public Dictionary<int, int> RankedRarities { get; set; } = [];

    /// <summary>What that time came to, once the ranking itself is forgotten; 0 before.</summary>
    public int RankedPlace { get; set; }

    /// <summary>The ranking's reward was taken.</summary>
    public bool RankingSeen { get; set; }
}

/// <summary>What is open to a player in the World, and what winning there opens.</summary>
/// <param name="now">The moment that counts: a race that began while its map was open is paid as if it still were.</param>
public sealed class WorldProgress(Request request, long now)
{
    private readonly WorldMaps m_maps = request.Server.World;
    private readonly Dictionary<long, StageDocument> m_stages = request
        .Store.All<StageDocument>(request.UserId)
        .ToDictionary(stage => stage.Id);
    private readonly Dictionary<long, MapDocument> m_progress = request.Store.All<MapDocument>(request.UserId).ToDictionary(map => map.Id);

    public WorldProgress(Request request)
        : this(request, request.Now) { }

    /// <summary>Maps that can be entered now.</summary>
    public IEnumerable<WorldMap> Open => m_maps.All.Where(IsOpen);

    public bool IsOpen(WorldMap map) => HighestClearedMap >= map.OpensAfter && map.OpenAt(request.Calendar, now) is not null;

    public MapDocument Map(WorldMap map)
    {
        long period = Period(map);
        return Find(m_progress, map.Id, period, document => document.Period)
            ?? (
                m_progress[Key(map.Id, period)] = new MapDocument
                {
                    Owner = request.UserId,
                    Id = Key(map.Id, period),
                    Period = period,
                }
            );
    }

    public StageDocument Stage(int stageId)
    {
        long period = Period(m_maps.MapOf(stageId)!);
        return Find(m_stages, stageId, period, document => document.Period)
            ?? (
                m_stages[Key(stageId, period)] = new StageDocument
                {
                    Owner = request.UserId,
                    Id = Key(stageId, period),
                    Period = period,
                }
            );
    }

    public int HighestWon(int stageId) => Stage(stageId).Won.DefaultIfEmpty(0).Max();

    /// <summary>The highest level that may be raced.</summary>
    public int OpenLevel(int stageId) => Math.Min(m_maps.LevelsOf(stageId), HighestWon(stageId) + 1);

    public bool IsUnlocked(RaceWorldStageMaster stage) =>
        m_maps
            .Conditions[stage.raceWorldStageId]
            .All(condition =>
                condition.unlockType == Definitions.World.STAGE_UNLOCK_TYPE_STAGE_CLEAR
                    ? HighestWon(condition.value) > 0
                    : ChallengesWon(m_maps.Map(stage.raceWorldMapId)!) >= condition.value
            );

    public int ChallengesWon(WorldMap map) =>
        map.Stages.Sum(stage =>
            m_maps.Challenges[stage.raceWorldStageId].Count(challenge => challenge.level <= HighestWon(stage.raceWorldStageId))
        );

    public int ChallengesOf(WorldMap map) => map.Stages.Sum(stage => m_maps.Challenges[stage.raceWorldStageId].Count());

    public int LevelsWon(WorldMap map) => map.Stages.Sum(stage => Stage(stage.raceWorldStageId).Won.Count);

    public int LevelsOf(WorldMap map) => map.Stages.Sum(stage => m_maps.LevelsOf(stage.raceWorldStageId));

    public int PlaysLeft(WorldMap map) => (int)request.Counters.Left($"world:{map.Id}", map.DailyPlays, Today);

    public void CountPlay(WorldMap map) => request.Counters.Use($"world:{map.Id}", Today);

    /// <summary>Writes a win down and gives what comes only once: the prizes of newly won challenges and of their number.</summary>
    public List<SimpleItem> Win(RaceWorldStageMaster stage, int level)
    {
        WorldMap map = m_maps.Map(stage.raceWorldMapId)!;
        StageDocument document = Stage(stage.raceWorldStageId);
        int before = document.Won.DefaultIfEmpty(0).Max(),
            challengesBefore = ChallengesWon(map);
        if (!document.Won.Contains(level))
            document.Won.Add(level);
        document.Won.Sort();
        request.Store.Save(document);

        if (stage.isMapClear == 1 && Map(map) is { Cleared: false } progress)
        {
            progress.Cleared = true;
            request.Store.Save(progress);
        }
        int challenges = ChallengesWon(map);
        return
        [
            .. m_maps
                .Challenges[stage.raceWorldStageId]
                .Where(row => row.level > before && row.level <= level)
                .SelectMany(row => row.rewardList),
            .. m_maps
                .MapRewards[map.Id]
                .Where(row => row.challengeNum > challengesBefore && row.challengeNum <= challenges)
                .SelectMany(row => row.rewardList),
        ];
    }

    /// <summary>Highest cleared map of the story. On the way through the first one its passed stages count instead: 1003 are
    /// three.</summary>
    public int HighestClearedMap =>
        m_maps
            .All.Where(map => map.Type == Definitions.World.WORLD_TYPE_NORMAL && Map(map).Cleared)
            .Select(map => map.Id)
            .DefaultIfEmpty(ProgressNo > 0 ? Definitions.World.MAIN_STORY_FIRST_STAGES + ProgressNo : 0)
            .Max();

    /// <summary>How many stages of the main story were passed in a row.</summary>
    public int ProgressNo =>
        m_maps
            .All.SelectMany(map => map.Stages)
            .Where(stage => stage.progressNo > 0)
            .OrderBy(stage => stage.progressNo)
            .TakeWhile(stage => HighestWon(stage.raceWorldStageId) > 0)
            .Select(stage => stage.progressNo)
            .DefaultIfEmpty(0)
            .Last();

    /// <summary>What still keeps the main story's next stage closed; null when it can be raced, or only the stage before it is
    /// missing.</summary>
    public RaceWorldStageProgress? ChallengesToNextStage
    {
        get
        {
            int next = ProgressNo + 1;
            if (m_maps.All.SelectMany(map => map.Stages).FirstOrDefault(stage => stage.progressNo == next) is not { } stage)
                return null;
            int needed = m_maps
                    .Conditions[stage.raceWorldStageId]
                    .Where(condition => condition.unlockType == Definitions.World.STAGE_UNLOCK_TYPE_CLEARED_CHALLENGE_NUM)
                    .Select(condition => condition.value)
                    .DefaultIfEmpty(0)
                    .Max(),
                won = ChallengesWon(m_maps.Map(stage.raceWorldMapId)!);
            return won < needed ? new RaceWorldStageProgress { current = won, all = needed } : null;
        }
    }

    /// <summary>What is left to win on open maps: a side story that the player has passed by, the fair's stars as long as it is raced, the
    /// story's stars, then its levels.</summary>
    public RaceWorldAim? Aim
    {
        get
        {
            List<WorldMap> story = [.. Open.Where(map => map.Type == Definitions.World.WORLD_TYPE_NORMAL)];
            return story
                .Where(map => !Map(map).Cleared)
                .Concat(Open.Where(map => map.IsFair && now < FairRanking.Raced(map.OpenAt(request.Calendar, now)!.Value).End))
                .Concat(story)
                .Select(map => Left(map, isOfLevels: false, ChallengesWon(map), ChallengesOf(map)))
                .Concat(story.Select(map => Left(map, isOfLevels: true, LevelsWon(map), LevelsOf(map))))
                .FirstOrDefault(aim => aim.progress.current < aim.progress.all);

            static RaceWorldAim Left(WorldMap map, bool isOfLevels, int won, int all) =>
                new()
                {
                    raceWorldMapId = map.Id,
                    isOfLevels = isOfLevels,
                    progress = new RaceWorldStageProgress { current = won, all = all },
                };
        }
    }

    private string Today => request.Calendar.Window("day", now).Period;

    /// <summary>Forgets fairs of which the player has raced enough later ones.</summary>
    public void Tidy()
    {
        foreach (
            Document? old in m_progress
                .Values.Cast<Document>()
                .Where(IsOfFair)
                .GroupBy(map => map.Id % Periods)
                .SelectMany(same => same.OrderByDescending(map => map.Id).Skip(KeptFairs))
                .Concat(
                    m_stages
                        .Values.Where(IsOfFair)
                        .GroupBy(stage => stage.Id % Periods)
                        .SelectMany(same => same.OrderByDescending(stage => stage.Id).Skip(KeptFairs))
                )
                .ToList()
        )
            request.Store.Delete(old);
        static bool IsOfFair(Document document) => document.Id > Periods;
    }

    private const int KeptFairs = 8;

    /// <summary>Each fair has progress of its own, so a date that goes back finds the earlier one as it was.</summary>
    private const long Periods = 1_000_000_000;

    /// <summary>The map of which a document tells.</summary>
    public static int MapOf(MapDocument standing) => (int)(standing.Id % Periods);

    public static long Key(long id, long period) => id + period * Periods;

    private static T? Find<T>(Dictionary<long, T> documents, long id, long period, Func<T, long> periodOf)
        where T : Document =>
        documents.GetValueOrDefault(Key(id, period))
        ?? (documents.TryGetValue(id, out T? document) && periodOf(document) == period ? document : null);

    /// <summary>A fair's progress ends with it; elsewhere it stays.</summary>
    private long Period(WorldMap map) => map.IsFair || map.IsContinuous ? map.OpenAt(request.Calendar, now)?.Number ?? 0 : 0;
}
