namespace Tavrin.Server.Teams;

/// <summary>Finds teams, lets people and players come and go, and gives teams their points.</summary>
public sealed class Teams(Request request)
{
    public const int Most = 20,
        MostRequests = 20,
        MostApplications = 5,
        MostSubLeaders = 2;

    private const int Hour = 3600;

    /// <summary>A leader who wasn't there for three weeks leads no more.</summary>
    private const int Absence = 21 * 86400;

    /// <summary>People look at a player's team for so long back, and up to so many come by themselves.</summary>
    private const int MostHours = 14 * 24,
        MostArrivals = 12;

    /// <summary>Chances in percent: that somebody comes within an hour, and that an answer is yes.</summary>
    private const int Arrival = 8,
        Yes = 85;

    /// <summary>News a day that one player can cause: the board belongs to what the members say.</summary>
    private const int MostNews = 20;

    public const string AcceptedNotice = "TEXT_ID_TEAM_NOTICE_ACCEPTED",
        JoinedNews = "TEXT_ID_TEAM_NEWS_JOINED";

    private const string Points = "team.point",
        News = "team.news";

    private readonly Store m_store = request.Store;
    private readonly GameServer m_server = request.Server;

    public MembershipDocument Membership => Of(request.UserId);

    public TeamDocument? Own
    {
        get
        {
            // An application may have been answered since.
            if (Membership is { TeamId: 0 } asking)
                asking.Applications.ToList().ForEach(id => Find(id));
            return Membership.TeamId == 0 ? null : Find(Membership.TeamId);
        }
    }

    /// <summary>The player's team, or a refusal.</summary>
    public TeamDocument Get() => Own ?? throw new Refusal(ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM);

    /// <summary>The player's team, if it is still the one that his screen shows.</summary>
    public TeamDocument Same(long id)
    {
        TeamDocument team = Get();
        return team.Id == id
            ? team
            : throw new Refusal(ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM, "You are in another team by now. ");
    }

    public TeamDocument Get(int id) => Find(id) ?? throw new Refusal(ErrorCode.GAME_TEAM_DOES_NOT_EXIST);

    public TeamDocument? Find(int id)
    {
        TeamDocument? team = m_store.Find<TeamDocument>(0, id) ?? m_server.Teams.Make(id, request.Now);
        if (team is null || team.IsGone)
            return null;
        // People who waited here may have found another team.
        if (team.Applicants.RemoveAll(applicant => TeamOf(applicant) != 0) > 0)
            m_store.Save(team);
        Settle(team);
        ReplaceLeader(team);
        return team;
    }

    /// <summary>A team of which an old record tells, dissolved or not.</summary>
    public TeamDocument Known(int id) => Find(id) ?? m_store.Find<TeamDocument>(0, id)!;

    /// <summary>What a search asks of a team.</summary>
    public sealed record Sketch(SimpleTeam Team, int Policy, bool IsOpen, int Region);

    /// <summary>All teams as they were left. Only those that somebody looks at are brought up to date.</summary>
    public IReadOnlyList<Sketch> All =>
        m_store.Sum<TeamDocument, IReadOnlyList<Sketch>>(() =>
            [
                .. m_store
                    .All<TeamDocument>(0)
                    .UnionBy(Enumerable.Range(1, m_server.Teams.Count).Select(id => m_server.Teams.Make(id, request.Now)!), team => team.Id)
                    .Where(team => !team.IsGone)
                    .OrderBy(team => team.Id)
                    .Select(team => new Sketch(TeamRecords.Short(team), team.Policy, team.IsOpen, team.Region)),
            ]
        );

    public MembershipDocument Of(long userId)
    {
        MembershipDocument membership = m_store.Find<MembershipDocument>(userId) ?? new MembershipDocument { Owner = userId };
        // Nobody waits for a team that was dissolved.
        if (membership.Applications.RemoveAll(IsGone) + membership.Invitations.RemoveAll(IsGone) > 0)
            m_store.Save(membership);
        return membership;

        bool IsGone(int id) => m_store.Find<TeamDocument>(0, id) is { IsGone: true };
    }

