/*
 * Answers a player's requests to found, find, change, run and leave a team, and shows the team's
 * home, badges and season rewards. Most handlers get the team and the caller's place in it from
 * Teams, refuse through request.Require before they change anything, and build the answer with
 * TeamRecords. Create and Change share the checks in Describe, while Home, Receive and Login share
 * the reward reckoning: Due only works out what is owed, Take also moves the season's counter.
 * Start has to fill the reward list before those run. News flags and invitations live in the
 * player's MembershipDocument, which Home and Badges read and Seen clears of news.
 */
using Tavrin.Server.Missions;
using Tavrin.Server.Profiles;
using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>Founding, running and leaving teams, their home and their points.</summary>
public sealed class TeamCommands : CommandGroup, IRooms, IBadges
{
    /// <summary>
    /// The lengths count characters. MostLines counts lines rather than line breaks, so a comment
    /// may hold five breaks, which makes six lines.
    /// </summary>
    private const int LongestName = 18,
        LongestShortName = 4,
        LongestComment = 100,
        MostLines = 6;
    /// <summary>
    /// A day in seconds. Rest adds it to the moment of disbanding, and Create and Home reckon with
    /// the same span, so all three have to keep using one value.
    /// </summary>
    private const int BetweenTeams = 86400;

    /// <summary>Nobody reads a longer list; the search has filters.</summary>
    private const int MostFound = 100;

    /// <summary>The map after which teams open, and the chance in percent that one invites a player on a day.</summary>
    private const int OpensWith = 1020,
        Invitation = 30;

    /// <summary>
    /// Names the counter, kept per season, of how many entries at the head of m_rewards are done
    /// with. It holds a position in the list, not points.
    /// </summary>
    private const string RewardsTaken = "team.reward";

    /// <summary>
    /// The numbers arrive as textType in a request. Check refuses one that has no member here, so a
    /// new kind of text needs its member first.
    /// </summary>
    private enum TextType
    {
        Name = 0,
        ShortName = 1,
        Comment = 2,
    }

    /// <summary>
    /// The numbers arrive as badge in a request, and Seen refuses those without a member here, 2
    /// among them.
    /// </summary>
    private enum BadgeType
    {
        Invitation = 1,
        Applicant = 3,
    }

    /// <summary>
    /// The order of the rows matters: the counter in RewardsTaken is an index into this list, and
    /// Take treats the last reward due as the furthest one. Rows should therefore rise by
    /// needTeamPoint, and moving or inserting one during a season changes what the players'
    /// counters mean.
    /// </summary>
    private List<TeamPointReward> m_rewards = [];

    /// <summary>
    /// Badges builds the name of the team's room from the same word, a colon and the team id, so
    /// the two have to change together.
    /// </summary>
    public string Word => "team";

    public override void Start() =>
        m_rewards = [
            .. Server
                .Economy.Rows("team.reward")
                .Select(row => new TeamPointReward { needTeamPoint = row.Int("needTeamPoint"), rewardList = row.Items("rewardList") }),
        ];

    /// <summary>
    /// The id goes through Same first, then the team is brought up to the present. Reading and
    /// writing are treated alike here, as writes plays no part.
    /// </summary>
    public void Enter(Request request, long id, bool writes)
    {
        Teams teams = request.Service<Teams>();
        teams.CatchUp(teams.Same(id), request.Now);
    }

    public bool Holds(Request request, long id, string profileId) =>
        request.Service<Teams>().Get().Members.Exists(member => request.Service<Teams>().ProfileOf(member) == profileId);

