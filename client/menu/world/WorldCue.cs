/*
 * Names the sound numbers of the world's maps and races as compile-time constants, so callers can
 * use them in case labels and default arguments too.
 */
namespace Tavrin.Client.Menu;

/// <summary>Sounds of the world's maps.</summary>
internal static class WorldCue
{
    public const int EntryDecide = 8, Star = 271, ChallengeIcon = 272, StageUnlocked = 273, NewMap = 274, Jingle_MapClear = 1006;
    public const int AutoEntry_Result_1_First = 13, AutoEntry_Result_2_3_Second = 14, AutoEntry_Result_4_Fourth = 15, AutoEntry_Transit_Race = 16, Crowd_Applause_oneshot = 89;
    public const int Race_UI_AnaStart = 111, Race_UI_AnaGoal = 113, Jingle_Break_Personal_Record = 1013, Jingle_Cours_Ending = 1014;
}
