using System.Text.Json;

namespace Tavrin.Server.Cups;

/// <summary>The kinds of cups, what they cost and what they give.</summary>
public sealed class CupRules
{
    /// <summary>Entries close this long before the machines start.</summary>
    public const int Closing = 60;

    /// <summary>So long others can enter a new cup, at least.</summary>
    public const int LeastEntry = 240;

    /// <summary>From one round to the next.</summary>
    public const int Pause = 300;

    /// <summary>Cups a guest may be in at once, and cups a day that bring rewards: to guests, and to a host.</summary>
    public const int MostEntries = 3;

    private const int SalePercent = 20;

    private readonly int[] m_points;

    public CupRules(Economy economy)
    {
        Plans =
        [
            .. economy
                .Value("userCups.plans")
                .EnumerateArray()
                .Select(plan => new UserCupPlan
                {
                    planId = plan.GetProperty("planId").GetInt32(),
                    name = plan.GetProperty("name").GetString()!,
                    isAllowOwnerEntry = plan.GetProperty("isAllowOwnerEntry").GetBoolean(),
                    roundMax = plan.GetProperty("roundMax").GetInt32(),
                    capacity = plan.GetProperty("capacity").GetInt32(),
                    entryFeeList = Economy.ReadItems(plan.GetProperty("entryFeeList")),
                    costList = Economy.ReadItems(plan.GetProperty("costList")),
                    revenueList = Economy.ReadItems(plan.GetProperty("revenueList")),
                    rankingRewardList = Rewards(plan.GetProperty("rankingRewardList")),
                    winningPointRewardList = Rewards(plan.GetProperty("winningPointRewardList")),
                }),
        ];
        m_points = [.. economy.Value("userCups.winningPoint").EnumerateArray().Select(points => points.GetInt32())];
        Starts = [.. economy.Value("userCups.startOptionsMinutes").EnumerateArray().Select(minutes => minutes.GetInt32() * 60)];
    }

    public IReadOnlyList<UserCupPlan> Plans { get; }

    /// <summary>Seconds from now at which a new cup may start.</summary>
    public IReadOnlyList<int> Starts { get; }

    /// <summary>As they are offered: every weekend another one is cheaper to hold.</summary>
    public IEnumerable<UserCupPlan> Offers(Calendar calendar, long now)
    {
        Window sale = calendar.Window("weekend", now);
        return Plans.Select((plan, i) => now >= sale.Start && i == sale.Number % Plans.Count ? Reduce(plan, sale.End - now) : plan);
    }

    private static UserCupPlan Reduce(UserCupPlan plan, long secondsLeft)
    {
        UserCupPlan reduced = Json.Read<UserCupPlan>(Json.WriteBytes(plan))!;
        reduced.costList.ForEach(static cost => cost.quantity = cost.quantity * (100 - SalePercent) / 100);
        (reduced.isSale, reduced.saleRemainTimeMinute) = (true, (int)(secondsLeft / 60));
        return reduced;
    }

    public UserCupPlan? Plan(int id) => Plans.FirstOrDefault(plan => plan.planId == id);

    public int Points(int place) => m_points[Math.Clamp(place, 1, m_points.Length) - 1];

    /// <summary>The plan for a cup in which places stayed free.</summary>
    public static UserCupPlan Share(UserCupPlan plan, int entrants)
    {
        UserCupPlan shared = Json.Read<UserCupPlan>(Json.WriteBytes(plan))!;
        foreach (UserCupReward reward in shared.rankingRewardList.Concat(shared.winningPointRewardList))
        {
            reward.rewardList.ForEach(item => item.quantity = item.quantity * entrants / plan.capacity);
            reward.rewardList.RemoveAll(item => item.quantity == 0);
        }
        shared.rankingRewardList.RemoveAll(reward => reward.rangeStart > entrants || reward.rewardList.Count == 0);
        shared.winningPointRewardList.RemoveAll(reward => reward.rewardList.Count == 0);
        return shared;
    }

    private static List<UserCupReward> Rewards(JsonElement rows) =>
        [
            .. rows.EnumerateArray()
                .Select(row => new UserCupReward
                {
                    type = row[0].GetString()!,
                    rangeStart = row[1].GetInt32(),
                    rangeEnd = row[2].GetInt32(),
                    rewardList = Economy.ReadItems(row[3]),
                }),
        ];
}