    /// <summary>
    /// The answer is built in two steps. What a player without a team needs, such as applications,
    /// invitations, choices and the season, is filled first and returned alone if there is no team;
    /// the rest needs a team and its points. The rewards are only looked at through Due, so opening
    /// the home takes none of them.
    /// </summary>
    [Command("team/simple/home")]
    public ApiTavrinResponseTeamSimpleHome Home(Request request, ApiTavrinRequestTeamSimpleHome body)
    {
        Teams teams = request.Service<Teams>();
        TeamRecords records = request.Service<TeamRecords>();
        TeamDocument? team = teams.Own;
        MembershipDocument membership = teams.Membership;
        Window season = teams.Season;
        ApiTavrinResponseTeamSimpleHome answer = new()
        {
            userRequestJoinList = records.Short(membership.Applications),
            userRequestInviteList = records.Short(membership.Invitations),
            policyList = TeamTexts.Policies,
            regionList = TeamTexts.Regions,
            statusList = TeamTexts.Receptions,
            isRequestAcceptedBadge = membership.Has(TeamNews.Accepted),
            isInviteReceivedBadge = membership.Invitations.Count > 0,
            isLeaderTransferredBadge = membership.Has(TeamNews.MadeLeader),
            isSubLeaderDecidedBadge = membership.Has(TeamNews.MadeSubLeader),
            isNewRequestBadge = HasNewApplicants(teams, team),
            teamCreateableDatetime = (int)membership.MayFoundAt,
            teamPointSeason = new TeamPointSeason
            {
                teamPointSeasonId = (int)season.Number,
                firstAt = season.Start,
                lastAt = season.End,
                teamPointRewardList = m_rewards,
            },
        };
        answer.hijackTopList = [TeamBattleCommands.Top(request, team)];
        if (team is null)
            return answer;

        teams.Welcome(team);
        if (teams.Mate(team)?.Position == TeamMate.LeaderPosition)
            answer.teamCreateableDatetime = (int)request.Now + BetweenTeams; // if the team is disbanded now
        answer.team = new TeamExtension { team = records.Full(team), teamBattle = TeamBattleCommands.Standing(request, (int)team.Id) };
        answer.teamRequestJoinList = records.Profiles(team.Applicants);
        answer.teamRequestInviteList = records.Profiles(team.Invited);
        answer.seasonTeamPoint = teams.PointsOf(team, season.Period);
        answer.totalTeamPoint = teams.PointsOf(team, Counters.Ever);
        answer.isReceivableTeamPointReward = Due(request, team, season).Count > 0;
        answer.teamCourse = CourseHome(request, team);
        // The points news is fetched only when the client asks for it, otherwise getTeamPoint
        // keeps its default.
        if (body.pointCheck == 1)
            answer.getTeamPoint = teams.TellPoints();
        return answer;
    }

    /// <summary>
    /// Pays out the running season only; rewards left over from earlier seasons come as presents in
    /// Login. With nothing due the counter stays put and the list in the answer is empty.
    /// </summary>
    [Command("teamPoint/receiveReward")]
    public ApiTavrinResponseTeamPointReceiveReward Receive(Request request, ApiTavrinRequestTeamPointReceiveReward body)
    {
        Teams teams = request.Service<Teams>();
        Window season = teams.Season;
        List<TeamPointReward> due = Take(request, teams.Get(), season);
        request.Ledger.Give(due.SelectMany(reward => reward.rewardList));
        return new ApiTavrinResponseTeamPointReceiveReward { teamPointSeasonId = (int)season.Number, teamPointRewardList = due };
    }

    /// <summary>
    /// Works out what is due and marks it as taken in one go, so the caller has to hand over what
    /// it returns. The team must be one the player belongs to, since Due relies on finding the
    /// mate.
    /// </summary>
    private List<TeamPointReward> Take(Request request, TeamDocument team, Window season)
    {
        List<TeamPointReward> due = Due(request, team, season);
        if (due.Count > 0)
        {
            // The counter is raised by the difference that brings it just past the last reward
            // due. With rewards at 100, 200 and 300 points, 150 points before joining and 250 now,
            // only the second is due: its index is 1, so a counter at 0 rises by 1 + 1 - 0 = 2.
            // The first is passed over for good, and the third stays open.
            long taken = request.Counters.Used(RewardsTaken, season.Period);
            request.Counters.Use(RewardsTaken, season.Period, 1 + m_rewards.IndexOf(due[^1]) - taken);
        }
        return due;
    }

    /// <summary>Rewards that the team has reached while the player was in it. None comes twice in a season, whatever the team.</summary>
    private List<TeamPointReward> Due(Request request, TeamDocument team, Window season)
    {
        Teams teams = request.Service<Teams>();
        // Someone who joined after the season had ended took no part in it. Login asks about past
        // seasons too, so this does happen.
        if (teams.Mate(team)!.Since >= season.End)
            return [];
        int points = teams.PointsOf(team, season.Period);
        // A member from before the season counts from zero. Whoever joined during it has to get
        // past PointsBefore first, so rewards the team had already reached don't count: with 150
        // before and 250 now, a reward at 150 is left out and one at 250 is included.
        int before = teams.Mate(team)!.Since < season.Start ? 0 : teams.Membership.PointsBefore;
        return
        [
            .. m_rewards
                .Skip((int)request.Counters.Used(RewardsTaken, season.Period))
                .Where(reward => reward.needTeamPoint > before && reward.needTeamPoint <= points),
        ];
    }

