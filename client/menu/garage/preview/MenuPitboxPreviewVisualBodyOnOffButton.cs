/*
 * Keeps and displays whether the second body is on, but changes nothing itself when pressed:
 * OnButtonSwitch only raises onSwitchButton, and the preview's handler then calls SetOnOff and
 * rebuilds the machine.
 */
namespace Tavrin.Client.Menu;

/// <summary>Puts the second body on the machine in the preview and takes it off.</summary>
public sealed class MenuPitboxPreviewVisualBodyOnOffButton : Component
{
    public event Action? onSwitchButton;

    [SceneData]
    private ButtonEx m_button_switch = null!;

    [SceneData]
    private GameObject m_go_select_on = null!;

    [SceneData]
    private GameObject m_go_icon_on = null!;

    [SceneData]
    private GameObject m_go_select_off = null!;

    [SceneData]
    private GameObject m_go_icon_off = null!;

    public bool nowVisualBody { get; private set; }

    protected override void OnCreated()
    {
        m_button_switch.Clicked.AddListener(OnButtonSwitch);
        SetOnOff(false);
    }

    public void SetOnOff(bool on)
    {
        // The on and off objects get opposite values, so one of each pair is active whatever state
        // the scene was saved in.
        nowVisualBody = on;
        m_go_select_on.SetActive(on);
        m_go_icon_on.SetActive(on);
        m_go_select_off.SetActive(!on);
        m_go_icon_off.SetActive(!on);
    }

    public void SetVisible(bool flg) => GameObject.SetActive(flg);

    public void OnButtonSwitch() => onSwitchButton?.Invoke();
}
