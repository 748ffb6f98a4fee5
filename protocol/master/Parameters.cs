namespace Tavrin.Protocol.Master;

public class ItemPartsParamMaster
{
    public int itemId; // the part's item id; key of GetItemData
    public int proprietyGroupId; // the part's group of placement rules (MachinePositionProprietyMaster.proprietyGroupId)

    // PROPRIETY_CHASSIS_TYPE_FLAGs of Item; a part with K4 fits machines with two motors alone, one without it the others
    public int proprietyChassisType;

    // the part's item type (compared with MachinePositionProprietyMaster.itemTypeId by the machine-setting checks)
    public int itemTypeId;
    public int transplantGroupId; // the transplant group of the part (workshop transplant)
    public int outerDiameter; // the part's diameter as the menus show it

    // number of customize slots the part starts with; below 1 the menus offer neither customizing nor evolution for the
    // part
    public int customizeDefaultSlotCount;
    public int attribute; // the part's style id (StyleMaster.styleId)
    public bool isUseAutoSetting; // true when automatic machine setting may pick this part
    public int recycleRewardItemId; // the evolution item that selling the part yields
    public int recycleAddCoinQuantity; // coins paid per part sold
    public int specialPartsFlag; // 1 marks a laser part
    public int lotterySeriesId; // the draw series of the part; 0 when none

    // effect colour within the series; the part's effect id is lotterySeriesId × 100 + effectColorId when lotterySeriesId
    // ≥ 1, else 0
    public int effectColorId;
}

public class ItemPartsAwakeningParamMaster
{
    public int itemId; // the part's item id; key of GetData
    public int skillGroupId; // the awakening group of the part (compared with the group of awakening skills)
    public int skillSlotMax; // the number of awakening skill slots of the part; 0: the part cannot be awakened
}

/// <summary>One row of race parameters per part; 91 fields, all int32.</summary>
public class ItemRaceParamMaster
{
    public int itemId; // the part's item id; key of GetItemRaceParam
    public int score;
    public int weight;
    public int motorRpm;
    public int motorTorque;
    public int motorCurrent;
    public int tireSize;
    public int tireRrc;
    public int tireGrip;
    public int tireGripAcc;
    public int tireCor;
    public int gearRatio;
    public int gearLoss;
    public int rollerSize;
    public int rollerCof;
    public int rollerAngle;
    public int rollerRrc;
    public int brakeSpeed;
    public int downForceSpeed;
    public int liftInAcc;
    public int liftOutAcc;
    public int jumpInSpeed;
    public int jumpOutSpeed;
    public int durability;
    public int jumpDurability;
    public int curveDurability;
    public int batteryPower;
    public int batteryCapacity;
    public int antiCourserRrc;
    public int stabilizerSize;
    public int stabilizerCof;
    public int torqueLoss;
    public int damperRate;
    public int outLiftInAcc;
    public int outLiftOutAcc;
    public int inLiftInAcc;
    public int inLiftOutAcc;
    public int narrowOneWay;
    public int tread;
    public int wheelBase;
    public int comWheelBase;
    public int rollerWidth;
    public int rollerBase;
    public int oneWayWheel;
    public int antiCourserRrc2;
    public int antiCourserRrc3;
    public int antiCourserRrc4;
    public int antiCourserRrc5;
    public int motorCurrentLoss;
    public int antiCourserGripAcc1;
    public int antiCourserGripAcc2;
    public int antiCourserGripAcc3;
    public int antiCourserGripAcc4;
    public int antiCourserGripAcc5;
    public int antiCourserInLift1;
    public int antiCourserOutLift1;
    public int comMotorBp;
    public int comBatteryBp;
    public int landingSpeedMax;
    public int addTireGrip1;
    public int antiAddTireGrip1;
    public int addRollerRrc1;
    public int antiAddRollerRrc1;
    public int bankBrakeRateBp;
    public int displaySkill1;
    public int antiCourserInLift2;
    public int antiCourserInLift3;
    public int antiCourserInLift4;
    public int antiCourserInLift5;
    public int antiCourserOutLift2;
    public int antiCourserOutLift3;
    public int antiCourserOutLift4;
    public int antiCourserOutLift5;
    public int forceInCourse;
    public int antiCourserMotorTorque1;
    public int antiCourserMotorRpm1;
    public int antiBrakeSpeed1;
    public int downLiftAcc;
    public int downDurability;
    public int antiCourserGrip1;
    public int antiCourserGrip2;
    public int antiCourserGrip3;
    public int antiCourserGrip4;
    public int antiCourserGrip5;
    public int skillEffect;
    public int downMotorCurrentLoss;
    public int antiCourserAddCurve1;
    public int displayAntiCourserAddCurve1;
    public int addLiftAcc;
    public int shortcutFlag;
    public int addJumpInSpeed;
}

