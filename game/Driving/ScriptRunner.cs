/*
 * Plays script steps as touches, keys and waits while running the app's frames itself. Run starts
 * PlayAll as a routine and calls RunFrame until it is over or the app quits; Try does the same for
 * a single step. PlayAll gets an enumerator for each step from Play and advances it by hand. The
 * reason of a failure goes into m_failure, which the methods share: once it is set, no further
 * step is played, and Run saves a picture and the node tree.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>Plays a script as a player would: by touches, keys and looking. A step that fails ends the run with a picture and the
/// tree.</summary>
public sealed class ScriptRunner(App app, Script script)
{
    /// <summary>
    /// Seconds that "wait" without its own number, and each "tap", hold out before they fail.
    /// </summary>
    private const float Patience = 20;
    private const int FRAMES_OF_A_SHOT = 3;
    private string? m_failure;
    private Step? m_step;
    /// <summary>
    /// Where the finger was last held or moved to, in window pixels. It lets "move" and "up" carry
    /// on from an earlier "down"; a tap leaves it alone.
    /// </summary>
    private Vector2 m_finger;

    /// <summary>Canvas units by which a tapping finger slips.</summary>
    public float Slip { get; set; }

    /// <summary>How often a finger taps where it means to tap once.</summary>
    public int Taps { get; set; } = 1;

    /// <summary>Ends with 2 when the file is no script.</summary>
    public static int Run(App app, string file)
    {
        Script script;
        try
        {
            script = Script.Load(file);
        }
        catch (Exception e) when (e is FormatException or IOException)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        return new ScriptRunner(app, script).Run();
    }

    /// <summary>0 when every step went well and nothing logged an error.</summary>
    private int Run()
    {
        // Errors logged before the run are not held against the script: 3 before and 5 after are
        // reported as 2.
        int errors = Log.Errors;
        app.Drawing.SkipsFrames = app.Options.IsHeadless; // nobody looks between the shots
        Routine playing = app.Routines.Start(PlayAll(script.Steps));
        while (!playing.IsOver && !app.IsQuitting)
            app.RunFrame();
        // Quitting counts as a failure only while steps are left. This check and the next keep a
        // reason that is already set.
        if (m_failure is null && app.IsQuitting && !playing.IsOver)
            m_failure = $"the game ended by itself with {app.ExitCode}";
        if (m_failure is null && Log.Errors > errors)
            m_failure = $"{Log.Errors - errors} errors were logged";
        if (m_failure is null)
        {
            Console.WriteLine($"{Path.GetFileName(script.File)}: {script.Steps.Count} steps, {app.Clock.UnscaledTime:0.0} s of play");
            return 0;
        }
        // Lies beside the script: menu.txt gives menu.failed.png.
        string picture = Path.ChangeExtension(script.File, ".failed.png");
        // A headless run skips drawing, so it is turned on for a few frames before the picture is
        // read.
        app.Drawing.SkipsFrames = false;
        for (int i = 0; i < FRAMES_OF_A_SHOT && !app.IsQuitting; i++)
            app.RunFrame();
        SavePicture(picture);
        Console.Error.WriteLine(ScreenSearch.Dump(app));
        Console.Error.WriteLine($"{script.File}:{m_step?.Line}: {m_step?.Verb} {m_step?.Rest}: {m_failure} (picture: {picture})");
        return 1;
    }

    /// <summary>One step to its end, for somebody who looks before the next one. Answers what went wrong, or null.</summary>
    public string? Try(Step step, Action? on_frame = null)
    {
        // A reason left from an earlier call would make PlayAll skip this step.
        m_failure = null;
        Routine playing = app.Routines.Start(PlayAll([step]));
        while (!playing.IsOver && !app.IsQuitting)
        {
            app.RunFrame();
            on_frame?.Invoke();
        }
        return m_failure;
    }

    private IEnumerator PlayAll(IEnumerable<Step> steps)
    {
        yield return null;
        foreach (Step step in steps)
        {
            m_step = step;
            IEnumerator playing = Play(step);
            // Tested again after each wait. When the search inside a tap times out, the step
            // therefore ends here and is not resumed to touch anything.
            while (m_failure is null)
            {
                bool more;
                // C# allows no yield inside a try with a catch, so only the advance is guarded and
                // the yield stands below.
                try
                {
                    more = playing.MoveNext();
                }
                catch (Exception e)
                {
                    m_failure = e.Message;
                    break;
                }
                if (!more)
                    break;
                // Passes the step's own wait or nested enumerator on to the engine, which resumes
                // this routine when it is done.
                yield return playing.Current;
            }
            if (m_failure is not null)
                yield break;
        }
    }

    /// <summary>
    /// Not an iterator itself: numbers are read, text is typed and the clock is skipped during the
    /// call, before the returned enumerator is first advanced.
    /// </summary>
    private IEnumerator Play(Step step)
    {
        switch (step.Verb)
        {
            case "wait":
                // "wait Menu" holds out for 20 s, "wait Menu 5" for 5 s.
                return Await(() => IsReady(step.Words[0]), step.Number(1, Patience), $"scene {step.Words[0]} did not come");
            case "expect":
                return Await(() => ScreenSearch.IsShown(app, step.Rest), 5, "that text is not shown");
            case "tap":
                return Tap(step.Rest);
            case "touch":
                return Touch(FromCanvas(step.Number(0), step.Number(1)));
            case "drag":
                return Drag(FromCanvas(step.Number(0), step.Number(1)), FromCanvas(step.Number(2), step.Number(3)), step.Number(4, 0.3f));
            case "down":
                return Hold(TouchPhase.Began, FromCanvas(step.Number(0), step.Number(1)));
            case "move":
                return Move(m_finger, FromCanvas(step.Number(0), step.Number(1)), step.Number(2, 0.3f));
            case "up":
                return Hold(TouchPhase.Ended, m_finger);
            case "wheel":
                return Wheel(FromCanvas(step.Number(0), step.Number(1)), (int)step.Number(2));
            case "type":
                app.Input.Type(step.Rest);
                return Pause(0.05f);
            case "key":
                return Key(step.Words[0]);
            case "pause":
                return Pause(step.Number(0));
            case "later":
                // Only a SteppedTime clock can jump; "later 1.5" moves it by 90 minutes.
                if (app.Options.Clock is not SteppedTime clock)
                    throw new InvalidOperationException("this run's clock can't be moved");
                clock.Skip(TimeSpan.FromHours(step.Number(0)));
                return Pause(0);
            case "refuse":
                // Each "refuse" starts a new chooser from the run's seed, so the same requests in
                // the same order meet the same faults. "refuse 0" spoils none.
                WebRequest.Faults = new Refusal((int)step.Number(0), app.Options.Seed).Choose;
                return Pause(0);
            case "shot":
                return Shot(Path.Combine(Path.GetDirectoryName(script.File)!, step.Rest));
            // Of the verbs that Script.Read lets through, only "dump" is left for this case.
            default:
                Console.WriteLine(ScreenSearch.Dump(app));
                return Pause(0);
        }
    }

    /// <summary>The scene is loaded, shown, and touches get through.</summary>
    private bool IsReady(string scene) =>
        app.Scenes.Find(scene) is { IsLoaded: true } found && found.RootObjects.Any(r => r.ActiveInHierarchy);

    private IEnumerator Await(Func<bool> condition, float seconds, string otherwise)
    {
        double until = app.Clock.UnscaledTime + seconds;
        // The condition is tested before the time, so one that already holds costs no frame.
        while (!condition())
        {
            if (app.Clock.UnscaledTime > until)
            {
                m_failure = otherwise;
                yield break;
            }
            yield return null;
        }
    }

    private IEnumerator Tap(string what)
    {
        (RectTransform node, Vector2 point)? found = null;
        // The test keeps what it found, so the touch goes to the very point that passed.
        yield return Await(
            () => (found = ScreenSearch.FindTouchable(app, what)) is not null,
            Patience,
            "nothing of that name or text can be touched"
        );
        if (found is { } target)
            yield return Touch(target.point);
    }

    private IEnumerator Touch(Vector2 at)
    {
        // The direction has length 1, so Slip is the distance in canvas units. In a window of 540
        // by 960 the scale is 0.5, and a Slip of 10 ends 3 pixels right and 4 down, as y grows
        // upwards.
        Vector2 end = at + new Vector2(0.6f, -0.8f) * Slip * Math.Min(app.Window.Width / 1080f, app.Window.Height / 1920f);
        for (int tap = 0; tap < Taps; tap++)
        {
            app.Input.Touch(0, at, TouchPhase.Began);
            // Keeps the finger down for a while, so that press and release don't fall together.
            yield return new WaitRealSeconds(0.08f);
            if (Slip > 0)
                app.Input.Touch(0, end, TouchPhase.Moved);
            app.Input.Touch(0, end, TouchPhase.Ended);
            yield return new WaitRealSeconds(0.08f);
        }
    }

    private IEnumerator Hold(TouchPhase phase, Vector2 at)
    {
        // Remembers the place as it touches, for a later "move" or "up".
        app.Input.Touch(0, m_finger = at, phase);
        yield return new WaitRealSeconds(0.08f);
    }

    private IEnumerator Move(Vector2 from, Vector2 to, float seconds)
    {
        double begun = app.Clock.UnscaledTime;
        float share = 0;
        while (share < 1)
        {
            yield return null;
            // No duration means a jump to the end after one frame, and no division by zero.
            // Otherwise 0.15 s into 0.3 s is halfway, and the cap at 1 makes the last touch land
            // exactly on the target.
            share = seconds <= 0 ? 1 : (float)Math.Min(1, (app.Clock.UnscaledTime - begun) / seconds);
            app.Input.Touch(0, m_finger = Vector2.Lerp(from, to, share), TouchPhase.Moved);
            app.Input.MoveMouse();
        }
    }

    private IEnumerator Drag(Vector2 from, Vector2 to, float seconds)
    {
        app.Input.Touch(0, from, TouchPhase.Began);
        yield return Move(from, to, seconds);
        // Leaves a frame between the last movement and the lift.
        yield return null;
        app.Input.Touch(0, to, TouchPhase.Ended);
        yield return new WaitRealSeconds(0.08f);
    }

    private IEnumerator Wheel(Vector2 at, int turns)
    {
        // The sign gives the direction and the size the number of single turns: -3 sends three
        // turns of -1, and 0 sends none.
        for (int i = 0; i < Math.Abs(turns); i++)
        {
            app.Input.TurnWheel(at, new Vector2(0, Math.Sign(turns)));
            yield return new WaitRealSeconds(0.05f);
        }
    }

    private IEnumerator Key(string name)
    {
        // Press and release are a frame apart, so code that looks at keys once a frame can see the
        // key held.
        app.Input.Press(name);
        yield return null;
        app.Input.Release(name);
        yield return null;
    }

    private static IEnumerator Pause(float seconds)
    {
        yield return new WaitRealSeconds(seconds);
    }

    private IEnumerator Shot(string file)
    {
        // Kept to be put back at the end, since a headless run goes on skipping after the shot.
        bool skips = app.Drawing.SkipsFrames;
        app.Drawing.SkipsFrames = false;
        // Counts from 1 because the wait for the end of the frame below supplies the third frame.
        for (int i = 1; i < FRAMES_OF_A_SHOT; i++)
            yield return null; // views show what was drawn a frame before
        yield return WaitEndOfFrame.Instance;
        SavePicture(file);
        app.Drawing.SkipsFrames = skips;
    }

    private void SavePicture(string file)
    {
        // Nothing is written when the window yields no pixels.
        uint[] pixels = app.Drawing.ReadWindow();
        if (pixels.Length == 0)
            return;
        // The full path is taken first because a bare file name has an empty folder part, which
        // CreateDirectory rejects.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, Pictures.EncodePng(pixels, app.Window.Width, app.Window.Height));
    }

    /// <summary>Canvas units from the top left to pixels from the bottom left. The frame is 1080 wide and centred.</summary>
    private Vector2 FromCanvas(float x, float y)
    {
        // The smaller ratio makes the whole 1080 by 1920 canvas fit. In a window of 1920 by 1080
        // it is 0.5625, so the canvas point 0,0 lands at 656.25,1080.
        float scale = Math.Min(app.Window.Width / 1080f, app.Window.Height / 1920f);
        return new Vector2(app.Window.Width / 2f + (x - 540) * scale, app.Window.Height - y * scale);
    }
}
