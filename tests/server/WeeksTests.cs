using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Playing;

namespace Tavrin.Tests.Server;

/// <summary>What prices, rewards and rivals do to players over some weeks.</summary>
public class WeeksTests
{
    private const int HarbourLeague = 1020,
        PictureOfCards = 80400000;

    /// <summary>Neither a wall nor a walk: the second league takes him more than a few days and less than two weeks, he wins about half
    /// of his races, and his coins find a use.</summary>
    [Fact]
    public async Task A_beginner_who_follows_the_advice_clears_the_harbour_league_in_the_second_week()
    {
        List<Standing>[] players = await Weeks.PlayAsync(TestServer.Content, PlayerKind.Beginner, 2, 3, 14);
        Assert.All(players, player =>
        {
            Assert.True(player[0].ClearedMap < HarbourLeague, player[0].Line("beginner"));
            Assert.True(player[1].ClearedMap >= HarbourLeague && player[1].Coins < 20000, player[1].Line("beginner"));
            Assert.InRange((double)player[1].Won / player[1].Races, 0.45, 0.7);
        });
    }

    /// <summary>No part, soul, book or kit is there for nobody, and no goal asks for more kinds of parts than there are. Packages of the draws
    /// are on sale by turns, too.</summary>
    [Fact]
    public async Task Whatever_makes_machines_better_can_be_had()
    {
        await using TestServer server = await TestServer.StartAsync();
        Economy? economy = server.Server.Economy;
        Masters? masters = server.Server.Masters;
        HashSet<int> given =
        [
            .. economy.Rows("draws.packages").SelectMany(row => row["packageIds"].EnumerateArray()).Select(id => id.GetInt32()),
            .. economy.Rows("shop.contents").SelectMany(row => row.Items("itemList")).Select(item => item.itemId),
            .. economy.Rows("exchange.contents").SelectMany(row => row.Items("contentsItemList")).Select(item => item.itemId),
            .. masters.Rows<RaceWorldStageLevelMaster>().SelectMany(row => row.rewardList).Select(reward => reward.itemId),
        ];
        given.UnionWith(given.SelectMany(id => masters.All<ItemUnopenedContentsMaster>(id)).Select(part => part.contentsItemId).ToList());
        IEnumerable<int> wanted =
        [
            .. masters.Rows<ItemPartsParamMaster>().Select(part => part.itemId),
            .. economy.Value("unopenedSkills").EnumerateObject().Select(item => int.Parse(item.Name)),
            .. masters
                .Rows<ItemMaster>()
                .Select(item => item.itemId)
                .Where(id => id / ItemID.CATEGORY_BASE == Definitions.Item.CATEGORY_CUSTOMIZE_ITEM),
        ];
        Assert.Equal([PictureOfCards], wanted.Except(given));

        int kinds = given
            .Where(id =>
                id / ItemID.CATEGORY_BASE == Definitions.Item.CATEGORY_UNOPENED
                && ItemID.GetSubCategory(id) != Definitions.Item.SUB_CATEGORY_UNOPENED_KIT
            )
            .DistinctBy(id => masters.All<ItemUnopenedContentsMaster>(id).First().contentsItemId)
            .Count();
        IEnumerable<int> goals =
        [
            .. server.Server.Missions.Counting["part.kinds"].Select(mission => mission.Target),
            .. server.Server.Missions.Titles["part.kinds"].Select(title => title.Count),
        ];
        Assert.All(goals, goal => Assert.InRange(goal, 1, kinds));
    }

    /// <summary>Whatever coins buy brings fewer coins when it is recycled, also on the shelf that sells for a fifth less.</summary>
    [Fact]
    public async Task Nothing_sells_for_more_than_it_costs()
    {
        await using TestServer server = await TestServer.StartAsync();
        foreach (Economy.Row row in server.Server.Economy.Rows("shop.contents"))
        {
            SimpleItem price = row.OneItem("consumeItem");
            if (price.itemId != Definitions.Item.MONEY_COIN)
                continue;
            Assert.True(row.Items("itemList").Sum(Worth) < price.quantity * 4 / 5, row.Text("contentsName"));
        }

        long Worth(SimpleItem item)
        {
            if (item.itemId == Definitions.Item.MONEY_COIN)
                return item.quantity;
            int package = server.Server.Masters.Find<ItemUnopenedPartsParamMaster>(item.itemId)?.recycleAddCoinQuantity ?? 0;
            long parts = server
                .Server.Masters.All<ItemUnopenedContentsMaster>(item.itemId)
                .Sum(part =>
                    (long)Math.Max(1, part.quantity)
                    * (server.Server.Masters.Find<ItemPartsParamMaster>(part.contentsItemId)?.recycleAddCoinQuantity ?? 0)
                );
            return item.quantity * Math.Max(package, parts);
        }
    }
}
