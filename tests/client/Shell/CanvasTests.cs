/*
 * Starts the client for each test and moves it through scenes by SceneID, letting it settle before
 * the canvas of the scene is read. One test checks the scaling against the window's shape, the
 * other the sorting orders.
 */
namespace Tavrin.Tests.Client.Shell;

public sealed class CanvasTests : ShellTest
{
    /// <summary>
    /// The match value is 0 at 1080 by 1920 and 1 for the two wider shapes, even for 1080 by 1800,
    /// where width to height is 0.6 instead of 0.5625.
    /// </summary>
    [Theory]
    [InlineData(1080, 1920, 0)]
    [InlineData(1080, 1800, 1)]
    [InlineData(1600, 900, 1)]
    public void Canvases_fit_the_window_also_when_it_changes(int width, int height, float match)
    {
        Start();
        App.Window.Resize(width, height);
        Assert.Equal(match, Scene(SceneID.Boot).SceneCanvas!.MatchHeight);
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
        Assert.Equal(match, Active.SceneCanvas!.MatchHeight);
    }

    [Fact]
    public void Layers_keep_their_order()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Pitbox);
        Settle();
        Active.OpenScene(SceneID.ProfileCard);
        Settle();
        Scene(SceneID.ProfileCard).AddScene(SceneID.HeaderHUDRacerInfo);
        Settle();
        int Order(SceneID id) => Scene(id).CanvasSortingOrder;
        Assert.InRange(Order(SceneID.BackGround), 0, 9999);
        Assert.InRange(Order(SceneID.Pitbox), 10000, 14999);
        Assert.True(Order(SceneID.HeaderHUDRacerInfo) > Order(SceneID.ProfileCard)); // a HUD stands above the highest of its users
        // Declarations that contradict each other must not stop the game.
        Scene(SceneID.Pitbox).IsFrontOf = SceneID.BackGround;
        Scene(SceneID.BackGround).IsFrontOf = SceneID.Pitbox;
        // Two frames let the contradiction be worked on; the test passes when no exception comes
        // out.
        Frames(2);
        Scene(SceneID.Pitbox).IsFrontOf = null;
        Frames(2);
    }
}
