/*
 * Draws the chosen rival in large: the machine, its rarity, the name plate and the buttons for
 * details and for the ticket. SetSelectedRivalInfo sets what depends on the rival, and
 * SetTicketUsedAndCount then settles the state of the two buttons; MenuPvpRival calls both, in
 * this order, at each refresh. Taps are only passed on as events, so the subscriber does the work.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The chosen rival, large.</summary>
public sealed class MenuPvpRivalMainLayout : Component
{
    /// <summary>
    /// A rival with this trophyId is treated like one without display data: GetTrophyId takes an
    /// entry of NpcTrophyId instead.
    /// </summary>
    private const int NOBODYS_TROPHY = 40220000;
    /// <summary>
    /// GetTrophyId folds the letters of the name with XOR and takes the remainder by this array's
    /// length. "AB" gives 65 ^ 66 = 3 and 3 % 3 = 0, so the first entry; an empty name gives 0 too.
    /// Another length or order here would give the same names other trophies.
    /// </summary>
    private static readonly int[] NpcTrophyId = [40200001, 40200002, 40200003];

    [SceneData]
    private MachineImage m_main_machine_image = null!;

    [SceneData]
    private MenuPvpMachineRarity m_main_machine_rarity = null!;

    [SceneData]
    private ButtonEx m_button_detail = null!;

    [SceneData]
    private MenuPvpRivalDetailTicketButton m_detail_ticket_button = null!;

    [SceneData]
    private GameObject m_machine_not_selected = null!;

    [SceneData]
    private GameObject m_machine_not_selected_promoted = null!;

    [SceneData]
    private GameObject m_go_strong = null!;

    [SceneData]
    private GameObject m_go_image_promotion_bg = null!;

    [SceneData]
    private RectTransform m_my_plate_parent = null!;

    private MyPlate? m_my_plate;

    public event Action? onClickRivalDetail;
    public event Action? onClickRivalDetailTicketButton
    {
        add => m_detail_ticket_button.onClicked += value;
        remove => m_detail_ticket_button.onClicked -= value;
    }

    protected override void OnCreated() => m_button_detail.Clicked.AddListener(() => onClickRivalDetail?.Invoke());

    /// <summary>
    /// Without a rival, just one of the two empty pictures shows, chosen by promoted. The strong
    /// mark is held back in a promotion series, and a rarity of -1 stands for no rival.
    /// </summary>
    public void SetSelectedRivalInfo(bool promoted, MachineImageCreator creator, PvpRivalInfo? rival, Machine? machine)
    {
        m_go_image_promotion_bg.SetActive(promoted);
        m_machine_not_selected.SetActive(rival is null && !promoted);
        m_machine_not_selected_promoted.SetActive(rival is null && promoted);
        m_detail_ticket_button.SetVisible(rival is not null);
        m_main_machine_rarity.SetRarity(promoted, rival?.rarity ?? -1);
        m_go_strong.SetActive(rival is { strong: not 0 } && !promoted);
        if (rival is null)
            m_main_machine_image.ClearMachine();
        else
            m_main_machine_image.SetMachinePartsSettingList(creator, machine?.machinePartsSettingList);
        UpdateMyPlate(rival);
    }

    public void SetTicketUsedAndCount(bool enable, bool used)
    {
        m_button_detail.GameObject.SetActive(used);
        m_detail_ticket_button.SetState(enable, used);
    }

    private void UpdateMyPlate(PvpRivalInfo? rival)
    {
        // A new plate is made at each refresh, even for the same rival, so the old one must go
        // first or they would pile up under the parent.
        Destroy(m_my_plate.OrNull()?.GameObject);
        m_my_plate = rival is null
            ? null
            : MyPlate.Instantiate(
                new MyPlate.Arg(rival.userDisplayData?.myPlateId ?? 0, GetTrophyId(rival), rival.name, m_my_plate_parent)
            );
    }

    /// <summary>Who has no trophy gets one by name, always the same.</summary>
    internal static int GetTrophyId(PvpRivalInfo rival) =>
        rival.userDisplayData?.trophyId is { } own and not NOBODYS_TROPHY
            ? own
            : NpcTrophyId[rival.name.Aggregate(0, static (hash, letter) => hash ^ letter) % NpcTrophyId.Length];
}
