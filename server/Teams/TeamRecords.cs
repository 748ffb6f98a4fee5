/*
 * Turns stored teams and their members into the records that responses carry, without changing
 * anything. Full gives a team with its member list, Short a summary without it, and both have an
 * overload that looks teams up by number first. Each member's profile comes from Profile, which
 * tells players from the world's people.
 */
namespace Tavrin.Server.Teams;

/// <summary>Teams as the screens read them.</summary>
public sealed class TeamRecords(Request request)
{
    private readonly Teams m_teams = request.Service<Teams>();

    /// <summary>
    /// The team needs at least one member, because Leader falls back to the first one when nobody
    /// holds that position.
    /// </summary>
    public Team Full(TeamDocument team) =>
        new()
        {
            userTeamId = (int)team.Id,
            name = team.Name,
            shortName = team.ShortName,
            leaderProfileId = m_teams.ProfileOf(team.Leader),
            leaderUserName = m_teams.NameOf(team.Leader),
            comment = team.Comment,
            policy = team.Policy,
            emblem = team.Emblem,
            region = team.Region,
            status = Reception(team),
            memberList = Members(team),
            memberLimit = Teams.Most,
            memberCount = team.Members.Count,
        };

    public static SimpleTeam Short(TeamDocument team) =>
        new()
        {
            userTeamId = (int)team.Id,
            name = team.Name,
            shortName = team.ShortName,
            emblem = team.Emblem,
            status = Reception(team),
            memberLimit = Teams.Most,
            memberCount = team.Members.Count,
        };

    /// <summary>
    /// Position 0 is sorted as the largest number, so positions 0, 2, 1 come out as 1, 2, 0. Equal
    /// positions keep the order of the team's list.
    /// </summary>
    public List<TeamMember> Members(TeamDocument team) =>
        [
            .. team
                .Members.OrderBy(member => member.Position == 0 ? int.MaxValue : member.Position)
                .Select(member => new TeamMember { position = member.Position, userProfile = Profile(member) }),
        ];

    public List<UserProfile> Profiles(IEnumerable<TeamMate> mates) => [.. mates.Select(Profile)];

    public UserProfile Profile(TeamMate mate)
    {
        // For one of the people, Person is the index into People.All.
        if (mate.UserId == 0)
        {
            Person person = request.Server.People.All[mate.Person];
            return new UserProfile
            {
                profileId = person.ProfileId,
                name = person.Name,
                level = person.Level,
                lastLoggedinAt = (uint)person.LastSeen(request.Now),
                userDisplayData = person.Display,
            };
        }
        // A player's document is taken to exist; without it the next lines fail.
        PlayerDocument player = request.Store.Find<PlayerDocument>(mate.UserId)!;
        return new UserProfile
        {
            profileId = player.ProfileId,
            name = player.Name,
            level = player.Level,
            lastLoggedinAt = (uint)player.LastSeen(),
            userDisplayData = Shown.Display(player),
        };
    }

    /// <summary>
    /// Numbers for which Find gives null are dropped, so the result can be shorter than the input.
    /// </summary>
    public List<SimpleTeam> Short(IEnumerable<int> ids) => [.. ids.ToList().Select(m_teams.Find).OfType<TeamDocument>().Select(Short)];

    public List<Team> Full(IEnumerable<int> ids) => [.. ids.ToList().Select(m_teams.Find).OfType<TeamDocument>().Select(Full)];

    private static int Reception(TeamDocument team) => team.IsOpen ? 0 : 1;
}
