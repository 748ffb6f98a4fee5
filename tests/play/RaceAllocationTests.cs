using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class RaceAllocationTests
{
    /// <summary>The first laps fill lists and pools; the middle ones may leave nothing to collect. Nobody crashes and nobody
    /// comments.</summary>
    [Fact]
    public void A_steady_race_with_its_displays_allocates_nothing()
    {
        using var game = new RunningGame(draws: true);
        game.LogInWithMachine();
        game.App.Drawing.SkipsFrames = true;
        ComputedRace race = ExampleRace.Run(1007, 1, ["A", "A", "A", "A", "A"], laps: 8);
        Assert.All(race.Rows, static row => Assert.True(row.time > 0));
        game.Scene.FadeScene(
            SceneID.Race,
            Color.Black,
            [new RaceSceneManager.SceneArgs { RaceType = RaceSceneManager.SceneArgs.Type.TEST_RUN, RaceResult = race.Record }]
        );
        game.FramesUntil(() => SceneStock.Contains(SceneID.RaceInRaceHUD));
        game.Wait(60 * 27);
        game.App.Drawing.SkipsFrames = false;
        game.App.Input.Touch(0, game.App.Window.Size / 2, TouchPhase.Began); // a finger that rests on the picture
        game.Wait(60 * 3);

        var allocating = new List<(int frame, long bytes)>(300);
        for (int frame = 0; frame < 300; frame++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            game.App.RunFrame();
            if (GC.GetAllocatedBytesForCurrentThread() - before is > 0 and var bytes)
                allocating.Add((frame, bytes));
        }
        Assert.True(SceneStock.Contains(SceneID.RaceInRaceHUD));
        // A pool may still grow now and then; whatever belongs to a frame, a passing or a sound would be there dozens of times.
        Assert.True(allocating.Count <= 6, string.Join(' ', allocating));
    }
}
