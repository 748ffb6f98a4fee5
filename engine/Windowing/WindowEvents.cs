/*
 * Drains SDL's queue on each Pump and turns the events into calls on the input service, the window
 * and the app's hooks. SDL counts mouse positions in window units from the top left, the engine in
 * pixels from the bottom left; Density and Place convert between them, while Finger scales touches
 * itself. The button flags and the finger list carry over from one event to the next, so a press,
 * its moves and its release have to be taken in order.
 */
using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Tavrin.Engine;

/// <summary>Brings the window's events to the input service. Here pixels turn to count from the bottom left, and the mouse plays
/// fingers.</summary>
internal sealed unsafe class WindowEvents(Window window, GraphicsContext context)
{
    /// <summary>Half the distance of the two fingers that the right or middle button plays, in pixels.</summary>
    private const float PairDistance = 60;
    /// <summary>
    /// The index is the number under which the input service knows a finger, and default marks a
    /// free slot. Slots are emptied but not removed, so the other fingers keep their numbers when
    /// one lifts.
    /// </summary>
    private readonly List<SDL_FingerID> m_fingers = [];
    /// <summary>
    /// Set while the left button, or the pair of played fingers, is down; mouse motion becomes
    /// touch moves only then.
    /// </summary>
    private bool m_left,
        m_pair;

    private static InputService Input => App.Current.Input;

    public bool FillsScreen =>
        (SDL_GetWindowFlags(context.Window) & (SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)) != 0;

    /// <summary>
    /// Takes pixels, while SDL wants window units: at density 2, 1600 by 900 becomes 800 by 450.
    /// </summary>
    public void ResizeWindow(int width, int height)
    {
        float density = Density;
        SDL_SetWindowSize(context.Window, (int)MathF.Round(width / density), (int)MathF.Round(height / density));
    }

