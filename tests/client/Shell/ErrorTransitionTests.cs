/*
 * Posts an error at chosen moments of a scene change and checks that the title comes up and can be
 * left again. Each test starts the client, brings it to a resting scene, begins something, runs a
 * number of frames and posts the error. AssertTitleWorks then waits for the end of the transition
 * and finishes on Pitbox, so a loop can begin its next round from there without a new start.
 */
namespace Tavrin.Tests.Client.Shell;

/// <summary>An error that ends the flow leads to a title that works, whatever was going on.</summary>
public sealed class ErrorTransitionTests : ShellTest
{
    private const int MOST_FRAMES_OF_A_FADE = 40;

    private static void PostError() => ExceptionBoardHolder.NotifyException("the server is gone");

    /// <summary>
    /// The text in when goes into the failure messages, since one test passes through here many
    /// times.
    /// </summary>
    private void AssertTitleWorks(string when)
    {
        Settle();
        // Waits for the transition and the error to end, but at most 300 frames, so that a hang
        // fails in the asserts below instead of running on.
        for (int i = 0; i < 300 && (ErrorTransition.IsInProgress || ExceptionBoardHolder.HasError); i++)
            App.RunFrame();
        Settle();
        Assert.False(ExceptionBoardHolder.HasError, when);
        Assert.False(ErrorTransition.IsInProgress, when);
        Assert.True(SceneStock.IsActiveScene(SceneID.Title), $"{when}: loaded are {string.Join(' ', Loaded())}");
        // Only these two scenes may remain; overlays and half-loaded targets of the broken step
        // must be gone.
        Assert.Equal([1, 2], Loaded());
        // A title that merely stands isn't enough: it must still accept a change. This also sets
        // up the caller's next round.
        Active.ChangeScene(SceneID.Pitbox);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.Pitbox), $"{when}: the title leads nowhere");
    }

    public static TheoryData<string> Situations => ["rest", "overlays", "fade", "change", "close", "change to title", "fade to title"];

    [Theory, MemberData(nameof(Situations))]
    public void Title_is_reached_from(string situation)
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Pitbox);
        Settle();
        // The error falls into each frame of what was begun.
        for (int frame = 0; frame < MOST_FRAMES_OF_A_FADE; frame += situation is "rest" or "overlays" ? 100 : 1)
        {
            switch (situation)
            {
                case "overlays":
                    Active.OpenScene(SceneID.OptionTop);
                    Settle();
                    Active.OpenScene(SceneID.OptionProfile);
                    Settle();
                    break;
                case "fade":
                    Active.FadeScene(SceneID.Race);
                    break;
                case "change":
                    Active.ChangeScene(SceneID.TuneUpSetting);
                    break;
                case "close":
                    Active.OpenScene(SceneID.OptionTop);
                    Settle();
                    Active.CloseSelfScene();
                    break;
                case "change to title":
                    Active.ChangeScene(SceneID.Title);
                    break;
                case "fade to title":
                    Active.FadeScene(SceneID.Title);
                    break;
            }
            // With frame 0 the error comes right after the call, before any further frame has run.
            // The two resting situations step by 100 and so run this round once; the others run it
            // for 0 to 39.
            Frames(frame);
            PostError();
            AssertTitleWorks($"{situation}, frame {frame}");
        }
    }

    [Fact]
    public void Title_that_asked_for_a_scene_during_the_error_works_on()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
        for (int frame = 0; frame < 6; frame++)
        {
            Active.ChangeScene(SceneID.Shop);
            Frames(frame);
            PostError();
            AssertTitleWorks($"frame {frame}");
            // The check has left the player on Pitbox, so the title is restored before the next
            // round.
            Active.ChangeScene(SceneID.Title);
            Settle();
        }
    }

    [Fact]
    public void Scene_without_content_keeps_the_player_where_he_is()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Pitbox);
        Settle();
        // An empty asset in place of the Shop scene makes its load fail.
        App.Assets.Put("Scenes/" + SceneID.Shop, new Tavrin.Engine.TextAsset([]));
        Active.ChangeScene(SceneID.Shop);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.Pitbox));
        Active.ChangeScene(SceneID.Present);
        Settle();
        Assert.True(SceneStock.IsActiveScene(SceneID.Present));
        Active.FadeScene(SceneID.Shop); // behind the cover there is no way back
        AssertTitleWorks("a fade to nothing");
    }
}
