/*
 * Follows the tables of the user's data as they are marked stale, fetched from a local test server
 * and read. The server answers each item request with m_owned, so a test sets that list first,
 * then marks a table dirty and calls Refresh, which asks and runs frames until the answer is taken
 * in. The calls that the server has recorded show how much was really fetched. The clock starts at
 * Now, from which limits and recovery times are reckoned.
 */
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Tests.Client.Network;

namespace Tavrin.Tests.Client.GameData;

public sealed class UserTableTests : ClientTest
{
    private const long Now = 1_800_000_000;
    private readonly TestServer m_server = new();
    private List<Item> m_owned = [];

    public UserTableTests()
    {
        new GameObject("resident").AddComponent<ExceptionBoardHolder>();
        // Sends the queue to the test server, and has to be set before the first request.
        DataAsset.Get<HTTPQueueSetting>().json_url = m_server.Address + "/url.json";
        HTTPQueue.SetAccountRecord(new AccountRecord { ID = 7, Password = "secret" });
        // The field is read anew for each answer, so a list assigned later in a test is what the
        // next fetch brings.
        m_server.Answer = (path, response) =>
        {
            if (response is ApiTavrinResponseItemItemList list)
                list.itemList = m_owned;
        };
        TimeUtility.SetBaseUnixTime(Now);
    }

    /// <summary>
    /// The server goes last, after the app that may still be talking to it; the base time is static
    /// and must not stay moved.
    /// </summary>
    public override void Dispose()
    {
        DataAsset.ReleaseAll();
        TimeUtility.SetBaseUnixTime(0);
        base.Dispose();
        m_server.Dispose();
    }

    private static Item Owned(int id, int quantity = 1, long instance = 0, int rarity = 0, long limit = 0) =>
        new()
        {
            itemId = id,
            quantity = quantity,
            instanceItemId = instance,
            rarity = rarity,
            limitedTime = limit,
        };

    /// <summary>
    /// Built anew at each reading from the calls recorded so far, so a length kept in a variable
    /// can be compared with a later one. Each entry is the text of subcategories that the call
    /// asked for.
    /// </summary>
    private string[] ItemCalls =>
        [
            .. m_server
                .Calls.Where(call => call.Path == "item/itemList")
                .Select(call => Json.Read<ApiTavrinRequestItemItemList>(call.Body)!.subCategory),
        ];

    /// <summary>
    /// Synchronize only asks. The answer arrives and is sorted in over later frames, and quantities
    /// read before that are the old ones.
    /// </summary>
    private void Refresh(UserDataBase table)
    {
        table.Synchronize();
        FramesUntil(() => table.IsSynchronized());
    }

    [Fact]
    public void Whoever_asks_while_a_table_is_on_its_way_hears_of_it_too()
    {
        int heard = 0;
        // The second request comes before any frame has run, so the first is still open. Both
        // callbacks must be called, yet only one call may reach the server.
        UserDataHolder.MachineList.Synchronize(_ => heard++);
        UserDataHolder.MachineList.Synchronize(_ => heard++);
        FramesUntil(() => heard == 2);
        Assert.Single(m_server.Calls, call => call.Path == "machine/machineList");
    }

    [Fact]
    public void Only_what_changed_is_fetched_again()
    {
        ItemListConsumeItem items = UserDataHolder.ItemListConsumeItem;
        m_owned = [Owned(50400100, 3), Owned(50290100, 5)]; // unsorted, as a server may send them
        Refresh(items);
        Assert.Equal((5, 3, 0), (items.GetItemQuantity(50290100), items.GetItemQuantity(50400100), items.GetItemQuantity(50400200)));

        // Marks the subcategory of this item, 504, the first three digits of its id, and leaves
        // 502 as it is.
        items.SetDirty(50400100);
        m_owned = [Owned(50290100, 99), Owned(50400200)];
        Refresh(items);
        Assert.Equal("504,", ItemCalls[^1]);
        // The 99 is ignored because 502 was not asked for, and 5 stays. Within 504 the answer
        // replaces everything: the item it lacks drops to 0 and the new one appears.
        Assert.Equal((5, 0, 1), (items.GetItemQuantity(50290100), items.GetItemQuantity(50400100), items.GetItemQuantity(50400200)));

        int before = ItemCalls.Length;
        items.Synchronize(); // nothing needs it: no call
        // Gives an unwanted call the time to arrive, so that the unchanged count means something.
        Frames(30);
        Assert.Equal(before, ItemCalls.Length);
        Assert.True(items.IsSynchronized());
    }

