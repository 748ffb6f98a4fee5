namespace Tavrin.Tests.Client.Shell;

/// <summary>There is always a screen, also when one asks for another that is just leaving.</summary>
public sealed class TurningBackTests : ShellTest
{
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
}
