using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The team's data as a whole, and how calls are sent.
public sealed partial class MenuTeamManager
{
    private readonly SingleRequest m_request = new();

    internal bool CanSend => !m_request.IsBusy && SceneObject != null;

    /// <summary>A call whose caller only wants to know whether it worked.</summary>
    private void Ask<TRequest, T>(
        Command<TRequest, T> command,
        TRequest? request,
        Action<bool>? on_recieved,
        Action<T>? store = null,
        int gone_code = 0
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (!CanSend)
        {
            on_recieved?.Invoke(false);
            return;
        }
        m_request.Send(SceneObject, command, request, (answer, code) =>
        {
            if (answer is not null)
                store?.Invoke(answer);
            else if (gone_code != 0 && code == gone_code)
                updateTeamHomeComebackMemberList();
            else if (gone_code != 0 && IsAboutPositions(code))
                ShowMembersAnew();
            else if (gone_code == 0)
                LeaveWork(code);
            on_recieved.SafeInvoke(answer is not null);
        });
    }

    /// <param name="pointcheck">The player sees the points now: they are told once.</param>
    public void RequestTeamHome(Action<bool>? on_recieved, bool pointcheck)
    {
        if (SceneObject == null)
            return;
        if (m_request.IsBusy)
        {
            on_recieved?.Invoke(false);
            return;
        }
        m_request.Send(SceneObject, Api.TeamSimpleHome, new() { pointCheck = pointcheck ? 1 : 0 }, (home, _) =>
        {
            if (home is not null)
                Take(home, pointcheck);
            on_recieved.SafeInvoke(home is not null);
        });
        JoinRequestTeamList = null;
        InviteRequestTeamList = null;
    }

    /// <summary>After news of its members: what is kept is older than they are.</summary>
    internal void RequestNewTeamHome(Action<bool>? on_recieved)
    {
        HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>();
        RequestTeamHome(on_recieved, pointcheck: false);
    }

    /// <summary>For who waits: others invite him, or take him in. Nothing is told when it fails.</summary>
    internal void LookForNews(Action on_known)
    {
        if (SceneObject is not { } scene)
            return;
        HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>();
        HTTPConnection call = scene.Send(Api.TeamSimpleHome, new(), home =>
        {
            if (home is null || m_request.IsBusy)
                return;
            if (IsTeamJoin() && home.team?.team is not { userTeamId: not 0 })
                return; // who is out of it hears so at his next touch
            Take(home, pointcheck: false);
            on_known();
        });
        call.IsUnawaited = call.IsRefresh = true;
    }

    private void Take(ApiTavrinResponseTeamSimpleHome home, bool pointcheck)
    {
        JoinRequestTeamList = home.userRequestJoinList;
        InviteRequestTeamList = home.userRequestInviteList;
        PolicyTextList = [.. home.policyList.Select(static id => TextTable.GetText(id))];
        ReceptionistTextList = [.. home.statusList.Select(static id => TextTable.GetText(id))];
        RegionTextList = [.. home.regionList.Select(static id => TextTable.GetText(id))];
        TeamExtension = home.team.DeepClone();
        if (OwnTeamId != (TeamInfo?.userTeamId ?? 0))
            UserDataHolder.UserInfo.SetDirty(); // others have taken the player in, or removed him
        LeaderFirstSortTeamMemberList(TeamInfo?.memberList);
        JoinTeamRequestUserListForLeader = home.teamRequestJoinList;
        InviteTeamRequestUserListForLeader = home.teamRequestInviteList;
        IsRequestAcceptedBadge = home.isRequestAcceptedBadge;
        IsInviteReceivedBadge = home.isInviteReceivedBadge;
        IsLeaderTransferredBadge = home.isLeaderTransferredBadge;
        IsSubLeaderDecidedBadge = home.isSubLeaderDecidedBadge;
        IsNewRequestBadge = home.isNewRequestBadge;
        TeamCreateableDatetime = home.teamCreateableDatetime;
        TeamCourseHome = home.teamCourse;
        TeamBattleTop = home.hijackTopList?.FirstOrDefault();
        SeasonTeamPoint = home.seasonTeamPoint;
        TotalTeamPoint = home.totalTeamPoint;
        TeamPointSeason = home.teamPointSeason;
        if (pointcheck)
        {
            GetTeamPoint = home.getTeamPoint;
            IsReceivableTeamPointReward = home.isReceivableTeamPointReward;
        }
    }

    // Chat

