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

    public GraphicsContext(AppOptions options)
    {
        // Without a display the system's software OpenGL draws into an offscreen picture through EGL.
        if (options.IsHeadless) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        else SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) throw new CannotStartException($"no window can be opened: {SDL_GetError()}");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | (options.IsHeadless ? 0 : SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        Window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        m_context = Window == null ? null : SDL_GL_CreateContext(Window);
        if (m_context == null)
        {
            string reason = SDL_GetError() ?? "";
            Dispose();
            throw new CannotStartException($"OpenGL 3.3 is needed and this machine doesn't offer it: {reason}");
        }
        SDL_GL_SetSwapInterval(0); // the clock keeps the frame rate
        Gl = GL.GetApi(static name => SDL_GL_GetProcAddress(name));
    }

    public SDL_Window* Window { get; private set; }
    public GL Gl { get; } = null!;

    public void Swap() => SDL_GL_SwapWindow(Window);

    public void Dispose()
    {
        if (m_context != null) SDL_GL_DestroyContext(m_context);
        if (Window == null) return;
        SDL_DestroyWindow(Window);
        Window = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}
