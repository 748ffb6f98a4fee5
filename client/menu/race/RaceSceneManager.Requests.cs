/*
 * Fetches the outcome of a race from the server and merges it into the rows the result screen
 * already holds. RequestResult picks a request by the race's category, Ask or the cup manager
 * sends it, and the answer passes through a Take overload to Receive, which updates the rows.
 * m_result_state steers this: it leaves None before a request goes out and returns there after
 * some failures met while the race is still watched, so that a later call asks again.
 * PrepareResult has to run first, because Take and Receive write into the screen arguments it
 * creates. After a team battle, SaveBattleTime works from the stored answer and lets the player
 * choose which time counts.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Asks the server for the result: once, also when the race is watched again.</summary>
public sealed partial class RaceSceneManager
{
    /// <summary>
    /// RequestResult acts in None alone. A failure that goes back to None therefore allows another
    /// try, while Failed and TooLate keep it from asking again.
    /// </summary>
    private enum ResultState
    {
        None,
        Requested,
        Received,

        /// <summary>There is no result to show: the race ends early.</summary>
        Failed,

        /// <summary>The round of the team battle was over before the race was.</summary>
        TooLate,
    }

    /// <summary>Seconds after the end of a phase in which the server still takes a time.</summary>
    private const int PERIOD_OFFSET = 120;

    /// <summary>
    /// Starts as None because that is the enum's first member and so its default value; reordering
    /// the members would start a new scene in another state.
    /// </summary>
    private ResultState m_result_state;
    /// <summary>
    /// Stays null when the answer brings no machines. The two team answers don't set it either, so
    /// Receive then passes null on and the rows go by time.
    /// </summary>
    private List<RaceResultMachine>? m_race_result_machine_list;
    private List<SimpleItem> m_reward_list = [];
    /// <summary>
    /// Filled first from the scene's arguments by PrepareResult, then replaced by what an answer
    /// brings, even if that is null.
    /// </summary>
    private List<NpcMessage>? m_message_list;
    /// <summary>
    /// Stored whole because SaveBattleTime still needs its two times, machine names and ranking
    /// after Receive has run.
    /// </summary>
    private ApiTavrinResponseRaceTeamBattleHijackResultInfo? m_battle_result;

    /// <summary>With the question the server takes these races for seen: it waits for their end, and who closes the game before is told of
    /// them at the next start.</summary>
    private bool IsSeenWithResult => m_args.RaceEntryData?.raceCategory is RaceCategory.FRIEND or RaceCategory.TEAM_COURSE;

    /// <summary>
    /// May be called repeatedly: once a request is out or settled, the first check returns. The
    /// state is set before anything is sent, since a callback that ran at once would otherwise have
    /// its own state overwritten.
    /// </summary>
    private void RequestResult()
    {
        if (m_result_state != ResultState.None)
            return;
        m_result_state = ResultState.Requested;
        // Without an entry id there is nothing to ask for, so the rows are settled from the race's
        // own times. Past this point RaceEntryData is set, which the error listener in Ask relies
        // on.
        if (IsTutorial || m_args.RaceEntryData is not { raceEntryId: not 0 } entry)
        {
            Receive();
            return;
        }
        long id = entry.raceEntryId;
        int category = entry.raceCategory;
        if (
            category is RaceCategory.FRIEND or RaceCategory.TEAM_COURSE or RaceCategory.TEAM_BATTLE_HIJACK
            && m_args.RewardDialogType != SceneArgs.DialogType.NO_DIALOG
        )
            OpenResult.RememberRaces(entry); // now the server takes it for seen: until it is shown, and in a battle a time is chosen
        switch (category)
        {
            case RaceCategory.USER_CUP:
                // Both casts give null when the race wasn't reached from a cup through the race
                // selection; the shared instance is used then.
                MenuUserCupManager cups =
                    (m_args.TransitionParam as MenuRaceSelectManager)?.PrevManager as MenuUserCupManager
                    ?? MenuUserCupManager.GetInstance();
                cups.SceneObject = m_scene_object;
                cups.RequestRaceUserCupResultInfo(id, force_back_error: true, answer =>
                {
                    if (this == null)
                        return;
                    if (answer is null)
                    {
                        // This callback gets no call object, unlike the listeners in Ask, so the
                        // failure is read from the scene's current connection. Only a network
                        // failure during the race leaves the question open for a later
                        // RequestResult.
                        if (m_scene_object.HTTPConnection is { IsUnawaited: true, IsNetworkError: true })
                            m_result_state = ResultState.None; // as with the others
                        else
                            Receive(); // the race's own times count
                        return;
                    }
                    if (cups.UserCupEnterHome.IsUnconfirmedRound())
                        OpenResult.Begin("TEXT_ID_UI_RACE_LEFT", OpenResult.PlaceIn(m_record.name, answer.myPosition)); // until it is shown
                    Take(answer.resultMessageList, answer.addItemList, answer.raceResultAdviceHintsTipsUrlList, answer.raceResultInfoList);
                });
                break;
            case RaceCategory.TEAM_COURSE:
                Ask(Api.RaceTeamCourseResultInfo, new() { raceEntryId = id, raceCategoryId = category }, Take);
                break;
            case RaceCategory.TEAM_BATTLE_HIJACK:
                // The answer's type selects the Take overload that also stores it for
                // SaveBattleTime. Without a team or its loaded top data the round is sent as 0.
                Ask(
                    Api.RaceTeamBattleHijackResultInfo,
                    new()
                    {
                        roundId = Team?.TeamBattleTop?.roundId ?? 0,
                        raceEntryId = id,
                        raceCategoryId = category,
                    },
                    Take
                );
                break;
            // Matches by the manager and not by category, so its place in the switch counts: cups
            // and both team categories are handled before it, while a UGC_BATTLE race that has
            // this manager ends up here and not in the next case.
            case var _ when m_args.MenuPvpManager is { } battles:
                Ask(Api.RacePvpResultInfo, new() { raceEntryId = id, raceCategory = category }, answer =>
                {
                    // Handed over before Take, so that the manager already has the answer when the
                    // state becomes Received.
                    battles.pvpResultManager?.SetResponsePvpRaceResultInfo(answer);
                    Take(answer.resultMessageList, answer.addItemList, answer.raceResultAdviceHintsTipsUrlList, answer.raceResultInfoList);
                });
                break;
            case RaceCategory.UGC_BATTLE:
                Ask(Api.RaceUgcBattleResultInfo, new() { raceEntryId = id, raceCategory = category }, answer =>
                    Take(answer.resultMessageList, answer.addItemList, answer.raceResultAdviceHintsTipsUrlList, answer.raceResultInfoList)
                );
                break;
            default:
                Ask(
                    Api.RaceResultInfo,
                    new()
                    {
                        raceEntryId = id,
                        raceCategory = category,
                        isHideAddItemList = m_args.RewardDialogType == SceneArgs.DialogType.NO_DIALOG ? 1 : 0,
                    },
                    answer =>
                        Take(
                            answer.resultMessageList,
                            answer.addItemList,
                            answer.raceResultAdviceHintsTipsUrlList,
                            answer.raceResultInfoList
                        )
                );
                break;
        }
    }

    /// <summary>While the race is watched, a dead line isn't told either.</summary>
    private void WaitForResult(bool race_is_over)
    {
        // OnError reads IsUnawaited when the failure arrives, not when the request starts. A
        // request sent during the race that fails after this was called with true is thus handled
        // as one the player waits for.
        if (m_scene_object.HTTPConnection is { } call)
            call.IsUnawaited = call.IsRefresh = !race_is_over;
    }

    /// <summary>
    /// Sends the command and turns its outcome into a state. A success runs on_answer, which has to
    /// end in Receive or the state stays Requested; a failure leads to None, Failed or TooLate.
    /// </summary>
    private void Ask<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<T> on_answer)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = m_scene_object.HTTPRequest(command, request);
        call.OnSuccess.AddListener(answered =>
        {
            // The scene can be destroyed while the request is out, and a destroyed Unity object
            // compares equal to null. Without this check the answer would be written into a dead
            // screen.
            if (this == null)
                return;
            // A success with a response of another type still ends the wait, and the rows then go
            // by the race's own times.
            if (answered.Response is T answer)
                on_answer(answer);
            else
                Receive();
        });
        call.OnError.AddListener(failed =>
        {
            if (this == null)
                return;
            // IsTooLate stands last because it changes the state: it runs here only for a failure
            // that could otherwise be retried. If it returns true, this branch is skipped and the
            // state stays TooLate.
            if (failed.IsUnawaited && (failed.IsNetworkError || !string.IsNullOrEmpty(failed.Header?.message)) && !IsTooLate(failed))
            {
                // Who still watches the race can do nothing about it: it is asked again at the end.
                failed.IsToldByCaller = true;
                m_result_state = ResultState.None;
                return;
            }
            // Cups and stations can't be gone back to when the server has something against them.
            if (
                m_args.RaceEntryData!.raceCategory is RaceCategory.USER_CUP or RaceCategory.UGC_BATTLE
                && !string.IsNullOrEmpty(failed.Header?.message)
            )
                failed.IsForceBackToTitleOnError = true;
            // For a watched race IsTooLate may have run above already; a second run sets the same
            // values again. The check keeps Failed from overwriting TooLate.
            if (!IsTooLate(failed))
                m_result_state = ResultState.Failed;
        });
        // An ignored call is final: the state doesn't go back to None, so RequestResult won't ask
        // again.
        call.OnIgnored.AddListener(_ => m_result_state = ResultState.Failed);
    }

    /// <summary>It counts, and the player hasn't seen how it ended. Season races and duels have screens of their own for that, later.</summary>
    private RaceEntry? UntoldRace =>
        m_args.RaceEntryData is { raceEntryId: not 0 } entry
        && (entry.raceCategory, m_result_state) switch
        {
            (RaceCategory.WORLD or RaceCategory.UGC_BATTLE, ResultState.None or ResultState.Failed) => RaceType != SceneArgs.Type.REPLAY,
            (RaceCategory.FRIEND or RaceCategory.TEAM_COURSE or RaceCategory.TEAM_BATTLE_HIJACK, ResultState.Failed) => true,
            _ => false,
        }
            ? entry
            : null;

    /// <summary>The battle's round has gone on: the player reads it once, when the race ends.</summary>
    private bool IsTooLate(HTTPConnection failed)
    {
        // More than a test: on a match it also marks the failure as told by the caller and sets
        // TooLate. Any other error leaves both untouched, and the caller has to choose the state.
        if (!MenuTeamManager.CheckErrorCodeChangeTeamBattlePhase(failed.Result))
            return false;
        failed.IsToldByCaller = true;
        m_result_state = ResultState.TooLate;
        return true;
    }

    /// <summary>
    /// Shared by the answers that carry messages, rewards, advice and machines. The fields are
    /// filled before Receive, which reads the machine list and declares the result ready.
    /// </summary>
    private void Take(
        List<NpcMessage>? messages,
        List<SimpleItem>? rewards,
        List<RaceResultAdviceHintsTipsUrl>? advice,
        List<RaceResultMachine>? machines
    )
    {
        m_message_list = messages;
        m_reward_list = rewards ?? [];
        m_race_result_machine_list = machines;
        if (m_normal_result is { } result)
            result.RaceResultAdviceHintsTipsUrlList = advice;
        BackgroundLoader.RequestIconList(m_reward_list);
        Receive();
    }

    /// <summary>
    /// Fills in what only the server knows beside the times that PrepareTeamResult worked out. The
    /// record flags and rankings are skipped without a team screen, but the result still counts as
    /// received.
    /// </summary>
    private void Take(ApiTavrinResponseRaceTeamCourseResultInfo answer)
    {
        if (m_team_result is { } result)
        {
            result.IsNewCourseRecord = answer.isCourseRecord;
            result.IsNewMyBsetRecord = answer.isMyBest;
            result.RaceResultAdviceTriggerId = answer.raceResultAdviceTriggerId;
            result.BeforeTeamRankingList = answer.beforeRanking;
            result.AfterTeamRankingList = answer.afterRanking;
        }
        Receive();
    }

    /// <summary>
    /// Unlike the course overload it stores the answer first, because SaveBattleTime reads
    /// isManualSave and both times from it.
    /// </summary>
    private void Take(ApiTavrinResponseRaceTeamBattleHijackResultInfo answer)
    {
        m_battle_result = answer;
        if (m_team_result is { } result)
        {
            result.IsNewCourseRecord = answer.isCourseRecord;
            result.IsNewMyBsetRecord = answer.isMyBest;
            result.RaceResultAdviceTriggerId = answer.raceResultAdviceTriggerId;
            result.BeforeTeamBattleHijackRaceResultRanking = answer.beforeRankingList;
            result.AfterTeamBattleHijackRaceResultRanking = answer.afterRankingList;
            result.ThisTimeRecord = answer.thisTimeRecord;
            result.LastTimeRecord = answer.lastTimeRecord;
            result.IsManualSave = answer.isManualSave;
            result.GetTeamPoint = answer.getTeamPoint;
        }
        Receive();
    }

    /// <summary>The rows are final: with the server's places, or by time where it has none.</summary>
    private void Receive()
    {
        // ResultRows falls back on the team screen without a null check, so one of the three
        // screens must have been prepared before this runs.
        m_result_state = ResultState.Received;
        RaceUtility.Result.UpdataRaceResult(m_race_result_machine_list, ResultRows);
    }

    /// <summary>
    /// Reached only through the team result's button, which gets this handler when a Team exists;
    /// that is why Team and m_team_result are used unchecked.
    /// </summary>
    private void PostToTeam(ButtonExSE button) =>
        MenuUtility.InstantiateMessageBoxYesNo(
            "TEXT_ID_TEAM_BBS_TA_RESULT_SHARE_CONFIRM",
            answer =>
            {
                if (!answer)
                    return;
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                // Locked before the request goes out so that a second click can't post twice. It
                // opens again only if posting failed, and the button may be gone by then.
                button.IsInteractable = false;
                Team!.RequestTeamRecordPost(m_args.RaceEntryData?.raceEntryId ?? 0, is_posted =>
                {
                    m_team_result!.IsRaceResultPostedToBBS = is_posted;
                    if (button != null)
                        button.IsInteractable = !is_posted;
                });
            },
            "TEXT_ID_TEAM_BBS_TA_RESULT_SHARE_TITLE",
            flag_main_se: false
        );

    /// <summary>With a time on another course of the round, the player chooses which one counts; again, when the server refuses.</summary>
    private System.Collections.IEnumerator SaveBattleTime()
    {
        // Covers the case where the server saves by itself: a personal best or course record
        // counts at once. With a manual save this gives false, and the choice below decides.
        m_is_record = m_battle_result is { isManualSave: false } and ({ isMyBest: true } or { isCourseRecord: true });
        if (m_battle_result is not { isManualSave: true } result || Team is not { } team)
            yield break;
        HTTPConnection saving;
        bool is_new_chosen = false; // still, when the question comes back
        do
        {
            // Reset in each round, or a repeated question would pass the wait below before the
            // player had answered.
            bool is_chosen = false;
            team.OpenTeamTimeDialog(
                result.thisTimeRecord,
                result.lastTimeRecord,
                result.afterRankingList.Find(static line => line.isMine)?.rank ?? 0,
                result.thisMachineName,
                result.lastMachineName,
                is_new_chosen,
                (saves, close) =>
                {
                    m_is_record = is_new_chosen = saves;
                    close();
                },
                () => is_chosen = true
            );
            // The wait ends with the dialog's last callback, not with the choice. If no choice was
            // made, m_is_record is still false here and the coroutine ends without saving.
            while (!is_chosen)
                yield return null;
            if (!m_is_record)
                yield break;
            // With a phase that closes at 1000, a save at 1120 is still sent, while at 1121 the
            // state becomes TooLate and no request goes out.
            if (team.GetTeamBattleCloseatTimestamp(team.CurrentTeamBattlePhaseType) + PERIOD_OFFSET < TimeUtility.GetNowUnixTime())
            {
                m_result_state = ResultState.TooLate;
                yield break;
            }
            saving = m_scene_object.HTTPRequest(
                Api.RaceTeamBattleHijackRecordSave,
                new()
                {
                    roundId = team.TeamBattleTop?.roundId ?? 0,
                    raceEntryId = m_args.RaceEntryData!.raceEntryId,
                    raceCategoryId = m_args.RaceEntryData.raceCategory,
                }
            );
            // Sets TooLate when the server reports a changed phase, which the loop condition reads
            // after the wait.
            saving.OnError.AddListener(failed => IsTooLate(failed));
            yield return saving;
            // A refused save makes this false and brings the dialog back with the earlier choice.
            // The loop ends on success, on TooLate, or when an error transition is already leading
            // away.
            m_is_record = saving.IsSuccess;
        } while (!m_is_record && m_result_state != ResultState.TooLate && !ErrorTransition.IsInProgress);
        // The points from the first answer are replaced, since the saved time can change them.
        if (saving.Response is ApiTavrinResponseRaceTeamBattleHijackRecordSave saved)
            m_team_result!.GetTeamPoint = saved.getTeamPoint;
    }
}
