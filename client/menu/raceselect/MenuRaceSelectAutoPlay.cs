using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>Keeps racing by itself: lies over the race's displays, and each of them asks it how long to wait for the player.</summary>
public sealed partial class MenuRaceSelectAutoPlay : Component
{
    public const int WaitSecondRaceStart = 2, WaitSecondRaceResult = 3;

    private long m_wait_begun;

    /// <summary>None while nothing plays by itself.</summary>
    public static MenuRaceSelectAutoPlay? GetFacade() => SceneStock.GetSceneObject(SceneID.RaceSelectAutoPlay) is { } scene ? scene.FindFacade<MenuRaceSelectAutoPlay>() : null;

    public bool IsAutoPlay { get; private set; }

    /// <summary>The first question starts the wait; true once it is over.</summary>
    public bool CheckWaitTime(int seconds)
    {
        if (!IsAutoPlay) return false;
        long now = TimeUtility.GetNowUnixTime();
        if (m_wait_begun == 0) m_wait_begun = now;
        if (now - m_wait_begun < seconds) return false;
        m_wait_begun = 0;
        return true;
    }

    public void ChangeModeNone() => IsAutoPlay = false;

    public void SetupRacePaddock() => StandOver(SceneID.RacePaddockHUD);
    public void SetupRaceSwtich() => StandOver(SceneID.RaceSwitchHUD);
    public void SetupRaceStart() => StandOver(SceneID.RaceStartHUD);
    public void SetupRace() => StandOver(SceneID.HeaderHUDRacerInfo);
    public void SetupRaceResult() => StandOver(SceneID.RaceResultHUD);
    public void ChangeScenenVisible(bool is_visible) => SceneObject.Of(GameObject)?.SceneCanvas?.GameObject.SetActive(is_visible);

    private void StandOver(SceneID scene)
    {
        m_wait_begun = 0;
        if (SceneObject.Of(GameObject) is { } own) own.IsFrontOf = scene;
    }
}
