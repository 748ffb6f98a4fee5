/*
 * Opens the race start screen by itself and checks the reaction it reports when the button is held
 * and let go at given moments. Start does the work for most tests: it opens the scene, touches the
 * button or presses a key, watches the red and blue lamps, lets go and returns what the scene
 * finishes with. The class fixture shares one game among the tests, so each has to leave the scene
 * closed and its own objects destroyed. The tutorial test drives the scene itself, since talk
 * comes before and after the hold.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

/// <summary>The one moment in which the player changes a race.</summary>
public sealed class StartSignalTests(RunningGame game) : IClassFixture<RunningGame>
{
    private const float Signal = 1;

    /// <summary>
    /// Looks through inactive nodes as well, since a lamp that is off must be found too; the scene
    /// has to be open, or this throws.
    /// </summary>
    private static Transform Find(string name) =>
        SceneStock
            .GetSceneObject(SceneID.RaceStartHUD)!
            .GameObject.GetComponentsInChildren<Transform>(true)
            .First(node => node.Name == name);

    private static bool Lamp(string name) => Find(name).GameObject.ActiveSelf;

    /// <summary>Holds the button and lets go some seconds after the signal, or before it.</summary>
    private RaceStartHUD.FinishArgs Start(
        float letsGoAfter,
        bool is_replay = false,
        string key = "",
        bool taps_first = false,
        float aside = 0
    )
    {
        RaceStartHUD.FinishArgs? answer = null;
        SceneRequest request = game.Scene.OpenScene(
            SceneID.RaceStartHUD,
            new RaceStartHUD.SceneArgs { ChangeTime = Signal, IsReplay = is_replay }
        );
        request.AddFinishedEvent(result => answer = (RaceStartHUD.FinishArgs?)result);
        game.FramesUntil(() => SceneStock.Contains(SceneID.RaceStartHUD) && !SceneStock.IsLoadingScene);
        if (!is_replay)
        {
            for (int i = 0; i < 60; i++)
                game.App.RunFrame();
            Rect disc = game.App.Interface.ScreenPlace((RectTransform)Find("m_hold_button").Parent!);
            // The value of aside counts in half heights from the middle, so 0.97 puts the finger
            // just inside the rim.
            Vector2 middle = disc.Center + new Vector2(0, aside * disc.Height / 2);
            // A short tap lights the red lamp and puts it out again; the real hold comes only
            // afterwards.
            if (taps_first)
            {
                game.App.Input.Touch(0, middle, TouchPhase.Began);
                game.FramesUntil(() => Lamp("m_image_red"));
                game.App.Input.Touch(0, middle, TouchPhase.Ended);
                game.FramesUntil(() => !Lamp("m_image_red"));
            }
            if (key.Length > 0)
                game.App.Input.Press(key);
            else
                game.App.Input.Touch(0, middle, TouchPhase.Began);
            game.FramesUntil(() => Lamp("m_image_red"));
            // From zero up the time runs from the blue lamp, below zero from the red one: -0.8
            // lets go 0.8 seconds after red, before the signal at 1.
            if (letsGoAfter >= 0)
                game.FramesUntil(() => Lamp("m_image_blue"));
            double from = game.App.Clock.UnscaledTime;
            // Ends early if the screen answers on its own, as in the case of 5 seconds; the
            // thousandth forgives rounding in the clock.
            game.FramesUntil(() => answer is not null || game.App.Clock.UnscaledTime - from >= Math.Abs(letsGoAfter) - 0.001);
            if (key.Length > 0)
                game.App.Input.Release(key);
            else
                game.App.Input.Touch(0, middle, TouchPhase.Ended);
        }
        game.FramesUntil(() => answer is not null);
        // The next start uses the same game, so the scene must be gone first.
        game.FramesUntil(() => !SceneStock.Contains(SceneID.RaceStartHUD) && !SceneStock.IsClosingScene);
        return answer!;
    }

    [Theory]
    [InlineData(0.2f, 200, 240)] // perfect
    [InlineData(0.4f, 400, 440)]
    [InlineData(5f, 720, 760)] // holds on for ever: the machine goes by itself
    [InlineData(-0.8f, 1000, 1000)] // too early costs a second
    public void TheReactionIsMeasured(float letsGoAfter, int least, int most)
    {
        RaceStartHUD.FinishArgs answer = Start(letsGoAfter);
        Assert.InRange(answer.Value, least, most);
        Assert.False(answer.IsError);
    }

    /// <summary>
    /// Both runs must give the same number, not merely fall into the same range.
    /// </summary>
    [Fact]
    public void The_keyboard_is_as_quick_as_a_finger() => Assert.Equal(Start(0.2f).Value, Start(0.2f, key: "Space").Value);

    /// <summary>Who pushes the power switch late touches the button that took its place.</summary>
    [Fact]
    public void A_tap_is_no_false_start() => Assert.InRange(Start(0.2f, taps_first: true).Value, 200, 240);

    [Fact]
    public void A_finger_on_the_rim_holds_the_button() => Assert.InRange(Start(0.2f, aside: 0.97f).Value, 200, 240);

    [Fact]
    public void A_replay_starts_by_itself() => Assert.Equal(0, Start(0, is_replay: true).Value);

    /// <summary>A white cover once lay over the words that the race waited for.</summary>
    [Fact]
    public void The_first_start_is_praised_before_the_picture_goes()
    {
        var cover = new GameObject("cover", typeof(RectTransform), typeof(Image), typeof(FadeController));
        cover.SetActive(false);
        var args = new RaceStartHUD.SceneArgs
        {
            ChangeTime = Signal,
            IsTutorial = true,
            FadeTrigger = new FadeTrigger(cover.GetComponent<FadeController>()),
        };
        game.Scene.OpenScene(SceneID.RaceStartHUD, args);
        TapThroughTalk();
        Vector2 middle = game.App.Interface.ScreenPlace((RectTransform)Find("m_hold_button")).Center;
        game.App.Input.Touch(0, middle, TouchPhase.Began);
        game.FramesUntil(() => Lamp("m_image_blue"));
        game.App.Input.Touch(0, middle, TouchPhase.Ended);
        game.FramesUntil(() => Talk() is null);
        // The praise is a second talk, and the cover must stay off until it has been tapped away.
        game.FramesUntil(() => Talk() is not null);
        Assert.False(cover.ActiveSelf);
        TapThroughTalk();
        game.FramesUntil(() => cover.ActiveSelf);
        game.FramesUntil(() => !SceneStock.Contains(SceneID.RaceStartHUD) && !SceneStock.IsClosingScene);
        EngineObject.Destroy(cover);

        static RaceTutorialTalk? Talk() =>
            SceneStock.GetSceneObject(SceneID.RaceStartHUD)?.GameObject.GetComponentInChildren<RaceTutorialTalk>();
        void TapThroughTalk()
        {
            game.FramesUntil(() => Talk() is not null);
            while (Talk() is not null)
                game.Touch(new(10, 500));
        }
    }
}
