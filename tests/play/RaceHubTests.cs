using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>From a menu into a race and back.</summary>
public sealed class RaceHubTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_room_is_opened_raced_in_and_left()
    {
        m_game.LogInWithMachine();
        int faults = Log.Errors;
        MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.FriendMatch);
        m_game.Tap("m_obj_create");
        m_game.Tap("Kitchen Floor Loop");
        m_game.Tap("OK"); // the room's number
        m_game.Tap("OK"); // open it?
        m_game.Tap("m_image_main"); // enter
        m_game.Tap("Enter race");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race) && (SceneStock.Contains(SceneID.FriendMatchTop) || SceneStock.Contains(SceneID.FriendMatchMain)));
        Assert.Equal(faults, Log.Errors);
    }

    [Fact]
    public void A_machine_is_entered_for_the_season()
    {
        m_game.LogInWithMachine();
        EnterSeason(m_game);
    }

    internal static void EnterSeason(RunningGame game)
    {
        MenuRaceSelectManageScene.ChangeScene(null, MenuRaceSelectManager.RaceType.SeasonCup);
        RaceSceneTests.PlayUntil(game, () => SceneStock.Contains(SceneID.SeasonCupTop) && !SceneStock.Contains(SceneID.Talk) && ScreenSearch.FindTouchable(game.App, "Close") is not null);
        game.Tap("Close");
        game.Tap("m_obj_entry_on");
        game.Tap("Enter race");
        game.Tap("Enter");
        RaceSceneTests.PlayUntil(game, static () => SceneStock.Contains(SceneID.EntryEffect));
        RaceSceneTests.PlayUntil(game, () => SceneStock.Contains(SceneID.SeasonCupTop) && ScreenSearch.FindTouchable(game.App, "m_obj_entry_on") is not null);
    }
}
