/*
 * Dresses an on/off key as a rival, with the machine's picture, its rarity and a sign for strong
 * ones; the pressing and the two faces come from MenuPvpOnOffButton.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A rival to choose.</summary>
public sealed class MenuPvpMachineOnOffButton : MenuPvpOnOffButton
{
    [SceneData]
    private MachineImage m_machine_image = null!;

    [SceneData]
    private MenuPvpMachineRarity m_machine_rarity = null!;

    [SceneData]
    private GameObject m_go_strong = null!;

    public void SetPvpRivalInfo(MachineImageCreator creator, bool promoted, PvpRivalInfo rival, Machine? machine)
    {
        m_machine_image.SetMachinePartsSettingList(creator, machine?.machinePartsSettingList);
        m_machine_rarity.SetRarity(promoted, rival.rarity);
        // In a promotion series the sign stays hidden like the rarity, so it gives no hint.
        m_go_strong.SetActive(rival.strong != 0 && !promoted);
    }
}
