/*
 * Builds the course shop's lineup once at the start and sells from it. Start joins the sections of
 * the economy tables with sceneries made from the item masters and groups them into m_categories,
 * which the lineup, the purchase and the weekly sale all read. IsSale picks the cheaper kind from
 * the number of the week, and both the discount shown and the price charged go through it, so the
 * two agree within a week.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Shops;

/// <summary>Sells sections and sceneries for own courses.</summary>
public sealed class CourseShopCommands : CommandGroup
{
    /// <summary>
    /// Limits the pieces in one order as well as the pieces a player may hold of one item.
    /// </summary>
    private const int MostOfASection = 150;
    /// <summary>
    /// The category of the sceneries. Start gives it to them, Buy allows one piece of each, and
    /// IsSale leaves it out.
    /// </summary>
    private const int Sceneries = 7;

    /// <summary>Several sections together, cheaper than one by one.</summary>
    public const int Sets = 6;
    private const int SceneryPrice = 5000;
    private const int SalePercent = 30;

    private List<CourseShopCategory> m_categories = [];

    /// <summary>
    /// Has to run before any command, because until then the lineup is empty and Buy finds nothing
    /// to sell.
    /// </summary>
    public override void Start()
    {
        IEnumerable<CourseShopContents> sections = Server
            .Economy.Rows("courseShop.contents")
            .Select(row => new CourseShopContents
            {
                contentsId = row.Int("contentsId"),
                category = row.Int("category"),
                consumeItem = row.OneItem("consumeItem"),
                isNotForSale = row.Int("isNotForSale") != 0,
                itemList = row.Items("itemList"),
            });
        // Sceneries have no rows of their own in the shop's table: each item of that subcategory
        // except the default one becomes an offer at a fixed price, with the item's id as its
        // contents id.
        IEnumerable<CourseShopContents> sceneries = Server
            .Masters.Rows<ItemMaster>()
            .Where(item =>
                item.subCategory == Definitions.Item.SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_3_LANE
                && item.itemId != Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID
            )
            .Select(item => new CourseShopContents
            {
                contentsId = item.itemId,
                category = Sceneries,
                consumeItem = new SimpleItem
                {
                    itemId = Definitions.Item.MONEY_COIN,
                    quantity = SceneryPrice,
                    rarity = 1,
                },
                itemList =
                [
                    new SimpleItem
                    {
                        itemId = item.itemId,
                        quantity = 1,
                        rarity = 1,
                    },
                ],
            });
        // A lookup answers an unknown key with an empty sequence, so a category without contents
        // gets an empty list instead of failing. Contents whose category has no row in the table
        // below are never offered.
        ILookup<int, CourseShopContents> contents = sections.Concat(sceneries).ToLookup(row => row.category);
        m_categories =
        [
            .. Server
                .Economy.Rows("courseShop.categories")
                .Select(row => new CourseShopCategory
                {
                    category = row.Int("category"),
                    categoryName = row.Text("categoryName"),
                    categoryIconImage = row.Text("categoryIconImage"),
                    courseShopContentsList = [.. contents[row.Int("category")]],
                }),
        ];
    }

    /// <summary>
    /// The categories carry full prices; the sale is told only through popList, where each
    /// discounted entry ends with the week. Sets are never on sale, so they get a recommendation
    /// instead and no entry appears for both reasons.
    /// </summary>
    [Command("courseShop/lineup", Reads = true)]
    public ApiTavrinResponseCourseShopLineup LineUp(Request request)
    {
        Window week = request.Calendar.Window("week", request.Now);
        return new ApiTavrinResponseCourseShopLineup
        {
            categoryList = m_categories,
            popList =
            [
                .. m_categories
                    .SelectMany(category => category.courseShopContentsList)
                    .Where(contents => IsSale(request, contents))
                    .Select(contents => new CourseShopPopData
                    {
                        contentsId = contents.contentsId,
                        popType = Definitions.Shop.POP_TYPE_DISCOUNT,
                        discount = SalePercent,
                        endTime = (uint)week.End,
                    }),
                .. m_categories
                    .SelectMany(static category => category.courseShopContentsList)
                    .Where(static contents => contents.category == Sets)
                    .Select(static contents => new CourseShopPopData
                    {
                        contentsId = contents.contentsId,
                        popType = Definitions.Shop.POP_TYPE_RECOMMENDATION,
                    }),
            ],
        };
    }

    /// <summary>The whole basket or nothing.</summary>
    [Command("courseShop/buyContents")]
    public ApiTavrinResponseCourseShopBuyContents Buy(Request request, ApiTavrinRequestCourseShopBuyContents body)
    {
        List<SimpleItem> items = [];
        foreach (CourseShopContentsOrder order in body.contentsOrderList)
        {
            // The first category holding the id wins, so contents ids have to be unique across
            // categories, sceneries included. The category is kept because it decides the limit
            // further down.
            CourseShopCategory? category = m_categories.Find(category =>
                category.courseShopContentsList.Exists(contents => contents.contentsId == order.contentsId)
            );
            CourseShopContents? contents = category?.courseShopContentsList.Find(contents => contents.contentsId == order.contentsId);
            // An unknown id leaves contents null, which fails the pattern just like a row marked
            // as not for sale. Past this check both contents and category are set.
            request.Require(
                contents is { isNotForSale: false } && order.quantity is > 0 and <= MostOfASection,
                ErrorCode.GAME_COURSE_SHOP_BUY_NOT_FOR_SALE_CONTENT
            );
            // The price is cut to whole coins per piece and only then multiplied: three pieces at
            // 15 coins on sale cost 3 × 10 = 30, not 31. The product is a long, so it can't
            // overflow an int.
            request.Ledger.Pay(
                contents.consumeItem!.itemId,
                (long)PriceOf(request, contents) * order.quantity,
                contents.consumeItem.rarity
            );
            foreach (SimpleItem item in contents.itemList)
            {
                int quantity = item.quantity * order.quantity;
                // Checked again per item, since a set may hold several of one section: 80 sets
                // with 2 each pass the order's limit but would add 160 pieces and are refused. The
                // check has to stand before Give, or the new pieces would count twice.
                request.Require(
                    request.Ledger.Held(item.itemId) + quantity <= (category!.category == Sceneries ? 1 : MostOfASection),
                    ErrorCode.GAME_COURSE_SHOP_ADD_ITEM_OVER_LIMIT_QUANTITY
                );
                request.Ledger.Give(item.itemId, quantity);
                items.Add(
                    new SimpleItem
                    {
                        itemId = item.itemId,
                        quantity = quantity,
                        rarity = item.rarity,
                    }
                );
            }
        }
        return new ApiTavrinResponseCourseShopBuyContents { addItemList = items };
    }

    /// <summary>Every week another kind of section is cheaper.</summary>
    private bool IsSale(Request request, CourseShopContents contents)
    {
        // The remaining kinds take turns in the order of m_categories: with five kinds, week 12
        // gives 12 % 5 = 2, the third. Adding or moving a category therefore changes which kind is
        // on sale in the current week.
        List<CourseShopCategory> kinds = m_categories.FindAll(category => category.category is not (Sceneries or Sets));
        return contents.category == kinds[(int)(request.Calendar.Window("week", request.Now).Number % kinds.Count)].category;
    }

    /// <summary>The client shows the price that it gets from single-precision numbers, cut to whole coins.</summary>
    private int PriceOf(Request request, CourseShopContents contents) =>
        IsSale(request, contents) ? (int)((SalePercent / -100f + 1) * contents.consumeItem!.quantity) : contents.consumeItem!.quantity;
}
