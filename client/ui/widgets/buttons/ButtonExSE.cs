/*
 * Plays a menu sound from the button's press event, listening only between enabling and disabling,
 * so that switching it off and on doesn't make one press sound twice.
 */
namespace Tavrin.Client.Ui;

/// <summary>Sounds with each press and repeat.</summary>
public sealed class ButtonExSE : ButtonEx
{
    [SceneData]
    private int m_on_press_se = OutGame_SE.Menu_General_Press;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        OnPress.AddListener(PlaySound);
    }

    protected override void OnDisabled()
    {
        OnPress.RemoveListener(PlaySound);
        base.OnDisabled();
    }

    private void PlaySound() => SoundUtility.PlayMenuSE(m_on_press_se);
}
