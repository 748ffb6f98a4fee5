using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The team battle's calls. Each answers 0, the server's code, or 1 when nothing was sent or came back.
public sealed partial class MenuTeamManager
{
    public void RequestTeamBattleCourseGetMemberCourseList(int round_id, Action<int>? on_recieved) =>
        AskBattle<ApiTavrinResponseTeamBattleHijackMemberCourseList>(
            "teamBattle/hijack/memberCourseList",
            new ApiTavrinRequestTeamBattleHijackMemberCourseList { roundId = round_id },
            on_recieved,
            answer => (ShareTeamCourseList, TeamCourseSetting) = (answer.memberCourseList, answer.hijackCourseSettingList?.FirstOrDefault())
        );

    /// <param name="profile_id">The member whose course the team defends.</param>
    public void RequestTeamBattleEntry(int round_id, string profile_id, Action<int>? on_recieved) =>
        AskBattle<ApiTavrinResponseTeamBattleHijackEntry>(
            "teamBattle/hijack/entry",
            new ApiTavrinRequestTeamBattleHijackEntry { roundId = round_id, targetProfileId = profile_id },
            on_recieved,
            answer =>
            {
                TeamCourseSetting = answer.hijackCourseSetting;
                if (TeamBattleTop is { } round)
                    round.status = (int)TeamBatteStatusType.Entry;
            }
        );

    public void RequestTeamBattleRoundRankingList(int round_id, Action<int>? on_recieved) =>
        AskBattle<ApiTavrinResponseTeamBattleHijackRoundRankingList>(
            "teamBattle/hijack/roundRankingList",
            new ApiTavrinRequestTeamBattleHijackRoundRankingList { roundId = round_id },
            on_recieved,
            answer =>
            {
                int own = TeamInfo?.userTeamId ?? 0;
                TeamBattleTotalRoundRankingList = OwnFirst(answer.totalRoundRankingList, team => team.userTeamId == own);
                TeamBattleRoundRankingList = OwnFirst(answer.roundRankingList, team => team.userTeamId == own);
            }
        );

    private static List<T> OwnFirst<T>(List<T>? list, Func<T, bool> is_own) =>
        [.. (list ?? []).Where(static entry => entry is not null).OrderByDescending(is_own)];

    /// <summary>The machine of a member's record.</summary>
    public void RequestTeamBattleMachine(int round_id, string profile_id, Action<int, Machine?> on_recieved) =>
        AskBattleFor<ApiTavrinResponseTeamBattleHijackMachine, Machine>(
            "teamBattle/hijack/machine",
            new ApiTavrinRequestTeamBattleHijackMachine { roundId = round_id, targetProfileId = profile_id },
            on_recieved,
            static answer => answer.machine
        );

    public void RequestTeamBattleBase(int round_id, int team_id, Action<int>? on_recieved) =>
        AskBattle<ApiTavrinResponseTeamBattleHijackBase>(
            "teamBattle/hijack/base",
            new ApiTavrinRequestTeamBattleHijackBase { roundId = round_id, teamId = team_id },
            on_recieved,
            answer => (TeamBattleTeamExtension, TeamBattleCourse) = (answer.team, answer.hijackCourseList?.FirstOrDefault())
        );

    public void RequestTeamBattleRoundResult(int round_id, Action<int, TeamBattleHijackRoundResult?> on_recieved) =>
        AskBattleFor<ApiTavrinResponseTeamBattleHijackRoundResult, TeamBattleHijackRoundResult>(
            "teamBattle/hijack/roundResult",
            new ApiTavrinRequestTeamBattleHijackRoundResult { roundId = round_id },
            on_recieved,
            answer =>
            {
                if (TeamBattleTop is { } round)
                {
                    round.isCanConfirmRoundResult = false;
                    if (!round.isCanConfirmPeriodResult)
                        RememberResult();
                }
                return answer.roundResult?.FirstOrDefault();
            }
        );

    public void RequestTeamBattlePeriodResult(int period_id, Action<int, TeamBattleHijackPeriodResult?> on_recieved) =>
        AskBattleFor<ApiTavrinResponseTeamBattleHijackPeriodResult, TeamBattleHijackPeriodResult>(
            "teamBattle/hijack/periodResult",
            new ApiTavrinRequestTeamBattleHijackPeriodResult { periodId = period_id },
            on_recieved,
            answer =>
            {
                if (TeamBattleTop is { } round)
                {
                    round.isCanConfirmPeriodResult = false;
                    RememberResult();
                }
                return answer.periodResult?.FirstOrDefault();
            }
        );

    private static void RememberResult()
    {
        if (LocalData.GetInstance() is not { } data)
            return;
        data.FlagConfirmedTeamBattleRanking = true;
        LocalData.Save();
    }

    public void RequestTeamBattleHistory(Action<TeamBattleHistory?> on_recieved) =>
        AskBattleFor<ApiTavrinResponseTeamHistory, TeamBattleHistory>(
            "team/history",
            null,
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
        AskBattleFor<ApiTavrinResponseTeamBattleHijackPeriodRankingList, List<TeamBattleHijackPeriodRanking>>(
            "teamBattle/hijack/periodRankingList",
            new ApiTavrinRequestTeamBattleHijackPeriodRankingList
            {
                periodId = period_id,
                searchList =
                [
                    new RankingSearch
                    {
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

    public void RequestTeamRewardResult(Action<int, ApiTavrinResponseTeamPointReceiveReward?> on_recieved) =>
        AskBattleFor<ApiTavrinResponseTeamPointReceiveReward, ApiTavrinResponseTeamPointReceiveReward>(
            "teamPoint/receiveReward",
            new ApiTavrinRequestTeamPointReceiveReward(),
            on_recieved,
            static answer => answer
        );

    private void AskBattle<T>(string command, ApiTavrinRequest request, Action<int>? on_recieved, Action<T> store)
        where T : ApiTavrinResponse, new() =>
        AskBattleFor<T, T>(
            command,
            request,
            (code, _) => on_recieved.SafeInvoke(code),
            answer =>
            {
                store(answer);
                return answer;
            }
        );

    private void AskBattleFor<T, TRecord>(
        string command,
        ApiTavrinRequest? request,
        Action<int, TRecord?> on_recieved,
        Func<T, TRecord?> read
    )
        where T : ApiTavrinResponse, new()
        where TRecord : class
    {
        if (!CanSend)
            on_recieved(ErrorCode.ERROR_RESULT, null);
        else
            m_request.Send<T>(SceneObject, command, request, (answer, code) =>
            {
                if (answer is not null)
                    on_recieved.SafeInvoke(ErrorCode.SUCCESS_RESULT, read(answer));
                else
                    on_recieved.SafeInvoke(code, null);
            });
    }
}