    public void ComeToFront()
    {
        if ((SDL_GetWindowFlags(context.Window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0)
            SDL_RestoreWindow(context.Window);
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1"u8); // Windows else only lets its key in the task bar blink
        SDL_RaiseWindow(context.Window);
    }

    /// <summary>
    /// The source rows count from the bottom and a surface's from the top, so they are copied in
    /// reverse; row is the length of one source row. With place.Y 64 and height 32, the first row
    /// copied is 95 and the last is 64.
    /// </summary>
    public void SetIcon(uint[] pixels, int row, Rect place)
    {
        int width = (int)place.Width,
            height = (int)place.Height;
        uint[] upright = new uint[width * height];
        for (int y = 0; y < height; y++)
            Array.Copy(pixels, ((int)place.Y + height - 1 - y) * row + (int)place.X, upright, y * width, width);
        // The surface uses this memory without copying it, so the array stays pinned until the
        // surface is destroyed.
        fixed (uint* data = upright)
        {
            SDL_Surface* surface = SDL_CreateSurfaceFrom(
                width,
                height,
                SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
                (nint)data,
                width * sizeof(uint)
            );
            SDL_SetWindowIcon(context.Window, surface);
            SDL_DestroySurface(surface);
        }
    }

    /// <summary>F11, or Alt with Return.</summary>
    private static bool IsFullScreenKey(in SDL_KeyboardEvent key) =>
        key.key == SDL_Keycode.SDLK_F11 || key.key == SDL_Keycode.SDLK_RETURN && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;

    /// <summary>
    /// The state is read from the window rather than remembered, so it also holds after the desktop
    /// has changed it.
    /// </summary>
    private void SwitchFullScreen() =>
        SDL_SetWindowFullscreen(context.Window, (SDL_GetWindowFlags(context.Window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);

    /// <summary>
    /// More than one event can report the same state, such as minimized and hidden; only a change
    /// reaches the sound and the hook.
    /// </summary>
    private void SetHidden(bool hidden)
    {
        if (window.IsHidden == hidden)
            return;
        window.IsHidden = App.Current.Sound.IsHidden = hidden;
        App.Current.Notify(Hook.Paused, hidden);
    }

    public static void KeepAwake(bool on)
    {
        if (on)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    public void BeginText(Rect area)
    {
        float density = Density;
        // The upper edge of the area becomes SDL's y: with a window 900 high, density 2 and YMax
        // 300, that is (900 - 300) / 2 = 300.
        var place = new SDL_Rect
        {
            x = (int)(area.X / density),
            y = (int)((window.Height - area.YMax) / density),
            w = (int)(area.Width / density),
            h = (int)(area.Height / density),
        };
        SDL_SetTextInputArea(context.Window, &place, 0);
        SDL_StartTextInput(context.Window);
    }

    public void EndText() => SDL_StopTextInput(context.Window);

    public void Pump()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
            Take(e);
    }

    private void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                App.Current.Quit();
                break;
            // The hidden second window of the graphics context shares this queue. Without
            // comparing IDs, its events could resize or pause the game.
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED when e.window.windowID == SDL_GetWindowID(context.Window):
                window.SetSize(e.window.data1, e.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED
            or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN when e.window.windowID == SDL_GetWindowID(context.Window):
                SetHidden(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED
            or SDL_EventType.SDL_EVENT_WINDOW_SHOWN
            or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED when e.window.windowID == SDL_GetWindowID(context.Window):
                SetHidden(false);
                break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY:
                App.Current.Notify(Hook.LowMemory);
                break;

            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
                Button((int)e.button.Button, e.button.x, e.button.y, TouchPhase.Began);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                Button((int)e.button.Button, e.button.x, e.button.y, TouchPhase.Ended);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                if (e.motion.xrel != 0 || e.motion.yrel != 0)
                    Input.MoveMouse();
                if (m_left)
                    Input.Touch(0, Place(e.motion.x, e.motion.y), TouchPhase.Moved);
                if (m_pair)
                    Pair(Place(e.motion.x, e.motion.y), TouchPhase.Moved);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Input.TurnWheel(Place(e.wheel.mouse_x, e.wheel.mouse_y), new Vector2(e.wheel.x, e.wheel.y));
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                Finger(e.tfinger, TouchPhase.Began);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Finger(e.tfinger, TouchPhase.Moved);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Finger(e.tfinger, TouchPhase.Ended);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Finger(e.tfinger, TouchPhase.Cancelled);
                break;

            // Stands before the general case, so this key press doesn't reach the game. Repeats
            // are swallowed too, or holding the key would switch back and forth.
            case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(e.key):
                if (!e.key.repeat)
                    SwitchFullScreen();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                Input.Press(KeyName(e.key));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                Input.Release(SDL_GetKeyName(e.key.key) ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                // The finished text takes the place of the composition, which is therefore cleared
                // first.
                Input.Compose("");
                Input.Type(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Input.Compose(e.edit.GetText() ?? "");
                break;
        }
    }

    private float Density
    {
        get
        {
            // SDL answers 0 on failure; 1 then keeps the divisions by density finite.
            float d = SDL_GetWindowPixelDensity(context.Window);
            return d > 0 ? d : 1;
        }
    }

    /// <summary>
    /// At density 2 in a window 900 pixels high, (100, 50) becomes (200, 800).
    /// </summary>
    private Vector2 Place(float x, float y)
    {
        float density = Density;
        return new Vector2(x * density, window.Height - y * density);
    }

    /// <summary>
    /// Shift is put outermost, so C with both held is "Shift+Ctrl+C". The Command or Windows key
    /// counts as Ctrl.
    /// </summary>
    private static string KeyName(in SDL_KeyboardEvent key)
    {
        string name = SDL_GetKeyName(key.key) ?? "";
        if ((key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0)
            name = "Ctrl+" + name;
        return (key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? "Shift+" + name : name;
    }

    private void SetFocus(bool focused)
    {
        window.HasFocus = focused;
        App.Current.Notify(Hook.Focused, focused);
    }

    private void Button(int button, float x, float y, TouchPhase phase)
    {
        Vector2 at = Place(x, y);
        if (button == 1)
        {
            m_left = phase == TouchPhase.Began;
            Input.Touch(0, at, phase);
        }
        else if (button is 2 or 3 && (m_pair || phase == TouchPhase.Began && Input.IsMultiTouch))
        {
            m_pair = phase == TouchPhase.Began;
            Pair(at, m_pair ? phase : TouchPhase.Cancelled); // keys beside the mouse aren't pressed
        }
    }

    /// <summary>
    /// A mouse at x 500 plays fingers at 440 and 560. Their distance stays the same, so they can
    /// drag together but not pinch.
    /// </summary>
    private static void Pair(Vector2 at, TouchPhase phase)
    {
        Input.Touch(0, at - new Vector2(PairDistance, 0), phase);
        Input.Touch(1, at + new Vector2(PairDistance, 0), phase);
    }

    private void Finger(in SDL_TouchFingerEvent finger, TouchPhase phase)
    {
        int id = m_fingers.IndexOf(finger.fingerID);
        if (id < 0)
        {
            // A new finger takes the lowest free slot, and the list grows only when there is none.
            // If fingers 0 and 1 are down and 0 lifts, the next one becomes 0 while the other
            // stays 1.
            id = m_fingers.IndexOf(default);
            if (id < 0)
            {
                id = m_fingers.Count;
                m_fingers.Add(default);
            }
            m_fingers[id] = finger.fingerID;
        }
        // SDL gives touches as fractions of the window, so they are scaled by its pixel size
        // without the density; 1 - y turns them to count from the bottom.
        Input.Touch(id, new Vector2(finger.x * window.Width, (1 - finger.y) * window.Height), phase);
        // Freed only after the last phase has gone out under this number; otherwise slots would
        // pile up with each touch.
        if (phase is TouchPhase.Ended or TouchPhase.Cancelled)
            m_fingers[id] = default;
    }
}
