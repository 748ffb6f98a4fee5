/*
 * Picks the announcer for a race and answers from the live voice table which cue sheet, text
 * suffix, picture and voice lines go with it. Getters such as VoiceCueSheetName go through
 * CurrentVoice, which looks s_voice_type up on each read, so a change made by SetVoiceVariation
 * shows at once. Without the table they fall back to fixed defaults.
 */
namespace Tavrin.Client.Race;

/// <summary>Sounds, the announcer, and what the tutorial races need.</summary>
public static partial class ResourceUtility
{
    private const string LiveTable = "LiveVoiceDataTable";
    private static VoiceType s_voice_type;

    /// <summary>
    /// Sorted once per load, by type and then from the highest MinSectionCount down.
    /// GetLiveDataCollection depends on this: with minimums of 30, 20 and 0 and a total of 25, its
    /// Find stops at 20.
    /// </summary>
    private static LiveVoiceDataScriptableObject? LiveVoiceData =>
        BuiltIn<LiveVoiceDataScriptableObject>(LiveTable, static table =>
            table.LiveDatas.Sort(static (a, b) => a.Type != b.Type ? a.Type - b.Type : b.MinSectionCount - a.MinSectionCount)
        );
    private static VariationData? CurrentVoice =>
        LiveVoiceData?.VariationData.GetVariationData(s_voice_type) is { } voice && voice.Type == s_voice_type ? voice : null;

    /// <summary>An announcer without data leaves the one before.</summary>
    public static void SetVoiceVariation(VoiceType type)
    {
        // The result of the lookup counts only if it carries the requested type. Without a table,
        // null is compared with the type, which is false, and s_voice_type stays.
        if (LiveVoiceData?.VariationData.GetVariationData(type).Type == type)
            s_voice_type = type;
    }

    public static string VoiceCueSheetName => CurrentVoice is { CueSheetName.Length: > 0 } voice ? voice.CueSheetName : "VOICE";
    public static string VoiceTextSuffix => CurrentVoice?.TextSuffix ?? "";
    public static short MaxSupportCharacter => CurrentVoice is { MaxSupport: > 0 } voice ? voice.MaxSupport : (short)203;
    public static bool IsExtendVoiceVariation => s_voice_type != 0;

    public static GameObject? GetIllustPackObject() =>
        App.Current.Assets.TryLoad<GameObject>($"Race/RaceHUD/RaceInRaceHUD/Illust_{CurrentVoice?.IllustPackName}");

    public static short GetBodyVoiceID(LiveVoiceBodyDataScriptableObject? voice_data, int body_item_id)
    {
        RaceUtility.DecomposeID(body_item_id, out _, out _, out int model, out int variation);
        return voice_data == null ? LiveBodyData.InvalidID : voice_data.GetBodyCharacterID(model, variation, MaxSupportCharacter);
    }

    public static string ConvertTextID(int value) => $"TEXT_ID_RACE_{value}";

    /// <summary>The collection for the longest courses that this one reaches.</summary>
    public static LiveDataCollection? GetLiveDataCollection(int live_type, int total_section_count) =>
        LiveVoiceData?.LiveDatas.Find(data => data.Type == live_type && data.MinSectionCount <= total_section_count);

    public static ClimaxSectionList.ClimaxData GetClimaxData(short id) => LiveVoiceData?.ClimaxListData?.GetClimaxData(id) ?? default;

    public static VoiceData GetVoiceData(short voice_id) => LiveVoiceData?.VoiceDataList?.GetVoiceData(voice_id) ?? new VoiceData();
}
