/*
 * Codes for missions in three independent sets. Statuses follow a mission's progress from 0 to 2,
 * so an unset integer reads as not achieved.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Mission statuses, mission list types and toast types.</summary>
public static class Mission
{
    public const int MISSION_STATUS_NOT_ACHIEVED = 0;
    public const int MISSION_STATUS_ACHIEVEMENT = 1;
    public const int MISSION_STATUS_RECEIVED = 2;
    public const int MISSION_LIST_TYPE_NORMAL = 1;
    public const int MISSION_LIST_TYPE_EVENT = 2;
    /// <summary>
    /// Beginner lists take 6 to 8; 3 to 5 have no name here.
    /// </summary>
    public const int MISSION_LIST_TYPE_BEGINNER_MISSION_1 = 6;
    public const int MISSION_LIST_TYPE_BEGINNER_MISSION_2 = 7;
    public const int MISSION_LIST_TYPE_BEGINNER_MISSION_3 = 8;
    public const int TOAST_TYPE_NONE = 0;
    public const int TOAST_TYPE_BEGINNER = 1;
}
