/*
 * Ties the battle mode to race selection, finds out which screen comes next and deals with calls
 * made while battles are closed. A MenuPvpManager built from a race select manager links the two
 * both ways. MenuPvpDetectScene sends its question through that manager's scene object and writes
 * season and grade back to the MenuPvpManager before it calls back.
 */
using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

// What a battle's road needs of the mode.
public sealed partial class MenuPvpManager
{
    /// <summary>
    /// Leaves raceSelectManager null for good, since it can be set only in a constructor; Detect
    /// then answers Boot without asking the server.
    /// </summary>
    public MenuPvpManager() { }

    public MenuPvpManager(MenuRaceSelectManager race_select_manager)
    {
        raceSelectManager = race_select_manager;
        pvpResultManager = new MenuPvpResultManager();
        pvpRivalManager = new MenuPvpRivalManager();
        race_select_manager.menuPvpManager = this;
    }

    public MenuRaceSelectManager? raceSelectManager { get; }
    public int CurrentSeasonId { get; set; }
    /// <summary>The grade is at stake.</summary>
    public bool IsPromotionSeries { get; set; }
    public void RequestTeamRentalList(Action on_received) => MenuUtility.SetupPartsInstanceIdRentalBody(raceSelectManager?.SceneObject, on_received);
}

public sealed partial class MenuPvpResultManager
{
    public ApiTavrinResponseRacePvpConsentRace? responseRaceConsentRace { get; private set; }
    public void SetResponsePvpRaceConsentRace(ApiTavrinResponseRacePvpConsentRace response) => responseRaceConsentRace = response;
}

public static partial class MenuPvpUtility
{
    /// <summary>While a season is being counted nobody can race: the player is told and goes home; nobody else hears of the call.</summary>
    public static void AddOnErrorListenerToHttp(HTTPConnection? connection) => connection?.OnInterruptError.AddListener(static failed =>
    {
        // Any other error leaves here with the call's own listeners still in place.
        if (failed.Result != ErrorCode.GAME_PVP_BATTLE_NOT_OPEN) return;
        failed.ForceSuccess();
        failed.OnSuccess.RemoveAllListeners();
        failed.OnError.RemoveAllListeners();
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_TOTALLING_IN_PLAY", static () => PitBoxScene.ChangeScene());
    });
}

/// <summary>Asks the server how the battles stand, and which screen that means.</summary>
public sealed class MenuPvpDetectScene(MenuPvpManager manager)
{
    public void Detect(Action<SceneID> on_detected)
    {
        if (manager.raceSelectManager?.SceneObject.OrNull() is not { } scene)
        {
            on_detected(SceneID.Boot);
            return;
        }
        scene.Send<ApiTavrinResponseRacePvpCourseList>("race/pvp/courseList", new ApiTavrinRequestRacePvpCourseList(), answer =>
        {
            // Written before the callback, so the next screen reads the new season. An answer
            // without pvpInfo keeps the old values and still leads to PvpTop, while no answer at
            // all leads to Boot.
            if (answer?.pvpInfo is { } info) (manager.CurrentSeasonId, manager.IsPromotionSeries) = (info.seasonId, info.promotion > 0);
            on_detected(answer is null ? SceneID.Boot : SceneID.PvpTop);
        });
    }
}

public sealed partial class MenuPvpResult
{
    public static SceneRequest OpenScene(SceneObject scene, MenuPvpManager manager, Action on_finished) => scene.OpenScene(SceneID.PvpResult, manager).AddFinishedEvent(_ => on_finished());
}
