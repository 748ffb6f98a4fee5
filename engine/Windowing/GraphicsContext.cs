using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Tavrin.Engine;

/// <summary>The run can't begin on this machine; the message is one line for the player.</summary>
public sealed class CannotStartException(string message) : Exception(message);

/// <summary>An SDL window, or an offscreen picture, with an OpenGL 3.3 core context that is current on the main thread.</summary>
internal sealed unsafe class GraphicsContext : IDisposable
{
    private readonly SDL_GLContextState* m_context;

    /// <summary>A context needs a window, and a window can be current on one thread only: the second context has a hidden one.</summary>
    private SDL_Window* m_second_window;
    private SDL_GLContextState* m_second;
    private readonly WindowPlace m_place;

    public GraphicsContext(AppOptions options)
    {
        // Without a display Linux draws into an offscreen picture through EGL, whatever driver the environment names. Other systems have no
        // EGL, but always a display: there the window stays hidden.
        bool isOffscreen = options.IsHeadless && OperatingSystem.IsLinux();
        if (isOffscreen)
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
        else
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        // The click with which one comes back from another program presses what it meets, as everywhere on these systems.
        if (!OperatingSystem.IsMacOS())
            SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new CannotStartException($"No window can be opened: {SDL_GetError()}");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_WindowFlags flags =
            SDL_WindowFlags.SDL_WINDOW_OPENGL
            | (
                isOffscreen ? 0
                : options.IsHeadless ? SDL_WindowFlags.SDL_WINDOW_HIDDEN
                : SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            );
        m_place = new WindowPlace(options);
        m_place.Choose();
        // An offscreen picture keeps its size: a square one also holds a window that is turned.
        int side = isOffscreen ? Math.Max(m_place.Width, m_place.Height) : 0;
        Window = SDL_CreateWindow(options.Title, Math.Max(side, m_place.Width), Math.Max(side, m_place.Height), flags);
        m_context = Window == null ? null : SDL_GL_CreateContext(Window);
        if (m_context == null)
        {
            string reason = SDL_GetError() ?? "";
            Dispose();
            throw new CannotStartException($"OpenGL 3.3 is needed and this machine doesn't offer it: {reason}");
        }
        if (options.UploadsAside ?? !options.IsHeadless)
            MakeSecond();
        if (!options.IsHeadless)
            m_place.Apply(Window);
        // The clock keeps the frame rate; the screen says when a picture may change, but a late one doesn't wait for it.
        if (options.IsHeadless || !SDL_GL_SetSwapInterval(-1) && !SDL_GL_SetSwapInterval(1))
            SDL_GL_SetSwapInterval(0);
        Gl = GL.GetApi(static name => SDL_GL_GetProcAddress(name));
    }

    public SDL_Window* Window { get; private set; }
    public GL Gl { get; } = null!;

    public (int width, int height) Pixels
    {
        get
        {
            int width,
                height;
            return SDL_GetWindowSizeInPixels(Window, &width, &height) ? (width, height) : default;
        }
    }

    public void Swap() => SDL_GL_SwapWindow(Window);

    /// <summary>There is a context for another thread that shares this one's textures.</summary>
    public bool HasSecond => m_second != null;

    /// <summary>Makes the second context the calling thread's; null when the system refuses.</summary>
    public GL? EnterSecond() =>
        SDL_GL_MakeCurrent(m_second_window, m_second) ? GL.GetApi(static name => SDL_GL_GetProcAddress(name)) : null;

    public void LeaveSecond() => SDL_GL_MakeCurrent(m_second_window, null);

    private void MakeSecond()
    {
        m_second_window = SDL_CreateWindow("", 1, 1, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        if (m_second_window == null)
            return;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        m_second = SDL_GL_CreateContext(m_second_window);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        SDL_GL_MakeCurrent(Window, m_context);
    }

    public void Dispose()
    {
        if (Window != null && m_context != null)
            m_place.Save(Window);
        if (m_second != null)
            SDL_GL_DestroyContext(m_second);
        if (m_second_window != null)
            SDL_DestroyWindow(m_second_window);
        if (m_context != null)
            SDL_GL_DestroyContext(m_context);
        if (Window == null)
            return;
        SDL_DestroyWindow(Window);
        Window = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}
