/*
 * Requests the season cup's data and keeps it on the manager, sets the reminder of the next race,
 * and opens the dialog for a new best time. Most requests go through AskWhether: the answer is
 * stored in a property or field first, and then the caller hears true. The season's info and race
 * list are cleared when their request fails, while rankings and rewards keep their last answer.
 * The best time is compared with one in the local data, which is updated when the dialog opens.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The season cup: where the player stands, what has been run, who is fastest.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>Details of a race may be those of an earlier season: they go.</summary>
    public void RequestSeasonInfo(Action<bool>? on_received) =>
        AskWhether(
            Api.SeasonInfo,
            new(),
            on_received,
            answer =>
            {
                (SeasonInfo, HintsTipsUrl, RaceDetailInfo) = (answer, answer.hintsTipsUrl, null);
                // A kept answer doesn't name them again, and this road may lead elsewhere.
                if (answer.requiredConfirmSeasonIdList.Count > 0)
                    HTTPQueue.DiscardCache<ApiTavrinResponseSeasonInfo>();
            },
            () => SeasonInfo = null
        );

    /// <summary>
    /// The answer goes straight to the caller and isn't kept on the manager.
    /// </summary>
    public void RequestSeasonResult(int season_no, Action<ApiTavrinResponseSeasonResult?>? on_received) =>
        AskFor(Api.SeasonResult, new() { seasonId = season_no }, on_received, static answer => answer);

    /// <summary>
    /// The list is stored and the reminder set from that same list before the caller hears true. On
    /// failure the list is cleared, so null means it has to be asked for again.
    /// </summary>
    public void RequestSeasonRaceList(Action<bool>? on_received) =>
        AskWhether(
            Api.SeasonRaceList,
            new(),
            on_received,
            answer => RemindOfNextRace(SeasonRaceList = answer.raceList),
            () => SeasonRaceList = null
        );

    /// <summary>A machine stays entered, so each look at the cup brings the reminder of its next race.</summary>
    private static void RemindOfNextRace(List<SeasonRace> seasons)
    {
        // Takes the first entered race in the order of the list, without comparing start times, so
        // the reminder is the nearest race only if the list is in order of time. Without an
        // entered race, the reminders aren't touched.
        if (
            seasons
                .SelectMany(static season => season.raceScheduleList)
                .FirstOrDefault(static race => race.status == Definitions.Season.RACE_SCHEDULE_ENTRY) is
            { } next
        )
        {
            Notification reminders = DataAsset.Get<Notification>();
            // The start is registered first, and the call after it then applies the reminders.
            reminders.RegisterRace(next.startAt);
            reminders.ApplyLocalNotification();
        }
    }

    /// <summary>
    /// Asks for a single page of one ranking. A new answer replaces the one before, so pages aren't
    /// gathered here, and a failure leaves the last page in place.
    /// </summary>
    public void RequestSeasonNationalRankingList(int ranking_type, int ranking_direction, int page, Action<bool>? on_received) =>
        AskWhether(
            Api.SeasonNationalRankingList,
            new()
            {
                searchList =
                [
                    new RankingSearch
                    {
                        type = ranking_type,
                        direction = ranking_direction,
                        page = page,
                    },
                ],
            },
            on_received,
            answer => SeasonNationalRankingList = answer
        );

    /// <summary>
    /// Works like the national ranking but is kept in a field of its own, so that loading one
    /// doesn't overwrite the other.
    /// </summary>
    public void RequestSeasonClassRankingList(int ranking_type, int ranking_direction, int page, Action<bool>? on_received) =>
        AskWhether(
            Api.SeasonClassRankingList,
            new()
            {
                searchList =
                [
                    new RankingSearch
                    {
                        type = ranking_type,
                        direction = ranking_direction,
                        page = page,
                    },
                ],
            },
            on_received,
            answer => SeasonClassRankingList = answer
        );

    /// <summary>
    /// Nothing is cleared on failure: rewards loaded earlier stay readable although the caller
    /// hears false.
    /// </summary>
    public void RequestSeasonNationarlRewardList(Action<bool>? on_received) =>
        AskWhether(Api.SeasonNationalRankingRewardList, new(), on_received, answer => SeasonNationalRankingRewardList = answer);

    public void RequestSeasonPartTrendRankingList(Action<bool>? on_received) =>
        AskWhether(Api.SeasonPartsTrendRankingList, new(), on_received, answer => SeasonPartsTrendRankingList = answer);

    /// <summary>Celebrates a time of this season that is better than the last one celebrated. Calls back when there is nothing left to
    /// see.</summary>
    /// <param name="course_record">Everybody's best time, before or after these races.</param>
    public static void OpenSceneSeasonCupBestScoreDialog(List<SeasonRace>? history_list, int course_record, Action? on_finished)
    {
        // A missing list and null entries in it are both accepted. Seasons under other tabs are
        // left out, so an old time can't count as this season's best.
        List<SeasonRace> current = [.. (history_list ?? []).Where(static season => season?.tab == Season.RACE_LIST_TAB_CURRENT_SEASON)];
        // Races without a time hold 0 or less and would win the minimum, so they are filtered out
        // first. If none is left, int.MaxValue stands for no time, and Min doesn't throw on an
        // empty sequence.
        int best = current
            .SelectMany(static season => season.raceScheduleList)
            .Where(static race => race.time > 0)
            .Select(static race => race.time)
            .DefaultIfEmpty(int.MaxValue)
            .Min();
        // The stored time counts only if it belongs to the last of the current seasons. Otherwise
        // the player has no known best, and any time run is better.
        int known =
            LocalData.GetInstance() is { } kept && current.Count > 0 && kept.SeasonNo == current[^1].seasonDisplayNumber
                ? kept.SeasonBestTime
                : int.MaxValue;
        // With a known time of 61000, a best of 61000 is passed over and 60500 is celebrated. No
        // time at all is int.MaxValue, which is never below the known one, so that case ends here
        // too. The callback still runs, because the caller waits for it to go on.
        if (SceneStock.GetActiveSceneObject() is not { } scene || best >= known)
        {
            on_finished?.Invoke();
            return;
        }
        // An equal time counts as a course record, since course_record may already contain this
        // very race. on_finished is handed to the dialog and isn't called here.
        scene.OpenScene(
            SceneID.RaceResultNewRecordDialog,
            new RaceResultNewRecordDialog.SceneArgs
            {
                NewRecordType =
                    best <= course_record
                        ? RaceResultNewRecordDialog.NewRecordType.CourseRecord
                        : RaceResultNewRecordDialog.NewRecordType.MyBestRecord,
                IsOfSeason = true,
                OnFinished = on_finished,
            }
        );
        // Once stored, the same time is no longer below the known one, so it isn't celebrated
        // again while the stored season number matches. The early return above leaves the stored
        // time alone.
        LocalData.Change(settings => settings.SeasonBestTime = best);
    }
}
