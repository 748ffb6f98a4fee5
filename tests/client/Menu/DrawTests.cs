/*
 * Checks three choices around a draw: which ways to pay are offered for drawing again, which lid
 * each drawn item gets in the film, and how a roll picks between lids of one kind. Each test
 * builds its lottery or shutter group by hand and passes the roll in, so no result depends on
 * chance.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Tests.Client.Menu;

public sealed class DrawTests
{
    private static LotteryExecData Option(int item_id, int step = 0) =>
        new()
        {
            consumeItem = new SimpleItem { itemId = item_id },
            stepNumber = step,
        };

    [Fact]
    public void Drawing_again_doesnt_ask_for_bought_coins_where_there_is_a_choice()
    {
        LotteryExecData bought = Option(MONEY_STAR_COIN),
            earned = Option(MONEY_FREE_STAR_COIN);
        // Where both kinds of coin are accepted, the option with bought ones is left out. Where it
        // is the sole option it stays, so that the list doesn't become empty.
        Assert.Equal([earned], MenuGashaResult.OptionsAgain(new Lottery { execList = [bought, earned] }));
        Assert.Equal([bought], MenuGashaResult.OptionsAgain(new Lottery { execList = [bought] }));
    }

    [Fact]
    public void A_campaign_of_steps_offers_its_next_step()
    {
        LotteryExecData first = Option(MONEY_FREE_STAR_COIN),
            second = Option(MONEY_FREE_STAR_COIN, 1);
        // With one step already counted, the option whose stepNumber is 1 is offered and the one
        // with 0 is dropped, although both cost the same coin.
        Assert.Equal(
            [second],
            MenuGashaResult.OptionsAgain(
                new Lottery
                {
                    stepType = 1,
                    currentStepCount = 1,
                    execList = [first, second],
                }
            )
        );
    }

    [Fact]
    public void The_film_gives_its_main_lid_to_the_first_item_that_deserves_it()
    {
        var group = new ShutterGroupData
        {
            Data = new ShutterData { Rarity = 5, ID = 9 },
            SubShutters =
            [
                new SubShutterData
                {
                    Data = new ShutterData { Rarity = 2, ID = 1 },
                    Ratio = 100,
                },
                new SubShutterData
                {
                    Data = new ShutterData { Rarity = 3, ID = 2 },
                    Ratio = 100,
                },
            ],
        };
        // The list has one place for each item, and Assign overwrites the places.
        List<int> lids = [0, 0, 0];
        // The item of rarity 2 gets sub lid 1. The first of rarity 5 gets the main lid 9, and the
        // second, just as rare, has to make do with sub lid 2, as the main lid is given once.
        group.Assign([(2, 0), (5, 0), (5, 0)], lids);
        Assert.Equal([1, 9, 2], lids);
    }

    /// <summary>
    /// The shares are added up in list order: 70 covers the rolls 0 to 69, and the next 30 cover 70
    /// to 99. The rows stand on both sides of each edge.
    /// </summary>
    [Theory, InlineData(0, 1), InlineData(69, 1), InlineData(70, 2), InlineData(99, 2)]
    public void Lids_of_one_kind_come_by_their_share(int roll, int lid)
    {
        var group = new ShutterGroupData
        {
            SubShutters =
            [
                new SubShutterData
                {
                    Data = new ShutterData { ID = 1 },
                    Ratio = 70,
                },
                new SubShutterData
                {
                    Data = new ShutterData { ID = 2 },
                    Ratio = 30,
                },
            ],
        };
        Assert.Equal(lid, group.GetSubShutter(0, 0, roll));
    }
}
