using System.Text.Json;
using Tavrin.Server.Races;

namespace Tavrin.Server.Shops;

/// <summary>One way to draw in a campaign: its price, how many come and with which odds. Odds are (rarity, weight).</summary>
public sealed record DrawOption(
    int Id,
    int Count,
    int Limit,
    int LimitType,
    int BeforeDiscount,
    string PopType,
    string PopTextId,
    SimpleItem Price,
    string Image,
    List<SimpleItem> Bonus,
    int Step,
    List<(int Stars, int Weight)> Odds,
    List<(int Stars, int Weight)> LastOdds
);

/// <param name="IsForNewcomers">Open for a racer's first days only, and each draw once.</param>
public sealed record DrawCampaign(
    int Id,
    int OrderId,
    int Type,
    int Strength,
    bool HasSteps,
    bool IsForNewcomers,
    List<int> Only,
    List<DrawOption> Options
)
{
    private const long Newcomer = 3 * 86400;

    public static long NewcomerUntil(PlayerDocument player) => player.Since + Newcomer;

    public bool IsFor(Request request) => !IsForNewcomers || request.Now < NewcomerUntil(request.Player);

    /// <summary>Steps open anew every fortnight; a free draw comes back every day.</summary>
    public string Period(Request request) =>
        IsForNewcomers ? Counters.Ever : request.Calendar.Window(HasSteps ? "fortnight" : "day", request.Now).Period;

    /// <summary>How long the same parts are featured.</summary>
    public Window Shown(Calendar calendar, long now) => calendar.Window(HasSteps ? "fortnight" : "week", now);
}

/// <summary>What can be drawn and how likely it is. The player is shown the same numbers that draw.</summary>
public sealed class DrawRules
{
    /// <summary>Featured parts are pictured with so many stars.</summary>
    public const int FeaturedStars = 5;

    /// <summary>Of a row with featured packages, so much goes to them.</summary>
    private const double FeaturedShare = 0.5;

    private readonly Dictionary<int, int> m_opens_after;
    private readonly Dictionary<int, List<(int Rarity, int Weight)>> m_pool;
    private readonly Dictionary<int, List<int>> m_packages;
    private readonly List<List<int>> m_pickups;

    public DrawRules(Economy economy)
    {
        Campaigns =
        [
            .. economy
                .Value("draws.campaigns")
                .EnumerateArray()
                .Select(campaign => new DrawCampaign(
                    campaign.GetProperty("campaignId").GetInt32(),
                    campaign.TryGetProperty("orderId", out JsonElement order) ? order.GetInt32() : 0,
                    campaign.GetProperty("lotteryType").GetInt32(),
                    campaign.GetProperty("lotteryStrength").GetInt32(),
                    campaign.TryGetProperty("stepType", out _),
                    campaign.TryGetProperty("newcomers", out _),
                    campaign.TryGetProperty("only", out JsonElement only) ? [.. only.EnumerateArray().Select(id => id.GetInt32())] : [],
                    [
                        .. Economy
                            .Rows(campaign.GetProperty("exec"))
                            .Select(row => new DrawOption(
                                row.Int("campaignInfoId"),
                                row.Int("execCount"),
                                row.Int("originalExecLimit"),
                                row.Int("execLimitType"),
                                row.Int("beforeDiscount"),
                                row.Text("popType"),
                                row.Text("popTextId"),
                                row.OneItem("consumeItem"),
                                row.Text("buttonImage"),
                                row.Items("bonusItemList"),
                                row.Int("stepNumber"),
                                Pairs(row["odds"]),
                                Pairs(row["lastItemOdds"])
                            )),
                    ]
                )),
        ];
        m_opens_after = economy
            .Value("draws.pool.opensAfterMap")
            .EnumerateObject()
            .ToDictionary(row => int.Parse(row.Name), row => row.Value.GetInt32());
        m_pool = economy
            .Value("draws.pool.weights")
            .EnumerateObject()
            .ToDictionary(
                stars => int.Parse(stars.Name),
                stars => stars.Value.EnumerateObject().Select(row => (int.Parse(row.Name), row.Value.GetInt32())).ToList()
            );
        m_packages = economy
            .Rows("draws.packages")
            .ToDictionary(row => row.Int("baseRarity"), row => row["packageIds"].EnumerateArray().Select(id => id.GetInt32()).ToList());
        m_pickups =
        [
            .. economy
                .Value("draws.pickupByWeek")
                .EnumerateArray()
                .Select(week => week.EnumerateArray().Select(id => id.GetInt32()).ToList()),
        ];
    }

    public List<DrawCampaign> Campaigns { get; }

    /// <summary>Packages of a base rarity.</summary>
    public IReadOnlyList<int> Packages(int baseRarity) => m_packages.GetValueOrDefault(baseRarity, []);

