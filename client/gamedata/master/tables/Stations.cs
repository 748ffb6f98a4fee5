/*
 * Looks up the symbols, icons, tags, regions, areas, prefectures, cities, level rewards and
 * properties of the Ugc tables. Most lookups hand one key to the base's First; icons and level
 * rewards can also be enumerated through a matcher. Areas can be reached by id, by a pair of keys
 * or as arrays by group or region, and those arrays come from the first body alone.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataUgcSymbol : MasterDataBaseImpl<UgcSymbolMaster>
{
    public UgcSymbolMaster? GetData(int id) => First(id, static (row, key) => row.symbolId == key);
}

public sealed class MasterDataUgcSymbolIcon : MasterDataBaseImpl<UgcSymbolIconMaster>
{
    public UgcSymbolIconMaster? GetData(int id) => First(id, static (row, key) => row.symbolIconId == key);

    public Enumerable<int, IconTypeMatcher> EnumerateIconids(int icon_type) => new(Body, icon_type);

    public readonly struct IconTypeMatcher : IMatcher<int>
    {
        public bool IsMatched(in UgcSymbolIconMaster data, int key) => data.symbolIconType == key;
    }
}

/// <summary>
/// The count is simply the number of rows, so it equals the highest tag number only while the
/// numbers have no gaps: rows 1, 2 and 3 give 3.
/// </summary>
public sealed class MasterDataUgcTag : MasterDataBaseImpl<UgcTagMaster>
{
    /// <summary>Tags are numbered from 1 to this.</summary>
    public int GetTagCount() => Rows.Count();
}

public sealed class MasterDataUgcRegion : MasterDataBaseImpl<UgcRegionMaster>
{
    public UgcRegionMaster? GetData(int id) => First(id, static (row, key) => row.ugcRegionId == key);
}

public sealed class MasterDataUgcArea : MasterDataBaseImpl<UgcAreaMaster>
{
    public UgcAreaMaster? GetData(int id) => First(id, static (row, key) => row.ugcAreaId == key);

    /// <summary>
    /// Both columns have to match. The two keys travel as one tuple, whose element names come from
    /// the parameters, so renaming a parameter means renaming it in the lambda too. Mind the order
    /// of the arguments: both are ints, and swapped ones still compile.
    /// </summary>
    public UgcAreaMaster? GetData(int tournament_area_group_id, int prefecture_code) =>
        First((tournament_area_group_id, prefecture_code), static (row, key) =>
            row.prefectureCode == key.prefecture_code && row.ugcTournamentAreaGroupId == key.tournament_area_group_id
        );

    /// <summary>
    /// Null means that there is no body at all; a group without areas gives an empty array. Callers
    /// have to handle both.
    /// </summary>
    public UgcAreaMaster[]? ExtractDataByAreaGroupId(int area_group_id) => Extract(row => row.ugcAreaGroupId == area_group_id);

    /// <summary>
    /// Filters by the tournament group, a different column from the area group above; the same
    /// number can select other areas in each.
    /// </summary>
    public UgcAreaMaster[]? ExtractDataByTournamentAreaGroupId(int tournament_area_group_id) =>
        Extract(row => row.ugcTournamentAreaGroupId == tournament_area_group_id);

    public UgcAreaMaster[]? ExtractDataByRegionId(int region_id) => Extract(row => row.ugcRegionId == region_id);

    /// <summary>Only the first body counts.</summary>
    private UgcAreaMaster[]? Extract(Func<UgcAreaMaster, bool> is_match) =>
        Body is { Count: > 0 } bodies ? [.. bodies[0].data.Where(is_match)] : null;
}

public sealed class MasterDataUgcPrefecture : MasterDataBaseImpl<UgcPrefectureMaster>
{
    public UgcPrefectureMaster? GetData(int prefecture_code) => First(prefecture_code, static (row, key) => row.prefectureCode == key);
}

public sealed class MasterDataUgcCity : MasterDataBaseImpl<UgcCityMaster>
{
    public UgcCityMaster? GetData(int city_code) => First(city_code, static (row, key) => row.cityCode == key);
}

public sealed class MasterDataUgcPrefectureLevelReward : MasterDataBaseImpl<UgcPrefectureLevelRewardMaster>
{
    /// <summary>
    /// Gives one reward row of the prefecture; EnumerateData goes by the same column and covers the
    /// others as well.
    /// </summary>
    public UgcPrefectureLevelRewardMaster? GetData(int prefecture_code) =>
        First(prefecture_code, static (row, key) => row.prefectureCode == key);

    public Enumerable<int, PrefectureMatcher> EnumerateData(int prefecture_code) => new(Body, prefecture_code);

    public readonly struct PrefectureMatcher : IMatcher<int>
    {
        public bool IsMatched(in UgcPrefectureLevelRewardMaster data, int key) => data.prefectureCode == key;
    }
}

public sealed class MasterDataUgcProperty : MasterDataBaseImpl<UgcPropertyMaster>
{
    public UgcPropertyMaster? GetData(int id) => First(id, static (row, key) => row.id == key);
}
