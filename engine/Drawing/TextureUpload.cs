using System.Buffers;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// A texture on the graphics card. Colours lie premultiplied with alpha, so that soft edges filter without fringes.
/// The 3-D passes read them as linear light, the interface as they are: a copy for each, made when first asked for.
/// </summary>
internal sealed class TextureUpload(GraphicsDevice device, Texture texture) : IDisposable
{
    private Copy m_plain,
        m_light;

    private struct Copy
    {
        public PictureUpload? Picture;

        /// <summary>0 until it is first used.</summary>
        public uint Name;
        public int Left,
            Bottom,
            Right,
            Top; // what changed since the last upload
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

    /// <summary>Sends the picture ahead, so that the first frame with it isn't held up.</summary>
    public Task Prepare(bool asLight)
    {
        asLight &= !texture.IsData;
        ref Copy copy = ref asLight ? ref m_light : ref m_plain;
        if (copy.Picture is null)
            copy = new Copy { Picture = new PictureUpload(Device, () => texture.MakeLevels(asLight)) };
        return copy.Picture.Ready;
    }

    /// <summary>The name to bind, brought up to date.</summary>
    public uint Use(bool asLight) => asLight && !texture.IsData ? Use(ref m_light, asLight: true) : Use(ref m_plain, asLight: false);

    private unsafe uint Use(ref Copy copy, bool asLight)
    {
        if (copy.Name != 0 && copy.Right <= copy.Left)
            return copy.Name;
        GL gl = Device.Gl;
        if (copy.Name == 0)
        {
            if (copy.Picture is null)
                copy = new Copy { Picture = new PictureUpload(Device, texture.MakeLevels(asLight)) };
            copy.Picture.Finish();
            copy.Name = copy.Picture.Name;
            // Soft data such as surroundings need no blend between sizes; in software that would cost twice.
            TextureFilter filter =
                texture.IsData && Device.IsSoftware && texture.Filter == TextureFilter.Trilinear ? TextureFilter.Linear : texture.Filter;
            GraphicsDevice.SetSampling(gl, filter, texture.HasMips, texture.Repeats, Device.Anisotropy);
            if (copy.Right <= copy.Left)
                return copy.Name;
        }

        Device.BindForChange(copy.Name);
        int x = copy.Left;
        int y = copy.Bottom;
        int width = copy.Right - copy.Left;
        int height = copy.Top - copy.Bottom;
        uint[] part = ArrayPool<uint>.Shared.Rent(width * height),
            pixels = texture.Pixels;
        for (int row = 0; row < height; row++)
        {
            ReadOnlySpan<uint> from = pixels.AsSpan((y + row) * texture.Width + x, width);
            Span<uint> to = part.AsSpan(row * width, width);
            if (texture.IsData)
                from.CopyTo(to);
            else
                Premultiplied.Convert(from, to, asLight);
        }
        fixed (uint* data = part)
            gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, data);
        ArrayPool<uint>.Shared.Return(part);
        if (texture.HasMips)
            gl.GenerateMipmap(TextureTarget.Texture2D);
        copy.Right = copy.Left;
        return copy.Name;
    }

    public void Dispose()
    {
        m_plain.Picture?.Dispose();
        m_light.Picture?.Dispose();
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
            uint c = from[i],
                a = c >> 24;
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
        uint Channel(int at) =>
            s_to_stored[
                (int)(
                    (s_to_linear[a >> at & 255] + s_to_linear[b >> at & 255] + s_to_linear[c >> at & 255] + s_to_linear[d >> at & 255])
                        * (4095 / 4f)
                    + 0.5f
                )
            ];
    }

    /// <summary>Back to plain colours with alpha.</summary>
    public static void Undo(Span<uint> pixels)
    {
        foreach (ref uint c in pixels)
        {
            uint a = c >> 24;
            if (a is 0 or 255)
                continue;
            c = Whole(c, a) | Whole(c >> 8, a) << 8 | Whole(c >> 16, a) << 16 | a << 24;
        }

        static uint Whole(uint channel, uint a) => Math.Min(((channel & 255) * 255 + a / 2) / a, 255);
    }

    private static float[] MakeToLinear()
    {
        float[] table = new float[256];
        for (int i = 0; i < 256; i++)
            table[i] = i <= 10 ? i / 255f / 12.92f : MathF.Pow((i / 255f + 0.055f) / 1.055f, 2.4f);
        return table;
    }

    private static byte[] MakeToStored()
    {
        byte[] table = new byte[4096];
        for (int i = 0; i < 4096; i++)
        {
            float v = i / 4095f;
            table[i] = (byte)((v <= 0.0031308f ? v * 12.92f : 1.055f * MathF.Pow(v, 1 / 2.4f) - 0.055f) * 255 + 0.5f);
        }
        return table;
    }
}
