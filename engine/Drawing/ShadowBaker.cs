/*
 * Bakes a sun shadow over many calls of Step. The constructor fits a box in the light's axes
 * around all casters; Step then makes the map, makes two tile targets, draws one tile a call and
 * at last fills the small sizes and hands the map to the shadow. A shadow of size 2048 has 16
 * tiles and takes 19 calls, the last of which returns false. Stop calling then, and dispose the
 * baker whether it finished or not.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// Draws the picture of a <see cref="SunShadow"/>, tile by tile: together they would hold a frame up where the processor draws.
/// </summary>
internal sealed class ShadowBaker : IDisposable
{
    /// <summary>Tiles see a little of their neighbours, for the blur.</summary>
    private const int TileSize = 512, Rim = 3;

    private readonly GraphicsDevice m_device;
    private readonly SunShadow m_shadow;
    /// <summary>
    /// The caller's list, not a copy: the box is measured once in the constructor, but the tiles
    /// are drawn from this list later, so it has to stay as it is until the last step.
    /// </summary>
    private readonly List<DrawItem> m_casters;
    private RenderTarget? m_tile, m_blurred;
    private uint m_map, m_whole, m_half; // the picture, and what draws into its first two sizes
    private readonly Matrix4x4 m_clip;
    private readonly float m_floor;
    private int m_next;

    public ShadowBaker(GraphicsDevice device, SunShadow shadow, Light light, List<DrawItem> casters)
    {
        (m_device, m_shadow, m_casters) = (device, shadow, casters);
        Vector3 forward = light.Transform.Forward, right = light.Transform.Right, up = light.Transform.Up;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        m_floor = float.MaxValue;
        foreach (DrawItem item in casters)
        {
            var middle = new Vector3(Vector3.Dot(item.Center, right), Vector3.Dot(item.Center, up), Vector3.Dot(item.Center, forward));
            // Half the box's size along each light axis. Extents (1, 2, 1) along an axis (0.6, 0,
            // 0.8) give 0.6 + 0.8 = 1.4.
            var half = new Vector3(Vector3.Dot(item.Extents, Vector3.Abs(right)), Vector3.Dot(item.Extents, Vector3.Abs(up)), Vector3.Dot(item.Extents, Vector3.Abs(forward)));
            (min, max) = (Vector3.Min(min, middle - half), Vector3.Max(max, middle + half));
            m_floor = Math.Min(m_floor, item.Center.Y - item.Extents.Y);
        }
        // A free rim: there the sun shines.
        Vector3 rim = (max - min) * 0.01f + new Vector3(0.01f);
        (min, max) = (min - rim, max + rim);
        // Takes min to -1 and max to 1 on each axis: from 10 to 30, scale is 0.1 and shift -2. The
        // constant part of the rim keeps flat casters from dividing by zero.
        Vector3 scale = new Vector3(2) / (max - min), shift = -(max + min) / (max - min);
        m_clip = new Matrix4x4(
            right.X * scale.X, up.X * scale.Y, forward.X * scale.Z, 0,
            right.Y * scale.X, up.Y * scale.Y, forward.Y * scale.Z, 0,
            right.Z * scale.X, up.Z * scale.Y, forward.Z * scale.Z, 0,
            shift.X, shift.Y, shift.Z, 1);
    }

    /// <summary>
    /// Rounded up, so a size of 1000 gets 2 columns, the last one partly outside the map.
    /// </summary>
    private int Columns => (m_shadow.Size + TileSize - 1) / TileSize;

    /// <summary>One tile, or the end of the work; false when all is done.</summary>
    public bool Step(CameraView view, ScenePass scene)
    {
        // The unfinished map stays in m_map, for Dispose to delete.
        if (m_shadow.IsDestroyed) return false;
        if (m_map == 0)
        {
            MakeMap();
            return true;
        }
        if (m_tile is null)
        {
            m_tile = MakeTile(hasDepth: true);
            m_blurred = MakeTile(hasDepth: false);
            return true;
        }
        if (m_next < Columns * Columns)
        {
            // Row by row: with 4 columns, tile 6 starts at x = 1024, y = 512.
            Draw(view, scene, m_next % Columns * TileSize, m_next / Columns * TileSize);
            m_next++;
            return true;
        }
        m_device.BindForChange(m_map);
        // The first half lies there already, made tile by tile.
        m_device.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureBaseLevel, 1);
        m_device.Gl.GenerateMipmap(TextureTarget.Texture2D);
        // Mipmaps are made from the base level upwards, so level 1 was kept and only smaller ones
        // were filled. Back to 0, or the full size would never be sampled.
        m_device.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureBaseLevel, 0);
        // Clip space runs from -1 to 1, the map from 0 to 1.
        m_shadow.Set(m_device, m_map, m_clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f), m_floor);
        // The texture belongs to the shadow now; with 0 here Dispose leaves it alone.
        m_map = 0;
        return false;
    }

    private RenderTarget MakeTile(bool hasDepth) => new(m_device, TileSize + 2 * Rim, TileSize + 2 * Rim, hasDepth, isFloat: true, format: InternalFormat.R32f);

    private unsafe void MakeMap()
    {
        GL gl = m_device.Gl;
        m_map = gl.GenTexture();
        m_device.BindForChange(m_map);
        // All sizes at once: a driver that has to make room later leaves the small ones black, and everything far away in the shade.
        GraphicsDevice.SetSampling(gl, m_device.IsSoftware ? TextureFilter.Linear : TextureFilter.Trilinear, mips: true, repeats: false, 1);
        // Down to a single pixel: 2048 gives levels 0 to 11. Null reserves room without filling
        // it.
        for (int level = 0; m_shadow.Size >> level > 0; level++)
            gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.R32f, (uint)m_shadow.Size >> level, (uint)m_shadow.Size >> level, 0, PixelFormat.Red, PixelType.Float, null);
        (m_whole, m_half) = (DrawInto(0), DrawInto(1));

        uint DrawInto(int level)
        {
            uint buffer = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, buffer);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, m_map, level);
            return buffer;
        }
    }

    private void Draw(CameraView view, ScenePass scene, int x, int y)
    {
        GL gl = m_device.Gl;
        (RenderTarget tile, RenderTarget blurred) = (m_tile!, m_blurred!);
        // Half the tile's width in clip units, rim included: the map is 2 wide there, so 518 of
        // 2048 pixels give about 0.253.
        float size = m_shadow.Size, half = tile.Width / size;
        Vector2 middle = new Vector2(x + TileSize / 2f, y + TileSize / 2f) * (2 / size) - Vector2.One;
        // Moves the tile's middle to 0 and stretches the tile to fill the view: for x = 512 the
        // middle lies at -0.25. Depth isn't scaled, so it means the same in each tile.
        view.LookFrom(m_clip * Matrix4x4.CreateScale(1 / half, 1 / half, 1) * Matrix4x4.CreateTranslation(-middle.X / half, -middle.Y / half, 0), m_floor);
        m_device.Bind(tile);
        gl.ClearColor(1, 1, 1, 1);
        // Clearing obeys the depth mask: while it is off, the last tile's depth would stay.
        gl.DepthMask(true);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        scene.Collect(view, m_casters);
        scene.DrawSolid(App.Current.Drawing.Globals, null, m_device.Shaders.Find("Picture/Height"));

        Shader blur = m_device.Shaders.Find("Picture/ShadowBlur");
        gl.UseProgram(blur.Program);
        m_device.Bind(blurred);
        // Sideways over the whole tile, rim rows included, as the pass along y needs them.
        Blur(tile.Color, Vector2.UnitX, Vector2.Zero);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_whole);
        gl.Viewport(x, y, TileSize, TileSize);
        // Only the inner 512 pixels reach the map. The shift leads from map to tile pixels: for x
        // = 512 it is -509, so map pixel 512 reads tile pixel 3, the first inside the rim.
        Blur(blurred.Color, Vector2.UnitY, new Vector2(Rim - x, Rim - y));
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_whole);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, m_half);
        // At half the size, linear filtering averages four pixels into one: 512 to 1024 lands on
        // 256 to 512 in level 1.
        gl.BlitFramebuffer(x, y, x + TileSize, y + TileSize, x / 2, y / 2, (x + TileSize) / 2, (y + TileSize) / 2, (uint)ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);

        void Blur(uint from, Vector2 along, Vector2 shift)
        {
            gl.Uniform2(blur.Location("along"), along.X, along.Y);
            gl.Uniform2(blur.Location("shift"), shift.X, shift.Y);
            m_device.BindPicture(blur.Unit("picture"), from);
            m_device.DrawScreen(blends: false);
        }
    }

    public void Dispose()
    {
        m_tile?.Dispose();
        m_blurred?.Dispose();
        // Without a device there is nothing left to delete from, and m_whole is 0 until the first
        // step has made the map.
        if (m_device.IsGone || m_whole == 0) return;
        m_device.Gl.DeleteFramebuffer(m_whole);
        m_device.Gl.DeleteFramebuffer(m_half);
        if (m_map != 0) m_device.Gl.DeleteTexture(m_map); // given up half-way
    }
}
