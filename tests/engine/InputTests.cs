/*
 * Turns the mouse wheel and checks that a turn left alone is played as two touches moving apart,
 * while one claimed through TakeWheel makes no touches.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class InputTests : EngineTest
{
    [Fact]
    public void A_wheel_that_nobody_takes_plays_a_pinch()
    {
        App.Input.TurnWheel(new Vector2(200, 300), new Vector2(0, 1));
        Frames(1);
        Assert.Empty(App.Input.Touches);
        var apart = new List<float>();
        for (int i = 0; i < 8; i++)
        {
            // One frame has passed already, in which the turn was still free to take; touches are
            // expected from here on.
            Frames(1);
            if (App.Input.Touches.Count == 2)
                apart.Add(App.Input.Touches[1].Position.X - App.Input.Touches[0].Position.X);
        }
        Assert.True(apart.Count > 2 && apart[^1] > apart[0], string.Join(' ', apart));
        Assert.Empty(App.Input.Touches);

        App.Input.TurnWheel(new Vector2(200, 300), new Vector2(0, 1));
        Frames(1);
        Assert.Equal(new Vector2(0, 1), App.Input.TakeWheel());
        Frames(2);
        Assert.Empty(App.Input.Touches);
    }
}
