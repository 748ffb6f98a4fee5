/*
 * Sends the team battle's requests and either stores the answers in the manager's properties or
 * hands a record to the caller. All of them run through AskBattleFor, which checks whether sending
 * is possible and turns the outcome into a code and a record. AskBattle wraps it for calls that
 * store something and report only the code. Storing comes before the caller's callback, so a
 * screen finds the new values there; after a failure the old ones remain.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The team battle's calls. Each answers 0, the server's code, or 1 when nothing was sent or came back.
public sealed partial class MenuTeamManager
{
    /// <summary>
    /// Of the settings only the first is kept; an empty or missing list sets TeamCourseSetting to
    /// null.
    /// </summary>
    public void RequestTeamBattleCourseGetMemberCourseList(int round_id, Action<int>? on_recieved) =>
        AskBattle(Api.TeamBattleHijackMemberCourseList, new() { roundId = round_id }, on_recieved, answer =>
            (ShareTeamCourseList, TeamCourseSetting) = (answer.memberCourseList, answer.hijackCourseSettingList?.FirstOrDefault())
        );

    /// <param name="profile_id">The member whose course the team defends.</param>
    public void RequestTeamBattleEntry(int round_id, string profile_id, Action<int>? on_recieved) =>
        AskBattle(Api.TeamBattleHijackEntry, new() { roundId = round_id, targetProfileId = profile_id }, on_recieved, answer =>
        {
            TeamCourseSetting = answer.hijackCourseSetting;
            // Marks the entry locally, so that CheckTeamBattleEntry is true at once, without
            // asking for the round again.
            if (TeamBattleTop is { } round)
                round.status = (int)TeamBatteStatusType.Entry;
        });

    public void RequestTeamBattleRoundRankingList(int round_id, Action<int>? on_recieved) =>
        AskBattle(Api.TeamBattleHijackRoundRankingList, new() { roundId = round_id }, on_recieved, answer =>
        {
            // 0 when the player's team isn't known; the order then stays as the server sent it
            // unless an entry has that id.
            int own = TeamInfo?.userTeamId ?? 0;
            TeamBattleTotalRoundRankingList = OwnFirst(answer.totalRoundRankingList, team => team.userTeamId == own);
            TeamBattleRoundRankingList = OwnFirst(answer.roundRankingList, team => team.userTeamId == own);
        });

    /// <summary>
    /// True sorts before false in descending order, and the sort is stable, so the others keep the
    /// server's order. With own team 9, the entries 5, null, 9, 7 become 9, 5, 7. A null list
    /// becomes an empty one.
    /// </summary>
    private static List<T> OwnFirst<T>(List<T>? list, Func<T, bool> is_own) =>
        [.. (list ?? []).Where(static entry => entry is not null).OrderByDescending(is_own)];

    /// <summary>The machine of a member's record.</summary>
    public void RequestTeamBattleMachine(int round_id, string profile_id, Action<int, Machine?> on_recieved) =>
        AskBattleFor(Api.TeamBattleHijackMachine, new() { roundId = round_id, targetProfileId = profile_id }, on_recieved, static answer =>
            answer.machine
        );

    /// <summary>
    /// Team and course are replaced together, so they belong to the same team. Without a course in
    /// the answer the old one is cleared too.
    /// </summary>
    public void RequestTeamBattleBase(int round_id, int team_id, Action<int>? on_recieved) =>
        AskBattle(Api.TeamBattleHijackBase, new() { roundId = round_id, teamId = team_id }, on_recieved, answer =>
            (TeamBattleTeamExtension, TeamBattleCourse) = (answer.team, answer.hijackCourseList?.FirstOrDefault())
        );

    public void RequestTeamBattleRoundResult(int round_id, Action<int, TeamBattleHijackRoundResult?> on_recieved) =>
        AskBattleFor(Api.TeamBattleHijackRoundResult, new() { roundId = round_id }, on_recieved, answer =>
        {
            if (TeamBattleTop is { } round)
            {
                round.isCanConfirmRoundResult = false;
                // While a period result is still waiting, the place stays hidden, and
                // RequestTeamBattlePeriodResult remembers the result instead. Otherwise this
                // round's result was the last to be seen.
                if (!round.isCanConfirmPeriodResult)
                    RememberResult();
            }
            return answer.roundResult?.FirstOrDefault();
        });

    public void RequestTeamBattlePeriodResult(int period_id, Action<int, TeamBattleHijackPeriodResult?> on_recieved) =>
        AskBattleFor(Api.TeamBattleHijackPeriodResult, new() { periodId = period_id }, on_recieved, answer =>
        {
            if (TeamBattleTop is { } round)
            {
                // Cleared as soon as the answer is there, even if it holds no record.
                round.isCanConfirmPeriodResult = false;
                RememberResult();
            }
            return answer.periodResult?.FirstOrDefault();
        });

    /// <summary>
    /// Sets only the flag. IsResultSeen also compares the stored period and round, so the flag
    /// alone doesn't reveal the place in another round.
    /// </summary>
    private static void RememberResult() => LocalData.Change(static settings => settings.FlagConfirmedTeamBattleRanking = true);

    /// <summary>
    /// The code is dropped here, so the caller gets null both for a failure and for a missing
    /// history.
    /// </summary>
    public void RequestTeamBattleHistory(Action<TeamBattleHistory?> on_recieved) =>
        AskBattleFor(
            Api.TeamHistory,
            request: null,
            (_, history) => on_recieved.SafeInvoke(history),
            static answer => answer.teamBattleHistory
        );

    /// <param name="search_type">1 the top, 2 around the own team.</param>
    public void RequestTeamBattleRanking(
        int period_id,
        int search_type,
        int direction,
        int page,
        Action<int, List<TeamBattleHijackPeriodRanking>?> on_recieved
    ) =>
        AskBattleFor(
            Api.TeamBattleHijackPeriodRankingList,
            new()
            {
                periodId = period_id,
                searchList =
                [
                    new RankingSearch
                    {
                        // The same value decides which list of the answer is read below. A list
                        // that is missing there arrives as an empty one, while a type other than
                        // those two gives null together with the success code.
                        type = search_type,
                        direction = direction,
                        page = page,
                    },
                ],
            },
            on_recieved,
            answer =>
                search_type switch
                {
                    Definitions.Season.RANKING_SEARCH_TYPE_TOP_RANKING => [.. answer.topRankingList ?? []],
                    Definitions.Season.RANKING_SEARCH_TYPE_PERIPHERAL_RANKING => [.. answer.peripheralRankingList ?? []],
                    _ => null,
                }
        );

    /// <summary>
    /// Hands over the whole answer, as nothing of it is stored here.
    /// </summary>
    public void RequestTeamRewardResult(Action<int, ApiTavrinResponseTeamPointReceiveReward?> on_recieved) =>
        AskBattleFor(Api.TeamPointReceiveReward, new(), on_recieved, static answer => answer);

    private void AskBattle<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<int>? on_recieved, Action<T> store)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() =>
        AskBattleFor(
            command,
            request,
            (code, _) => on_recieved.SafeInvoke(code),
            answer =>
            {
                // Runs before on_recieved and also when that is null, so a caller without a
                // callback still gets the properties filled. The answer is returned only because
                // AskBattleFor wants a record; the lambda above ignores it.
                store(answer);
                return answer;
            }
        );

    private void AskBattleFor<TRequest, T, TRecord>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<int, TRecord?> on_recieved,
        Func<T, TRecord?> read
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
        where TRecord : class
    {
        // Here the callback runs before the method returns, so callers must have their state ready
        // before they ask.
        if (!CanSend)
            on_recieved(ErrorCode.ERROR_RESULT, null);
        else
            m_request.Send(SceneObject, command, request, (answer, code) =>
            {
                // The answer decides, not the code. With one, read runs first and success is
                // reported, though the record may still be null; callers have to check both.
                if (answer is not null)
                    on_recieved.SafeInvoke(ErrorCode.SUCCESS_RESULT, read(answer));
                else
                    on_recieved.SafeInvoke(code, null);
            });
    }
}
