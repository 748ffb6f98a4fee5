using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class KitTableTests(RunningGame game) : IClassFixture<RunningGame>
{
    /// <summary>Whoever turned the table behind a dialog took another kit than the one he had read about.</summary>
    [Fact]
    public void A_swipe_turns_the_kits_unless_a_dialog_lies_over_them()
    {
        game.LogInWithMachine();
        game.SkipLessons();
        MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.PitboxSelectKit, 0);
        game.FramesUntil(static () => SceneStock.Contains(SceneID.SelectKit) && !SceneStock.IsLoadingScene);
        game.Wait(60);
        string first = Kit();
        Swipe();
        string second = Kit();
        Assert.NotEqual(first, second);

        MenuPitboxSelectKitDetailDialog dialog = MenuPitboxSelectKitDetailDialog.Instantiate(20102200)!;
        game.Wait(60);
        Swipe();
        Assert.Equal(second, Kit());
        dialog.OnClose();
        game.Wait(60);
        Swipe();
        Assert.NotEqual(second, Kit());

        static string Kit() =>
            SceneStock
                .GetSceneObject(SceneID.SelectKit)!
                .GameObject.GetComponentsInChildren<Label>(includeInactive: true)
                .First(static label => label.GameObject.Name == "m_text_kit_name")
                .Text;
    }

    private void Swipe()
    {
        var at = new Vector2(game.App.Window.Width * 0.6f, game.App.Window.Height * 0.5f);
        game.App.Input.Touch(0, at, TouchPhase.Began);
        for (int i = 0; i < 6; i++)
        {
            game.Wait(1);
            game.App.Input.Touch(0, at -= new Vector2(20, 0), TouchPhase.Moved);
        }
        game.Wait(1);
        game.App.Input.Touch(0, at, TouchPhase.Ended);
        game.Wait(60);
    }
}
