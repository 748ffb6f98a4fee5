/*
 * Tables of race courses and of the world map's stages. Most lookups compare one id and give a row
 * or null; where one value isn't enough, a tuple carries the whole key into a static test, so
 * nothing is captured. Stages can be found by their id or by their progress number, and the tables
 * for levels, challenges, positions, routes and unlock conditions are joined to them by the
 * stage's id.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataRaceCourseParam : MasterDataBaseImpl<RaceCourseParamMaster>
{
    public RaceCourseParamMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);

    /// <summary>
    /// Name and lane type must both fit, and the name exactly, with upper and lower case. The list
    /// may be null.
    /// </summary>
    public List<RaceCourseParamMaster>? GetDataByName(string name, int lane_type) =>
        OfOneBody((name, lane_type), static (row, key) => row.name == key.name && row.type == key.lane_type);
}

public sealed class MasterDataRaceCourseSimulatorParam : MasterDataBaseImpl<RaceCourseSimulatorParamMaster>
{
    public RaceCourseSimulatorParamMaster? GetData(int type) => First(type, static (row, key) => row.laneType == key);

    /// <summary>
    /// A row holds several trigger types: one with 1 and 3 is in the list for 1 and also in the
    /// list for 3. The list may be null.
    /// </summary>
    public List<RaceCourseSimulatorParamMaster>? GetDataByTriggerType(int trigger_type) =>
        OfOneBody(trigger_type, static (row, key) => row.triggerType.Contains(key));
}

public sealed class MasterDataRaceParamAwakingSkillTrigger : MasterDataBaseImpl<RaceParamAwakingSkillTriggerMaster>
{
    public RaceParamAwakingSkillTriggerMaster? GetData(int id) => First(id, static (row, key) => row.id == key);

    /// <summary>
    /// Here the trigger type is a single string that must be equal as a whole, not a set of numbers
    /// as in the simulator's table.
    /// </summary>
    public RaceParamAwakingSkillTriggerMaster? GetDataByTriggerType(string trigger_type) =>
        First(trigger_type, static (row, key) => row.triggerType == key);
}

public sealed class MasterDataRaceWorldStage : MasterDataBaseImpl<RaceWorldStageMaster>
{
    public RaceWorldStageMaster? GetWorldStage(int id) => First(id, static (row, key) => row.raceWorldStageId == key);

    /// <summary>
    /// Wants exactly this progress number. With stages 1, 2 and 4, asking for 3 gives null, while
    /// GetProgressStageList(3) gives stage 4.
    /// </summary>
    public RaceWorldStageMaster? GetProgressStage(int start_no) => First(start_no, static (row, key) => row.progressNo == key);

    /// <summary>The stages from a progress number on, in that order; nothing while there is no table.</summary>
    public List<RaceWorldStageMaster>? GetProgressStageList(int start_no) =>
        Body is null ? null : [.. Rows.Where(row => row.progressNo >= start_no).OrderBy(row => row.progressNo)];
}

public sealed class MasterDataRaceWorldStageLevel : MasterDataBaseImpl<RaceWorldStageLevelMaster>
{
    /// <summary>
    /// A level number repeats from stage to stage, so only the pair of stage and level points to a
    /// row.
    /// </summary>
    public RaceWorldStageLevelMaster? GetData(int world_stage_id, int level) =>
        First((world_stage_id, level), static (row, key) => row.raceWorldStageId == key.world_stage_id && row.level == key.level);
}

public sealed class MasterDataRaceWorldStageChallenge : MasterDataBaseImpl<RaceWorldStageChallengeMaster>
{
    public RaceWorldStageChallengeMaster? GetData(int id) => First(id, static (row, key) => row.raceWorldStageId == key);
}

public sealed class MasterDataRaceWorldMapChallenge : MasterDataBaseImpl<RaceWorldMapChallengeMaster>
{
    /// <summary>
    /// The id is a map's, not a stage's as in the challenge table above.
    /// </summary>
    public RaceWorldMapChallengeMaster? GetMapChallenge(int id) => First(id, static (row, key) => row.raceWorldMapId == key);
}

public sealed class MasterDataRaceWorldStagePosition : MasterDataBaseImpl<RaceWorldStagePositionMaster>
{
    public RaceWorldStagePositionMaster? GetData(int id) => First(id, static (row, key) => row.raceWorldStageId == key);
}

public sealed class MasterDataRaceWorldStageRoute : MasterDataBaseImpl<RaceWorldStageRouteMaster>
{
    /// <summary>The first route that leaves a stage.</summary>
    public RaceWorldStageRouteMaster? GetData(int id) => First(id, static (row, key) => row.parentRaceWorldStageId == key);
}

public sealed class MasterDataRaceWorldStageUnlockCondition : MasterDataBaseImpl<RaceWorldStageUnlockConditionMaster>
{
    public RaceWorldStageUnlockConditionMaster? GetData(int id) => First(id, static (row, key) => row.raceWorldStageId == key);
}