    /// <summary>
    /// What a campaign features in a window. A package of a row that isn't open yet gives its place to one of the highest open
    /// row, so that everything featured can be drawn.
    /// </summary>
    public List<int> Featured(DrawCampaign campaign, Window shown, int clearedMap)
    {
        if (campaign.Strength == 0 || campaign.Only.Count > 0)
            return [];
        List<int> wanted = m_pickups[(int)(shown.Number % m_pickups.Count)],
            top = m_packages[m_packages.Keys.Where(row => IsOpen(row, clearedMap)).Max()];
        return
        [
            .. wanted
                .Select(
                    (package, i) =>
                        m_packages.Any(row => IsOpen(row.Key, clearedMap) && row.Value.Contains(package))
                            ? package
                            : top[(int)((shown.Number * wanted.Count + i) % top.Count)]
                )
                .Distinct(),
        ];
    }

    /// <summary>How likely one draw gives a package, in parts of 1.</summary>
    /// <param name="stars">Only with so many; 0 = whatever its rarity.</param>
    public Dictionary<int, double> Chances(
        DrawCampaign campaign,
        List<(int Stars, int Weight)> odds,
        List<int> featured,
        int clearedMap,
        int stars = 0
    )
    {
        double all = odds.Sum(row => row.Weight);
        IEnumerable<(int Package, double Chance)> ways =
            campaign.Only.Count > 0
                ? campaign.Only.Select(package => (package, 1.0 / campaign.Only.Count))
                : odds.Where(drawn => stars == 0 || drawn.Stars == stars)
                    .SelectMany(drawn =>
                        Rows(drawn.Stars, clearedMap)
                            .SelectMany(row =>
                                m_packages[row.Rarity]
                                    .Select(package => (package, drawn.Weight / all * row.Share * ShareOf(package, row.Rarity, featured)))
                            )
                    );
        return ways.GroupBy(way => way.Package).ToDictionary(part => part.Key, part => part.Sum(way => way.Chance));
    }

    /// <summary>The next map that brings more parts, if there is one.</summary>
    public int? OpensNext(int clearedMap) =>
        m_opens_after.Values.Where(map => map > clearedMap).Order().Select(map => (int?)map).FirstOrDefault();

    /// <summary>Parts of the higher base rarities come with the maps.</summary>
    public bool IsOpen(int baseRarity, int clearedMap) => clearedMap >= m_opens_after.GetValueOrDefault(baseRarity);

    public List<SimpleItem> Draw(Request request, DrawCampaign campaign, DrawOption option, Chance chance)
    {
        int clearedMap = request.Service<WorldProgress>().HighestClearedMap;
        List<int> featured = Featured(campaign, campaign.Shown(request.Calendar, request.Now), clearedMap);
        return
        [
            .. Enumerable
                .Range(1, option.Count)
                .Select(number =>
                {
                    int stars = chance
                        .Weighted(number == option.Count && option.LastOdds.Count > 0 ? option.LastOdds : option.Odds, odds => odds.Weight)
                        .Stars;
                    return new SimpleItem
                    {
                        itemId = campaign.Only.Count > 0 ? chance.Pick(campaign.Only) : Package(stars, clearedMap, featured, chance),
                        quantity = 1,
                        rarity = stars,
                    };
                }),
        ];
    }

    private int Package(int stars, int clearedMap, List<int> featured, Chance chance)
    {
        int rarity = chance.Weighted(Rows(stars, clearedMap), row => row.Share).Rarity;
        return chance.Weighted(m_packages[rarity], package => ShareOf(package, rarity, featured));
    }

    /// <summary>From which rows a part of so many stars comes. A row that isn't open yet leaves its share to the highest open one
    /// below.</summary>
    private List<(int Rarity, double Share)> Rows(int stars, int clearedMap)
    {
        double all = m_pool[stars].Sum(row => row.Weight);
        return
        [
            .. m_pool[stars]
                .GroupBy(
                    row => Enumerable.Range(1, row.Rarity).Last(rarity => rarity == 1 || IsOpen(rarity, clearedMap)),
                    (rarity, rows) => (rarity, rows.Sum(row => row.Weight) / all)
                ),
        ];
    }

    /// <summary>A package's share of its row.</summary>
    private double ShareOf(int package, int rarity, List<int> featured)
    {
        List<int> row = m_packages[rarity];
        int count = featured.Count(row.Contains);
        double even = (count == 0 ? 1 : 1 - FeaturedShare) / row.Count;
        return featured.Contains(package) ? even + FeaturedShare / count : even;
    }

    private static List<(int, int)> Pairs(System.Text.Json.JsonElement odds) =>
        odds.ValueKind == System.Text.Json.JsonValueKind.Array
            ? [.. odds.EnumerateArray().Select(row => (row[0].GetInt32(), row[1].GetInt32()))]
            : [];
}
