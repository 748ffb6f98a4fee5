/*
 * Puts together the item shop for one player and sells from it. Fixed offers are filtered by level
 * and opening time, while parts and deals are picked by a Chance keyed to the window and the
 * number of refreshes. LineUp and Purchase both build their shelves with ContentsOf, so a purchase
 * finds its goods by picking them again, and this holds only while picks are made in the same
 * order with the same keys. Refresh moves the player on to other picks by raising the stored
 * count. Purchases are kept as counters, named by the offer's number.
 */
using Tavrin.Server.Items;
using Tavrin.Server.Missions;
using Tavrin.Server.Races;

namespace Tavrin.Server.Shops;

/// <summary>How often the player has renewed the line-up in this window.</summary>
public sealed class ShopLookDocument : Document
{
    /// <summary>
    /// Number of the window that Refreshes belongs to. Once the current one differs, Look starts
    /// the count again at 0.
    /// </summary>
    public long Window { get; set; }
    public int Refreshes { get; set; }
}

/// <summary>The item shop. Its line-up follows from the window and the number of refreshes; only the purchases are kept.</summary>
public sealed class ShopCommands : CommandGroup
{
    /// <summary>
    /// The shelf that Parts fills instead of the economy's offers, and the one whose purchases are
    /// counted by line-up and not by day.
    /// </summary>
    private const int PartsCategory = Definitions.Shop.CATEGORY_PARTS;
    /// <summary>
    /// Limit of every part and every deal: it can be bought once.
    /// </summary>
    private const int Sold = 1;
    /// <summary>
    /// The percentage serves parts on sale and all deals alike, and is also the discount shown in
    /// the marks: 500 coins become 400.
    /// </summary>
    private const int SaleOneIn = 6,
        SalePercent = 20;
    private const int MostAtOnce = 99;
    private const int DealsFrom = 50; // among the numbers of one line-up, behind its parts

    /// <summary>
    /// These lists are filled by Start and shared by all requests, so the methods below copy a row
    /// before adding anything of a player's.
    /// </summary>
    private List<ShopCategoryData> m_categories = [];
    private List<Offer> m_offers = [];
    private List<PartSlot> m_slots = [];
    private List<ShopUpdateConsumeItem> m_refreshes = [];
    private List<int> m_part_prices = [];
    /// <summary>
    /// Has a count of 0 until Start replaces it, which gives no deals.
    /// </summary>
    private Deals m_deals = new(0, [], 0);

    /// <summary>
    /// When is a phrase that IsOpen reads; FromLevel is the lowest level that sees the offer.
    /// </summary>
    private sealed record Offer(ShopContents Contents, int Category, string When, int FromLevel);

    /// <summary>What other shelves sell, one of each for less.</summary>
    private sealed record Deals(int Category, HashSet<int> From, int Count);

    /// <summary>
    /// Asks for Count different parts of one base rarity, sold with the given stars, once the map
    /// FromMap is cleared.
    /// </summary>
    private sealed record PartSlot(int Count, int BaseRarity, int Stars, double PriceFactor, int FromMap);

