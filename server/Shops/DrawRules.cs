using Tavrin.Server.Races;

namespace Tavrin.Server.Shops;

/// <summary>One way to draw in a campaign: its price, how many come and with which odds. Odds are (rarity, weight).</summary>
public sealed record DrawOption(
    int Id, int Count, int Limit, int LimitType, int BeforeDiscount, string PopTextId, SimpleItem Price, string Image, List<SimpleItem> Bonus, int Step,
    List<(int Stars, int Weight)> Odds, List<(int Stars, int Weight)> LastOdds);

public sealed record DrawCampaign(int Id, int OrderId, int Type, int Strength, bool HasSteps, string Name, List<int> Only, List<DrawOption> Options)
{
    /// <summary>Steps open anew every fortnight; a free draw comes back every day.</summary>
    public Window Window(Request request) => request.Calendar.Window(HasSteps ? "fortnight" : "day", request.Now);
}

/// <summary>What can be drawn and how likely it is. All of it is shown to the player.</summary>
public sealed class DrawRules
{
    /// <summary>The campaign in which this week's two packages take half of their rarity.</summary>
    const int WithPickup = 1001;

    readonly Dictionary<int, int> _opensAfter;
    readonly Dictionary<int, List<(int Rarity, int Weight)>> _pool;
    readonly Dictionary<int, List<int>> _packages;
    readonly List<List<int>> _pickups;

    public DrawRules(Economy economy)
    {
        Campaigns = [.. economy.Value("draws.campaigns").EnumerateArray().Select(campaign => new DrawCampaign(
            campaign.GetProperty("campaignId").GetInt32(),
            campaign.TryGetProperty("orderId", out var order) ? order.GetInt32() : 0,
            campaign.GetProperty("lotteryType").GetInt32(),
            campaign.GetProperty("lotteryStrength").GetInt32(),
            campaign.TryGetProperty("stepType", out _),
            campaign.GetProperty("name").GetString()!,
            campaign.TryGetProperty("only", out var only) ? [.. only.EnumerateArray().Select(id => id.GetInt32())] : [],
            [.. Economy.Rows(campaign.GetProperty("exec")).Select(row => new DrawOption(
                row.Int("campaignInfoId"), row.Int("execCount"), row.Int("originalExecLimit"), row.Int("execLimitType"), row.Int("beforeDiscount"), row.Text("popTextId"),
                row.OneItem("consumeItem"), row.Text("buttonImage"), row.Items("bonusItemList"), row.Int("stepNumber"), Pairs(row["odds"]), Pairs(row["lastItemOdds"])))]))];
        _opensAfter = economy.Value("draws.pool.opensAfterMap").EnumerateObject().ToDictionary(row => int.Parse(row.Name), row => row.Value.GetInt32());
        _pool = economy.Value("draws.pool.weights").EnumerateObject().ToDictionary(stars => int.Parse(stars.Name),
            stars => stars.Value.EnumerateObject().Select(row => (int.Parse(row.Name), row.Value.GetInt32())).ToList());
        _packages = economy.Rows("draws.packages").ToDictionary(row => row.Int("baseRarity"), row => row["packageIds"].EnumerateArray().Select(id => id.GetInt32()).ToList());
        _pickups = [.. economy.Value("draws.pickupByWeek").EnumerateArray().Select(week => week.EnumerateArray().Select(id => id.GetInt32()).ToList())];
    }

    public List<DrawCampaign> Campaigns { get; }

    /// <summary>Packages of a base rarity.</summary>
    public IReadOnlyList<int> Packages(int baseRarity) => _packages.GetValueOrDefault(baseRarity, []);

    /// <summary>This week's featured packages.</summary>
    public List<int> Pickup(Request request) => Pickup(request.Calendar.Window("week", request.Now));

    public List<int> Pickup(Window week) => _pickups[(int)(week.Number % _pickups.Count)];

    /// <summary>For each drawn rarity, how likely its part is one of a base rarity.</summary>
    public IEnumerable<(int Stars, IReadOnlyList<(int Rarity, int Weight)> Weights)> Pool => _pool.OrderBy(stars => stars.Key).Select(stars => (stars.Key, (IReadOnlyList<(int, int)>)stars.Value));

    /// <summary>The map that has to be cleared before parts of a base rarity come.</summary>
    public int OpensAfter(int baseRarity) => _opensAfter.GetValueOrDefault(baseRarity);

    /// <summary>Parts of the higher base rarities come with the maps.</summary>
    public bool IsOpen(int baseRarity, int clearedMap) => clearedMap >= OpensAfter(baseRarity);

    public List<SimpleItem> Draw(Request request, DrawCampaign campaign, DrawOption option, Chance chance)
    {
        int clearedMap = request.Service<WorldProgress>().HighestClearedMap;
        List<int> pickup = campaign.Id == WithPickup ? Pickup(request) : [];
        return
        [
            .. Enumerable.Range(1, option.Count).Select(number =>
            {
                int stars = chance.Weighted(number == option.Count && option.LastOdds.Count > 0 ? option.LastOdds : option.Odds, odds => odds.Weight).Stars;
                return new SimpleItem { itemId = campaign.Only.Count > 0 ? chance.Pick(campaign.Only) : Package(stars, clearedMap, pickup, chance), quantity = 1, rarity = stars };
            }),
        ];
    }

    int Package(int stars, int clearedMap, List<int> pickup, Chance chance)
    {
        int rarity = chance.Weighted(_pool[stars], row => row.Weight).Rarity;
        while (rarity > 1 && !IsOpen(rarity, clearedMap))
        {
            rarity--;
        }
        List<int> featured = [.. pickup.Where(_packages[rarity].Contains)];
        return featured.Count > 0 && chance.Percent(50) ? chance.Pick(featured) : chance.Pick(_packages[rarity]);
    }

    static List<(int, int)> Pairs(System.Text.Json.JsonElement odds)
        => odds.ValueKind == System.Text.Json.JsonValueKind.Array ? [.. odds.EnumerateArray().Select(row => (row[0].GetInt32(), row[1].GetInt32()))] : [];
}
