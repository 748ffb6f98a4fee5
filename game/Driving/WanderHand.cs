/*
 * Turns taps, drags, wheel turns and typing into input events for the app, and runs the game's
 * frames in between so that the game can react. Each movement blocks its caller until done, and
 * all frames run through Wait. Chance is drawn from the Random handed in, which Wanderer shares,
 * so an additional draw here shifts all its later choices.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>The fingers and keys of a <see cref="Wanderer"/>; each movement takes its time.</summary>
public sealed class WanderHand(App app, Random random)
{
    private static readonly string[] s_words = ["Zoë", "Bolt 7", "日本", "x", "A rather long name for a car", "%s <b>{0}"];

    public bool IsWriting => app.Interface.Selected.OrNull()?.GetComponent<InputField>() is not null;

    public void Wait(double seconds)
    {
        // At least one frame runs before the time is compared, so Wait(0) is a single frame;
        // quitting ends the wait early.
        double until = app.Clock.UnscaledTime + seconds;
        do app.RunFrame();
        while (app.Clock.UnscaledTime < until && !app.IsQuitting);
    }

    public void Tap(Vector2 at) => Hold(at, 0.05);

    public void Hold(Vector2 at, double seconds)
    {
        app.Input.Touch(0, at, TouchPhase.Began);
        Wait(seconds);
        app.Input.Touch(0, at, TouchPhase.Ended);
        Wait(0.05);
    }

    public void Drag(Vector2 from, Vector2 to)
    {
        const int STEPS = 8;
        app.Input.Touch(0, from, TouchPhase.Began);
        // Nine moves, i = 0 to 8: the first lies on from, the fifth halfway, the last on to.
        for (int i = 0; i <= STEPS; i++)
        {
            Wait(0);
            app.Input.Touch(0, Vector2.Lerp(from, to, (float)i / STEPS), TouchPhase.Moved);
        }
        Wait(0);
        app.Input.Touch(0, to, TouchPhase.Ended);
        Wait(0.05);
    }

    public void TurnWheel(Vector2 at)
    {
        for (int i = random.Next(1, 6); i > 0; i--)
        {
            // Next(2) gives 0 or 1, so the turn is -1 or +1.
            app.Input.TurnWheel(at, new Vector2(0, random.Next(2) * 2 - 1));
            Wait(0.05);
        }
    }

    public void Escape()
    {
        app.Input.Press("Escape");
        Wait(0);
        app.Input.Release("Escape");
        Wait(0.05);
    }

    public void Write()
    {
        if (random.Next(3) == 0)
            app.Input.Press("Ctrl+A"); // a name that was refused is kept, and may fill the field
        app.Input.Type(s_words[random.Next(s_words.Length)]);
        Wait(0.1);
        if (random.Next(2) == 0)
        {
            app.Input.Press("Return");
            Wait(0);
            app.Input.Release("Return");
        }
        Wait(0.1);
    }

    public Vector2 Somewhere() => new(random.NextSingle() * app.Window.Width, random.NextSingle() * app.Window.Height);
}
