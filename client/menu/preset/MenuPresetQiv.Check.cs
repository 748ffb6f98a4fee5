/*
 * Checks a stored build against the parts the player owns and shows lists of parts for the player
 * to decide on. CheckExistPresetParts sorts the build into parts that are there and parts that are
 * lost, and answers through a callback whose two values tell the outcome by which of them is null.
 * With something lost, AskAboutLost builds a dialog in which each way out leads to one of those
 * answers. InstantiatePresetDialog is the plainer question, answered with yes or no.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Brings a kept build back: parts that the player no longer has are told of first.
public sealed partial class MenuPresetQiv
{
    /// <summary>
    /// Answers with parts and none lost: all are there. Parts and lost ones: go on without these. Only lost ones: the player wants to
    /// look for them in the storage. Nothing: stopped. A build without a second body leaves the machine the one that it wears.
    /// </summary>
    public static void CheckExistPresetParts(
        string title,
        List<PartsPresetData>? preset_list,
        List<MachinePartsSetting>? current_setting,
        Action<List<MachinePartsSetting>?, List<PartsPresetData>?> on_finished,
        MenuUtility.QivInfoManager? qiv_info_manager = null
    )
    {
        // The answer for "stopped" is given here at once, so on_finished can run before this
        // method returns.
        if (preset_list is null || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is null)
        {
            on_finished(null, null);
            return;
        }
        List<MachinePartsSetting> parts = [];
        List<PartsPresetData> lost = [];
        foreach (PartsPresetData wanted in preset_list)
        {
            // An id of 0 or less marks a place left empty on purpose, not a lost part. It gets a
            // dummy for its position; where none can be made, the position is left out and isn't
            // reported as lost either.
            if (wanted.instanceItemId <= 0)
            {
                if (MenuUtility.CreateDummyPartsSetting(wanted.positionId) is { } none)
                    parts.Add(none);
            }
            else if (MenuUtility.GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(wanted.instanceItemId)) is { } owned)
                parts.Add(new MachinePartsSetting { positionId = wanted.positionId, parts = owned });
            else
                lost.Add(wanted);
        }
        // The test reads preset_list and not parts, so a visual part that is lost still counts as
        // the build's own look. Example: a build of only BODY and MOTOR is joined by the visual
        // parts worn now; a build with one visual position gets none of the worn ones.
        List<MachinePartsSetting> looks = preset_list.Exists(static wanted => MenuUtility.IsVisualPartsPosition(wanted.positionId))
            ? []
            : [.. (current_setting ?? []).Where(static worn => MenuUtility.IsVisualPartsPosition(worn.positionId))];
        // With nothing lost no dialog opens and the answer is immediate. Otherwise the three
        // callbacks carry, in order, the ways to the storage, going on without the lost parts, and
        // stopping.
        if (lost.Count == 0)
            on_finished([.. parts, .. looks], null);
        else
            AskAboutLost(
                title,
                parts,
                lost,
                qiv_info_manager,
                () => on_finished(null, lost),
                () => on_finished([.. parts, .. looks], lost),
                () => on_finished(null, null)
            );
    }

    /// <summary>Without its body or chassis a build can't be put together.</summary>
    private static void AskAboutLost(
        string title,
        List<MachinePartsSetting> parts,
        List<PartsPresetData> lost,
        MenuUtility.QivInfoManager? known,
        Action to_storage,
        Action equip,
        Action stop
    )
    {
        // One lost body or chassis is enough to withhold the key for equipping; the way to the
        // storage stays open in both cases.
        bool can_equip = !lost.Exists(static one => one.positionId is PositionId.BODY or PositionId.CHASSIS);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // If no dialog comes up, none of the three callbacks runs, and the caller of
        // CheckExistPresetParts gets no answer.
        if (MenuUtility.InstantiateSelectDialog(title, text_execute: "", on_execute: null, "TEXT_ID_CLOSE", stop) is not { } dialog)
            return;
        dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout("TEXT_ID_ATTENTION_PRESET_INVALID_PARTS_FLAG_ID"));
        if (!can_equip)
            dialog.AddPartsObj(
                MenuUtility.InstantiateTextLeftLayout(
                    MenuUtility.GetColorText(TextTable.GetText("TEXT_ID_CAUTION_PRESET_EQUIP_BODY_OR_CHASSIS"), "C42A1B")
                )
            );
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is { } list)
        {
            dialog.AddPartsObj(list);
            foreach (PartsPresetData one in lost)
                AddPlate(list, one.instanceItemId, one.positionId, known); // what is missing comes first
            // Places without a real part get no plate. The pattern also guarantees that parts
            // isn't null in the line below.
            foreach (MachinePartsSetting one in parts.Where(static one => one.parts is { instanceId: > 0 }))
                AddPlate(list, one.parts!.instanceId, one.positionId, known);
        }
        Offer("TEXT_ID_TRANSITION_GARAGE", to_storage);
        if (can_equip)
            Offer("TEXT_ID_EQUIP_PRESET", equip);

        // The choice is handed to dialog.Close rather than called here, so closing and going on
        // stay one step.
        void Offer(string text, Action chosen)
        {
            var button = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, text);
            button.OnExecuteMain.AddListener(() => dialog.Close(chosen));
            dialog.AddPartsObj(ButtonLayout.Instantiate(button));
        }
    }

    private static void AddPlate(ScrollList list, long instance_id, int position_id, MenuUtility.QivInfoManager? known)
    {
        // Without an info manager -1 is passed on. A plate that can't be made is left out of the
        // list.
        if (QivPlate.Instantiate(new QivPlate.Arg(instance_id, known?.GetQivInfo(instance_id) ?? -1, position_id)) is { } plate)
            list.AddPlateObj(plate.GameObject);
    }

    /// <summary>Shows the parts that are about to be kept.</summary>
    public static SelectDialog? InstantiatePresetDialog(
        string title,
        string description,
        string nodata,
        List<PartsPresetData>? preset_list,
        MenuUtility.QivInfoManager? qiv_info_manager,
        Action<bool> on_finished
    )
    {
        // The refusal goes through on_finished before null is returned, so the caller must take
        // the answer from the callback and treat the result only as a dialog to adorn.
        if (preset_list is null)
        {
            on_finished(false);
            return null;
        }
        // The three lists below come from this one filtered list, which keeps id, position and
        // info of the same part at the same index. Empty places are dropped first.
        List<PartsPresetData> shown = [.. preset_list.Where(static one => one.instanceItemId > 0)];
        return MenuUtility.InstantiatePartsList(
            [.. shown.Select(static one => one.instanceItemId)],
            [.. shown.Select(static one => one.positionId)],
            [.. shown.Select(one => qiv_info_manager?.GetQivInfo(one.instanceItemId) ?? -1)],
            parent: null,
            title,
            "TEXT_ID_OK",
            () => on_finished(true),
            "TEXT_ID_CANCEL",
            () => on_finished(false),
            description,
            nodata
        );
    }
}
