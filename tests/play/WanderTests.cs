using Tavrin.Engine;
using Tavrin.Game;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>Players who touch whatever they see: the game always answers them, and leads on.</summary>
public sealed class WanderTests
{
    /// <summary>The player and the screen in front may still know the last ones.</summary>
    private const int SCREENS_IN_USE = 8;

    [Theory]
    [InlineData("--wander 8 --seed 3")]
    [InlineData("--wander 8 --seed 22 --refuse 5")]
    [InlineData("--wander 4 --seed 5 --size 1280x720")]
    public void Finds_the_game_alive(string options)
    {
        DataAsset.ReleaseAll();
        Assert.Equal(0, WanderRun.Run(GameOptions.Parse(["--headless", .. options.Split(' ')])));
    }

    [Fact]
    public void Finds_the_game_alive_where_everything_is_open()
    {
        using var game = new RunningGame(draws: true, 540, 960);
        ContactSheets.Prepare(game, "member");
        var wanderer = new Wanderer(2, 8 * 60);
        wanderer.Play(game.App);
        Assert.Equal(0, wanderer.Report());
        Assert.InRange(game.LeftBehind().Count, 0, SCREENS_IN_USE);
    }
}
