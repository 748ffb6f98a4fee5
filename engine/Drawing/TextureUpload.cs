using System.Buffers;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// A texture on the graphics card. Colours lie premultiplied with alpha, so that soft edges filter without fringes.
/// The 3-D passes read them as linear light, the interface as they are: a copy for each, made when first asked for.
/// </summary>
internal sealed class TextureUpload(GraphicsDevice device, Texture texture) : IDisposable
{
    private Copy m_plain, m_light;

    private struct Copy
    {
        public uint Name;
        public int Left, Bottom, Right, Top; // what changed since the last upload
    }

    public GraphicsDevice Device { get; } = device;

    public void MarkChanged(int x, int y, int width, int height)
    {
        Mark(ref m_plain);
        Mark(ref m_light);

        void Mark(ref Copy copy)
        {
            bool clean = copy.Right <= copy.Left;
            copy.Left = clean ? x : Math.Min(copy.Left, x);
            copy.Bottom = clean ? y : Math.Min(copy.Bottom, y);
            copy.Right = clean ? x + width : Math.Max(copy.Right, x + width);
            copy.Top = clean ? y + height : Math.Max(copy.Top, y + height);
        }
    }

    /// <summary>The name to bind, brought up to date.</summary>
    public uint Use(bool asLight) => asLight && !texture.IsData ? Use(ref m_light, true) : Use(ref m_plain, false);

    private unsafe uint Use(ref Copy copy, bool asLight)
    {
        if (copy.Name != 0 && copy.Right <= copy.Left) return copy.Name;
        GL gl = Device.Gl;
        if (copy.Name == 0)
        {
            copy = new Copy { Name = gl.GenTexture() };
            Device.BindForChange(copy.Name);
            // Soft data such as surroundings need no blend between sizes; in software that would cost twice.
            TextureFilter filter = texture.IsData && Device.IsSoftware && texture.Filter == TextureFilter.Trilinear ? TextureFilter.Linear : texture.Filter;
            GraphicsDevice.SetSampling(gl, filter, texture.HasMips, texture.Repeats, Device.Anisotropy);
            TextureLevels levels = texture.TakeLevels(asLight);
            for (int level = 0; level < levels.Count; level++)
                fixed (uint* data = levels[level])
                    gl.TexImage2D(TextureTarget.Texture2D, level, asLight ? InternalFormat.Srgb8Alpha8 : InternalFormat.Rgba8, (uint)levels.WidthOf(level), (uint)levels.HeightOf(level), 0, PixelFormat.Rgba, PixelType.UnsignedByte, data);
            levels.Release();
            return copy.Name;
        }

        Device.BindForChange(copy.Name);
        (int x, int y, int width, int height) = (copy.Left, copy.Bottom, copy.Right - copy.Left, copy.Top - copy.Bottom);
        uint[] part = ArrayPool<uint>.Shared.Rent(width * height), pixels = texture.Pixels;
        for (int row = 0; row < height; row++)
        {
            ReadOnlySpan<uint> from = pixels.AsSpan((y + row) * texture.Width + x, width);
            Span<uint> to = part.AsSpan(row * width, width);
            if (texture.IsData) from.CopyTo(to);
            else Premultiplied.Convert(from, to, asLight);
        }
        fixed (uint* data = part) gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, data);
        ArrayPool<uint>.Shared.Return(part);
        if (texture.HasMips) gl.GenerateMipmap(TextureTarget.Texture2D);
        copy.Right = copy.Left;
        return copy.Name;
    }

    public void Dispose()
    {
        if (Device.IsGone) return;
        if (m_plain.Name != 0) Device.Gl.DeleteTexture(m_plain.Name);
        if (m_light.Name != 0) Device.Gl.DeleteTexture(m_light.Name);
        m_plain = m_light = default;
    }
}

/// <summary>Multiplies packed colours with their alpha.</summary>
internal static class Premultiplied
{
    private static readonly float[] s_to_linear = MakeToLinear();
    private static readonly byte[] s_to_stored = MakeToStored();

    /// <summary>As light: multiplied as linear values and stored as sRGB again.</summary>
    public static void Convert(ReadOnlySpan<uint> from, Span<uint> to, bool asLight)
    {
        for (int i = 0; i < from.Length; i++)
        {
            uint c = from[i], a = c >> 24;
            to[i] = a switch
            {
                255 => c,
                0 => 0,
                _ when asLight => Light(c, a) | Light(c >> 8, a) << 8 | Light(c >> 16, a) << 16 | a << 24,
                _ => Plain(c, a) | Plain(c >> 8, a) << 8 | Plain(c >> 16, a) << 16 | a << 24,
            };
        }

        static uint Plain(uint channel, uint a) => ((channel & 255) * a + 127) / 255;
        static uint Light(uint channel, uint a) => s_to_stored[(int)(s_to_linear[channel & 255] * a * (4095 / 255f) + 0.5f)];
    }

    /// <summary>Of four such pixels, mixed as light.</summary>
    public static uint MeanLight(uint a, uint b, uint c, uint d)
    {
        return Channel(0) | Channel(8) << 8 | Channel(16) << 16 | (((a >> 24) + (b >> 24) + (c >> 24) + (d >> 24) + 2) >> 2) << 24;
        uint Channel(int at) => s_to_stored[(int)((s_to_linear[a >> at & 255] + s_to_linear[b >> at & 255] + s_to_linear[c >> at & 255] + s_to_linear[d >> at & 255]) * (4095 / 4f) + 0.5f)];
    }

    /// <summary>Back to plain colours with alpha.</summary>
    public static void Undo(Span<uint> pixels)
    {
        foreach (ref uint c in pixels)
        {
            uint a = c >> 24;
            if (a is 0 or 255) continue;
            c = Whole(c, a) | Whole(c >> 8, a) << 8 | Whole(c >> 16, a) << 16 | a << 24;
        }

        static uint Whole(uint channel, uint a) => Math.Min(((channel & 255) * 255 + a / 2) / a, 255);
    }

    private static float[] MakeToLinear()
    {
        var table = new float[256];
        for (int i = 0; i < 256; i++) table[i] = i <= 10 ? i / 255f / 12.92f : MathF.Pow((i / 255f + 0.055f) / 1.055f, 2.4f);
        return table;
    }

    private static byte[] MakeToStored()
    {
        var table = new byte[4096];
        for (int i = 0; i < 4096; i++)
        {
            float v = i / 4095f;
            table[i] = (byte)((v <= 0.0031308f ? v * 12.92f : 1.055f * MathF.Pow(v, 1 / 2.4f) - 0.055f) * 255 + 0.5f);
        }
        return table;
    }
}
