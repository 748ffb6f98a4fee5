/*
 * Answers the client's questions about the World and lets a player skip races already won. Most
 * commands start from WorldProgress, which knows the open maps and what was won on them, and the
 * two Record methods join that with the tables into what the client is shown. Commands that name
 * one map go through OpenMap, which refuses it while it is closed or not yet reached. Skip is the
 * one command here that pays and gives: it checks everything first, then takes stamina and
 * tickets, then hands out items and experience.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>The World's maps and stages as the player finds them.</summary>
public sealed class WorldCommands : CommandGroup
{
    /// <summary>
    /// Upper bound of tickets in one request. Stamina, rewards and experience are all multiplied by
    /// the ticket count, so this also limits how large those products become.
    /// </summary>
    private const int SkipMost = 50;

    [Command("race/world/mapList", Reads = true)]
    public ApiTavrinResponseRaceWorldMapList Maps(Request request) =>
        new()
        {
            worldMapList = [.. request.Service<WorldProgress>().Open.Select(map => Record(request, map))],
            worldBuffEventList = request.Service<WorldBuffs>().Events,
        };

    /// <summary>
    /// Ids that are unknown, closed or not yet reached are left out of the answer without an error,
    /// where OpenMap would refuse. The order is that of the World's own maps, and an id sent twice
    /// still gives one map.
    /// </summary>
    [Command("race/world/mapListByMapIds", Reads = true)]
    public ApiTavrinResponseRaceWorldMapListByMapIds MapsByIds(Request request, ApiTavrinRequestRaceWorldMapListByMapIds body) =>
        new()
        {
            worldMapList =
            [
                .. request.Service<WorldProgress>().Open.Where(map => body.mapIds.Contains(map.Id)).Select(map => Record(request, map)),
            ],
        };

    /// <summary>
    /// Stages of talk are listed too, though the stage count in a map's record leaves them out.
    /// Record looks up the course of each stage by index, so every stage needs one in the
    /// catalogue.
    /// </summary>
    [Command("race/world/stageList", Reads = true)]
    public ApiTavrinResponseRaceWorldStageList Stages(Request request, ApiTavrinRequestRaceWorldStageList body) =>
        new()
        {
            worldStageList = [.. OpenMap(request, body.raceWorldMapId).Stages.Select(stage => Record(request, stage))],
            worldBuffEventList = request.Service<WorldBuffs>().Events,
        };

    [Command("race/world/continuousStageList", Reads = true)]
    public ApiTavrinResponseRaceWorldContinuousStageList Series(Request request, ApiTavrinRequestRaceWorldContinuousStageList body)
    {
        RaceMachines machines = request.Service<RaceMachines>();
        WorldProgress progress = request.Service<WorldProgress>();
        LongRun series = new(request, OpenMap(request, body.raceWorldMapId));
        // clearStatus is 1 as soon as any level of the stage is won, while a stage's own Record
        // asks for all of them. stageNo is the place in the map's list, counted from 1, and a best
        // time of -1 means that the player has none.
        return new ApiTavrinResponseRaceWorldContinuousStageList
        {
            retireTime = series.RetireTime,
            prizeTimes = series.PrizeTimes,
            worldStageList =
            [
                .. OpenMap(request, body.raceWorldMapId)
                    .Stages.Select(
                        (stage, i) =>
                            new RaceWorldContinuousStage
                            {
                                raceWorldStageId = stage.raceWorldStageId,
                                stageNo = i + 1,
                                clearStatus = progress.HighestWon(stage.raceWorldStageId) > 0 ? 1 : 0,
                                raceUniqueId = WorldRaces.IdOf(stage.raceWorldStageId),
                                raceCategory = Definitions.RaceCategory.WORLD,
                                topRecord = (int)
                                    request
                                        .Service<CourseRecords>()
                                        .Of(RaceCatalogue.Default.Courses[stage.raceCourseId], stage.raceWorldStageId)
                                        .Result,
                                myBestRecord = machines.Best(stage.raceWorldStageId)?.Time ?? -1,
                                course = RaceCatalogue.Default.Courses[stage.raceCourseId].Record(),
                                regulationCategoryList = PartRules.Categories(Server.World.RulesOf(stage.raceWorldStageId)),
                                ruleList = [new RaceWorldRule { ruleType = Definitions.World.RULE_TYPE_BATTERY_RECOVERY }],
                            }
                    ),
            ],
            worldBuffEventList = request.Service<WorldBuffs>().Events,
        };
    }

    [Command("race/course/info", Reads = true)]
    public ApiTavrinResponseRaceCourseInfo Course(Request request, ApiTavrinRequestRaceCourseInfo body)
    {
        RaceInfo race = request.Service<RaceEntries>().Describe(body.raceUniqueId);
        return new() { course = race.course, laps = race.laps };
    }

    [Command("race/world/getAdvice", Reads = true, Effort = Effort.Search)]
    public ApiTavrinResponseRaceWorldGetAdvice Advice(Request request, ApiTavrinRequestRaceWorldGetAdvice body)
    {
        ApiTavrinResponseRaceWorldGetAdvice answer = new() { raceAdviceHintsTipsUrl = RaceAdvice.ForCourse(body.raceAdviceId) };
        // The hints are optional: an unknown stage, a course outside the catalogue or nothing from
        // PartsAdvice leaves only the page's address in the answer. The search doesn't run here.
        // It is handed to the request as a closure that fills partsHintList later, so the object
        // returned below must be the same one that the closure holds.
        if (
            Server.World.Stage(body.raceWorldStageId) is { } stage
            && RaceCatalogue.Default.Courses.TryGetValue(stage.raceCourseId, out CatalogueCourse? course)
            && PartsAdvice.Before(request, body.machineId, course.Record(), course.Laps, Server.World.RulesOf(stage.raceWorldStageId))
                is { } search
        )
            request.Search = () => answer.partsHintList = [.. search().Select(RaceAdvice.Page)];
        return answer;
    }

    /// <summary>Wins a cleared level again without racing it, once for each ticket.</summary>
    [Command("race/world/skipRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceWorldSkipRace Skip(Request request, ApiTavrinRequestRaceWorldSkipRace body)
    {
        RaceWorldStageMaster stage = Server.World.Stage(WorldRaces.StageOf(body.raceUniqueId))
            ?? throw new Refusal(ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE);
        // OpenMap is needed for its refusal as well as for the map: a level won earlier can't be
        // skipped while its map is closed.
        WorldMap map = OpenMap(request, stage.raceWorldMapId);
        // Skipping doesn't call CountPlay, so a map with a daily limit has to be refused here, or
        // tickets would get round the limit.
        request.Require(
            map.DailyPlays == 0 && !map.IsContinuous && stage.stageType != Definitions.World.STAGE_TYPE_CONVERSATION,
            ErrorCode.GAME_RACE_WORLD_CAN_NOT_SKIP_STAGE
        );
        // The lower bound matters as much as the upper one: a negative count would turn the costs
        // below negative. The check must stay ahead of the payments.
        request.Require(body.useSkipTicket is >= 1 and <= SkipMost, ErrorCode.GAME_RACE_WORLD_EXCEEDED_USE_SKIP_TICKET_MAX);
        // The very level must have been won; a higher win doesn't stand in for it. With Won at 1
        // and 3, level 2 is refused.
        request.Require(
            request.Service<WorldProgress>().Stage(stage.raceWorldStageId).Won.Contains(body.level),
            ErrorCode.GAME_RACE_WORLD_NOT_CLEARED_STAGE_LEVEL
        );

        WorldBuffs buffs = request.Service<WorldBuffs>();
        // The bonus halves the cost of one race before the tickets multiply it, so rounding
        // happens per race: a cost of 5 becomes 2, and three tickets take 6, not 7. A cost of 1
        // isn't halved.
        request.Ledger.Pay(StaminaRules.ItemId, buffs.Cost(stage.costStamina) * body.useSkipTicket);
        request.Ledger.Pay(Server.Economy.Int("world.skip.itemId"), body.useSkipTicket);
        // Rewards of other types are not given again. Coins are raised for one race and then
        // multiplied: 125 coins at a factor of 150 give 187, and three tickets 561, where raising
        // the total of 375 would give 562. The query is lazy and runs only when the items are put
        // together below.
        IEnumerable<SimpleItem> rewards = Server
            .World.Level(stage.raceWorldStageId, body.level)!
            .rewardList.Where(reward =>
                reward.raceRewardType
                    is Definitions.RaceRewardType.WIN
                        or Definitions.RaceRewardType.JOIN
                        or Definitions.RaceRewardType.RUN_COMPLETION_RATE
            )
            .Select(reward => new SimpleItem
            {
                itemId = reward.itemId,
                rarity = reward.rarity,
                quantity =
                    (
                        reward.itemId == Definitions.Item.MONEY_COIN
                            ? buffs.Raise(reward.quantity, Definitions.World.BUFF_TYPE_COIN_UP)
                            : reward.quantity
                    ) * body.useSkipTicket,
            });
        // WorldProgress.Win isn't called, so a skip changes no progress and pays no challenge
        // prizes. Experience too is raised per race first: 140 at a factor of 150 is 210, so two
        // tickets bring 420. A stage without a row for experience brings 0.
        return new ApiTavrinResponseRaceWorldSkipRace
        {
            addItemList = request.Ledger.Give(RacePayment.Together(rewards)),
            addExpPointInfo = request
                .Service<Experience>()
                .Add(
                    buffs.Raise(Server.World.Exp(stage.raceWorldStageId, body.level), Definitions.World.BUFF_TYPE_EXP_UP)
                        * body.useSkipTicket
                ),
        };
    }

    private WorldMap OpenMap(Request request, int id)
    {
        WorldMap? map = Server.World.Map(id);
        // An unknown id and a closed map get the same error. The test for null must come first,
        // since IsOpen reads the map.
        request.Require(map is not null && request.Service<WorldProgress>().IsOpen(map), ErrorCode.GAME_RACE_WORLD_NOT_FOUND_MAP);
        return map;
    }

    private RaceWorldMap Record(Request request, WorldMap map)
    {
        WorldProgress progress = request.Service<WorldProgress>();
        // For a map not played yet this is a fresh document that isn't saved, so it reads as not
        // cleared with no last stage. A fair has one for each of its weeks and so starts again
        // from there.
        MapDocument standing = progress.Map(map);
        // OpenAt gives nothing for a closed map and this would throw, so callers must pass only
        // open ones. The progress judges that by its own moment, which has to agree with
        // request.Now.
        Window window = map.OpenAt(request.Calendar, request.Now)!.Value;
        // Stages of talk count here, and a stage without level rows counts as one level. One such
        // talk and two races of three levels make 7, all of which must be won before the map shows
        // as all cleared.
        int levels = progress.LevelsOf(map),
            won = progress.LevelsWon(map);
        List<RaceWorldStageMaster> races =
        [
            .. map.Stages.Where(static stage => stage.stageType != Definitions.World.STAGE_TYPE_CONVERSATION),
        ];
        // Being all cleared outranks being cleared, which needs only the win of a stage marked
        // isMapClear. The daily progress shows plays left, not plays made, and reads 0 of 0 on a
        // map without a limit.
        return new RaceWorldMap
        {
            raceWorldMapId = map.Id,
            worldType = map.Type,
            orderId = map.OrderId,
            bgmId = map.BgmId,
            bannerId = map.Type == Definitions.World.WORLD_TYPE_NORMAL ? "" : "World_Banner_" + map.Id,
            characterImageId = map.Character,
            panelImageType = 1,
            panelImageId = "World_Panel_" + map.Id,
            backgroundImageId = map.Type is Definitions.World.WORLD_TYPE_NORMAL or Definitions.World.WORLD_TYPE_EVENT
                ? "World_Board_" + map.Id
                : "",
            playStatus = standing.LastStage > 0 ? Definitions.World.MAP_PLAY_STATUS_PLAYED : Definitions.World.MAP_PLAY_STATUS_NOT_PLAY,
            clearStatus =
                won == levels ? Definitions.World.MAP_CLEAR_STATUS_ALL_CLEARED
                : standing.Cleared ? Definitions.World.MAP_CLEAR_STATUS_CLEARED
                : Definitions.World.MAP_CLEAR_STATUS_NOT_CLEAR,
            lastStageId = standing.LastStage,
            openedTimestamp = window.Start,
            closedTimestamp = window.End,
            stageClearProgress = new RaceWorldStageProgress
            {
                current = races.Count(stage => progress.HighestWon(stage.raceWorldStageId) > 0),
                all = races.Count,
            },
            stageChallengeProgress = new RaceWorldStageProgress { current = progress.ChallengesWon(map), all = progress.ChallengesOf(map) },
            stageLevelProgress = new RaceWorldStageProgress { current = won, all = levels },
            dailyPlayCountProgress = new RaceWorldStageProgress
            {
                current = map.DailyPlays == 0 ? 0 : progress.PlaysLeft(map),
                all = map.DailyPlays,
            },
            timeAttackStageList = map.IsFair ? [FairRanking.Stage(map, standing, window)] : [],
            missionCampaignId = map.MissionCampaignId,
            // a page tells how fairs and errands go
            informationEventId = map.Type is Definitions.World.WORLD_TYPE_EVENT or Definitions.World.WORLD_TYPE_RESTRICTED ? map.Id : 0,
        };
    }

    private RaceWorldStage Record(Request request, RaceWorldStageMaster stage)
    {
        WorldProgress progress = request.Service<WorldProgress>();
        // Won holds no level twice, because Win checks before adding. That is why its count can be
        // compared with the highest level number to tell whether the whole stage is cleared, as
        // long as levels are numbered from 1 without gaps.
        StageDocument state = progress.Stage(stage.raceWorldStageId);
        CatalogueCourse course = RaceCatalogue.Default.Courses[stage.raceCourseId];
        bool unlocked = progress.IsUnlocked(stage);
        // The level offered is one above the highest won, up to the last: after 1 and 2 of three
        // it is 3, and it stays 3 once that is won. A stage is new only while it is unlocked and
        // hasn't been raced; one without conditions counts as unlocked.
        return new RaceWorldStage
        {
            raceWorldStageId = stage.raceWorldStageId,
            level = progress.OpenLevel(stage.raceWorldStageId),
            clearStatus = state.Won.Count == Server.World.LevelsOf(stage.raceWorldStageId) ? 1 : 0,
            clearLevelList = state.Won,
            unlockStatus = unlocked ? 1 : 0,
            newStatus = unlocked && !state.Raced ? 1 : 0,
            raceUniqueId = WorldRaces.IdOf(stage.raceWorldStageId),
            raceCategory = Definitions.RaceCategory.WORLD,
            topRecordInfo = [request.Service<CourseRecords>().Of(course, stage.raceWorldStageId).Time],
            myBestRecord = request.Service<RaceMachines>().Best(stage.raceWorldStageId)?.Time ?? -1,
            course = new CourseSimpleData { name = course.Name, attributeList = [.. course.Attributes] },
            raceAdviceId = course.Attributes.FirstOrDefault(),
            regulationCategoryList = PartRules.Categories(Server.World.RulesOf(stage.raceWorldStageId)),
        };
    }
}
