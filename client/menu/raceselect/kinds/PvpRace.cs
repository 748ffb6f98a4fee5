namespace Tavrin.Client.Menu;

/// <summary>A battle against another player's machine. It has a choice of machines of its own.</summary>
internal sealed class PvpRace(MenuRaceSelectManager road) : RaceKind(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.GrandPrix;
    public override bool HasBackGround => Road.ConfirmedRaceEntryList is not { Count: > 0 };

    public override void Next(MenuRaceSelectManageScene hub) => hub.SetupPvp();

    /// <summary>The mode itself finds the screen that comes next.</summary>
    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        hub.SetupPvp();
        return true;
    }

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace =>
        (RaceSceneManager.SceneArgs.Type.PVP, Road.menuPvpManager?.IsPromotionSeries == true ? 1 : 0);
    public override bool KeepsBestMachines => true;
}
