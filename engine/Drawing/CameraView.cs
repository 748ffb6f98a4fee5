/*
 * Gathers what shaders and culling need to know of one camera for one drawing. Look fills Block
 * from the camera, the light and the shadow, derives six planes from the finished matrix and
 * uploads the block to a uniform buffer at binding point 0. Sees then tests boxes against those
 * planes, so its answers hold for the latest Look. Block lives on between calls: whoever changes
 * it after Look has to call Upload for shaders to notice.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>What shaders know of the camera that draws; laid out like the block "Camera" in Drawing/Shaders/Camera.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct CameraBlock
{
    /// <summary>
    /// Matrices and four-float vectors alone leave no gaps: Eye starts at byte 128 and the whole
    /// block takes 256. A field added or moved here must be added or moved in the shader block as
    /// well.
    /// </summary>
    public Matrix4x4 WorldToClip,
        WorldToShadow;

    /// <summary>w = seconds, 0 to 3600.</summary>
    public Vector4 Eye;

    /// <summary>To the light; w = metres without haze.</summary>
    public Vector4 SunDirection;

    /// <summary>w = the camera's own lamp.</summary>
    public Vector4 SunColor;
    public Vector4 SkyColor,
        GroundColor;

    /// <summary>w = density.</summary>
    public Vector4 Haze;

    /// <summary>Width, height and one over each.</summary>
    public Vector4 Pixels;

    /// <summary>x = 1 when there is a shadow picture; yz = near and far plane; w = where the shadow picture's heights begin.</summary>
    public Vector4 Flags;
}

/// <summary>One look through a camera: matrices, light, and what lies in view.</summary>
internal sealed class CameraView
{
    /// <summary>
    /// Normals point into the view and aren't of unit length, so only the sign of a distance to a
    /// plane means anything.
    /// </summary>
    private readonly Vector4[] m_planes = new Vector4[6];
    private readonly GraphicsDevice m_device;
    private readonly uint m_buffer;
    public CameraBlock Block;

    public unsafe CameraView(GraphicsDevice device)
    {
        m_device = device;
        m_buffer = device.Gl.GenBuffer();
        device.Gl.BindBuffer(BufferTargetARB.UniformBuffer, m_buffer);
        device.Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)sizeof(CameraBlock), null, BufferUsageARB.DynamicDraw);
    }

    public int Mask { get; private set; }
    public Vector3 Eye { get; private set; }
    public Vector3 Forward { get; private set; }
    public Vector3 Right { get; private set; }
    public Vector3 Up { get; private set; }

    public void Look(Camera camera, int width, int height, Light? light, SunShadow? shadow)
    {
        Transform at = camera.Transform;
        Mask = camera.CullingMask;
        Eye = at.Position;
        Forward = at.Forward;
        Right = at.Right;
        Up = at.Up;
        // Vectors are rows here, so the third column makes depth z and the fourth makes w.
        // Replacing z by 2z - w below sends z = 0 to -w and z = w to w. The aspect comes from the
        // size passed in, not from the camera's own.
        Matrix4x4 clip = camera.View * camera.ProjectionFor((float)width / height);
        // The projection's depth is 0..1, OpenGL's is -1..1.
        Block.WorldToClip = clip with
        {
            M13 = clip.M13 * 2 - clip.M14,
            M23 = clip.M23 * 2 - clip.M24,
            M33 = clip.M33 * 2 - clip.M34,
            M43 = clip.M43 * 2 - clip.M44,
        };
        // Wraps each hour, 3605 seconds giving 5, which keeps the steps of the float below a
        // thousandth of a second.
        Block.Eye = new Vector4(Eye, (float)(App.Current.Clock.Time % 3600));
        Block.Pixels = new Vector4(width, height, 1f / width, 1f / height);
        // Map 0 is no texture in OpenGL. Shaders then find 0 in Flags.x, and the identity matrix
        // replaces the one left from an earlier look.
        bool hasShadow = shadow is not null && shadow.Map != 0;
        Block.WorldToShadow = hasShadow ? shadow!.WorldToMap : Matrix4x4.Identity;
        Block.Flags = new Vector4(hasShadow ? 1 : 0, camera.Near, camera.Far, hasShadow ? shadow!.Floor : 0);
        if (light is not null)
        {
            Block.SunDirection = new Vector4(-light.Transform.Forward, camera.HazeFrom);
            Block.SunColor = new Vector4(light.SunColor, camera.Lamp);
            Block.SkyColor = new Vector4(light.SkyColor, 1);
            Block.GroundColor = new Vector4(light.GroundColor, 1);
            Block.Haze = new Vector4(light.HazeColor, camera.HasHaze ? light.Haze : 0);
        }
        else
        {
            // Without a light a fixed sun and sky stand in. Both branches write the same five
            // fields, since one left out would keep the previous look's value.
            Block.SunDirection = new Vector4(Vector3.Normalize(new Vector3(0.5f, 0.95f, -0.45f)), 0);
            Block.SunColor = new Vector4(1.9f, 1.82f, 1.7f, camera.Lamp);
            Block.SkyColor = new Vector4(0.34f, 0.40f, 0.50f, 1);
            Block.GroundColor = new Vector4(0.16f, 0.15f, 0.17f, 1);
            Block.Haze = default;
        }
        // Needs the matrix with depth from -1 to 1, as the near plane is taken as w + z.
        FindPlanes(Block.WorldToClip);
        Upload();
    }

    /// <summary>
    /// BufferData gives the buffer new storage instead of overwriting what earlier draws may still
    /// be reading.
    /// </summary>
    public unsafe void Upload()
    {
        m_device.EnterDriver();
        m_device.Gl.BindBuffer(BufferTargetARB.UniformBuffer, m_buffer);
        fixed (CameraBlock* block = &Block)
            m_device.Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)sizeof(CameraBlock), block, BufferUsageARB.StreamDraw);
        m_device.Gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, m_buffer);
        m_device.LeaveDriver();
    }

    /// <summary>
    /// Takes a box by its centre and half size, and rejects it once even its furthest corner along
    /// a plane's normal lies outside. With normal (1, 0, 0), w = 5 and half width 2, a centre at x
    /// = -6 gives 1 and passes, one at -8 gives -1 and fails. Near the corners of the view a box
    /// may pass without being visible.
    /// </summary>
    public bool Sees(Vector3 center, Vector3 extents)
    {
        foreach (Vector4 plane in m_planes)
        {
            var normal = new Vector3(plane.X, plane.Y, plane.Z);
            if (Vector3.Dot(normal, center) + plane.W + Vector3.Dot(Vector3.Abs(normal), extents) < 0)
                return false;
        }
        return true;
    }

    /// <summary>
    /// Each clip coordinate is the point times one column of the matrix. Inside means -w &lt;= x
    /// &lt;= w, so w + x and w - x must not be negative; the same goes for y and z. The order is
    /// left, right, bottom, top, near, far.
    /// </summary>
    private void FindPlanes(in Matrix4x4 m)
    {
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41),
            y = new(m.M12, m.M22, m.M32, m.M42),
            z = new(m.M13, m.M23, m.M33, m.M43),
            w = new(m.M14, m.M24, m.M34, m.M44);
        (m_planes[0], m_planes[1], m_planes[2], m_planes[3], m_planes[4], m_planes[5]) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }
}
