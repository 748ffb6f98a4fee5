using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Master;

/// <summary>One map symbol.</summary>
public class UgcSymbolMaster
{
    public int symbolId; // the symbol; key of GetData
    public int symbolType; // SYMBOL_TYPE_NORMAL = 1, SYMBOL_TYPE_OFFICIAL = 2 (the Ugc enumeration)
    public int latitude; // latitude, degrees × 10^7
    public int longitude; // longitude, degrees × 10^7
    public int prefectureCode; // the prefecture of the symbol (UgcPrefectureMaster.prefectureCode)
    public int cityCode; // the city of the symbol (UgcCityMaster.cityCode)
    public string placeName = ""; // a street or sight of the city, shown directly
}

/// <summary>An icon that a station may show.</summary>
public class UgcSymbolIconMaster
{
    public int symbolIconId; // the icon; key of GetData
    public int symbolIconType; // a SYMBOL_ICON_TYPE of Ugc; key of EnumerateIconids
}

public class UgcTagMaster
{
    public int ugcTagId; // a station tag
}

public class UgcRegionMaster
{
    public int ugcRegionId; // the region; key of GetData
    public string regionName = ""; // the region's name, shown directly
}

/// <summary>The membership of a prefecture in an area, an area group, a tournament area group and a region.</summary>
public class UgcAreaMaster
{
    public int ugcAreaId; // the area; key of GetData (id)

    // the tournament area group (a tournament event names one); key of ExtractDataByTournamentAreaGroupId and first key of
    // GetData (tournament_area_group_id, prefecture_code)
    public int ugcTournamentAreaGroupId;
    public int ugcAreaGroupId; // the area group; key of ExtractDataByAreaGroupId
    public int ugcRegionId; // the region (UgcRegionMaster.ugcRegionId); key of ExtractDataByRegionId
    public int prefectureCode; // the prefecture; second key of GetData (tournament_area_group_id, prefecture_code)
}

public class UgcPrefectureMaster
{
    public int prefectureCode; // the prefecture; key of GetData

    // the prefecture's name, shown directly; a symbol's address text is the prefecture name followed by the city name
    public string prefectureName = "";
    public List<RaceRewardItem> rewardList = []; // rewards tied to stations in the prefecture
}

public class UgcCityMaster
{
    public int cityCode; // the city; key of GetData
    public string cityName = ""; // the city's name, shown directly
}

/// <summary>One reward for reaching a level in a prefecture.</summary>
public class UgcPrefectureLevelRewardMaster
{
    public int prefectureCode; // the prefecture; 0 marks rewards that hold for every prefecture; key of both lookups
    public int level; // the prefecture level that earns the reward
    public bool isFeature; // true: a featured reward, listed before the others
    public int itemId; // the reward item
    public int rarity; // its rarity
    public int quantity; // its quantity
}

/// <summary>One numeric setting of the station map.</summary>
public class UgcPropertyMaster
{
    public int id; // the setting; key of GetData
    public string propertyName = ""; // the setting's name (not read by the client)
    public int propertyValue; // the setting's value
}
