/*
 * Carries what the season summary shows; the defaults are zeros, empty lists and no point info.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceSeasonResultHUD
{
    public sealed class SceneArgs
    {
        public List<RaceResult> ResultList = [];
        public AddLevelUpPointInfo? ExpInfo,
            RacerPointInfo,
            SeasonPointInfo;
        public List<SimpleItem> ResultRewardList = [];

        /// <summary>Picture of the player's class.</summary>
        public string RankText = "";
        /// <summary>
        /// Added to the points for places to give the total on screen.
        /// </summary>
        public int RacerPointJoin,
            RacerPointCompletion,
            RacerPointMaxContinuousPrizeCount;
        /// <summary>
        /// Counts below 2 are not told as a streak.
        /// </summary>
        public int BeforeMaxContinuousPrizeCount,
            AfterMaxContinuousPrizeCount;
    }
}
