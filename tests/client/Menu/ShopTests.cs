/*
 * Checks how many times an offer can still be bought and which bought items are packages to be
 * opened at once.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Menu;

public sealed class ShopTests
{
    [Theory, InlineData(3, 1, 2, true), InlineData(3, 3, 0, false)]
    public void An_offer_ends_when_its_number_is_bought(int limit, int bought, int left, bool has_left)
    {
        var offer = new ShopContents { contentsLimit = limit, buyCount = bought };
        // What is left is the limit less what was bought: 3 - 1 = 2, and 3 - 3 = 0 closes the
        // offer.
        Assert.Equal((left, has_left), (MenuShopTop.MostOf(offer), MenuShopTop.HasLeft(offer)));
    }

    [Fact]
    public void Only_an_offer_of_nothing_but_packages_is_opened_at_once()
    {
        SimpleItem package =
                new()
                {
                    itemId = 20203400,
                    rarity = 2,
                    quantity = 2,
                },
            coins = new() { itemId = 60200100, quantity = 5 };
        // The offer holds 2 packages and is bought 3 times, so 6 are opened. Coins beside them
        // make the result empty, packages included.
        Assert.Equal(6, Assert.Single(Purchase.ToOpen([package], 3)).consumeQuantity);
        Assert.Empty(Purchase.ToOpen([package, coins], 3));
    }
}
