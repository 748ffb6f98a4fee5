namespace Tavrin.Client.Shell;

/// <summary>Menu sounds for events that scenes bind, without code of their own.</summary>
public sealed class SoundUtilityObject : Component
{
    public void PlayBGM(int id) => SoundUtility.PlayBGM(id);

    public void PlayMenuSE(int cue_id) => SoundUtility.PlayMenuSE(cue_id);

    public void PlayMenuSE_GENERALPRESS() => SoundUtility.PlayMenuSE_GENERALPRESS();

    public void PlayMenuSE_NORMALDECIDE() => SoundUtility.PlayMenuSE_NORMALDECIDE();

    public void PlayMenuSE_TITLEDECIDE() => SoundUtility.PlayMenuSE_TITLEDECIDE();

    public void PlayMenuSE_PlayMenuSE_TAPCANCEL() => SoundUtility.PlayMenuSE_TAPCANCEL();
}
