/*
 * Checks how VisualBodySetting lays a second, merely visible body over the real parts of a
 * machine. Machine builds a part list from pairs of position and part, and Read turns a list back
 * into such pairs, so that whole lists are compared, order included. One test covers the list with
 * the looks applied, the other how a choice is taken up, kept and dropped.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Tests.Client.Pitbox;

public sealed class VisualBodySettingTests
{
    private const int NO_WING = MenuUtility.ItemIdBodyOptionWingRemove;

    private static List<MachinePartsSetting> Machine(params (int position, int part)[] parts) =>
        [
            .. parts.Select(static one => new MachinePartsSetting
            {
                positionId = one.position,
                parts = new MachineParts { partsId = one.part, instanceId = one.part },
            }),
        ];

    private static (int, int)[] Read(List<MachinePartsSetting> list) =>
        [.. list.Select(static one => (one.positionId, one.parts!.partsId))];

    [Fact]
    public void The_second_body_takes_the_real_places_but_never_a_real_wing()
    {
        (int, int)[] looks = [(VISUAL_BODY, 20), (VISUAL_CHASSIS, 10), (VISUAL_BODY_OPTION_WING, NO_WING)];
        // Chassis 1 becomes 10 and body 2 becomes 20, but wing 3 stays although the looks ask for
        // its removal. The driver option is not carried over.
        Assert.Equal(
            [(CHASSIS, 10), (BODY, 20), (BODY_OPTION_WING, 3)],
            Applied([(CHASSIS, 1), (BODY, 2), (BODY_OPTION_WING, 3), (BODY_OPTION_DRIVER, 4), .. looks])
        );
        Assert.Equal([(CHASSIS, 10), (BODY, 20)], Applied([(CHASSIS, 1), (BODY, 2), (BODY_OPTION_WING, NO_WING), .. looks[..2]]));
        Assert.Equal([(CHASSIS, 1)], Applied([(CHASSIS, 1), .. looks])); // no real body, no second one

        static (int, int)[] Applied((int, int)[] stored) =>
            Read(new VisualBodySetting(Machine(stored)).CreateMachinePartsSettingListAppliedVisualInfo());
    }

    [Fact]
    public void A_choice_is_read_from_the_model_kept_beside_the_real_parts_and_dropped_whole()
    {
        var setting = new VisualBodySetting(Machine((CHASSIS, 1), (BODY, 2)));
        setting.UpdateCurrentVisualSettingInfoFromMachineSetting(
            Machine((CHASSIS, 1), (BODY, 20), (BODY_OPTION_WING, 3), (BODY_OPTION_LED, 5))
        );
        Assert.True(setting.settingChangedFromInitial);
        List<MachinePartsSetting> kept = setting.CreateMachinePartsSettingListContainingVisualInfo();
        // Body 20 moves to its visual place while the real body stays 2. The model's wing 3 is
        // left out.
        Assert.Equal([(CHASSIS, 1), (BODY, 2), (VISUAL_BODY, 20), (VISUAL_CHASSIS, 1), (VISUAL_BODY_OPTION_LED, 5)], Read(kept));

        setting.UpdateInitialMachineSetting(kept);
        Assert.False(setting.settingChangedFromInitial);
        setting.UpdateCurrentVisualSettingInfo(null);
        setting.GetCurrentVisualSettingForSave(out List<MachinePartsSetting> equip, out List<int> purge);
        Assert.Empty(equip);
        // All six places are purged, though the choice had filled only three.
        Assert.Equal([1010, 1011, 1012, 1013, 1014, 1015], purge);
    }
}
