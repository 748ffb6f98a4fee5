using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Master;

/// <summary>The kind of one course-section item.</summary>
public class RaceCourseParamMaster
{
    public int itemId; // a course-section item; key of GetData
    public int type; // the lane type of the section; key of GetDataByName together with name

    // the section kind's name; GetDataByName matches it exactly; the section's advice text id is "TEXT_ID_SECTION_ADVICE_"
    // followed by the name in upper case (no advice when the text table has no such id)
    public string name = "";
}

/// <summary>A section kind and the simulator triggers it fires.</summary>
public class RaceCourseSimulatorParamMaster
{
    public int laneType; // lane type; key of GetData
    public string courseSectionName = ""; // the section kind's name (RaceCourseParamMaster.name)
    public int orderId;

    // the simulator trigger numbers (RaceParamAwakingSkillTriggerMaster.simTriggerType) that this section kind fires
    public List<int> triggerType = [];
}

public class RaceParamAwakingSkillTriggerMaster
{
    public int id; // id of the row; key of GetData

    // the trigger name used by awakening skill triggers (AwakeningSkillTriggerMaster.triggerType); key of
    // GetDataByTriggerType
    public string triggerType = "";
    public int simTriggerType; // the simulator trigger number of that name
}

/// <summary>One stage of a world map.</summary>
public class RaceWorldStageMaster
{
    public int raceWorldStageId; // the stage; key of GetWorldStage
    public int stageType; // STAGE_TYPE_RACE = 1, STAGE_TYPE_BOSS_RACE = 2, STAGE_TYPE_CONVERSATION = 3 (the World enumeration)
    public long openedTimestamp; // unix time from which the stage is shown; 0: always
    public int raceWorldMapId; // the map the stage belongs to
    public int costStamina; // stamina spent per play (for maps that are paid in stamina)
    public int isMapClear; // 1: the first clear of this stage clears its map
    public int isSaveRecord; // 1: the stage panel shows the stage's best-time records
    public int npcImageId; // the number that names the image of the stage's character
    public string logoImageId = ""; // the image name of the stage's logo
    public int raceCourseId; // the course raced on the stage

    // the stage's place in the progression of the normal world; the player's progress number counts the stages passed, and
    // the next stage is the one whose progressNo is one higher
    public int progressNo;
}

/// <summary>One level (difficulty step) of a stage.</summary>
public class RaceWorldStageLevelMaster
{
    public int raceWorldStageId; // the stage; first key of GetData
    public int level; // the level; second key of GetData; the highest level of a stage is the largest level among its rows
    public long openedTimestamp; // unix time from which the level is offered
    public int totalEvaluation; // the level's total evaluation, shown with thousands separators on the stage panel
    public int costItemQuantity; // quantity of the map's cost item spent per play (for maps paid in an item other than stamina)
    public List<RaceRewardItem> rewardList = []; // rewards of the level
}

/// <summary>A challenge of a stage.</summary>
public class RaceWorldStageChallengeMaster
{
    public int raceWorldStageId; // the stage; key of GetData

    // the stage level whose clear fulfils the challenge (the challenge counts as cleared when the highest cleared level of
    // the stage is at least this)
    public int level;
    public List<SimpleItem> rewardList = []; // rewards of the challenge
}

/// <summary>A reward along a map's challenge gauge.</summary>
public class RaceWorldMapChallengeMaster
{
    public int raceWorldMapId; // the map; key of GetMapChallenge

    // number of the map's stage challenges that must be cleared for this reward; the reward's mark stands at that point of
    // the gauge
    public int challengeNum;
    public List<SimpleItem> rewardList = []; // rewards
}

public class RaceWorldStagePositionMaster
{
    public int raceWorldStageId; // the stage; key of GetData

    // horizontal place of the stage's icon on the map picture, in the map's own units (the map screen scales them)
    public float posX;
    public float posY; // vertical place, likewise; also used to scroll the map to the stage
}

/// <summary>One route on the map, drawn from the parent stage's icon to the stage's icon.</summary>
public class RaceWorldStageRouteMaster
{
    public int raceWorldStageId; // the stage the route leads to
    public int parentRaceWorldStageId; // the stage the route comes from; key of GetData
}

/// <summary>One condition for unlocking a stage; a stage may have several.</summary>
public class RaceWorldStageUnlockConditionMaster
{
    public int raceWorldStageId; // the stage unlocked; key of GetData
    public int unlockType; // a STAGE_UNLOCK_TYPE of World
    public int value; // the stage to clear, or how many challenges of the map
}