    [Fact]
    public void All_that_a_purchase_changes_comes_in_one_answer()
    {
        ItemListMoney money = UserDataHolder.ItemListMoney;
        Refresh(money);
        int before = ItemCalls.Length;
        HTTPConnection purchase = HTTPQueue.Enqueue(Api.ShopBuyContents, new());
        // The table is marked and asked for inside the purchase's success handler. Together that
        // may cost one item call, and afterwards nothing may be left to fetch.
        purchase.OnSuccess.AddListener(_ =>
        {
            money.SetDirty(60200100);
            money.Synchronize();
        });
        FramesUntil(() => purchase.IsComplete && money.IsSynchronized());
        Assert.Equal((before + 1, false), (ItemCalls.Length, money.NeedsSynchronize()));
    }

    [Fact]
    public void A_change_reported_while_an_answer_is_sorted_is_fetched_too()
    {
        ItemListConsumeItem items = UserDataHolder.ItemListConsumeItem;
        Refresh(items);
        items.SetDirty();
        items.Synchronize();
        // Marks 504 when the answer has come but is not yet sorted in. If finishing the sync
        // cleared every mark, this change would be lost; so 504 alone must still be dirty at the
        // end.
        HTTPQueue.OnConnectionSuccess.AddListener((_, _) => items.SetDirty(50400100));
        FramesUntil(() => items.IsSynchronized());
        Assert.Equal([504], items.SubCategories.Where(static sub => sub.IsDirty()).Select(static sub => sub.GetItemSubCategory()));
    }

    [Fact]
    public void An_answer_that_is_overtaken_while_it_is_sorted_counts_too()
    {
        List<int> taken = [];
        var call = new ItemListCall();
        HTTPConnection[] both =
        [
            .. Enumerable.Range(0, 2).Select(i => call.Send(request: null, static () => false, static () => { }, _ => taken.Add(i))),
        ];
        // Both answers are raised by hand, one right after the other and with no frame between, so
        // the second comes in while the first is still being sorted. Each callback has to be
        // called, in the order of sending.
        foreach (HTTPConnection one in both)
        {
            one.Response = new ApiTavrinResponseItemItemList();
            one.Raise(one.OnSuccess);
        }
        FramesUntil(() => !call.IsRunning);
        Assert.Equal([0, 1], taken);
    }

    [Fact]
    public void Who_waits_for_a_category_sees_what_the_whole_list_has_brought()
    {
        ItemListConsumeItem items = UserDataHolder.ItemListConsumeItem;
        m_owned = [Owned(50290100, 5)];
        Refresh(items);
        m_owned = [];
        UserDataHolder.SetDirtyAll();
        // The whole list is asked for first and the category right after it. The category's former
        // 5 must not outlive the empty answer.
        UserDataHolder.ItemList.Synchronize();
        Refresh(items);
        Assert.Equal(0, items.GetItemQuantity(50290100));
    }

