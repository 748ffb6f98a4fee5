/*
 * Creates a framebuffer with a colour and an optional depth attachment, clears it once and frees
 * everything on Dispose. The sample count decides the kind of attachment: textures for one sample,
 * renderbuffers for more. The constructor binds its own framebuffer while Attach works and puts
 * the former bindings back at the end, so a target can be made in the middle of other drawing.
 */
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Colour and depth to draw into. With one sample a pixel both can be read as pictures.</summary>
internal sealed class RenderTarget : IDisposable
{
    /// <summary>
    /// Tells Dispose which kind of GL object Color and Depth name.
    /// </summary>
    private readonly bool m_has_samples;

    public RenderTarget(GraphicsDevice device, int width, int height, bool hasDepth, int samples = 1)
    {
        Device = device;
        Width = width;
        Height = height;
        m_has_samples = samples > 1;
        GL gl = device.Gl;
        // Targets are made on first use, while others are being drawn into or read.
        int drawn = gl.GetInteger(GetPName.DrawFramebufferBinding);
        // Draw and read bindings may differ, and binding to Framebuffer replaces both, so each is
        // saved and restored by itself.
        int read = gl.GetInteger(GetPName.ReadFramebufferBinding);
        Buffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Buffer);
        Color = Attach(
            FramebufferAttachment.ColorAttachment0,
            InternalFormat.Rgba8,
            PixelFormat.Rgba,
            PixelType.UnsignedByte,
            TextureFilter.Linear,
            samples
        );
        if (hasDepth)
            Depth = Attach(
                FramebufferAttachment.DepthAttachment,
                InternalFormat.DepthComponent24,
                PixelFormat.DepthComponent,
                PixelType.UnsignedInt,
                TextureFilter.Nearest,
                samples
            );
        gl.ClearColor(0, 0, 0, 0);
        // A clear obeys the depth mask; were it off from earlier drawing, the new depth would stay
        // undefined.
        gl.DepthMask(true);
        gl.Clear(ClearBufferMask.ColorBufferBit | (hasDepth ? ClearBufferMask.DepthBufferBit : 0));
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, (uint)drawn);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, (uint)read);
    }

    public GraphicsDevice Device { get; }
    public int Width { get; }
    public int Height { get; }
    public uint Buffer { get; }
    public uint Color { get; private set; }
    /// <summary>
    /// 0 when made without depth.
    /// </summary>
    public uint Depth { get; }

    /// <summary>
    /// Makes storage of the target's size and hangs it on the framebuffer bound at the time, so
    /// Buffer must be bound and Device, Width and Height set before. Layout, type and filter matter
    /// only for textures.
    /// </summary>
    private unsafe uint Attach(
        FramebufferAttachment place,
        InternalFormat format,
        PixelFormat layout,
        PixelType type,
        TextureFilter filter,
        int samples
    )
    {
        GL gl = Device.Gl;
        uint name;
        if (samples > 1)
        {
            name = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, name);
            gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)Width, (uint)Height);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, name);
            return name;
        }
        name = gl.GenTexture();
        Device.BindForChange(name);
        GraphicsDevice.SetSampling(gl, filter, mips: false, repeats: false, 1);
        // Null data reserves the storage without filling it; the constructor's clear does that.
        gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)Width, (uint)Height, 0, layout, type, null);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, place, TextureTarget.Texture2D, name, 0);
        return name;
    }

    public void Dispose()
    {
        if (Device.IsGone)
            return;
        Device.Gl.DeleteFramebuffer(Buffer);
        if (Color != 0)
            Free(Color);
        if (Depth != 0)
            Free(Depth);

        void Free(uint name)
        {
            // Renderbuffers and textures are numbered separately, so the wrong delete call could
            // hit an unrelated object with the same number.
            if (m_has_samples)
                Device.Gl.DeleteRenderbuffer(name);
            else
                Device.Gl.DeleteTexture(name);
        }
    }
}