    [Command("team/create")]
    public ApiTavrinResponseTeamCreate Create(Request request, ApiTavrinRequestTeamCreate body)
    {
        Teams teams = request.Service<Teams>();
        request.Require(teams.Membership.TeamId == 0, ErrorCode.GAME_TEAM_USER_HAS_JOINING_OTHER_TEAM);
        // The wait holds only within the day before MayFoundAt. After disbanding at 1000000 the
        // limit is 1086400, and founding is refused from 1000000 up to 1086399. A clock that
        // stands earlier than the disbanding passes by the second condition, so a clock set back
        // can't lock the player out for longer than a day.
        request.Require(
            request.Now >= teams.Membership.MayFoundAt || request.Now < teams.Membership.MayFoundAt - BetweenTeams,
            ErrorCode.GAME_TEAM_DURING_CREATION_LIMIT_PERIOD
        );
        request.Require(!Texts.IsBlank(body.name), ErrorCode.GAME_TEAM_NAME_EMPTY);
        // The length is taken before the name is trimmed, so blanks at either end count towards
        // the limit.
        request.Require(body.name.Length <= LongestName, ErrorCode.GAME_TEAM_NAME_OVER_MAX_LENGTH);
        request.Require(Texts.IsAllowed(body.name), ErrorCode.GAME_TEAM_NAME_CONTAINS_NGWORD);
        TeamDocument team = new()
        {
            Id = request.Store.NextId<TeamDocument>(0, first: WorldTeams.FirstOwn),
            Name = body.name.Trim(),
            SettledUntil = request.Now,
            CourseSince = request.Now,
            HasOwnPoints = true,
        };
        // Describe can still refuse, so it comes before Join makes the player a member and leader.
        Describe(request, team, body.shortName, body.emblem, body.comment, body.policy, body.status, body.region);
        teams.Join(team, new TeamMate { UserId = request.UserId }, TeamMate.LeaderPosition);
        return new ApiTavrinResponseTeamCreate { team = request.Service<TeamRecords>().Full(team) };
    }

    [Command("team/set")]
    public ApiTavrinResponseTeamSet Change(Request request, ApiTavrinRequestTeamSet body)
    {
        request.Service<Teams>().Same(body.teamId);
        TeamDocument team = request.Service<Teams>().Lead(subLeadersToo: true);
        Describe(request, team, body.shortName, body.emblem, body.comment, body.policy, body.status, body.region);
        // The new description is stored before applicants are let in. They are taken from the
        // front of the list, up to the free places: with two places and five waiting, the first
        // two are accepted. ToList makes a copy, so that accepting someone can't disturb the loop
        // by changing Applicants.
        request.Store.Save(team);
        // A team that takes everybody lets nobody wait.
        foreach (TeamMate applicant in team.IsOpen ? team.Applicants.Take(Teams.Most - team.Members.Count).ToList() : [])
            request.Service<Teams>().Accept(team, applicant);
        return new ApiTavrinResponseTeamSet { team = request.Service<TeamRecords>().Full(team) };
    }

    /// <summary>
    /// Lets the client test a text before sending the whole form. Only short names are measured
    /// here; the lengths of names and comments are checked in Create and Describe. Line breaks are
    /// allowed for comments alone.
    /// </summary>
    [Command("team/isNgWord", Reads = true)]
    public ApiTavrinResponseTeamIsNgWord Check(Request request, ApiTavrinRequestTeamIsNgWord body)
    {
        request.Require(Enum.IsDefined((TextType)body.textType), ErrorCode.GAME_TEAM_TEXT_TYPE_DOES_NOT_EXIST);
        request.Require(!Texts.IsBlank(body.text), ErrorCode.GAME_TEAM_TEXT_IS_EMPTY);
        if (body.textType == (int)TextType.ShortName)
            CheckShortName(request, body.text);
        request.Require(
            Texts.IsAllowed(body.text, severalLines: body.textType == (int)TextType.Comment),
            ErrorCode.GAME_TEAM_TEXT_CONTAINS_NGWORD
        );
        return new ApiTavrinResponseTeamIsNgWord();
    }

