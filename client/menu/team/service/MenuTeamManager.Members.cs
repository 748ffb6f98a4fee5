/*
 * Sends the calls that found, search, change and disband a team and that manage its members, and
 * keeps the answers in the manager's properties for the screens to read. Most methods hand Ask a
 * command, a request and a store step that takes over the answer. Calls about one person pass
 * through AskAbout first, which turns away an empty profile id and names the error code for
 * somebody who has gone meanwhile. Answers with a member list end in updateMembarList, so that
 * order, count and leader stay in step.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Founding, finding and running a team.
public sealed partial class MenuTeamManager
{
    /// <summary>
    /// Read from the loaded team, unlike OwnTeamId, which comes from the user's own data. It is 0
    /// while no team is loaded, and the calls below then send 0.
    /// </summary>
    private int TeamId => TeamInfo?.userTeamId ?? 0;

    /// <summary>
    /// The receptionist value travels as the request's "status"; the two names mean the same
    /// number.
    /// </summary>
    public void RequestTeamCreate(
        string team_name,
        string team_abbreviation,
        string emblem,
        string comment,
        int policy,
        int receptionist,
        int region,
        Action<bool>? on_recieved
    )
    {
        // With no screen set, nothing is sent and on_recieved is not run.
        if (SceneObject == null)
            return;
        // The answer replaces the whole TeamExtension, so nothing of an earlier team, such as its
        // battle, lives on. RequestTeamSet swaps just the team inside it and keeps the rest.
        Ask(
            Api.TeamCreate,
            new()
            {
                name = team_name,
                shortName = team_abbreviation,
                emblem = emblem,
                comment = comment,
                policy = policy,
                status = receptionist,
                region = region,
            },
            on_recieved,
            answer => TeamExtension = new TeamExtension { team = answer.team }
        );
    }

    /// <summary>The full name stays as it is.</summary>
    public void RequestTeamSet(
        int team_id,
        string short_name,
        string emblem,
        string comment,
        int policy,
        int receptionist,
        int region,
        Action<bool>? on_recieved
    ) =>
        Ask(
            Api.TeamSet,
            new()
            {
                teamId = team_id,
                shortName = short_name,
                emblem = emblem,
                comment = comment,
                policy = policy,
                status = receptionist,
                region = region,
            },
            on_recieved,
            answer => (TeamExtension ??= new TeamExtension()).team = answer.team
        );

    /// <summary>Not accepted because of the network: the player may try the same text again.</summary>
    public void RequestTeamNgWordCheck(string word, NgWordCheckType check_type, Action<(bool accepted, bool network_failed)>? on_recieved)
    {
        // A call that cannot go out is reported like a network failure, so that the player may try
        // the same text again.
        if (!CanSend)
        {
            on_recieved?.Invoke((false, true));
            return;
        }
        // Declared before Send because the callback reads it, and an answer may have to ask its
        // own call why it failed.
        Network.HTTPConnection? call = null;
        // An answer gives (true, false), no answer after a network error gives (false, true), and
        // no answer for another reason gives (false, false), which means that the text itself was
        // turned down.
        call = m_request.Send(SceneObject, Api.TeamIsNgWord, new() { text = word, textType = (int)check_type }, answer =>
            on_recieved.SafeInvoke((answer is not null, answer is null && call is { IsNetworkError: true }))
        );
    }

    /// <summary>
    /// The result goes to TeamExtensionSearchId, so looking at another team leaves the player's own
    /// in TeamExtension untouched. RequestTeam sends the same command but hands the team to its
    /// caller and stores nothing.
    /// </summary>
    public void RequestTeamSearchId(int team_id, Action<bool>? on_recieved) =>
        Ask(Api.TeamSearch, new() { teamId = team_id }, on_recieved, answer => TeamExtensionSearchId = answer.team);

    /// <summary>Lists know little of their teams.</summary>
    /// <param name="on_gone">It was disbanded since the list was fetched.</param>
    public void RequestTeam(int team_id, Action<TeamExtension> on_found, Action on_gone) =>
        m_request.Send(SceneObject, Api.TeamSearch, new() { teamId = team_id }, (answer, code) =>
        {
            // A failure with any other code runs neither callback.
            if (answer?.team is { } team)
                on_found.SafeInvoke(team);
            else if (code == ErrorCode.GAME_TEAM_DOES_NOT_EXIST)
                on_gone();
        });

    /// <summary>-1 = whatever it is.</summary>
    public void RequestTeamSearchConditions(int policy, int receptionist, int region, int sort, Action<bool>? on_recieved) =>
        Ask(
            Api.TeamSimpleSearchConditions,
            new()
            {
                policy = policy,
                status = receptionist,
                region = region,
                filter = sort,
            },
            on_recieved,
            answer => TeamListSearchConditions = answer.teamList
        );

    /// <summary>
    /// Tells whether a user with this id exists; nothing of the answer is stored.
    /// </summary>
    public void RequestSearchUser(string profile_id, Action<bool>? on_recieved)
    {
        if (string.IsNullOrEmpty(profile_id) || !CanSend)
        {
            on_recieved?.Invoke(false);
            return;
        }
        m_request.Send(SceneObject, Api.UserSearchUser, new() { targetProfileId = profile_id }, (answer, _) =>
        {
            // An answer that knows no such user is not a failed call: the player gets a message,
            // and on_recieved gets its false from the message box. A missing answer passes false
            // on directly.
            if (answer is { isExist: false })
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_USER_NOT_FOUND", () => on_recieved?.Invoke(false));
            else
                on_recieved.SafeInvoke(answer is not null);
        });
    }

    // Members

    public void RequestTeamLeaderTransfer(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(profile_id, Api.TeamTransfer, new() { teamId = TeamId, targetProfileId = profile_id }, on_recieved, answer =>
        {
            // Does nothing while no team is loaded; otherwise it copies the list, moves the new
            // leader to the top and sets the leader's id and name.
            updateMembarList(answer.memberList);
            // As a Unix time 0 lies far in the past, so GetCreateTeamRestrictionDay falls below 1,
            // which means allowed.
            TeamCreateableDatetime = 0; // it stood for a leader who disbands his team
            IsNewRequestBadge = false; // those who ask are the new leader's
        });

    /// <summary>
    /// The answer brings the full member list, so the new position shows without another fetch.
    /// </summary>
    public void RequestTeamDecideSubLeader(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(profile_id, Api.TeamDecideSubLeader, new() { targetProfileId = profile_id }, on_recieved, answer =>
            updateMembarList(answer.memberList)
        );

    public void RequestTeamDismissalSubLeader(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(profile_id, Api.TeamDismissalSubLeader, new() { targetProfileId = profile_id }, on_recieved, answer =>
            updateMembarList(answer.memberList)
        );

    /// <summary>
    /// No request body is sent: profile_id just decides in AskAbout whether the call goes out.
    /// </summary>
    public void RequestTeamReturnSubLeader(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(profile_id, Api.TeamReturnSubLeader, request: null, on_recieved, answer => updateMembarList(answer.memberList));

    public void RequestTeamForceLeave(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(profile_id, Api.TeamForceLeave, new() { teamId = TeamId, targetProfileId = profile_id }, on_recieved, answer =>
            updateMembarList(answer.memberList)
        );

    /// <summary>
    /// The person is not a member yet, so what may have vanished is his request to join; its code
    /// replaces the default one.
    /// </summary>
    public void RequestTeamJoinApproval(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(
            profile_id,
            Api.TeamJoinApproval,
            new() { teamId = TeamId, targetProfileId = profile_id },
            on_recieved,
            answer =>
            {
                // Approval moves a person from one list to the other, so both are taken from the
                // same answer.
                updateMembarList(answer.memberList);
                JoinTeamRequestUserListForLeader = answer.teamRequestJoinList;
            },
            ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST
        );

    /// <summary>
    /// This request names the person in profileId, where its neighbours use targetProfileId.
    /// </summary>
    public void RequestTeamJoinReject(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(
            profile_id,
            Api.TeamJoinReject,
            new() { teamId = TeamId, profileId = profile_id },
            on_recieved,
            answer => JoinTeamRequestUserListForLeader = answer.teamRequestJoinList,
            ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST
        );

    public void RequestTeamInviteCancel(string profile_id, Action<bool>? on_recieved) =>
        AskAbout(
            profile_id,
            Api.TeamInviteCancel,
            new() { teamId = TeamId, targetProfileId = profile_id },
            on_recieved,
            answer => InviteTeamRequestUserListForLeader = answer.teamRequestInviteList,
            ErrorCode.GAME_TEAM_INVITE_REQUEST_DOES_NOT_EXIST
        );

    /// <summary>
    /// The team id comes from the caller and not from TeamId, and gone_code 0 keeps the default
    /// code for a missing member out of this call.
    /// </summary>
    public void RequestTeamInviteRequest(string profile_id, int my_team_id, Action<bool>? on_recieved) =>
        AskAbout(
            profile_id,
            Api.TeamInviteRequest,
            new() { teamId = my_team_id, targetProfileId = profile_id },
            on_recieved,
            answer => InviteTeamRequestUserListForLeader = answer.teamRequestInviteList,
            gone_code: 0
        );

    /// <param name="gone_code">Whom it is about has gone meanwhile: the members are shown anew.</param>
    private void AskAbout<TRequest, T>(
        string profile_id,
        Command<TRequest, T> command,
        TRequest? request,
        Action<bool>? on_recieved,
        Action<T> store,
        int gone_code = ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // The false comes before this method returns, so callers must be ready for on_recieved at
        // once.
        if (string.IsNullOrEmpty(profile_id))
            on_recieved?.Invoke(false);
        else
            Ask(command, request, on_recieved, store, gone_code);
    }

    /// <summary>
    /// Fetches the team's home first and changes screens after that, so the next screen finds the
    /// new data. From the member list it leads to the team's home, from elsewhere to the member
    /// list; if the fetch fails the player stays where he is.
    /// </summary>
    private void updateTeamHomeComebackMemberList() =>
        RequestTeamHome(
            is_received =>
            {
                if (!is_received)
                    return;
                if (SceneStock.GetActiveSceneObject()?.SceneID == SceneID.TeamMemberList)
                    MenuTeamHome.ChangeScene(this);
                else
                {
                    MenuTeamMemberList.ChangeScene(this, filter: null, sort: null, SceneID.TeamHome, 1);
                    // Below a card it stands already.
                    SceneStock.GetSceneObject(SceneID.TeamMemberList)?.FindFacade<MenuTeamMemberList>()?.ShowAnew();
                }
            },
            pointcheck: false
        );

    /// <summary>Who leads has changed since the list was fetched: somebody stepped down, or the player did on another device.</summary>
    private static bool IsAboutPositions(int code) =>
        code
            is ErrorCode.GAME_TEAM_POSITION_IS_NOT_LEADER
                or ErrorCode.GAME_TEAM_POSITION_IS_NOT_LEADER_OR_SUB_LEADER
                or ErrorCode.GAME_TEAM_POSITION_IS_NOT_SUB_LEADER
                or ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER;

    private void ShowMembersAnew()
    {
        // Has to come before the request, or the home could be answered from the cache with the
        // old members.
        Network.HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>();
        RequestTeamHome(
            static is_received =>
            {
                // The member list is looked up when the answer is there; if it is no longer open,
                // nothing is redrawn.
                if (is_received)
                    SceneStock.GetSceneObject(SceneID.TeamMemberList)?.FindFacade<MenuTeamMemberList>()?.ShowAnew();
            },
            pointcheck: false
        );
    }

    // The team itself

    public void RequestTeamDelete(int team_id, Action<bool>? on_recieved) =>
        Ask(Api.TeamDelete, new() { teamId = team_id }, on_recieved, answer => TeamExtension = new TeamExtension { team = answer.team });

    /// <summary>
    /// The badge goes out as its enum number, Invate as 1 and NewJoin as 3, so renumbering
    /// BadgeType would change what the server is told. Nothing of the answer is stored.
    /// </summary>
    public void RequestTeamConfirmBadge(BadgeType badge_type, Action<bool>? on_recieved) =>
        Ask(Api.TeamConfirmBadge, new() { badge = (int)badge_type }, on_recieved);

    public void RequestIsTeamLeader(Action<bool>? on_recieved) =>
        Ask(Api.TeamIsTeamLeader, request: null, on_recieved, answer => ProfileIsTeamLeader = answer.isTeamLeader);
}