    public override void Start()
    {
        Economy economy = Server.Economy;
        m_categories =
        [
            .. economy
                .Rows("shop.categories")
                .Select(row => new ShopCategoryData
                {
                    category = row.Int("category"),
                    categoryName = row.Text("categoryName"),
                    categoryIcon = row.Text("categoryIcon"),
                    categoryType = row.Int("categoryType"),
                    filterFlag = row.Int("filterFlag"),
                    orderId = row.Int("orderId"),
                }),
        ];
        // Both ids are the same, as the counters and the lookup in Purchase go by the template's.
        // The price before equals the price, so IsSale doesn't take a fixed offer for a discounted
        // one.
        m_offers =
        [
            .. economy
                .Rows("shop.contents")
                .Select(row => new Offer(
                    new ShopContents
                    {
                        contentsId = row.Int("templateContentsId"),
                        templateContentsId = row.Int("templateContentsId"),
                        contentsName = row.Text("contentsName"),
                        contentsImage = row.Text("contentsImage"),
                        contentsLimit = row.Int("contentsLimit"),
                        consumeItem = row.OneItem("consumeItem"),
                        beforeConsumeItemQuantity = row.OneItem("consumeItem").quantity,
                        itemList = row.Items("itemList"),
                    },
                    row.Int("category"),
                    row.Text("when"),
                    row.Int("fromLevel")
                )),
        ];
        m_slots =
        [
            .. economy
                .Rows("shop.parts.slots")
                .Select(row => new PartSlot(
                    row.Int("count"),
                    row.Int("baseRarity"),
                    row.Int("stars"),
                    row.Number("priceFactor"),
                    row.Int("fromMap")
                )),
        ];
        // Indexed by base rarity: a slot of rarity 4 reads the fifth entry, so the list must reach
        // as far as the highest rarity among the slots.
        m_part_prices = [.. economy.Value("shop.parts.price").EnumerateArray().Select(price => price.GetInt32())];
        m_deals = new Deals(
            economy.Int("shop.deals.category"),
            [.. economy.Value("shop.deals.from").EnumerateArray().Select(category => category.GetInt32())],
            economy.Int("shop.deals.count")
        );
        // The order of the rows sets the prices: the first row is paid for the first refresh, the
        // second for the second. updateCount is only passed on.
        m_refreshes =
        [
            .. economy
                .Rows("shop.refresh")
                .Select(row => new ShopUpdateConsumeItem
                {
                    updateCount = row.Int("updateCount"),
                    itemId = row.Int("itemId"),
                    quantity = row.Int("quantity"),
                    rarity = 1,
                }),
        ];
    }

    [Command("shop/lineup", Reads = true)]
    public ApiTavrinResponseShopLineup LineUp(Request request)
    {
        int refreshes = Look(request).Refreshes;
        // Refreshes made so far are the index of the next price: after 2, the third row. Past the
        // last row this is null, the price goes out with quantity -1 and no row is marked as next.
        ShopUpdateConsumeItem? next = m_refreshes.ElementAtOrDefault(refreshes);
        // Shelves are copied with their contents for this player, and the empty ones are left out.
        List<ShopCategoryData> open =
        [
            .. m_categories
                .Select(category => new ShopCategoryData
                {
                    category = category.category,
                    categoryName = category.categoryName,
                    categoryIcon = category.categoryIcon,
                    categoryType = category.categoryType,
                    filterFlag = category.filterFlag,
                    orderId = category.orderId,
                    shopContentsList = ContentsOf(request, category.category),
                })
                .Where(category => category.shopContentsList.Count > 0),
        ]; // some only open on certain days
        return new ApiTavrinResponseShopLineup
        {
            shopLineup = open,
            autoUpdateTime = request.Calendar.Window("lineUp", request.Now).End,
            shopUpdateConsumeItem = new SimpleItem
            {
                itemId = next?.itemId ?? Definitions.Item.MONEY_COIN,
                quantity = next?.quantity ?? -1,
                rarity = 1,
            },
            shopUpdateConsumeItemList =
            [
                .. m_refreshes.Select(refresh => new ShopUpdateConsumeItem
                {
                    updateCount = refresh.updateCount,
                    itemId = refresh.itemId,
                    quantity = refresh.quantity,
                    rarity = refresh.rarity,
                    next = refresh == next,
                }),
            ],
            shopPopContentsIdList = Marks(request, Shelf(PartsCategory), Shelf(m_deals.Category)),
        };

        // Looks in the shelves already built, so the marks carry the ids that are sent with them.
        // A shelf that was left out counts as empty.
        List<ShopContents> Shelf(int wanted) => open.Find(category => category.category == wanted)?.shopContentsList ?? [];
    }

