/*
 * Turns the client's team requests into changes of stored documents: a player applies, withdraws
 * or answers an invitation, and a leader or sub-leader invites people and answers applicants. A
 * waiting request of a player is held twice, in the team's Applicants or Invited and in the
 * player's Applications or Invitations, so a handler that ends one has to clear and save both
 * sides. Computer racers have UserId 0 and no membership here, so for them the team's list is all
 * there is. The leader's handlers get the team through Lead and pull the waiting entry out with
 * Take; Invite and Check share HindranceTo. Teams does the joining and telling, and TeamRecords
 * builds the lists for the answers.
 */
namespace Tavrin.Server.Teams;

/// <summary>Asking to join, inviting, and the answers.</summary>
public sealed class TeamRequestCommands : CommandGroup
{
    /// <summary>
    /// Values of status in the answer to Ask; the list of waiting applications is only sent along
    /// with Asked.
    /// </summary>
    private const int Joined = 0,
        Asked = 1;

    /// <summary>More racers than any list shows at once.</summary>
    private const int MostChecked = 300;

    /// <summary>
    /// Ends in one of two ways: an open team or an earlier invitation lets the player in at once,
    /// otherwise an application is stored. The limits on waiting applications are checked only on
    /// the second way, because the first leaves nothing waiting.
    /// </summary>
    [Command("team/join/request")]
    public ApiTavrinResponseTeamJoinRequest Ask(Request request, ApiTavrinRequestTeamJoinRequest body)
    {
        Teams teams = request.Service<Teams>();
        // Reading the membership drops the ids of dissolved teams, so these don't count towards
        // the limit on applications below.
        MembershipDocument membership = teams.Membership;
        request.Require(membership.TeamId == 0, ErrorCode.GAME_TEAM_USER_HAS_JOINING_OTHER_TEAM);
        TeamDocument team = teams.Get(body.teamId);
        request.Require(team.Members.Count < Teams.Most, ErrorCode.GAME_TEAM_MEMBER_UPPER_LIMIT);
        bool isInvited = membership.Invitations.Contains(body.teamId); // both want it: nobody needs to wait
        // An invitation outweighs having left today; without one, the counter that Leave raised
        // blocks the player until the day changes.
        if (!isInvited && teams.HasJustLeft(team))
            throw new Refusal(
                ErrorCode.GAME_TEAM_DOES_NOT_ACCEPT_THE_APPLICATION,
                "You were in this team today. From tomorrow on you can come back. "
            );
        // Since decides when a team led by a computer racer answers: Settle only takes
        // applications from an earlier clock hour. One made at second 7100 (hour 1) can be
        // answered from second 7200 (hour 2) on.
        TeamMate own = new() { UserId = request.UserId, Since = request.Now };
        if (team.IsOpen || isInvited)
        {
            // Join also withdraws the player's other applications and invitations, so nothing has
            // to be cleared here.
            teams.Join(team, own);
            return new ApiTavrinResponseTeamJoinRequest { status = Joined };
        }
        request.Require(!membership.Applications.Contains(body.teamId), ErrorCode.GAME_TEAM_REQUESTED_TO_JOIN_TEAM);
        // With a limit of 5, a player who has 4 waiting may send one more, and the next is
        // refused.
        request.Require(membership.Applications.Count < Teams.MostApplications, ErrorCode.GAME_TEAM_USER_JOIN_UPPER_LIMIT);
        request.Require(team.Applicants.Count < Teams.MostRequests, ErrorCode.GAME_TEAM_JOIN_RECEIVE_UPPER_LIMIT);
        // Apply saves only the team's side and flags the news for a leader who is a player; the
        // player's own side follows here.
        teams.Apply(team, own);
        membership.Applications.Add(body.teamId);
        request.Store.Save(membership);
        return new ApiTavrinResponseTeamJoinRequest
        {
            status = Asked,
            userRequestJoinList = request.Service<TeamRecords>().Full(membership.Applications),
        };
    }

    [Command("team/join/cancel")]
    public ApiTavrinResponseTeamJoinCancel Withdraw(Request request, ApiTavrinRequestTeamJoinCancel body)
    {
        Teams teams = request.Service<Teams>();
        MembershipDocument membership = teams.Membership;
        // Remove is both the test and the change: it gives false if the id isn't in the list, and
        // the request is refused before anything is saved.
        request.Require(membership.Applications.Remove(body.teamId), ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST);
        request.Store.Save(membership);
        if (teams.Find(body.teamId) is { } team)
        {
            team.Applicants.RemoveAll(applicant => applicant.UserId == request.UserId);
            request.Store.Save(team);
        }
        return new ApiTavrinResponseTeamJoinCancel { userRequestJoinList = request.Service<TeamRecords>().Full(membership.Applications) };
    }

