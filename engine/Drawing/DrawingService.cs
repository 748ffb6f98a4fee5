using System.Diagnostics;
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Draws all cameras, then the interface; properties that all shaders see.</summary>
public sealed partial class DrawingService(AppOptions options) : IDisposable
{
    private GraphicsDevice? m_device;
    private InterfacePass? m_interface_pass;
    private SceneDrawing? m_scene;

    public bool IsOff { get; } = options.HasNoDrawing;

    /// <summary>Frames pass without a picture; what is drawn on demand still is.</summary>
    public bool SkipsFrames { get; set; }

    /// <summary>Values for all shaders: environment picture, light, colours of the scenery. Readable, and restorable with <see
    /// cref="PropertySet.CopyFrom"/>.</summary>
    public PropertySet Globals { get; } = new();

    /// <summary>Size of the 3-D picture relative to the window; the interface is always drawn in full.</summary>
    public float RenderScale { get; set; } = 1;

    /// <summary>Of the last frame.</summary>
    public int DrawCalls { get; private set; }

    /// <summary>Milliseconds that the last frame spent inside the graphics driver.</summary>
    public double DriverMilliseconds => m_device is null ? 0 : Stopwatch.GetElapsedTime(0, m_device.DriverTicks).TotalMilliseconds;

    /// <summary>The interface of the whole window, over all cameras. Cleared and filled each frame before the drawing.</summary>
    public InterfaceDrawList InterfaceList { get; } = new();

    /// <summary>Made when first needed, after the window has opened the context.</summary>
    internal GraphicsDevice Device => m_device ??= new GraphicsDevice(App.Current.Window.Context!, options.Quality);
    private InterfacePass InterfacePass => m_interface_pass ??= new InterfacePass(Device);
    private SceneDrawing Scene => m_scene ??= new SceneDrawing(Device, this);

    internal List<Camera> Cameras { get; } = [];
    internal List<Renderer> Renderers { get; } = [];
    internal List<Light> Lights { get; } = [];
    internal List<SunShadow> Shadows { get; } = [];

    private uint m_seeds = (uint)options.Seed;

    /// <summary>Chance for effects, the same in each run.</summary>
    internal uint NextSeed() => ++m_seeds * 2654435761 | 1;

    internal void DrawFrame()
    {
        if (IsOff)
            return;
        Device.DrawCalls = 0;
        Device.DriverTicks = 0;
        Device.DeleteForgotten();
        if (m_readings.Count > 0)
            DeliverReadings();
        if (SkipsFrames || App.Current.Window.IsHidden)
        {
            Scene.EndFrame();
            return;
        }
        Scene.DrawCameras();
        Device.BindWindow();
        InterfacePass.Draw(InterfaceList, App.Current.Window.Size, Globals);
        Scene.RunLastCommands();
        Scene.EndFrame();
        DrawCalls = Device.DrawCalls;
    }

    /// <summary>The window's colour where nothing is drawn.</summary>
    public Color Ground { get; set; } = Color.Black;

    /// <summary>What is wrong with a shader, in one line; null when all its passes compile.</summary>
    public string? FindShaderProblem(string name, string keywords = "") => IsOff ? null : Device.Shaders.FindProblem(name, keywords);

    /// <summary>Draws triangles into a target at once, over what it shows or over a colour: portraits, cards, captures.</summary>
    public void DrawInterface(InterfaceDrawList list, RenderTexture target, Color? clear = null)
    {
        if (IsOff)
            return;
        Device.Bind(Device.TargetOf(target));
        if (clear is { } c)
        {
            Device.Gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
            Device.Gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        InterfacePass.Draw(list, new Vector2(target.Width, target.Height), Globals);
    }

    /// <summary>Draws many copies of a mesh in this frame, for all cameras that see the layer. Number and vector lists among the properties
    /// hold one value a copy.</summary>
    public void DrawInstances(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer = 0, PropertySet? properties = null)
    {
        if (!IsOff)
            Scene.AddInstances(mesh, material, places, layer, properties);
    }

    /// <summary>Draws a mesh in this frame without a node, for all cameras that see the layer.</summary>
    public void DrawMesh(Mesh mesh, Material material, in Matrix4x4 place, int layer = 0, PropertySet? properties = null) =>
        DrawInstances(mesh, material, [place], layer, properties);

    /// <summary>Runs commands at once; "the camera's picture" is the target, or the window's finished picture at the end of a
    /// frame.</summary>
    public void Run(CommandList commands, RenderTexture? target = null)
    {
        if (!IsOff)
            Scene.Run(
                commands,
                target is null ? new CommandRunner.Place(0, App.Current.Window.Width, App.Current.Window.Height) : Device.PlaceOf(target)
            );
    }

    /// <summary>A picture for a moment; give it back with <see cref="GiveTemporary"/>.</summary>
    public RenderTexture TakeTemporary(int width, int height, bool hasDepth = true) =>
        IsOff ? new RenderTexture(width, height, hasDepth) : Device.Temporary.Take(width, height, hasDepth);

    public void GiveTemporary(RenderTexture texture)
    {
        if (!IsOff)
            Device.Temporary.Give(texture);
    }

    internal void DrawOnDemand(Camera camera, string? replacement)
    {
        if (!IsOff)
            Scene.DrawOnDemand(camera, replacement);
    }

    internal Task? Prepare(Texture texture, bool asLight) => IsOff ? null : Device.UploadOf(texture).Prepare(asLight);

    internal DrawItem TakeItem() => IsOff ? new DrawItem() : Scene.TakeItem();

    internal void GiveItem(DrawItem item)
    {
        if (!IsOff && m_device is { IsGone: false })
            Scene.GiveItem(item);
    }

    internal void Forget(Renderer renderer) => m_scene?.Forget(renderer);

    public void Dispose() => m_device?.Dispose();
}