    public TeamMate? Mate(TeamDocument team) => team.Members.Find(member => member.UserId == request.UserId);

    /// <summary>The player's team, if the player may decide there.</summary>
    public TeamDocument Lead(bool subLeadersToo, int code = 0)
    {
        TeamDocument team = Get();
        int position = Mate(team)?.Position ?? 0;
        request.Require(
            position == TeamMate.LeaderPosition || (subLeadersToo && position == TeamMate.SubLeaderPosition),
            code != 0 ? code
                : subLeadersToo ? ErrorCode.GAME_TEAM_POSITION_IS_NOT_LEADER_OR_SUB_LEADER
                : ErrorCode.GAME_TEAM_POSITION_IS_NOT_LEADER
        );
        return team;
    }

    /// <summary>Somebody by the public number.</summary>
    public TeamMate? Who(string profileId) =>
        m_server.People.Find(profileId) is { } person ? new TeamMate { Person = person.Number }
        : m_store.FindKey<PlayerDocument>(profileId) is { } player ? new TeamMate { UserId = player.Owner }
        : null;

    public int TeamOf(TeamMate who) =>
        who.UserId != 0 ? Of(who.UserId).TeamId : m_store.Find<PersonDocument>(0, who.Person)?.TeamId ?? m_server.Teams.TeamOf(who.Person);

    /// <summary>Somebody waits for the leader's answer.</summary>
    public void Apply(TeamDocument team, TeamMate who)
    {
        team.Applicants.Add(who);
        m_store.Save(team);
        if (team.Leader.UserId == 0)
            return;
        MembershipDocument leader = Of(team.Leader.UserId);
        leader.News |= TeamNews.NewApplicant;
        m_store.Save(leader);
    }

    /// <summary>Takes somebody in who has no team.</summary>
    public void Join(TeamDocument team, TeamMate who, int position = 0, long? at = null)
    {
        request.Require(team.Members.Count < Most, ErrorCode.GAME_TEAM_MEMBER_UPPER_LIMIT);
        request.Require(TeamOf(who) == 0, ErrorCode.GAME_TEAM_USER_HAS_JOINING_OTHER_TEAM);
        team.Applicants.RemoveAll(who.Is);
        team.Invited.RemoveAll(who.Is);
        if (team.Members.Count > 0 && m_store.Find<NoticeDocument>(team.Leader.UserId, RefusalBy(who.UserId)) is { } refusal)
            m_store.Delete(refusal); // not read yet, and no longer true
        team.Members.Add(
            new TeamMate
            {
                UserId = who.UserId,
                Person = who.Person,
                Position = position,
                Since = at ?? request.Now,
            }
        );
        m_store.Save(team);
        SetTeam(who, (int)team.Id);
        Announce(team, team.Members.Count > 1 ? JoinedNews : "TEXT_ID_TEAM_NEWS_FOUNDED", who, at);
    }

    /// <summary>Takes in somebody who asked, and tells him.</summary>
    public void Accept(TeamDocument team, TeamMate applicant)
    {
        Join(team, applicant);
        if (applicant.UserId == 0)
            return;
        MembershipDocument membership = Of(applicant.UserId);
        membership.News |= TeamNews.Accepted;
        m_store.Save(membership);
        Tell(applicant, team, AcceptedNotice);
    }

    public void Leave(TeamDocument team, TeamMate who)
    {
        request.Service<TeamBattles>().Settle(team);
        team.Members.RemoveAll(who.Is);
        m_store.Save(team);
        SetTeam(who, 0);
        if (who.UserId != 0)
            new Counters(m_store, who.UserId).Use(LeftToday(team), request.Today);
        Announce(team, "TEXT_ID_TEAM_NEWS_LEFT", who);
    }

    /// <summary>Somebody hears what a team has decided about him, wherever he is. Of each team only the last word counts.</summary>
    public void Tell(TeamMate who, TeamDocument team, string textId)
    {
        if (who.UserId == 0)
            return;
        m_store.Save(
            new NoticeDocument
            {
                Owner = who.UserId,
                Id = -team.Id,
                Who = team.Name,
                TextId = textId,
            }
        );
    }