    /// <summary>
    /// Collects the labels shown on goods. The four groups are made independently, so a part that
    /// is both new and on sale gets two marks.
    /// </summary>
    private List<ShopPopData> Marks(Request request, List<ShopContents> parts, List<ShopContents> deals)
    {
        List<ShopContents> goods = [.. parts, .. deals];
        // Sales on parts and deals last as long as the line-up, so their marks end with it.
        long change = request.Calendar.Window("lineUp", request.Now).End;
        // Only the first offer that has run out is recommended. An offer without a beginning and
        // end gets 0 as its time and is dropped by the last filter, so just those with real days
        // are marked as limited.
        return
        [
            .. Lacking(request, goods).Select(static contents => Mark(contents, Definitions.Shop.POP_TYPE_NEW_CONTENTS)),
            .. RunOut(request, deals).Take(1).Select(static contents => Mark(contents, Definitions.Shop.POP_TYPE_RECOMMENDATION)),
            .. goods.Where(IsSale).Select(contents => Mark(contents, Definitions.Shop.POP_TYPE_DISCOUNT, change, SalePercent)),
            .. Offers(request, category => category == m_deals.Category)
                .Select(offer => Mark(offer.Contents, Definitions.Shop.POP_TYPE_LIMITED, DaysOf(request, offer.When)?.End ?? 0))
                .Where(static mark => mark.endTime > 0),
        ];
    }

    /// <summary>
    /// An end of 0 stands for a mark without a time.
    /// </summary>
    private static ShopPopData Mark(ShopContents contents, int type, long until = 0, int discount = 0) =>
        new()
        {
            contentsId = contents.contentsId,
            popType = type,
            discount = discount,
            endTime = (uint)until,
        };

    [Command("shop/updateLineup")]
    public ApiTavrinResponseShopUpdateLineup Refresh(Request request)
    {
        ShopLookDocument look = Look(request);
        ShopUpdateConsumeItem? price = m_refreshes.ElementAtOrDefault(look.Refreshes);
        // As many refreshes are possible in one window as there are price rows; with 3 rows the
        // fourth is refused before anything is paid.
        request.Require(price is not null, ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT);
        request.Ledger.Pay(price.itemId, price.quantity);
        // Raised only after the payment, so a payment that throws leaves the line-up as it was.
        // The new count changes the keys of the picks and the numbers of the goods.
        look.Refreshes++;
        // Also stores the window that Look may have just moved on; without this the next request
        // would show the old line-up again.
        request.Store.Save(look);
        return new ApiTavrinResponseShopUpdateLineup();
    }

    /// <summary>
    /// The category has to come with the id, as only that shelf is built and searched.
    /// </summary>
    [Command("shop/buyContents")]
    public ApiTavrinResponseShopBuyContents Buy(Request request, ApiTavrinRequestShopBuyContents body) =>
        new() { addItemList = request.Ledger.Give(Purchase(request, body.templateContentsId, body.category, body.quantity)) };

    /// <summary>
    /// Paid and counted like a plain purchase, but Wrapping hands over the goods.
    /// </summary>
    [Command("shop/buyContentsAndOpenedParts")]
    public ApiTavrinResponseShopBuyContentsAndOpenedParts BuyAndOpen(Request request, ApiTavrinRequestShopBuyContentsAndOpenedParts body) =>
        new()
        {
            addItemList = request.Service<Wrapping>().GiveOpened(Purchase(request, body.templateContentsId, body.category, body.quantity)),
        };

