/*
 * Offers goods for collected items, with limits that reset by day, week or month. Start turns the
 * economy's rows into two lists of templates, which the commands read and copy but don't change.
 * What belongs to one player, his purse and how much he has taken, comes from the request's ledger
 * and counters. Both exchange commands run through Take, which checks, charges and counts before
 * the goods are handed over. Display and check get their period from the same WindowOf methods, so
 * the count shown is the one that is enforced.
 */
using Tavrin.Server.Items;

namespace Tavrin.Server.Shops;

/// <summary>Exchanges medals, stamps and tokens for items.</summary>
public sealed class ExchangeCommands : CommandGroup
{
    /// <summary>
    /// Bounds the quantity of a single request, also for unlimited offers, whose counter isn't
    /// asked.
    /// </summary>
    private const int MostAtOnce = 999;
    /// <summary>
    /// Login swaps this item at a fixed rate: 7 tokens become 70 coins.
    /// </summary>
    private const int FairToken = 51200200,
        CoinsForToken = 10;
    /// <summary>
    /// Values of exchangeLimitType that are handled apart. With any other value the limit follows
    /// the period of the offer's category.
    /// </summary>
    private const int Unlimited = 0,
        Daily = 1;

    private List<Category> m_categories = [];
    private List<ExchangeContents> m_contents = [];

    /// <summary>
    /// Period stays beside the record because it isn't sent; WindowOf turns it into the times that
    /// are.
    /// </summary>
    private sealed record Category(ExchangeCategory Record, string Period);

    public override void Start()
    {
        m_categories =
        [
            .. Server
                .Economy.Rows("exchange.categories")
                .Select(row => new Category(
                    new ExchangeCategory
                    {
                        tabType = row.Int("tabType"),
                        tabName = row.Text("tabName"),
                        categoryId = row.Int("categoryId"),
                        categoryType = row.Int("categoryType"),
                        categoryImage = row.Text("categoryImage"),
                        exchangeItemList = row.Items("exchangeItemList"),
                        exchangeDisplayFlag = row.Int("exchangeDisplayFlag"),
                    },
                    row.Text("period")
                )),
        ];
        m_contents =
        [
            .. Server
                .Economy.Rows("exchange.contents")
                .Select(row => new ExchangeContents
                {
                    contentsId = row.Int("contentsId"),
                    categoryId = row.Int("categoryId"),
                    name = row.Text("name"),
                    consumeItem = row.OneItem("consumeItem"),
                    exchangeLimitType = row.Int("exchangeLimitType"),
                    exchangeCountLimit = row.Int("exchangeCountLimit"),
                    contentsItemList = row.Items("contentsItemList"),
                }),
        ];
    }

    /// <summary>Tokens of a fair that has closed turn into coins.</summary>
    public override void Login(Request request, bool newDay)
    {
        // Week numbers are compared, not days gone by: a login on the last day of one week and
        // another on the first of the next already converts, while two logins within one week
        // leave the tokens alone.
        long tokens = request.Ledger.Held(FairToken);
        if (
            tokens > 0
            && request.Calendar.Window("week", request.Player.LoginBefore).Number < request.Calendar.Window("week", request.Now).Number
        )
        {
            // All tokens are taken before the present is sent, so the next login holds none and
            // sends no second one.
            request.Ledger.Pay(FairToken, tokens);
            request.Presents.Send(
                "TEXT_ID_PRESENT_FAIR_TOKENS",
                [
                    new SimpleItem
                    {
                        itemId = Definitions.Item.MONEY_COIN,
                        quantity = (int)tokens * CoinsForToken,
                        rarity = 1,
                    },
                ]
            );
        }
    }

    [Command("exchange/top", Reads = true)]
    public ApiTavrinResponseExchangeTop Top(Request request) =>
        new() { categoryList = [.. m_categories.Select(category => Record(request, category))] };

    [Command("exchange/lineup", Reads = true)]
    public ApiTavrinResponseExchangeLineup LineUp(Request request, ApiTavrinRequestExchangeLineup body)
    {
        // Find gives null for an unknown id. The code below uses the category without asking
        // again, so the check has to stay ahead of it.
        Category? category = m_categories.Find(category => category.Record.categoryId == body.categoryId);
        request.Require(category is not null, ErrorCode.GAME_EXCHANGE_NOT_FOUND_CATEGORY);
        List<ExchangeContents> shelf = m_contents.FindAll(contents => contents.categoryId == body.categoryId);
        // The first item stands for the whole offer, so contentsItemList must not be empty. All
        // ids are asked about in one call, and the set then decides isNew for each offer.
        HashSet<int> lacking = request
            .Service<Wrapping>()
            .Lacking([.. shelf.Select(static contents => contents.contentsItemList[0].itemId)]);
        // The category keeps its configured exchangeItemList, while the list beside it carries the
        // same items with the player's own amounts as quantities.
        return new ApiTavrinResponseExchangeLineup
        {
            category = Record(request, category),
            exchangeItemList =
            [
                .. category.Record.exchangeItemList.Select(item => new SimpleItem
                {
                    itemId = item.itemId,
                    rarity = item.rarity,
                    quantity = (int)request.Ledger.Purse(item.itemId, item.rarity),
                }),
            ],
            exchangeLineup =
            [
                .. shelf.Select(contents => Record(request, category, contents, lacking.Contains(contents.contentsItemList[0].itemId))),
            ],
        };
    }

    /// <summary>
    /// Take runs to its end before Give starts, so a refused or unpaid exchange adds nothing.
    /// </summary>
    [Command("exchange/exchangeContents")]
    public ApiTavrinResponseExchangeExchangeContents Exchange(Request request, ApiTavrinRequestExchangeExchangeContents body) =>
        new() { addItemList = request.Ledger.Give(Take(request, body.contentsId, body.quantity)) };