/// <summary>How one race parameter is shown.</summary>
public class ItemRaceParamUnitsMaster
{
    public int paramUnitsId; // id of the row; key of GetItemRaceParamUnits (units_id)
    public int raceParamType; // RACE_PARAM_TYPE_BASIC = 1 or RACE_PARAM_TYPE_DETAIL = 2 (the RaceParamType enumeration)
    public string raceParam = ""; // the race-parameter name; key of GetItemRaceParamUnits (race_param)
    public int div; // divisor of the shown value; below 1 the value is shown undivided

    // decimal places shown; the shown value is the raw value divided by div, truncated toward zero to this many places
    public int decimalPoint;
    public string unitsName = ""; // unit text written after the value
    public int assessmentType; // a RaceParamAssessmentType: whether a higher value is better
    public int assessmentType2; // a RaceParamAssessmentType2
}

/// <summary>One basic parameter (an aggregate shown to the player).</summary>
public class ItemRaceParamBasicMaster
{
    public int raceBasicParamId; // id of the basic parameter; key of GetData
    public int raceParamType; // a RaceParamType; basic parameters stand apart
    public int value; // base value to which the weighted race parameters are added
}

/// <summary>One race parameter's share in a basic parameter.</summary>
public class ItemRaceParamGroupMaster
{
    public int raceBasicParamId; // the basic parameter (ItemRaceParamBasicMaster.raceBasicParamId); key of both lookups
    public int evaluationAxisId; // evaluation axis of this share
    public string raceParam = ""; // the race-parameter name that contributes
    public int bpRate; // factor applied to the parameter's value, in ten-thousandths (10000 = ×1)
    public int bpAddValue; // amount added when the parameter's value is not 0, in ten-thousandths
    public int calculateGroupId; // contributions with the same value are summed together before they join the basic parameter
}

/// <summary>Rank bands of a basic parameter for a whole machine.</summary>
public class ItemRaceParamBasicMachineRankMaster
{
    public int raceBasicParamId; // the basic parameter; key of both lookups

    // the rank given by this band, a RaceParamRank value (from 10 for RACE_PARAM_RANK_H to 110 for RACE_PARAM_RANK_S_PlUS)
    public int rank;
    public int raceParamRangeMin; // lowest value of the band, inclusive (the value is floored to an integer before the test)
    public int raceParamRangeMax; // highest value of the band, inclusive
}

/// <summary>Rank bands of a basic parameter for one part.</summary>
public class ItemRaceParamBasicPartsRankMaster
{
    public int raceBasicParamId; // the basic parameter; key of both lookups

    // the item category group the band applies to; 0 marks the bands used for parts whose group has none of its own
    public int categoryGroupId;

    // the rank given by this band, a RaceParamRank value (from 10 for RACE_PARAM_RANK_H to 110 for RACE_PARAM_RANK_S_PlUS)
    public int rank;
    public int raceParamRangeMin; // lowest floored value of the band, inclusive
    public int raceParamRangeMax; // highest floored value of the band, inclusive
}

/// <summary>Rank bands of one race parameter for a whole machine.</summary>
public class ItemRaceParamMachineRankMaster
{
    public string raceParam = ""; // the race-parameter name; key of both lookups

    // the rank given by this band, a RaceParamRank value (from 10 for RACE_PARAM_RANK_H to 110 for RACE_PARAM_RANK_S_PlUS)
    public int rank;
    public int raceParamRangeMin; // lowest floored value of the band, inclusive
    public int raceParamRangeMax; // highest floored value of the band, inclusive; a negative value leaves the band open upwards
    public int evaluationAxisId; // evaluation axis the band belongs to; readers use only the bands of the axis they evaluate
}

/// <summary>Rank bands of one race parameter for one part.</summary>
public class ItemRaceParamPartsRankMaster
{
    public string raceParam = ""; // the race-parameter name; key of both lookups

    // the item category group the band applies to; 0 marks the bands used when the part's group has none of its own
    public int categoryGroupId;

    // the rank given by this band, a RaceParamRank value (from 10 for RACE_PARAM_RANK_H to 110 for RACE_PARAM_RANK_S_PlUS)
    public int rank;
    public int raceParamRangeMin; // lowest floored value of the band, inclusive
    public int raceParamRangeMax; // highest floored value of the band, inclusive
    public int evaluationAxisId; // evaluation axis the band belongs to
}

/// <summary>A correction of one race parameter for a part placed in one position.</summary>
public class ItemRaceParamPositionCorrectMaster
{
    public int positionId; // the machine position (PositionId); key of both lookups
    public string raceParam = ""; // the race-parameter name corrected
    public int bpRate; // correction factor in ten-thousandths (10000 = ×1)
}

/// <summary>A skill that a part or machine shows when one race parameter lies in a band.</summary>
public class SkillMaster
{
    public int skillId; // id of the skill; key of GetData
    public string raceParam = ""; // the race-parameter name; key of GetDataSetFromRaceParam
    public int raceParamRangeMin; // lowest value of the band, inclusive

    // highest value of the band, inclusive; a negative value is an open upper end for most parameters
    public int raceParamRangeMax;
    public int skillCategory; // a SKILL_CATEGORY of Skill
    public int sortOrder; // list order: skill lists show the larger values first
}
