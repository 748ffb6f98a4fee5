using Silk.NET.OpenGL;

namespace Tavrin.Engine;

public sealed partial class DrawingService
{
    /// <summary>The whole window's picture after the last frame.</summary>
    public uint[] ReadWindow()
    {
        if (IsOff) return new uint[App.Current.Window.Width * App.Current.Window.Height];
        BindWindow();
        uint[] pixels = Read(0, 0, App.Current.Window.Width, App.Current.Window.Height);
        for (int i = 0; i < pixels.Length; i++) pixels[i] |= 0xff000000;
        return pixels;
    }

    internal uint[] ReadPixels(RenderTexture target, int x, int y, int width, int height)
    {
        if (IsOff) return new uint[width * height];
        Bind(Device.TargetOf(target));
        uint[] pixels = Read(x, y, width, height);
        Premultiplied.Undo(pixels);
        return pixels;
    }

    internal Operation<uint[]> ReadPixelsAsync(RenderTexture target, int x, int y, int width, int height) => App.Current.Background.Run(() => new uint[width * height]);

    private unsafe uint[] Read(int x, int y, int width, int height)
    {
        var pixels = new uint[width * height];
        fixed (uint* data = pixels) Device.Gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, data);
        return pixels;
    }
}
