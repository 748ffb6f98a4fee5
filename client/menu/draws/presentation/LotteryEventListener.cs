/*
 * Turns the calls of animation clips into sounds or callbacks. Music, voices and effects go
 * straight to SoundUtility; the rest is passed to whichever delegate has been set, and is dropped
 * when there is none. Flags arrive as whole numbers, where anything above 0 means on. Setup has to
 * come before music and voices can be heard.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>What the film's clips call: sounds are played here, everything that is seen goes on to the display.</summary>
public sealed class LotteryEventListener : Component
{
    public sealed record Parameter(int PlayBGMID);

    private Parameter? m_parameter;

    public Action<short>? OnPlayCutInEffect { get; set; }
    public Action<short>? OnStartCameraEffect { get; set; }
    public Action? OnStopCameraEffect { get; set; }
    public Action<short>? OnStart3DEffect { get; set; }
    public Action<short>? OnStop3DEffect { get; set; }
    public Action<int>? OnShakeCamera { get; set; }
    public Action<bool>? OnBloomEffect { get; set; }
    public Action<int>? OnAttachObjGroupEffect { get; set; }
    public Action<int>? OnDetachObjGroupEffect { get; set; }
    public Action<bool, float>? OnDepthClipFade { get; set; }
    public Action<int>? OnSystemTimerStop { get; set; }
    public Action<bool>? OnObjectPauseSwitch { get; set; }
    public Action<int>? OnStartNakedFormation { get; set; }

    public void Setup(Parameter parameter) => m_parameter = parameter;

    /// <summary>
    /// The clip names no tune; it comes from the Parameter given to Setup, and before that the call
    /// does nothing.
    /// </summary>
    public void OnPlayBGM()
    {
        if (m_parameter is not null)
            SoundUtility.PlayBGM(m_parameter.PlayBGMID);
    }

    public void OnSetBlock(int block_index) => SoundUtility.SetBGMBlockIndex(block_index);

    /// <summary>
    /// Setup also opens the way for voices, though the number comes from the clip: without it they
    /// stay silent.
    /// </summary>
    public void OnPlayLiveVoice(int voice_id)
    {
        if (m_parameter is not null)
            SoundUtility.PlayMenuSE(ResourceUtility.VoiceCueSheetName, voice_id);
    }

    /// <summary>
    /// Needs no Setup, unlike music and voices.
    /// </summary>
    public void OnPlaySE(int se_id) => SoundUtility.PlayMenuSE("BBSE", se_id);

    /// <summary>
    /// Clips hand over an int, but the callback takes a short, so numbers have to stay within
    /// 32767; the camera and world effects below share this limit.
    /// </summary>
    public void OnPlayCutIn(int cutin_id) => OnPlayCutInEffect?.Invoke((short)cutin_id);

    public void OnStartEffectCamera(int effect_id) => OnStartCameraEffect?.Invoke((short)effect_id);

    public void OnStopEffectCamera() => OnStopCameraEffect?.Invoke();

    public void OnStartEffectWorld(int effect_id) => OnStart3DEffect?.Invoke((short)effect_id);

    public void OnStopEffectWorld(int effect_id) => OnStop3DEffect?.Invoke((short)effect_id);

    public void OnShake(int shake_id) => OnShakeCamera?.Invoke(shake_id);

    public void OnBloom(int is_enable) => OnBloomEffect?.Invoke(is_enable > 0);

    /// <summary>
    /// Passed on in milliseconds; LotteryMovieHUD's onBeginTimeStop makes seconds of it.
    /// </summary>
    public void OnTimerStop(int stop_msec) => OnSystemTimerStop?.Invoke(stop_msec);

    public void OnObjectPause(int is_enable) => OnObjectPauseSwitch?.Invoke(is_enable > 0);

    public void OnAttachObjGroupFx(int group_id) => OnAttachObjGroupEffect?.Invoke(group_id);

    public void OnDetachObjGroupFx(int group_id) => OnDetachObjGroupEffect?.Invoke(group_id);

    public void OnNakedFormation(int cast_id) => OnStartNakedFormation?.Invoke(cast_id);

    /// <summary>
    /// Start and stop share one callback, told apart by its first argument.
    /// </summary>
    public void OnStartClipFade(float duration) => OnDepthClipFade?.Invoke(true, duration);

    public void OnStopClipFade(float duration) => OnDepthClipFade?.Invoke(false, duration);

    public void OnTerminate() { }
}