    [Command("team/isTeamLeader", Reads = true)]
    public ApiTavrinResponseTeamIsTeamLeader IsLeader(Request request)
    {
        Teams teams = request.Service<Teams>();
        return new ApiTavrinResponseTeamIsTeamLeader
        {
            isTeamLeader = teams.Own is { } team && teams.Mate(team)?.Position == TeamMate.LeaderPosition,
        };
    }

    [Command("team/search", Reads = true)]
    public ApiTavrinResponseTeamSearch Find(Request request, ApiTavrinRequestTeamSearch body)
    {
        TeamDocument team = request.Service<Teams>().Get(body.teamId);
        return new ApiTavrinResponseTeamSearch
        {
            team = new TeamExtension
            {
                team = request.Service<TeamRecords>().Full(team),
                teamBattle = TeamBattleCommands.Standing(request, body.teamId),
            },
        };
    }

    /// <summary>
    /// A negative policy, status or region leaves that condition out. Status 0 finds open teams and
    /// a higher one finds closed teams, matching how Describe sets IsOpen. Sorting comes before the
    /// cut, so the list keeps the largest teams, or the smallest with filter 1.
    /// </summary>
    [Command("team/simple/searchConditions", Reads = true)]
    public ApiTavrinResponseTeamSimpleSearchConditions Search(Request request, ApiTavrinRequestTeamSimpleSearchConditions body)
    {
        const int SmallestFirst = 1;
        IEnumerable<Teams.Sketch> found = request
            .Service<Teams>()
            .All.Where(team =>
                (body.policy < 0 || team.Policy == body.policy)
                && (body.status < 0 || team.IsOpen == (body.status == 0))
                && (body.region < 0 || team.Region == body.region)
            );
        found =
            body.filter == SmallestFirst
                ? found.OrderBy(team => team.Team.memberCount)
                : found.OrderByDescending(team => team.Team.memberCount);
        return new ApiTavrinResponseTeamSimpleSearchConditions { teamList = [.. found.Take(MostFound).Select(team => team.Team)] };
    }

    [Command("team/delete")]
    public ApiTavrinResponseTeamDelete Delete(Request request, ApiTavrinRequestTeamDelete body)
    {
        Teams teams = request.Service<Teams>();
        teams.Same(body.teamId);
        TeamDocument team = teams.Lead(subLeadersToo: false);
        // The leader has to be the last one in the team, which is also why Members[0] below is the
        // caller.
        request.Require(team.Members.Count == 1, ErrorCode.GAME_TEAM_CAN_NOT_DELETE_BECAUSE_THERE_ARE_OTHER_MEMBERS);
        request.Require(!IsFighting(request, team), ErrorCode.GAME_TEAM_CAN_NOT_DELETE_BECAUSE_HIJACK_IS_ENTRY);
        teams.Leave(team, team.Members[0]);
        team.IsGone = true;
        request.Store.Save(team);
        // Only disbanding starts the wait for a new team; leaving one doesn't.
        Rest(request);
        return new ApiTavrinResponseTeamDelete { team = new Team() };
    }

    [Command("team/leave")]
    public ApiTavrinResponseTeamLeave Leave(Request request, ApiTavrinRequestTeamLeave body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Same(body.teamId);
        TeamMate own = teams.Mate(team)!;
        // A leader can't walk out: the team has to be handed over with HandOver or disbanded with
        // Delete first.
        request.Require(own.Position != TeamMate.LeaderPosition, ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER);
        teams.Leave(team, own);
        return new ApiTavrinResponseTeamLeave { team = new Team() };
    }

    [Command("team/forceLeave")]
    public ApiTavrinResponseTeamForceLeave SendAway(Request request, ApiTavrinRequestTeamForceLeave body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Lead(subLeadersToo: true);
        TeamMate member = Member(request, team, body.targetProfileId);
        request.Require(member.Position != TeamMate.LeaderPosition, ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER);
        request.Require(!IsFighting(request, team), ErrorCode.GAME_TEAM_CAN_NOT_FORCE_LEAVE_BECAUSE_HIJACK_IS_ENTRY);
        teams.Leave(team, member);
        teams.Tell(member, team, "TEXT_ID_TEAM_NOTICE_REMOVED");
        return new ApiTavrinResponseTeamForceLeave { memberList = request.Service<TeamRecords>().Members(team) };
    }

