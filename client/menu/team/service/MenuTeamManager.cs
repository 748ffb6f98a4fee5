using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The player's team as the screens see it, and every call about teams. One is made for each visit to the team's screens and goes
/// from screen to screen as their first argument.
/// </summary>
public sealed partial class MenuTeamManager
{
    public enum Position
    {
        None,
        Leader,
        SubLeader,
        Num,
    }

    /// <summary>How a team takes in who asks; its "status".</summary>
    public enum Receptionist
    {
        Open,
        Manual,
        Num,
    }

    public enum NgWordCheckType
    {
        TeamName,
        TeamNameAbbreviation,
        Comment,
        Num,
    }

    public enum BadgeType
    {
        None,
        Invate,
        NewJoin = 3,
    }

    /// <summary>What the team's top screen still has to tell.</summary>
    [Flags]
    public enum Notice
    {
        None,
        JoinRequestApproved = 1,
        LeaderTransfer = 2,
        SubLeader = 8,
        All = 3,
        Num = 4,
    }

    public enum PlateType
    {
        Join,
        Invite,
        Search,
        Num,
    }

    public enum RacerDetailType
    {
        Profile,
        Comparison,
    }

    /// <summary>The screen in front: calls end with it.</summary>
    public SceneObject? SceneObject { get; set; }

    public TeamExtension? TeamExtension { get; set; }
    public Team? TeamInfo => TeamExtension?.team;
    public TeamBattle? TeamBattleInfo => TeamExtension?.teamBattle;

    // A player without a team
    public List<SimpleTeam>? JoinRequestTeamList { get; set; }
    public List<SimpleTeam>? InviteRequestTeamList { get; set; }

    /// <summary>Where the player was in them before looking at a team's members (1 = top).</summary>
    internal (PlateType List, float Place)? LeftRequests { get; set; }
    public IReadOnlyList<SimpleTeam>? TeamListSearchConditions { get; set; }

    /// <summary>The list in which the player has asked a team to take him: he may ask more of them.</summary>
    internal MenuTeamSearch.Opening? LeftSearch { get; set; }
    public TeamExtension? TeamExtensionSearchId { get; set; }
    public Team? TeamSearchId => TeamExtensionSearchId?.team;

    /// <summary>From when on the player may found a team.</summary>
    public int TeamCreateableDatetime { get; set; }

    // A leader
    public IReadOnlyList<UserProfile>? JoinTeamRequestUserListForLeader { get; set; }
    public IReadOnlyList<UserProfile>? InviteTeamRequestUserListForLeader { get; set; }
    public bool ProfileIsTeamLeader { get; set; }

    // What a team can choose from, by number
    public List<string> PolicyTextList { get; set; } = [];
    public List<string> ReceptionistTextList { get; set; } = [];
    public List<string> RegionTextList { get; set; } = [];

    public bool IsRequestAcceptedBadge,
        IsInviteReceivedBadge,
        IsLeaderTransferredBadge,
        IsSubLeaderDecidedBadge,
        IsNewRequestBadge;
    public Notice NoticeStatus { get; set; }
    public uint LastCheckedPostAt { get; set; }

    // Points
    /// <summary>Gained since the player last looked.</summary>
    public int GetTeamPoint { get; set; }
    public int SeasonTeamPoint { get; set; }
    public int TotalTeamPoint { get; set; }
    public TeamPointSeason? TeamPointSeason { get; set; }
    public bool IsReceivableTeamPointReward { get; set; }
    public bool IsOpenTeamPointSeason =>
        TeamPointSeason is { } season && season.firstAt < TimeUtility.GetNowUnixTime() && TimeUtility.GetNowUnixTime() < season.lastAt;

    public static MenuTeamManager GetInstance() => new();

    /// <summary>The service that came as a screen's first argument, or a new one; its calls belong to the screen from now on.</summary>
    internal static MenuTeamManager Take(object?[] args, SceneObject scene) => Take(args.FirstOrDefault() as MenuTeamManager, scene);

    internal static MenuTeamManager Take(MenuTeamManager? given, SceneObject scene)
    {
        MenuTeamManager manager = given ?? GetInstance();
        manager.SceneObject = scene;
        return manager;
    }

    private static string OwnProfileId => UserDataHolder.UserInfo is { HasBody: true } user ? user.Body.profileId : "";
    private static int OwnTeamId => UserDataHolder.UserInfo is { HasBody: true } user ? user.Body.myTeamId : 0;

    public bool IsTeamJoin() => TeamInfo is { userTeamId: not 0 };

    public Position GetMyTeamPosition()
    {
        string own = OwnProfileId;
        return own.Length == 0
            ? Position.None
            : (Position)(TeamInfo?.memberList.Find(member => member?.userProfile?.profileId == own)?.position ?? 0);
    }

    /// <summary>Leader or sub-leader: may choose courses.</summary>
    internal bool IsLeading => GetMyTeamPosition() is Position.Leader or Position.SubLeader;

    public string GetPolicy(int index) => TextAt(PolicyTextList, index);

    public string GetReceptionist(int index) => TextAt(ReceptionistTextList, index);

    public string GetRegion(int index) => TextAt(RegionTextList, index);

    private static string TextAt(List<string> texts, int index) => (uint)index < texts.Count ? texts[index] : "";

    /// <summary>Days until the player may found a team; less than 1 when it is allowed.</summary>
    public int GetCreateTeamRestrictionDay() =>
        (int)
            Math.Ceiling(
                (
                    TimeUtility.ConvertLocalFromUnixTime(TeamCreateableDatetime)
                    - TimeUtility.ConvertLocalFromUnixTime(TimeUtility.GetNowUnixTime())
                ).TotalDays
            );

    public static void LeaderFirstSortTeamMemberList(List<TeamMember>? members)
    {
        int leader = members?.FindIndex(static member => member.position == (int)Position.Leader) ?? 0;
        if (members is null || leader < 1)
            return;
        members.Insert(0, members[leader]);
        members.RemoveAt(leader + 1); // the others keep their order
    }

    private void updateMembarList(List<TeamMember> members)
    {
        if (TeamInfo is not { } team)
            return;
        team.memberList = members.DeepClone()!;
        LeaderFirstSortTeamMemberList(team.memberList);
        team.memberCount = members.Count;
        if (team.memberList.Find(static member => member.position == (int)Position.Leader)?.userProfile is { } leader)
        {
            team.leaderProfileId = leader.profileId;
            team.leaderUserName = leader.name;
        }
    }
}
