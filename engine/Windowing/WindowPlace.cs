using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Tavrin.Engine;

/// <summary>Where the window stands: as it was left, or upright over most of the display's height. All in the desktop's own
/// units.</summary>
internal sealed unsafe class WindowPlace(AppOptions options)
{
    private const string FileName = "window.txt";
    private const float ShareOfHeight = 0.85f;
    private const int LeastSide = 200;
    private const int TitleBar = 40;

    /// <summary>In a smaller window nobody can read.</summary>
    private const int LeastWidth = 360,
        LeastHeight = 640;
    private readonly string m_file = Path.Combine(options.DataFolder, FileName);
    private SDL_Rect m_place;
    private bool m_is_known;
    private Filling m_filling;

    /// <summary>How a window fills the screen; its number stands in the file.</summary>
    [Flags]
    private enum Filling
    {
        None,
        Maximized,
        FullScreen,
    }

    public int Width => m_place.w;
    public int Height => m_place.h;

    /// <summary>Chooses the size before there is a window.</summary>
    public void Choose()
    {
        m_place = new SDL_Rect { w = options.Width, h = options.Height };
        if (options.HasGivenSize || options.IsHeadless || Read())
            return;
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room) || room.h < LeastSide)
            return;
        float height = room.h * ShareOfHeight,
            width = height * options.Width / options.Height;
        m_place.w = (int)Math.Min(width, room.w);
        m_place.h = (int)height;
    }

    public void Apply(SDL_Window* window)
    {
        SDL_SetWindowMinimumSize(window, Math.Min(LeastWidth, Width), Math.Min(LeastHeight, Height));
        SDL_Rect place = m_place;
        if (m_is_known)
            SDL_SetWindowPosition(window, place.x, place.y);
        else
            SDL_GetWindowPosition(window, &place.x, &place.y); // before it is maximized
        m_place = place;
        if ((m_filling & Filling.Maximized) != 0)
            SDL_MaximizeWindow(window);
        if ((m_filling & Filling.FullScreen) != 0)
            SDL_SetWindowFullscreen(window, true);
    }

    /// <summary>A window that fills the screen is remembered with the place that it had before.</summary>
    public void Save(SDL_Window* window)
    {
        if (options.HasGivenSize || options.IsHeadless)
            return;
        SDL_SyncWindow(window); // the last scene may have turned it back just now
        SDL_WindowFlags flags = SDL_GetWindowFlags(window);
        Filling filling =
            ((flags & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0 ? Filling.Maximized : 0)
            | ((flags & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0 ? Filling.FullScreen : 0);
        if (filling == Filling.None && (flags & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) == 0)
        {
            SDL_Rect now;
            SDL_GetWindowPosition(window, &now.x, &now.y);
            SDL_GetWindowSize(window, &now.w, &now.h);
            m_place = now;
        }
        try
        {
            File.WriteAllText(
                m_file,
                string.Create(CultureInfo.InvariantCulture, $"{m_place.x} {m_place.y} {m_place.w} {m_place.h} {(int)filling}")
            );
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning("the window's place can't be kept: " + e.Message);
        }
    }

    /// <summary>Only a place that still lies on a display counts.</summary>
    private bool Read()
    {
        if (!File.Exists(m_file))
            return false;
        int[] numbers =
        [
            .. File.ReadAllText(m_file)
                .Split(' ')
                .Select(static word => int.TryParse(word, CultureInfo.InvariantCulture, out int n) ? n : int.MinValue),
        ];
        if (numbers.Length != 5 || numbers.Contains(int.MinValue) || numbers[2] < LeastSide || numbers[3] < LeastSide)
            return false;
        var place = new SDL_Rect
        {
            x = numbers[0],
            y = numbers[1],
            w = numbers[2],
            h = numbers[3],
        };
        var middle = new SDL_Point { x = place.x + place.w / 2, y = place.y + LeastSide / 4 };
        SDL_Rect room;
        SDL_DisplayID display = SDL_GetDisplayForPoint(&middle);
        if (display == 0 || !SDL_GetDisplayUsableBounds(display, &room))
            return false;
        if (middle.x < room.x || middle.x >= room.x + room.w || middle.y < room.y || middle.y >= room.y + room.h)
            return false;
        place.w = Math.Min(Math.Max(place.w, LeastWidth), room.w);
        place.h = Math.Min(Math.Max(place.h, LeastHeight), room.h - TitleBar);
        // The display may be smaller than last time: no part of the window is left beyond its edge, and its title bar can be taken hold of.
        place.x = Math.Clamp(place.x, room.x, room.x + room.w - place.w);
        place.y = Math.Clamp(place.y, room.y + TitleBar / 2, room.y + room.h - place.h);
        m_place = place;
        m_is_known = true;
        m_filling = (Filling)numbers[4];
        return true;
    }
}
