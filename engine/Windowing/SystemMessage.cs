using System.Text.RegularExpressions;
using SDL;
using static SDL.SDL3;

namespace Tavrin.Engine;

/// <summary>A box of the system's own: for what the player must read when the game has no window.</summary>
public static unsafe partial class SystemMessage
{
    public static void Show(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, InLines().Replace(text, "$1\n").TrimEnd(), null);

    /// <summary>Not every system breaks long lines: with a path in it, a sentence would end beyond the screen.</summary>
    [GeneratedRegex(@"(.{1,60})(?:\s+|$)|(?<1>.{60})")]
    private static partial Regex InLines();
}
