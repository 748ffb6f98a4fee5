/*
 * Runs the drawing of a frame: DrawCameras refreshes the items of renderers and instances once,
 * then draws the cameras by rising depth into their textures or the window's surface.
 * RunLastCommands goes over the same sorted cameras afterwards, and EndFrame closes the frame, up
 * to which added instances stay in use. m_stamp numbers the frames, and a surface whose Frame
 * equals it has already been drawn to in this one; clearing and finishing hang on that.
 * DrawOnDemand draws one camera outside this order. Items have room in DrawItems, which is
 * released before they are dropped or set aside.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>All that cameras show: brings the items up to date, then draws camera after camera.</summary>
internal sealed class SceneDrawing
{
    private readonly GraphicsDevice m_device;
    private readonly DrawingService m_service;
    private readonly DrawItems m_items;
    private readonly CameraView m_view;
    private readonly ScenePass m_pass;
    private readonly EffectPass m_effects;
    private readonly CommandRunner m_commands;
    /// <summary>
    /// m_all holds what the last Refresh found fit to draw. m_instances is a pool whose first
    /// m_instance_count items are in use this frame; m_spare keeps items that GiveItem brought back
    /// for TakeItem.
    /// </summary>
    private readonly List<DrawItem> m_all = [],
        m_instances = [],
        m_spare = [];
    private readonly List<Camera> m_cameras = [];
    private Surface? m_window;
    private int m_instance_count,
        m_stamp;
    private Color m_window_color;

    public SceneDrawing(GraphicsDevice device, DrawingService service)
    {
        m_device = device;
        m_service = service;
        m_items = new DrawItems(device);
        m_view = new CameraView(device);
        m_pass = new ScenePass(device, m_items);
        m_effects = new EffectPass(device);
        m_commands = new CommandRunner(device, m_items, m_view, m_pass, service.Globals);
    }

    public void DrawCameras()
    {
        m_window_color = m_service.Ground;
        m_cameras.Clear();
        // A copy, so that cameras added or removed while drawing don't disturb the loops; one
        // destroyed meanwhile is skipped below.
        m_cameras.AddRange(m_service.Cameras);
        SortByDepth(m_cameras);
        // Told before Refresh, so that nodes and renderers changed during this call still reach
        // the items of this frame.
        foreach (Camera camera in m_cameras)
            camera.TellBeforeDrawing();
        Refresh();
        m_items.UploadWaiting();
        for (int i = 0; i < m_cameras.Count; i++)
        {
            Camera camera = m_cameras[i];
            if (camera.IsDestroyed || !camera.IsActiveAndEnabled)
                continue;
            try
            {
                Draw(
                    camera,
                    camera.Target.OrNull() is { } picture ? m_device.SurfaceOf(picture, isLive: true) : WindowSurface(),
                    replacement: null
                );
            }
            catch (Exception e)
            {
                Log.Exception(e, "drawing for " + camera.Name);
            }
            // The window is finished after the loop. A texture shared by several cameras is
            // finished after the last active one, when the whole picture is there.
            if (camera.Target.OrNull() is not { } target || IsTargetLater(i, target))
                continue;
            m_device.SurfaceOf(target, isLive: true).Finish();
            RunCommands(camera, CameraMoment.AfterEverything, m_device.PlaceOf(target));
        }
        // True once a camera drew to the window's surface in this frame. If none did, the window
        // is just cleared to the colour left in m_window_color.
        if (m_window is not null && m_window.Frame == m_stamp)
        {
            m_window.Finish();
            return;
        }
        m_device.EnterDriver();
        m_device.BindWindow();
        Clear(m_window_color, depth: false);
        m_device.LeaveDriver();
    }

    /// <summary>What cameras of the window run over the finished picture.</summary>
    public void RunLastCommands()
    {
        foreach (Camera camera in m_cameras)
            if (!camera.IsDestroyed && camera.Target == null)
                RunCommands(
                    camera,
                    CameraMoment.AfterEverything,
                    new CommandRunner.Place(0, App.Current.Window.Width, App.Current.Window.Height)
                );
    }

    public void EndFrame()
    {
        m_device.Temporary.Sweep();
        // Items that were not needed keep their room for the next frame, as long as their mesh lives: lamps come and go.
        for (int i = m_instances.Count - 1; i >= m_instance_count; i--)
        {
            // Going backwards, RemoveAt doesn't shift items still to be visited. Those in use are
            // left alone: with 10 in the pool and 6 used, this looks at 9 down to 6.
            if (m_instances[i].Mesh != null)
                continue;
            m_items.Release(m_instances[i]);
            m_instances.RemoveAt(i);
        }
        m_instance_count = 0;
        m_stamp++;
    }

    public void DrawOnDemand(Camera camera, string? replacement)
    {
        camera.TellBeforeDrawing();
        Refresh();
        Surface surface = camera.Target.OrNull() is { } target ? m_device.SurfaceOf(target, isLive: false) : WindowSurface();
        Draw(camera, surface, replacement is null ? null : m_device.Shaders.Find(replacement));
        surface.Finish(smooths: replacement is null);
        RunCommands(
            camera,
            CameraMoment.AfterEverything,
            new CommandRunner.Place(surface.Picture, surface.PictureWidth, surface.PictureHeight)
        );
        // m_stamp counts up from 0, so -1 matches no frame and the next camera on this surface
        // finds it undrawn.
        surface.Frame = -1;
    }

    public void Run(CommandList commands, CommandRunner.Place place) =>
        Guard.Run(() => m_commands.Run(commands, place), "commands " + commands.Name);

    /// <summary>
    /// Notes the wishes on pooled items; Refresh passes them to DrawItems later. WantedVersion is
    /// raised for a new place, as the counterpart of Transform.Version for renderers. Instance is
    /// the index within this call, not within the pool.
    /// </summary>
    public void AddInstances(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer, PropertySet? properties)
    {
        for (int i = 0; i < places.Length; i++)
        {
            if (m_instance_count == m_instances.Count)
                m_instances.Add(new DrawItem());
            DrawItem item = m_instances[m_instance_count++];
            item.Wanted = (mesh, material, properties);
            item.Place = places[i];
            item.Layer = layer;
            item.Instance = i;
            item.WantedVersion++;
        }
    }

    public DrawItem TakeItem()
    {
        if (m_spare.Count == 0)
            return new DrawItem();
        DrawItem item = m_spare[^1];
        m_spare.RemoveAt(m_spare.Count - 1);
        return item;
    }

    /// <summary>
    /// The item must not be used by the giver afterwards, nor given twice: it would then be handed
    /// to two takers.
    /// </summary>
    public void GiveItem(DrawItem item)
    {
        m_items.Release(item);
        m_spare.Add(item);
    }

    public void Forget(Renderer renderer)
    {
        if (renderer is not MeshRenderer mesh)
            return;
        foreach (DrawItem item in mesh.Items)
            m_items.Release(item);
        mesh.Items = [];
    }

    /// <summary>Brings all items in line with their nodes; costs little where nothing changed.</summary>
    private void Refresh()
    {
        m_all.Clear();
        List<Renderer> renderers = m_service.Renderers;
        for (int r = 0; r < renderers.Count; r++)
        {
            if (renderers[r] is not MeshRenderer renderer)
                continue;
            Mesh? mesh = renderer.Mesh;
            // One item for each part and one for each further material, which draws the last part
            // again: 2 parts and 3 materials give 3 items with parts 0, 1, 1. A mesh without parts
            // still gets one item; no mesh gives none.
            int count = mesh is null ? 0 : Math.Max(Math.Max(mesh.Parts.Length, 1), renderer.Materials.Length);
            if (renderer.Items.Length != count)
                Resize(renderer, count, Math.Max(mesh?.Parts.Length ?? 1, 1));
            Transform at = renderer.Transform;
            for (int i = 0; i < count; i++)
            {
                DrawItem item = renderer.Items[i];
                // Parts beyond the materials take the first one. An empty place inside the array
                // stays null and doesn't fall back.
                Material? material = i < renderer.Materials.Length ? renderer.Materials[i].OrNull() : renderer.Material.OrNull();
                if (!m_items.Refresh(item, mesh, material, renderer.Properties, at.LocalToWorld, at.Version))
                    continue;
                item.Layer = renderer.GameObject.Layer;
                item.SortingOrder = renderer.SortingOrder;
                m_all.Add(item);
            }
        }
        for (int i = 0; i < m_instance_count; i++)
        {
            DrawItem item = m_instances[i];
            if (
                m_items.Refresh(
                    item,
                    item.Wanted.mesh,
                    item.Wanted.material.OrNull(),
                    item.Wanted.properties,
                    item.Place,
                    item.WantedVersion
                )
            )
                m_all.Add(item);
        }
    }

    private void Resize(MeshRenderer renderer, int count, int parts)
    {
        // The old array is replaced below, so this is the last chance to release the room of its
        // items.
        foreach (DrawItem item in renderer.Items)
            m_items.Release(item);
        renderer.Items = new DrawItem[count];
        for (int i = 0; i < count; i++)
            renderer.Items[i] = new DrawItem { Part = Math.Min(i, parts - 1) };
    }

    private void Draw(Camera camera, Surface surface, Shader? replacement)
    {
        RenderTexture? target = camera.Target.OrNull();
        SunShadow? shadow = ShadowFor(camera);
        m_view.Look(camera, surface.Scene.Width, surface.Scene.Height, LightFor(camera), shadow);
        m_pass.Collect(m_view, m_all);
        bool hasEffects = replacement is null && m_effects.Collect(m_view, m_service.Renderers);
        // A window camera with nothing to show, before anything else was drawn there, leaves at
        // most its colour behind for the next clear. If all window cameras end here, the scene
        // surface isn't drawn at all.
        if (target is null && surface.Frame != m_stamp && m_pass.IsEmpty && !hasEffects && camera.Commands.Count == 0)
        {
            if (camera.Clear == ClearMode.Color)
                m_window_color = camera.BackgroundColor;
            return;
        }

        m_device.EnterDriver();
        m_device.Bind(surface.Scene);
        // && binds tighter than ||: a camera with ClearMode.Color clears, and so does the first
        // one to draw to the window in a frame, whatever its mode. A texture keeps its content
        // unless a camera asks for clearing.
        if (camera.Clear == ClearMode.Color || target is null && surface.Frame != m_stamp)
            Clear(camera.Clear == ClearMode.Color ? camera.BackgroundColor : m_window_color, depth: true);
        else if (camera.Clear == ClearMode.DepthOnly)
        {
            // glClear leaves depth alone while the depth mask is off, as it can be after clear
            // items were drawn.
            m_device.Gl.DepthMask(true);
            m_device.Gl.Clear(ClearBufferMask.DepthBufferBit);
        }
        m_device.LeaveDriver();
        // Set before the passes, so that a window whose camera fails halfway still counts as drawn
        // and gets finished.
        surface.Frame = m_stamp;

        var place = new CommandRunner.Place(surface.Scene.Buffer, surface.Scene.Width, surface.Scene.Height);
        RunCommands(camera, CameraMoment.BeforeOpaque, place);
        m_pass.DrawSolid(m_service.Globals, shadow, replacement);
        if (camera.HasDepthPicture)
            TakeDepth(surface);
        RunCommands(camera, CameraMoment.BeforeTransparent, place);
        m_pass.DrawTransparent(m_service.Globals, shadow, replacement);
        if (hasEffects)
            m_effects.Draw(m_service.Globals);
        RunCommands(camera, CameraMoment.AfterTransparent, place);
    }

    private void RunCommands(Camera camera, CameraMoment moment, CommandRunner.Place place)
    {
        if (camera.Commands.Count == 0)
            return;
        bool ran = false;
        foreach ((CameraMoment when, CommandList list) in camera.Commands)
        {
            if (when != moment || list.IsEmpty)
                continue;
            Run(list, place);
            ran = true;
        }
        if (!ran)
            return;
        // A list may leave another framebuffer or viewport bound, and the next pass draws to
        // whatever is bound.
        m_device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, place.Buffer);
        m_device.Gl.Viewport(0, 0, (uint)place.Width, (uint)place.Height);
    }

    /// <summary>Copies the depth so far, so that it can be read while more is drawn.</summary>
    private void TakeDepth(Surface surface)
    {
        RenderTexture copy = surface.DepthCopy;
        GL gl = m_device.Gl;
        uint buffer = m_device.TargetOf(copy).Buffer;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, surface.Scene.Buffer);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, buffer);
        gl.BlitFramebuffer(
            0,
            0,
            copy.Width,
            copy.Height,
            0,
            0,
            copy.Width,
            copy.Height,
            (uint)ClearBufferMask.DepthBufferBit,
            BlitFramebufferFilter.Nearest
        );
        m_service.Globals.SetTexture("_CameraDepth", copy.Depth);
        // The blit left the copy bound for drawing; without this the clear items would go there.
        m_device.Bind(surface.Scene);
    }

    private Surface WindowSurface()
    {
        Window window = App.Current.Window;
        // At RenderScale 0.5 a window of 1920 by 1080 gets a scene of 960 by 540. The lower bound
        // of 1 keeps a window of no size from asking for an empty surface.
        int width = Math.Max((int)(window.Width * m_service.RenderScale), 1),
            height = Math.Max((int)(window.Height * m_service.RenderScale), 1);
        if (
            m_window is { } now
            && now.Scene.Width == width
            && now.Scene.Height == height
            && now.PictureWidth == window.Width
            && now.PictureHeight == window.Height
        )
            return now;
        m_window?.Dispose();
        return m_window = new Surface(m_device, width, height, picture: 0, window.Width, window.Height);
    }

    private void Clear(Color color, bool depth)
    {
        // Colour goes in multiplied by its alpha: red 1 at alpha 0.5 clears to 0.5.
        m_device.Gl.ClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
        m_device.Gl.DepthMask(true);
        m_device.Gl.Clear(ClearBufferMask.ColorBufferBit | (depth ? ClearBufferMask.DepthBufferBit : 0));
    }

    private bool IsTargetLater(int index, RenderTexture target)
    {
        for (int i = index + 1; i < m_cameras.Count; i++)
            if (ReferenceEquals(m_cameras[i].Target, target) && m_cameras[i].IsActiveAndEnabled)
                return true;
        return false;
    }

    /// <summary>The light whose layers fit the camera's best; the last of equals.</summary>
    private Light? LightFor(Camera camera)
    {
        Light? best = null;
        float fit = 0;
        foreach (Light light in m_service.Lights)
        {
            int common = BitOperations.PopCount((uint)(light.CullingMask & camera.CullingMask));
            // Layers in common over layers in either: for a camera of 2 layers, a light of the
            // same 2 gets 1 and a light of all 32 gets 0.0625. The lower bound of 1 avoids 0 / 0
            // when both masks are empty.
            float f = common / (float)Math.Max(BitOperations.PopCount((uint)(light.CullingMask | camera.CullingMask)), 1);
            if (common > 0 && f >= fit)
            {
                best = light;
                fit = f;
            }
        }
        return best;
    }

    private SunShadow? ShadowFor(Camera camera)
    {
        // Searched from the end, so the last in the list wins; those without a map or on a layer
        // the camera doesn't see are passed over.
        for (int i = m_service.Shadows.Count - 1; i >= 0; i--)
            if (m_service.Shadows[i].Map != 0 && (camera.CullingMask & 1 << m_service.Shadows[i].GameObject.Layer) != 0)
                return m_service.Shadows[i];
        return null;
    }

    private static void SortByDepth(List<Camera> cameras)
    {
        // Insertion keeps cameras of equal depth in the service's order, which List.Sort doesn't
        // promise.
        for (int i = 1; i < cameras.Count; i++)
        for (int k = i; k > 0 && cameras[k].Depth < cameras[k - 1].Depth; k--)
            (cameras[k], cameras[k - 1]) = (cameras[k - 1], cameras[k]);
    }
}
