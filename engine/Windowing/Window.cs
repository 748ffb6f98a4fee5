using System.Numerics;

namespace Tavrin.Engine;

/// <summary>The window, or an offscreen picture in headless runs.</summary>
public sealed class Window(AppOptions options) : IDisposable
{
    /// <summary>Pixels of the picture.</summary>
    public int Width { get; private set; } = options.Width;
    public int Height { get; private set; } = options.Height;
    /// <summary>The part without notches, from the bottom left; a desktop's is the whole window.</summary>
    public Rect SafeArea => new(0, 0, Width, Height);
    public bool HasFocus { get; private set; } = true;
    public Vector2 Size => new(Width, Height);

    /// <summary>After the size changed.</summary>
    public event Action? Resized;

    public void Resize(int width, int height)
    {
        (Width, Height) = (width, height);
        Resized?.Invoke();
    }

    internal void PumpEvents() { }
    internal void Present() { }
    public void Dispose() { }
}
