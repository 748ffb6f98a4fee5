using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Shops;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

/// <summary>What a draw promises is what it gives.</summary>
public class DrawTests
{
    [Fact]
    public async Task Everything_featured_can_be_drawn_and_comes_more_often_than_in_other_weeks()
    {
        await using TestServer server = await TestServer.StartAsync();
        DrawRules rules = server.Server.Draws;
        foreach (DrawCampaign campaign in rules.Campaigns)
        foreach (int clearedMap in (int[])[0, 1010, 1020, 1030])
        foreach (int week in Enumerable.Range(0, 8))
        {
            List<int> featured = rules.Featured(campaign, new Window("week", week, 0, 0), clearedMap);
            Dictionary<int, double> chances = rules.Chances(campaign, campaign.Options[0].Odds, featured, clearedMap),
                usual = rules.Chances(campaign, campaign.Options[0].Odds, [], clearedMap);
            Assert.Equal(1, chances.Values.Sum(), 6);
            Assert.All(featured, package =>
                Assert.True(
                    chances.GetValueOrDefault(package) > 2 * usual.GetValueOrDefault(package) && usual.ContainsKey(package),
                    $"{campaign.Id} features {package} after map {clearedMap}"
                )
            );
        }
    }

    [Fact]
    public async Task Draws_follow_the_odds_that_are_printed()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            DrawRules rules = server.Server.Draws;
            DrawCampaign campaign = rules.Campaigns.Find(campaign => campaign.Strength == 2)!;
            List<int> featured = rules.Featured(campaign, campaign.Shown(request.Calendar, request.Now), 0);
            Dictionary<int, double> chances = rules.Chances(campaign, campaign.Options[0].Odds, featured, 0);
            const int draws = 20_000;
            var came = Enumerable
                .Range(0, draws)
                .SelectMany(i => rules.Draw(request, campaign, campaign.Options[0], request.Chance("odds", i)))
                .CountBy(item => item.itemId)
                .ToDictionary();
            Assert.All(came.Keys, package => Assert.Contains(package, chances));
            Assert.All(chances, part =>
                Assert.InRange(came.GetValueOrDefault(part.Key) / (double)draws, part.Value * 0.7, part.Value * 1.3)
            );
            return true;
        });
    }

    [Fact]
    public async Task Only_what_the_player_lacks_is_new()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        DrawCampaign coins = server.Server.Draws.Campaigns.Find(campaign =>
            campaign.Options[0].Price.itemId == Tavrin.Protocol.Definitions.Item.MONEY_COIN
        )!;
        DrawOption ten = coins.Options.Find(option => option.Count == 10)!;
        await server.GiveAsync(player, ten.Price.itemId, 2 * ten.Price.quantity);
        List<NewItem> first = await DrawAsync();
        Assert.Equal(first.DistinctBy(item => item.itemId), first.Where(item => item.newFlag == 1));
        foreach (int package in Enumerable.Range(1, 5).SelectMany(server.Server.Draws.Packages))
            await server.GiveAsync(player, package, 1);
        Assert.All(await DrawAsync(), item => Assert.Equal(0, item.newFlag));

        async Task<List<NewItem>> DrawAsync() =>
            (
                await player.DoAsync<ApiTavrinResponseLotteryExecute>(
                    "lottery/execute",
                    new ApiTavrinRequestLotteryExecute
                    {
                        campaignId = coins.Id,
                        campaignInfoId = ten.Id,
                        consumeItemQuantity = ten.Price.quantity,
                    }
                )
            ).addItemList;
    }

    [Fact]
    public async Task A_wrapped_part_that_comes_again_lies_with_what_came_that_day()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        int package = server.Server.Draws.Packages(1).First();
        await server.GiveAsync(player, package, 1);
        server.Wait(TimeSpan.FromDays(2));
        await player.LoginAsync();
        await server.GiveAsync(player, package, 1);
        List<Item> box = (await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList")).itemList;
        Assert.Equal(server.GetUtcNow().ToUnixTimeSeconds(), box.Find(item => item.itemId == package)!.obtainTime);
    }

    [Fact]
    public async Task Newcomers_have_a_draw_of_their_own_once_and_for_three_days()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        DrawCampaign own = server.Server.Draws.Campaigns.Find(static campaign => campaign.IsForNewcomers)!;
        DrawOption option = own.Options[0];
        await server.GiveAsync(player, option.Price.itemId, 3 * option.Price.quantity);
        ApiTavrinRequestLotteryExecute draw = new()
        {
            campaignId = own.Id,
            campaignInfoId = option.Id,
            consumeItemQuantity = option.Price.quantity,
            execLimit = 1,
            execLimitType = option.LimitType,
        };
        Assert.True(await IsOfferedAsync());
        Assert.Equal(option.Count, (await player.DoAsync<ApiTavrinResponseLotteryExecute>("lottery/execute", draw)).addItemList.Count);
        Assert.Equal(own.Id, (await OfferedAsync()).MaxBy(static one => one.orderId)!.campaignId); // drawn, it stands last
        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        await player.CallAsync<ApiTavrinResponseLotteryExecute>("lottery/execute", draw);
        Assert.Equal(ErrorCode.GAME_LOTTERY_INVALID_REQUEST, player.Code);
        server.Wait(TimeSpan.FromDays(2));
        await player.LoginAsync();
        Assert.False(await IsOfferedAsync());

        async Task<bool> IsOfferedAsync() => (await OfferedAsync()).Exists(one => one.campaignId == own.Id);

        async Task<List<Lottery>> OfferedAsync() =>
            (await player.DoAsync<ApiTavrinResponseLotteryLotteryList>("lottery/lotteryList")).lotteryList;
    }

    [Fact]
    public async Task Home_tells_of_new_steps_on_their_first_day_until_one_is_drawn()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync(),
            other = await server.NewPlayerAsync();
        DrawCampaign steps = server.Server.Draws.Campaigns.Find(static campaign => campaign.HasSteps)!;
        DrawOption first = steps.Options[0];
        long now = server.GetUtcNow().ToUnixTimeSeconds();
        server.Wait(TimeSpan.FromSeconds(steps.Shown(server.Server.Calendar, now).End - now));
        await player.LoginAsync();
        await server.GiveAsync(player, first.Price.itemId, first.Price.quantity);
        Assert.True(await IsToldAsync(player));
        using TestClient newcomer = await server.NewPlayerAsync();
        Assert.False(await IsToldAsync(newcomer));
        await player.DoAsync<ApiTavrinResponseLotteryExecute>(
            "lottery/execute",
            new ApiTavrinRequestLotteryExecute
            {
                campaignId = steps.Id,
                campaignInfoId = first.Id,
                consumeItemQuantity = first.Price.quantity,
                execLimit = 1,
                execLimitType = first.LimitType,
            }
        );
        Assert.False(await IsToldAsync(player));
        server.Wait(TimeSpan.FromDays(1));
        await other.LoginAsync();
        Assert.False(await IsToldAsync(other));

        static async Task<bool> IsToldAsync(TestClient player) =>
            (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList.Exists(static badge =>
                badge.ruleId == Protocol.Definitions.Badge.RULE_LOTTERY_OPENED_CATEGORY_EVENT
            );
    }
}