    /// <summary>The leader hears why an invitation is gone.</summary>
    public void TellRefusal(TeamDocument team)
    {
        if (team.Leader.UserId == 0)
            return;
        m_store.Save(
            new NoticeDocument
            {
                Owner = team.Leader.UserId,
                Id = RefusalBy(request.UserId),
                Who = request.Player.Name,
                TextId = "TEXT_ID_TEAM_NOTICE_REFUSED",
            }
        );
    }

    /// <summary>Beyond the teams' numbers.</summary>
    private static long RefusalBy(long player) => int.MinValue - player;

    /// <summary>The team's page welcomes who was taken in: he needn't hear it twice.</summary>
    public void Welcome(TeamDocument team)
    {
        if (m_store.Find<NoticeDocument>(request.UserId, -team.Id) is { TextId: AcceptedNotice } told)
            m_store.Delete(told);
    }

    /// <summary>Who left a team today needn't be back at once.</summary>
    public bool HasJustLeft(TeamDocument team) => request.Counters.Used(LeftToday(team), request.Today) > 0;

    private static string LeftToday(TeamDocument team) => $"team.left:{team.Id}";

    /// <param name="at">When it happened by itself; otherwise the player does it.</param>
    public void Announce(TeamDocument team, string textId, TeamMate about, long? at = null) =>
        Announce(team, textId, NameOf(about), at, ProfileOf(about));

    /// <param name="about">Whose name is inserted: it goes when the racer does.</param>
    /// <param name="type">Says who tells it.</param>
    public void Announce(
        TeamDocument team,
        string textId,
        string inserted,
        long? at = null,
        string about = "",
        string type = "teamAnnounce"
    )
    {
        if (at is null && request.Counters.Use(News, request.Today) > MostNews)
            return;
        CatchUp(team, at ?? request.Now);
        request
            .Service<Rooms>()
            .Announce(
                $"team:{team.Id}",
                type,
                textId,
                new Dictionary<string, object> { ["insertText"] = inserted, ["profileId"] = about },
                at
            );
    }

    /// <summary>Lets the people of a team say what they have said since, each from the day on which he came.</summary>
    public void CatchUp(TeamDocument team, long until)
    {
        string room = $"team:{team.Id}";
        long start = until - 86400,
            last = request.Service<Rooms>().Read(room, 0, 1) is [var post] ? post.timestamp : 0;
        List<TeamMate> people = team.Members.FindAll(static member => member.UserId == 0);
        foreach (
            long end in people
                .Select(static member => member.Since)
                .Where(came => came > Math.Max(start, last) && came < until)
                .Distinct()
                .Order()
                .Append(until)
                .ToList()
        )
        {
            List<Person> there = [.. people.Where(member => member.Since < end).Select(member => m_server.People.All[member.Person])];
            request.Service<Talk>().Catch(room, "team", there, start, end);
        }
    }

    /// <summary>Who built a course that a team took over.</summary>
    /// <param name="taken">The name then; one of the people has no course of his own.</param>
    public string MakerOf(Course course, string taken) => m_store.FindKey<PlayerDocument>(course.profileId)?.Name ?? taken;

    public string NameOf(TeamMate who) =>
        who.UserId != 0 ? m_store.Find<PlayerDocument>(who.UserId)?.Name ?? "" : m_server.People.All[who.Person].Name;

    public string ProfileOf(TeamMate who) =>
        who.UserId != 0 ? m_store.Find<PlayerDocument>(who.UserId)?.ProfileId ?? "" : m_server.People.All[who.Person].ProfileId;

    public UserDisplayData DisplayOf(TeamMate who) =>
        who.UserId != 0 ? Shown.Display(m_store.Find<PlayerDocument>(who.UserId)!) : m_server.People.All[who.Person].Display;

    /// <summary>Computer players of a team.</summary>
    public List<Person> PeopleOf(TeamDocument team) =>
        [.. team.Members.Where(member => member.UserId == 0).Select(member => m_server.People.All[member.Person])];