    /// <summary>Checks, pays and counts; what was bought isn't given yet.</summary>
    private List<SimpleItem> Purchase(Request request, int contentsId, int category, int quantity)
    {
        // Tested before the limit, because a negative quantity would pass it and turn the price
        // around.
        request.Require(quantity is > 0 and <= MostAtOnce, ErrorCode.VALIDATION_ERROR);
        // The shelf is built anew for this moment, so an offer that has closed or a number from an
        // earlier line-up isn't found. An unknown category gives an empty shelf and ends the same
        // way.
        ShopContents? contents = ContentsOf(request, category).Find(contents => contents.templateContentsId == contentsId);
        request.Require(contents is not null, ErrorCode.GAME_SHOP_UNKNOWN_TEMPLATE_CONTENTS);
        // A negative limit means none. With a limit of 3 and 2 bought, one more passes and two are
        // refused.
        request.Require(
            contents.contentsLimit < 0 || contents.buyCount + quantity <= contents.contentsLimit,
            ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT
        );
        request.Ledger.Pay(contents.consumeItem!.itemId, (long)contents.consumeItem.quantity * quantity, contents.consumeItem.rarity);
        // Must match the name and period from which ContentsOf reads buyCount, or the limit above
        // would not see this purchase.
        request.Counters.Use(NameOf(contentsId), PeriodOf(request, category), quantity);
        // The quantity is the number of bundles: 2 of an offer with 5 pieces give 10. New items
        // are made because the template's list is shared.
        return
        [
            .. contents.itemList.Select(item => new SimpleItem
            {
                itemId = item.itemId,
                quantity = item.quantity * quantity,
                rarity = item.rarity,
            }),
        ];
    }

    /// <summary>
    /// The one place where a shelf is made, for showing and for buying, so price, limit and number
    /// are the same in both.
    /// </summary>
    private List<ShopContents> ContentsOf(Request request, int category)
    {
        IEnumerable<ShopContents> contents =
            category == PartsCategory
                ? Sorted(request, [.. Parts(request)])
                : Offers(request, wanted => wanted == category).Select(offer => offer.Contents);
        // Deals join the fixed offers of their category; their separate range of numbers keeps the
        // two parts of the line-up from mixing up their counters.
        if (category == m_deals.Category)
            contents = contents.Concat(CheaperOffers(request));
        string period = PeriodOf(request, category);
        // Copies each row, since the fixed ones are shared templates and buyCount belongs to one
        // player.
        return
        [
            .. contents.Select(row => new ShopContents
            {
                contentsId = row.contentsId,
                templateContentsId = row.templateContentsId,
                contentsName = row.contentsName,
                contentsImage = row.contentsImage,
                contentsLimit = row.contentsLimit,
                buyCount = (int)request.Counters.Used(NameOf(row.templateContentsId), period),
                consumeItem = row.consumeItem,
                beforeConsumeItemQuantity = row.beforeConsumeItemQuantity,
                itemList = row.itemList,
            }),
        ];
    }

    /// <summary>
    /// The phrase is read last, only for offers that are wanted and whose level is reached.
    /// </summary>
    private IEnumerable<Offer> Offers(Request request, Func<int, bool> isWanted) =>
        m_offers.Where(offer => isWanted(offer.Category) && request.Player.Level >= offer.FromLevel && IsOpen(request, offer.When));

    /// <summary>Others with each line-up, so that the first shelf always has something.</summary>
    private IEnumerable<ShopContents> CheaperOffers(Request request)
    {
        ShopLookDocument look = Look(request);
        // Only offers priced in coins can become deals. The list is new, so picks can be removed
        // from it.
        List<ShopContents> choice =
        [
            .. Offers(request, m_deals.From.Contains)
                .Where(offer => offer.Contents.consumeItem!.itemId == Definitions.Item.MONEY_COIN)
                .Select(offer => offer.Contents),
        ];
        // Its own key keeps the deals independent of how many picks the parts have made.
        Chance chance = request.Chance("deals", look.Window, look.Refreshes);
        int number = FirstNumber(look) + DealsFrom;
        // Stops early when the candidates run out. A picked offer is removed, so none appears
        // twice in a line-up.
        for (int i = 0; i < m_deals.Count && choice.Count > 0; i++)
        {
            ShopContents offer = chance.Pick(choice);
            choice.Remove(offer);
            SimpleItem price = offer.consumeItem!;
            // The number is raised for contentsId first and then read for templateContentsId, so
            // this order must stay. The price is multiplied before dividing and rounds down: 99
            // coins give 7920 / 100 = 79.
            yield return new ShopContents
            {
                contentsId = ++number,
                templateContentsId = number,
                contentsName = offer.contentsName,
                contentsLimit = Sold,
                consumeItem = new SimpleItem
                {
                    itemId = price.itemId,
                    quantity = price.quantity * (100 - SalePercent) / 100,
                    rarity = 1,
                },
                beforeConsumeItemQuantity = price.quantity,
                itemList = offer.itemList,
            };
        }
    }

