using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>The OpenGL context with what is known about it, and the few objects that all passes share.</summary>
internal sealed class GraphicsDevice : IDisposable
{
    public GraphicsDevice(GL gl)
    {
        Gl = gl;
        RendererName = gl.GetStringS(StringName.Renderer) ?? "unknown";
        IsSoftware = RendererName.Contains("llvmpipe", StringComparison.OrdinalIgnoreCase) || RendererName.Contains("softpipe", StringComparison.OrdinalIgnoreCase)
            || RendererName.Contains("SwiftShader", StringComparison.OrdinalIgnoreCase) || RendererName.Contains("GDI", StringComparison.Ordinal);
        Anisotropy = IsSoftware ? 1 : 8;
        Samples = IsSoftware ? 1 : 4;
        Shaders = new ShaderStore(this);
        White = new Texture(1, 1, [0xffffffff]);
        Clear = new Texture(1, 1, [0]);
        EmptyArray = gl.GenVertexArray();
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 4);
        gl.Enable(EnableCap.Blend);
    }

    public GL Gl { get; }
    public string RendererName { get; }
    /// <summary>Drawn by the processor: edges are filtered instead of multisampled, textures plain trilinear.</summary>
    public bool IsSoftware { get; }
    public int Samples { get; }
    public float Anisotropy { get; }
    public bool IsGone { get; private set; }
    public ShaderStore Shaders { get; }
    public Texture White { get; }
    public Texture Clear { get; }
    /// <summary>For passes whose corners come from the vertex number.</summary>
    public uint EmptyArray { get; }
    public int DrawCalls { get; set; }

    public uint NameOf(Texture texture, bool asLight)
    {
        if (texture is RenderTexture target) return TargetOf(target).Color;
        if (texture.Uploaded is null || texture.Uploaded.Device != this) texture.Uploaded = new TextureUpload(this, texture);
        return texture.Uploaded.Use(asLight);
    }

    public RenderTarget TargetOf(RenderTexture texture)
    {
        if (texture.Surface is null || texture.Surface.Device != this) texture.Surface = new RenderTarget(this, texture.Width, texture.Height, texture.HasDepth, texture.IsFloat);
        return texture.Surface;
    }

    /// <summary>Premultiplied colours over what is there; alpha 0 adds.</summary>
    public void BlendOver() => Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);

    public static void SetSampling(GL gl, TextureFilter filter, bool mips, bool repeats, float anisotropy)
    {
        TextureMinFilter small = filter == TextureFilter.Nearest ? TextureMinFilter.Nearest : !mips ? TextureMinFilter.Linear
            : filter == TextureFilter.Trilinear ? TextureMinFilter.LinearMipmapLinear : TextureMinFilter.LinearMipmapNearest;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)small);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)(filter == TextureFilter.Nearest ? TextureMagFilter.Nearest : TextureMagFilter.Linear));
        int wrap = (int)(repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        if (mips && anisotropy > 1 && filter == TextureFilter.Trilinear) gl.TexParameter(TextureTarget.Texture2D, (TextureParameterName)0x84FE, anisotropy);
    }

    public void Dispose() => IsGone = true; // all names end with the context
}
