using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>How strong an awakening is that a section record announces.</summary>
public enum AwakeningSkillRank
{
    None,
    Normal,
    Special,
    SecretSkill,
    LaserEnable,
}

/// <summary>Small helpers of the race and of every menu that shows a race, a course or a machine.</summary>
public static partial class RaceUtility
{
    public const float START_TIME_BASE = 3.0f;
    public const float START_TIME_RANGE = 0.2f;
    public const int CULLING_ON_LOD = 0;
    public const int CULLING_OFF_LOD = 250;
    private static Camera? s_race_main_camera,
        s_race_ear;

    public static Camera? RaceMainCamera
    {
        get => s_race_main_camera.OrNull();
        set => s_race_main_camera = value;
    }

    /// <summary>The camera that the race is heard from: the main one while no other is set.</summary>
    public static Camera? RaceEar
    {
        get => s_race_ear.OrNull() ?? RaceMainCamera;
        set => s_race_ear = value;
    }

    // Times and speeds

    /// <summary>1'23"456; dashes for a machine that didn't finish.</summary>
    public static string RaceTimeToString(long time) => RaceTimes.Text(time);

    public static float RaceSpeedMPerSForKmPerH(float speed) => speed * 3.6f;

    public static string RaceSpeedToString(float speed) => speed.ToString("f2");

    /// <summary>Seconds until the start signal changes: the same for everybody who sees the same race.</summary>
    public static float CreateStartTime(int seed) =>
        new XXHash(seed).Range(START_TIME_BASE - START_TIME_RANGE, START_TIME_BASE + START_TIME_RANGE, 0);

    // What happened in a section

    private static bool Has(long status, SectionStatusFlag flag) => (status & (long)flag) != 0;

    public static bool IsNoStatus(long status) => status == 0;

    public static bool IsNormalRailAction(long status) => !IsCourseOut(status) && (status == 0 || IsInAir(status));

    public static bool IsCourseOut(long status) => Has(status, SectionStatusFlag.COURSE_OUT);

    public static bool IsAlternateAnim(long status) => Has(status, SectionStatusFlag.ALTERNATE);

    public static bool IsLanding(long status) => Has(status, SectionStatusFlag.LANDING);

    public static bool IsInAir(long status) => Has(status, SectionStatusFlag.IN_AIR);

    public static bool IsLapBehind(long status) => Has(status, SectionStatusFlag.LAP_BEHIND);

    public static long SetSectionStatus(long status, SectionStatusFlag flag, bool on) => on ? status | (long)flag : status & ~(long)flag;

    public static long GetSectionStatusForNormalAction(long status) => status & (long)SectionStatusFlag.NormalAction;

    public static long GetSectionStatusForAdditive(long status) => status & (long)SectionStatusFlag.Additive;

    public static bool GetSectionStatusForLaserAwakening(long status) => Has(status, SectionStatusFlag.SKILL_EFFECT_1);

    public static AwakeningSkillRank GetSectionStatusForAwakening(long status) =>
        Has(status, SectionStatusFlag.SKILL_START_EFFECT_3) ? AwakeningSkillRank.SecretSkill
        : Has(status, SectionStatusFlag.SKILL_START_EFFECT_2) ? AwakeningSkillRank.Special
        : Has(status, SectionStatusFlag.SKILL_START_EFFECT_1) ? AwakeningSkillRank.Normal
        : AwakeningSkillRank.None;

    // The race's clock: the engine keeps 50 fixed steps a real second at every scale

    public static void SetRaceTimeScale(float scale) => App.Current.Clock.TimeScale = scale;

    public static void ResetTimeScale() => SetRaceTimeScale(1);

    /// <summary>Development's second scale: in the game it changes nothing.</summary>
    public static void SetDebugTimeScale(float scale) { }

    // Races

    public static bool IsSoloRace(RaceResultRecord record) => record.machineList.Count == 1;

    /// <summary>From start to goal without a second round.</summary>
    public static bool IsNoCircuitRace(RaceResultRecord record) => record.laps == 1;

    // Texts

    public static string GetTextData(string text_id) => TextTable.GetText(text_id);

    public static string GetTextDataForRetire(int reason) => TextTable.GetText($"TEXT_ID_RACE_RETIRE_{reason:D3}");

    public static string GetTextDataForRetirePlate(int reason)
    {
        string id = $"TEXT_ID_RACE_RETIRE_PLATE_{reason:D3}",
            text = TextTable.GetText(id);
        return text == id ? GetTextDataForRetire(reason) : text;
    }

    // Drawing

    public static void SetShaderLOD_Main(int level)
    {
        ShaderUtility.DecomposeShaderLOD(ShaderUtility.GetGlobalShaderLOD(), out _, out int sub);
        ShaderUtility.SetGlobalShaderLOD(ShaderUtility.ComposeShaderLOD(level, sub));
    }

    /// <summary>Whether bodies leave out what a race never shows.</summary>
    public static void SetBodyCulling(bool on)
    {
        ShaderUtility.DecomposeShaderLOD(ShaderUtility.GetGlobalShaderLOD(), out int main, out _);
        ShaderUtility.SetGlobalShaderLOD(ShaderUtility.ComposeShaderLOD(main, on ? CULLING_ON_LOD : CULLING_OFF_LOD));
    }

    public static bool IsBodyCulling()
    {
        ShaderUtility.DecomposeShaderLOD(ShaderUtility.GetGlobalShaderLOD(), out _, out int sub);
        return sub == CULLING_ON_LOD;
    }

    /// <summary>Out of the tree at once, gone at the end of the frame.</summary>
    public static void DestroyNode(GameObject? node)
    {
        if (node == null)
            return;
        node.Transform.SetParent(null);
        EngineObject.Destroy(node);
    }

    // The player's settings

    public static void SetAutoOpenAdviceDialog(bool on)
    {
        if (LocalData.GetInstance()?.IsAutoOpenAdviceDialog != on)
            LocalData.Change(settings => settings.IsAutoOpenAdviceDialog = on);
    }

    public static bool IsAutoAdviceDialog() => LocalData.GetInstance()?.IsAutoOpenAdviceDialog ?? false;

    public static bool IsCourseOutEvent() => LocalData.GetInstance()?.IsCourseOutEvent ?? true;

    public static bool IsEnableEffect() => LocalData.GetInstance()?.IsLaserEffectEnable ?? true;
}
