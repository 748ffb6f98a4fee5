/*
 * Holds one player's profile for the menus and derives flags from it. Take overwrites the
 * properties from a server answer, so one object can be filled again; before the first call they
 * hold empty strings, zeros and nulls. IsFollowed and SharesRecord are worked out from Status at
 * each read and need no refresh.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A player's profile as the server last sent it.</summary>
public sealed class UserProfileInfo
{
    private const int STATUS_FOLLOWED = 2,
        STATUS_SHARES_RECORD = 4;

    public string ProfileID { get; set; } = "";
    public string Name { get; set; } = "";
    public UserDisplayData? UserDisplayData { get; set; }
    public int Level { get; set; }
    public Machine? ProfileMachine { get; set; }
    public UserAchievement? Achievement { get; set; }
    public int Status { get; set; }
    public ProfileTeam? Team { get; set; }

    /// <summary>None when the player hosts no cup.</summary>
    public ProfileUserCup? OpenedUserCup { get; set; }

    /// <summary>The team of the one who asks.</summary>
    public int MyTeamId { get; set; }
    public string RacerClassName { get; set; } = "";
    public string UserIconID { get; set; } = "";
    public long MyStationID { get; set; }
    public string MyStationName { get; set; } = "";
    public int LastUgcAreaId { get; set; }

    /// <summary>
    /// Status is a set of bits: 6 is 2 + 4 and makes both flags true, while 4 gives SharesRecord
    /// alone.
    /// </summary>
    public bool IsFollowed => (Status & STATUS_FOLLOWED) != 0;
    public bool SharesRecord => (Status & STATUS_SHARES_RECORD) != 0;

    public void Take(ApiTavrinResponseUserProfileInfo answer)
    {
        ProfileID = answer.profileId;
        Name = answer.name;
        Level = answer.level;
        Status = answer.status;
        (UserDisplayData, ProfileMachine, Achievement) = (
            answer.userDisplayData.DeepClone(),
            answer.profileMachine.DeepClone(),
            answer.achievement.DeepClone()
        );
        // Team and cup stay the answer's own objects, unlike the three clones above.
        Team = answer.team;
        OpenedUserCup = answer.openedUserCup;
        MyTeamId = answer.myTeamId;
        // What is kept is the class level's image, or an empty string when there is no class
        // level.
        RacerClassName = answer.currentSeasonClassLevel?.image ?? "";
        UserIconID = answer.userIconId;
        MyStationID = answer.myStationId;
        MyStationName = answer.myStationName;
        LastUgcAreaId = answer.lastUgcAreaId;
    }
}
