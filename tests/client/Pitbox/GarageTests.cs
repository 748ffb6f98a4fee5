/*
 * Checks the garage's rules for machine parts, second bodies, warnings and kits against a
 * TestServer. Each test gets its own instance and so its own server, whose address the constructor
 * writes into the client's settings. Tests that need a machine call Store first, which lets the
 * client fetch it, since the manager compares new settings with that synchronized state. The
 * client's data is static, so Dispose releases it for the next test.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Tests.Client.Network;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Tests.Client.Pitbox;

public sealed class GarageTests : ClientTest
{
    private const int Body = 10201200,
        Wing = 10690000;
    /// <summary>
    /// Positions of a second body. Changes takes them out of the purge list, so that its expected
    /// strings show only the real positions.
    /// </summary>
    private static readonly int[] s_no_second_body =
    [
        VISUAL_CHASSIS,
        VISUAL_BODY,
        VISUAL_BODY_OPTION_WING,
        VISUAL_BODY_OPTION_COWL,
        VISUAL_BODY_OPTION_DRIVER,
        VISUAL_BODY_OPTION_LED,
    ];

    private readonly TestServer m_server = new();

    public GarageTests()
    {
        // Assets are released before the settings are fetched, because the address written below
        // must not be thrown away again. It differs from test to test, as each server has its own
        // port.
        DataAsset.ReleaseAll();
        new GameObject("resident").AddComponent<ExceptionBoardHolder>();
        DataAsset.Get<HTTPQueueSetting>().json_url = m_server.Address + "/url.json";
        HTTPQueue.SetAccountRecord(new AccountRecord { ID = 7, Password = "secret" });
    }

    public override void Dispose()
    {
        // The server goes last, so that it is still there while the client is being taken down.
        DataAsset.ReleaseAll();
        base.Dispose();
        m_server.Dispose();
    }

    private static MachinePartsSetting Part(int position, long instance, int id = Body) =>
        new()
        {
            positionId = position,
            parts = new MachineParts { instanceId = instance, partsId = id },
        };

    /// <summary>
    /// Makes the given parts those of the player's only machine: the server's answer is set first,
    /// then the client synchronizes and frames run until it has the list. The machine's id is 5,
    /// but the tests address it by 0.
    /// </summary>
    private List<MachinePartsSetting> Store(params MachinePartsSetting[] parts)
    {
        m_server.Answer = (_, response) =>
        {
            if (response is ApiTavrinResponseMachineMachineList list)
                list.machineList = [new Protocol.Records.Machine { machineId = 5, machinePartsSettingList = [.. parts] }];
        };
        UserDataHolder.MachineList.Synchronize();
        FramesUntil(() => UserDataHolder.MachineList.IsSynchronized());
        return [.. parts];
    }

    /// <summary>
    /// Writes the changes as short text: "20:9" in equip means that position 20 gets instance 9,
    /// and purge lists the bare positions to be emptied. Both keep the manager's order, so the
    /// tests check that as well.
    /// </summary>
    private static (string equip, string purge) Changes(params MachinePartsSetting[] now)
    {
        new MenuPitboxManager().CreateChangeSettingList(0, [.. now], out List<MachinePartsSetting>? equip, out List<int>? purge);
        return (
            string.Join(' ', equip!.Select(one => $"{one.positionId}:{one.parts!.instanceId}")),
            string.Join(' ', purge!.Except(s_no_second_body))
        );
    }

    [Fact]
    public void The_server_hears_of_what_came_and_what_became_empty()
    {
        Store(Part(CHASSIS, 1), Part(BODY, 2), Part(FRONT_WHEEL, 3), Part(FRONT_TIRE, 4), Part(BODY_OPTION_WING, 0, Wing));
        // New objects with the same values as the stored ones, so the first check also shows that
        // parts are compared by content.
        MachinePartsSetting chassis = Part(CHASSIS, 1),
            body = Part(BODY, 2),
            wheel = Part(FRONT_WHEEL, 3),
            tyre = Part(FRONT_TIRE, 4),
            plain_wing = Part(BODY_OPTION_WING, 0, Wing);
        Assert.Equal(("", ""), Changes(chassis, body, wheel, tyre, plain_wing));
        // Only the tyre is missing, so its position 22 is emptied and nothing is equipped.
        Assert.Equal(("", "22"), Changes(chassis, body, wheel, plain_wing));
        Assert.Equal(("20:9", ""), Changes(chassis, body, Part(FRONT_WHEEL, 9), tyre, plain_wing));
        // Wheel 3 moves from the front (20) to the rear (21). Tyre 4 keeps its position but is
        // sent again, and it comes before the wheel although the wheel stands first in the input.
        Assert.Equal(("22:4 21:3", "20"), Changes(chassis, body, Part(REAR_WHEEL, 3), tyre, plain_wing)); // its tyre came off with it
        Assert.Equal(("22:4", "20"), Changes(chassis, body, tyre, plain_wing));
        Assert.Equal(("2:8 30:0", ""), Changes(chassis, Part(BODY, 8), wheel, tyre, plain_wing)); // a new body brings its own wing
    }

    [Fact]
    public void A_second_body_is_kept_whole_or_not_at_all()
    {
        List<MachinePartsSetting> parts = Store(
            Part(CHASSIS, 1),
            Part(BODY, 2),
            Part(BODY_OPTION_WING, 3),
            Part(VISUAL_CHASSIS, 4),
            Part(VISUAL_BODY, 5),
            Part(VISUAL_BODY_OPTION_WING, 6)
        );
        var manager = new MenuPitboxManager();
        manager.CreateChangeSettingList(0, parts, out List<MachinePartsSetting>? equip, out List<int>? purge);
        // The second chassis and body are sent although the stored machine already has them.
        Assert.Equal([VISUAL_CHASSIS, VISUAL_BODY], equip!.Select(one => one.positionId));
        // the real wing stands in the way
        Assert.Equal([VISUAL_BODY_OPTION_WING, VISUAL_BODY_OPTION_COWL, VISUAL_BODY_OPTION_DRIVER, VISUAL_BODY_OPTION_LED], purge!);
        // For display the second body takes the real positions: chassis 4 and body 5 replace 1 and
        // 2, while the real wing 3 stays.
        MachineSetting shown = new VisualBodySetting(parts).CreateMachineSettingAppliedVisualInfo(
            new MachineSetting { machinePartsSettingList = parts }
        );
        Assert.Equal((4, 5, 3), (At(CHASSIS), At(BODY), At(BODY_OPTION_WING)));

        // The test registers only the second body, instance 5, as owned. Its chassis, instance 4,
        // is missing, and that is enough to drop the body and the wing with it.
        UserDataHolder.ItemListParts.SetItemData(
            new Item
            {
                instanceItemId = 5,
                itemId = Body,
                quantity = 1,
            }
        );
        var preset = new PartsPreset
        {
            presetDataList =
            [
                .. parts.Select(one => new PartsPresetData { positionId = one.positionId, instanceItemId = one.parts!.instanceId }),
            ],
        };
        manager.RemoveUnnecessaryVisualBodyParts([new PartsPresetList { presetList = [preset] }]); // its chassis was sold
        Assert.Equal([CHASSIS, BODY, BODY_OPTION_WING], preset.presetDataList.Select(one => one.positionId));

        // Single throws unless exactly one part is at the position, so a real part left beside its
        // replacement would fail the test.
        long At(int position) => shown.machinePartsSettingList.Single(one => one.positionId == position).parts!.instanceId;
    }

    [Fact]
    public void Without_a_screen_every_call_is_refused_at_once()
    {
        Store(Part(CHASSIS, 1));
        var manager = new MenuPitboxManager();
        List<string> answers = [];
        // No frame runs between these calls and the final check, so every callback must have been
        // called before its method returned.
        manager.RequestMachineUpdateSetting(0, [Part(CHASSIS, 1)], flag_synchronize_machine: true, answer => answers.Add($"same {answer}"));
        // Chassis 1 is what the machine already has, chassis 2 is a change; the second value of
        // the answer tells the two apart.
        manager.RequestMachineUpdateSetting(0, [Part(CHASSIS, 2)], flag_synchronize_machine: true, answer =>
            answers.Add($"other {answer}")
        );
        manager.RequestCustomizeDelete(1, 0, done => answers.Add($"delete {done is null}"));
        manager.RequestDeleteMachine(long.MaxValue, done => answers.Add($"machine {done}"));
        manager.TraditionExecuteRequest(
            1,
            slot: 0,
            body_skill_id: 0,
            consume_item_list: null,
            success_rate_up_item_list: null,
            buff_value: 0,
            success_rate: 0,
            (result, _, code) => answers.Add($"tradition {result} {code}")
        );
        manager.RequestNotificationDemo(1, (logo, _, _, items) => answers.Add($"draw '{logo}' {items is null}"));
        Assert.Equal(
            ["same (False, True)", "other (False, False)", "delete True", "machine False", "tradition -1 -1", "draw '' True"],
            answers
        );
    }

    [Fact]
    public void Giving_up_a_part_warns_of_what_is_lost()
    {
        var part = new Item
        {
            instanceItemId = 7,
            itemId = Body,
            rarity = 5,
            status = 4,
            quantity = 1,
            customizeList = [new CustomizeSlot { customizeLevel = 3 }],
            styleLevelOverLimitCount = 1,
        };
        // Cuts the common prefix off the text ids, so that only their endings are compared, in the
        // order in which the warnings are given.
        string Warnings(MenuPitboxManager.ConfirmType reason) =>
            string.Join(' ', MenuPitboxManager.GetConfirmWarnings(reason, part).Select(id => id["TEXT_ID_CONFIRM_SELECT_PARTS_".Length..]));
        Assert.Equal("LOCKED CUSTOMIZED RARITY_5 STYLE_LV_OVER_LIMIT", Warnings(MenuPitboxManager.ConfirmType.Recycling));
        // The same part warns differently by reason: as transplant material its customizing and
        // rarity go unmentioned, as transplant base its lock and rarity do.
        Assert.Equal("LOCKED STYLE_LV_OVER_LIMIT", Warnings(MenuPitboxManager.ConfirmType.TransplantConsume));
        Assert.Equal("CUSTOMIZED STYLE_LV_OVER_LIMIT", Warnings(MenuPitboxManager.ConfirmType.TransplantBase));
        part.bodySkillList = [new BodySkillSlot { status = 1, bodySkillId = 1 }, new BodySkillSlot { slot = 1, bodySkillId = 2 }];
        // Only the end is compared: the two skills add their warnings just before the style level
        // one, and the leading space demands an earlier warning.
        Assert.EndsWith(
            " TRADITIONED_MAIN TRADITIONED_ASSIST STYLE_LV_OVER_LIMIT",
            Warnings(MenuPitboxManager.ConfirmType.TraditionConsume)
        );
    }

    [Fact]
    public void Kits_stand_behind_the_machines()
    {
        const int first = 20113000,
            second = 20102200;
        Store(Part(CHASSIS, 1));
        UserDataHolder.UserInfo.Body.machineSlotMax = 3;
        UserDataHolder.ItemListUnopenedParts.SetItemData(
            new Item
            {
                itemId = second,
                quantity = 1,
                rarity = 1,
            }
        );
        UserDataHolder.ItemListUnopenedParts.SetItemData(
            new Item
            {
                itemId = first,
                quantity = 3,
                rarity = 1,
            }
        );
        // One machine and 1 + 3 kits make five slots, more than the machineSlotMax of 3, so that
        // number does not cap the count.
        Assert.Equal(5, PitBoxScene.SlotCount);
        // Slot 0 holds the machine and slot 5 lies past the end; neither has a kit, which is
        // written as 0 here. A kit owned three times fills three slots.
        int[] shown = [.. Enumerable.Range(0, 6).Select(slot => PitBoxScene.KitOf(slot)?.itemId ?? 0)];
        Assert.Equal(0, shown[0]);
        Assert.Equal(0, shown[5]);
        Assert.Equal([second, first, first, first], shown[1..5]);
        // With room for one machine and one machine owned, the kits are no longer counted.
        UserDataHolder.UserInfo.Body.machineSlotMax = 1;
        Assert.Equal(1, PitBoxScene.SlotCount);
    }
}
