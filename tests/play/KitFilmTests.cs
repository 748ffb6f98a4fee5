using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class KitFilmTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Theory, InlineData(20113000), InlineData(20102700)]
    public void A_kit_is_put_together_and_the_screen_goes_on(int kit)
    {
        bool is_finished = false;
        SoundRecording sounds = game.Listen();
        OpenKitDemoScene.OpenScene(kit, () => is_finished = true);
        game.FramesUntil(() => SceneStock.GetSceneObject(SceneID.OpenKitDemo)?.GetComponentInChildren<OpenKitModel>() is not null);
        double begun = game.App.Clock.Time;
        game.FramesUntil(() => is_finished);
        Assert.InRange(game.App.Clock.Time - begun, 5, 9); // three cuts
        Assert.False(RaceAssetBundleAdapter.IsInitialized);

        double end = game.App.Clock.Time + 4;
        game.FramesUntil(() => game.App.Clock.Time > end);
        Assert.Contains(sounds.Cues, cue => cue.Name == "BoxingStaging_Assemble");
        Assert.DoesNotContain(sounds.Cues, cue => cue.End is null && cue.Category != "music"); // the workbench is quiet again
    }

    [Fact]
    public void A_kit_without_a_film_goes_on_at_once()
    {
        bool is_finished = false;
        OpenKitDemoScene.OpenScene(20199900, () => is_finished = true);
        game.FramesUntil(() => is_finished);
    }
}
