/*
 * Sends the requests to join a team, withdraw, answer an invitation or leave, and brings the kept
 * lists in line with the answers. They share m_request with the manager's other calls, so a call
 * made while it is busy fails at once. Except for joining they go through AskForCode, which stores
 * the answer before it tells the caller.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Joining and leaving: the caller also hears the server's code.
public sealed partial class MenuTeamManager
{
    /// <summary>Answers how the team takes people in, or the error.</summary>
    public void RequestTeamJoinRequest(TeamExtension? team_extension, Action<bool, int>? on_recieved)
    {
        // Without a scene nothing is sent and on_recieved is not called; a busy connection or a
        // missing team answers false with -1.
        if (SceneObject == null)
            return;
        if (m_request.IsBusy || team_extension?.team is not { } team)
        {
            on_recieved?.Invoke(false, -1);
            return;
        }
        m_request.Send(SceneObject, Api.TeamJoinRequest, new() { teamId = team.userTeamId }, (answer, code) =>
        {
            if (answer is not null)
            {
                List<SimpleTeam> before = JoinRequestTeamList ?? [];
                // The server's list sets content and order, and the details come from the team
                // just asked or from the older list. With 3 and 5 known, asking 8 and an answer of
                // 8, 5, 9 leaves 8 and 5: 3 is dropped, and 9 is unknown here.
                JoinRequestTeamList =
                [
                    .. answer
                        .userRequestJoinList.Select(asked =>
                            asked.userTeamId == team.userTeamId
                                ? convertFrom(team)
                                : before.Find(known => known.userTeamId == asked.userTeamId)
                        )
                        .OfType<SimpleTeam>(),
                ];
            }
            on_recieved.SafeInvoke(answer is not null, answer?.status ?? code);
        });
    }

    public void RequestTeamJoinCancel(int team_id, Action<bool, int>? on_recieved)
    {
        if (SceneObject == null)
            return;
        AskForCode(Api.TeamJoinCancel, new() { teamId = team_id }, on_recieved, answer =>
        {
            JoinRequestTeamList?.RemoveAll(team => team.userTeamId == team_id);
            // Refreshes the requests that remain. FindIndex gives -1 for a team that is not kept,
            // and such a team is not added.
            foreach (Team team in answer.userRequestJoinList)
                if (JoinRequestTeamList?.FindIndex(known => known.userTeamId == team.userTeamId) is >= 0 and int index)
                    JoinRequestTeamList[index] = convertFrom(team);
        });
    }

    public void RequestTeamInviteApproval(int team_id, Action<bool, int>? on_recieved)
    {
        // Nothing of the answer is stored, so TeamExtension is unchanged when the caller hears of
        // success.
        if (SceneObject != null)
            AskForCode(Api.TeamInviteApproval, new() { teamId = team_id }, on_recieved, static _ => { });
    }

    public void RequestTeamInviteReject(int team_id, Action<bool, int>? on_recieved)
    {
        if (SceneObject == null)
            return;
        AskForCode(Api.TeamInviteReject, new() { teamId = team_id }, on_recieved, answer =>
        {
            List<SimpleTeam> before = InviteRequestTeamList ?? [];
            // Keeps invitations that are in the answer and were known before, with the answer's
            // newer data.
            InviteRequestTeamList =
            [
                .. answer
                    .userRequestInviteList.Where(team => before.Exists(known => known.userTeamId == team.userTeamId))
                    .Select(convertFrom),
            ];
        });
    }

    public void RequestTeamLeave(int team_id, Action<bool, int>? on_recieved) =>
        AskForCode(Api.TeamLeave, new() { teamId = team_id }, on_recieved, answer =>
        {
            // Replaced before on_recieved runs, so the caller already sees the state after
            // leaving.
            TeamExtension = new TeamExtension { team = answer.team };
            Footer.GetChatTop()?.StopChat(); // it would be refused
        });

    private void AskForCode<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<bool, int>? on_recieved, Action<T> store)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // Unlike Ask, this leaves every error code to the caller and does not call LeaveWork.
        if (!CanSend)
        {
            on_recieved?.Invoke(false, ErrorCode.ERROR_RESULT);
            return;
        }
        m_request.Send(SceneObject, command, request, (answer, code) =>
        {
            if (answer is not null)
                store(answer);
            on_recieved.SafeInvoke(answer is not null, code);
        });
    }

    private static SimpleTeam convertFrom(Team team) =>
        new()
        {
            userTeamId = team.userTeamId,
            name = team.name,
            shortName = team.shortName,
            emblem = team.emblem,
            status = team.status,
            memberLimit = team.memberLimit,
            memberCount = team.memberCount,
        };
}
