using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What screens read out of a road.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>A race of the list that this kind of road chooses from.</summary>
    public RaceInfo? GetRaceInfo(int index, int categeory) => At(SelectRaceType switch
    {
        RaceType.SeasonCup => OfficialRaceInfoList,
        RaceType.TestRun => PracticeRaceInfoList,
        RaceType.FriendMatch or RaceType.UgcStationTestRun or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle =>
            FriendRaceInfoList,
        RaceType.UserCup when categeory == RaceCategory.USER_CUP => UserCupRaceInfoList,
        RaceType.UserCup when categeory == RaceCategory.OFFICIAL => OfficialRaceInfoList,
        _ => null,
    }, index);

    public RaceInfo? GetRaceInfoFavorite(int index) => At(RaceInfoFavoriteList, index)?.raceInfo;

    private static T? At<T>(List<T>? list, int index) where T : class => list is not null && (uint)index < list.Count ? list[index] : null;

    public static string GetCourseTypeName(CourseType course_type) => course_type switch
    {
        CourseType.HighSpeed => "HIGH SPEED",
        CourseType.Technique => "TECHNICAL",
        CourseType.Solid => "SOLID",
        _ => "",
    };

    public static string GetSeasonInfoText(int season_no, string info) => $"{TextTable.GetText("TEXT_ID_SEASON", season_no)}:{info}";

    /// <summary>Until the entry closes; negative when it has. Races without an end answer the largest number.</summary>
    public long GetRaceStartTimeLimitSecond() => SelectRaceType switch
    {
        RaceType.SeasonCup or RaceType.FriendMatch or RaceType.UserCup => LeftToEnter,
        RaceType.TestRun => long.MaxValue,
        RaceType.World or RaceType.WorldContinuousLimited => (PrevManager as MenuWorldManager)?.SelectMapData?.worldType switch
        {
            World.WORLD_TYPE_NORMAL => long.MaxValue,
            World.WORLD_TYPE_EVENT or World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED => LeftToEnter,
            _ => 0,
        },
        _ => 0,
    };
    private long LeftToEnter => SelectRaceInfo is { } race ? race.entryDeadlineTimestamp - TimeUtility.GetNowUnixTime() : 0;

    /// <param name="view_second">From so many minutes on there is nothing to show; 0 = always shown.</param>
    public static string GetRaceStartTimeLimitText(long second, int view_second)
    {
        long minutes = second / 60;
        if (view_second >= 1 && minutes >= view_second) return "";
        return second < 60 ? TextTable.GetText("TEXT_ID_REMAINING_SECOND", Math.Max(second, 0))
            : TextTable.GetText("TEXT_ID_REMAINING_MINUTE", minutes);
    }

    public static string GetSelectRoomCodeString(int room_code) => room_code.ToString("D" + RoomCodeDigit);

    // Rules of the race that is under way: icons show what they forbid.

    public List<RaceRegulationDetail>? GetPartsRegulationList() => SelectRaceType switch
    {
        RaceType.SeasonCup or RaceType.UgcStationTestRun or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle =>
            RaceDetailInfo?.partsRegulationList,
        RaceType.World or RaceType.WorldContinuousLimited => (PrevManager as MenuWorldManager)?.SelectStagePartsRegulationList,
        _ => null,
    };

    public List<RaceRegulationEffect>? GetEffectRegulationList() => SelectRaceType switch
    {
        RaceType.SeasonCup or RaceType.UgcStationTestRun or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle =>
            RaceDetailInfo?.effectRegulationList,
        RaceType.World or RaceType.WorldContinuousLimited => (PrevManager as MenuWorldManager)?.SelectStageEffectRegulationList,
        _ => null,
    };

    /// <summary>Does this race keep best builds?</summary>
    public bool CheckBestMachine() => SelectRaceType is RaceType.SeasonCup or RaceType.World or RaceType.Pvp
        or RaceType.WorldContinuousLimited or RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle;
}
