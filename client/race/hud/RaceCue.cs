/*
 * Gives names to cue numbers as compile-time constants, which are copied into the code that uses
 * them, so a changed number reaches a separately built assembly only once that is built again.
 */
namespace Tavrin.Client.Race;

/// <summary>Sounds of the sheet "OutGame" that races use.</summary>
public static class RaceCue
{
    public const int
        Menu_General_Final_Decide = 4, AutoEntry_Transit_Race = 16,
        Race_UI_StartHold = 101, Race_UI_StartRelease = 102, Race_UI_Signal_Sound = 103, Race_UI_EvaBad = 104, Race_UI_EvaGood = 105, Race_UI_EvaJust = 106,
        Race_UI_AnaStart = 111, Race_UI_AnaFinalLap = 112, Race_UI_AnaGoal = 113, Race_UI_AnaRetire = 114, Race_UI_SpecialMove = 115,
        Race_UI_ResultWindow = 121, Race_UI_Gage_Effect = 123, Race_UI_Result_1st = 125, Race_UI_Result_2nd = 126, Race_UI_Result_3rd = 127,
        MachineAwaken_Activated = 451;
    public const int Jingle_Break_Personal_Record = 1013;
}
