namespace Tavrin.Engine;

public enum TextureFilter
{
    Nearest,
    Linear,
    Trilinear,
}

/// <summary>A picture. Rows count from the bottom.</summary>
public class Texture : EngineObject
{
    /// <summary>The picture as it lies in packs (PNG, WebP or JPEG); decoded when first drawn or read.</summary>
    private byte[]? m_encoded;
    private readonly Func<uint[]>? m_make;
    private uint[]? m_pixels;

    public int Width { get; protected set; }
    public int Height { get; protected set; }
    public TextureFilter Filter { get; set; } = TextureFilter.Linear;
    public bool Repeats { get; set; }

    /// <summary>Values are no colours: no conversion when sampled.</summary>
    public bool IsData { get; set; }
    public bool HasMips { get; set; }
    public int Version { get; private set; }

    protected Texture() { }

    public Texture(int width, int height, uint[]? pixels = null)
    {
        Width = width;
        Height = height;
        m_pixels = pixels ?? new uint[width * height];
        if (m_pixels.Length != width * height)
            throw new ArgumentException("the pixels don't fit the size");
    }

    /// <summary>Pixels that are worked out when first drawn or read.</summary>
    internal Texture(int width, int height, Func<uint[]> make) => (Width, Height, m_make) = (width, height, make);

    /// <summary>From PNG, JPEG or WebP bytes. Throws when they are damaged.</summary>
    public static Texture FromImage(byte[] encoded)
    {
        (int width, int height) = Pictures.Measure(encoded);
        return new Texture
        {
            m_encoded = encoded,
            Width = width,
            Height = height,
        };
    }

    /// <summary>Packed colours, bottom row first. A picture that turns out damaged is named once and stays clear.</summary>
    public uint[] Pixels => m_pixels = LookAtPixels();

    /// <summary>For who reads them once: they aren't kept.</summary>
    internal uint[] LookAtPixels()
    {
        if ((m_pixels ?? m_make?.Invoke()) is { } ready)
            return ready;
        uint[] pixels = new uint[Width * Height];
        Decode(pixels);
        return pixels;
    }

    /// <summary>For the graphics card, which has its own copy: a picture that nobody else reads isn't kept here.</summary>
    internal TextureLevels MakeLevels(bool asLight)
    {
        uint[]? pixels = m_pixels ?? m_make?.Invoke();
        return TextureLevels.Make(pixels is null ? Decode : pixels.CopyTo, Width, Height, IsData, asLight, HasMips);
    }

    private void Decode(Span<uint> pixels)
    {
        try
        {
            if (m_encoded is not null)
            {
                Pictures.Decode(m_encoded, pixels);
                return;
            }
        }
        catch (InvalidDataException e)
        {
            Log.Once(LogLevel.Error, $"picture '{Name}': {e.Message}");
        }
        pixels.Clear();
    }

    /// <summary>After <see cref="Pixels"/> were written.</summary>
    public void Changed() => Changed(0, 0, Width, Height);

    /// <summary>After a part of <see cref="Pixels"/> was written: only that part goes to the graphics card.</summary>
    public void Changed(int x, int y, int width, int height)
    {
        m_encoded = null;
        Version++;
        Uploaded?.MarkChanged(x, y, width, height);
    }

    /// <summary>The drawing service's copy.</summary>
    internal TextureUpload? Uploaded;

    public byte[] EncodePng() => Pictures.EncodePng(Pixels, Width, Height);

    public byte[] EncodeJpeg(int quality) => Pictures.EncodeJpeg(Pixels, Width, Height, quality);

    internal void Write(BinaryWriter w)
    {
        w.Write((byte)Filter);
        w.Write((byte)((Repeats ? 1 : 0) | (IsData ? 2 : 0) | (HasMips ? 4 : 0)));
        w.WriteArray(m_encoded ?? EncodePng());
    }

    internal static Texture Read(BinaryReader r)
    {
        var filter = (TextureFilter)r.ReadByte();
        byte flags = r.ReadByte();
        Texture texture = FromImage(r.ReadArray<byte>());
        texture.Filter = filter;
        texture.Repeats = (flags & 1) != 0;
        texture.IsData = (flags & 2) != 0;
        texture.HasMips = (flags & 4) != 0;
        return texture;
    }

    protected override void OnReleased()
    {
        m_pixels = null;
        Uploaded?.Dispose();
        Uploaded = null;
    }
}

/// <summary>A picture that cameras draw into.</summary>
public sealed class RenderTexture : Texture
{
    public RenderTexture(int width, int height, bool hasDepth = true)
    {
        Width = width;
        Height = height;
        HasDepth = hasDepth;
    }

    internal RenderTarget? Target;
    private DepthPicture? m_depth;

    /// <summary>What cameras draw before it becomes this picture.</summary>
    internal Surface? Scene;
    public bool HasDepth { get; }

    /// <summary>Its depth as a picture: 0 = the near plane, 1 = the far one.</summary>
    public Texture Depth => m_depth ??= new DepthPicture(this);

    /// <summary>Pixels at once: stalls the frame; for thumbnails and tests.</summary>
    public uint[] ReadPixels() => App.Current.Drawing.ReadPixels(this, 0, 0, Width, Height);

    /// <summary>Pixels in a later frame, without a stall.</summary>
    public Operation<uint[]> ReadPixelsAsync(int x = 0, int y = 0, int width = 0, int height = 0) =>
        App.Current.Drawing.ReadPixelsAsync(this, x, y, width == 0 ? Width : width, height == 0 ? Height : height);

    protected override void OnReleased()
    {
        Target?.Dispose();
        Scene?.Dispose();
        Target = null;
        Scene = null;
    }
}

/// <summary>The depth of a <see cref="RenderTexture"/> as a picture for shaders.</summary>
internal sealed class DepthPicture(RenderTexture source) : Texture
{
    public RenderTexture Source { get; } = source;
}
