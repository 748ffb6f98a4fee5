namespace Tavrin.Client.Menu;

// The first two stages of a campaign's announcement. Home and draws place them and run them one after another.

/// <summary>The campaign's own background.</summary>
public sealed class MenuGashaNotificationDemoBg : Component
{
    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Image m_image_bg = null!;

    /// <summary>Calls back when the picture stands, or isn't there.</summary>
    public void ChangeInfo(string image_name_bg, Action? on_finished)
    {
        if (m_image_bg.Sprite is null)
            m_obj_base.SetActive(false);
        MenuUtility.LoadGashaCreativeSprite(m_image_bg, image_name_bg, _ =>
        {
            m_obj_base.OrNull()?.SetActive(true);
            on_finished.SafeInvoke();
        });
    }
}

/// <summary>The campaign's logo comes in.</summary>
public sealed class MenuGashaNotificationDemoLogo : Component
{
    private const string STATE = "Demo1";

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_logo = null!;

    /// <param name="on_finished">Gets the picture when the logo has stood; null at once when there is none.</param>
    public void ChangeInfo(string image_name_logo, Action<Sprite?>? on_finished)
    {
        m_obj_base.SetActive(false);
        MenuUtility.LoadGashaCreativeSprite(m_image_logo, image_name_logo, sprite =>
        {
            if (sprite is null)
            {
                on_finished.SafeInvoke(null);
                return;
            }
            m_obj_base.OrNull()?.SetActive(true);
            SoundUtility.PlayMenuSE(OutGame_SE.Annoucement_Gasha_at_Biginning_OP);
            MenuUtility.WaitAnimation(m_animator, STATE, 0, () => on_finished.SafeInvoke(sprite));
        });
    }
}
