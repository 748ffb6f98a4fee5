/*
 * Checks what may be done with machines and their parts: fitting, storing, selling, customizing,
 * awakening and transplanting, and the titles, missions and badges that follow from it. Most tests
 * open a kit to get a first machine, get loose parts by unwrapping or consuming items, send the
 * command and then look at the refusal code or read the machine and the items back. Where playing
 * would take too long, WithStoreAsync writes into the server's store directly. The helpers at the
 * end find a part by its position, build a setting and count what is held.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;
using PositionId = Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Tests.Server;

public class GarageTests
{
    /// <summary>
    /// The motor as a loose part; its wrapped form has an id 10,000,000 higher, as OpenMotorAsync
    /// relies on.
    /// </summary>
    private const int Pull15 = 13100200,
        LuckKit = 80301500;

    [Fact]
    public async Task Saving_a_machine_empties_first_and_then_fills()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        Item motor = await OpenMotorAsync(player);

        // A wheel goes with its tyre, which comes back with the new list; the visual positions are emptied with every save.
        MachinePartsSetting tyre = At(machine, PositionId.FRONT_TIRE)!;
        MachinePartsSetting wheel = At(machine, PositionId.FRONT_WHEEL)!;
        // FRONT_WHEEL stands in both lists. Were the server to fill first and empty afterwards,
        // the wheel and tyre just put on would be gone again and the look at FRONT_TIRE below
        // would find nothing.
        await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = machine.machineId,
                machinePartsSettingList = [tyre, wheel, Setting(PositionId.MOTOR, motor.instanceItemId)],
                purgePositionIdList = [PositionId.FRONT_WHEEL, 1011, 1010, 1012, 1013, 1014, 1015],
            }
        );
        Machine saved = await player.MachineAsync();
        // Setting sends only the instance id, so the server must have found out the part's kind by
        // itself.
        Assert.Equal(Pull15, At(saved, PositionId.MOTOR)!.parts!.partsId);
        Assert.Equal(tyre.parts!.instanceId, At(saved, PositionId.FRONT_TIRE)!.parts!.instanceId);
        // The new motor takes the place of the old one and is not added beside it; wheel and tyre
        // are back, so the count is as before.
        Assert.Equal(machine.machinePartsSettingList.Count, saved.machinePartsSettingList.Count);
        // Compares the values one by one; a single one that differs is enough to show that the new
        // motor was reckoned in.
        Assert.NotEqual(machine.calcBasicParams.Select(value => value.value), saved.calcBasicParams.Select(value => value.value));

        await player.DoAsync<ApiTavrinResponseMachinePurgeMachineSetting>(
            "machine/purgeMachineSetting",
            new ApiTavrinRequestMachinePurgeMachineSetting { machineId = machine.machineId, purgePositionIdList = [PositionId.REAR_WHEEL] }
        );
        // Only the wheel was named, so an empty tyre position shows that the tyre went with it.
        Assert.Null(At(await player.MachineAsync(), PositionId.REAR_TIRE));
    }

    [Fact]
    public async Task Another_part_is_equipped_only_when_one_is_put_in()
    {
        const int FirstSteps = 100006,
            EquipAnother = 3003;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        Item motor = await OpenMotorAsync(player);

        // Puts in the very motor that is already there and takes a tyre off. Neither is another
        // part, so the mission must stay at 0.
        await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = machine.machineId,
                machinePartsSettingList = [At(machine, PositionId.MOTOR)!],
                purgePositionIdList = [PositionId.REAR_TIRE],
            }
        );
        Assert.Equal(0u, await CountAsync());
        // Now a motor with another instance id takes the position, and the count goes from 0 to 1.
        await player.FitAsync(machine, PositionId.MOTOR, motor.instanceItemId);
        Assert.Equal(1u, await CountAsync());

        // Reads the mission's count from the campaign's list anew, so it can be asked before and
        // after. A campaign without this mission would fail here on null.
        async Task<uint> CountAsync() =>
            (
                await player.DoAsync<ApiTavrinResponseMissionMissionList>(
                    "mission/missionList",
                    new ApiTavrinRequestMissionMissionList { campaignId = FirstSteps }
                )
            )
                .missionList.Find(static mission => mission.missionId == EquipAnother)!
                .count;
    }

    /// <summary>A driver, a wing or a bearing can't evolve, and few machines go without.</summary>
    [Fact]
    public async Task A_machine_of_the_highest_rarity_may_have_a_driver()
    {
        const int Driver = 21100100,
            MachineOfSevens = 40202000;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        // Raises the rarity of all parts the player has at this moment directly in the store,
        // which spares the test the evolving.
        await server.Server.WithStoreAsync(store =>
        {
            foreach (PartDocument part in store.All<PartDocument>(player.UserId).ToList())
            {
                part.Rarity = 7;
                store.Save(part);
            }
            return true;
        });
        // Given only after the loop, so the driver is not raised to 7 with the rest and could
        // spoil the title if it counted.
        await server.GiveAsync(player, Driver, 1);
        await player.FitAsync(machine, PositionId.BODY_OPTION_DRIVER, (await player.UnwrapAsync(Driver)).instanceItemId);
        Assert.NotNull(At(await player.MachineAsync(), PositionId.BODY_OPTION_DRIVER));
        // The title is held although the driver was left out above. It is asked of the Ledger,
        // where it counts like any other item held.
        Assert.Equal(
            1,
            await server.Server.WithStoreAsync(store => new Request(server.Server, store, player.UserId).Ledger.Held(MachineOfSevens))
        );
    }

    [Fact]
    public async Task Parts_stay_where_they_belong()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        using TestClient thief = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        Machine stolen = await thief.OpenKitAsync();
        Item motor = await OpenMotorAsync(player);

        // The id is real but belongs to the other player; the thief hears that there is no such
        // item.
        await thief.FitAsync(stolen, PositionId.MOTOR, motor.instanceItemId);
        Assert.Equal(ErrorCode.GAME_ITEM_NOT_FOUND, thief.Code);
        // Here the owner is right and the position is wrong, so the refusal is about the position.
        await player.FitAsync(machine, PositionId.BODY, motor.instanceItemId);
        Assert.Equal(ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_POSITION, player.Code);

        // The motor that the machine is running with, not the loose one from OpenMotorAsync, which
        // is sold further down.
        long used = At(machine, PositionId.MOTOR)!.parts!.instanceId;
        await SellAsync(player, used);
        Assert.Equal(ErrorCode.GAME_ITEM_SALE_CAN_NOT_USES_ITEM, player.Code);
        // Sets the mark that the sale must not stumble over; the same is done below to the body
        // that the transplant uses up.
        await player.DoAsync<ApiTavrinResponseItemUpdateStatus>(
            "item/updateStatus",
            new ApiTavrinRequestItemUpdateStatus
            {
                instanceItemId = motor.instanceItemId,
                status = 8,
                value = 1,
            }
        );
        // The game asks before it gives up a favourite; the player's yes counts, for recycling as in the workshop.
        await SellAsync(player, motor.instanceItemId);
        Assert.Equal(0, player.Code);

        const int wrappedBody = 20201200;
        // Two, because a transplant needs one body to keep and another to consume.
        await server.GiveAsync(player, wrappedBody, 2);
        // The answer lists the new parts one by one, which gives the two bodies separate instance
        // ids although one request opened both.
        List<Item> bodies = (
            await player.DoAsync<ApiTavrinResponseItemConsume>(
                "item/consume",
                new ApiTavrinRequestItemConsume
                {
                    consumeItemList =
                    [
                        new ConsumeItem
                        {
                            itemId = wrappedBody,
                            rarity = 1,
                            consumeQuantity = 2,
                        },
                    ],
                }
            )
        ).addItemList;
        await player.DoAsync<ApiTavrinResponseItemUpdateStatus>(
            "item/updateStatus",
            new ApiTavrinRequestItemUpdateStatus
            {
                instanceItemId = bodies[1].instanceItemId,
                status = 8,
                value = 1,
            }
        );
        // bodies[0] stays and bodies[1], the marked one, is used up; swapped, the marked body
        // would not be the one given away and the test would miss its point.
        await player.DoAsync<ApiTavrinResponseTransplantExecute>(
            "transplant/execute",
            new ApiTavrinRequestTransplantExecute
            {
                instanceItemId = bodies[0].instanceItemId,
                consumeInstanceItemId = bodies[1].instanceItemId,
            }
        );
    }

    [Fact]
    public async Task A_machine_takes_four_laser_parts()
    {
        const int wrappedLumenRing = 25300900;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        await server.GiveAsync(player, wrappedLumenRing, 3);
        // The three wrapped items have to yield at least five rings, as the loop below reaches
        // rings[4].
        List<Item> rings = (
            await player.DoAsync<ApiTavrinResponseItemConsume>(
                "item/consume",
                new ApiTavrinRequestItemConsume
                {
                    consumeItemList =
                    [
                        new ConsumeItem
                        {
                            itemId = wrappedLumenRing,
                            rarity = 1,
                            consumeQuantity = 3,
                        },
                    ],
                }
            )
        ).addItemList;
        // Front and rear positions are mixed on purpose of the count: the limit holds for the
        // machine as a whole, not for one end of it.
        int[] positions =
        [
            PositionId.FRONT_ROLLER_TOP,
            PositionId.FRONT_ROLLER_BOTTOM,
            PositionId.REAR_ROLLER_TOP,
            PositionId.REAR_ROLLER_MIDDLE,
            PositionId.REAR_ROLLER_BOTTOM,
        ];
        for (int i = 0; i < positions.Length; i++)
        {
            await player.FitAsync(machine, positions[i], rings[i].instanceItemId);
            // For i = 0 to 3 the code is 0; at i = 4 the fifth ring is refused. The positions are
            // all different, so none of the rings makes room for another.
            Assert.Equal(i < 4 ? 0 : ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_LASER_PARTS, player.Code);
        }
    }

    [Fact]
    public async Task Stored_part_cant_be_driven()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Machine machine = await player.OpenKitAsync();
        Item motor = await OpenMotorAsync(player);
        ApiTavrinRequestStorageInOut store = new()
        {
            storageNumber = 1,
            inItemList = [new SimpleInstanceItem { instanceItemId = motor.instanceItemId }],
        };
        // The loose motor has to be in the storage before the attempt to fit it, or that would
        // simply succeed.
        await player.DoAsync<ApiTavrinResponseStorageInOut>("storage/inOut", store);
        await player.FitAsync(machine, PositionId.MOTOR, motor.instanceItemId);
        Assert.Equal(ErrorCode.GAME_MACHINE_PARTS_UPDATE_REQUEST_ITEM_IS_STORAGE, player.Code);
        // Now the other way round: the body is on the machine and must not go into the storage.
        store = new()
        {
            storageNumber = 1,
            inItemList = [new SimpleInstanceItem { instanceItemId = At(machine, PositionId.BODY)!.parts!.instanceId }],
        };
        await player.CallAsync<ApiTavrinResponseStorageInOut>("storage/inOut", store);
        Assert.Equal(ErrorCode.GAME_ITEM_STORAGE_CAN_NOT_MOVE_USES_ITEM, player.Code);
    }

    /// <summary>The second machine comes without a film that would fetch the garage anew.</summary>
    [Fact]
    public async Task A_kit_that_is_opened_with_its_purchase_is_a_machine()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Makes the first of the two machines counted at the end.
        await player.OpenKitAsync();
        await server.TeachAsync(player, 40_000);
        await server.GiveAsync(player, Protocol.Definitions.Item.MONEY_COIN, 2500);
        await player.DoAsync<ApiTavrinResponseShopBuyContentsAndOpenedParts>(
            "shop/buyContentsAndOpenedParts",
            new ApiTavrinRequestShopBuyContentsAndOpenedParts
            {
                templateContentsId = 100060,
                category = 4,
                quantity = 1,
            }
        );
        // One machine from OpenKitAsync and one from the purchase. Had the kit's parts only been
        // added loose, the list would still hold 1.
        Assert.Equal(2, (await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList.Count);
    }

    [Fact]
    public async Task A_machine_of_the_rarest_parts_earns_its_title()
    {
        const int Title = 40202000;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        // The incomplete round has to come first: parts raised to 7 stay so, and after the whole
        // round there would be none left below it.
        foreach (bool isWhole in new[] { false, true })
        {
            await server.Server.WithStoreAsync(store =>
            {
                // Skip(1) leaves one part at its old rarity in the first round; Skip(0) raises
                // them all in the second.
                foreach (PartDocument part in store.All<PartDocument>(player.UserId).Skip(isWhole ? 0 : 1))
                {
                    part.Rarity = 7;
                    store.Save(part);
                }
                return true;
            });
            // Names the machine but no parts, so it changes nothing on it; it is sent because the
            // title is looked for after a command and not after a write to the store.
            await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
                "machine/updateMachineSetting",
                new ApiTavrinRequestMachineUpdateMachineSetting { machineId = machine.machineId }
            );
            // Expects no title in the first round and one in the second, so a single lesser part
            // must be enough to withhold it.
            Assert.Equal(
                isWhole,
                await server.Server.WithStoreAsync(store => new Request(server.Server, store, player.UserId).Ledger.Held(Title) > 0)
            );
        }
    }

    /// <summary>To others it would be a word that they don't know yet.</summary>
    [Fact]
    public async Task Home_tells_of_the_day_for_customizing_who_has_customized_before()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        server.Wait(TimeSpan.FromDays(3)); // Saturday
        // The session is from an earlier day and would be refused, so the player logs in again
        // before asking for badges.
        await player.LoginAsync();
        Assert.False(await IsToldAsync());
        // Records the happening directly, without kits or a try. The day and the login stay the
        // same, so it alone accounts for the change from false to true.
        await server.Server.WithStoreAsync(store =>
        {
            new Request(server.Server, store, player.UserId).Happenings.Raise("customized", value: 1);
            return true;
        });
        Assert.True(await IsToldAsync());

        // Rule and button must both fit: the same rule on another button would not count as told.
        async Task<bool> IsToldAsync() =>
            (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList.Exists(static badge =>
                badge is { ruleId: Definitions.Badge.RULE_OPENED_CUSTOMIZE_EVENT, buttonId: Definitions.Button.FOOTER_MACHINE_SETTING }
            );
    }

    [Fact]
    public async Task A_skill_goes_only_where_it_can_and_the_refusal_says_why()
    {
        const int steady = 1,
            sure = 8, // works only as a main skill
            books = 80500000;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long body = At(await player.OpenKitAsync(), PositionId.BODY)!.parts!.instanceId;
        // As many books as the largest try asks for, so that a lack of books can't be the reason
        // for a refusal.
        await server.GiveAsync(player, BookOf(steady), 20);
        await server.GiveAsync(player, BookOf(sure), 20);
        (int slot, int skill, int book, int count, int refusal)[] tries =
        [
            (1, sure, sure, 20, ErrorCode.GAME_TRADITION_NOT_UNIQUE_BODY_SKILL_SLOT),
            (3, steady, steady, 20, ErrorCode.GAME_TRADITION_INVALID_SLOT),
            (0, sure, steady, 10, ErrorCode.GAME_TRADITION_INVALID_BODY_SKILL),
            (0, sure, sure, 0, ErrorCode.GAME_TRADITION_INVALID_CONSUME_ITEM_QUANTITY),
        ];
        // The rows break one rule at a time: a main skill in slot 1, a slot 3 that isn't there,
        // the books of another skill, and no books at all. The code must name that rule.
        foreach ((int slot, int skill, int book, int count, int refusal) in tries)
        {
            await player.CallAsync<ApiTavrinResponseTraditionExecute>(
                "tradition/execute",
                new ApiTavrinRequestTraditionExecute
                {
                    instanceItemId = body,
                    slot = slot,
                    bodySkillId = skill,
                    consumeTraditionBookList = [new SimpleItem { itemId = BookOf(book), quantity = count }],
                }
            );
            Assert.Equal(refusal, player.Code);
        }
        // The second place for an awakened skill opens when the first has one.
        await player.CallAsync<ApiTavrinResponseAwakeningExecute>(
            "awakening/execute",
            new ApiTavrinRequestAwakeningExecute
            {
                instanceItemId = body,
                slot = 1,
                skillId = (
                    await player.DoAsync<ApiTavrinResponseAwakeningAwakeningList>(
                        "awakening/awakeningList",
                        new ApiTavrinRequestAwakeningAwakeningList { instanceItemId = body }
                    )
                )
                    .awakeningList[0]
                    .skillId,
            }
        );
        // Slots count from 0, so slot 1 is the second place. The skill is taken from the server's
        // own list, which leaves the slot as the thing that is wrong.
        Assert.Equal(ErrorCode.GAME_AWAKENING_UNKNOWN_SLOT, player.Code);

        // Skill 1 gives 80500000 + 100 = 80500100 and skill 8 gives 80500800.
        static int BookOf(int skill) => books + skill * 100;
    }

    /// <summary>A tap on another device, which still shows the part as it was.</summary>
    [Fact]
    public async Task What_is_done_to_a_part_is_paid_once()
    {
        // The items that the colouring and the mesh use up; both requests name them as
        // consumeItemId.
        const int Spray = 50400003,
            Mesh = 50600004;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await server.TeachAsync(player, 400_000);
        Machine machine = await player.MachineAsync();
        long body = At(machine, PositionId.BODY)!.parts!.instanceId,
            motor = At(machine, PositionId.MOTOR)!.parts!.instanceId,
            spare = 0;
        // Gives 99 of all customizing and consumable items, so that a second try which takes
        // nothing was turned away and did not just run out.
        await server.Server.WithStoreAsync(store =>
        {
            Request owner = new(server.Server, store, player.UserId);
            foreach (ItemMaster item in server.Server.Masters.Rows<ItemMaster>())
                if (ItemID.GetCategory(item.itemId) is Definitions.Item.CATEGORY_CUSTOMIZE_ITEM or Definitions.Item.CATEGORY_CONSUME_ITEM)
                    owner.Ledger.Give(item.itemId, 99);
            PartBox box = owner.Service<PartBox>();
            // Makes a second body of the same kind for the transplant to use up. The assignment is
            // also the lambda's result, which carries the id out to the test.
            return spare = box.Make(box.Get(body).ItemId, rarity: 4).Id;
        });
        // Effect and skill are taken from what the server offers for this motor, so the first try
        // of each is one it can accept.
        int effect = (
            await player.DoAsync<ApiTavrinResponseCustomizeCustomizeList>(
                "customize/customizeList",
                new ApiTavrinRequestCustomizeCustomizeList { instanceItemId = motor }
            )
        )
            .customizeList[0]
            .customizeId;
        int skill = (
            await player.DoAsync<ApiTavrinResponseAwakeningAwakeningList>(
                "awakening/awakeningList",
                new ApiTavrinRequestAwakeningAwakeningList { instanceItemId = motor }
            )
        )
            .awakeningList[0]
            .skillId;
        (string Path, ApiTavrinRequest Body)[] work =
        [
            (
                "customize/execute",
                new ApiTavrinRequestCustomizeExecute
                {
                    instanceItemId = motor,
                    customizeId = effect,
                    weightUpIds = [1],
                    retryFlag = true,
                }
            ),
            ("customize/delete", new ApiTavrinRequestCustomizeDelete { instanceItemId = motor }),
            ("awakening/execute", new ApiTavrinRequestAwakeningExecute { instanceItemId = motor, skillId = skill }),
            ("transplant/execute", new ApiTavrinRequestTransplantExecute { instanceItemId = body, consumeInstanceItemId = spare }),
            ("dressUp/coloring", new ApiTavrinRequestDressUpColoring { instanceItemId = body, consumeItemId = Spray }),
            ("dressUp/lightening", new ApiTavrinRequestDressUpLightening { instanceItemId = body, dressUpType = 30 }),
            (
                "dressUp/stylingMesh",
                new ApiTavrinRequestDressUpStylingMesh
                {
                    instanceItemId = body,
                    dressUpType = 30,
                    consumeItemId = Mesh,
                }
            ),
        ];
        // The order matters: customize/delete needs the effect that customize/execute has just put
        // on the motor. Each request is sent twice before the next one begins.
        foreach ((string path, ApiTavrinRequest request) in work)
        {
            await player.DoAsync<ApiTavrinResponse>(path, request);
            // Taken after the first try, so it holds the price already paid, and the second try
            // has to leave it as it is.
            string paid = await ThingsAsync();
            // The nonce is not set back as in FrameTests, so this is a new request and not a
            // repeat. The command itself has to notice that its work is done.
            await player.CallAsync<ApiTavrinResponse>(path, request);
            // The path is in both tuples only so that a failure names the command.
            Assert.Equal((path, paid), (path, await ThingsAsync()));
        }

        // Compares the whole item list as JSON, so anything taken or given by the second try
        // shows, whichever item it is.
        async Task<string> ThingsAsync() =>
            Json.Write((await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList())).itemList);
    }

    [Fact]
    public async Task Customizing_uses_kits_and_strengthening_polish()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.OpenKitAsync();
        Item motor = await OpenMotorAsync(player);
        // Brings the kits that the try below uses up.
        await player.DoAsync<ApiTavrinResponseShopBuyContents>(
            "shop/buyContents",
            new ApiTavrinRequestShopBuyContents
            {
                templateContentsId = 100003,
                category = 6,
                quantity = 2,
            }
        );
        ApiTavrinResponseCustomizeCustomizeList list = await player.DoAsync<ApiTavrinResponseCustomizeCustomizeList>(
            "customize/customizeList",
            new ApiTavrinRequestCustomizeCustomizeList { instanceItemId = motor.instanceItemId }
        );
        // Takes an effect the list marks with status 1, and fails at once if there is none.
        Customize effect = list.customizeList.First(customize => customize.status == 1);
        // Counted before the try, because the price can only be told from the difference.
        int kits = await HeldAsync(player, effect.consumeItemList[0].itemId);
        ApiTavrinResponseCustomizeExecute tried = await player.DoAsync<ApiTavrinResponseCustomizeExecute>(
            "customize/execute",
            new ApiTavrinRequestCustomizeExecute
            {
                instanceItemId = motor.instanceItemId,
                customizeId = effect.customizeId,
                retryFlag = true,
            }
        );
        Assert.True(tried.customizeSlot!.result > 0);
        // With retryFlag one request may stand for several tries, and each is paid. If execCount
        // were 3 and a try took 2 kits, 6 would have to be missing.
        Assert.Equal(
            kits - tried.execCount * effect.consumeItemList[0].quantity,
            await HeldAsync(player, effect.consumeItemList[0].itemId)
        );

        // The player's level is the limit, and a rarity of 1 leaves a single slot.
        ApiTavrinRequestCustomizeStrengthen strengthen = new() { instanceItemId = motor.instanceItemId, upLevel = 1 };
        await player.CallAsync<ApiTavrinResponseCustomizeStrengthen>("customize/strengthen", strengthen);
        Assert.Equal(ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_EXCEEDED_POSSIBLE_LEVEL, player.Code);
        // The first try named no slot and so went to slot 0; this one asks for the next, which a
        // part of this rarity doesn't have.
        await player.CallAsync<ApiTavrinResponseCustomizeExecute>(
            "customize/execute",
            new ApiTavrinRequestCustomizeExecute
            {
                instanceItemId = motor.instanceItemId,
                customizeId = effect.customizeId,
                slot = 1,
            }
        );
        Assert.Equal(ErrorCode.GAME_CUSTOMIZE_ALREADY_USED_SLOT, player.Code);
    }

    /// <summary>What the game promises before a try: luck tools make the best grade certain, and one set is enough however often the try may
    /// be repeated.</summary>
    [Fact]
    public async Task A_luck_kit_gives_the_best_grade_for_one_kit()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.OpenKitAsync();
        await player.DoAsync<ApiTavrinResponseShopBuyContents>(
            "shop/buyContents",
            new ApiTavrinRequestShopBuyContents
            {
                templateContentsId = 100003,
                category = 6,
                quantity = 2,
            }
        );
        // Two are given so that the end can tell one used from both used.
        await server.GiveAsync(player, LuckKit, 2);
        Item motor = await OpenMotorAsync(player);
        ApiTavrinResponseCustomizeCustomizeList list = await player.DoAsync<ApiTavrinResponseCustomizeCustomizeList>(
            "customize/customizeList",
            new ApiTavrinRequestCustomizeCustomizeList { instanceItemId = motor.instanceItemId }
        );
        // The luck tool comes from the list's own offer, and retryFlag stays on, so that the
        // server would be free to go on trying if the first try fell short.
        ApiTavrinResponseCustomizeExecute tried = await player.DoAsync<ApiTavrinResponseCustomizeExecute>(
            "customize/execute",
            new ApiTavrinRequestCustomizeExecute
            {
                instanceItemId = motor.instanceItemId,
                customizeId = list.customizeList.First(customize => customize.status == 1).customizeId,
                weightUpIds = [list.customizeWeightUpItemList[0].weightUpId],
                retryFlag = true,
            }
        );
        // Grade 3 at the first try, so execCount is 1, and of the two luck kits one is left.
        Assert.Equal((3, 1, 1), (tried.customizeSlot!.result, tried.execCount, await HeldAsync(player, LuckKit)));
    }

    /// <summary>
    /// Unwraps item 13100200 + 10,000,000 = 23100200, which gives the loose motor Pull15. The
    /// player must already hold the wrapped one; the tests open a kit first.
    /// </summary>
    private static Task<Item> OpenMotorAsync(TestClient player) => player.UnwrapAsync(Pull15 + 10_000_000);

    /// <summary>
    /// Uses CallAsync, because one caller expects a refusal and another a sale; both read
    /// player.Code afterwards.
    /// </summary>
    private static Task SellAsync(TestClient player, long partId) =>
        player.CallAsync<ApiTavrinResponseItemSellInstanceItem>(
            "item/sellInstanceItem",
            new ApiTavrinRequestItemSellInstanceItem { sellInstanceItemList = [new SimpleInstanceItem { instanceItemId = partId }] }
        );

    /// <summary>
    /// Adds up all entries of the item, so several stacks count together and an item that isn't
    /// listed gives 0.
    /// </summary>
    private static async Task<int> HeldAsync(TestClient player, int itemId) =>
        (await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList"))
            .itemList.Where(item => item.itemId == itemId)
            .Sum(item => item.quantity);

    /// <summary>
    /// Only position and instance id are filled in; this is enough for the server to find the part
    /// among the player's own.
    /// </summary>
    private static MachinePartsSetting Setting(int position, long partId) =>
        new()
        {
            positionId = position,
            parts = new MachineParts { instanceId = partId },
        };

    /// <summary>
    /// Gives null for a position that is not in the list, which the tests use to see that a part is
    /// gone.
    /// </summary>
    private static MachinePartsSetting? At(Machine machine, int position) =>
        machine.machinePartsSettingList.Find(setting => setting.positionId == position);
}
