using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Draws all cameras, then the interface; properties that all shaders see.</summary>
public sealed partial class DrawingService(AppOptions options) : IDisposable
{
    private GraphicsDevice? m_device;
    private InterfacePass? m_interface_pass;

    public bool IsOff { get; } = options.HasNoDrawing;
    /// <summary>Values for all shaders: environment picture, light, colours of the scenery. Readable, and restorable with <see cref="PropertySet.CopyFrom"/>.</summary>
    public PropertySet Globals { get; } = new();
    /// <summary>Size of the 3-D picture relative to the window; the interface is always drawn in full.</summary>
    public float RenderScale { get; set; } = 1;
    /// <summary>Of the last frame.</summary>
    public int DrawCalls { get; private set; }
    public string RendererName => IsOff ? "none" : Device.RendererName;

    /// <summary>The interface of the whole window, over all cameras. Cleared and filled each frame before the drawing.</summary>
    public InterfaceDrawList InterfaceList { get; } = new();

    /// <summary>Made when first needed, after the window has opened the context.</summary>
    internal GraphicsDevice Device => m_device ??= new GraphicsDevice(App.Current.Window.Context!.Gl);
    private InterfacePass InterfacePass => m_interface_pass ??= new InterfacePass(Device);

    internal void DrawFrame()
    {
        if (IsOff) return;
        Device.DrawCalls = 0;
        Vector2 size = App.Current.Window.Size;
        BindWindow();
        Device.Gl.ClearColor(0, 0, 0, 1);
        Device.Gl.Clear(ClearBufferMask.ColorBufferBit);
        InterfacePass.Draw(InterfaceList, size, Globals);
        DrawCalls = Device.DrawCalls;
    }

    /// <summary>Draws triangles into a target at once, over what it shows or over a colour: portraits, cards, captures.</summary>
    public void DrawInterface(InterfaceDrawList list, RenderTexture target, Color? clear = null)
    {
        if (IsOff) return;
        Bind(Device.TargetOf(target));
        if (clear is { } c)
        {
            Device.Gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
            Device.Gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        InterfacePass.Draw(list, new Vector2(target.Width, target.Height), Globals);
    }

    internal void Forget(EngineObject asset) { }

    private void BindWindow()
    {
        Device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Device.Gl.Viewport(0, 0, (uint)App.Current.Window.Width, (uint)App.Current.Window.Height);
    }

    private void Bind(RenderTarget target)
    {
        Device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, target.Buffer);
        Device.Gl.Viewport(0, 0, (uint)target.Width, (uint)target.Height);
    }

    /// <summary>Draws many copies of a mesh in this frame, for all cameras that see the layer.</summary>
    public void DrawInstances(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer = 0, PropertySet? properties = null) { }

    public void Dispose() => m_device?.Dispose();
}