    [Command("team/join/approval")]
    public ApiTavrinResponseTeamJoinApproval Accept(Request request, ApiTavrinRequestTeamJoinApproval body)
    {
        // Lead brings the team up to date before it returns it, so applicants who have found
        // another team meanwhile are gone from the list before Take searches it.
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        TeamMate applicant = Take(request, team, team.Applicants, body.targetProfileId, ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST);
        request.Service<Teams>().Accept(team, applicant);
        return new ApiTavrinResponseTeamJoinApproval
        {
            memberList = request.Service<TeamRecords>().Members(team),
            teamRequestJoinList = request.Service<TeamRecords>().Profiles(team.Applicants),
        };
    }

    [Command("team/join/reject")]
    public ApiTavrinResponseTeamJoinReject Decline(Request request, ApiTavrinRequestTeamJoinReject body)
    {
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        TeamMate applicant = Take(request, team, team.Applicants, body.profileId, ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST);
        if (applicant.UserId != 0)
        {
            MembershipDocument membership = request.Service<Teams>().Of(applicant.UserId);
            // Team ids are long in the document but int in the membership lists, hence the cast.
            membership.Applications.Remove((int)team.Id);
            request.Store.Save(membership);
            request.Service<Teams>().Tell(applicant, team, "TEXT_ID_TEAM_NOTICE_DECLINED");
        }
        return new ApiTavrinResponseTeamJoinReject { teamRequestJoinList = request.Service<TeamRecords>().Profiles(team.Applicants) };
    }

    [Command("team/invite/request")]
    public ApiTavrinResponseTeamInviteRequest Invite(Request request, ApiTavrinRequestTeamInviteRequest body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Lead(subLeadersToo: true);
        // A profile id that belongs to nobody gets the same refusal as a racer who already has a
        // team.
        TeamMate who = teams.Who(body.targetProfileId) ?? throw new Refusal(ErrorCode.GAME_TEAM_DOES_NOT_REQUEST_USER_HAS_JOINING_TEAM);
        int hindrance = HindranceTo(request, team, who);
        if (hindrance != 0)
            throw new Refusal(hindrance, TextOf(hindrance));
        // Who returns a new TeamMate without a time. Settle needs it for computer racers: they
        // answer once the hour of the invitation has passed, and the time also goes into the seed
        // of their answer.
        who.Since = request.Now;
        if (who.UserId != 0)
        {
            MembershipDocument membership = teams.Of(who.UserId);
            membership.Invitations.Add((int)team.Id);
            request.Store.Save(membership);
        }
        team.Invited.Add(who);
        request.Store.Save(team);
        return new ApiTavrinResponseTeamInviteRequest { teamRequestInviteList = request.Service<TeamRecords>().Profiles(team.Invited) };
    }

    [Command("team/invite/cancel")]
    public ApiTavrinResponseTeamInviteCancel Uninvite(Request request, ApiTavrinRequestTeamInviteCancel body)
    {
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        TeamMate invited = Take(request, team, team.Invited, body.targetProfileId, ErrorCode.GAME_TEAM_INVITE_REQUEST_DOES_NOT_EXIST);
        if (invited.UserId != 0)
        {
            MembershipDocument membership = request.Service<Teams>().Of(invited.UserId);
            membership.Invitations.Remove((int)team.Id);
            request.Store.Save(membership);
        }
        return new ApiTavrinResponseTeamInviteCancel { teamRequestInviteList = request.Service<TeamRecords>().Profiles(team.Invited) };
    }

    [Command("team/invite/approval")]
    public ApiTavrinResponseTeamInviteApproval Follow(Request request, ApiTavrinRequestTeamInviteApproval body)
    {
        Teams teams = request.Service<Teams>();
        request.Require(teams.Membership.TeamId == 0, ErrorCode.GAME_TEAM_USER_HAS_JOINING_OTHER_TEAM);
        request.Require(teams.Membership.Invitations.Contains(body.teamId), ErrorCode.GAME_TEAM_INVITE_REQUEST_DOES_NOT_EXIST);
        TeamDocument team = teams.Get(body.teamId);
        // Join checks the team's size, sets Since itself and clears the invitation on both sides
        // through Withdraw, so this handler removes and saves nothing.
        teams.Join(team, new TeamMate { UserId = request.UserId });
        return new ApiTavrinResponseTeamInviteApproval { team = request.Service<TeamRecords>().Full(team) };
    }

    [Command("team/invite/reject")]
    public ApiTavrinResponseTeamInviteReject Refuse(Request request, ApiTavrinRequestTeamInviteReject body)
    {
        Teams teams = request.Service<Teams>();
        MembershipDocument membership = teams.Membership;
        request.Require(membership.Invitations.Remove(body.teamId), ErrorCode.GAME_TEAM_INVITE_REQUEST_DOES_NOT_EXIST);
        request.Store.Save(membership);
        if (teams.Find(body.teamId) is { } team)
        {
            team.Invited.RemoveAll(invited => invited.UserId == request.UserId);
            request.Store.Save(team);
            // The leader gets this notice only if he is a player; Join deletes it unread if the
            // racer comes in after all.
            teams.TellRefusal(team);
        }
        return new ApiTavrinResponseTeamInviteReject
        {
            userRequestInviteList = request.Service<TeamRecords>().Full(membership.Invitations),
        };
    }

