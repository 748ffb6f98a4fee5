/*
 * Checks how sort settings are stored and how parts are filtered and ordered by them. The first
 * test uses a store of settings alone. The second puts owned items into the player's shared data
 * through Own and then compares and filters short infos, whose remaining details are looked up
 * there by instance id.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuSortSetting;

namespace Tavrin.Tests.Client.Menu;

public sealed class SortTests : ClientTest
{
    private const int Body = 10201200,
        Motor = 13100100;

    /// <summary>
    /// Loaded assets are shared between tests, so each one starts without them.
    /// </summary>
    public SortTests() => DataAsset.ReleaseAll();

    [Fact]
    public void Lists_with_and_without_diameters_share_their_setting()
    {
        var store = new SortInfoManager();
        Assert.Equal(12, store.SortInfoList.Count);
        Assert.Null(store.GetSortInfo(MenuType.Invalid));
        store.GetSortInfo(MenuType.SortQivDiameter)!.Sort = ResultType.SortDiameter;
        var chosen = new SortInfo
        {
            Filter = [ResultType.FilterAttribute0],
            Sort = ResultType.SortObtain,
            Order = ResultType.OrderAscending,
        };
        store.SetSortInfo(MenuType.SortQiv, chosen);
        SortInfo partner = store.GetSortInfo(MenuType.SortQivDiameter)!;
        // The partner takes over order and filter but keeps its own choice to sort by diameter.
        Assert.Equal((ResultType.SortDiameter, ResultType.OrderAscending), (partner.Sort, partner.Order));
        // Emptying the list afterwards must not reach the store, so the partner needs a filter
        // list of its own.
        chosen.Filter.Clear();
        Assert.Equal([ResultType.FilterAttribute0], partner.Filter!);
    }

    /// <summary>
    /// Status, time and level go into the shared data, while the info returned carries just the ids
    /// and the rarity. An info built without this call stands for an item the player doesn't have.
    /// </summary>
    private static MenuUtility.ItemInfo Own(long instance, int id, int rarity, int status = 0, long obtained = 0, int level = 0)
    {
        UserDataHolder.ItemListParts.SetItemData(
            new Item
            {
                instanceItemId = instance,
                itemId = id,
                rarity = rarity,
                status = status,
                obtainTime = obtained,
                quantity = 1,
                customizeList = [new CustomizeSlot { customizeLevel = level }],
            }
        );
        return new MenuUtility.ItemInfo(instance, id, rarity, pit: -1, awaked_rank: 0, flag_check: false);
    }

    [Fact]
    public void Parts_are_narrowed_and_sorted()
    {
        MenuUtility.ItemInfo marked = Own(1, Body, 2, status: 8, obtained: 5, level: 1),
            old = Own(2, Motor, 4, obtained: 1, level: 9),
            first = Own(3, Motor, 1, status: 4, obtained: 9),
            absent = new(99, Motor, 7, pit: -1, awaked_rank: 0, flag_check: false);
        List<MenuUtility.ItemInfo> all = [absent, marked, old, first];
        string By(ResultType sort, ResultType order)
        {
            var sorted = all.ToList();
            sorted.Sort((a, b) => Compare(a, b, sort, order));
            return string.Join(' ', sorted.Select(item => item.InstanceId));
        }
        Assert.Equal("99 2 1 3", By(ResultType.SortRarity, ResultType.OrderDescending));
        // The absent item 99 has no time and stays last in both directions. Sorting by rarity, in
        // contrast, puts it first, since its info says 7.
        Assert.Equal("3 1 2 99", By(ResultType.SortObtain, ResultType.OrderDescending));
        Assert.Equal("2 1 3 99", By(ResultType.SortObtain, ResultType.OrderAscending));
        // Items 3 and 1 have a status and come before 2 and 99, whichever the order. Between these
        // last two the order decides, so they change places.
        Assert.Equal("3 1 2 99", By(ResultType.SortFavorite, ResultType.OrderAscending));
        Assert.Equal("1 3 99 2", By(ResultType.SortFavorite, ResultType.OrderDescending));
        // Just the two highest levels, 9 and 1, are compared. The order of the others is left
        // open.
        Assert.StartsWith("2 1", By(ResultType.SortCustomizeLevel, ResultType.OrderDescending));

        List<ResultType> marks = [ResultType.FilterAttribute0, ResultType.FilterFavoriteNone + 2];
        Assert.Equal([marked], Apply(all, MenuType.SortQiv, new SortInfo { Filter = marks }));
        // A filter that was never set lets all four pass, while an empty one lets none pass. The
        // two must not be mixed up.
        Assert.Equal(4, Apply(all, MenuType.SortQiv, new SortInfo()).Count);
        Assert.Empty(Apply(all, MenuType.SortQiv, new SortInfo { Filter = [] }));
        Assert.True(CheckFilter(50400045, 0, MenuType.SortColor, [ResultType.FilterColorYellow]));
        Assert.False(CheckFilter(50400085, 0, MenuType.SortColor, [ResultType.FilterColorYellow]));
    }
}
