using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/station/create"</summary>
public class ApiTavrinRequestUgcStationCreate : ApiTavrinRequest
{
    public int symbolId; // the map symbol the station is placed on
    public int symbolIconId; // the symbol icon chosen
    public string name = ""; // station name
    public string description = ""; // station description
    public List<int> tagIds = []; // tags chosen
    public int bgmId; // background music chosen
}

/// <summary>"ugc/station/create"</summary>
public class ApiTavrinResponseUgcStationCreate : ApiTavrinResponse
{
    public long stationId; // the new station; stored as the player's own station id
}

/// <summary>"ugc/station/delete"</summary>
public class ApiTavrinRequestUgcStationDelete : ApiTavrinRequest
{
    public long stationId; // the station deleted
}

/// <summary>"ugc/station/delete"</summary>
public class ApiTavrinResponseUgcStationDelete : ApiTavrinResponse;

/// <summary>"ugc/station/favorite/add"</summary>
public class ApiTavrinRequestUgcStationFavoriteAdd : ApiTavrinRequest
{
    public long stationId; // the station added to the favourites
}

/// <summary>"ugc/station/favorite/add"</summary>
public class ApiTavrinResponseUgcStationFavoriteAdd : ApiTavrinResponse;

/// <summary>"ugc/station/favorite/delete"</summary>
public class ApiTavrinRequestUgcStationFavoriteDelete : ApiTavrinRequest
{
    public long stationId; // the station removed
}

/// <summary>"ugc/station/favorite/delete"</summary>
public class ApiTavrinResponseUgcStationFavoriteDelete : ApiTavrinResponse;

/// <summary>"ugc/station/favorite/list"</summary>
public class ApiTavrinResponseUgcStationFavoriteList : ApiTavrinResponse
{
    public List<int> regularSymbolIdList = []; // symbols of the player's home stations
    public List<int> favoriteSymbolIdList = []; // symbols of the favourite stations
}

/// <summary>"ugc/station/home". Sent by the station-home table; the table is the station's current home data.</summary>
public class ApiTavrinRequestUgcStationHome : ApiTavrinRequest
{
    public long stationId; // the station, always sent as a non-negative number (the absolute value of the id held)
}

/// <summary>"ugc/station/home"</summary>
public class ApiTavrinResponseUgcStationHome : ApiTavrinResponse
{
    public string name = ""; // station name
    public int level; // station level
    public int exp; // experience in the level
    public int maxExp; // experience needed for the next level (0 at the top)
    public int totalNiceCount; // likes overall
    public int totalPlayCount; // plays overall
    public List<int> tagIds = []; // the station's tags
    public string profileId = ""; // public id of the owner
    public string userName = ""; // owner's name
    public string userIconId = ""; // owner's icon
    public int symbolId; // the map symbol
    public int symbolIconId; // the symbol icon
    public string description = ""; // station description
    public int bgmId; // background music

    // true for a ghost station: the client shows the message of "TEXT_ID_UGC_STATION_GHOST_DIALOG" and returns to the map
    public bool isGhost;
    public bool isNice; // true when the player has liked it
    public List<UgcTimeAttack> timeAttack = []; // time-attack events of the station
    public Course? course; // the station's current course
    public int bonusCount; // passed to the race-information screen
    public SimpleStampRallyEvent? stampRally; // the stamp-rally event at the station
    public List<UgcChallengeStation> challengeStation = []; // challenge state at the station (the first entry is shown)
}

/// <summary>"ugc/station/levelUp"</summary>
public class ApiTavrinRequestUgcStationLevelUp : ApiTavrinRequest
{
    public long stationId; // the station
}

/// <summary>"ugc/station/levelUp"</summary>
public class ApiTavrinResponseUgcStationLevelUp : ApiTavrinResponse
{
    public UgcStationLevel? before; // level, experience and race-creation limit before
    public UgcStationLevel? after; // the same after; the station home takes these values
    public int beforeStationMaxLevel; // highest station level before
    public int afterStationMaxLevel; // highest station level after
    public List<SimpleItem> rewardList = []; // rewards of the level-up
}

/// <summary>"ugc/station/list/ids"</summary>
public class ApiTavrinRequestUgcStationListByIds : ApiTavrinRequest
{
    public List<long> stationIds = []; // the stations wanted
}

