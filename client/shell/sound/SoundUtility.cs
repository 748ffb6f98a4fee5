/*
 * Passes the sound calls of screens on without keeping state: background music goes to BGMPlayer,
 * while menu sounds, jingles and volumes go to SoundStock. The named menu sounds end in PlayMenuSE
 * with a fixed cue, or answer -1 without calling anything. ApplyLocalDataVolume carries the
 * player's settings into the three volumes.
 */
namespace Tavrin.Client.Shell;

/// <summary>How screens make sound. Nothing here fails when there is no sound; an answer of -1 means that nothing plays.</summary>
public static class SoundUtility
{
    /// <summary>
    /// The numbers are cast to int and handed to SoundStock with each volume, so renumbering a
    /// member would address another volume.
    /// </summary>
    public enum Category
    {
        SE = 0,
        BGM = 1,
        VOICE = 2,
    }

    public static int PlayBGM(SoundID.BgmID id, string sheet_name = "") => PlayBGM((int)id, sheet_name);

    public static int PlayBGM(int id, string sheet_name = "") => BGMPlayer.PlayBGM(id, sheet_name);

    public static int PlayBGMWithBlock(int id, int block_index, string sheet_name = "") => BGMPlayer.PlayBGM(id, sheet_name, block_index);

    public static void SetBGMBlockIndex(int block_index) => BGMPlayer.SetNextBlockIndex(block_index);

    public static int GetCurrentBGMBlockIndex() => BGMPlayer.GetCurrentBlockIndex();

    public static void SetNextBGMFadeTime(int milliseconds) => BGMPlayer.SetNextFadeTime(milliseconds);

    public static int GetCurrentBgmID() => BGMPlayer.GetCurrentBgmID();

    /// <summary>
    /// Played as a menu sound, so BGMPlayer isn't told of it. The order of the arguments turns
    /// round here: cue first for callers, sheet first for SoundStock.
    /// </summary>
    public static int PlayJingle(int cue_id, string sheet_name = SoundStock.JINGLE_CUE_SHEET_NAME) =>
        SoundStock.PlayMenuSE(sheet_name, cue_id);

    public static int PlayMenuSE(int cue_id) => SoundStock.PlayMenuSE(cue_id);

    public static int PlayMenuSE(string sheet_name, int cue_id) => SoundStock.PlayMenuSE(sheet_name, cue_id);

    public static void StopMenuSE(int slot, bool immediately) => SoundStock.StopMenuSE(slot, immediately);

    public static void SetSoundControlMenuSe(string control, float value) => SoundStock.SetSoundControlMenuSe(control, value);

    public static int PlayMenuSE_TITLEDECIDE() => PlayMenuSE(OutGame_SE.Menu_Title_Decide);

    public static int PlayMenuSE_GENERALPRESS() => PlayMenuSE(OutGame_SE.Menu_General_Press);

    public static int PlayMenuSE_NORMALDECIDE() => PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);

    public static int PlayMenuSE_TAPCANCEL() => PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);

    // These have no sound.
    public static int PlayMenuSE_WINOPEN() => -1;

    public static int PlayMenuSE_WINCLOSE() => -1;

    public static int PlayMenuSE_SCROLL() => -1;

    public static int PlayMenuSE_SELITEM() => -1;

    public static int PlayMenuSE_RELITEM() => -1;

    public static int PlayMenuSE_TRANSPAGE() => -1;

    public static int PlayMenuSE_CMNSUCCESS() => -1;

    public static int PlayMenuSE_CMNFAIL() => -1;

    /// <summary>0 to 1.</summary>
    public static void SetVolume(Category category, float volume) => SoundStock.SetVolume((int)category, volume);

    public static float GetVolume(Category category) => SoundStock.GetVolume((int)category);

    /// <summary>Takes over the volumes of the settings.</summary>
    public static void ApplyLocalDataVolume(LocalData? settings)
    {
        // Without settings the volumes stay as they are.
        if (settings is null)
            return;
        // A factor for all three: a music volume of 0.8 is set as 0.8 with sound on and as 0 with
        // sound off. The settings keep their own values, so applying them again with sound on
        // brings the volumes back.
        float master = settings.IsPlaySound ? 1 : 0;
        SetVolume(Category.BGM, master * settings.BgmVolumeFloat);
        SetVolume(Category.SE, master * settings.SeVolumeFloat);
        SetVolume(Category.VOICE, master * settings.VoiceVolumeFloat);
    }
}
