/*
 * Adds up the answers to several confirmations into one result that can be shown as a whole. The
 * constructor and later calls all go through Marge, which joins lists, sums points and keeps the
 * outer ends of values that have a before and an after. Answers must be merged in the order in
 * which the races were paid, because old values come from the first and new ones from the last.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuRaceSelectManager
{
    /// <summary>What the races of one road have paid, put together from several answers.</summary>
    public sealed class RaceConfirmedResult
    {
        /// <summary>
        /// Also marks whether anything has been merged: it is null until the first complete answer.
        /// </summary>
        public List<RaceEntry>? RaceEntryList { get; set; }
        public List<RaceResult>? RaceResultList { get; set; }
        public AddLevelUpPointInfo? AddExpPointInfo { get; set; }
        public AddLevelUpPointInfo? AddRacerPointInfo { get; set; }
        public AddLevelUpPointInfo? AddSeasonPointInfo { get; set; }
        public List<SimpleItem>? AddResultRewardList { get; set; }
        public List<SimpleItem>? AddUgcChallengeItemList { get; set; }
        public int AddRacerPointJoin { get; set; }
        public int AddRacerPointCompletion { get; set; }
        public int AddRacerPointMaxContinuousPrizeCount { get; set; }
        /// <summary>
        /// Taken from the first answer only, while the value after it is replaced by each later
        /// one, so the pair spans all the races.
        /// </summary>
        public int BeforeMaxContinuousPrizeCount { get; set; }
        public int AfterMaxContinuousPrizeCount { get; set; }

        public RaceConfirmedResult(List<RaceEntry>? entry_list, ApiTavrinResponseRaceConfirmed? response) => Marge(entry_list, response);

        public void Marge(List<RaceEntry>? entry_list, ApiTavrinResponseRaceConfirmed? response)
        {
            // If either part is missing nothing changes, so the next complete answer still counts
            // as the first.
            if (entry_list is null || response is null)
                return;
            // Must stand before the join below, which makes the list non-null and would hide that
            // this is the first answer.
            if (RaceEntryList is null)
                BeforeMaxContinuousPrizeCount = response.beforeMaxContinuousPrizeCount;
            RaceEntryList = Join(RaceEntryList, entry_list);
            RaceResultList = Join(RaceResultList, response.raceResultList);
            AddResultRewardList = Join(AddResultRewardList, response.addItemList);
            AddUgcChallengeItemList = Join(AddUgcChallengeItemList, response.addUgcChallengeItemList);
            // With 30 points and then 20, the sum is 50, the old level is that of the first answer
            // and the new level that of the second. Three level steps and then two become four, as
            // the last of the three is dropped. If just one side has info it is taken unchanged.
            AddRacerPointInfo = Add(AddRacerPointInfo, response.addRacerPointInfo);
            AddSeasonPointInfo = Add(AddSeasonPointInfo, response.addSeasonPointInfo);
            AddExpPointInfo = Add(AddExpPointInfo, response.addExpPointInfo);
            AddRacerPointJoin += response.addRacerPointJoin;
            AddRacerPointCompletion += response.addRacerPointCompletion;
            AddRacerPointMaxContinuousPrizeCount += response.addRacerPointMaxContinuousPrizeCount;
            AfterMaxContinuousPrizeCount = response.afterMaxContinuousPrizeCount;
        }

        /// <summary>
        /// Builds a new list each time, so the lists in the answers aren't altered. Two nulls give
        /// an empty list, not null.
        /// </summary>
        private static List<T> Join<T>(List<T>? known, List<T>? more) => [.. known ?? [], .. more ?? []];

        /// <summary>From the old level of the first to the new one of the last. The last step of the first is where the second
        /// begins.</summary>
        private static AddLevelUpPointInfo? Add(AddLevelUpPointInfo? known, AddLevelUpPointInfo? more) =>
            known is null || more is null
                ? known ?? more
                : new AddLevelUpPointInfo
                {
                    addPoint = known.addPoint + more.addPoint,
                    level = more.level,
                    totalPoint = more.totalPoint,
                    isExistNextLevel = more.isExistNextLevel,
                    oldLevel = known.oldLevel,
                    oldTotalPoint = known.oldTotalPoint,
                    levelUpList = [.. (known.levelUpList ?? []).SkipLast(1), .. more.levelUpList ?? []],
                };
    }
}
