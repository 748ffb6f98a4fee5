/*
 * Checks which scene is left when requests cross while another scene is still on its way. Each
 * test starts at boot, settles on a first screen, makes its requests and settles again before it
 * asks SceneStock for the outcome.
 */
namespace Tavrin.Tests.Client.Shell;

/// <summary>There is always a screen, also when one asks for another that is just leaving.</summary>
public sealed class TurningBackTests : ShellTest
{
    /// <summary>
    /// With Shop, the listener asks for Pitbox again as soon as Shop is initialised; with Pitbox,
    /// the screen asks for itself. Either way the active object must be a new one, not the one kept
    /// in before.
    /// </summary>
    [Theory]
    [InlineData(SceneID.Shop)]
    [InlineData(SceneID.Pitbox)]
    public void A_screen_that_leads_back_at_once_brings_the_other_one_anew(SceneID next)
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Pitbox);
        Settle();
        SceneObject before = Active;
        SceneStock.OnInitializeEnd.AddListener(scene =>
        {
            if (scene.Is(SceneID.Shop))
                scene.ChangeScene(SceneID.Pitbox);
        });
        Active.ChangeScene(next);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.Pitbox));
        Assert.NotSame(before, Active);
    }

    [Fact]
    public void The_screen_below_a_closing_one_makes_room_for_the_next()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.UserCupTop);
        Settle();
        Active.OpenScene(SceneID.WebView);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.WebView));
        Active.CloseSelfScene();
        // No frame runs since the close, so WebView is still leaving when the change is asked for.
        Active.ChangeScene(SceneID.UserCupSearchTop);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.UserCupSearchTop));
        Assert.False(SceneStock.Contains(SceneID.UserCupTop));
    }

    /// <summary>
    /// Both requests fall into the same frame, so the first must leave no scene behind.
    /// </summary>
    [Fact]
    public void Of_two_screens_that_are_asked_for_at_once_the_later_one_comes()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.UserCupTop);
        Settle();
        Active.ChangeScene(SceneID.UserCupHistoryRaceList);
        Active.ChangeScene(SceneID.UserCupSearchTop);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.UserCupSearchTop));
        Assert.False(SceneStock.Contains(SceneID.UserCupHistoryRaceList));
    }
}
