using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>All that there is to know of the machine on a card. The panel closes itself, and the dialog goes with it, also where the card
/// has gone before.</summary>
public sealed class ProfileMachineDetailDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileMachineDetailDialog";

    [SceneData]
    private RectTransform m_layout_attach_machine_detail = null!;
    private MenuStatusMain? m_status_main;
    private MachineSetting m_machine_setting = null!;

    public static ProfileMachineDetailDialog? Instantiate(MachineSetting machine_setting)
    {
        ProfileMachineDetailDialog? made = OwnDialog.Open<ProfileMachineDetailDialog>(TEMPLATE_PATH);
        if (made is not null)
            made.m_machine_setting = machine_setting;
        return made;
    }

    protected override void OnFirstFrame() =>
        m_status_main = MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(MenuStatusMain.SceneType.ProfileCard, m_machine_setting)
            {
                Parent = m_layout_attach_machine_detail,
                IsHideStyleInfoOfParts = true,
            }
        );

    protected override void OnUpdate()
    {
        if (!m_status_main.IsAlive() || !m_status_main.GameObject.ActiveInHierarchy)
            Destroy(GameObject);
    }
}
