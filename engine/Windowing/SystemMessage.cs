using SDL;
using static SDL.SDL3;

namespace Tavrin.Engine;

/// <summary>A box of the system's own: for what the player must read when the game has no window.</summary>
public static unsafe class SystemMessage
{
    public static void Show(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
}
