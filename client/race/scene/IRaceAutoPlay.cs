namespace Tavrin.Client.Race;

/// <summary>Automatic play as the race meets it: it stands over each display and presses its key after a while. The menu has it.</summary>
public interface IRaceAutoPlay
{
    const int WaitSecondRaceStart = 2,
        WaitSecondRaceResult = 3;

    /// <summary>None where only the player starts the next race. It may be switched off.</summary>
    static IRaceAutoPlay? Current => SceneStock.GetSceneObject(SceneID.RaceSelectAutoPlay)?.FindFacade<IRaceAutoPlay>();

    /// <summary>Races follow each other without a touch: nothing may wait for one.</summary>
    bool IsAutomatic { get; }

    void SetupRacePaddock();
    void SetupRaceSwtich();
    void SetupRaceStart();
    void SetupRace();
    void SetupRaceResult();

    /// <summary>The first question starts the wait; true once it is over.</summary>
    bool CheckWaitTime(int seconds);
    void ChangeScenenVisible(bool is_visible);
    void ChangeModeNone();
}