    /// <summary>Gives the player points for the team; the economy names the range. Gives 0 without a team.</summary>
    public int Earn(string what)
    {
        MembershipDocument membership = Membership;
        if (membership.TeamId == 0)
            return 0;
        System.Text.Json.JsonElement range = m_server.Economy.Value("team.points." + what);
        int points = request
            .Chance("teamPoints", request.Counters.Used(Points, Counters.Ever))
            .Between(range[0].GetInt32(), range[1].GetInt32());
        request.Counters.Use(Points, Counters.Ever, points);
        long season = request.Counters.Use(Points, Season.Period, points);
        Counters own = PointsOf(m_store.Find<TeamDocument>(0, membership.TeamId)!);
        own.Use(Points, Counters.Ever, points);
        own.Use(Points, Season.Period, points);
        membership.NewPoints += points;
        m_store.Save(membership);
        request.Happenings.Raise("team.point", value: season);
        return points;
    }

    /// <summary>The same for a run that can be repeated at will: it pays only so often a day.</summary>
    public int Earn(string what, string run, int mostADay) => request.Counters.Use(run, request.Today) <= mostADay ? Earn(what) : 0;

    /// <summary>What the player has won since he was told, and tells him. The last season's points are no news any more.</summary>
    public int TellPoints()
    {
        MembershipDocument membership = Membership;
        int points = (int)Math.Min(membership.NewPoints, request.Counters.Used(Points, Season.Period));
        if (membership.NewPoints > 0)
        {
            membership.NewPoints = 0;
            m_store.Save(membership);
        }
        return points;
    }

    public Window Season => request.Calendar.Window("team", request.Now);

    /// <summary>What players won for a team, wherever they are now; the people leave the prizes to them.</summary>
    public int PointsOf(TeamDocument team, string period) => (int)PointsOf(team).Used(Points, period);

    private Counters PointsOf(TeamDocument team)
    {
        // Players have numbers above 0.
        Counters own = new(m_store, -team.Id);
        if (team.HasOwnPoints)
            return own;
        team.HasOwnPoints = true;
        m_store.Save(team);
        foreach (string period in new[] { Counters.Ever, Season.Period })
        {
            own.Use(
                Points,
                period,
                team.Members.Where(member => member.UserId != 0).Sum(member => m_store.Count(member.UserId, Points, period))
            );
        }
        return own;
    }

    /// <summary>What happened in a team since somebody looked: people ask, come and answer, at most once an hour.</summary>
    private void Settle(TeamDocument team)
    {
        long from = Math.Max(team.SettledUntil / Hour, request.Now / Hour - MostHours) + 1;
        // After a date that was wrong, everybody has come already, but who asks still gets an answer.
        bool isAhead = team.SettledUntil > request.Now;
        if (from > request.Now / Hour && !isAhead)
            return;
        bool isRunByPeople = team.Leader.UserId == 0;
        List<TeamMate> waiting =
        [
            .. (isRunByPeople ? team.Applicants : []).Where(applicant => applicant.Since / Hour < request.Now / Hour),
        ];
        List<TeamMate> asked = [.. team.Invited.Where(invited => invited.UserId == 0 && invited.Since / Hour < request.Now / Hour)];
        if ((isRunByPeople || isAhead) && waiting.Count == 0 && asked.Count == 0)
            return;
        team.SettledUntil = Math.Max(team.SettledUntil, request.Now);
        foreach (TeamMate who in waiting.Concat(asked))
        {
            team.Applicants.RemoveAll(who.Is);
            team.Invited.RemoveAll(who.Is);
            bool isWelcome =
                team.Members.Count < Most
                && TeamOf(who) == 0
                && new Chance(m_server.WorldSeed, "teamAnswer", team.Id, who.UserId, who.Person, who.Since).Percent(Yes);
            if (isWelcome)
                Join(team, who);
            if (who.UserId != 0)
            {
                MembershipDocument membership = Of(who.UserId);
                membership.Applications.Remove((int)team.Id);
                membership.News |= isWelcome ? TeamNews.Accepted : 0;
                m_store.Save(membership);
                Tell(who, team, isWelcome ? AcceptedNotice : "TEXT_ID_TEAM_NOTICE_DECLINED");
            }
        }
        for (
            long hour = from;
            !isRunByPeople && hour <= request.Now / Hour && team.Members.Count + team.Applicants.Count < MostArrivals;
            hour++
        )
            Arrive(team, hour);
        m_store.Save(team);
    }