    /// <summary>Whether the game has told the team something since the last look.</summary>
    public bool CheckChatInfo(MenuChatManager? chat)
    {
        if (chat is not { SavedChatPostInfoList: { Count: > 0 } posts })
            return false;
        bool has_news = posts
            .AsEnumerable()
            .Reverse()
            .TakeWhile(post => post.Post.timestamp > LastCheckedPostAt)
            .Any(static post => post.Json?.GetJsonType() == ChatPostBodyJson.JsonType.teamAnnounce);
        LastCheckedPostAt = chat.SavedChatLastPost?.timestamp ?? 0;
        if (has_news)
            HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>(); // the team was asked for before they came
        return has_news;
    }

    /// <summary>Screens call this when their chat strip has fetched; true when the team's data is new.</summary>
    public void OnRequestedChatFetch(bool requested_fetch, Action<bool> on_finished)
    {
        if (requested_fetch && Footer.GetChatTop() is { } strip && CheckChatInfo(strip.ChatManager))
            UpdateChatMemberList(() => on_finished.SafeInvoke(true));
        else
            on_finished(false);
    }

    public void UpdateChatMemberList(Action on_finished) =>
        RequestNewTeamHome(is_received =>
        {
            if (is_received && TeamInfo is { } team)
                Footer.GetChatTop()?.ChangeMemberList(GetChatMemberList(team), team.leaderProfileId);
            on_finished.SafeInvoke();
        });

    /// <summary>Everybody else in the team.</summary>
    public static List<ChatMemberInfo>? GetChatMemberList(Team? team)
    {
        string own = OwnProfileId;
        return team
            ?.memberList.Select(static member => member?.userProfile)
            .OfType<UserProfile>()
            .Where(profile => profile.profileId != own)
            .Select(static profile => new ChatMemberInfo(profile.profileId, profile.name))
            .ToList();
    }

    /// <summary>What most of the team's screens do with the footer's chat strip while they stand.</summary>
    internal void StartChat(Action update_view)
    {
        if (!IsTeamJoin() || Footer.GetChatTop() is not { } strip)
            return;
        strip.StartTeamChat(TeamInfo, fetched => OnRequestedChatFetch(fetched, is_new =>
                {
                    if (is_new)
                        update_view();
                }), UpdateChatMemberList);
        strip.StartPolling(true);
    }

    /// <summary>The player is no longer in the team: nothing that stands or is kept of it holds any more. The way in tells what to do
    /// now.</summary>
    internal static void LeaveScreens()
    {
        HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>();
        Footer.GetChatTop()?.StopChat();
        foreach (SceneID above in (SceneID[])[SceneID.ProfileCard, SceneID.TeamDetails, SceneID.UserCupEntryChat])
            SceneStock.GetSceneObject(above)?.CloseSelfScene();
        foreach (Transform dialog in DialogRoot.GetInstance?.Transform.Children.ToArray() ?? [])
            if (dialog.GetComponent<SelectDialog>() is null) // the message about it stays
                EngineObject.Destroy(dialog.GameObject);
        SceneID[] screens = [SceneID.TeamTop, SceneID.TeamHome, SceneID.TeamBattleMain, SceneID.TeamBattleTeamInfo];
        screens.Select(SceneStock.GetSceneObject).FirstOrDefault(static screen => screen.IsAlive())?.ChangeScene(SceneID.TeamTop);
    }

    /// <summary>After a refusal: who leads no more, has gone, or was taken in while he founded or looked for a team learns at the way in
    /// how he stands now.</summary>
    internal static void LeaveWork(int code)
    {
        if (
            !IsAboutPositions(code)
                && code is not (ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM or ErrorCode.GAME_TEAM_USER_HAS_JOINING_OTHER_TEAM)
            || TouchCover.Instance is { IsSceneAwaited: true } // a screen that only opens leads back itself
        )
            return;
        SceneID[] screens = [SceneID.TeamCourse, SceneID.TeamCreate, SceneID.TeamSearch, SceneID.TeamRequestJoinOrInviteList];
        if (screens.Select(SceneStock.GetSceneObject).FirstOrDefault(static screen => screen.IsAlive()) is not { } left)
            return;
        SceneStock.GetSceneObject(SceneID.TeamDetails)?.CloseSelfScene();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false, left);
    }

    /// <summary>A screen that goes hears of the chat no more.</summary>
    internal static void ForgetChat()
    {
        if (Footer.GetChatTop() is not { } strip)
            return;
        strip.SetOnRequestedFetch(null);
        strip.SetUpdateMemberList(null);
    }
}
