using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>The maps of the world: from the list of maps into a stage's race and back onto the map.</summary>
public sealed class WorldTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_stage_is_raced_and_the_player_comes_back_to_its_map()
    {
        m_game.LogInWithMachine();
        int faults = Log.Errors;
        MenuWorldSelectMap.ChangeScene(null, null, 1);
        m_game.Tap("Home Street");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Tap("m_obj_normal");
        m_game.Tap("To the race");
        m_game.Tap("Close"); // advice
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race) && SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Wait(300);
        Assert.Equal(faults, Log.Errors);
    }
}
