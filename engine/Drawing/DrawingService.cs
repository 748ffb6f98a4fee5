namespace Tavrin.Engine;

/// <summary>Draws all cameras, then the interface; properties that all shaders see.</summary>
public sealed partial class DrawingService(AppOptions options) : IDisposable
{
    public bool IsOff { get; } = options.HasNoDrawing;
    /// <summary>Values for all shaders: environment picture, light, colours of the scenery. Readable, and restorable with <see cref="PropertySet.CopyFrom"/>.</summary>
    public PropertySet Globals { get; } = new();
    /// <summary>Size of the 3-D picture relative to the window; the interface is always drawn in full.</summary>
    public float RenderScale { get; set; } = 1;
    /// <summary>Of the last frame.</summary>
    public int DrawCalls { get; private set; }
    public string RendererName { get; private set; } = "none";

    internal void DrawFrame() { }
    internal void Forget(EngineObject asset) { }
    /// <summary>The whole window's picture after the last frame.</summary>
    public uint[] ReadWindow() => [];
    internal uint[] ReadPixels(RenderTexture target, int x, int y, int width, int height) => new uint[width * height];
    internal Operation<uint[]> ReadPixelsAsync(RenderTexture target, int x, int y, int width, int height) => App.Current.Background.Run(() => new uint[width * height]);

    /// <summary>Draws many copies of a mesh in this frame, for all cameras that see the layer.</summary>
    public void DrawInstances(Mesh mesh, Material material, ReadOnlySpan<System.Numerics.Matrix4x4> places, int layer = 0, PropertySet? properties = null) { }
    public void Dispose() { }
}
