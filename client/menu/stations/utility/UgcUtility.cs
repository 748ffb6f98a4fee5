using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What every screen of the stations asks: which station, which race, and where to go back to.</summary>
public static partial class UgcUtility
{
    public const int UgcRaceMax = 3,
        STATION_TAG_COUNT_LIMIT = 2,
        PIN_COUNT = 6;
    internal const string BUNDLE_UGC = "Assets/Data/Bundle/xxxxx/Menu/Ugc";

    /// <summary>Where leaving a station leads: the map, or home when the player came from there.</summary>
    public static SceneID BackSceneId { get; set; } = SceneID.UgcMap;

    /// <summary>A race to run again as soon as the station's home is back.</summary>
    public static MenuRaceSelectManager.RaceType RetryUgcRaceType { get; set; } = MenuRaceSelectManager.RaceType.Invalid;

    /// <summary>The map is entered for the first time today.</summary>
    public static bool IsTodaysFirstTransition { get; set; }

    /// <summary>The map has taught something else and tells of the tournament next time. Nobody is called there for it before.</summary>
    public static bool IsTournamentPutOff { get; set; }

    private static UgcStationDataStock Stock => UgcStationDataStockHolder.GetInstance();

    public static long GetCurrentStationid() => Stock.CurrentStationId;

    public static long GetMyStationId() => UserDataHolder.UserInfo.Body.myStationId;

    public static long GetHomeStationId() => UserDataHolder.UserInfo.Body.regularStationId;

    public static bool CheckMyStation(long station_id) => station_id >= 1 && station_id == GetMyStationId();

    public static bool CheckHomeStation(long station_id) => station_id >= 1 && station_id == GetHomeStationId();

    public static UgcS3Symbol? GetCurrentStationInfo() => Stock.GetCurrentStationInfo();

    public static int GetCurrentSymbolId() => Stock.Home.Body?.symbolId ?? 0;

    public static bool CheckErrorCode(int error_code)
    {
        if (error_code != ErrorCode.ERROR_RESULT)
            return true;
        UgcMap.ChangeScene();
        return false;
    }

    public static List<UgcRaceSlot>? GetCurrentRaceInfoList() => Stock.RaceSlotList.Body?.raceSlotList;

    public static int FindRaceInfoIndex(long ugc_id) =>
        GetCurrentRaceInfoList()?.FindIndex(slot => slot.raceInfo.FirstOrDefault()?.ugcId == ugc_id) ?? -1;

    public static void SetCurrentRaceIndex(int index) => Stock.RaceSlotList.SelectedIndex = index;

    public static UgcRaceInfo? GetCurrentRaceInfo() => GetCurrentRaceInfo(Stock.RaceSlotList.SelectedIndex);

    public static UgcRaceInfo? GetCurrentRaceInfo(int index) =>
        GetCurrentRaceInfoList()?.ElementAtOrDefault(index)?.raceInfo.FirstOrDefault();

    public static CourseRecord? GetCurrentCourseInfo(int index) => GetCurrentRaceInfo(index)?.course;

    public static string GetTagText(int tag_id) => tag_id == 0 ? "" : TextTable.GetText($"TEXT_ID_UGC_STATION_TAG_{tag_id}");

    /// <summary>Goes on when the screen that asked has gone.</summary>
    public static void RequestUgcStationMainInfo(long station_id, Action<bool>? on_finished)
    {
        Stock.CurrentStationId = station_id;
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            UgcStationDataHome home = Stock.Home;
            home.Synchronize();
            while (home.IsSynchronizing())
                yield return null;
            on_finished.SafeInvoke(!home.IsSynchronizeError());
        }
    }

    /// <summary>Tables that a screen can do without: a station without guests, fans or races still is one.</summary>
    internal static void Refresh(Needs needs, params UserDataBase[] tables)
    {
        foreach (UserDataBase table in tables)
        {
            if (table.NeedsSynchronize())
                table.Synchronize();
            needs.Until(() => !table.IsSynchronizing());
        }
    }

    /// <summary>A station is gone: nothing on this device remembers it any longer.</summary>
    internal static void ForgetStation(long station_id)
    {
        CacheDataHolder.UgcVisitedStationHistory.Remove(station_id);
        CacheDataHolder.UgcVisitedStationHistory.Save();
        CacheDataHolder.UgcStationNoticeEvent.RemoveWithStationId(station_id);
        CacheDataHolder.UgcStationNoticeEvent.Save();
        Stock.ForgetHomeStation();
    }

    private const string PLAIN_FACE = "6"; // on teal

    /// <summary>Who hasn't chosen a face has the plain one.</summary>
    internal static string FaceOf(string? user_icon_id) => string.IsNullOrEmpty(user_icon_id) ? PLAIN_FACE : user_icon_id;

    /// <summary>The player's own card for the player, the other one for everybody else.</summary>
    internal static SceneRequest? OpenProfileCard(string profile_id, Action? on_back = null)
    {
        SceneRequest? card =
            profile_id == UserDataHolder.UserInfo.Body.profileId
                ? MenuProfileCard.OpenSceneMyProfile(null)
                : MenuProfileCard.OpenSceneAnotherProfile(
                    manager: null,
                    profile_id,
                    add_header_scene: true,
                    invisible_machine_detail_button: true
                );
        if (on_back is not null)
            card?.AddFinishedEvent(_ => on_back());
        return card;
    }

    /// <summary>Goes on when a screen has gone.</summary>
    internal static void CloseThen(SceneObject scene, Action next)
    {
        SceneID closing = scene.SceneID;
        scene.CloseSelfScene();
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            while (SceneStock.Contains(closing))
                yield return null;
            yield return null;
            next();
        }
    }
}