    /// <summary>
    /// Gives each refresh 100 numbers: parts may use 1 to 50 above this value and deals 51 to 100.
    /// Window 123456 after 2 refreshes starts at 234,560,200. Fewer than 100 refreshes stay clear
    /// of the next window's numbers, and the remainder keeps the result within an int, so numbers
    /// repeat after 100,000 windows.
    /// </summary>
    private static int FirstNumber(ShopLookDocument look) => (int)(look.Window % 100_000) * 10_000 + look.Refreshes * 100;

    /// <summary>
    /// A few parts of each kind. A number names a part of one line-up only, so that nobody buys by an old list what has
    /// changed behind it.
    /// </summary>
    private IEnumerable<ShopContents> Parts(Request request)
    {
        ShopLookDocument look = Look(request);
        DrawRules draws = Server.Draws;
        int clearedMap = request.Service<WorldProgress>().HighestClearedMap;
        Chance chance = request.Chance("shop", look.Window, look.Refreshes);
        int number = FirstNumber(look);
        // Slots are taken in the economy's order, which decides both the numbers and the sequence
        // of picks. Those of maps not yet cleared are skipped.
        foreach (PartSlot slot in m_slots.Where(slot => clearedMap >= slot.FromMap))
        {
            // A copy, because picked parts are removed below and the list of the draw rules must
            // stay whole.
            List<int> packages = [.. draws.Packages(slot.BaseRarity)];
            for (int i = 0; i < slot.Count && packages.Count > 0; i++)
            {
                int package = chance.Pick(packages);
                // Keeps a part from coming twice within its slot; another slot of the same rarity
                // can still pick it.
                packages.Remove(package);
                // Each star above the base rarity makes a part half as dear again: at a base price
                // of 1000, rarity 3, 5 stars and factor 1 it is 1000 * 1.5 * 1.5 = 2250, or 1800
                // on sale.
                double full = m_part_prices[slot.BaseRarity] * Math.Pow(1.5, slot.Stars - slot.BaseRarity) * slot.PriceFactor;
                // Drawn for every part right after its pick; leaving it out for some would shift
                // all later picks.
                bool sale = chance.Below(SaleOneIn) == 0;
                // Fractions are cut off only here, after the discount: 1687.5 is shown as 1687
                // before and costs 1350 on sale.
                yield return new ShopContents
                {
                    contentsId = ++number,
                    templateContentsId = number,
                    contentsName = $"TEXT_ID_ITEM_NAME_{package}",
                    contentsLimit = Sold,
                    consumeItem = new SimpleItem
                    {
                        itemId = Definitions.Item.MONEY_COIN,
                        quantity = (int)(sale ? full * (100 - SalePercent) / 100 : full),
                        rarity = 1,
                    },
                    beforeConsumeItemQuantity = (int)full,
                    itemList =
                    [
                        new SimpleItem
                        {
                            itemId = package,
                            quantity = 1,
                            rarity = slot.Stars,
                        },
                    ],
                };
            }
        }
    }

    private static IEnumerable<ShopContents> Lacking(Request request, List<ShopContents> parts)
    {
        // The first item stands for the offer, so each needs at least one. One call asks about all
        // of them.
        HashSet<int> lacking = request.Service<Wrapping>().Lacking([.. parts.Select(static part => part.itemList[0].itemId)]);
        return parts.Where(part => lacking.Contains(part.itemList[0].itemId));
    }

