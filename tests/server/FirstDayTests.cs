using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Server;

/// <summary>The road from the first start to a machine of one's own.</summary>
public class FirstDayTests
{
    [Fact]
    public async Task NewPlayerOpensAKitAndHasAMachine()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        ApiTavrinResponseUserInfo info = await player.DoAsync<ApiTavrinResponseUserInfo>("user/info");
        Assert.Equal([1000100, 1000200, 1000300, 1000400], info.notClearTutorialIdList.Take(4)); // lessons of later places follow

        ApiTavrinRequestTutorialMachineSelect choice = new() { selectId = 2 };
        await player.DoAsync<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", choice);
        await player.DoAsync<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", choice);
        ApiTavrinResponseItemItemList kits = await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList { category = 2, subCategory = "{201}" });
        Item kit = Assert.Single(kits.itemList);
        Assert.Equal((Definitions.Item.DEFAULT_MACHINE_2_ITEM_ID, 1), (kit.itemId, kit.quantity));

        ApiTavrinResponseItemConsume opened = await player.DoAsync<ApiTavrinResponseItemConsume>("item/consume", new ApiTavrinRequestItemConsume
        {
            consumeItemList = [new ConsumeItem { itemId = kit.itemId, rarity = kit.rarity, consumeQuantity = 1 }],
        });
        ApiTavrinResponseMachineMachineList garage = await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList");
        Machine machine = Assert.Single(garage.machineList);
        Assert.Equal(opened.addItemList.Count, machine.machinePartsSettingList.Count);
        Assert.NotEmpty(machine.calcBasicParams);
        Assert.Empty((await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList { category = 2, subCategory = "201" })).itemList);
    }
}
