/*
 * Treats the shape of the app's window as the screen orientation: wider than high is lying,
 * anything else upright. A turn swaps the window's sides, then a coroutine waits until the window
 * has the wanted type and calls OnChangeOrientaion. A second coroutine, started and stopped by
 * callers, reports changes that come about in any way, such as the player dragging the window. All
 * state is static, so the whole app shares one turn, one watcher and one callback.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>Numbers of the platform's orientations.</summary>
public enum ScreenOrientation
{
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4,
    AutoRotation = 5,
}

/// <summary>Turns the picture between upright and lying, and tells who follows it. A desktop turns its window.</summary>
public static class ScreenOrientationController
{
    public enum OrientationType
    {
        Vertical,
        Horizontal,
    }

    /// <summary>
    /// Says which landscape value a lying window is reported as, since the window's shape alone
    /// can't tell left from right.
    /// </summary>
    private static ScreenOrientation m_horizontal_orientation = ScreenOrientation.LandscapeLeft;
    private static Routine? m_watch_autorotation,
        m_watch_endchange_orientation;
    private static (bool portrait, bool left, bool right, bool upside_down) s_allowed;
    /// <summary>
    /// Window size just before the last turn, and (0, 0) until there has been one; Change uses it
    /// to find the way back.
    /// </summary>
    private static (int width, int height) s_turned_from;

    /// <summary>Called with the old type and the new orientation.</summary>
    public static Action<OrientationType, ScreenOrientation>? OnChangeOrientaion { get; set; }
    /// <summary>
    /// A square window counts as Portrait, because the width must be strictly greater.
    /// </summary>
    public static ScreenOrientation CurrentOrientation =>
        App.Current.Window.Width > App.Current.Window.Height ? m_horizontal_orientation : ScreenOrientation.Portrait;
    public static OrientationType CurrentOrientationType => ConvertOrientationType(CurrentOrientation);
    public static bool IsChangingOrientation => m_watch_endchange_orientation is { IsOver: false };

    /// <summary>Only a lying one is taken.</summary>
    public static ScreenOrientation HorizontalOrientation
    {
        get => m_horizontal_orientation;
        set
        {
            if (ConvertOrientationType(value) == OrientationType.Horizontal)
                m_horizontal_orientation = value;
        }
    }

    public static OrientationType ConvertOrientationType(ScreenOrientation orientation) =>
        orientation is ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight
            ? OrientationType.Horizontal
            : OrientationType.Vertical;

    public static void ChangeOrientationToVertical() => Change(OrientationType.Vertical, ScreenOrientation.Portrait);

    public static void ChangeOrientationToHorizontal() => Change(OrientationType.Horizontal, m_horizontal_orientation);

    private static void Change(OrientationType type, ScreenOrientation orientation)
    {
        // An earlier wait is dropped even when this call then returns early, so its listeners hear
        // nothing of a turn that has been overtaken.
        m_watch_endchange_orientation?.Stop();
        m_watch_endchange_orientation = null;
        Window window = App.Current.Window;
        if (CurrentOrientationType == type || window.FillsScreen)
            return;
        // A lying window can't be as low as an upright one is narrow, and an upright one may be cut by the display.
        (int width, int height) now = (window.Width, window.Height),
            back = s_turned_from;
        // If 1280x720 was turned upright and the display cut it to 720x1000, then back is (1280,
        // 720): its height equals the present width and it lies as wanted, so 1280x720 returns. A
        // plain swap would give 1000x720.
        bool has_turned = back.height == now.width && back.width > back.height == (type == OrientationType.Horizontal);
        s_turned_from = now;
        window.Resize(has_turned ? back.width : now.height, has_turned ? back.height : now.width);
        m_watch_endchange_orientation = CoroutineHelper.StartStaticCoroutine(WatchEndOfChange(CurrentOrientationType, orientation));
    }

    private static IEnumerator WatchEndOfChange(OrientationType type, ScreenOrientation wanted)
    {
        // Only the type is compared, so either landscape value ends the wait. A window that never
        // gets there keeps it running until the next Change stops it.
        while (ConvertOrientationType(CurrentOrientation) != ConvertOrientationType(wanted))
            yield return null;
        // Cleared before the call, so that a listener sees no change under way and can ask for
        // another turn without stopping the routine that is calling it.
        m_watch_endchange_orientation = null;
        OnChangeOrientaion?.Invoke(type, wanted);
    }

    /// <summary>Follows the device; false when somebody already does.</summary>
    public static bool StartWatchAutoRotation(bool portrait, bool landscape_left, bool landscape_right, bool portrait_upside_down)
    {
        // A refused caller's set of allowed orientations is not taken over; the first one's stays
        // in force.
        if (m_watch_autorotation is { IsOver: false })
            return false;
        s_allowed = (portrait, landscape_left, landscape_right, portrait_upside_down);
        m_watch_autorotation = CoroutineHelper.StartStaticCoroutine(WatchRotation());
        return true;
    }

    private static IEnumerator WatchRotation()
    {
        ScreenOrientation known = CurrentOrientation;
        while (true)
        {
            // An orientation that isn't allowed leaves known as it was, so going there and back
            // reports nothing.
            if (CurrentOrientation != known && IsAllowed(CurrentOrientation))
            {
                OrientationType old = ConvertOrientationType(known);
                known = CurrentOrientation;
                OnChangeOrientaion?.Invoke(old, known);
            }
            yield return null;
        }
    }

    private static bool IsAllowed(ScreenOrientation orientation) =>
        orientation switch
        {
            ScreenOrientation.LandscapeLeft => s_allowed.left,
            ScreenOrientation.LandscapeRight => s_allowed.right,
            ScreenOrientation.PortraitUpsideDown => s_allowed.upside_down,
            _ => s_allowed.portrait,
        };

    /// <summary>
    /// Stops the watcher whoever started it, so only a caller that got true from
    /// StartWatchAutoRotation should call this.
    /// </summary>
    public static void StopWatchAutoRotation()
    {
        if (m_watch_autorotation is null)
            return;
        m_watch_autorotation.Stop();
        m_watch_autorotation = null;
        s_allowed = default;
    }
}
