using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Brings a kept build back: parts that the player no longer has are told of first.</summary>
public static partial class MenuPresetQiv
{

    /// <summary>
    /// Answers with parts and none lost: all are there. Parts and lost ones: go on without these. Only lost ones: the player wants to
    /// look for them in the storage. Nothing: stopped.
    /// </summary>
    public static void CheckExistPresetParts(string title, List<PartsPresetData>? preset_list, List<MachinePartsSetting>? current_setting, Action<List<MachinePartsSetting>?, List<PartsPresetData>?> on_finished)
    {
        if (preset_list is null || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is null)
        {
            on_finished(null, null);
            return;
        }
        List<MachinePartsSetting> parts = [];
        List<PartsPresetData> lost = [];
        foreach (PartsPresetData wanted in preset_list)
        {
            if (wanted.instanceItemId <= 0)
            {
                if (MenuUtility.CreateDummyPartsSetting(wanted.positionId) is { } none) parts.Add(none);
            }
            else if (MenuUtility.GetMachineParts(MenuUtility.GetItemDataParts(wanted.instanceItemId)) is { } owned) parts.Add(new MachinePartsSetting { positionId = wanted.positionId, parts = owned });
            else lost.Add(wanted);
        }
        if (lost.Count == 0) on_finished(parts, null);
        else AskAboutLost(title, !lost.Exists(static one => one.positionId is PositionId.BODY or PositionId.CHASSIS), () => on_finished(null, lost), () => on_finished(parts, lost), () => on_finished(null, null));
    }

    /// <summary>Without its body or chassis a build can't be put together.</summary>
    private static void AskAboutLost(string title, bool can_equip, Action to_storage, Action equip, Action stop)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectTextList(title, can_equip ? ["TEXT_ID_TRANSITION_GARAGE", "TEXT_ID_EQUIP_PRESET"] : ["TEXT_ID_TRANSITION_GARAGE"],
            index => (index == 0 ? to_storage : equip)(), "", null, "TEXT_ID_CLOSE", stop);
        dialog?.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(TextTable.GetText(can_equip ? "TEXT_ID_ATTENTION_PRESET_INVALID_PARTS_FLAG_ID" : "TEXT_ID_CAUTION_PRESET_EQUIP_BODY_OR_CHASSIS")));
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
