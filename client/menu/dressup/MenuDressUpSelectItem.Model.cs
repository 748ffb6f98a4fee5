using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.DressUp;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// Trying colours, stickers and meshes on the model, and taking them off again. The server hears nothing of it.
public sealed partial class MenuDressUpSelectItem
{
    /// <summary>Applies what the model doesn't wear like this. A mesh goes only where the body is cut.</summary>
    public static void ChangeDressup(MachineSettingBuilder? builder, List<MachineDressUp>? target_list)
    {
        if (target_list is null || MenuPitboxManager.GetMachineDressUpList(builder?.GetSettingsResult()) is null)
            return;
        foreach (MachineDressUp target in target_list)
            if (target.value != (MenuPitboxManager.GetMachineDressUp(builder!.GetSettingsResult(), (int)target.type)?.value ?? 0))
                Wear(builder, (int)target.type, (int)target.value);
    }

    /// <summary>Back to the stored machine. Cuts that were only tried are closed by the screen that opened them.</summary>
    public static void ResetDressupBody(MachineSettingBuilder? builder)
    {
        MachineParts? stored = MenuUtility
            .GetMachine(MenuUtility.SelectMachineSlotIndex)
            ?.machinePartsSettingList.Find(static one => one.positionId == BODY)
            ?.parts;
        // The next screen may have put a second body on the model by now, whose colours are its own.
        if (stored is null || builder?.GetPartsSetting(BODY)?.parts?.instanceId != stored.instanceId)
            return;
        MachineDressUp[] from_the_box = [new() { type = DRESS_UP_TYPE_COLOR }, new() { type = DRESS_UP_TYPE_STICKER }];
        ChangeDressup(builder, [.. stored.dressUpList.UnionBy(from_the_box, static entry => entry.type)]);
    }

    private static void Wear(MachineSettingBuilder? builder, int type, int item_id)
    {
        if (!builder.IsAlive())
            return;
        item_id = Math.Max(0, item_id);
        switch (type)
        {
            case DRESS_UP_TYPE_COLOR:
                builder.ChangeBodyColor(item_id);
                break;
            case DRESS_UP_TYPE_STICKER:
                builder.ChangeBodySticker(item_id);
                break;
            case >= DRESS_UP_TYPE_LIGHTENING_1 and <= DRESS_UP_TYPE_LIGHTENING_4:
                builder.SetMeshParts(type - DRESS_UP_TYPE_LIGHTENING_1, item_id);
                break;
            default:
                return;
        }
        VisualBodySetting.UpdateVisualBodyMachinePartsSettingForDressUp(
            builder.GetPartsSetting(BODY),
            builder.GetPartsSetting(VISUAL_BODY)
        );
    }
}