    /// <summary>
    /// The old leader goes down to 0, the position of a plain member, before the new one rises. The
    /// other way round, leaders who name themselves would end up without the position. The battles
    /// follow once the new leader is in place.
    /// </summary>
    [Command("team/transfer")]
    public ApiTavrinResponseTeamTransfer HandOver(Request request, ApiTavrinRequestTeamTransfer body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Lead(subLeadersToo: false);
        TeamMate next = Member(request, team, body.targetProfileId);
        teams.Promote(team, teams.Mate(team)!, 0, TeamNews.None);
        teams.Promote(team, next, TeamMate.LeaderPosition, TeamNews.MadeLeader);
        request.Service<TeamBattles>().FollowLeader(team);
        teams.Announce(team, "TEXT_ID_TEAM_NEWS_LEADER", next);
        return new ApiTavrinResponseTeamTransfer { memberList = request.Service<TeamRecords>().Members(team) };
    }

    [Command("team/decideSubLeader")]
    public ApiTavrinResponseTeamDecideSubLeader Appoint(Request request, ApiTavrinRequestTeamDecideSubLeader body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Lead(subLeadersToo: false);
        TeamMate member = Member(request, team, body.targetProfileId);
        request.Require(member.Position != TeamMate.LeaderPosition, ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER);
        // The count is taken before the promotion and includes the target, so naming a present
        // sub-leader again is refused too once the limit is reached.
        request.Require(
            team.Members.Count(other => other.Position == TeamMate.SubLeaderPosition) < Teams.MostSubLeaders,
            ErrorCode.GAME_TEAM_SUB_LEADER_UPPER_LIMIT
        );
        teams.Promote(team, member, TeamMate.SubLeaderPosition, TeamNews.MadeSubLeader);
        teams.Announce(team, "TEXT_ID_TEAM_NEWS_SUBLEADER", member);
        return new ApiTavrinResponseTeamDecideSubLeader { memberList = request.Service<TeamRecords>().Members(team) };
    }

