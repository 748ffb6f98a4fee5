/*
 * Starts the opening film from the options and checks that it ends by itself in time and leaves
 * music, frame rate and time scale as they were. It then sends touches into the film to see which
 * of them end it: a tap and a sideways flick don't, a vertical one does.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class OpeningFilmTests
{
    /// <summary>
    /// Bounds for the running time of the film, measured on the unscaled clock so that a changed
    /// time scale can't bend them.
    /// </summary>
    private const float Shortest = 24,
        Longest = 30;

    [Fact]
    public void The_opening_film_runs_to_its_title_and_leaves_the_game_as_it_was()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.Scene.FadeScene(SceneID.Pitbox, Color.Black);
        game.FramesUntil(() => SceneStock.Contains(SceneID.Pitbox) && !SceneStock.IsLoadingScene);
        game.Wait(60);
        game.Scene.OpenScene(SceneID.OptionTop);
        game.Tap("Opening film");
        // Noted before the film is confirmed, as the values to find again afterwards.
        int music = SoundUtility.GetCurrentBgmID();
        int rate = game.App.Clock.TargetFrameRate;
        game.Tap("OK");
        game.FramesUntil(() => SceneStock.Contains(SceneID.MovieDialog));
        double begun = game.App.Clock.UnscaledTime;
        game.FramesUntil(() => !SceneStock.Contains(SceneID.MovieDialog));
        Assert.InRange(game.App.Clock.UnscaledTime - begun, Shortest, Longest);
        Assert.Equal((music, rate, 1f), (SoundUtility.GetCurrentBgmID(), game.App.Clock.TargetFrameRate, game.App.Clock.TimeScale));
        Assert.True(RunsAfter(Vector2.Zero));
        Assert.True(RunsAfter(new Vector2(game.App.Window.Width / 3f, 0)));
        Assert.False(RunsAfter(new Vector2(0, game.App.Window.Height / 4f)));

        // A tap, or a flick that far.
        bool RunsAfter(Vector2 way)
        {
            // The film is started only if it isn't running, so a touch that left it running is
            // followed by the next one in the same film.
            if (!SceneStock.Contains(SceneID.MovieDialog))
            {
                game.Tap("Opening film");
                game.Tap("OK");
                game.Wait(120);
            }
            Vector2 middle = game.App.Window.Size / 2;
            // Each phase of the touch gets a frame of its own, so the game sees a movement and not
            // just its end. With no way to go it is a tap.
            game.App.Input.Touch(0, middle, TouchPhase.Began);
            game.App.RunFrame();
            game.App.Input.Touch(0, middle + way, TouchPhase.Moved);
            game.App.RunFrame();
            game.App.Input.Touch(0, middle + way, TouchPhase.Ended);
            game.Wait(60);
            return SceneStock.Contains(SceneID.MovieDialog);
        }
    }
}
