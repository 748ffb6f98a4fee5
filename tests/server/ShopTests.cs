/*
 * Checks which offers the shop and the exchange show a new player, and with which marks. Each test
 * starts its own server, changes the clock, the player's happenings or his items, and asks for the
 * lineup again.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Tavrin.Server;

namespace Tavrin.Tests.Server;

public class ShopTests
{
    [Fact]
    public async Task An_offer_closes_when_its_mark_says_so()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // The last end time seen for each offer. It outlives the mark, so offers whose mark is
        // gone are still checked on later days.
        Dictionary<int, uint> ends = [];
        // Nine days in a row contain a whole weekend, whichever day they start on.
        for (int day = 0; day < 9; day++)
        {
            await player.LoginAsync();
            ApiTavrinResponseShopLineup shop = await player.DoAsync<ApiTavrinResponseShopLineup>("shop/lineup");
            long now = server.GetUtcNow().ToUnixTimeSeconds();
            foreach (ShopPopData mark in shop.shopPopContentsIdList.Where(static mark => mark.popType == Shop.POP_TYPE_LIMITED))
                ends[mark.contentsId] = mark.endTime;
            // Checks both ways: on a shelf before its end, and on none from that very second on.
            foreach ((int offer, uint end) in ends)
                Assert.Equal(
                    now < end,
                    shop.shopLineup.Exists(shelf => shelf.shopContentsList.Exists(contents => contents.contentsId == offer))
                );
            server.Wait(TimeSpan.FromDays(1));
        }
        Assert.Equal(2, ends.Count); // for newcomers, and for the weekend
    }

    /// <summary>The keeper speaks of it when the shop opens, and it opens on that shelf.</summary>
    [Fact]
    public async Task What_the_workshop_has_run_out_of_is_put_aside_among_the_limited_offers()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Assert.Equal(0, await FindAsync()); // he doesn't know yet what it is for
        await server.Server.WithStoreAsync(store =>
        {
            // Raised directly in the store, so that no machine has to be customized through
            // commands first.
            new Request(server.Server, store, player.UserId).Happenings.Raise("customized", value: 1);
            return true;
        });
        int put_aside = await FindAsync();
        Assert.True(put_aside > 0);
        // Once he owns one, the recommendation must move to another item or vanish, which
        // FindAsync tells as 0.
        await server.GiveAsync(player, put_aside, 1);
        Assert.NotEqual(put_aside, await FindAsync());

        async Task<int> FindAsync()
        {
            ApiTavrinResponseShopLineup shop = await player.DoAsync<ApiTavrinResponseShopLineup>("shop/lineup");
            // Only the first shelf is searched, as the offer has to lie there. It must also bear
            // the recommendation mark; without such an offer the result is 0.
            return shop.shopLineup[0]
                .shopContentsList.Find(offer =>
                    shop.shopPopContentsIdList.Exists(mark =>
                        mark.contentsId == offer.contentsId && mark.popType == Shop.POP_TYPE_RECOMMENDATION
                    )
                )
                ?.itemList[0]
                .itemId
                ?? 0;
        }
    }

    [Fact]
    public async Task The_last_part_that_a_collector_lacks_has_a_mark()
    {
        const int STAMPS = 501;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // One entry for each offer, in shelf order, so a part may come up twice.
        List<int> shelf = [.. (await Look()).Select(static offer => offer.contentsItemList[0].itemId)];
        // Gives one of each part but the first, which is then the only one he lacks.
        foreach (int part in shelf.Distinct().Skip(1))
            await server.GiveAsync(player, part, 1);
        // Single also fails if a part he already has is still marked.
        ExchangeContents lacking = Assert.Single(await Look(), static offer => offer.isNew);
        Assert.Equal(shelf[0], lacking.contentsItemList[0].itemId);

        async Task<List<ExchangeContents>> Look() =>
            (
                await player.DoAsync<ApiTavrinResponseExchangeLineup>(
                    "exchange/lineup",
                    new ApiTavrinRequestExchangeLineup { categoryId = STAMPS }
                )
            ).exchangeLineup;
    }
}