    /// <summary>What the workshop uses up and the player has no more of: the first such offer is put aside for him.</summary>
    private static IEnumerable<ShopContents> RunOut(Request request, List<ShopContents> offers)
    {
        // Nothing is recommended until the player has customized something.
        if (!request.Service<Tally>().HasCustomized)
            return [];
        HashSet<int> owned = request.Service<Wrapping>().Owned(offers.Select(static offer => offer.itemList[0].itemId));
        return offers.Where(offer =>
            ItemID.GetCategory(offer.itemList[0].itemId) == Definitions.Item.CATEGORY_CUSTOMIZE_ITEM
            && !owned.Contains(offer.itemList[0].itemId)
        );
    }

    /// <summary>Something that the player has never had stands in front.</summary>
    private static List<ShopContents> Sorted(Request request, List<ShopContents> parts)
    {
        // Moves the first part that isn't owned to the front and leaves the rest in order. The
        // numbers were given in Parts, so the move doesn't change what a number buys.
        HashSet<int> owned = request.Service<Wrapping>().Owned(parts.Select(part => part.itemList[0].itemId));
        int lacking = parts.FindIndex(part => !owned.Contains(part.itemList[0].itemId));
        // -1 means that all are owned and 0 that the part already stands in front; neither needs a
        // move.
        if (lacking > 0)
        {
            ShopContents first = parts[lacking];
            parts.RemoveAt(lacking);
            parts.Insert(0, first);
        }
        return parts;
    }

    /// <summary>
    /// Works because every kind of offer sets the price before, even when nothing is taken off.
    /// </summary>
    private static bool IsSale(ShopContents contents) => contents.consumeItem!.quantity < contents.beforeConsumeItemQuantity;

    private static ShopLookDocument Look(Request request)
    {
        long window = request.Calendar.Window("lineUp", request.Now).Number;
        // A player without a document gets a new one. Neither it nor the reset below is saved
        // here; only Refresh stores it, and until then each call arrives at the same values.
        ShopLookDocument look = request.Store.Find<ShopLookDocument>(request.UserId) ?? new ShopLookDocument { Owner = request.UserId };
        // A document of window 40 with 2 refreshes, read in window 41, counts as 41 with none, so
        // paid refreshes don't carry over.
        if (look.Window != window)
        {
            look.Window = window;
            look.Refreshes = 0;
        }
        return look;
    }

    /// <summary>
    /// The prefix keeps these counts apart from those of the exchange.
    /// </summary>
    private static string NameOf(int contentsId) => "shop:" + contentsId;

    /// <summary>
    /// A part's count ends with its line-up; on other shelves a limit opens again each day.
    /// </summary>
    private static string PeriodOf(Request request, int category) =>
        request.Calendar.Window(category == PartsCategory ? "lineUp" : "day", request.Now).Period;

    /// <summary>When an offer is there that has a beginning and an end.</summary>
    private static Window? DaysOf(Request request, string when) =>
        when switch
        {
            "Saturday and Sunday" => request.Calendar.Window("weekend", request.Now),
            "first 7 days of an account" => request.Calendar.WeekFrom("account", request.Player.Since),
            _ => null,
        };

    private static bool IsOpen(Request request, string when)
    {
        // Offers with days are settled here. The end itself is excluded.
        if (DaysOf(request, when) is { } days)
            return request.Now >= days.Start && request.Now < days.End;
        if (when.StartsWith("day % ", StringComparison.Ordinal))
        {
            // Reads the third and fifth word: "day % 3 = 1" is open on day 10, as 10 % 3 is 1. The
            // phrase needs single spaces between its five words.
            string[] words = when.Split(' ');
            return request.Day % int.Parse(words[2]) == int.Parse(words[4]);
        }
        // "map 12" opens once map 12 or a later one is cleared.
        if (when.StartsWith("map ", StringComparison.Ordinal))
            return request.Service<WorldProgress>().HighestClearedMap >= int.Parse(when.Split(' ')[1]);
        // An unknown phrase stops the request instead of quietly hiding the offer, so a new kind
        // of phrase has to be added here or in DaysOf before the economy uses it.
        return when == "always" ? true : throw new InvalidDataException($"the shop doesn't know when \"{when}\" is");
    }
}
