/*
 * Follows one line of the race's information window by its vertical offset, from hidden to shown
 * and back to hidden, after which the window disables itself.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class InformationWindowTests : RaceHudTest
{
    [Fact]
    public void A_line_comes_and_goes()
    {
        RaceInformationWindow window = Widget.Make<RaceInformationWindow>("Race/RaceHUD/RaceInRaceHUD/InformationWindow", Root)!;
        RectTransform line = window.GameObject.FindFirstChild("line")!.RectTransform!;
        Frames(3);
        Assert.True(line.MotionOffset.Y < -300); // below the screen
        window.SetInformationText(0, 1, []);
        FramesUntil(() => line.MotionOffset.Y > -1);
        // Switched off and on again just as the line arrives, the window must still bring it to
        // rest at exactly 0.
        window.GameObject.SetActive(false); // for a special move
        Frames(3);
        window.GameObject.SetActive(true);
        Frames(30);
        Assert.Equal(0, line.MotionOffset.Y);
        FramesUntil(() => line.MotionOffset.Y < -300); // nobody speaks any more
        Frames(10);
        Assert.False(window.Enabled);
    }
}
