/*
 * Checks the figures on a player's profile: finish rates, the scale and the lines of the graphs,
 * and the order and layout of trophies. The tests call static methods with plain values and
 * compare the results, with no screen being built.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;
using PlateType = Tavrin.Client.Menu.MenuProfileTrophyLinePlate.PlateType;

namespace Tavrin.Tests.Client.Menu;

public sealed class ProfileTests
{
    /// <summary>
    /// The rate counts thousandths of a percent. 12345 is 12.345 and is shown as 12.35, 4
    /// disappears in rounding, and zeros at the end are cut.
    /// </summary>
    [
        Theory,
        InlineData(0, "0"),
        InlineData(4, "0"),
        InlineData(500, "0.5"),
        InlineData(12345, "12.35"),
        InlineData(12000, "12"),
        InlineData(99999, "100"),
        InlineData(100000, "100")
    ]
    public void A_finish_rate_has_two_digits_at_most(int rate, string shown) =>
        Assert.Equal(shown, ProfileBattleHistoryDialog.FinishRate(rate));

    /// <summary>
    /// The step grows by 40 until five lines are enough: 201 would need six lines of 40, so it gets
    /// three of 80. Even 0 gets one line.
    /// </summary>
    [Theory, InlineData(0, 40, 1), InlineData(25, 40, 1), InlineData(160, 40, 4), InlineData(201, 80, 3), InlineData(500, 120, 5)]
    public void The_scale_of_points_has_five_lines_at_most(int most, int step, int count) =>
        Assert.Equal((step, count), ProfileBattleHistoryDialog.PointScale(most));

    [Fact]
    public void Races_without_a_place_break_the_line()
    {
        // A pair holds the first and last index of an unbroken run, both included. A place of 0
        // breaks it, and a single race still makes a run of its own.
        Assert.Equal([(0, 1)], PlaceGraph.Lines([3, 2, 0]));
        Assert.Equal([(1, 1), (3, 4)], PlaceGraph.Lines([0, 4, 0, 2, 3]));
        Assert.Equal([(0, 0)], PlaceGraph.Lines([1]));
    }

    [Fact]
    public void Trophies_stand_in_lines_of_three_and_two()
    {
        List<SimpleItem> seven = [.. Enumerable.Range(1, 7).Select(static i => new SimpleItem { itemId = 40210000 + i })];
        MenuProfileTrophy.TrophyLineInfo[] lines = [.. MenuProfileTrophy.Lines(MenuProfileTrophy.TrophyCategory.Event, seven)];
        Assert.Equal(
            [PlateType.Category, PlateType.Trophy3, PlateType.Trophy2, PlateType.Trophy3],
            lines.Select(static line => line.PlateType)
        );
        // The category line has one entry of its own. The seven trophies follow as 3, 2 and 2, so
        // the last plate for three isn't full.
        Assert.Equal([1, 3, 2, 2], lines.Select(static line => line.ItemList.Count));
        Assert.Empty(MenuProfileTrophy.Lines(MenuProfileTrophy.TrophyCategory.Event, []));
    }

    [Fact]
    public void The_latest_trophy_comes_first()
    {
        Item[] items =
        [
            new() { itemId = 1, obtainTime = 100 },
            new() { itemId = 2, obtainTime = 300 },
            new() { itemId = 3, obtainTime = 300 },
        ];
        // Items 2 and 3 share their time, and the one with the higher id, also the later in the
        // list, goes first.
        Assert.Equal([3, 2, 1], MenuProfileTrophy.InObtainOrder(items).Select(static item => item.itemId));
    }
}