    [Fact]
    public void Whole_list_replaces_what_is_gone()
    {
        m_owned =
        [
            Owned(60200100, 40),
            Owned(50290100, 2),
            Owned(10200100, 1, 11),
            Owned(20100100, 1, rarity: 3),
            Owned(20100100, 4, rarity: 1),
        ];
        Refresh(UserDataHolder.ItemList);
        Assert.Equal(40, UserDataHolder.ItemListMoney.Coin);
        // Rows with the same id and different rarity are kept apart: without a rarity the 4 of
        // rarity 1 are returned, not the sum 5.
        Assert.Equal(
            (4, 1),
            (
                UserDataHolder.ItemListUnopenedParts.GetItemQuantity(20100100),
                UserDataHolder.ItemListUnopenedParts.GetItemQuantity(20100100, 3)
            )
        );
        Assert.NotNull(UserDataHolder.ItemList.GetItemData(10200100, 11));
        // An item with an instance is found only by that instance id; 0 does not stand for any.
        Assert.Null(UserDataHolder.ItemList.GetItemData(10200100, 0));

        m_owned = [Owned(60200100, 7)];
        UserDataHolder.ItemList.SetDirty();
        Refresh(UserDataHolder.ItemList);
        Assert.Equal((7, 0), (UserDataHolder.ItemListMoney.Coin, UserDataHolder.ItemListConsumeItem.GetItemQuantity(50290100)));
        Assert.Null(UserDataHolder.ItemListParts.GetItemDataByInstanceID(11));
    }

    [Fact]
    public void Expired_items_count_as_absent()
    {
        // The second row ran out one second before Now, so its 15 are not added to the 40.
        m_owned = [Owned(60100100, 40), Owned(60100101, 15, limit: Now - 1)];
        Refresh(UserDataHolder.ItemListMoney);
        Assert.Equal(40, UserDataHolder.ItemListMoney.StarCoin);
    }

    [Fact]
    public void Commands_make_their_tables_stale()
    {
        Refresh(UserDataHolder.UserInfo);
        Refresh(UserDataHolder.ItemListConsumeItem);
        Refresh(UserDataHolder.MachineList);
        HTTPConnection recovery = HTTPQueue.Enqueue(Api.StaminaRecovery, new());
        FramesUntil(() => recovery.IsComplete);
        Frames(2);
        // Recovering stamina touches the user and the consumable items but no machine, so only the
        // first two tables become stale.
        Assert.True(UserDataHolder.UserInfo.IsDirty() && UserDataHolder.ItemListConsumeItem.IsDirty());
        Assert.False(UserDataHolder.MachineList.IsDirty());
        UserDataHolder.ResetAll();
        Assert.True(UserDataHolder.UserInfo.NeedsSynchronize());
        Assert.Equal(0, UserDataHolder.UserInfo.GetLastSyncDate());
    }

    /// <summary>
    /// The result is the maximum less one point for each interval begun before the full time: 301 s
    /// at 300 s each are 2 points, so 97. It never falls below the current value, which is why 98
    /// stays 98 although 3000 s would give 89, and 120 above the maximum is kept.
    /// </summary>
    [Theory]
    [InlineData(40, 0, 0, 3000, 89)] // no maximum and no interval: 99 and 300 s
    [InlineData(40, 99, 300, 301, 97)]
    [InlineData(40, 99, 300, -10, 99)]
    [InlineData(120, 99, 300, 0, 120)]
    [InlineData(98, 99, 300, 3000, 98)]
    public void StaminaGrowsTowardsItsTime(int current, int most, int interval, long full_in, int expected)
    {
        UserDataHolder.UserInfo.Body.stamina = new Stamina
        {
            currentStamina = current,
            staminaMax = most,
            intervalSecondForRecoverStaminaOne = interval,
            fullyRecoverTime = Now + full_in,
        };
        Assert.Equal(expected, UserDataHolder.UserInfo.CurrentStamina);
    }

    [Fact]
    public void Flags_hold_within_their_time()
    {
        UserDataHolder.UserInfo.Body.userFlags =
        [
            new UserFlag { flagCode = 1 },
            new UserFlag { flagCode = 2, startAt = Now },
            new UserFlag { flagCode = 3, expiredAt = Now },
            new UserFlag { flagCode = 3 },
        ];
        // The start counts as inside and the expiry as outside. Flag 3 does not hold although its
        // second entry has no limit: the expired entry before it decides. Flag 4 is not in the
        // list.
        Assert.Equal([true, true, false, false], Enumerable.Range(1, 4).Select(UserDataHolder.UserInfo.HasUserFlag));
    }
}
