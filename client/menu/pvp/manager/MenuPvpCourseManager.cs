using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The courses that were drawn for the player, the chosen one, and the season's rules. They can be drawn anew once.</summary>
public sealed class MenuPvpCourseManager(MenuPvpManager pvp_manager)
{
    /// <summary>Of drawn lists, here and for rivals: a second draw is left, it is used up, or the choice stands and comes first.</summary>
    internal const int DRAWN = 0,
        DRAWN_AGAIN = 1,
        FIXED = 2;

    public PvpCourseInfo? selectedCourseInfo { get; set; }
    public bool detectCourseFlg { get; private set; }
    public ApiTavrinResponseRacePvpCourseList? responseCourseList { get; private set; }
    public ApiTavrinResponseRacePvpDetailInfo? raceDetailInfo { get; private set; }
    public int courseChangeRemainCount => responseCourseList is { status: DRAWN } ? 1 : 0;

    public List<RaceRegulationDetail>? GetRacePartsRegulationList() => raceDetailInfo?.partsRegulationList;

    public List<RaceRegulationEffect>? GetRaceEffectRegulationList() => raceDetailInfo?.effectRegulationList;

    public void RequestPvpCourseList(int pvpSeasonId, Action<ApiTavrinResponseRacePvpCourseList?>? on_received)
    {
        if (responseCourseList is not null || !pvp_manager.sceneObject.IsAlive())
            on_received?.Invoke(responseCourseList);
        else
            pvp_manager.sceneObject.Send(Api.RacePvpCourseList, new() { status = DRAWN, pvpSeasonId = pvpSeasonId }, answer =>
            {
                UpdateRequestPvpCourseListResponse(answer);
                on_received?.Invoke(answer);
            });
    }

    /// <summary>After a refusal the first draw still holds.</summary>
    public void RequestChangePvpCourseList(int pvpSeasonId, Action<bool> on_received)
    {
        if (!pvp_manager.sceneObject.IsAlive())
            return;
        MenuPvpUtility.AddOnErrorListenerToHttp(
            pvp_manager.sceneObject.Send(Api.RacePvpCourseList, new() { status = DRAWN_AGAIN, pvpSeasonId = pvpSeasonId }, answer =>
            {
                if (answer is not null)
                    UpdateRequestPvpCourseListResponse(answer);
                on_received(answer is not null);
            })
        );
    }

    public void UpdateRequestPvpCourseListResponse(ApiTavrinResponseRacePvpCourseList? response)
    {
        responseCourseList = response;
        selectedCourseInfo = response is { status: FIXED, pvpCourseInfoList: [var chosen, ..] } ? chosen : null;
        detectCourseFlg = selectedCourseInfo is not null;
    }

    public void RequestRacePvpDetailInfo(Action<ApiTavrinResponseRacePvpDetailInfo?>? on_received)
    {
        raceDetailInfo = null;
        if (!pvp_manager.sceneObject.IsAlive())
            on_received?.Invoke(null);
        else
            pvp_manager.sceneObject.Send(Api.RacePvpDetailInfo, new(), answer =>
            {
                raceDetailInfo = answer;
                on_received.SafeInvoke(answer);
            });
    }

    /// <summary>With new rivals the course is open again; the rules stay.</summary>
    public void ClearPvpCourseListFromPvpRivalManager() => UpdateRequestPvpCourseListResponse(null);

    public void Clear()
    {
        UpdateRequestPvpCourseListResponse(null);
        raceDetailInfo = null;
    }
}