    /// <summary>Somebody without a team may find a player's.</summary>
    private void Arrive(TeamDocument team, long hour)
    {
        Chance chance = new(m_server.WorldSeed, "teamArrival", team.Id, hour);
        if (!chance.Percent(Arrival))
            return;
        TeamMate who = new() { Person = chance.Pick(m_server.People.All).Number, Since = hour * Hour };
        if (TeamOf(who) != 0 || team.Applicants.Exists(who.Is))
            return;
        if (team.IsOpen)
        {
            Join(team, who, at: who.Since);
            return;
        }
        Apply(team, who);
    }

    public void Promote(TeamDocument team, TeamMate member, int position, TeamNews news)
    {
        member.Position = position;
        m_store.Save(team);
        if (position == TeamMate.LeaderPosition && team.Applicants.Count > 0)
            news |= TeamNews.NewApplicant;
        if (member.UserId == 0)
            return;
        // Who leads no more needn't hear that he did.
        const TeamNews Standing = TeamNews.MadeLeader | TeamNews.MadeSubLeader | TeamNews.NewApplicant;
        MembershipDocument membership = Of(member.UserId);
        membership.News = (membership.News & ~Standing) | news;
        m_store.Save(membership);
    }

    /// <summary>Only a leader can enter battles, take people in and hand over, so a team doesn't wait for one who stays away: a sub-leader
    /// follows, or who has been there longest.</summary>
    private void ReplaceLeader(TeamDocument team)
    {
        TeamMate leader = team.Leader;
        if (leader.UserId == 0 || !IsAway(leader))
            return;
        TeamMate? next = team
            .Members.Where(member => member.UserId != 0 && !IsAway(member))
            .OrderBy(member => member.Position == 0)
            .ThenBy(member => member.Since)
            .FirstOrDefault();
        if (next is null)
            return;
        Promote(team, leader, 0, TeamNews.None);
        Tell(leader, team, "TEXT_ID_TEAM_NOTICE_REPLACED"); // he reads it when he comes back
        Promote(team, next, TeamMate.LeaderPosition, TeamNews.MadeLeader);
        Announce(team, "TEXT_ID_TEAM_NEWS_LEADER", next, request.Now);

        bool IsAway(TeamMate member) => m_store.Find<PlayerDocument>(member.UserId)?.LastSeen() < request.Now - Absence;
    }

    private void SetTeam(TeamMate who, int teamId)
    {
        if (who.UserId == 0)
        {
            m_store.Save(new PersonDocument { Id = who.Person, TeamId = teamId });
            return;
        }
        MembershipDocument membership = Of(who.UserId);
        if (teamId == 0)
            membership.LastTeam = membership.TeamId;
        membership.TeamId = teamId;
        membership.LentPart = 0;
        membership.NewPoints = 0;
        membership.News = TeamNews.None;
        membership.PointsBefore = teamId == 0 ? 0 : PointsOf(m_store.Find<TeamDocument>(0, teamId)!, Season.Period);
        if (teamId != 0)
        {
            Withdraw(membership); // one team is enough
            if (m_store.Find<NoticeDocument>(who.UserId, -teamId) is { } refusal)
                m_store.Delete(refusal); // not read yet, and no longer true
        }
        m_store.Save(membership);
    }

    /// <summary>No team waits for the player's answer any more, nor the player for theirs.</summary>
    public void Withdraw(MembershipDocument membership)
    {
        foreach (int id in membership.Applications.Concat(membership.Invitations).Distinct())
        {
            if (m_store.Find<TeamDocument>(0, id) is not { } team)
                continue;
            team.Applicants.RemoveAll(applicant => applicant.UserId == membership.Owner);
            team.Invited.RemoveAll(invited => invited.UserId == membership.Owner);
            m_store.Save(team);
        }
        membership.Applications.Clear();
        membership.Invitations.Clear();
        m_store.Save(membership);
    }
}
