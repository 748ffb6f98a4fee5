using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;

namespace Tavrin.Tests.Server;

/// <summary>The road from the first start to a machine of one's own.</summary>
public class FirstDayTests
{
    [Fact]
    public async Task New_player_opens_a_kit_and_has_a_machine()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        ApiTavrinResponseUserInfo info = await player.DoAsync<ApiTavrinResponseUserInfo>("user/info");
        Assert.Equal([1000100, 1000200, 1000300, 1000400], info.notClearTutorialIdList.Take(4)); // lessons of later places follow

        ApiTavrinRequestTutorialMachineSelect choice = new() { selectId = 2 };
        await player.DoAsync<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", choice);
        await player.DoAsync<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", choice);
        ApiTavrinResponseItemItemList kits = await player.DoAsync<ApiTavrinResponseItemItemList>(
            "item/itemList",
            new ApiTavrinRequestItemItemList { category = 2, subCategory = "{201}" }
        );
        Item kit = Assert.Single(kits.itemList);
        Assert.Equal((Definitions.Item.DEFAULT_MACHINE_2_ITEM_ID, 1), (kit.itemId, kit.quantity));

        ApiTavrinResponseItemConsume opened = await player.DoAsync<ApiTavrinResponseItemConsume>(
            "item/consume",
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = kit.itemId,
                        rarity = kit.rarity,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        ApiTavrinResponseMachineMachineList garage = await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList");
        Machine machine = Assert.Single(garage.machineList);
        Assert.Equal(opened.addItemList.Count, machine.machinePartsSettingList.Count);
        Assert.NotEmpty(machine.calcBasicParams);
        Assert.Empty(
            (
                await player.DoAsync<ApiTavrinResponseItemItemList>(
                    "item/itemList",
                    new ApiTavrinRequestItemItemList { category = 2, subCategory = "201" }
                )
            ).itemList
        );
    }

    [Fact]
    public async Task The_next_step_opens_when_the_last_is_taken()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        MissionCampaign first = Assert.Single(await StepsAsync());
        await DoAsync("diagnosed"); // is asked for in the second step
        Assert.False(await IsRewardWaitingAsync());
        await DoAsync("race.win", "item.open", "machine.change", "draw.any", "world.stage.100103", "dressup.any");
        Assert.True(await IsRewardWaitingAsync());
        Assert.Single(await StepsAsync());
        await player.DoAsync<ApiTavrinResponseMissionAllClearMission>(
            "mission/allClearMission",
            new ApiTavrinRequestMissionAllClearMission { campaignId = first.campaignId }
        );
        List<MissionCampaign> steps = await StepsAsync();
        Assert.Equal(2, steps.Count);
        Assert.True(steps[1].isUnReceiveMissions);

        Task DoAsync(params string[] deeds) =>
            server.Server.WithStoreAsync(store =>
            {
                Request request = new(server.Server, store, player.UserId);
                foreach (string done in deeds)
                    request.Happenings.Raise(done);
                return true;
            });

        async Task<bool> IsRewardWaitingAsync() =>
            (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList.Exists(static badge =>
                badge.ruleId == Protocol.Definitions.Badge.RULE_MISSION_COMPLETE_COUNT
            );

        async Task<List<MissionCampaign>> StepsAsync() =>
            (await player.DoAsync<ApiTavrinResponseMissionCampaignList>("mission/campaignList")).campaignList.FindAll(campaign =>
                campaign.missionListType
                    is >= Protocol.Definitions.Mission.MISSION_LIST_TYPE_BEGINNER_MISSION_1
                        and <= Protocol.Definitions.Mission.MISSION_LIST_TYPE_BEGINNER_MISSION_3
            );
    }

    [Fact]
    public async Task A_deed_that_several_missions_ask_for_is_told_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            new Request(server.Server, store, player.UserId).Happenings.Raise("dressup.any"); // a first step, and the first of a life's work
            return true;
        });
        MissionToast told = Assert.Single(
            (await player.DoAsync<ApiTavrinResponseMissionAchievementNoticeList>("mission/achievementNoticeList")).missionToastList
        );
        Assert.Equal(Protocol.Definitions.Mission.TOAST_TYPE_BEGINNER, told.toastType);
    }

    [Fact]
    public async Task No_day_has_the_missions_of_the_day_before()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        List<int> before = [];
        for (int day = 0; day < 5; day++)
        {
            MissionCampaign today = (await player.DoAsync<ApiTavrinResponseMissionCampaignList>("mission/campaignList")).campaignList.Find(
                static campaign => campaign.endTime > 0
            )!;
            ApiTavrinResponseMissionMissionList list = await player.DoAsync<ApiTavrinResponseMissionMissionList>(
                "mission/missionList",
                new ApiTavrinRequestMissionMissionList { campaignId = today.campaignId }
            );
            List<int> missions = list.missionList.ConvertAll(static mission => mission.missionId);
            Assert.Equal(6, missions.Count);
            Assert.NotEqual(before, missions);
            before = missions;
            server.Wait(TimeSpan.FromDays(1));
            await player.LoginAsync();
        }
    }

    [Fact]
    public async Task A_title_that_is_newer_than_its_deed_comes_with_the_next_day()
    {
        const int FirstWin = 40200100;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            var request = new Request(server.Server, store, player.UserId);
            request.Happenings.Raise("race.win");
            request.Ledger.Pay(FirstWin, 1); // as if it hadn't been there
            return true;
        });
        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        Assert.Equal(
            1,
            await server.Server.WithStoreAsync(store => new Request(server.Server, store, player.UserId).Ledger.Held(FirstWin))
        );
    }
}
