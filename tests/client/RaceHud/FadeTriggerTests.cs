/*
 * Checks that FadeTrigger alternates between covering and uncovering the screen with each Start,
 * and that a forced end or a missing controller leaves it uncovered and ended.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class FadeTriggerTests : RaceHudTest
{
    private FadeController Fader()
    {
        Image image = Add<Image>();
        FadeController fader = image.GameObject.AddComponent<FadeController>();
        // The image starts inactive, so the trigger has to work from a switched-off fader.
        image.GameObject.SetActive(false);
        return fader;
    }

    [Fact]
    public void Covers_and_uncovers_in_turn()
    {
        FadeController fader = Fader();
        var fade = new FadeTrigger(fader);
        fade.Start(0.1f);
        Assert.Equal((true, false), (fade.IsFadeOut, fade.IsEnd));
        FramesUntil(() => fade.IsEnd);
        Assert.True(fade.IsFadeOut);
        // The second start uncovers, and with duration 0 it has ended without a frame being run.
        fade.Start(0);
        Assert.Equal((false, true), (fade.IsFadeOut, fade.IsEnd));
    }

    [Fact]
    public void A_forced_end_clears_the_screen()
    {
        FadeController fader = Fader();
        var fade = new FadeTrigger(fader);
        fade.Start(1);
        fade.ForceFadeEnd(true);
        Assert.Equal((false, true), (fade.IsFadeOut, fade.IsEnd));
        var none = new FadeTrigger(null);
        none.Start(1);
        Assert.Equal((false, true), (none.IsFadeOut, none.IsEnd));
    }
}
