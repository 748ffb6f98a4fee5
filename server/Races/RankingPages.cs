using Tavrin.Protocol.Definitions;

namespace Tavrin.Server.Races;

/// <summary>The part of a ranking that a screen asks for: from the top, or around the player.</summary>
public static class RankingPages
{
    private const int PageLength = 20;

    /// <param name="own">The player's place from 0; below 0 when not ranked.</param>
    public static (List<TLine> Top, List<TLine> Near) Of<TLine>(List<TLine> lines, int own, IReadOnlyList<RankingSearch> searches)
    {
        List<TLine> top = [], near = [];
        foreach (var search in searches)
        {
            var page = Math.Clamp(search.page, 0, Season.RANKING_SEARCH_MAX_PAGE);
            if (search.type == Season.RANKING_SEARCH_TYPE_TOP_RANKING)
            {
                top.AddRange(lines.Skip(page * PageLength).Take(PageLength));
            }
            else if (own >= 0)
            {
                // The first load has the player in its middle; further pages follow above and below it.
                var first = Math.Max(0, own - PageLength / 2);
                var from = search.direction switch
                {
                    Season.RANKING_SEARCH_DIRECTION_UPPER => first - page * PageLength,
                    Season.RANKING_SEARCH_DIRECTION_LOWER => first + page * PageLength,
                    _ => first,
                };
                near.AddRange(lines.Skip(Math.Max(0, from)).Take(Math.Min(PageLength, from + PageLength)));
            }
        }
        return (top, near);
    }
}
