/*
 * Plays the game by itself and looks for errors, silence and dead ends. Play repeats Act and then
 * Problem; Act lets Sight look at the screen, chooses the least touched target and moves
 * WanderHand, whose waits run the game's frames. Touch counts, played time and the last notes
 * outlast a start, while Play sets the app, the hand and the logged error anew, so one instance
 * can be handed to several apps in turn. The first problem becomes a Finding, which ends the play
 * and makes Report return 1.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>
/// A player who touches whatever he sees, least touched first, and notices when the game doesn't answer any more. He finds his way by
/// nothing but what a finger would reach.
/// </summary>
public sealed class Wanderer(int seed, double seconds)
{
    private const double PATIENCE = 100;
    private const int LEAST_TRIES = 30,
        TOUCHES_KEPT = 25;

    private readonly Random m_random = new(seed);
    private readonly Dictionary<string, int> m_touched = [];
    /// <summary>
    /// Counted per fingerprint of the screen, so a button shared by two looks is new again on the
    /// second one.
    /// </summary>
    private readonly Dictionary<(int look, string name), int> m_touched_on_look = [];
    /// <summary>
    /// Keyed by position, because the watched places come without names.
    /// </summary>
    private readonly Dictionary<Vector2, int> m_held = [];
    private readonly Queue<string> m_last = new();
    private readonly Sight m_sight = new();
    private App m_app = null!;
    private WanderHand m_hand = null!;
    /// <summary>
    /// Seconds over all starts, not just the current one.
    /// </summary>
    private double m_played;
    private int m_touches,
        m_starts;
    private string? m_error;
    private Finding? m_finding;

    private sealed record Finding(string Text, string Picture);

    public bool IsOver => m_finding is not null || m_played >= seconds;

    /// <summary>Plays until the time is over, something is found, or the game was quit.</summary>
    public void Play(App app)
    {
        m_app = app;
        m_hand = new WanderHand(app, m_random);
        m_sight.Begin(app);
        m_error = null;
        m_starts++;
        double before = m_played;
        // Frames needn't be drawn while he plays; Show switches drawing on again for the picture.
        app.Drawing.SkipsFrames = true;
        Log.Written += Hear;
        try
        {
            while (!IsOver && !app.IsQuitting)
            {
                Act();
                // Assigned from the total before this start, not added up, so repeated rounds
                // don't count the same time twice.
                m_played = before + app.Clock.UnscaledTime;
                if (Problem() is { } problem)
                    Show(problem);
            }
            // Quitting with code 0 is no finding, and the caller may start the game again. A
            // problem already found is kept over the exit code.
            if (app.IsQuitting && app.ExitCode != 0)
                m_finding ??= new Finding($"the game ended by itself with {app.ExitCode}", "none");
        }
        finally
        {
            // Taken off even after an exception; otherwise the next start would add a second
            // handler.
            Log.Written -= Hear;
        }
    }

    /// <summary>0 when nothing was found.</summary>
    public int Report()
    {
        Console.WriteLine($"{m_played / 60:0.0} minutes of play, {m_touches} touches on {m_touched.Count} things, {m_starts} starts");
        if (m_finding is null)
            return 0;
        foreach (string line in m_last)
            Console.Error.WriteLine("  " + line);
        Console.Error.WriteLine($"after {m_played:0} s: {m_finding.Text} (picture: {m_finding.Picture})");
        return 1;
    }

    private void Hear(LogLevel level, string text)
    {
        // Keeps the first error, since later ones are often its consequences.
        if (level == LogLevel.Error)
            m_error ??= text;
    }

    private string? Problem()
    {
        if (m_error is not null)
            return "an error was logged: " + m_error;
        if (m_sight.SecondsWithoutAnswer > PATIENCE)
            return $"nothing has answered for {PATIENCE} s";
        // Both limits must be passed, so that slow waiting alone or quick tapping alone isn't
        // reported. With 10 pressable things it takes more than 30 + 2 * 10 = 50 tries and more
        // than 100 s without a new look.
        return m_sight.SecondsWithoutNews > PATIENCE && m_sight.TriesWithoutNews > LEAST_TRIES + 2 * m_sight.Pressable.Count
            ? $"{m_sight.TriesWithoutNews} touches have changed nothing, and no way leads away"
            : null;
    }

    private void Act()
    {
        // Must come first: the rest of the turn, and Problem after it, read what this look found.
        m_sight.Look();
        // While the game is covered he merely waits, and this counts neither as a touch nor as a
        // try.
        if (m_sight.IsCovered)
        {
            m_hand.Wait(0.2);
            return;
        }
        m_touches++;
        m_sight.Tried();
        if (m_hand.IsWriting && m_random.Next(2) == 0)
        {
            Note("types", what: "");
            m_hand.Write();
            return;
        }
        if (m_sight.Pressable.Count == 0)
        {
            TouchAnything();
            return;
        }
        (string name, Vector2 at) = Choose();
        // Out of 100: 5 tap twice, 4 hold, 7 drag, 3 turn the wheel, 4 press Escape, and the
        // remaining 77 tap once.
        switch (m_random.Next(100))
        {
            case < 5:
                Note("taps twice", name);
                m_hand.Tap(at);
                m_hand.Tap(at);
                break;
            case < 9:
                Note("holds", name);
                m_hand.Hold(at, m_random.Next(2) == 0 ? 1.5 : 3.5);
                break;
            case < 16:
                Note("drags", name);
                m_hand.Drag(at, m_hand.Somewhere());
                break;
            case < 19:
                Note("turns the wheel on", name);
                m_hand.TurnWheel(at);
                break;
            case < 23:
                Note("presses", "Escape");
                m_hand.Escape();
                break;
            default:
                Note("touches", name);
                m_hand.Tap(at);
                break;
        }
        // One time in four he goes on almost at once, to act while the game is still moving;
        // otherwise he waits 0.3 to 1.3 s.
        m_hand.Wait(m_random.Next(4) == 0 ? 0.05 : 0.3 + m_random.NextDouble());
    }

    /// <summary>Nothing can be pressed: he touches the middle, or holds a finger on what looks like a key, longer each time.</summary>
    private void TouchAnything()
    {
        if (m_random.Next(2) == 0 && m_sight.Watched() is { Count: > 0 } watched)
        {
            Note("holds", "something");
            // The least held place wins, and the random second part decides between equals.
            Vector2 at = watched.MinBy(at => (m_held.GetValueOrDefault(at), m_random.Next()));
            m_held[at] = m_held.GetValueOrDefault(at) + 1;
            // The count has just been raised, so a place is held for 3 s, then 5 s, then 1 s, and
            // round again.
            m_hand.Hold(at, 1 + m_held[at] % 3 * 2);
        }
        else
        {
            Note("touches", "the middle");
            m_hand.Tap(m_app.Window.Size / 2);
        }
        m_hand.Wait(0.5);
    }

    /// <summary>What he has touched least since he saw this look of the screen, and of that what he has touched least at all; now and then
    /// anything.</summary>
    private (string name, Vector2 at) Choose()
    {
        // One time in six a random number stands in for the look. It hardly ever matches a stored
        // one, so the counts are 0 for all and the random order alone decides.
        int look = m_random.Next(6) == 0 ? m_random.Next() : m_sight.Fingerprint;
        (string name, Vector2 at, int) chosen = m_sight
            .Pressable.Select(p => (p.name, p.at, order: m_random.Next()))
            .MinBy(p =>
                (
                    m_touched_on_look.GetValueOrDefault((look, p.name)),
                    look == m_sight.Fingerprint ? m_touched.GetValueOrDefault(p.name) : 0,
                    p.order
                )
            );
        // Counted under the real fingerprint, also when the choice was made with a random look.
        m_touched_on_look[(m_sight.Fingerprint, chosen.name)] = m_touched_on_look.GetValueOrDefault((m_sight.Fingerprint, chosen.name)) + 1;
        m_touched[chosen.name] = m_touched.GetValueOrDefault(chosen.name) + 1;
        return (chosen.name, chosen.at);
    }

    private void Note(string verb, string what)
    {
        // Written before the movement, so the last line names what he was doing when a problem
        // arose.
        m_last.Enqueue($"{m_app.Clock.UnscaledTime, 7:0.0} s  {verb} {what}");
        if (m_last.Count > TOUCHES_KEPT)
            m_last.Dequeue();
    }

    private void Show(string problem)
    {
        string picture = Path.Combine(Path.GetTempPath(), $"tavrin-wander-{seed}.png");
        m_app.Drawing.SkipsFrames = false;
        // Up to three frames are run with drawing on, so that the picture shows the present
        // screen; a game that is quitting runs no more.
        for (int i = 0; i < 3 && !m_app.IsQuitting; i++)
            m_app.RunFrame();
        File.WriteAllBytes(picture, Pictures.EncodePng(m_app.Drawing.ReadWindow(), m_app.Window.Width, m_app.Window.Height));
        File.WriteAllText(Path.ChangeExtension(picture, ".txt"), ScreenSearch.Dump(m_app));
        m_finding = new Finding(problem, picture);
    }
}
