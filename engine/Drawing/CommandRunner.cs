/*
 * Replays a recorded list of drawing commands against one framebuffer, the camera's. Run walks the
 * commands in order and keeps the current target in a local, so that steps which bind other
 * framebuffers can be followed by Bind to return to it. Pictures taken by name live in a
 * dictionary for one run; those still in it at the end are given back, and a changed view matrix
 * is restored. Global values and material keywords stay as the list left them.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>Runs command lists on the target of a camera.</summary>
internal sealed class CommandRunner(GraphicsDevice device, DrawItems items, CameraView view, ScenePass scene, PropertySet globals)
{
    private readonly Dictionary<string, RenderTexture> m_temporary = [];
    private readonly PropertySet m_source = new();

    /// <summary>A framebuffer with its size.</summary>
    public readonly record struct Place(uint Buffer, int Width, int Height);

    public void Run(CommandList list, Place camera)
    {
        Place target = camera;
        Bind(target);
        Matrix4x4 clip = view.Block.WorldToClip;
        bool otherView = false;
        foreach (ref CommandList.Command c in list.Commands)
            switch (c.Kind)
            {
                case CommandList.Kind.Target:
                    target = Find(c.To, camera);
                    // The camera's own buffer is left out, as it already holds that depth. The
                    // blit leaves reading and drawing bound to different framebuffers, which the
                    // Bind after it sets right.
                    if (c.Flag && target.Buffer != camera.Buffer)
                        Blit(camera, target, ClearBufferMask.DepthBufferBit);
                    Bind(target);
                    break;
                case CommandList.Kind.Clear:
                    Clear(c);
                    break;
                case CommandList.Kind.View:
                    // With row vectors the third column makes z and the fourth makes w. Taking 2z
                    // - w turns a depth range of 0..w into -w..w, OpenGL's default clip range: z =
                    // 0 gives -w, z = w/2 gives 0, z = w gives w.
                    Matrix4x4 m = c.Place * c.Projection;
                    view.Block.WorldToClip = m with
                    {
                        M13 = m.M13 * 2 - m.M14,
                        M23 = m.M23 * 2 - m.M24,
                        M33 = m.M33 * 2 - m.M34,
                        M43 = m.M43 * 2 - m.M44,
                    };
                    view.Upload();
                    otherView = true;
                    break;
                case CommandList.Kind.Mesh:
                    DrawItem item = c.Item!;
                    // A recorded place doesn't change, so its version is a constant 0: Refresh
                    // writes it when the item gets its number, and later runs skip that unless the
                    // mesh changed. False means that the mesh is missing, destroyed or empty.
                    if (items.Refresh(item, item.Wanted.mesh, item.Wanted.material, item.Wanted.properties, c.Place, placeVersion: 0))
                        scene.DrawOne(item, material: null, 0, globals);
                    break;
                case CommandList.Kind.Renderer:
                    if (c.Renderer.OrNull() is not MeshRenderer renderer)
                        break;
                    // Items with a negative number hold no entry in the object table and are
                    // passed over.
                    foreach (DrawItem own in renderer.Items)
                        if (own.Number >= 0)
                            scene.DrawOne(own, c.Material, c.Pass, globals);
                    break;
                case CommandList.Kind.Take:
                    m_temporary[c.Name!] = device.Temporary.Take(Size(c.Width, camera.Width), Size(c.Height, camera.Height), c.Flag);
                    Bind(target);
                    break;
                case CommandList.Kind.Release:
                    Release(c.Name!);
                    break;
                case CommandList.Kind.Copy:
                    Copy(c, camera);
                    Bind(target);
                    break;
                case CommandList.Kind.Value:
                    globals.Set(PropertySet.IdOf(c.Name!), c.Value);
                    break;
                case CommandList.Kind.Texture:
                    // A name that wasn't taken sets null here, whereas Find and Copy throw for it.
                    globals.SetTexture(c.Name!, c.From.Name is { } name ? m_temporary.GetValueOrDefault(name) : c.From.Texture);
                    break;
                case CommandList.Kind.Keyword:
                    if (c.Flag)
                        c.Material!.Keywords.Add(c.Name!);
                    else
                        c.Material!.Keywords.Remove(c.Name!);
                    break;
            }
        // Works on a copy of the names, since Release takes entries out of the dictionary.
        if (m_temporary.Count > 0)
            foreach (string name in m_temporary.Keys.ToArray())
                Release(name);
        if (!otherView)
            return;
        view.Block.WorldToClip = clip;
        view.Upload();
    }

    /// <summary>
    /// With a camera 1080 high, 256 stays 256, 0 gives 1080 and -2 gives 540. The division rounds
    /// down, so -4 with a camera 3 high would give 0 and is raised to 1.
    /// </summary>
    private static int Size(int wanted, int camera) =>
        wanted > 0 ? wanted
        : wanted == 0 ? camera
        : Math.Max(camera / -wanted, 1);

    private void Bind(Place place)
    {
        device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, place.Buffer);
        device.Gl.Viewport(0, 0, (uint)place.Width, (uint)place.Height);
    }

    private Place Find(DrawTarget target, Place camera)
    {
        if (target.IsCamera)
            return camera;
        RenderTexture texture = target.Name is { } name
            ? m_temporary.GetValueOrDefault(name) ?? throw new InvalidOperationException($"no temporary picture '{name}' was taken")
            : target.Texture as RenderTexture ?? throw new InvalidOperationException("only render textures can be drawn into");
        return device.PlaceOf(texture);
    }

    /// <summary>
    /// Nearest is the only filter OpenGL allows for depth. Callers must Bind before they draw
    /// again, as two framebuffers stay bound.
    /// </summary>
    private void Blit(Place from, Place to, ClearBufferMask what)
    {
        device.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from.Buffer);
        device.Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to.Buffer);
        device.Gl.BlitFramebuffer(0, 0, from.Width, from.Height, 0, 0, to.Width, to.Height, (uint)what, BlitFramebufferFilter.Nearest);
    }

    private void Clear(in CommandList.Command c)
    {
        Vector4 color = c.Value.Vector;
        // Colours are stored multiplied by their alpha: (1, 0.5, 0, 0.5) clears to (0.5, 0.25, 0,
        // 0.5).
        device.Gl.ClearColor(color.X * color.W, color.Y * color.W, color.Z * color.W, color.W);
        // OpenGL's clear obeys the depth mask, so with depth writing left off by an earlier draw
        // the old depth would remain.
        device.Gl.DepthMask(true);
        device.Gl.Clear((c.Flag ? ClearBufferMask.ColorBufferBit : 0) | (c.SecondFlag ? ClearBufferMask.DepthBufferBit : 0));
    }

    private void Copy(in CommandList.Command c, Place camera)
    {
        GL gl = device.Gl;
        Place to = Find(c.To, camera);
        RenderTexture? between = null;
        Texture source;
        if (c.From.IsCamera)
        {
            if (c.Material is null && (to.Width, to.Height) == (camera.Width, camera.Height))
            {
                Blit(camera, to, ClearBufferMask.ColorBufferBit);
                return;
            }
            // The camera's picture can't be read while it is drawn into, and may hold several samples a pixel.
            source = between = device.Temporary.Take(camera.Width, camera.Height);
            // Both sides have the same size because a blit from a multisampled buffer can't scale;
            // the draw below does the scaling.
            Blit(camera, device.PlaceOf(between), ClearBufferMask.ColorBufferBit);
        }
        else
            source = c.From.Name is { } name ? m_temporary[name] : c.From.Texture!;

        Bind(to);
        Shader shader = device.Shaders.Find(c.Material?.Shader ?? "Picture/Copy", c.Material?.KeywordText ?? "", c.Pass);
        gl.UseProgram(shader.Program);
        // The target's size in pixels, then the size of one source pixel in texture coordinates: a
        // source 1920 wide gives 1/1920.
        gl.Uniform4(shader.Location("size"), to.Width, to.Height, 1f / source.Width, 1f / source.Height);
        m_source.SetTexture("_MainTex", source);
        shader.Apply(device, m_source, c.Material?.Properties, globals, asLight: false);
        device.DrawScreen(blends: c.Material is { Queue: >= 3000 });
        if (between is not null)
            device.Temporary.Give(between);
    }

    private void Release(string name)
    {
        // The entry goes first, so a second release of the name, or the cleanup at the end of Run,
        // finds nothing to give back twice.
        if (m_temporary.Remove(name, out RenderTexture? texture))
            device.Temporary.Give(texture);
    }
}
