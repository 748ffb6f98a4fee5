using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// Where cameras draw: a scene picture with depth that turns into the final one when its last camera is done,
/// by averaging four samples a pixel on a graphics card, by a filter along edges in software.
/// </summary>
internal sealed class Surface : IDisposable
{
    /// <param name="picture">0 = the window.</param>
    public Surface(GraphicsDevice device, int width, int height, uint picture, int pictureWidth, int pictureHeight)
    {
        Device = device;
        Picture = picture;
        PictureWidth = pictureWidth;
        PictureHeight = pictureHeight;
        Scene = new RenderTarget(device, width, height, hasDepth: true, device.Samples);
        if (device.Samples > 1 || (width, height) != (pictureWidth, pictureHeight))
            return;
        // The filter along edges asks for the pixel itself (level 0) and for points between pixels (above 0): only those need four reads.
        device.BindForChange(Scene.Color);
        device.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Nearest);
    }

    public GraphicsDevice Device { get; }
    public RenderTarget Scene { get; }
    public uint Picture { get; }
    public int PictureWidth { get; }
    public int PictureHeight { get; }
    private RenderTexture? m_depth_copy;

    /// <summary>For shaders that read the depth while more is drawn.</summary>
    public RenderTexture DepthCopy => m_depth_copy ??= new RenderTexture(Scene.Width, Scene.Height) { Name = "depth" };

    /// <summary>The frame in which a camera last drew here.</summary>
    public int Frame { get; set; } = -1;

    /// <summary>Brings the scene into the final picture, smoothed or as it is.</summary>
    public void Finish(bool smooths = true)
    {
        Device.EnterDriver();
        Resolve(smooths);
        Device.LeaveDriver();
    }

    private void Resolve(bool smooths)
    {
        GL gl = Device.Gl;
        if (Device.Samples > 1 || !smooths)
        {
            gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Scene.Buffer);
            if (Scene.Width == PictureWidth && Scene.Height == PictureHeight)
                CopyTo(Picture, PictureWidth, PictureHeight);
            else
            {
                // Samples can't be averaged and scaled at once.
                RenderTexture plain = Device.Temporary.Take(Scene.Width, Scene.Height);
                uint buffer = Device.TargetOf(plain).Buffer;
                gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Scene.Buffer); // a new picture has bound itself
                CopyTo(buffer, Scene.Width, Scene.Height);
                gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, buffer);
                CopyTo(Picture, PictureWidth, PictureHeight);
                Device.Temporary.Give(plain);
            }
            return;
        }
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Picture);
        gl.Viewport(0, 0, (uint)PictureWidth, (uint)PictureHeight);
        Shader shader = Device.Shaders.Find("Picture/Smooth");
        gl.UseProgram(shader.Program);
        gl.Uniform2(shader.Location("texel"), 1f / Scene.Width, 1f / Scene.Height);
        Device.BindPicture(shader.Unit("picture"), Scene.Color);
        Device.DrawScreen(blends: false);
    }

    private void CopyTo(uint buffer, int width, int height)
    {
        Device.Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, buffer);
        Device.Gl.BlitFramebuffer(
            0,
            0,
            Scene.Width,
            Scene.Height,
            0,
            0,
            width,
            height,
            (uint)ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Linear
        );
    }

    public void Dispose()
    {
        Scene.Dispose();
        EngineObject.Destroy(m_depth_copy);
    }
}
