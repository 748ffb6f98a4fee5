/*
 * Turns the place ranges into client records once, on construction, and looks prizes up in those
 * same records.
 */
namespace Tavrin.Server;

/// <summary>What a ranking brings, by place.</summary>
public sealed class RankingPrizes(IEnumerable<(int From, int To, List<SimpleItem> Items)> places)
{
    private const int ByPlace = 1;

    /// <summary>As clients list them.</summary>
    public List<RangeRewardItem> Records { get; } =
    [
        .. places.Select(static some => new RangeRewardItem
        {
            type = ByPlace,
            minValue = some.From,
            maxValue = some.To,
            simpleItemList = some.Items,
        }),
    ];

    /// <summary>
    /// Both ends count. Overlapping ranges add up, and a place outside them gives an empty list.
    /// </summary>
    public List<SimpleItem> For(int place) =>
        [.. Records.Where(some => some.minValue <= place && place <= some.maxValue).SelectMany(static some => some.simpleItemList)];
}
