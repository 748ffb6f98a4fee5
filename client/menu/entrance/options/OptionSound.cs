/*
 * Changes the sound switch and three volumes. Each handler stores its value and calls Apply, which
 * passes the settings to the sound system, saves them and redraws everything through Changed.
 */
namespace Tavrin.Client.Menu;

/// <summary>Sound on or off, and how loud.</summary>
[SceneBehaviour]
public sealed class OptionSound : OptionSettings
{
    /// <summary>
    /// A picture's index is the volume divided by STEP: 50 shows picture 2. With 60 a remainder of
    /// 10 is left, so the index becomes -1, which matches no picture.
    /// </summary>
    private const int STEP = 25,
        VOICE_SAMPLE = 302;
    private const string VOICE_SHEET = "VOICE";
    private const float UNHEARD = 0.4f;

    [SceneData]
    private Image[] m_play_sound_image = [];

    [SceneData]
    private Image[] m_bgm_volume_image = [];

    [SceneData]
    private Image[] m_se_volume_image = [];

    [SceneData]
    private Image[] m_voice_volume_image = [];

    [SceneData]
    private CanvasGroup[] m_volumes = [];

    protected override void ShowAll()
    {
        m_play_sound_image.Show(Settings.IsPlaySound);
        ShowVolume(m_bgm_volume_image, Settings.BgmVolume);
        ShowVolume(m_se_volume_image, Settings.SeVolume);
        ShowVolume(m_voice_volume_image, Settings.VoiceVolume);
        foreach (CanvasGroup volume in m_volumes)
            volume.Alpha = Settings.IsPlaySound ? 1 : UNHEARD;
    }

    /// <summary>A volume between the steps shows none.</summary>
    private static void ShowVolume(Image[] images, int volume) => images.ShowOnly(volume % STEP == 0 ? volume / STEP : -1);

    private void Apply(bool sounds = true)
    {
        // Comes before Changed, because Changed plays the menu sound, which should follow the new
        // settings already.
        SoundUtility.ApplyLocalDataVolume(Settings);
        Changed(sounds);
    }

    public void OnPlaySoundOnOff()
    {
        Settings.IsPlaySound = !Settings.IsPlaySound;
        Apply();
    }

    public void OnBgmVolumeSet(int volume)
    {
        Settings.BgmVolume = volume;
        Apply();
    }

    public void OnSeVolumeSet(int volume)
    {
        Settings.SeVolume = volume;
        Apply();
    }

    public void OnVoiceVolumeSet(int volume)
    {
        Settings.VoiceVolume = volume;
        // The usual sound is left out, since the voice sample after it lets the player hear the
        // volume just chosen.
        Apply(sounds: false);
        SoundUtility.PlayMenuSE(VOICE_SHEET, VOICE_SAMPLE);
    }
}
