using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

/// <summary>Wing, cowl, driver and light are saved one at a time, for the real body or for the second one.</summary>
internal static class BodyOptions
{
    /// <summary>Tells the server, then makes sure that the model has it too.</summary>
    /// <param name="position">Where the option is seen.</param>
    /// <param name="parts">None empties the position.</param>
    /// <param name="on_saved">Not called when the server refuses.</param>
    /// <param name="on_gone">It refused because the option is the player's no more.</param>
    public static void Save(
        MenuPitboxManager manager,
        VisualBodyManager? look,
        int position,
        MachineParts? parts,
        Action on_saved,
        Action? on_gone = null
    )
    {
        if (MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        int kept_at = look is null ? position : position - BODY_OPTION_WING + VISUAL_BODY_OPTION_WING;
        if (parts is null)
            manager.RequestMachinePurgeMachineSetting(machine.machineId, kept_at, purge_setting: null, Answered);
        else
            manager.RequestMachineUpdateSetting(
                machine.machineId,
                [new MachinePartsSetting { positionId = kept_at, parts = parts }],
                [],
                Answered
            );

        void Answered(bool is_saved)
        {
            if (!is_saved)
            {
                if (on_gone is not null)
                    manager.WhenPartsHaveGone(_ => on_gone());
                return;
            }
            manager.MachineSettingBuilder?.SetParts(position, parts, out _);
            look?.ReadBack();
            look?.MarkSaved();
            MenuPvpUtility.UserDataSynchronizedWait(GameData.UserDataHolder.MachineList, on_saved);
        }
    }
}
