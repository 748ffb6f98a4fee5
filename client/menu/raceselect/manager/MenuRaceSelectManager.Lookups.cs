using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What screens read out of a road.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>A race of the list that this kind of road chooses from.</summary>
    public RaceInfo? GetRaceInfo(int index, int categeory) => At(Kind.RacesOf(categeory), index);

    public RaceInfo? GetRaceInfoFavorite(int index) => At(RaceInfoFavoriteList, index)?.raceInfo;

    private static T? At<T>(List<T>? list, int index)
        where T : class => list is not null && (uint)index < list.Count ? list[index] : null;

    public static string GetCourseTypeName(CourseType course_type) =>
        course_type switch
        {
            CourseType.HighSpeed => "HIGH SPEED",
            CourseType.Technique => "TECHNICAL",
            CourseType.Solid => "SOLID",
            _ => "",
        };

    public static string GetSeasonInfoText(int season_no, string info) => $"{TextTable.GetText("TEXT_ID_SEASON", season_no)}:{info}";

    /// <summary>Until the entry closes; negative when it has. Races without an end answer the largest number.</summary>
    public long GetRaceStartTimeLimitSecond() => Kind.TimeToEnter;

    /// <param name="view_second">From so many minutes on there is nothing to show; 0 = always shown.</param>
    public static string GetRaceStartTimeLimitText(long second, int view_second)
    {
        long minutes = second / 60;
        if (view_second >= 1 && minutes >= view_second)
            return "";
        return second < 60
            ? TextTable.GetText("TEXT_ID_REMAINING_SECOND", Math.Max(second, 0))
            : TextTable.GetText("TEXT_ID_REMAINING_MINUTE", minutes);
    }

    public static string GetSelectRoomCodeString(int room_code) => room_code.ToString("D" + RoomCodeDigit);

    // Rules of the race that is under way: icons show what they forbid.

    public List<RaceRegulationDetail>? GetPartsRegulationList() => Kind.PartsRules;

    public List<RaceRegulationEffect>? GetEffectRegulationList() => Kind.EffectRules;

    internal void KeepRules(List<RaceRegulationDetail>? parts, List<RaceRegulationEffect>? effects)
    {
        RaceDetailInfo ??= new ApiTavrinResponseRaceDetailInfo();
        RaceDetailInfo.partsRegulationList = parts ?? [];
        RaceDetailInfo.effectRegulationList = effects ?? [];
    }

    /// <summary>Does this race keep best builds?</summary>
    public bool CheckBestMachine() => Kind.KeepsBestMachines;
}
