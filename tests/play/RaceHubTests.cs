using Tavrin.Client.Menu;
using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Play;

/// <summary>From a menu into a race and back.</summary>
public sealed class RaceHubTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_room_is_opened_raced_in_and_left()
    {
        LogInWithMachine();
        int faults = Log.Errors;
        MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.FriendMatch);
        Tap("m_obj_create");
        Tap("Kitchen Floor Loop");
        Tap("OK"); // the room's number
        Tap("OK"); // open it?
        Tap("m_image_main"); // enter
        Tap("Enter race");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race) && (SceneStock.Contains(SceneID.FriendMatchTop) || SceneStock.Contains(SceneID.FriendMatchMain)));
        Assert.Equal(faults, Log.Errors);
    }

    [Fact]
    public void A_machine_is_entered_for_the_season()
    {
        LogInWithMachine();
        MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.SeasonCup);
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.SeasonCupTop) && !SceneStock.Contains(SceneID.Talk) && ScreenSearch.FindTouchable(m_game.App, "Close") is not null);
        Tap("Close");
        Tap("m_obj_entry_on");
        Tap("Enter race");
        Tap("Enter");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.EntryEffect));
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.SeasonCupTop) && ScreenSearch.FindTouchable(m_game.App, "m_obj_entry_on") is not null);
    }

    private void LogInWithMachine()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        Ask<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", new ApiTavrinRequestTutorialMachineSelect { selectId = 1 });
        Ask<ApiTavrinResponseItemConsume>("item/consume", new ApiTavrinRequestItemConsume { consumeItemList = [new() { itemId = 20101200, rarity = 1, consumeQuantity = 1 }] });
    }

    private void Ask<T>(string command, ApiTavrinRequest request) where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = HTTPQueue.Enqueue<T>(command, request);
        m_game.FramesUntil(() => call.IsComplete);
        Assert.True(call.IsSuccess, $"{command}: {call.Result}");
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