    /// <summary>-1 only asks.</summary>
    [Command("team/invite/refuse")]
    public ApiTavrinResponseTeamInviteRefuse Quiet(Request request, ApiTavrinRequestTeamInviteRefuse body)
    {
        // 0 allows invitations and anything above refuses them; a negative value skips the save
        // and returns the stored setting. Invitations already waiting stay, as only HindranceTo
        // reads the setting.
        if (body.invite >= 0)
        {
            request.Player.TakesNoInvitations = body.invite > 0;
            request.Store.Save(request.Player);
        }
        return new ApiTavrinResponseTeamInviteRefuse { invite = request.Player.TakesNoInvitations ? 1 : 0 };
    }

    [Command("team/invite/check", Reads = true)]
    public ApiTavrinResponseTeamInviteCheck Check(Request request, ApiTavrinRequestTeamInviteCheck body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument? team = teams.Own;
        // 0 stands for a plain member as well as for no team; Look tells the two apart by testing
        // the team first.
        int position = team is null ? 0 : teams.Mate(team)?.Position ?? 0;
        return new ApiTavrinResponseTeamInviteCheck
        {
            position = position,
            checkList = [.. body.profileIdList.Take(MostChecked).Select(Look)],
        };

        // Tests what concerns the asking player before the racer, since HindranceTo needs a team.
        // It then uses the same checks as Invite, so the list gives the reason that an invitation
        // would be refused with.
        InviteCheck Look(string id)
        {
            int hindrance =
                team is null ? ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM
                : position == 0 ? ErrorCode.GAME_TEAM_POSITION_IS_NOT_LEADER_OR_SUB_LEADER
                : teams.Who(id) is { } who ? HindranceTo(request, team, who)
                : ErrorCode.GAME_TEAM_DOES_NOT_REQUEST_USER_HAS_JOINING_TEAM;
            return new InviteCheck
            {
                profileId = id,
                inviteAble = hindrance == 0,
                reason = hindrance == 0 ? "" : TextOf(hindrance).TrimEnd(),
            };
        }
    }

    /// <summary>Why the team can't invite somebody; 0 if it can.</summary>
    private static int HindranceTo(Request request, TeamDocument team, TeamMate who)
    {
        // The first match wins, so the order matters. Whoever is already invited hears that even
        // when the list is full, and computer racers must leave with 0 before the last two checks,
        // which read documents that belong to players.
        Teams teams = request.Service<Teams>();
        return teams.TeamOf(who) != 0 ? ErrorCode.GAME_TEAM_DOES_NOT_REQUEST_USER_HAS_JOINING_TEAM
            : team.Members.Count >= Teams.Most ? ErrorCode.GAME_TEAM_MEMBER_UPPER_LIMIT
            : team.Invited.Exists(who.Is) ? ErrorCode.GAME_TEAM_REQUESTED_TO_INVITE_USER
            : team.Applicants.Exists(who.Is) ? ErrorCode.GAME_TEAM_REQUESTED_TO_JOIN_TEAM
            : team.Invited.Count >= Teams.MostRequests ? ErrorCode.GAME_TEAM_INVITE_UPPER_LIMIT
            : who.UserId == 0 ? 0
            : request.Store.Find<PlayerDocument>(who.UserId)!.TakesNoInvitations ? ErrorCode.GAME_TEAM_USER_REFUSE_INVITE
            : teams.Of(who.UserId).Invitations.Count >= Teams.MostRequests ? ErrorCode.GAME_TEAM_USER_INVITE_RECEIVE_UPPER_LIMIT
            : 0;
    }

    /// <summary>The other one's request is told otherwise than the player's own.</summary>
    private static string TextOf(int hindrance) =>
        hindrance == ErrorCode.GAME_TEAM_REQUESTED_TO_JOIN_TEAM
            ? "This racer has asked to join.\nAccept the request: \"Members\", \"Requests\". "
            : RefusalTexts.For(hindrance);

    /// <summary>
    /// Takes a racer off one of the team's own waiting lists and saves the team, or refuses with
    /// the given code if the profile is unknown or not waiting. Entries are compared with Is
    /// because Who builds a new object; the stored entry is returned. The player's membership is
    /// left to the caller.
    /// </summary>
    private static TeamMate Take(Request request, TeamDocument team, List<TeamMate> waiting, string profileId, int code)
    {
        TeamMate? found = request.Service<Teams>().Who(profileId) is { } who ? waiting.Find(who.Is) : null;
        request.Require(found is not null, code);
        waiting.Remove(found);
        request.Store.Save(team);
        return found;
    }
}
