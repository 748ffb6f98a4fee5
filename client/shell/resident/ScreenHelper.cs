namespace Tavrin.Client.Shell;

/// <summary>The screen: its resolution, the part without notches, and a handle that keeps it awake.</summary>
public static class ScreenHelper
{
    public interface ISuppressHandler
    {
        bool IsValid { get; }
    }

    public readonly record struct Resolution(int Width, int Height, int RefreshRate);

    private sealed class SuppressHandler : ISuppressHandler
    {
        private int m_ref_count;
        public bool IsValid => m_ref_count > 0;

        public void AddCount() => m_ref_count++;

        public void ReleaseCount() => m_ref_count--;
    }

    private static SuppressHandler? s_suppress_handler;

    public static Resolution GetScreenResolution() =>
        new(App.Current.Window.Width, App.Current.Window.Height, App.Current.Clock.TargetFrameRate);

    public static Rect GetSafeArea() => App.Current.Window.SafeArea;

    /// <summary>The game can't turn its picture: on a desktop, while the window fills the screen.</summary>
    public static bool IsMultiWindowMode() => App.Current.Window.FillsScreen;

    /// <summary>The same handle for all; each enter needs one leave.</summary>
    public static ISuppressHandler EnterNeverSleep()
    {
        s_suppress_handler ??= new SuppressHandler();
        s_suppress_handler.AddCount();
        App.Current.Window.KeepsAwake = true;
        return s_suppress_handler;
    }

    public static void LeaveNeverSleep(ISuppressHandler? handler)
    {
        if (handler is null || !ReferenceEquals(handler, s_suppress_handler))
            return;
        s_suppress_handler.ReleaseCount();
        if (s_suppress_handler.IsValid)
            return;
        s_suppress_handler = null;
        App.Current.Window.KeepsAwake = false;
    }
}