/// <summary>"ugc/station/list/ids"</summary>
public class ApiTavrinResponseUgcStationListByIds : ApiTavrinResponse
{
    public List<int> symbolIdList = []; // their map symbols
}

/// <summary>
/// "ugc/station/list/kind". Sent by the station list tables in pages: limit is always 20 and offset the number of symbols
/// the table already holds, whatever range its caller asks for.
/// </summary>
public class ApiTavrinRequestUgcStationListByKind : ApiTavrinRequest
{
    public int kind; // the list kind
    public int offset; // number of symbols already listed
    public int limit; // always 20 (DEFAULT_SYNCHRONIZE_COUNT)
}

/// <summary>"ugc/station/list/kind"</summary>
public class ApiTavrinResponseUgcStationListByKind : ApiTavrinResponse
{
    public List<int> symbolIdList = []; // the next symbols; fewer than asked ends the list
}

/// <summary>"ugc/station/list/tagIds". Paged like "ugc/station/list/kind". Not sent when no tag is chosen.</summary>
public class ApiTavrinRequestUgcStationListByTagIds : ApiTavrinRequest
{
    public List<int> tagIds = []; // the tags searched
    public int offset; // number of symbols already listed
    public int limit; // always 20 (DEFAULT_SYNCHRONIZE_COUNT)
}

/// <summary>"ugc/station/list/tagIds"</summary>
public class ApiTavrinResponseUgcStationListByTagIds : ApiTavrinResponse
{
    public List<int> symbolIdList = []; // the next symbols; fewer than asked ends the list
}

/// <summary>"ugc/station/polling". Polled while a station's home screen is open.</summary>
public class ApiTavrinRequestUgcStationPolling : ApiTavrinRequest
{
    public long stationId; // the station shown
}

/// <summary>"ugc/station/polling"</summary>
public class ApiTavrinResponseUgcStationPolling : ApiTavrinResponse
{
    public List<ChatPost> chatPostList = []; // new chat posts of the station
    public List<SimpleUserProfile> activeList = []; // players active at the station
    public int activeCount; // number of active players
    public int homeUgcId; // the station race on show
}

/// <summary>"ugc/station/profile"</summary>
public class ApiTavrinRequestUgcStationProfile : ApiTavrinRequest
{
    public long stationId; // the station
}

/// <summary>"ugc/station/profile"</summary>
public class ApiTavrinResponseUgcStationProfile : ApiTavrinResponse
{
    public List<UgcUserTrack> niceList = []; // players who liked the station
}

/// <summary>"ugc/station/regular"</summary>
public class ApiTavrinRequestUgcStationRegular : ApiTavrinRequest
{
    public long stationId; // the station set as home station
}

/// <summary>"ugc/station/regular"</summary>
public class ApiTavrinResponseUgcStationRegular : ApiTavrinResponse;

/// <summary>"ugc/station/transfer"</summary>
public class ApiTavrinRequestUgcStationTransfer : ApiTavrinRequest
{
    public int symbolId; // the map symbol the player's station moves to
}

/// <summary>"ugc/station/transfer"</summary>
public class ApiTavrinResponseUgcStationTransfer : ApiTavrinResponse
{
    public long stationId; // the station after the move
}

/// <summary>"ugc/station/update"</summary>
public class ApiTavrinRequestUgcStationUpdate : ApiTavrinRequest
{
    public long stationId; // the station
    public int symbolIconId; // the symbol icon chosen
    public string name = ""; // station name
    public string description = ""; // station description
    public List<int> tagIds = []; // tags chosen
    public int bgmId; // background music chosen
}

/// <summary>"ugc/station/update"</summary>
public class ApiTavrinResponseUgcStationUpdate : ApiTavrinResponse;

/// <summary>"ugc/station/userTrack"</summary>
public class ApiTavrinRequestUgcStationUserTrack : ApiTavrinRequest
{
    public long stationId; // the station
}

/// <summary>"ugc/station/userTrack"</summary>
public class ApiTavrinResponseUgcStationUserTrack : ApiTavrinResponse
{
    public List<UgcUserTrack> stayList = []; // players staying at the station
    public List<UgcUserTrack> visitList = []; // players who visited
}