    /// <summary>
    /// Same checks and price as the plain exchange; only the handing over differs, through
    /// Wrapping.
    /// </summary>
    [Command("exchange/exchangeContentsAndOpenedParts")]
    public ApiTavrinResponseExchangeExchangeContentsAndOpenedParts ExchangeAndOpen(
        Request request,
        ApiTavrinRequestExchangeExchangeContentsAndOpenedParts body
    ) => new() { addItemList = request.Service<Wrapping>().GiveOpened(Take(request, body.contentsId, body.quantity)) };

    /// <summary>
    /// Returns what is owed without giving it, so a caller has to pass the result on or the player
    /// has paid for nothing.
    /// </summary>
    private List<SimpleItem> Take(Request request, int contentsId, int quantity)
    {
        ExchangeContents? contents = m_contents.Find(contents => contents.contentsId == contentsId);
        // With no contents the id compared is null and matches no category, so one check covers an
        // unknown offer and an offer whose category isn't listed.
        Category? category = m_categories.Find(category => category.Record.categoryId == contents?.categoryId);
        request.Require(contents is not null && category is not null, ErrorCode.GAME_EXCHANGE_NOT_FOUND_CONTENTS);
        // The range is tested first, so zero and negative quantities don't reach the counters or
        // the payment. A request is granted whole or not at all: with 2 left, asking for 3 is
        // refused.
        request.Require(
            quantity is > 0 and <= MostAtOnce
                && (
                    contents.exchangeLimitType == Unlimited
                    || request.Counters.Left(NameOf(contents), contents.exchangeCountLimit, PeriodOf(request, category, contents))
                        >= quantity
                ),
            ErrorCode.GAME_EXCHANGE_OVER_LIMIT_COUNT
        );
        // The price is widened to long before multiplying, as 3,000,000 times 999 is 2,997,000,000
        // and no longer fits an int. Paying ahead of counting means that a payment that throws
        // uses up nothing of the limit.
        request.Ledger.Pay(contents.consumeItem!.itemId, (long)contents.consumeItem.quantity * quantity, contents.consumeItem.rarity);
        // Name and period must be the ones that the check above used, or the limit would never
        // fill up.
        request.Counters.Use(NameOf(contents), PeriodOf(request, category, contents), quantity);
        // A second count that doesn't reset, for exchangeCountTotal. The suffix keeps it apart
        // from the first, which runs under Ever too when the category has no window.
        request.Counters.Use(NameOf(contents) + ":total", Counters.Ever, quantity);
        return
        [
            .. contents.contentsItemList.Select(item => new SimpleItem
            {
                itemId = item.itemId,
                quantity = item.quantity * quantity,
                rarity = item.rarity,
            }),
        ];
    }

    /// <summary>
    /// Builds a new record for each request because the times depend on the moment and the template
    /// is shared. A category without a window starts at 0 and ends at Never.
    /// </summary>
    private static ExchangeCategory Record(Request request, Category category)
    {
        Window? window = WindowOf(request, category);
        ExchangeCategory row = category.Record;
        return new ExchangeCategory
        {
            tabType = row.tabType,
            tabName = row.tabName,
            categoryId = row.categoryId,
            categoryType = row.categoryType,
            categoryImage = row.categoryImage,
            exchangeItemList = row.exchangeItemList,
            exchangeDisplayFlag = row.exchangeDisplayFlag,
            startAt = (uint)(window?.Start ?? 0),
            endAt = (uint)(window?.End ?? Races.WorldMap.Never),
        };
    }

    /// <summary>
    /// Fills in what differs by player and time. An offer whose limit doesn't reset gets 0 as its
    /// reset time.
    /// </summary>
    private static ExchangeContents Record(Request request, Category category, ExchangeContents row, bool isNew) =>
        new()
        {
            contentsId = row.contentsId,
            categoryId = row.categoryId,
            name = row.name,
            consumeItem = row.consumeItem,
            exchangeLimitType = row.exchangeLimitType,
            nextResetDatetime = (uint)(WindowOf(request, category, row)?.End ?? 0),
            exchangeCount = (int)request.Counters.Used(NameOf(row), PeriodOf(request, category, row)),
            exchangeCountTotal = (int)request.Counters.Used(NameOf(row) + ":total", Counters.Ever),
            exchangeCountLimit = row.exchangeCountLimit,
            contentsItemList = row.contentsItemList,
            isNew = isNew,
        };

    /// <summary>
    /// The prefix separates these counters from the shop's, which also end in an id: offer 12 is
    /// counted as "exchange:12".
    /// </summary>
    private static string NameOf(ExchangeContents contents) => "exchange:" + contents.contentsId;

    /// <summary>
    /// No window means a count that is kept for good.
    /// </summary>
    private static string PeriodOf(Request request, Category category, ExchangeContents contents) =>
        WindowOf(request, category, contents)?.Period ?? Counters.Ever;

    /// <summary>In which the offer's limit holds.</summary>
    private static Window? WindowOf(Request request, Category category, ExchangeContents contents) =>
        contents.exchangeLimitType == Daily ? request.Calendar.Window("day", request.Now) : WindowOf(request, category);

    /// <summary>
    /// Only two words of the economy are told apart here; whatever else a category has as its
    /// period counts by the week.
    /// </summary>
    private static Window? WindowOf(Request request, Category category) =>
        category.Period switch
        {
            "always" => null,
            "a month" => request.Calendar.Window("month", request.Now),
            _ => request.Calendar.Window("week", request.Now),
        };
}
