/*
 * Turns the "customize.list" rows of the economy and several master tables into the rules for
 * putting effects on parts. The constructor reads the rows once, and Find and For then search them
 * in memory, For by the group that GroupOf derives from the part's subcategory. Roll joins a row
 * with the event of the day and the weight-up choice into odds and draws the result from those.
 * Strengthening and HighestLevel don't touch the rows but work from the master tables, keyed by
 * the effect's id.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Garage;

/// <summary>Which effects a part can take, what a try costs and how it ends.</summary>
public sealed class CustomizeRules
{
    /// <summary>
    /// For compares limitedSlot with this; false sorts before true, so rows holding -1 come ahead
    /// of those bound to a slot.
    /// </summary>
    private const int AnySlot = -1;

    private readonly Masters m_masters;
    /// <summary>
    /// For hands out the Price and Weights lists of these rows themselves, not copies, so whoever
    /// receives them must only read them.
    /// </summary>
    private readonly Row[] m_rows;

    public CustomizeRules(Masters masters, Economy economy)
    {
        m_masters = masters;
        // Each customizeWeight entry is a pair with the result first and the weight second, so [3,
        // 10] becomes resultId 3 with weight 10. The spreads run at once, so a pair that is too
        // short or holds something other than whole numbers throws here and not at the first try.
        m_rows =
        [
            .. economy
                .Rows("customize.list")
                .Select(row => new Row(
                    row.Int("customizeId"),
                    row.Int("customizeSortId"),
                    row.Int("categoryGroupId"),
                    row.Items("consumeItemList"),
                    row.Int("successRate"),
                    row.Int("requiredLevel"),
                    row.Int("limitedSlot"),
                    [
                        .. row["customizeWeight"]
                            .EnumerateArray()
                            .Select(weight => new CustomizeWeight { resultId = weight[0].GetInt32(), weight = weight[1].GetInt32() }),
                    ]
                )),
        ];
        WeightUp = new CustomizeWeightUpItem
        {
            weightUpId = economy.Int("customize.weightUp.weightUpId"),
            consumeItem = Economy.ReadItem(economy.Value("customize.weightUp.consumeItem")),
        };
    }

    public sealed record Row(
        int Id,
        int SortId,
        int Group,
        List<SimpleItem> Price,
        int SuccessRate,
        int RequiredLevel,
        int LimitedSlot,
        List<CustomizeWeight> Weights
    );

    /// <summary>The item that makes the best result certain.</summary>
    public CustomizeWeightUpItem WeightUp { get; }

    /// <summary>
    /// Gives null for an unknown id, and the first row in table order if an id occurs twice.
    /// </summary>
    public Row? Find(int customizeId) => m_rows.FirstOrDefault(row => row.Id == customizeId);

    /// <summary>What fits a part: normal effects first, then those for the last slot only.</summary>
    public List<Customize> For(int partsId, int playerLevel) =>
        [
            .. m_rows
                .Where(row => row.Group == GroupOf(partsId))
                .OrderBy(row => row.LimitedSlot != AnySlot)
                .ThenBy(row => row.SortId)
                .Select(row => new Customize
                {
                    customizeId = row.Id,
                    customizeSortId = row.SortId,
                    consumeItemList = row.Price,
                    status =
                        playerLevel >= row.RequiredLevel
                            ? Definitions.Customize.STATUS_BIT_OK
                            : Definitions.Customize.STATUS_BIT_NG_REQUIRED_LEVEL,
                    successRate = row.SuccessRate,
                    requiredLevel = row.RequiredLevel,
                    limitedSlot = row.LimitedSlot,
                    customizeWeight = row.Weights,
                }),
        ];

    /// <summary>
    /// A subcategory without a master row falls into group 0, so For then offers only rows of group
    /// 0 and Card searches under that key.
    /// </summary>
    public int GroupOf(int partsId) => m_masters.Find<ItemCategoryGroupMaster>(ItemID.GetSubCategory(partsId))?.categoryGroupId ?? 0;

    public CustomizeResetCardMaster? Card(int partsId, int resetType) =>
        m_masters.All<CustomizeResetCardMaster>(GroupOf(partsId)).FirstOrDefault(card => card.resetType == resetType);

    /// <summary>On Saturdays the best result is likelier.</summary>
    public static List<CustomizeEvent> Events(Request request)
    {
        // Saturday is 5 in this count, unlike DayOfWeek in .NET, where 5 is Friday.
        if (Calendar.Weekday(request.Day) != 5)
            return [];
        Window day = request.Calendar.Window("day", request.Now);
        return
        [
            new CustomizeEvent
            {
                // The event lasts as long as the "day" window around the request's time, and its
                // buff aims at result 3, the best one in Roll.
                openedTime = day.Start,
                closedTime = day.End,
                customizeWeightUpBuff = new CustomizeWeight { resultId = 3, weight = 10 },
            },
        ];
    }

    /// <summary>Rolls one try: 0 is a failure, 3 the best result.</summary>
    public static int Roll(Request request, Row row, bool weightUp, Chance chance, bool isReset = false)
    {
        // Reads the event from the same method that describes it, so a roll and the announced buff
        // can't drift apart.
        var odds = CustomizeOdds.Of(row.SuccessRate, row.Weights, Events(request), weightUp, isReset);
        // Failure is decided first: a success rate of 80 asks for Percent(20), and a hit there
        // gives 0. Only otherwise is a grade drawn by weight, so the weights share out the
        // successes and don't change how often a try fails.
        return chance.Percent(100 - odds.SuccessRate) ? 0 : chance.Weighted(odds.Grades, static grade => grade.weight).resultId;
    }

    /// <summary>Material that raises an effect from one level to another.</summary>
    public List<SimpleItem> Strengthening(int customizeId, int from, int to) =>
        [
            .. m_masters
                .All<CustomizeStrengthenMaster>(customizeId)
                .Select(row => new SimpleItem
                {
                    itemId = row.itemId,
                    rarity = row.rarity,
                    quantity = Enumerable.Range(from, to - from).Sum(level => row.quantity + Extra(row.customizeLevelId, level)),
                }),
        ];

    /// <summary>The last row of an effect's levels stands for the one from which nothing goes on.</summary>
    public int HighestLevel(int customizeId) =>
        m_masters.Find<CustomizeStrengthenMaster>(customizeId) is { } row
            ? m_masters.All<CustomizeStrengthenLevelMaster>(row.customizeLevelId).Max(level => level.customizeLevel)
            : 1;

    /// <summary>
    /// Strengthening adds this to the base quantity for each level from the start up to, but not
    /// including, the target. Going from 1 to 3 with a base of 5 and extras of 0 and 2 costs 5 + 7
    /// = 12. A level without a row adds nothing.
    /// </summary>
    private int Extra(int curve, int level) =>
        m_masters.All<CustomizeStrengthenLevelMaster>(curve).FirstOrDefault(row => row.customizeLevel == level)?.addItemQuantity ?? 0;
}
