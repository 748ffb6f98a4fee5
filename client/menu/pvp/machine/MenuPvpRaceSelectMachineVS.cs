/*
 * Puts the player's machine and the rival's side by side. Each setter fills its own part of the
 * view from the values passed in and keeps no copy here, so a changed setting or rival has to be
 * pushed again. Taps go outward in three ways: the detail button through a relayed event, the
 * ticket button by forwarded subscriptions, and the rental button by being exposed whole.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The player's machine against the rival's.</summary>
public sealed class MenuPvpRaceSelectMachineVS : Component
{
    [SceneData]
    private GameObject m_go_promote_battle = null!;

    [SceneData]
    private MachineImage m_self_machine_image = null!;

    [SceneData]
    private MenuPvpLaneNumber m_self_lane_number = null!;

    [SceneData]
    private Label m_self_name = null!;

    [SceneData]
    private MenuPvpRaceSelectMachineRentalBodyButton m_button_rental_body = null!;

    [SceneData]
    private GameObject m_go_use_visualbody = null!;

    [SceneData]
    private Label m_rival_name = null!;

    [SceneData]
    private ButtonEx m_detail_button = null!;

    [SceneData]
    private MachineImage m_rival_machine_image = null!;

    [SceneData]
    private MenuPvpMachineRarity m_rival_machine_rarity = null!;

    [SceneData]
    private MenuPvpLaneNumber m_rival_lane_number = null!;

    [SceneData]
    private MenuPvpRivalDetailTicketButton m_rival_button_ticket_detail = null!;

    [SceneData]
    private GameObject m_go_consecutive_wins = null!;

    [SceneData]
    private Label m_text_consecutive_wins = null!;

    [SceneData]
    private GameObject m_go_strong = null!;

    public MenuPvpRaceSelectMachineRentalBodyButton rentalBodyButton => m_button_rental_body;
    public event Action? onClickRivalDetail;
    /// <summary>
    /// Handlers go straight onto the ticket button's own event, so nothing is stored here and a
    /// removal reaches the same list as the add.
    /// </summary>
    public event Action? onClickRivalDetailTicket
    {
        add => m_rival_button_ticket_detail.onClicked += value;
        remove => m_rival_button_ticket_detail.onClicked -= value;
    }

    protected override void OnCreated() => m_detail_button.Clicked.AddListener(() => onClickRivalDetail?.Invoke());

    public void SetPromoteBattle(bool is_promotion) => m_go_promote_battle.SetActive(is_promotion);

    public void SetSelfInfo(string name, int lane, MachineImageCreator creator, MachineSetting? setting)
    {
        // A null setting is let through: the mark is then worked out from a null parts list, and
        // the image below receives the null as it is.
        m_go_use_visualbody.SetActive(new VisualBodySetting(setting?.machinePartsSettingList).currentVisualSettingInfo.existsVisualSetting);
        m_self_name.Text = name;
        m_self_lane_number.SetLaneNumber(lane);
        m_self_machine_image.SetMachineSetting(creator, setting);
    }

    public void SetRivalInfo(bool promoted, PvpRivalInfo rival)
    {
        m_rival_name.Text = rival.name;
        m_rival_lane_number.SetLaneNumber(rival.startLane);
        m_rival_machine_rarity.SetRarity(promoted, rival.rarity);
        // The strong mark gives way to promotion: a strong value of 1 shows it in an ordinary
        // battle, but not when promoted is true.
        m_go_strong.SetActive(rival.strong != 0 && !promoted);
    }

    public void ShowRivalMachine(MachineImageCreator creator, Machine? machine) =>
        m_rival_machine_image.SetMachinePartsSettingList(creator, machine?.machinePartsSettingList);

    /// <summary>
    /// The used flag alone decides whether the detail button is there; enable only reaches the
    /// ticket button, which gets both.
    /// </summary>
    public void SetTicketUsedAndCount(bool enable, bool used)
    {
        m_detail_button.GameObject.SetActive(used);
        m_rival_button_ticket_detail.SetState(enable, used);
    }

    /// <summary>One win is no streak.</summary>
    public void SetConsecutiveWins(int wins)
    {
        m_go_consecutive_wins.SetActive(wins > 1);
        m_text_consecutive_wins.Text = TextTable.GetText("TEXT_ID_PVP_ENTRY_CONSECUTIVE_WINS", wins);
    }
}
