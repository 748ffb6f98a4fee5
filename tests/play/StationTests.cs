using Tavrin.Client.GameData;
using Tavrin.Client.Menu;
using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Play;

/// <summary>From the map to a station, into its race and back.</summary>
public sealed class StationTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_station_is_found_and_raced_at()
    {
        LogInWithMachine();
        int faults = Log.Errors;
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        Tap("Ivo Ritter");
        Tap("m_button_race_dialog");
        Tap("m_owner_battle_button");
        Tap("m_obj_button_entry");
        Tap("Enter race");
        Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceNice) || SceneStock.Contains(SceneID.RaceAdviceDialog));
        if (SceneStock.Contains(SceneID.RaceAdviceDialog)) Tap("Close"); // the race was lost
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceNice));
        Tap("m_obj_button_ok");
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.UgcStationMain) && ScreenSearch.FindTouchable(m_game.App, "m_obj_button_entry") is not null);
        Assert.Equal(faults, Log.Errors);
    }

    [Fact]
    public void An_own_station_is_founded_and_gets_a_race()
    {
        LogInWithMachine();
        m_game.Teach(40_000);
        UserDataHolder.UserInfo.SetDirty();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(UserDataHolder.UserInfo.IsSynchronized);
        int faults = Log.Errors;
        UgcMap.ChangeScene();
        Tap("Free places");
        Tap("Build here");
        Tap("OK");
        Tap("Tags");
        Tap("OK");
        Tap("OK");
        Tap("My races");
        Tap("Create race");
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Kitchen Floor Loop") is not null);
        var courses = Ask<ApiTavrinResponseRaceFriendRaceList>("race/friend/raceList", new ApiTavrinRequestRaceFriendRaceList());
        // Its texts and rules are chosen on a screen of the user cups.
        UgcCreateRace.ChangeSceneTestRun(new UgcCreateRace.CreateRaceInfo { RaceName = "Round the table", RaceDesription = "Mind the crumbs.", Course = courses.raceList[0].course });
        Tap("OK"); // it needs a test run
        Tap("Enter race");
        Tap("OK"); // what it will be
        Tap("OK"); // with these settings?
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceList));
        Tap("Race details");
        Assert.Equal(faults, Log.Errors);
    }

    private void LogInWithMachine()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        Ask<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", new ApiTavrinRequestTutorialMachineSelect { selectId = 1 });
        Ask<ApiTavrinResponseItemConsume>("item/consume", new ApiTavrinRequestItemConsume { consumeItemList = [new() { itemId = 20101200, rarity = 1, consumeQuantity = 1 }] });
    }

    private T Ask<T>(string command, ApiTavrinRequest request) where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = HTTPQueue.Enqueue<T>(command, request);
        m_game.FramesUntil(() => call.IsComplete);
        Assert.True(call.IsSuccess, $"{command}: {call.Result}");
        return (T)call.Response!;
    }

    /// <summary>Once it can be touched, and has come to rest.</summary>
    private void Tap(string what)
    {
        for (int frame = 0; frame < 3000 && ScreenSearch.FindTouchable(m_game.App, what) is null; frame++) m_game.App.RunFrame();
        for (int frame = 0; frame < 60; frame++) m_game.App.RunFrame();
        Assert.True(ScreenSearch.FindTouchable(m_game.App, what) is not null, what + "\n" + ScreenSearch.Dump(m_game.App));
        System.Numerics.Vector2 point = ScreenSearch.FindTouchable(m_game.App, what)!.Value.point;
        m_game.App.Input.Touch(0, point, TouchPhase.Began);
        m_game.App.RunFrame();
        m_game.App.Input.Touch(0, point, TouchPhase.Ended);
        for (int frame = 0; frame < 30; frame++) m_game.App.RunFrame();
    }
}
