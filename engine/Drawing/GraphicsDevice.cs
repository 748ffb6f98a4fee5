/*
 * Holds the OpenGL context, settles once what the renderer can bear, and gives the passes their
 * shared objects, bindings and state. Textures get their counterpart in OpenGL on first use
 * through UploadOf, TargetOf or SurfaceOf, which keep it on the texture and make a new one when it
 * belongs to another device. A pass sets its state with SetState, may draw a full screen with
 * DrawScreen, and times its work between EnterDriver and LeaveDriver. Names of collected textures
 * wait in Forgotten until DeleteForgotten runs.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>The OpenGL context with what is known about it, and the few objects that all passes share.</summary>
internal sealed class GraphicsDevice : IDisposable
{
    public GraphicsDevice(GraphicsContext context, DrawingQuality quality)
    {
        GL gl = Gl = context.Gl;
        RendererName = gl.GetStringS(StringName.Renderer) ?? "unknown";
        // The name decides only under Auto; a quality other than Auto or Software counts as
        // hardware.
        IsSoftware = quality == DrawingQuality.Auto ? IsDrawnByProcessor(RendererName) : quality == DrawingQuality.Software;
        Anisotropy = IsSoftware ? 1 : 8;
        Samples = IsSoftware ? 1 : 4;
        // Receives the device while it is still being built, so whatever it reads at once must be
        // set above.
        Shaders = new ShaderStore(this);
        gl.FrontFace(FrontFaceDirection.CW); // left-handed space
        EmptyArray = gl.GenVertexArray();
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 4);
        gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha); // premultiplied colours; alpha 0 adds
        Temporary = new TemporaryTargets(this);
        HasTextureStorage = gl.IsExtensionPresent("ARB_texture_storage");
        if (context.HasSecond)
            Uploads = new UploadThread(context);
        UploadOf(m_room).Prepare(asLight: false);
    }

    public GL Gl { get; }
    public string RendererName { get; }

    /// <summary>Drawn by the processor: edges are filtered instead of multisampled, textures plain trilinear.</summary>
    public bool IsSoftware { get; }
    public int Samples { get; }
    public float Anisotropy { get; }
    public bool IsGone { get; private set; }
    public bool HasTextureStorage { get; }

    /// <summary>None without a second context: then pictures are uploaded when they are first drawn.</summary>
    public UploadThread? Uploads { get; }

    /// <summary>Textures whose pictures were collected: only this thread may delete them.</summary>
    public ConcurrentQueue<uint> Forgotten { get; } = [];
    public ShaderStore Shaders { get; }
    public TemporaryTargets Temporary { get; }
    public Texture White { get; } = new(1, 1, [0xffffffff]);
    private readonly Texture m_clear = new(1, 1, [0]);
    private readonly Texture m_room = RoomPicture.Make();
    private Texture? m_spot;

    /// <summary>For passes whose corners come from the vertex number.</summary>
    public uint EmptyArray { get; }
    public int DrawCalls { get; set; }

    /// <summary>Time spent in OpenGL, between <see cref="EnterDriver"/> and <see cref="LeaveDriver"/>.</summary>
    public long DriverTicks { get; set; }
    private long m_entered;

    /// <summary>
    /// There is one start time only, so pairs must not be nested: a second call would drop the time
    /// since the first.
    /// </summary>
    public void EnterDriver() => m_entered = Stopwatch.GetTimestamp();

    /// <summary>
    /// Adds up in Stopwatch ticks, to be divided by Stopwatch.Frequency for seconds, until
    /// DriverTicks is set back.
    /// </summary>
    public void LeaveDriver() => DriverTicks += Stopwatch.GetTimestamp() - m_entered;

    /// <summary>What a shader sees where nobody gave a picture.</summary>
    public Texture DefaultPicture(string? name) =>
        name switch
        {
            "clear" => m_clear,
            "room" => m_room,
            "spot" => m_spot ??= EffectPicture.Make(),
            null => White,
            _ => App.Current.Assets.TryLoad<Texture>(name) ?? White,
        };

    /// <summary>
    /// Leaves the unit active, so later calls on Texture2D act on this picture. Unit 15 belongs to
    /// BindForChange; pictures for shaders go on lower ones.
    /// </summary>
    public void BindPicture(int unit, uint name)
    {
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gl.BindTexture(TextureTarget.Texture2D, name);
    }

    /// <summary>Binds for an upload without touching what a shader has bound.</summary>
    public void BindForChange(uint name) => BindPicture(15, name);

    /// <summary>
    /// Render textures and depth pictures have no upload: their names are the attachments of a
    /// target, which is made here if need be. For these two asLight has no effect.
    /// </summary>
    public uint NameOf(Texture texture, bool asLight)
    {
        if (texture is RenderTexture target)
            return TargetOf(target).Color;
        if (texture is DepthPicture depth)
            return TargetOf(depth.Source).Depth;
        return UploadOf(texture).Use(asLight);
    }

    /// <summary>
    /// An upload of another device is replaced, since its names mean nothing in this context.
    /// </summary>
    public TextureUpload UploadOf(Texture texture) =>
        texture.Uploaded?.Device == this ? texture.Uploaded : texture.Uploaded = new TextureUpload(this, texture);

    /// <summary>
    /// An existing target is returned whatever its size. SurfaceOf may have made it smaller than
    /// the texture, so callers should go by the target's own width and height.
    /// </summary>
    public RenderTarget TargetOf(RenderTexture texture)
    {
        if (texture.Target is null || texture.Target.Device != this)
            texture.Target = new RenderTarget(this, texture.Width, texture.Height, texture.HasDepth);
        return texture.Target;
    }

    /// <summary>
    /// Where cameras draw before it becomes the texture. Live views drawn by the processor take no more pixels than the window has:
    /// then the texture is smaller here than it says, which only reading it back has to know.
    /// </summary>
    public Surface SurfaceOf(RenderTexture texture, bool isLive)
    {
        // The smaller ratio keeps the shape, and the cap of 1 prevents enlarging: 1600 x 1200 in a
        // window of 800 x 900 gives min(0.5, 0.75), so 800 x 600.
        float scale = 1;
        if (isLive && IsSoftware)
            scale = Math.Min(
                1,
                Math.Min((float)App.Current.Window.Width / texture.Width, (float)App.Current.Window.Height / texture.Height)
            );
        // At least one pixel each way, as the scaled size is cut down to whole numbers and may
        // reach 0.
        int width = Math.Max((int)(texture.Width * scale), 1),
            height = Math.Max((int)(texture.Height * scale), 1);
        // Nothing is made anew while the size stays the same, so a live view costs new targets
        // only after a change of size.
        if (texture.Scene is { } now && now.Device == this && now.Scene.Width == width && now.Scene.Height == height)
            return now;
        if (texture.Scene?.Device == this)
            texture.Scene.Dispose();
        if (texture.Target?.Device == this && (texture.Target.Width, texture.Target.Height) != (width, height))
            texture.Target.Dispose();
        // Disposing leaves the old target in its field, so the same comparison still holds here
        // and replaces it. A target of another device is replaced without being disposed.
        if (texture.Target?.Device != this || (texture.Target.Width, texture.Target.Height) != (width, height))
            texture.Target = new RenderTarget(this, width, height, texture.HasDepth);
        return texture.Scene = new Surface(this, width, height, texture.Target.Buffer, width, height);
    }

    public CommandRunner.Place PlaceOf(RenderTexture texture)
    {
        RenderTarget target = TargetOf(texture);
        return new CommandRunner.Place(target.Buffer, target.Width, target.Height);
    }

    /// <summary>
    /// The viewport does not follow the framebuffer by itself, so both are set together.
    /// </summary>
    public void Bind(RenderTarget target)
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, target.Buffer);
        Gl.Viewport(0, 0, (uint)target.Width, (uint)target.Height);
    }

    public void BindWindow()
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Gl.Viewport(0, 0, (uint)App.Current.Window.Width, (uint)App.Current.Window.Height);
    }

    /// <summary>Draws one triangle over the whole target with the shader in use.</summary>
    public void DrawScreen(bool blends)
    {
        SetState(cullsBacks: false, testsDepth: false, writesDepth: false, blends);
        // Core OpenGL needs a bound vertex array for any draw, even when no attribute is read from
        // it.
        Gl.BindVertexArray(EmptyArray);
        Gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        DrawCalls++;
    }

    /// <summary>
    /// Sets all of its states on each call, whatever they were before, so a pass need not put back
    /// what it changed here.
    /// </summary>
    public void SetState(bool cullsBacks, bool testsDepth, bool writesDepth, bool blends)
    {
        Switch(EnableCap.CullFace, cullsBacks);
        // OpenGL writes no depth while the test is off. A pass that only writes therefore keeps
        // the test on and lets DepthFunc pass everything.
        Switch(EnableCap.DepthTest, testsDepth || writesDepth);
        Gl.DepthFunc(testsDepth ? DepthFunction.Lequal : DepthFunction.Always);
        Gl.DepthMask(writesDepth);
        Switch(EnableCap.Blend, blends);

        void Switch(EnableCap what, bool on)
        {
            if (on)
                Gl.Enable(what);
            else
                Gl.Disable(what);
        }
    }

    /// <summary>
    /// Works on the texture bound to the active unit, so bind it first.
    /// </summary>
    public static void SetSampling(GL gl, TextureFilter filter, bool mips, bool repeats, float anisotropy)
    {
        // Nearest wins even when there are mips. Without mips a mipmap filter must not be chosen,
        // for OpenGL would treat the texture as incomplete.
        TextureMinFilter small =
            filter == TextureFilter.Nearest ? TextureMinFilter.Nearest
            : !mips ? TextureMinFilter.Linear
            : filter == TextureFilter.Trilinear ? TextureMinFilter.LinearMipmapLinear
            : TextureMinFilter.LinearMipmapNearest;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)small);
        gl.TexParameter(
            TextureTarget.Texture2D,
            TextureParameterName.TextureMagFilter,
            (int)(filter == TextureFilter.Nearest ? TextureMagFilter.Nearest : TextureMagFilter.Linear)
        );
        int wrap = (int)(repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        // An anisotropy of 1, as software devices have it, leaves the parameter untouched.
        if (mips && anisotropy > 1 && filter == TextureFilter.Trilinear)
            gl.TexParameter(TextureTarget.Texture2D, (TextureParameterName)0x84FE, anisotropy);
    }

    /// <summary>
    /// Looks for a part of the name and ignores case, so further words such as a version do not
    /// matter.
    /// </summary>
    private static bool IsDrawnByProcessor(string renderer)
    {
        foreach (
            string name in (ReadOnlySpan<string>)["llvmpipe", "softpipe", "SwiftShader", "GDI Generic", "Software", "WARP", "Basic Render"]
        )
            if (renderer.Contains(name, StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }

    /// <summary>
    /// Must run on the thread that owns the context. Names queued while it runs are taken too.
    /// </summary>
    public void DeleteForgotten()
    {
        while (Forgotten.TryDequeue(out uint name))
            Gl.DeleteTexture(name);
    }

    public void Dispose()
    {
        // The upload thread is ended while the device still counts as present; IsGone follows.
        Uploads?.Dispose();
        IsGone = true; // all names end with the context
    }
}
