/*
 * Runs an undrawn 540 by 960 game and checks that the pit box's render texture follows the chosen
 * height: 640 lines give 360 across.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class SharpnessTests
{
    [Fact]
    public void Fewer_lines_count_for_the_machine_at_home_too()
    {
        using var game = new RunningGame(draws: false, 540, 960);
        game.LogInWithMachine();
        game.Teach(400_000);
        PitBoxScene.ChangeScene();
        game.Come(SceneID.Pitbox);
        game.Wait(60);
        RawImage view = game.Scene.GetComponentInChildren<RenderTextureController>()!.RenderCanvas;
        Assert.Equal((540, 960), Lines(960));
        Assert.Equal((360, 640), Lines(640));
        // Goes back to the default, because the static setting would outlive this game.
        Lines((int)ApplicationSettings.ResolutionH.Default);

        (int, int) Lines(int height)
        {
            ApplicationSettings.ApplyResolutionH(height);
            game.Wait(2);
            return (view.Texture!.Width, view.Texture.Height);
        }
    }
}
