/*
 * Runs the World's stages as races, from the offer through entry and payment to what is said
 * around them. Plan checks an entry and fixes its price, level and rivals; later calls work from
 * the entry and look its stage up again by race id. Pay then writes the defeats in a row, the
 * map's last stage and the wins into the player's documents, and Plan and Talk read those for the
 * next race. Maps run as one series go through LongRun, which decides the order of stages, the
 * share of stamina and what a race is worth.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>Races on the World's stages: who may enter, against whom, and what it brings.</summary>
public sealed class WorldRaces : CommandGroup, IRaceSource
{
    /// <summary>
    /// Awakened compares a stage's map with this; on other maps the rivals race with awakening 0.
    /// </summary>
    private const int AwakeningMap = 1030;

    /// <summary>How many each rival has.</summary>
    private const int Excuses = 3;

    public string Word => "world";

    /// <summary>
    /// Counterpart of StageOf: stage 12 becomes "world:12". The prefix is the same text as Word, so
    /// the two have to change together.
    /// </summary>
    public static string IdOf(int stageId) => $"world:{stageId}";

    public static int StageOf(string raceId) => RaceId.Number<int>(raceId);

    /// <summary>
    /// An unknown stage gives null here, whereas Plan refuses it with an error. Without a best
    /// time, -1 goes to RaceTimes.Text.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId)
    {
        if (Server.World.Stage(StageOf(raceId)) is not { } stage)
            return null;
        CatalogueCourse course = RaceCatalogue.Default.Courses[stage.raceCourseId];
        return new RaceInfo
        {
            id = stage.raceWorldStageId,
            raceUniqueId = raceId,
            raceCategory = Definitions.RaceCategory.WORLD,
            name = course.Name,
            description = course.Text,
            laps = course.Laps,
            myCourseRecord = RaceTimes.Text(request.Service<RaceMachines>().Best(stage.raceWorldStageId)?.Time ?? -1),
            course = course.Record(),
        };
    }

    public IReadOnlyList<int> Rules(Request request, string raceId) => Server.World.RulesOf(StageOf(raceId));

    public RacePlan? Plan(Request request, ApiTavrinRequestRaceEntryRace body)
    {
        RaceWorldStageMaster stage = Server.World.Stage(StageOf(body.raceUniqueId))
            ?? throw new Refusal(ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE);
        // A stage of conversation has nothing to race, so it is refused with the same code as a
        // stage that doesn't exist.
        request.Require(stage.stageType != Definitions.World.STAGE_TYPE_CONVERSATION, ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE);
        WorldMap map = Server.World.Map(stage.raceWorldMapId)!;
        WorldProgress progress = request.Service<WorldProgress>();
        WorldBuffs buffs = request.Service<WorldBuffs>();
        LongRun? series = map.IsContinuous ? new LongRun(request, map) : null;
        int level = series is null ? body.level : 1; // a series has none of its own
        // Entries of the series begun so far. Outside a series the list stays empty, so the tests
        // of before.Count below treat the race as a first one.
        List<EntryDocument> before = series?.Begun() ?? [];
        if (before.Count > 0 && stage == map.Stages[0])
        {
            // The last series was given up on the way.
            request.Service<RaceEntries>().CloseUnseen(before);
            // With the list empty, the first stage passes the check of its place below, and
            // stamina share and battery are reckoned as for a new series.
            before = [];
        }
        request.Require(progress.IsOpen(map), ErrorCode.GAME_RACE_WORLD_NOT_OPEN_STAGE);
        // A series is run in order: with two races begun, only the stage whose PlaceOf is 2 gets
        // in. Other maps ask only whether the stage is unlocked.
        request.Require(
            series is null ? progress.IsUnlocked(stage) : series.PlaceOf(stage) == before.Count,
            ErrorCode.GAME_RACE_WORLD_NOT_OPEN_STAGE
        );
        request.Require(level >= 1 && level <= progress.OpenLevel(stage.raceWorldStageId), ErrorCode.GAME_RACE_WORLD_NOT_OPEN_STAGE_LEVEL);
        // DailyPlays of 0 means no limit, so PlaysLeft isn't asked then.
        request.Require(map.DailyPlays == 0 || progress.PlaysLeft(map) > 0, ErrorCode.GAME_RACE_WORLD_DAILY_PLAY_COUNT_LIMIT);
        // Last of the checks, and all of them come before CountPlay, so an entry refused by one of
        // them uses up none of the day's plays.
        request.Require(buffs.Are(body.worldBuffList), ErrorCode.GAME_RACE_WORLD_UNMATCHED_BUFFS);
        // A series counts with its last race: one that a dead line has cut can be run again.
        if (map.DailyPlays > 0 && (series is null || before.Count == map.Stages.Count - 1))
            progress.CountPlay(map);

        CatalogueCourse course = RaceCatalogue.Default.Courses[stage.raceCourseId];
        // A series puts the cost of all its stages through the buffs once and then takes this
        // race's share: three stages of 5 are reckoned as 15, not as three times 5.
        int stamina = series?.ShareOf(buffs.Cost(map.Stages.Sum(static part => part.costStamina)), before.Count)
            ?? buffs.Cost(stage.costStamina);
        IReadOnlyList<int> rules = Server.World.RulesOf(stage.raceWorldStageId);
        Starter own = request.Service<RaceMachines>().Own(body.machineId, body.batteryItemId, stage.raceWorldStageId, rules: rules);
        // A series runs on one battery: later races carry over BatteryUsed from the entry before,
        // and the price holds a battery only for the first.
        return new RacePlan
        {
            Category = Definitions.RaceCategory.WORLD,
            RaceId = body.raceUniqueId,
            Name = course.Name,
            Course = course.Record(),
            Laps = course.Laps,
            Own = before.Count == 0 ? own : own with { BatteryUsed = before[^1].BatteryUsed },
            Rivals = Rivals(stage, level, request.Player.Level, Ease(progress, stage, level)),
            StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.WORLD),
            Level = level,
            Price = [.. StaminaRules.Price(stamina), .. before.Count == 0 ? RaceMachines.BatteryPrice(body.batteryItemId) : []],
        };
    }

    /// <summary>
    /// Works out the rewards without giving them; Pay does that. Progress and buffs are made with
    /// the entry's own time, entry.At.
    /// </summary>
    public List<SimpleItem> Rewards(Request request, EntryDocument entry)
    {
        RaceWorldStageMaster stage = Server.World.Stage(StageOf(entry.RaceId))!;
        var progress = new WorldProgress(request, entry.At);
        // First wins count by level: who has won level 1 still gets the FIRST_WIN rewards of level
        // 2.
        bool wonBefore = progress.Stage(stage.raceWorldStageId).Won.Contains(entry.Level);
        var buffs = new WorldBuffs(request, entry.At);
        double spent = Spent(request, entry);
        // LOSE also covers a race that wasn't finished, since only HasWon is asked, and types not
        // named here give nothing. Only coins shrink with the share spent, rounded up: 105 coins
        // at a share of 0.1 are 10.5 and become 11. Other items come in full.
        return
        [
            .. Server
                .World.Level(stage.raceWorldStageId, entry.Level)!
                .rewardList.Where(reward =>
                    reward.raceRewardType switch
                    {
                        Definitions.RaceRewardType.FIRST_WIN => entry.HasWon && !wonBefore,
                        Definitions.RaceRewardType.WIN => entry.HasWon,
                        Definitions.RaceRewardType.LOSE => !entry.HasWon,
                        Definitions.RaceRewardType.JOIN => true,
                        Definitions.RaceRewardType.RUN_COMPLETION_RATE => entry.HasFinished,
                        _ => false,
                    }
                )
                .Select(reward => new SimpleItem
                {
                    itemId = reward.itemId,
                    rarity = reward.rarity,
                    quantity =
                        reward.itemId == Definitions.Item.MONEY_COIN
                            ? (int)Math.Ceiling(buffs.Raise(reward.quantity, Definitions.World.BUFF_TYPE_COIN_UP) * spent)
                            : reward.quantity,
                }),
            .. LongRun.Of(request, entry)?.Rewards(entry) ?? [],
        ];
    }

    public RacePayment Pay(Request request, EntryDocument entry, Payout payout)
    {
        RaceWorldStageMaster stage = Server.World.Stage(StageOf(entry.RaceId))!;
        WorldMap map = Server.World.Map(stage.raceWorldMapId)!;
        var progress = new WorldProgress(request, entry.At);
        // Has to come before progress.Win, as has isFirstWin: both ask whether Won holds this
        // level already, and afterwards no win would look like a first one.
        List<SimpleItem> rewards = Rewards(request, entry);
        bool isFirstWin = entry.HasWon && !progress.Stage(stage.raceWorldStageId).Won.Contains(entry.Level);

        // Defeats count in a row and for one level, which Ease relies on. With 2 defeats at level
        // 3, another at level 3 makes 3, one at level 4 starts again with 1, and a win sets both
        // numbers to 0.
        StageDocument state = progress.Stage(stage.raceWorldStageId);
        state.Raced = true;
        (state.Lost, state.LostLevel) = entry.HasWon ? (0, 0) : (state.LostLevel == entry.Level ? state.Lost + 1 : 1, entry.Level);
        request.Store.Save(state);
        // Setting LastStage ends the greeting in Talk, which is given only while it is 0. The
        // document is saved after FairRanking.Keep has had it in hand.
        MapDocument standing = progress.Map(map);
        standing.LastStage = stage.raceWorldStageId;
        if (map.IsFair && stage.isMapClear == 1)
            FairRanking.Keep(request, map, standing, entry);
        request.Store.Save(standing);
        request.Service<RaceMachines>().KeepBest(stage.raceWorldStageId, entry);

        int cleared = 0;
        if (entry.HasWon)
        {
            // This and HighestWon are read before Win, so that they tell the state without this
            // race. Cleared is read again afterwards, and only a change from false to true counts
            // as clearing the map.
            bool wasCleared = progress.Map(map).Cleared;
            cleared = progress.HighestWon(stage.raceWorldStageId) > 0 ? 0 : ClearedBy(stage, map);
            rewards.AddRange(progress.Win(stage, entry.Level));
            Count(request, entry, stage, isFirstWin, !wasCleared && progress.Map(map).Cleared);
        }
        else if (!map.IsContinuous)
            GiveStaminaBack(request, entry);

        // A defeat is cut twice, by the factor for lost races and by the share of stamina spent.
        // With 200 points, a factor of 0.5 and a stage that costs 10, 200 * 0.5 * 0.1 leaves 10.
        // The buff is applied after rounding.
        double exp =
            Server.World.Exp(stage.raceWorldStageId, entry.Level)
            * (entry.HasWon ? 1 : Server.Economy.Value("world.lostExp").GetDouble())
            * Spent(request, entry);
        return new RacePayment
        {
            Items = payout.Give(entry, rewards),
            Exp = payout.Teach(new WorldBuffs(request, entry.At).Raise((int)Math.Round(exp), Definitions.World.BUFF_TYPE_EXP_UP)),
            ClearedMap = cleared,
        };
    }

    /// <summary>What the board tells after a stage's first win, as the highest cleared map counts it; 0 for nothing.</summary>
    private static int ClearedBy(RaceWorldStageMaster stage, WorldMap map) =>
        map.Type is not (Definitions.World.WORLD_TYPE_NORMAL or Definitions.World.WORLD_TYPE_EVENT) ? 0
        : stage.isMapClear == 1 ? map.Id
        : map.Id == Definitions.World.MAIN_STORY_FIRST_MAP && stage.progressNo > 0
            ? Definitions.World.MAIN_STORY_FIRST_STAGES + stage.progressNo
        : 0;

    public IEnumerable<string> Talk(Request request, EntryDocument entry, bool isOver)
    {
        // Pay records the win, after which HighestWon could no longer show a first one; so a paid
        // entry has nothing more to say.
        if (entry.Payment is not null)
            return [];
        RaceWorldStageMaster stage = Server.World.Stage(StageOf(entry.RaceId))!;
        var progress = new WorldProgress(request, entry.At);
        // Whoever is beaten for the first time has a word for it.
        if (isOver)
            return entry.HasWon && progress.HighestWon(stage.raceWorldStageId) == 0 ? Server.World.Talks[stage.raceWorldStageId] : [];
        // Whoever keeps a map without a board greets before its first race.
        IEnumerable<string> greeting =
            progress.Map(Server.World.Map(stage.raceWorldMapId)!).LastStage == 0 ? Server.World.Talks[stage.raceWorldMapId] : [];
        // Rivals who go easy on a player who keeps losing say so, with another excuse each time.
        if (Ease(progress, stage, entry.Level) <= 0)
            return greeting;
        // The count of defeats moves the excuse on by one. Stage 101 at level 2 with 3 defeats
        // gives 106 % 3 = 1, so the text ends in "_2"; the next defeat gives "_3", and the one
        // after it the text without a number.
        int excuse = (stage.raceWorldStageId + entry.Level + progress.Stage(stage.raceWorldStageId).Lost) % Excuses;
        return greeting.Append($"TEXT_ID_RACE_TIRED_{stage.npcImageId}{(excuse == 0 ? "" : $"_{excuse + 1}")}");
    }

    /// <summary>What missions and titles ask for.</summary>
    private void Count(Request request, EntryDocument entry, RaceWorldStageMaster stage, bool isFirstWin, bool clearsMap)
    {
        const int BeatenFrom = 3,
            CleanBelow = 100;
        int map = stage.raceWorldMapId,
            level = entry.Level;
        // Raised for each win, repeated ones too. What follows the isFirstWin check is raised once
        // for each level of a stage.
        request.Happenings.Raise($"world.win.{map}");
        if (entry.Damage < CleanBelow)
            request.Happenings.Raise($"world.clean.{map}");
        // A host counts as beaten from level 3 on, and only if the stage's image has a row among
        // the faces.
        if (level >= BeatenFrom && HostOf(stage) is { } host)
            request.Happenings.Raise($"beat.{host}");
        if (clearsMap)
            request.Happenings.Raise($"world.map.{map}");
        if (!isFirstWin)
            return;
        request.Happenings.Raise("stageCleared", detail: stage.raceWorldStageId, value: level);
        if (level == 1)
            request.Happenings.Raise($"world.stage.{stage.raceWorldStageId}");
        if (level is 3 or 5)
            request.Happenings.Raise($"world.level{level}.{map}");
        var progress = new WorldProgress(request, entry.At);
        // The value is the total over all normal maps, not a step of one. Pay calls Count after
        // Win.
        request.Happenings.Raise(
            "world.challenge",
            value: Server.World.All.Where(part => part.Type == Definitions.World.WORLD_TYPE_NORMAL).Sum(progress.ChallengesWon)
        );
    }

    internal List<Starter> Rivals(RaceWorldStageMaster stage, int level, int racerLevel, double ease)
    {
        bool jumps = RaceCatalogue.Default.Courses[stage.raceCourseId].Track.HasJump;
        // A stage that the catalogue lacks gets the reaction range 250 to 600 and no settings for
        // single rivals; a rival beyond the end of the stage's list gets none either.
        CatalogueStage? own = RaceCatalogue.Default.Stages.GetValueOrDefault(stage.raceWorldStageId);
        // Some machines are held back by the course and not by their motors: who is tired also starts late.
        int late = (int)(ease * Server.Economy.Int("world.losingStreak.lateMsecPerLevel"));
        (int, int) reaction = own is null ? (250 + late, 600 + late) : (own.ReactionMin + late, own.ReactionMax + late);
        // Ease comes off the level with its fraction: level 20 with an ease of 1.5 races at 18.5.
        // At 40 milliseconds per level, both ends of the reaction range also move by 60.
        List<Starter> rivals =
        [
            .. Server
                .World.Rivals(Server.Rivals, stage.raceWorldStageId, level, racerLevel)
                .Select(
                    (rival, i) =>
                        Server.Rivals.Make(
                            rival with
                            {
                                Level = rival.Level - ease,
                            },
                            jumps,
                            reaction,
                            own?.Rivals.ElementAtOrDefault(i),
                            awakened: Awakened(stage, level)
                        )
                ),
        ];
        // Whoever has challenged the player is there, with the fastest machine. Side maps tell of others, who keep theirs.
        if (HostOf(stage) is { Length: > 0 } host && rivals.Count > 0)
        {
            // The host takes the last place where the catalogue knows the stage and the map has a
            // character, otherwise the first. The list isn't empty here, so both places exist.
            Index place = own is not null && Server.World.Map(stage.raceWorldMapId)!.Character.Length > 0 ? ^1 : 0;
            // Only the name changes; machine and level stay those of the rival in that place.
            rivals[place] = rivals[place] with { Name = char.ToUpperInvariant(host[0]) + host[1..] };
        }
        return rivals;
    }

    /// <summary>
    /// Name in the first row of faces with the stage's image, or null if there is none; callers
    /// then leave the host out.
    /// </summary>
    private string? HostOf(RaceWorldStageMaster stage) =>
        Server
            .Economy.Rows("faces")
            .Where(face => face.Int("npcImageId") == stage.npcImageId)
            .Select(face => face.Text("name"))
            .FirstOrDefault();

    /// <summary>Players see on Crown Road what awakening does before they can do it.</summary>
    private static int Awakened(RaceWorldStageMaster stage, int level) =>
        stage.raceWorldMapId != AwakeningMap ? 0
        : level >= 8 ? 2
        : level >= 4 ? 1
        : 0;

    /// <summary>Levels that rivals lose after several defeats in a row. The road goes on for everybody; the levels above are for those who
    /// want more. Bosses don't tire so soon.</summary>
    private double Ease(WorldProgress progress, RaceWorldStageMaster stage, int level)
    {
        StageDocument lost = progress.Stage(stage.raceWorldStageId);
        // One defeat changes nothing, and defeats at another level don't count for this one.
        if (lost.LostLevel != level || lost.Lost < 2)
            return 0;
        bool isBoss = stage.stageType == Definitions.World.STAGE_TYPE_BOSS_RACE;
        // Grows from the second defeat up to a limit. With 2 levels per defeat and a limit of 5, 3
        // defeats give 4 and 4 defeats give 5 instead of 6.
        return Math.Min(
            Server.Economy.Int(level == 1 ? "world.losingStreak.mostAtFirstLevel" : "world.losingStreak.most"),
            (lost.Lost - 1)
                * Server.Economy.Value(isBoss ? "world.losingStreak.levelsOfBosses" : "world.losingStreak.levelsPerDefeat").GetDouble()
        );
    }

    /// <summary>
    /// Goes by what the entry really paid, buffs included: of 10 points 9 come back, and of 1 or 0
    /// nothing. Pay calls it only for defeats outside a series.
    /// </summary>
    private static void GiveStaminaBack(Request request, EntryDocument entry)
    {
        int paid = entry.Price.Where(item => item.itemId == StaminaRules.ItemId).Sum(item => item.quantity);
        if (paid > 1)
            request.Ledger.Give(StaminaRules.ItemId, paid - 1);
    }

    /// <summary>The share of its stamina that a race costs in the end. Who loses gets all back but one point and is paid for that one, so
    /// that losing is never worth more than winning.</summary>
    private double Spent(Request request, EntryDocument entry) =>
        LongRun.Of(request, entry) is { } series ? series.Worth(entry)
        : entry.HasWon ? 1
        : 1.0 / Math.Max(1, Server.World.Stage(StageOf(entry.RaceId))!.costStamina);
}
