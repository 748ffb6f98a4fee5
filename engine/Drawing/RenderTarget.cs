using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Colour and depth to draw into. The depth can be read as a picture.</summary>
internal sealed class RenderTarget : IDisposable
{
    public unsafe RenderTarget(GraphicsDevice device, int width, int height, bool hasDepth, bool isFloat)
    {
        (Device, Width, Height) = (device, width, height);
        GL gl = device.Gl;
        Color = Make(isFloat ? InternalFormat.Rgba32f : InternalFormat.Rgba8, PixelFormat.Rgba, isFloat ? PixelType.Float : PixelType.UnsignedByte, TextureFilter.Linear);
        if (hasDepth) Depth = Make(InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt, TextureFilter.Nearest);
        Buffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Buffer);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Color, 0);
        if (hasDepth) gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, Depth, 0);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);

        uint Make(InternalFormat format, PixelFormat layout, PixelType type, TextureFilter filter)
        {
            uint name = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2D, name);
            GraphicsDevice.SetSampling(gl, filter, false, false, 1);
            gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)width, (uint)height, 0, layout, type, null);
            return name;
        }
    }

    public GraphicsDevice Device { get; }
    public int Width { get; }
    public int Height { get; }
    public uint Buffer { get; }
    public uint Color { get; }
    public uint Depth { get; }

    public void Dispose()
    {
        if (Device.IsGone) return;
        Device.Gl.DeleteFramebuffer(Buffer);
        Device.Gl.DeleteTexture(Color);
        if (Depth != 0) Device.Gl.DeleteTexture(Depth);
    }
}
