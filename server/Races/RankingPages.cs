using Tavrin.Protocol.Definitions;

namespace Tavrin.Server.Races;

/// <summary>The part of a ranking that a screen asks for: from the top, or around the player.</summary>
public static class RankingPages
{
    private const int PageLength = 20;

    /// <param name="lines">Gives some lines behind a place.</param>
    /// <param name="linesNear">The same near the player.</param>
    /// <param name="own">The player's place from 0; below 0 when not ranked.</param>
    public static (List<TLine> Top, List<TLine> Near) Of<TLine>(
        Func<int, int, IEnumerable<TLine>> lines,
        Func<int, int, IEnumerable<TLine>> linesNear,
        int own,
        IReadOnlyList<RankingSearch> searches
    )
    {
        List<TLine> top = [],
            near = [];
        foreach (RankingSearch search in searches)
        {
            int page = Math.Clamp(search.page, 0, Season.RANKING_SEARCH_MAX_PAGE);
            if (search.type == Season.RANKING_SEARCH_TYPE_TOP_RANKING)
            {
                top.AddRange(lines(page * PageLength, PageLength));
            }
            else if (own >= 0)
            {
                // The first load has the player in its middle; further pages follow above and below it.
                int first = Math.Max(0, own - PageLength / 2);
                int from = search.direction switch
                {
                    Season.RANKING_SEARCH_DIRECTION_UPPER => first - page * PageLength,
                    Season.RANKING_SEARCH_DIRECTION_LOWER => first + page * PageLength,
                    _ => first,
                };
                if (from > -PageLength)
                    near.AddRange(linesNear(Math.Max(0, from), Math.Min(PageLength, from + PageLength)));
            }
        }
        return (top, near);
    }
}
