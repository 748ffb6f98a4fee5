/*
 * Switches between a button for the time before the ticket is used, one for afterwards, and a
 * closed look. Both buttons raise the same onClicked, so the listener has to know itself whether a
 * ticket is due.
 */
namespace Tavrin.Client.Menu;

/// <summary>Looks into a rival: for a ticket at first, then freely. Rivals without a profile stay closed.</summary>
public sealed class MenuPvpRivalDetailTicketButton : Component
{
    [SceneData]
    private ButtonEx m_button_before = null!;

    [SceneData]
    private ButtonEx m_button_after = null!;

    [SceneData]
    private GameObject m_go_disable = null!;

    public event Action? onClicked;

    protected override void OnCreated()
    {
        m_button_before.Clicked.AddListener(() => onClicked?.Invoke());
        m_button_after.Clicked.AddListener(() => onClicked?.Invoke());
    }

    public void SetVisible(bool is_visible) => GameObject.SetActive(is_visible);

    /// <summary>
    /// Exactly one of the three is active: disabled wins over used, so a closed rival shows neither
    /// button even if is_used is true.
    /// </summary>
    public void SetState(bool is_enabled, bool is_used)
    {
        m_go_disable.SetActive(!is_enabled);
        m_button_after.GameObject.SetActive(is_enabled && is_used);
        m_button_before.GameObject.SetActive(is_enabled && !is_used);
    }
}
