using System.Numerics;

namespace Tavrin.Engine;

/// <summary>The window, or an offscreen picture in headless runs.</summary>
public sealed class Window : IDisposable
{
    private readonly bool m_is_headless;
    private readonly WindowEvents? m_events;

    public Window(AppOptions options)
    {
        Width = options.Width;
        Height = options.Height;
        m_is_headless = options.IsHeadless;
        if (options.HasNoDrawing)
            return;
        Context = new GraphicsContext(options);
        if (m_is_headless)
            return;
        m_events = new WindowEvents(this, Context);
        KeepsAwake = false;
        if (Context.Pixels is { width: > 0, height: > 0 } pixels)
            (Width, Height) = pixels;
    }

    /// <summary>Pixels of the picture.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>The part without notches, from the bottom left; a desktop's is the whole window.</summary>
    public Rect SafeArea => new(0, 0, Width, Height);
    public bool HasFocus { get; internal set; } = true;

    /// <summary>Nobody can see it: nothing is drawn, and frames are few.</summary>
    public bool IsHidden { get; internal set; }
    public Vector2 Size => new(Width, Height);

    /// <summary>The system neither darkens the screen nor sleeps while nobody touches anything.</summary>
    public bool KeepsAwake
    {
        get;
        set
        {
            field = value;
            if (m_events is not null)
                WindowEvents.KeepAwake(value);
        }
    }
    internal GraphicsContext? Context { get; }

    /// <summary>After the size changed.</summary>
    public event Action? Resized;

    /// <summary>Maximized or in full screen, where only the player gives it another size.</summary>
    public bool FillsScreen => m_events?.FillsScreen ?? false;

    /// <summary>Another size of the picture; a real window follows.</summary>
    public void Resize(int width, int height)
    {
        if (FillsScreen)
            return;
        m_events?.ResizeWindow(width, height);
        SetSize(width, height);
    }

    /// <summary>Lets the system's keyboard and composition write into the game; the area is where the text stands, in pixels.</summary>
    public void BeginTextInput(Rect area) => m_events?.BeginText(area);

    public void EndTextInput() => m_events?.EndText();

    /// <summary>Before all other programs' windows, also when it was minimized.</summary>
    public void ComeToFront() => m_events?.ComeToFront();

    /// <summary>Shown by the desktop beside the title.</summary>
    public void SetIcon(Sprite? picture)
    {
        if (picture?.Texture is { } texture)
            m_events?.SetIcon(texture.LookAtPixels(), texture.Width, picture.Place);
    }

    internal void SetSize(int width, int height)
    {
        if ((width, height) == (Width, Height) || width <= 0 || height <= 0)
            return;
        Width = width;
        Height = height;
        Resized?.Invoke();
    }

    internal void PumpEvents() => m_events?.Pump();

    internal void Present()
    {
        if (Context is null || IsHidden)
            return;
        GraphicsDevice device = App.Current.Drawing.Device;
        device.EnterDriver();
        if (m_is_headless)
            Context.Gl.Flush();
        else
            Context.Swap();
        device.LeaveDriver();
    }

    public void Dispose() => Context?.Dispose();
}
