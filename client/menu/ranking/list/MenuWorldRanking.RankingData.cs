using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The pages that have come so far.
public sealed partial class MenuWorldRanking
{
    /// <summary>Where a page lies, seen from those that are there; the numbers are the server's.</summary>
    public enum Direction
    {
        First,
        Upper,
        Lower,
    }

    /// <summary>One line, whether it was earned by a time or by points, by a racer or a team.</summary>
    /// <param name="Ranking">What the row's plate shows.</param>
    public sealed record Row(int Rank, string ProfileId, object Ranking)
    {
        public static Row Of(TimeAttackRank line) => new(line.rank, line.profileId, line);

        public static Row Of(SeasonClassRanking line) => new(line.rank, line.profileId, line);

        public static Row Of(PvpRank line) => new(line.rank, line.profileId, line);

        public static Row Of(TeamBattleHijackPeriodRanking line) => new(line.rank, ProfileId: "", line);
    }

    /// <summary>The rows of one tab.</summary>
    public sealed class RankingDataList : List<Row>
    {
        /// <summary>There is nothing above the first row.</summary>
        public bool IsExeistTopRanker() => Count == 0 || this[0].Rank < 2;

        public List<string> GetProfileIdList() => ConvertAll(static row => row.ProfileId);
    }

    /// <summary>Both tabs of one ranking, and the pages to ask for next.</summary>
    public sealed class RankingData
    {
        private const int LAST_PAGE = 2;

        public RankingDataList? RankingListTop { get; private set; }
        public RankingDataList? RankingListPeripheral { get; private set; }
        public int RequestedPageTop { get; private set; }
        public int RequestedPageUpper { get; private set; } = 1;
        public int RequestedPageLower { get; private set; } = 1;

        public RankingDataList? GetRankList(ScrollTabType tab) =>
            tab switch
            {
                ScrollTabType.Top => RankingListTop,
                ScrollTabType.Peripheral => RankingListPeripheral,
                _ => null,
            };

        public void UpdateRankingList(ScrollTabType tab, Direction direction, IEnumerable<Row> add_ranking_list)
        {
            RankingDataList rows = tab == ScrollTabType.Top ? RankingListTop ??= [] : RankingListPeripheral ??= [];
            rows.InsertRange(direction == Direction.Upper ? 0 : rows.Count, add_ranking_list);
            if (tab == ScrollTabType.Top)
                RequestedPageTop++;
            else if (direction == Direction.Upper)
                RequestedPageUpper++;
            else if (direction == Direction.Lower)
                RequestedPageLower++;
        }

        /// <summary>The page that a list scrolled to <paramref name="position"/> (1 = top) is about to need.</summary>
        public (Direction direction, int page)? NextPage(ScrollTabType tab, float position)
        {
            if (GetRankList(tab) is not { Count: > 0 } rows)
                return null;
            float row = 1f / rows.Count;
            if (tab == ScrollTabType.Top)
                return position <= row && RequestedPageTop <= LAST_PAGE ? (Direction.First, RequestedPageTop) : null;
            if (position < row)
                return RequestedPageLower <= LAST_PAGE ? (Direction.Lower, RequestedPageLower) : null;
            return position > 1 - row && RequestedPageUpper <= LAST_PAGE && !rows.IsExeistTopRanker()
                ? (Direction.Upper, RequestedPageUpper)
                : null;
        }
    }
}
