/*
 * Turns the lines, trails and particles that a view shows into triangles on the processor and
 * draws them in batches. Collect runs first: it drops the results of the last view, finds a shader
 * and a key for each renderer, and lets renderers of equal key write their quads one after another
 * into one EffectCorners, so that each batch is an unbroken run of corners. Draw then uploads that
 * list and makes one call per batch, so it has to follow the Collect of the same view.
 * EffectCorners keeps the view it was begun with, because its quads turn towards that eye.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Lines, trails and particles: one buffer, and one call for all that share a shader and a picture.</summary>
internal sealed class EffectPass
{
    private static readonly int s_additive = PropertySet.IdOf("_Additive");
    private readonly GraphicsDevice m_device;
    private readonly uint m_array,
        m_buffer;
    /// <summary>
    /// Collect overwrites an entry with default once a batch has taken it, so key 0 means done.
    /// </summary>
    private readonly List<(Renderer renderer, Shader shader, ulong key)> m_found = [];
    /// <summary>
    /// Start and count are corners in m_corners. The renderer is the first of its batch; in Draw
    /// its properties and material stand for the whole batch.
    /// </summary>
    private readonly List<(Renderer renderer, Shader shader, int start, int count)> m_batches = [];
    private readonly EffectCorners m_corners = new();

    public unsafe EffectPass(GraphicsDevice device)
    {
        m_device = device;
        GL gl = device.Gl;
        m_array = gl.GenVertexArray();
        m_buffer = gl.GenBuffer();
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        // The offsets follow the fields of EffectCorner: 12 bytes of position, 8 of uv, 16 of
        // colour. A change to that record needs a change here. Location 1, where GeometryStore has
        // its normals, stays off.
        uint size = (uint)sizeof(EffectCorner);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, size, (void*)0);
        gl.VertexAttribPointer(2, 2, VertexAttribPointerType.Float, false, size, (void*)12);
        gl.VertexAttribPointer(3, 4, VertexAttribPointerType.Float, false, size, (void*)20);
        gl.EnableVertexAttribArray(0);
        gl.EnableVertexAttribArray(2);
        gl.EnableVertexAttribArray(3);
    }

    /// <summary>Makes the triangles of all effects in view; false when there are none.</summary>
    public bool Collect(CameraView view, List<Renderer> renderers)
    {
        m_found.Clear();
        m_batches.Clear();
        m_corners.Begin(view);
        for (int i = 0; i < renderers.Count; i++)
        {
            Renderer renderer = renderers[i];
            // Layer n is seen when bit n of the mask is set: the shift binds tighter than &, so
            // layer 3 tests the value 8.
            if (renderer is MeshRenderer || (view.Mask & 1 << renderer.GameObject.Layer) == 0 || renderer.RectTransform is not null)
                continue;
            Material? material = renderer.Material.OrNull();
            Shader shader = m_device.Shaders.Find(material?.Shader ?? "Effect", material?.KeywordText ?? "");
            m_found.Add((renderer, shader, shader.Signature(renderer.Properties, material?.Properties)));
        }
        // Effects of one look stand together, in the order in which their looks first appear.
        for (int i = 0; i < m_found.Count; i++)
        {
            (Renderer first, Shader shader, ulong key) = m_found[i];
            if (key == 0)
                continue;
            int start = m_corners.Count;
            // Starts at i so that the first of a look is filled too. Looks A, B, A become batch A
            // with entries 0 and 2, then batch B with entry 1.
            for (int k = i; k < m_found.Count; k++)
            {
                if (m_found[k].key != key)
                    continue;
                Fill(m_found[k].renderer);
                // The outer loop passes over this entry from now on. Its own values were copied
                // out before, so clearing entry i does them no harm.
                m_found[k] = default;
            }
            // A look whose renderers wrote no corners gets no batch, and so no empty draw call.
            if (m_corners.Count > start)
                m_batches.Add((first, shader, start, m_corners.Count - start));
        }
        return m_batches.Count > 0;
    }

    public unsafe void Draw(PropertySet globals)
    {
        GL gl = m_device.Gl;
        m_device.EnterDriver();
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        // All spans the whole array with its spare room, so the size comes from Count. BufferData
        // gives the buffer new storage each time, whatever its last size was.
        fixed (EffectCorner* data = m_corners.All)
            gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(m_corners.Count * sizeof(EffectCorner)), data, BufferUsageARB.StreamDraw);
        // Solid things in front hide effects, but effects write no depth and so never cut holes
        // into each other.
        m_device.SetState(cullsBacks: false, testsDepth: true, writesDepth: false, blends: true);
        foreach ((Renderer renderer, Shader shader, int start, int count) in m_batches)
        {
            gl.UseProgram(shader.Program);
            shader.Apply(m_device, renderer.Properties, renderer.Material.OrNull()?.Properties, globals, asLight: false);
            gl.DrawArrays(PrimitiveType.Triangles, start, (uint)count);
            m_device.DrawCalls++;
        }
        m_device.LeaveDriver();
    }

    private void Fill(Renderer renderer)
    {
        // Without a material this stays default, which leaves Cover at 1. A value of 0.25 gives a
        // Cover of 0.75.
        PropertyValue additive = default;
        renderer.Material.OrNull()?.Properties.TryGet(s_additive, out additive);
        m_corners.Cover = 1 - Math.Clamp(additive.Vector.X, 0, 1);
        // Spot and band share the engine's picture; one of its own is shown whole.
        (m_corners.SpotU, m_corners.BandU) = renderer.Material.OrNull()?.MainTexture is null ? (0.5f, EffectPicture.BandU) : (1, 0.5f);
        // Other kinds of renderer write nothing here.
        switch (renderer)
        {
            case LineRenderer line:
                line.Fill(m_corners);
                break;
            case TrailRenderer trail:
                trail.Fill(m_corners);
                break;
            case ParticleEffect particles:
                particles.Fill(m_corners);
                break;
        }
    }
}

internal record struct EffectCorner(Vector3 Position, Vector2 Uv, Vector4 Color);

/// <summary>Takes quads that face the eye.</summary>
internal sealed class EffectCorners
{
    /// <summary>
    /// Begin has to run before quads are added, since each of them asks the view for its eye or
    /// axes.
    /// </summary>
    private CameraView m_view = null!;
    /// <summary>
    /// Kept between views and only ever grown; what lies from Count on is left over from earlier
    /// use.
    /// </summary>
    private EffectCorner[] m_all = new EffectCorner[1024];

    public ReadOnlySpan<EffectCorner> All => m_all;
    public int Count { get; private set; }

    /// <summary>1 = covers what lies behind, 0 = adds its light.</summary>
    public float Cover { get; set; } = 1;
    /// <summary>
    /// The u at a spot's far side: 0.5 ends at the middle of the shared picture, 1 takes in a whole
    /// one.
    /// </summary>
    public float SpotU { get; set; } = 0.5f;
    public float BandU { get; set; } = EffectPicture.BandU;

    public void Begin(CameraView view) => (m_view, Count) = (view, 0);

    /// <summary>A soft spot, or a streak when it is longer along a direction.</summary>
    public void Spot(Vector3 center, float size, Vector3 stretch, Color color)
    {
        Vector3 up = m_view.Up * size * 0.5f,
            side = m_view.Right * size * 0.5f;
        // A stretch no longer than a millionth has no usable direction, so the spot stays square
        // to the camera.
        if (stretch.LengthSquared() > 1e-12f)
        {
            var across = Vector3.Cross(stretch, m_view.Eye - center);
            // When the stretch points at the eye the cross product vanishes and could not be
            // normalized; the plain spot is kept.
            if (across.LengthSquared() > 1e-16f)
            {
                // Half the size is added at each end: size 2 with a stretch of 6 makes a streak 8
                // long and 2 wide.
                up = stretch * 0.5f + Vector3.Normalize(stretch) * size * 0.5f;
                side = Vector3.Normalize(across) * size * 0.5f;
            }
        }
        Vector4 c = Mixed(color);
        Quad(
            new(center - side - up, new(0, 0), c),
            new(center - side + up, new(0, 1), c),
            new(center + side + up, new(SpotU, 1), c),
            new(center + side - up, new(SpotU, 0), c)
        );
    }

    /// <summary>A band through points with widths and colours.</summary>
    public void Band(
        Vector3 from,
        Vector3 to,
        Vector3 fromAlong,
        Vector3 toAlong,
        float fromWidth,
        float toWidth,
        Color fromColor,
        Color toColor
    )
    {
        Vector3 a = Side(from, fromAlong) * fromWidth * 0.5f,
            b = Side(to, toAlong) * toWidth * 0.5f;
        Vector4 c = Mixed(fromColor),
            d = Mixed(toColor);
        float u = BandU;
        // u stays the same along the band while v runs from 0 to 1 across it, so the picture's
        // soft edges follow both sides.
        Quad(new(from - a, new(u, 0), c), new(from + a, new(u, 1), c), new(to + b, new(u, 1), d), new(to - b, new(u, 0), d));
    }

    private Vector3 Side(Vector3 at, Vector3 along)
    {
        var side = Vector3.Cross(along, m_view.Eye - at);
        // A piece seen end-on has no side. Zero pinches the band to a line there, where
        // normalizing would give NaN.
        return side.LengthSquared() < 1e-20f ? Vector3.Zero : Vector3.Normalize(side);
    }

    /// <summary>
    /// Fits the device's blending, which adds the colour and keeps 1 - alpha of what lies behind.
    /// With A = 0.5, Cover 1 keeps half of the background; Cover 0 keeps all of it, so light is
    /// only added.
    /// </summary>
    private Vector4 Mixed(Color c) => new(c.R * c.A, c.G * c.A, c.B * c.A, c.A * Cover);

    private void Quad(EffectCorner a, EffectCorner b, EffectCorner c, EffectCorner d)
    {
        if (Count + 6 > m_all.Length)
            Array.Resize(ref m_all, m_all.Length * 2);
        // The triangles are a b c and a c d, so callers must pass the corners in order round the
        // quad.
        Span<EffectCorner> to = m_all.AsSpan(Count, 6);
        (to[0], to[1], to[2], to[3], to[4], to[5]) = (a, b, c, a, c, d);
        Count += 6;
    }
}
