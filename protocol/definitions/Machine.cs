namespace Tavrin.Protocol.Definitions;

/// <summary>
/// Machine condition limits, the rule kinds of part proprieties, and the limit of laser parts per machine setting.
/// </summary>
public static class Machine
{
    public const int MAX_MACHINE_CONDITION = 100;
    public const int DEFAULT_MACHINE_CONDITION = 100;
    public const int PROPRIETY_SETTING_PARTS_TARGET_EXIST = 1;
    public const int PROPRIETY_REMOVE_PARTS_TARGET_EXIST = 2;
    public const int PROPRIETY_SETTING_PARTS_MATCHED_CONDITION = 3;
    public const int PROPRIETY_REMOVE_PARTS_MATCHED_CONDITION = 4;
    public const int PROPRIETY_SETTING_PARTS_MATCHED_CONDITION_BEFORE_CHANGE = 5;
    public const int PROPRIETY_REMOVE_PARTS_MATCHED_CONDITION_BEFORE_CHANGE = 6;
    public const int PROPRIETY_REMOVE_ALL_PARTS_UNMATCHED_CONDITION_BEFORE_CHANGE = 7;
    public const int PROPRIETY_REMOVE_ALL_PARTS = 8;
    public const int LASER_PARTS_MACHINE_SETTING_LIMIT = 4;
}