    [Command("team/dismissalSubLeader")]
    public ApiTavrinResponseTeamDismissalSubLeader Dismiss(Request request, ApiTavrinRequestTeamDismissalSubLeader body)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Lead(subLeadersToo: false);
        TeamMate member = Member(request, team, body.targetProfileId);
        request.Require(member.Position == TeamMate.SubLeaderPosition, ErrorCode.GAME_TEAM_POSITION_IS_NOT_SUB_LEADER);
        teams.Promote(team, member, 0, TeamNews.None);
        return new ApiTavrinResponseTeamDismissalSubLeader { memberList = request.Service<TeamRecords>().Members(team) };
    }

    [Command("team/returnSubLeader")]
    public ApiTavrinResponseTeamReturnSubLeader StepDown(Request request)
    {
        Teams teams = request.Service<Teams>();
        TeamDocument team = teams.Get();
        TeamMate own = teams.Mate(team)!;
        request.Require(own.Position == TeamMate.SubLeaderPosition, ErrorCode.GAME_TEAM_POSITION_IS_NOT_SUB_LEADER);
        teams.Promote(team, own, 0, TeamNews.None);
        return new ApiTavrinResponseTeamReturnSubLeader { memberList = request.Service<TeamRecords>().Members(team) };
    }

    /// <summary>
    /// Clears news flags by a mask. Badge 1 keeps NewApplicant and drops every other flag; badge 3
    /// drops NewApplicant and keeps the others. Invitations stay marked regardless, because their
    /// badge comes from the list and not from a flag.
    /// </summary>
    [Command("team/confirmBadge")]
    public ApiTavrinResponseTeamConfirmBadge Seen(Request request, ApiTavrinRequestTeamConfirmBadge body)
    {
        request.Require(Enum.IsDefined((BadgeType)body.badge), ErrorCode.GAME_TEAM_NOT_SUPPORT_BADGE);
        MembershipDocument membership = request.Service<Teams>().Membership;
        // Whoever looks at the invitations or applicants has seen the other news there, too.
        membership.News &= body.badge == (int)BadgeType.Invitation ? TeamNews.NewApplicant : ~TeamNews.NewApplicant;
        request.Store.Save(membership);
        return new ApiTavrinResponseTeamConfirmBadge();
    }

    /// <summary>Now and then a team would like to have a player who has none.</summary>
    public override void Login(Request request, bool newDay)
    {
        Teams teams = request.Service<Teams>();
        MembershipDocument membership = teams.Membership;
        if (!newDay)
            return;
        // Team runs whose race entry can't be found any more are cleared away. ToList finishes the
        // query first, so deleting doesn't touch what is being read.
        foreach (
            TeamRunDocument run in request
                .Store.All<TeamRunDocument>(request.UserId)
                .Where(run => request.Service<RaceEntries>().Find(run.Id) is null)
                .ToList()
        )
            request.Store.Delete(run);
        // What the seasons since the player was here last still owe.
        if (teams.Own is { } own)
        {
            List<TeamPointReward> due = [];
            // Walks from the season of the last login up to the one before the present. If seasons
            // start at 10, 20 and 30, the present one at 30, and the last login was at 12, those
            // from 10 and 20 are visited. A login at 35 gives Min(29, 35) = 29, so the previous
            // season is still checked; the counter in Take keeps it from paying twice. Each
            // season's End is used as a moment of the next one.
            for (
                Window season = request.Calendar.Window("team", Math.Min(teams.Season.Start - 1, request.Player.LoginBefore));
                season.Start < teams.Season.Start;
                season = request.Calendar.Window("team", season.End)
            )
                due.AddRange(Take(request, own, season));
            request.Presents.Send("TEXT_ID_PRESENT_TEAM_POINTS", due.SelectMany(reward => reward.rewardList));
        }
        Chance chance = request.Chance("teamInvitation", request.Day);
        if (
            membership.TeamId != 0
            || request.Player.TakesNoInvitations
            || membership.Invitations.Count >= 3
            || !chance.Percent(Invitation)
            || request.Service<WorldProgress>().HighestClearedMap < OpensWith
        )
            return;
        // There is one draw a day. If the chosen team is full or has already invited the player,
        // no other is tried. The invitation is entered and saved on both sides, as the team lists
        // it from Invited and the player from Invitations.
        TeamDocument team = teams.Get(chance.Between(1, Server.Teams.Count));
        if (team.Members.Count < Teams.Most && !membership.Invitations.Contains((int)team.Id))
        {
            team.Invited.Add(new TeamMate { UserId = request.UserId, Since = request.Now });
            request.Store.Save(team);
            membership.Invitations.Add((int)team.Id);
            request.Store.Save(membership);
        }
    }

    /// <summary>
    /// Yields at most one mark per cause. Being accepted or made sub-leader gets no mark here and
    /// shows only as a flag in Home.
    /// </summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        Teams teams = request.Service<Teams>();
        MembershipDocument membership = teams.Membership;
        if (HasNewApplicants(teams, teams.Own))
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_ACCEPT_JOIN_REQUEST);
        if (request.Service<Rooms>().News($"team:{membership.TeamId}") is { } post)
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_CHAT_LAST_BBS, post.timestamp);
        if (membership.Invitations.Count > 0)
        {
            yield return BadgeCommands.Mark(
                Definitions.Button.HOME_TEAM,
                Definitions.Badge.RULE_TEAM_HAVE_MANY_INVITATION,
                membership.Invitations.Count
            );
        }
        if (membership.Has(TeamNews.MadeLeader))
            yield return BadgeCommands.Mark(Definitions.Button.HOME_TEAM, Definitions.Badge.RULE_TEAM_LEADER_AUTHORITY_TRANSFERRED);
    }

    /// <summary>
    /// Checks everything before it sets anything, so a refused request leaves the team as it was.
    /// Policy, reception and region are positions in the lists of TeamTexts that Home sends, so
    /// reordering those lists changes what stored teams mean; reception 0 must stay the open one.
    /// Saving is left to the caller.
    /// </summary>
    private static void Describe(
        Request request,
        TeamDocument team,
        string shortName,
        string emblem,
        string comment,
        int policy,
        int reception,
        int region
    )
    {
        CheckShortName(request, shortName);
        request.Require(Texts.IsAllowed(shortName), ErrorCode.GAME_TEAM_SHORT_NAME_CONTAINS_NGWORD);
        request.Require(comment.Length <= LongestComment, ErrorCode.GAME_TEAM_COMMENT_OVER_MAX_LENGTH);
        request.Require(comment.Count(letter => letter == '\n') < MostLines, ErrorCode.GAME_TEAM_COMMENT_OVER_MAX_LINE_BREAKS);
        request.Require(Texts.IsAllowed(comment, severalLines: true), ErrorCode.GAME_TEAM_COMMENT_CONTAINS_NGWORD);
        request.Require(policy >= 0 && policy < TeamTexts.Policies.Count, ErrorCode.GAME_TEAM_POLICY_DOES_NOT_EXIST);
        request.Require(reception >= 0 && reception < TeamTexts.Receptions.Count, ErrorCode.GAME_TEAM_STATUS_DOES_NOT_EXIST);
        request.Require(region >= 0 && region < TeamTexts.Regions.Count, ErrorCode.GAME_TEAM_REGION_DOES_NOT_EXIST);
        // The client asks its pictures for whatever stands here.
        request.Require(emblem.Length is > 0 and < 20 && emblem.All(char.IsAsciiLetterOrDigit), ErrorCode.VALIDATION_ERROR);
        team.ShortName = shortName;
        team.Emblem = emblem;
        team.Comment = comment;
        team.Policy = policy;
        team.IsOpen = reception == 0;
        team.Region = region;
    }

    /// <summary>
    /// An empty text passes both conditions; Check refuses blank text before it calls this.
    /// </summary>
    private static void CheckShortName(Request request, string text)
    {
        request.Require(text.All(char.IsAsciiLetterOrDigit), ErrorCode.GAME_TEAM_SHORT_NAME_IS_NOT_ASCII_STRING);
        request.Require(text.Length <= LongestShortName, ErrorCode.GAME_TEAM_SHORT_NAME_OVER_MAX_LENGTH);
    }

    /// <summary>Only the leader sees those who wait, so only the leader can have a mark for them.</summary>
    private static bool HasNewApplicants(Teams teams, TeamDocument? team) =>
        team?.Applicants.Count > 0 && teams.Mate(team)?.Position == TeamMate.LeaderPosition && teams.Membership.Has(TeamNews.NewApplicant);

    /// <summary>
    /// An unknown profile and a player outside this team end in the same refusal, so callers get a
    /// mate who is in Members and needn't test for null.
    /// </summary>
    private static TeamMate Member(Request request, TeamDocument team, string profileId) =>
        (request.Service<Teams>().Who(profileId) is { } who ? team.Members.Find(who.Is) : null)
        ?? throw new Refusal(ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM, "This racer isn't in the team any more. ");

    /// <summary>
    /// A team counts as fighting once its entry for the present round has a Base, and until
    /// counting ends. Rounds are numbered from 1, hence the index one lower. After CountingEnd the
    /// entry isn't looked up at all.
    /// </summary>
    private static bool IsFighting(Request request, TeamDocument team)
    {
        BattlePhases now = request.Service<TeamBattles>().Now;
        return request.Now < now.CountingEnd && request.Service<TeamBattles>().Of(team, now.Period).Rounds[now.Round - 1].Base is not null;
    }

    private static void Rest(Request request)
    {
        MembershipDocument membership = request.Service<Teams>().Membership;
        membership.MayFoundAt = request.Now + BetweenTeams;
        request.Store.Save(membership);
    }

    /// <summary>
    /// Takes the best time from the first line of the ranking, so Ranking has to return the fastest
    /// first. Without a run of their own players get rank 0 and time -1, and with an empty ranking
    /// topRecord is -1 as well.
    /// </summary>
    private static TeamCourseHome CourseHome(Request request, TeamDocument team)
    {
        TeamCourses courses = request.Service<TeamCourses>();
        (Course course, _, string maker) = courses.Of(team);
        List<TeamRanking> ranking = courses.Ranking(team);
        TeamRanking? own = ranking.Find(line => line.isMine);
        return new TeamCourseHome
        {
            course = course,
            courseNumber = team.CourseNumber,
            createUserName = maker,
            myBestRecord = new TeamCourseMyRecord { rank = own?.rank ?? 0, recordTime = own?.bestTime ?? -1 },
            topRecord = ranking.Count > 0 ? ranking[0].bestTime : -1,
        };
    }
}
