using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// One picture on its way to the graphics card, and there. A worker makes its levels; the <see cref="UploadThread"/> hands them over
/// where there is one, else <see cref="Finish"/> does.
/// </summary>
internal sealed class PictureUpload : IDisposable
{
    /// <summary>Drivers lock all textures while they copy: frames get their turn between such strips.</summary>
    private const int PixelsAStrip = 1 << 16;

    private readonly GraphicsDevice m_device;
    private readonly Lock m_lock = new();
    private TextureLevels? m_levels;
    private uint m_name;
    private long m_size;
    private bool m_is_disposed;

    public PictureUpload(GraphicsDevice device, Func<TextureLevels> make)
    {
        m_device = device;
        Ready = Task.Run(async () =>
        {
            m_levels = await Workers.Run(make);
            if (device.Uploads is { } thread)
                await thread.Run(SendAside);
        });
    }

    /// <summary>For a picture that is wanted now.</summary>
    public PictureUpload(GraphicsDevice device, TextureLevels levels) => (m_device, m_levels, Ready) = (device, levels, Task.CompletedTask);

    /// <summary>Ends when <see cref="Finish"/> no longer waits for anybody.</summary>
    public Task Ready { get; }

    /// <summary>Of the texture, after <see cref="Finish"/>.</summary>
    public uint Name => m_device.IsGone ? 0 : m_name;

    /// <summary>Leaves the whole picture bound for changes.</summary>
    public void Finish()
    {
        Ready.GetAwaiter().GetResult(); // nobody on its way waits for the main thread
        bool isThere = m_name != 0;
        if (!isThere)
            m_name = m_device.Gl.GenTexture();
        m_device.BindForChange(m_name);
        if (!isThere)
            Send(m_device.Gl);
    }

    private void SendAside(GL gl)
    {
        uint name = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, name);
        Send(gl);
        gl.BindTexture(TextureTarget.Texture2D, 0);
        gl.Finish(); // only then may another context use it
        lock (m_lock)
        {
            m_name = name;
            if (m_is_disposed)
                Forget(gl.DeleteTexture);
        }
    }

    private unsafe void Send(GL gl)
    {
        TextureLevels levels = m_levels!;
        m_size = levels.Size;
        GC.AddMemoryPressure(m_size);
        PixelFormat format = levels.Format == InternalFormat.R32f ? PixelFormat.Red : PixelFormat.Rgba;
        PixelType type = levels.Format == InternalFormat.R32f ? PixelType.Float : PixelType.UnsignedByte;
        if (m_device.HasTextureStorage)
            gl.TexStorage2D(
                TextureTarget.Texture2D,
                (uint)levels.Count,
                (SizedInternalFormat)levels.Format,
                (uint)levels.WidthOf(0),
                (uint)levels.HeightOf(0)
            );
        for (int level = 0; level < levels.Count; level++)
        {
            int width = levels.WidthOf(level),
                height = levels.HeightOf(level),
                rows = Math.Max(PixelsAStrip / width, 1);
            if (!m_device.HasTextureStorage)
                gl.TexImage2D(TextureTarget.Texture2D, level, levels.Format, (uint)width, (uint)height, 0, format, type, null);
            fixed (uint* pixels = levels[level])
                for (int y = 0; y < height; y += rows)
                    gl.TexSubImage2D(
                        TextureTarget.Texture2D,
                        level,
                        0,
                        y,
                        (uint)width,
                        (uint)Math.Min(rows, height - y),
                        format,
                        type,
                        pixels + y * width
                    );
        }
        levels.Release();
        m_levels = null;
    }

    /// <summary>Of a picture that nobody refers to any more, as after its bundle has gone.</summary>
    ~PictureUpload() => Forget(m_device.Forgotten.Enqueue);

    public void Dispose()
    {
        lock (m_lock)
        {
            Forget(m_device.Gl.DeleteTexture);
            m_is_disposed = true;
        }
        GC.SuppressFinalize(this);
    }

    private void Forget(Action<uint> delete)
    {
        if (Name != 0)
            delete(m_name);
        m_name = 0;
        if (m_size > 0)
            GC.RemoveMemoryPressure(m_size);
        m_size = 0;
    }
}
